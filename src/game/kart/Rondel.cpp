/*
 * Builds a kart from config rows, model and effects, and answers questions about its standing in
 * the race. Awake finds the components; UpdateKartArt then stores who drives what, sums the
 * driving values, looks up the driver's skill and builds the model, and these results are what
 * Start, InitSelfKart and the shadow and colour methods work on. The kart reaches the HUD, the
 * local kart and the shadow manager through ShownRace(), and the config rows through Tables().
 * Nearly all steps tolerate a kart without a model or effects, so such a kart still has its values
 * and skill.
 */
#include "kart/Rondel.h"

#include <algorithm>

#include "core/StringUtils.h"
#include "core/Vibration.h"
#include "effects/EffectPlayer.h"
#include "effects/RzGFXQuality.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/KartParts.h"
#include "kart/KartShadows.h"
#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "kart/SpringRod.h"
#include "resource/InGameResManager.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"

using namespace engine;
using LuaSystem::LuaValue;

static const RzConfig& Tables() { return RzConfig::Instance(); }

// ---- questions ----

bool Rondel::IsSelf() const { return ShownRace().main_player == this; }

RaceDisplay* Rondel::CachedUIManager() { return ShownRace().InGameUIManager; }
// Null for karts other than the local one, so a caller needs just one test before it shows
// something. CachedUIManager makes no such distinction.
RaceDisplay* Rondel::OwnHud() const { return IsSelf() ? CachedUIManager() : nullptr; }

float Rondel::WheelWidth() const { return kartArt ? kartArt->wheelWidth : 1; }

// Without a model the kart counts as rolling (1), not as changing (0).
int Rondel::GetWheelState() const { return kartArt ? kartArt->kartWheelState : 1; }

// In a drift the result leans to the side of the drift, whatever the steering: drifting right, a
// turn of 0 gives 0.6, a turn of 1 gives 1 and a turn of -1 still gives 0.2. `straight` matters
// only outside drifts, so KartTurn and KartTurnForUI agree during one.
float Rondel::Turn(float straight) const {
  if (!kartArt) return 0;
  float turn = kartArt->KartTurn();
  if (CheckTurnStatus(TS_DRIFT_RIGHT)) return turn * 0.4f + 0.6f;
  if (CheckTurnStatus(TS_DRIFT_LEFT)) return turn * 0.4f - 0.6f;
  return turn * straight;
}

bool Rondel::CheckOnJumpMaterial() const {
  return std::any_of(wheels_flag.begin(), wheels_flag.end(), [](uint8_t flags) { return (flags & WF_OnJPN) != 0; });
}

// The point on the road below a back wheel.
std::optional<Vector3> Rondel::GetBackWheelPos(RzWheelPos wheel) const {
  auto place = kartArt && wheel >= 0 && wheel < WP_NUM ? kartArt->GetBackWheelPos(wheel) : std::nullopt;
  if (!place) return {};
  // Sideways and lengthwise the point comes from the model's wheel, while its height comes from
  // the record. They are combined in the kart's own space, because on a slope the kart's "down" is
  // not the world's.
  Vector3 local = GetTransform().InverseTransformPoint(*place);
  local.y = wheels_down_pos[wheel].y;
  return GetTransform().TransformPoint(local);
}

// Needs no model, unlike GetBackWheelPos, so a wheel can have a normal while it has no position.
std::optional<Vector3> Rondel::GetBackWheelNormal(RzWheelPos wheel) const {
  if (wheel < 0 || wheel >= WP_NUM) return {};
  return wheels_down_normal[wheel];
}

bool Rondel::CheckHasTool() const { return Race().inGameMode == RzInGameMode::IGM_Item && kartToolId > 0; }

bool Rondel::CheckGetSpeedNitro() const {
  // The integer division drops the smaller number that is added to the kind in an item's id.
  return Race().inGameMode == RzInGameMode::IGM_Speed && kartToolId / kItemIdStep == TET_TOOL3_NITRO;
}

bool Rondel::CheckUseSpeedNitro() const { return Race().inGameMode == RzInGameMode::IGM_Speed && kartToolId == 0; }

