// A kart that is put together out of templates, which the ids of its driver, body and wheels choose: a suspension, a
// body on it, wheels on the suspension's mounts, a driver on the body's seat and a hat on the driver.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "config/ConfigHelper.h"
#include "engine/Collider.h"
#include "engine/Renderer.h"
#include "engine/SceneObject.h"
#include "setup/RzPlayerData.h"
#include "simulation/Contract.h"

// One value for each wheel, by RzWheelPos.
template <class T>
using PerWheel = std::array<T, WP_NUM>;

class KartDynamicBase : public engine::Component {
 public:
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;
  using Renderers = std::vector<engine::Ref<engine::Renderer>>;

  // ---- what to build ----
  int roleId = -1, kartId = -1, wheelId = -1, aerialId = -1;  // -1: unset
  int roleSkinId = 0, hatId = 0, kartSkinId = 0;              // 0: none
  bool useAutoPrefab = false;     // names of templates follow from the ids, not from the tables
  bool loadInGamePrefab = false;  // loads the simpler models that races use
  bool putColZero = false;        // puts the middle of the body's collider at the root
  bool UpdateOnce = false;        // builds the kart anew in the next frame
  bool bodySinAnim = true;        // the running engine shakes the body
  void SetData(const RzPlayerData& data);
  void SetData(int roleId, int kartId, int wheelId);
  // Builds the kart anew. With `loadRole` off, the present driver is kept.
  virtual void TryUpdateKart(bool loadRole);

  // ---- taken from the tables ----
  float camRot = 0, camOffsetZ = 0, camOffsetY = 0, backRotAngX = 0;
  int roleAnimType = 0;  // 1: drives a motorbike
  float KartGlobalScale = 1, wheelRadius = 0, wheelScale = 1, bodyOffset = 0, bodyOffsetZ = 0;
  int realWheelNum = 0, wheelConfigType = 0, wheelConfigTypeOld = 0;
  std::string wheelName, antWheelName, suspensionName, bodyName, roleName, hatName;
  std::string roleAnimName, roleResName, EngineSoundRes;
  std::string kartMatReplaceFolder = "KartSkinMat/", roleMatReplaceFolder = "RoleSkinMat/",
              roleHatMatReplaceFolder = "RoleHatMat/";
  engine::Vector3 roleAnimOffset;

  // ---- the parts ----
  engine::Ref<SceneObject> CarBody, CarSuspension, Role;
  PerWheel<bool> CarWheelMask{}, AntWheelMask{};
  PerWheel<engine::Ref<SceneObject>> CarWheels, CarAntWheels;
  PerWheel<engine::Ref<Transform>> WheelRoot, WheelRotRoot, WheelNoRotRoot, Dirs, AntWheelRoot;
  engine::Ref<Transform> RoleMountObj, rotSteerWheel, EquipEngine, tyrePrintLeftTrans, tyrePrintRightTrans;
  engine::Ref<SceneObject> WheelSpeedUpLeft, WheelSpeedUpRight;
  float wheelWidth = 0.1f;
  float nameLift = 0;  // NameLift of the hat

  int RoleID() const { return roleId; }
  int KartID() const { return kartId; }
  int WheelID() const { return wheelId; }
  // Everything that is drawn of the kart, except its effects.
  const Renderers& AllSolidRenderer() const { return allSolidRenderer; }
  void AddToSolidRenderer(const SceneObject& object, std::string_view effectPrefix = "Effect");
  // From now on one renderer stands for these.
  void ReplaceSolidRenderers(const Renderers& parts, engine::Renderer& whole);
  float GetWheelRadius(int which) const;
  engine::BoxCollider* GetBodyCollider() const;
  float GetHeadHeight() const;
  engine::Vector3 GetHeadPos() const;
  float GetFrontWheelY() const;
  SceneObject* GetFrontCarWheel() const;
  // Heights in metres, angles in degrees.
  void SetWheelTransform(int which, float suspension, float angle, float rot, float origin_y);

  // ---- finding the wheels' places ----
  void GenerateCarWheelMask(const Transform& suspension);
  void GenerateAntWheelMask(const Transform& body);
  // Of two nodes with the same name, the last one counts.
  void AssignWheelAndDir(const std::vector<Transform*>& allTrans);
  void AssignAntWheel(const std::vector<Transform*>& allTrans);
  // Whether it gets wheels for roads on which karts hover.
  virtual bool MakesAntWheels() const { return true; }

  // ---- skins and hats ----
  bool ReplaceMatOfModel(ItemType type, SceneObject& root);
  static void HideOrShowByHatCfg(SceneObject& role, int hatId);
  // These look through all nodes from this one down. Hats name the ends of nodes' names, without the "_" before them.
  void RecursiveSetMaterial(ItemType type, Transform& node, const std::string& goName, const std::string& matName);
  static void RecursiveHideTransform(Transform& node, const std::string& name);
  static void RecursiveShowTransform(Transform& node, const std::string& name);
  // RecordPrefab remembers which nodes of a template are active, once for each name; ResetPrefabActiveState
  // restores them.
  static void RecordPrefab(SceneObject* go);
  static void ResetPrefabActiveState(SceneObject& go, const std::string& keyName);

  virtual std::string ResourcesFolder() const { return {}; }
  virtual void Clear(bool loadRole);
  virtual bool LoadResources(bool loadRole);
  virtual void UpdateDisplay(bool loadRole);
  void LoadConfig() { wheelConfigTypeOld = wheelConfigType; }

  void Start() override { UpdateOnce = false; }
  void Update() override;

  // How the names of the wheels' nodes end, as in "WheelLF", "DirLF" and "AntWheelLF".
  static constexpr PerWheel<const char*> kWheelEnds{"LF", "CF", "RF", "LC", "RC", "LB", "CB", "RB"};
  // The model of a wheel is made for the left side, and mirrored for all others.
  static constexpr bool IsMirrored(size_t wheel) { return wheel != WP_LF && wheel != WP_LC && wheel != WP_LB; }

  // The suspension for a body and wheels of this size; -1: none.
  static int SuspensionIdFor(const RzKartBodyUnitCfg& body, const RzKartWheelUnitCfg& wheel);

 protected:
  // The suspension that joins this body to wheels of this size; none when the tables have none.
  static std::shared_ptr<RzKartSuspensionUnitCfg> SuspensionFor(const RzKartBodyUnitCfg& body,
                                                                const RzKartWheelUnitCfg& wheel);
  void TakeSizes(const RzKartRoleUnitCfg& role, const RzKartBodyUnitCfg& body, const RzKartWheelUnitCfg& wheel,
                 const RzKartSuspensionUnitCfg& suspension);
  void PutOnLayer(int layer);

  engine::Vector3 suspensionPos;
  float antWheelTargetPos = 0;

 private:
  // None when the template is missing. Load also counts the part as solid.
  SceneObject* Make(const std::string& path, const std::string& name);
  SceneObject* Load(const std::string& path, const std::string& name, std::string_view effectPrefix);
  bool LoadWheels();
  bool LoadRole();
  void LoadHat();
  void PlaceBody();
  void PlaceWheels();
  void MakeEffectAnchors();
  void SeatDriver();
  void MakeAntenna();

  PerWheel<float> WheelRealScale{1, 1, 1, 1, 1, 1, 1, 1};
  Renderers allSolidRenderer;
};
