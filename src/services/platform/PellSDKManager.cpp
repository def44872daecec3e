/*
 * Starts the platform library and carries its answers back to the game. A question stores a
 * handler under its answer type and then calls the library; OnCallBack puts the raw answer into a
 * locked queue, and Update empties that queue once a frame, so handlers run in the game loop.
 * Dispatch parses an answer, removes its handler and either calls it or reports the error. Init
 * must succeed first, since isInit and Enable guard most questions. The rest builds tracking lines
 * and supplies channel, address and device id, with substitutes when the library is missing.
 */
#include "platform/PellSDKManager.h"

#include <chrono>
#include <cstdlib>

#include "config/GameConfig.h"
#include "core/Immortal.h"
#include "core/JsonHelper.h"
#include "core/Log.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/RoutineValues.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "platform/PellSDKPlatform.h"
#include "resource/VersionHelper.h"

using namespace engine;

namespace {

// Init adds this component so that the engine's frame loop drives PellSDKManager::Update.
class SDKBehaviour : public Component {
 public:
  void Update() override { PellSDKManager::Update(); }
};

const char* NameOf(SDKStage stage) {
  // The stage's number is the index, so the names must stay in the order of SDKStage, and a new
  // stage needs its name here too.
  static const char* const names[] = {"eNull", "eInit", "eLogin", "eGetServerList", "eGetHash", "eEnterMainGame"};
  return names[static_cast<int>(stage)];
}

// Answers that hold login data. Only the names of their members are logged.
bool IsSecret(int type) { return type == 2 || type == 4 || type == 16 || type == 21 || type == 112; }

// For a secret type the log gets member names and size in place of the values: {"pid":"7"} becomes
// "(pid; 11 characters)". Other types are logged unchanged.
std::string TextForLog(int type, const std::string& text) {
  if (!IsSecret(type)) return text;
  std::string names;
  try {
    // ToMap gives null when the text is valid JSON but not an object; names then stays empty and
    // only the size is told. A text that cannot be parsed is caught below, so logging does not
    // stop the answer from being handled.
    auto members = JsonHelper::Parse(text).ToMap();
    if (members)
      for (auto& [name, value] : members->entries) names += (names.empty() ? "" : ", ") + name.ToText();
  } catch (const std::exception&) {
    names = "no JSON";
  }
  return "(" + names + "; " + std::to_string(text.size()) + " characters)";
}

// The library's answer, or `otherwise` when the library is missing.
std::string AskOr(PellSDKPlatform::Optional (*ask)(), const std::string& otherwise) {
  try {
    // An answer without a value becomes an empty text. The substitute is used only when the call
    // throws, so callers can get "" from a library that is present.
    return ask().value_or("");
  } catch (const std::exception&) {
    return otherwise;
  }
}

}  // namespace

std::string PellSDKManager::JsonOf(std::initializer_list<std::pair<const char*, Value>> members) {
  auto json = std::make_shared<Map>();
  for (auto& [name, value] : members) json->Set(name, value);
  return JsonHelper::Write(json);
}

// ---- coming up ----

void PellSDKManager::Init(std::function<void(int)> onResult) {
  Immortal::Add<SDKBehaviour>();
  // Set before the checks below, so tracking data has a channel name even with the platform off.
  // TakeHash replaces it after a successful sign-in.
  retentionBaseData->Plosgn = GetPLName();
  if (isInit || !Enable) {
    // 0 is reported both when the platform is already running and when it is switched off, so
    // onResult(0) alone does not prove that it is available.
    if (onResult) onResult(0);
    return;
  }
  console::Info("PellSDK 初始化!!!");
  // Registered before initSDK, because the answer comes through OnCallBack. Dispatch lets errors
  // through for this type, so onResult also receives codes other than 0.
  RegistCallBack(static_cast<int>(CallBackType::kInit), [onResult](const Value& json) {
    int code = json["errornu"].To<int>();
    if (onResult) onResult(code);
    PellSDKPlatform::setDebugEnv(GameConfig::Instance().SdkDebugEnv);
  });
  try {
    PellSDKPlatform::initSDK("", &PellSDKManager::OnCallBack);
  } catch (const std::exception& error) {
    // The game can be played without the platform, so this is only a warning.
    console::Warning(std::string(error.what()) + "; the platform stays switched off");
    // Without this the handler would stay registered although its onResult is called with -1 just
    // below. Enable = false then keeps Update and the guarded questions away from the library.
    callBackHandle.erase(static_cast<int>(CallBackType::kInit));
    Enable = false;
    if (onResult) onResult(-1);
    return;
  }
  Stage = SDKStage::eInit;
  // Set as soon as initSDK returns without an exception; the result code follows later, through
  // the handler above.
  isInit = true;
}

