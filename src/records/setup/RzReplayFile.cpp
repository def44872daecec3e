// Replay and ghost files. EachOfRules and EachOfRacer list the fields for both writing and reading, in the file's
// order.
#include <type_traits>

#include "config/RzConfig.h"
#include "core/Log.h"
#include "setup/RzInGameData.h"
#include "setup/RzUtility.h"

using engine::ByteReader;
using engine::Bytes;
using engine::ByteWriter;

namespace {

// One mebibyte, the size of the buffer in which SaveReplayFile encodes a race. What does not fit
// is refused, not cut off.
constexpr size_t kMostBytes = 1048576;

template <class V, class T>
concept Same = std::is_same_v<std::remove_const_t<V>, T>;

// Writes a field as the file has it: enumerations and flags take 32 bits.
struct Write {
  ByteWriter& out;
  template <class T>
  void operator()(const T& field) const {
    if constexpr (std::is_enum_v<T> || Same<T, bool>)
      out.Write(static_cast<int32_t>(field));
    else if constexpr (Same<T, std::string>)
      out.WriteText(field);
    else if constexpr (Same<T, std::vector<int>>) {
      // A list is its length in 32 bits, followed by its elements.
      out.Write(static_cast<int32_t>(field.size()));
      for (int value : field) out.Write(int32_t{value});
    } else {
      // Other fields take the width of their C++ type: uid 8 bytes, an int 4, teamId 1. Changing
      // the type of such a member therefore changes the file format.
      out.Write(field);
    }
  }
};

// The mirror of Write. Each branch must consume exactly as many bytes as its counterpart puts out,
// or all fields behind it are read from the wrong place.
struct Read {
  ByteReader& in;
  template <class T>
  void operator()(T& field) const {
    if constexpr (std::is_enum_v<T>)
      field = static_cast<T>(in.Read<int32_t>());
    else if constexpr (Same<T, bool>)
      field = in.Read<int32_t>() != 0;
    else if constexpr (Same<T, std::string>)
      field = in.ReadText();
    else if constexpr (Same<T, std::vector<int>>) {
      // The 4 is the size of one element in bytes.
      if (size_t count = in.ReadCount<int32_t>(4))
        field.resize(count);
      else
        return;
      for (int& value : field) value = in.Read<int32_t>();
    } else {
      field = in.Read<T>();
    }
  }
};

// `T` is RzPlayerData when reading, and const RzPlayerData when writing.
template <class T>
void EachOfRacer(T& p, bool hasLevels, auto visit) {
  // The order of these visits is the file format, so a field that is added, removed or moved makes
  // existing files unreadable. Fields that are not visited, such as connId and strenLev, are not
  // in the file.
  visit(p.uid), visit(p.playerName);
  if (hasLevels) visit(p.playerLevel);
  visit(p.kartId), visit(p.kartSkinId), visit(p.wheelId), visit(p.charId), visit(p.charSkinId), visit(p.charHatId);
  if (hasLevels) visit(p.roleLevel);
  visit(p.aerialId), visit(p.paintFacadeId), visit(p.gasFacadeId), visit(p.treadFacadeId);
  visit(p.playerIdx), visit(p.inGamePos), visit(p.isAIPlayer), visit(p.aiId), visit(p.aiKartId);
  visit(p.aiTrackData), visit(p.strenDataId), visit(p.strenDataCount), visit(p.teamId);
}

template <class T>
void EachOfRules(T& race, auto visit) {
  // The rules stand before the racers because inGameType decides which racers follow.
  visit(race.sectionId), visit(race.trackId), visit(race.totalLap), visit(race.trackIntroTime);
  visit(race.toolTableId), visit(race.singleLimitTime);
  visit(race.inGameType), visit(race.iGameSubType), visit(race.inGameMode), visit(race.singleGameMode);
}

// The level kinds keep their racers in the same place as the plain kinds, so saving and loading
// treat both alike.
bool IsSingle(RzInGameType type) { return type == RzInGameType::IGT_Single || type == RzInGameType::IGT_LevelSingle; }
bool IsGhost(RzInGameType type) { return type == RzInGameType::IGT_Ghost || type == RzInGameType::IGT_LevelGhost; }

// A race needs the physics of each racer's kart, wheels and driver. Throws when a table lacks one of them.
void CheckRacer(const RzPlayerData& racer) {
  // Skins and decorations are not looked up here, so an unknown one does not make the file
  // unusable.
  const RzConfig& tables = RzConfig::Instance();
  if (!tables.KartCfg.GetRzKartUnitCfg(racer.kartId) || !tables.WheelParamCfg.GetRzKartUnitCfg(racer.wheelId) ||
      !tables.CharParamCfg.GetRzKartUnitCfg(racer.charId))
    throw std::runtime_error("its racer \"" + racer.playerName + "\" drives what does not exist");
}

// Throws for rules by which no race can be driven.
void CheckRules(const RzInGameData& race) {
  // Both bounds are included: 0 laps are refused, 1 and MAX_LAP_NUM pass. The enumerations need
  // the test as well, since Read casts whatever 32-bit number the file holds.
  auto isWithin = [](auto value, auto first, auto last) { return value >= first && value <= last; };
  if (!isWithin(race.totalLap, 1, MAX_LAP_NUM) ||
      !isWithin(race.inGameType, RzInGameType::IGT_Single, RzInGameType::IGT_Wan) ||
      !isWithin(race.iGameSubType, RzInGameSubType::IGST_Normal, RzInGameSubType::IGST_AR) ||
      !isWithin(race.inGameMode, RzInGameMode::IGM_Item, RzInGameMode::IGM_Speed) ||
      !isWithin(race.singleGameMode, RzSingleGameMode::SubMode_None, RzSingleGameMode::SubMode_TimeLimit))
    throw std::runtime_error("it tells of no race that could be");
}

// The older format holds no levels. From the newer one the opponents of single races are read, but not kept.
void ReadRacers(ByteReader& in, RzInGameData& race, bool isOld) {
  auto read = [&](RzPlayerData& racer) {
    isOld ? RzUtility::BinaryReadPlayerData_Old(racer, in) : RzUtility::BinaryReadPlayerData(racer, in);
    // Once the reader has run past the end, the ids mean nothing. The check is skipped then, so
    // that CheckEnd can report the real reason.
    if (in.Ok()) CheckRacer(racer);
  };
  // The simulation numbers karts by their order in the file.
  auto checkSeat = [&](const RzPlayerData& racer, int seat) {
    if (in.Ok() && racer.playerIdx != seat) throw std::runtime_error("its racers are out of order");
  };
  auto readList = [&](engine::Records<RzPlayerData>& list) {
    // Even without levels, the numbers, the flag and the three list lengths of a racer come to 81
    // bytes before his name is counted, so this bound turns away no complete racer.
    constexpr size_t kLeast = 70;  // bytes that a racer takes at least
    for (size_t count = in.ReadCount<int32_t>(kLeast); count > 0; --count) read(list.emplace_back());
  };
  if (IsSingle(race.inGameType)) {
    // The opponents of the newer format go into this list and vanish with it. They still have to
    // be read, because the recording starts right behind them, and CheckRacer can still refuse the
    // file for one of them.
    engine::Records<RzPlayerData> opponents;
    read(race.singleGameData.player);
    checkSeat(race.singleGameData.player, 0);
    readList(isOld ? race.singleGameData.ai_players : opponents);
  } else if (IsGhost(race.inGameType)) {
    read(race.ghostGameData.player);
  } else if (race.inGameType == RzInGameType::IGT_Wan) {
    readList(race.wangameData.allPlayers);
    // Seats must run 0, 1, 2 and so on without a gap.
    int seat = 0;
    for (const RzPlayerData& racer : race.wangameData.allPlayers) checkSeat(racer, seat++);
  }
}

// Expects the order that SaveReplayFile writes: mode, champion, then length and bytes. With
// RM_None the file ends after the champion, without a length.
void ReadRecording(ByteReader& in, RzReplayData& recording) {
  recording.play_mode = static_cast<RzReplayMode>(in.Read<uint8_t>());
  recording.play_champion_idx = in.Read<uint8_t>();
  if (recording.play_mode == RzReplayMode::RM_None) return;
  if (size_t size = in.ReadCount<int32_t>(1)) {
    auto bytes = in.ReadBytes(size);
    recording.replayData.assign(bytes.begin(), bytes.end());
  }
}

void CheckEnd(const ByteReader& in) {
  // The reader does not throw at the end of its buffer but keeps Ok() false, so one test after a
  // run of reads covers them all.
  if (!in.Ok()) throw std::runtime_error("it ends too early");
}

}  // namespace

