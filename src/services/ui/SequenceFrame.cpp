/*
 * Plays a numbered run of sprites on the object's image. Enabling the component calls Play, which
 * has Load ask the resource manager for the pictures when there are none to use. The answers fill
 * slots in sprites; Update shows the slot at currFrame and moves on when frameTimer runs out.
 * request_ ties an answer to the Load that asked for it.
 */
#include "ui/SequenceFrame.h"

#include "core/TextFormat.h"
#include "engine/Time.h"
#include "resource/ResourceManager.h"

using namespace engine;
using LuaSystem::ResourceManager;

void SequenceFrame::Load() {
  isPlaying = isValid = false;
  image = GetComponent<Image>();
  ++request_;
  currFrame = 0;  // there may be fewer than before
  if (image && !image->sprite) SetEnabled(false);
  sprites.assign(static_cast<size_t>(std::max(Frames, 0)), nullptr);
  if (!ResourceManager::IsInitialized) return SetEnabled(false);
  // With StartFrame 1 and Frames 3, pictures 1, 2 and 3 go to slots 0, 1 and 2.
  for (int k = 0; k < Frames; ++k) {
    // An answer may come after the pictures were dropped or asked for anew.
    ResourceManager::LoadCommonSprite(
        AssetBundleName, Format(PicName, k + StartFrame),
        [self = Ref<SequenceFrame>(this), slot = static_cast<size_t>(k), request = request_](Sprite* sprite) {
          if (self && self->request_ == request && slot < self->sprites.size()) self->sprites[slot] = sprite;
        });
  }
  isValid = Frames > 0;  // a script may say only later which pictures there are
  frameTimer = Interval;
}

void SequenceFrame::Awake() {
  if (!ClearOnStop) Load();
}

void SequenceFrame::Play() {
  // Clear drops the image, so playing after it loads anew; otherwise the sprites at hand are used
  // again.
  if (!image || !isValid) Load();
  isPlaying = true;
  frameTimer = Interval;
}

void SequenceFrame::Stop() {
  isPlaying = false;
  currFrame = currLoop = 0;
  frameTimer = 0;
  if (ClearOnStop && image) Clear();
}

void SequenceFrame::Clear() {
  // Answers still on their way now carry an old number and are ignored.
  ++request_;
  image = nullptr;
  frameTimer = 0;
  std::fill(sprites.begin(), sprites.end(), nullptr);
}

void SequenceFrame::Update() {
  if (!isValid || !image || sprites.empty()) return;
  Sprite* shown = sprites[static_cast<size_t>(currFrame)];
  if (shown) image->SetSprite(shown);  // an image that has lost its sprite would not play again
  image->SetEnabled(shown);
  // A later picture that is missing hides the image but still takes its time.
  if ((!shown && currFrame == 0) || frameTimer <= 0) return;  // it begins with its first picture
  frameTimer -= Time::deltaTime;
  if (frameTimer > 0) return;
  // Time beyond the interval is not carried over: one update moves on by one picture at most.
  frameTimer = Interval;
  if (++currFrame < static_cast<int>(sprites.size())) return;
  currFrame = 0;
  if (++currLoop > LoopTimes && LoopTimes >= 0) isPlaying = false;
}

static void DescribeSequenceFrame() {
  using S = SequenceFrame;
  Describe<S>("SequenceFrame", "Component")
      .Field("AssetBundleName", &S::AssetBundleName)
      .Field("PicName", &S::PicName)
      .Field("Interval", &S::Interval)
      .Field("StartFrame", &S::StartFrame)
      .Field("Frames", &S::Frames)
      .Field("LoopTimes", &S::LoopTimes)
      .Field("ClearOnStop", &S::ClearOnStop)
      .Operation("Play", &S::Play)
      .Operation("Stop", &S::Stop)
      .Operation("Clear", &S::Clear)
      .Operation("Update", &S::Update);
}
static const Description kSequenceFrameTypes(&DescribeSequenceFrame);
