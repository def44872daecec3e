#include "core/CameraUtils.h"

#include <cmath>

#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "engine/Graphics.h"
#include "engine/Screen.h"
#include "engine/Sound.h"
#include "engine/Ui.h"

using namespace engine;

// ---- the main camera ----

void CameraUtils::DisableAudioListener() {
  AudioListener* listener = main() ? main()->GetComponent<AudioListener>() : nullptr;
  if (!listener) return;
  listener->SetEnabled(false);
  Log::LogInfo("DisableAudioListener");
}

bool CameraUtils::CheckSubCameraWithMain(Ref<Camera>& camera, std::string_view name,
                                         const std::function<void(Camera&)>& initCamera) {
  if (!main()) return false;
  if (!camera) {
    camera = SceneObject::Create(name, &main()->GetTransform())->AddComponent<Camera>();
    initCamera(*camera);
  }
  camera->fieldOfView = main()->fieldOfView;
  return true;
}

bool CameraUtils::CheckSubCameraWithMain(Ref<Camera>& camera, std::string_view name, ClearKind clearFlags, int layer,
                                         float depth, int) {
  return CheckSubCameraWithMain(camera, name, [=](Camera& made) {
    made.clear = clearFlags;
    made.cullingMask = 1u << layer;
    made.depth = depth;
  });
}

Vector2 CameraUtils::World2ScreenPos(Vector3 wpos) {
  if (!main()) return {};
  Vector3 point = main()->WorldToScreenPoint(wpos);
  return {point.x, static_cast<float>(Screen::height) - point.y};
}

Vector2 CameraUtils::World2RectPos(Vector3 wpos, Rect rc) {
  if (!main()) return {};
  Vector3 point = main()->WorldToViewportPoint(wpos);
  return {rc.x + point.x * rc.width, rc.y + point.y * rc.height};
}

// ---- any camera ----

void CameraUtils::RenderInto(Texture* rt, Camera& camera, uint32_t cullingMask) {
  struct Before {
    Camera& camera;
    uint32_t mask = camera.cullingMask;
    Ref<Texture> target = camera.targetTexture;
    ~Before() { camera.cullingMask = mask, camera.targetTexture = target; }
  } before{camera};
  camera.cullingMask = cullingMask;
  camera.targetTexture = rt;
  Canvas::UpdateAll();  // the target may have another shape than the screen, and new graphics have no layout yet
  camera.Render();
}

std::vector<uint32_t> CameraUtils::TakePicture(Camera& camera, int width, int height) {
  Ref<Texture> film = Texture::CreateTarget(width, height);
  RenderInto(film, camera, camera.cullingMask);
  std::vector<uint32_t> pixels = Graphics::Get().ReadBack(film, width, height);
  DestroyNow(film);
  return pixels;
}

void CameraUtils::CaptureScreenshot(Texture* rt, Camera* camera) {
  constexpr uint32_t kOnPictures = ~(1u << 0 | 1u << 19 | 1u << 28);
  if (camera) RenderInto(rt, *camera, kOnPictures);
}

void CameraUtils::DisableCamera(SceneObject& go) {
  for (Camera* camera : go.GetComponentsInChildren<Camera>(true)) {
    camera->SetEnabled(false);  // it is destroyed only at the end of the frame, and must not draw until then
    Destroy(camera);
  }
}

void CameraUtils::SetLayerCullDistances(Camera& camera) {
  static constexpr auto kDistances = [] {
    std::array<float, 32> metres{};
    metres.fill(30);
    metres[4] = 200, metres[9] = 120, metres[10] = 300, metres[12] = metres[17] = 40, metres[16] = 1000;
    for (size_t layer : {11, 15, 20, 21, 22}) metres[layer] = 50;
    return metres;
  }();
  camera.nearPlane = 0.1f;
  camera.farPlane = 1000;
  camera.layerCullDistances = kDistances;
}

bool CameraUtils::IsCameraRenderObject(const SceneObject& go) {
  return Camera::Current() && Camera::Current()->cullingMask >> go.layer & 1;
}

bool CameraUtils::IsInCameraRect(const Camera* cam, Vector3 pos) {
  if (!cam) return false;
  const Transform& eye = cam->GetTransform();
  return Angle(eye.Forward(), pos - eye.Position()) < cam->fieldOfView;
}

// ---- portraits ----

Transform* CameraUtils::GetLookCamera(SceneObject& go, std::string_view name, bool deepFind) {
  if (!deepFind) return go.GetTransform().Find(name);
  SceneObject* found = GameObjectUtils::FindChildRecursively(go, name);
  return found ? &found->GetTransform() : nullptr;
}

bool CameraUtils::Align2LookCamera(Transform& src, SceneObject& go, std::string_view name, bool deepFind) {
  Transform* look = GetLookCamera(go, name, deepFind);
  if (!look) return false;
  src.SetPosition(look->Position());
  src.SetRotation(look->Rotation());
  return true;
}

void CameraUtils::ViewObject(Camera& camera, SceneObject& go) {
  camera.fieldOfView = CAMERA_FOV;
  if (Align2LookCamera(camera.GetTransform(), go, CAMERA_WHOLE_BODY, true)) return;
  CameraLookAt(camera, GameObjectUtils::GetFirstColliderBounds(go));
}

void CameraUtils::ViewUpHalfObject(Camera& camera, SceneObject& go) {
  camera.fieldOfView = CAMERA_FOV;
  if (Align2LookCamera(camera.GetTransform(), go, CAMERA_UPPER_BODY, true)) return;
  Bounds whole = GameObjectUtils::GetFirstColliderBounds(go);
  Vector3 center = whole.Center() + Vector3{0, whole.Size().y / 4, 0}, toCorner = whole.Size() * 0.25f;
  CameraLookAt(camera, {center - toCorner, center + toCorner});
}

void CameraUtils::CameraLookAt(Camera& camera, const Bounds& b) {
  camera.fieldOfView = CAMERA_FOV;
  Transform& eye = camera.GetTransform();
  eye.SetRotation(Quaternion::Euler({15, 180, 0}));  // from the front, a little from above
  float width = std::max(b.Size().x, b.Size().z) / 2;
  float away = std::max(b.Size().y / std::tan(CAMERA_FOV * kDegToRad), width / std::tan(CAMERA_FOV / 2 * kDegToRad));
  eye.SetPosition(b.Center() - eye.Forward() * (width + away));
}
