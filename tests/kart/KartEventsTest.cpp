// The local kart of the sample content, told of everything that can happen to it.
#include <gtest/gtest.h>

#include <filesystem>

#include "app/Program.h"
#include "camera/KartCam.h"
#include "config/RzConfig.h"
#include "effects/EffectPlayer.h"
#include "effects/ItemPool.h"
#include "effects/SkillObjectCtrl.h"
#include "engine/Camera.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "kart/CGhost.h"
#include "kart/CarEffect.h"
#include "kart/KartDisplay.h"
#include "kart/KartInGame.h"
#include "kart/KartParts.h"
#include "kart/Rondel.h"
#include "kart/SpringRod.h"
#include "kart/TyrePrints.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"

using namespace engine;
using enum VisEvtType;

namespace {

// The game is started once for the whole suite, and the tests share one kart. Each test hands the
// kart records through ParseVisData, runs frames and looks at sounds, effects and transforms.
// Whatever a test changes in the kart, the world or the clock has to be put back, or it reaches
// the tests that follow.
class KartEventsTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // mkdtemp writes the final name over the X characters, so this has to be an array that can be
    // changed and not a literal.
    char path[] = "/tmp/kart-test-XXXXXX";
    folder = mkdtemp(path);
    // Content is read from the source tree, while the data and cache folders lie in the temporary
    // folder and vanish with it.
    files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
    Preferences::SetInt("CoverVideo", 1);  // the intro has been seen
    app::Start("launch");
    // Loading takes an unknown number of frames, so they are run until the title appears. The
    // limit of 2000 frames, about 67 seconds of game time, keeps a failed start from hanging.
    for (int i = 0; i < 2000 && !scenes::FindObject("TitleView"); ++i) frame::Run(1.0f / 30);
    ASSERT_TRUE(scenes::FindObject("TitleView")) << "the sample game does not start";
    EffectPlayer::isEffectOn = true;
    RzPlayerData driver;
    driver.playerLevel = 20;
    driver.aerialId = 1;
    SceneObject* slot = SceneObject::Create("Slot");
    SceneObject* source = InGameResManager::LoadPrefab("kart_InGame");
    ASSERT_TRUE(source);
    kart = Instantiate(*source, &slot->GetTransform())->GetComponent<Rondel>();
    // The kart is entered in the world as main player before its art is built and its updates
    // begin. Its effects are set up last, when there is a model that they can belong to.
    RzVWorld::Instance().main_player = kart;
    RzVWorld::Instance().allVisKarts = {kart};
    kart->rondel_parent = slot;
    kart->UpdateKartArt(driver);
    kart->StartUpdate();
    kart->InitSelfKart();
    kart->ConfigCarEffect(driver);
    frame::Run(1.0f / 30);
    for (auto* camera : scenes::FindComponents<Camera>()) camera->SetEnabled(false);  // nobody looks
  }
  static void TearDownTestSuite() {
    // The world lets go of the kart before the application stops, and the folder goes last, when
    // nothing writes to it any more.
    RzVWorld::Instance().Reset();
    app::Stop();
    std::filesystem::remove_all(folder);
  }

  // Whether anything is seen or heard of it. Lasting things from before are ended.
  static bool Shows(const VisEvent& event) {
    // Runs out what the previous event left for the next frame, so that it is stopped here and not
    // taken for the work of the event under test.
    frame::Run(1.0f / 30);
    Sound::StopAll();
    for (auto* effect : kart->Owner().GetComponentsInChildren<EffectPlayer>(true)) effect->Stop();
    std::string unknown;
    // A sound name that the game does not know is reported on the console only. Listening there
    // turns it into a failure, except for names with Stop_.
    Connection console = console::OnMessage().Connect([&](const console::Message& message) {
      if (message.text.starts_with("unknown sound") && message.text.find("Stop_") == std::string::npos)
        unknown += message.text + "\n";
    });
    VisKart record;
    record.events = {event};
    kart->ParseVisData(record);
    EXPECT_EQ(unknown, "");
    // Looked at straight after the record, with no frame in between, so a sound or effect has to
    // begin within ParseVisData to count.
    if (Sound::PlayingCount() > 0) return true;
    for (const CarEffect::Slot& slot : CarEffect::Slots())
      if (const auto& effect = *kart->carEffect.*slot.player; effect && effect->IsPlaying()) return true;
    return false;
  }

  // Static members, because SetUpTestSuite fills them once while GoogleTest makes a new fixture
  // object for each test.
  static inline std::string folder;
  static inline Ref<Rondel> kart;
};

template <class Payload>
VisEvent Made(Payload payload) {
  // The event type comes from the payload's own constant, so the two cannot disagree.
  return {Payload::kType, payload};
}

}  // namespace

