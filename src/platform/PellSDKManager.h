// The game's door to the publisher's platform: requests go out as JSON texts, answers come back later by their type.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <queue>
#include <string>

#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Value.h"

// Types of the library's answers.
enum class CallBackType {
  kInit = 1,
  kLogin,
  kGetServerlist,
  kGetHash,
  kGetVersion,
  kQuit = 7,
  kLogout,
  kCrash,
  kDiffAccount,
  kShareBack,
  kPlayFinish,
  kLowMemory,
  kHandleOpenURL,
  kShowLogoFinish,
  kGetLoginedServerInfo,
  kGetNotice,
  kQuestion,
  kGetAppleReview,
  kGetSuperNotice,
  kGetUserInformation,
  kGetBrowseActive,
  kGetForceFix = 25,
  kHandleUrl,
  kGetSwitch,
  kClipImage,
  kWebAction
};

// Types that the game chooses itself for answers to its web requests.
enum class CustormCallback { SuperNotice = 110, SuperNoticePoster, PlatformUserInfo, Addiction };

enum class SDKStage { eNull, eInit, eLogin, eGetServerList, eGetHash, eEnterMainGame };

struct AppleReviewInfo {
  int ret = 0;
  std::string msg;
  int applereview = 0;  // 1 while a store looks at this build
  std::string ip;
  bool IsInReview() const { return applereview == 1; }
};

// The login hash that the game server accepts; empty before a login.
struct SDKConfig {
  static inline std::string HashValue, HashPid;
};

// Goes with every tracking line.
struct RetentionBaseData {
  std::string ServerID, Pid, Plosgn, RoleUid, Uuid;
  void Clear();
  std::string ToLogString(const std::string& log);
};

class PellSDKManager {
 public:
  using Handler = std::function<void(const engine::Value& json)>;
  using UnRegistHandler = std::function<void(int type, const engine::Value& json)>;
  using ErrorHandler = std::function<void(int type, int code, const std::string& description)>;

  // Once in a process; `onResult` gets the library's code, 0 for success, and -1 when there is no library.
  static void Init(std::function<void(int)> onResult);
  static void Update();
  // From any thread.
  static void OnCallBack(int32_t backType, const char* values);
  // For the next answer of this type only.
  static void RegistCallBack(int id, Handler callBack);
  static void SetErrorHandle(ErrorHandler errorCB) { errorHandle = std::move(errorCB); }

  static void GetVersionInfo();
  // Waits for the answer, three seconds at most.
  static engine::Routine GetAppleReview();
  static bool IsInReview() { return AppleReview && AppleReview->IsInReview(); }
  static void Retention(const std::string& log);
  // Seconds since 1970.
  static int CalcNotifyTime(int offsetSecond);

  // With answers of their own where the library has none.
  static std::string GetPLName();
  static std::string GetHost();
  static std::string GetUUID();
  // Web pages inside the game come later; until then nothing opens.
  static void OpenWebView(const std::string& url, int width, int height, int x, int y, bool closeButton,
                          bool background) {}

  static bool IsInit() { return isInit; }
  static inline bool Enable = true;
  static inline bool NeedRequestVersion = true;
  static inline SDKStage Stage = SDKStage::eNull;
  static inline std::shared_ptr<AppleReviewInfo> AppleReview;
  static inline engine::Value PackageVersionInfo;
  static inline RetentionBaseData retentionBaseData;
  static inline UnRegistHandler UnRegistHandle;

 private:
  struct SDKCallBack {
    int Type;
    std::string Value;
  };
  static void OnMsgHandle();
  static void Dispatch(const SDKCallBack& message);
  static bool OnErrorCheck(int type, const engine::Value& json);
  static void SDKLog(const std::string& log);

  static inline bool isInit = false;
  static inline std::mutex lock;
  static inline std::queue<SDKCallBack> sdkCallBackCahe;
  static inline std::map<int, Handler> callBackHandle;
  static inline ErrorHandler errorHandle;
};
