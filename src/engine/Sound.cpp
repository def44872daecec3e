/*
 * Plays named sound events through OpenAL, with the sounds and rules that loaded banks supply.
 * PostEvent finds an event in the index of all banks and starts a sound or ends some; each running
 * sound is an entry in the one shared State. Update, meant for once a frame, drops what is over,
 * refills tunes, and moves volume, pitch and position along. Ended sounds pass to a second list
 * that fades them before their sources go. Without a device the entries are still kept and end by
 * the clock. SoundStream queues pieces of stereo sound, for tunes as well as for films, and the
 * last part turns banks into bytes and back.
 */
#include "engine/Sound.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <random>

#include "engine/Bundle.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/PackedSound.h"
#include "engine/Time.h"

namespace engine {

namespace {

// Compares names without regard to upper and lower case.
struct AnyCase {
  using is_transparent = void;
  // The cast matters: tolower is undefined for negative values, which letters outside ASCII have
  // where char is signed.
  static int Letter(char c) { return std::tolower(static_cast<unsigned char>(c)); }
  bool operator()(std::string_view a, std::string_view b) const {
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                        [](char x, char y) { return Letter(x) < Letter(y); });
  }
};
// Two names are the same when neither sorts before the other, which is also how the maps below
// judge their keys.
bool IsSameName(std::string_view a, std::string_view b) { return !AnyCase()(a, b) && !AnyCase()(b, a); }
template <class T>
using ByName = std::map<std::string, T, AnyCase>;

class SoundBank : public Asset {
 public:
  std::shared_ptr<const SoundBankData> data;

 protected:
  size_t ContentSize() const override {
    size_t bytes = 0;
    for (const auto& clip : data->clips) bytes += clip.samples.size() * sizeof(int16_t) + clip.packed.size();
    return bytes;
  }
};

// A clip of a loaded bank. The buffer stays 0 until Begin first plays the clip, and is then used
// for each later sound of it.
struct Clip {
  const SoundBankData::Clip* data;
  ALuint buffer = 0;
};

// Sound in two channels is unpacked while it plays.
struct Tune {
  SoundStream stream;
  PackedSound rest;
  int rate;
  bool isLoop;

