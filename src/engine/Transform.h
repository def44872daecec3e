// Position, rotation and scale of a scene object, and its place in the tree. World values are always up to date.
#pragma once

#include <span>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Recycling.h"

namespace engine {

class RectTransform;
struct Scene;
namespace scenes {
void MoveContent(SceneObject& content, Scene& scene);
}

class Transform : public Component {
 public:
  Transform* Parent() const { return parent_; }
  // Keeps the placement in the world, or the local one if `keepWorld` is false. With no parent it becomes a root of the
  // active scene.
  void SetParent(Transform* parent, bool keepWorld = true);
  int ChildCount() const { return static_cast<int>(children_.size()); }
  // Children that are being destroyed still count.
  Transform* Child(int index) const { return index >= 0 && index < ChildCount() ? children_[index] : nullptr; }
  std::span<Transform* const> Children() const { return children_; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsLastSibling() { SetSiblingIndex(0x7fffffff); }
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  bool IsChildOf(const Transform* ancestor) const;
  // Follows a path "a/b/c" with one name for each level. Takes the first match, inactive objects too. "" is the object
  // itself.
  Transform* Find(std::string_view path) const;
  Transform& Root();

  Vector3 LocalPosition() const { return Resolve(), localPosition_; }
  Quaternion LocalRotation() const { return localRotation_; }
  Vector3 LocalScale() const { return localScale_; }
  Vector3 LocalEulerAngles() const { return localRotation_.EulerAngles(); }
  virtual void SetLocalPosition(Vector3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalScale(Vector3 scale);
  void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }

  Vector3 Position() const { return LocalToWorld().Translation(); }
  Quaternion Rotation() const;
  Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
  // Approximate when a rotated object is below an unevenly scaled one.
  Vector3 LossyScale() const;
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);
  void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }

  Vector3 Right() const { return Rotation() * kRight; }
  Vector3 Up() const { return Rotation() * kUp; }
  Vector3 Forward() const { return Rotation() * kForward; }
  void SetForward(Vector3 direction) { SetRotation(Quaternion::LookRotation(direction)); }
  void LookAt(Vector3 point, Vector3 up = kUp) { SetRotation(Quaternion::LookRotation(point - Position(), up)); }
  void Translate(Vector3 way, bool inWorld = false);
  void Rotate(Vector3 degrees, bool inWorld = false);
  void RotateAround(Vector3 point, Vector3 axis, float degrees);

  const Matrix4& LocalToWorld() const;
  Matrix4 WorldToLocal() const { return LocalToWorld().Inverse(); }
  Vector3 TransformPoint(Vector3 local) const { return LocalToWorld().Point(local); }
  Vector3 InverseTransformPoint(Vector3 world) const { return WorldToLocal().Point(world); }
  // Only rotates: the length stays the same.
  Vector3 TransformDirection(Vector3 local) const { return Rotation() * local; }

  // A number that changes with the world placement, for code that caches something derived from it.
  uint32_t Version() const { return version_; }

  // This transform if it is a rectangle, else none.
  virtual RectTransform* AsRect() { return nullptr; }
  const RectTransform* AsRect() const { return const_cast<Transform*>(this)->AsRect(); }

 protected:
  // Marks the world placement of the whole subtree as out of date.
  void Changed();
  // Overridden by rectangles, whose localPosition_ depends on the parent: brings it up to date.
  virtual void Resolve() const {}
  // Called when the parent, or the parent's rectangle, has changed.
  virtual void ParentRectChanged() {}

  mutable Vector3 localPosition_;
  Quaternion localRotation_;
  Vector3 localScale_ = kOne;

 private:
  friend class SceneObject;
  friend class RectTransform;
  friend SceneObject* Instantiate(const SceneObject& source, Transform* parent);
  friend void scenes::MoveContent(SceneObject& content, Scene& scene);
  void Detach();
  void Attach(Transform* parent);
  void CopyPlacement(const Transform& source);

  Transform* parent_ = nullptr;
  std::vector<Transform*, Recycler<Transform*>> children_;
  mutable Matrix4 world_;
  mutable bool worldCurrent_ = false;
  uint32_t version_ = 0;
};

// A rectangle of the interface. Its size and place follow from the parent's rectangle:
//   size = (anchorMax - anchorMin) * parent size + sizeDelta
//   pivot = parent's lower left corner + lerp(anchorMin, anchorMax, pivot) * parent size + anchoredPosition
class RectTransform : public Transform {
 public:
  Vector2 AnchorMin() const { return anchorMin_; }
  Vector2 AnchorMax() const { return anchorMax_; }
  Vector2 Pivot() const { return pivot_; }
  Vector2 AnchoredPosition() const { return anchoredPosition_; }
  Vector2 SizeDelta() const { return sizeDelta_; }
  // Anchors and pivot can be set without changing anchoredPosition or sizeDelta, so the rectangle moves.
  void SetAnchorMin(Vector2 value) { Assign(anchorMin_, value); }
  void SetAnchorMax(Vector2 value) { Assign(anchorMax_, value); }
  void SetPivot(Vector2 value) { Assign(pivot_, value); }
  void SetAnchoredPosition(Vector2 value) { Assign(anchoredPosition_, value); }
  void SetSizeDelta(Vector2 value) { Assign(sizeDelta_, value); }

  // Corners relative to the anchors. Setting one corner leaves the other in place.
  Vector2 OffsetMin() const { return anchoredPosition_ - pivot_ * sizeDelta_; }
  Vector2 OffsetMax() const { return anchoredPosition_ + (Vector2{1, 1} - pivot_) * sizeDelta_; }
  void SetOffsetMin(Vector2 value);
  void SetOffsetMax(Vector2 value);

  // The rectangle in local space, where the pivot is (0, 0).
  Rect GetRect() const;
  Vector2 Size() const;
  // Changes sizeDelta so that the rectangle has this size.
  void SetSize(Vector2 size);
  // Bottom left, top left, top right, bottom right.
  void WorldCorners(Vector3 (&corners)[4]) const;

  void SetLocalPosition(Vector3 position) override;
  RectTransform* AsRect() override { return this; }

 protected:
  void Resolve() const override;
  void ParentRectChanged() override;

 private:
  friend class Transform;
  friend class SceneObject;
  void Assign(Vector2& field, Vector2 value);
  // The point from which anchoredPosition counts, relative to the parent's pivot.
  Vector2 AnchorReference() const;

  Vector2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f}, anchoredPosition_, sizeDelta_{100, 100};
  mutable Vector2 size_;
  mutable bool resolved_ = false;
};

}  // namespace engine
