// Cameras draw in the order of their depth, one over the other. A disabled one still projects.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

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
  float fadesWithin = 0;  // metres: small things that come nearer fade, so that they hide nothing; 0: none do
  // Before and after this camera draws.
  Event<Camera&> onPreRender, onPostRender;

  // The first enabled one with the tag "MainCamera".
  static Camera* Main();
  // While drawing: whose turn it is.
  static Camera* Current();

  void SetProjection(const Matrix4& projection);
  void ResetProjection() { ownProjection_ = false; }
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

  // Draws once, now, into its target. Without drawing only the listeners are told: the game may depend on them.
  void Render(bool draws = true);
  void OnEnable() override;
  void OnDisable() override;
  // The frame's drawing step.
  static void RenderAll();

 private:
  bool ownProjection_ = false;
  Matrix4 projection_;
};

// The sun and the air of the scene it lies in. The one that was enabled last counts.
class SceneLight : public Component {
 public:
  Color sunColor, skyAmbient, groundAmbient, skyTop, skyHorizon, fogColor;
  float fogStart, fogEnd;
  Ref<Texture> lamps, cover;
  Vector4 lampsArea, coverArea;
  float wetness = 0;
  SceneLight();
  void OnEnable() override;
  void OnDisable() override;
  // What is in force now.
  static Surroundings Current();
  static SceneLight* Active();
};

void DescribeCameras();

}  // namespace engine
