/*
 * Renders the scene mirrored at a floor into a texture and hands that to the floor's materials.
 * Awake collects the child transforms as possible floors, and LateUpdate picks one, glides the
 * mirror plane towards it and hooks RenderHelpCameras to the main camera's onPreRender. That
 * handler makes the hidden camera and its texture on first use, then sets up a reflected view and
 * a projection clipped at the plane, and renders. Start must note the materials' own textures
 * before the first such render replaces them, because OnDisable puts them back.
 */
#include "effects/RzReflectionFx.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Quality.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/Types.h"

using namespace engine;

// ---- the mirror ----

void RzReflectionFx::Awake() {
  // Collected before the mirror's own object becomes a child below. Otherwise the mirror would be
  // among the floors and could choose itself.
  for (Transform* child : GetTransform().Children()) reflectiveObjects_.emplace_back(child);
  // Below the floor: a course is loaded beside another scene, which ends and would take it along.
  curReflectObj_ = &SceneObject::Create("_CurrentReflectionPlane_", &GetTransform())->GetTransform();
}

void RzReflectionFx::Start() {
  for (const auto& material : reflectiveMaterials)
    if (material) initialReflectionTextures_.emplace_back(material, material->GetTexture(reflectionSampler));
}
void RzReflectionFx::StopWatching() {
  // Both go together: if watched_ stayed set, LateUpdate would take the camera for connected and
  // return early.
  watched_ = nullptr;
  watch_ = {};
}
void RzReflectionFx::OnDisable() {
  StopWatching();
  for (const auto& [material, texture] : initialReflectionTextures_)
    if (material) material->SetTexture(reflectionSampler, texture);
}
void RzReflectionFx::OnDestroy() {
  if (curReflectObj_) Destroy(&curReflectObj_->Owner());
  // This camera is created without a parent, so it does not go away with this object's children.
  if (reflectionCamera_) Destroy(&reflectionCamera_->Owner());
  DestroyNow(picture_);
}

// The nearest one that faces up, as the camera sees it.
Transform* RzReflectionFx::ChooseSurface(const Camera& camera) const {
  Transform* chosen = nullptr;
  float nearest = 0;
  for (const auto& surface : reflectiveObjects_) {
    // Skips floors that are gone, and those whose up points away from the camera's, such as a
    // ceiling's underside.
    if (!surface || Dot(surface->Up(), camera.GetTransform().Up()) <= 0) continue;
    const Vector3 way = surface->Position() - camera.GetTransform().Position();
    // Squared distances are enough to compare. The test of chosen lets the first candidate in,
    // whatever nearest holds.
    if (const float distance = Dot(way, way); !chosen || distance < nearest) chosen = surface, nearest = distance;
  }
  return chosen;
}

void RzReflectionFx::MoveMirrorTo(const Transform& surface) {
  // The first floor is taken at once, since there is nothing to glide from. The negated comparison
  // also catches a NaN delay, and keeps zero out of the division below.
  if (!std::exchange(hasSurface_, true) || !(smoothDelay > 0)) {
    curReflectObj_->SetPosition(surface.Position());
    curReflectObj_->SetRotation(surface.Rotation());
    return;
  }
  constexpr float kNoLimit = 1e30f;
  curReflectObj_->SetPosition(
      SmoothDamp(curReflectObj_->Position(), surface.Position(), velocity_, smoothDelay, kNoLimit, Time::deltaTime));
  // Covers a share of the remaining turn in each frame: 0.02 / 0.5 is 4 percent. The clamp keeps a
  // frame longer than the delay from turning past the goal.
  curReflectObj_->SetRotation(
      Slerp(curReflectObj_->Rotation(), surface.Rotation(), Clamp01(Time::deltaTime / smoothDelay)));
}

void RzReflectionFx::LateUpdate() {
  if (Quality::Now().mirrors <= 0) return OnDisable();  // no picture that stands still
  Camera* eye = Camera::Main();
  const Transform* surface = eye && curReflectObj_ ? ChooseSurface(*eye) : nullptr;
  if (!surface) return StopWatching();
  MoveMirrorTo(*surface);
  // Connects anew only when the main camera has changed, so the handler is not hooked up again in
  // every frame.
  if (watched_ == eye) return;
  watched_ = eye;
  watch_ = eye->onPreRender.Connect([this](Camera& camera) { RenderHelpCameras(camera); });
}

// ---- its picture ----

void RzReflectionFx::RenderHelpCameras(Camera& camera) {
  if (!Screen::IsDrawn()) return;
  // One picture per camera and frame is enough. Both marks are set before rendering, so a nested
  // call for the same camera returns here.
  if (servedFrame_ == Time::frameCount && servedCamera_ == &camera) return;
  servedFrame_ = Time::frameCount;
  servedCamera_ = &camera;
  if (!reflectionCamera_) reflectionCamera_ = CreateReflectionCameraFor(camera);
  for (const auto& material : reflectiveMaterials)
    if (material) material->SetTexture(reflectionSampler, picture_);
  RenderReflectionFor(camera, *reflectionCamera_);
}

Camera* RzReflectionFx::CreateReflectionCameraFor(const Camera& camera) {
  const std::string name = Name() + "Reflection" + camera.Name();
  console::Info("made the internal reflection camera " + name);
  auto* made = SceneObject::Create(name)->AddComponent<Camera>();
  SetStandardCameraParameter(*made, reflectionMask);
  made->targetTexture = picture_ = CreateTextureFor(camera);
  return made;
}

