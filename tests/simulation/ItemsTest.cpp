/*
 * Uses items and skills in a small staged race and checks which events each kart is told of.
 * Straight builds the world, places four karts and steps it; after each step it sorts the events
 * into a set for each kart and a list of hits. Tests hand out an item or wait for a skill's
 * charge, press a key, let time run, and compare the sets, the hits and the world's state with
 * what they expect. Since a set keeps neither order nor number, tests that need those watch the
 * world step by step. Events from the start of the race are dropped before a test begins, while
 * hits are kept.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "simrun/RaceSetup.h"

using namespace sim;

namespace {

using Seen = std::set<std::pair<int, int>>;  // item or skill and phase; kart events as {-1, type}
constexpr int kCrowd = 4, kUser = 1, kAhead = 0, kBehind = 2;

// Item and skill numbers are not negative, so -1 keeps a kart event from being taken for a phase
// of item 0.
constexpr std::pair<int, int> K(VisEvtType type) { return {-1, static_cast<int>(type)}; }

// Karts that stand on a straight, eight metres apart, with the user in second place. Nobody drives but who is told to.
class Straight {
 public:
  // The order matters: the race must be under way before the karts are placed, and they get a
  // moment to settle before the events are cleared, so that nothing from the setup counts as the
  // work of an item.
  explicit Straight(int skillOfUser = -1, RzInGameMode mode = IGM_Item) : world(Describe(skillOfUser, mode)) {
    Run(0.6f);  // past the start
    // Karts 0 to 3 land at 60, 52, 44 and 36 metres, so a lower index is further ahead.
    for (int i = 0; i < kCrowd; ++i) Put(i, 60 - 8 * static_cast<float>(i));
    Run(0.1f);
    for (auto& seen : events) seen.clear();
  }

  // Also takes away the kart's speed and stalls it for longer than any test runs. To make it move
  // afterwards, call Drive, which lifts the stall.
  void Put(int kart, float along, float offset = 0) {
    Kart& moved = world.state.karts[kart];
    // The point is looked up on the track again, so the world gets a complete place and not just
    // coordinates.
    world.Put(kart, world.track.Find(world.track.PointAt(0, along, offset)));
    moved.speed = 0;
    moved.stall = 1000;
  }
  void Drive(int kart, float speed) { world.state.karts[kart].stall = 0, world.state.karts[kart].speed = speed; }
  // The key is down for exactly one step and then released, so the next call counts as a new
  // press. Other keys set in words stay held; the same key would be released too.
  void Press(uint32_t word, int kart = kUser) {
    words[static_cast<size_t>(kart)] |= word;
    Run(kStep);
    words[static_cast<size_t>(kart)] &= ~word;
  }
  void Run(float seconds) {
    // Rounded to the nearest step: if the division gives 0.9999, cutting it off would run no step
    // at all, while adding a half gives one.
    for (int steps = static_cast<int>(seconds / kStep + 0.5f); steps > 0; --steps) {
      world.Step(kStep, words);
      for (const Event& event : world.events) Note(event);
      // Emptied once noted, so that no event is carried into the next step.
      world.events.clear();
    }
  }
  const Kart& operator[](int kart) const { return world.state.karts[kart]; }
  // Finds the first living thing of this kind. The pointer leads into the world's own table, where
  // the thing may die or change with the next step, so tests look it up again after running.
  const Thing* Find(int ability) const {
    auto found = std::find_if(std::begin(world.state.things), std::end(world.state.things),
                              [&](const Thing& thing) { return thing.alive && thing.skill == ability; });
    return found == std::end(world.state.things) ? nullptr : found;
  }
  // Nothing in the hand, on the road or on anybody.
  bool IsOver() const {
    for (const Thing& thing : world.state.things)
      if (thing.alive) return false;
    for (int i = 0; i < kCrowd; ++i) {
      const Kart& kart = world.state.karts[i];
      // An empty hand is an item of -1, because 0 is an item too.
      if (kart.item >= 0 || kart.itemUse.running || kart.skillUse.running || kart.skillInUse > 0) return false;
      if (std::any_of(std::begin(kart.spells), std::end(kart.spells),
                      [](const Timed& spell) { return spell.left > 0; }))
        return false;
    }
    return true;
  }

  World world;
  std::array<uint32_t, MAX_KART_CNT> words;
  Seen events[kCrowd];
  std::vector<VisToolHit> hits;  // of the whole race

 private:
  WorldDesc Describe(int skillOfUser, RzInGameMode mode) {
    words.fill(kSteerStraight);
    RaceSetup setup;
    // All karts count as human, so no computer steers them; they obey words alone.
    setup.karts = setup.humans = kCrowd;
    setup.mode = mode;
    setup.skipCountDown = true;
    WorldDesc desc = setup.Read();
    // Nobody but the user has a skill, so a skill event in a test of skills comes from him.
    for (Racer& racer : desc.racers) racer.skill = -1;
    desc.racers[kUser].skill = skillOfUser;
    return desc;
  }
  // Hits go into the list with all their data. Tool events are kept by item and phase, other
  // events by type, and those that belong to no kart are dropped.
  void Note(const Event& event) {
    if (event.type == VWE_TOOL_HIT) {
      hits.push_back(event.As<VisToolHit>());
    } else if (event.type == VKE_TOOL_EVENT) {
      auto told = event.As<VisToolEvent>();
      events[event.kart].insert({told.type, told.state});
    } else if (event.kart >= 0) {
      events[event.kart].insert(K(event.type));
    }
  }
};

class ItemsTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { RaceSetup::Open(CONTENT_DIR); }
};

// Lists what was wanted but not seen, such as " 4:2", so a failed comparison with an empty text
// names the gaps. Events beyond those wanted are ignored.
std::string Missing(const Seen& wanted, const Seen& seen) {
  std::string text;
  for (auto [what, phase] : wanted)
    if (!seen.contains({what, phase})) text += " " + std::to_string(what) + ":" + std::to_string(phase);
  return text;
}

}  // namespace

// Whoever uses an item, and whoever it is meant for, is told what the picture needs, and in the end nothing is left of
// it.
TEST_F(ItemsTest, EveryItemBeginsHitsAndEnds) {
  // The sets hold the least that the user and the victim must be told. An empty victim set means
  // that the item works on its user alone.
  struct Case {
    int kind;
    Seen user, victim;
    int victimIs = kAhead;
  };
  const Case cases[] = {
      {0, {K(VKE_USE_ITEM_BACK)}, {K(VKE_SLOW_ROT), {0, TES_APPLY_HIT}}, kBehind},
      {1, {K(VKE_USE_ITEM)}, {K(VKE_SLOW_ROT), {1, TES_APPLY_HIT}}},
      {2, {K(VKE_USE_ITEM)}, {K(VKE_SLOW_ROT), {2, TES_APPLY_HIT}}},
      {3, {K(VKE_START_NITRO), {3, TES_BEGIN}}, {}},
      {4, {K(VKE_USE_ITEM)}, {K(VKE_STOP_ROT), {4, TES_SPEC_BOMB_COUNTDOWN}, {4, TES_APPLY_HIT}}},
      {5, {{5, TES_BEGIN}}, {K(VKE_SCREEN_COVER)}},
      {6, {K(VKE_USE_ITEM)}, {K(VKE_STOP_ROT), {6, TES_APPLY_HIT}}},
      {7, {K(VKE_USE_ITEM_BACK)}, {K(VKE_SLOW_ROT), {7, TES_APPLY_HIT}}, kBehind},
      {8, {K(VKE_START_NITRO), {8, TES_STATE_ENTER}, {8, TES_STATE_EXIT}}, {}},
      {9, {K(VKE_START_NITRO), {9, TES_STATE_ENTER}, {9, TES_STATE_EXIT}}, {}},
      {10, {{10, TES_BEGIN}}, {{10, TES_STATE_ENTER}, {10, TES_STATE_EXIT}}},
      {11, {K(VKE_START_NITRO), {11, TES_BEGIN}, {11, TES_APPLY_ENHANCE}}, {}},
      {12, {K(VKE_USE_ITEM), {12, TES_BEGIN}}, {{12, TES_APPLY_HIT}}},
      {13, {{13, TES_BEGIN}, {13, TES_APPLY_ENHANCE}, {13, TES_END}}, {{13, TES_APPLY_HIT}}},
      {14, {{14, TES_BEGIN}}, {K(VKE_SLOW_ROT), {14, TES_APPLY_HIT}}},
      {15, {{15, TES_BEGIN}}, {{15, TES_STATE_ENTER}, {15, TES_STATE_EXIT}}},
      {16, {{16, TES_ENHANCE}}, {}},
      {17, {K(VKE_USE_ITEM_BACK)}, {K(VKE_SLOW_ROT), {17, TES_APPLY_HIT}}, kBehind},
      {18, {K(VKE_USE_ITEM)}, {K(VKE_SLOW_ROT), {18, TES_APPLY_HIT}}},
      {19, {K(VKE_USE_ITEM)}, {K(VKE_SLOW_ROT), {19, TES_APPLY_HIT}}},
      {20, {K(VKE_START_NITRO), {20, TES_BEGIN}}, {}},
      {21, {{21, TES_STATE_ENTER}, {21, TES_STATE_EXIT}}, {}},
  };
  for (const Case& item : cases) {
    SCOPED_TRACE("item " + std::to_string(item.kind));
    Straight road;
    if (item.kind == 4) road.Put(kAhead, 68);  // where the bomb comes down
    road.world.GiveItem(kUser, item.kind, false);
    // Read before the first use, since each use can lower it.
    int count = road[kUser].count;
    EXPECT_EQ(count, item.kind >= 17 && item.kind <= 19 ? 3 : 1);
    for (int use = 0; use < count; ++use) {
      road.Press(CTL_FORWARD_USE_ITEM);
      // What is dropped lies still, so the victim has to come to it: at a speed of 15 the gap of
      // eight metres takes about half a second, well within the run of one second.
      if (item.victimIs == kBehind && use == 0) road.Drive(kBehind, 15);
      road.Run(1);
    }
    // Stopped again, so that it does not drive on through the long run below.
    road.world.state.karts[kBehind].stall = 1000;
    // Items that work at each press want more of them.
    for (int press = 0; press < 12 && road[kUser].item >= 0; ++press) road.Press(CTL_FORWARD_USE_ITEM), road.Run(0.5f);
    // Long enough for the slowest item to end, which IsOver then demands.
    road.Run(60);
    EXPECT_EQ(Missing(item.user, road.events[kUser]), "");
    EXPECT_EQ(Missing(item.victim, road.events[item.victimIs]), "");
    EXPECT_TRUE(road.IsOver());
    // Without a victim there may be no hit, and hits[0] would not exist.
    if (item.victim.empty()) continue;
    ASSERT_FALSE(road.hits.empty());
    EXPECT_EQ(road.hits[0].skill, item.kind);
    EXPECT_EQ(road.hits[0].owner, kUser);
    EXPECT_EQ(road.hits[0].flag, -1) << "the HUD always names who it was";
    auto tally = road.world.state.karts[item.victimIs].counters.Of(item.kind);
    EXPECT_GE(tally.taken, 1);
  }
}

TEST_F(ItemsTest, EverySkillBeginsWorksAndEnds) {
  // Indexed by role: first what the user is told beyond the three phases common to all skills,
  // then what the kart ahead is told.
  const std::pair<Seen, Seen> wanted[] = {
      {{}, {{101, TES_APPLY_HIT}}},
      {{K(VKE_START_NITRO)}, {}},
      {{}, {}},
      {{K(VKE_START_NITRO)}, {}},
      {{K(VKE_START_NITRO)}, {}},
      {{K(VKE_START_NITRO)}, {}},
      {{{16, TES_ENHANCE}, {21, TES_STATE_ENTER}, {21, TES_STATE_EXIT}}, {}},
      {{}, {}},
      {{}, {{901, TES_APPLY_HIT}}},
      {{K(VKE_USE_ROLE_SKILL), K(VKE_START_NITRO), {1001, TES_APPLY_ENHANCE}}, {K(VKE_SLOW_ROT)}},
      {{K(VKE_START_NITRO)}, {}},
      {{K(VKE_START_NITRO)}, {}},
  };
  const WorldDesc desc = RaceSetup().Read();
  std::set<int> roles;
  for (size_t row = 0; row < desc.skills.size(); ++row) {
    // With a step of 100, role 0 gives 101 and role 8 gives 901, the numbers used in the table
    // above.
    int role = desc.skills[row].role_id, type = (role + 1) * kSkillIdStep + 1;
    SCOPED_TRACE("skill " + std::to_string(type) + " level " + std::to_string(desc.skills[row].skill_level));
    roles.insert(role);
    // A fresh road for each row, so no charge, push or event is carried over from the skill
    // before.
    Straight road(static_cast<int>(row));
    road.Press(CTL_ROLE_SKILL);
    EXPECT_FALSE(road.events[kUser].contains({type, TES_BEGIN})) << "the first wait is not over";
    road.Run(desc.skills[row].start_cd);
    // Rows with is_active set are tried while a push of half a second runs, the others without
    // one. It has to start right before the press, or it would be over.
    if (desc.skills[row].is_active != 0) road.world.Push(kUser, NT_BlueFire, 0.5f, 120);
    ASSERT_GT(road[kUser].charges, 0);
    road.Press(CTL_ROLE_SKILL);
    // One press spends the charge at once, while the skill itself goes on.
    EXPECT_EQ(road[kUser].charges, 0);
    EXPECT_GT(road[kUser].skillInUse, 0);
    road.Run(15);
    EXPECT_EQ(Missing({{type, TES_BEGIN}, {type, TES_STATE_ENTER}, {type, TES_STATE_EXIT}}, road.events[kUser]), "");
    EXPECT_EQ(Missing(wanted[role].first, road.events[kUser]), "");
    EXPECT_EQ(Missing(wanted[role].second, road.events[kAhead]), "");
    for (const VisToolHit& hit : road.hits) EXPECT_EQ(hit.flag, -1) << "the HUD always names who it was";
    EXPECT_TRUE(road.IsOver());
    // The 15 seconds above count as well, so this asks only that the charge is back after the full
    // wait, and that there is one and not more.
    road.Run(desc.skills[row].recharge_cd);
    EXPECT_EQ(road[kUser].charges, 1) << "time brings it back";
  }
  // As many roles as the table has rows, so no row of it goes untried.
  EXPECT_EQ(roles.size(), std::size(wanted));
}

// The first spring lifts the kart. In the air neither a second spring nor the skill may be spent;
// the skill's key stays down, and the charge is used once the kart is back on the road.
TEST_F(ItemsTest, WhoeverFliesLeapsWhenHeLands) {
  constexpr int kSpring = 20, kHighJump = 3;  // the row of a skill
  Straight road(kHighJump);
  road.Run(road.world.desc.skills[kHighJump].start_cd);
  road.world.GiveItem(kUser, kSpring, false);
  road.Press(CTL_FORWARD_USE_ITEM);
  road.world.GiveItem(kUser, kSpring, false);
  // Set in words and not through Press, so that it is still held when the kart lands two seconds
  // later.
  road.words[kUser] |= CTL_ROLE_SKILL;
  road.Run(0.3f);
  road.Press(CTL_FORWARD_USE_ITEM);
  // Without this the two checks below would prove nothing, as a kart on the ground may use both.
  ASSERT_FALSE(road[kUser].grounded);
  EXPECT_EQ(road[kUser].item, kSpring);
  EXPECT_EQ(road[kUser].charges, 1);
  road.Run(2);
  EXPECT_EQ(road[kUser].charges, 0);
}

// Items 8, 9 and 21 protect once they are used, item 17 while it is still in the hand. Each time
// item 14 is the attack, and it must be told as a defence and not as a spin.
TEST_F(ItemsTest, ProtectionTurnsHarmAway) {
  for (int kind : {8, 9, 21, 17}) {
    SCOPED_TRACE("item " + std::to_string(kind));
    Straight road;
    road.world.GiveItem(kAhead, kind, false);
    if (kind != 17) road.Press(CTL_FORWARD_USE_ITEM, kAhead);
    road.world.state.karts[kAhead].stall = 1000;
    road.world.GiveItem(kUser, 14, false);
    road.Press(CTL_FORWARD_USE_ITEM);
    EXPECT_TRUE(road.events[kAhead].contains({kind, TES_SPEC_DEFENCE}));
    EXPECT_FALSE(road.events[kAhead].contains(K(VKE_SLOW_ROT)));
    EXPECT_EQ(road[kAhead].counters.defences, 1);
    // A shield is gone then; of three ice creams two are left.
    EXPECT_EQ(road.events[kAhead].contains({kind, TES_STATE_EXIT}), kind == 21);
    // The first three were spent by their use, so 0 is left of them; 17 came as three and pays
    // with one.
    EXPECT_EQ(road[kAhead].count, kind == 17 ? 2 : 0);
  }
}

// What rolls goes through a ghost and hits whoever is behind him.
TEST_F(ItemsTest, GhostsAreNotTouched) {
  Straight road;
  // The ghost lasts 10 seconds, far longer than the donut needs to pass him.
  road.world.Begin(kUser, Spell::Ghost, 10, 0, 301);
  road.world.GiveItem(kBehind, 1, false);
  road.Press(CTL_FORWARD_USE_ITEM, kBehind);
  road.Run(2);
  EXPECT_FALSE(road.events[kUser].contains(K(VKE_SLOW_ROT)));
  EXPECT_TRUE(road.events[kAhead].contains(K(VKE_SLOW_ROT)));
}

TEST_F(ItemsTest, NoDisguiseOutlastsTheFinish) {
  constexpr int kSiren = 9, kGhost = 6;  // the row of a skill
  Straight road(kGhost);
  road.Run(road.world.desc.skills[kGhost].start_cd);
  road.world.GiveItem(kUser, kSiren, false);
  // Both keys go down in the same step, so item and skill run together when the race ends for him.
  road.Press(CTL_FORWARD_USE_ITEM | CTL_ROLE_SKILL);
  Kart& kart = road.world.state.karts[kUser];
  // More than a second is left, so the exits seen after two more steps come from the finish and
  // not from time running out.
  ASSERT_GT(kart.skillInUse, 1);
  // Puts him at the very end of the race: of three laps he is in the one with index 2, with the
  // distance of three full laps behind him, so the next steps let him finish.
  kart.lap = road.world.desc.laps - 1;
  kart.distance = static_cast<float>(road.world.desc.laps) * road.world.LapLength();
  road.Run(2 * kStep);
  ASSERT_TRUE(kart.finished);
  EXPECT_EQ(Missing({{kSiren, TES_STATE_EXIT}, {301, TES_STATE_EXIT}}, road.events[kUser]), "");
}

TEST_F(ItemsTest, InvincibleKartsThrowOthersOff) {
  constexpr int kCharge = 15;  // the row of a skill
  // Both ways to become invincible must act alike. The item is in the hand in both rounds, but
  // only the key pressed decides which of the two works.
  for (uint32_t key : {CTL_FORWARD_USE_ITEM, CTL_ROLE_SKILL}) {
    Straight road(kCharge);
    road.Run(road.world.desc.skills[kCharge].start_cd);
    road.world.GiveItem(kUser, 8, false);
    road.Press(key);
    // At a speed of 20 he covers the eight metres to the kart ahead well within the second that
    // follows.
    road.Drive(kUser, 20);
    road.Run(1);
    EXPECT_TRUE(road.events[kAhead].contains(K(VKE_SLOW_ROT)));
    EXPECT_FALSE(road.events[kUser].contains(K(VKE_SLOW_ROT)));
    ASSERT_FALSE(road.hits.empty());
    EXPECT_EQ(road.hits[0].flag, -1) << "the HUD names who it was";
  }
}

TEST_F(ItemsTest, BombGoesFromKartToKart) {
  Straight road;
  road.Put(kAhead, 68);
  road.world.GiveItem(kUser, 4, false);
  road.Press(CTL_FORWARD_USE_ITEM);
  road.Run(1.5f);
  ASSERT_NE(road.Find(4), nullptr);
  // The state names the holder: one more than his index is added to SKILLSS_BOMB_HOLD, so 1 for
  // kart 0 and 4 for kart 3.
  EXPECT_EQ(road.Find(4)->state, SKILLSS_BOMB_HOLD + 1 + kAhead);
  // A metre and a half from the holder is near enough to pass the bomb on.
  road.Put(3, 69.5f);
  road.Run(0.2f);
  EXPECT_EQ(road.Find(4)->state, SKILLSS_BOMB_HOLD + 1 + 3);
  // Taken away from the bomb, so that it neither comes back to him nor catches him when it goes
  // off.
  road.Put(kAhead, 100);
  road.Run(4);
  EXPECT_EQ(road.Find(4)->state, SKILLSS_BOMB_EXPLODE);
  EXPECT_TRUE(road.events[3].contains(K(VKE_STOP_ROT)));
  EXPECT_FALSE(road.events[kAhead].contains(K(VKE_STOP_ROT)));
}

// The thrower drives through his own bomb; whoever follows him carries it on.
TEST_F(ItemsTest, ABombSparesWhoHasThrownIt) {
  Straight road;
  // Far down the road, so that the bomb finds nobody where it lands and waits there.
  road.Put(kAhead, 140);
  road.world.GiveItem(kUser, 4, false);
  road.Drive(kUser, 27);
  road.Press(CTL_FORWARD_USE_ITEM);
  // The smallest distance between thrower and bomb. It shows that he really drove through it; had
  // he missed it, the checks on the target would pass for nothing.
  float nearest = 100;
  for (int step = 0; step < 120; ++step) {
    road.Run(kStep);
    ASSERT_NE(road.Find(4)->target, kUser);
    nearest = Min(nearest, Length(road.Find(4)->pos - road[kUser].pos));
  }
  EXPECT_LT(nearest, 1.5f) << "he was there";
  road.Drive(kBehind, 27);
  road.Run(2);
  EXPECT_EQ(road.Find(4)->target, kBehind);
}

// It lies on the road below, and is lost where there is none.
TEST_F(ItemsTest, ATrapDroppedInFlightFalls) {
  // The same drop at two places: at 60 metres there is road below, at 1023 there is none.
  for (auto [along, lies] : {std::pair{60.0f, true}, {1023.0f, false}}) {
    SCOPED_TRACE(along);
    Straight road;
    road.world.GiveItem(kUser, 0, false);
    road.Put(kUser, along);
    Kart& kart = road.world.state.karts[kUser];
    // Lifted three metres and marked as flying, so that the trap starts above the road and has to
    // fall.
    kart.grounded = false;
    kart.pos.y += 3;
    road.Press(CTL_FORWARD_USE_ITEM);
    ASSERT_NE(road.Find(0), nullptr);
    EXPECT_GT(road.Find(0)->place.height, 2);
    road.Run(1.5f);
    const Thing* trap = road.Find(0);
    ASSERT_EQ(trap != nullptr, lies);
    // Where it was lost there is nothing left to measure.
    if (!trap) continue;
    EXPECT_LT(Length(trap->pos - road.world.track.GroundAt(trap->place).point), 0.1f);
  }
}

TEST_F(ItemsTest, ColourDonutShowsItsWay) {
  Straight road;
  road.world.GiveItem(kUser, 6, false);
  // Each state is noted once when it begins, so many steps in the same state make one entry and
  // the order can be compared as a whole.
  std::vector<int> states;
  road.Press(CTL_FORWARD_USE_ITEM);
  EXPECT_EQ(road.Find(6)->target, kAhead) << "the leader is warned from the first record on";
  while (const Thing* thing = road.Find(6)) {
    if (states.empty() || states.back() != thing->state) states.push_back(thing->state);
    road.Run(kStep);
  }
  // While it flies, the state carries the thrower's index; from the hold on, it carries the
  // victim's.
  EXPECT_EQ(states, (std::vector<int>{SKILLSS_ROCKET_FLY + kUser, SKILLSS_ROCKET_HIDE, SKILLSS_ROCKET_HOLD + kAhead,
                                      SKILLSS_ROCKET_DOWN + kAhead}));
}

// The picture warns whoever a thing is on its way to.
TEST_F(ItemsTest, AHomingDonutIsAimedOnlyForwards) {
  // A target of -1 means that it is aimed at nobody.
  for (auto [word, target] : {std::pair(CTL_FORWARD_USE_ITEM, kAhead), std::pair(CTL_BACKWARD_USE_ITEM, -1)}) {
    Straight road;
    road.world.GiveItem(kUser, 2, false);
    road.Press(word);
    EXPECT_EQ(road.Find(2)->target, target);
  }
}

TEST_F(ItemsTest, ThreeOfAKindCircleRoundTheirKart) {
  Straight road;
  // With true the item is rolled first. Until tool_roll_time has passed it cannot be used, so the
  // press during the roll must leave all three.
  road.world.GiveItem(kUser, 18, true);
  road.Run(0.5f);
  EXPECT_EQ(road.Find(18), nullptr) << "still rolling";
  road.Press(CTL_FORWARD_USE_ITEM);
  EXPECT_EQ(road[kUser].count, 3);
  road.Run(road.world.desc.global.tool_roll_time);
  ASSERT_NE(road.Find(18), nullptr);
  // The key tells whether it is still the same thing: using one of the three must change its state
  // and not replace it with a new one.
  int32_t key = road.Find(18)->key;
  EXPECT_EQ(road.Find(18)->data, 1);
  for (int left : {3, 2, 1}) {
    EXPECT_EQ(road.Find(18)->key, key);
    // One more than what is left, times 100: 400 with three, then 300 and 200.
    EXPECT_EQ(road.Find(18)->state, (left + 1) * 100);
    road.Press(CTL_FORWARD_USE_ITEM);
    road.Run(0.5f);
  }
  EXPECT_EQ(road[kUser].item, -1);
}

TEST_F(ItemsTest, WhatADroneTakesWorksNoMore) {
  constexpr int kDrone = 10, kShockGun = 13;
  Straight road;
  // The victim has to be firing already when the drone arrives, so he presses half a second after
  // it was sent and is robbed within the next 0.4 seconds.
  road.world.GiveItem(kAhead, kShockGun, false);
  road.world.GiveItem(kUser, kDrone, false);
  road.Press(CTL_FORWARD_USE_ITEM);
  road.Run(0.5f);
  road.Press(CTL_FORWARD_USE_ITEM, kAhead);
  road.Run(0.4f);
  ASSERT_TRUE(road[kAhead].robbed);
  road.world.GiveItem(kAhead, 0, true);
  EXPECT_TRUE(road.events[kAhead].contains({kShockGun, TES_END})) << "its sound would go on";
  // Counted after the robbery, so that earlier hits of the gun are allowed and only new ones fail
  // the test.
  size_t hits = road.hits.size();
  road.Run(3);
  EXPECT_EQ(road.hits.size(), hits);
}

TEST_F(ItemsTest, DroneTakesTheHeldItemAndNightmaresForbid) {
  Straight road;
  road.world.GiveItem(kAhead, 3, false);
  // Half a second outlasts the single step of the press, which must therefore leave item 3 in the
  // hand for the drone to take.
  road.world.Begin(kAhead, Spell::Nightmare, 0.5f, 0, 901);
  road.Press(CTL_FORWARD_USE_ITEM, kAhead);
  EXPECT_EQ(road[kAhead].item, 3);
  road.world.GiveItem(kUser, 10, false);
  road.Press(CTL_FORWARD_USE_ITEM);
  road.world.GiveItem(kUser, 0, true);  // the next item does not call the drone back
  road.Run(1);
  EXPECT_EQ(road[kAhead].item, -1);
  EXPECT_TRUE(road[kAhead].robbed);
}

TEST_F(ItemsTest, SpeedRacesGiveNitroForDrifting) {
  Straight road(-1, IGM_Speed);
  // Just below full, so that one step of drifting fills it. If that step added 0.02, the charge
  // would pass 1 by 0.019, and this rest must remain.
  road.world.state.karts[kUser].charge = 0.999f;
  road.world.state.karts[kUser].red = true;
  road.world.state.karts[kUser].drift = 1;
  road.Run(kStep);
  EXPECT_EQ(road[kUser].item, 3);
  EXPECT_LT(road[kUser].charge, 0.1f);
  EXPECT_GT(road[kUser].charge, 0) << "what did not fit begins the next one";
  road.Press(CTL_FORWARD_USE_ITEM);
  // In a speed race the same item 3 gives a push of its own kind, and a second stage is waiting
  // after it.
  EXPECT_EQ(road[kUser].pushes[0].kind, NT_SkillSpeedMode);
  EXPECT_GT(road[kUser].secondStage, 0);
}
