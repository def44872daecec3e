// Things that cameras see.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/Graphics.h"
#include "engine/SceneObject.h"

namespace engine {

class Camera;
class LiveRenderer;

// What one camera sees. The list is kept from one picture to the next, so that drawing allocates nothing.
class DrawList {
 public:
  // Collects all that the camera sees, in the order of drawing.
  void Gather(const Camera& camera, const Matrix4& viewProjection);
  std::span<const DrawItem> Items() const { return items_; }
  // The share of a small thing with this foot that is seen: it fades before the lens, and before the camera's subject.
  float SeenPart(Vector3 foot) const;
  float FadeReach() const { return fadeReach_; }          // metres beyond which nothing fades
  float MirrorsWithin() const { return mirrorsWithin_; }  // metres; 0: nothing is mirrored
  // The share of its height that the reflection of what stands at `foot` has. None appears suddenly.
  float MirroredAt(Vector3 eye, Vector3 foot) const;
  float Reach() const { return reach_; }         // times the distances to which things are drawn
  static constexpr float kSimplerInMirror = 14;  // metres farther away, things are as simple as mirrored ones

  // These are called by renderers.
  void Add(Mesh& mesh, int part, const Material& material, const Matrix4& world, const Look& look, float distance);
  void Add(LiveRenderer& renderer, float distance);
  void AddMirrored(Mesh& mesh, int part, const Material& material, const Matrix4& world, const Look& look,
                   float ground);

 private:
  struct Live {
    LiveRenderer* renderer;
    const Material* material;
    float distance;
  };
  void WriteLive(const Camera& camera);
  std::vector<DrawItem> items_;
  std::vector<Live> live_;
  Ref<Mesh> liveMesh_;
  float fadesWithin_ = 0, fadeReach_ = 0, mirrorsWithin_ = 0, reach_ = 1;
  Vector3 eye_, toMiddle_;          // from the foot of a thing
  std::optional<Vector3> subject_;  // the middle of what the camera follows
};

// A pair of baked light textures. Renderers refer to it by its index in `all`.
struct Lightmap {
  static constexpr int kNone = 255;
  static inline std::vector<Lightmap> all;
  Ref<Texture> color, direction;
};

class Renderer : public Component {
 public:
  std::vector<Ref<Material>> sharedMaterials;
  bool castShadows = true;
  // How this object differs from others of the same material. It is transparent when the tint's alpha is below 1.
  Color tint;
  Color blend{0, 0, 0, 0};  // laid over the object's colours; its alpha is its strength

  // A copy of the material for this renderer alone, made on first use, so that changes to it touch no other object.
  Material* OwnMaterial(int index = 0);
  Material* SharedMaterial(int index = 0) const;
  virtual Bounds WorldBounds() const = 0;
  virtual void Collect(Vector3 eye, DrawList& list) = 0;
  // All that are running.
  static std::span<Renderer* const> Shown();
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void DropOwnMaterial(size_t index);
  std::vector<Ref<Material>> own_;
};

// All meshes below this object switch between fine and simple forms together, by this object's distance.
class DetailGroup : public Component {};

// Draws a mesh where its object stands.
class MeshRenderer : public Renderer {
 public:
  Ref<Mesh> mesh;
  // Metres from the camera between which it is drawn, less on lower levels of quality, and more before a lens that
  // magnifies; 0: no limit. In a DetailGroup a simple mesh, with `showFrom`, takes over from a fine one. What no other
  // mesh replaces grows over the last quarter of `showTo`.
  float showFrom = 0, showTo = 0;
  int lightmapIndex = Lightmap::kNone;
  Vector4 lightmapScaleOffset{1, 1, 0, 0};

  // The last material is also for all further parts of the mesh.
  Material* MaterialOf(int part) const;
  // A copy of the mesh for this renderer alone, made on first use, so that changes to it touch no other object.
  Mesh* OwnMesh();
  Bounds WorldBounds() const override;
  void Collect(Vector3 eye, DrawList& list) override;
  void OnDestroy() override;

 private:
  void CollectMirrored(Vector3 eye, DrawList& list) const;
  const Transform& Foot(const DetailGroup* group) const;
  float GrownAt(Vector3 eye, float farther) const;
  float Visibility(Vector3 eye, const DrawList& list) const;
  const BakedLight* FindBakedLight();
  BakedLight baked_;
  Ref<Mesh> own_;
  // Bounds of the mesh when it was last measured. They are measured again when the mesh or the placement has changed.
  mutable Bounds worldBounds_, localBounds_;
  mutable uint32_t placeVersion_ = 0;
};

// Renderers whose triangles are made anew for every picture. All that share a material are drawn in one call.
class LiveRenderer : public Renderer {
 public:
  void Collect(Vector3 eye, DrawList& list) override;
  // Adds triangles in world space, turned towards the camera, with their final colours in the corners.
  virtual void Write(const Camera& camera, Mesh& mesh) = 0;

 protected:
  uint32_t Seen(Color color) const;

 private:
  float groupSeen_ = 1;  // the share of its DetailGroup that the present camera sees
};

void DescribeRenderers();

}  // namespace engine
