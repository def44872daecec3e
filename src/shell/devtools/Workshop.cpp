// Hosts the scene "workshop", which runs scripts and the task scheduler, but no other part of the game.
#include "app/Main.h"
#include "content/AnimatBundle.h"
#include "content/GameObjectCache.h"
#include "content/ShaderManager.h"
#include "core/Task.h"
#include "devtools/GMHelper.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaManager.h"

using namespace engine;

namespace {

class Workshop : public Component {
 public:
  Ref<SceneObject> console;  // activated when its commands are loaded
  Ref<Text> answer;          // shows the results of commands

  void Start() override {
    failures_ = console::OnMessage().Connect(this, [this](const console::Message& message) {
      if (message.kind == MessageKind::Exception) ShowFailure(message.text);
    });
    StartRoutine(Open());
  }
  void Update() override { Task::UpdateAll(Main::TaskClock(Time::time)); }
  void ShowConsole() {
    if (GMCmdGroup::GM) GMCmdGroup::GM->SetEnabled(true);
  }
  // The address of the file list in use; empty without one.
  std::string ListAddress() const {
    const auto& list = resource::FileManager::GetFileList();
    return list && list->Count() > 0 ? list->GetAllFiles().front()->basepath : "";
  }
  std::string LogFolder() const { return files::PersistentFolder() + "/logs"; }
  // Parks an object, which can be taken back by its name.
  void Park(Needed<SceneObject> object) { pool_.Add(object->name, object); }
  SceneObject* TakeBack(const std::string& name) { return pool_.Get(name); }

 private:
  // Shows failures in the scene: commands may fail after the console reported them as done, and nobody watches the
  // terminal.
  void ShowFailure(const std::string& text) {
    if (answer) answer->SetText(text.substr(0, text.find('\n')));
  }
  Routine Open() {
    Task::host = this;
    co_yield LuaSystem::ResourceManager::Init();
    App::luaManager = &LuaSystem::LuaManager::Instance();
    co_yield App::luaManager->AsynInitStart(false);
    console->SetActive(true);
  }
  GameObjectCache pool_{"Workshop", 20, 1, true, false};
  Connection failures_;
};

const Description kWorkshopTypes([] {
  Describe<Workshop>("Workshop", "Component")
      .Field("console", &Workshop::console)
      .Field("answer", &Workshop::answer)
      .Operation("ShowConsole", &Workshop::ShowConsole)
      .Property("ListAddress", &Workshop::ListAddress)
      .Property("LogFolder", &Workshop::LogFolder)
      .Operation("Park", &Workshop::Park)
      .Operation("TakeBack", &Workshop::TakeBack);
  // Loads the content that the workshop's scripts need besides bundles.
  using namespace resource;
  Describe<AnimatBundle>("resource.AnimatBundle", "resource.BaseBundle")
      .Static(
          "SetMaterial",
          +[](Needed<SceneObject> go, MaterialQuality quality) { AnimatBundle::SetMaterial(*go, quality); });
  Describe<ShaderManager>("resource.ShaderManager").Static("Init", &ShaderManager::Init);
});

}  // namespace
