// Effects, timed states, easing, and the choice of a graphics tier.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "config/RzConfig.h"
#include "core/App.h"
#include "core/Easing.h"
#include "course/DynamicObjectAuthoring.h"
#include "effects/DeviceTier.h"
#include "effects/EffectPlayer.h"
#include "effects/RawAnimClip.h"
#include "effects/RzGFXQuality.h"
#include "effects/WireFrameRenderHelper.h"
#include "engine/Camera.h"
#include "engine/Frame.h"
#include "kart/KartShadows.h"

using namespace engine;

static void Frames(int count, float seconds = 0.1f) {
  for (int i = 0; i < count; ++i) frame::Run(seconds);
}

// An effect of 0.5 seconds plays for 1.5, since its last particles get a second more. The frame
// counts stand on either side of that: after 1 + 13 frames, or 1.4 seconds, it must still play,
// and three frames later, at 1.7, it must have ended.
TEST(EffectPlayerTest, IsSilentUntilARaceAndThenPlaysItsTime) {
  app::RegisterAllTypes();
  Ref<SceneObject> effect = SceneObject::CreateTemplate("Sparks");
  auto* sparks = effect->AddComponent<ParticleSystem>();
  sparks->duration = 0.5f;
  Ref<SceneObject> object = SceneObject::Create("Effect");
  auto* player = object->AddComponent<EffectPlayer>();
  player->prefabObject = effect;

  // The switch is static and so shared by all players. The test sets it before each part and
  // leaves it off at the end.
  EffectPlayer::isEffectOn = false;
  player->Play();
  Frames(1);
  EXPECT_FALSE(player->IsPlaying());

  // A new one plays at once, before it has had a frame of its own.
  EffectPlayer::isEffectOn = true;
  // The copy is made first, then takes the old object's place, and only then is the old one
  // destroyed. The pointer to the old player dies with it, so the next line has to fetch the
  // player of the copy.
  DestroyNow(std::exchange(object, Instantiate(*object)));
  player = object->GetComponent<EffectPlayer>();
  player->Play();
  ASSERT_TRUE(player->EffectRoot);
  EXPECT_FALSE(player->EffectRoot->Owner().ActiveSelf()) << "it begins with the next frame";
  Frames(1);
  EXPECT_TRUE(player->EffectRoot->Owner().ActiveSelf());
  EXPECT_EQ(player->EffectRoot->Owner().layer, kLayerEffects);
  Frames(13);
  EXPECT_TRUE(player->IsPlaying()) << "the last particles have a second more";
  Frames(3);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_FALSE(player->EffectRoot->Owner().ActiveSelf());

  player->AutoDestroy = true;
  player->Play();
  // 17 frames are 1.7 seconds, just past the end at 1.5. The Ref reads as null once its object is
  // destroyed, which is how the last check sees that the whole object went and not only the
  // effect.
  Frames(17);
  EXPECT_FALSE(object);

  Ref<SceneObject> whole = SceneObject::Create("Whole");
  auto* part = SceneObject::Create("Part", &whole->GetTransform());
  // This player gets no prefab, only a root that is already in the scene. Play is not called, so
  // the first frame alone must hide the part.
  whole->AddComponent<EffectPlayer>()->EffectRoot = &part->GetTransform();
  Frames(1);
  EXPECT_FALSE(part->ActiveSelf()) << "an effect that came with its player hides until it plays";
  DestroyNow(whole);
  EffectPlayer::isEffectOn = false;
  DestroyNow(effect);
}

