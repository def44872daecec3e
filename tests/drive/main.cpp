// drive SCRIPT [--pictures DIR]: plays the real program headless, at a fixed frame time, from a Lua script.
// Exits with 0 only when the script came to its end; else it prints the last step.
#include <cstdio>
#include <cstring>
#include <filesystem>

#include "app/Program.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Types.h"
#include "scripting/ScriptState.h"

using namespace engine;

namespace {

struct Drive {
  scripting::ScriptState script;
  std::string lastStep = "start", pictures, errors;

  void Define(const char* name, std::function<Value(Arguments)> call) { script.Set(name, Function::Of(std::move(call))); }

  void DefineWords() {
    script.ExposeTypes();
    Define("setStep", [this](Arguments a) { return lastStep = a[0].ToText(), Value(); });
    Define("reportedErrors", [this](Arguments) { return Value(errors); });
    Define("open", [this](Arguments a) { return lastStep = "open " + a[0].ToText(), app::Start(a[0].ToText()), script.ExposeTypes(), Value(); });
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
        frame::Run(1.0f / 60);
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
  if (argc != 2 && !(argc == 4 && std::strcmp(argv[2], "--pictures") == 0)) {
    std::fprintf(stderr, "usage: drive SCRIPT [--pictures DIR]\n");
    return 2;
  }
  char folder[] = "/tmp/rondel-drive-XXXXXX";
  if (!mkdtemp(folder)) return 2;
  files::SetFolders("", std::string(folder) + "/data", std::string(folder) + "/cache");
  bool reachedEnd = false;
  {
    Drive drive;
    if (argc == 4) drive.pictures = argv[3];
    Connection errors = console::OnMessage().Connect([&](const console::Message& message) {
      if (message.kind == MessageKind::Error || message.kind == MessageKind::Exception) drive.errors += message.text + "\n";
    });
    drive.DefineWords();
    reachedEnd = drive.Play(argv[1]);
    app::Stop();
  }
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
  return reachedEnd ? 0 : 1;
}
