/*
 * Keeps world placements that are recomputed only when somebody reads them. Setters store local
 * values and mark the subtree as outdated; LocalToWorld then rebuilds the matrices from the
 * nearest current ancestor downwards. Rectangles have an earlier step of the same kind, in which
 * Resolve derives size and local position from the parent's rectangle. World setters convert their
 * value and pass it to the local setters. In the tree, an object is listed by its parent or by the
 * roots of a scene, and SetParent moves it with Detach followed by Attach.
 */
#include "engine/Transform.h"

#include <algorithm>

#include "engine/SceneObject.h"

namespace engine {

// A child can be current only while its parent is, because LocalToWorld asks the parent first. The
// early return relies on that and saves walking the subtree again when several values are set in a
// row. The version rises even then.
void Transform::Changed() {
  ++version_;
  // If this is outdated, everything below it is outdated too.
  if (!worldCurrent_) return;
  worldCurrent_ = false;
  for (Transform* child : children_) child->Changed();
}

const Matrix4& Transform::LocalToWorld() const {
  // Must come first: for a rectangle it writes localPosition_, from which the matrix is built.
  Resolve();
  if (!worldCurrent_) {
    Matrix4 local = Matrix4::TRS(localPosition_, localRotation_, localScale_);
    world_ = parent_ ? parent_->LocalToWorld() * local : local;
    worldCurrent_ = true;
  }
  return world_;
}

// Setting the same value again does not change the version, so that nobody recomputes anything.
void Transform::SetLocalPosition(Vector3 position) {
  if (position == localPosition_) return;
  localPosition_ = position;
  Changed();
}
void Transform::SetLocalRotation(Quaternion rotation) {
  rotation = rotation.Normalized();
  if (rotation == localRotation_) return;
  localRotation_ = rotation;
  Changed();
}
void Transform::SetLocalScale(Vector3 scale) {
  if (scale == localScale_) return;
  localScale_ = scale;
  Changed();
}

// The rotation seen in a mirror, for each axis with a negative scale. Applying it twice gives the rotation back.
static Quaternion Mirrored(Quaternion q, Vector3 scale) {
  // A component flips when the signs of the other two axes differ. With scale (-1, 1, 1), x stays
  // while y and z are negated, so 30 degrees about z become -30. Three negative axes change
  // nothing.
  bool x = scale.x < 0, y = scale.y < 0, z = scale.z < 0;
  return {y != z ? -q.x : q.x, x != z ? -q.y : q.y, x != y ? -q.z : q.z, q.w};
}

// Going up, each ancestor's scale first mirrors what has been gathered so far, then its own
// rotation is applied.
Quaternion Transform::Rotation() const {
  Quaternion rotation = localRotation_;
  for (const Transform* above = parent_; above; above = above->parent_)
    rotation = above->localRotation_ * Mirrored(rotation, above->localScale_);
  return rotation;
}
Vector3 Transform::LossyScale() const { return parent_ ? parent_->LossyScale() * localScale_ : localScale_; }

void Transform::SetPosition(Vector3 position) {
  SetLocalPosition(parent_ ? parent_->InverseTransformPoint(position) : position);
}
// The reverse of Rotation: takes off the parent's rotation, then undoes the mirrors of all
// ancestors at once, since the signs of the lossy scale are the products of theirs.
void Transform::SetRotation(Quaternion rotation) {
  SetLocalRotation(parent_ ? Mirrored(parent_->Rotation().Inverse() * rotation, parent_->LossyScale()) : rotation);
}

void Transform::Translate(Vector3 way, bool inWorld) {
  SetPosition(Position() + (inWorld ? way : TransformDirection(way)));
}
void Transform::Rotate(Vector3 degrees, bool inWorld) {
  Quaternion turn = Quaternion::Euler(degrees);
  if (inWorld)
    SetRotation(turn * Rotation());
  else
    SetLocalRotation(localRotation_ * turn);
}
// Moves the object on a circle and turns it by the same angle. From (3, 0, 0), 180 degrees about
// the y axis through (1, 0, 0) lead to (-1, 0, 0).
void Transform::RotateAround(Vector3 point, Vector3 axis, float degrees) {
  Quaternion turn = Quaternion::AngleAxis(degrees, axis);
  SetPosition(point + turn * (Position() - point));
  SetRotation(turn * Rotation());
}

// True when the object was destroyed and only its memory is left.
static bool HasEnded(SceneObject& object) { return IsDying(&object) && !Ref<SceneObject>(&object); }

// Leaves the object without parent and scene, and marks nothing as outdated; Attach does that.
void Transform::Detach() {
  if (parent_) {
    std::erase(parent_->children_, this);
    parent_ = nullptr;
  } else if (Scene* scene = Owner().scene_) {
    std::erase(scene->roots, &Owner());
    Owner().scene_ = nullptr;
  }
}

void Transform::Attach(Transform* parent) {
  // An object that is put below a destroyed one is destroyed too.
  if (parent && HasEnded(parent->Owner())) parent = nullptr, Destroy(&Owner());
  parent_ = parent;
  if (parent) {
    parent->children_.push_back(this);
  } else if (!Owner().template_) {
    Owner().scene_ = &scenes::Active();
    Owner().scene_->roots.push_back(&Owner());
  }
  ParentRectChanged();
  Changed();
}

void Transform::SetParent(Transform* parent, bool keepWorld) {
  // An object without parent and scene is let through even if the new parent is none too: it still
  // has to become a root.
  if (HasEnded(Owner()) || (parent == parent_ && (parent || Owner().scene_))) return;
  if (parent && (parent == this || parent->IsChildOf(this)))
    throw std::logic_error(Name() + " cannot become its own descendant");
  // Read before Detach, because they are computed through the old parent.
  Vector3 position = Position(), scale = LossyScale();
  Quaternion rotation = Rotation();
  Detach();
  // Has to be settled before Attach, which gives a scene only to parentless objects outside
  // templates.
  bool intoTemplate = parent ? parent->Owner().template_ : false;
  if (intoTemplate != Owner().template_) Owner().SetTemplate(intoTemplate);
  Attach(parent);
  if (keepWorld) {
    SetPosition(position);
    SetRotation(rotation);
    Vector3 above = parent ? parent->LossyScale() : kOne;
    // World scale 2 below a parent scale of 0.5 gives 4. A parent scale of 0 cannot be divided
    // out, so that axis becomes 0 instead of infinite.
    auto part = [](float whole, float by) { return by == 0 ? 0 : whole / by; };
    SetLocalScale({part(scale.x, above.x), part(scale.y, above.y), part(scale.z, above.z)});
  }
  Owner().RefreshActivity();
}

int Transform::SiblingIndex() const {
  if (parent_)
    return static_cast<int>(std::find(parent_->children_.begin(), parent_->children_.end(), this) -
                            parent_->children_.begin());
  Scene* scene = Owner().scene_;
  return scene ? static_cast<int>(std::find(scene->roots.begin(), scene->roots.end(), &Owner()) - scene->roots.begin())
               : 0;
}

template <class List>
static void MoveTo(List& list, typename List::value_type item, int index) {
  // The item must be in the list. The others keep their order: in a b c d, moving a to 2 gives b c
  // a d, and moving d to 1 gives a d b c. Indices beyond the ends are clamped, which
  // SetAsLastSibling uses.
  auto from = std::find(list.begin(), list.end(), item);
  auto to = list.begin() + std::clamp(index, 0, static_cast<int>(list.size()) - 1);
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
}

void Transform::SetSiblingIndex(int index) {
  if (parent_)
    MoveTo(parent_->children_, this, index);
  else if (Owner().scene_)
    MoveTo(Owner().scene_->roots, &Owner(), index);
}

// An object counts as its own descendant; a null ancestor gives false.
bool Transform::IsChildOf(const Transform* ancestor) const {
  for (const Transform* at = this; at; at = at->parent_)
    if (at == ancestor) return true;
  return false;
}

Transform* Transform::Find(std::string_view path) const {
  const Transform* at = this;
  while (!path.empty()) {
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    // There is no way back from a match: if two children are called "a" and only the second has a
    // "b", "a/b" finds nothing.
    auto found = std::find_if(at->children_.begin(), at->children_.end(),
                              [&](Transform* child) { return child->Name() == name; });
    if (found == at->children_.end()) return nullptr;
    at = *found;
  }
  return const_cast<Transform*>(at);
}

Transform& Transform::Root() {
  Transform* at = this;
  while (at->parent_) at = at->parent_;
  return *at;
}

// Copies the fields directly and marks nothing as outdated. Anchors, pivot and size are copied
// only when both are rectangles.
void Transform::CopyPlacement(const Transform& source) {
  localPosition_ = source.localPosition_;
  localRotation_ = source.localRotation_;
  localScale_ = source.localScale_;
  const RectTransform* from = source.AsRect();
  RectTransform* to = AsRect();
  if (!from || !to) return;
  to->anchorMin_ = from->anchorMin_;
  to->anchorMax_ = from->anchorMax_;
  to->pivot_ = from->pivot_;
  to->anchoredPosition_ = from->anchoredPosition_;
  to->sizeDelta_ = from->sizeDelta_;
}

// ---- rectangles ----

Vector2 RectTransform::AnchorReference() const {
  const RectTransform* above = Parent() ? Parent()->AsRect() : nullptr;
  if (!above) return {};
  Vector2 size = above->Size();
  // With both anchors at 0, a parent of width 200 and pivot 0.5 gives (0 - 0.5) * 200 = -100, its
  // left edge.
  Vector2 at{anchorMin_.x + (anchorMax_.x - anchorMin_.x) * pivot_.x,
             anchorMin_.y + (anchorMax_.y - anchorMin_.y) * pivot_.y};
  return (at - above->pivot_) * size;
}

void RectTransform::Resolve() const {
  if (resolved_) return;
  const RectTransform* above = Parent() ? Parent()->AsRect() : nullptr;
  size_ = (above ? (anchorMax_ - anchorMin_) * above->Size() : Vector2{}) + sizeDelta_;
  Vector2 place = AnchorReference() + anchoredPosition_;
  // Only x and y follow from the anchors; z keeps what SetLocalPosition stored.
  localPosition_.x = place.x;
  localPosition_.y = place.y;
  resolved_ = true;
}

void RectTransform::ParentRectChanged() {
  // If this rectangle is outdated, those below it are too; see Transform::Changed.
  if (!resolved_) return;
  resolved_ = false;
  Changed();
  for (Transform* child : Children()) child->ParentRectChanged();
}

void RectTransform::Assign(Vector2& field, Vector2 value) {
  if (field == value) return;
  field = value;
  ParentRectChanged();
  // Needed although ParentRectChanged calls it too: that returns early for an outdated rectangle,
  // and the version would stay the same.
  Changed();
}

void RectTransform::SetLocalPosition(Vector3 position) {
  if (position == LocalPosition()) return;
  // Stored relative to the anchors, so that the next Resolve arrives at the same position. The
  // size stays, so rectangles below need no new layout.
  anchoredPosition_ = position.XY() - AnchorReference();
  localPosition_ = position;
  Changed();
}

// With pivot 0.5, anchoredPosition 0 and sizeDelta 100 the offsets are -50 and 50. Setting the
// lower one to -30 is a change of 20: size 80, position 10, and the upper one is still 10 + 40 =
// 50.
void RectTransform::SetOffsetMin(Vector2 value) {
  Vector2 change = value - OffsetMin();
  Vector2 size = sizeDelta_ - change;
  SetAnchoredPosition(anchoredPosition_ + change * (Vector2{1, 1} - pivot_));
  SetSizeDelta(size);
}
void RectTransform::SetOffsetMax(Vector2 value) {
  Vector2 change = value - OffsetMax();
  Vector2 size = sizeDelta_ + change;
  SetAnchoredPosition(anchoredPosition_ + change * pivot_);
  SetSizeDelta(size);
}

Vector2 RectTransform::Size() const { return Resolve(), size_; }
Rect RectTransform::GetRect() const {
  Vector2 size = Size();
  return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}
// Only sizeDelta gives way, not the anchors' share. With a share of 200 and sizeDelta -20 the size
// is 180; asking for 150 makes sizeDelta -50.
void RectTransform::SetSize(Vector2 size) { SetSizeDelta(sizeDelta_ + size - Size()); }

void RectTransform::WorldCorners(Vector3 (&corners)[4]) const {
  Rect rect = GetRect();
  const Matrix4& world = LocalToWorld();
  corners[0] = world.Point({rect.x, rect.y, 0});
  corners[1] = world.Point({rect.x, rect.YMax(), 0});
  corners[2] = world.Point({rect.XMax(), rect.YMax(), 0});
  corners[3] = world.Point({rect.XMax(), rect.y, 0});
}

}  // namespace engine
