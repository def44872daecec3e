// The one door to the drawing library. Without a window it is a room where nothing is drawn and all else stays the
// same.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/Material.h"
#include "engine/Math.h"
#include "engine/Mesh.h"
#include "engine/Texture.h"

namespace engine {

// Light that was worked out beforehand, in place of sun and sky.
struct BakedLight {
  Texture* picture = nullptr;  // full light is half its brightness
  Vector4 area{1, 1, 0, 0};    // scale and offset of the mesh's coordinates in it
  bool operator==(const BakedLight&) const = default;
};

// What one object adds to the look of its material.
struct Look {
  Color tint;
  Color blend{0, 0, 0, 0};
  const BakedLight* baked = nullptr;
};

struct DrawItem {
  // For solid things that have become see-through: one sees only their near side, over everything else.
  static constexpr int kFadedQueue = 3900;
  // For what is seen in a wet road: drawn before all else, which then hides it.
  static constexpr int kMirroredQueue = -1;

  Mesh* mesh;
  const Material* material;  // has a shader
  int part;                  // of the mesh
  int queue;
  bool mirrored;
  Matrix4 world;
  Look look;
  float distance;  // from the camera, for sorting
};

// Light and air of a scene.
struct Surroundings {
  Vector3 sunDirection = Vector3{-0.4f, -0.8f, 0.45f}.Normalized();  // the way the light goes
  Color sunColor{0.74f, 0.68f, 0.54f, 1};
  Color skyAmbient{0.46f, 0.53f, 0.64f, 1}, groundAmbient{0.46f, 0.43f, 0.44f, 1};
  Color skyTop{0.25f, 0.55f, 0.95f, 1}, skyHorizon{0.78f, 0.90f, 1.0f, 1};
  Color fogColor{0.74f, 0.87f, 0.98f, 1};
  float fogStart = 120, fogEnd = 600;
  // What lamps add to the light on things that come by, as seen from above; its alpha says how much of sun and sky
  // there is. The area is its corner, and what a metre is of it in both directions.
  Texture* lamps = nullptr;
  Vector4 lampsArea;
  // What lies on the ground, as seen from above: shades, dust, rubber. The ground's own colours are multiplied with it,
  // where half its brightness changes nothing; its alpha says how much sun there is.
  Texture* cover = nullptr;
  Vector4 coverArea;
  float wetness = 0;  // of the roads, up to 1: how much they mirror what stands on them
};

enum class ClearKind { Sky, Color, Depth, Nothing };

struct View {
  Matrix4 view, projection;
  Vector3 eye;
  Rect viewport{0, 0, 1, 1};  // of the target
  Texture* target = nullptr;  // none: the screen
  ClearKind clear = ClearKind::Sky;
  Color clearColor;
  const Surroundings* surroundings = nullptr;
};

struct UiVertex {
  Vector3 position;
  uint32_t color;
  Vector2 uv;
};
// Consecutive quads (four vertices each, in ring order) that are drawn alike.
struct UiBatch {
  Texture* texture = nullptr;  // none: plain colour
  bool isText = false;         // the texture holds coverage in its alpha
  bool adds = false;           // glows over what is below it
  bool clipped = false;
  Rect clip;  // in pixels of the target, from the bottom left
  uint32_t firstQuad = 0, quadCount = 0;

  bool IsDrawnAs(const UiBatch& other) const {
    return texture == other.texture && isText == other.isText && adds == other.adds && clipped == other.clipped &&
           clip == other.clip;
  }
};
// An interface as it is kept from one picture to the next.
struct UiDrawing {
  std::vector<UiVertex> vertices;
  std::vector<UiBatch> batches;
  size_t changedFrom = 0, changedTo = 0;  // vertices since it was drawn last
  uint32_t handle = 0;                    // of the drawing room

  UiDrawing() = default;
  UiDrawing(const UiDrawing&) = delete;
  ~UiDrawing();
  void Changed(size_t from, size_t to) {
    if (from >= to) return;
    changedFrom = changedTo > changedFrom ? std::min(changedFrom, from) : from;
    changedTo = std::max(changedTo, to);
  }
};

class Graphics {
 public:
  static Graphics& Get();
  static void Set(std::unique_ptr<Graphics> graphics);

  virtual ~Graphics() = default;
  // False when nothing will be seen: callers may save themselves the work.
  virtual bool IsDrawing() const { return false; }
  virtual void BeginView(const View& view) {}
  virtual void Draw(std::span<const DrawItem> items) {}
  virtual void DrawUi(UiDrawing& drawing) {}
  // Brings the finished picture to the window.
  virtual void Present() {}
  // Rows from the bottom; of the screen when `target` is none. Empty when nothing is drawn.
  virtual std::vector<uint32_t> ReadBack(Texture* target, int& width, int& height) {
    return width = height = 0, std::vector<uint32_t>();
  }
  virtual void Forget(Texture& texture) {}
  virtual void Forget(Mesh& mesh) {}
  virtual void Forget(UiDrawing& drawing) {}
};

// What the last frame cost.
struct DrawStatistics {
  int drawCalls = 0;
  int triangles = 0;
};
extern DrawStatistics drawStatistics;

}  // namespace engine