void RzUtility::BinaryWritePlayerData(const RzPlayerData& player, ByteWriter& out) {
  EachOfRacer(player, true, Write{out});
}
void RzUtility::BinaryReadPlayerData(RzPlayerData& player, ByteReader& in) { EachOfRacer(player, true, Read{in}); }
void RzUtility::BinaryReadPlayerData_Old(RzPlayerData& player, ByteReader& in) {
  EachOfRacer(player, false, Read{in});
  // EachOfRacer has skipped both levels, so without these lines the racer would keep whatever
  // levels he had before.
  player.playerLevel = 10;
  player.roleLevel = 0;
}

void RzUtility::SaveReplayFile(const std::string& fileName, const RzInGameData& race) {
  const RzReplayData& recording = race.replayData;
  if (recording.record_mode == RzRecordMode::None) return;
  // The race is encoded in memory first, and the disk is touched only when all of it has fitted.
  // Of this buffer, only the part up to out.Position() reaches the file.
  Bytes file(kMostBytes);
  ByteWriter out(file);
  auto writeList = [&](const engine::Records<RzPlayerData>& list) {
    out.Write(static_cast<int32_t>(list.size()));
    for (const RzPlayerData& racer : list) BinaryWritePlayerData(racer, out);
  };
  // The version comes first so that LoadReplayFile can turn away another format before it reads
  // anything else. It must take 16 bits, as that is what is read there.
  out.Write(recording.play_version);
  EachOfRules(race, Write{out});
  if (IsSingle(race.inGameType)) {
    BinaryWritePlayerData(race.singleGameData.player, out);
    writeList(race.singleGameData.ai_players);
  } else if (IsGhost(race.inGameType)) {
    BinaryWritePlayerData(race.ghostGameData.player, out);
  } else if (race.inGameType == RzInGameType::IGT_Wan) {
    writeList(race.wangameData.allPlayers);
  }
  // The mode is written even when it is RM_None, since ReadRecording tells by it whether a length
  // and bytes follow.
  out.Write(static_cast<uint8_t>(recording.play_mode));
  out.Write(recording.play_champion_idx);
  if (recording.play_mode != RzReplayMode::RM_None) {
    out.Write(static_cast<int32_t>(recording.replayData.size()));
    out.WriteBytes(recording.replayData);
  }
  // Has to come before the file is written, or a truncated race could replace a good one.
  if (!out.Ok()) throw std::runtime_error("the race is too long to be kept in " + fileName);
  if (!SaveFileByte(fileName, file, out.Position())) throw std::runtime_error("cannot write " + fileName);
}

