/*
 * Turns strings into quads of glyphs, in three steps on one shared sheet: units and markup become
 * letters with size, colour and advance, the letters are broken into lines, and the lines are
 * placed by alignment. Measuring needs the first two steps, drawing all three. A sheet is valid
 * only until the next text is measured or laid out, and sharing it rules out use from several
 * threads at once. Layout works in canvas units, while glyphs are fetched in whole screen pixels
 * and scaled back. Style fields can be set directly, so changes are found by comparing them with a
 * snapshot, and measured sizes are kept by mesh version.
 */
#include "engine/Text.h"

#include <algorithm>

#include "engine/Types.h"

namespace engine {

// One UTF-16 unit of the text. Blanks, line ends and markup draw nothing.
struct Text::Letter {
  char32_t letter = 0;  // 0 for markup and the second half of a pair
  int size = 0;         // font size in canvas units
  // Red is the lowest byte, then green, blue and alpha. Full white stands for the text's own
  // colour.
  uint32_t color = 0xffffffff;
  bool bold = false;
  float advance = 0;
  // Where the letter starts on the baseline. Set by LayOut, so it stays zero when a text is only
  // measured.
  Vector2 pen{};
};
// Lines follow each other without gaps: one begins where the one before it ends, and `end` is not
// part of the line.
struct Text::Line {
  size_t begin, end;  // range of letters
  // In canvas units. The width leaves out blanks at the end, and the height is not yet multiplied
  // by lineSpacing.
  float width, height, ascent;
};
// Working memory for laying out a text. All texts share it, so a text that changes in every frame allocates nothing.
struct Text::Sheet {
  struct Style {
    // Points into `units`, which must not change while the styles are in use.
    std::u16string_view tag;
    int size;
    uint32_t color;
    bool bold;
  };
  std::u16string units;
  // A stack: the first entry is the text's own style, and each open tag adds one.
  std::vector<Style> styles;
  std::vector<Letter> letters;
  std::vector<Line> lines;
};
Text::Sheet& Text::Shared() {
  // Deliberately not destroyed, so the sheet can still be used while the program's static objects
  // are torn down.
  static auto& sheet = *new Sheet;
  return sheet;
}

Font& Text::UsedFont() const { return font ? *font : *Font::Default(); }

// Texts are drawn unit by unit, so emoji, which have two, are boxes in every font.
std::string Text::Drawable(const std::string& words) const {
  std::u16string units = ToUtf16(words);
  std::erase_if(units, [this](char16_t unit) { return !UsedFont().Has(unit); });
  return ToUtf8(units);
}

// Screen pixels for each canvas unit, 1 without a canvas. At a scale of 1.5, size 32 needs glyphs
// of 48 pixels.
float Text::PixelScale() const {
  Canvas* canvas = GetCanvas();
  return canvas ? canvas->ScaleFactor() : 1;
}

void Text::OnEnable() {
  Graphic::OnEnable();
  if (!rebuilt_) FollowTexture();
}
// When the font's texture is rebuilt, the places of glyphs in it no longer match the quads made
// before, so the mesh must be made again. The connection is kept, and callers test it to connect
// only once.
void Text::FollowTexture() {
  rebuilt_ = UsedFont().onTextureRebuilt.Connect(this, [this] { SetAllDirty(); });
}

void Text::SetText(const std::string& value) {
  if (text == value) return;
  text = value;
  SetAllDirty();
}

// Finds changes of fields that were set without a call. The words are not compared here; SetText
// reports them itself.
uint32_t Text::MeshVersion() {
  // The values must stand in the order of Style's members.
  Style now{fontSize, alignment, wrap, fits, richText, bold, lineSpacing, outlineWidth, outlineColor, font.Identity()};
  if (std::exchange(drawn_, now) != now) SetAllDirty();
  return version_;
}

// Halves of a pair, zero-width characters, and the variation selectors that keyboards add to emoji.
static bool IsUnseen(char32_t letter) {
  // Of the halves, only single ones get here, because ReadLetters has joined proper pairs to
  // values above 0xffff.
  constexpr std::pair<char32_t, char32_t> ranges[] = {{0x200b, 0x200f}, {0xd800, 0xdfff}, {0xfe00, 0xfe0f}};
  return std::any_of(std::begin(ranges), std::end(ranges),
                     [=](auto& range) { return letter >= range.first && letter <= range.second; });
}

// Fills one Letter for each UTF-16 unit, so that letter k stays unit k. Units of markup and second
// halves keep the empty Letter, with no advance. `share` scales the sizes when a text must shrink
// to fit.
void Text::ReadLetters(Sheet& sheet, const std::string& words, float share) const {
  // Hands over the old string, so that its memory can be used again.
  std::u16string& units = sheet.units = ToUtf16(words, std::move(sheet.units));
  auto& letters = sheet.letters;
  letters.assign(units.size(), {});
  auto& styles = sheet.styles;
  styles.assign(1, {{}, fontSize, 0xffffffff, bold});
  Font& used = UsedFont();
  float scale = PixelScale();
  for (size_t i = 0; i < units.size();) {
    // A '<' with no '>' after it is an ordinary letter.
    size_t close = richText && units[i] == u'<' ? units.find(u'>', i) : units.npos;
    if (close != units.npos) {
      std::u16string_view tag = std::u16string_view(units).substr(i + 1, close - i - 1);
      std::string plain = ToUtf8(tag);
      Sheet::Style next = styles.back();
      bool known = true;
      if (plain.starts_with('/')) {
        // Only the innermost open tag can be closed: in <b><size=20>x</b> the </b> is drawn as
        // words. The text's own style at the bottom is never popped.
        known = styles.size() > 1 && ToUtf8(styles.back().tag) == plain.substr(1);
        if (known) styles.pop_back();
      } else {
        // Keeps the part before '=', so that </size> closes <size=20>.
        next.tag = tag.substr(0, tag.find(u'='));
        if (plain == "b") {
          next.bold = true;
        } else if (plain.starts_with("size=")) {
          // Without a number atoi gives 0, which becomes 1; too large a size is cut to
          // LargestMarkup.
          next.size = std::clamp(std::atoi(plain.c_str() + 5), 1, LargestMarkup());
        } else if (plain.starts_with("color=#") && plain.size() >= 13) {
          auto rgb = static_cast<uint32_t>(std::strtoul(plain.substr(7, 6).c_str(), nullptr, 16));
          // Swaps red and blue for the packed order: ff8000 becomes 0xff0080ff.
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
      // A known tag is skipped whole. An unknown one falls through, so its '<' is drawn and the
      // rest follows as words.
      if (known) {
        i = close + 1;
        continue;
      }
    }
    Letter& letter = letters[i];
    char32_t value = units[i++];
    // Joins the two halves of a pair, and the first unit's Letter gets the result: d83d de00 gives
    // 0x10000 + (0x3d << 10) + 0x200 = 0x1f600.
    if (value >= 0xd800 && value < 0xdc00 && i < units.size() && units[i] >= 0xdc00 && units[i] < 0xe000)
      value = 0x10000 + ((value - 0xd800) << 10) + (units[i++] - 0xdc00u);
    if (IsUnseen(value)) continue;
    const Sheet::Style& style = styles.back();
    int size = std::max(1, static_cast<int>(static_cast<float>(style.size) * share));
    letter = {value, size, style.color, style.bold};
    // A line end has no glyph but keeps its size, which gives an empty line its height.
    if (value == U'\n') continue;
    // The width follows from the font size, not from whole pixels, so that lines break alike on every screen.
    int pixels = std::max(1, static_cast<int>(std::lround(static_cast<float>(size) * scale)));
    // Scales the advance from whole pixels back to the font size. Size 15 at scale 1.5 is 22.5,
    // rounded to 23 pixels; an advance of 11.5 pixels then becomes 11.5 * 15 / 23 = 7.5 units.
    letter.advance =
        used.GetGlyph(value, pixels, style.bold).advance * static_cast<float>(size) / static_cast<float>(pixels);
  }
}

// Between Chinese characters lines may break, but none begins with what ends a phrase, or ends with what opens one.
static bool MayBreakBetween(char32_t before, char32_t after) {
  constexpr std::u32string_view kOpening = U"（「『【《〈", kEnding = U"、。，．：；！？）」』】》〉”’…,.:;!?)";
  // Only the letter before the gap must be 0x2e80 or above: a line may break between 中 and A, but
  // not between A and 中. Latin words therefore part at blanks.
  return before >= 0x2e80 && kOpening.find(before) == kOpening.npos && kEnding.find(after) == kEnding.npos;
}

// Fills each line as far as it goes, then starts the next. Needs the letters from ReadLetters and
// replaces the lines of the text before.
void Text::BreakLines(Sheet& sheet, float width) const {
  auto& letters = sheet.letters;
  auto& lines = sheet.lines;
  lines.clear();
  float scale = PixelScale();
  Font& used = UsedFont();
  // Ends a line. Blanks, line ends and markup at its end do not count for the width, otherwise
  // centred and right-aligned lines would look shifted.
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
    // An empty range, as in an empty text, still gets the height of the text's own font size.
    if (tallest == 0) tallest = fontSize;
    int pixels = static_cast<int>(std::lround(static_cast<float>(tallest) * scale));
    lines.push_back({begin, end, lineWidth, used.LineHeight(pixels) / scale, used.Ascent(pixels) / scale});
  };
  size_t begin = 0, breakAt = 0;  // a line may end after this letter
  float sum = 0;
  for (size_t i = 0; i < letters.size(); ++i) {
    char32_t letter = letters[i].letter;
    if (letter == U'\n') {
      close(begin, i + 1);
      begin = breakAt = i + 1;
      sum = 0;
      continue;
    }
    // A blank does not start a new line but may hang over the edge. The 0.1 absorbs rounding, so a
    // text fits into its own measured width. With i > begin, each line that is broken off holds at
    // least one letter, however narrow the place.
    if (wrap && letter != U' ' && sum + letters[i].advance > width + 0.1f && i > begin) {
      // Breaks where it last may; a word that is too long for a line, anywhere.
      size_t end = breakAt > begin ? breakAt : i;
      close(begin, end);
      begin = breakAt = end;
      sum = 0;
      // The letters between the break and this one move to the new line, so their widths count
      // there.
      for (size_t k = end; k < i; ++k) sum += letters[k].advance;
    }
    sum += letters[i].advance;
    if (letter == U' ' || MayBreakBetween(letter, i + 1 < letters.size() ? letters[i + 1].letter : U' '))
      breakAt = i + 1;
  }
  // Closes what is left. An empty text gets one line, and so does the place after a final line
  // end: "a\n" has two lines. lines.empty() must be tested before letters.back(), which needs a
  // letter.
  if (begin < letters.size() || lines.empty() || letters.back().letter == U'\n') close(begin, letters.size());
}

float Text::HeightOf(const Sheet& sheet) const {
  float height = 0;
  for (const Line& line : sheet.lines) height += line.height * lineSpacing;
  return height;
}

float Text::WidthOf(const Sheet& sheet) {
  float widest = 0;
  for (const Line& line : sheet.lines) widest = std::max(widest, line.width);
  return widest;
}

// Overwrites the shared sheet. It ignores `fits`, so it gives the size before any shrinking.
Vector2 Text::SizeOf(const std::string& words, float width) const {
  Sheet& sheet = Shared();
  ReadLetters(sheet, words);
  BreakLines(sheet, width);
  return {WidthOf(sheet), HeightOf(sheet)};
}

float Text::PreferredWidth() {
  uint32_t version = MeshVersion();
  // MeshVersion runs first, so changed style fields raise the version before it is compared.
  if (std::exchange(widthOf_, version) != version) preferredWidth_ = SizeOf(ShownText()).x;
  return preferredWidth_;
}
float Text::PreferredHeight() {
  float width = PixelAdjustedRect().width;
  uint32_t version = MeshVersion();
  // The height depends on the width as well, because of wrapping, so both must be unchanged for
  // the old result to hold.
  if (std::exchange(heightOf_, version) != version || heightFor_ != width)
    preferredHeight_ = SizeOf(ShownText(), heightFor_ = width).y;
  return preferredHeight_;
}

Text::Sheet& Text::LayOut(const std::string& words, Vector2 extents) const {
  Sheet& sheet = Shared();
  ReadLetters(sheet, words);
  BreakLines(sheet, extents.x);
  // Shrinks once, in proportion: a line of 400 in a place of 300 gives a share of 0.75, and size
  // 32 becomes 24. Wrapped lines seldom get here, only when a single letter is too wide.
  if (float widest = fits ? WidthOf(sheet) : 0; widest > extents.x) {
    ReadLetters(sheet, words, extents.x / widest);
    BreakLines(sheet, extents.x);
  }
  // The nine alignments run row by row: MiddleRight is 5, so column 2 and row 1. Times 0.5, this
  // puts all of the free width and half of the free height before the text.
  int column = static_cast<int>(alignment) % 3, row = static_cast<int>(alignment) / 3;
  Rect rect = PixelAdjustedRect();
  // y grows upwards, so the text starts at the upper edge and each line lowers `top`. A text that
  // is too high for the middle row sticks out equally above and below.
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

// Fills the four corners of one letter. For markup and line ends the quad is left untouched; for a
// glyph without size it is written, but the result is still false.
bool Text::WriteLetter(const Letter& letter, float scale, float outline, UiVertex* quad) const {
  if (letter.letter == 0 || letter.letter == U'\n') return false;
  const Font::Glyph& glyph =
      UsedFont().GetGlyph(letter.letter, static_cast<int>(std::lround(static_cast<float>(letter.size) * scale)),
                          letter.bold, outline * scale);
  // Rounded to whole pixels, which keeps letters crisp.
  float left = std::round((letter.pen.x + glyph.offset.x / scale) * scale) / scale,
        bottom = std::round((letter.pen.y + glyph.offset.y / scale) * scale) / scale;
  float right = left + glyph.size.x / scale, up = bottom + glyph.size.y / scale;
  // Pure white stands for the text's own colour, so an outline must be slightly off white.
  uint32_t color = outline > 0 ? outlineColor.Packed() & 0xfffffffe : letter.color;
  quad[0] = {{left, up, 0}, color, {glyph.uv.x, glyph.uv.YMax()}};
  quad[1] = {{right, up, 0}, color, {glyph.uv.XMax(), glyph.uv.YMax()}};
  quad[2] = {{right, bottom, 0}, color, {glyph.uv.XMax(), glyph.uv.y}};
  quad[3] = {{left, bottom, 0}, color, {glyph.uv.x, glyph.uv.y}};
  return glyph.size.x > 0;
}

std::vector<UiVertex> Text::GenerateQuads(const std::string& words, Vector2 extents) const {
  const Sheet& sheet = LayOut(words, extents);
  // The quads start without size or colour, so units that WriteLetter skips still hold their
  // place.
  std::vector<UiVertex> quads((sheet.letters.size() + 1) * 4, UiVertex{{}, 0, {}});
  float scale = PixelScale();
  for (size_t i = 0; i < sheet.letters.size(); ++i) WriteLetter(sheet.letters[i], scale, 0, &quads[i * 4]);
  return quads;
}

void Text::OnPopulateMesh(std::vector<UiVertex>& quads) {
  if (!rebuilt_) FollowTexture();
  if (text.empty()) return;
  float scale = PixelScale();
  uint32_t version = 0;
  // A second round is needed when the font's texture was emptied during the first.
  for (int round = 0; round < 2 && std::exchange(version, version_) != version_; ++round) {
    const Sheet& sheet = LayOut(text, PixelAdjustedRect().Size());
    quads.clear();
    auto write = [&](float outline) {
      UiVertex quad[4];
      for (const Letter& letter : sheet.letters)
        if (WriteLetter(letter, scale, outline, quad)) quads.insert(quads.end(), quad, quad + 4);
    };
    // All outlines come first, so that none covers a neighbouring letter.
    if (outlineWidth > 0) write(outlineWidth);
    write(0);
  }
}

void DescribeTexts() {
  auto aligns = DescribeEnum("TextAlign");
  const char* const names[] = {"UpperLeft",   "UpperCenter", "UpperRight",  "MiddleLeft", "MiddleCenter",
                               "MiddleRight", "LowerLeft",   "LowerCenter", "LowerRight"};
  // The names must stand in the order of TextAlign, because the index becomes the value.
  for (int i = 0; i < 9; ++i) aligns.Constant(names[i], static_cast<TextAlign>(i));
  Describe<Font>("Font", "Asset");
  // `value` sets the member directly, while `text` goes through SetText, which marks the mesh for
  // a new build.
  Describe<Text>("Text", "Graphic")
      .Field("value", &Text::text)
      .Property("text", &Text::GetText, &Text::SetText)
      .Field("fontSize", &Text::fontSize)
      .Field("alignment", &Text::alignment)
      .Field("wrap", &Text::wrap)
      .Field("fits", &Text::fits)
      .Field("richText", &Text::richText)
      .Field("bold", &Text::bold)
      .Field("lineSpacing", &Text::lineSpacing)
      .Field("outlineColor", &Text::outlineColor)
      .Field("outlineWidth", &Text::outlineWidth)
      .Field("font", &Text::font)
      .Operation("SetText", &Text::SetText);
}

}  // namespace engine