  // Once a frame. False when nothing is left to hear.
  bool GoOn() {
    constexpr double kAhead = 4, kNothing = 0.001;  // seconds; while a race loads, frames are long
    // Needs a stream that has a source. Without one Waiting stays 0 and Add does nothing, so a
    // looping tune would never leave this loop.
    while (stream.Waiting() < kAhead) {
      // The last piece has been added, but up to four seconds of it are still to be heard. The
      // sums of lengths may miss zero by a rounding error, hence the small tolerance.
      if (rest.IsOver() && !isLoop) return stream.Waiting() > kNothing;
      if (rest.IsOver()) rest.Rewind();
      stream.Add(rest.Take(static_cast<size_t>(rate)));
    }
    return true;
  }
};

struct Playing {
  uint32_t id;
  const SoundBankData::Clip* clip;  // belongs to a loaded bank; unloading that ends the sound first
  // Shares ownership of the whole bank, see IndexBanks, so the entry stays valid when the index is
  // rebuilt.
  std::shared_ptr<const SoundBankData::EventEntry> event;
  Ref<SceneObject> object;
  // Tells a sound whose object was destroyed, which must end, from one that never had an object.
  bool hadObject;
  ALuint source = 0;
  std::unique_ptr<Tune> tune = nullptr;  // whose source it is
  double ends;                           // time of its end, for when there is no device to ask
  std::optional<float> parameter = {};   // its object's value
  float pitch = 0;                       // follows the wanted one, since steps would be heard
  float began = Time::unscaledTime;
};

// A stopped sound that is faded out quickly, because cutting it off would click.
struct Fading {
  // Deleted by Fade, unless there is a tune: then it belongs to the tune's stream, which deletes
  // it.
  ALuint source;
  std::unique_ptr<Tune> tune;
  std::shared_ptr<const SoundBankData::EventEntry> event;  // keeps the tune's bank
  const SoundBankData::Clip* clip;
  float gain, perSecond;
};

struct State {
  State() {
    constexpr size_t kUsualSounds = 64;  // sounds playing at the same time
    playing.reserve(kUsualSounds);
    fading.reserve(kUsualSounds);
  }
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  ByName<std::shared_ptr<const SoundBankData>> banks;  // they stay loaded when their bundle is closed
  ByName<Clip> clips;
  ByName<std::shared_ptr<const SoundBankData::EventEntry>> events;
  ByName<float> parameters;
  std::vector<Playing> playing;
  std::vector<Fading> fading;
  std::vector<std::string> basePaths;
  // Streams between their Play and Pause. While there is one, Update turns the music down to
  // nothing.
  int films = 0;    // that are heard
  float music = 1;  // its volume beside what is more important
  uint32_t lastId = 0;
};
State& Get() {
  static auto* state = new State;
  return *state;
}

void IndexBanks() {
  State& state = Get();
  state.events.clear();
  // Each pointer leads to an event but shares ownership of its bank. Banks come in the order of
  // their names, so where two have an event of the same name, the later bank's is used.
  for (auto& [name, bank] : state.banks)
    for (auto& event : bank->events) state.events[event.name] = {bank, &event};
}

// Volumes run from 0 to 100 and are 100 until they are set: with Volume_SFX at 50, an event of
// volume 0.8 gets a gain of 0.4.
float BusGain(const std::string& bus) { return std::clamp(Sound::GetParameter("Volume_" + bus), 0.0f, 100.0f) / 100; }
float Gain(const Playing& playing) {
  const auto& event = *playing.event;
  // In a pause engines and the sea are still. Music goes on, and clicks are heard.
  if (Time::timeScale == 0 && event.loop && event.bus == "SFX") return 0;
  return event.volume * BusGain(event.bus) * (event.bus == "BGM" ? Get().music : 1);
}

float Pitch(const Playing& playing) {
  const SoundBankData::EventEntry& event = *playing.event;
  // An empty range would divide by zero below.
  if (event.pitchParameter.empty() || event.to == event.from) return event.pitch;
  float value = playing.parameter ? *playing.parameter : Sound::GetParameter(event.pitchParameter);
  // Goes evenly from the normal pitch at `from` to `pitchAtEnd` times that at `to`, and stays
  // level outside. From 0 to 100 with a pitch of 1 and 2 at the end, a value of 50 gives 1.5.
  // `from` may also be the larger one.
  return event.pitch * (1 + (event.pitchAtEnd - 1) * Clamp01((value - event.from) / (event.to - event.from)));
}

// OpenAL is right-handed, so z changes its sign.
void Place(const Playing& playing) {
  if (!playing.event->in3D || !playing.object) return;
  Vector3 p = playing.object->GetTransform().Position();
  alSource3f(playing.source, AL_POSITION, p.x, p.y, -p.z);
}

// Hands the source over to the fading list. The speed depends on the gain, so music takes half a
// second and other sounds 0.06 seconds, however loud they were. The entry itself stays with id 0,
// because EndWhere is still walking through the list; it removes such entries afterwards.
void End(Playing& playing) {
  if (float gain = Gain(playing); playing.source)
    Get().fading.push_back({playing.source, std::move(playing.tune), playing.event, playing.clip, gain,
                            gain / (playing.event->bus == "BGM" ? 0.5f : 0.06f)});
  playing.source = 0;
  playing.id = 0;
}

// With a second or more, all fading sounds end at once.
void Fade(float seconds) {
  std::erase_if(Get().fading, [=](Fading& fading) {
    // Asked before the gain is lowered, so a sound that reaches 0 in this call is removed in the
    // next one.
    bool over = fading.gain <= 0 || seconds >= 1;  // it was silent for a whole frame
    fading.gain = std::max(fading.gain - fading.perSecond * seconds, 0.0f);
    if (!over)
      alSourcef(fading.source, AL_GAIN, fading.gain);
    else if (!fading.tune)
      alDeleteSources(1, &fading.source);
    return over;
  });
}

template <class F>
void EndWhere(F fits) {
  for (Playing& playing : Get().playing)
    if (playing.id && fits(playing)) End(playing);
  std::erase_if(Get().playing, [](const Playing& playing) { return playing.id == 0; });
}

// Most sounds have fewer samples a second than the device. What the usual way puts between them is heard as a hiss.
ALint SmoothResampler() {
  // Without the extension there is no function to ask for names, so the count is 0 and the default
  // is taken.
  static const auto name = reinterpret_cast<LPALGETSTRINGISOFT>(alGetProcAddress("alGetStringiSOFT"));
  for (ALint i = 0, count = name ? alGetInteger(AL_NUM_RESAMPLERS_SOFT) : 0; i < count; ++i)
    if (std::string_view(name(AL_RESAMPLER_NAME_SOFT, i)).find("Sinc") != std::string_view::npos) return i;
  return alGetInteger(AL_DEFAULT_RESAMPLER_SOFT);
}
ALuint MakeSource() {
  // Asked once, at the first source. That needs a current context, which is why callers check for
  // one first.
  static const ALint resampler = SmoothResampler();
  ALuint source = 0;
  alGenSources(1, &source);
  alSourcei(source, AL_SOURCE_RESAMPLER_SOFT, resampler);
  return source;
}

// The menu's tune is stopped and played by each place that wants it. It goes on there instead of beginning anew.
std::unique_ptr<Tune> TakeFading(const SoundBankData::Clip& clip) {
  auto& fading = Get().fading;
  auto found = std::ranges::find_if(
      fading, [&](const Fading& sound) { return sound.clip == &clip && sound.tune && sound.tune->isLoop; });
  // Only looping tunes are taken over, and only for this very clip.
  if (found == fading.end()) return nullptr;
  std::unique_ptr<Tune> tune = std::move(found->tune);
  // Taken off the list, so that Fade neither lowers its volume further nor ends it.
  fading.erase(found);
  return tune;
}

// Gives it a source, and lets that be heard. `length` is that of its clip in seconds.
void Begin(Playing& playing, Clip& clip, double length) {
  const SoundBankData::Clip& data = *clip.data;
  const bool isLoop = playing.event->loop, isPlace = playing.event->in3D && playing.hadObject;
  // Packed clips are stereo and get a stream; the others are mono and play from one buffer that
  // holds the whole clip.
  if (!data.packed.empty()) {
    if (isLoop) playing.tune = TakeFading(data);
    if (!playing.tune)
      playing.tune.reset(new Tune{SoundStream(data.rate), PackedSound(data.packed), data.rate, isLoop});
    playing.source = playing.tune->stream.Source();
    // Puts the first seconds into the queue, since a source with nothing queued would stop at
    // once.
    if (playing.source) playing.tune->GoOn();
  } else {
    if (!clip.buffer) {
      alGenBuffers(1, &clip.buffer);
      alBufferData(clip.buffer, AL_FORMAT_MONO16, data.samples.data(), static_cast<ALsizei>(data.samples.size() * 2),
                   data.rate);
    }
    playing.source = MakeSource();
    alSourcei(playing.source, AL_BUFFER, static_cast<ALint>(clip.buffer));
    alSourcei(playing.source, AL_LOOPING, isLoop);
    // A sound without a place stays at the listener's own position, so it has no direction and
    // does not grow fainter.
    alSourcei(playing.source, AL_SOURCE_RELATIVE, !isPlace);
    // Engines in step would sound like one.
    if (isPlace && isLoop) {
      // Successive ids start at well separated points of the loop: ids 1, 2 and 3 begin at 0.618,
      // 0.236 and 0.854 of its length. For a loop of 2 seconds, id 3 starts 1.708 seconds in.
      const double part = playing.id * 0.618;
      alSourcef(playing.source, AL_SEC_OFFSET, static_cast<float>((part - std::floor(part)) * length));
    }
    Place(playing);
    // Full volume up to a distance of 8; under the distance model that Open chooses, it is half at
    // 16.
    alSourcef(playing.source, AL_REFERENCE_DISTANCE, 8);
  }
  // OpenAL may have no more sources to give. The entry is kept all the same, and Update ends it by
  // the clock.
  if (!playing.source) return;
  alSourcef(playing.source, AL_GAIN, Gain(playing));
  // A new sound starts at the wanted pitch; gliding is for later changes.
  alSourcef(playing.source, AL_PITCH, playing.pitch = Pitch(playing));
  ALint status = 0;
  alGetSourcei(playing.source, AL_SOURCE_STATE, &status);
  // A tune taken back from fading still plays, and playing it again would start it over. This does
  // not go through SoundStream::Play, which would count the tune as a film and so silence the
  // music.
  if (status != AL_PLAYING) alSourcePlay(playing.source);
}

uint32_t Play(const std::shared_ptr<const SoundBankData::EventEntry>& entry, SceneObject* object) {
  State& state = Get();
  const SoundBankData::EventEntry& event = *entry;
  // Also keeps the remainder below from dividing by zero.
  if (event.clips.empty()) return 0;
  // Takes turns among the clips by the number of sounds started so far: after 7 sounds, an event
  // with 3 clips plays the one at index 1. Other events' sounds count too, so a clip can come
  // twice in a row.
  const std::string& name = event.clips[static_cast<size_t>(state.lastId) % event.clips.size()];
  auto found = state.clips.find(name);
  if (found == state.clips.end()) {
    console::Warning("sound event " + event.name + " wants the missing clip " + name);
    return 0;
  }
  Clip& clip = found->second;
  const SoundBankData::Clip& data = *clip.data;
  double length = static_cast<double>(data.samples.size() + PackedSound::Length(data.packed)) / data.rate;
  // Seven karts that boost at once are not seven times as loud, nor are two parcels that one kart takes.
  constexpr float kAtOnce = 0.08f;
  // For a sound with a place, the same event from any object counts as a repetition; for others,
  // only one with the same object. A repetition returns 0, as there is no new sound that could be
  // stopped.
  const bool isPlace = event.in3D && object;
  if (!event.loop && std::any_of(state.playing.begin(), state.playing.end(), [&](const Playing& other) {
        return other.event == entry && (isPlace || other.object.Get() == object) &&
               Time::unscaledTime - other.began < kAtOnce;
      }))
    return 0;
  // Entered without a device too, so IsPlaying and PlayingCount still answer. The end of a loop is
  // put so far off that the clock never ends it.
  Playing playing{.id = ++state.lastId,
                  .clip = clip.data,
                  .event = entry,
                  .object = object,
                  .hadObject = object != nullptr,
                  .ends = event.loop ? 1e30 : Time::RealtimeSinceStartup() + length};
  if (state.context) Begin(playing, clip, length);
  state.playing.push_back(std::move(playing));
  return state.lastId;
}

}  // namespace

