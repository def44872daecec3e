// The game's access to the publisher's platform. Requests are sent as JSON texts; answers arrive later and are sorted
// by type.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <queue>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Value.h"
#include "platform/SdkAccount.h"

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

// Types of answers to the game's own web requests.
enum class CustormCallback { SuperNotice = 110, SuperNoticePoster, PlatformUserInfo, Addiction };

enum class SDKStage { eNull, eInit, eLogin, eGetServerList, eGetHash, eEnterMainGame };

struct AppleReviewInfo {
  int ret = 0;
  std::optional<std::string> msg;
  int applereview = 0;  // 1 while a store looks at this build
  std::optional<std::string> ip;
  bool IsInReview() const { return applereview == 1; }
};

// Added to every tracking line.
struct RetentionBaseData {
  std::string ServerID, Pid, Plosgn, RoleUid, Uuid;
  void Clear();
  std::string ToLogString(const std::string& log);
};

class PellSDKManager {
 public:
  using Handler = std::function<void(const engine::Value& json)>;
  using UnRegistHandler = std::function<void(int type, const engine::Value& json)>;
  using ErrorHandler = std::function<void(int type, int code, const std::optional<std::string>& description)>;
  using ServerListHandler =
      std::function<void(const std::vector<std::shared_ptr<ServerInformation>>& servers, const engine::Value& root)>;

  // Has an effect only once. `onResult` gets the library's code: 0 for success, -1 when there is no library.
  static void Init(std::function<void(int)> onResult);
  static void Update();
  // May be called from any thread.
  static void OnCallBack(int32_t backType, const char* values);
  // Sets a handler for the next answer of this type only.
  static void RegistCallBack(int id, Handler callBack);
  static void SetErrorHandle(ErrorHandler errorCB) { errorHandle = std::move(errorCB); }

  // ---- account: a sign-in, the list of game servers, and the hash that the chosen one accepts ----
  static void Login(Handler onResult);
  static void LogOut(Handler onResult);
  static void GetServerList(ServerListHandler onResult);
  static void GetHash(const std::string& serverId, Handler onResult);
  static void GetLoginedServerInfo(const std::string& pid, Handler onResult);
  static void SendInformationToPlatform(const std::string& json);
  // The server that the login hash is for, or else the first one in the list.
  static std::shared_ptr<ServerInformation> SelecrServerInfo();
  static SdkCacheData& CacheData() { return cacheData; }
  static const std::string& ServerID() { return currServerId; }

  static bool HasUserCenter();
  static void OpenUserCenter();
  // The platform's floating bar, as the player wants it. Both functions return his choice.
  static bool SetToolBarState(bool enable);
  static bool UpdateToolBar();
  // Shows or hides the bar for a while, unless the player has switched it off.
  static void ActiveToolBar(bool active);

  // ---- questions at the start ----
  static void GetVersionInfo();
  // Waits three seconds at most for the answer.
  static engine::Routine GetAppleReview();
  static bool IsInReview() { return AppleReview && AppleReview->IsInReview(); }
  static void Retention(const std::string& log);
  // Seconds since 1970.
  static int CalcNotifyTime(int offsetSecond);

  // These have default answers for when the library is missing.
  static std::string GetPLName();
  static std::string GetHost();
  static std::string GetUUID();

  // ---- pages over the game; the size and place are in pixels ----
  static void OpenWebView(const std::string& strUrl, int width, int hight, int posX, int posY, bool showClose,
                          bool showBG);
  static void CloseWebView();
  // The address of a questionnaire, with the player's data added.
  static std::optional<std::string> FillAndSignUrl(const std::string& url);

  // ---- notices; all but the last two need a login hash ----
  static std::optional<std::string> GetSuperNotice();
  static void GetActivity(bool isNormal, Handler onResult);
  // `onResult` gets the text of the newest notice, or none.
  static void GetBrowseActive(int type, Handler onResult);
  static void GetPlatformUserInfo(Handler onResult);
  // Asks how long the player may still play today.
  static void GetAddiction(int time, Handler onResult);

  // ---- sharing and notifications ----
  static void ShareWeixin(const std::string& json, Handler onResult);
  static void ShareScrennShot(const std::string& gameName, const std::string& picPath, bool sendFriend,
                              Handler onResult, bool isCompress);
  static void JoinQQGroup(const std::string& qqGroup, const std::string& iosKey, const std::string& androidKey);
  // `time` in seconds since 1970.
  static void AddLocalNotification(const std::string& strKey, const std::string& strBody, int time,
                                   int repeatInterval = 1);
  static void CancelLocalNotification(const std::string& key);
  static void CancelAllLocalNotification();
  static void AddRemoteNotification();
  // This time of day `offsetDay` days from today, in seconds since 1970. With 0 days, the next time it comes. 0 for an
  // invalid text.
  static int MakeNotifyTime(int offsetDay, const std::string& strTime);

  static bool IsInit() { return isInit; }
  static inline bool Enable = true;
  static inline bool NeedRequestVersion = true;
  static inline SDKStage Stage = SDKStage::eNull;
  static inline std::shared_ptr<AppleReviewInfo> AppleReview;
  static inline engine::Value PackageVersionInfo;
  static inline auto retentionBaseData = std::make_shared<RetentionBaseData>();  // never none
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
  static std::string JsonOf(std::initializer_list<std::pair<const char*, engine::Value>> members);
  static void TakeServerList(const engine::Value& answer);
  static void TakeHash(const engine::Value& answer);
  static void AskWeb(CustormCallback type, const char* function, const std::string& question, Handler onResult);

  static inline bool isInit = false;
  static inline std::mutex lock;
  static inline std::queue<SDKCallBack> sdkCallBackCahe;
  static inline std::map<int, Handler> callBackHandle;
  static inline ErrorHandler errorHandle;
  static inline SdkCacheData cacheData;
  static inline std::string currServerId;
};
