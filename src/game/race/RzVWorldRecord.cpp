// What each visual record changes on the screen.
#include <algorithm>

#include "core/Log.h"
#include "kart/CGhost.h"
#include "kart/RaceDisplay.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;

// Decodes one record into next_, shows karts, ghost and events in that order, and then makes it
// lastRecord. A record that cannot be decoded is logged and changes nothing on the screen.
void RzVWorld::ParseVisData(std::span<const uint8_t> buffer) {
  if (!isSceneValid) return;
  if (std::string problem = next_.Decode(buffer, allVisKarts.size()); !problem.empty()) return Log::LogError(problem);
  // The handler of an event may end the race, which resets this object: the record is kept apart from it.
  VisualRecord record = std::move(next_);
  // Compared with races_ after each event. If a handler calls Reset, the remaining events and the
  // skill objects of this record are dropped, as they belong to a race that is gone.
  int race = races_;
  // Stored ahead of the swap, so that code run by the karts and events below already finds the new
  // factor in lastRecord.
  lastRecord.logic_fps_factor = record.logic_fps_factor;
  ShowKarts(record);
  if (ghost && !record.ghosts.empty()) ghost->RefreshData(record.ghosts.front());
  for (size_t i = 0; i < record.events.size() && race == races_; ++i) ShowEvent(record.events[i]);
  if (race == races_) {
    // The swap must come before ShowSkillObjects, which reads lastRecord. The previous record then
    // goes back to next_ to be decoded into again.
    std::swap(lastRecord, record);
    ShowSkillObjects();
  }
  next_ = std::move(record);
}

void RzVWorld::ShowKarts(const VisualRecord& record) {
  constexpr Vector3 kHidden{-10000, -10000, -10000};
  for (size_t i = 0; i < record.karts.size() && i < allVisKarts.size(); ++i) {
    Ref<Rondel> kart = allVisKarts[i];
    if (!kart) continue;
    kart->ParseVisData(record.karts[i]);
    // Tested again because the kart may be gone after handling its own data.
    if (!kart) continue;
    // Done after the kart's update, which could otherwise move it back into view. The parent slot
    // is moved, and the kart goes with it.
    if (kart->IsReplayKart() && !show_ghost_kart && kart->rondel_parent)
      kart->rondel_parent->GetTransform().SetPosition(kHidden);
    // Ranks count from 1, so this is the leader's distance.
    if (kart->kartRank == 1) firstPlayerLapPos = kart->kartFloatLapDistance;
  }
}

// Whether the HUD writes who was hit. For the quiet items their effect on the screen is enough.
static bool IsHitShown(const VisToolHit& hit) {
  using enum RzToolEventType;
  static constexpr RzToolEventType kQuiet[] = {
      TET_TOOL3_NITRO,          TET_TOOL7,          TET_TOOL8_INVINCIBLE, TET_TOOL11_BIG_NITRO, TET_TOOL16_COIN,
      TET_TOOL21_SHIELD,        TET_ROLE101_WENDLE, TET_ROLE201_MARLA,    TET_ROLE301_RASKO,    TET_ROLE401_BRUMBLY,
      TET_ROLE501_ELEPHANT,     TET_ROLE601_BULL,   TET_ROLE701_PIG,      TET_ROLE801_DORMO,    TET_ROLE901_PELHAM,
      TET_ROLE1101_LITTLEMARLA, TET_ROLE1201_RHINO};
  // Flag -1 shows even a quiet item and flag 1 hides even a loud one. With other flags the list
  // decides: a coin stays unwritten, paint is written.
  if (hit.flag == -1) return true;
  return hit.flag != 1 && std::find(std::begin(kQuiet), std::end(kQuiet), hit.skill) == std::end(kQuiet);
}

// These items take a second to work, so their hit is written later.
static bool IsHitLate(const VisToolHit& hit) {
  using enum RzToolEventType;
  return hit.skill == TET_TOOL5_PAINT || hit.skill == TET_TOOL10_SMALL_LIGHT || hit.skill == TET_TOOL15_CHAOS;
}

// The hit is taken by value, because the record that held it is reused long before the second is
// over.
Routine RzVWorld::DelayHandleToolHitEvent(float seconds, VisToolHit hit) {
  co_yield Seconds(seconds);
  Instance().HandleToolHitEvent(hit);
}

void RzVWorld::ShowEvent(const VisEvent& event) {
  switch (event.type) {
    case VisEvtType::VWE_RACE_START: {
      if (InGameUIManager) InGameUIManager->OnStartRace();
      // A copy, for the same reason as in OnFinishRace: a handler may change the list.
      auto karts = allVisKarts;
      for (auto& kart : karts)
        if (kart) kart->OnStartRace();
      return;
    }
    case VisEvtType::VWE_KART_FINISH: {
      const auto& finish = event.As<VisKartFinish>();
      Ref<Rondel> kart = GetKart(finish.kart);
      if (!kart) return;
      kart->OnSelfFinishRace();
      if (kart->IsSelf()) kart->PlaySound("LastRound_clear");
      // In driving tests and the like any finish closes the HUD. So there it is told of the player's own only.
      bool isOrdinary = Race().iGameSubType == RzInGameSubType::IGST_Normal;
      if (InGameUIManager && (isOrdinary || kart->IsSelf()))
        InGameUIManager->OnHandleFinishCountDown(finish.countdown, kart->kartRank);
      return;
    }
    case VisEvtType::VWE_RACE_FINISH: return OnFinishRace();
    case VisEvtType::VWE_TOOL_HIT: {
      const auto& hit = event.As<VisToolHit>();
      if (!IsHitShown(hit)) return;
      if (!IsHitLate(hit)) return HandleToolHitEvent(hit);
      // The HUD runs the routine, so without a HUD a late hit is not handled at all, and the owner
      // does not celebrate either.
      if (InGameUIManager) InGameUIManager->StartRoutine(DelayHandleToolHitEvent(1, hit));
      return;
    }
    default: return;
  }
}

void RzVWorld::HandleToolHitEvent(const VisToolHit& hit) {
  // The count comes from the record and is cut to the size of the array: -1 gives no targets, and
  // a number above MAX_KART_CNT gives MAX_KART_CNT.
  std::span targets(hit.targets, static_cast<size_t>(std::clamp<int>(hit.count, 0, MAX_KART_CNT)));
  if (InGameUIManager) InGameUIManager->OnUpdateSkillInfo(static_cast<int>(hit.skill), hit.owner, targets);
  // An owner among his own targets has hit himself, which is no reason to celebrate.
  bool isOwn = std::find(targets.begin(), targets.end(), hit.owner) != targets.end();
  if (main_player && hit.owner == main_player->player_idx && !isOwn) PlayCelebrateAnim(hit.owner);
}

void RzVWorld::PlayCelebrateAnim(int ownerKartId) {
  if (Rondel* kart = GetKart(ownerKartId)) kart->PlayCelebrateAnim();
}

void RzVWorld::ShowSkillObjects() {
  // Everything is marked invalid first, so an object that this record no longer lists stays in the
  // map with valid false. A key seen for the first time gets a new entry. Subscribers are told
  // once, after the whole list has been read.
  for (auto& [key, object] : skillObjects) object.valid = false;
  for (const VisSkillObject& listed : lastRecord.skillObjects) skillObjects[listed.key].ParseVisData(listed);
  EventSkillObjectUpdate.Raise();
}
