/*
 * Brings players together in rooms, starts a race when a room is ready, and runs the races to
 * their results. Hear takes the players' messages, and each change to a room is told to everybody
 * in it. Step turns ready rooms into battles, whose players get a secret-like id each; Receive
 * uses that id to lead a datagram to its battle and kart. A seat's place in the list is also its
 * kart's number, so seats of a running race are never removed, only marked as empty.
 */
#include "gameserver/Matches.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "config/ConfigHelper.h"
#include "engine/Records.h"
#include "online/LuaLanControl.h"
#include "setup/RzData.h"
#include "setup/RzWorldData.h"
#include "simrun/RaceSetup.h"

using LuaSystem::ConfigHelper;
using nlohmann::json;

namespace {

constexpr int kMostReadyWait = 30 * 60;  // steps that those who are ready wait for the others
constexpr int kBest = 1;                 // milliseconds: no times are kept here, so nobody hears that he has beaten his

// What players tell of themselves, and hear of each other.
struct {
  const char* name;
  int RzPlayerData::*value;
} constexpr kTold[] = {{"playerLevel", &RzPlayerData::playerLevel}, {"roleId", &RzPlayerData::charId},
                       {"roleSkinId", &RzPlayerData::charSkinId},   {"roleHatId", &RzPlayerData::charHatId},
                       {"roleLevel", &RzPlayerData::roleLevel},     {"kartBody", &RzPlayerData::kartId},
                       {"kartSkinId", &RzPlayerData::kartSkinId},   {"tyreId", &RzPlayerData::wheelId},
                       {"aerialId", &RzPlayerData::aerialId},       {"paintFacadeId", &RzPlayerData::paintFacadeId},
                       {"gasFacadeId", &RzPlayerData::gasFacadeId}, {"treadFacadeId", &RzPlayerData::treadFacadeId},
                       {"strenLev", &RzPlayerData::strenLev}};

RzPlayerData PlayerOf(const json& told) {
  constexpr int kMost = 30000;  // the race's description has 16 bits for most of these
  RzPlayerData player;
  // Whatever is missing, no number, negative or above the limit leaves the default in place. A
  // fraction is cut: 2.7 becomes 2.
  for (const auto& field : kTold) {
    json number = told.value(field.name, json());
    if (number.is_number() && number >= 0 && number <= kMost) player.*field.value = number.get<int>();
  }
  json name = told.value("playerName", json());
  if (name.is_string()) player.playerName = name.get<std::string>();
  LuaSystem::MakeSafe(player);
  return player;
}

json EntryOf(const RzPlayerData& player) {
  json entry{{"playerName", player.playerName}, {"inGamePos", player.inGamePos},     {"aiId", player.aiId},
             {"aiKartId", player.aiKartId},     {"teamSide", RzPlayerData::kNoTeam}, {"pathIdList", player.aiTrackData},
             {"propertyList", json::array()}};
  for (const auto& field : kTold) entry[field.name] = player.*field.value;
  return entry;
}

// The race as its players describe it, but seen by a referee.
sim::WorldDesc Describe(int course, int laps, int kind, const engine::Records<RzPlayerData>& racers) {
  RzWorldData world;
  Race().trackId = static_cast<int16_t>(course);
  world.total_lap = static_cast<int16_t>(laps);
  world.game_mode = kind != 0 ? RzInGameMode::IGM_Speed : RzInGameMode::IGM_Item;
  world.multi_mode = RzMultiMode::MM_NET_SERVER;
  world.tool_table_id = RzInGameData::WAN_GAME_SINGLE_TABLE;
  world.lvData.LoadLevel(ConfigHelper::GetTrackById(course)->trackLevelName);
  for (const RzPlayerData& racer : racers) world.kartData.AddKartData(RzWorldKartData::Whole(racer));
  return RaceSetup::Read(world);
}

}  // namespace

// ---- finding a race ----

