/*
 * Shows a paint picture over the screen and takes it away again, in two ways that share PictureOf.
 * PaintInGame follows a timer alone: it waits, shows the picture, fades it and destroys its
 * object. PaintUIControl rests until PlayPaintAni starts it; Update then raises the alphas of a
 * background and a picture, holds them, lowers them and destroys the object.
 */
#include "hud/PaintPanels.h"

#include "config/RzConfig.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "resource/InGameResManager.h"

using namespace engine;

static Texture* PictureOf(int paintId) {
  auto row = RzConfig::Instance().DecoPaintCfg.GetRzDecoPaintUnitCfg(paintId);
  return row && !row->_picNameUI.empty() ? InGameResManager::LoadTexture("Items/" + row->_picNameUI) : nullptr;
}

// ---- on the HUD ----

void PaintInGame::AddPaint(int paintId) {
  paintImg = GetComponent<RawImage>();
  if (!paintImg) return;
  paintImg->texture = PictureOf(paintId);
  // Without a picture the image is switched off, but the timer runs on and still destroys the
  // object.
  paintImg->SetEnabled(paintImg->texture);
}

void PaintInGame::SetPenqiAlpha(float alpha) {
  if (paintImg) paintImg->color = {1, 1, 1, alpha};
}

void PaintInGame::Start() {
  SetTotal(totalTime);
  SetPenqiAlpha(0);
}

void PaintInGame::Update() {
  timer += Time::deltaTime;
  if (state == Fading) SetPenqiAlpha(std::clamp((endTime - timer) / endTime, 0.0f, 1.0f));
  // Indexed by state, so the order must be that of the enum. Over has no entry, which is why it is
  // tested before the lookup.
  const float lengths[] = {beginTime, stayTime, endTime};
  if (state == Over || timer <= lengths[state]) return;
  // The excess is dropped, so a frame moves on by one state at the most.
  timer = 0;
  ++state;
  if (state == Shown) SetPenqiAlpha(1);
  if (state == Over) Destroy(&Owner());
}

// ---- on screens of the scripts ----

void PaintUIControl::PlayPaintAni(int paintID) {
  // Checked before anything changes: an id without a picture leaves a running show as it is.
  Texture* picture = PictureOf(paintID);
  if (!picture || !paint || !background) return;
  paint->texture = picture;
  currentPaintAlpha = paint->color.a;
  currentBkAlpha = background->color.a;
  currentStayedTime = 0;
  state = show;
}

// Moves `alpha` one frame closer to `target`. True once it is there.
bool PaintUIControl::Approach(float& alpha, float target, Graphic* graphic, float shade) const {
  // The direction is taken before the step so that an overshoot is cut on the right side: 0.98
  // plus 2.5 * 0.02 gives 1.03, which becomes exactly 1, and the comparison at the end holds.
  bool up = alpha < target;
  if (alpha == target) return true;
  alpha += (up ? 1 : -1) * alphaChangeSpeed * Time::deltaTime;
  alpha = up ? std::min(alpha, target) : std::max(alpha, target);
  if (graphic) graphic->color = {shade, shade, shade, alpha};
  return alpha == target;
}

void PaintUIControl::Update() {
  // A finger that is just being lifted may have pressed the button that began this.
  const std::vector<Touch>& touches = Input::Touches();
  const bool touched = std::any_of(touches.begin(), touches.end(), [](const Touch& touch) {
    return touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
  });
  switch (state) {
    case none: return;
    case show:
      // The background comes first and the picture starts once it is there. A background that
      // begins above its target is not lowered.
      if (touched)
        state = fade;
      else if ((currentBkAlpha >= targetBkAlpha || Approach(currentBkAlpha, targetBkAlpha, background, 0)) &&
               Approach(currentPaintAlpha, 1, paint, 1))
        state = stay;
      return;
    case stay:
      currentStayedTime += Time::deltaTime;
      if (!touched && currentStayedTime < stayTime) return;
      currentStayedTime = 0;
      state = fade;
      return;
    case fade:
      // The reverse order: the picture goes first, then the background.
      if (!Approach(currentPaintAlpha, 0, paint, 1) || !Approach(currentBkAlpha, 0, background, 0)) return;
      state = none;
      Destroy(&Owner());
  }
}

void PaintUIControl::OnDisable() { Destroy(&Owner()); }

static void DescribePaint() {
  using G = PaintInGame;
  // These fields are inherited, so their addresses have the base's member type until cast.
  Describe<G>("PaintInGame", "Component")
      .Field("totalTime", static_cast<float G::*>(&G::totalTime))
      .Field("beginTime", static_cast<float G::*>(&G::beginTime))
      .Field("endTime", static_cast<float G::*>(&G::endTime));
  using P = PaintUIControl;
  DescribeEnum("PaintUIControl.State")
      .Constant("none", P::none)
      .Constant("show", P::show)
      .Constant("stay", P::stay)
      .Constant("fade", P::fade);
  Describe<P>("PaintUIControl", "Component")
      .Field("paint", &P::paint)
      .Field("background", &P::background)
      .Field("stayTime", &P::stayTime)
      .Field("targetBkAlpha", &P::targetBkAlpha)
      .Field("initAlpha", &P::initAlpha)
      .Field("alphaChangeSpeed", &P::alphaChangeSpeed)
      .Field("state", &P::state)
      .Operation("PlayPaintAni", &P::PlayPaintAni);
}
static const engine::Description paint(&DescribePaint);
