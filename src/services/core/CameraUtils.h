// Cameras that take pictures, follow the main one, or frame something for a portrait; and where things lie for them.
#pragma once

#include <functional>
#include <string_view>

#include "engine/Camera.h"

class CameraUtils {
 public:
  // Children that say from where an object wants to be seen.
  static constexpr char CAMERA_WHOLE_BODY[] = "Camera Whole Body";
  static constexpr char CAMERA_UPPER_BODY[] = "Camera Upper Body";
  static constexpr float CAMERA_FOV = 30;

  // ---- the main camera; what needs one answers as if nothing were in sight while there is none ----
  static engine::Camera* main() { return _main_camera; }
  static void SetMainCamera(engine::Camera* c) { _main_camera = c; }
  static void DisableAudioListener();
  // A camera of its own under the main one, made on first use, with the same field of view. False without a main one.
  static bool CheckSubCameraWithMain(engine::Ref<engine::Camera>& camera, std::string_view name,
                                     const std::function<void(engine::Camera&)>& initCamera);
  static bool CheckSubCameraWithMain(engine::Ref<engine::Camera>& camera, std::string_view name,
                                     engine::ClearKind clearFlags, int layer, float depth);
  // In pixels from the top left.
  static engine::Vector2 World2ScreenPos(engine::Vector3 wpos);
  // Where in this rectangle, as if it were the picture.
  static engine::Vector2 World2RectPos(engine::Vector3 wpos, engine::Rect rc);

  // ---- any camera ----
  // One picture of these layers, now. The camera stays as it is.
  static void RenderInto(engine::Texture* rt, engine::Camera& camera, uint32_t cullingMask);
  // The same without what pictures leave out.
  static void CaptureScreenshot(engine::Texture* rt, engine::Camera* camera);
  static void DisableCamera(engine::SceneObject& go);
  static void SetLayerCullDistances(engine::Camera& camera);
  // Asked while drawing.
  static bool IsCameraRenderObject(const engine::SceneObject& go);
  // Whether the camera looks that way, roughly: as far aside as its picture is high on both sides.
  static bool IsInCameraRect(const engine::Camera* cam, engine::Vector3 pos);
  static float GetDistance(engine::Vector3 a, engine::Vector3 b) { return engine::Distance(a, b); }

  // ---- portraits: from where the object says, else so that its collider fills the picture ----
  static engine::Transform* GetLookCamera(engine::SceneObject& go, std::string_view name, bool deepFind);
  static bool Align2LookCamera(engine::Transform& src, engine::SceneObject& go, std::string_view name, bool deepFind);
  static void ViewObject(engine::Camera& camera, engine::SceneObject& go);
  static void ViewUpHalfObject(engine::Camera& camera, engine::SceneObject& go);
  static void CameraLookAt(engine::Camera& camera, const engine::Bounds& b);

 private:
  static inline engine::Ref<engine::Camera> _main_camera;
};
