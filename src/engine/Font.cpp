/*
 * Converts text between UTF-8 and UTF-16, and draws letters and small pictures into one atlas
 * texture per font. GetGlyph and GetPicture first look among what is already drawn; otherwise they
 * render the pixels and let Put find a place. When the atlas is full, Put calls Restart, which
 * forgets all places and raises onTextureRebuilt, and the request begins again. Texture
 * coordinates obtained before a restart are therefore void.
 */
#include "engine/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>

#include "engine/Console.h"

namespace engine {

// ---- letters ----

std::u16string ToUtf16(std::string_view text, std::u16string units) {
  units.clear();
  for (size_t i = 0; i < text.size();) {
    // Past the end this gives 0, which is no continuation byte, so a sequence cut off by the end
    // becomes U+FFFD like any other broken one. Only one byte is skipped then, and reading resumes
    // at the next.
    auto byte = [&](size_t k) { return i + k < text.size() ? static_cast<uint8_t>(text[i + k]) : 0u; };
    uint32_t first = byte(0), letter = 0xfffd;
    size_t length = 1;
    auto follows = [&](size_t count) {
      for (size_t k = 1; k <= count; ++k)
        if ((byte(k) & 0xc0) != 0x80) return false;
      return length = count + 1, true;
    };
    if (first < 0x80)
      letter = first;
    else if (first >= 0xc2 && first < 0xe0 && follows(1))
      letter = (first & 31) << 6 | (byte(1) & 63);
    else if (first >= 0xe0 && first < 0xf0 && follows(2))
      letter = (first & 15) << 12 | (byte(1) & 63) << 6 | (byte(2) & 63);
    else if (first >= 0xf0 && first < 0xf5 && follows(3))
      letter = (first & 7) << 18 | (byte(1) & 63) << 12 | (byte(2) & 63) << 6 | (byte(3) & 63);
    i += length;
    if (letter < 0x10000) {
      units += static_cast<char16_t>(letter);
    } else {
      // U+1F600 leaves 0xf600 after the subtraction: the upper ten bits give 0xd83d, the lower ten
      // 0xde00.
      units += static_cast<char16_t>(0xd800 + ((letter - 0x10000) >> 10));
      units += static_cast<char16_t>(0xdc00 + ((letter - 0x10000) & 0x3ff));
    }
  }
  return units;
}

std::string ToUtf8(std::u16string_view units) {
  std::string text;
  for (size_t i = 0; i < units.size(); ++i) {
    uint32_t letter = units[i];
    // Half a surrogate pair without its partner is written as three bytes, which ToUtf16 turns
    // back into the same unit.
    if (letter >= 0xd800 && letter < 0xdc00 && i + 1 < units.size() && units[i + 1] >= 0xdc00 && units[i + 1] < 0xe000)
      letter = 0x10000 + ((letter - 0xd800) << 10) + (units[++i] - 0xdc00u);
    auto add = [&](uint32_t byte) { text += static_cast<char>(byte); };
    if (letter < 0x80) {
      add(letter);
    } else if (letter < 0x800) {
      add(0xc0 | letter >> 6), add(0x80 | (letter & 63));
    } else if (letter < 0x10000) {
      add(0xe0 | letter >> 12), add(0x80 | (letter >> 6 & 63)), add(0x80 | (letter & 63));
    } else {
      add(0xf0 | letter >> 18), add(0x80 | (letter >> 12 & 63)), add(0x80 | (letter >> 6 & 63)),
          add(0x80 | (letter & 63));
    }
  }
  return text;
}

// ---- fonts ----

namespace {
constexpr int kAtlasSize = 2048;
constexpr char kDefaultFont[] = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
constexpr char kTitleFont[] = "/usr/share/fonts/opentype/dosis/Dosis-ExtraBold.otf";

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// A rounder font for bold letters; none if it is not installed.
FT_Face TitleFace() {
  static FT_Face face = [] {
    FT_Face made = nullptr;
    FT_New_Face(Library(), kTitleFont, 0, &made);
    return made;
  }();
  return face;
}
}  // namespace

// Owns the FreeType face, which is null in a font without a file, and remembers its size so that
// only a change reaches FreeType.
struct Font::Face {
  FT_Face face = nullptr;
  int pixels = 0;
  ~Face() {
    if (face) FT_Done_Face(face);
  }
  void SetSize(int size) {
    if (face && size != pixels) FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(pixels = size));
  }
};

Font::Font() : face_(std::make_unique<Face>()) {
  atlas_ = Texture::Create(kAtlasSize, kAtlasSize);
  atlas_->isLeftToDriver = true;
}
Font::~Font() { DestroyNow(atlas_); }

Font* Font::FromFile(const std::string& path) {
  FT_Face face = nullptr;
  if (FT_New_Face(Library(), path.c_str(), 0, &face) != 0) throw std::runtime_error("no font can be read from " + path);
  auto* font = new Font;
  font->face_->face = face;
  if (face->family_name) font->name = face->family_name;
  return font;
}

