// The way from the sign-in to the login hash, and the platform's own pages about the account.
#include <algorithm>
#include <stdexcept>

#include "core/JsonHelper.h"
#include "engine/Console.h"
#include "engine/Preferences.h"
#include "engine/Types.h"
#include "platform/PellSDKManager.h"
#include "platform/PellSDKPlatform.h"
#include "resource/VersionHelper.h"

using namespace engine;

namespace {

// Works on its own copy and keeps just the digits 0 to 9, so "s12" becomes "12" and a text without
// digits becomes empty.
std::string DigitsOf(std::string text) {
  std::erase_if(text, [](char letter) { return letter < '0' || letter > '9'; });
  return text;
}

// Turns an absent member into an exception that names it. Inside an answer's handler, OnMsgHandle
// catches this and logs it, so a broken answer does not pass for an empty value.
Value MemberOf(const Value& json, const char* name) {
  Value member = json[name];
  if (member.IsNone()) throw std::runtime_error(std::string("the answer has no member ") + name);
  return member;
}

std::shared_ptr<ServerInformation> ReadServer(const Value& item) {
  auto number = [&](const char* name) { return MemberOf(item, name).To<int>(); };
  auto text = [&](const char* name) { return MemberOf(item, name).ToText(); };
  // The values are matched to the fields by position, so their order must follow the declaration
  // of ServerInformation. Each of the nine members is required: if one is absent, MemberOf throws
  // and no server is made.
  return std::make_shared<ServerInformation>(ServerInformation{text("groupid"), text("name"), number("status"),
                                                               number("hot"), number("new"), number("tj"),
                                                               number("serverIndex"), number("port"), text("host")});
}

// The setting is stored the other way round: 0 means the player wants the tool bar, any other
// value means it is hidden.
constexpr char kHideToolBar[] = "HideToolBar";
bool WantsToolBar() { return Preferences::GetInt(kHideToolBar) == 0; }
void ShowToolBar(bool show) { show ? PellSDKPlatform::showToolBar() : PellSDKPlatform::hideToolBar(); }

}  // namespace

void SdkCacheData::Clear() {
  Uid = 0;
  // An empty object, not an empty Value, stands for "no hash yet". Until TakeHash stores an answer
  // with a serverID, GetServerId throws.
  HashValue = JsonHelper::Parse("{}");
  ServerInfoList.clear();
}

std::string SdkCacheData::GetServerId() const { return DigitsOf(MemberOf(HashValue, "serverID").ToText()); }

// ---- signing in ----

void PellSDKManager::Login(Handler onResult) {
  // Before Init has succeeded the call does nothing at all, and onResult is dropped without being
  // called. The other questions to the platform in this part do the same.
  if (!isInit) return;
  // Uid, hash and server list belong to the previous sign-in, so they go before the new one is
  // asked for, not when its answer arrives.
  cacheData.Clear();
  RegistCallBack(static_cast<int>(CallBackType::kLogin), std::move(onResult));
  PellSDKPlatform::login();
  Stage = SDKStage::eLogin;
}

void PellSDKManager::LogOut(Handler onResult) {
  if (!isInit) return;
  cacheData.Clear();
  // This empties the server, player and role ids but leaves Plosgn and Uuid, which do not depend
  // on who is signed in.
  retentionBaseData->Clear();
  RegistCallBack(static_cast<int>(CallBackType::kLogout), std::move(onResult));
  PellSDKPlatform::logout();
  // The platform itself stays up, so the stage falls back to eInit and not to eNull. It changes at
  // once, without waiting for the answer.
  Stage = SDKStage::eInit;
}

void PellSDKManager::GetLoginedServerInfo(const std::string& pid, Handler onResult) {
  if (!isInit) return;
  RegistCallBack(static_cast<int>(CallBackType::kGetLoginedServerInfo), std::move(onResult));
  PellSDKPlatform::getLoginedServerInfo(JsonOf({{"pid", pid}}));
}

void PellSDKManager::SendInformationToPlatform(const std::string& json) {
  // Both flags count, because scripts can set Enable to false after isInit has become true.
  if (isInit && Enable) PellSDKPlatform::sendInformationToPlatform(json);
}

// ---- the game servers ----

void PellSDKManager::GetServerList(ServerListHandler onResult) {
  if (!isInit) return;
  RegistCallBack(static_cast<int>(CallBackType::kGetServerlist), [onResult](const Value& answer) {
    console::Info("GetServerList return");
    // The cache is renewed before the caller hears of it, so onResult can already use
    // SelecrServerInfo. If the answer is malformed, the exception skips onResult.
    TakeServerList(answer);
    if (onResult) onResult(cacheData.ServerInfoList, answer["root"]);
  });
  PellSDKPlatform::getServerList(JsonOf({{"scriptVersion", Patch::VersionHelper::GetCurrResVersion()},
                                         {"packageVersion", Patch::VersionHelper::ApplicationVersion}}));
  // The stage names the last step that was asked for; it does not mean that the list has arrived.
  Stage = SDKStage::eGetServerList;
}

void PellSDKManager::TakeServerList(const Value& answer) {
  // Read before the list is cleared, so an answer without "root" throws here and leaves the former
  // list in place.
  Value items = MemberOf(answer, "root")["item"];
  cacheData.ServerInfoList.clear();
  for (int i = 0; i < items.Count(); ++i) cacheData.ServerInfoList.push_back(ReadServer(items[i]));
}