void RzReflectionFx::SaneCameraSettings(Camera& camera) {
  camera.backgroundColor = {0, 0, 0, 1};
  camera.clear = ClearKind::Color;
}
void RzReflectionFx::SetStandardCameraParameter(Camera& camera, uint32_t mask) {
  SaneCameraSettings(camera);
  camera.SetEnabled(false);
  camera.cullingMask = mask;
}

Texture* RzReflectionFx::CreateTextureFor(const Camera& camera) const {
  // Read when the texture is made, so highQuality has to be set before the first render. A camera
  // of 1920 x 1080 gets 960 x 540, or 1440 x 810 in high quality.
  const float share = highQuality ? 0.75f : 0.5f;
  const Vector2 size = camera.PixelSize() * share;
  if (!(size.x >= 1 && size.y >= 1)) console::Warning(Name() + ": a mirror of no size");
  auto part = [](float pixels) {
    // Bounded before the cast, because converting a float beyond the range of int is undefined.
    // Sizes below 1 and NaN become 1.
    return pixels >= 1 ? static_cast<int>(std::min(pixels, static_cast<float>(Texture::kLargest))) : 1;
  };
  return Texture::CreateTarget(part(size.x), part(size.y));
}

void RzReflectionFx::RenderReflectionFor(const Camera& camera, Camera& reflection) {
  // With a floor at y = 2 and an offset of 0.07 the mirror lies at 2.07, so an eye at y = 5 is
  // moved to -0.86.
  const Vector3 place = curReflectObj_->Position(), normal = curReflectObj_->Up();
  const Matrix4 mirror =
      CalculateReflectionMatrix({normal.x, normal.y, normal.z, -Dot(normal, place) - clipPlaneOffset});
  const Transform& eye = camera.GetTransform();
  const Vector3 turn = eye.EulerAngles();
  reflection.GetTransform().SetPosition(mirror.Point(eye.Position()));
  reflection.GetTransform().SetEulerAngles({-turn.x, turn.y, turn.z});
  SaneCameraSettings(reflection);
  // Must follow SaneCameraSettings, which sets the background to black.
  reflection.backgroundColor = clearColor;
  reflection.replacement = replacementShader;
  // A reflection swaps left- and right-handed space, which position and angles cannot express, so
  // the view is set as a matrix.
  reflection.SetWorldToCamera(camera.WorldToCamera() * mirror, true);
  // CameraSpacePlane reads the reflected view from the camera, so SetWorldToCamera has to come
  // first.
  reflection.SetProjection(CalculateObliqueMatrix(camera.Projection(), CameraSpacePlane(reflection, place, normal, 1)));
  reflection.Render();
}

// ---- planes ----

Matrix4 RzReflectionFx::CalculateReflectionMatrix(Vector4 plane) {
  const float n[] = {plane.x, plane.y, plane.z, plane.w};
  Matrix4 result;
  // Subtracts twice the distance along the normal, which must have length 1, and counts on a new
  // Matrix4 being the identity. For the plane (0, 1, 0, -2) the second row becomes (0, -1, 0, 4),
  // which takes y = 5 to -1.
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 4; ++column) result.m[column * 4 + row] -= 2 * n[row] * n[column];
  return result;
}

Vector4 RzReflectionFx::CameraSpacePlane(const Camera& camera, Vector3 position, Vector3 normal, float sideSign) const {
  const Matrix4 view = camera.WorldToCamera();
  const Vector3 place = view.Point(position + normal * clipPlaneOffset),
                up = view.Direction(normal).Normalized() * sideSign;
  return {up.x, up.y, up.z, -Dot(place, up)};
}

Matrix4 RzReflectionFx::CalculateObliqueMatrix(Matrix4 projection, Vector4 clipPlane) {
  // The corner of the far plane that lies furthest towards the clip plane's side, brought back
  // into the camera's space.
  const Vector4 corner = projection.Inverse() * Vector4{sgn(clipPlane.x), sgn(clipPlane.y), 1, 1};
  const float clip[] = {clipPlane.x, clipPlane.y, clipPlane.z, clipPlane.w};
  const float reach = clip[0] * corner.x + clip[1] * corner.y + clip[2] * corner.z + clip[3] * corner.w;
  if (reach == 0) return projection;  // the camera looks from inside the plane
  // Replaces the depth row so that points on the plane get a depth of -w, the near limit, while
  // the corner keeps w, the far one. Depth must therefore run from -w to w.
  for (int column = 0; column < 4; ++column)
    projection.m[column * 4 + 2] = clip[column] * 2 / reach - projection.m[column * 4 + 3];
  return projection;
}

namespace {
// Marks a floor for those who build scenes.
class ReflectionPlane : public Component {};
}  // namespace

static void DescribeReflection() {
  using R = RzReflectionFx;
  Describe<R>("RzReflectionFx", "Component")
      .Field("reflectionMask", &R::reflectionMask)
      .Field("reflectiveMaterials", &R::reflectiveMaterials)
      .Field("replacementShader", &R::replacementShader)
      .Field("highQuality", &R::highQuality)
      .Field("clearColor", &R::clearColor)
      .Field("reflectionSampler", &R::reflectionSampler)
      .Field("clipPlaneOffset", &R::clipPlaneOffset)
      .Field("smoothDelay", &R::smoothDelay)
      .Operation("HighQuality", &R::HighQuality);
  Describe<ReflectionPlane>("ReflectionPlane", "Component");
}
static const Description kReflectionTypes(&DescribeReflection);