Font* Font::Default() {
  // The reference lives on the heap and is never deleted, so the font outlasts the destructors
  // that run at the end of the program.
  static auto& font = *new Ref<Font>;
  if (font) return font;
  try {
    font = FromFile(kDefaultFont);
  } catch (const std::exception& error) {
    console::Error(error.what());
    font = new Font;
  }
  return font;
}

float Font::Ascent(int pixels) const {
  face_->SetSize(pixels);
  // FreeType measures in 64ths of a pixel. Without a face the value is estimated: 18 for a size of
  // 20.
  return face_->face ? static_cast<float>(face_->face->size->metrics.ascender) / 64 : static_cast<float>(pixels) * 0.9f;
}
float Font::LineHeight(int pixels) const {
  face_->SetSize(pixels);
  return face_->face ? static_cast<float>(face_->face->size->metrics.height) / 64 : static_cast<float>(pixels) * 1.2f;
}

void Font::Restart() {
  glyphs_.clear();
  pictures_.clear();
  atlas_->SetPixels({});
  penX_ = penY_ = 1;
  rowHeight_ = 0;
  // Raised last, when the atlas is ready again, because a listener may ask for letters at once.
  onTextureRebuilt.Raise();
}

std::optional<Rect> Font::Put(int width, int height, const std::vector<uint32_t>& pixels) {
  // Entries stand in rows as high as their tallest member, with one free pixel between them. At
  // penX_ 2000 a width of 60 would need 2061 of 2048 pixels, so a new row begins below the present
  // one.
  if (penX_ + width + 1 > kAtlasSize) penX_ = 1, penY_ += rowHeight_ + 1, rowHeight_ = 0;
  if (penY_ + height + 1 > kAtlasSize) return Restart(), std::nullopt;
  atlas_->SetRegion(penX_, penY_, width, height, pixels.data());
  constexpr float kUnit = 1.0f / kAtlasSize;
  Rect place{static_cast<float>(penX_) * kUnit, static_cast<float>(penY_) * kUnit, static_cast<float>(width) * kUnit,
             static_cast<float>(height) * kUnit};
  penX_ += width + 1;
  rowHeight_ = std::max(rowHeight_, height);
  return place;
}

// Draws the letter that is loaded in `face`; with an outline, all within that distance of the letter.
static FT_Glyph Render(FT_Face face, int outline) {
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face->glyph, &glyph) != 0) return nullptr;
  if (outline > 0) {
    static FT_Stroker stroker = [] {
      FT_Stroker made = nullptr;
      FT_Stroker_New(Library(), &made);
      return made;
    }();
    // The radius is in 64ths of a pixel. The next call keeps the outer border only, which still
    // covers the whole letter when filled, and frees the glyph it replaces.
    FT_Stroker_Set(stroker, outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
  }
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) return glyph;
  FT_Done_Glyph(glyph);
  return nullptr;
}

