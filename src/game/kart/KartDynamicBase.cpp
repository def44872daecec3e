/*
 * Turns ids into an assembled kart: SetData stores them, TryUpdateKart looks up template names and
 * sizes, and UpdateDisplay clears the old parts, loads new ones and joins them. The suspension
 * comes first, because its nodes decide where wheels go and how high everything stands; the body
 * then brings the seat and the hover wheels' mounts. Loading and clearing also keep the list of
 * solid renderers in step with the parts. Once the kart is built, SetWheelTransform moves the
 * wheels, and the skin functions swap materials or switch nodes.
 */
#include "kart/KartDynamicBase.h"

#include "core/GameObjectUtils.h"
#include "engine/Console.h"
#include "engine/Time.h"
#include "kart/KartParts.h"
#include "kart/SpringRod.h"
#include "resource/InGameResManager.h"

using namespace engine;
using LuaSystem::ConfigHelper;

static const RzConfig& Tables() { return RzConfig::Instance(); }

// ---- what to build ----

void KartDynamicBase::SetData(const RzPlayerData& data) {
  // This call sets both skins to 0, so it must come before the skin ids are stored.
  SetData(data.charId, data.kartId, data.wheelId);
  aerialId = data.aerialId;
  hatId = data.charHatId;
  roleSkinId = data.charSkinId;
  kartSkinId = data.kartSkinId;
}

void KartDynamicBase::SetData(int role, int kart, int wheel) {
  roleId = role;
  kartId = kart;
  wheelId = wheel;
  roleSkinId = kartSkinId = 0;
}

int KartDynamicBase::SuspensionIdFor(const RzKartBodyUnitCfg& body, const RzKartWheelUnitCfg& wheel) {
  const int bySize[] = {body._susSmallId, body._susMidId, body._susBigId};
  // The wheels' type is the index: 0 takes the small suspension, 1 the middle one, 2 the big one.
  // The range check comes before the array is read.
  return wheel._type < 0 || wheel._type > 2 ? -1 : bySize[wheel._type];
}
std::shared_ptr<RzKartSuspensionUnitCfg> KartDynamicBase::SuspensionFor(const RzKartBodyUnitCfg& body,
                                                                        const RzKartWheelUnitCfg& wheel) {
  return Tables().KartSuspensionCfg.GetRzKartSuspensionUnitCfg(SuspensionIdFor(body, wheel));
}

void KartDynamicBase::TakeSizes(const RzKartRoleUnitCfg& role, const RzKartBodyUnitCfg& body,
                                const RzKartWheelUnitCfg& wheel, const RzKartSuspensionUnitCfg& suspension) {
  KartGlobalScale = role._kartScale;
  // Zero makes LoadResources see a changed wheel type and load wheels, as long as the new type is
  // not 0 itself. LoadConfig later makes the two equal.
  wheelConfigTypeOld = 0;
  wheelConfigType = suspension._wheelNum;
  wheelRadius = wheel._radius;
  wheelScale = suspension._wheelScale;
  bodyOffset = body._offset;
  bodyOffsetZ = body._offsetZ;
  roleAnimName = "Idle";
  roleAnimOffset = {};
}

