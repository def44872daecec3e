// The developers' console, the memory report and the displays of the frame rate.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "devtools/FrameRate.h"
#include "devtools/GMHelper.h"
#include "devtools/MemoryProfile.h"
#include "devtools/Velkin.h"
#include "engine/Frame.h"
#include "engine/Texture.h"

using namespace engine;

namespace {

class DevtoolsTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  void TearDown() override {
    frame::Shutdown();
    // Groups is static, and its commands may hold functions that refer to locals of the finished
    // test.
    GMCmdGroup::Groups.clear();
  }
};

using Type = ParamType;
std::shared_ptr<CmdParam> Param(const char* name, Type type, const char* value, bool hide = false) {
  // The name serves twice, and every parameter gets the one choice "Fast" with the value "3". Only
  // the PT_Select cases below depend on it: choosing "Fast" must hand "3" to the command.
  return std::make_shared<CmdParam>(CmdParam{name, name, type, value, hide, {{"Fast", "3"}}});
}

}  // namespace

TEST_F(DevtoolsTest, CommandsGetTheirValuesOnceAllOfThemHold) {
  std::vector<StringDict> calls;
  auto cmd = std::make_shared<GMCmd>(GMCmd{"give", "Give"});
  // The values arrive as a dictionary in the second argument. A parameter named "fail" makes the
  // command throw, and one named "tell" makes it leave its own message, which must then be shown
  // instead of the usual one.
  cmd->Func = Function::Of([&](Arguments a) {
    calls.push_back(a[1].To<StringDict>());
    if (calls.back().contains("fail")) throw std::runtime_error("no room");
    if (calls.back().contains("tell")) GMCmdGroup::GM->errorMsg = "given";
    return Value();
  });
  GMCmdGroup::Groups = {std::make_shared<GMCmdGroup>(GMCmdGroup{"Items", {cmd}})};
  auto* console = SceneObject::Create("Console")->AddComponent<GMHelper>();

  const char done[] = "GM指令：　Give　已经执行！！！";
  struct {
    std::vector<std::shared_ptr<CmdParam>> params;
    std::string says;
    StringDict called;
  } const cases[] = {
      {{Param("count", Type::PT_Int, "12"), Param("who", Type::PT_String, "", true)},
       done,
       {{"count", "12"}, {"who", ""}}},
      {{Param("count", Type::PT_Int, "12.5")}, "参数 count的值12.5 格式不对, 请输入整数", {}},
      {{Param("speed", Type::PT_Float, "12.5")}, done, {{"speed", "12.5"}}},
      {{Param("ok", Type::PT_Check, "true"), Param("speed", Type::PT_Float, "fast", true)},
       "参数 speed的值fast 格式不对, 请输入整数或者小数",
       {}},
      {{Param("how", Type::PT_Select, "Fast")}, done, {{"how", "3"}}},
      {{Param("how", Type::PT_Select, "")}, "\"\" is no choice of how", {}},
      {{Param("a", Type::PT_String, "1"), Param("a", Type::PT_String, "2")}, "give has two parameters a", {}},
      {{Param("fail", Type::PT_String, "")}, "no room", {{"fail", ""}}},
      {{Param("tell", Type::PT_String, "")}, "given", {{"tell", ""}}},
  };
  // The parameters are replaced before SelectCmd, and Confirm then checks them and runs the
  // command. In the case with "ok" and "speed" the first value is valid and the second is not, and
  // still nothing may be called.
  for (const auto& test : cases) {
    calls.clear();
    cmd->Params = test.params;
    console->SelectCmd(0);
    console->Confirm();
    EXPECT_EQ(console->errorMsg, test.says);
    // An empty dictionary in a case means that the command must not run at all, not that it runs
    // without values.
    EXPECT_EQ(calls, test.called.empty() ? std::vector<StringDict>{} : std::vector{test.called}) << test.says;
  }
  // Without anything to fill in, choosing it is enough.
  calls.clear();
  // The only parameter is hidden, so SelectCmd has to run the command itself; Confirm is not
  // called here.
  cmd->Params = {Param("count", Type::PT_Int, "7", true)};
  console->SelectCmd(0);
  EXPECT_EQ(calls, (std::vector{StringDict{{"count", "7"}}}));
  // The group that is chosen already keeps what was chosen in it.
  GMCmdGroup::SelectGroup(0);
  GMCmdGroup::SelectGroup(1);
  EXPECT_EQ(console->currSelectCMD, cmd);
  console->SelectGroup(nullptr);
  EXPECT_THROW(console->SelectCmd(0), std::logic_error);
}