// The frame runs before each Update, so the first state is told 0.1, 0.2 and 0.3 seconds. The
// third time is past its 0.25 and is handed over as it is, hence the "!". Only the fourth Update
// reaches the second state, whose handler starts the clip again, and the fifth is back in the
// first state.
TEST(RawAnimClipTest, RunsStateAfterStateAndMindsWhatHandlersDo) {
  std::string told;
  RawAnimClip clip(7);
  clip.AddState("first", 0.25f,
                [&](int key, float time) { told += std::to_string(key) + (time > 0.25f ? "! " : " "); });
  // This handler calls Play on the clip that is just running it, so Update must bear having its
  // state reset from within a handler.
  clip.AddState("second", 1, [&](int, float) {
    told += "again ";
    clip.Play();
  });
  clip.Play();
  for (int i = 0; i < 5; ++i) {
    Frames(1);
    clip.Update();
  }
  EXPECT_EQ(told, "7 7 7! again 7 ");
}

TEST(EasingTest, GoesFromOneEndToTheOther) {
  using enum easing::EaseType;
  using enum easing::InOutType;
  // The arguments of an easing function are time, start, change and duration: from 3 with a change
  // of 2 over 4 seconds it must give 3 at time 0 and 5 at time 4. The types and kinds are counted
  // as plain numbers, so a type beyond 10 needs a higher limit here.
  for (int type = 0; type <= 10; ++type)
    for (int kind = 0; kind < 3; ++kind) {
      auto ease =
          easing::EaseUtils::GetEaseFunc(static_cast<easing::EaseType>(type), static_cast<easing::InOutType>(kind));
      EXPECT_NEAR(ease(0, 3, 2, 4), 3, 0.003f) << type << " " << kind;
      EXPECT_NEAR(ease(4, 3, 2, 4), 5, 0.003f) << type << " " << kind;
    }
  // The figures follow from the usual formulas at t = 0.25: Quad In is 0.25 squared, or 0.0625,
  // Quad Out is 1 - 0.75 squared, or 0.4375, and Cubic InOut is 4 times 0.25 cubed. Back In is
  // below zero because it first draws back, so a rate must not be clamped to 0..1.
  struct {
    easing::EaseType type;
    easing::InOutType kind;
    float expected;  // at a quarter of the time
  } const cases[] = {{Quad, In, 0.0625f},    {Quad, Out, 0.4375f}, {Cubic, InOut, 0.0625f}, {Sine, In, 0.0761f},
                     {Sine, InOut, 0.1464f}, {Back, In, -0.0641f}, {Bounce, Out, 0.4727f},  {Circ, In, 0.0318f}};
  // Time 1 of 4 is the quarter that the table means.
  for (auto [type, kind, expected] : cases)
    EXPECT_NEAR(easing::EaseUtils::GetRate(1, 4, easing::EaseUtils::GetEaseFunc(type, kind)), expected, 0.0001f);
}

TEST(DeviceTierTest, ANameCountsMoreThanFigures) {
  RzConfig& tables = RzConfig::Instance();
  auto model = [](const char* name, int tier) {
    auto row = std::make_shared<RzAndroidEffectSettingUnitCfg>();
    row->device_model = name, row->setting_id = static_cast<int16_t>(tier);
    return row;
  };
  auto figures = [](int memory, int cores, const char* screen, int tier) {
    auto row = std::make_shared<RzAndroidCommEffectSettingUnitCfg>();
    row->mem_size = memory, row->core_num = static_cast<int16_t>(cores), row->screen_size = screen;
    row->setting_id = static_cast<int16_t>(tier);
    return row;
  };
  auto maker = std::make_shared<RzAndroidCompanyUnitCfg>();
  maker->company_name = "Acme";
  tables.AndroidCompanyCfg.android_companies = {maker};
  tables.AndroidEffectSettingCfg.android_effect_settings = {model("z5", 3), model("Z", 0)};
  // The second row asks for no memory and no cores but has a screen size that is not a number
  // pair. It must be passed over, or the last phone below would get tier 2 instead of 0.
  tables.AndroidCommEffectSettingCfg.android_comm_effect_settings = {
      figures(2000, 4, "any", 1), figures(0, 0, "large", 2), figures(3000, 8, "1920x1080", 2)};
  // All figures are zero, so the 3 can only come from the name. It is found in spite of the spaces
  // and the capital Z, and by the row "z5" although "Z" fits its beginning too.
  EXPECT_EQ(TierOf({" Acme  Z5 ", 0, 0, 0, 0}), 3);
  // 2560 x 1440 is 3686400 pixels, more than the 2073600 of 1920 x 1080, which leaves the row for
  // any screen. 1280 x 720 fits and gets tier 2. With a memory of 1000 no row is met, and the tier
  // is 0.
  EXPECT_EQ(TierOf({"Other", 3000, 8, 0, 2560 * 1440}), 1) << "the screen is too large for the second row";
  EXPECT_EQ(TierOf({"Other", 3000, 8, 0, 1280 * 720}), 2);
  EXPECT_EQ(TierOf({"Other", 1000, 8, 0, 1280 * 720}), 0);
  // The result is dropped: the call is here so that the profile is filled before it is read.
  RzGFXQuality::Instance();
  EXPECT_GT(DeviceProfile::coreNum, 0) << "the machine is known, also to who has chosen his tier himself";
}

