// Textures: pixels in memory that are uploaded when they are first drawn, and textures that cameras draw into.
#pragma once

#include <utility>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Math.h"
#include "engine/Object.h"

namespace engine {

class Texture : public Asset {
 public:
  static constexpr int kLargest = 8192;  // pixels on one side

  // Pixels are RGBA, in rows from the bottom. Throws when the size is not between 1 and kLargest.
  static Texture* Create(int width, int height, std::vector<uint32_t> pixels = {});
  // Decodes a PNG or JPEG file. Throws the reason when it is damaged or too large.
  static Texture* FromFile(std::span<const uint8_t> bytes);
  // A texture without pixels, for cameras to draw into.
  static Texture* CreateTarget(int width, int height);

  int Width() const { return width_; }
  int Height() const { return height_; }
  bool IsTarget() const { return target_; }
  // Empty for a target; read those with Graphics::ReadBack.
  const std::vector<uint32_t>& Pixels() const;
  void SetPixels(std::vector<uint32_t> pixels);
  // Replaces the pixels of a rectangle, in rows from the bottom.
  void SetRegion(int x, int y, int width, int height, const uint32_t* pixels);
  // The rows that changed since the last upload. They are in Pixels.
  struct Dirty {
    int from = 0, to = 0;
  };
  Dirty TakeDirty();
  // Rectangles that changed since then while the driver alone had the pixels.
  struct Change {
    int x, y, width, height;
    std::vector<uint32_t> pixels;
  };
  std::vector<Change> TakeChanges() { return std::exchange(changes_, {}); }
  // The driver has a copy now: whoever asks for the pixels gets them from there.
  void DropPixels() { std::vector<uint32_t>().swap(pixels_); }

  bool smooth = true;
  bool repeat = false;
  bool mipmaps = false;
  bool isLeftToDriver = false;  // its pixels are hardly ever asked for, and not kept beside the driver's
  uint32_t handle = 0;          // set by the Graphics that draws it

 protected:
  ~Texture() override;
  size_t ContentSize() const override {
    return sizeof(uint32_t) * static_cast<size_t>(width_) * static_cast<size_t>(height_);
  }

 private:
  Texture(int width, int height);
  int width_, height_;
  bool target_ = false;
  mutable std::vector<uint32_t> pixels_;
  Dirty dirty_;
  std::vector<Change> changes_;
};

// A texture to draw into, lent for as long as this lives. Those that come back are lent again, and end when nobody has
// wanted them for a while.
class LentTarget {
 public:
  LentTarget(int width, int height);
  ~LentTarget();
  LentTarget(const LentTarget&) = delete;
  operator Texture*() const { return texture_; }
  // Ends those that nobody wanted for so many frames; usually from one boost to the next. To be called once a frame.
  static void EndUnused(int frames = 3600);

 private:
  Ref<Texture> texture_;
};

Bytes EncodePng(int width, int height, const std::vector<uint32_t>& pixels);

// A named part of a texture.
class Sprite : public Asset {
 public:
  static Sprite* Create(Texture* texture, Rect rect, Vector2 pivot = {0.5f, 0.5f}, Vector4 border = {});

  Ref<Texture> texture;
  Rect rect;       // in pixels, from the bottom left
  Vector4 border;  // left, bottom, right, top: edges that keep their size when the sprite is stretched
  Vector2 pivot{0.5f, 0.5f};
  float pixelsPerUnit = 100;
};

void DescribeTextures();

}  // namespace engine
