// Fonts: letters as pictures in a texture.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/Event.h"
#include "engine/Texture.h"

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
  // The font installed with the game, with Chinese and Latin letters. If it is missing, texts have a size but show no
  // letters.
  static Font* Default();

  // `pixels` is the font size. With an outline the letter is grown by that many pixels on all sides.
  const Glyph& GetGlyph(char32_t letter, int pixels, bool bold, float outlinePixels = 0);
  // Copies a part (0 to 1) of another texture into the font's own, scaled to so many pixels, to stand between letters.
  // Its x coordinates are shifted by kPicture, which tells the shader to keep its own colours.
  static constexpr float kPicture = 2;
  Rect GetPicture(Texture& sheet, Rect part, int pixels);
  // Others are boxes.
  bool Has(char16_t letter) const;
  float Ascent(int pixels) const;  // from the base line up
  float LineHeight(int pixels) const;
  Texture* GetTexture() const { return atlas_; }
  // Raised when the texture was full and has been emptied: every text must lay itself out again in the same frame.
  Event<> onTextureRebuilt;

 protected:
  ~Font() override;

 private:
  struct Face;
  std::unique_ptr<Face> face_;
  Ref<Texture> atlas_;
  std::unordered_map<uint64_t, Glyph> glyphs_;
  struct Picture {
    Ref<Texture> sheet;
    Rect part;
    int pixels;
    Rect uv;
  };
  std::vector<Picture> pictures_;
  int penX_ = 1, penY_ = 1, rowHeight_ = 0;
  Font();
  void Restart();
  // The place in the texture; none when the texture was full and has been emptied.
  std::optional<Rect> Put(int width, int height, const std::vector<uint32_t>& pixels);
};

// Pass an old string as `units` to reuse its memory.
std::u16string ToUtf16(std::string_view text, std::u16string units = {});
std::string ToUtf8(std::u16string_view text);

}  // namespace engine
