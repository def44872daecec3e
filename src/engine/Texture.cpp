/*
 * Keeps pictures as 32-bit pixels with the bottom row first, and decodes them from JPEG and PNG.
 * Both decoders learn the size from the file's header and check it before they ask for memory,
 * then end in Texture::Create. Changed rows are gathered in one range until they are taken; when
 * the pixels are no longer held in memory, they are read back on demand and changed regions wait
 * in a list. Render targets are lent out and reused by size, and the asset kinds for pictures,
 * tiles and sprites are registered at the end.
 */
#include "engine/Texture.h"

#include <cstdint>
#include <cstdlib>

// 33,554,432 pixels, which take 128 MiB at four bytes each.
constexpr int64_t kMostPixels = int64_t{4096} * 8192;  // of a file: a few KB can unpack to any size
// Memory for the reader of PNG, which unpacks what a file holds, however much its size needs: 8 bytes a pixel at most.
static void* PngMemory(void* old, size_t size) {
  // The limit holds for each request, not for their sum: 256 MiB for the pixels and 1 MiB for the
  // rest. Null makes the reader give up as if memory had run out. With a null `old`, realloc works
  // like malloc, so one function serves both macros.
  return size > kMostPixels * 8 + (1 << 20) ? nullptr : std::realloc(old, size);
}
// These macros take effect only if they stand before the include, and stb_image wants all three or
// none.
#define STBI_MALLOC(size) PngMemory(nullptr, size)
#define STBI_REALLOC(old, size) PngMemory(old, size)
#define STBI_FREE(memory) std::free(memory)
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
// Limits each side, while NewPixels limits the product of both.
#define STBI_MAX_DIMENSIONS 8192
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop
#include <turbojpeg.h>

#include <algorithm>
#include <stdexcept>

#include "engine/Bundle.h"
#include "engine/Files.h"
#include "engine/Graphics.h"
#include "engine/Time.h"
#include "engine/Types.h"