bool Matches::Hear(int player, uint32_t id, const json& content) {
  // False hands the message back to the caller, who echoes it. Ids within the range are taken even
  // when there is nothing to do for them.
  if (id < FindRace || id > Result) return false;
  if (id == FindRace) Join(player, content);
  if (id == Leave) TakeOut(player);
  if (id != Ready) return true;
  // Only a JSON true makes him ready; 1, a text or a missing value takes it back. A player who
  // sits in no room changes nothing.
  for (Gathering& room : gatherings_)
    for (Seat& seat : room.seats)
      if (seat.player == player)
        seat.isReady = content.is_object() && content.value("ready", json()) == true, TellRoom(room);
  return true;
}

void Matches::Join(int player, const json& content) {
  RzPlayerData drives = PlayerOf(content.is_object() ? content : json::object());
  auto tellApart = [&](const Gathering& room) {
    std::set<std::string> taken;
    // His own seat is left out, or a player who asks again would clash with his own name and be
    // renamed.
    for (const Seat& seat : room.seats)
      if (seat.player != player) taken.insert(seat.drives.playerName);
    drives.playerName = LuaSystem::FreeName(drives.playerName, taken);
  };
  // Asking again from within a room only changes what he drives. He keeps his seat and stays ready
  // if he was.
  for (Gathering& room : gatherings_)
    for (Seat& seat : room.seats)
      if (seat.player == player) return tellApart(room), seat.drives = std::move(drives), TellRoom(room);
  // He is in no room at this point, so this only takes him out of a race that still runs.
  TakeOut(player);
  auto room = std::ranges::find_if(gatherings_, [](const Gathering& room) { return room.seats.size() < MAX_KART_CNT; });
  if (room == gatherings_.end()) {
    // Counts the courses by trying ids from 1 until one is missing; 0 is taken to exist. With ids
    // 0 to 11 the count is 12, and the remainder picks one of 0 to 11.
    unsigned courses = 1;
    while (ConfigHelper::GetTrackById(static_cast<int>(courses))) ++courses;
    room = gatherings_.insert(room, {static_cast<int>(chance_() % courses), static_cast<int>(chance_() % 2), {}});
  }
  tellApart(*room);
  room->seats.push_back({player, std::move(drives)});
  TellRoom(*room);
}

void Matches::TakeOut(int player) {
  auto isHis = [&](const Seat& seat) { return seat.player == player; };
  for (Gathering& room : gatherings_)
    if (std::erase_if(room.seats, isHis) > 0) TellRoom(room);
  // Empty rooms go at once. Step relies on it, since a room without seats would count as one where
  // all are ready.
  std::erase_if(gatherings_, [](const Gathering& room) { return room.seats.empty(); });
  for (auto& [number, race] : battles_) {
    auto seat = std::ranges::find_if(race->seats, isHis);
    if (seat == race->seats.end()) continue;
    // Clients' numbers start at 1, so -1 matches nobody. The seat itself stays, or those behind it
    // would slide to other karts.
    seat->player = -1;
    race->battle.Leave(static_cast<int>(seat - race->seats.begin()));
  }
}

void Matches::TellRoom(const Gathering& room) const {
  json told{{"course", room.course}, {"laps", laps_}, {"kind", room.kind}};
  for (const Seat& seat : room.seats)
    told["players"].push_back({{"name", seat.drives.playerName},
                               {"kart", seat.drives.kartId},
                               {"role", seat.drives.charId},
                               {"ready", seat.isReady}});
  for (size_t i = 0; i < room.seats.size(); ++i) {
    // The message is the same for all but for this index, by which each player finds himself in
    // the list.
    told["seat"] = i;
    tell_(room.seats[i].player, Room, told);
  }
}

// ---- the race ----

