/*
 * Decodes an MP4 film with FFmpeg into RGBA pictures and 16-bit stereo sound. NextPicture and
 * NextSound can be called in any mixture: both use Next, which feeds a track's decoder from
 * NextPacket, and that sets packets of the other track aside in its queue. The two tracks share
 * one file position and one frame, so a decoded frame has to be converted before Next runs again.
 * Seek moves both tracks together, and errors leave as exceptions.
 */
#include "engine/FilmDecoder.h"

extern "C" {
#include <libswresample/swresample.h>
}

#include <algorithm>
#include <deque>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>

#include "films/FilmLibraries.h"

using namespace films;

namespace engine {

namespace {

constexpr int kMostWaiting = 64 << 20;  // bytes of one track read ahead while looking for the other
constexpr double kMissing = 1;          // seconds that may be missing at the end of a film

using File = std::unique_ptr<AVFormatContext, FreeWith<&avformat_close_input>>;
using Resampler = std::unique_ptr<SwrContext, FreeWith<&swr_free>>;

// The picture or the sound track of a film.
struct Track {
  AVStream* stream = nullptr;
  Codec codec;
  // Packets that are read but not decoded yet, in file order. waitingBytes is the sum of their
  // sizes and must change with the queue.
  std::deque<Packet> waiting;
  int waitingBytes = 0;

  double TimeOf(const AVFrame& frame) const {
    // Timestamps count in units of the stream's time base: 90000 at 1/30000 is 3 seconds.
    return static_cast<double>(frame.best_effort_timestamp) * av_q2d(stream->time_base);
  }
};

class Decoder : public FilmDecoder {
 public:
  explicit Decoder(const std::string& path) {
    av_log_set_level(AV_LOG_QUIET);  // errors are thrown instead
    AVFormatContext* file = nullptr;
    // Allows MP4 only, because some other formats can name further files to open.
    Check(avformat_open_input(&file, path.c_str(), av_find_input_format("mp4"), nullptr), "cannot be opened");
    // Taken over only now, because a failed avformat_open_input has already freed the context.
    file_.reset(file);
    Check(avformat_find_stream_info(file, nullptr), "cannot be read");
    Open(pictures_, AVMEDIA_TYPE_VIDEO);
    Open(sounds_, AVMEDIA_TYPE_AUDIO);
    if (!pictures_.stream) throw std::runtime_error("has no pictures");
    const AVCodecParameters& shape = *pictures_.stream->codecpar;
    info.width = shape.width, info.height = shape.height;
    // Checked before memory for pictures is requested, since the size comes from the file.
    if (std::min(info.width, info.height) < 1 || std::max(info.width, info.height) > FilmDecoder::kLargest)
      throw std::runtime_error("cannot be " + std::to_string(info.width) + " x " + std::to_string(info.height));
    info.seconds = static_cast<double>(pictures_.stream->duration) * av_q2d(pictures_.stream->time_base);
    // FFmpeg marks an unknown duration with a hugely negative number, which is refused here.
    // Written as a negation, the test refuses NaN too.
    if (!(info.seconds > 0 && info.seconds <= FilmDecoder::kLongest)) throw std::runtime_error("has no end");
    if (sounds_.stream) info.soundRate = sounds_.stream->codecpar->sample_rate;
  }
  ~Decoder() override { sws_freeContext(scaler_); }
  Decoder(const Decoder&) = delete;

  void Seek(double seconds) override {
    // last_ moves along, so that the test for a film that breaks off starts from the new place.
    from_ = last_ = seconds;
    auto to = static_cast<int64_t>(seconds / av_q2d(pictures_.stream->time_base));
    // Goes back to a key frame at or before the wanted time, as later frames can't be decoded
    // without it. What lies in between is handled in NextPicture and NextSound.
    Check(av_seek_frame(file_.get(), pictures_.stream->index, to, AVSEEK_FLAG_BACKWARD), "cannot go there");
    for (Track* track : {&pictures_, &sounds_}) {
      // Drops frames of the old place, and lets a decoder that had reached its end start again.
      if (track->codec) avcodec_flush_buffers(track->codec.get());
      track->waiting.clear();
      track->waitingBytes = 0;
    }
  }

  std::optional<FilmPicture> NextPicture() override {
    if (Next(pictures_)) {
      last_ = pictures_.TimeOf(*frame_);
      if (last_ > info.seconds + kMissing) throw std::runtime_error("goes on beyond its end");
      // Pictures before the sought time come without pixels, which spares their conversion. The
      // 0.001 absorbs rounding: after a seek to 2, a picture at 1.9995 still gets its pixels.
      return FilmPicture{last_, last_ + 0.001 >= from_ ? Pixels() : std::vector<uint32_t>()};
    }
    // In a film of 10 seconds, a last picture at 9.2 is a normal end and one at 8.5 is an error.
    if (last_ < info.seconds - kMissing) throw std::runtime_error("breaks off");
    return std::nullopt;
  }

  std::optional<FilmSound> NextSound() override {
    if (!sounds_.stream || !Next(sounds_)) return std::nullopt;
    FilmSound sound{sounds_.TimeOf(*frame_), Samples()};
    // Counts the sample pairs before the sought time, at most all of them. After a seek to 2,
    // sound from 1.984375 at 48000 Hz is 750 pairs early, so 1500 values go. A piece that lies
    // wholly before comes back empty, which doesn't mean the end.
    double early = std::min((from_ - sound.at) * info.soundRate, static_cast<double>(sound.samples.size() / 2));
    if (early > 0) {
      sound.samples.erase(sound.samples.begin(), sound.samples.begin() + static_cast<std::ptrdiff_t>(early) * 2);
      sound.at = from_;
    }
    return sound;
  }

