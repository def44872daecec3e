// Runs the first-start work of all modules on the task scheduler.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/FileList.h"
#include "core/Modules.h"
#include "core/ParseDataThread.h"
#include "resource/Config.h"

enum class PluginState { None, StartPlugin, EnterGame, SendLogin, Logined };

class GameLoaderModel : public Model {
 public:
  GameLoaderModel() : Model("GameLoaderModel") {}
  GameLoaderControl* contorl = nullptr;
  PluginState state = PluginState::None;
};

class GameLoaderControl : public Control {
 public:
  GameLoaderControl() : Control("GameLoaderControl"), model(std::make_unique<GameLoaderModel>()) {}

  std::unique_ptr<GameLoaderModel> model;
  static bool InitSharedAssetsOK;

  void StartDownloadAndLoadRes();

  // Loads the file list of shared assets. The normal start does not use it.
  engine::Routine LoadAndDonwData();
  // A list that is here already is not fetched again while the server's version of it, if known, stays the same.
  engine::Routine LoadFileList(std::string type, std::string basepath, bool raise_error,
                               const RemoteIniFile* remote_vi);
  // No kind of data has a use for its handlers yet.
  using ParseAssetHandler = std::function<void(const std::string& name, engine::Object* asset)>;
  engine::Routine LoadAndParseDatas(std::vector<std::string> names, ParseDataHandler parse_data,
                                    ParseAssetHandler parse_asset, int state);
  void RemoveLoadedNames(std::vector<std::string>& list);
  std::vector<std::string> GetEnterGameDataNames(const resource::FileList* filelist) { return {}; }

 private:
  engine::Routine _StartPlugin();

  bool _has_init_app = false, _has_restart = false, _is_connected = false;
  static std::vector<std::string> _loaded_data_names;
  static std::optional<std::string> _loaded_filelist;
  static std::string _filelist_error;
};

// Versions of program and server, while the game is loading.
struct AppLoader {
  static inline LocalIniFile local_version_info;
  static inline RemoteIniFile remote_version_info1;
  static void ShowLoadError(const std::function<void()>& callback);
};
