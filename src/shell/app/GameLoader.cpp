/*
 * Starts the game's data services once and fetches the file lists that say what to load.
 * _StartPlugin does the first setup and then sets the model's state. LoadAndDonwData obtains the
 * shared list through LoadFileList and works out which names are new. LoadFileList leaves its
 * result in the static _loaded_filelist, where an empty optional means failure, so callers have to
 * look there after waiting for it.
 */
#include "app/GameLoader.h"

#include <algorithm>

#include "content/CacheManager.h"
#include "content/FileManager.h"
#include "core/App.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "core/Task.h"
#include "engine/Files.h"
#include "net/WWWLoaderEx.h"

using engine::Routine;

bool GameLoaderControl::InitSharedAssetsOK = false;
// Names already handed out for loading; LoadAndDonwData clears them when it begins a new round.
std::vector<std::string> GameLoaderControl::_loaded_data_names;
std::optional<std::string> GameLoaderControl::_loaded_filelist;
std::string GameLoaderControl::_filelist_error;

void GameLoaderControl::StartDownloadAndLoadRes() {
  if (_is_connected) return Log::LogError("StartPlugin, is connected!");
  Task::Run(_StartPlugin());
}

Routine GameLoaderControl::_StartPlugin() {
  Log::LogGameState("_StartPlugin");
  _has_restart = false;
  // The exchange lets the setup run only the first time. Later calls go straight to setting the
  // state.
  if (!std::exchange(_has_init_app, true)) {
    App::DoStart();
    co_yield Task::Call(MM::InitMVCs());
    // The flag was cleared above, so here it can only have been set during the setup. This run
    // then ends and leaves the state untouched.
    if (_has_restart) {
      Log::LogGameState("_has_restart");
      co_return;
    }
  }
  model->state = PluginState::StartPlugin;
}

Routine GameLoaderControl::LoadAndDonwData() {
  Log::LogInfo("--LoadAndDonwData!!");
  InitSharedAssetsOK = false;
  AppLoader::local_version_info.Load(resource::CacheManager::GetAssetPath() + "versions.txt");
  // Without remote version info the remote version is empty. It can then never equal a local
  // version that is not empty, so this list is downloaded each time.
  co_yield Task::Call(LoadFileList("share_res", Config::ShareAssetbundlesUrl(), true, nullptr));
  if (!_loaded_filelist) co_return;
  _loaded_data_names.clear();
  Log::LogGameState("load enter-game datas");
  auto names = GetEnterGameDataNames(resource::FileManager::GetFileList().get());
  RemoveLoadedNames(names);
  co_yield 0;
}

Routine GameLoaderControl::LoadFileList(std::string type, std::string basepath, bool raise_error,
                                        const RemoteIniFile* remote_vi) {
  _loaded_filelist.reset();
  _filelist_error.clear();
  std::string fname = resource::FileList::GetFilename(1), local_name = type + "-" + fname;
  std::string pathname = resource::CacheManager::GetAssetPath() + local_name;
  std::string remote_version = remote_vi ? remote_vi->GetFlistVer() : "";
  std::string local_version = AppLoader::local_version_info.GetFlistVer(local_name);
  Log::LogInfo("LoadFileList, type:{0}, fname:{1}, local_version:{2}, remote_version:{3}, basepath:{4}", type, fname,
               local_version, remote_version, basepath);
  auto local = engine::files::ReadText(pathname);
  // The stored list is used only if it can be read and its recorded version is known and equal to
  // the remote one. With local "12" and remote "13" it is downloaded again.
  if (local && !local_version.empty() && local_version == remote_version) {
    Log::LogInfo("Load local filelist, pathname:{0}", pathname);
    _loaded_filelist = std::move(local);
    co_return;
  }
  std::string url = WWWLoaderEx::GetVersionedUrl(basepath, fname, remote_version);
  Log::LogInfo("Load remote filelist, url:{0}", url);
  WWWLoaderEx loader(url, 0, "");
  while (!loader.IsDone()) co_yield nullptr;
  if (loader.HasError()) {
    // raise_error decides only about the log entry. The error is kept in _filelist_error in both
    // cases.
    if (raise_error) Log::LogError("Can not load filelist, url:{0}, error:{1}", url, loader.Error());
    _filelist_error = loader.Error();
    co_return;
  }
  Log::LogInfo("Load complete, save filelist & version, pathname:{0}", pathname);
  _loaded_filelist = loader.Text();
  // The version is recorded only after the file has been written. Otherwise a later run could take
  // an old file for the new version. The text in memory can be used even if writing fails.
  if (engine::files::Write(pathname, *_loaded_filelist))
    AppLoader::local_version_info.SetFlistVer(local_name, remote_version);
}

Routine GameLoaderControl::LoadAndParseDatas(std::vector<std::string> names, ParseDataHandler, ParseAssetHandler,
                                             int state) {
  Log::LogGameState("LoadAndParseDatas, state:{0}, names:{1}", state, StringUtils::FormatList(names));
  co_yield 0;
}

// Leaves only new names in the list and records them at once, before anything is loaded. With a
// and b recorded, a list of b and c shrinks to c, and a, b and c are recorded afterwards.
void GameLoaderControl::RemoveLoadedNames(std::vector<std::string>& list) {
  std::erase_if(list, [](const std::string& name) {
    return std::find(_loaded_data_names.begin(), _loaded_data_names.end(), name) != _loaded_data_names.end();
  });
  _loaded_data_names.insert(_loaded_data_names.end(), list.begin(), list.end());
}

void AppLoader::ShowLoadError(const std::function<void()>& callback) {
  Log::LogGameState("ShowLoadError, stat, callback:{0}", callback != nullptr);
  App::OnGUIEvent2.Add([] {});
}