TEST_F(KartEventsTest, EveryEventIsSeenOrHeard) {
  for (VisEvtType type : {VKE_USE_ITEM, VKE_USE_ITEM_BACK, VKE_SLOW_ROT, VKE_STOP_ROT, VKE_USE_ROLE_SKILL})
    EXPECT_TRUE(Shows({type, {}})) << "event " << static_cast<int>(type);
  EXPECT_FALSE(Shows({VKE_GET_COIN, {}})) << "coins are told of as items";

  for (int kind = 0; kind < static_cast<int>(RzNitroType::NT_Count); ++kind) {
    auto nitro = static_cast<RzNitroType>(kind);
    // These two kinds have to stay silent. The comparison below checks both directions, so a
    // silent kind that begins to show something fails as well.
    bool isSilent = nitro == RzNitroType::NT_SkillDebuff || nitro == RzNitroType::NT_Blink;
    EXPECT_EQ(Shows(Made(VisStartNitro{nitro, 1})), !isSilent) << "nitro " << kind;
  }
  for (int kind = 0; kind <= static_cast<int>(RzCrashType::CT_DYNAMIC_ROTATION); ++kind)
    EXPECT_TRUE(Shows(Made(VisCrash{static_cast<RzCrashType>(kind), {}, {0, 1, 0}}))) << "crash " << kind;
  EXPECT_TRUE(Shows(Made(VisScreenCover{0})));
  EXPECT_TRUE(Shows(Made(VisNitroJump{TF_JPN_TYPE_2})));
  EXPECT_TRUE(Shows(Made(VisRespawn{VisRespawn::Back})));
  // The counts lie on both sides of the step from one digit to two, with a larger one at the end.
  for (int16_t count : {1, 9, 10, 40}) EXPECT_TRUE(Shows(Made(VisCombo{count, RzComboType::CT_Normal}))) << count;
}

TEST_F(KartEventsTest, EveryItemAndSkillIsSeenOrHeard) {
  // They show as things on the course or in the driver's hand, as a nitro, or by what they do to others.
  const int silent[] = {TET_TOOL0_ICECREAM,      TET_TOOL3_NITRO, TET_TOOL7,       TET_TOOL11_BIG_NITRO,
                        TET_TOOL17_ICECREAM_X_3, TET_TOOL20,      TET_ROLE701_PIG, TET_ROLE901_PELHAM};
  std::vector<int> types{TET_TOUCH_TOOL};
  for (int item = 0; item < TET_TOOL_COUNT; ++item) types.push_back(item);
  // Skill ids lie 100 apart, so the loop steps from the first to the last by hundreds.
  for (int skill = TET_ROLE101_WENDLE; skill <= TET_ROLE1201_RHINO; skill += 100) types.push_back(skill);
  for (int type : types) {
    bool isSilent = std::find(std::begin(silent), std::end(silent), type) != std::end(silent);
    bool shows = false;
    for (int state = TES_BEGIN; state <= TES_PIGSHIELD_CHANGE; ++state)
      for (int data : {1, 2})
        shows |=
            Shows(Made(VisToolEvent{static_cast<RzToolEventType>(type), static_cast<RzToolEventState>(state), data}));
    // Fury burns by the way to the first kart, and there is none.
    EXPECT_EQ(shows, !isSilent && type != TET_ROLE101_WENDLE) << "item or skill " << type;
  }
}

