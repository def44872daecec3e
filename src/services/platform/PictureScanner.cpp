/*
 * Plays a folder of pictures as if it were a camera, with one picture a second, newest first.
 * Update drives everything: it takes the next picture, reads the code in it, draws it into one
 * view of fixed size, and reports the code to the waiting handler. When the list runs out, the
 * folder is read again, so the pictures go round and new files join in.
 */
#include "platform/PictureScanner.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/StringUtils.h"
#include "engine/Files.h"
#include "engine/QrCode.h"
#include "engine/Time.h"

using namespace engine;
namespace fs = std::filesystem;

static constexpr int kWidth = 640, kHeight = 480;
static constexpr double kSecondsEach = 1;

PictureScanner::~PictureScanner() { Destroy(view_); }

void PictureScanner::Update() {
  if (Time::RealtimeSinceStartup() >= nextAt_) {
    nextAt_ = Time::RealtimeSinceStartup() + kSecondsEach;
    ShowNext();
  }
  // The handler is taken out before it is called, so each Scan reports once and the handler may
  // start a new Scan itself.
  if (found_ && text_) std::exchange(found_, nullptr)("QR_CODE", std::string(*text_));
}

void PictureScanner::FindPictures() {
  std::error_code ignored;  // a missing folder shows no pictures
  auto add = [&](const fs::path& path) { waiting_.push_back({path, fs::last_write_time(path, ignored)}); };
  if (!fs::is_directory(source_, ignored)) {
    if (fs::exists(source_, ignored)) add(source_);
    return;
  }
  for (const fs::directory_entry& entry : fs::directory_iterator(source_, ignored))
    for (const char* kind : {".png", ".jpg", ".jpeg"})
      if (StringUtils::ToLower(entry.path().extension()) == kind) add(entry.path());  // cameras write "JPG"
  std::ranges::sort(waiting_, {}, &Shown::time);
}

void PictureScanner::ShowNext() {
  if (waiting_.empty()) FindPictures();
  if (waiting_.empty()) return;
  Shown next = std::move(waiting_.back());
  waiting_.pop_back();
  // The same path and time as before means the same picture, so a lone file is not read again each
  // second.
  if (std::exchange(shown_, next) == next) return;
  text_.reset();
  auto bytes = files::Read(next.path);
  if (!bytes) return;
  Texture* picture = Texture::FromFile(*bytes);
  text_ = ReadQrCode(picture->Width(), picture->Height(), picture->Pixels());
  Show(*picture);
  Destroy(picture);
}

// Shows the picture centred, as large as it fits.
void PictureScanner::Show(const Texture& picture) {
  auto width = static_cast<float>(picture.Width()), height = static_cast<float>(picture.Height());
  float step = std::max(width / kWidth, height / kHeight);
  // Maps the middle of a view pixel to the picture. For 1280 x 480 the step is 2: x = 0 gives
  // column 1, y = 120 gives row 1, and y = 119 gives row -1, which stays black.
  auto from = [step](int place, int room, float size) {
    return static_cast<int>(std::floor((static_cast<float>(2 * place + 1 - room) * step + size) / 2));
  };
  std::vector<uint32_t> pixels(kWidth * kHeight, 0xff000000);
  for (int y = 0; y < kHeight; ++y)
    for (int x = 0; x < kWidth; ++x) {
      int column = from(x, kWidth, width), row = from(y, kHeight, height);
      if (column >= 0 && column < picture.Width() && row >= 0 && row < picture.Height())
        pixels[static_cast<size_t>(y * kWidth + x)] =
            picture.Pixels()[static_cast<size_t>(row) * static_cast<size_t>(picture.Width()) +
                             static_cast<size_t>(column)];
    }
  // Later pictures go into the same texture, so onReady is called only for the first.
  if (view_) return view_->SetPixels(std::move(pixels));
  view_ = Texture::Create(kWidth, kHeight, std::move(pixels));
  if (onReady) onReady({view_});
}