void RzUtility::LoadReplayFile(const std::string& fileName, RzInGameData& race, const std::string& ghostPlayerName) {
  auto bytes = LoadFileByte(fileName);
  if (!bytes) {
    race.replayData.play_version = -1;
    return;
  }
  ByteReader in(*bytes);
  auto version = in.Read<int16_t>();
  // A file of fewer than two bytes is reported as too short here, before its version is compared.
  CheckEnd(in);
  if (version != CUR_REPLAY_VERSION) {
    race.replayData.play_version = version;
    race.replayData.play_mode = RzReplayMode::RM_None;
    // A missing file gives -1 as well, so only this log line tells that a file exists and holds
    // that number.
    if (version == -1) Log::LogError("Ghost文件:{0} 存在问题", fileName);
    return;
  }
  // Everything is read into a copy that replaces the race at the very end. An exception on the way
  // leaves the caller's race as it was.
  RzInGameData read = race;
  read.replayData.play_version = version;
  EachOfRules(read, Read{in});
  ReadRacers(in, read, false);
  ReadRecording(in, read.replayData);
  // Tested before the rules, so that a truncated file is not reported as one with impossible
  // rules.
  CheckEnd(in);
  CheckRules(read);
  // Only single and ghost races have one player to rename. In an internet race the given name is
  // ignored.
  if (!ghostPlayerName.empty() && IsSingle(read.inGameType)) read.singleGameData.player.playerName = ghostPlayerName;
  if (!ghostPlayerName.empty() && IsGhost(read.inGameType)) read.ghostGameData.player.playerName = ghostPlayerName;
  race = std::move(read);
}

void RzUtility::LoadReplayFile_Old(const std::string& fileName, RzInGameData& race) {
  auto bytes = LoadFileByte(fileName);
  if (!bytes) {
    race.replayData.play_version = -1;
    return;
  }
  ByteReader in(*bytes);
  RzInGameData read = race;
  EachOfRules(read, Read{in});
  ReadRacers(in, read, true);
  // The older format has its version behind the racers, so rules and racers are read before it is
  // known. It is stored but not compared with CUR_REPLAY_VERSION.
  read.replayData.play_version = in.Read<int16_t>();
  ReadRecording(in, read.replayData);
  CheckEnd(in);
  CheckRules(read);
  race = std::move(read);
}

bool RzUtility::PrepareGhostData(RzInGameData& race) {
  const RzPlayerData* champion = nullptr;
  if (IsSingle(race.inGameType)) champion = &race.singleGameData.player;
  if (IsGhost(race.inGameType)) champion = &race.ghostGameData.player;
  // An internet race has many racers, so the recording itself names the one to follow.
  if (race.inGameType == RzInGameType::IGT_Wan)
    champion = race.wangameData.GetPlayerData(race.replayData.play_champion_idx);
  if (!champion) return false;
  // CopyTo leaves the ghost's own strengthening in place. Index and grid slot are copied too,
  // which is why they are set only afterwards.
  champion->CopyTo(race.ghostGameData.ghost);
  // Index 0 belongs to the player, so the ghost is the second kart.
  race.ghostGameData.ghost.playerIdx = 1;
  race.ghostGameData.ghost.inGamePos = -1;
  return true;
}
