#include "engine/Renderer.h"

#include <algorithm>

#include "engine/Camera.h"
#include "engine/Quality.h"
#include "engine/Types.h"

namespace engine {

namespace {

std::vector<Renderer*>& Renderers() {
  static auto* list = new std::vector<Renderer*>;
  return *list;
}

// The six planes around what a camera sees. A point is inside where the plane's equation is positive.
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
      // The corner of the box that lies farthest inside this plane.
      float x = p.x >= 0 ? b.max.x : b.min.x, y = p.y >= 0 ? b.max.y : b.min.y, z = p.z >= 0 ? b.max.z : b.min.z;
      if (p.x * x + p.y * y + p.z * z + p.w < 0) return false;
    }
    return true;
  }
};

// Only mixed colours depend on the order. Additive ones sum up the same, and decals do not overlap.
bool NeedsOrder(const DrawItem& item) {
  return item.queue > Shader::kSeeThroughQueue && item.queue < DrawItem::kFadedQueue &&
         item.material->shader->blending != Blending::Add && item.material->shader->depth != Depth::Lies;
}

bool ComesFirst(const DrawItem& a, const DrawItem& b) {
  if (a.queue != b.queue) return a.queue < b.queue;
  if (a.queue == DrawItem::kFadedQueue && a.distance != b.distance) return a.distance > b.distance;
  bool left = NeedsOrder(a), right = NeedsOrder(b);
  if (left != right) return left;
  if (left) return a.distance > b.distance;  // from far to near
  // Groups items that can share one drawing call.
  if (a.material != b.material) return a.material < b.material;
  if (a.mesh != b.mesh) return a.mesh < b.mesh;
  if (a.part != b.part) return a.part < b.part;
  if (a.mirrored != b.mirrored) return b.mirrored;
  return a.distance < b.distance;
}

constexpr float kHalfSubject = 0.75f;  // metres; a camera's subject is about as large as a kart

// The share of its full size that something has which grows as one comes nearer than `limit`.
float GrownWithin(float reach, float limit) {
  constexpr float kGrowsOver = 0.25f;  // share of the limit
  return std::min((limit - reach) / (limit * kGrowsOver), 1.0f);
}

// How many times farther away things are as large in the picture as through a usual lens.
float Magnified(const Camera& camera) {
  constexpr float kUsual = 0.18f;  // half the picture's shorter side, a metre before the lens; usual ones see more
  if (camera.orthographic) return 1;
  const float half = std::tan(camera.fieldOfView * kDegToRad / 2) * std::min(camera.Aspect(), 1.0f);
  return std::max(kUsual / half, 1.0f);
}

}  // namespace

bool Camera::Sees(const Bounds& bounds) const { return Frustum(Projection() * WorldToCamera()).Sees(bounds); }

float DrawList::MirroredAt(Vector3 eye, Vector3 foot) const {
  constexpr float kDeepest = 5.5f;  // metres below the camera: what stands there stands below a bridge, or its ramp
  const float away = Distance(eye, foot), below = eye.y - foot.y;
  if (away >= mirrorsWithin_ || below >= kDeepest) return 0;
  return GrownWithin(away, mirrorsWithin_) * GrownWithin(below, kDeepest);
}

float DrawList::SeenPart(Vector3 foot) const {
  if (fadesWithin_ <= 0) return 1;
  constexpr float kGoneAt = 0.6f;  // share of the fading distance at which it is invisible
  const float nearLens = Clamp01((Distance(foot, eye_) / fadesWithin_ - kGoneAt) / (1 - kGoneAt));
  if (!subject_) return nearLens;
  constexpr float kTouches = 1.1f, kClear = 1.8f;  // metres between the middles of two karts
  constexpr float kLeast = 0.15f, kSoft = 0.4f;
  const Vector3 sight = *subject_ - eye_, away = foot + toMiddle_ - eye_;
  if (Distance(sight, away) < kTouches) return 1;  // a part of the subject
  const float length = sight.Length(), part = Dot(away, sight) / (length * length), before = length * (1 - part);
  if (part <= 0 || before <= kTouches) return nearLens;
  // The view of the subject is as wide as itself there, and narrower towards the lens.
  const float apart = (away - sight * part).Length() / (kHalfSubject * (1 + part)),
              covers = Clamp01((1 - apart) / kSoft) * Clamp01((before - kTouches) / (kClear - kTouches));
  return std::min(nearLens, Lerp(1, kLeast, covers));
}