bool Sound::Open() {
  State& state = Get();
  if (state.context) return true;
  state.device = alcOpenDevice(nullptr);
  // Many loud sounds at once are pressed together instead of cut off.
  const ALCint wishes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, ALC_MAX_AUXILIARY_SENDS, 0, 0};
  state.context = state.device ? alcCreateContext(state.device, wishes) : nullptr;
  if (!state.context) {
    console::Info("no sound device: the game is silent");
    return false;
  }
  alcMakeContextCurrent(state.context);
  alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
  return true;
}

void Sound::Close() {
  State& state = Get();
  // The order matters: OpenAL does not delete a buffer that a source still uses, so all sources go
  // first, the fading ones included. The context must still be current for both.
  StopAll();
  Fade(1);
  for (auto& [name, clip] : state.clips)
    if (clip.buffer) alDeleteBuffers(1, &clip.buffer);
  state.clips.clear();
  alcMakeContextCurrent(nullptr);
  if (state.context) alcDestroyContext(std::exchange(state.context, nullptr));
  if (state.device) alcCloseDevice(std::exchange(state.device, nullptr));
}

void Sound::AddBasePath(const std::string& path) {
  auto& paths = Get().basePaths;
  // The newest path goes to the front, so its banks are found before those of older paths. A path
  // that is already known keeps its place.
  if (std::find(paths.begin(), paths.end(), path) == paths.end()) paths.insert(paths.begin(), path);
}