// The reference points into glyphs_, which a restart empties, so it must not be kept across
// another call.
const Font::Glyph& Font::GetGlyph(char32_t letter, int pixels, bool bold, float outlinePixels) {
  pixels = std::clamp(pixels, 1, 256);
  int outline = static_cast<int>(std::clamp(outlinePixels, 0.0f, 60.0f) * 64);
  // The clamps above keep the parts from overlapping: the outline is at most 3840 and stays below
  // bit 32, the size at most 256 and stays below bit 16. A bold A of 20 pixels without outline
  // gives 65 << 32 | 41.
  uint64_t key = static_cast<uint64_t>(letter) << 32 | static_cast<uint64_t>(outline) << 16 |
                 static_cast<uint64_t>(pixels) << 1 | (bold ? 1 : 0);
  if (auto known = glyphs_.find(key); known != glyphs_.end()) return known->second;
  Glyph glyph;
  // An estimate that remains if the letter cannot be loaded: 20 pixels wide for a Chinese
  // character of size 20, 10 for a Latin letter.
  glyph.advance = static_cast<float>(pixels) * (letter > 0x2e80 ? 1.0f : 0.5f);
  face_->SetSize(pixels);
  FT_Face face = face_->face;
  FT_Face title = bold && letter < 0x2000 ? TitleFace() : nullptr;
  bool isTitle = title && FT_Get_Char_Index(title, letter);
  // All fonts share the title face, so its size is set each time.
  if (isTitle) FT_Set_Pixel_Sizes(face = title, 0, static_cast<FT_UInt>(pixels));
  // Failures are kept too, so they are not tried again for each use. Bitmaps are refused because
  // emboldening and stroking need outlines.
  if (!face || FT_Load_Char(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return glyphs_[key] = glyph;
  // Chinese characters have many horizontal strokes, whose gaps must stay open, so they are only widened.
  if (bold && !isTitle)
    FT_Outline_EmboldenXY(&face->glyph->outline, pixels * 64 / 22, letter > 0x2e80 ? 0 : pixels * 64 / 22);
  // The unhinted advance comes in 65536ths of a pixel. Emboldening makes a letter of 44 pixels 2
  // wider, so its advance grows as much.
  glyph.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536 +
                  (bold && !isTitle ? static_cast<float>(pixels) / 22 : 0);
  std::unique_ptr<FT_GlyphRec_, void (*)(FT_Glyph)> rendered(Render(face, outline), &FT_Done_Glyph);
  if (!rendered) return glyphs_[key] = glyph;
  const auto& picture = *reinterpret_cast<FT_BitmapGlyph>(rendered.get());
  int width = static_cast<int>(picture.bitmap.width), height = static_cast<int>(picture.bitmap.rows);
  if (width > 0 && height > 0) {
    // The letter is white with its coverage as alpha. Rows are turned over, because FreeType
    // begins at the top and the atlas at the bottom.
    std::vector<uint32_t> letterPixels(static_cast<size_t>(width * height));
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        letterPixels[static_cast<size_t>((height - 1 - y) * width + x)] =
            0x00ffffff | static_cast<uint32_t>(picture.bitmap.buffer[y * picture.bitmap.pitch + x]) << 24;
    auto place = Put(width, height, letterPixels);
    // Begins with the lookup again, since a listener may have drawn this very letter during the
    // restart.
    if (!place) return GetGlyph(letter, pixels, bold, outlinePixels);
    glyph.uv = *place;
    glyph.size = {static_cast<float>(width), static_cast<float>(height)};
    // From the pen on the baseline to the lower left corner: a top of 10 and a height of 14 give
    // -4, below the line.
    glyph.offset = {static_cast<float>(picture.left), static_cast<float>(picture.top - height)};
  }
  return glyphs_[key] = glyph;
}

bool Font::Has(char16_t letter) const { return !face_->face || FT_Get_Char_Index(face_->face, letter) != 0; }

// ---- pictures between letters ----

// Scales down by averaging all pixels that fall into one.
static std::vector<uint32_t> Scale(const Texture& sheet, Rect part, int pixels) {
  std::vector<uint32_t> scaled;
  // The source pixels that fall into target pixel i, at least one, so that enlarging repeats
  // pixels. With from 0.25, length 0.5, a sheet of 256 and 32 target pixels, pixel 0 covers 64 to
  // 67.
  auto range = [&](float from, float length, int i, int size) {
    auto at = [&](int k) {
      return static_cast<int>((from + length * static_cast<float>(k) / static_cast<float>(pixels)) *
                              static_cast<float>(size));
    };
    int low = std::clamp(at(i), 0, size - 1);
    return std::pair{low, std::clamp(at(i + 1), low + 1, size)};
  };
  for (int y = 0; y < pixels; ++y)
    for (int x = 0; x < pixels; ++x) {
      auto [left, right] = range(part.x, part.width, x, sheet.Width());
      auto [bottom, top] = range(part.y, part.height, y, sheet.Height());
      // The weights keep the colour of transparent pixels out of the edges: opaque red beside
      // transparent black gives full red with alpha 127, not dark red.
      uint64_t sums[4] = {};  // red, green and blue weighted by alpha, then alpha
      for (int v = bottom; v < top; ++v)
        for (int u = left; u < right; ++u) {
          uint32_t pixel = sheet.Pixels()[static_cast<size_t>(v * sheet.Width() + u)], alpha = pixel >> 24;
          for (int i = 0; i < 3; ++i) sums[i] += (pixel >> 8 * i & 0xff) * alpha;
          sums[3] += alpha;
        }
      uint64_t mean = sums[3] / static_cast<uint64_t>((right - left) * (top - bottom)) << 24;
      // Where all is transparent there is no weight to divide by, and the pixel stays 0.
      for (int i = 0; i < 3 && sums[3] > 0; ++i) mean |= sums[i] / sums[3] << 8 * i;
      scaled.push_back(static_cast<uint32_t>(mean));
    }
  return scaled;
}

Rect Font::GetPicture(Texture& sheet, Rect part, int pixels) {
  pixels = std::clamp(pixels, 1, 256);
  for (const Picture& known : pictures_)
    if (known.sheet == &sheet && known.part == part && known.pixels == pixels) return known.uv;
  // Nothing is remembered here, so a sheet that gets its pixels later is drawn then.
  if (sheet.Pixels().empty()) return {};
  // The part is fitted into a square, whatever its own proportions.
  auto place = Put(pixels, pixels, Scale(sheet, part, pixels));
  if (!place) return GetPicture(sheet, part, pixels);
  place->x += kPicture;
  pictures_.push_back({&sheet, part, pixels, *place});
  return *place;
}

}  // namespace engine
