// Named sound events. An event plays, stops or switches sounds of the loaded banks, at the object it is posted on.
// Names ignore upper and lower case; an unknown one is a line in the log. Without a device everything works the same,
// in silence.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Bytes.h"
#include "engine/SceneObject.h"

namespace engine {

// The content of a bank, as the packer writes it.
struct SoundBankData {
  struct Clip {
    std::string name;
    int rate = 22050;
    std::vector<int16_t> samples;  // one channel
    Bytes packed;                  // or two, from PackedSound
  };
  enum class Action : uint8_t { Play, Stop, StopAll, StopAllButMusic, Switch };
  struct EventEntry {
    std::string name;
    Action action = Action::Play;
    std::vector<std::string> clips;  // for Play one of them is chosen; Stop stops all of them
    std::string bus = "SFX";         // "BGM", "SFX", "Voice"
    float volume = 1, pitch = 1;
    bool loop = false, in3D = false;
    bool overMusic = false;      // the music steps back while it plays
    std::string pitchParameter;  // as this parameter goes from `from` to `to`, the pitch rises to `pitchAtEnd`
    float from = 0, to = 100, pitchAtEnd = 2;
  };
  std::vector<Clip> clips;
  std::vector<EventEntry> events;
  Bytes Write() const;
  static SoundBankData Read(std::span<const uint8_t> bytes);
};

struct Sound {
  // False when there is no sound device; the game then goes on in silence.
  static bool Open();
  static void Close();

  // A bank is an asset of an open bundle, or a file below one of the base paths.
  static void AddBasePath(const std::string& path);
  static bool LoadBank(std::string_view name);
  // Loads a bank from an asset, whose bundle may be closed by now. False when the asset is no bank.
  static bool LoadBank(const Asset& bank);
  static void UnloadBank(std::string_view name);

  // Returns an id for StopPlaying and IsPlaying, or 0 when nothing plays.
  static uint32_t PostEvent(std::string_view event, SceneObject* object);
  static void StopPlaying(uint32_t playingId);
  static void StopAll(SceneObject* object = nullptr);
  static bool IsPlaying(uint32_t playingId);
  static bool Knows(std::string_view event);
  // Global parameters. "Volume_BGM", "Volume_SFX" and "Volume_Voice" (0 to 100) set the volumes of the buses.
  static void SetParameter(std::string_view name, float value);
  static float GetParameter(std::string_view name);
  // What an object is playing may have a value of its own.
  static void SetParameterOf(const SceneObject& object, std::string_view name, float value);

  // The frame's step: moves sounds with their objects, updates pitches and drops sounds that have ended.
  static void Update();
  static size_t PlayingCount();
};

// Sound that is delivered piece by piece. That of a film, which calls Play, is on the effects bus, and the music is
// silent meanwhile. It pauses while no piece is there.
class SoundStream {
 public:
  explicit SoundStream(int rate);  // two channels
  ~SoundStream();
  SoundStream(const SoundStream&) = delete;

  void Add(const std::vector<int16_t>& samples);
  void Play();
  void Pause();
  uint32_t Source() const { return source_; }
  // Seconds of added sound that have not been played yet.
  double Waiting();
  // Seconds of sound that the listener has heard; none while it is silent.
  std::optional<double> Heard();

 private:
  void TakeBack();  // frees the pieces that have been played
  int Status() const;

  int rate_;
  uint32_t source_ = 0;  // 0: no device
  bool isPlaying_ = false;
  double added_ = 0, over_ = 0;  // seconds: added in all, and in pieces freed since
};

// Sounds are heard from this object. Of several listeners, the one that was enabled last counts.
class AudioListener : public Component {
 public:
  static AudioListener* Active();
  void OnEnable() override;
  void OnDisable() override;
};

// Keeps a bank loaded while this object is active. Several objects may have the same one.
class SoundBankUser : public Component {
 public:
  std::string bank;
  void OnEnable() override;
  void OnDisable() override;
};

// Sounds from here while this object is active. What ends begins again, after about as many seconds as `pause` says.
class SoundSource : public Component {
 public:
  std::string event;
  float pause = 0;
  void OnEnable() override;
  void OnDisable() override { Sound::StopPlaying(playing_); }
  void Update() override;

 private:
  uint32_t playing_ = 0;
  float wait_ = 0;
};

void DescribeSounds();

}  // namespace engine
