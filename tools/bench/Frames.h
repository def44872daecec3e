// Runs the whole program and measures its frames up to the driver.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "app/Program.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/Ui.h"

// Runs the program without a window, with a data folder that is deleted at the end.
class Session {
 public:
  explicit Session(const char* scene, bool draws = false) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    engine::files::SetFolders("", folder_ + "/data", folder_ + "/cache");
    engine::Preferences::SetInt("CoverVideo", 1);  // the intro has been seen
    engine::Screen::drawing = draws;
    app::Start(scene);
  }
  ~Session() {
    app::Stop();
    engine::Screen::drawing = true;
    std::filesystem::remove_all(folder_);
  }
  Session(const Session&) = delete;

  static void Run(int frames) {
    for (int i = 0; i < frames; ++i) engine::frame::Run(1.0f / 60);
  }

 private:
  std::string folder_ = std::filesystem::temp_directory_path() / "rondel-bench";
};

// A Graphics that draws nothing.
struct Sink : engine::Graphics {
  bool IsDrawing() const override { return true; }
  void Draw(std::span<const engine::DrawItem>) override {}
  void DrawUi(engine::UiDrawing& drawing) override { corners = std::max(corners, drawing.vertices.size()); }
  static inline size_t corners = 0;
};

inline double FrameMicroseconds() {
  auto start = std::chrono::steady_clock::now();
  engine::frame::Run(1.0f / 60);
  engine::Canvas::DrawOverlays();
  return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

inline double Median(std::vector<double>& values) {
  auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
  std::nth_element(values.begin(), middle, values.end());
  return *middle;
}