void PellSDKManager::Update() {
  // After a failed start both flags are false, and the library is not touched again.
  if (!isInit && !Enable) return;
  // Ticking comes before OnMsgHandle, so answers that the library delivers during the tick are
  // handled in the same frame.
  PellSDKPlatform::tickLoop();
  OnMsgHandle();
  if (Input::GetKeyDown("escape")) PellSDKPlatform::onPressBack();
}

// ---- answers ----

void PellSDKManager::OnCallBack(int32_t backType, const char* values) {
  std::string text = values ? values : "";
  if (text.empty()) {
    SDKLog("onCallBack()=> call back value is empty  backType = " + std::to_string(backType));
    // An empty or null answer counts as success: errornu 0 passes OnErrorCheck, and the waiting
    // handler still runs.
    text = R"({"errornu":"0"})";
  }
  // The lock covers only the queue. No handler is called here, so game code does not run on
  // whatever thread the library calls from.
  std::lock_guard guard(lock);
  sdkCallBackCahe.push({backType, std::move(text)});
}

// There is one handler for each answer type; asking again before the answer has come replaces the
// earlier handler, which is then never called.
void PellSDKManager::RegistCallBack(int id, Handler callBack) { callBackHandle[id] = std::move(callBack); }

void PellSDKManager::OnMsgHandle() {
  while (true) {
    SDKCallBack message;
    {
      // The lock is released before Dispatch runs. A handler may ask a new question, and if the
      // library answers it at once, OnCallBack can take the lock without blocking.
      std::lock_guard guard(lock);
      if (sdkCallBackCahe.empty()) return;
      message = std::move(sdkCallBackCahe.front());
      sdkCallBackCahe.pop();
    }
    try {
      // The message has already left the queue, so an answer that fails is not tried again.
      Dispatch(message);
    } catch (const std::exception& error) {
      // The other answers stay in the queue until the next frame.
      return console::Error("platform answer " + std::to_string(message.Type) + ": " + error.what());
    }
  }
}

void PellSDKManager::Dispatch(const SDKCallBack& message) {
  int type = message.Type;
  SDKLog("onCallBack()=> onCallBack backType = " + std::to_string(type) +
         " values = " + TextForLog(type, message.Value));
  Value json = JsonHelper::StringToJson(message.Value);
  auto found = callBackHandle.find(type);
  if (found == callBackHandle.end()) {
    console::Info("UnHandle sdk callback typeid = " + std::to_string(type));
    // Answers that nobody waits for go to this common handler, without the error check, so it has
    // to look at errornu itself.
    if (UnRegistHandle) UnRegistHandle(type, json);
    return;
  }
  // Moved out and erased before the call, so a handler serves one answer and can register a
  // successor for the same type while it runs.
  Handler handler = std::move(found->second);
  callBackHandle.erase(found);
  // These two handlers need failures as well: the first passes the code on to onResult, and the
  // second ends the wait in GetAppleReview.
  bool wantsErrors =
      type == static_cast<int>(CallBackType::kInit) || type == static_cast<int>(CallBackType::kGetAppleReview);
  // On an error the handler is dropped uncalled, and only errorHandle learns of it.
  if (!wantsErrors && OnErrorCheck(type, json)) return;
  if (handler) handler(json);
}

bool PellSDKManager::OnErrorCheck(int type, const Value& json) {
  // True means that the answer was an error and has been dealt with here. With errornu 5 the code
  // is logged, errorHandle gets the type, 5 and the description, if there is one, and Dispatch
  // stops.
  int code = json["errornu"].To<int>();
  if (code == 0) return false;
  auto description = json["errordesc"].To<std::optional<std::string>>();
  SDKLog(Format("error in call back {0}, ec = {1}, desc = {2}", type, code, description.value_or("")));
  if (errorHandle) errorHandle(type, code, description);
  return true;
}

void PellSDKManager::SDKLog(const std::string& log) {
  console::Info(Format("PellSDKManager : {0}, stage = {1}", log, NameOf(Stage)));
  Log::LogInfo(log);
}