TEST_F(KartEventsTest, DriftsSmokeThenSparkAndNitroBurnsUntilItEnds) {
  CarEffect& effects = *kart->carEffect;
  // Plays a record that has a status and no events, then runs two frames so that effects can
  // follow the change.
  auto drive = [&](uint32_t status) {
    VisKart record;
    record.kart_status = status;
    kart->ParseVisData(record);
    frame::Run(1.0f / 30);
    frame::Run(1.0f / 30);
  };
  drive(TS_DRIFT_LEFT);
  EXPECT_TRUE(effects.boostSkidL->IsPlaying() && effects.boostSkidR->IsPlaying());
  // The boost bits come on top of the drift bit. The first one trades smoke for blue fire, the
  // second trades blue for red, and each time the earlier effect has to stop.
  drive(uint32_t{TS_DRIFT_LEFT} | KS_DRIFT_BOOST_READY_1);
  EXPECT_TRUE(effects.boostBlueFireL->IsPlaying());
  EXPECT_FALSE(effects.boostSkidL->IsPlaying());
  drive(uint32_t{TS_DRIFT_LEFT} | KS_DRIFT_BOOST_READY_1 | KS_DRIFT_BOOST_READY_2);
  EXPECT_TRUE(effects.boostRedFireL->IsPlaying());
  EXPECT_FALSE(effects.boostBlueFireL->IsPlaying());

  ASSERT_FALSE(effects.allBoostEffectPlayers.empty()) << "the kart has exhausts";
  VisKart record;
  record.kart_status = KS_DRIFT_NITRO;
  // The status says that a nitro lasts, and the event says which one begins. The kart needs both:
  // with the status gone, the effect ends in the next drive.
  record.events = {Made(VisStartNitro{RzNitroType::NT_RedFire, 1})};
  kart->ParseVisData(record);
  frame::Run(1.0f / 30);
  EXPECT_TRUE(effects.speedUpEffect->IsPlaying());
  EXPECT_FALSE(effects.boostRedFireL->IsPlaying());
  drive(0);
  EXPECT_FALSE(effects.speedUpEffect->IsPlaying());
  // The second swirl starts at 1 s, while the first would end at 1.5 s. At 2 s the air must still
  // swirl, so the second start has to extend the time; at 3 s it is past 2.5 s and over.
  for (int nitro = 0; nitro < 2; ++nitro) {  // one second apart, and the air swirls for one and a half
    effects.PlaySwirlEffect();
    for (int i = 0; i < 30; ++i) frame::Run(1.0f / 30);
  }
  EXPECT_TRUE(effects.boostSwirlEffect->IsPlaying());
  for (int i = 0; i < 30; ++i) frame::Run(1.0f / 30);
  EXPECT_FALSE(effects.boostSwirlEffect->IsPlaying());
  // After EndRush the very record that lit the effect above must not light it again.
  effects.EndRush();
  kart->ParseVisData(record);
  frame::Run(1.0f / 30);
  EXPECT_FALSE(effects.speedUpEffect->IsPlaying()) << "after the finish";
}

// A pad right behind a jump, or one that a kart rolls over after the finish.
TEST_F(KartEventsTest, FlamesThatEndInTheFrameThatLightsThemDoNotBurnOn) {
  // Plays one record, runs three frames and returns whether the big and the small flame of the
  // first exhaust burn, in that order.
  auto burning = [](uint32_t status, std::vector<VisEvent> events) {
    VisKart record;
    record.kart_status = status;
    record.events = std::move(events);
    kart->ParseVisData(record);
    for (int i = 0; i < 3; ++i) frame::Run(1.0f / 30);
    const auto& exhaust = kart->carEffect->allBoostEffectPlayers.at(0);
    return std::pair(exhaust->boostBigBase->IsPlaying(), exhaust->boostSmallBase->IsPlaying());
  };
  const VisEvent pad = Made(VisStartNitro{RzNitroType::NT_Normal, 1}),
                 jump = Made(VisStartNitro{RzNitroType::NT_Jump, 1});
  EXPECT_EQ(burning(KS_NITRO, {pad}), std::pair(true, false));
  EXPECT_EQ(burning(0, {}), std::pair(false, false));
  // Both events arrive in one record. The jump comes second and wins, so the small flame burns and
  // the big one, lit a moment before, has to be out.
  EXPECT_EQ(burning(KS_NITRO, {pad, jump}), std::pair(false, true));
  EXPECT_EQ(burning(0, {}), std::pair(false, false));
  // The event lights the flame while the status already says that no nitro lasts. Nothing may be
  // left burning.
  EXPECT_EQ(burning(0, {pad}), std::pair(false, false));
  burning(KS_NITRO, {Made(VisStartNitro{RzNitroType::NT_SkillSpeedModeSec, 1})});
  burning(0, {});
  EXPECT_FALSE(kart->carEffect->boostOnKart->IsPlaying()) << "the second stage of a nitro, after its first";
}

TEST_F(KartEventsTest, SpinningWheelsSmokeAsFitsTheirSize) {
  kart->SetKartEngineHumState(true);
  const Transform& smoke = kart->carEffect->speedUpL->GetTransform();
  ASSERT_EQ(smoke.ChildCount(), 1);
  // The smoke is drawn for a wheel with a radius of 0.15 and is scaled to the real one: a radius
  // of 0.3 would give a scale of 2.
  EXPECT_FLOAT_EQ(smoke.Child(0)->LocalScale().y, kart->kartArt->GetWheelRadius(WP_LB) / 0.15f);
  // Switched off again, because the kart serves the following tests too.
  kart->SetKartEngineHumState(false);
}

