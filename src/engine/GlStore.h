// The OpenGL objects behind textures, textures that cameras draw into, and the screen.
#pragma once

#include <unordered_map>

#include "engine/Recycling.h"
#include "engine/Texture.h"

namespace engine {

class GlStore {
 public:
  GlStore();
  // Resets the handles of the textures, which may outlive this store and be uploaded to the next one.
  ~GlStore();

  void Bind(Texture* texture);      // none: plain white
  void DrawInto(Texture* texture);  // none: the screen
  // Copies the whole screen, or a texture of the same size.
  void Copy(Texture* from, Texture& to);
  // Resolves the screen's samples to one a pixel, for reading. False before anything was drawn.
  bool ReadScreen();
  std::vector<uint32_t> Read(Texture& texture);
  int ScreenWidth() const { return screen_.width; }
  int ScreenHeight() const { return screen_.height; }
  void Forget(Texture& texture);

 private:
  struct Held {
    unsigned frame = 0;  // for textures that are drawn into, or copied to
    unsigned depth = 0;  // for those that are drawn into
  };
  struct ScreenBuffers {
    int width = 0, height = 0, samples = 0;
    unsigned frame = 0, color = 0, depth = 0, resolved = 0, picture = 0;
  };
  void Upload(Texture& texture);
  Held& BindFrame(Texture& texture);
  void PrepareScreen();

  std::unordered_map<Texture*, Held, std::hash<Texture*>, std::equal_to<>, Recycler<std::pair<Texture* const, Held>>>
      held_;
  ScreenBuffers screen_;
  unsigned white_ = 0;
};

}  // namespace engine
