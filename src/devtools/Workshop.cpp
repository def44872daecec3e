// The host of the scene "workshop": scripts and scheduler run there, and nothing else of the game.
#include "app/App.h"
#include "core/Task.h"
#include "devtools/GMHelper.h"
#include "engine/Time.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaManager.h"

using namespace engine;

namespace {

class Workshop : public Component {
 public:
  Ref<SceneObject> console;  // wakes when its commands can be had

  void Start() override { StartRoutine(Open()); }
  void Update() override { Task::UpdateAll(Main::TaskClock(Time::time)); }
  void ShowConsole() {
    if (GMCmdGroup::GM) GMCmdGroup::GM->SetEnabled(true);
  }

 private:
  Routine Open() {
    Task::host = this;
    co_yield LuaSystem::ResourceManager::Init();
    App::luaManager = &LuaSystem::LuaManager::Instance();
    co_yield App::luaManager->AsynInitStart(false);
    console->SetActive(true);
  }
};

const Description kWorkshopTypes([] {
  Describe<Workshop>("Workshop", "Component")
      .Field("console", &Workshop::console)
      .Operation("ShowConsole", &Workshop::ShowConsole);
});

}  // namespace