TEST(DeviceTierTest, PhonesOfAListedMakerAreKnownOrNew) {
  auto row = std::make_shared<RzIOSEffectSettingUnitCfg>();
  row->device_model = "Pear7_2", row->setting_id = 1;
  RzConfig::Instance().IOSEffectSettingCfg.ios_effect_settings = {row};
  // The table writes an underscore where the phone's name has a comma. Case counts here: the same
  // name with a small p is not found and gets tier 2, as a new phone does.
  EXPECT_EQ(TierOfListedPhone("Pear7,2"), 1);
  EXPECT_EQ(TierOfListedPhone("pear7,2"), 2);
  // The shorter side is brought down to 720 and the other follows: 1334 * 720 / 750 is 1280.64,
  // rounded to 1281, whichever way the phone is held. A shorter side of 640 is left alone.
  for (auto [screen, shown] : {std::pair{PictureSize{1334, 750}, PictureSize{1281, 720}},
                               {{750, 1334}, {720, 1281}},
                               {{1136, 640}, {1136, 640}}}) {
    EXPECT_EQ(UsualSizeOfListedPhone(screen).width, shown.width);
    EXPECT_EQ(UsualSizeOfListedPhone(screen).height, shown.height);
  }
}

TEST(DynamicObjectPathTest, PointsAreNumberedAndLookAtTheNext) {
  Ref<SceneObject> object = SceneObject::Create("Ferry");
  auto* path = object->AddComponent<DynamicObjectPath>();
  path->moveType = DynamicObjectPath::T1_Circle;
  for (Vector3 place : {Vector3{0, 0, 0}, Vector3{10, 0, 0}, Vector3{10, 0, 10}}) {
    SceneObject* point = SceneObject::Create("New", &object->GetTransform());
    point->AddComponent<DynamicObjectPathPoint>();
    point->GetTransform().SetPosition(place);
  }
  // Both flags are requests that the next frame carries out and then clears. The points are all
  // called "New" until then, so the lookups by name below depend on rename.
  path->rename = path->pointToNext = true;
  Frames(1);
  EXPECT_FALSE(path->rename || path->pointToNext) << "once";
  auto forward = [&](const char* name) { return object->GetTransform().Find(name)->Forward(); };
  EXPECT_NEAR(forward("Point0").x, 1, 0.001f);
  EXPECT_NEAR(forward("Point1").z, 1, 0.001f);
  // From (10, 0, 10) back to the origin, both x and z are -0.7071.
  EXPECT_NEAR(forward("Point2").x, -0.7071f, 0.001f) << "and the last at the first";
  DestroyNow(object);
}

