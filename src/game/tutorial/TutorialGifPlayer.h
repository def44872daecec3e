// A moving picture on an image of the interface, which shows a move in a guide's dialogue. It has up to eight clips.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/Ui.h"

class TutorialGifPlayer : public engine::Component {
 public:
  using Clip = std::vector<engine::Ref<engine::Sprite>>;
  float playSpeed = 1;  // seconds for each sprite
  Clip Clips_1, Clips_2, Clips_3, Clips_4, Clips_5, Clips_6, Clips_7, Clips_8;

  // Plays a clip, 1 to 8, over and over. Clips that are changed after the first one has played are not seen.
  void SetClipsAndPlay(int which);

  void Start() override { BuildClips(); }
  void Update() override;

 private:
  void BuildClips();
  void Show(size_t frame);

  std::optional<std::array<Clip, 8>> allClips_;
  const Clip* curSpriteList_ = nullptr;
  size_t curClip_ = 0;  // the sprite that is shown
  float clipTimer_ = 0;
};