TEST_F(KartEventsTest, TyrePrintsDoNotGrowWhileTheGameIsPaused) {
  ASSERT_TRUE(kart->tyrePrintPrefab);
  auto* print = Instantiate(*kart->tyrePrintPrefab)->GetComponent<TyrePrintObject>();
  print->BeginSample(-1, *kart, WP_LB, 0);
  // Counts the vertices that three frames add to the mesh. Six means two for each frame, one pair
  // across the print.
  auto growth = [&] {
    const auto& vertices = print->GetComponent<MeshRenderer>()->mesh->vertices;
    const size_t before = vertices.size();
    for (int i = 0; i < 3; ++i) frame::Run(1.0f / 30);
    return vertices.size() - before;
  };
  EXPECT_EQ(growth(), 6u);
  // Frames go on running at a time scale of 0, so the print itself has to notice that no time
  // passes. The scale is global and is set back to 1 below.
  Time::timeScale = 0;
  EXPECT_EQ(growth(), 0u);
  Time::timeScale = 1;
  DestroyNow(&print->Owner());
}

TEST_F(KartEventsTest, AKartThatHoversLeansIntoItsDrifts) {
  // Degrees to which the kart leans to the right.
  auto lean = [](uint32_t turn) {
    VisKart record;
    record.kart_status = KS_ANTI_GRAVITY | turn;
    kart->ParseVisData(record);
    // Two seconds, so that the lean has settled before it is read.
    for (int i = 0; i < 60; ++i) frame::Run(1.0f / 30);
    // Euler angles may come as 0 to 360. The remainder brings them to -180 to 180, so 350 becomes
    // -10, and the sign is turned to make a lean to the right positive: 10.
    return -std::remainder(kart->kartArt->GetTransform().LocalEulerAngles().z, 360.0f);
  };
  EXPECT_GT(lean(TS_DRIFT_RIGHT), 5);
  EXPECT_LT(lean(TS_DRIFT_LEFT), -5);
  EXPECT_NEAR(lean(TS_NO_TURN), 0, 0.5f);
  // An empty record ends the hovering for the tests that follow.
  kart->ParseVisData({});
}

TEST_F(KartEventsTest, AKartThatChargesGrowsFromTheRoadUp) {
  const Transform& wheel = *kart->kartArt->WheelRoot[WP_LF];
  auto axleAfter = [&](RzToolEventState state) {
    VisKart record;
    record.events = {Made(VisToolEvent{TET_ROLE601_BULL, state, 1})};
    kart->ParseVisData(record);
    for (int i = 0; i < 30; ++i) frame::Run(1.0f / 30);
    // The height of the axle above the kart's origin, which lies on the road. It equals the
    // wheel's radius as long as the wheel stands on the ground.
    return wheel.Position().y - kart->GetTransform().Position().y;
  };
  // The two calls run from left to right, so the state is entered and measured before it is left.
  const float big = axleAfter(TES_STATE_ENTER), plain = axleAfter(TES_STATE_EXIT);
  EXPECT_NEAR(plain, kart->kartArt->GetWheelRadius(WP_LF), 0.01f);
  // At one and a half times the size the axle has to be one and a half radii high. If the kart
  // grew around its own middle, the wheels would sink into the road and this would not hold.
  EXPECT_NEAR(big, plain * 1.5f, 0.01f);
}

TEST_F(KartEventsTest, ExhaustGasFadesAsTheKartGetsFaster) {
  const Ref<ParticleSystem>& gas = kart->carEffect->tailGasRight;
  ASSERT_TRUE(gas);
  auto seenAt = [&](float kmh) {
    VisKart record;
    record.cur_speed_kmh = kmh;
    kart->ParseVisData(record);
    frame::Run(1.0f / 30);
    // A disabled particle system counts as invisible, whatever colour it was left with.
    return gas->Enabled() ? gas->startColor.a : 0;
  };
  // The alpha falls evenly to 0 at 60 km/h: 1 - 30 / 60 = 0.5. At 75 the formula would give -0.25,
  // which is held at 0. The last value, 15, checks that the gas comes back after it has been out.
  EXPECT_EQ(seenAt(0), 1);
  EXPECT_EQ(seenAt(30), 0.5f);
  EXPECT_EQ(seenAt(75), 0);
  EXPECT_EQ(seenAt(15), 0.75f);
}