TEST_F(DevtoolsTest, TheMemoryReportFindsWhatIsThereAndWhatIsLarge) {
  Ref<Texture> picture = Texture::Create(1024, 512);
  auto info = MemoryProfile::GetMemoryInfo();
  auto* found = MemoryProfile::FindObj(info, picture);
  ASSERT_TRUE(found);
  // Four bytes a pixel make 1024 * 512 * 4 = 2,097,152 bytes; the tolerance leaves room for what
  // the object needs besides its pixels.
  EXPECT_NEAR(static_cast<double>(found->size), 1024 * 512 * 4, 1000);
  int64_t sum = 0;
  for (size_t i = 0; i < info.types.size(); ++i) {
    sum += info.types[i].size;
    // Types come with the largest first, and their sizes must add up to the total of the report.
    if (i > 0) {
      EXPECT_GE(info.types[i - 1].size, info.types[i].size);
    }
  }
  EXPECT_EQ(sum, info.size);
  EXPECT_EQ(info.count, static_cast<int>(AllObjects().size()));
  // Taken before the texture is destroyed, so that the search in the new report still asks for the
  // old address.
  Object* gone = picture;
  DestroyNow(picture);
  info = MemoryProfile::GetMemoryInfo();
  EXPECT_FALSE(MemoryProfile::FindObj(info, gone));
}

TEST_F(DevtoolsTest, FrameRatesAreCountedByTheInterval) {
  SceneObject* object = SceneObject::Create("Rates");
  auto* text = SceneObject::Create("Text", nullptr, true)->AddComponent<Text>();
  object->AddComponent<ShowFPS>()->fpsText = text;
  object->AddComponent<ShowFps>();
  // Six frames of 0.25 s give 1 / 0.25 = 4 frames a second for the first display. The second one
  // divides six frames by the 1.25 s between the start of the first and the start of the last: 6 /
  // 1.25 = 4.80, or 208.3 ms each.
  for (int i = 0; i < 6; ++i) frame::Run(0.25f);
  EXPECT_EQ(text->text, "FPS:4  AVG:4  LD:0");
  SceneObject* display = scenes::FindObject("FPS Display");
  ASSERT_TRUE(display);
  // Six frames since the first one began.
  EXPECT_EQ(display->GetComponentInChildren<Text>()->text, "208.3ms 4.80FPS");
  object->SetActive(false);
  EXPECT_FALSE(scenes::FindObject("FPS Display"));
}

TEST_F(DevtoolsTest, OneCameraOfTheStudioTakesEachPicture) {
  auto* studio = SceneObject::Create("Studio")->AddComponent<Velkin>();
  for (const char* name : {"Front", "Side", "Back"})
    studio->Cameras.emplace_back(SceneObject::Create(name)->AddComponent<Camera>());
  auto press = [&](const char* button) {
    // The name of the button is the index of the camera: "1" leaves only Cameras[1], "Side",
    // active. "3" lies beyond the indices 0 to 2 and must change nothing, which is why it is
    // pressed first, while all three are still awake.
    studio->ClickSaveSingleScreen(SceneObject::Create(button));
    std::string awake;
    for (const auto& camera : studio->Cameras)
      if (camera->Owner().ActiveSelf()) awake += camera->Name();
    return awake;
  };
  EXPECT_EQ(press("3"), "FrontSideBack");  // there is none for this button
  EXPECT_FALSE(studio->hideUI);
  EXPECT_EQ(press("1"), "Side");
  EXPECT_TRUE(studio->hideUI);
}
