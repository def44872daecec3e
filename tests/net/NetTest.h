// The network part of the game, pumped as the root component does it, with scripts in place of the menus.
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>

#include "Peer.h"
#include "app/Types.h"
#include "core/Task.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "net/NetworkControl.h"
#include "net/TcpManager.h"
#include "scripting/ScriptState.h"

// Stands in for the root component: each frame brings in what the network has, then runs the
// tasks. Task time is game time in ten-thousandths of a second, so 0.1 s is 1000; the change to
// double comes before the multiplication so that it adds no rounding of a float.
struct NetPump : engine::Component {
  void Update() override {
    MM::Get().network->Update();
    TcpManager::Update();
    Task::UpdateAll(static_cast<int64_t>(static_cast<double>(engine::Time::time) * 10000));
  }
};

class NetTest : public testing::Test {
 protected:
  void SetUp() override {
    app::RegisterAllTypes();
    engine::Describe<NetPump>("NetPump", "Component");
    folder = testing::TempDir() + "net_test";
    // Cleared before as well as after, in case an earlier run ended before its TearDown.
    std::filesystem::remove_all(folder);
    engine::files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
    Task::host = engine::SceneObject::Create("root")->AddComponent<NetPump>();
    listening = engine::console::OnMessage().Connect(
        [this](const engine::console::Message& message) { lines += message.text + "\n"; });
    // Made after RegisterAllTypes and Describe, since ExposeTypes hands the scripts the types
    // described so far.
    scripts = std::make_unique<scripting::ScriptState>();
    scripts->ExposeTypes();
  }
  void TearDown() override {
    network.Close();
    TcpManager::Close();
    // The scripts must still be there, for their callbacks may be called in these frames.
    Wait(2);  // what the end of the connections leads to
    scripts = nullptr;
    engine::frame::Shutdown();
    std::filesystem::remove_all(folder);
  }

  engine::Value Run(const std::string& source) { return scripts->Run(source, "=test"); }
  // Frames in which no game time passes, until something has come over the network.
  template <class F>
  static bool Until(F done) {
    // The limit is real time, because the other side answers in real time while game time stands
    // still.
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    while (!done()) {
      if (std::chrono::steady_clock::now() > end) return false;
      engine::frame::Run(0.0f);
    }
    return true;
  }
  // A variable that is still nil counts as false, so scripts can be waited for before they have
  // set anything.
  bool UntilTrue(const std::string& expression) {
    return Until([&] { return Run("return " + expression).Or(false); });
  }
  // Passes game time in steps of 0.1 s, as fast as the frames run: Wait(2) is about twenty frames,
  // not two real seconds.
  static void Wait(float seconds) {
    for (float end = engine::Time::time + seconds; engine::Time::time < end;) engine::frame::Run(0.1f);
  }
  bool IsLogged(const std::string& text) const { return lines.find(text) != std::string::npos; }

  GameNet::NetworkControl& network = *MM::Get().network;
  std::unique_ptr<scripting::ScriptState> scripts;
  std::string folder, lines;
  engine::Connection listening;
};
