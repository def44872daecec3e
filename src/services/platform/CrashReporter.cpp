// Starts the crash reports. The component is in the first scene.
#include <cstdlib>

#include "core/TextFormat.h"
#include "engine/Component.h"
#include "engine/Device.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "platform/CrashReports.h"
#include "resource/VersionHelper.h"

using namespace engine;

// Sets up the crash reports and supplies the facts about the machine that go into them. Start
// calls InitCrashSDK and then sets the scene tag that reports carry. InitCrashSDK chooses the
// report folder, installs the handlers and last registers MyLogCallbackExtrasHandler, which
// therefore runs once during Start and again at each exception message in the log. No state is
// kept here; CrashReports holds it.
class CrashReporter : public Component {
 public:
  void Start() override;
  void InitCrashSDK();
  static CrashReports::Extras MyLogCallbackExtrasHandler();

 private:
  using Level = CrashReports::Level;
  static std::string AppIDForAndroid() {
    const char* setting = std::getenv("RONDEL_CRASH_ID");
    // getenv gives null for an unset variable, and no string may be built from that.
    return setting ? setting : "";
  }
};

void CrashReporter::Start() {
  CrashReports::Log(Level::Info, "Quorrin Start()");
  InitCrashSDK();
  CrashReports::Log(Level::Warning, "started");
  CrashReports::SetScene(3450);
}

void CrashReporter::InitCrashSDK() {
  CrashReports::SetDebugMode(true);
  // Comes before the handlers, because it sets the folder they write to; with that still empty, a
  // report would land in the working directory.
  CrashReports::Initialise(AppIDForAndroid());
  CrashReports::EnableExceptionHandler();
  CrashReports::SetExtrasProvider(&MyLogCallbackExtrasHandler);
  CrashReports::Log(Level::Info, "set up");
}

// Its own log lines go through console::Info. An exception message from here would make the log
// listener call this provider again, without end.
CrashReports::Extras CrashReporter::MyLogCallbackExtrasHandler() {
  CrashReports::Log(Level::Plain, "extra handler");
  // Values that the graphics driver does not report are 0.
  CrashReports::Extras data = {{"ScreenSolution", Format("{0}x{1}", Screen::width, Screen::height)},
                               {"deviceModel", Device::Model()},
                               {"deviceName", Device::HostName()},
                               {"deviceType", "Desktop"},
                               {"deviceUId", Device::Identifier()},
                               {"gDId", "0"},
                               {"gDName", Device::graphicsName},
                               {"gDVdr", Device::graphicsVendor},
                               {"gDVer", Device::graphicsVersion},
                               {"gDVdrID", "0"},
                               {"graphicsMemorySize", std::to_string(Device::graphicsMegabytes)},
                               {"systemMemorySize", std::to_string(Device::SystemMemoryMegabytes())},
                               {"engineVersion", Patch::VersionHelper::ApplicationVersion}};
  CrashReports::Log(Level::Info, "Package extra data");
  return data;
}

static void DescribeCrashReporter() {
  Describe<CrashReporter>("CrashReporter", "Component")
      .Operation("InitCrashSDK", &CrashReporter::InitCrashSDK)
      .Static("MyLogCallbackExtrasHandler", &CrashReporter::MyLogCallbackExtrasHandler);
}
static const engine::Description kCrashReporterTypes(&DescribeCrashReporter);
