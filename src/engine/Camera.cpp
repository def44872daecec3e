/*
 * Keeps the enabled cameras and lights in lists, converts points between world, viewport and
 * screen, and runs the drawing step of a frame. RenderAll puts the cameras in order and calls
 * Render on each. Render makes a View from the camera's matrices and the active SceneLight, draws
 * the gathered scene, then the canvases, then the image effects on the camera's own object.
 * Cameras, lights and effects join their lists in OnEnable and leave them in OnDisable, so the
 * lists hold plain pointers or references to enabled components. All conversions go through
 * Projection() and WorldToCamera(), so a matrix set from outside affects them as it does the
 * picture.
 */
#include "engine/Camera.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/Ui.h"

namespace engine {

namespace {

// The list is allocated once and not deleted, so a component that is disabled while the program
// ends still finds it.
std::vector<Camera*>& Cameras() {
  static auto* list = new std::vector<Camera*>;
  return *list;
}
std::vector<Ref<SceneLight>>& Lights() {
  static auto* list = new std::vector<Ref<SceneLight>>;
  return *list;
}
// Set only while a Render is running, and null between renders.
Camera* current = nullptr;
}  // namespace

// ---- projection ----

// Asked in every frame, and scenes are large: they are searched only where there are several, to find the first one.
Camera* Camera::Main() {
  auto isMain = [](const Camera* camera) { return camera->Owner().tag == "MainCamera"; };
  const std::vector<Camera*>& enabled = Cameras();
  const auto one = std::find_if(enabled.begin(), enabled.end(), isMain);
  if (one == enabled.end()) return nullptr;
  // The list is in the order of enabling or drawing, so it can answer only when a single camera
  // has the tag. With two or more, the order in the scenes decides, which needs the search below.
  if (std::none_of(one + 1, enabled.end(), isMain)) return *one;
  for (Camera* camera : scenes::FindComponents<Camera>())
    if (camera->Enabled() && isMain(camera)) return camera;
  return nullptr;
}
Camera* Camera::Current() { return current; }

Vector2 Camera::PixelSize() const {
  // The size of the part this camera fills: a viewport 0.5 wide and 1 high on a 1920 x 1080 target
  // gives 960 x 1080.
  Vector2 whole = targetTexture
                      ? Vector2{static_cast<float>(targetTexture->Width()), static_cast<float>(targetTexture->Height())}
                      : Screen::Size();
  return whole * viewport.Size();
}
float Camera::Aspect() const {
  Vector2 size = PixelSize();
  // A target without height counts as square, which keeps the division by zero out of the
  // projection matrix.
  return size.y > 0 ? size.x / size.y : 1;
}

void Camera::SetProjection(const Matrix4& projection) {
  projection_ = projection;
  // From here on the field of view, the planes and the aspect have no influence on the matrix,
  // until ResetProjection.
  ownProjection_ = true;
}
Matrix4 Camera::Projection() const {
  if (ownProjection_) return projection_;
  return orthographic ? Matrix4::Orthographic(orthographicSize, Aspect(), nearPlane, farPlane)
                      : Matrix4::Perspective(fieldOfView, Aspect(), nearPlane, farPlane);
}
void Camera::SetWorldToCamera(const Matrix4& view, bool isMirrored) {
  view_ = view;
  ownView_ = true;
  isMirrored_ = isMirrored;
}
Matrix4 Camera::WorldToCamera() const {
  if (ownView_) return view_;
  // An object's scale does not change what its camera sees.
  return Matrix4::TRS(GetTransform().Position(), GetTransform().Rotation(), kOne).Inverse();
}

Vector3 Camera::WorldToViewportPoint(Vector3 world) const {
  Vector3 seen = WorldToCamera().Point(world);
  Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
  // In a perspective view w is 0 for points level with the camera. A tiny number takes its place,
  // so that the result is far outside the picture instead of a division by zero.
  float w = clip.w == 0 ? 1e-6f : clip.w;
  // Maps -1..1 to 0..1, so 0.5 becomes 0.75. The z returned is the distance before the camera, not
  // the clip depth, because ScreenToWorldPoint expects that distance.
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}
Vector3 Camera::WorldToScreenPoint(Vector3 world) const {
  Vector3 point = WorldToViewportPoint(world);
  // Dividing by the viewport gives back the size of the whole target, so the viewport's width and
  // height must not be 0. With x and width 0.5 on 1920 pixels, size.x is 960 and whole.x 1920; a
  // point at 0.5 lands on 960 + 480 = 1440.
  Vector2 size = PixelSize(), whole = {size.x / viewport.width, size.y / viewport.height};
  return {viewport.x * whole.x + point.x * size.x, viewport.y * whole.y + point.y * size.y, point.z};
}
Vector3 Camera::ScreenToViewportPoint(Vector3 screen) const {
  Vector2 size = PixelSize(), whole = {size.x / viewport.width, size.y / viewport.height};
  // The reverse of WorldToScreenPoint: in its example, (1440 - 960) / 960 gives 0.5 again.
  return {(screen.x - viewport.x * whole.x) / size.x, (screen.y - viewport.y * whole.y) / size.y, screen.z};
}
Vector3 Camera::ScreenToWorldPoint(Vector3 screen) const {
  Vector3 at = ScreenToViewportPoint(screen);
  Matrix4 projection = Projection();
  // Projects a point straight ahead at the wanted distance to learn its clip z and w. Other points
  // at that distance share them as long as the projection takes z and w from the distance alone.
  // Multiplying by w undoes the perspective division, so the inverse matrix gives the point
  // without another division.
  Vector4 depth = projection * Vector4{0, 0, screen.z, 1};
  Vector4 clip{(at.x * 2 - 1) * depth.w, (at.y * 2 - 1) * depth.w, depth.z, depth.w};
  Vector4 seen = projection.Inverse() * clip;
  return WorldToCamera().Inverse().Point({seen.x, seen.y, seen.z});
}
Ray Camera::ScreenPointToRay(Vector2 screen) const {
  Vector3 from = ScreenToWorldPoint({screen.x, screen.y, nearPlane});
  // Two points under the same pixel, one unit of depth apart, give a direction for perspective and
  // orthographic cameras alike. The ray starts on the near plane, not at the camera.
  Vector3 to = ScreenToWorldPoint({screen.x, screen.y, nearPlane + 1});
  return {from, (to - from).Normalized()};
}

// ---- drawing ----

// Reports a listener's exception, and still draws the picture.
static void Tell(Event<Camera&>& event, Camera& camera) {
  try {
    event.Raise(camera);
  } catch (...) {
    console::CaughtException("camera " + camera.Name());
  }
}

void Camera::Render(bool draws) {
  Graphics& graphics = Graphics::Get();
  // A listener may let another camera draw first, as mirrors do.
  Camera* const outer = std::exchange(current, this);
  Tell(onPreRender, *this);
  if (draws && graphics.IsDrawing()) {
    // The view keeps the address of this local, so the view must not be used after this block.
    Surroundings air = SceneLight::Current();
    View view{WorldToCamera(), Projection(), GetTransform().Position(), viewport,
              targetTexture,   clear,        backgroundColor,           &air,
              isMirrored_,     replacement};
    graphics.BeginView(view);
    // One list serves all cameras. A camera that a listener of onPreRender draws is finished
    // before the list is filled here.
    static auto& list = *new DrawList;
    list.Gather(*this, view.projection * view.view);
    graphics.Draw(list.Items());
    // Canvases come before the effects, because the effects work on the finished picture, canvases
    // included.
    Canvas::DrawFor(*this);
    ImageEffect::ApplyAll(*this);
  }
  Tell(onPostRender, *this);
  // Only now, so that listeners of onPostRender still get this camera from Current().
  current = outer;
}

void Camera::OnEnable() { Cameras().push_back(this); }
void Camera::OnDisable() { std::erase(Cameras(), this); }

void Camera::RenderAll() {
  drawStatistics = {};
  LentTarget::EndUnused();
  auto comesFirst = [](Camera* a, Camera* b) {
    // Cameras that draw into textures come first, because the others may show these textures.
    bool left = a->targetTexture, right = b->targetTexture;
    // A camera with a texture and depth 5 thus draws before a screen camera with depth 0; depth
    // decides only within each group.
    return left != right ? left : a->depth < b->depth;
  };
  auto& all = Cameras();
  // Sorts the shared list itself, so the next frame usually finds it in order. The stable sort
  // leaves cameras of equal depth in the order they had.
  if (!std::is_sorted(all.begin(), all.end(), comesFirst)) std::stable_sort(all.begin(), all.end(), comesFirst);
  static std::vector<Camera*> cameras;
  cameras = all;  // a copy, because a listener may enable or disable cameras
  // A camera that a listener has disabled is no longer in the list and is skipped; its pointer is
  // compared before it is used, as the camera may be gone. One enabled meanwhile waits for the
  // next frame.
  for (Camera* camera : cameras)
    if (std::find(all.begin(), all.end(), camera) != all.end()) camera->Render(Screen::IsDrawn());
}

// ---- effects on the whole picture ----

static std::vector<ImageEffect*>& Effects() {
  static auto* list = new std::vector<ImageEffect*>;
  return *list;
}

void ImageEffect::Start() { CheckResources(); }
void ImageEffect::OnEnable() { Effects().push_back(this); }
void ImageEffect::OnDisable() {
  std::erase(Effects(), this);
  // ApplyAll takes a missing material as the sign that an effect must be checked again after it
  // was switched on.
  DestroyNow(material_);
}

Material* ImageEffect::GetMaterial() {
  // The shader is handed over only when the material is made; a later change of `shader` does not
  // reach a material that exists.
  if (!material_) (material_ = new Material)->shader = shader;
  return material_;
}
bool ImageEffect::CheckResources() {
  // The shader is tested first, because GetMaterial would otherwise make a material without one.
  if (shader && shader->queue == Shader::kPictureQueue && Graphics::Get().CanApply(*GetMaterial())) return true;
  // Without drawing there is no picture to miss, so the effect is switched off without a warning.
  if (Graphics::Get().IsDrawing()) console::Warning(Name() + ": its picture is shown without " + Type().Name());
  SetEnabled(false);
  return false;
}

void ImageEffect::ApplyAll(const Camera& camera) {
  // Goes by index and asks for the size each time, because CheckResources may switch an effect off
  // and so erase it from this list.
  for (size_t i = 0; i < Effects().size(); ++i) {
    ImageEffect* effect = Effects()[i];
    if (&effect->Owner() != &camera.Owner() || !effect->IsSeen()) continue;
    if (!effect->material_ && !effect->CheckResources()) continue;  // it was switched on again
    Texture* target = camera.targetTexture;
    LentTarget picture(target ? target->Width() : Screen::width, target ? target->Height() : Screen::height);
    // The effect reads this copy while it writes into the target. The next effect copies again and
    // so builds on the result of the one before.
    Graphics::Get().Lay(target, picture);
    effect->OnRenderImage(*picture, target);
  }
}

// ---- light ----

SceneLight::SceneLight() {
  // Takes the defaults from Surroundings, so that these colours and the fog of a fresh light match
  // a scene that has none.
  Surroundings usual;
  sunColor = usual.sunColor;
  skyAmbient = usual.skyAmbient;
  groundAmbient = usual.groundAmbient;
  skyTop = usual.skyTop;
  skyHorizon = usual.skyHorizon;
  fogColor = usual.fogColor;
  fogStart = usual.fogStart;
  fogEnd = usual.fogEnd;
}
void SceneLight::OnEnable() { Lights().push_back(this); }
void SceneLight::OnDisable() {
  // References whose light no longer exists are dropped along with this one.
  std::erase_if(Lights(), [this](const Ref<SceneLight>& light) { return !light || light.Get() == this; });
}
// When the last enabled light goes, the one enabled before it takes over again.
SceneLight* SceneLight::Active() { return Lights().empty() ? nullptr : Lights().back().Get(); }
Surroundings SceneLight::Current() {
  if (!Active()) return {};
  const SceneLight& light = *Active();
  // The values are matched by position, so their order must follow the members of Surroundings.
  // The sun's direction is the forward axis of the light's object.
  return {light.GetTransform().Forward(),
          light.sunColor,
          light.skyAmbient,
          light.groundAmbient,
          light.skyTop,
          light.skyHorizon,
          light.fogColor,
          light.fogStart,
          light.fogEnd,
          light.lamps.Get(),
          light.lampsArea,
          light.cover.Get(),
          light.coverArea,
          light.wetness};
}

void DescribeCameras() {
  DescribeEnum("ClearKind")
      .Constant("Sky", ClearKind::Sky)
      .Constant("Color", ClearKind::Color)
      .Constant("Depth", ClearKind::Depth)
      .Constant("Nothing", ClearKind::Nothing);
  // The strings are independent of the C++ names: renaming a member leaves its described name as
  // it was, and a new field stays undescribed until it gets a line here.
  Describe<Camera>("Camera", "Component")
      .Field("fieldOfView", &Camera::fieldOfView)
      .Field("orthographic", &Camera::orthographic)
      .Field("orthographicSize", &Camera::orthographicSize)
      .Field("nearPlane", &Camera::nearPlane)
      .Field("farPlane", &Camera::farPlane)
      .Field("fadesWithin", &Camera::fadesWithin)
      .Field("depth", &Camera::depth)
      .Field("clear", &Camera::clear)
      .Field("backgroundColor", &Camera::backgroundColor)
      .Field("cullingMask", &Camera::cullingMask)
      .Field("viewport", &Camera::viewport)
      .Field("targetTexture", &Camera::targetTexture)
      .Operation("WorldToScreenPoint", &Camera::WorldToScreenPoint)
      .Operation("ScreenToWorldPoint", &Camera::ScreenToWorldPoint)
      .Static("Main", &Camera::Main);
  Describe<ImageEffect>("ImageEffect", "Component").Field("shader", &ImageEffect::shader);
  Describe<SceneLight>("SceneLight", "Component")
      .Field("sunColor", &SceneLight::sunColor)
      .Field("skyAmbient", &SceneLight::skyAmbient)
      .Field("groundAmbient", &SceneLight::groundAmbient)
      .Field("skyTop", &SceneLight::skyTop)
      .Field("skyHorizon", &SceneLight::skyHorizon)
      .Field("fogColor", &SceneLight::fogColor)
      .Field("fogStart", &SceneLight::fogStart)
      .Field("fogEnd", &SceneLight::fogEnd)
      .Field("lamps", &SceneLight::lamps)
      .Field("lampsArea", &SceneLight::lampsArea)
      .Field("cover", &SceneLight::cover)
      .Field("coverArea", &SceneLight::coverArea)
      .Field("wetness", &SceneLight::wetness)
      .Field("frozen", &SceneLight::frozen);
}

}  // namespace engine
