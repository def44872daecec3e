// What a frame costs before the driver gets its picture.
#pragma once

#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Ui.h"

// Takes everything and draws nothing.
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
