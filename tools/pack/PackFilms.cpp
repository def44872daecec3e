// Films are shots one after the other, and a shot is layers that move over each other:
//
//   Film "intro" {
//     size = {1280, 720}, rate = 30, sound = {"gameroot:Menu", "hall"},
//     {length = 2.5,
//       {sprite = "ui/loadingatlas:tip_0", from = {640, 360, 1}, to = {600, 360, 1.2}},
//       {words = "Rondel", size = 160, from = {640, 800}, to = {640, 400}, start = 0.5, takes = 0.4}} }
//
// A layer is a sprite that has been packed, a `picture` as PackPictures.cpp draws it, or white `words` with a dark
// edge. It goes `from` one place `to` another: its middle in pixels from the bottom left, its size (1: as it is), and
// how much of it is seen (0 to 1). It comes at `start` and `takes` so many seconds, all of the shot unless said; with
// `eases` it arrives gently. `sound` is a clip of a packed bank, and where in it the film begins, in seconds.
#include <cmath>
#include <memory>

#include "InParallel.h"
#include "PackFilms.h"
#include "PackPictures.h"
#include "engine/Font.h"
#include "engine/PackedSound.h"
#include "engine/Sound.h"
#include "films/FilmLibraries.h"

using namespace engine;
using namespace films;

namespace pack {

namespace {

constexpr int kSoundRate = 44100;
constexpr int kQuality = 4;  // 1 is the best, 31 the smallest

// ---- pictures ----

// A pixel's four channels, spread out so that one multiplication handles all of them.
using Wide = uint64_t;

struct Layer {
  int width = 0, height = 0;
  std::vector<Wide> pixels;  // from the bottom left; colours are as strong as they are seen
  Vector4 from, to;          // middle, size and visibility
  float start = 0, takes = 0;
  bool eases = false;
};
struct Shot {
  int frames = 0;
  std::vector<Layer> layers;
};

Wide Widen(uint32_t pixel) { return (pixel & 0x00ff00ff) | static_cast<Wide>(pixel & 0xff00ff00) << 24; }
uint32_t Narrow(Wide pixel) { return static_cast<uint32_t>(pixel) | static_cast<uint32_t>(pixel >> 24); }
// Mixes two pixels; `part` of 256 is the share of `b`.
Wide Mix(Wide a, Wide b, uint32_t part) { return (a * (256 - part) + b * part) >> 8 & 0x00ff00ff00ff00ff; }
uint32_t AlphaOf(Wide pixel) { return static_cast<uint32_t>(pixel >> 48); }
uint32_t PartOf(uint32_t alpha) { return alpha + (alpha >> 7); }
Wide Weighted(uint32_t pixel) { return Mix(0, Widen(pixel | 0xff000000), PartOf(pixel >> 24)); }

class Screenplay {
 public:
  Screenplay(const Value& body, Packer& packer) : packer_(packer) {
    width = body["size"][0].To<int>(), height = body["size"][1].To<int>(), rate = body["rate"].Or(30);
    if (width < 16 || height < 16 || width % 2 || height % 2 || rate < 1)
      throw std::runtime_error("a film wants an even size = {width, height} and a rate");
    for (int i = 0; i < body.Count(); ++i) {
      const Value shot = body[i];
      float length = shot["length"].To<float>();
      Shot& made = shots_.emplace_back();
      made.frames = static_cast<int>(length * static_cast<float>(rate) + 0.5f);
      for (int k = 0; k < shot.Count(); ++k) made.layers.push_back(ReadLayer(shot[k], length));
      frames += made.frames;
    }
    if (frames == 0) throw std::runtime_error("a film without shots");
  }

  // Rows from the top.
  std::vector<uint32_t> Draw(int frame) const {
    const Shot* shot = shots_.data();
    for (; frame >= shot->frames; ++shot) frame -= shot->frames;
    std::vector<uint32_t> picture(static_cast<size_t>(width * height), 0xff000000);
    for (const Layer& layer : shot->layers) Draw(layer, static_cast<float>(frame) / static_cast<float>(rate), picture);
    return picture;
  }

