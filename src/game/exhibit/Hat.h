// The hat of an exhibit's driver. Some hats hide parts of him, and show others in their place.
#pragma once

#include <set>

#include "exhibit/ModelNode.h"

class Hat : public ModelNode {
 public:
  // The node on a driver's head that marks where hats belong.
  static constexpr char kPlace[] = "_empty_";

  Hat(bool isHighQuality, KartExhibit* exhibit) : ModelNode(exhibit), IsHighQuality(isHighQuality) {}

  int Id = -1;  // below 1: none
  bool IsHighQuality;
  void SetId(int id);
  // The driver's model is new: nothing is hidden there yet.
  void ResetHideInfo() { hidden_.clear(), shown_.clear(); }

  bool IsLoadOK() const override { return Id < 1 || ModelNode::IsLoadOK(); }
  void AttachToParent() override;
  void ResetTransform() override;

 protected:
  Transform* GetMountTransform() const override;
  void OnMissing() override { Remove(); }

 private:
  void RecoverHideByHat();
  void HideByHat();
  std::set<std::string> hidden_, shown_;  // parts that this hat has changed, by name
};

// Says which hat to try on whom. Its object stays when the scene changes.
class HatSkinTest : public engine::Component {
 public:
  int role_id = 1, skin_id = 1, hat_id = 1;
  void Start() override;
};
