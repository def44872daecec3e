// A kart with its driver on show, out of parts that load by themselves: for result scenes, lists and scripts. Its
// object's scale belongs to the driver.
#pragma once

#include <memory>
#include <string>

#include "engine/Material.h"
#include "engine/SceneObject.h"
#include "ui/EventTriggerListener.h"

class Kart;
class Role;

class KartExhibit : public engine::Component {
 public:
  ~KartExhibit() override;

  engine::Ref<engine::Material> replaceMat;
  bool IsHighQuality = true;  // false: the simpler models of races; heard when the parts are made
  bool NoUpdate = false;      // stands still
  bool HideAerial = false;
  // Where the driver stands beside his kart, and what he does there, as a trigger of his animator. Without a place he
  // sits in it.
  engine::Ref<engine::Transform> DriverPlace;
  std::string DriverMove = "Stand";
  mygui::Handlers<KartExhibit*> OnLoadAllOK;  // everything that it shows is there

  std::shared_ptr<Kart> KartEntity();
  std::shared_ptr<Role> RoleEntity();

  void SetLayer(int layer);
  void ChangeQuality(bool isDisPlay);
  void DestroyModel();
  void EnableExhibitAnim(bool enableKart, bool enbaleTyre);
  void ShowType(bool showKart, bool showRole);

  // Ids as in the tables; skin and hat 0, and flames -1, stand for none.
  void UpdateAll(int roleId, int kartId, int tyreId, int aerialId, int roleSkinId, int hatId, int kartSkinId,
                 int boostId);
  void UpdateKart(int kartId, int wheelId, int aerialId, int kartSkinId, int boostId);
  void UpdateRole(int roleId, int roleSkinId, int hatId);
  void SetKart(int kartId);
  void SetKartSkin(int kartSkinId);
  void SetTyre(int id);
  void SetAerial(int id);
  void SetBoost(int id);
  void ActiveBoost(bool enable);
  void SetRole(int id);
  void SetRoleSkin(int id);
  void ReloadRole();
  void SetHat(int id);
  void SetAniTrigger(const std::string& strTrigger, const std::string& soundName);
  void ChangeAllMat();

  // Parts call it when one of their models has arrived.
  void OnLoadOK();
  float GetHeadHeight();
  engine::Vector3 GetHeadPos();
  engine::Transform* StandOfDriver() const { return DriverPlace ? DriverPlace.Get() : &GetTransform(); }

  void Update() override;
  void OnDestroy() override;

 private:
  void Init();
  void SeatDriver();
  void UpdateLayer();
  static engine::Routine CheckLoad(engine::Ref<KartExhibit> exhibit);

  std::shared_ptr<Kart> kart_;
  std::shared_ptr<Role> role_;
  int layer_ = -1;
  bool isChecking_ = false;
};