// A square is two triangles with five edges: four sides and the diagonal. LinesArray keeps them
// all, and quadOnly leaves out the diagonal only when drawing. Squares share no corners, so two of
// them have 10 edges. With checkDir the second square, which faces +x while the camera is at x =
// 0.5, is not drawn, and 4 lines remain.
TEST(WireFrameTest, EachEdgeIsALineUnlessItIsLeftOut) {
  app::RegisterAllTypes();
  Ref<SceneObject> root = SceneObject::Create("Root");
  auto* eye = SceneObject::Create("Eye", &root->GetTransform())->AddComponent<Camera>();
  eye->GetTransform().SetPosition({0.5f, 0.5f, -5});
  // A square that looks at the camera, alone or with another one that leads away from its right side and looks aside.
  const Vector3 near[] = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}},
                far[] = {{1, 0, 0}, {1, 1, 0}, {1, 1, 1}, {1, 0, 1}};
  struct {
    bool folded, quadOnly, checkDir;
    size_t edges, drawn;
  } const cases[] = {{false, false, false, 5, 5},
                     {false, true, false, 5, 4},
                     {true, true, false, 10, 8},  // the shared edge is drawn for both
                     {true, true, true, 10, 4}};
  // The cases are taken by reference, because the messages work out the index of a case from its
  // address.
  for (const auto& test : cases) {
    SceneObject* thing = SceneObject::Create("Thing", &root->GetTransform());
    auto* shown = thing->AddComponent<MeshRenderer>();
    shown->mesh = new Mesh;
    auto add = [&](const Vector3(&corners)[4]) { shown->mesh->AddQuad(corners, {}, 0, 0xffffffff); };
    add({near[0], near[1], near[2], near[3]});
    if (test.folded) add({far[0], far[1], far[2], far[3]});
    auto* lines = thing->AddComponent<WireFrameRenderHelper>();
    lines->QuadOnly = test.quadOnly, lines->CheckDir = test.checkDir;
    Frames(1);
    // The helper has read the setting in its first frame, so the change must not alter what Write
    // draws.
    lines->QuadOnly = !test.quadOnly;  // too late
    EXPECT_EQ(lines->LinesArray.size(), test.edges) << &test - cases;
    Ref<Mesh> drawn = new Mesh;
    lines->Write(*eye, *drawn);
    // Each line is drawn as four corners.
    EXPECT_EQ(drawn->vertices.size(), test.drawn * 4) << &test - cases;
    DestroyNow(drawn);
  }
  DestroyNow(root);
}

TEST(KartShadowTest, AKartSeenFromAboveBecomesASoftDarkSpotOfItsShape) {
  // A block in the middle of 64 x 64 pixels, 32 wide and 16 high.
  std::vector<uint32_t> seen(64 * 64);
  for (size_t y = 24; y < 40; ++y)
    for (size_t x = 16; x < 48; ++x) seen[y * 64 + x] = 0xff336699;
  // The shadow is a quarter as wide and high as the picture, so the block covers x from 4 to 11
  // and y from 6 to 9 in it. (5, 8) is inside, (8, 5) and (3, 8) are just outside, and (0, 0) is
  // far away.
  auto shadow = ShadowGenerate::SoftShadow(seen, 64, 64, 3, 0.6f, {0, 0, 0, 0.8f});
  ASSERT_EQ(shadow.size(), 16u * 16u);
  // The alpha is in the top byte of a pixel.
  auto darkness = [&](size_t x, size_t y) { return static_cast<int>(shadow[y * 16 + x] >> 24); };
  EXPECT_GT(darkness(8, 8), 100);
  EXPECT_GT(darkness(5, 8), darkness(8, 5)) << "it is wider than high";
  EXPECT_GT(darkness(3, 8), 0) << "its edge is soft";
  EXPECT_EQ(darkness(0, 0), 0);
  // The two points are opposite each other through the middle: 15 - 6 is 9 and 15 - 7 is 8. A
  // shadow moved by even one pixel would make them differ.
  EXPECT_EQ(darkness(6, 7), darkness(9, 8)) << "it is not moved";
}
