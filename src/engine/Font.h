// Letters as pictures, and texts as letters.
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
  // Installed with the game; has Chinese and Latin letters. Without it texts have their size and no letters.
  static Font* Default();

  // `pixels` is the size in which the letter is drawn. With an outline it is grown by that many pixels all round.
  const Glyph& GetGlyph(char32_t letter, int pixels, bool bold, float outlinePixels = 0);
  // A part (0 to 1) of another texture, drawn so many pixels wide and high: for between the letters. It shows its own
  // colours, which the drawing knows by its place: kPicture to the right.
  static constexpr float kPicture = 2;
  Rect GetPicture(Texture& sheet, Rect part, int pixels);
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
  // Gives its place; none when the texture was full and has begun anew.
  std::optional<Rect> Put(int width, int height, const std::vector<uint32_t>& pixels);
};

// `units` gives its memory for the answer.
std::u16string ToUtf16(std::string_view text, std::u16string units = {});
std::string ToUtf8(std::u16string_view text);

}  // namespace engine