void KartDynamicBase::TryUpdateKart(bool loadRole) {
  // With an id unset, nothing is cleared, and the parts already there stay.
  if (kartId == -1 || wheelId == -1 || roleId == -1) return;
  auto role = Tables().KartRoleCfg.GetRzKartRoleUnitCfg(roleId);
  auto body = Tables().KartBodyCfg.GetRzKartBodyUnitCfg(kartId);
  auto wheel = Tables().KartWheelCfg.GetRzKartWheelUnitCfg(wheelId);
  if (!role || !body || !wheel)
    return console::Warning("no kart of driver " + std::to_string(roleId) + ", body " + std::to_string(kartId) +
                            ", wheels " + std::to_string(wheelId));
  auto roleSkin = roleSkinId != 0 ? ConfigHelper::GetRoleSkinCfgBySkinId(roleSkinId) : nullptr;
  auto kartSkin = kartSkinId != 0 ? ConfigHelper::GetKartSkinCfgBySkinId(kartSkinId) : nullptr;
  auto hat = hatId >= 0 ? ConfigHelper::GetOneHat(hatId) : nullptr;

  camRot = role->_camRot + wheel->_camRot;
  camOffsetZ = wheel->_camOffsetZ + role->_camOffsetZ + body->_cameraOffsetZ;
  camOffsetY = role->_camOffsetY + wheel->_camOffsetY;
  backRotAngX = role->_backRotAngX;
  roleAnimType = body->_roleAnimType;
  auto suspension = SuspensionFor(*body, *wheel);
  if (!suspension) return;

  const std::string end = loadInGamePrefab ? "_G" : "";
  TakeSizes(*role, *body, *wheel, *suspension);
  wheelName = wheel->_prefabDisplay + end;
  suspensionName = suspension->_prefabDisplay + end;
  // Numbered names carry the skin: body 12 with skin 3 is "Kart_12_3", and without a skin
  // "Kart_12_0". They get no "_G", because LoadResources and LoadRole tell the simpler models
  // apart by folder. Wheels and suspension keep their names from the tables.
  if (useAutoPrefab) {
    auto numbered = [](const char* kind, int id, int skin) {
      return kind + std::to_string(id) + "_" + std::to_string(skin);
    };
    bodyName = numbered("Kart_", kartId, kartSkinId);
    roleName = numbered("Role_", roleId, roleSkinId);
    hatName = hatId >= 0 ? "Hat_" + std::to_string(hatId) : "";
  } else {
    // A skin id without a row leaves kartSkin empty, so the plain body is used.
    bodyName = (kartSkin ? kartSkin->_prefabDisplay : body->_prefabDisplay) + end;
    roleName = (roleSkin ? roleSkin->_prefabDisplay : role->_prefabDisplay) + end;
    hatName = hat ? hat->prefab_name + end : "";
  }
  EngineSoundRes = body->_engineSoundRes;
  roleResName = role->_icon;
  // Names and sizes must all be stored by now, since the build reads them from the members.
  UpdateDisplay(loadRole);
}

void KartDynamicBase::Clear(bool loadRole) {
  auto drop = [&](Ref<SceneObject>& part) {
    if (!part) return;
    // The renderers leave the list while the part still exists, since their place below it is what
    // identifies them. Entries that are already gone are swept out, too.
    std::erase_if(allSolidRenderer, [&](const Ref<Renderer>& renderer) {
      return !renderer || renderer->GetTransform().IsChildOf(&part->GetTransform());
    });
    part->SetActive(false);  // it lives until the end of the frame, whose picture shows what takes its place
    // The reference is emptied at once, though the object lives on for this frame. LoadResources,
    // which follows in UpdateDisplay, therefore finds no part and makes a new one.
    Destroy(std::exchange(part, nullptr));
  };
  if (loadRole)
    drop(Role);
  else if (Role)
    Role->GetTransform().SetParent(&GetTransform());  // his seat is destroyed below
  for (auto& wheel : CarWheels) drop(wheel);
  for (auto& wheel : CarAntWheels) drop(wheel);
  drop(CarBody);
  drop(CarSuspension);
}

// ---- loading ----

void KartDynamicBase::AddToSolidRenderer(const SceneObject& object, std::string_view effectPrefix) {
  // The prefix decides what is left out: a renderer named "Effect_Ring" is skipped with "Effect_",
  // but counted with "Effect_Light".
  for (Renderer* renderer : object.GetComponentsInChildren<Renderer>())
    if (!renderer->Name().starts_with(effectPrefix)) allSolidRenderer.push_back(renderer);
}

void KartDynamicBase::ReplaceSolidRenderers(const Renderers& parts, Renderer& whole) {
  std::erase_if(allSolidRenderer, [&](const auto& part) { return std::ranges::find(parts, part) != parts.end(); });
  // The joined renderer is added even if none of the parts was in the list.
  allSolidRenderer.emplace_back(&whole);
}

SceneObject* KartDynamicBase::Make(const std::string& path, const std::string& name) {
  SceneObject* source = InGameResManager::LoadPrefab(path);
  if (!source) return nullptr;
  SceneObject* made = Instantiate(*source, &GetTransform());
  // The name must be exactly the one asked for: LoadResources and LoadRole compare it to tell
  // whether the right part is already there.
  made->name = name;
  return made;
}
SceneObject* KartDynamicBase::Load(const std::string& path, const std::string& name, std::string_view effectPrefix) {
  SceneObject* made = Make(path, name);
  if (made) AddToSolidRenderer(*made, effectPrefix);
  return made;
}

