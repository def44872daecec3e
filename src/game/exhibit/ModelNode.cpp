/*
 * Loads models by name and hangs them in a tree of nodes. A request goes through Load and ends in
 * OnLoadOK or OnMissing, unless it is out of date by then; SetObjInstance enters OnLoadOK
 * directly. There the copy is made, the subclass hooks run before and after AttachToParent, and
 * the exhibit is told last. ModelName is what is wanted and ModelObj what is there, so IsLoadOK
 * compares the two. The links of the tree are raw pointers, which SetParent and the destructor
 * keep in step on both sides.
 */
#include "exhibit/ModelNode.h"

#include <stdexcept>

#include "engine/Types.h"
#include "exhibit/KartExhibit.h"
#include "resource/InGameResManager.h"

using namespace engine;

ModelNode::ModelNode(KartExhibit* exhibit) : ExhibitRoot(exhibit) {}

ModelNode::~ModelNode() {
  if (parent_) std::erase(parent_->children_, this);
  for (ModelNode* child : children_) child->parent_ = nullptr;
}

void ModelNode::SetParent(ModelNode* parent) {
  // The walk comes before any change, so a refused call leaves the tree as it was. A null parent
  // skips it and only detaches the node.
  for (const ModelNode* above = parent; above; above = above->parent_)
    if (above == this) throw std::logic_error("a part of an exhibit cannot carry itself");
  if (parent_) std::erase(parent_->children_, this);
  parent_ = parent;
  if (parent_) parent_->children_.push_back(this);
  AttachToParent();
}

void ModelNode::PutOnLayer(SceneObject* model, int layer) {
  if (model && layer >= -1) model->SetLayerRecursively(layer == -1 ? kLayerMainPlayer : layer);
}
void ModelNode::SetLayer(int layer) {
  layer_ = layer;
  ResetLayer();
}

Transform* ModelNode::Home() const { return ExhibitRoot ? &ExhibitRoot->GetTransform() : nullptr; }
void ModelNode::TellExhibit() const {
  if (ExhibitRoot) ExhibitRoot->OnLoadOK();
}

// ---- loading ----

void ModelNode::Load(const std::string& folder, const std::string& name) {
  IsLoading = true;
  Load(folder, name, [this, name](SceneObject* source) {
    // If A is asked for and then B, ModelName is already B when A arrives, and A is ignored.
    // Remove clears IsLoading, which turns away a late answer in the same way.
    if (!IsLoading || name != ModelName) return;
    source ? OnLoadOK(*source) : OnMissing();
  });
}

void ModelNode::Load(const std::string& folder, const std::string& name, Arrived arrived) {
  InGameResManager::LoadPrefab(folder + "/" + name, [self = weak_from_this(), arrived](Object* found) {
    // The lock keeps the node alive while `arrived` runs; the other Load relies on that when it
    // captures `this`. A node that no shared_ptr owns gets no answer.
    auto node = self.lock();
    bool isShown = node && !node->dropped_ && (node->ExhibitRoot || !node->ExhibitRoot.Identity());
    if (isShown && arrived) arrived(dynamic_cast<SceneObject*>(found));
  });
}

void ModelNode::SetObjInstance(Needed<SceneObject> source) {
  ModelName = source->name;
  OnLoadOK(*source);
}

void ModelNode::OnLoadOK(SceneObject& source) {
  Ref<SceneObject> old = ModelObj;
  // Below the exhibit: a model that has to wait for its place is not left over when the exhibit goes.
  ModelObj = Instantiate(source, Home());
  ModelObj->name = *ModelName;
  const Transform& place = ModelObj->GetTransform();
  // Read before AttachToParent, because ResetTransform puts these values back each time the model
  // gets a place.
  initPosition_ = place.LocalPosition();
  initScale_ = place.LocalScale();
  initRotation_ = place.LocalRotation();
  IsLoading = false;
  OnInstance();
  AttachToParent();
  FinishAttachWhenCreate();
  if (old) old->SetActive(false);  // one does not see both in this frame
  // Destroyed only after FinishAttachWhenCreate, where a subclass can move what hung on the old
  // model, as Role does with its hat.
  Destroy(old);
  TellExhibit();
}

void ModelNode::OnMissing() {
  IsLoading = false;
  ModelName.reset();
  // Falls back to the model still shown, or to no name at all. ModelNode::IsLoadOK is true either
  // way, so a missing template does not hold up the exhibit.
  if (ModelObj) ModelName = ModelObj->name;
  TellExhibit();
}

void ModelNode::Remove() {
  ModelName.reset();
  Destroy(std::exchange(ModelObj, nullptr));
  if (std::exchange(IsLoading, false)) TellExhibit();
}

void ModelNode::Drop() {
  dropped_ = true;
  // Cleared before Remove, which would otherwise tell the exhibit about a load that has ended.
  IsLoading = false;
  Remove();
  for (ModelNode* child : children_) child->Drop();
}

bool ModelNode::IsLoadOK() const { return !ModelName || (ModelObj && ModelObj->name == ModelName); }

// ---- placing ----

void ModelNode::AttachToParent() {
  if (!ModelObj) return;
  Transform* mount = GetMountTransform();
  // Without a place it waits at the exhibit: the model that it hung on may be about to go.
  ModelObj->GetTransform().SetParent(mount ? mount : Home(), false);
  if (mount) ResetTransform();
}

void ModelNode::ResetTransform() {
  if (!ModelObj) return;
  Transform& place = ModelObj->GetTransform();
  place.SetLocalPosition(initPosition_);
  place.SetLocalScale(initScale_);
  place.SetLocalRotation(initRotation_);
}

static void DescribeModelNode() {
  using N = ModelNode;
  Describe<N>("ModelNode")
      .StaticField("Zero", &N::Zero)
      .ReadOnly("ModelName", &N::ModelName)
      .ReadOnly("ModelObj", &N::ModelObj)
      .ReadOnly("ExhibitRoot", &N::ExhibitRoot)
      .ReadOnly("IsLoading", &N::IsLoading)
      .Property("Parent", &N::Parent)
      .Operation("IsLoadOK", &N::IsLoadOK)
      .Operation("SetParent", &N::SetParent)
      .Operation("SetLayer", &N::SetLayer)
      .Operation("Load", static_cast<void (N::*)(const std::string&, const std::string&)>(&N::Load))
      .Operation("Load", static_cast<void (N::*)(const std::string&, const std::string&, N::Arrived)>(&N::Load))
      .Operation("AttachToParent", &N::AttachToParent)
      .Operation("ResetTransform", &N::ResetTransform)
      .Operation("SetObjInstance", &N::SetObjInstance);
}
static const Description modelNodeType(&DescribeModelNode);