// ---- questions at the start ----

void PellSDKManager::GetVersionInfo() {
  // The exchange tests and clears the flag in one step, so the question goes out once until
  // scripts set the flag again. Before Init the first test ends the line early and the flag
  // survives for a later call.
  if (!isInit || !std::exchange(NeedRequestVersion, false)) return;
  RegistCallBack(static_cast<int>(CallBackType::kGetVersion), [](const Value& json) { PackageVersionInfo = json; });
  PellSDKPlatform::getVersionInfo(JsonOf({{"scriptVersion", Patch::VersionHelper::GetCurrResVersion()},
                                          {"packageVersion", Patch::VersionHelper::PackageVersion()}}));
}

Routine PellSDKManager::GetAppleReview() {
  if (!Enable) {
    AppleReview = std::make_shared<AppleReviewInfo>(AppleReviewInfo{.ret = 412});
    co_return;
  }
  // Shared with the handler, because the answer may arrive after the routine has stopped waiting.
  // A late answer still fills AppleReview.
  auto answered = std::make_shared<bool>(false);
  RegistCallBack(static_cast<int>(CallBackType::kGetAppleReview), [answered](const Value& json) {
    *answered = true;
    using Text = std::optional<std::string>;
    // ret, msg, applereview and ip are filled by position, in the order of the struct's fields.
    AppleReview = std::make_shared<AppleReviewInfo>(AppleReviewInfo{
        json["ret"].To<int>(), json["msg"].To<Text>(), json["applereview"].To<int>(), json["ip"].To<Text>()});
  });
  std::string question = JsonOf({{"version", Patch::VersionHelper::PackageVersion()}});
  console::Info(question);
  PellSDKPlatform::getAppleReview(question);
  // Unscaled time keeps the limit at three real seconds even if the game is paused or slowed.
  // Asked at 10.0, the routine gives up in the first frame after 13.0 and leaves AppleReview as it
  // was.
  float start = Time::unscaledTime;
  while (!*answered && Time::unscaledTime - start <= 3) co_yield nullptr;
}

// ---- tracking ----

void RetentionBaseData::Clear() { ServerID = Pid = RoleUid = ""; }

std::string RetentionBaseData::ToLogString(const std::string& log) {
  // Asked for once and then kept; Clear does not empty it, so the id stays the same across
  // sign-ins.
  if (Uuid.empty()) Uuid = PellSDKManager::GetUUID();
  // Fields are told apart by position, so an empty one still keeps its bar: server "12", player
  // "7" and no role begin with OnEvent|12|7|, and nothing stands between the bars of the role.
  return "[\"OnEvent|" + ServerID + "|" + Pid + "|" + Plosgn + "|" + RoleUid + "|" +
         std::to_string(PellSDKManager::CalcNotifyTime(0)) + "|" + Uuid + "|" + log + "\"]";
}

void PellSDKManager::Retention(const std::string& log) {
  std::string line = JsonOf({{"content", retentionBaseData->ToLogString(log)}});
  if (!isInit || !Enable) return;
  console::Info(line);
  PellSDKPlatform::retention(line);
}

int PellSDKManager::CalcNotifyTime(int offsetSecond) {
  // Seconds since 1970, moved by the offset: 0 gives now, as tracking uses it, and 60 gives one
  // minute from now.
  auto now = std::chrono::system_clock::now().time_since_epoch();
  return static_cast<int>(std::chrono::duration_cast<std::chrono::seconds>(now).count() + offsetSecond);
}

// ---- channel, address, device ----

std::string PellSDKManager::GetPLName() { return AskOr(&PellSDKPlatform::getPLF, "xufyh"); }
std::string PellSDKManager::GetHost() {
  // The environment variable matters only if the library cannot be asked, and localhost only if
  // the variable is not set either.
  const char* setting = std::getenv("RONDEL_PLATFORM_URL");
  return AskOr(&PellSDKPlatform::getHostF, setting ? setting : "https://localhost");
}
std::string PellSDKManager::GetUUID() { return AskOr(&PellSDKPlatform::getUUIDF, Device::Identifier()); }

static void SetRetentionBaseData(std::shared_ptr<RetentionBaseData> data) {
  // Refused because Init, TakeHash, LogOut and Retention use the pointer without a check.
  if (!data) throw std::invalid_argument("retentionBaseData cannot be nil");
  PellSDKManager::retentionBaseData = std::move(data);
}

