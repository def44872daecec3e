// Makes sounds out of layers: a wave, a filter, a fall. All of it is in one channel.
#pragma once

#include <string>
#include <vector>

namespace pack {

// One layer of a sound. Pitches are in hertz, times in seconds.
struct Tone {
  std::string wave = "sine";  // triangle, saw, pulse, noise, voice
  // The pitch goes from one to the other in the time `glide`, or in the whole length if that is 0.
  float from = 440, to = 440, glide = 0;
  // It falls in a straight line within `release`, or in the whole length if that is 0, and to a third within `decay`.
  float length = 0.2f, volume = 0.5f, attack = 0.005f, release = 0, decay = 0;
  // How much the pitch and the volume sway, as parts of them.
  float vibrato = 0, vibratoRate = 6, tremble = 0, trembleRate = 8;
  // Of a pulse: the part of the time that it is up.
  float width = 0.5f;
  // A second tone beside it, higher by this part of the pitch.
  float detune = 0;
  // What makes a sine a bell: a second pitch, `ratio` times the first, that bends it by `strike` at the beginning.
  float ratio = 1, strike = 0;
  // What a filter lets through: low, band or high. Its edge moves; above 1 it rings.
  std::string pass;
  float edge = 1000, edgeTo = 0, ring = 0.7f;
  // What a voice says, and with which throat: above 1 for small ones.
  std::vector<std::string> vowels;
  float throat = 1;
  // How much of it the room answers.
  float room = 0;
};

class Synthesiser {
 public:
  // A sound that repeats has a length; what rings on over its end is heard at its beginning.
  Synthesiser(int rate, float loopLength) : rate_(rate), loop_(static_cast<size_t>(loopLength * rate + 0.5f)) {
    dry_.resize(loop_), room_.resize(loop_);
  }
  // A held tone sounds all through a loop, without beginning or end: its pitch must fit a whole number of times.
  void Add(float start, const Tone& tone, bool held = false);
  // As loud as asked, in LUFS: all of a loop, or the loudest 0.4 s of other sounds.
  std::vector<int16_t> Finish(float loudness);

 private:
  template <class F>
  void Pass(std::vector<float>& samples, F change) const;
  float Loudness(const std::vector<float>& samples) const;

  int rate_;
  size_t loop_;
  std::vector<float> dry_, room_;
};

}  // namespace pack
