// A flat floor that mirrors: water, ice, polished ground. A hidden camera draws the scene once more, upside down and
// cut off at the floor, and the floor's materials show its picture. Hilly wet roads mirror in another way: see
// SceneLight::wetness.
#pragma once

#include <vector>

#include "engine/Camera.h"

class RzReflectionFx : public engine::Component {
 public:
  uint32_t reflectionMask = 0xffffffff;  // layers
  std::vector<engine::Ref<engine::Material>> reflectiveMaterials;
  const engine::Shader* replacementShader = nullptr;  // draws all solid things in the mirror; none: as they are
  bool highQuality = false;                           // a finer picture
  engine::Color clearColor{0, 0, 0, 1};
  std::string reflectionSampler = "_ReflectionTex";
  float clipPlaneOffset = 0.07f;  // metres that the mirror lies above the floor
  float smoothDelay = 0.5f;       // seconds in which the mirror moves to another floor

  void HighQuality() { highQuality = true; }
  void ObjectBeingRendered(engine::Camera& camera) { RenderHelpCameras(camera); }
  void RenderHelpCameras(engine::Camera& camera);
  engine::Camera* CreateReflectionCameraFor(const engine::Camera& camera);
  engine::Texture* CreateTextureFor(const engine::Camera& camera) const;
  void RenderReflectionFor(const engine::Camera& camera, engine::Camera& reflection);
  // A camera that draws these layers, on black, only when it is asked to.
  static void SetStandardCameraParameter(engine::Camera& camera, uint32_t mask);
  static void SaneCameraSettings(engine::Camera& camera);

  // A plane is its normal, and its distance from the origin against the normal.
  static engine::Matrix4 CalculateReflectionMatrix(engine::Vector4 plane);
  engine::Vector4 CameraSpacePlane(const engine::Camera& camera, engine::Vector3 position, engine::Vector3 normal,
                                   float sideSign) const;
  // Bends the near plane onto another one, which must be given in the camera's space.
  static engine::Matrix4 CalculateObliqueMatrix(engine::Matrix4 projection, engine::Vector4 clipPlane);
  static float sgn(float a) { return a > 0 ? 1.0f : a < 0 ? -1.0f : 0.0f; }

  void Awake() override;
  void Start() override;
  void LateUpdate() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  engine::Transform* ChooseSurface(const engine::Camera& camera) const;
  void StopWatching();
  void MoveMirrorTo(const engine::Transform& surface);

  engine::Ref<engine::Camera> reflectionCamera_;
  engine::Ref<engine::Texture> picture_;
  std::vector<std::pair<engine::Ref<engine::Material>, engine::Ref<engine::Texture>>> initialReflectionTextures_;
  std::vector<engine::Ref<engine::Transform>> reflectiveObjects_;
  engine::Ref<engine::Transform> curReflectObj_;  // where the mirror lies
  engine::Vector3 velocity_;
  bool hasSurface_ = false;
  int servedFrame_ = -1;
  engine::Ref<engine::Camera> servedCamera_;  // in that frame
  engine::Ref<engine::Camera> watched_;
  engine::Connection watch_;  // the mirror's picture is made just before the one that shows it
};
