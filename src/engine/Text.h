// Texts with Chinese and Latin letters.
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

  // How any words look in this text's style. One quad for each UTF-16 unit, blanks and markup included (those have no
  // size), so that unit k owns the vertices 4k to 4k+3: top left, top right, bottom right, bottom left. Four more, not
  // drawn, at the end.
  std::vector<UiVertex> GenerateQuads(const std::string& words, Vector2 extents) const;
  // The room that they take.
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
  // What is shown in place of the text, for the preferred sizes.
  virtual const std::string& ShownText() { return text; }
  // The largest letters that markup can ask for.
  virtual int LargestMarkup() const { return 300; }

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
  void FollowTexture();
  float PixelScale() const;
  void ReadLetters(Sheet& sheet, const std::string& words) const;
  void BreakLines(Sheet& sheet, float width) const;
  float HeightOf(const Sheet& sheet) const;
  Sheet& LayOut(const std::string& words, Vector2 extents) const;
  // False for what is not seen.
  bool WriteLetter(const Letter& letter, float scale, float outline, UiVertex* quad) const;
  Connection rebuilt_;
  Style drawn_{};
  float preferredWidth_ = 0, preferredHeight_ = 0, heightFor_ = -1;
  uint32_t widthOf_ = 0, heightOf_ = 0;  // the versions that were measured
};

void DescribeTexts();

}  // namespace engine
