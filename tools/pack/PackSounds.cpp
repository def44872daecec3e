// Sounds are made by a small synthesiser:
//
//   Sounds "ui" {
//     clips = {
//       tick = {loudness = -20, {wave = "sine", from = 900, to = "C5", length = 0.06}},     layers, played together
//       hum = {loop = 1, {wave = "saw", from = 55}},          layers without a length sound all through a loop
//       tune = {tempo = 120, loop = true, tracks = {{bell, volume = 0.2, notes = "C4 E4+G4 - C5!:2 . | x x"}}} },
//     events = {Play_ui_click = {"tick"}, Play_BGM_Hall = {"tune", bus = "BGM", loop = true, action = "Switch"}} }
//
// A track has an instrument, which is a list of layers. Notes last one beat, or as many as stand behind the colon; "-"
// holds the last one, "." is silence, "+" joins what sounds together, "!" is louder, and "x" is for drums, which have
// pitches of their own. Layers are held as long as the note, unless they have a length. Short tracks repeat. `swing`
// makes the second half of each beat late by that part of a beat.
//
// What has a side somewhere, from -1 (left) to 1, is made in two channels. A track that is `wide` is played twice,
// slightly out of tune, so far to the left and to the right. With `strum`, the notes of a chord follow each other by so
// many seconds.
#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <sstream>

#include "Packer.h"
#include "Synthesiser.h"
#include "engine/PackedSound.h"
#include "engine/Sound.h"
#include "pack/InParallel.h"

using namespace engine;