void DrawList::Gather(const Camera& camera, const Matrix4& viewProjection) {
  items_.clear();
  live_.clear();
  fadesWithin_ = camera.fadesWithin;
  eye_ = camera.GetTransform().Position();
  subject_.reset();
  if (camera.subject) {
    toMiddle_ = camera.subject->Up() * kHalfSubject;
    subject_ = camera.subject->Position() + toMiddle_;
  }
  fadeReach_ = fadesWithin_ > 0 && subject_ ? std::max(fadesWithin_, Distance(*subject_, eye_)) : fadesWithin_;
  const Quality& quality = Quality::Now();
  const SceneLight* light = SceneLight::Active();
  mirrorsWithin_ = light && light->wetness > 0 && camera.clear == ClearKind::Sky ? quality.mirrors : 0;
  reach_ = quality.reach * Magnified(camera);
  Frustum frustum(viewProjection);
  for (Renderer* renderer : Renderers()) {
    int layer = renderer->Owner().layer & 31;
    if (!(camera.cullingMask >> layer & 1)) continue;
    Bounds bounds = renderer->WorldBounds();
    if (!frustum.Sees(bounds)) continue;
    float limit = camera.layerCullDistances[static_cast<size_t>(layer)];
    if (limit > 0 && Distance(bounds.Center(), eye_) > limit * reach_) continue;
    renderer->Collect(eye_, *this);
  }
  WriteLive(camera);
  std::sort(items_.begin(), items_.end(), ComesFirst);
}

void DrawList::Add(Mesh& mesh, int part, const Material& material, const Matrix4& world, const Look& look,
                   float distance) {
  if (!material.shader || look.tint.a <= 0) return;
  int queue = material.Queue();
  if (look.tint.a < 1 && queue <= Shader::kSeeThroughQueue) queue = DrawItem::kFadedQueue;
  items_.push_back({&mesh, &material, part, queue, TurnsInsideOut(world), world, look, distance});
}

void DrawList::AddMirrored(Mesh& mesh, int part, const Material& material, const Matrix4& world, const Look& look,
                           float ground) {
  items_.push_back({&mesh, &material, part, DrawItem::kMirroredQueue, TurnsInsideOut(world), world, look, 0, ground});
}

void DrawList::Add(LiveRenderer& renderer, float distance) {
  live_.push_back({&renderer, renderer.SharedMaterial(), distance});
}

// Writes all live renderers into one mesh, with a part for each material, from far to near inside a part. A part is
// sorted among other transparent things by its nearest renderer, because effects usually fly in front of the scenery.
void DrawList::WriteLive(const Camera& camera) {
  if (live_.empty()) return;
  std::sort(live_.begin(), live_.end(), [](const Live& a, const Live& b) {
    return a.material != b.material ? a.material < b.material : a.distance > b.distance;
  });
  if (!liveMesh_) {
    constexpr size_t kUsualQuads = 4000;
    liveMesh_ = new Mesh;
    liveMesh_->vertices.reserve(kUsualQuads * 4);
    liveMesh_->indices.reserve(kUsualQuads * 6);
  }
  Mesh& mesh = *liveMesh_;
  mesh.vertices.clear();
  mesh.indices.clear();
  mesh.parts.clear();
  const Material* last = nullptr;
  for (const Live& live : live_) {
    if (std::exchange(last, live.material) != live.material) {
      Add(mesh, static_cast<int>(mesh.parts.size()), *live.material, Matrix4(), {}, 0);
      mesh.parts.push_back(static_cast<uint32_t>(mesh.indices.size()));
    }
    if (live.material->shader) items_.back().distance = live.distance;
    live.renderer->Write(camera, mesh);
  }
  ++mesh.version;
}