  int width, height, rate, frames = 0;

 private:
  Layer ReadLayer(const Value& body, float length) {
    Layer layer;
    if (Value sprite = body["sprite"]; !sprite.IsNone())
      TakeSprite(sprite.ToText(), layer);
    else if (Value words = body["words"]; !words.IsNone())
      Write(words.ToText(), body["size"].Or(80), layer);
    else
      Take(PaintPicture(body["picture"], packer_), layer);
    auto place = [&](const Value& value, Vector4 otherwise) {
      float* numbers[] = {&otherwise.x, &otherwise.y, &otherwise.z, &otherwise.w};
      for (int i = 0; i < value.Count(); ++i) *numbers[i] = value[i].To<float>();
      return otherwise;
    };
    layer.from = place(body["from"], {static_cast<float>(width) / 2, static_cast<float>(height) / 2, 1, 1});
    layer.to = place(body["to"], layer.from);
    layer.start = body["start"].Or(0.0f);
    layer.takes = body["takes"].Or(length - layer.start);
    layer.eases = body["eases"].Or(false);
    return layer;
  }

  static void Take(const Photo& photo, Layer& layer) {
    layer.width = photo.width, layer.height = photo.height;
    for (Color color : photo.pixels) layer.pixels.push_back(Weighted(color.Packed()));
  }

  void TakeSprite(const std::string& name, Layer& layer) {
    AssetReference reference = AssetReference::Parse(name);
    reference.bundle += ".ab";
    ByteReader reader(packer_.Find(reference, "sprite"));
    reference.name = reader.ReadText();
    int area[4];
    for (int& number : area) number = static_cast<int>(reader.Read<float>());
    const Texture& sheet = packer_.FindPicture(reference);
    layer.width = area[2], layer.height = area[3];
    for (int y = 0; y < layer.height; ++y)
      for (int x = 0; x < layer.width; ++x)
        layer.pixels.push_back(
            Weighted(sheet.Pixels()[static_cast<size_t>((area[1] + y) * sheet.Width() + area[0] + x)]));
  }

  static void Write(const std::string& words, int size, Layer& layer) {
    Font* font = Font::Default();
    if (!font) throw std::runtime_error("no font for words");
    const float edge = static_cast<float>(size) / 24;  // thin enough for the holes in letters to stay open
    float length = edge * 2;
    const std::u16string letters = ToUtf16(words);
    for (char16_t letter : letters) length += font->GetGlyph(letter, size, true).advance;
    layer.width = static_cast<int>(length) + 1, layer.height = size * 3 / 2;
    layer.pixels.resize(static_cast<size_t>(layer.width * layer.height));
    for (bool isEdge : {true, false}) {
      float pen = edge;
      for (char16_t letter : letters) {
        const Font::Glyph glyph = font->GetGlyph(letter, size, true, isEdge ? edge : 0);
        Put(glyph, *font->GetTexture(), std::lround(pen + glyph.offset.x), size * 2 / 5 + std::lround(glyph.offset.y),
            Widen(isEdge ? 0xff4f3122 : 0xffffffff), layer);
        pen += font->GetGlyph(letter, size, true).advance;
      }
    }
  }

  static void Put(const Font::Glyph& glyph, const Texture& atlas, int64_t toX, int64_t toY, Wide color, Layer& layer) {
    const auto fromX = std::lround(glyph.uv.x * static_cast<float>(atlas.Width())),
               fromY = std::lround(glyph.uv.y * static_cast<float>(atlas.Height()));
    for (int y = 0; y < static_cast<int>(glyph.size.y); ++y)
      for (int x = 0; x < static_cast<int>(glyph.size.x); ++x) {
        if (toX + x < 0 || toX + x >= layer.width || toY + y < 0 || toY + y >= layer.height) continue;
        uint32_t seen = atlas.Pixels()[static_cast<size_t>((fromY + y) * atlas.Width() + fromX + x)] >> 24;
        Wide& pixel = layer.pixels[static_cast<size_t>((toY + y) * layer.width + toX + x)];
        pixel = Mix(pixel, color, PartOf(seen));
      }
  }