bool KartDynamicBase::LoadResources(bool loadRole) {
  const std::string folder = ResourcesFolder(), automatic = loadInGamePrefab ? "InGame/" : "Display/";
  // These four are required; a hat may be missing. Checking here means that nothing is loaded for
  // a kart that can't be completed.
  if (bodyName.empty() || suspensionName.empty() || wheelName.empty() || roleName.empty()) return false;
  if (antWheelName.empty()) antWheelName = "Wh_Ant";
  // After Clear there is no body to compare. The name matters when LoadResources runs by itself: a
  // body that already fits is kept.
  if (!CarBody || CarBody->name != bodyName) {
    CarBody = Load((useAutoPrefab ? "AutoPrefab/Kart" + automatic : folder) + bodyName, bodyName, "Effect");
    if (!CarBody) return false;
  }
  // Numbered templates are chosen by skin already, so only the others need their materials
  // replaced.
  if (!useAutoPrefab) ReplaceMatOfModel(ItemType::Kart, *CarBody);
  if (!CarSuspension || CarSuspension->name != suspensionName) {
    CarSuspension = Load(folder + suspensionName, suspensionName, "Effect");
    if (!CarSuspension) return false;
  }
  bool hasWheels = std::any_of(CarWheels.begin(), CarWheels.end(), [](auto& wheel) { return bool(wheel); });
  // Wheels are loaded when the type has changed or none is left. With type 4 and an old type of 0
  // they are loaded; after LoadConfig both are 4, and only missing wheels cause it.
  if ((wheelConfigType != wheelConfigTypeOld || !hasWheels) && !LoadWheels()) return false;
  return !loadRole || LoadRole();
}

void KartDynamicBase::PutOnLayer(int layer) {
  auto put = [&](SceneObject* part) {
    if (part) part->SetLayerRecursively(layer);
  };
  // Every part is handled by itself, because this can run before UpdateDisplay hangs the parts
  // below one another.
  for (auto* parts : {&CarWheels, &CarAntWheels})
    for (auto& wheel : *parts) put(wheel);
  for (SceneObject* part : {CarBody.Get(), CarSuspension.Get(), Role.Get()}) put(part);
}

// Which wheels a part has places for, directly below it.
static PerWheel<bool> PlacesIn(const Transform& part, const std::string& kind) {
  PerWheel<bool> mask{};
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) mask[wheel] = part.Find(kind + KartDynamicBase::kWheelEnds[wheel]);
  return mask;
}
void KartDynamicBase::GenerateCarWheelMask(const Transform& suspension) {
  CarWheelMask = PlacesIn(suspension, "Wheel");
}
void KartDynamicBase::GenerateAntWheelMask(const Transform& body) { AntWheelMask = PlacesIn(body, "AntWheel"); }

bool KartDynamicBase::LoadWheels() {
  const std::string folder = ResourcesFolder();
  // Emptied first, so that a place which this suspension lacks holds no wheel from an earlier one.
  CarWheels = CarAntWheels = {};
  GenerateCarWheelMask(CarSuspension->GetTransform());
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) {
    if (!CarWheelMask[wheel]) continue;
    // The position goes into the name. A suspension with places LF, RF and CB gets three wheels,
    // whose names end in 0, 2 and 6.
    CarWheels[wheel] = Load(folder + wheelName, wheelName + std::to_string(wheel), "Effect_");
    if (!CarWheels[wheel]) return false;
  }
  if (!MakesAntWheels()) return true;
  // A missing template for these only leaves the place empty, whereas a missing rolling wheel
  // above fails the whole kart.
  GenerateAntWheelMask(CarBody->GetTransform());
  // Their rings are solid, too, though named like effects: that keeps them out of the mesh into which a kart is joined.
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel)
    if (AntWheelMask[wheel])
      CarAntWheels[wheel] = Load(folder + antWheelName, antWheelName + std::to_string(wheel), "Effect_Light");
  return true;
}

bool KartDynamicBase::LoadRole() {
  if (!Role || Role->name != roleName) {
    std::string folder =
        useAutoPrefab ? loadInGamePrefab ? "AutoPrefab/RoleInGame/" : "AutoPrefab/RoleDisplay/" : ResourcesFolder();
    Role = Make(folder + roleName, roleName);
    if (!Role) return false;
    // The hat comes before the renderers are counted, because LoadHat destroys what the template
    // carries on the hat's mount. Counted earlier, those renderers would be left in the list.
    LoadHat();
    AddToSolidRenderer(*Role, "Effect_");  // with his hat, and the hair that this shows
  }
  ReplaceMatOfModel(ItemType::Role, *Role);
  return true;
}

