#include "engine/Camera.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Particles.h"
#include "engine/Screen.h"
#include "engine/Ui.h"

namespace engine {

namespace {

std::vector<Renderer*>& Renderers() {
  static auto* list = new std::vector<Renderer*>;
  return *list;
}
std::vector<Camera*>& Cameras() {
  static auto* list = new std::vector<Camera*>;
  return *list;
}
std::vector<Ref<SceneLight>>& Lights() {
  static auto* list = new std::vector<Ref<SceneLight>>;
  return *list;
}
Camera* current = nullptr;
std::vector<DrawItem> items;  // kept from frame to frame: drawing allocates nothing

// The six planes of what a camera sees: inside is where the sum is positive.
struct Frustum {
  Vector4 planes[6];

  explicit Frustum(const Matrix4& m) {
    auto row = [&](int r) { return Vector4{m.m[r], m.m[r + 4], m.m[r + 8], m.m[r + 12]}; };
    Vector4 w = row(3);
    for (int axis = 0; axis < 3; ++axis) {
      Vector4 r = row(axis);
      planes[axis * 2] = {w.x + r.x, w.y + r.y, w.z + r.z, w.w + r.w};
      planes[axis * 2 + 1] = {w.x - r.x, w.y - r.y, w.z - r.z, w.w - r.w};
    }
  }
  bool Sees(const Bounds& b) const {
    for (const Vector4& p : planes) {
      // The corner that lies farthest on the inner side.
      float x = p.x >= 0 ? b.max.x : b.min.x, y = p.y >= 0 ? b.max.y : b.min.y, z = p.z >= 0 ? b.max.z : b.min.z;
      if (p.x * x + p.y * y + p.z * z + p.w < 0) return false;
    }
    return true;
  }
};

bool ComesFirst(const DrawItem& a, const DrawItem& b) {
  int left = a.material->Queue(), right = b.material->Queue();
  if (left != right) return left < right;
  if (left >= Material::kTransparentQueue) return a.distance > b.distance;  // from far to near
  if (a.material != b.material) return a.material < b.material;
  if (a.mesh != b.mesh) return a.mesh < b.mesh;
  return a.distance < b.distance;
}

}  // namespace

// ---- projection ----

Camera* Camera::Main() {
  for (Camera* camera : scenes::FindComponents<Camera>())
    if (camera->Enabled() && camera->Owner().tag == "MainCamera") return camera;
  return nullptr;
}
Camera* Camera::Current() { return current; }

Vector2 Camera::PixelSize() const {
  Vector2 whole = targetTexture
                      ? Vector2{static_cast<float>(targetTexture->Width()), static_cast<float>(targetTexture->Height())}
                      : Screen::Size();
  return whole * viewport.Size();
}
float Camera::Aspect() const {
  Vector2 size = PixelSize();
  return size.y > 0 ? size.x / size.y : 1;
}

void Camera::SetProjection(const Matrix4& projection) {
  projection_ = projection;
  ownProjection_ = true;
}
Matrix4 Camera::Projection() const {
  if (ownProjection_) return projection_;
  return orthographic ? Matrix4::Orthographic(orthographicSize, Aspect(), nearPlane, farPlane)
                      : Matrix4::Perspective(fieldOfView, Aspect(), nearPlane, farPlane);
}
Matrix4 Camera::WorldToCamera() const {
  // Scale plays no part in where a camera looks.
  return Matrix4::TRS(GetTransform().Position(), GetTransform().Rotation(), kOne).Inverse();
}

Vector3 Camera::WorldToViewportPoint(Vector3 world) const {
  Vector3 seen = WorldToCamera().Point(world);
  Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
  float w = clip.w == 0 ? 1e-6f : clip.w;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}
Vector3 Camera::WorldToScreenPoint(Vector3 world) const {
  Vector3 point = WorldToViewportPoint(world);
  Vector2 size = PixelSize(), whole = {size.x / viewport.width, size.y / viewport.height};
  return {viewport.x * whole.x + point.x * size.x, viewport.y * whole.y + point.y * size.y, point.z};
}
Vector3 Camera::ScreenToViewportPoint(Vector3 screen) const {
  Vector2 size = PixelSize(), whole = {size.x / viewport.width, size.y / viewport.height};
  return {(screen.x - viewport.x * whole.x) / size.x, (screen.y - viewport.y * whole.y) / size.y, screen.z};
}
Vector3 Camera::ScreenToWorldPoint(Vector3 screen) const {
  Vector3 at = ScreenToViewportPoint(screen);
  Matrix4 projection = Projection();
  Vector4 depth = projection * Vector4{0, 0, screen.z, 1};
  Vector4 clip{(at.x * 2 - 1) * depth.w, (at.y * 2 - 1) * depth.w, depth.z, depth.w};
  Vector4 seen = projection.Inverse() * clip;
  return Matrix4::TRS(GetTransform().Position(), GetTransform().Rotation(), kOne).Point({seen.x, seen.y, seen.z});
}
Ray Camera::ScreenPointToRay(Vector2 screen) const {
  Vector3 from = ScreenToWorldPoint({screen.x, screen.y, nearPlane});
  Vector3 to = ScreenToWorldPoint({screen.x, screen.y, nearPlane + 1});
  return {from, (to - from).Normalized()};
}

// ---- drawing ----

// A listener that fails costs nobody the picture.
static void Tell(Event<Camera&>& event, Camera& camera) {
  try {
    event.Raise(camera);
  } catch (...) {
    console::CaughtException("camera " + camera.Name());
  }
}

void Camera::Render(bool draws) {
  Graphics& graphics = Graphics::Get();
  current = this;
  Tell(onPreRender, *this);
  if (draws && graphics.IsDrawing()) {
    Surroundings air = SceneLight::Current();
    View view{WorldToCamera(), Projection(), GetTransform().Position(), viewport,
              targetTexture,   clear,        backgroundColor,           &air};
    graphics.BeginView(view);
    Frustum frustum(view.projection * view.view);
    items.clear();
    for (Renderer* renderer : Renderers()) {
      int layer = renderer->Owner().layer & 31;
      if (!(cullingMask >> layer & 1)) continue;
      Bounds bounds = renderer->WorldBounds();
      if (!frustum.Sees(bounds)) continue;
      float limit = layerCullDistances[static_cast<size_t>(layer)];
      if (limit > 0 && Distance(bounds.Center(), view.eye) > limit) continue;
      renderer->Collect(*this, view.eye, items);
    }
    std::sort(items.begin(), items.end(), ComesFirst);
    graphics.Draw(items);
    Canvas::DrawFor(*this);
  }
  Tell(onPostRender, *this);
  current = nullptr;
}

void Camera::OnEnable() { Cameras().push_back(this); }
void Camera::OnDisable() { std::erase(Cameras(), this); }

void Camera::RenderAll() {
  static std::vector<Camera*> cameras;
  cameras = Cameras();  // a listener may switch some on or off
  drawStatistics = {};
  std::stable_sort(cameras.begin(), cameras.end(), [](Camera* a, Camera* b) {
    // Textures first: what is drawn into them may be seen on the screen.
    bool left = a->targetTexture, right = b->targetTexture;
    return left != right ? left : a->depth < b->depth;
  });
  for (Camera* camera : cameras)
    if (std::find(Cameras().begin(), Cameras().end(), camera) != Cameras().end()) camera->Render(Screen::drawing);
}

// ---- renderers ----

void Renderer::OnEnable() { Renderers().push_back(this); }
void Renderer::OnDisable() { std::erase(Renderers(), this); }
void Renderer::OnDestroy() {
  for (size_t i = 0; i < own_.size(); ++i) DropOwnMaterial(i);
}

void Renderer::DropOwnMaterial(size_t index) {
  bool worn = index < sharedMaterials.size() && sharedMaterials[index] == own_[index];
  if (own_[index].Count() == (worn ? 2u : 1u)) Destroy(own_[index]);  // else a copy of this object wears it too
  own_[index] = nullptr;
}

Material* Renderer::SharedMaterial(int index) const {
  return index >= 0 && index < static_cast<int>(sharedMaterials.size())
             ? sharedMaterials[static_cast<size_t>(index)].Get()
             : nullptr;
}
Material* Renderer::OwnMaterial(int index) {
  Material* shared = SharedMaterial(index);
  if (!shared) return nullptr;
  auto place = static_cast<size_t>(index);
  if (own_.size() <= place) own_.resize(place + 1);
  if (own_[place] == shared) return shared;
  DropOwnMaterial(place);  // somebody has dressed the object anew since
  sharedMaterials[place] = own_[place] = shared->Clone();
  return own_[place];
}

Bounds MeshRenderer::WorldBounds() const {
  if (!mesh) return {GetTransform().Position(), GetTransform().Position()};
  uint32_t place = GetTransform().Version();
  if (place != placeVersion_ || mesh->bounds != localBounds_ || placeVersion_ == 0) {
    const Matrix4& world = GetTransform().LocalToWorld();
    Vector3 center = world.Point(mesh->bounds.Center()), half = mesh->bounds.Size() * 0.5f;
    const float* m = world.m;
    Vector3 extent{std::abs(m[0]) * half.x + std::abs(m[4]) * half.y + std::abs(m[8]) * half.z,
                   std::abs(m[1]) * half.x + std::abs(m[5]) * half.y + std::abs(m[9]) * half.z,
                   std::abs(m[2]) * half.x + std::abs(m[6]) * half.y + std::abs(m[10]) * half.z};
    worldBounds_ = {center - extent, center + extent};
    placeVersion_ = place;
    localBounds_ = mesh->bounds;
  }
  return worldBounds_;
}

void MeshRenderer::Collect(const Camera&, Vector3 eye, std::vector<DrawItem>& list) {
  if (!mesh || mesh->indices.empty()) return;
  const Matrix4& world = GetTransform().LocalToWorld();
  float distance = Distance(WorldBounds().Center(), eye);
  if (showFrom > 0 || showTo > 0) {
    const DetailGroup* group = Owner().GetComponentInParent<DetailGroup>();
    float reach = Distance((group ? group->GetTransform() : GetTransform()).Position(), eye);
    if (reach < showFrom || (showTo > 0 && reach >= showTo)) return;
  }
  for (int part = 0; part < mesh->PartCount(); ++part) {
    if (mesh->Part(part).empty()) continue;
    Material* material = SharedMaterial(std::min(part, static_cast<int>(sharedMaterials.size()) - 1));
    if (material) list.push_back({mesh, material, part, world, tint, distance});
  }
}

// ---- light ----

SceneLight::SceneLight() {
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
  std::erase_if(Lights(), [this](const Ref<SceneLight>& light) { return !light || light.Get() == this; });
}
SceneLight* SceneLight::Active() { return Lights().empty() ? nullptr : Lights().back().Get(); }
Surroundings SceneLight::Current() {
  if (!Active()) return {};
  const SceneLight& light = *Active();
  return {light.GetTransform().Forward(),
          light.sunColor,
          light.skyAmbient,
          light.groundAmbient,
          light.skyTop,
          light.skyHorizon,
          light.fogColor,
          light.fogStart,
          light.fogEnd};
}

void DescribeCameras() {
  DescribeEnum("ClearKind")
      .Constant("Sky", ClearKind::Sky)
      .Constant("Color", ClearKind::Color)
      .Constant("Depth", ClearKind::Depth)
      .Constant("Nothing", ClearKind::Nothing);
  Describe<Camera>("Camera", "Component")
      .Field("fieldOfView", &Camera::fieldOfView)
      .Field("orthographic", &Camera::orthographic)
      .Field("orthographicSize", &Camera::orthographicSize)
      .Field("nearPlane", &Camera::nearPlane)
      .Field("farPlane", &Camera::farPlane)
      .Field("depth", &Camera::depth)
      .Field("clear", &Camera::clear)
      .Field("backgroundColor", &Camera::backgroundColor)
      .Field("cullingMask", &Camera::cullingMask)
      .Field("viewport", &Camera::viewport)
      .Field("targetTexture", &Camera::targetTexture)
      .Operation("WorldToScreenPoint", &Camera::WorldToScreenPoint)
      .Operation("ScreenToWorldPoint", &Camera::ScreenToWorldPoint)
      .Static("Main", &Camera::Main);
  Describe<Renderer>("Renderer", "Component")
      .Field("sharedMaterials", &Renderer::sharedMaterials)
      .Field("castShadows", &Renderer::castShadows);
  Describe<MeshRenderer>("MeshRenderer", "Renderer")
      .Field("mesh", &MeshRenderer::mesh)
      .Field("tint", &MeshRenderer::tint)
      .Field("showFrom", &MeshRenderer::showFrom)
      .Field("showTo", &MeshRenderer::showTo);
  Describe<DetailGroup>("DetailGroup", "Component");
  Describe<SceneLight>("SceneLight", "Component")
      .Field("sunColor", &SceneLight::sunColor)
      .Field("skyAmbient", &SceneLight::skyAmbient)
      .Field("groundAmbient", &SceneLight::groundAmbient)
      .Field("skyTop", &SceneLight::skyTop)
      .Field("skyHorizon", &SceneLight::skyHorizon)
      .Field("fogColor", &SceneLight::fogColor)
      .Field("fogStart", &SceneLight::fogStart)
      .Field("fogEnd", &SceneLight::fogEnd);
}

}  // namespace engine