  // Middle, size and visibility.
  static Vector4 PlaceOf(const Layer& layer, float time) {
    float part = layer.takes > 0 ? Clamp01((time - layer.start) / layer.takes) : 1;
    if (layer.eases) part = 1 - (1 - part) * (1 - part) * (1 - part);
    // A layer that grows looks as if it came nearer at an even speed.
    part *= layer.from.z / Lerp(layer.to.z, layer.from.z, part);
    return {Lerp(layer.from.x, layer.to.x, part), Lerp(layer.from.y, layer.to.y, part),
            Lerp(layer.from.z, layer.to.z, part), Lerp(layer.from.w, layer.to.w, part)};
  }

  void Draw(const Layer& layer, float time, std::vector<uint32_t>& picture) const {
    if (time < layer.start) return;
    const Vector4 at = PlaceOf(layer, time);
    const auto seen = static_cast<uint32_t>(Clamp01(at.w) * 256);
    if (seen == 0 || at.z <= 0) return;
    const float left = at.x - static_cast<float>(layer.width) * at.z / 2,
                low = at.y - static_cast<float>(layer.height) * at.z / 2;
    auto edge = [](float value, int most) { return std::clamp(static_cast<int>(std::ceil(value)), 0, most); };
    const int firstX = edge(left, width), endX = edge(left + static_cast<float>(layer.width) * at.z, width),
              firstY = edge(low, height), endY = edge(low + static_cast<float>(layer.height) * at.z, height);
    // Places in the layer are in steps of 1/65536 pixel, so that slow movements are smooth.
    const auto step = static_cast<int>(65536 / at.z);
    auto placeOf = [&](int pixel, float begin) {
      return static_cast<int>((static_cast<float>(pixel) + 0.5f - begin) / at.z * 65536 - 32768);
    };
    for (int y = firstY; y < endY; ++y) {
      const int v = std::clamp(placeOf(y, low), 0, (layer.height - 1) * 65536);
      const Wide* row = layer.pixels.data() + (v >> 16) * layer.width;
      const Wide* above = v >> 16 < layer.height - 1 ? row + layer.width : row;
      uint32_t* to = picture.data() + (height - 1 - y) * width;
      for (int x = firstX, u = placeOf(firstX, left); x < endX; ++x, u += step) {
        const int column = std::clamp(u >> 16, 0, layer.width - 1), next = std::min(column + 1, layer.width - 1);
        const auto partX = static_cast<uint32_t>(u >> 8 & 255), partY = static_cast<uint32_t>(v >> 8 & 255);
        Wide pixel = Mix(Mix(row[column], row[next], partX), Mix(above[column], above[next], partX), partY);
        if (seen < 256) pixel = Mix(0, pixel, seen);
        const uint32_t alpha = AlphaOf(pixel);
        to[x] = Narrow(alpha == 255 ? pixel : pixel + Mix(0, Widen(to[x]), 256 - PartOf(alpha)));
      }
    }
  }

