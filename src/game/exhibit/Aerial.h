// The antenna of an exhibit's kart: a rod, and a head, which is the model of this node. Both hang on the SpringRod of
// the body.
#pragma once

#include "exhibit/ModelNode.h"

class SpringRod;

class Aerial : public ModelNode {
 public:
  using ModelNode::ModelNode;

  int Id = -1;  // below 1: none
  void SetId(int id);

  bool IsLoadOK() const override { return Id < 1 || (!IsLoading && ModelNode::IsLoadOK()); }
  void AttachToParent() override;
  void Drop() override;

 protected:
  Transform* GetMountTransform() const override;
  void OnInstance() override;
  void OnMissing() override { RemoveAll(); }

 private:
  SpringRod* Spring() const;
  void RemoveAll();

  engine::Ref<SceneObject> rodObj_;
};
