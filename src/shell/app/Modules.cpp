// Creates the game's modules, in the right order.
#include "core/Modules.h"

#include "app/GameLoader.h"
#include "engine/Types.h"
#include "net/NetworkControl.h"
#include "race/SceneControl.h"
#include "showroom/UI3DControl.h"

// The order of creation is the order of these statements and does not depend on how the members
// are declared, so a new module must be put at the place where it should come to life.
MM::MM() {
  network = new GameNet::NetworkControl;
  m_gameLoader = new GameLoaderControl;
  MagicShow = new UI3DControl;
  scene = new SceneControl;
}

// Each derived class names its base by the string under which that base is described, so
// "ModuleBase" and "Control" must stay spelled alike in all these calls.
static void DescribeModules() {
  engine::Describe<ModuleBase>("ModuleBase")
      .StaticField("ModuleList", &ModuleBase::ModuleList)
      .StaticField("ModuleMap", &ModuleBase::ModuleMap)
      .Operation("OnAppInit", &ModuleBase::OnAppInit)
      .Operation("OnRestart", &ModuleBase::OnRestart)
      .Operation("OnPrepFirstEnterScene", &ModuleBase::OnPrepFirstEnterScene)
      .Operation("OnPostFirstEnterScene", &ModuleBase::OnPostFirstEnterScene)
      .Operation("OnClearTmpData", &ModuleBase::OnClearTmpData);
  engine::Describe<Control>("Control", "ModuleBase")
      .Operation("HidePanels", &Control::HidePanels)
      .Operation("ShowPanels", &Control::ShowPanels);
  // Described, so that scripts know it as a Control.
  engine::Describe<GameLoaderControl>("GameLoaderControl", "Control");
  engine::Describe<SceneControl>("SceneControl", "Control");
}
// The object's constructor takes the function, so no other code has to name it.
static const engine::Description kModulesTypes(&DescribeModules);
