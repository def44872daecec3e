// drive SCRIPT [--pictures DIR] [--content DIR] [--data DIR]: runs the real program headless, at a fixed frame time,
// and plays it by a Lua script. Exits with 0 only if the script reaches its end; otherwise it prints the last step. The
// program's files go to a temporary folder, or to the one given with --data.
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <utility>

#include "app/Program.h"
#include "camera/CameraManager.h"
#include "core/App.h"
#include "core/MyExpception.h"
#include "effects/EffectPlayer.h"
#include "effects/RzGFXQuality.h"
#include "engine/Camera.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Renderer.h"
#include "engine/SceneLoading.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "engine/Ui.h"
#include "engine/Window.h"
#include "kart/CarEffect.h"
#include "kart/Rondel.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "scripting/LuaManager.h"
#include "scripting/ScriptState.h"
#include "simulation/Contract.h"

using namespace engine;

namespace {

struct NoDriver : Graphics {
  bool IsDrawing() const override { return true; }
};

struct Drive {
  scripting::ScriptState script;
  std::string lastStep = "start", pictures, errors;
  float frameTime = 1.0f / 60;

  static Rondel& Player() { return *RzVWorld::Instance().main_player; }
  void Define(const char* name, std::function<Value(Arguments)> call) {
    script.Set(name, Function::Of(std::move(call)));
  }