static void AddBank(std::string_view name, const std::shared_ptr<const SoundBankData>& bank) {
  State& state = Get();
  state.banks[std::string(name)] = bank;
  // These point into the bank, whose data is constant, so they hold for as long as `banks` keeps
  // it.
  for (auto& clip : bank->clips) state.clips[clip.name] = {&clip};
  IndexBanks();
}

bool Sound::LoadBank(std::string_view name) {
  State& state = Get();
  if (state.banks.contains(name)) return true;
  std::shared_ptr<const SoundBankData> bank;
  // Files come before bundles. A damaged file only causes a warning, and the next path is tried.
  for (const std::string& path : state.basePaths) {
    auto bytes = files::IsPlainRelative(name) ? files::Read(path + std::string(name) + ".bnk") : std::nullopt;
    if (!bytes) continue;
    try {
      bank = std::make_shared<SoundBankData>(SoundBankData::Read(*bytes));
      break;
    } catch (const std::exception& error) {
      console::Warning("sound bank " + std::string(name) + ": " + error.what());
    }
  }
  for (Bundle* bundle : Bundle::All())
    for (const std::string& asset : bundle->Names(TypeOf<SoundBank>()))
      if (!bank && IsSameName(asset, name))
        if (Ref<SoundBank> found = bundle->Load<SoundBank>(asset)) {
          // The data is shared, so it survives when the asset is destroyed below.
          bank = found->data;
          constexpr uint32_t kBundleAndThis = 2;  // the bundle reads it again when it is wanted again
          if (found.Count() == kBundleAndThis) DestroyNow(found);
        }
  if (!bank) return console::Warning("no sound bank " + std::string(name)), false;
  AddBank(name, bank);
  return true;
}
bool Sound::LoadBank(const Asset& bank) {
  auto* found = dynamic_cast<const SoundBank*>(&bank);
  // A bank that is already loaded counts as a success; false only means that the asset is no sound
  // bank.
  if (found && !Get().banks.contains(bank.name)) AddBank(bank.name, found->data);
  return found != nullptr;
}