std::span<Renderer* const> Renderer::Shown() { return Renderers(); }
void Renderer::OnEnable() { Renderers().push_back(this); }
void Renderer::OnDisable() { std::erase(Renderers(), this); }
void Renderer::OnDestroy() {
  for (size_t i = 0; i < own_.size(); ++i) DropOwnMaterial(i);
}

void Renderer::DropOwnMaterial(size_t index) {
  bool worn = index < sharedMaterials.size() && sharedMaterials[index] == own_[index];
  if (own_[index].Count() == (worn ? 2u : 1u)) Destroy(own_[index]);  // otherwise a copy of this object still uses it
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
  DropOwnMaterial(place);  // the material was replaced since the copy was made
  sharedMaterials[place] = own_[place] = shared->Clone();
  return own_[place];
}

Material* MeshRenderer::MaterialOf(int part) const {
  return SharedMaterial(std::min(part, static_cast<int>(sharedMaterials.size()) - 1));
}
Mesh* MeshRenderer::OwnMesh() {
  if (!mesh || own_ == mesh) return mesh;
  DestroyNow(own_);  // the mesh was replaced since the copy was made
  own_ = new Mesh;
  own_->vertices = mesh->vertices;
  own_->indices = mesh->indices;
  own_->parts = mesh->parts;
  own_->Changed();
  return mesh = own_;
}
void MeshRenderer::OnDestroy() {
  Renderer::OnDestroy();
  if (own_ && own_.Count() == (own_ == mesh ? 2u : 1u)) DestroyNow(own_);  // otherwise a copy of this object uses it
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

// Parts of a DetailGroup switch forms and fade together, so they share one foot.
const Transform& MeshRenderer::Foot(const DetailGroup* group) const {
  return group ? group->GetTransform() : GetTransform();
}

// Its share of its full size at this distance, where things are drawn so many times `farther`. In a DetailGroup a
// simpler form takes over at once; what nothing replaces grows from its foot as the camera comes nearer, so that
// nothing appears suddenly.
float MeshRenderer::GrownAt(Vector3 eye, float farther) const {
  if (showFrom <= 0 && showTo <= 0) return 1;
  const DetailGroup* group = Owner().GetComponentInParent<DetailGroup>();
  const float reach = Distance(Foot(group).Position(), eye) / farther;
  if (reach < showFrom || (showTo > 0 && reach >= showTo)) return 0;
  const bool isReplaced = group && showFrom <= 0;
  return isReplaced || showTo <= 0 ? 1 : GrownWithin(reach, showTo);
}

float MeshRenderer::Visibility(Vector3 eye, const DrawList& list) const {
  if (list.FadeReach() <= 0) return 1;  // most cameras
  constexpr float kLargest = 4.4f;      // metres: a kart that has grown
  if (Distance(WorldBounds().Center(), eye) > list.FadeReach() + kLargest / 2) return 1;
  // Its own size, because the bounds grow and shrink as it turns.
  const Vector3 size = mesh->bounds.Size() * GetTransform().LossyScale();
  if (std::max({std::abs(size.x), std::abs(size.y), std::abs(size.z)}) > kLargest) return 1;
  return list.SeenPart(Foot(Owner().GetComponentInParent<DetailGroup>()).Position());
}

const BakedLight* MeshRenderer::FindBakedLight() {
  auto index = static_cast<size_t>(lightmapIndex);
  if (index >= Lightmap::all.size() || !Lightmap::all[index].color) return nullptr;
  baked_ = {Lightmap::all[index].color, lightmapScaleOffset};
  return &baked_;
}

// Adds the reflection in a wet road: solid things near the camera, upside down below their foot, in a simpler form.
void MeshRenderer::CollectMirrored(Vector3 eye, DrawList& list) const {
  if (Visibility(eye, list) < 0.5f) return;
  constexpr float kLargest = 25;  // metres
  const DetailGroup* group = Owner().GetComponentInParent<DetailGroup>();
  const Matrix4& foot = Foot(group).LocalToWorld();
  const float away = Distance(foot.Translation(), eye), reach = away + DrawList::kSimplerInMirror,
              height = list.MirroredAt(eye, foot.Translation());
  if (height <= 0 || reach < showFrom || (showTo > 0 && reach >= showTo)) return;
  Vector3 size = mesh->bounds.Size();
  if (std::max({size.x, size.y, size.z}) > kLargest) return;
  Matrix4 world = foot * Matrix4::TRS({}, {}, {1, -height, 1});
  if (group) world = world * foot.Inverse() * GetTransform().LocalToWorld();
  for (int part = 0; part < mesh->PartCount(); ++part) {
    const Material* material = MaterialOf(part);
    if (!material || !material->shader || material->shader->blending != Blending::None || mesh->Part(part).empty() ||
        material->Queue() > Shader::kSeeThroughQueue)
      continue;
    list.AddMirrored(*mesh, part, *material, world, {tint, blend}, foot.Translation().y);
  }
}

void MeshRenderer::Collect(Vector3 eye, DrawList& list) {
  if (!mesh || mesh->indices.empty()) return;
  if (list.MirrorsWithin() > 0) CollectMirrored(eye, list);
  float distance = Distance(WorldBounds().Center(), eye);
  const float grown = GrownAt(eye, list.Reach());
  if (grown <= 0) return;
  Matrix4 world = GetTransform().LocalToWorld();
  if (grown < 1) world = world * Matrix4::TRS({}, {}, kOne * grown);
  Look look{tint, blend, FindBakedLight()};
  look.tint.a *= Visibility(eye, list);
  // What fades is drawn together with the rest of its group.
  if (look.tint.a < 1) distance = Distance(Foot(Owner().GetComponentInParent<DetailGroup>()).Position(), eye);
  for (int part = 0; part < mesh->PartCount(); ++part) {
    if (mesh->Part(part).empty()) continue;
    Material* material = MaterialOf(part);
    if (material) list.Add(*mesh, part, *material, world, look, distance);
  }
}

void LiveRenderer::Collect(Vector3 eye, DrawList& list) {
  // The flames of a kart that fades, fade with it.
  const DetailGroup* group = list.FadeReach() > 0 ? Owner().GetComponentInParent<DetailGroup>() : nullptr;
  groupSeen_ = group ? list.SeenPart(group->GetTransform().Position()) : 1;
  if (SharedMaterial() && tint.a * groupSeen_ > 0) list.Add(*this, Distance(WorldBounds().Center(), eye));
}
uint32_t LiveRenderer::Seen(Color color) const {
  color = color * tint;
  float alpha = color.a * groupSeen_;
  color = Lerp(color, blend, blend.a);
  color.a = alpha;
  return color.Packed();
}

void DescribeRenderers() {
  Describe<Renderer>("Renderer", "Component")
      .Field("sharedMaterials", &Renderer::sharedMaterials)
      .Field("castShadows", &Renderer::castShadows)
      .Field("tint", &Renderer::tint)
      .Field("blend", &Renderer::blend);
  Describe<MeshRenderer>("MeshRenderer", "Renderer")
      .Field("mesh", &MeshRenderer::mesh)
      .Field("showFrom", &MeshRenderer::showFrom)
      .Field("showTo", &MeshRenderer::showTo)
      .Field("lightmapIndex", &MeshRenderer::lightmapIndex)
      .Field("lightmapScaleOffset", &MeshRenderer::lightmapScaleOffset);
  Describe<DetailGroup>("DetailGroup", "Component");
  Describe<LiveRenderer>("LiveRenderer", "Renderer");
}

}  // namespace engine