namespace {

float PitchOf(const std::string& note) {
  static const std::string names = "C D EF G A B";
  size_t step = note.empty() ? names.npos : names.find(note[0]);
  if (note.size() < 2 || step == names.npos) throw std::runtime_error("no note: " + note);
  size_t at = 1;
  int half = static_cast<int>(step);
  if (note[at] == '#') ++half, ++at;
  if (note[at] == 'b') --half, ++at;
  return 440.0f * std::pow(2.0f, static_cast<float>(half - 9 + (std::stoi(note.substr(at)) - 4) * 12) / 12);
}

// A tone and its place in the sound.
struct Layer : pack::Tone {
  float start = 0, pitch = 1;  // `pitch` is multiplied with the note's
  float slide = 0;             // by which part of its pitch a note begins too low, as whistled ones do
  bool hasLength = false;
};

Layer ReadLayer(const Value& body) {
  static const std::map<std::string, float Layer::*> numbers = {
      {"from", &Layer::from},       {"to", &Layer::to},         {"glide", &Layer::glide},
      {"length", &Layer::length},   {"volume", &Layer::volume}, {"attack", &Layer::attack},
      {"release", &Layer::release}, {"decay", &Layer::decay},   {"vibrato", &Layer::vibrato},
      {"tremble", &Layer::tremble}, {"width", &Layer::width},   {"vibratoRate", &Layer::vibratoRate},
      {"detune", &Layer::detune},   {"ratio", &Layer::ratio},   {"trembleRate", &Layer::trembleRate},
      {"strike", &Layer::strike},   {"edge", &Layer::edge},     {"edgeTo", &Layer::edgeTo},
      {"ring", &Layer::ring},       {"throat", &Layer::throat}, {"room", &Layer::room},
      {"start", &Layer::start},     {"calm", &Layer::calm},     {"pitch", &Layer::pitch},
      {"side", &Layer::side},       {"slide", &Layer::slide}};
  Layer layer;
  auto fields = body.ToMap();
  if (!fields) throw std::runtime_error("a layer is a table");
  for (auto& [key, value] : fields->entries) {
    std::string name = key.ToText();
    if (auto number = numbers.find(name); number != numbers.end()) {
      layer.*number->second = value.Is(Value::Kind::Text) ? PitchOf(value.ToText()) : value.To<float>();
    } else if (name == "wave") {
      layer.wave = value.ToText();
    } else if (name == "pass") {
      layer.pass = value.ToText();
    } else if (name == "vowels") {
      std::istringstream vowels(value.ToText());
      for (std::string vowel; vowels >> vowel;) layer.vowels.push_back(vowel);
    } else {
      throw std::runtime_error("a layer has no " + name);
    }
  }
  if (body["to"].IsNone()) layer.to = layer.from;
  layer.hasLength = !body["length"].IsNone();
  return layer;
}

std::vector<Layer> ReadLayers(const Value& body) {
  std::vector<Layer> layers;
  for (int i = 0; i < body.Count(); ++i) layers.push_back(ReadLayer(body[i]));
  return layers;
}

struct Note {
  float start, length, volume;
  std::vector<float> pitches;  // empty for a drum
};

// Reads notes and returns their length in beats.
float ReadNotes(const std::string& text, std::vector<Note>& notes) {
  std::istringstream words(text);
  float at = 0;
  bool sounding = false;
  for (std::string word; words >> word;) {
    if (word == "|") continue;
    float length = 1;
    if (size_t colon = word.find(':'); colon != word.npos)
      length = std::stof(word.substr(colon + 1)), word.resize(colon);
    if (word == "-") {
      if (sounding) notes.back().length += length;
    } else {
      sounding = word != ".";
      if (sounding) {
        bool loud = word.ends_with('!');
        if (loud) word.pop_back();
        // Notes on the beat are played louder.
        float volume = (loud ? 1.5f : 1.0f) * (at == std::floor(at) ? 1.0f : 0.85f);
        Note& note = notes.emplace_back(at, length, volume, std::vector<float>());
        for (size_t from = 0, to = 0; word != "x" && to != word.npos; from = to + 1) {
          to = word.find('+', from);
          note.pitches.push_back(PitchOf(word.substr(from, to - from)));
        }
      }
    }
    at += length;
  }
  return at;
}

struct Track {
  std::vector<Layer> instrument;
  std::vector<Note> notes;
  float volume, late, side, wide, strum, length;  // `late` is the start in beats
};

// `apart` is the way to the side of one of two players.
void PlayNote(pack::Synthesiser& into, const Note& note, const Track& track, float start, float beat, float apart) {
  for (Layer layer : track.instrument) {
    layer.volume *= note.volume * track.volume * (apart == 0 ? 1 : 0.7f);
    layer.side = std::clamp(layer.side + track.side + apart, -1.0f, 1.0f);
    layer.pitch *= 1 + apart * 0.003f;
    if (!layer.hasLength) {
      if (layer.release <= 0) layer.release = 0.04f;
      layer.length = note.length * beat + layer.release;
    }
    if (note.pitches.empty()) into.Add(start + layer.start, layer);
    float at = start + layer.start;
    for (float pitch : note.pitches) {
      layer.to = pitch * layer.pitch;
      layer.from = layer.to * (1 - layer.slide);
      if (layer.slide > 0) layer.glide = 0.07f;
      into.Add(at, layer);
      at += track.strum;
    }
  }
}

// A clip that was read from the sources, and what makes its samples. That is done in the background.
struct Score {
  int channels;
  std::function<std::vector<int16_t>()> play;
};

Score ReadTune(const Value& body, int rate) {
  std::vector<Track> tracks;
  const float beat = 60 / body["tempo"].Or(120.0f), swing = body["swing"].Or(0.0f);
  float length = 0;
  int channels = 1;
  for (int i = 0; i < body["tracks"].Count(); ++i) {
    Value track = body["tracks"][i];
    auto option = [&](const char* name, float otherwise) { return track[name].Or(otherwise); };
    Track& made = tracks.emplace_back(ReadLayers(track[0]), std::vector<Note>(), option("volume", 1), option("late", 0),
                                      option("side", 0), option("wide", 0), option("strum", 0), 0.0f);
    if (made.side != 0 || made.wide != 0) channels = 2;
    made.length = ReadNotes(track["notes"].ToText(), made.notes);
    if (made.length <= 0) throw std::runtime_error("a track without notes");
    length = std::max(length, made.length);
  }
  const float loop = body["loop"].Or(false) ? length * beat : 0, loudness = body["loudness"].Or(-20.0f);
  const float air = body["air"].Or(0.0f);
  auto play = [=] {
    pack::Synthesiser synthesiser(rate, loop, channels);
    std::minstd_rand dice;
    auto chance = [&] { return static_cast<float>(dice() % 1000) / 1000; };
    for (const Track& track : tracks)
      for (float round = 0; round < length - 0.01f; round += track.length)
        for (Note note : track.notes) {
          float at = round + note.start;
          if (at > length - 0.01f) continue;
          if (at - std::floor(at) >= 0.5f) at += swing;
          at = (at + track.late) * beat;
          // Nobody plays like a clock, and two never play alike.
          note.volume *= 0.92f + 0.16f * chance();
          if (track.wide > 0) PlayNote(synthesiser, note, track, at + 0.014f * chance(), beat, -track.wide);
          PlayNote(synthesiser, note, track, at + 0.008f * chance(), beat, track.wide);
        }
    return synthesiser.Finish(loudness, air);
  };
  return {channels, play};
}

Score ReadClip(const Value& body, int rate) {
  if (!body["tracks"].IsNone()) return ReadTune(body, rate);
  const float loop = body["loop"].Or(0.0f), loudness = body["loudness"].Or(-16.0f);
  std::vector<Layer> layers = ReadLayers(body);
  const bool isWide = std::any_of(layers.begin(), layers.end(), [](const Layer& layer) { return layer.side != 0; });
  const int channels = isWide ? 2 : 1;
  auto play = [=] {
    pack::Synthesiser synthesiser(rate, loop, channels);
    for (const Layer& layer : layers) synthesiser.Add(layer.start, layer, loop > 0 && !layer.hasLength);
    return synthesiser.Finish(loudness);
  };
  return {channels, play};
}

// What happens to a clip; a fault names it.
template <class F>
void ForClip(SoundBankData::Clip& clip, F work) {
  try {
    work(clip);
  } catch (const std::exception& problem) {
    throw std::runtime_error("clip " + clip.name + ": " + problem.what());
  }
}

std::vector<Score> ReadScores(const engine::Map& entries, std::vector<SoundBankData::Clip>& clips) {
  std::vector<Score> scores;
  for (auto& [name, body] : entries.entries)
    ForClip(clips.emplace_back(SoundBankData::Clip{name.ToText(), body["rate"].Or(16000), {}, {}}),
            [&](auto& clip) { scores.push_back(ReadClip(body, clip.rate)); });
  return scores;
}

void PlayScores(const std::vector<Score>& scores, std::vector<SoundBankData::Clip>& clips) {
  pack::InParallel(clips.size(), [&](size_t i) {
    ForClip(clips[i], [&](auto& clip) {
      clip.samples = scores[i].play();
      if (scores[i].channels == 2) clip.packed = PackedSound::Pack(std::exchange(clip.samples, {}));
    });
  });
}

SoundBankData::EventEntry MakeEvent(const std::string& name, const Value& body, const SoundBankData& bank) {
  using Action = SoundBankData::Action;
  static const std::pair<const char*, Action> actions[] = {{"Play", Action::Play},
                                                           {"Stop", Action::Stop},
                                                           {"StopAll", Action::StopAll},
                                                           {"StopAllButMusic", Action::StopAllButMusic},
                                                           {"Switch", Action::Switch}};
  pack::CheckKeys(
      body, ("event " + name).c_str(),
      {"action", "bus", "volume", "pitch", "loop", "in3D", "overMusic", "parameter", "from", "to", "pitchAtEnd"});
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
  if (event.bus != "BGM" && event.bus != "SFX" && event.bus != "Voice")
    throw std::runtime_error("event " + name + ": unknown bus " + event.bus);
  event.volume = body["volume"].Or(1.0f);
  event.pitch = body["pitch"].Or(1.0f);
  event.loop = body["loop"].Or(false);
  event.in3D = body["in3D"].Or(false);
  event.overMusic = body["overMusic"].Or(false);
  event.pitchParameter = body["parameter"].ToText();
  event.from = body["from"].Or(0.0f);
  event.to = body["to"].Or(100.0f);
  event.pitchAtEnd = body["pitchAtEnd"].Or(2.0f);
  return event;
}

Bytes MakeSounds(const Value& body, pack::Packer& packer) {
  SoundBankData bank;
  std::vector<Score> scores;
  if (auto clips = body["clips"].ToMap()) scores = ReadScores(*clips, bank.clips);
  if (auto events = body["events"].ToMap())
    for (auto& [name, event] : events->entries) {
      bank.events.push_back(MakeEvent(name.ToText(), event, bank));
      packer.AddSoundEvent(name.ToText());
    }
  return packer.Later([bank = std::move(bank), scores = std::move(scores)]() mutable {
    PlayScores(scores, bank.clips);
    return bank.Write();
  });
}

const pack::RegisterMaker sounds{{"Sounds", "soundbank", &MakeSounds}};

}  // namespace
