#include "Synthesiser.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <stdexcept>

#include "engine/Types.h"

namespace pack {

namespace {

using engine::kPi;

float Noise(uint32_t& seed) {
  seed = seed * 1664525 + 1013904223;
  return static_cast<float>(seed >> 8) / 8388608.0f - 1;
}

// A saw wave whose edge is rounded over one sample on each side, which avoids harmonics above the sample rate's limit.
float Saw(double phase, float step) {
  float t = static_cast<float>(phase - std::floor(phase)), value = t * 2 - 1;
  if (t < step) {
    t /= step;
    return value - (t + t - t * t - 1);
  }
  if (t > 1 - step) {
    t = (t - 1) / step;
    return value - (t * t + t + t + 1);
  }
  return value;
}

class Filter {
 public:
  void Tune(float edge, float ring, int rate) {
    slope_ = std::tan(kPi * std::min(edge / static_cast<float>(rate), 0.45f));
    damp_ = 1 / ring;
    scale_ = 1 / (1 + slope_ * (slope_ + damp_));
  }
  void Run(float in) {
    high = (in - (slope_ + damp_) * first_ - second_) * scale_;
    float middle = slope_ * high + first_;
    first_ = slope_ * high + middle;
    low = slope_ * middle + second_;
    second_ = slope_ * middle + low;
    band = middle * damp_;
  }
  float low = 0, band = 0, high = 0;

 private:
  float slope_ = 0, damp_ = 1, scale_ = 1, first_ = 0, second_ = 0;
};

// The three resonances of a mouth that says a vowel.
std::array<float, 3> Vowel(const std::string& name) {
  if (name == "a") return {760, 1250, 2600};
  if (name == "e") return {520, 1850, 2550};
  if (name == "i") return {300, 2250, 3000};
  if (name == "o") return {500, 880, 2450};
  if (name == "u") return {320, 760, 2300};
  if (name == "m") return {260, 1050, 2200};
  throw std::runtime_error("unknown vowel " + name);
}

enum class Kind { Sine, Triangle, Saw, Pulse, Noise, Voice };
Kind KindOf(const std::string& wave) {
  static const char* const names[] = {"sine", "triangle", "saw", "pulse", "noise", "voice"};
  auto found = std::find(std::begin(names), std::end(names), wave);
  if (found == std::end(names)) throw std::runtime_error("unknown wave " + wave);
  return static_cast<Kind>(found - std::begin(names));
}

// Produces one wave, or two with slightly different pitches.
class Oscillator {
 public:
  Oscillator(const Tone& tone, uint32_t seed) : tone_(tone), kind_(KindOf(tone.wave)), seed_(seed) {}
  void BeginNoise(uint32_t seed) { seed_ = seed; }
  // `step` is the part of a wave for each sample; `struck` is the remaining strike that makes a sine sound like a bell.
  float Next(float step, float struck) {
    phase_ += step;
    float value = Wave(phase_, step, struck);
    if (tone_.detune == 0) return value;
    second_ += step * (1.0 + tone_.detune);
    return (value + Wave(second_, step, struck)) * 0.7f;
  }

 private:
  float Wave(double at, float step, float struck) {
    auto sine = [](double t) { return std::sin(static_cast<float>(t - std::floor(t)) * 2 * kPi); };
    switch (kind_) {
      case Kind::Sine: return sine(tone_.strike > 0 ? at + struck * tone_.strike * sine(at * tone_.ratio) : at);
      case Kind::Triangle: return 4 * std::abs(static_cast<float>(at - std::floor(at)) - 0.5f) - 1;
      case Kind::Saw: return Saw(at, step);
      case Kind::Pulse: return (Saw(at, step) - Saw(at - tone_.width, step)) * 0.7f;
      case Kind::Noise: return Noise(seed_);
      case Kind::Voice: return Saw(at, step) + Noise(seed_) * 0.12f;
    }
    return 0;
  }

  const Tone& tone_;
  const Kind kind_;
  uint32_t seed_;
  double phase_ = 0, second_ = 0;  // double, because with floats a loop's end would not meet its beginning
};

// Filters a rough wave into vowels, one after the other.
class Mouth {
 public:
  // `part` is how much of the text has been said, 0 to 1.
  void Shape(const Tone& tone, float part, float pitch, int rate) {
    float place = part * static_cast<float>(tone.vowels.size() - 1);
    auto from = static_cast<size_t>(place), to = std::min(from + 1, tone.vowels.size() - 1);
    auto a = Vowel(tone.vowels[from]), b = Vowel(tone.vowels[to]);
    for (size_t k = 0; k < 3; ++k) {
      float ring = (a[k] + (b[k] - a[k]) * (place - static_cast<float>(from))) * tone.throat;
      // Singers open their mouth for high notes; without this they would hardly be heard.
      rings_[k].Tune(k == 0 ? std::max(ring, pitch) : ring, 7 + 4 * static_cast<float>(k), rate);
    }
  }
  float Run(float value) {
    for (Filter& ring : rings_) ring.Run(value);
    return rings_[0].band + rings_[1].band * 0.6f + rings_[2].band * 0.3f;
  }

