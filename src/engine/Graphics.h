// All drawing goes through this interface. The base class draws nothing: with it the game runs the same without a
// window.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/Material.h"
#include "engine/Math.h"
#include "engine/Mesh.h"
#include "engine/Texture.h"

namespace engine {

// Precomputed light, used in place of sun and sky.
struct BakedLight {
  Texture* picture = nullptr;  // half brightness stands for full light
  Vector4 area{1, 1, 0, 0};    // scale and offset of the mesh's coordinates in it
  bool operator==(const BakedLight&) const = default;
};

// What one object adds to its material.
struct Look {
  Color tint;
  Color blend{0, 0, 0, 0};
  const BakedLight* baked = nullptr;
  std::span<const Matrix4> nodes;  // that the corners follow, for meshes of the shader "Joined"
};

struct DrawItem {
  // For solid objects that fade: drawn last, and only their near side shows.
  static constexpr int kFadedQueue = 3900;
  // For reflections in a wet road: drawn first, so that everything else covers them.
  static constexpr int kMirroredQueue = -1;

  Mesh* mesh;
  const Material* material;  // has a shader
  int part;                  // of the mesh
  int queue;
  bool mirrored;
  Matrix4 world;
  Look look;
  float distance;  // from the camera, for sorting
  static constexpr float kNoCeiling = 1e9f;
  float ceiling = kNoCeiling;  // height in the world that it does not pass: a reflection ends at the ground
};

// Light and air of a scene.
struct Surroundings {
  Vector3 sunDirection = Vector3{-0.4f, -0.8f, 0.45f}.Normalized();  // the way the light goes
  Color sunColor{0.74f, 0.68f, 0.54f, 1};
  Color skyAmbient{0.46f, 0.53f, 0.64f, 1}, groundAmbient{0.46f, 0.43f, 0.44f, 1};
  Color skyTop{0.25f, 0.55f, 0.95f, 1}, skyHorizon{0.78f, 0.90f, 1.0f, 1};
  Color fogColor{0.74f, 0.87f, 0.98f, 1};
  float fogStart = 120, fogEnd = 600;
  // Light of the scene's lamps on moving objects, seen from above; alpha is the share of sun and sky that is left
  // there. The area is the texture's corner in metres, then texture units per metre in x and z.
  Texture* lamps = nullptr;
  Vector4 lampsArea;
  // Shadows, dust and rubber on the ground, seen from above. The ground's colours are multiplied by twice its value, so
  // half brightness changes nothing; alpha is the share of sunlight that arrives.
  Texture* cover = nullptr;
  Vector4 coverArea;
  float wetness = 0;  // of the roads, 0 to 1: how strongly they reflect what stands on them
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
  bool mirrored = false;                // seen in a mirror: faces turn the other way round
  const Shader* replacement = nullptr;  // draws all solid things instead of their own shaders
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
  bool adds = false;           // adds its light to what is below it
  bool clipped = false;
  Rect clip;  // in pixels of the target, from the bottom left
  uint32_t firstQuad = 0, quadCount = 0;

  bool IsDrawnAs(const UiBatch& other) const {
    return texture == other.texture && isText == other.isText && adds == other.adds && clipped == other.clipped &&
           clip == other.clip;
  }
};
// The vertices of one canvas, kept from one picture to the next.
struct UiDrawing {
  std::vector<UiVertex> vertices;
  std::vector<UiBatch> batches;
  size_t changedFrom = 0, changedTo = 0;  // range of vertices written since the last drawing
  uint32_t handle = 0;                    // set by the Graphics that draws it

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
  // False when nothing will be seen, so callers can skip the work.
  virtual bool IsDrawing() const { return false; }
  virtual void BeginView(const View& view) {}
  virtual void Draw(std::span<const DrawItem> items) {}
  virtual void DrawUi(UiDrawing& drawing) {}
  // False when the device cannot run an effect on whole pictures. Makes it ready, so that its first use delays nothing.
  virtual bool CanApply(const Material& effect) { return false; }
  // Lays a whole picture over another one, changed by the material's shader. Both may be none: the screen, which can
  // only be copied from, with no effect.
  virtual void Lay(Texture* picture, Texture* over, const Material* effect = nullptr) {}
  // Brings the finished picture to the window.
  virtual void Present() {}
  // Pixels of the target, or of the screen when `target` is none, in rows from the bottom. Empty when nothing is drawn.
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
