// Things that cameras see.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/Graphics.h"
#include "engine/SceneObject.h"

namespace engine {

class Camera;
class LiveRenderer;

// What one camera sees; kept from picture to picture, so that drawing allocates nothing.
class DrawList {
 public:
  // Everything that can be seen from there, in the order of drawing.
  void Gather(const Camera& camera, const Matrix4& viewProjection);
  std::span<const DrawItem> Items() const { return items_; }
  float FadesWithin() const { return fadesWithin_; }
  float MirrorsWithin() const { return mirrorsWithin_; }  // metres; 0: the ground is dry

  // For renderers.
  void Add(Mesh& mesh, int part, const Material& material, const Matrix4& world, const Look& look, float distance);
  void Add(LiveRenderer& renderer, float distance);
  void AddMirrored(Mesh& mesh, int part, const Material& material, const Matrix4& world, const Look& look);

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
  float fadesWithin_ = 0, mirrorsWithin_ = 0;
};

// Pictures of light that renderers name by their number.
struct Lightmap {
  static constexpr int kNone = 255;
  static inline std::vector<Lightmap> all;
  Ref<Texture> color, direction;
};

class Renderer : public Component {
 public:
  std::vector<Ref<Material>> sharedMaterials;
  bool castShadows = true;
  // How this object looks beside others of the same material. One sees through it when its alpha is below 1.
  Color tint;
  Color blend{0, 0, 0, 0};  // laid over its colours; its alpha is how much of it

  // The renderer's own copy, made on first use; changes to it touch no other object.
  Material* OwnMaterial(int index = 0);
  Material* SharedMaterial(int index = 0) const;
  virtual Bounds WorldBounds() const = 0;
  virtual void Collect(Vector3 eye, DrawList& list) = 0;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void DropOwnMaterial(size_t index);
  std::vector<Ref<Material>> own_;
};

// All that is drawn below it counts as standing where it stands, when the distance chooses between fine and simple
// forms.
class DetailGroup : public Component {};

// Draws a mesh where its object stands.
class MeshRenderer : public Renderer {
 public:
  Ref<Mesh> mesh;
  // Metres from the camera between which it is drawn: a simple form takes over where a fine one ends. 0: no limit.
  float showFrom = 0, showTo = 0;
  int lightmapIndex = Lightmap::kNone;
  Vector4 lightmapScaleOffset{1, 1, 0, 0};

  Bounds WorldBounds() const override;
  void Collect(Vector3 eye, DrawList& list) override;

 private:
  void CollectMirrored(Vector3 eye, DrawList& list) const;
  float DistanceOfGroup(Vector3 eye) const;
  float Visibility(Vector3 eye, float distance, float fadesWithin) const;
  const BakedLight* FindBakedLight();
  BakedLight baked_;
  // Of the mesh as it was measured last, which may have changed or been another one.
  mutable Bounds worldBounds_, localBounds_;
  mutable uint32_t placeVersion_ = 0;
};

// What has another shape in every picture. All that wear the same material are drawn together.
class LiveRenderer : public Renderer {
 public:
  void Collect(Vector3 eye, DrawList& list) override;
  // Adds triangles in world space, turned towards the camera; the look is in the colours of their corners.
  virtual void Write(const Camera& camera, Mesh& mesh) = 0;

 protected:
  uint32_t Seen(Color color) const;
};

void DescribeRenderers();

}  // namespace engine
