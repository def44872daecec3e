// The interface of a scanner that reads square codes from a live picture.
#pragma once

#include <functional>
#include <string>

#include "engine/Math.h"
#include "engine/Texture.h"

class CodeScanner {
 public:
  using Found = std::function<void(const std::string& type, const std::string& text)>;

  // How to turn and mirror the picture, so that it is shown upright.
  struct View {
    engine::Ref<engine::Texture> picture;
    engine::Vector3 angles, scale{1, 1, 1};
  };

  // Releases the camera.
  virtual ~CodeScanner() = default;
  // Called once, when there are pictures.
  std::function<void(const View& view)> onReady;

  // Call it every frame. Callbacks may stop and drop the scanner, as long as the caller holds on to it.
  virtual void Update() = 0;
  // Looks for one code, then stops until the next call.
  virtual void Scan(Found found) = 0;
  virtual void Stop() = 0;
};
