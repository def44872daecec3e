/*
 * Takes pictures of the game and stores them. ScreenShot renders chosen cameras off screen into
 * one texture that it keeps, and can write that as a PNG, which PhotoAlbum can then copy among the
 * user's pictures. Screenshot is separate: its objects share one static render target and a count
 * of users, and the scene is captured when that count leaves zero.
 */
#include "ui/ScreenShot.h"

#include <chrono>
#include <cmath>
#include <filesystem>

#include "core/CameraUtils.h"
#include "core/DateTime.h"
#include "core/Folders.h"
#include "core/Log.h"
#include "engine/Bundle.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Screen.h"
#include "ui/ScreenFit.h"

using namespace engine;

// ---- pictures that scripts take ----

std::shared_ptr<ScreenShot> ScreenShot::instance;

std::shared_ptr<ScreenShot> ScreenShot::Instance() {
  if (!instance) instance.reset(new ScreenShot);
  return instance;
}
// Drops only the shared pointer kept here. Whoever still holds the old object can go on using it,
// while the next Instance call makes another.
void ScreenShot::Destory() { instance = nullptr; }

// The size is fixed here for the life of the object. If ScreenFit::Init has not run, its width is
// 0 and 1920 by 1080 stays.
ScreenShot::ScreenShot() {
  if (ScreenFit::ScreenWidth > 0) Width = ScreenFit::ScreenWidth, Heigh = ScreenFit::ScreenHeight;
  texture_ = Texture::Create(Width, Heigh);
  EndWhenUnused(*texture_);  // it may be shown for longer than this object lives
}

// Each pixel becomes the mean of a square of `side` pixels.
static std::vector<uint32_t> Smooth(const std::vector<uint32_t>& from, int width, int height, int side) {
  if (from.empty()) return {};
  std::vector<uint32_t> pixels;
  pixels.reserve(static_cast<size_t>(width) * static_cast<size_t>(height));
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      uint32_t& pixel = pixels.emplace_back(0);
      for (int channel = 0; channel < 32; channel += 8) {
        uint32_t sum = 0;
        // With side 2, pixel (3, 1) covers columns 6 and 7 of rows 2 and 3, in a source that is
        // twice as wide. Channel values 10, 20, 30 and 41 add up to 101 and give 25, as the
        // division rounds down.
        for (int row = y * side; row < (y + 1) * side; ++row)
          for (int column = x * side; column < (x + 1) * side; ++column)
            sum += from[static_cast<size_t>(row * width * side + column)] >> channel & 0xff;
        pixel |= sum / static_cast<uint32_t>(side * side) << channel;
      }
    }
  return pixels;
}

void ScreenShot::RenderByCameras(const std::vector<Ref<Camera>>& cameras) {
  if (cameras.empty()) return;
  // The destructor restores the quality level and frees the target on every way out, including an
  // exception during rendering.
  struct Film {
    Ref<engine::Texture> target;
    int qualityLevel = std::exchange(Screen::qualityLevel, 3);
    ~Film() {
      Screen::qualityLevel = qualityLevel;
      DestroyNow(target);
    }
  };
  // Larger than the picture, which gets edges as smooth as the screen's.
  const int side = std::max(Width, Heigh) * 2 <= Texture::kLargest ? 2 : 1;
  // The factor is 2 only if the longer edge still fits into a texture when doubled. With 1 each
  // square is a single pixel and Smooth merely copies.
  Film film{Texture::CreateTarget(Width * side, Heigh * side)};
  View blank;
  blank.target = film.target;
  blank.clear = ClearKind::Color;
  blank.clearColor = {0, 0, 0, 0};
  // Clears to transparent once, before the first camera, so what no camera draws stays
  // transparent.
  Graphics::Get().BeginView(blank);
  for (Camera* camera : cameras) {
    // A camera that is gone is passed over silently, a hidden one with a log entry; the others
    // still draw.
    if (!camera) continue;
    if (camera->Owner().ActiveSelf())
      CameraUtils::RenderInto(film.target, *camera, camera->cullingMask);
    else
      Log::LogError("截屏用的摄像机节点被隐藏，跳过改摄像机的渲染 摄像机名字 => " + camera->Name());
  }
  int width = 0, height = 0;
  texture_->SetPixels(Smooth(Graphics::Get().ReadBack(film.target, width, height), Width, Heigh, side));
}

std::string ScreenShot::SAVEDIR() { return Folders::DataPath() + "screenshot"; }

void ScreenShot::SaveToFile(const std::string& path) {
  std::string file = path;
  if (file.empty())
    file = Format("{0}/LarkvaleKart_{1}.png", SAVEDIR(), DateTime::Now().Format("yyyy_MM_dd_HH_mm_ss_ffff"));
  if (!files::Write(Folders::OwnPath(file), EncodePng(Width, Heigh, texture_->Pixels())))
    throw std::runtime_error("the picture is not saved: " + file);
  // Reached only after a successful write, so after a failure SavePath still names the last file
  // that was saved.
  savePath_ = file;
}

void ScreenShot::SaveFileToPhotoAlbum(const std::string& filePath) { PhotoAlbum::SaveExisting(filePath); }