void KartDynamicBase::LoadHat() {
  // Reset before the early returns, so a driver without a mount or a hat doesn't keep the lift of
  // the last hat.
  nameLift = 0;
  auto* mounts = Role->GetComponent<RoleMountPoint>();
  if (!mounts || !mounts->hat_mount_point) return;
  // The loop below empties the mount and ends only because DestroyNow lowers the child count at
  // once. It runs before the hat id is tested, so a driver without a hat ends up with a bare
  // mount.
  Transform& head = mounts->hat_mount_point->GetTransform();
  while (head.ChildCount() > 0) DestroyNow(&head.Child(head.ChildCount() - 1)->Owner());
  if (hatId <= 0 || hatName.empty()) return;
  std::string folder =
      useAutoPrefab ? loadInGamePrefab ? "AutoPrefab/HatInGame/" : "AutoPrefab/HatDisplay/" : ResourcesFolder();
  SceneObject* source = InGameResManager::LoadPrefab(folder + hatName);
  if (!source) return;
  // A hat's template has its place relative to the driver: it is made below him, and only then moved to his head.
  SceneObject* hat = Instantiate(*source, &Role->GetTransform());
  // Measured while the hat still hangs directly below the driver, as its template expects; the
  // next line changes its parent.
  nameLift = NameLift(hat);
  hat->GetTransform().SetParent(&head);
  HideOrShowByHatCfg(*Role, hatId);
  if (!useAutoPrefab) ReplaceMatOfModel(ItemType::Hat, *hat);
}

// ---- placing ----

static void PutBelow(Transform& node, Transform& parent, Vector3 position = {}, Vector3 scale = kOne) {
  // All three local values are set after the change of parent, so whatever place the node had
  // before is lost. Callers who want to keep a scale must pass it in.
  node.SetParent(&parent, false);
  node.SetLocalPosition(position);
  node.SetLocalRotation({});
  node.SetLocalScale(scale);
}

static Transform* NewNode(const char* name, Transform& parent, Vector3 position = {}) {
  SceneObject* node = SceneObject::Create(name, &parent);
  PutBelow(node->GetTransform(), parent, position);
  return &node->GetTransform();
}

// The node and all active ones below it, also while the whole kart is hidden.
static std::vector<Transform*> ActiveNodes(Transform& node) {
  // The first node is taken without a test; an inactive child is left out with everything below
  // it. Parents come before their children, which settles which of two equal names is the last.
  std::vector<Transform*> found{&node};
  for (Transform* child : node.Children()) {
    if (!child->Owner().ActiveSelf()) continue;
    auto below = ActiveNodes(*child);
    found.insert(found.end(), below.begin(), below.end());
  }
  return found;
}

static void FindMounts(const std::vector<Transform*>& nodes, std::string_view kind, PerWheel<Ref<Transform>>& mounts) {
  for (Transform* node : nodes) {
    std::string_view name = node->Name();
    if (!name.starts_with(kind)) continue;
    // The rest of the name must match completely: "WheelLF" leaves "LF" and is found, while
    // "WheelRotRoot" leaves "RotRoot" and fits no wheel. "AntWheelLF" doesn't begin with "Wheel",
    // so the two kinds stay apart.
    for (size_t wheel = 0; wheel < WP_NUM; ++wheel)
      if (name.substr(kind.size()) == KartDynamicBase::kWheelEnds[wheel]) mounts[wheel] = node;
  }
}
void KartDynamicBase::AssignWheelAndDir(const std::vector<Transform*>& allTrans) {
  FindMounts(allTrans, "Wheel", WheelRoot);
  FindMounts(allTrans, "Dir", Dirs);
}
void KartDynamicBase::AssignAntWheel(const std::vector<Transform*>& allTrans) {
  FindMounts(allTrans, "AntWheel", AntWheelRoot);
}