void Sound::UnloadBank(std::string_view name) {
  State& state = Get();
  auto found = state.banks.find(name);
  if (found == state.banks.end()) return;
  for (auto& clip : found->second->clips) {
    EndWhere([&](const Playing& playing) { return IsSameName(playing.clip->name, clip.name); });
    // EndWhere has only moved the sounds to the fading list, where their sources still use the
    // buffer. Fade(1) deletes those first, and cuts off all other fading sounds too. Packed clips
    // have no buffer and may fade out, since the fading entry keeps their bank.
    if (ALuint buffer = state.clips[clip.name].buffer) Fade(1), alDeleteBuffers(1, &buffer);
    state.clips.erase(clip.name);
  }
  state.banks.erase(found);
  IndexBanks();
}

uint32_t Sound::PostEvent(std::string_view name, SceneObject* object) {
  auto found = Get().events.find(name);
  if (found == Get().events.end()) {
    console::Info("unknown sound event " + std::string(name));
    return 0;
  }
  const SoundBankData::EventEntry& event = *found->second;
  // Stop goes by clips: it ends whatever plays one of the clips that the stopping event lists,
  // whichever event started it.
  auto isNamed = [&](const Playing& playing) {
    return std::any_of(event.clips.begin(), event.clips.end(),
                       [&](const std::string& clip) { return IsSameName(clip, playing.clip->name); });
  };
  using Action = SoundBankData::Action;
  switch (event.action) {
    case Action::Play: return Play(found->second, object);
    case Action::Stop:
      EndWhere([&](const Playing& playing) { return (!object || playing.object.Get() == object) && isNamed(playing); });
      return 0;
    case Action::StopAll:
      EndWhere([&](const Playing& playing) { return !object || playing.object.Get() == object; });
      return 0;
    case Action::StopAllButMusic:
      EndWhere([&](const Playing& playing) { return playing.event->bus != "BGM"; });
      return 0;
    case Action::Switch:  // replaces what plays on the same bus
      // The object does not matter here. When the new event loops the same packed clip, End moves
      // the tune to the fading list and Play takes it back from there, so the music goes on
      // without a break.
      EndWhere([&](const Playing& playing) { return playing.event->bus == event.bus; });
      return Play(found->second, object);
  }
  return 0;
}

void Sound::StopPlaying(uint32_t playingId) {
  // PostEvent returns 0 when nothing was started, so a caller may pass its result on unchecked.
  if (playingId) EndWhere([=](const Playing& playing) { return playing.id == playingId; });
}
void Sound::StopAll(SceneObject* object) {
  EndWhere([=](const Playing& playing) { return !object || playing.object.Get() == object; });
}
bool Sound::IsPlaying(uint32_t playingId) {
  return playingId && std::any_of(Get().playing.begin(), Get().playing.end(),
                                  [=](const Playing& playing) { return playing.id == playingId; });
}
size_t Sound::PlayingCount() { return Get().playing.size(); }
bool Sound::Knows(std::string_view event) { return Get().events.contains(event); }

void Sound::SetParameter(std::string_view name, float value) {
  auto& known = Get().parameters;
  auto found = known.find(name);
  if (found == known.end()) found = known.emplace(name, 0.0f).first;
  found->second = value;
}
float Sound::GetParameter(std::string_view name) {
  auto found = Get().parameters.find(name);
  if (found != Get().parameters.end()) return found->second;
  // A volume that nobody has set is full, while other parameters start at 0. A shorter name is no
  // problem, as substr takes what there is.
  return IsSameName(name.substr(0, 7), "Volume_") ? 100.0f : 0.0f;
}

void Sound::SetParameterOf(const SceneObject& object, std::string_view name, float value) {
  // Reaches only sounds that are already playing. One that starts later follows the shared
  // parameter until this is called again.
  for (Playing& playing : Get().playing)
    if (playing.object.Get() == &object && IsSameName(playing.event->pitchParameter, name)) playing.parameter = value;
}

