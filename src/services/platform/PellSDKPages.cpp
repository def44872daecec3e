// What the platform shows over the game and brings to the player: pages, notices, shared pictures, notifications.
#include <cstdlib>

#include "core/DateTime.h"
#include "core/Folders.h"
#include "core/Log.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Http.h"
#include "engine/Types.h"
#include "platform/PellSDKManager.h"
#include "platform/PellSDKPlatform.h"

using namespace engine;

// The address without the part after "?", which holds the player's data and must not be logged.
static std::string ForLog(const std::string& url) { return url.substr(0, url.find_first_of("?#")); }

// ---- pages ----

void PellSDKManager::OpenWebView(const std::string& strUrl, int width, int hight, int posX, int posY, bool showClose,
                                 bool showBG) {
  if (strUrl.empty()) return console::Info("null url!!!");
  if (!strUrl.starts_with("http://") && !strUrl.starts_with("https://"))
    return console::Warning("this is no web page, and is not opened: " + ForLog(strUrl));
  // Builds the same JSON text for either address: the shortened one for the log, the full one for
  // the library. Logging the real question would write the player's data to the log.
  auto question = [&](const std::string& url) {
    return JsonOf({{"url", url},
                   {"webW", width},
                   {"webH", hight},
                   {"webPx", posX},
                   {"webPy", posY},
                   {"showCloseBtn", showClose ? 1 : 0},
                   {"showBg", showBG ? 1 : 0}});
  };
  console::Info("OpenWebView = > " + question(ForLog(strUrl)));
  PellSDKPlatform::openCustomWebView(question(strUrl));
}
void PellSDKManager::CloseWebView() { PellSDKPlatform::closeCustomWebView(); }

std::optional<std::string> PellSDKManager::FillAndSignUrl(const std::string& url) {
  if (!isInit) return {};
  const Value& hash = cacheData.HashValue;
  // The first added parameter follows "?" if the address has none yet, otherwise "&": "page"
  // becomes "page?login_name=..." and "page?a=1" becomes "page?a=1&login_name=...". The texts are
  // escaped because a "&" inside one would start a new parameter; the server's id is only digits.
  // GetServerId throws when there is no login hash.
  std::string filled = url + (url.find('?') == url.npos ? "?" : "&") +
                       "login_name=" + EscapeUrl(hash["feignRoleId"].ToText()) + "&groupid=" + cacheData.GetServerId() +
                       "&uuid=" + EscapeUrl(GetUUID()) + "&qid=" + EscapeUrl(hash["qid"].ToText());
  Log::LogInfo("GetQuestionnaireUrl url => " + ForLog(filled));
  // Signing comes last, so that the library sees the address with all the added parameters. The F
  // form returns a copy, so no library text has to be given back here.
  auto signedUrl = PellSDKPlatform::signUrlF(filled);
  Log::LogInfo("GetQuestionnaireUrl  result =>" + ForLog(signedUrl.value_or("")));
  return signedUrl;
}

// ---- notices ----

std::optional<std::string> PellSDKManager::GetSuperNotice() {
  // This notice comes back at once as the return value, without a handler. None means that isInit
  // is false or that the library returned no text.
  if (!isInit) return {};
  std::string question = JsonOf({{"returntype", "tpl"},
                                 {"serverKey", cacheData.GetServerId()},
                                 {"reserve01", "1"},
                                 {"reserve02", "2"},
                                 {"action", "get"}});
  console::Info(question);
  return PellSDKPlatform::getSuperNoticeF(question);
}

void PellSDKManager::GetActivity(bool isNormal, Handler onResult) {
  // While isInit is false nothing is sent and `onResult` is not called, so a caller must not
  // depend on an answer.
  if (!isInit) return;
  std::string question = JsonOf({{"action", "get"},
                                 {"returntype", "str"},
                                 {"reserve01", "1"},
                                 {"reserve02", "2"},
                                 {"serverKey", cacheData.GetServerId()},
                                 {"category", isNormal ? 1 : 6}});
  console::Info(question);
  // The two kinds use different answer types, 110 and 111, because callBackHandle has room for one
  // handler per type. A normal request and a poster request can therefore wait at the same time.
  AskWeb(isNormal ? CustormCallback::SuperNotice : CustormCallback::SuperNoticePoster, "supernotice", question,
         std::move(onResult));
}

void PellSDKManager::GetBrowseActive(int type, Handler onResult) {
  if (!isInit) return;
  // The caller's handler is wrapped so that it gets the content of the first entry in "noticear",
  // not the whole answer. A missing content stays none, which keeps it apart from an empty text.
  RegistCallBack(static_cast<int>(CallBackType::kGetBrowseActive), [onResult](const Value& answer) {
    Value content = answer["noticear"][0]["content"];
    if (onResult) onResult(content.IsNone() ? content : Value(content.ToText()));
  });
  std::string question =
      JsonOf({{"reserve01", "1"}, {"reserve02", "1"}, {"getType", type}, {"serverKey", cacheData.GetServerId()}});
  Log::LogInfo("GetBrowseActive json =>" + question);
  PellSDKPlatform::getBrowseActive(question);
}

void PellSDKManager::GetPlatformUserInfo(Handler onResult) {
  std::string question = JsonOf({{"pl", PellSDKPlatform::getPLF().value_or("")},
                                 {"os", PellSDKPlatform::getOSF().value_or("")},
                                 {"xpid", retentionBaseData->Pid}});
  SDKLog("GetPlatformUserInfo => " + question);
  AskWeb(CustormCallback::PlatformUserInfo, "platform/getPlatformUserInfo", question, std::move(onResult));
}

