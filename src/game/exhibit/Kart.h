// The kart of an exhibit. Its suspension is the model of this node; on it stand the body, which carries antenna, flames
// and the seated driver, and the wheels.
#pragma once

#include <deque>

#include "exhibit/Boost.h"
#include "exhibit/ExhibitAnims.h"
#include "exhibit/ModelNode.h"
#include "exhibit/Tyre.h"

class Aerial;
class Role;

class KartBody : public ModelNode {
 public:
  explicit KartBody(KartExhibit* exhibit);

  std::shared_ptr<RzKartBodyUnitCfg> Cfg;
  std::shared_ptr<Aerial> AerialNode;
  std::shared_ptr<Boost> BoostNode;
  std::shared_ptr<Role> RoleNode;  // who sits in the kart; none: nobody

  void SetRole(std::shared_ptr<Role> role);
  // The running engine shakes the body.
  void Update();

  bool IsLoadOK() const override;
  void ResetTransform() override;
  void Drop() override;

 protected:
  Transform* GetMountTransform() const override;
  void FinishAttachWhenCreate() override;

 private:
  void Place(float up);
};

// One request: parts that change together. -1: this part stays.
struct KartLoadInfo {
  int KartId = -1, KartSkinId = -1, TyreId = -1, SuspensionId = -1;
  std::shared_ptr<RzKartBodyUnitCfg> KartCfg;
  std::shared_ptr<RzKartWheelUnitCfg> TyreCfg;
  std::shared_ptr<RzKartSuspensionUnitCfg> SuspensionCfg;
  engine::Ref<engine::SceneObject> KartBodyInstance, TyreInstance, SuspensionInstance;  // templates that have arrived
  int waiteLoadCount = 0;
  bool IsStart = false;
};

class Kart : public ModelNode {
 public:
  // The kart hangs below `root`.
  Kart(bool isHighQuality, Transform* root, KartExhibit* exhibit);

  bool IsHighQuality;                                            // false: the simpler models of races
  int KartId = -1, SkinId = -1, TyreId = -1, SuspensionId = -1;  // as last asked for
  bool AutoKartAnim = true, AutoTyreAnim = true;                 // new bodies drop in, new wheels slide in
  bool Visible = true;
  std::shared_ptr<RzKartSuspensionUnitCfg> Cfg;
  std::shared_ptr<KartBody> Body;

  // Requests are carried out one after the other.
  void SetKart(int kartId, int skinId) { SetKartAndTyre(kartId, skinId, TyreId); }
  void SetTyre(int tyreId) { SetKartAndTyre(KartId, SkinId, tyreId); }
  void SetKartAndTyre(int kartId, int skinId, int tyreId);
  // Adds the suspension that the present body and wheels need, if it is another one.
  void AddLoader(std::shared_ptr<KartLoadInfo> info);
  void SetVisible(bool show);
  void Update();

  int GetSuspensionId(int kartId, int tyreId) const;  // -1: the tables have none for the two
  Transform* GetTyreRoot(int index) const;
  Transform* Root() const { return rootTrans_; }
  Tyre& Wheels() { return tyres_; }
  std::shared_ptr<Tyre> TyreNode() { return {shared_from_this(), &tyres_}; }
  void OnAllLoadFinish(std::shared_ptr<KartLoadInfo> info);

  bool IsLoadOK() const override { return loadQueue_.empty() && Body->IsLoadOK(); }
  void AttachToParent() override;
  void Drop() override;

 protected:
  Transform* GetMountTransform() const override { return rootTrans_; }
  void FinishAttachWhenCreate() override;

 private:
  void DoLoad();
  void Start(std::shared_ptr<KartLoadInfo> info);
  void StandOnWheels();

  engine::Ref<Transform> rootTrans_;
  Tyre tyres_{*this};
  PerWheel<engine::Ref<Transform>> tyreRoot_;
  std::deque<std::shared_ptr<KartLoadInfo>> loadQueue_;
  KartExhibitAnim kartAnim_;
  float frontWheelRootPosY_ = 0;
};
