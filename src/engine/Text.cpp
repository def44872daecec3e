#include "engine/Text.h"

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

// The picture of the letter that a face holds; with an outline that of all within its reach.
static FT_Glyph Render(FT_Face face, int outline) {
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face->glyph, &glyph) != 0) return nullptr;
  if (outline > 0) {
    static FT_Stroker stroker = [] {
      FT_Stroker made = nullptr;
      FT_Stroker_New(Library(), &made);
      return made;
    }();
    FT_Stroker_Set(stroker, outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
  }
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) return glyph;
  FT_Done_Glyph(glyph);
  return nullptr;
}

const Font::Glyph& Font::GetGlyph(char32_t letter, int pixels, bool bold, float outlinePixels) {
  pixels = std::clamp(pixels, 1, 256);
  int outline = static_cast<int>(std::clamp(outlinePixels, 0.0f, 60.0f) * 64);
  uint64_t key = static_cast<uint64_t>(letter) << 32 | static_cast<uint64_t>(outline) << 16 |
                 static_cast<uint64_t>(pixels) << 1 | (bold ? 1 : 0);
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
  glyph.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536 +
                  (bold && !isTitle ? static_cast<float>(pixels) / 22 : 0);
  std::unique_ptr<FT_GlyphRec_, void (*)(FT_Glyph)> rendered(Render(face, outline), &FT_Done_Glyph);
  if (!rendered) return glyphs_[key] = glyph;
  const auto& picture = *reinterpret_cast<FT_BitmapGlyph>(rendered.get());
  int width = static_cast<int>(picture.bitmap.width), height = static_cast<int>(picture.bitmap.rows);
  if (width > 0 && height > 0) {
    if (penX_ + width + 1 > kAtlasSize) penX_ = 1, penY_ += rowHeight_ + 1, rowHeight_ = 0;
    if (penY_ + height + 1 > kAtlasSize) {
      Restart();
      return GetGlyph(letter, pixels, bold, outlinePixels);
    }
    std::vector<uint32_t> letterPixels(static_cast<size_t>(width * height));
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        letterPixels[static_cast<size_t>((height - 1 - y) * width + x)] =
            0x00ffffff | static_cast<uint32_t>(picture.bitmap.buffer[y * picture.bitmap.pitch + x]) << 24;
    atlas_->SetRegion(penX_, penY_, width, height, letterPixels.data());
    constexpr float kUnit = 1.0f / kAtlasSize;
    glyph.uv = {static_cast<float>(penX_) * kUnit, static_cast<float>(penY_) * kUnit, static_cast<float>(width) * kUnit,
                static_cast<float>(height) * kUnit};
    glyph.size = {static_cast<float>(width), static_cast<float>(height)};
    glyph.offset = {static_cast<float>(picture.left), static_cast<float>(picture.top - height)};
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
  Vector2 pen{};
};
struct Text::Line {
  size_t begin, end;  // letters
  float width, height, ascent;
};
// Texts are laid out one after the other, and leave this behind: a text that changes in every frame allocates nothing.
struct Text::Sheet {
  struct Style {
    std::u16string_view tag;
    int size;
    uint32_t color;
    bool bold;
  };
  std::u16string units;
  std::vector<Style> styles;
  std::vector<Letter> letters;
  std::vector<Line> lines;
};
Text::Sheet& Text::Shared() {
  static auto& sheet = *new Sheet;
  return sheet;
}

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

uint32_t Text::MeshVersion() {
  Style now{fontSize, alignment, wrap, richText, bold, lineSpacing, outlineWidth, outlineColor, font.Identity()};
  if (std::exchange(drawn_, now) != now) SetAllDirty();
  return version_;
}

void Text::ReadLetters(Sheet& sheet) const {
  std::u16string& units = sheet.units = ToUtf16(text, std::move(sheet.units));
  auto& letters = sheet.letters;
  letters.assign(units.size(), {});
  auto& styles = sheet.styles;
  styles.assign(1, {{}, fontSize, 0xffffffff, bold});
  Font& used = UsedFont();
  float scale = PixelScale();
  for (size_t i = 0; i < units.size();) {
    size_t close = richText && units[i] == u'<' ? units.find(u'>', i) : units.npos;
    if (close != units.npos) {
      std::u16string_view tag = std::u16string_view(units).substr(i + 1, close - i - 1);
      std::string plain = ToUtf8(tag);
      Sheet::Style next = styles.back();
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
    const Sheet::Style& style = styles.back();
    letter = {value, style.size, style.color, style.bold};
    if (value != U'\n')
      letter.advance =
          used.GetGlyph(value, static_cast<int>(std::lround(static_cast<float>(style.size) * scale)), style.bold)
              .advance /
          scale;
  }
}

void Text::BreakLines(Sheet& sheet, float width) const {
  auto& letters = sheet.letters;
  auto& lines = sheet.lines;
  lines.clear();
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
}

float Text::HeightOf(const Sheet& sheet) const {
  float height = 0;
  for (const Line& line : sheet.lines) height += line.height * lineSpacing;
  return height;
}

float Text::PreferredWidth() {
  uint32_t version = MeshVersion();
  if (std::exchange(widthOf_, version) != version) {
    Sheet& sheet = Shared();
    ReadLetters(sheet);
    BreakLines(sheet, 1e9f);
    preferredWidth_ = 0;
    for (const Line& line : sheet.lines) preferredWidth_ = std::max(preferredWidth_, line.width);
  }
  return preferredWidth_;
}
float Text::PreferredHeight() {
  float width = PixelAdjustedRect().width;
  uint32_t version = MeshVersion();
  if (std::exchange(heightOf_, version) != version || heightFor_ != width) {
    Sheet& sheet = Shared();
    ReadLetters(sheet);
    BreakLines(sheet, heightFor_ = width);
    preferredHeight_ = HeightOf(sheet);
  }
  return preferredHeight_;
}

Text::Sheet& Text::LayOut(Vector2 extents) const {
  Sheet& sheet = Shared();
  ReadLetters(sheet);
  BreakLines(sheet, extents.x);
  int column = static_cast<int>(alignment) % 3, row = static_cast<int>(alignment) / 3;
  Rect rect = PixelAdjustedRect();
  float top = rect.y + extents.y - (extents.y - HeightOf(sheet)) * static_cast<float>(row) * 0.5f;
  for (const Line& line : sheet.lines) {
    Vector2 pen{rect.x + (extents.x - line.width) * static_cast<float>(column) * 0.5f, top - line.ascent};
    for (size_t i = line.begin; i < line.end; ++i) {
      sheet.letters[i].pen = pen;
      pen.x += sheet.letters[i].advance;
    }
    top -= line.height * lineSpacing;
  }
  return sheet;
}

bool Text::WriteLetter(const Letter& letter, float scale, float outline, UiVertex* quad) const {
  if (letter.letter == 0 || letter.letter == U'\n') return false;
  const Font::Glyph& glyph =
      UsedFont().GetGlyph(letter.letter, static_cast<int>(std::lround(static_cast<float>(letter.size) * scale)),
                          letter.bold, outline * scale);
  // On whole pixels letters are crisp.
  float left = std::round((letter.pen.x + glyph.offset.x / scale) * scale) / scale,
        bottom = std::round((letter.pen.y + glyph.offset.y / scale) * scale) / scale;
  float right = left + glyph.size.x / scale, up = bottom + glyph.size.y / scale;
  // White takes on the text's colour, which an outline never does.
  uint32_t color = outline > 0 ? outlineColor.Packed() & 0xfffffffe : letter.color;
  quad[0] = {{left, up, 0}, color, {glyph.uv.x, glyph.uv.YMax()}};
  quad[1] = {{right, up, 0}, color, {glyph.uv.XMax(), glyph.uv.YMax()}};
  quad[2] = {{right, bottom, 0}, color, {glyph.uv.XMax(), glyph.uv.y}};
  quad[3] = {{left, bottom, 0}, color, {glyph.uv.x, glyph.uv.y}};
  return glyph.size.x > 0;
}

std::vector<UiVertex> Text::GenerateQuads(Vector2 extents) const {
  const Sheet& sheet = LayOut(extents);
  std::vector<UiVertex> quads((sheet.letters.size() + 1) * 4, UiVertex{{}, 0, {}});
  float scale = PixelScale();
  for (size_t i = 0; i < sheet.letters.size(); ++i) WriteLetter(sheet.letters[i], scale, 0, &quads[i * 4]);
  return quads;
}

void Text::OnPopulateMesh(std::vector<UiVertex>& quads) {
  if (text.empty()) return;
  float scale = PixelScale();
  uint32_t version = 0;
  // A second time where the font's texture has begun anew.
  for (int round = 0; round < 2 && std::exchange(version, version_) != version_; ++round) {
    const Sheet& sheet = LayOut(PixelAdjustedRect().Size());
    quads.clear();
    auto write = [&](float outline) {
      UiVertex quad[4];
      for (const Letter& letter : sheet.letters)
        if (WriteLetter(letter, scale, outline, quad)) quads.insert(quads.end(), quad, quad + 4);
    };
    if (outlineWidth > 0) write(outlineWidth);
    write(0);
  }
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