TEST_F(KartEventsTest, AnItemThatIsLostIsNeitherHeardNorSeenAgain) {
  // Gives the kart an item, or none for 0, and returns the largest number of sounds that played at
  // the same time. A sound that starts late and ends early is caught this way too.
  auto soundsWith = [](int item, float seconds) {
    VisKart record;
    record.kartToolId = item * kItemIdStep, record.kartToolRollTimer = 1;
    kart->ParseVisData(record);
    size_t most = 0;
    for (; seconds > 0; seconds -= 0.1f) frame::Run(0.1f), most = std::max<size_t>(most, Sound::PlayingCount());
    return most;
  };
  Sound::StopAll();
  EXPECT_EQ(soundsWith(TET_TOOL1_DONUT, 0.3f), 1u);
  // The item is lost about 0.3 s after it came. Neither its running sound nor one that was still
  // to come may be heard in the next 1.5 s.
  EXPECT_EQ(soundsWith(0, 1.5f), 0u);

  // Long enough for the item to arrive in the driver's hand before the next one replaces it.
  soundsWith(TET_TOOL1_DONUT, 1.5f);
  EXPECT_TRUE(kart->kartArt->ItemObject());
  soundsWith(TET_TOOL18_DONUT_X_3, 0.5f);
  EXPECT_FALSE(kart->kartArt->ItemObject()) << "three donuts round the kart, and the old one in the driver's hand";
  // Takes the item away again, so that the next test starts with empty hands.
  soundsWith(0, 0.1f);
}

TEST_F(KartEventsTest, BrakesSquealOnlyWhileTheKartDrivesForwards) {
  auto soundsAt = [](float metresASecond) {
    VisKart record;
    // The speed in km/h has no sign, so driving backwards at 10 m/s reads as 36. The direction can
    // be told from the vector alone.
    record.cur_speed_kmh = std::abs(metresASecond) * 3.6f;
    record.real_speed_vec = kForward * metresASecond;
    kart->ParseVisData(record);
    frame::Run(1.0f / 30);
    return Sound::PlayingCount();
  };
  Sound::StopAll();
  kart->PlayBrakeSound(true);
  EXPECT_EQ(soundsAt(30), 1u);
  // The brake is still on here. It is the change of direction that silences it, while the last
  // check goes forwards with the brake released.
  EXPECT_EQ(soundsAt(-10), 0u);
  kart->PlayBrakeSound(false);
  EXPECT_EQ(soundsAt(30), 0u);
}

TEST_F(KartEventsTest, ARivalWhoFallsOffTheRoadIsHeardOnceWhenHeIsBack) {
  // With no main player the kart counts as somebody else's. It is put back at the end, since other
  // tests need it as the local one.
  RzVWorld::Instance().main_player = nullptr;
  Sound::StopAll();
  kart->OnStartRace();
  EXPECT_EQ(Sound::PlayingCount(), 1u);
  auto respawn = [](VisRespawn::Phase phase) {
    VisKart record;
    record.events = {Made(VisRespawn{phase})};
    kart->ParseVisData(record);
    return Sound::PlayingCount();
  };
  // Being gone must also end the sound that began with the race, hence 0 and not 1. The return
  // then brings a single sound.
  EXPECT_EQ(respawn(VisRespawn::Gone), 0u);
  EXPECT_EQ(respawn(VisRespawn::Back), 1u);
  RzVWorld::Instance().main_player = kart;
}

// Marks of tyres and beams of shock guns would else cross the whole course.
TEST_F(KartEventsTest, AHiddenKartIsWhereItsDisguiseIs) {
  KartInGame& model = *kart->kartArt;
  // The places are copied as values, so those from before the hiding can be compared with those
  // from during it.
  auto places = [&] { return std::array{*kart->GetBackWheelPos(WP_LB), model.ItemPos(), model.RoleMountPos()}; };
  const auto shown = places();
  model.EnterHideScale();
  const auto hidden = places();
  // Restored before the checks, so the kart is back at its size for the next test however they
  // turn out.
  model.RestoreScale();
  for (size_t i = 0; i < shown.size(); ++i) EXPECT_LT(Distance(shown[i], hidden[i]), 0.01f) << i;
}

TEST_F(KartEventsTest, DriversDuckInEachNitro) {
  auto driveFor = [](uint32_t status, int frames) {
    VisKart record;
    record.kart_status = status;
    kart->ParseVisData(record);
    for (; frames > 0; --frames) frame::Run(1.0f / 30);
    // Whether the driver's animation is in the state that goes with a nitro, after the given
    // number of frames.
    return kart->kartArt->RoleAnimator()->CurrentState().IsName("Jiasu");
  };
  EXPECT_TRUE(driveFor(KS_NITRO, 10));
  kart->OnUseItem(1);
  // Throwing an item takes the driver out of that state, and he does not go back to it while the
  // same nitro lasts.
  EXPECT_FALSE(driveFor(KS_NITRO, 40));
  driveFor(0, 40);
  // The 40 frames without a nitro before this make it a new one, which has to bring the state
  // back.
  EXPECT_TRUE(driveFor(KS_NITRO, 10)) << "though he threw something in the last one";
  driveFor(0, 40);
}

