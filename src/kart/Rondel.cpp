#include "kart/Rondel.h"

#include "engine/Sound.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"

bool Rondel::IsSelf() const { return RzVWorld::Instance().main_player == this; }

void Rondel::UpdateKartArt(const RzPlayerData& data) {
  player_data = data;
  kart_name = data.playerName;
}

void Rondel::ParseVisData(const VisKart& record) {
  kart_status = record.kart_status;
  isReplayKart_ = record.is_replay_kart;
  cur_lap = record.cur_lap;
  kartRank = record.kartRank;
  kartFloatLapDistance = record.kartFloatLapDistance;
  auto place = [](engine::Transform& node, const VisPose& pose) {
    node.SetPosition(pose.position);
    node.SetRotation(pose.rotation);
  };
  if (rondel_parent) place(rondel_parent->GetTransform(), record.logicPose);
  if (real_transform) place(*real_transform, record.realPose);

  // The first record of a lap tells the time of the one before.
  MainGameManager& laps = MainGameManager::Instance();
  if (record.lapTime != 0 || cur_lap < 1)
    laps.RecordSingleLapScore(player_idx, record.lapTime, cur_lap);
  else
    laps.RecordSingleLapScore(player_idx, record.lastLapTime, cur_lap - 1);
  if (record.hasResult) {
    int ahead = ingame_result.ahead_distance, checkpoints = ingame_result.checkpoint_num;
    ingame_result = record.result;
    ingame_result.ahead_distance = ahead;
    ingame_result.checkpoint_num = checkpoints;
  }
  if (IsSelf()) laps.UpdateAllLapTime(player_idx, cur_lap, record.raceTime);
}

void Rondel::PlaySound(const std::string& eventName) {
  if (IsSelf()) engine::Sound::PostEvent(eventName, &Owner());
}

static void DescribeRondel() { engine::Describe<Rondel>("Rondel", "Component"); }
static const engine::Description rondelType(&DescribeRondel);