void KartDynamicBase::UpdateDisplay(bool loadRole) {
  Clear(loadRole);
  if (!LoadResources(loadRole)) return;
  // A scale of 0.3 becomes 0.5. The result is written back, so GetWheelRadius works with the scale
  // that is really applied.
  KartGlobalScale = std::max(KartGlobalScale, 0.5f);
  GetTransform().SetLocalScale(kOne * KartGlobalScale);
  suspensionPos = {0, wheelRadius * wheelScale, 0};
  // Mounts of the former suspension must not survive where the new one has none.
  WheelRoot = WheelRotRoot = WheelNoRotRoot = Dirs = AntWheelRoot = {};
  Transform& frame = CarSuspension->GetTransform();
  // At this point neither the body nor the wheels hang below the suspension, so only its own nodes
  // are searched.
  AssignWheelAndDir(ActiveNodes(frame));
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel)
    if (WheelRoot[wheel]) WheelRotRoot[wheel] = NewNode("WheelRotRoot", *WheelRoot[wheel]);
  // With a radius of 0.3 and a scale of 1.2, the axle belongs at 0.36. If the front mount sits at
  // 0.1 in the suspension, the suspension goes to 0.26.
  suspensionPos.y -= GetFrontWheelY();  // so that the wheels stand on the ground
  PutBelow(frame, GetTransform(), suspensionPos);
  // The body goes before the wheels, because it finds the mounts for the hover wheels, and before
  // the driver, because it finds his seat.
  PlaceBody();
  PlaceWheels();
  MakeEffectAnchors();
  if (loadRole) SeatDriver();
  if (Transform* middle = putColZero ? CarBody->GetTransform().Find("bodyCol") : nullptr) {
    // For a body at height 0.2 with its collider's node 0.3 above that, the suspension moves to
    // -0.5, which brings the node to the root. This has to follow PlaceWheels, which works out the
    // wheels' sizes from the earlier height.
    suspensionPos = -(CarBody->GetTransform().LocalPosition() + middle->LocalPosition());
    frame.SetLocalPosition(suspensionPos);
  }
  MakeAntenna();
}

void KartDynamicBase::MakeAntenna() {
  auto* root = CarBody->GetComponentInChildren<SpringRod>(true);
  auto row = root ? Tables().DecoAerialCfg.GetRzDecoAerialUnitCfg(aerialId) : nullptr;
  // The aerial is optional: a body without a SpringRod, an id without a row or a row without both
  // templates simply gets none.
  if (!row || row->_headPrefab.empty() || row->_rodPrefab.empty()) return;
  root->CreateArt("Tianxian/" + row->_headPrefab, "Tianxian/" + row->_rodPrefab);
  root->SetStartOffset();
  // Only after CreateArt are there renderers of the aerial to count.
  AddToSolidRenderer(root->Owner());
}

void KartDynamicBase::PlaceBody() {
  Transform& body = CarBody->GetTransform();
  PutBelow(body, CarSuspension->GetTransform(), {0, bodyOffset, bodyOffsetZ});
  RoleMountObj = body.Find("RoleMount");
  rotSteerWheel = body.Find("RotSteerRoot/RotSteerWheel");
  EquipEngine = body.Find("UISth/Engine");
  // This is 0.15 above the kart's root, expressed in the suspension's space: with the suspension
  // at 0.26 it is -0.11.
  antWheelTargetPos = 0.15f - suspensionPos.y;
  // The body hangs below the suspension by now, so this search reaches the mounts in both.
  AssignAntWheel(ActiveNodes(CarSuspension->GetTransform()));
}

void KartDynamicBase::PlaceWheels() {
  wheelWidth = 0.1f;
  bool widthFound = false;
  for (size_t i = 0; i < WP_NUM; ++i) {
    float side = IsMirrored(i) ? -1.0f : 1.0f;
    WheelRealScale[i] = 1;
    if (CarWheels[i] && WheelRotRoot[i]) {
      Transform& wheel = CarWheels[i]->GetTransform();
      // A wheel whose axle is higher is made larger, so that all wheels touch the ground.
      float size = wheelRadius > 0 ? std::abs(suspensionPos.y + WheelRoot[i]->LocalPosition().y) / wheelRadius : 1;
      // With a radius of 0.3 and the suspension at 0.26, a mount at 0.1 gives 0.36 / 0.3 = 1.2,
      // and one at 0.16 gives 1.4. GetWheelRadius uses the same factor, so the reported radius
      // matches the model.
      WheelRealScale[i] = size;
      // The negative x scale turns the left-hand model into a right-hand one.
      PutBelow(wheel, *WheelRotRoot[i], {}, {side * size, size, size});
      WheelNoRotRoot[i] = wheel.Find("NoRot");
      // The first wheel with a "width" node sets the width for the whole kart; without one it
      // stays 0.1.
      if (Transform* width = widthFound ? nullptr : wheel.Find("width")) {
        wheelWidth = std::abs(width->LocalPosition().x);
        widthFound = true;
      }
    }
    if (CarAntWheels[i] && AntWheelRoot[i])
      PutBelow(CarAntWheels[i]->GetTransform(), *AntWheelRoot[i], {}, {side, 1, 1});
  }
}