std::shared_ptr<ServerInformation> PellSDKManager::SelecrServerInfo() {
  const auto& servers = cacheData.ServerInfoList;
  // Null is returned just for an empty list. Otherwise an unknown id falls back to the first
  // server: with servers "1" and "2" and currServerId "7", the result is server "1".
  if (servers.empty()) return nullptr;
  auto chosen =
      std::find_if(servers.begin(), servers.end(), [](auto& server) { return server->ServerId == currServerId; });
  return chosen == servers.end() ? servers.front() : *chosen;
}

void PellSDKManager::GetHash(const std::string& serverId, Handler onResult) {
  if (!isInit) return;
  RegistCallBack(static_cast<int>(CallBackType::kGetHash), [onResult](const Value& answer) {
    TakeHash(answer);
    if (onResult) onResult(answer);
  });
  // The choice is remembered before the platform confirms it, and TakeHash replaces it with the id
  // from the answer. An empty id clears the choice, and no question is sent.
  currServerId = serverId;
  if (serverId.empty()) return;
  std::string question = JsonOf({{"group_id", serverId}});
  SDKLog("OnPlantformGetHash sb = " + question);
  PellSDKPlatform::getHash(question);
  Stage = SDKStage::eGetHash;
}

void PellSDKManager::TakeHash(const Value& answer) {
  // Stored even when the platform refused, so that scripts can read the reason from CacheData. The
  // err_code checked next is separate from errornu, which OnErrorCheck has already tested before
  // this runs.
  cacheData.HashValue = answer;
  if (answer["err_code"].To<int>() != 0) return;
  currServerId = MemberOf(answer, "serverID").ToText();
  // currServerId keeps the full text while the tracking data gets digits only: "s12" is kept as
  // "s12" here and as "12" there.
  retentionBaseData->ServerID = DigitsOf(currServerId);
  retentionBaseData->Pid = answer["pid"].ToText();
  retentionBaseData->Plosgn = answer["plosgn"].ToText();
}

// ---- the platform's own pages ----

bool PellSDKManager::HasUserCenter() {
  if (!isInit || !Enable) return false;
  std::string name = PellSDKPlatform::getUserCenterNameF().value_or("");
  // The platform may give no name, an empty one or the word "null"; all three mean that there is
  // no user centre.
  return !name.empty() && name != "null";
}
void PellSDKManager::OpenUserCenter() {
  if (isInit && Enable) PellSDKPlatform::enterUserCenter();
}

bool PellSDKManager::SetToolBarState(bool enable) {
  // The wish is saved even while the platform is off, and UpdateToolBar applies it if the platform
  // is running.
  Preferences::SetInt(kHideToolBar, enable ? 0 : 1);
  return UpdateToolBar();
}
bool PellSDKManager::UpdateToolBar() {
  if (isInit && Enable) ShowToolBar(WantsToolBar());
  // Returns what the player wants, which may differ from what is on the screen while the platform
  // is off.
  return WantsToolBar();
}
void PellSDKManager::ActiveToolBar(bool active) {
  // Shows or hides the bar for the moment without saving anything. A player who has hidden it
  // keeps it hidden, even when active is true.
  if (isInit && Enable && WantsToolBar()) ShowToolBar(active);
}

// Describes the account types for scripts. Describe<M>() has no name here because
// PellSDKManager.cpp gives the class its name.
static void DescribeAccount() {
  using M = PellSDKManager;
  Describe<ServerInformation>("ServerInformation")
      .Constructor<>()
      .Field("ServerId", &ServerInformation::ServerId)
      .Field("ServerName", &ServerInformation::ServerName)
      .Field("State", &ServerInformation::State)
      .Field("Hot", &ServerInformation::Hot)
      .Field("New", &ServerInformation::New)
      .Field("TJ", &ServerInformation::TJ)
      .Field("Index", &ServerInformation::Index)
      .Field("Port", &ServerInformation::Port)
      .Field("Host", &ServerInformation::Host)
      .Field("OpenDateTime", &ServerInformation::OpenDateTime);
  Describe<SdkCacheData>("SdkCacheData")
      .Constructor<>()
      .Field("Uid", &SdkCacheData::Uid)
      .Field("HashValue", &SdkCacheData::HashValue)
      .Field("ServerInfoList", &SdkCacheData::ServerInfoList)
      .Operation("Clear", &SdkCacheData::Clear)
      .Operation("GetServerId", &SdkCacheData::GetServerId);
  Describe<M>()
      .Static("Login", &M::Login)
      .Static("LogOut", &M::LogOut)
      .Static("GetServerList", &M::GetServerList)
      .Static("GetHash", &M::GetHash)
      .Static("GetLoginedServerInfo", &M::GetLoginedServerInfo)
      .Static("SendInformationToPlatform", &M::SendInformationToPlatform)
      .Static("HasUserCenter", &M::HasUserCenter)
      .Static("OpenUserCenter", &M::OpenUserCenter)
      .Static("SetToolBarState", &M::SetToolBarState)
      .Static("UpdateToolBar", &M::UpdateToolBar)
      .Static("ActiveToolBar", &M::ActiveToolBar)
      .StaticProperty("SelecrServerInfo", &M::SelecrServerInfo)
      .StaticProperty("CacheData", &M::CacheData)
      .StaticProperty("ServerID", &M::ServerID);
}
static const engine::Description kAccountTypes(&DescribeAccount, true);
