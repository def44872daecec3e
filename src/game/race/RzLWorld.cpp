#include "race/RzLWorld.h"

#include <algorithm>

#include "engine/Console.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"

using engine::ByteReader;
using engine::ByteWriter;

RzLWorld& RzLWorld::Instance() {
  static RzLWorld instance;
  return instance;
}

void RzLWorld::WriteControl(int playerIdx, uint32_t ctrl, size_t events) {
  ByteWriter out(GetCommBuffer());
  out.Write(uint8_t{1});
  RzUtility::ExportByte(playerIdx, out);
  out.Write(ctrl);
  out.Write(static_cast<uint8_t>(events));
  for (size_t i = 0; i < events; ++i)
    for (int32_t value : {IEvtData[i].id, IEvtData[i].target, IEvtData[i].data}) out.Write(value);
  ClearInputEvent();
  lib.sync_logic_ctrl();
}

void RzLWorld::SyncSingleCtrl_Single(int playerIdx, uint32_t ctrl) {
  WriteControl(playerIdx, ctrl, std::min<size_t>(IEvtData.size(), 255));
}
void RzLWorld::SyncSingleCtrl(int playerIdx, uint32_t ctrl) { WriteControl(playerIdx, ctrl, 0); }

void RzLWorld::GetLogicResult() {
  if (!lib.get_logic_result()) return;
  ByteReader in(GetCommBuffer());
  RzResultData& results = Race().resultData;
  if (!results.ParseResultData(in)) return engine::console::Error("the simulation's result record is damaged");
  // Two figures are counted by the karts on the screen.
  for (size_t i = 0; i < results.result.size(); ++i)
    if (const Rondel* kart = RzVWorld::Instance().GetKart(static_cast<int>(i)))
      results.result[i].ahead_distance = kart->ingame_result.ahead_distance,
      results.result[i].checkpoint_num = kart->ingame_result.checkpoint_num;
}

void RzLWorld::GetLogicReplay() {
  if (!lib.get_logic_replay()) return;
  ByteReader in(GetCommBuffer());
  if (!Race().replayData.ParseReplayData(in)) engine::console::Error("the simulation's replay record is damaged");
}

void RzLWorld::FreeWorld() {
  GetLogicResult();
  ClearInputEvent();
  lib.free_world();
}
