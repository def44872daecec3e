// Texts with Chinese and Latin letters.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Ui.h"

namespace engine {

// Letters of a font file, drawn into one texture as they are needed.
class Font : public Asset {
 public:
  struct Glyph {
    Rect uv;
    Vector2 offset;  // of the lower left corner from the pen, in pixels
    Vector2 size;
    float advance = 0;
  };

  static Font* FromFile(const std::string& path);  // throws with the reason
  // Installed with the game; has Chinese and Latin letters. Without it texts have their size and no letters.
  static Font* Default();

  // `pixels` is the size in which the letter is drawn. With an outline it is grown by that many pixels all round.
  const Glyph& GetGlyph(char32_t letter, int pixels, bool bold, float outlinePixels = 0);
  float Ascent(int pixels) const;  // from the base line up
  float LineHeight(int pixels) const;
  Texture* GetTexture() const { return atlas_; }
  // The texture was full and began anew: every text lays itself out again in the same frame.
  Event<> onTextureRebuilt;

 protected:
  ~Font() override;

 private:
  struct Face;
  std::unique_ptr<Face> face_;
  Ref<Texture> atlas_;
  std::unordered_map<uint64_t, Glyph> glyphs_;
  int penX_ = 1, penY_ = 1, rowHeight_ = 0;
  Font();
  void Restart();
};

enum class TextAlign {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

class Text : public Graphic {
 public:
  std::string text;
  int fontSize = 32;
  TextAlign alignment = TextAlign::MiddleCenter;
  bool wrap = true;
  bool richText = true;  // <color=#rrggbb> <size=n> <b>
  bool bold = false;
  float lineSpacing = 1;
  Color outlineColor{0, 0, 0, 0.75f};
  float outlineWidth = 0;
  Ref<Font> font;  // none: the default one

  // Writing what is there already costs nothing.
  void SetText(const std::string& value);
  const std::string& GetText() const { return text; }
  Font& UsedFont() const;

  // One quad for each UTF-16 unit of the text, blanks and markup included (those have no size), so that unit k owns the
  // vertices 4k to 4k+3: top left, top right, bottom right, bottom left. Four more, not drawn, at the end.
  std::vector<UiVertex> GenerateQuads(Vector2 extents) const;
  void OnPopulateMesh(std::vector<UiVertex>& quads) override;
  Texture* MainTexture() const override { return UsedFont().GetTexture(); }
  bool IsText() const override { return true; }
  Vector2 PreferredSize() override { return {PreferredWidth(), PreferredHeight()}; }
  float PreferredWidth();   // unwrapped
  float PreferredHeight();  // for the present width
  uint32_t MeshVersion() override;
  void OnEnable() override;

 private:
  struct Letter;
  struct Line;
  struct Sheet;
  struct Style {
    int fontSize;
    TextAlign alignment;
    bool wrap, richText, bold;
    float lineSpacing, outlineWidth;
    Color outlineColor;
    const void* font;
    bool operator==(const Style&) const = default;
  };
  static Sheet& Shared();
  float PixelScale() const;
  void ReadLetters(Sheet& sheet) const;
  void BreakLines(Sheet& sheet, float width) const;
  float HeightOf(const Sheet& sheet) const;
  Sheet& LayOut(Vector2 extents) const;
  // False for what is not seen.
  bool WriteLetter(const Letter& letter, float scale, float outline, UiVertex* quad) const;
  Connection rebuilt_;
  Style drawn_{};
  float preferredWidth_ = 0, preferredHeight_ = 0, heightFor_ = -1;
  uint32_t widthOf_ = 0, heightOf_ = 0;  // the versions that were measured
};

// `units` gives its memory for the answer.
std::u16string ToUtf16(std::string_view text, std::u16string units = {});
std::string ToUtf8(std::u16string_view text);

void DescribeTexts();

}  // namespace engine