void Sound::Update() {
  State& state = Get();
  double now = Time::RealtimeSinceStartup();
  EndWhere([&](const Playing& playing) {
    if (playing.hadObject && !playing.object) return true;
    if (!playing.source) return playing.ends <= now;
    // Refills the queue before the source is asked for its state, so a tune that ran dry has
    // something to play when it is started again.
    const bool goesOn = playing.tune && playing.tune->GoOn();
    ALint status = 0;
    alGetSourcei(playing.source, AL_SOURCE_STATE, &status);
    if (goesOn && status != AL_PLAYING) alSourcePlay(playing.source);  // a frame was longer than what was ahead
    // A stopped source does not mean that a tune is over, since it may only have run dry; GoOn
    // decides that.
    return playing.tune ? !goesOn : status == AL_STOPPED;
  });
  // Stands before the return below, because sounds must fade out even when nothing else is
  // playing.
  Fade(Time::unscaledDeltaTime);
  if (!state.context || state.playing.empty()) return;
  if (AudioListener* listener = AudioListener::Active()) {
    const Transform& ear = listener->GetTransform();
    Vector3 p = ear.Position(), f = ear.Forward(), u = ear.Up();
    const float direction[] = {f.x, f.y, -f.z, u.x, u.y, -u.z};
    alListener3f(AL_POSITION, p.x, p.y, -p.z);
    alListenerfv(AL_ORIENTATION, direction);
  }
  // The share of the remaining distance to go in this frame: 0.2 at 60 frames a second, so a pitch
  // on its way from 1 to 1.5 is 1.1 and then 1.18. The limit keeps frames longer than a twelfth of
  // a second from overshooting.
  const float glide = std::min(Time::unscaledDeltaTime * 12, 1.0f);
  constexpr float kBehind = 0.65f;
  const bool isBehind = std::any_of(state.playing.begin(), state.playing.end(),
                                    [](const Playing& playing) { return playing.event->overMusic; });
  const float music = state.films > 0 ? 0 : isBehind ? kBehind : 1;
  // Moves half as fast as the pitch. Gain applies it to the BGM bus only.
  state.music += (music - state.music) * glide * 0.5f;
  for (Playing& playing : state.playing) {
    playing.pitch += (Pitch(playing) - playing.pitch) * glide;
    alSourcef(playing.source, AL_GAIN, Gain(playing));
    alSourcef(playing.source, AL_PITCH, playing.pitch);
    Place(playing);
  }
}

// ---- streams ----

SoundStream::SoundStream(int rate) : rate_(rate) {
  // Without a device the source stays 0. Add then drops its samples, Waiting gives 0 and Heard
  // gives nothing.
  if (!Get().context) return;
  source_ = MakeSource();
  alSourcei(source_, AL_SOURCE_RELATIVE, true);
}

SoundStream::~SoundStream() {
  // Takes the stream out of the count of films, even when it has no source.
  Pause();
  if (!source_) return;
  // Stopping marks all queued buffers as played, so TakeBack can remove and delete every one
  // before the source goes.
  alSourceStop(source_);
  TakeBack();
  alDeleteSources(1, &source_);
}

void SoundStream::Add(const std::vector<int16_t>& samples) {
  if (!source_ || samples.empty()) return;
  // Must come before the new buffer is queued, because it rewinds a source that has run dry.
  TakeBack();
  ALuint buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), static_cast<ALsizei>(samples.size() * 2), rate_);
  alSourceQueueBuffers(source_, 1, &buffer);
  // Two channels share the samples: 88200 of them at a rate of 44100 last one second.
  added_ += static_cast<double>(samples.size()) / 2 / rate_;
  // Starts the source again if it ran dry, and brings its volume up to date.
  if (isPlaying_) Play();
}

void SoundStream::Play() {
  // Counted once, however often Play is called; Pause takes back only what was counted.
  if (!std::exchange(isPlaying_, true)) ++Get().films;
  if (!source_) return;
  alSourcef(source_, AL_GAIN, BusGain("SFX"));
  if (Status() != AL_PLAYING) alSourcePlay(source_);
}

void SoundStream::Pause() {
  if (std::exchange(isPlaying_, false)) --Get().films;
  if (source_) alSourcePause(source_);
}

