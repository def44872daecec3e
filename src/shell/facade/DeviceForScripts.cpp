// Functions for menu scripts about the device, its settings and the publisher's platform. Scripts call them on the
// UguiManager.
#include "core/JsonHelper.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "core/Vibration.h"
#include "effects/RzGFXQuality.h"
#include "engine/Bundle.h"
#include "engine/Device.h"
#include "engine/SceneLoading.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "platform/PellSDKManager.h"
#include "resource/VersionHelper.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"
#include "ui/ScreenFit.h"
#include "ui/UguiManager.h"

using namespace engine;
using U = mygui::UguiManager;

// Wraps the model in a JSON object with the single key "modelPhone". GetSystemDeviceName in the
// table below returns the same text bare.
static std::string GetSystemDeviceNameJson(U&) {
  auto json = std::make_shared<Map>();
  json->Set("modelPhone", Device::Model());
  return JsonHelper::Write(json, -1);
}

// Compares the device's API level with the number in the text asset "AndroidRequest". The
// comparison is strict: the number is the highest level that is still refused. With 21 in the
// asset, level 21 gives false and level 22 gives true.
static bool IsAndroidLevelOk(U&) {
  const int level = RzUtility::GetAndroidApiLevel();
  Log::LogInfo("--------->check android sdk level:");
  auto* text = resources::Load<TextAsset>("AndroidRequest");
  // A missing asset and a text that is not a number both count as 0, so every level from 1 up
  // passes then.
  int required = text ? StringUtils::ParseInt(text->text).value_or(0) : 0;
  Log::LogInfo("--------->require android sdk level:" + std::to_string(required));
  bool ok = level > required;
  Log::LogInfo((ok ? "--------->android sdk level is ok:" : "--------->android sdk level too low:") +
               std::to_string(level));
  return ok;
}

// Opens a web page over the area that an object of the UI covers. The area is taken once, at the
// call, so the page does not follow the object if it moves later. Without an object or a
// RectTransform nothing opens.
static void ShowWebView(U& ui, SceneObject* go, const std::string& strUrl) {
  RectTransform* rect = go ? go->GetRect() : nullptr;
  if (!rect) return;
  Vector3 corners[4];
  rect->WorldCorners(corners);
  // Two opposite corners are enough to get the position and size of the rectangle: corner 0 has
  // the lowest x and y, corner 2 the highest.
  Vector2 low = ui::WorldToScreen(ui.UICamera(), corners[0]), high = ui::WorldToScreen(ui.UICamera(), corners[2]);
  RzData& data = RzData::Instance();
  // Converts from the present screen size to the one kept in RzData. If that is 2400 wide and the
  // screen is now 1200, the scale is 2, and a rectangle from x 100 to x 500 opens at 200 with a
  // width of 800.
  Vector2 scale{static_cast<float>(data.InitScreenWidth) / Screen::Size().x,
                static_cast<float>(data.InitScreenHeight) / Screen::Size().y};
  // Fractions are cut only after scaling, so the error stays below one unit. The 108 is added
  // after scaling too, so it is the same at every screen size.
  PellSDKManager::OpenWebView(strUrl, static_cast<int>(scale.x * (high.x - low.x)),
                              static_cast<int>(scale.y * (high.y - low.y)), static_cast<int>(scale.x * low.x),
                              static_cast<int>(scale.y * low.y) + 108, false, false);
}
// Needs no conversion like that in ShowWebView: the size comes straight from ScreenFit and the
// corner is 0, 0.
static void ShowWebViewFullScreen(U&, const std::string& strUrl) {
  PellSDKManager::OpenWebView(strUrl, ScreenFit::ScreenWidth, ScreenFit::ScreenHeight, 0, 0, true, true);
}

// The version is the third line of the text asset "BuildData". A text of "a", "b" and "2.3.0" on
// separate lines gives "2.3.0". With fewer lines, or without the asset, the answer is "1.0.0".
static std::string GetMainVersion(U&) {
  auto* data = resources::Load<TextAsset>("BuildData");
  auto lines = StringUtils::Split(data ? data->text : "", '\n');
  return lines.size() > 2 ? lines[2] : "1.0.0";
}

// Builds one line of text for the platform. Tag "shop", ids 3 and 1 and ext "x" give
// guide|{Tag:shop,MainID:3,SubId:1,Extend:x}. It only resembles JSON, since names and texts have
// no quotes.
void U::SendMarkStep(const std::string& tag, int mainId, int subId, const std::string& ext) {
  PellSDKManager::Retention("guide|{Tag:" + tag + ",MainID:" + std::to_string(mainId) +
                            ",SubId:" + std::to_string(subId) + ",Extend:" + ext + "}");
}

// Scripts find these functions by the strings below, so a C++ function can be renamed freely, but
// a changed string breaks the scripts that use it. That holds for odd spellings such as
// "GetDefautlGFXQualityLevel" too.
static const Description deviceForScripts(
    [] {
      // The plus before a lambda turns it into a plain function pointer, which works only as long
      // as the lambda captures nothing. The first parameter of an operation is the UguiManager on
      // which the script calls it.
      Describe<U>()
          .Operation(
              "GetSystemDeviceName", +[](U&) { return Device::Model(); })
          .Operation("GetSystemDeviceNameJson", &GetSystemDeviceNameJson)
          .Operation(
              "GetSystemUID", +[](U&) { return PellSDKManager::GetUUID(); })
          .Operation(
              "GetHashPid", +[](U&) { return SDKConfig::HashPid; })
          .Operation(
              "GetHashValue", +[](U&) { return SDKConfig::HashValue; })
          .Operation(
              "IsGyroSupport", +[](U&) { return bool(Device::attitude); })
          .Operation("IsAndroidLevelOk", &IsAndroidLevelOk)
          .Operation("ShowWebView", &ShowWebView)
          .Operation("ShowWebViewFullScreen", &ShowWebViewFullScreen)
          .Operation("GetMainVersion", &GetMainVersion)
          .Operation(
              "SetVibrationOn", +[](U&, bool on) { Vibration::Instance().SetVibrationOn(on); })
          .Operation(
              "GetVibrationState", +[](U&) { return Vibration::Instance().GetVibrationState(); })
          .Operation(
              "SetHighResOn", +[](U&, bool on) { RzGFXQuality::Instance().SetHighResOn(on); })
          .Operation(
              "GetHighResState", +[](U&) { return RzGFXQuality::Instance().HighRes(); })
          .Operation(
              "SetHighFpsOn", +[](U&, bool on) { RzGFXQuality::Instance().SetHighFpsOn(on); })
          .Operation(
              "GetHighFpsState", +[](U&) { return RzGFXQuality::Instance().HighFps(); })
          .Operation(
              "GetGFXQualityLevel", +[](U&) { return RzGFXQuality::Instance().cur_gfx_level(); })
          .Operation(
              "GetDefautlGFXQualityLevel", +[](U&) { return RzGFXQuality::Instance().DefaultGFXQualityLevel(); })
          .Operation(
              "SetGFXQualityLevel", +[](U&, int level) { RzGFXQuality::Instance().Apply(level); })
          .Operation(
              "EnableGfxDebug", +[](U&) { RzGFXQuality::Instance().gfx_debug = true; })
          .Operation(
              "DisableGfxDebug", +[](U&) { RzGFXQuality::Instance().gfx_debug = false; })
          // Static, but scripts may call them on the object too.
          .Static("GetVersionString", &Patch::VersionHelper::GetVersionString)
          .Static("SendMarkStep", &U::SendMarkStep);
    },
    true);