TEST_F(KartEventsTest, NothingSolidIsLeftOfASeeThroughKart) {
  RzPlayerData racer;
  // Hats bring renderers of their own, so each hat of the table is put on and the whole kart is
  // checked again.
  for (const auto& hat : RzConfig::Instance().DecoRoleHatCfg.deco_role_hats) {
    racer.charHatId = hat->id;
    racer.aerialId = 1;
    kart->UpdateKartArt(racer);
    frame::Run(1.0f / 30);  // the parts from before end with it
    kart->ChangeToTransparent(0.5f);
    for (auto* part : kart->kartArt->Owner().GetComponentsInChildren<MeshRenderer>()) {
      bool isLight = part->Name() == "Effect_Light";
      // Lights keep their full alpha, and the other visible parts must take the 0.5 that was asked
      // for.
      EXPECT_EQ(part->tint.a, isLight ? 1 : 0.5f) << part->Name() << " with hat " << hat->id;
    }
  }
}

TEST_F(KartEventsTest, RecordsKeepTheLapTimes) {
  MainGameManager& laps = MainGameManager::Instance();
  laps.ResetLastGameScore();
  auto drive = [](uint8_t lap, float lastLapTime, float lapTime) {
    VisKart record;
    record.cur_lap = lap, record.lastLapTime = lastLapTime, record.lapTime = lapTime;
    record.raceTime = 50;
    kart->ParseVisData(record);
  };
  drive(0, 0, 0);
  // While lap 0 runs, its entry follows the current time and stands at 41. The record that opens
  // lap 1 then replaces it with the final 41.5.
  drive(0, 0, 41);
  drive(1, 41.5f, 0);  // the first record of a new lap carries the time of the lap before
  drive(1, 41.5f, 8.5f);
  // One entry for each lap: the finished one with its final time, the running one with its time so
  // far.
  EXPECT_EQ(laps.LastGameScore().at(kart->player_idx), (std::vector<float>{41.5f, 8.5f}));
  EXPECT_EQ(laps.AllLapTime(), 50);
  // The manager is shared by the whole game, so the scores are cleared after the test as well as
  // before it.
  laps.ResetLastGameScore();
}

TEST_F(KartEventsTest, FuryBurnsOutWithItsSkill) {
  auto tell = [](RzToolEventState state) {
    VisKart record;
    record.events = {Made(VisToolEvent{TET_ROLE101_WENDLE, state, 1})};
    kart->ParseVisData(record);
    frame::Run(1.0f / 30);
    return kart->carEffect->wendleFury3->IsPlaying();
  };
  // A place for the first kart gives the fire somewhere to lead, without which it does not burn.
  // It is set back to 0 at the end.
  RzVWorld::Instance().firstPlayerLapPos = 500;
  EXPECT_TRUE(tell(TES_STATE_ENTER));
  EXPECT_FALSE(tell(TES_STATE_EXIT));
  RzVWorld::Instance().firstPlayerLapPos = 0;
}

TEST_F(KartEventsTest, ThingsOnTheCourseMayEndBeforeTheirFirstFrame) {
  Ref<SceneObject> thing = SceneObject::Create("Thing");
  // The end is asked for right after the component was added, before a frame has started it. The
  // reference turns false once the object is really gone.
  thing->AddComponent<SkillObjectCtrl>()->DestroySkillObject();
  for (int i = 0; i < 3; ++i) frame::Run(1.0f / 30);
  EXPECT_FALSE(thing);
}

TEST_F(KartEventsTest, ItemsThatServeAgainBeginAnew) {
  items::OpenPool();
  SceneObject* bomb = items::FindTemplate({"Items/item_bomb"});
  ASSERT_TRUE(bomb);
  // One that somebody has carried, with its effects on and other parts shown.
  SceneObject* used = items::Take(*bomb, kart->GetTransform());
  Transform& back = *used->GetTransform().Find("root/ZDback");
  auto* range = used->GetTransform().Find("root/effectRange")->Owner().GetComponentInChildren<EffectPlayer>(true);
  frame::Run(1.0f / 30);  // effects can be played once they have started
  // Together with the scale, the part and the effect below, this changes what a taken item can
  // have changed. Each is checked against the template after the second Take.
  items::Number(*used, 7);
  used->GetTransform().SetLocalScale(kOne * 3);
  back.Owner().SetActive(!back.Owner().ActiveSelf());
  range->Play();
  frame::Run(1.0f / 30);
  items::Give(used);
  EXPECT_FALSE(used->ActiveInHierarchy());

  // The pool must hand out the same object and not a new copy, or the checks below would prove
  // nothing about its being reset.
  EXPECT_EQ(items::Take(*bomb, kart->GetTransform()), used);
  EXPECT_EQ(used->name, bomb->name);
  EXPECT_EQ(used->GetTransform().LocalScale(), bomb->GetTransform().LocalScale());
  EXPECT_EQ(back.Owner().ActiveSelf(), bomb->GetTransform().Find("root/ZDback")->Owner().ActiveSelf());
  EXPECT_FALSE(range->IsPlaying());
  EXPECT_FALSE(range->EffectRoot->Owner().ActiveSelf());
  // Destroyed rather than given back, so the pool is closed without it.
  Destroy(used);
  items::ClosePool();
}

