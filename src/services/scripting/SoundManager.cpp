/*
 * Keeps the volume settings in the preferences and plays sounds and music through the sound
 * engine. Each setting is a pair of entries, a level under "_Val" and a switch under "_State"; a
 * setter saves first and then passes the result on, to the sound engine or to the voice chat.
 * Music plays on the game root's object, interface sounds on the one the caller gives. The
 * description at the end offers the same functions to scripts.
 */
#include "scripting/SoundManager.h"

#include "core/App.h"
#include "engine/Console.h"
#include "engine/Preferences.h"
#include "engine/Sound.h"
#include "engine/Types.h"
#include "platform/YIM.h"

using engine::Preferences;
using engine::Sound;

namespace LuaSystem {

void SoundManager::Init() {
  UpdateAkSoundVolume("Volume_BGM");
  UpdateAkSoundVolume("Volume_SFX");
}

void SoundManager::UpdateAkSoundVolume(const std::string& type) {
  // A switched-off sound gets 0 while its saved level stays. With 70 saved, switching off sends 0
  // and switching on again sends 70.
  Sound::SetParameter(type, IsAkSoundVolumeOpen(type) ? GetAkSoundVolumeVal(type) : 0);
}
float SoundManager::GetAkSoundVolumeVal(const std::string& type) { return Preferences::GetFloat(type + "_Val", 100); }
// On unless something else was saved; any number but 1 counts as off.
bool SoundManager::IsAkSoundVolumeOpen(const std::string& type) { return Preferences::GetInt(type + "_State", 1) == 1; }
void SoundManager::SetAkSoundVolumeVal(const std::string& type, float val) {
  Preferences::SetFloat(type + "_Val", val);
  UpdateAkSoundVolume(type);
}
void SoundManager::AkSoundVolumeOpen(const std::string& type, bool open) {
  Preferences::SetInt(type + "_State", open);
  UpdateAkSoundVolume(type);
}

float SoundManager::GetYIMVolumeVal() { return Preferences::GetFloat("YIM_Volume_Val", 100); }
bool SoundManager::IsYIMVolumeOpen() { return Preferences::GetInt("YIM_Volume_State", 1) == 1; }
void SoundManager::SetYIMVolumeVal(float val) {
  Preferences::SetFloat("YIM_Volume_Val", val);
  // The level is saved even when there is no voice chat manager to tell.
  if (App::yimManager) App::yimManager->SetTalkVolume(engine::Value(val).To<uint32_t>());
}
void SoundManager::YIMVolumeOpen(bool open) {
  Preferences::SetInt("YIM_Volume_State", open);
  if (App::yimManager) App::yimManager->SetSpeakerStatus(open);
}

uint32_t SoundManager::PlayUISound(const std::string& eventName, engine::SceneObject* object) {
  return Sound::PostEvent(eventName, object);
}
void SoundManager::StopUISound(uint32_t playingId) {
  // 0 stands for no sound, so an id from a failed start can be passed in.
  if (playingId) Sound::StopPlaying(playingId);
}

// Gives null after logging an error when there is no game root; the callers then play nothing.
static engine::SceneObject* MusicObject() {
  if (!App::main) engine::console::Error("no music without a game root");
  return App::main ? &App::main->Owner() : nullptr;
}
// Does not stop what already plays on the root, unlike ChangeMusic.
void SoundManager::PlayMenuMainMusic(const std::string& eventName) {
  if (auto* object = MusicObject()) Sound::PostEvent(eventName, object);
}
void SoundManager::ChangeMusic(const std::string& eventName) {
  auto* object = MusicObject();
  if (!object) return;
  // Must come before the new event: both use the same object, so stopping afterwards would silence
  // the new music as well.
  Sound::StopAll(object);
  Sound::PostEvent(eventName, object);
}
// Posts an event instead of calling Sound::StopAll, so what stops is up to the event of that name.
void SoundManager::StopAll(engine::SceneObject* object) { Sound::PostEvent("Stop_ALL", object); }

static void DescribeSoundManager() {
  using S = SoundManager;
  engine::Describe<S>("LuaSystem.SoundManager")
      .Static("Init", &S::Init)
      .Static("UpdateAkSoundVolume", &S::UpdateAkSoundVolume)
      .Static("GetAkSoundVolumeVal", &S::GetAkSoundVolumeVal)
      .Static("IsAkSoundVolumeOpen", &S::IsAkSoundVolumeOpen)
      .Static("SetAkSoundVolumeVal", &S::SetAkSoundVolumeVal)
      .Static("AkSoundVolumeOpen", &S::AkSoundVolumeOpen)
      .Static("GetYIMVolumeVal", &S::GetYIMVolumeVal)
      .Static("IsYIMVolumeOpen", &S::IsYIMVolumeOpen)
      .Static("SetYIMVolumeVal", &S::SetYIMVolumeVal)
      .Static("YIMVolumeOpen", &S::YIMVolumeOpen)
      .Static("PlayUISound", &S::PlayUISound)
      .Static("StopUISound", &S::StopUISound)
      .Static("PlayMenuMainMusic", &S::PlayMenuMainMusic)
      .Static("ChangeMusic", &S::ChangeMusic)
      .Static("StopAll", &S::StopAll);
}
static const engine::Description kSoundManagerTypes(&DescribeSoundManager);

}  // namespace LuaSystem
