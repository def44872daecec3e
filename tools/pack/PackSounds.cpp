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
// pitches of their own. Layers are held as long as the note, unless they have a length. Short tracks repeat.
#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>

#include "Packer.h"
#include "Synthesiser.h"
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
      {"start", &Layer::start},     {"pitch", &Layer::pitch}};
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
  float volume, late, length;  // `late` is the start in beats
};

void PlayNote(pack::Synthesiser& into, const Note& note, const Track& track, float start, float beat) {
  for (Layer layer : track.instrument) {
    layer.volume *= note.volume * track.volume;
    if (!layer.hasLength) {
      if (layer.release <= 0) layer.release = 0.04f;
      layer.length = note.length * beat + layer.release;
    }
    if (note.pitches.empty()) into.Add(start + layer.start, layer);
    for (float pitch : note.pitches) {
      layer.from = layer.to = pitch * layer.pitch;
      into.Add(start + layer.start, layer);
    }
  }
}

// A clip that was read from the sources. Calling it makes the samples. Reading is done one by one, the rest in
// parallel.
using Score = std::function<std::vector<int16_t>()>;

Score ReadTune(const Value& body, int rate) {
  std::vector<Track> tracks;
  float beat = 60 / body["tempo"].Or(120.0f), length = 0;
  for (int i = 0; i < body["tracks"].Count(); ++i) {
    Value track = body["tracks"][i];
    Track& made = tracks.emplace_back(ReadLayers(track[0]), std::vector<Note>(), track["volume"].Or(1.0f),
                                      track["late"].Or(0.0f), 0.0f);
    made.length = ReadNotes(track["notes"].ToText(), made.notes);
    if (made.length <= 0) throw std::runtime_error("a track without notes");
    length = std::max(length, made.length);
  }
  const float loop = body["loop"].Or(false) ? length * beat : 0, loudness = body["loudness"].Or(-20.0f);
  return [=] {
    pack::Synthesiser synthesiser(rate, loop);
    for (const Track& track : tracks)
      for (float round = 0; round < length - 0.01f; round += track.length)
        for (const Note& note : track.notes)
          if (round + note.start < length - 0.01f)
            PlayNote(synthesiser, note, track, (round + note.start + track.late) * beat, beat);
    return synthesiser.Finish(loudness);
  };
}

Score ReadClip(const Value& body, int rate) {
  if (!body["tracks"].IsNone()) return ReadTune(body, rate);
  const float loop = body["loop"].Or(0.0f), loudness = body["loudness"].Or(-16.0f);
  return [=, layers = ReadLayers(body)] {
    pack::Synthesiser synthesiser(rate, loop);
    for (const Layer& layer : layers) synthesiser.Add(layer.start, layer, loop > 0 && !layer.hasLength);
    return synthesiser.Finish(loudness);
  };
}

std::vector<SoundBankData::Clip> MakeClips(const engine::Map& entries) {
  std::vector<SoundBankData::Clip> clips;
  std::vector<Score> scores;
  auto forClip = [&](size_t i, auto work) {
    try {
      work(clips[i]);
    } catch (const std::exception& problem) {
      throw std::runtime_error("clip " + clips[i].name + ": " + problem.what());
    }
  };
  for (auto& [name, body] : entries.entries) {
    clips.push_back({name.ToText(), body["rate"].Or(16000), {}});
    forClip(clips.size() - 1, [&](auto& clip) { scores.push_back(ReadClip(body, clip.rate)); });
  }
  pack::InParallel(clips.size(), [&](size_t i) { forClip(i, [&](auto& clip) { clip.samples = scores[i](); }); });
  return clips;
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
  if (auto clips = body["clips"].ToMap()) bank.clips = MakeClips(*clips);
  if (auto events = body["events"].ToMap())
    for (auto& [name, event] : events->entries) bank.events.push_back(MakeEvent(name.ToText(), event, bank));
  return bank.Write();
}

const pack::RegisterMaker sounds{{"Sounds", "soundbank", &MakeSounds}};

}  // namespace
