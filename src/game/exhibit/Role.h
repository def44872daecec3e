// The driver of an exhibit: he sits in the kart's body, or stands at the exhibit.
#pragma once

#include "exhibit/ModelNode.h"

class Hat;
struct RzKartRoleUnitCfg;

class Role : public ModelNode {
 public:
  Role(bool isHighQuality, KartExhibit* exhibit);

  int Id = -1, SkinId = 0;
  bool IsHighQuality, Visible = true;
  std::shared_ptr<RzKartRoleUnitCfg> Cfg;
  std::shared_ptr<Hat> HatNode;
  std::vector<float> InitW2L = std::vector<float>(16);  // a matrix that scripts may keep here

  void Set(int roleId, int skinId);
  void Reload();
  void SetVisible(bool show);
  // Sitting or standing, whatever he did before.
  void UpdateIdleAnimation();
  // A sound and a move, once the model is there. Both are dropped when he is busy, or when there is no sound.
  void SetAniTrigger(const std::string& trigger, const std::string& soundName);

  bool IsLoadOK() const override;
  void ResetTransform() override;

 protected:
  Transform* GetMountTransform() const override;
  void OnInstance() override;
  void FinishAttachWhenCreate() override;

 private:
  Transform* Stand() const;
  void DoAnim();
  std::string animTrigger_, soundName_;
};
