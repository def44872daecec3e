// Brings the patched content in the data folder up to the version that the server wants, before the game starts. An
// interrupted patch goes on at the next start.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/Files.h"
#include "engine/Routine.h"
#include "engine/Value.h"
#include "resource/PatchFiles.h"

namespace Patch {

// Implemented by the launch screen.
class ILaunchHandler {
 public:
  using Action = std::function<void()>;
  virtual ~ILaunchHandler() = default;
  virtual void ShowMessage(const std::string& fmt, const std::vector<engine::Value>& param) = 0;
  virtual void ShowProgress(float fPercent) = 0;
  // Without `onCancle` there is no cancel button.
  virtual void MessageBox(const std::string& message, Action onOK, Action onCancle) = 0;
  virtual void OnFaile() = 0;
  virtual void OnFinish() = 0;
  virtual void StartTask(engine::Routine task) = 0;
};

// Used while there is no launch screen: logs messages and agrees to every question.
class NoneHandler : public ILaunchHandler {
 public:
  void ShowMessage(const std::string& fmt, const std::vector<engine::Value>& param) override;
  void ShowProgress(float fPercent) override;
  void MessageBox(const std::string& message, Action onOK, Action onCancle) override;
  void OnFaile() override;
  void OnFinish() override {}
  void StartTask(engine::Routine) override {}
};

class PatchManager {
 public:
  PatchManager();
  ILaunchHandler* Handler;

  // Waits until no other program patches this data folder, then marks it as this build's.
  engine::Routine Prepare();
  // Asks the server and downloads new files, until nothing is missing. Then the launch goes on.
  engine::Routine Start();
  static std::string GetHotPatchUrl();
  // A text in the player's language; the second one has places for `param`.
  static std::string TextId(const char* id);
  static std::string TextFormat(const char* id, const std::vector<engine::Value>& param);
  // Asks the player about a new program. The passes do not use it.
  void OnNewClientVersion(const std::string& url, bool needUpdate);

 private:
  static constexpr char plantform[] = "android";
  static constexpr int kTries = 3;  // for a file with a wrong checksum

  engine::Routine AskServer(std::string* stop);
  engine::Routine DownLoadVersionPatchList(std::vector<int> numbers, bool* failed);
  engine::Routine DownLoadPatchFile();
  void Finish();
  engine::Routine Answer(std::string message, bool cancel, std::optional<bool>* answer);
  void UpdateVersionFile();
  void ReadPendingList();
  void OnDownLoadProgress(uint64_t done, uint64_t total);
  void OnVersionServerError();
  void OnDownloadFileFaile(const std::string& file, bool cannotSave = false);
  void Show(const char* textId);

  std::optional<PatchFileList> patchFileList;  // what is still missing; also in "filelist.txt"
  std::string clientVersion;
  // Patches of this launch. If the server asks for one again, that is ignored.
  std::set<int> asked, installed;
  std::string declined;  // the page of a new program that the player does without in this launch
  engine::files::Lock folderLock;
};

class LaunchManager {
 public:
  // None sets the handler that writes to the log.
  static void SetHandler(ILaunchHandler* screen);
  static engine::Routine Begin();
  static engine::Routine StartHotPatch();
  static void CheckFirstLaunch();
  static inline bool IsFristLaunch = false;

 private:
  static PatchManager& patchMgr();
};

}  // namespace Patch
