/*
 * Works out from the finished-mission record of TutorialManager whether an object's mission is
 * done and whether it may begin.
 */
#include "tutorial/TutorialHandler.h"

#include "engine/Types.h"
#include "tutorial/TutorialManager.h"

void TutorialHandler::CheckTutorial() {
  isFinish = type == 0 || TutorialManager::IsTutorialFinish(type);
  // With a mission but no checkFinish, canStart keeps the value it was given from outside. Type 0
  // always clears it.
  if (type == 0 || checkFinish != 0) canStart = type != 0 && !TutorialManager::IsTutorialFinish(checkFinish);
}

static void DescribeTutorialHandler() {
  engine::DescribeEnum missions("TutorialType");
  missions.Constant("None", 0);
  for (int i = 1; i <= 7; ++i) missions.Constant("Main" + std::to_string(i), i);
  // Sub-missions are numbered by hundreds: "Sub3_1" is 301.
  for (int i = 1; i <= 12; ++i) missions.Constant("Sub" + std::to_string(i) + "_1", i * 100 + 1);
  using H = TutorialHandler;
  engine::Describe<H>("TutorialHandler", "Component")
      .Field("type", &H::type)
      .Field("checkFinish", &H::checkFinish)
      .Field("subId", &H::subId)
      .Field("canStart", &H::canStart)
      .Field("isFinish", &H::isFinish)
      .Operation("CheckTutorial", &H::CheckTutorial);
}
static const engine::Description tutorialHandlerType(&DescribeTutorialHandler);
