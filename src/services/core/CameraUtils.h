// Helpers for cameras: they take pictures, follow the main camera, frame an object for a portrait, and convert places.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/Camera.h"

class CameraUtils {
 public:
  // Names of child objects that mark where an object should be seen from.
  static constexpr char CAMERA_WHOLE_BODY[] = "Camera Whole Body";
  static constexpr char CAMERA_UPPER_BODY[] = "Camera Upper Body";
  static constexpr float CAMERA_FOV = 30;

  // ---- the main camera; without one, these answer as if nothing were in sight ----
  static engine::Camera* main() { return _main_camera; }
  static void SetMainCamera(engine::Camera* c) { _main_camera = c; }
  static void DisableAudioListener();
  // A camera of its own under the main one, made on first use, with the same field of view. False without a main one.
  static bool CheckSubCameraWithMain(engine::Ref<engine::Camera>& camera, std::string_view name,
                                     const std::function<void(engine::Camera&)>& initCamera);
  // `path` may name a way of drawing, of which the engine has one.
  static bool CheckSubCameraWithMain(engine::Ref<engine::Camera>& camera, std::string_view name,
                                     engine::ClearKind clearFlags, int layer, float depth, int path = 0);
  // The point on the screen, in pixels from the top left.
  static engine::Vector2 World2ScreenPos(engine::Vector3 wpos);
  // The point in this rectangle, if the rectangle showed the camera's picture.
  static engine::Vector2 World2RectPos(engine::Vector3 wpos, engine::Rect rc);

  // ---- any camera ----
  // Draws one picture of these layers at once. The camera's own settings stay.
  static void RenderInto(engine::Texture* rt, engine::Camera& camera, uint32_t cullingMask);
  // A picture of this size, in rows from the bottom. Empty when nothing is drawn.
  static std::vector<uint32_t> TakePicture(engine::Camera& camera, int width, int height);
  // Like RenderInto, without the layers that screenshots leave out.
  static void CaptureScreenshot(engine::Texture* rt, engine::Camera* camera);
  static void DisableCamera(engine::SceneObject& go);
  static void SetLayerCullDistances(engine::Camera& camera);
  // Call it while drawing.
  static bool IsCameraRenderObject(const engine::SceneObject& go);
  // A rough test whether the camera sees the place.
  static bool IsInCameraRect(const engine::Camera* cam, engine::Vector3 pos);
  static float GetDistance(engine::Vector3 a, engine::Vector3 b) { return engine::Distance(a, b); }

  // ---- portraits: taken from the marked place, or else so that the object's collider fills the picture ----
  static engine::Transform* GetLookCamera(engine::SceneObject& go, std::string_view name, bool deepFind);
  static bool Align2LookCamera(engine::Transform& src, engine::SceneObject& go, std::string_view name, bool deepFind);
  static void ViewObject(engine::Camera& camera, engine::SceneObject& go);
  static void ViewUpHalfObject(engine::Camera& camera, engine::SceneObject& go);
  static void CameraLookAt(engine::Camera& camera, const engine::Bounds& b);

 private:
  static inline engine::Ref<engine::Camera> _main_camera;
};
