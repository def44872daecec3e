/*
 * Decodes a film on a thread of its own into two short queues, from which the game takes what is
 * due. Decode opens the file, publishes info_ and then fills pictures_ and sounds_, sleeping on
 * wanted_ while both are full or finished. Taking, seeking and destruction wake it; arrived_ wakes
 * callers that wait for an answer. Decoding itself runs without the lock, so that taking does not
 * have to wait for it.
 */
#include "engine/Film.h"

#include <dlfcn.h>

#include <memory>
#include <stdexcept>
#include <utility>

namespace engine {

// At FilmDecoder::kLargest on both sides a picture takes 2560 * 2560 * 4 bytes, about 26 MB, so
// four hold about 105 MB.
static constexpr size_t kPicturesAhead = 4, kSoundsAhead = 16;

static std::unique_ptr<FilmDecoder> OpenFile(const std::string& path) {
  static void* library = dlopen("libfilms.so", RTLD_NOW);
  static auto open = library ? reinterpret_cast<FilmDecoder* (*)(const char*)>(dlsym(library, "OpenFilm")) : nullptr;
  if (!open) throw std::runtime_error("cannot be played without the library films");
  return std::unique_ptr<FilmDecoder>(open(path.c_str()));
}

Film::Film(std::string path) : path_(std::move(path)), thread_(&Film::Run, this) {}

Film::~Film() {
  {
    std::lock_guard guard(lock_);
    ends_ = true;
  }
  wanted_.notify_one();
  thread_.join();
}

std::optional<FilmInfo> Film::GetInfo(bool waits) {
  std::unique_lock guard(lock_);
  if (waits) arrived_.wait(guard, [this] { return info_ || !problem_.empty(); });
  return info_;
}
std::string Film::Problem() const {
  std::lock_guard guard(lock_);
  return problem_;
}
bool Film::IsOver() const {
  std::lock_guard guard(lock_);
  return hasAllPictures_ && pictures_.empty();
}

void Film::Seek(double seconds) {
  {
    std::lock_guard guard(lock_);
    seekTo_ = seconds;
    pictures_.clear();
    sounds_.clear();
    // Otherwise a film that had reached its end would not be decoded again from the new place.
    hasAllPictures_ = hasAllSounds_ = false;
  }
  wanted_.notify_one();
}

std::optional<FilmPicture> Film::TakePicture(double time, bool waits) {
  std::optional<FilmPicture> newest;
  std::unique_lock guard(lock_);
  while (true) {
    if (waits) arrived_.wait(guard, [this] { return !pictures_.empty() || hasAllPictures_ || !problem_.empty(); });
    // Overdue pictures are skipped: with 1.00, 1.04 and 1.08 queued, a time of 1.05 returns 1.04
    // and leaves 1.08. A waiting caller stays until a later picture, the end or a problem shows
    // that nothing newer is due.
    if (pictures_.empty() || pictures_.front().at > time) return newest;
    newest = std::move(pictures_.front());
    pictures_.pop_front();
    wanted_.notify_one();
  }
}

std::optional<FilmSound> Film::TakeSound(double time) {
  std::lock_guard guard(lock_);
  if (sounds_.empty() || sounds_.front().at >= time) return std::nullopt;
  FilmSound next = std::move(sounds_.front());
  sounds_.pop_front();
  wanted_.notify_one();
  return next;
}

void Film::Run() {
  try {
    Decode();
  } catch (const std::exception& problem) {
    std::lock_guard guard(lock_);
    problem_ = problem.what();
  }
  arrived_.notify_all();
}

bool Film::WantsPicture() const { return !hasAllPictures_ && pictures_.size() < kPicturesAhead; }
bool Film::WantsSound() const { return !hasAllSounds_ && sounds_.size() < kSoundsAhead; }

void Film::Decode() {
  std::unique_ptr<FilmDecoder> decoder = OpenFile(path_);
  std::unique_lock guard(lock_);
  info_ = decoder->info;
  arrived_.notify_all();
  // If Seek was called during decoding, the result is dropped.
  auto add = [&](auto& list, bool& hasAll, auto next, auto content) {
    guard.unlock();
    auto decoded = next();
    guard.lock();
    if (seekTo_) return;
    hasAll = !decoded;
    // Pictures before the place sought have no pixels; they are left out, but do not count as the
    // end.
    if (decoded && !((*decoded).*content).empty()) list.push_back(std::move(*decoded));
    arrived_.notify_all();
  };
  while (true) {
    wanted_.wait(guard, [this] { return ends_ || seekTo_ || WantsPicture() || WantsSound(); });
    if (ends_) return;
    // A seek goes first, then a picture if none is waiting, then sound until it is full or
    // finished, and only then further pictures.
    if (seekTo_)
      decoder->Seek(*std::exchange(seekTo_, std::nullopt));
    else if (WantsPicture() && (pictures_.empty() || !WantsSound()))
      add(
          pictures_, hasAllPictures_, [&] { return decoder->NextPicture(); }, &FilmPicture::pixels);
    else
      add(
          sounds_, hasAllSounds_, [&] { return decoder->NextSound(); }, &FilmSound::samples);
  }
}

}  // namespace engine