static void DescribePellSDKManager() {
  using M = PellSDKManager;
  DescribeEnum types("CallBackType");
  // NAME makes the script name and the value from the same word, so the two cannot drift apart. A
  // new callback type has to be added to this list before scripts can see it.
  static constexpr std::pair<const char*, CallBackType> kTypes[] = {
#define NAME(name) {#name, CallBackType::name}
      NAME(kInit),
      NAME(kLogin),
      NAME(kGetServerlist),
      NAME(kGetHash),
      NAME(kGetVersion),
      NAME(kQuit),
      NAME(kLogout),
      NAME(kCrash),
      NAME(kDiffAccount),
      NAME(kShareBack),
      NAME(kPlayFinish),
      NAME(kLowMemory),
      NAME(kHandleOpenURL),
      NAME(kShowLogoFinish),
      NAME(kGetLoginedServerInfo),
      NAME(kGetNotice),
      NAME(kQuestion),
      NAME(kGetAppleReview),
      NAME(kGetSuperNotice),
      NAME(kGetUserInformation),
      NAME(kGetBrowseActive),
      NAME(kGetForceFix),
      NAME(kHandleUrl),
      NAME(kGetSwitch),
      NAME(kClipImage),
      NAME(kWebAction)
#undef NAME
  };
  for (auto& [name, value] : kTypes) types.Constant(name, value);
  DescribeEnum("CustormCallback")
      .Constant("SuperNotice", CustormCallback::SuperNotice)
      .Constant("SuperNoticePoster", CustormCallback::SuperNoticePoster)
      .Constant("PlatformUserInfo", CustormCallback::PlatformUserInfo)
      .Constant("Addiction", CustormCallback::Addiction);
  Describe<SDKBehaviour>("SDKBehaviour", "Component");
  Describe<AppleReviewInfo>("AppleReviewInfo")
      .Constructor<>()
      .Field("ret", &AppleReviewInfo::ret)
      .Field("msg", &AppleReviewInfo::msg)
      .Field("applereview", &AppleReviewInfo::applereview)
      .Field("ip", &AppleReviewInfo::ip)
      .Operation("IsInReview", &AppleReviewInfo::IsInReview);
  Describe<RetentionBaseData>("RetentionBaseData")
      .Constructor<>()
      .Field("ServerID", &RetentionBaseData::ServerID)
      .Field("Pid", &RetentionBaseData::Pid)
      .Field("Plosgn", &RetentionBaseData::Plosgn)
      .Field("RoleUid", &RetentionBaseData::RoleUid)
      .Field("Uuid", &RetentionBaseData::Uuid)
      .Operation("Clear", &RetentionBaseData::Clear)
      .Operation("ToLogString", &RetentionBaseData::ToLogString);
  // AppleReview and Stage have getters only, so scripts can read but not replace them, while
  // retentionBaseData is set through the null check above.
  Describe<M>("PellSDKManager")
      .Static("Init", &M::Init)
      .Static("Update", &M::Update)
      .Static("RegistCallBack", &M::RegistCallBack)
      .Static("SetErrorHandle", &M::SetErrorHandle)
      .Static("GetVersionInfo", &M::GetVersionInfo)
      .Static("GetAppleReview", &M::GetAppleReview)
      .Static("Retention", &M::Retention)
      .Static("CalcNotifyTime", &M::CalcNotifyTime)
      .Static("GetPLName", &M::GetPLName)
      .Static("GetHost", &M::GetHost)
      .Static("GetUUID", &M::GetUUID)
      .StaticProperty("IsInit", &M::IsInit)
      .StaticProperty("IsInReview", &M::IsInReview)
      .StaticProperty(
          "AppleReview", +[] { return M::AppleReview; })
      .StaticProperty(
          "Stage", +[] { return M::Stage; })
      .StaticField("Enable", &M::Enable)
      .StaticField("NeedRequestVersion", &M::NeedRequestVersion)
      .StaticField("PackageVersionInfo", &M::PackageVersionInfo)
      .StaticProperty(
          "retentionBaseData", +[] { return M::retentionBaseData; }, &SetRetentionBaseData)
      .StaticField("UnRegistHandle", &M::UnRegistHandle);
}
static const engine::Description kPellSDKManagerTypes(&DescribePellSDKManager);