bool Rondel::IsShowHeadInfo() const {
  const Rondel* self = ShownRace().main_player;
  if (!self || self == this) return false;
  // Positive when this kart is in front of the local one. A name shows from 10 to 50 metres ahead
  // and up to 25 behind: 30 ahead and 5 behind show, 5 ahead and exactly level do not.
  float ahead = kartFloatLapDistance - self->kartFloatLapDistance;
  return (ahead >= 10 && ahead <= 50) || (ahead > -25 && ahead < 0);
}

int Rondel::GetWheelPosByName(const std::string& name) {
  for (int wheel = 0; wheel < WP_NUM; ++wheel)
    if (name.ends_with(KartDynamicBase::kWheelEnds[static_cast<size_t>(wheel)])) return wheel;
  // A name with no known ending gives 0, which is also the index of the first wheel, so callers
  // cannot tell the two apart.
  return 0;
}

// ---- putting it together ----

void Rondel::Awake() {
  // These lists grow during the race, which is to allocate no memory.
  constexpr size_t kUsualResults = 64;
  ingame_result.all_skill_results.reserve(kUsualResults);
  ingame_result.hit_by_item_results.reserve(kUsualResults);
  lightningList.reserve(MAX_KART_CNT);
  carEffect = GetComponent<CarEffect>();
  if (carEffect) {
    carEffect->car = this;
    carEffect->ghost = nullptr;
  }
  kartArt = Owner().GetComponentInChildren<KartInGame>(true);
  windBrokeRangeRenderer = GetComponent<LineRenderer>();
}

void Rondel::UpdateKartArt(const RzPlayerData& data) {
  data.CopyTo(player_data);
  kart_name = data.playerName;
  // Values and skill come before the test for a model, so that a kart without one has them too.
  // Both read player_data, which must be filled in first.
  GeneratePlayerConfig();
  GetRoleSkillData();
  if (!kartArt) return;
  kartArt->SetData(data);
  kartArt->player_idx = data.playerIdx;
  BindModel();
}

// Replaces only driver, kart, wheels and name. Level, upgrades and the rest of player_data stay as
// they were and still count in the sums below.
void Rondel::UpdateKartArt(int roleId, int kartId, int wheelId, const std::string& name) {
  player_data.charId = roleId;
  player_data.kartId = kartId;
  player_data.wheelId = wheelId;
  player_data.playerName = kart_name = name;
  GeneratePlayerConfig();
  GetRoleSkillData();
  if (!kartArt) return;
  kartArt->SetData(roleId, kartId, wheelId);
  BindModel();
}

// The skill depends on the level, so it is looked up again. Passing the minimum level can bring a
// skill and switch on its effects; falling below it clears roleSkill but switches no effect off.
void Rondel::SetLevel(int level) {
  player_data.playerLevel = level;
  GetRoleSkillData();
}

void Rondel::GeneratePlayerConfig() {
  if (IsAIPlayer) {
    // An AI driver without an action row keeps the values it had. With one, the values start anew,
    // and a missing kart row leaves them at their defaults.
    if (!Tables().AIActionCfg.GetRzAIActionUnitCfg(player_data.aiId)) return;
    player_cfg = {};
    if (auto row = Tables().AIKartCfg.GetRzKartUnitCfg(player_data.aiKartId)) row->CopyTo(player_cfg);
    return;
  }
  player_cfg = SumOfParts();
  // The two lists run in parallel, ids beside counts; the shorter one sets the limit, so neither
  // is read past its end. A count of 3 adds the upgrade's row three times, and 0 adds nothing.
  size_t count = std::min(player_data.strenDataId.size(), player_data.strenDataCount.size());
  for (size_t i = 0; i < count; ++i)
    if (auto row = Tables().StrengthDataCfg.GetRzKartUnitCfg(player_data.strenDataId[i]))
      for (int times = player_data.strenDataCount[i]; times > 0; --times) row->AddTo(player_cfg);
}

