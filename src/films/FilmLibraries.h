// Shared by reading and writing films: owners for the libraries' objects, and their errors as exceptions.
#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <memory>
#include <stdexcept>
#include <string>

namespace films {

template <auto free>
struct FreeWith {
  template <class T>
  void operator()(T* held) const {
    free(&held);
  }
};
using Codec = std::unique_ptr<AVCodecContext, FreeWith<&avcodec_free_context>>;
using Packet = std::unique_ptr<AVPacket, FreeWith<&av_packet_free>>;
using Frame = std::unique_ptr<AVFrame, FreeWith<&av_frame_free>>;

inline void Check(int result, const char* what) {
  if (result >= 0) return;
  char reason[AV_ERROR_MAX_STRING_SIZE] = {};
  av_strerror(result, reason, sizeof reason);
  throw std::runtime_error(std::string(what) + ": " + reason);
}

}  // namespace films