  Packer& packer_;
  std::vector<Shot> shots_;
};

// ---- as a file ----

using Packets = std::vector<Packet>;

void Check(int result) { films::Check(result, "a film cannot be written"); }

Codec OpenEncoder(AVCodecID id, const std::function<void(AVCodecContext&)>& setUp) {
  const AVCodec* kind = avcodec_find_encoder(id);
  Codec codec(avcodec_alloc_context3(kind));
  // Makes the file the same on every machine.
  codec->flags = AV_CODEC_FLAG_BITEXACT | AV_CODEC_FLAG_GLOBAL_HEADER;
  codec->thread_count = 1;
  setUp(*codec);
  Check(avcodec_open2(codec.get(), kind, nullptr));
  return codec;
}

// Without a frame, it ends the stream and writes the packets that the encoder still holds.
void Encode(AVCodecContext& codec, const AVFrame* frame, Packets& into) {
  Check(avcodec_send_frame(&codec, frame));
  while (true) {
    Packet packet(av_packet_alloc());
    int result = avcodec_receive_packet(&codec, packet.get());
    if (result == AVERROR(EAGAIN) || result == AVERROR_EOF) return;
    Check(result);
    if (codec.codec_type == AVMEDIA_TYPE_VIDEO) packet->duration = 1;
    into.push_back(std::move(packet));
  }
}

Codec OpenPictures(const Screenplay& film) {
  return OpenEncoder(AV_CODEC_ID_MPEG4, [&](AVCodecContext& codec) {
    codec.width = film.width, codec.height = film.height;
    codec.pix_fmt = AV_PIX_FMT_YUV420P;
    codec.time_base = {1, film.rate};
    codec.framerate = {film.rate, 1};
    codec.gop_size = film.rate;
    codec.flags |= AV_CODEC_FLAG_QSCALE;
    codec.global_quality = kQuality * FF_QP2LAMBDA;
  });
}

// Encodes one second that can be decoded by itself, so that seconds can be encoded in parallel.
Packets EncodeSecond(const Screenplay& film, int second) {
  Packets packets;
  Codec codec = OpenPictures(film);
  std::unique_ptr<SwsContext, void (*)(SwsContext*)> colours(
      sws_getContext(film.width, film.height, AV_PIX_FMT_RGBA, film.width, film.height, codec->pix_fmt, SWS_BILINEAR,
                     nullptr, nullptr, nullptr),
      &sws_freeContext);
  const int first = second * film.rate, end = std::min(first + film.rate, film.frames);
  for (int i = first; i < end; ++i) {
    Frame frame(av_frame_alloc());
    frame->width = film.width, frame->height = film.height, frame->format = codec->pix_fmt;
    frame->pts = i;
    frame->quality = codec->global_quality;
    Check(av_frame_get_buffer(frame.get(), 0));
    const std::vector<uint32_t> picture = film.Draw(i);
    const uint8_t* rows[] = {reinterpret_cast<const uint8_t*>(picture.data())};
    const int step[] = {film.width * 4};
    sws_scale(colours.get(), rows, step, 0, film.height, frame->data, frame->linesize);
    Encode(*codec, frame.get(), packets);
  }
  Encode(*codec, nullptr, packets);
  return packets;
}

Codec OpenSound() {
  return OpenEncoder(AV_CODEC_ID_AAC, [](AVCodecContext& codec) {
    codec.sample_rate = kSoundRate;
    codec.sample_fmt = AV_SAMPLE_FMT_FLTP;
    codec.ch_layout = AV_CHANNEL_LAYOUT_STEREO;
    codec.time_base = {1, kSoundRate};
    codec.bit_rate = 128000;
  });
}

struct Music {
  std::vector<int16_t> samples;  // of two channels in turns
  int rate;
  float from;