void PellSDKManager::GetAddiction(int time, Handler onResult) {
  std::string question = JsonOf({{"pl", PellSDKPlatform::getPLF().value_or("")},
                                 {"pid", retentionBaseData->Pid},
                                 {"serverid", retentionBaseData->ServerID},
                                 {"limit_time", time}});
  SDKLog("GetAddiction => " + question);
  AskWeb(CustormCallback::Addiction, "addiction/getaddiction", question, std::move(onResult));
}

// The number of `type` is both the key of the waiting handler and the type given to the library
// for its answer, so both calls must use the same one. These numbers start at 110, above
// kWebAction with 29, so they cannot collide with the library's own types in the same map.
void PellSDKManager::AskWeb(CustormCallback type, const char* function, const std::string& question, Handler onResult) {
  RegistCallBack(static_cast<int>(type), std::move(onResult));
  PellSDKPlatform::callUniversalWebFunction(static_cast<int>(type), function, question);
}

// ---- sharing ----

void PellSDKManager::ShareWeixin(const std::string& json, Handler onResult) {
  SDKLog(json);
  // The check stands before the registration, so a request that is not sent leaves no handler
  // behind to catch the answer to a later one.
  if (!isInit) return;
  RegistCallBack(static_cast<int>(CallBackType::kShareBack), std::move(onResult));
  PellSDKPlatform::shareWeixin(json);
}

void PellSDKManager::ShareScrennShot(const std::string& gameName, const std::string& picPath, bool sendFriend,
                                     Handler onResult, bool isCompress) {
  ShareWeixin(JsonOf({{"gamaName", gameName},
                      {"scene", sendFriend ? "0" : "1"},
                      {"type", "2"},
                      {"pIcon", Folders::DataPath() + "icon.png"},
                      {"pImagePath", picPath},
                      {"isCompress", isCompress ? "1" : "0"}}),
              std::move(onResult));
}

// RONDEL_GROUP_LINK is an address of the messenger, to which the group's key is appended.
void PellSDKManager::JoinQQGroup(const std::string&, const std::string&, const std::string& androidKey) {
  const char* setting = std::getenv("RONDEL_GROUP_LINK");
  std::string link = setting ? setting : "";
  // An empty link ends the test before OpenAddress is called and leads to the same warning as a
  // failed opening. The second argument is the link's scheme, the part before "://".
  if (link.empty() || !Device::OpenAddress(link + EscapeUrl(androidKey), link.substr(0, link.find("://"))))
    console::Warning("no messenger is known that could open the group");
}

// ---- notifications ----

void PellSDKManager::AddLocalNotification(const std::string& strKey, const std::string& strBody, int time,
                                          int repeatInterval) {
  if (!isInit) return;
  SDKLog(Format("AddLocalNotification key = {0}, time = {1} repeatInterval = {2}, body = {3}", strKey, time,
                repeatInterval, strBody));
  PellSDKPlatform::addLocalNotification(strKey, strBody, time, repeatInterval);
}
void PellSDKManager::CancelLocalNotification(const std::string& key) {
  if (!isInit) return;
  SDKLog("CancelLocalNotification key = " + key);
  PellSDKPlatform::cancelLocalNotification(key);
}
void PellSDKManager::CancelAllLocalNotification() {
  if (isInit) PellSDKPlatform::cancelAllLocalNotification();
}

void PellSDKManager::AddRemoteNotification() {
  // Enable can switch this off after the start too, unlike the local notifications. The member
  // "pid" carries RoleUid here, while GetAddiction sends Pid under that name.
  if (!isInit || !Enable) return;
  std::string question = JsonOf({{"serverid", retentionBaseData->ServerID}, {"pid", retentionBaseData->RoleUid}});
  SDKLog(question);
  PellSDKPlatform::addRemoteNotification(question);
}

int PellSDKManager::MakeNotifyTime(int offsetDay, const std::string& strTime) {
  auto moment = DateTime::Parse(strTime);
  if (!moment) return 0;
  // At 10:00, "08:00" with 0 days is over and moves to tomorrow, while "12:00" stays today. With 2
  // days both fall on the day after tomorrow. A time equal to the present one counts as over.
  bool isOver = offsetDay <= 0 && *moment <= DateTime::Now();
  return static_cast<int>(moment->AddDays(isOver ? 1 : offsetDay).ToUnixSeconds());
}

static void DescribePages() {
  using M = PellSDKManager;
  // AddLocalNotification is registered twice because a function pointer carries no default
  // arguments. The form with three arguments calls the C++ function, which fills in the repeat
  // interval of 1.
  Describe<M>()
      .Static("OpenWebView", &M::OpenWebView)
      .Static("CloseWebView", &M::CloseWebView)
      .Static("FillAndSignUrl", &M::FillAndSignUrl)
      .Static("GetSuperNotice", &M::GetSuperNotice)
      .Static("GetActivity", &M::GetActivity)
      .Static("GetBrowseActive", &M::GetBrowseActive)
      .Static("GetPlatformUserInfo", &M::GetPlatformUserInfo)
      .Static("GetAddiction", &M::GetAddiction)
      .Static("ShareWeixin", &M::ShareWeixin)
      .Static("ShareScrennShot", &M::ShareScrennShot)
      .Static("JoinQQGroup", &M::JoinQQGroup)
      .Static("AddLocalNotification", &M::AddLocalNotification)
      .Static(
          "AddLocalNotification", +[](const std::string& strKey, const std::string& strBody,
                                      int time) { M::AddLocalNotification(strKey, strBody, time); })
      .Static("CancelLocalNotification", &M::CancelLocalNotification)
      .Static("CancelAllLocalNotification", &M::CancelAllLocalNotification)
      .Static("AddRemoteNotification", &M::AddRemoteNotification)
      .Static("MakeNotifyTime", &M::MakeNotifyTime);
}
static const engine::Description kPagesTypes(&DescribePages, true);
