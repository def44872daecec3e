// Square codes by which players find each other: one phone shows a code, the other's camera reads it.
#include <algorithm>

#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/Vibration.h"
#include "engine/Console.h"
#include "engine/Preferences.h"
#include "engine/QrCode.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "engine/Ui.h"
#include "platform/PictureScanner.h"
#include "platform/YIM.h"
#include "scripting/LuaUtil.h"

using namespace engine;

static constexpr double kSecondsBetweenScans = 1;

std::shared_ptr<List> YIM::GenQRCodeFromID(const std::string& text, int width, int height) const {
  constexpr int kLargest = 2048;
  auto pixels = std::make_shared<std::vector<uint32_t>>();
  try {
    *pixels = QrCodePixels(text, std::clamp(width, 1, kLargest), std::clamp(height, 1, kLargest));
  } catch (const std::invalid_argument& reason) {
    console::Warning(std::string("no code is drawn: ") + reason.what());
  }
  auto list = std::make_shared<LiveList<uint32_t>>();
  list->items = pixels.get();
  list->keep = pixels;
  return list;
}

void YIM::InitScanCamera(RawImage* image) {
  std::string source = Preferences::GetString("ScanPictures");
  if (source.empty()) console::Warning("the setting ScanPictures names no picture and no folder of pictures");
  scanner_.reset();  // only one scanner can have the camera
  scanner_ = std::make_shared<PictureScanner>(source);
  scanImage_ = image;
  restartTime_ = 0;
  scanner_->onReady = [this](const CodeScanner::View& view) {
    if (scanImage_) {
      RectTransform& rect = *scanImage_->GetTransform().AsRect();
      rect.SetLocalEulerAngles(view.angles);
      rect.SetLocalScale(view.scale);
      scanImage_->texture = view.picture;
      float width = rect.Size().x;
      rect.SetSize(
          {width, width * static_cast<float>(view.picture->Height()) / static_cast<float>(view.picture->Width())});
    }
    restartTime_ = Time::RealtimeSinceStartup();
  };
}

void YIM::StartScanner() {
  std::shared_ptr<CodeScanner> scanner = scanner_;  // holds the scanner, because a script may close it in a callback
  if (!scanner) return;
  Guarded([&] {
    scanner->Update();
    if (restartTime_ == 0 || restartTime_ >= Time::RealtimeSinceStartup() || scanner != scanner_) return;
    restartTime_ = 0;
    scanner->Scan([this](const std::string&, const std::string& text) { OnCodeRead(text); });
  });
}

// Plans the next scan first, so that an error in the script does not stop scanning.
void YIM::OnCodeRead(const std::string& text) {
  scanner_->Stop();
  restartTime_ = Time::RealtimeSinceStartup() + kSecondsBetweenScans;
  Vibration::Instance().StartSingleVibrate(Vibration::Time::Medium, Vibration::Amplitude::Medium);
  LuaSystem::LuaUtil::CallMethod("IMControl", "OnQRCodeReadable", text);
}

void YIM::CloseScanCam() {
  scanImage_ = nullptr;
  scanner_ = nullptr;
  Log::LogInfo("BarcodeScanner.Destroy()");
}

static const Description kCodeTypes(
    [] {
      Describe<YIM>()
          .Operation("GenQRCodeFromID", &YIM::GenQRCodeFromID)
          .Operation("InitScanCamera", &YIM::InitScanCamera)
          .Operation("StartScanner", &YIM::StartScanner)
          .Operation("CloseScanCam", &YIM::CloseScanCam);
    },
    true);