  // Rises at the start and falls at the end. It is louder than in a race, where it is not alone.
  float At(double time, double length, size_t channel) const {
    double place = (time + from) * rate;
    auto sample = [&](size_t i) { return static_cast<float>(samples[(i * 2 + channel) % samples.size()]) / 32768; };
    auto i = static_cast<size_t>(place);
    float soft = Clamp01(static_cast<float>(std::min(time / 0.05, (length - time) / 0.8)));
    return Lerp(sample(i), sample(i + 1), static_cast<float>(place - std::floor(place))) * soft * 1.4f;
  }
};

Music FindMusic(const Value& body, Packer& packer) {
  AssetReference reference = AssetReference::Parse(body[0].ToText());
  reference.bundle += ".ab";
  for (auto& clip : SoundBankData::Read(packer.Find(reference, "soundbank")).clips)
    if (clip.name == body[1].ToText() && !clip.packed.empty())
      return {PackedSound(clip.packed).Take(PackedSound::Length(clip.packed)), clip.rate, body[2].Or(0.0f)};
  throw std::runtime_error("no clip " + body[1].ToText() + " in two channels in " + body[0].ToText());
}

Packets EncodeSound(const Music& music, double length) {
  Packets packets;
  Codec codec = OpenSound();
  const auto count = static_cast<int64_t>(length * kSoundRate);
  for (int64_t at = 0; at < count; at += codec->frame_size) {
    Frame frame(av_frame_alloc());
    frame->nb_samples = static_cast<int>(std::min<int64_t>(codec->frame_size, count - at));
    frame->format = codec->sample_fmt;
    frame->ch_layout = codec->ch_layout;
    frame->pts = at;
    Check(av_frame_get_buffer(frame.get(), 0));
    for (size_t channel = 0; channel < 2; ++channel) {
      auto* samples = reinterpret_cast<float*>(frame->data[channel]);
      for (int i = 0; i < frame->nb_samples; ++i)
        samples[i] = music.At(static_cast<double>(at + i) / kSoundRate, length, channel);
    }
    Encode(*codec, frame.get(), packets);
  }
  Encode(*codec, nullptr, packets);
  return packets;
}

struct Track {
  Codec codec;
  Packets packets;
};

Bytes Join(std::vector<Track>& tracks) {
  AVFormatContext* file = nullptr;
  Check(avformat_alloc_output_context2(&file, nullptr, "mp4", nullptr));
  std::unique_ptr<AVFormatContext, void (*)(AVFormatContext*)> held(file, &avformat_free_context);
  file->flags |= AVFMT_FLAG_BITEXACT;
  Check(avio_open_dyn_buf(&file->pb));
  for (const Track& track : tracks) {
    AVStream* stream = avformat_new_stream(file, nullptr);
    Check(avcodec_parameters_from_context(stream->codecpar, track.codec.get()));
    stream->time_base = track.codec->time_base;
  }
  Check(avformat_write_header(file, nullptr));
  file->max_interleave_delta = 0;  // waits for the other track however long it takes
  for (size_t i = 0; i < tracks.size(); ++i)
    for (Packet& packet : tracks[i].packets) {
      packet->stream_index = static_cast<int>(i);
      av_packet_rescale_ts(packet.get(), tracks[i].codec->time_base, file->streams[i]->time_base);
      Check(av_interleaved_write_frame(file, packet.get()));
    }
  Check(av_write_trailer(file));
  uint8_t* written = nullptr;
  int size = avio_close_dyn_buf(file->pb, &written);
  Bytes bytes(written, written + size);
  av_free(written);
  return bytes;
}

Bytes Encode(const Screenplay& film, const std::optional<Music>& music) {
  std::vector<Track> tracks;
  tracks.push_back({OpenPictures(film), {}});
  if (music) tracks.push_back({OpenSound(), {}});
  const auto seconds = static_cast<size_t>((film.frames + film.rate - 1) / film.rate);
  std::vector<Packets> parts(seconds);
  // The sound comes first, because it takes longest.
  InParallel(seconds + 1, [&](size_t i) {
    if (i > 0)
      parts[i - 1] = EncodeSecond(film, static_cast<int>(i) - 1);
    else if (music)
      tracks[1].packets = EncodeSound(*music, static_cast<double>(film.frames) / film.rate);
  });
  for (Packets& part : parts)
    for (Packet& packet : part) tracks[0].packets.push_back(std::move(packet));
  return Join(tracks);
}

}  // namespace

std::future<Bytes> MakeFilm(const Value& body, Packer& packer) {
  av_log_set_level(AV_LOG_ERROR);
  auto film = std::make_shared<const Screenplay>(body, packer);
  std::optional<Music> music;
  if (Value sound = body["sound"]; !sound.IsNone()) music = FindMusic(sound, packer);
  return std::async(std::launch::async, [film, music = std::move(music)] { return Encode(*film, music); });
}

}  // namespace pack