TEST_F(KartEventsTest, TheColdShowsOnlyWhatItHasTaken) {
  items::OpenPool();
  auto takenWith = [](int toolId) {
    kart->carEffect->PlaySXDEffect(toolId);
    Transform& cold = *kart->carEffect->GetTransform().Find("frost");
    int count = cold.Find("Ice/Lost")->ChildCount();
    // Giving the frost back lets the next call take it again. An item left in it from the call
    // before would make the count 2, or 1 for the last call, which has no item.
    items::Give(&cold.Owner());
    return count;
  };
  EXPECT_EQ(takenWith(TET_TOOL2_SEARCH_DONUT * kItemIdStep), 1);
  EXPECT_EQ(takenWith(TET_TOOL1_DONUT * kItemIdStep), 1);
  EXPECT_EQ(takenWith(0), 0);
  items::ClosePool();
}

TEST_F(KartEventsTest, EveryKartAndDriverOfTheTablesIsAssembled) {
  const RzConfig& tables = RzConfig::Instance();
  for (int id = 0; id < static_cast<int>(tables.KartBodyCfg.kart_bodies.size()); ++id) {
    // There may be fewer wheels than karts, so the index wraps: with 3 kinds of wheels, kart 4
    // gets kind 1.
    int wheel = id % static_cast<int>(tables.KartWheelCfg.kart_wheels.size());
    kart->UpdateKartArt(id, id, wheel, "somebody");
    KartInGame& model = *kart->kartArt;
    ASSERT_TRUE(model.RoleMountObj && model.Role) << "kart " << id;
    EXPECT_EQ(model.Role->GetTransform().Parent(), model.RoleMountObj.Get());
    EXPECT_LT(model.CarAntWheels[WP_LF]->GetTransform().LocalPosition().y, -900) << "out of sight, until it hovers";
    // All wheels stand on the road.
    for (int i : {WP_LF, WP_RF, WP_LB, WP_RB})
      EXPECT_NEAR(model.WheelRoot[static_cast<size_t>(i)]->Position().y - kart->GetTransform().Position().y,
                  model.GetWheelRadius(i), 0.01f)
          << "kart " << id << ", wheel " << i;
    frame::Run(1.0f / 30);
    // The model from before ends with the frame. After it exactly one may be left, even counting
    // inactive ones.
    EXPECT_TRUE(kart->Owner().GetComponentsInChildren<KartInGame>(true).size() == 1);
  }
}

TEST_F(KartEventsTest, EveryPaintHasItsPicture) {
  for (const auto& paint : RzConfig::Instance().DecoPaintCfg.deco_paints)
    EXPECT_TRUE(InGameResManager::LoadTexture("Items/" + paint->_picNameUI)) << paint->_info;
}

TEST_F(KartEventsTest, KartsStandAndAreFollowedWithoutARace) {
  SceneObject* root = SceneObject::Create("Exhibition");
  auto* shown = SceneObject::Create("Shown", &root->GetTransform())->AddComponent<KartDisplay>();
  frame::Run(1.0f / 30);
  // The ids and the two switches are set after the first frame, and the next frame builds the kart
  // from them.
  shown->DemoRoleId = shown->DemoKartId = 2, shown->DemoWheelId = 1;
  shown->LoadFromData = shown->UpdateOnce = true;
  frame::Run(1.0f / 30);
  ASSERT_TRUE(shown->Role && shown->CarBody);
  EXPECT_EQ(shown->Role->GetTransform().Parent(), shown->RoleMountObj.Get());

  auto* copy = SceneObject::Create("Copy", &root->GetTransform())->AddComponent<KartShadow>();
  copy->SetData(2, 2, 1);
  copy->TryUpdateKart(true);
  ASSERT_TRUE(copy->Role && copy->CarWheels[WP_LF]);
  for (int type : {0, 1}) {
    copy->SetKartType(type);
    EXPECT_FALSE(copy->Role->ActiveSelf());
    // Type 0 keeps the wheels and type 1 hides them too. The driver is hidden in both.
    EXPECT_EQ(copy->CarWheels[WP_LF]->ActiveSelf(), type == 0);
  }

  auto* eye = SceneObject::Create("Eye", &root->GetTransform())->AddComponent<KartCam>();
  eye->target = &shown->GetTransform();
  shown->GetTransform().SetPosition({30, 2, 10});
  // The camera follows gradually. Five seconds let it reach its place, 5 above the target and 20
  // behind it, which is along -z because the target has not been turned.
  for (int i = 0; i < 150; ++i) frame::Run(1.0f / 30);
  Vector3 behind = eye->GetTransform().Position() - eye->target->Position();
  EXPECT_NEAR(behind.y, 5, 0.05f);
  EXPECT_NEAR(behind.z, -20, 0.05f);
  DestroyNow(root);
}