RzKartUnitCfg Rondel::SumOfParts() const {
  RzKartUnitCfg sum;
  // The kart's row is copied and the others are added to it, so it has to come first. A part
  // without a row contributes nothing.
  if (auto row = Tables().KartCfg.GetRzKartUnitCfg(player_data.kartId)) row->CopyTo(sum);
  if (auto row = Tables().WheelParamCfg.GetRzKartUnitCfg(player_data.wheelId)) row->AddTo(sum);
  if (auto row = Tables().CharParamCfg.GetRzKartUnitCfg(player_data.charId)) row->AddTo(sum);
  return sum;
}

// Finds the driver's own skill, and enables the effects that belong to it.
void Rondel::GetRoleSkillData() {
  roleSkill = nullptr;
  // The level must exceed the minimum: with a minimum of 10, a driver of level 10 has no skill and
  // one of level 11 has.
  if (Tables().WorldGlobalCfg.role_skill_min_level >= player_data.playerLevel) return;
  for (const auto& row : Tables().RoleSkillCfg.role_skills) {
    // Rows count skill levels from 1 and roleLevel counts from 0, so roleLevel 0 takes the row
    // with skill_level 1.
    if (row->role_id != player_data.charId || row->skill_level - 1 != player_data.roleLevel) continue;
    roleSkill = row;
    break;
  }
  if (!roleSkill || !carEffect) return;
  using E = CarEffect;
  using Players = std::vector<E::Player E::*>;
  // Indexed by charId, so the order of the rows matters and drivers without effects here need an
  // empty row. These are pointers to members, since the list is shared by all karts and each
  // applies it to its own carEffect.
  static const std::vector<Players> own = {{&E::wendleFury1, &E::wendleFury2, &E::wendleFury3},
                                           {&E::marlaJump1, &E::marlaJump2},
                                           {&E::raskoGhost},
                                           {&E::brumblyDonut},
                                           {&E::elephantFireL, &E::elephantFireR},
                                           {&E::bullCharge},
                                           {},
                                           {&E::dormoIgnoreSlow, &E::dormoIgnoreSlowDeng},
                                           {},
                                           {&E::quillonThrow},
                                           {&E::littleMarlaBlink},
                                           {&E::rhinoInvincible}};
  constexpr int kPelham = 8;
  if (player_data.charId == kPelham) carEffect->EnablePelhamEffect();
  if (player_data.charId < 0 || player_data.charId >= static_cast<int>(own.size())) return;
  for (auto player : own[static_cast<size_t>(player_data.charId)])
    if (auto& effect = *carEffect.*player) effect->SetEnabled(true);
}

// Builds the model, and fits the kart's camera to it.
void Rondel::BindModel() {
  // kartArt must not be null here; both callers have checked it.
  kartArt->TryUpdateKart(true);
  camOffsetY = kartArt->camOffsetY;
  camOffsetZ = kartArt->camOffsetZ;
  camRot = kartArt->camRot;
}

void Rondel::Start() {
  arScale = LuaValue::Get<float>("ARControl.ScaleNum");
  arKartScale = LuaValue::Get<float>("ARControl.ScaleKart");
  if (Race().iGameSubType == RzInGameSubType::IGST_AR) GetTransform().SetLocalScale(kOne * arKartScale);
  // Every kart connects its events, not just the local one, since the HUD also shows the ranks of
  // the others.
  if (RaceDisplay* hud = CachedUIManager()) {
    hud->Follow(EventSpeedAccumDisplay, &RaceDisplay::OnSpeedAccumDisplay);
    hud->Follow(EventRankChange, &RaceDisplay::OnHandleRankInGame);
    hud->Follow(EventBeginEngineChange, &RaceDisplay::OnBeginEngineChange);
    hud->Follow(EvenetPosChange, &RaceDisplay::OnHandlePosLap);
  }
  if (windBrokeRangeRenderer) windBrokeRangeRenderer->SetEnabled(false);
  // Only races that make their karts themselves have set the camera by now. In all others it keeps its own pitch.
  if (camMgr) camMgr->m_camRotModify = camRot;
  if (Race().inGameMode == RzInGameMode::IGM_Speed) needShowRandTool = false;
  auto bands = StringUtils::ParseStringArr(wendleFuryDistance, ':');
  // "50:100" gives near 50 and far 100. Text without exactly two numbers leaves the defaults of
  // Fury in place. This return ends Start, so steps that don't depend on the distances belong
  // above it.
  if (bands.size() != 2) return;
  auto near = StringUtils::ParseInt(bands[0]), far = StringUtils::ParseInt(bands[1]);
  if (near && far) fury_.near = static_cast<float>(*near), fury_.far = static_cast<float>(*far);
}

