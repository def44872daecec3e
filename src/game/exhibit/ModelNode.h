// A part of an exhibit: it loads its own template, and hangs the model on that of the node above it. A model is
// replaced only when the next one is there.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/SceneObject.h"

class KartExhibit;

class ModelNode : public std::enable_shared_from_this<ModelNode> {
 public:
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;
  using Arrived = std::function<void(SceneObject* source)>;  // none: there is no such template

  static inline engine::Quaternion Zero;

  explicit ModelNode(KartExhibit* exhibit);
  virtual ~ModelNode();
  ModelNode(const ModelNode&) = delete;
  ModelNode& operator=(const ModelNode&) = delete;

  std::optional<std::string> ModelName;  // the template that it wants
  engine::Ref<SceneObject> ModelObj;
  engine::Ref<KartExhibit> ExhibitRoot;  // hears when a model has arrived
  bool IsLoading = false;

  std::shared_ptr<ModelNode> Parent() const { return parent_ ? parent_->shared_from_this() : nullptr; }
  void SetParent(ModelNode* parent);
  // -1 stands for the layer "MainPlayer".
  void SetLayer(int layer);
  void ResetLayer() { PutOnLayer(ModelObj, layer_); }
  static void PutOnLayer(SceneObject* model, int layer);

  // Set ModelName before: what arrives under another name answers an earlier request, and is dropped.
  void Load(const std::string& folder, const std::string& name);
  void Load(const std::string& folder, const std::string& name, Arrived arrived);
  // Shows a copy of a template that somebody else has loaded.
  void SetObjInstance(engine::Needed<SceneObject> source);
  // Ends the models of this node and of all below it. What still loads for them is dropped when it arrives.
  virtual void Drop();

  virtual bool IsLoadOK() const;
  virtual void AttachToParent();
  virtual void ResetTransform();

 protected:
  // Where the model hangs; none: it waits at the exhibit.
  virtual Transform* GetMountTransform() const = 0;
  // The model is new: after it was placed, and before.
  virtual void FinishAttachWhenCreate() {}
  virtual void OnInstance() { ResetLayer(); }
  virtual void OnLoadOK(SceneObject& source);
  // There is no such template: the present model stays.
  virtual void OnMissing();
  // Shows nothing, whatever still loads. The exhibit hears when it need not wait for that any more.
  void Remove();
  void TellExhibit() const;
  ModelNode* parent() const { return parent_; }
  SceneObject* ParentModel() const { return parent_ ? parent_->ModelObj.Get() : nullptr; }
  Transform* Home() const;

  int layer_ = -1;

 private:
  ModelNode* parent_ = nullptr;
  std::vector<ModelNode*> children_;
  bool dropped_ = false;
  engine::Vector3 initPosition_, initScale_ = engine::kOne;
  engine::Quaternion initRotation_;
};
