// Makes sounds from layers of waves, filters and envelopes, in one channel or two.
#pragma once

#include <string>
#include <vector>

namespace pack {

// One layer of a sound. Pitches are in hertz, times in seconds.
struct Tone {
  std::string wave = "sine";  // triangle, saw, pulse, noise, voice
  // The pitch moves from `from` to `to` in the time `glide`, or over the whole length if that is 0.
  float from = 440, to = 440, glide = 0;
  // The volume falls evenly to 0 within `release` (0: the whole length). It also fades to a third within `decay`.
  float length = 0.2f, volume = 0.5f, attack = 0.005f, release = 0, decay = 0;
  // Vibrato and tremolo: how much pitch and volume change, as a part of their value, and how often a second.
  // Players let a note stand before they shake it: vibrato grows within `calm`.
  float vibrato = 0, vibratoRate = 6, calm = 0, tremble = 0, trembleRate = 8;
  // For a pulse wave: the part of each period in which it is high.
  float width = 0.5f;
  // Adds a second tone that is higher by this part of the pitch.
  float detune = 0;
  // Makes a sine sound like a bell: a second wave with `ratio` times the pitch bends it, at first by `strike`.
  float ratio = 1, strike = 0;
  // The filter: "low", "band" or "high" pass. Its frequency can move from `edge` to `edgeTo`, and it resonates when
  // `ring` is above 1.
  std::string pass;
  float edge = 1000, edgeTo = 0, ring = 0.7f;
  // The vowels that a voice says, and the size of its throat: above 1 for small ones.
  std::vector<std::string> vowels;
  float throat = 1;
  // How much reverb is added.
  float room = 0;
  // Where it is heard, from -1 (left) to 1. Sounds in one channel have no sides.
  float side = 0;
};

class Synthesiser {
 public:
  // `loopLength` is for sounds that repeat: what still rings at the end is added to the beginning.
  Synthesiser(int rate, float loopLength, int channels)
      : rate_(rate), loop_(static_cast<size_t>(loopLength * rate + 0.5f)), channels_(static_cast<size_t>(channels)) {
    Resize(loop_);
  }
  // A held tone sounds through the whole loop, without beginning or end, so its pitch is adjusted to a whole number of
  // waves.
  void Add(float start, const Tone& tone, bool held = false);
  // Sets the loudness in LUFS: of a whole loop, or of the loudest 0.4 s of other sounds. The samples of two channels
  // take turns.
  // `air` is how much of the treble is added once more.
  std::vector<int16_t> Finish(float loudness, float air = 0);

 private:
  struct Channel {
    std::vector<float> dry, room;
  };
  size_t Size() const { return channels_[0].dry.size(); }
  void Resize(size_t size);
  template <class F>
  void Pass(std::vector<float>& samples, F change) const;
  void AddEchoes(Channel& channel, float size) const;
  float Loudness() const;

  int rate_;
  size_t loop_;
  std::vector<Channel> channels_;
};

}  // namespace pack
