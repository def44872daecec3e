// One kart with its driver in the menus' showroom: the driver alone, or seated in the kart.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Animator.h"
#include "engine/Event.h"
#include "exhibit/Boost.h"
#include "exhibit/ExhibitAnims.h"
#include "kart/KartDynamicBase.h"

// Ids of driver, kart, wheels, aerial, driver skin, hat and kart skin, in the order in which events pass them.
struct ShownParts {
  int role = 0, kart = 0, wheel = 0, aerial = 0, roleSkin = 0, hat = 0, kartSkin = 0;
  bool operator==(const ShownParts&) const = default;
};

// Reads what the player wears when the scene opens. It is beside the main KartShow.
class KartShowInitData : public engine::Component {
 public:
  ShownParts kartInitData;
  bool initDone = false;  // everything was found
  void Awake() override;
  // Reads the scripts' table. False at the first missing part; the parts before it are set.
  static bool ReadEquipment(ShownParts& parts);
};

class KartShow : public KartDynamicBase {
 public:
  static constexpr char DisplayFolder[] = "KartDisplayPrefab/", LowPolyDisplayFolder[] = "KartInGamePrefab/";

  // ---- stored for the next change ----
  int ShowBoostId = 0;
  ShownParts Parts() const { return {roleId, kartId, wheelId, aerialId, roleSkinId, hatId, kartSkinId}; }
  void SetParts(const ShownParts& parts);

  // ---- changes ----
  void HandleChangeRole(int newRoleId, int newRoleSkinId, int newHatId);
  void HandleChangeKart(int newKartId, int newKartSkinId, bool hideRole);
  void HandleChangeWheel(int value, bool hideRole);
  void HandleChangeAll(const std::vector<int>& para);  // in the order of ShownParts
  void HandleChangeAll_Impl(const ShownParts& parts);
  // Shows what is needed for an item of this kind (ItemType): the driver alone, or the kart.
  void LoadModelType(int type);
  // Shows the player's own equipment again.
  void ResetDefKartShow();
  void PerformanceChange(bool loadLowPoly);
  KartShow* ReCover();

  // ---- life ----
  void SetSpecAnimEnable(bool enable) { specEnable = enable; }
  void PlaySelectAnim() { doSelectAnim = 0.1f; }
  void SetAniTrigger(const std::string& strTrigger, const std::string& soundName);
  void OnSetBoostEffect(int id, bool isShow);
  void PlayRoleSoundSelect() {}  // no bank has these words
  // Animations of new parts: a kart drops in; wheels fly out, spin and settle.
  void StartKartBodyAnim();
  void StartWheelAnim();
  void OnChangeKart() { StartKartBodyAnim(); }
  void OnChangeWheel() { StartWheelAnim(); }
  // Make these animations anew, and show one moment of a state. `key` is a wheel's place, `time` in seconds.
  void InitKartBodyAnim() { kartBodyAnim.Init(); }
  void AnimUpdate_KartDropDown(int key, float time) { kartBodyAnim.KartDropDown(key, time); }
  void AnimUpdate_KartSpring(int key, float time) { kartBodyAnim.KartSpring(key, time); }
  void AnimUpdate_KartStop(int key, float time) { kartBodyAnim.KartStop(key, time); }
  void InitWheelAnim() { kartWheelAnim.Init(); }
  void AnimUpdate_Idle(int key, float time) { kartWheelAnim.Idle(key, time); }
  void AnimUpdate_MoveWheel(int key, float time) { kartWheelAnim.MoveWheel(key, time); }
  void AnimUpdate_Idle2(int key, float time) { kartWheelAnim.Idle2(key, time); }
  void AnimUpdate_RotateWheel(int key, float time) { kartWheelAnim.RotateWheel(key, time); }
  void AnimUpdate_StopWheel(int key, float time) { kartWheelAnim.StopWheel(key, time); }
  static void OnLogOut() { hasLogIn = false; }

  SceneObject* SingleRole() const { return singleRole; }
  SceneObject* CarRoleRoot() const { return Role; }
  SceneObject* CarRoot() const { return CarSuspension; }
  SceneObject* RootSingleModel() const { return rootSingleModel; }
  engine::Animator* RoleAnimator();

  std::string ResourcesFolder() const override { return curLoadFolder; }
  bool MakesAntWheels() const override { return false; }
  void Clear(bool loadRole) override;
  void UpdateDisplay(bool loadRole) override;
  void Start() override;
  void OnEnable() override;
  void Update() override;

 private:
  SceneObject* LoadPart(const std::string& name) const;
  SceneObject* LoneRole() const;
  void RemoveLoneRole();
  void ShowLoneRole();
  bool ChangeSkinOfLoneRole();
  bool ChangeHatOfLoneRole();
  void MountHat(SceneObject& driver);
  void SeatRole(bool visible);
  void ShowSeatedRole(bool show);
  void FindSpecialIdles();
  void PlaySpecialIdles();

  void CaptureRest();

  std::string curLoadFolder = DisplayFolder;
  std::string curRolePrefabName;  // the driver shown without a kart
  engine::Ref<engine::Animator> roleAnimator;
  engine::Ref<SceneObject> singleRole, rootSingleModel;

  float nextSpecAnimTimer = 0;  // seconds; 0: stopped
  std::vector<engine::NameHash> dospecAnimTriggers;
  bool specEnable = true;
  float doSelectAnim = 0;  // seconds until the select animation; 0: none

  KartExhibitAnim kartBodyAnim;
  TyreExhibitAnim kartWheelAnim{{0, 1, 0}, false};
  std::shared_ptr<Boost> flames_;

  engine::Connection changes_[4];
  static inline bool hasLogIn = false;
};