void Rondel::StartUpdate() {
  canDoUpdate = true;
  if (kartArt) kartArt->canDoUpdate = true;
}

void Rondel::InitSelfKart() {
  InitSoundComp();
  InitStateEvent();
  // roleSkill must have been looked up by now; a driver without a skill gets no skill display.
  if (RaceDisplay* hud = roleSkill ? CachedUIManager() : nullptr) hud->InitRoleSkill(*roleSkill);
}

// Each new checkpoint is seen and heard.
void Rondel::InitStateEvent() {
  checkPointNumState = ValueChangeAction<int>::SetDefault(0);
  // The action captures a bare `this`, which holds because the value that keeps the action is a
  // member of the same kart.
  checkPointNumState.SetAction(nullptr, [this] {
    if (carEffect) carEffect->PlayCheckPointEffect();
    PlaySound("Play_ui_scroll_get");
  });
}

void Rondel::ProcessAllEffectPlayer() {
  if (!carEffect) return;
  for (auto* player : Owner().GetComponentsInChildren<EffectPlayer>(true)) {
    // The flag is set before the call that applies it. Only players that are under the kart at
    // this moment are reached.
    player->reduceGfxLevel = true;
    player->ReduceGfxLevel();
  }
}

// Applies the looks that the player has chosen: flames, tread, and the paint to throw.
void Rondel::ConfigCarEffect(const RzPlayerData& data) {
  const bool isAR = Race().iGameSubType == RzInGameSubType::IGST_AR;
  if (carEffect) {
    // Chosen flames are for the local kart outside AR. Other karts, and an id without a row, get
    // the normal tail. The name is set before ConfigBoostEffect, which is handed these effects.
    auto row = IsSelf() && !isAR ? Tables().DecoNitroCfg.GetRzDecoNitroUnitCfg(data.gasFacadeId) : nullptr;
    carEffect->flames = row ? row->_bluefirePrefab : "Tail_normal";
    if (kartArt) kartArt->ConfigBoostEffect(*carEffect);
    if (IsSelf() && isAR) UseSmallFires();
    constexpr int kPrisonLesson = 3;
    if (IsSelf() && Race().singleGameData.TutourialId == kPrisonLesson)
      for (auto& tyre : {carEffect->boostTutPrisonLuntaiL, carEffect->boostTutPrisonLuntaiR})
        if (tyre) tyre->SetEnabled(true);
  }
  auto* rod = kartArt ? kartArt->Owner().GetComponentInChildren<SpringRod>(true) : nullptr;
  if (auto antenna = rod ? Tables().DecoAerialCfg.GetRzDecoAerialUnitCfg(data.aerialId) : nullptr) {
    // An antenna needs both head and rod; if its row lacks either, the rod is hidden. An id
    // without a row leaves the rod as it is.
    if (antenna->_headPrefab.empty() || antenna->_rodPrefab.empty())
      rod->Owner().SetActive(false);
    else
      rod->Setkart(this);
  }
  if (auto tread = kartArt ? Tables().DecoTyreCfg.GetRzDecoTyreUnitCfg(data.treadFacadeId) : nullptr) {
    if (!tread->_tyrePrintPrefab.empty())
      tyrePrintPrefab = InGameResManager::LoadPrefab("TyrePrint/" + tread->_tyrePrintPrefab);
    // AR races keep the tyre prints but go without the tyre effect.
    if (!isAR && !tread->_tyreEffectPrefab.empty()) kartArt->AddTyreEffect("TyreEffect/" + tread->_tyreEffectPrefab);
  }
  if (auto paint = Tables().DecoPaintCfg.GetRzDecoPaintUnitCfg(data.paintFacadeId)) {
    penqiObjResId = data.paintFacadeId;
    penqiObjResStr = "Items/" + paint->_picName;
  }
}