void SoundStream::TakeBack() {
  ALint count = 0;
  alGetSourcei(source_, AL_BUFFERS_PROCESSED, &count);
  for (; count > 0; --count) {
    ALuint buffer = 0;
    ALint bytes = 0;
    alSourceUnqueueBuffers(source_, 1, &buffer);
    alGetBufferi(buffer, AL_SIZE, &bytes);
    // Four bytes make one moment of sound, two for each channel, so 176400 bytes at a rate of
    // 44100 are one second.
    over_ += static_cast<double>(bytes) / 4 / rate_;
    alDeleteBuffers(1, &buffer);
  }
  // OpenAL counts everything queued on a stopped source as played, so rewind it before more is added.
  if (Status() == AL_STOPPED) alSourceRewind(source_);
}

int SoundStream::Status() const {
  ALint status = AL_INITIAL;
  if (source_) alGetSourcei(source_, AL_SOURCE_STATE, &status);
  return status;
}

double SoundStream::Waiting() {
  if (!source_) return 0;
  TakeBack();
  // Whole pieces only: the one being played counts in full until it is over.
  return added_ - over_;
}

std::optional<double> SoundStream::Heard() {
  if (Status() != AL_PLAYING) return std::nullopt;
  TakeBack();
  // The position in the queue, minus the time that sound takes from there to the ear.
  static const auto getPlace = reinterpret_cast<LPALGETSOURCEDVSOFT>(alGetProcAddress("alGetSourcedvSOFT"));
  double place[2] = {};
  getPlace(source_, AL_SEC_OFFSET_LATENCY_SOFT, place);
  // Seconds since the stream began. With 3 seconds taken back, 0.5 into the queue and a delay of
  // 0.05, the listener is at 3.45.
  return over_ + place[0] - place[1];
}

// ---- sources ----

static std::vector<SoundBankUser*>& BankUsers() {
  static auto* users = new std::vector<SoundBankUser*>;
  return *users;
}
void SoundBankUser::OnEnable() {
  BankUsers().push_back(this);
  Sound::LoadBank(bank);
}
void SoundBankUser::OnDisable() {
  // Removed before the others are asked, or it would find itself. Only the last user of a bank
  // unloads it; while there are others, just the sounds of this object end.
  std::erase(BankUsers(), this);
  auto hasSame = [this](const SoundBankUser* other) { return IsSameName(other->bank, bank); };
  if (std::ranges::any_of(BankUsers(), hasSame))
    Sound::StopAll(&Owner());
  else
    Sound::UnloadBank(bank);
}

void SoundSource::OnEnable() {
  // With a pause, the first sound waits for its full length; without one it starts at once.
  wait_ = pause;
  if (pause == 0) playing_ = Sound::PostEvent(event, &Owner());
}

void SoundSource::Update() {
  // The wait runs only while nothing is playing, so the pause is counted from the end of a sound.
  if (Sound::IsPlaying(playing_) || (wait_ -= Time::deltaTime) > 0) return;
  static std::minstd_rand dice;
  playing_ = Sound::PostEvent(event, &Owner());
  constexpr float kMissing = 10;  // seconds until it asks again for a sound that is not there
  // Varies by half either way: a pause of 10 lasts between 5 and 15 seconds, which keeps several
  // sources from falling into step.
  wait_ = playing_ ? pause * std::uniform_real_distribution<float>(0.5f, 1.5f)(dice) : kMissing;
}

// ---- listeners ----

static std::vector<AudioListener*>& Listeners() {
  static auto* list = new std::vector<AudioListener*>;
  return *list;
}
// The one enabled last. When it is disabled, the one before it takes over again.
AudioListener* AudioListener::Active() { return Listeners().empty() ? nullptr : Listeners().back(); }
void AudioListener::OnEnable() { Listeners().push_back(this); }
void AudioListener::OnDisable() { std::erase(Listeners(), this); }

// ---- banks as bytes ----