  void DefineWords() {
    script.ExposeTypes();
    Define("setStep", [this](Arguments a) { return lastStep = a[0].ToText(), Value(); });
    Define("reportedErrors", [this](Arguments) { return Value(errors); });
    Define("open", [this](Arguments a) {
      return lastStep = "open " + a[0].ToText(), app::Start(a[0].ToText()), script.ExposeTypes(), Value();
    });
    // By default the intro counts as seen; this makes the player new.
    Define("forgetIntro", [](Arguments) { return Preferences::DeleteKey("CoverVideo"), Value(); });
    // So does the first lesson.
    Define("forgetLesson", [](Arguments) { return Preferences::DeleteKey("TutourialFinish"), Value(); });
    // Opens another scene in the running program.
    Define("openScene", [this](Arguments a) {
      return lastStep = "open scene " + a[0].ToText(), scenes::Load(a[0].ToText()), Value();
    });
    // Sets the screen's size in pixels.
    Define("setScreen", [](Arguments a) { return Screen::SetResolution(a[0].To<int>(), a[1].To<int>()), Value(); });
    Define("setWindow", [](Arguments a) { return Screen::WindowResized(a[0].To<int>(), a[1].To<int>()), Value(); });
    Define("setFrameTime", [this](Arguments a) { return frameTime = a[0].To<float>(), Value(); });
    Define("savePicture", [this](Arguments a) {
      if (pictures.empty()) return Value();
      std::filesystem::create_directories(pictures);
      Screen::drawing = true;
      Screen::samples = 4;
      Window::Draw();
      Screen::drawing = false;
      if (!Screen::Capture(pictures + "/" + a[0].ToText() + ".png")) throw std::runtime_error("no picture to save");
      return Value();
    });
    // From now on every frame is drawn, as in a window, or only what the script asks for.
    Define("drawFrames", [](Arguments a) { return Screen::drawing = a[0].To<bool>(), Value(); });
    // Draws the picture once more with one sample a pixel, as without a graphics processor, and returns the time it
    // took.
    Define("costOfPicture", [](Arguments) {
      int samples = std::exchange(Screen::samples, 1);
      Screen::drawing = true;
      Window::Draw();  // uploads what is drawn for the first time
      auto start = std::chrono::steady_clock::now();
      Window::Draw();
      std::chrono::duration<float, std::milli> spent = std::chrono::steady_clock::now() - start;
      Screen::drawing = false;
      Screen::samples = samples;
      auto cost = std::make_shared<Map>();
      cost->Set("triangles", drawStatistics.triangles);
      cost->Set("calls", drawStatistics.drawCalls);
      cost->Set("milliseconds", spent.count());
      return Value(std::move(cost));
    });
    // Seconds of this thread and by the clock since the program started, and megabytes in use now.
    Define("spent", [](Arguments) {
      timespec thread{}, now{};
      clock_gettime(CLOCK_THREAD_CPUTIME_ID, &thread), clock_gettime(CLOCK_MONOTONIC, &now);
      int64_t all = 0, resident = 0;
      std::ifstream("/proc/self/statm") >> all >> resident;
      auto spent = std::make_shared<Map>();
      spent->Set("thread", static_cast<double>(thread.tv_sec) + static_cast<double>(thread.tv_nsec) * 1e-9);
      spent->Set("clock", static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9);
      spent->Set("megabytes", static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6);
      return Value(std::move(spent));
    });
    // From now on every frame is prepared for drawing, but nothing reaches the driver.
    Define("drawWithoutDriver",
           [](Arguments) { return Graphics::Set(std::make_unique<NoDriver>()), Screen::drawing = true, Value(); });
    // The point on the screen where a finger touches an object: its middle, or another part of it (0 to 1).
    Define("pointOn", [](Arguments a) {
      auto* object = a[0].To<SceneObject*>();
      auto* rect = object ? dynamic_cast<RectTransform*>(&object->GetTransform()) : nullptr;
      Canvas* canvas = Canvas::Of(object);
      if (!rect || !canvas) throw std::runtime_error("not on a canvas: " + a[0].ToText());
      Rect area = rect->GetRect();
      Vector2 part = a.size() > 2 ? Vector2{a[1].To<float>(), a[2].To<float>()} : Vector2{0.5f, 0.5f};
      return ValueTraits<Vector2>::To(ui::WorldToScreen(
          canvas->camera, rect->TransformPoint({area.x + area.width * part.x, area.y + area.height * part.y, 0})));
    });
    Define("setFinger",
           [](Arguments a) { return Input::SetFinger(a[0].To<int>(), a[1].To<bool>(), a[2].To<Vector2>()), Value(); });
    Define("setTouchScreen", [](Arguments a) { return Device::hasTouchScreen = a[0].To<bool>(), Value(); });
    // By default the guides through the menus are switched off.
    Define("showGuides", [](Arguments) { return Preferences::DeleteKey("OutTutorialFlag"), Value(); });
    Define("setFocused", [](Arguments a) { return frame::SetFocused(a[0].To<bool>()), Value(); });
    Define("setKey", [](Arguments a) { return Input::SetKey(a[0].ToText(), a[1].To<bool>()), Value(); });
    // A gamepad's, from -1 to 1.
    Define("setStick", [](Arguments a) { return Input::SetPadAxis("Horizontal", a[0].To<float>()), Value(); });
    // The computer drives the player's kart from now on. Races with others know no such thing: there it only stops
    // steering.
    Define("letComputerDrive", [](Arguments) {
      RzGame::Instance()->AddInputEvent(static_cast<int>(RzInputEvt::IE_START_MANAGED), 0, 0);
      return RzGame::Instance()->OnInput(kSteerStraight, 0), Value();
    });
    Define("playersKart", [](Arguments) { return ValueTraits<SceneObject*>::To(&Player().Owner()); });
    // The player's input as the kart has got it: the wheel from 0 to 200, and the bits of RzCtrl.
    Define("steering", [](Arguments) { return Value(Player().GetSteer()); });
    Define("controls", [](Arguments) { return Value(static_cast<int>(Player().GetCtrl())); });
    Define("kartStatus",
           [](Arguments) { return Value(static_cast<int>(Player().kart_status)); });  // bits of KartStatus
    // Plays an effect of the player's kart by its name in CarEffects.def, or stops it; returns its object.
    Define("playEffect", [](Arguments a) {
      CarEffect& effects = *Player().carEffect;
      for (const CarEffect::Slot& slot : CarEffect::Slots())
        if (const CarEffect::Player& player = effects.*slot.player; player && slot.name == a[0].ToText()) {
          a[1].To<bool>() ? player->Play() : player->Stop();
          return Value(&player->Owner());
        }
      throw std::runtime_error("the kart has no effect " + a[0].ToText());
    });
    // Switches what lies on the lens, by CameraManager::ScreenEffect.
    Define("setLens", [](Arguments a) {
      return RzVWorld::Instance().CarCamera->SetEffect(a[0].To<int>(), a[1].To<bool>()), Value();
    });
    // Paint hits the lens, thrown by the kart of this index.
    Define("throwPaint",
           [](Arguments a) { return RzVWorld::Instance().CarCamera->StartPlayScreenCover(a[0].To<int>()), Value(); });
    // How many of a thousand pixels of the picture change when the object is not drawn.
    Define("seenPart", [](Arguments a) {
      auto* object = a[0].To<SceneObject*>();
      auto shot = [] {
        int width = 0, height = 0;
        Screen::drawing = true;
        Window::Draw();
        Screen::drawing = false;
        return Graphics::Get().ReadBack(nullptr, width, height);
      };
      auto with = shot();
      std::vector<std::pair<float*, float>> hidden;
      auto hide = [&](float& alpha) { hidden.emplace_back(&alpha, std::exchange(alpha, 0.0f)); };
      for (Renderer* renderer : object->GetComponentsInChildren<Renderer>()) hide(renderer->tint.a);
      for (Graphic* graphic : object->GetComponentsInChildren<Graphic>()) hide(graphic->color.a);
      auto without = shot();
      for (auto [alpha, before] : hidden) *alpha = before;
      constexpr int kSeen = 12;  // of 255
      size_t changed = 0;
      for (size_t i = 0; i < with.size(); ++i)
        for (int shift : {0, 8, 16})
          if (std::abs(static_cast<int>(with[i] >> shift & 255) - static_cast<int>(without[i] >> shift & 255)) >
              kSeen) {
            ++changed;
            break;
          }
      return Value(static_cast<double>(changed) * 1000 / static_cast<double>(std::max<size_t>(with.size(), 1)));
    });
    Define("looksBack", [](Arguments) {
      const Camera* eye = RzVWorld::Instance().CarCamera->GetCurrentCamera();
      return Value(Dot(eye->GetTransform().Forward(), Player().GetTransform().Forward()) < 0);
    });
    // The name of the driver in this rank.
    Define("nameInRank", [](Arguments a) {
      for (const auto& kart : RzVWorld::Instance().AllKartInGame())
        if (kart->kartRank == a[0].To<int>()) return Value(kart->kart_name);
      return Value();
    });
    // The result of a race with others: a line for each rank, with the index of the kart and its milliseconds.
    Define("ranking", [](Arguments) {
      std::string rows;
      for (const auto& row : RzVWorld::Instance().rankArray)
        rows += std::to_string(row.rank + 1) + ". " + std::to_string(row.idx) + " " + std::to_string(row.time) + "\n";
      return Value(rows);
    });
    Define("giveItem", [](Arguments a) {
      int whose = Player().player_idx << 8;
      return RzGame::Instance()->AddInputEvent(static_cast<int>(RzInputEvt::IE_TOOL), 0, whose | a[0].To<int>()),
             Value();
    });
    Define("itemsHeld", [](Arguments) { return Value(Player().kartToolId == 0 ? 0 : Player().kartToolNum); });
    // Runs Lua among the scripts of the game itself.
    Define("amongScripts", [](Arguments a) { return App::luaManager->Lua()->Run(a[0].ToText(), "=drive"); });
    Define("typeText", [](Arguments a) { return Input::AddText(a[0].ToText()), Value(); });
    Define("contentFolder", [](Arguments) { return Value(files::PackagedFolder()); });
    Define("persistentFolder", [](Arguments) { return Value(files::PersistentFolder()); });
    script.RunFile(DRIVE_FOLDER "/words.lua");
  }