 private:
  void Open(Track& track, AVMediaType kind) {
    const AVCodec* codec = nullptr;
    int index = av_find_best_stream(file_.get(), kind, -1, -1, &codec, 0);
    // A missing track is no error here: its stream stays null, and the constructor insists on
    // pictures only.
    if (index == AVERROR_STREAM_NOT_FOUND) return;
    Check(index, "cannot be decoded");
    track.stream = file_->streams[index];
    track.codec.reset(avcodec_alloc_context3(codec));
    Check(avcodec_parameters_to_context(track.codec.get(), track.stream->codecpar), "cannot be decoded");
    track.codec->pkt_timebase = track.stream->time_base;
    Check(avcodec_open2(track.codec.get(), codec, nullptr), "cannot be decoded");
  }

  // Decodes the track's next frame; false at the end of the track.
  bool Next(Track& track) {
    while (true) {
      // Asks for a frame before sending more, since one packet can hold several. EAGAIN means that
      // the decoder needs another packet.
      int result = avcodec_receive_frame(track.codec.get(), frame_.get());
      if (result == AVERROR_EOF) return false;
      if (result != AVERROR(EAGAIN)) return Check(result, "is damaged"), true;
      Packet packet = NextPacket(track);
      // At the end of the file the packet is null, which tells the decoder to give out the frames
      // it still holds and then report its end.
      Check(avcodec_send_packet(track.codec.get(), packet.get()), "is damaged");
    }
  }

  // None at the end of the file.
  Packet NextPacket(Track& track) {
    while (track.waiting.empty()) {
      Packet packet(av_packet_alloc());
      int result = av_read_frame(file_.get(), packet.get());
      if (result == AVERROR_EOF) return nullptr;
      Check(result, "is damaged");
      // A packet of neither track, such as subtitles, finds no owner and is freed at the end of
      // the round.
      for (Track* owner : {&pictures_, &sounds_}) {
        if (!owner->stream || owner->stream->index != packet->stream_index) continue;
        owner->waitingBytes += packet->size;
        if (owner->waitingBytes > kMostWaiting) throw std::runtime_error("has pictures and sound far apart");
        owner->waiting.push_back(std::move(packet));
        // The packet has been moved away, so the loop must not look at it again.
        break;
      }
    }
    Packet next = std::move(track.waiting.front());
    track.waiting.pop_front();
    track.waitingBytes -= next->size;
    return next;
  }

  std::vector<uint32_t> Pixels() {
    const AVFrame& frame = *frame_;
    if (frame.width != info.width || frame.height != info.height) throw std::runtime_error("changes its size");
    scaler_ = sws_getCachedContext(scaler_, frame.width, frame.height, static_cast<AVPixelFormat>(frame.format),
                                   frame.width, frame.height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!scaler_) throw std::runtime_error("has colours of an unknown kind");
    // The scaler writes pixels in whole groups, also beyond the end of a row, so each row gets spare room.
    constexpr size_t kGroup = 16;
    const auto width = static_cast<size_t>(frame.width), height = static_cast<size_t>(frame.height);
    // Rounds up to whole groups: a width of 100 gets room for 112.
    const size_t room = (width + kGroup - 1) / kGroup * kGroup;
    std::vector<uint32_t> pixels(room * height);
    // The scaler writes rows from the top, textures begin with the lowest row.
    uint8_t* const rows[] = {reinterpret_cast<uint8_t*>(pixels.data() + room * (height - 1))};
    const int step[] = {-static_cast<int>(room * 4)};
    sws_scale(scaler_, frame.data, frame.linesize, 0, frame.height, rows, step);
    if (room == width) return pixels;
    // Closes the gaps from the front. Each row moves towards the start, so no row is overwritten
    // before it has been copied.
    for (size_t y = 1; y < height; ++y) std::copy_n(pixels.data() + y * room, width, pixels.data() + y * width);
    pixels.resize(width * height);
    return pixels;
  }

  std::vector<int16_t> Samples() {
    Frame heard(av_frame_alloc());
    heard->ch_layout = AV_CHANNEL_LAYOUT_STEREO;
    heard->sample_rate = info.soundRate;
    heard->format = AV_SAMPLE_FMT_S16;
    // Fails when a frame's format differs from the first one's.
    Check(swr_convert_frame(resampler_.get(), heard.get(), frame_.get()), "has sound that cannot be played");
    const auto* samples = reinterpret_cast<const int16_t*>(heard->data[0]);
    // nb_samples counts pairs, hence the 2. The values are copied, as their frame is freed on
    // return.
    return {samples, samples + std::ptrdiff_t{heard->nb_samples} * 2};
  }

  File file_;
  Track pictures_, sounds_;
  Frame frame_{av_frame_alloc()};
  SwsContext* scaler_ = nullptr;
  Resampler resampler_{swr_alloc()};
  double from_ = 0, last_ = 0;
};

}  // namespace
}  // namespace engine

// The plain C name lets the function be looked up in a shared library. The caller owns the result
// and must expect the constructor's exceptions.
extern "C" [[gnu::visibility("default")]] engine::FilmDecoder* OpenFilm(const char* path) {
  return new engine::Decoder(path);
}