namespace engine {

Texture::Texture(int width, int height) : width_(width), height_(height) {
  if (width <= 0 || height <= 0 || width > kLargest || height > kLargest)
    throw std::invalid_argument("no texture can be " + std::to_string(width) + " x " + std::to_string(height) +
                                " pixels");
}

Texture::~Texture() {
  if (handle) Graphics::Get().Forget(*this);
}

// An empty vector gives a texture whose pixels are all zero.
Texture* Texture::Create(int width, int height, std::vector<uint32_t> pixels) {
  auto* texture = new Texture(width, height);
  texture->SetPixels(std::move(pixels));
  return texture;
}

Texture* Texture::CreateTarget(int width, int height) {
  auto* texture = new Texture(width, height);
  texture->target_ = true;
  return texture;
}

// Swaps rows from both ends towards the middle; with 5 rows, 0 and 4, then 1 and 3, and row 2
// stays. Doing it twice restores the picture, so it serves both reading and writing of PNG.
static void FlipRows(std::vector<uint32_t>& pixels, int width, int height) {
  for (int y = 0; y < height / 2; ++y)
    std::swap_ranges(pixels.begin() + y * width, pixels.begin() + (y + 1) * width,
                     pixels.begin() + (height - 1 - y) * width);
}

[[noreturn]] static void Refuse(const char* reason) {
  throw std::runtime_error(std::string("broken picture: ") + (reason ? reason : "damaged"));
}

// Multiplies in 64 bits, because 65536 x 65536 would overflow an int and could slip past the
// limit.
static std::vector<uint32_t> NewPixels(int width, int height) {
  if (width <= 0 || height <= 0 || int64_t{width} * height > kMostPixels) Refuse("no size that a picture can have");
  return std::vector<uint32_t>(static_cast<size_t>(width) * static_cast<size_t>(height));
}

// Not by stb_image: its reader of JPEG writes beyond its tables when a file is made to do so, and pictures come from
// others.
static Texture* FromJpeg(std::span<const uint8_t> bytes) {
  // The pointer frees the reader on each way out, also when Refuse throws.
  std::unique_ptr<void, int (*)(tjhandle)> reader(tjInitDecompress(), &tjDestroy);
  if (!reader) Refuse(tjGetErrorStr2(nullptr));
  const auto size = static_cast<unsigned long>(bytes.size());
  int width = 0, height = 0, sampling = 0, colours = 0;
  // Reads only the header, so that NewPixels can refuse the size before anything is unpacked.
  if (tjDecompressHeader3(reader.get(), bytes.data(), size, &width, &height, &sampling, &colours) != 0)
    Refuse(tjGetErrorStr2(reader.get()));
  auto pixels = NewPixels(width, height);
  // Bottom-up output is already in the row order of a texture, so FlipRows is not needed here.
  constexpr int kFlags = TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS;  // thousands of scans would take minutes
  // After a warning the picture is there, only its damaged part is grey.
  if (tjDecompress2(reader.get(), bytes.data(), size, reinterpret_cast<uint8_t*>(pixels.data()), width, 0, height,
                    TJPF_RGBA, kFlags) != 0 &&
      tjGetErrorCode(reader.get()) != TJERR_WARNING)
    Refuse(tjGetErrorStr2(reader.get()));
  return Texture::Create(width, height, std::move(pixels));
}

static Texture* FromPng(std::span<const uint8_t> bytes) {
  const auto size = static_cast<int>(bytes.size());
  int width = 0, height = 0, channels = 0;
  if (!stbi_info_from_memory(bytes.data(), size, &width, &height, &channels)) Refuse(stbi_failure_reason());
  auto pixels = NewPixels(width, height);
  // The 4 asks for four channels whatever the file has, which is what the copy below counts on.
  std::unique_ptr<uint8_t, void (*)(void*)> decoded(
      stbi_load_from_memory(bytes.data(), size, &width, &height, &channels, 4), &stbi_image_free);
  if (!decoded) Refuse(stbi_failure_reason());
  std::memcpy(pixels.data(), decoded.get(), pixels.size() * 4);
  // PNG starts with the top row, textures with the bottom one.
  FlipRows(pixels, width, height);
  return Texture::Create(width, height, std::move(pixels));
}

Texture* Texture::FromFile(std::span<const uint8_t> bytes) {
  // JPEG files begin with FF D8. Anything else goes to the PNG reader, which refuses what it does
  // not know.
  const bool isJpeg = bytes.size() > 2 && bytes[0] == 0xFF && bytes[1] == 0xD8;
  return isJpeg ? FromJpeg(bytes) : FromPng(bytes);
}

namespace {
// A render target in the pool. `lastWanted` matters only while `isWanted` is false.
struct Lent {
  Ref<Texture> texture;
  bool isWanted;
  int lastWanted;  // the frame
};
std::vector<Lent>& LentTargets() {
  static auto* list = new std::vector<Lent>;
  return *list;
}
}  // namespace

// Takes a free target of exactly this size, or makes one. It still holds what its last user drew.
LentTarget::LentTarget(int width, int height) {
  auto& all = LentTargets();
  auto found = std::find_if(all.begin(), all.end(), [&](const Lent& lent) {
    return !lent.isWanted && lent.texture && lent.texture->Width() == width && lent.texture->Height() == height;
  });
  if (found == all.end()) {
    // May erase entries, which makes `found` invalid; the insert below sets it anew.
    EndUnused(2);  // while a window is resized, each picture needs others
    found = all.insert(all.end(), {Texture::CreateTarget(width, height), true, 0});
  }
  found->isWanted = true;
  texture_ = found->texture;
}
// Only marks the target as free and notes the frame, so the next user of the same size can have
// it.
LentTarget::~LentTarget() {
  for (Lent& lent : LentTargets())
    if (lent.texture == texture_) lent.isWanted = false, lent.lastWanted = Time::frameCount;
}
// Destroys targets that have been free for at least `frames` frames. With 2, one given back in
// frame 10 survives frame 11 and goes in frame 12. Those still lent out stay.
void LentTarget::EndUnused(int frames) {
  std::erase_if(LentTargets(), [&](const Lent& lent) {
    if (lent.isWanted || Time::frameCount - lent.lastWanted < frames) return false;
    DestroyNow(lent.texture);
    return true;
  });
}

const std::vector<uint32_t>& Texture::Pixels() const {
  int width = 0, height = 0;
  // Reads the pixels back only if memory holds none and a handle exists. They are then kept, so
  // later calls are cheap, and SetRegion writes to memory again instead of queueing.
  if (pixels_.empty() && isLeftToDriver && handle)
    pixels_ = Graphics::Get().ReadBack(const_cast<Texture*>(this), width, height);
  return pixels_;
}

// Replaces the whole picture. A wrong count throws before anything is changed, and no pixels at
// all means zeros.
void Texture::SetPixels(std::vector<uint32_t> pixels) {
  size_t count = static_cast<size_t>(width_) * static_cast<size_t>(height_);
  if (!pixels.empty() && pixels.size() != count)
    throw std::invalid_argument(name + ": the number of pixels does not fit its size");
  pixels.resize(count);
  pixels_ = std::move(pixels);
  // Regions still waiting belong to the old picture and would otherwise be drawn over the new one.
  changes_.clear();
  dirty_ = {0, height_};
}

void Texture::SetRegion(int x, int y, int width, int height, const uint32_t* pixels) {
  if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > width_ || y + height > height_)
    throw std::out_of_range(name + ": the region lies outside of the texture");
  if (pixels_.empty() && isLeftToDriver && handle) {
    // Copies the region, because the caller's memory may be gone when the change is carried out.
    changes_.push_back({x, y, width, height, {pixels, pixels + width * height}});
    return;
  }
  for (int row = 0; row < height; ++row)
    std::copy_n(pixels + row * width, width, pixels_.begin() + (y + row) * width_ + x);
  // One range covers all changes, with the rows between them: rows 2 to 5 and then 8 to 10 become
  // 2 to 10. `to` is the row after the last.
  dirty_ =
      dirty_.to > dirty_.from ? Dirty{std::min(dirty_.from, y), std::max(dirty_.to, y + height)} : Dirty{y, y + height};
}