  bool Play(const std::string& path) {
    auto source = files::ReadText(path);
    if (!source) return std::fprintf(stderr, "no script %s\n", path.c_str()), false;
    try {
      Value body = script.Run("return function() " + *source + "\nend", "@" + path);
      auto thread = script.Start(body.To<Function>());
      while (true) {
        thread.Resume();
        if (thread.Done()) return true;
        frame::Run(frameTime);
        script.ReleaseDropped();
      }
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s\nlast step: %s\n", error.what(), lastStep.c_str());
      return false;
    }
  }
};

}  // namespace

int main(int argc, char** argv) {
  std::map<std::string, std::string> options{{"--pictures", ""}, {"--content", ""}, {"--data", ""}};
  bool isUsage = argc % 2 != 0;
  for (int i = 2; i + 1 < argc && !isUsage; i += 2) {
    isUsage = !options.contains(argv[i]);
    options[argv[i]] = argv[i + 1];
  }
  if (isUsage) {
    std::fprintf(stderr, "usage: drive SCRIPT [--pictures DIR] [--content DIR] [--data DIR]\n");
    return 2;
  }
  setenv("ALSOFT_DRIVERS", "null", 0);
  // Rooms are announced on this machine alone, to those programs that this one starts.
  setenv("RONDEL_LAN", "127.0.0.1", 0);
  setenv("RONDEL_LAN_PORT", std::to_string(10'000 + getpid() % 20'000).c_str(), 0);
  Screen::drawing = false;  // draws only pictures that the script asks for
  char own[] = "/tmp/rondel-drive-XXXXXX";
  bool keeps = !options["--data"].empty();
  std::string folder = keeps ? options["--data"] : mkdtemp(own) ? own : "";
  if (folder.empty()) return 2;
  files::SetFolders(options["--content"], folder + "/data", folder + "/cache");
  Preferences::SetInt("OutTutorialFlag", 0);
  setenv("XDG_PICTURES_DIR", (folder + "/album").c_str(), 1);  // not the folder of the person who runs this
  Preferences::SetInt("CoverVideo", 1);
  Preferences::SetInt("TutourialFinish", 1);
  // The best pictures, whatever suits this machine.
  Preferences::SetInt(RzGFXQuality::GFX_SAVE_KEY, QL_High);
  Preferences::SetInt(RzGFXQuality::GFX_HIGHRES_KEY, 1);
  bool reachedEnd = false;
  {
    Drive drive;
    drive.pictures = options["--pictures"];
    Connection errors = console::OnMessage().Connect([&](const console::Message& message) {
      if (message.kind == MessageKind::Error || message.kind == MessageKind::Exception ||
          message.text.starts_with("unknown sound event Play_"))
        drive.errors += message.text + "\n";
    });
    // Those that the game has caught before it went on are only information in the console.
    Connection faults = MyExpception::OnExceptionEvent.Connect(
        [&](const std::exception_ptr& fault) { drive.errors += TextOfException(fault) + "\n"; });
    drive.DefineWords();
    reachedEnd = drive.Play(argv[1]);
    app::Stop();
  }
  std::error_code ignored;
  if (!keeps) std::filesystem::remove_all(folder, ignored);
  return reachedEnd ? 0 : 1;
}