TEST_F(KartEventsTest, TheOlderGhostDrivesItsRecordedRun) {
  SceneObject* root = SceneObject::Create("Race");
  RzVWorld& race = RzVWorld::Instance();
  race.GhostPlayer = &SceneObject::Create("Holder", &root->GetTransform())->GetTransform();
  race.allStartTransforms = {&SceneObject::Create("Start", &root->GetTransform())->GetTransform()};
  race.allStartTransforms[0]->SetPosition({5, 0, 0});
  RzPlayerData racer;
  racer.charId = racer.kartId = 3, racer.wheelId = 1;
  // The ghost is put at the start, so the x of 5 given to the start has to appear at its holder.
  race.AddVisGhost(racer, -1);
  ASSERT_TRUE(race.ghost && race.ghost->kartArt && race.ghost->kartArt->Role);
  EXPECT_EQ(race.GhostPlayer->Position().x, 5);
  // A reference and not a copy, so it shows what the list holds after the rebuilding and the
  // second set-up below.
  const auto& exhausts = race.ghost->carEffect->allBoostEffectPlayers;
  const size_t count = exhausts.size();
  race.ghost->kartArt->UpdateDisplay(true);  // it keeps its effects when a script builds it anew
  EXPECT_EQ(exhausts.size(), count);
  race.ghost->ConfigCarEffect(racer);
  EXPECT_EQ(exhausts.size(), count) << "one flame in each exhaust";

  VisGhost sample{KS_DRIFT_BOOST_READY_2 | uint32_t(TS_DRIFT_LEFT), {{7, 1, 2}, Quaternion::Euler(0, 90, 0)}, 15, 20};
  race.ghost->RefreshData(sample);
  for (int i = 0; i < 3; ++i) frame::Run(1.0f / 30);
  const Transform& model = race.ghost->GetTransform();
  EXPECT_EQ(model.Position(), (Vector3{7, 1, 2}));
  // The recorded pose is turned by 90 degrees and the sample adds 15 for the model: 105. The 20 is
  // the steering angle, which turns the front wheels and leaves the back ones straight.
  EXPECT_NEAR(model.EulerAngles().y, 105, 0.01f);
  EXPECT_NEAR(race.ghost->kartArt->WheelRoot[WP_LF]->LocalEulerAngles().y, 20, 0.01f);
  EXPECT_NEAR(race.ghost->kartArt->WheelRoot[WP_LB]->LocalEulerAngles().y, 0, 0.01f);
  EXPECT_TRUE(race.ghost->carEffect->boostRedFireL->IsPlaying());
  // These point to objects below root, so the world has to drop them before root is destroyed.
  race.GhostPlayer = nullptr;
  race.allStartTransforms.clear();
  DestroyNow(root);
}

TEST_F(KartEventsTest, AntennaSwingsWhenTheKartBrakesAndComesToRest) {
  kart->ConfigCarEffect(kart->player_data);
  const auto* antenna = kart->Owner().GetComponentInChildren<SpringRod>();
  ASSERT_TRUE(antenna && antenna->childObj && antenna->rodObj);
  auto after = [&](float seconds) {
    // Small even steps of 0.02 s, as a spring is followed more closely by short frames than by
    // long ones.
    for (; seconds > 0; seconds -= 0.02f) frame::Run(0.02f);
    return antenna->childObj->GetTransform().LocalPosition().z;  // metres that its head leans forwards
  };
  kart->real_speed_vec = antenna->GetTransform().Forward() * 20;
  // Setting the speed is itself a jolt. Four seconds let it die down, and what remains must be no
  // more than 5 mm.
  EXPECT_NEAR(after(4), 0, 0.005f) << "an even speed does not bend it";
  kart->real_speed_vec = {};
  // The kart stops from 20 m/s at once, and the head keeps moving forwards. It is read after about
  // four frames, before the spring has pulled it back.
  EXPECT_GT(after(0.08f), 0.04f);
  EXPECT_NEAR(after(4), 0, 0.005f);
}