void Matches::Start(Gathering& room) {
  const uint32_t number = ++number_;
  auto& computers = LuaSystem::LuaLanControl::Instance();
  computers.GenerateTempAIPlayer(static_cast<int>(number), 1);
  std::vector<int> places = LuaSystem::LuaLanControl::GetSpeicalRandom(MAX_KART_CNT);
  engine::Records<RzPlayerData> racers;
  for (const Seat& seat : room.seats) racers.push_back(seat.drives);
  // The computers fill the karts behind the players, from the same index on: with 3 players, the
  // computers' entries 0 to 2 are skipped and those from 3 on are used.
  for (size_t i = racers.size(); i < computers.tempAIPlayers.size(); ++i) racers.push_back(computers.tempAIPlayers[i]);
  json players = json::array();
  for (RzPlayerData& racer : racers) {
    // The array grows with each racer, so its size is the index of the current one.
    racer.inGamePos = places[players.size()];
    players.push_back(EntryOf(racer));
  }

  json told{{"ip", "127.0.0.1"},
            {"port", port_},
            {"world", number},
            {"room", {{"roomType", room.kind}, {"mapId", room.course}, {"lapCount", laps_}, {"lastBestScore", kBest}}},
            {"players", players}};
  // The race lives on the heap at a fixed address, because the lines keep pointers to it and the
  // battle's server part refers to the world within. The seats are moved out of the room, which
  // Step erases right after.
  Running& race = *(battles_[number] = std::unique_ptr<Running>(new Running{
                        std::move(room.seats), {number, Describe(room.course, laps_, room.kind, racers), send_}}));
  for (size_t i = 0; i < race.seats.size(); ++i) {
    Seat& seat = race.seats[i];
    // An id of 0 means none yet. Two draws are joined to 64 bits and shifted by one, which keeps
    // the signed number from being negative; the loop draws again if a running race has the same
    // id.
    while (seat.id == 0 || lines_.contains(seat.id))
      seat.id = static_cast<int64_t>((uint64_t{chance_()} << 32 | chance_()) >> 1);
    lines_[seat.id] = {&race, static_cast<int>(i)};
    // The id goes out as text, since a reader that holds numbers as doubles is exact only up to 2
    // to the power of 53.
    told["seat"] = i, told["id"] = std::to_string(seat.id);
    tell_(seat.player, Begin, told);
  }
}

void Matches::Receive(const Battle::End& from, std::span<const uint8_t> datagram) {
  // A datagram that cannot be unpacked, or whose id belongs to no running race, is dropped without
  // an answer.
  if (!packet_.unpack(datagram)) return;
  if (auto line = lines_.find(packet_.player_uid); line != lines_.end())
    line->second.first->battle.Receive(line->second.second, from, packet_);
}

void Matches::Step() {
  std::erase_if(gatherings_, [&](Gathering& room) {
    auto isReady = [](const Seat& seat) { return seat.isReady; };
    // The wait counts only while somebody is ready and falls back to 0 when nobody is. After more
    // than 1800 steps, 30 seconds at 60 a second, the race begins for the whole room, ready or
    // not.
    room.waited = std::ranges::any_of(room.seats, isReady) ? room.waited + 1 : 0;
    bool begins = std::ranges::all_of(room.seats, isReady) || room.waited > kMostReadyWait;
    if (begins) Start(room);
    return begins;
  });
  // Races that began just above take their first step here already.
  std::erase_if(battles_, [&](auto& entry) {
    Running& race = *entry.second;
    race.battle.Step();
    if (!race.battle.IsOver()) return false;
    TellResult(race);
    // The ids have to go before the race is destroyed, or a late datagram would be led to a battle
    // that no longer exists.
    for (const Seat& seat : race.seats) lines_.erase(seat.id);
    return true;
  });
}

void Matches::TellResult(const Running& race) const {
  json ranks = json::array();
  const sim::World& world = race.battle.World();
  for (int i = 0; i < world.Count(); ++i) {
    const sim::Kart& kart = world.state.karts[i];
    // Cut off and not rounded, as the players have read it at the finish.
    auto milliseconds = static_cast<int>((kart.finished ? kart.finishTime : kart.raceTime) * 1000);
    // The list is in the order of the karts, and the rank stands in each entry. A kart that has
    // not finished gets its race time so far.
    ranks.push_back({{"index", kart.rank}, {"millisecond", milliseconds}, {"finish", kart.finished}});
  }
  for (const Seat& seat : race.seats)
    if (seat.player >= 0) tell_(seat.player, Result, {{"ranks", ranks}});
}
