#include "app/Types.h"

#include "engine/Rooms.h"

// One for each file that describes classes.
#define DESCRIPTIONS(X)                                                                                                     \
  X(DescribeDateTime) X(DescribeLog) X(DescribeDateTimeHelper) X(DescribeTimerHelper) X(DescribeCacheDataHelper)             \
  X(DescribeJsonHelper) X(DescribeVibration) X(DescribeModules) X(DescribeApp) X(DescribeConfig) X(DescribeLocalization)     \
  X(config::DescribeRows) X(LuaSystem::DescribeConfigHelper) X(LuaSystem::DescribeLuaUtil) X(LuaSystem::DescribeLuaManager)  \
  X(LuaSystem::DescribeLuaBehaviour) X(LuaSystem::DescribeLuaTransBase) X(LuaSystem::DescribeSoundManager)                   \
  X(LuaSystem::DescribePanelManager) X(LuaSystem::DescribeDTMgr) X(LuaSystem::DescribeResourceManager)                       \
  X(Patch::DescribeVersionHelper) X(DescribeInGameResManager) X(DescribeDownloads) X(DescribeOutSourceLoadAB)                \
  X(DescribeLaunch) X(DescribePellSDKPlatform) X(DescribePellSDKManager) X(DescribeScreenFit) X(DescribeUIHelper)            \
  X(DescribeUguiManager) X(DescribeLocalizedComponents)

#define DECLARE(name) void name();
namespace config { DECLARE(DescribeRows) }
namespace Patch { DECLARE(DescribeVersionHelper) }
namespace LuaSystem {
DECLARE(DescribeConfigHelper) DECLARE(DescribeLuaUtil) DECLARE(DescribeLuaManager) DECLARE(DescribeLuaBehaviour) DECLARE(DescribeLuaTransBase)
DECLARE(DescribeSoundManager) DECLARE(DescribePanelManager) DECLARE(DescribeDTMgr) DECLARE(DescribeResourceManager)
}
DECLARE(DescribeDateTime) DECLARE(DescribeLog) DECLARE(DescribeDateTimeHelper) DECLARE(DescribeTimerHelper) DECLARE(DescribeCacheDataHelper)
DECLARE(DescribeJsonHelper) DECLARE(DescribeVibration) DECLARE(DescribeModules) DECLARE(DescribeApp) DECLARE(DescribeConfig) DECLARE(DescribeLocalization)
DECLARE(DescribeInGameResManager) DECLARE(DescribeDownloads) DECLARE(DescribeOutSourceLoadAB) DECLARE(DescribeLaunch) DECLARE(DescribePellSDKPlatform)
DECLARE(DescribePellSDKManager) DECLARE(DescribeScreenFit) DECLARE(DescribeUIHelper) DECLARE(DescribeUguiManager) DECLARE(DescribeLocalizedComponents)

namespace app {

void RegisterAllTypes() {
  engine::RegisterEngineTypes();
#define CALL(name) ::name();
  DESCRIPTIONS(CALL)
}

}  // namespace app
