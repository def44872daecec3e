// Long-lived controllers, each registered once by its type, and the operations that the application fires on all of
// them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/SceneObject.h"

class ModuleBase {
 public:
  // In the order of registration; the names are those of the classes.
  static std::vector<ModuleBase*> ModuleList;
  static std::map<std::string, ModuleBase*> ModuleMap;

  virtual ~ModuleBase() = default;
  ModuleBase(const ModuleBase&) = delete;

  virtual void OnAppInit() {}
  virtual void OnRestart() {}
  virtual void OnPrepFirstEnterScene() {}
  virtual void OnPostFirstEnterScene() {}
  virtual void OnClearTmpData() {}

 protected:
  // Throws for a class that is registered already.
  explicit ModuleBase(const std::string& type);
};

class Control : public ModuleBase {
 public:
  virtual void HidePanels(engine::Component* panels, engine::SceneObject* obj);
  virtual void ShowPanels(engine::Component* panels);

 protected:
  using ModuleBase::ModuleBase;
};

class Model : public ModuleBase {
 protected:
  using ModuleBase::ModuleBase;
};

namespace GameNet {
class NetworkControl;
}
class GameLoaderControl;
class UI3DControl;
class SceneControl;

// The game's modules. The first call of Get creates them all, in this order.
struct MM {
  static MM& Get();
  GameNet::NetworkControl* network;
  GameLoaderControl* m_gameLoader;
  UI3DControl* MagicShow;
  SceneControl* scene;

  static bool is_init_app;
  static engine::Routine InitMVCs();
  static void FireOnPrepFirstEnterScene();
  static void FireOnPostFirstEnterScene();

 private:
  MM();
};
