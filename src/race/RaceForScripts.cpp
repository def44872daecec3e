// What the menu scripts ask of races, through the one object that they know.
#include "engine/Types.h"
#include "race/MainGameManager.h"
#include "ui/UguiManager.h"

using U = mygui::UguiManager;

static const engine::Description raceForScripts(
    [] {
      engine::Describe<U>()
          .Operation(
              "GetGameCtrlType", +[](U&) { return MainGameManager::GameCtrlSelect(); })
          .Operation(
              "SetGameCtrlType", +[](U&, int layout) { MainGameManager::SetGameCtrlSelect(layout); })
          .Operation(
              "IsDriverAssistEnable", +[](U&) { return MainGameManager::DriverAssist(); })
          .Operation(
              "DriverAssistEnable", +[](U&, bool on) { MainGameManager::SetDriverAssist(on); });
    },
    true);
