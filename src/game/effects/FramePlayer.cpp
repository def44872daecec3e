/*
 * Turns passing time into a cell of the grid, and the cell into the scale and offset of a
 * material's texture. Update moves x_ along a row, then y_ down the rows, and counts a finished
 * pass in playNum_. Show then writes the cell to the material that Sheet finds, which is the
 * renderer's own or a copy kept for a picture of the interface.
 */
#include "effects/FramePlayer.h"

#include "engine/Renderer.h"
#include "engine/Time.h"
#include "engine/Ui.h"

using namespace engine;

void FramePlayer::Start() {
  ResetPlayer();
  isPlaying_ = true;
}

// Does not start the player. After the last pass both this and Play are needed: with Play alone,
// playNum_ still has its full count and the next Update ends it again.
void FramePlayer::ResetPlayer() { playNum_ = x_ = y_ = 0; }

void FramePlayer::Update() {
  constexpr float kFrame = 1.0f / 30, kSlowest = 0.1f, kFastest = 100;
  if (!isPlaying_ || XNum <= 0 || YNum <= 0) return;
  // A speed of zero or less still runs at a tenth.
  timer_ += Time::deltaTime * std::min(std::max(kSlowest, PlaySpeedScale), kFastest);
  // A slow frame skips cells, and what is left of the time is kept. After 0.08 seconds, two cells
  // have passed and about 0.013 seconds remain.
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

// The picture's material, as this object's own.
Material* FramePlayer::Sheet() {
  auto* picture = GetComponent<Graphic>();
  auto* renderer = picture ? nullptr : GetComponent<Renderer>();
  if (!picture) return renderer ? renderer->OwnMaterial() : nullptr;
  // A copy, because shifting a shared material would move the other pictures that use it.
  if (!sheet_) sheet_ = picture->material ? picture->material->Clone() : new Material;
  return picture->material = sheet_;
}

// The sheet may be one of many pictures in a texture: its place there, in parts of the texture.
static Rect PlaceOf(const Image* image) {
  const Sprite* sprite = image ? image->sprite.Get() : nullptr;
  if (!sprite || !sprite->texture) return {0, 0, 1, 1};
  const auto width = static_cast<float>(sprite->texture->Width()),
             height = static_cast<float>(sprite->texture->Height());
  const Rect& rect = sprite->rect;
  return {rect.x / width, rect.y / height, rect.width / width, rect.height / height};
}

void FramePlayer::Show() {
  Material* sheet = Sheet();
  if (!sheet) return;
  const Rect place = PlaceOf(GetComponent<Image>());
  const Vector2 size{1 / static_cast<float>(XNum), 1 / static_cast<float>(YNum)};
  // Rows count from the top but texture coordinates from the bottom: of 4 rows, the first begins
  // at 3/4.
  const Vector2 cell = size * Vector2{static_cast<float>(x_), static_cast<float>(YNum - y_ - 1)};
  sheet->scale = size;
  // The picture's coordinates already include its place in the texture, and the scale shrinks that
  // place too; the first term makes up for it. With place.x 0.5, width 0.25 and column 1 of 4, the
  // offset is 0.375 + 0.0625 = 0.4375. The left edge then reads 0.5 * 0.25 + 0.4375 = 0.5625, one
  // cell into the picture.
  sheet->offset = {place.x * (1 - size.x) + place.width * cell.x, place.y * (1 - size.y) + place.height * cell.y};
}

void FramePlayer::OnDestroy() { DestroyNow(sheet_); }

static void DescribeFramePlayer() {
  using F = FramePlayer;
  Describe<F>("FramePlayer", "Component")
      .Field("LoopPlay", &F::LoopPlay)
      .Field("PlayNum", &F::PlayNum)
      .Field("XNum", &F::XNum)
      .Field("YNum", &F::YNum)
      .Field("PlaySpeedScale", &F::PlaySpeedScale)
      .Property("IsPlaying", &F::IsPlaying)
      .Operation("Play", &F::Play)
      .Operation("ResetPlayer", &F::ResetPlayer);
}
static const Description kFramePlayerTypes(&DescribeFramePlayer);