// Gives a kart that drives over a table the smaller fires of its drifts.
void Rondel::UseSmallFires() {
  using E = CarEffect;
  static constexpr std::pair<E::Player E::*, const char*> fires[] = {
      {&E::boostBlueFireL, "38_BlueFire_AR"},   {&E::boostBlueFireR, "38_BlueFire_AR"},
      {&E::boostBlueFireL_D, "38_BlueFire_AR"}, {&E::boostBlueFireR_D, "38_BlueFire_AR"},
      {&E::boostRedFireL, "39_RedFire_AR"},     {&E::boostRedFireR, "39_RedFire_AR"},
      {&E::boostRedFireL_D, "39_RedFire_AR"},   {&E::boostRedFireR_D, "39_RedFire_AR"}};
  for (auto& [player, name] : fires) {
    auto& fire = *carEffect.*player;
    if (!fire) continue;
    // The new name has to be in place before LoadEffect is called.
    fire->prefabName = name;
    fire->LoadEffect();
  }
}

void Rondel::GenerateShadow() {
  if (!kartArt) return;
  const bool isProjected = HasProjectorShadows();
  DisableRecieveShadow();
  // Without projector shadows only the local kart keeps casting a real one.
  if (!IsSelf() && !isProjected) DisableRealShadow();
  // Level 3 takes all three: the local kart, projector shadows and a quality above low. Any other
  // case gets level 1.
  kartArt->SetShadowLevel(IsSelf() && isProjected && RzGFXQuality::Instance().cur_gfx_level() != QL_Low ? 3 : 1);
  if (ShadowManager* shadows = ShownRace().shadowMgr) shadows->AddJob(kartArt->ShadowComp());
}

void Rondel::OnDestroy() {
  // Stops the device only while this kart's flag is set, so that removing another kart doesn't cut
  // the vibration short. The exchange clears the flag in the same step.
  if (std::exchange(enterSlowVB, false)) Vibration::Instance().StopVibrate();
  disconnect_ = {};
}

// ---- moving the model's parts for others ----

void Rondel::WheelRotAnimation(float angle, float rot) {
  if (!kartArt) return;
  for (int wheel : {WP_LF, WP_CF, WP_RF}) kartArt->SetWheelTransform(wheel, 0, angle, rot, 0);
}

void Rondel::SetTyreEffect(bool enable, bool left) {
  if (kartArt) kartArt->SetTyreEffect(*this, enable, left);
}

void Rondel::DisableRealShadow() {
  if (!kartArt) return;
  for (auto& renderer : kartArt->AllSolidRenderer())
    if (renderer) renderer->castShadows = false;
}

// ---- colours ----

void Rondel::ChangeToTransparent(float alpha) {
  if (!kartArt) return;
  for (auto& part : kartArt->AllSolidRenderer())
    if (part) part->tint.a = alpha;
  // The shadows fade with the body; otherwise a ghost at 0.5 would drag a shadow of full strength.
  SceneObject* shadow = kartArt->kartFakeShadow;
  if (auto* shade = shadow ? shadow->GetComponent<Renderer>() : nullptr) shade->tint.a = alpha;
  if (kartArt->kartProjectorShadowHigh) kartArt->kartProjectorShadowHigh->tint.a = alpha;
}

// Writes `blend` and leaves `tint` alone, so a half-transparent kart stays so while it is
// coloured. The shadows keep their colour.
void Rondel::ChangeColor(Color color, float lerp) {
  if (!kartArt) return;
  for (auto& part : kartArt->AllSolidRenderer())
    if (part) part->blend = {color.r, color.g, color.b, lerp};
}

static void DescribeRondel() {
  // The strings are the names by which data refers to these fields, so renaming a member must
  // leave its string unchanged.
  Describe<Rondel>("Rondel", "Component")
      .Field("policeKartRoot", &Rondel::policeKartRoot)
      .Field("policeKartPrefabName", &Rondel::policeKartPrefabName)
      .Field("HeadInfoTrans", &Rondel::HeadInfoTrans)
      .Field("wendleFuryDistance", &Rondel::wendleFuryDistance);
}
static const Description rondelType(&DescribeRondel);