// Makes the nodes where smoke, sparks and tyre prints begin: beside the back wheels, or beside the middle
// one where it is the only one.
void KartDynamicBase::MakeEffectAnchors() {
  Transform &frame = CarSuspension->GetTransform(), &body = CarBody->GetTransform();
  float radius = wheelRadius * wheelScale;
  struct Side {
    size_t wheel;
    float sign;
    const char *effect, *speedUp, *print, *antEffect;
    Ref<SceneObject> KartDynamicBase::*speedUpNode;
    Ref<Transform> KartDynamicBase::*printNode;
  };
  static constexpr Side sides[] = {
      {WP_LB, -1, "WheelEffectLeft", "WheelSpeedUpLeft", "TyrePrintLeft", "AntWheelEffectLeft",
       &KartDynamicBase::WheelSpeedUpLeft, &KartDynamicBase::tyrePrintLeftTrans},
      {WP_RB, 1, "WheelEffectRight", "WheelSpeedUpRight", "TyrePrintRight", "AntWheelEffectRight",
       &KartDynamicBase::WheelSpeedUpRight, &KartDynamicBase::tyrePrintRightTrans}};
  for (const Side& side : sides) {
    if (Transform* mount = WheelRoot[side.wheel] ? WheelRoot[side.wheel] : WheelRoot[WP_CB]) {
      Vector3 at = mount->LocalPosition();
      // The point lies on the ground at the wheel's outer side: a left mount at x -0.5 with a
      // width of 0.1 gives -0.6. It hangs below the suspension and so doesn't follow the wheel's
      // springing, unlike the speed-up node, which hangs below the mount.
      NewNode(side.effect, frame, {at.x + side.sign * wheelWidth, at.y - radius, at.z});
      this->*side.speedUpNode = &NewNode(side.speedUp, *mount)->Owner();
      this->*side.printNode = NewNode(side.print, frame, {at.x, at.y - 0.2f * radius, at.z + 0.5f * radius});
    }
    // A local position counts from the mount's own parent, so this fits mounts directly below the
    // body, where GenerateAntWheelMask looks for them, too.
    if (Transform* mount = AntWheelRoot[side.wheel] ? AntWheelRoot[side.wheel] : AntWheelRoot[WP_CB])
      NewNode(side.antEffect, body, mount->LocalPosition());
  }
}

void KartDynamicBase::SeatDriver() {
  if (!Role) return;
  // A body without a seat hides the driver instead of leaving him at the root.
  Role->SetActive(RoleMountObj);
  // His present scale is handed back in, since PutBelow would otherwise set it to 1.
  if (RoleMountObj) PutBelow(Role->GetTransform(), *RoleMountObj, roleAnimOffset, Role->GetTransform().LocalScale());
}

// ---- driving the parts ----

void KartDynamicBase::Update() {
  // The flag is cleared before the build, so one request builds once.
  if (std::exchange(UpdateOnce, false)) UpdateDisplay(true);
  if (bodySinAnim && CarBody)
    CarBody->GetTransform().SetLocalPosition({0, bodyOffset + 0.0025f * std::sin(20 * kPi * Time::time), bodyOffsetZ});
}

void KartDynamicBase::SetWheelTransform(int which, float suspension, float angle, float rot, float origin_y) {
  if (which < 0 || which >= WP_NUM) return;
  auto wheel = static_cast<size_t>(which);
  if (Transform* mount = WheelRoot[wheel]) {
    Vector3 at = mount->LocalPosition();
    // The height is set, not added: an origin of 0.1 and a suspension of 0.03 give 0.07, however
    // often this is called.
    mount->SetLocalPosition({at.x, origin_y - suspension, at.z});
  }
  if (WheelRotRoot[wheel]) WheelRotRoot[wheel]->SetLocalEulerAngles({rot, angle, 0});
  // This node sits inside the rolling wheel. Turning it back by the same angle cancels the
  // rolling, so its parts steer with the wheel but stay upright.
  if (WheelNoRotRoot[wheel]) WheelNoRotRoot[wheel]->SetLocalEulerAngles({-rot, 0, 0});
}

float KartDynamicBase::GetWheelRadius(int which) const {
  // An index out of range, or a kart without a suspension, gets the general wheel scale in place
  // of the wheel's own.
  bool known = which >= 0 && which < WP_NUM && CarSuspension;
  return wheelRadius * KartGlobalScale * (known ? WheelRealScale[static_cast<size_t>(which)] : wheelScale);
}