Bytes SoundBankData::Write() const {
  // Read takes the fields in exactly this order and with these widths, so both must change
  // together. The counts limit a bank to 65535 clips and 65535 events, and an event to 255 clips.
  ByteWriter writer;
  writer.Write(static_cast<uint16_t>(clips.size()));
  for (const Clip& clip : clips) {
    writer.WriteText(clip.name);
    writer.Write(static_cast<int32_t>(clip.rate));
    writer.Write(static_cast<int32_t>(clip.samples.size()));
    writer.WriteBytes({reinterpret_cast<const uint8_t*>(clip.samples.data()), clip.samples.size() * 2});
    writer.Write(static_cast<int32_t>(clip.packed.size()));
    writer.WriteBytes(clip.packed);
  }
  writer.Write(static_cast<uint16_t>(events.size()));
  for (const EventEntry& event : events) {
    writer.WriteText(event.name);
    writer.Write(static_cast<uint8_t>(event.action));
    writer.Write(static_cast<uint8_t>(event.clips.size()));
    for (const std::string& clip : event.clips) writer.WriteText(clip);
    writer.WriteText(event.bus);
    writer.WriteText(event.pitchParameter);
    // One bit for each: a loop that is also over music is written as 1 + 4 = 5.
    writer.Write(static_cast<uint8_t>(event.loop | event.in3D << 1 | event.overMusic << 2));
    for (float number : {event.volume, event.pitch, event.from, event.to, event.pitchAtEnd}) writer.Write(number);
  }
  return writer.Take();
}

SoundBankData SoundBankData::Read(std::span<const uint8_t> bytes) {
  ByteReader reader(bytes);
  SoundBankData bank;
  bank.clips.resize(reader.ReadCount<uint16_t>(13));
  for (Clip& clip : bank.clips) {
    clip.name = reader.ReadText();
    clip.rate = reader.Read<int32_t>();
    clip.samples.resize(reader.ReadCount<int32_t>(2));
    auto samples = reader.ReadBytes(clip.samples.size() * 2);
    // An empty vector may have a null pointer, which memcpy must not get even for zero bytes.
    if (!samples.empty()) std::memcpy(clip.samples.data(), samples.data(), samples.size());
    auto packed = reader.ReadBytes(reader.ReadCount<int32_t>(1));
    clip.packed.assign(packed.begin(), packed.end());
    // The rate divides lengths when a clip is played, so it must not be 0.
    if (clip.rate < 1000 || clip.rate > 192000 || clip.packed.size() % 2 || clip.packed.size() == 2)
      reader.Fail();  // half a block, or one without samples
  }
  bank.events.resize(reader.ReadCount<uint16_t>(26));
  for (EventEntry& event : bank.events) {
    event.name = reader.ReadText();
    event.action = static_cast<Action>(reader.Read<uint8_t>());
    event.clips.resize(reader.ReadCount<uint8_t>(1));
    for (std::string& clip : event.clips) clip = reader.ReadText();
    event.bus = reader.ReadText();
    event.pitchParameter = reader.ReadText();
    uint8_t flags = reader.Read<uint8_t>();
    event.loop = flags & 1;
    event.in3D = flags & 2;
    event.overMusic = flags & 4;
    for (float* number : {&event.volume, &event.pitch, &event.from, &event.to, &event.pitchAtEnd})
      *number = reader.Read<float>();
    // PostEvent's switch knows no action beyond the last one.
    if (event.action > Action::Switch) reader.Fail();
  }
  // Errors are gathered in the reader and judged once, here. Bytes left over count as damage too.
  // LoadBank catches this for files and tries the next path.
  if (!reader.Ok() || !reader.AtEnd()) throw std::runtime_error("damaged sound bank");
  return bank;
}

void DescribeSounds() {
  Describe<SoundBank>("SoundBank", "Asset");
  Describe<AudioListener>("AudioListener", "Component");
  Describe<SoundBankUser>("SoundBankUser", "Component").Field("bank", &SoundBankUser::bank);
  Describe<SoundSource>("SoundSource", "Component")
      .Field("event", &SoundSource::event)
      .Field("pause", &SoundSource::pause);
  // LoadBank has two forms, so the cast picks the one that takes a name.
  Describe<Sound>("Sound")
      .Static("PostEvent", &Sound::PostEvent)
      .Static("StopPlaying", &Sound::StopPlaying)
      .Static("SetParameter", &Sound::SetParameter)
      .Static("LoadBank", static_cast<bool (*)(std::string_view)>(&Sound::LoadBank))
      .Static("UnloadBank", &Sound::UnloadBank)
      .Static("PlayingCount", &Sound::PlayingCount);
  RegisterAssetKind({"soundbank", &TypeOf<SoundBank>(),
                     [](std::span<const uint8_t> bytes, const Bundle&, const std::string&) -> Object* {
                       // Read before the asset is made, so that nothing is left behind when
                       // damaged bytes make it throw.
                       auto data = std::make_shared<SoundBankData>(SoundBankData::Read(bytes));
                       auto* bank = new SoundBank;
                       bank->data = std::move(data);
                       return bank;
                     }});
}

}  // namespace engine
