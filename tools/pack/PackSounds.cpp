// Sounds are made by a small synthesiser:
//
//   Sounds "ui" {
//     clips = {
//       tick = {{wave = "sine", from = 900, to = 600, length = 0.06, volume = 0.5}},      layers, played together
//       tune = {tempo = 120, tracks = {{wave = "square", volume = 0.2, notes = "C4 E4 G4 - C5:2 ."}}} },
//     events = {Play_ui_click = {"tick"}, Play_BGM_Hall = {"tune", bus = "BGM", loop = true, action = "Switch"}} }
//
// Notes last one beat, or as many as stand behind the colon; "-" holds the last one, "." is silence.
#include <algorithm>
#include <cmath>
#include <sstream>

#include "Packer.h"
#include "engine/Sound.h"
#include "engine/Types.h"

using namespace engine;

namespace {

constexpr int kRate = 22050;

struct Noise {
  uint32_t seed = 1;
  float Next() {
    seed = seed * 1664525 + 1013904223;
    return static_cast<float>(seed >> 8) / 8388608.0f - 1;
  }
};

float Wave(const std::string& wave, float phase, Noise& noise) {
  float t = phase - std::floor(phase);
  if (wave == "square") return t < 0.5f ? 0.7f : -0.7f;
  if (wave == "pulse") return t < 0.2f ? 0.8f : -0.4f;
  if (wave == "saw") return t * 2 - 1;
  if (wave == "triangle") return 4 * std::abs(t - 0.5f) - 1;
  if (wave == "noise") return noise.Next();
  if (wave == "sine") return std::sin(t * 2 * kPi);
  throw std::runtime_error("unknown wave " + wave);
}

struct Tone {
  std::string wave = "sine";
  float from = 440, to = 440, length = 0.2f, volume = 0.5f, attack = 0.005f, release = 0, vibrato = 0, soften = 0;
};

void AddTone(std::vector<float>& samples, float start, const Tone& tone) {
  Noise noise;
  auto first = static_cast<size_t>(start * kRate), count = static_cast<size_t>(tone.length * kRate);
  if (samples.size() < first + count) samples.resize(first + count);
  float phase = 0, smooth = 0;
  float release = tone.release > 0 ? tone.release : tone.length;
  for (size_t i = 0; i < count; ++i) {
    float t = static_cast<float>(i) / kRate, part = static_cast<float>(i) / static_cast<float>(count);
    float pitch = tone.from * std::pow(tone.to / tone.from, part) * (1 + tone.vibrato * std::sin(t * 6 * 2 * kPi));
    phase += pitch / kRate;
    float value = Wave(tone.wave, phase, noise);
    smooth += (value - smooth) * (1 - tone.soften);
    float envelope =
        std::min({1.0f, t / std::max(tone.attack, 0.0005f), (tone.length - t) / std::max(release, 0.0005f)});
    samples[first + i] += smooth * envelope * tone.volume;
  }
}

float PitchOf(const std::string& note) {
  static const std::string names = "C D EF G A B";
  size_t step = names.find(note[0]);
  if (note.size() < 2 || step == names.npos) throw std::runtime_error("no note: " + note);
  size_t at = 1;
  int half = static_cast<int>(step);
  if (note[at] == '#') ++half, ++at;
  if (note[at] == 'b') --half, ++at;
  return 440.0f * std::pow(2.0f, static_cast<float>(half - 9 + (std::stoi(note.substr(at)) - 4) * 12) / 12);
}

Tone ReadTone(const Value& body) {
  Tone tone;
  tone.wave = body["wave"].Or<std::string>("sine");
  tone.from = body["from"].Or(440.0f);
  tone.to = body["to"].Or(tone.from);
  tone.length = body["length"].Or(0.2f);
  tone.volume = body["volume"].Or(0.5f);
  tone.attack = body["attack"].Or(0.005f);
  tone.release = body["release"].Or(0.0f);
  tone.vibrato = body["vibrato"].Or(0.0f);
  tone.soften = body["soften"].Or(0.0f);
  return tone;
}

void AddTrack(std::vector<float>& samples, const Value& track, float beat) {
  std::istringstream notes(track["notes"].ToText());
  Tone tone = ReadTone(track);
  float at = 0, lastStart = 0, lastLength = 0;
  std::string last;
  auto play = [&] {
    if (last.empty()) return;
    tone.from = tone.to = last == "x" ? 200 : PitchOf(last);
    tone.length =
        track["length"].IsNone() ? lastLength * beat * 0.95f : std::min(track["length"].To<float>(), lastLength * beat);
    AddTone(samples, lastStart * beat, tone);
    last.clear();
  };
  for (std::string word; notes >> word;) {
    float length = 1;
    if (size_t colon = word.find(':'); colon != word.npos)
      length = std::stof(word.substr(colon + 1)), word.resize(colon);
    if (word == "|") continue;
    if (word == "-") {
      lastLength += length;
    } else {
      play();
      if (word != ".") last = word, lastStart = at, lastLength = length;
    }
    at += length;
  }
  play();
  auto whole = static_cast<size_t>(at * beat * kRate);
  if (samples.size() < whole) samples.resize(whole);  // silence at the end belongs to a loop
  if (samples.size() > whole) samples.resize(whole);
}

SoundBankData::Clip MakeClip(const std::string& name, const Value& body) {
  std::vector<float> samples;
  if (Value tracks = body["tracks"]; !tracks.IsNone()) {
    std::vector<std::vector<float>> all;
    size_t longest = 0;
    for (int i = 0; i < tracks.Count(); ++i) {
      AddTrack(all.emplace_back(), tracks[i], 60 / body["tempo"].Or(120.0f));
      longest = std::max(longest, all.back().size());
    }
    samples.resize(longest);
    for (auto& track : all)  // short ones repeat
      for (size_t i = 0; i < longest && !track.empty(); ++i) samples[i] += track[i % track.size()];
  } else {
    for (int i = 0; i < body.Count(); ++i) AddTone(samples, body[i]["start"].Or(0.0f), ReadTone(body[i]));
  }
  SoundBankData::Clip clip{name, kRate, {}};
  for (float sample : samples) clip.samples.push_back(static_cast<int16_t>(std::tanh(sample) * 30000));
  return clip;
}

SoundBankData::EventEntry MakeEvent(const std::string& name, const Value& body, const SoundBankData& bank) {
  using Action = SoundBankData::Action;
  static const std::pair<const char*, Action> actions[] = {{"Play", Action::Play},
                                                           {"Stop", Action::Stop},
                                                           {"StopAll", Action::StopAll},
                                                           {"StopAllButMusic", Action::StopAllButMusic},
                                                           {"Switch", Action::Switch}};
  SoundBankData::EventEntry event;
  event.name = name;
  std::string action = body["action"].Or<std::string>("Play");
  auto known = std::find_if(std::begin(actions), std::end(actions), [&](auto& entry) { return action == entry.first; });
  if (known == std::end(actions)) throw std::runtime_error("event " + name + ": unknown action " + action);
  event.action = known->second;
  for (int i = 0; i < body.Count(); ++i) {
    event.clips.push_back(body[i].ToText());
    if (std::none_of(bank.clips.begin(), bank.clips.end(), [&](auto& clip) { return clip.name == event.clips.back(); }))
      throw std::runtime_error("event " + name + ": no clip " + event.clips.back());
  }
  event.bus = body["bus"].Or<std::string>("SFX");
  event.volume = body["volume"].Or(1.0f);
  event.pitch = body["pitch"].Or(1.0f);
  event.loop = body["loop"].Or(false);
  event.in3D = body["in3D"].Or(false);
  event.pitchParameter = body["parameter"].ToText();
  event.from = body["from"].Or(0.0f);
  event.to = body["to"].Or(100.0f);
  event.pitchAtEnd = body["pitchAtEnd"].Or(2.0f);
  return event;
}

Bytes MakeSounds(const Value& body, pack::Packer&) {
  SoundBankData bank;
  if (auto clips = body["clips"].ToMap())
    for (auto& [name, clip] : clips->entries) bank.clips.push_back(MakeClip(name.ToText(), clip));
  if (auto events = body["events"].ToMap())
    for (auto& [name, event] : events->entries) bank.events.push_back(MakeEvent(name.ToText(), event, bank));
  return bank.Write();
}

const pack::RegisterMaker sounds{{"Sounds", "soundbank", &MakeSounds}};

}  // namespace
