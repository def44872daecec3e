#include "engine/Text.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>

#include "engine/Console.h"

namespace engine {

// ---- letters ----

std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  for (size_t i = 0; i < text.size();) {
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

// Bold letters have a rounder face of their own, where it is installed.
FT_Face TitleFace() {
  static FT_Face face = [] {
    FT_Face made = nullptr;
    FT_New_Face(Library(), kTitleFont, 0, &made);
    return made;
  }();
  return face;
}
}  // namespace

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

Font::Font() : face_(std::make_unique<Face>()) { atlas_ = Texture::Create(kAtlasSize, kAtlasSize); }
Font::~Font() { DestroyNow(atlas_); }

Font* Font::FromFile(const std::string& path) {
  FT_Face face = nullptr;
  if (FT_New_Face(Library(), path.c_str(), 0, &face) != 0) throw std::runtime_error("no font can be read from " + path);
  auto* font = new Font;
  font->face_->face = face;
  return font;
}

Font* Font::Default() {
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
  return face_->face ? static_cast<float>(face_->face->size->metrics.ascender) / 64 : static_cast<float>(pixels) * 0.9f;
}
float Font::LineHeight(int pixels) const {
  face_->SetSize(pixels);
  return face_->face ? static_cast<float>(face_->face->size->metrics.height) / 64 : static_cast<float>(pixels) * 1.2f;
}

void Font::Restart() {
  glyphs_.clear();
  atlas_->SetPixels({});
  penX_ = penY_ = 1;
  rowHeight_ = 0;
  onTextureRebuilt.Raise();
}

const Font::Glyph& Font::GetGlyph(char32_t letter, int pixels, bool bold) {
  pixels = std::clamp(pixels, 1, 256);
  uint64_t key = static_cast<uint64_t>(letter) << 16 | static_cast<uint64_t>(pixels) << 1 | (bold ? 1 : 0);
  if (auto known = glyphs_.find(key); known != glyphs_.end()) return known->second;
  Glyph glyph;
  glyph.advance = static_cast<float>(pixels) * (letter > 0x2e80 ? 1.0f : 0.5f);
  face_->SetSize(pixels);
  FT_Face face = face_->face;
  FT_Face title = bold && letter < 0x2000 ? TitleFace() : nullptr;
  bool isTitle = title && FT_Get_Char_Index(title, letter);
  if (isTitle) FT_Set_Pixel_Sizes(face = title, 0, static_cast<FT_UInt>(pixels));
  if (!face || FT_Load_Char(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return glyphs_[key] = glyph;
  // Chinese signs are full of level strokes, whose gaps must stay open: they grow sideways.
  if (bold && !isTitle)
    FT_Outline_EmboldenXY(&face->glyph->outline, pixels * 64 / 22, letter > 0x2e80 ? 0 : pixels * 64 / 22);
  FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  glyph.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536 +
                  (bold && !isTitle ? static_cast<float>(pixels) / 22 : 0);
  if (width > 0 && height > 0) {
    if (penX_ + width + 1 > kAtlasSize) penX_ = 1, penY_ += rowHeight_ + 1, rowHeight_ = 0;
    if (penY_ + height + 1 > kAtlasSize) {
      Restart();
      return GetGlyph(letter, pixels, bold);
    }
    std::vector<uint32_t> letterPixels(static_cast<size_t>(width * height));
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        letterPixels[static_cast<size_t>((height - 1 - y) * width + x)] =
            0x00ffffff | static_cast<uint32_t>(bitmap.buffer[y * bitmap.pitch + x]) << 24;
    atlas_->SetRegion(penX_, penY_, width, height, letterPixels.data());
    constexpr float kUnit = 1.0f / kAtlasSize;
    glyph.uv = {static_cast<float>(penX_) * kUnit, static_cast<float>(penY_) * kUnit, static_cast<float>(width) * kUnit,
                static_cast<float>(height) * kUnit};
    glyph.size = {static_cast<float>(width), static_cast<float>(height)};
    glyph.offset = {static_cast<float>(face->glyph->bitmap_left), static_cast<float>(face->glyph->bitmap_top - height)};
    penX_ += width + 1;
    rowHeight_ = std::max(rowHeight_, height);
  }
  return glyphs_[key] = glyph;
}

// ---- texts ----

// One UTF-16 unit; blanks, line ends and markup draw nothing.
struct Text::Letter {
  char32_t letter = 0;  // 0 for markup and second halves
  int size = 0;         // in units of the canvas
  uint32_t color = 0xffffffff;
  bool bold = false;
  float advance = 0;
};
struct Text::Line {
  size_t begin, end;  // letters
  float width, height, ascent;
};

Font& Text::UsedFont() const { return font ? *font : *Font::Default(); }

float Text::PixelScale() const {
  Canvas* canvas = GetCanvas();
  return canvas ? canvas->ScaleFactor() : 1;
}

void Text::OnEnable() {
  Graphic::OnEnable();
  rebuilt_ = UsedFont().onTextureRebuilt.Connect(this, [this] { SetAllDirty(); });
}

void Text::SetText(const std::string& value) {
  if (text == value) return;
  text = value;
  SetAllDirty();
}

std::vector<Text::Letter> Text::ReadLetters() const {
  std::u16string units = ToUtf16(text);
  std::vector<Letter> letters(units.size());
  struct Style {
    std::u16string tag;
    int size;
    uint32_t color;
    bool bold;
  };
  std::vector<Style> styles{{u"", fontSize, 0xffffffff, bold}};
  Font& used = UsedFont();
  float scale = PixelScale();
  for (size_t i = 0; i < units.size();) {
    size_t close = richText && units[i] == u'<' ? units.find(u'>', i) : units.npos;
    if (close != units.npos) {
      std::u16string tag = units.substr(i + 1, close - i - 1);
      std::string plain = ToUtf8(tag);
      Style next = styles.back();
      bool known = true;
      if (plain.starts_with('/')) {
        known = styles.size() > 1 && ToUtf8(styles.back().tag) == plain.substr(1);
        if (known) styles.pop_back();
      } else {
        next.tag = tag.substr(0, tag.find(u'='));
        if (plain == "b") {
          next.bold = true;
        } else if (plain.starts_with("size=")) {
          next.size = std::clamp(std::atoi(plain.c_str() + 5), 1, 300);
        } else if (plain.starts_with("color=#") && plain.size() >= 13) {
          auto rgb = static_cast<uint32_t>(std::strtoul(plain.substr(7, 6).c_str(), nullptr, 16));
          next.color = 0xff000000 | (rgb & 0xff) << 16 | (rgb & 0xff00) | rgb >> 16;
        } else if (plain.starts_with("color=")) {
          static const std::pair<const char*, uint32_t> names[] = {{"yellow", 0xff04ebff},
                                                                   {"red", 0xff0000ff},
                                                                   {"green", 0xff008000},
                                                                   {"blue", 0xffff0000},
                                                                   {"white", 0xffffffff}};
          known = false;
          for (auto& [name, color] : names)
            if (plain.substr(6) == name) next.color = color, known = true;
        } else {
          known = false;
        }
        if (known) styles.push_back(next);
      }
      if (known) {
        i = close + 1;
        continue;
      }
    }
    Letter& letter = letters[i];
    char32_t value = units[i++];
    if (value >= 0xd800 && value < 0xdc00 && i < units.size() && units[i] >= 0xdc00 && units[i] < 0xe000)
      value = 0x10000 + ((value - 0xd800) << 10) + (units[i++] - 0xdc00u);
    const Style& style = styles.back();
    letter = {value, style.size, style.color, style.bold, 0};
    if (value != U'\n')
      letter.advance =
          used.GetGlyph(value, static_cast<int>(std::lround(static_cast<float>(style.size) * scale)), style.bold)
              .advance /
          scale;
  }
  return letters;
}

std::vector<Text::Line> Text::BreakLines(const std::vector<Letter>& letters, float width) const {
  std::vector<Line> lines;
  float scale = PixelScale();
  Font& used = UsedFont();
  auto close = [&](size_t begin, size_t end) {
    float lineWidth = 0;
    int tallest = 0;
    size_t last = end;
    while (last > begin &&
           (letters[last - 1].letter == U' ' || letters[last - 1].letter == U'\n' || letters[last - 1].letter == 0))
      --last;
    for (size_t i = begin; i < end; ++i) {
      if (i < last) lineWidth += letters[i].advance;
      tallest = std::max(tallest, letters[i].size);
    }
    if (tallest == 0) tallest = fontSize;
    int pixels = static_cast<int>(std::lround(static_cast<float>(tallest) * scale));
    lines.push_back({begin, end, lineWidth, used.LineHeight(pixels) / scale, used.Ascent(pixels) / scale});
  };
  size_t begin = 0, breakAt = 0;  // after this letter a line may end
  float sum = 0;
  for (size_t i = 0; i < letters.size(); ++i) {
    char32_t letter = letters[i].letter;
    if (letter == U'\n') {
      close(begin, i + 1);
      begin = breakAt = i + 1;
      sum = 0;
      continue;
    }
    if (wrap && letter != U' ' && sum + letters[i].advance > width + 0.01f && i > begin) {
      // Words stay whole where a blank stands before them; Chinese may break anywhere.
      size_t end = breakAt > begin ? breakAt : i;
      close(begin, end);
      begin = breakAt = end;
      sum = 0;
      for (size_t k = end; k < i; ++k) sum += letters[k].advance;
    }
    sum += letters[i].advance;
    if (letter == U' ' || letter >= 0x2e80) breakAt = i + 1;
  }
  if (begin < letters.size() || lines.empty() || letters.back().letter == U'\n') close(begin, letters.size());
  return lines;
}

float Text::HeightOf(const std::vector<Line>& lines) const {
  float height = 0;
  for (const Line& line : lines) height += line.height * lineSpacing;
  return height;
}

float Text::PreferredWidth() const {
  if (measured_ != version_) widthFor_ = preferredWidth_ = -1, measured_ = version_;
  if (preferredWidth_ < 0) {
    preferredWidth_ = 0;
    for (const Line& line : BreakLines(ReadLetters(), 1e9f)) preferredWidth_ = std::max(preferredWidth_, line.width);
  }
  return preferredWidth_;
}
float Text::PreferredHeight() const {
  if (measured_ != version_) widthFor_ = preferredWidth_ = -1, measured_ = version_;
  float width = PixelAdjustedRect().width;
  if (widthFor_ != width) {
    widthFor_ = width;
    heightFor_ = HeightOf(BreakLines(ReadLetters(), width));
  }
  return heightFor_;
}

std::vector<UiVertex> Text::GenerateQuads(Vector2 extents) const {
  auto letters = ReadLetters();
  std::vector<UiVertex> quads((letters.size() + 1) * 4, UiVertex{{}, 0, {}});
  auto lines = BreakLines(letters, extents.x);
  Font& used = UsedFont();
  float scale = PixelScale();
  int column = static_cast<int>(alignment) % 3, row = static_cast<int>(alignment) / 3;
  Rect rect = PixelAdjustedRect();
  float top = rect.y + extents.y - (extents.y - HeightOf(lines)) * static_cast<float>(row) * 0.5f;
  for (const Line& line : lines) {
    float pen = rect.x + (extents.x - line.width) * static_cast<float>(column) * 0.5f, base = top - line.ascent;
    for (size_t i = line.begin; i < line.end; ++i) {
      const Letter& letter = letters[i];
      if (letter.letter == 0 || letter.letter == U'\n') continue;
      const Font::Glyph& glyph = used.GetGlyph(
          letter.letter, static_cast<int>(std::lround(static_cast<float>(letter.size) * scale)), letter.bold);
      // On whole pixels letters are crisp.
      float left = std::round((pen + glyph.offset.x / scale) * scale) / scale,
            bottom = std::round((base + glyph.offset.y / scale) * scale) / scale;
      float right = left + glyph.size.x / scale, up = bottom + glyph.size.y / scale;
      UiVertex* quad = &quads[i * 4];
      quad[0] = {{left, up, 0}, letter.color, {glyph.uv.x, glyph.uv.YMax()}};
      quad[1] = {{right, up, 0}, letter.color, {glyph.uv.XMax(), glyph.uv.YMax()}};
      quad[2] = {{right, bottom, 0}, letter.color, {glyph.uv.XMax(), glyph.uv.y}};
      quad[3] = {{left, bottom, 0}, letter.color, {glyph.uv.x, glyph.uv.y}};
      pen += letter.advance;
    }
    top -= line.height * lineSpacing;
  }
  return quads;
}

void Text::OnPopulateMesh(std::vector<UiVertex>& quads) {
  if (text.empty()) return;
  uint32_t version = version_;
  auto generated = GenerateQuads(PixelAdjustedRect().Size());
  if (version != version_) generated = GenerateQuads(PixelAdjustedRect().Size());  // the font's texture began anew
  generated.resize(generated.size() - 4);
  for (size_t i = 0; i < generated.size(); i += 4)
    if (generated[i].position != generated[i + 2].position)
      quads.insert(quads.end(), generated.begin() + static_cast<long>(i), generated.begin() + static_cast<long>(i) + 4);
}

void DescribeTexts() {
  auto aligns = DescribeEnum("TextAlign");
  const char* const names[] = {"UpperLeft",   "UpperCenter", "UpperRight",  "MiddleLeft", "MiddleCenter",
                               "MiddleRight", "LowerLeft",   "LowerCenter", "LowerRight"};
  for (int i = 0; i < 9; ++i) aligns.Constant(names[i], static_cast<TextAlign>(i));
  Describe<Font>("Font", "Asset");
  Describe<Text>("Text", "Graphic")
      .Field("value", &Text::text)
      .Property("text", &Text::GetText, &Text::SetText)
      .Field("fontSize", &Text::fontSize)
      .Field("alignment", &Text::alignment)
      .Field("wrap", &Text::wrap)
      .Field("richText", &Text::richText)
      .Field("bold", &Text::bold)
      .Field("lineSpacing", &Text::lineSpacing)
      .Field("outlineColor", &Text::outlineColor)
      .Field("outlineWidth", &Text::outlineWidth)
      .Field("font", &Text::font)
      .Operation("SetText", &Text::SetText);
}

}  // namespace engine
