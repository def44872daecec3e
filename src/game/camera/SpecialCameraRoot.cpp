/*
 * Gives a stretch of a course its own camera as the player's kart passes the gates. Start hands
 * the node on a gate its root and its direction. A node that is touched checks that the kart is
 * the player's own and calls OnTriggered, which first updates the race's camera and then swaps the
 * gates that are active. A node without a root ignores karts.
 */
#include "camera/SpecialCameraRoot.h"

#include "camera/CameraControllers.h"
#include "camera/CameraManager.h"
#include "core/Log.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"

using namespace engine;

void SpecialCameraRoot::Start() {
  data_ = GetComponent<SpecialCameraController>();
  for (bool isEnter : {true, false})
    for (const auto& gate : isEnter ? enterTriggers : leaveTriggers)
      if (auto* node = gate ? gate->GetComponent<SpecialCameraNode>() : nullptr) {
        node->root = this;
        node->isEnter = isEnter;
      }
  Arm(false);
}

void SpecialCameraRoot::Arm(bool isInside) {
  for (const auto& gate : enterTriggers)
    if (gate) gate->Owner().SetActive(!isInside);
  for (const auto& gate : leaveTriggers)
    if (gate) gate->Owner().SetActive(isInside);
}

void SpecialCameraRoot::OnTriggered(bool isEnter) {
  Log::LogInfo(isEnter ? "<color=yellow>EnterCameraTrigger</color>" : "<color=yellow>LeaveCameraTrigger</color>");
  SetSpecialCamera(isEnter, isEnter ? data_.Get() : nullptr);
  Arm(isEnter);
}

// On the way out `data` is null, so the flag is cleared but the values copied on the way in are
// left in the camera's controller.
void SpecialCameraRoot::SetSpecialCamera(bool isEnter, const SpecialCameraController* data) {
  CameraManager* rig = ShownRace().CarCamera;
  if (!rig) return;
  rig->inSpecialCameraArea = isEnter;
  auto* controller = rig->GetComponent<SpecialCameraController>();
  // Assigning through the base copies the CameraStand part alone; whatever else the camera's
  // controller holds stays its own.
  if (data && controller) static_cast<CameraStand&>(*controller) = *data;
}

void SpecialCameraNode::OnTriggerEnter(Collider& other) {
  auto* kart = other.Owner().GetComponentInParent<Rondel>();
  if (kart && kart->IsSelf() && root) root->OnTriggered(isEnter);
}

static void DescribeSpecialCamera() {
  Describe<SpecialCameraRoot>("SpecialCameraRoot", "Component")
      .Field("enterTriggers", &SpecialCameraRoot::enterTriggers)
      .Field("leaveTriggers", &SpecialCameraRoot::leaveTriggers);
  Describe<SpecialCameraNode>("SpecialCameraNode", "Component");
}
static const Description kSpecialCameraTypes(&DescribeSpecialCamera);
