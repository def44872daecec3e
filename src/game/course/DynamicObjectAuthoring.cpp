/*
 * Carries out the two switches of a path that is being built, and describes the path, its points
 * and turning objects to the engine. Update clears a switch in the same step in which it reads it,
 * so one setting gives one run. With both set, the points are turned before the children are
 * renamed; neither job depends on the other, as points are found by their component and not by
 * name.
 */
#include "course/DynamicObjectAuthoring.h"

#include "engine/Types.h"

using namespace engine;

void DynamicObjectPath::Update() {
  if (std::exchange(pointToNext, false)) PointToNext();
  if (!std::exchange(rename, false)) return;
  // Counts direct children from 0, whether or not they are points: the third becomes Point2.
  int number = 0;
  for (Transform* child : GetTransform().Children()) child->Owner().name = "Point" + std::to_string(number++);
}

// Turns the points about their own present up direction. A single point has nothing to look at and
// stays as it is.
void DynamicObjectPath::PointToNext() {
  auto points = Owner().GetComponentsInChildren<DynamicObjectPathPoint>();
  if (points.size() < 2) return;
  auto look = [](Component& from, Component& to) {
    Transform& node = from.GetTransform();
    node.LookAt(to.GetTransform().Position(), node.Up());
  };
  for (size_t i = 0; i + 1 < points.size(); ++i) look(*points[i], *points[i + 1]);
  // This must follow the loop, which has just turned the last point but one. With points 0, 1 and
  // 2, a circle makes 2 look at 0; other paths give 2 the rotation of 1. That rotation is local,
  // so the two face the same way only if their parents are turned alike.
  if (moveType == T1_Circle)
    look(*points.back(), *points.front());
  else
    points.back()->GetTransform().SetLocalRotation(points[points.size() - 2]->GetTransform().LocalRotation());
}

static void DescribeMovingObjects() {
  using P = DynamicObjectPath;
  DescribeEnum("DynamicObjectPathType")
      .Constant("T0_Return", P::T0_Return)
      .Constant("T1_Circle", P::T1_Circle)
      .Constant("T2_Restart", P::T2_Restart)
      .Constant("T3_DirReturn", P::T3_DirReturn);
  DescribeEnum("DynamicObjectPhysicType")
      .Constant("T0_BoxCollider", P::T0_BoxCollider)
      .Constant("T1_NitroQuad", P::T1_NitroQuad)
      .Constant("T2_MeshCollider", P::T2_MeshCollider);
  Describe<DynamicObjectPathPoint>("DynamicObjectPathPoint", "Component");
  Describe<P>("DynamicObjectPath", "Component")
      .Field("id", &P::id)
      .Field("type", &P::type)
      .Field("moveType", &P::moveType)
      .Field("otherStart", &P::otherStart)
      .Field("moveSpeed", &P::moveSpeed)
      .Field("physicType", &P::physicType)
      .Field("col", &P::col)
      .Field("mesh_col", &P::mesh_col)
      .Field("nitroQuadMatString", &P::nitroQuadMatString)
      .Field("quadSizeX", &P::quadSizeX)
      .Field("quadSizeZ", &P::quadSizeZ)
      .Field("pointToNext", &P::pointToNext)
      .Field("rename", &P::rename);
  Describe<DynamicObjectRotation>("DynamicObjectRotation", "Component")
      .Field("id", &DynamicObjectRotation::id)
      .Field("type", &DynamicObjectRotation::type)
      .Field("rotSpeed", &DynamicObjectRotation::rotSpeed)
      .Field("cols", &DynamicObjectRotation::cols);
}
static const Description kMovingObjectTypes(&DescribeMovingObjects);
