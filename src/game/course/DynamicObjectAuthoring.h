// Tools for those who build courses with moving things. Races don't need them.
#pragma once

#include <string>
#include <vector>

#include "engine/CheckedEnum.h"
#include "engine/Collider.h"

// One of the points of a path, in the order of the tree.
class DynamicObjectPathPoint : public engine::Component {};

class DynamicObjectPath : public engine::Component {
 public:
  enum DynamicObjectPathType { T0_Return, T1_Circle, T2_Restart, T3_DirReturn };
  enum DynamicObjectPhysicType { T0_BoxCollider, T1_NitroQuad, T2_MeshCollider };

  int id = 0, type = 0;
  DynamicObjectPathType moveType = T0_Return;
  std::vector<int> otherStart;
  float moveSpeed = 0;
  DynamicObjectPhysicType physicType = T0_BoxCollider;
  engine::Ref<engine::Collider> col, mesh_col;
  std::string nitroQuadMatString;
  float quadSizeX = 0, quadSizeZ = 0;
  // Set by hand, and cleared when done: `pointToNext` turns every point to the next one, `rename` numbers the children.
  bool pointToNext = false, rename = false;

  void Update() override;

 private:
  void PointToNext();
};

template <>
struct engine::ValueTraits<DynamicObjectPath::DynamicObjectPathType>
    : engine::CheckedEnum<DynamicObjectPath::T3_DirReturn> {};
template <>
struct engine::ValueTraits<DynamicObjectPath::DynamicObjectPhysicType>
    : engine::CheckedEnum<DynamicObjectPath::T2_MeshCollider> {};

class DynamicObjectRotation : public engine::Component {
 public:
  int id = 0, type = 0;
  float rotSpeed = 0;
  std::vector<engine::Ref<engine::BoxCollider>> cols;
};