 private:
  Filter rings_[3];
};

constexpr int kControl = 16;  // samples between updates of slowly changing settings

}  // namespace

void Synthesiser::Resize(size_t size) {
  for (Channel& channel : channels_) channel.dry.resize(size), channel.room.resize(size);
}

void Synthesiser::Add(float start, const Tone& tone, bool held) {
  const auto rate = static_cast<float>(rate_);
  const auto first = static_cast<size_t>(start * rate);
  const auto count = held ? static_cast<int>(loop_) : static_cast<int>(tone.length * rate);
  if (!loop_ && Size() < first + static_cast<size_t>(count)) Resize(first + static_cast<size_t>(count));
  const float length = static_cast<float>(count) / rate, glide = tone.glide > 0 ? tone.glide : length;
  const float release = tone.release > 0 ? tone.release : length, edgeTo = tone.edgeTo > 0 ? tone.edgeTo : tone.edge;
  const float fall = tone.decay > 0 ? std::exp(-1 / (tone.decay * rate)) : 1;
  const int filtered = tone.pass == "low" ? 1 : tone.pass == "band" ? 2 : tone.pass == "high" ? 3 : 0;
  if (!filtered && !tone.pass.empty()) throw std::runtime_error("unknown pass " + tone.pass);
  const bool isVoice = tone.wave == "voice";
  if (isVoice && tone.vowels.empty()) throw std::runtime_error("a voice needs vowels");

  // Noise from several sides is as wide as they are apart, because each has its own.
  const uint32_t seed =
      static_cast<uint32_t>(first) * 2654435761u + 1 + static_cast<uint32_t>(static_cast<int>(tone.side * 1000)) * 7919;
  const float turn = (1 + tone.side) * engine::kPi / 4, level = tone.volume * std::sqrt(2.0f);
  const float levels[] = {channels_.size() == 1 ? tone.volume : level * std::cos(turn), level * std::sin(turn)};
  Oscillator wave(tone, seed);
  Mouth mouth;
  Filter filter;
  float struck = 1, step = 0, shake = 1;
  // A held tone is computed twice and the second pass is used, because by then the filters are in the state they have
  // at its end.
  for (int i = held ? -count : 0; i < count; ++i) {
    if (i == 0) wave.BeginNoise(seed);
    if (i % kControl == 0) {
      int at = i < 0 ? i + count : i;
      float t = static_cast<float>(at) / rate, part = t / length;
      float pitch = tone.from * std::pow(tone.to / tone.from, std::min(1.0f, t / glide));
      float shaken = tone.vibrato * (tone.calm > 0 ? std::min(1.0f, t * t / (tone.calm * tone.calm)) : 1);
      step = pitch * (1 + shaken * std::sin(t * tone.vibratoRate * 2 * kPi)) / rate;
      shake = 1 - tone.tremble * (0.5f - 0.5f * std::cos(t * tone.trembleRate * 2 * kPi));
      if (filtered) filter.Tune(tone.edge * std::pow(edgeTo / tone.edge, part), tone.ring, rate_);
      if (isVoice) mouth.Shape(tone, part, pitch, rate_);
    }
    float value = wave.Next(step, struck);
    if (isVoice) value = mouth.Run(value);
    if (filtered) {
      filter.Run(value);
      value = filtered == 1 ? filter.low : filtered == 2 ? filter.band : filter.high;
    }
    if (i < 0) continue;
    float t = static_cast<float>(i) / rate;
    float envelope = held ? 1 : std::min({1.0f, t / std::max(tone.attack, 0.001f), (length - t) / release}) * struck;
    struck *= fall;
    size_t at = first + static_cast<size_t>(i);
    if (loop_) at %= loop_;
    value *= envelope * shake;
    for (size_t c = 0; c < channels_.size(); ++c) {
      channels_[c].dry[at] += value * levels[c];
      channels_[c].room[at] += value * levels[c] * tone.room;
    }
  }
}

// Runs once over a sound, but twice over a loop, so that the end still sounds at the beginning.
template <class F>
void Synthesiser::Pass(std::vector<float>& samples, F change) const {
  if (loop_)
    for (float sample : samples) change(sample);
  for (float& sample : samples) sample = change(sample);
}

float Synthesiser::Loudness() const {
  // A filter for perceived loudness after ITU-R BS.1770: low pitches count less, high ones slightly more.
  struct Stage {
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double Run(double x) {
      double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      x2 = x1, x1 = x, y2 = y1, y1 = y;
      return y;
    }
  };
  double k = std::tan(engine::kPi * 1681.97 / rate_), q = 0.70718, top = 1.58486, middle = 1.25872;
  double a0 = 1 + k / q + k * k;
  const Stage shelf{(top + middle * k / q + k * k) / a0, 2 * (k * k - top) / a0, (top - middle * k / q + k * k) / a0,
                    2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
  k = std::tan(engine::kPi * 38.1355 / rate_), q = 0.50033, a0 = 1 + k / q + k * k;
  const Stage floor{1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};

  std::vector<double> sums(Size() + 1);
  for (const Channel& channel : channels_) {
    Stage first = shelf, second = floor;
    double sum = 0;
    for (size_t i = 0; i < channel.dry.size(); ++i) {
      double heard = second.Run(first.Run(channel.dry[i]));
      sums[i + 1] += sum += heard * heard;
    }
  }
  size_t window = loop_ ? Size() : static_cast<size_t>(rate_) * 2 / 5;
  double most = 1e-12;
  for (size_t end = std::min(window, Size()); end < sums.size(); ++end)
    most = std::max(most, sums[end] - sums[end - std::min(end, window)]);
  return static_cast<float>(-0.691 + 10 * std::log10(most / static_cast<double>(window)));
}

// Reverb: four repeating echoes, and two filters that blur them. `size` is the room's.
void Synthesiser::AddEchoes(Channel& channel, float size) const {
  struct Echo {
    std::vector<float> line;
    size_t at = 0;
    float low = 0;
  };
  Echo echoes[6];
  const float lengths[] = {0.0297f, 0.0371f, 0.0411f, 0.0437f, 0.0050f, 0.0017f};
  for (size_t i = 0; i < 6; ++i)
    echoes[i].line.resize(static_cast<size_t>(lengths[i] * size * static_cast<float>(rate_)));
  Pass(channel.room, [&](float in) {
    float sum = 0;
    for (size_t i = 0; i < 4; ++i) {
      Echo& echo = echoes[i];
      float& slot = echo.line[echo.at];
      sum += slot;
      echo.low += (slot - echo.low) * 0.6f;
      slot = in + echo.low * 0.8f;
      echo.at = (echo.at + 1) % echo.line.size();
    }
    for (size_t i = 4; i < 6; ++i) {
      Echo& echo = echoes[i];
      float& slot = echo.line[echo.at];
      float out = slot - sum * 0.5f;
      slot = sum + out * 0.5f;
      sum = out;
      echo.at = (echo.at + 1) % echo.line.size();
    }
    return sum * 0.3f;
  });
  for (size_t i = 0; i < channel.dry.size(); ++i) channel.dry[i] += channel.room[i];
}

std::vector<int16_t> Synthesiser::Finish(float loudness, float air) {
  auto echoes = [](const Channel& channel) {
    return std::any_of(channel.room.begin(), channel.room.end(), [](float sample) { return sample != 0; });
  };
  if (std::any_of(channels_.begin(), channels_.end(), echoes)) {
    if (!loop_) Resize(Size() + static_cast<size_t>(rate_));
    // The echoes of both sides differ, which makes the room wide.
    for (size_t c = 0; c < channels_.size(); ++c) AddEchoes(channels_[c], c == 0 ? 1 : 1.09f);
  }
  float peak = 1e-6f;
  for (Channel& channel : channels_) {
    float before = 0, level = 0;  // removes inaudibly low pitches, which would waste volume and click
    float low = 0;
    const float edge = 1 - std::exp(-2 * engine::kPi * 1600 / static_cast<float>(rate_));
    Pass(channel.dry, [&](float in) {
      level = in - before + level * (1 - 150 / static_cast<float>(rate_));
      before = in;
      low += (level - low) * edge;
      return level + (level - low) * air;
    });
    for (float sample : channel.dry) peak = std::max(peak, std::abs(sample));
  }
  float gain = std::min(std::pow(10.0f, (loudness - Loudness()) / 20), 2 / peak);
  if (!loop_) {
    auto isSilent = [&](const Channel& channel) { return std::abs(channel.dry.back()) * gain < 0.004f; };
    while (Size() > 0 && std::all_of(channels_.begin(), channels_.end(), isSilent)) Resize(Size() - 1);
    size_t fade = std::min(Size(), static_cast<size_t>(rate_ / 40));
    for (Channel& channel : channels_)
      for (size_t i = 0; i < fade; ++i) channel.dry[Size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
  }
  // A loop begins where its wave passes zero, because a leap to its first sample would click.
  if (loop_ && channels_.size() == 1) {
    auto& wave = channels_[0].dry;
    const auto near = static_cast<std::ptrdiff_t>(std::min(loop_, static_cast<size_t>(rate_ / 50)));
    auto isSofter = [](float a, float b) { return std::abs(a) < std::abs(b); };
    std::rotate(wave.begin(), std::min_element(wave.begin(), wave.begin() + near, isSofter), wave.end());
  }
  // Compresses peaks, as loudspeakers do, so that a thud keeps its weight. Loops are limited more, to leave room for
  // other sounds, and so is what plays in two channels, because the mixer plays a single one more softly.
  const float high = (loop_ ? 0.35f : 0.6f) / (channels_.size() == 2 ? 1.5f : 1.0f), rest = high / 2;
  std::vector<int16_t> result;
  result.reserve(Size() * channels_.size());
  for (size_t i = 0; i < Size(); ++i)
    for (const Channel& channel : channels_) {
      float sample = channel.dry[i], size = std::abs(sample * gain);
      float pressed = size < high ? size : high + rest * std::tanh((size - high) / rest);
      result.push_back(static_cast<int16_t>(std::lround(std::copysign(pressed, sample) * 32767)));
    }
  return result;
}

}  // namespace pack
