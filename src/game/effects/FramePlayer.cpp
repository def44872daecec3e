#include "effects/FramePlayer.h"

#include "engine/Renderer.h"
#include "engine/Time.h"
#include "engine/Ui.h"

using namespace engine;

void FramePlayer::Start() {
  ResetPlayer();
  isPlaying_ = true;
}

void FramePlayer::ResetPlayer() { playNum_ = x_ = y_ = 0; }

void FramePlayer::Update() {
  constexpr float kFrame = 1.0f / 30, kSlowest = 0.1f, kFastest = 100;
  if (!isPlaying_ || XNum <= 0 || YNum <= 0) return;
  timer_ += Time::deltaTime * std::min(std::max(kSlowest, PlaySpeedScale), kFastest);
  for (; timer_ >= kFrame; timer_ -= kFrame) {
    if (++x_ < XNum) continue;
    x_ = 0;
    if (++y_ < YNum) continue;
    y_ = 0;
    ++playNum_;
  }
  if (!LoopPlay && playNum_ >= PlayNum) isPlaying_ = false;
  Show();
}

void FramePlayer::Show() {
  Vector2 size{1 / static_cast<float>(XNum), 1 / static_cast<float>(YNum)};
  Vector2 corner{size.x * static_cast<float>(x_), size.y * static_cast<float>(YNum - y_ - 1)};
  if (auto* image = GetComponent<RawImage>()) {
    image->uvRect = {corner.x, corner.y, size.x, size.y};
  } else if (auto* renderer = GetComponent<Renderer>()) {
    Material* material = renderer->OwnMaterial();
    if (material) material->scale = size, material->offset = corner;
  }
}

static void DescribeFramePlayer() {
  using F = FramePlayer;
  Describe<F>("FramePlayer", "Component")
      .Field("LoopPlay", &F::LoopPlay)
      .Field("PlayNum", &F::PlayNum)
      .Field("XNum", &F::XNum)
      .Field("YNum", &F::YNum)
      .Field("PlaySpeedScale", &F::PlaySpeedScale)
      .Operation("Play", &F::Play)
      .Operation("ResetPlayer", &F::ResetPlayer);
}
static const Description kFramePlayerTypes(&DescribeFramePlayer);
