/*
 * Registers the described types of engine, tables, patching and game in one call. Two macro lists
 * name the describing functions, and each list is expanded twice: once into declarations, so no
 * headers are needed, and once into calls inside RegisterAllTypes.
 */
#include "app/Types.h"

#include "engine/Rooms.h"

// clang-format off
// Each file that describes classes has one function for it: those without a namespace, and those of LuaSystem.
#define GAME_TYPES(X)                                                                                                  \
  X(DescribeDateTime) X(DescribeLog) X(DescribeDateTimeHelper) X(DescribeTimerHelper) X(DescribeCacheDataHelper)       \
  X(DescribeJsonHelper) X(DescribeVibration) X(DescribeModules) X(DescribeApp) X(DescribeConfig)                       \
  X(DescribeLocalization) X(DescribeInGameResManager) X(DescribeDownloads) X(DescribeOutSourceLoadAB)                  \
  X(DescribeLaunch) X(DescribePellSDKPlatform) X(DescribePellSDKManager) X(DescribeScreenFit)                          \
  X(DescribeRzArtTrack) X(DescribeUIHelper) X(DescribeUguiManager) X(DescribeLocalizedComponents)
// These live in namespace LuaSystem. A name put in the wrong list is declared in the wrong
// namespace and fails at linking.
#define SCRIPT_TYPES(X)                                                                                                \
  X(DescribeConfigHelper)                                                                                              \
  X(DescribeLuaUtil) X(DescribeLuaManager) X(DescribeLuaBehaviour) X(DescribeLuaTransBase)                             \
  X(DescribeSoundManager) X(DescribePanelManager) X(DescribeDTMgr) X(DescribeResourceManager)
// clang-format on
#define DECLARE(name) void name();
#define CALL(name) name();

GAME_TYPES(DECLARE)
namespace LuaSystem {
SCRIPT_TYPES(DECLARE)
}
namespace config {
void DescribeRows();
}
namespace Patch {
void DescribeVersionHelper();
}

namespace app {

// The using directive lets the unqualified calls from SCRIPT_TYPES find their functions in
// LuaSystem. Engine types are registered before those of the game.
void RegisterAllTypes() {
  using namespace LuaSystem;
  engine::RegisterEngineTypes();
  config::DescribeRows();
  Patch::DescribeVersionHelper();
  GAME_TYPES(CALL)
  SCRIPT_TYPES(CALL)
}

}  // namespace app
