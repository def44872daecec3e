// What reads square codes from a live picture.
#pragma once

#include <functional>
#include <string>

#include "engine/Math.h"
#include "engine/Texture.h"

class CodeScanner {
 public:
  using Found = std::function<void(const std::string& type, const std::string& text)>;

  // How the picture is to be shown, upright.
  struct View {
    engine::Ref<engine::Texture> picture;
    engine::Vector3 angles, scale{1, 1, 1};
  };

  // Gives the camera back.
  virtual ~CodeScanner() = default;
  // Once, when there are pictures.
  std::function<void(const View& view)> onReady;

  // Every frame. The scanner may be stopped and given up inside of what it calls, if the caller holds on to it.
  virtual void Update() = 0;
  // For one code; then it rests until the next call.
  virtual void Scan(Found found) = 0;
  virtual void Stop() = 0;
};
