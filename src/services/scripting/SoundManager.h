// Music and interface sounds, and the player's volume settings.
#pragma once

#include <cstdint>
#include <string>

#include "engine/SceneObject.h"

namespace LuaSystem {

class SoundManager {
 public:
  // Applies the saved volumes.
  static void Init();
  // `type` is "Volume_BGM" or "Volume_SFX".
  static void UpdateAkSoundVolume(const std::string& type);
  static float GetAkSoundVolumeVal(const std::string& type);
  static bool IsAkSoundVolumeOpen(const std::string& type);
  static void SetAkSoundVolumeVal(const std::string& type, float val);
  static void AkSoundVolumeOpen(const std::string& type, bool open);
  // Volume of the voice chat.
  static float GetYIMVolumeVal();
  static bool IsYIMVolumeOpen();
  static void SetYIMVolumeVal(float val);
  static void YIMVolumeOpen(bool open);

  // Returns the playing id.
  static uint32_t PlayUISound(const std::string& eventName, engine::SceneObject* object);
  static void StopUISound(uint32_t playingId);
  static void PlayMenuMainMusic(const std::string& eventName);
  // Stops everything that plays on the game root, then starts this music.
  static void ChangeMusic(const std::string& eventName);
  static void StopAll(engine::SceneObject* object);
};

}  // namespace LuaSystem
