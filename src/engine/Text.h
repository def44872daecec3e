// Text in the interface, with Chinese and Latin letters.
#pragma once

#include <string>
#include <vector>

#include "engine/Font.h"
#include "engine/Ui.h"

namespace engine {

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
  bool fits = false;     // what is too wide for its place gets smaller letters
  bool richText = true;  // <color=#rrggbb> <size=n> <b>
  bool bold = false;
  float lineSpacing = 1;
  Color outlineColor{0, 0, 0, 0.75f};
  float outlineWidth = 0;
  Ref<Font> font;  // none: the default one

  // Does nothing when the text is the same already.
  void SetText(const std::string& value);
  const std::string& GetText() const { return text; }
  Font& UsedFont() const;
  // Any words without the letters that would only be boxes here.
  virtual std::string Drawable(const std::string& words) const;

  // The quads of any words in this text's style. There is one quad for each UTF-16 unit, even for blanks and markup
  // (without size), so that unit k has the vertices 4k to 4k+3: top left, top right, bottom right, bottom left. One
  // more quad at the end is not drawn.
  std::vector<UiVertex> GenerateQuads(const std::string& words, Vector2 extents) const;
  // The size of any words in this text's style.
  static constexpr float kOneLine = 1e9f;
  Vector2 SizeOf(const std::string& words, float width = kOneLine) const;
  void OnPopulateMesh(std::vector<UiVertex>& quads) override;
  Texture* MainTexture() const override { return UsedFont().GetTexture(); }
  bool IsText() const override { return true; }
  Vector2 PreferredSize() override { return {PreferredWidth(), PreferredHeight()}; }
  float PreferredWidth();   // unwrapped
  float PreferredHeight();  // for the present width
  uint32_t MeshVersion() override;
  void OnEnable() override;

 protected:
  // The text that is really drawn; a subclass may show another one. Used for the preferred sizes.
  virtual const std::string& ShownText() { return text; }
  // The largest font size that markup can set.
  virtual int LargestMarkup() const { return 300; }

 private:
  struct Letter;
  struct Line;
  struct Sheet;
  struct Style {
    int fontSize;
    TextAlign alignment;
    bool wrap, fits, richText, bold;
    float lineSpacing, outlineWidth;
    Color outlineColor;
    const void* font;
    bool operator==(const Style&) const = default;
  };
  static Sheet& Shared();
  void FollowTexture();
  float PixelScale() const;
  void ReadLetters(Sheet& sheet, const std::string& words, float share = 1) const;  // of the size
  void BreakLines(Sheet& sheet, float width) const;
  float HeightOf(const Sheet& sheet) const;
  static float WidthOf(const Sheet& sheet);
  Sheet& LayOut(const std::string& words, Vector2 extents) const;
  // False when the letter draws nothing.
  bool WriteLetter(const Letter& letter, float scale, float outline, UiVertex* quad) const;
  Connection rebuilt_;
  Style drawn_{};
  float preferredWidth_ = 0, preferredHeight_ = 0, heightFor_ = -1;
  uint32_t widthOf_ = 0, heightOf_ = 0;  // MeshVersion at which each size was measured
};

void DescribeTexts();

}  // namespace engine
