// Named sound events. An event plays, stops or switches sounds of loaded banks, on the object it is posted on. Names
// match without regard to case; an unknown one is a line in the log. Without a device all is the same, and silent.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Bytes.h"
#include "engine/SceneObject.h"

namespace engine {

// What a bank holds; made by the packer.
struct SoundBankData {
  struct Clip {
    std::string name;
    int rate = 22050;
    std::vector<int16_t> samples;  // one channel
  };
  enum class Action : uint8_t { Play, Stop, StopAll, StopAllButMusic, Switch };
  struct EventEntry {
    std::string name;
    Action action = Action::Play;
    std::vector<std::string> clips;  // to play one of, or to stop
    std::string bus = "SFX";         // "BGM", "SFX", "Voice"
    float volume = 1, pitch = 1;
    bool loop = false, in3D = false;
    std::string pitchParameter;  // a global parameter that raises the pitch, from `from` to `to`
    float from = 0, to = 100, pitchAtEnd = 2;
  };
  std::vector<Clip> clips;
  std::vector<EventEntry> events;
  Bytes Write() const;
  static SoundBankData Read(std::span<const uint8_t> bytes);
};

struct Sound {
  // False when there is no device; the game goes on in silence.
  static bool Open();
  static void Close();

  // Banks are the assets of this kind in open bundles, or files below one of the base paths.
  static void AddBasePath(const std::string& path);
  static bool LoadBank(std::string_view name);
  // One that is at hand, whose bundle may be closed by now. False for what is no bank.
  static bool LoadBank(const Asset& bank);
  static void UnloadBank(std::string_view name);

  // The playing id, 0 for none.
  static uint32_t PostEvent(std::string_view event, SceneObject* object);
  static void StopPlaying(uint32_t playingId);
  static void StopAll(SceneObject* object = nullptr);
  static bool IsPlaying(uint32_t playingId);
  // Global parameters; "Volume_BGM", "Volume_SFX" and "Volume_Voice" (0 to 100) are those of the buses.
  static void SetParameter(std::string_view name, float value);
  static float GetParameter(std::string_view name);

  // The frame's step: places, pitches, and what has ended.
  static void Update();
  static size_t PlayingCount();
};

// Sound that comes piece by piece, as a film has it, on the bus for effects. It falls silent while nothing comes.
class SoundStream {
 public:
  explicit SoundStream(int rate);  // two channels
  ~SoundStream();
  SoundStream(const SoundStream&) = delete;

  void Add(const std::vector<int16_t>& samples);
  void Play();
  void Pause();
  // Seconds that were added and are still to be heard.
  double Waiting();
  // Seconds of all that was added that have left the loudspeaker; none while it is silent.
  std::optional<double> Heard();

 private:
  void TakeBack();  // the pieces that have been heard
  int Status() const;

  int rate_;
  uint32_t source_ = 0;  // 0: no device
  bool isPlaying_ = false;
  double added_ = 0, over_ = 0;  // seconds; of the pieces that have been taken back
};

// Where sounds are heard from. The one that was switched on last counts.
class AudioListener : public Component {
 public:
  static AudioListener* Active();
  void OnEnable() override;
  void OnDisable() override;
};

// A bank that is loaded while this object is active.
class SoundBankUser : public Component {
 public:
  std::string bank;
  void OnEnable() override { Sound::LoadBank(bank); }
  void OnDisable() override { Sound::UnloadBank(bank); }
};

void DescribeSounds();

}  // namespace engine
