// What scripts do with tables and languages.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "config/RzConfig.h"
#include "engine/Files.h"
#include "scripting/ScriptState.h"

// Runs the helpers from Lua as scripts call them. Types are registered before the state exposes
// them, and the tables are loaded before the script asks for rows.
TEST(ConfigScripts, ReadSumAndRateRows) {
  app::RegisterAllTypes();
  engine::files::SetFolders("", testing::TempDir() + "no_patches", "");
  RzConfig::Instance().LoadAllEx();
  scripting::ScriptState state;
  state.ExposeTypes();
  // Lists from the helpers count from zero here: "0_20:1_3" gives item 0 with 20 pieces at
  // rewards[0] and item 1 with 3 at rewards[1]. The plan's 14 bytes are a 16-bit id of 7 and three
  // 32-bit numbers 1, 2 and 3, the last being the ticket; a single byte is too short and must
  // raise an error. SetLanguage takes the enum value as well as the plain number 2.
  state.Run(R"(
    local C = LuaSystem.ConfigHelper
    -- A row is the table's own; a sum is written into a new one.
    local kart = C.GetKartUnitCfg(ItemType.Kart, 1)
    assert(kart.name == "Comet" and C.GetKartUnitCfg(ItemType.Money, 1) == nil)
    local sum = C.AddToSrc(C.GetKartUnitCfg(ItemType.Tyre, 1), C.CopyToSrc(kart, C.NewRzUnit()))
    assert(sum.name == "Comet" and sum.max_speed > kart.max_speed)
    assert(C.CalPowerScore(sum) == C.CalPowerScore(99, 1, 1))
    -- A row that is missing changes nothing.
    for _, write in ipairs {C.CopyToSrc, C.AddToSrc} do assert(not pcall(write, nil, sum) and sum.name == "Comet") end
    assert(C.CalPowerLevel(0, 1, 0) > PowerLevel.B)

    -- Whole tables are live.
    local tracks = C.GetAllTrack()
    assert(tracks.Count > 2 and C.GetTrackById(1).trackLevelName == tracks[1].trackLevelName)

    -- Bytes of a row, there and back.
    local plan = RzEquipPlanUnitCfg()
    plan:Import("\7\0\1\0\0\0\2\0\0\0\3\0\0\0")
    assert(plan.id == 7 and plan.ticket == 3 and #plan:Export() == 14 and #plan:ExportCore() == 0)
    assert(not pcall(plan.Import, plan, "\7"))

    local rewards = C.StringToRewardItems("0_20:1_3")
    assert(rewards[1].Count == 3 and rewards[0]:ToDescString() == "Coins x20")
    local hide, show = C.GetRoleHatCfg(1)
    assert(hide[0] == "hair" and show == nil)
    assert(C.GetRandomPicByCfg(C.GetLoadCfgByLev(1)) == "" and C.GetLoadCfgByLev(100) == nil)

    LocalizationMgr.SetLanguage(LanguageType.CN)
    assert(LocalizationMgr.GetTextById("Track_0") == "棕榈湾")
    LocalizationMgr.SetLanguage(2)
    assert(LocalizationMgr.Format("Track_Length", {"3"}) == "3 m")
  )",
            "@test");
}