// Hands over the range and resets it, so the caller must deal with all of these rows.
Texture::Dirty Texture::TakeDirty() { return std::exchange(dirty_, {}); }

// Works on a flipped copy, since PNG wants the top row first. `pixels` must hold width * height
// entries.
Bytes EncodePng(int width, int height, const std::vector<uint32_t>& pixels) {
  std::vector<uint32_t> fromTop = pixels;
  FlipRows(fromTop, width, height);
  Bytes file;
  stbi_write_png_to_func(
      [](void* to, void* data, int size) {
        auto* begin = static_cast<uint8_t*>(data);
        static_cast<Bytes*>(to)->insert(static_cast<Bytes*>(to)->end(), begin, begin + size);
      },
      &file, width, height, 4, fromTop.data(), width * 4);
  return file;
}

Sprite* Sprite::Create(Texture* texture, Rect rect, Vector2 pivot, Vector4 border) {
  auto* sprite = new Sprite;
  sprite->texture = texture;
  sprite->rect = rect;
  sprite->pivot = pivot;
  sprite->border = border;
  return sprite;
}

void DescribeTextures() {
  Describe<Texture>("Texture", "Asset")
      .Property("width", &Texture::Width)
      .Property("height", &Texture::Height)
      .Static("Create", &Texture::Create)
      .Operation(
          "SaveAsPng", +[](Texture& texture, const std::string& path) {
            // Pixels() fetches the picture back first if memory no longer holds it.
            return files::Write(path, EncodePng(texture.Width(), texture.Height(), texture.Pixels()));
          });
  Describe<Sprite>("Sprite", "Asset")
      .Field("texture", &Sprite::texture)
      .Field("rect", &Sprite::rect)
      .Field("pivot", &Sprite::pivot);
  Describe<Rect>("Rect")
      .Field("x", &Rect::x)
      .Field("y", &Rect::y)
      .Field("width", &Rect::width)
      .Field("height", &Rect::height);

  RegisterAssetKind(
      {"texture", &TypeOf<Texture>(), [](std::span<const uint8_t> bytes, const Bundle&, const std::string&) -> Object* {
         Texture* texture = Texture::FromFile(bytes);
         // With this flag, Pixels and SetRegion expect that the pixels in memory may be gone.
         texture->isLeftToDriver = true;
         texture->mipmaps = true;  // pictures are made for large screens, but often shown on small ones
         return texture;
       }});
  // A texture for surfaces in the world: it repeats beyond its edges, and has mipmaps for distant views.
  RegisterAssetKind(
      {"tile", &TypeOf<Texture>(), [](std::span<const uint8_t> bytes, const Bundle&, const std::string&) -> Object* {
         Texture* texture = Texture::FromFile(bytes);
         texture->repeat = texture->mipmaps = texture->isLeftToDriver = true;
         return texture;
       }});
  // A sprite is stored as the name of its texture in the same bundle, then rectangle, pivot and border.
  RegisterAssetKind({"sprite", &TypeOf<Sprite>(),
                     [](std::span<const uint8_t> bytes, const Bundle& bundle, const std::string&) -> Object* {
                       ByteReader reader(bytes);
                       std::string texture = reader.ReadText();
                       // Four numbers for the rectangle, two for the pivot and four for the
                       // border, in this order.
                       float numbers[10];
                       for (float& number : numbers) number = reader.Read<float>();
                       // Checked before the texture is loaded, so that a damaged name is not
                       // looked up.
                       if (!reader.Ok()) throw std::runtime_error("damaged sprite");
                       // Load is not const, but the loader is handed a const bundle.
                       auto* picture = const_cast<Bundle&>(bundle).Load<Texture>(texture);
                       return Sprite::Create(picture, {numbers[0], numbers[1], numbers[2], numbers[3]},
                                             {numbers[4], numbers[5]},
                                             {numbers[6], numbers[7], numbers[8], numbers[9]});
                     }});
}

}  // namespace engine