BoxCollider* KartDynamicBase::GetBodyCollider() const {
  Transform* node = CarBody ? CarBody->GetTransform().Find("bodyCol") : nullptr;
  return node ? node->GetComponent<BoxCollider>() : nullptr;
}

float KartDynamicBase::GetHeadHeight() const {
  auto role = Tables().KartRoleCfg.GetRzKartRoleUnitCfg(roleId);
  return role ? role->_headHeight : 0.6f;
}

Vector3 KartDynamicBase::GetHeadPos() const {
  // Without a seat, the answer is the position of the kart itself, with no height added.
  return RoleMountObj ? RoleMountObj->TransformPoint({0, GetHeadHeight(), 0}) : GetTransform().Position();
}

float KartDynamicBase::GetFrontWheelY() const {
  for (size_t wheel : {WP_LF, WP_CF, WP_RF})
    if (WheelRoot[wheel]) return WheelRoot[wheel]->LocalPosition().y;
  // Zero means no front mount; UpdateDisplay then raises the suspension by the full wheel radius.
  return 0;
}

SceneObject* KartDynamicBase::GetFrontCarWheel() const {
  for (size_t wheel : {WP_LF, WP_CF, WP_RF})
    if (CarWheels[wheel]) return CarWheels[wheel];
  return nullptr;
}

// ---- skins and hats ----

bool KartDynamicBase::ReplaceMatOfModel(ItemType type, SceneObject& root) {
  const int id = type == ItemType::Role ? roleSkinId : type == ItemType::Hat ? hatId : kartSkinId;
  auto* find = type == ItemType::Role  ? &ConfigHelper::GetRoleSkinReplaceMat
               : type == ItemType::Hat ? &ConfigHelper::GetHatReplaceMat
                                       : &ConfigHelper::GetKartSkinReplaceMat;
  // Ids below 1 mean no skin or hat, and nothing is looked up. The "_G" at the end of the root's
  // name tells the lookup which kind of model it is, so the root must carry its template's name.
  auto replacements = id >= 1 ? find(id, root.name.ends_with("_G")) : std::nullopt;
  if (!replacements || replacements->empty()) return false;
  for (auto& [node, material] : *replacements) RecursiveSetMaterial(type, root.GetTransform(), node, material);
  // True says that replacements were listed, not that a node or a material was found for them.
  return true;
}

void KartDynamicBase::RecursiveSetMaterial(ItemType type, Transform& node, const std::string& goName,
                                           const std::string& matName) {
  const std::string& folder = type == ItemType::Role  ? roleMatReplaceFolder
                              : type == ItemType::Hat ? roleHatMatReplaceFolder
                                                      : kartMatReplaceFolder;
  GameObjectUtils::ForeachTransform(node, [&](Transform& at) {
    auto* renderer = at.Name() == goName ? at.GetComponent<Renderer>() : nullptr;
    Material* found = renderer ? InGameResManager::LoadMaterial(folder + matName) : nullptr;
    // Every slot gets the same material: a renderer with three slots gets it three times, one with
    // none gets it once. If the material can't be loaded, the renderer stays as it was.
    if (found) renderer->sharedMaterials.assign(std::max<size_t>(renderer->sharedMaterials.size(), 1), found);
    return false;
  });
}

static void SetNodesActive(Transform& node, const std::string& end, bool active) {
  // A match ends the search in this branch, so nodes below it keep their own state. The name
  // "long" becomes "_long" and fits "Hair_long".
  if (node.Name().ends_with(end)) return node.Owner().SetActive(active);
  for (Transform* child : node.Children()) SetNodesActive(*child, end, active);
}
void KartDynamicBase::RecursiveHideTransform(Transform& node, const std::string& name) {
  SetNodesActive(node, "_" + name, false);
}
void KartDynamicBase::RecursiveShowTransform(Transform& node, const std::string& name) {
  SetNodesActive(node, "_" + name, true);
}

void KartDynamicBase::HideOrShowByHatCfg(SceneObject& role, int hat) {
  auto [hidden, shown] = ConfigHelper::GetRoleHatCfg(hat);
  // Hiding goes first, so a node that is named in both lists ends up switched on.
  if (hidden)
    for (const std::string& name : *hidden) RecursiveHideTransform(role.GetTransform(), name);
  if (shown)
    for (const std::string& name : *shown) RecursiveShowTransform(role.GetTransform(), name);
}

using ActiveByPath = std::map<std::string, bool>;
// Shared by all karts and keyed by the template's name; entries are added but not removed here.
static std::map<std::string, ActiveByPath> prefabActiveRecord;

