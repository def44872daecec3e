/*
 * Builds a scene's objects below one root from its parsed description, and shows or hides the
 * result. CreateGo fills _gos at the same index as _file.objects, and the lights, the lightmap
 * keys and the height tool all work from that list later. SetVisible moves the root; the first
 * showing also assigns lightmaps and combines groups, so objects created after it get neither.
 * Each showing makes a new air object from the settings, and hiding destroys it.
 */
#include "content/ArtScene.h"

#include <algorithm>
#include <stdexcept>

#include "content/StaticBatch.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "engine/Collider.h"
#include "engine/Screen.h"

using namespace engine;

namespace resource {

static constexpr Vector3 _hidden_pos{0, -2000, 0}, _visible_pos{0, 0, 0};

// The file is moved into _file first, because the initialisers after it read from _file. _gos gets
// its full size here, so objects can be created in any order.
ArtScene::ArtScene(ArtSceneFile file, const std::string& config)
    : _file(std::move(file)),
      _lm_entry("SceneBundle-" + config, static_cast<int>(_file.lightmaps.size())),
      _gos(_file.objects.size()),
      _root(SceneObject::Create(_file.name)) {
  _root->GetTransform().SetPosition(_hidden_pos);
}

ArtScene::~ArtScene() { DestroyNow(_root); }

// ---- putting it together ----

Transform& ArtScene::ParentFor(const std::string& group) {
  // SetAssetsHeight relies on this: a parent other than the root is a group.
  if (group.empty()) return _root->GetTransform();
  Ref<SceneObject>& parent = _combine_roots[group];
  if (!parent) parent = SceneObject::Create(group, &_root->GetTransform());
  return parent->GetTransform();
}

// Meant to run once for each index: a second call would replace the entry in _gos and count again.
// An index outside the file throws before anything is made.
void ArtScene::CreateGo(size_t index, SceneObject* made) {
  const GoInfo& info = _file.objects.at(index);
  Transform& parent = ParentFor(info.group);
  SceneObject& go = made ? *made : *SceneObject::Create("", &parent);
  Transform& place = go.GetTransform();
  place.SetParent(&parent, false);
  go.name = info.name.empty() ? info.prefab : info.name;
  // An absent switch leaves the component as the template has it.
  if (auto* renderer = go.GetComponent<Renderer>(); renderer && info.mr_enabled) renderer->SetEnabled(*info.mr_enabled);
  if (auto* collider = go.GetComponent<Collider>(); collider && info.mc_enabled) collider->SetEnabled(*info.mc_enabled);
  place.SetLocalPosition(info.pos);
  place.SetLocalRotation(info.rot);
  place.SetLocalScale(info.scale);
  _gos[index] = {&go, go.tag};
  // Lights start inactive because the scene is built hidden; EnableLights turns them on when it is
  // shown.
  go.SetActive(go.tag != ObjTag::Light);
  if (info.camera_info) {
    auto& camera = *go.AddComponent<Camera>();
    camera.SetEnabled(false);
    camera.depth = 999;
    // A missing "fov" is read as 0, so an element with only size="20" gives an orthographic camera
    // that sees 20 units up and down from its centre.
    camera.orthographic = info.camera_info->fov == 0;
    if (camera.orthographic)
      camera.orthographicSize = info.camera_info->size;
    else
      camera.fieldOfView = info.camera_info->fov;
    if (_file.smallMap && _file.smallMap->object == index) PrepareSmallMap(camera);
  }
  ++_num_create;
}

void ArtScene::PrepareSmallMap(Camera& camera) const {
  // The viewport is a share of the screen: a map 200 wide on a screen 1000 wide gets 0.2. It is
  // worked out once, from the screen size at creation.
  camera.viewport = {0, 0, static_cast<float>(_file.smallMap->width) / Screen::Size().x,
                     static_cast<float>(_file.smallMap->height) / Screen::Size().y};
}

Camera* ArtScene::GetSmallMapCamera() const {
  SceneObject* go = _file.smallMap ? _gos[_file.smallMap->object].go.Get() : nullptr;
  return go ? go->GetComponent<Camera>() : nullptr;
}

// ---- showing it ----

void ArtScene::SetVisible(bool visible, const std::function<Texture*(const std::string&)>& picture) {
  // Without this return, showing twice would create a second air object and lose track of the
  // first.
  if (std::exchange(_visible, visible) == visible) return;
  _root->GetTransform().SetPosition(visible ? _visible_pos : _hidden_pos);
  // The flag is set only when the scene is shown, since the test stops at a false `visible`. Later
  // showings ignore `picture`.
  if (visible && !std::exchange(_init_show, true)) {
    AssignLightmaps(picture);
    if (use_batch) CombineGroups();
  }
  EnableLightmaps(visible);
  EnableLights(visible);
  // The settings are applied anew at each showing, so a change of use_fog takes effect the next
  // time.
  if (visible)
    ApplySettings();
  else
    DestroyNow(_air);
}

void ArtScene::EnableLightmaps(bool enable) {
  if (_lm_entry.IsCreated()) _lm_entry.SetVisible(enable);
}

void ArtScene::EnableLights(bool enable) {
  for (const Placed& placed : _gos)
    if (placed.go && placed.tag == ObjTag::Light) placed.go->SetActive(enable);
}

void ArtScene::AssignLightmaps(const std::function<Texture*(const std::string&)>& picture) {
  if (_file.lightmaps.empty() || !picture) return;
  _lm_entry.Create(true);
  if (!_lm_entry.IsCreated()) return;
  // An empty name means no picture, and the callback is not asked for it.
  auto pictureOf = [&](const std::string& name) { return name.empty() ? nullptr : picture(name); };
  for (size_t i = 0; i < _file.lightmaps.size(); ++i)
    _lm_entry.SetData(static_cast<int>(i), {pictureOf(_file.lightmaps[i].far), pictureOf(_file.lightmaps[i].near)});

  // Numbers the created objects from 1 in the order of the file. GetLightmapKey uses them to form
  // the keys that are looked up in lightmapUses.
  std::map<const Transform*, int64_t> numbers;
  for (const Placed& placed : _gos)
    if (placed.go) numbers.emplace(&placed.go->GetTransform(), static_cast<int64_t>(numbers.size()) + 1);
  for (MeshRenderer* renderer : _root->GetComponentsInChildren<MeshRenderer>()) {
    if (!renderer->Enabled()) continue;
    auto key = GameObjectUtils::GetLightmapKey(*renderer, numbers);
    auto use = key ? _file.lightmapUses.find(*key) : _file.lightmapUses.end();
    bool isLit = use != _file.lightmapUses.end();
    // Indices in the file count from 0 within this scene, so the start of its own range is added:
    // index 2 with start 5 gives 7. A renderer without an entry is set to none and keeps no index
    // from its template.
    renderer->lightmapIndex = isLit ? use->second.index + _lm_entry.Start() : Lightmap::kNone;
    if (isLit) renderer->lightmapScaleOffset = use->second.offset;
  }
}

void ArtScene::CombineGroups() {
  // A group with one child has nothing to combine. Objects directly below the root are in no group
  // and stay single.
  for (auto& [name, group] : _combine_roots)
    if (group && group->GetTransform().ChildCount() > 1) group->AddComponent<StaticBatch>()->Combine();
}

// The distances at which fog begins and hides everything. For a fog given by density, it ends where a twentieth of the
// light is left.
static std::pair<float, float> FogRange(const MyRenderSettings& settings) {
  constexpr std::pair<float, float> kNone{1e6f, 2e6f};
  if (!settings.fog) return kNone;
  if (settings.fogMode == MyRenderSettings::Linear) return {settings.fogStartDistance, settings.fogEndDistance};
  // Also keeps the division below from meeting a density of 0.
  if (settings.fogDensity <= 0) return kNone;
  // Exponential fog leaves exp(-3), about 0.05, and squared fog exp(-1.73 * 1.73), also about
  // 0.05. A density of 0.01 thus ends at 300 or at 173.
  return {0, (settings.fogMode == MyRenderSettings::Exponential ? 3.0f : 1.73f) / settings.fogDensity};
}

// Sun and sky come from the scene's own lights. Without lights there is only ambient light.
void ArtScene::ApplySettings() {
  MyRenderSettings settings = _file.settings.value_or(MyRenderSettings{});
  // Keeps what the scene asks for, before use_fog can switch it off in the next line.
  has_fog = settings.fog;
  settings.fog = use_fog && has_fog;
  // Must come before the air object is added, which carries a SceneLight below the same root and
  // could be found instead.
  auto* own = _root->GetComponentInChildren<SceneLight>();
  _air = SceneObject::Create("Air", &_root->GetTransform());
  auto& air = *_air->AddComponent<SceneLight>();
  air.sunColor = own ? own->sunColor : Color{0, 0, 0, 1};
  if (own) {
    _air->GetTransform().SetRotation(own->GetTransform().Rotation());
    air.skyTop = own->skyTop;
    air.skyHorizon = own->skyHorizon;
  }
  air.skyAmbient = air.groundAmbient = settings.ambientLight;
  air.fogColor = settings.fogColor;
  std::tie(air.fogStart, air.fogEnd) = FogRange(settings);
}

// ---- tools ----

SceneObject* ArtScene::Find(const std::string& name, bool raise_error) const {
  SceneObject* found = scenes::FindObject("Main" + _file.name + "/" + name);
  // The flag only adds a log entry; the caller gets null either way.
  if (!found && raise_error) Log::LogError("cant find name:" + name);
  return found;
}

void ArtScene::SetMainCameraPos(Transform& t) const {
  SceneObject* camera = Find("Main Camera", true);
  if (!camera) return;
  t.SetPosition(camera->GetTransform().Position());
  t.SetRotation(camera->GetTransform().Rotation());
}

void ArtScene::SetAssetsHeight(const Bounds& bounds, float height) {
  // Heights are compared in world space, and a hidden scene stands 2000 units lower.
  if (!_visible) throw std::logic_error("SetAssetsHeight, invisible!");
  auto isInside = [&](Vector3 p) {
    return p.x >= bounds.min.x && p.x <= bounds.max.x && p.y >= bounds.min.y && p.y <= bounds.max.y &&
           p.z >= bounds.min.z && p.z <= bounds.max.z;
  };
  std::vector<Transform*> assets;
  for (size_t i = 0; i < _gos.size(); ++i) {
    // Tests the position given in the file, not the present one, so earlier moves do not change
    // which objects are chosen.
    if (!_gos[i].go || !isInside(_file.objects[i].pos)) continue;
    Transform* node = &_gos[i].go->GetTransform();
    // A grouped object moves its whole group, including members outside the box. The search below
    // keeps a group from being listed, and so lifted, twice.
    if (node->Parent() != &_root->GetTransform()) node = node->Parent();
    if (std::find(assets.begin(), assets.end(), node) == assets.end()) assets.push_back(node);
  }
  Log::LogInfo("SetAssetsHeight, b:{0}, height:{1}, count:{2}", bounds.Center(), height, assets.size());
  if (assets.empty()) return;
  auto lower = [](Transform* a, Transform* b) { return a->Position().y < b->Position().y; };
  // With the lowest at 3 and a height of 10, everything rises by 7, so a node at 5 ends at 12.
  float up = height - (*std::min_element(assets.begin(), assets.end(), lower))->Position().y;
  for (Transform* node : assets) node->SetPosition(node->Position() + Vector3{0, up, 0});
}

}  // namespace resource
