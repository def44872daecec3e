/*
 * Moves and turns a body by its velocities, one physics step at a time. AddForce and AddTorque
 * change only the velocities; FixedUpdate turns these into a new position and rotation. A
 * kinematic body is left alone by all three.
 */
#include "engine/Rigidbody.h"

#include "engine/Time.h"

namespace engine {

void Rigidbody::AddForce(Vector3 force, bool inOwnSpace) {
  if (isKinematic) return;
  if (inOwnSpace) force = GetTransform().Rotation() * force;
  // With mass 2 and a step of 0.02 s, a force of 100 adds 1 m/s.
  velocity = velocity + force * (Time::fixedDeltaTime / mass);
}
void Rigidbody::AddTorque(Vector3 torque, bool inOwnSpace) {
  if (isKinematic) return;
  if (inOwnSpace) torque = GetTransform().Rotation() * torque;
  angularVelocity = angularVelocity + torque * (Time::fixedDeltaTime / mass);
}

void Rigidbody::FixedUpdate() {
  if (isKinematic) return;
  if (useGravity) velocity.y -= 9.81f * Time::fixedDeltaTime;
  Transform& place = GetTransform();
  place.SetPosition(place.Position() + velocity * Time::fixedDeltaTime);
  // A body that does not turn has no axis to normalize, so its rotation stays untouched.
  if (const float turn = angularVelocity.Length() * Time::fixedDeltaTime; turn > 0)
    place.SetRotation(Quaternion::AngleAxis(turn * kRadToDeg, angularVelocity.Normalized()) * place.Rotation());
}

void DescribeBodies() {
  Describe<Rigidbody>("Rigidbody", "Component")
      .Field("isKinematic", &Rigidbody::isKinematic)
      .Field("useGravity", &Rigidbody::useGravity)
      .Field("mass", &Rigidbody::mass)
      .Field("velocity", &Rigidbody::velocity)
      .Field("angularVelocity", &Rigidbody::angularVelocity)
      .Operation("AddForce", &Rigidbody::AddForce)
      .Operation("AddTorque", &Rigidbody::AddTorque);
}

}  // namespace engine