static void RecordBelow(const Transform& node, const std::string& path, ActiveByPath& record) {
  for (const Transform* child : node.Children()) {
    // Paths start below the root, as in "Body/Lamp", and the root's own state is not recorded.
    // Siblings with the same name share one path, and the last one's state remains.
    record[path + child->Name()] = child->Owner().ActiveSelf();
    RecordBelow(*child, path + child->Name() + "/", record);
  }
}

void KartDynamicBase::RecordPrefab(SceneObject* go) {
  if (!go) return;
  // Only the first call for a name records anything, so it must come before nodes are switched.
  auto [record, isNew] = prefabActiveRecord.try_emplace(go->name);
  if (isNew) RecordBelow(go->GetTransform(), "", record->second);
}

void KartDynamicBase::ResetPrefabActiveState(SceneObject& go, const std::string& keyName) {
  auto record = prefabActiveRecord.find(keyName);
  if (record == prefabActiveRecord.end()) return;
  // Nodes that this object lacks are skipped, and nodes without a record keep their state.
  for (auto& [path, active] : record->second)
    if (Transform* node = go.GetTransform().Find(path)) node->Owner().SetActive(active);
}

static void DescribeKartDynamicBase() {
  using K = KartDynamicBase;
  Describe<K>("KartDynamicBase", "Component")
      .Field("UpdateOnce", &K::UpdateOnce)
      .Field("KartGlobalScale", &K::KartGlobalScale)
      .Field("wheelName", &K::wheelName)
      .Field("realWheelNum", &K::realWheelNum)
      .Field("wheelConfigType", &K::wheelConfigType)
      .Field("wheelRadius", &K::wheelRadius)
      .Field("wheelWidth", &K::wheelWidth)
      .Field("wheelScale", &K::wheelScale)
      .Field("suspensionName", &K::suspensionName)
      .Field("bodyName", &K::bodyName)
      .Field("bodyOffset", &K::bodyOffset)
      .Field("bodyOffsetZ", &K::bodyOffsetZ)
      .Field("roleName", &K::roleName)
      .Field("roleAnimName", &K::roleAnimName)
      .Field("roleAnimOffset", &K::roleAnimOffset)
      .Field("roleResName", &K::roleResName)
      .Field("EngineSoundRes", &K::EngineSoundRes)
      .Field("hatName", &K::hatName)
      .Field("EquipEngine", &K::EquipEngine)
      .Field("bodySinAnim", &K::bodySinAnim)
      .Field("kartMatReplaceFolder", &K::kartMatReplaceFolder)
      .Field("roleMatReplaceFolder", &K::roleMatReplaceFolder)
      .Field("roleHatMatReplaceFolder", &K::roleHatMatReplaceFolder)
      .Property("RoleID", &K::RoleID)
      .Property("KartID", &K::KartID)
      .Property("WheelID", &K::WheelID)
      .Property("AllSolidRenderer", &K::AllSolidRenderer)
      .ReadOnly("CamRot", &K::camRot)
      .ReadOnly("CamOffsetZ", &K::camOffsetZ)
      .ReadOnly("CamOffsetY", &K::camOffsetY)
      .Operation("Start", &K::Start)
      .Operation("Update", &K::Update)
      .Operation("LoadConfig", &K::LoadConfig)
      .Operation("ResourcesFolder", &K::ResourcesFolder)
      .Operation(
          "AddToSolidRenderer",
          +[](K& kart, SceneObject* object) {
            // The method takes a reference, so an empty object has to be caught here. The call
            // uses the default prefix, "Effect".
            if (object) kart.AddToSolidRenderer(*object);
          })
      .Operation("Clear", &K::Clear)
      .Operation("LoadResources", &K::LoadResources)
      .Operation("UpdateDisplay", &K::UpdateDisplay)
      .Operation("TryUpdateKart", &K::TryUpdateKart)
      .Operation("SetData", static_cast<void (K::*)(const RzPlayerData&)>(&K::SetData))
      .Operation("SetData", static_cast<void (K::*)(int, int, int)>(&K::SetData))
      .Operation("GetWheelRadius", &K::GetWheelRadius)
      .Operation("GetBodyCollider", &K::GetBodyCollider)
      .Operation("GetHeadHeight", &K::GetHeadHeight)
      .Operation("GetHeadPos", &K::GetHeadPos)
      .Operation("SetWheelTransform", &K::SetWheelTransform);
}
static const Description kartDynamicBaseType(&DescribeKartDynamicBase);
