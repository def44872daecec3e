// Cameras draw in the order of their depth, one over the other. A disabled camera draws nothing but can still project
// points.
#pragma once

#include <array>
#include <cstdint>

#include "engine/Graphics.h"
#include "engine/SceneObject.h"

namespace engine {

class Camera : public Component {
 public:
  float fieldOfView = 60;  // vertical, degrees
  bool orthographic = false;
  float orthographicSize = 5;  // half the height in world units
  float nearPlane = 0.3f, farPlane = 1000;
  float depth = 0;
  ClearKind clear = ClearKind::Sky;
  Color backgroundColor{0.2f, 0.3f, 0.5f, 1};
  uint32_t cullingMask = 0xffffffff;
  Rect viewport{0, 0, 1, 1};
  Ref<Texture> targetTexture;
  std::array<float, 32> layerCullDistances{};  // 0: as far as the far plane
  const Shader* replacement = nullptr;         // draws all solid things instead of their own shaders
  float fadesWithin = 0;                       // metres: small things nearer than this fade to free the view; 0: none
  Ref<Transform> subject;                      // where things fade, those that cover this do so, too
  // Before and after this camera draws.
  Event<Camera&> onPreRender, onPostRender;

  // The first enabled camera with the tag "MainCamera".
  static Camera* Main();
  // The camera that is drawing now.
  static Camera* Current();

  void SetProjection(const Matrix4& projection);
  void ResetProjection() { ownProjection_ = false; }
  // A view that no rotation gives, as in a mirror. Distances still count from where the object stands.
  void SetWorldToCamera(const Matrix4& view, bool isMirrored);
  void ResetWorldToCamera() { ownView_ = isMirrored_ = false; }
  Matrix4 Projection() const;
  Matrix4 WorldToCamera() const;
  float Aspect() const;
  Vector2 PixelSize() const;

  // Screen points are in pixels from the bottom left, z is the distance before the camera.
  Vector3 WorldToScreenPoint(Vector3 world) const;
  Vector3 WorldToViewportPoint(Vector3 world) const;
  Vector3 ScreenToWorldPoint(Vector3 screen) const;
  Vector3 ScreenToViewportPoint(Vector3 screen) const;
  Ray ScreenPointToRay(Vector2 screen) const;
  // Whether any of it may be in the picture.
  bool Sees(const Bounds& bounds) const;

  // Draws once, now, into the camera's target. With `draws` false only the listeners are called: the game may depend on
  // them.
  void Render(bool draws = true);
  void OnEnable() override;
  void OnDisable() override;
  // The frame's drawing step.
  static void RenderAll();

 private:
  bool ownProjection_ = false, ownView_ = false, isMirrored_ = false;
  Matrix4 projection_, view_;
};

// Changes all that the camera of this object has drawn, its canvases included.
class ImageEffect : public Component {
 public:
  const Shader* shader = nullptr;

  // While this is false, the picture is not even copied.
  virtual bool IsSeen() const { return true; }
  // `picture` is a copy of what was drawn into `target`; none: the screen.
  virtual void OnRenderImage(Texture& picture, Texture* target) = 0;
  void Start() override;
  void OnEnable() override;
  void OnDisable() override;
  static void ApplyAll(const Camera& camera);

 protected:
  // Switches this effect off, with a line, where the device cannot run it.
  virtual bool CheckResources();
  Material* GetMaterial();

 private:
  Ref<Material> material_;
};

// Sun, sky, fog and wetness of a scene. Of several, the one that was enabled last is used.
class SceneLight : public Component {
 public:
  Color sunColor, skyAmbient, groundAmbient, skyTop, skyHorizon, fogColor;
  float fogStart, fogEnd;
  Ref<Texture> lamps, cover;
  Vector4 lampsArea, coverArea;
  float wetness = 0;
  bool frozen = false;  // only ice is wet, and roads are dry
  SceneLight();
  void OnEnable() override;
  void OnDisable() override;
  // The light of the active SceneLight, or the default.
  static Surroundings Current();
  static SceneLight* Active();
};

void DescribeCameras();

}  // namespace engine