Texture* ScreenShot::ScaleTextureBilinear(Needed<engine::Texture> texture, float scaleFactor) {
  const std::vector<uint32_t>& from = texture->Pixels();
  if (from.empty()) throw std::invalid_argument("no pixels to scale: " + texture->name);
  const int w = texture->Width(), h = texture->Height();
  // Rounds up, so 101 pixels at 0.5 become 51. The limits apply before the cast, because
  // converting a float outside the range of int is undefined. The upper one lies just above the
  // largest texture, so an excessive size does not pass for a permitted one.
  auto scaled = [scaleFactor](int length) {
    constexpr float kTooLarge = Texture::kLargest + 1;
    return static_cast<int>(std::max(0.0f, std::min(kTooLarge, std::ceil(static_cast<float>(length) * scaleFactor))));
  };
  auto* made = Texture::Create(scaled(w), scaled(h));
  made->mipmaps = true;
  EndWhenUnused(*made);

  std::vector<uint32_t> pixels;
  pixels.reserve(made->Pixels().size());
  const float step = 1 / scaleFactor;
  for (int y = 0; y < made->Height(); ++y)
    for (int x = 0; x < made->Width(); ++x) {
      const float fx = static_cast<float>(x) * step, fy = static_cast<float>(y) * step;
      // Enlarging 4 columns to 8, x = 3 falls on 1.5 and mixes columns 1 and 2 in equal parts. x =
      // 7 falls on 3.5, where both neighbours are held at column 3, so nothing is read beyond the
      // edge.
      const int x0 = std::min(w - 1, static_cast<int>(fx)), y0 = std::min(h - 1, static_cast<int>(fy));
      const int x1 = std::min(w - 1, x0 + 1), y1 = std::min(h - 1, y0 + 1);
      const float tx = fx - static_cast<float>(x0), ty = fy - static_cast<float>(y0);
      uint32_t& pixel = pixels.emplace_back(0);
      for (int channel = 0; channel < 32; channel += 8) {
        auto at = [&](int column, int row) {
          return static_cast<float>(from[static_cast<size_t>(row * w + column)] >> channel & 0xff);
        };
        float mixed = Lerp(Lerp(at(x0, y0), at(x1, y0), tx), Lerp(at(x0, y1), at(x1, y1), tx), ty);
        // Rounds to the nearest value; a plain cast would turn 99.99 into 99 and darken the
        // picture.
        pixel |= static_cast<uint32_t>(std::lround(mixed)) << channel;
      }
    }
  made->SetPixels(std::move(pixels));
  return made;
}

// ---- the album ----

std::string PhotoAlbum::Folder() { return files::PicturesFolder() + "/Rondel"; }

void PhotoAlbum::SaveExisting(const std::string& filePath, const std::function<void()>& callback) {
  console::Info("Save existing file to gallery " + filePath);
  const std::string source = Folders::OwnPath(filePath);
  auto picture = files::Read(source);
  // Only the file name is kept, so "a/b/c.png" lands as "c.png" directly in the album folder. A
  // failed read ends the test before the empty result is used.
  if (!picture || !files::Write(Folder() + "/" + std::filesystem::path(source).filename().string(), *picture))
    throw std::runtime_error("not copied into the album: " + filePath);
  if (callback) callback();
}

// ---- behind panels ----

Texture* Screenshot::Texture() {
  // Each panel counts once, however often it asks. After Release it still gets the shared picture,
  // but no longer counts as a user.
  if (_state == None) {
    _state = Used;
    AddRef();
  }
  return _rt;
}
void Screenshot::Release() {
  // Ignored unless this panel has been counted, so a second Release cannot lower the count again.
  if (_state != Used) return;
  _state = Released;
  DecRef();
}
void Screenshot::AddRef() {
  // Panels that join while others are open get the picture already taken. A new one is captured
  // once all have released theirs.
  if (_ref_count == 0) Create();
  ++_ref_count;
}

void Screenshot::Create() {
  // Without a main camera the previous picture, if there is one, stays.
  if (!CameraUtils::main()) return;
  auto begin = std::chrono::steady_clock::now();
  // The target is reused as long as the screen keeps its size.
  if (!_rt || _rt->Width() != Screen::width || _rt->Height() != Screen::height) {
    engine::Destroy(_rt);
    _rt = engine::Texture::CreateTarget(Screen::width, Screen::height);
  }
  CameraUtils::CaptureScreenshot(_rt, CameraUtils::main());
  auto spent = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - begin).count();
  if (spent > 100) Log::LogError("Screenshot.Create, ms:{0}", spent);
}

static const Description kScreenShotTypes([] {
  using S = ScreenShot;
  Describe<S>("ScreenShot")
      .StaticProperty("Instance", &S::Instance)
      .Static("Destory", &S::Destory)
      .Operation("RenderByCameras", &S::RenderByCameras)
      .Operation("SaveToFile", &S::SaveToFile)
      .Static("SaveFileToPhotoAlbum", &S::SaveFileToPhotoAlbum)
      .Static("ScaleTextureBilinear", &S::ScaleTextureBilinear)
      .Property("Texture", &S::Texture)
      .Property("SavePath", &S::SavePath)
      .StaticProperty("SAVEDIR", &S::SAVEDIR);
  Describe<PhotoAlbum>("PhotoAlbum")
      .Static("SaveExisting", &PhotoAlbum::SaveExisting)
      .StaticProperty("Folder", &PhotoAlbum::Folder);
});
