/*
 * Plays one of eight sprite lists as a looping picture on the object's Image. SetClipsAndPlay
 * picks the list, and Update turns the frames; until a list is picked, nothing happens.
 */
#include "tutorial/TutorialGifPlayer.h"

#include "engine/Time.h"
#include "engine/Types.h"

void TutorialGifPlayer::BuildClips() {
  // Filled just once, because curSpriteList_ points into it.
  if (!allClips_) allClips_ = {Clips_1, Clips_2, Clips_3, Clips_4, Clips_5, Clips_6, Clips_7, Clips_8};
}

void TutorialGifPlayer::SetClipsAndPlay(int which) {
  BuildClips();
  // Lists are counted from 1, so 3 means index 2. A wrong number or an empty list leaves the
  // present one playing, and the size in Update is never 0.
  if (which < 1 || which > 8 || (*allClips_)[static_cast<size_t>(which) - 1].empty()) return;
  curSpriteList_ = &(*allClips_)[static_cast<size_t>(which) - 1];
  Show(0);
}

void TutorialGifPlayer::Show(size_t frame) {
  curClip_ = frame;
  if (auto* image = GetComponent<engine::Image>()) image->SetSprite((*curSpriteList_)[frame]);
}

void TutorialGifPlayer::Update() {
  if (!curSpriteList_) return;
  clipTimer_ += engine::Time::deltaTime;
  // playSpeed is the time per frame: a larger value plays slower.
  if (clipTimer_ <= playSpeed) return;
  clipTimer_ = 0;
  // With four frames, 3 is followed by 0.
  Show((curClip_ + 1) % curSpriteList_->size());
}

static void DescribeTutorialGifPlayer() {
  using P = TutorialGifPlayer;
  engine::Describe<P>("TutorialGifPlayer", "Component")
      .Field("playSpeed", &P::playSpeed)
      .Field("Clips_1", &P::Clips_1)
      .Field("Clips_2", &P::Clips_2)
      .Field("Clips_3", &P::Clips_3)
      .Field("Clips_4", &P::Clips_4)
      .Field("Clips_5", &P::Clips_5)
      .Field("Clips_6", &P::Clips_6)
      .Field("Clips_7", &P::Clips_7)
      .Field("Clips_8", &P::Clips_8)
      .Operation("SetClipsAndPlay", &P::SetClipsAndPlay);
}
static const engine::Description tutorialGifPlayerType(&DescribeTutorialGifPlayer);
