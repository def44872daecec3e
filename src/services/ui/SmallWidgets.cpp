/*
 * Holds small components that do not depend on each other: material animation, click and jump
 * counters, a button, a joystick, sprite lists and toggle helpers. They work on the objects and
 * components bound to them from outside. Joystick has the longest path: Update waits for a touch
 * on the left half, moves the base under it, follows that finger by its id, and calls Release when
 * the finger is gone.
 */
#include "ui/SmallWidgets.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "scripting/LuaUtil.h"
#include "ui/UIHelper.h"

using namespace engine;

// A value is written only when it differs from the one written last, so what others set on the
// material stays until the animated value changes.
void UIAnimCtrl::Update() {
  auto* image = GetComponent<Image>();
  if (!image) return;
  // A material the image already has is written in place, not copied. Only one made here is kept
  // in own_, so that OnDestroy does not destroy somebody else's.
  if (!image->material) image->material = own_ = new Material;
  Material& material = *image->material;
  if (enableColor && myColor != animColor) material.color = myColor = animColor;
  if (enableOffset && myOffset != animOffset) material.offset = myOffset = animOffset;
}
void UIAnimCtrl::OnDestroy() { DestroyNow(own_); }

void UIChange::onClick() {
  // Goes 1, 2, 3 and back to 1. It starts at 1, so the first click shows joy2.
  i = i % 3 + 1;
  UIHelper::Active(joy2, i == 2);
  UIHelper::Active(joy1, i == 1);
  UIHelper::Active(joy3, i == 3);
}

void AnimatorManager::Start() {
  if (itemCountText) itemCountText->SetText(std::to_string(itemCount));
  // Held back until onJump has counted down to zero.
  if (itemCountAnimator) itemCountAnimator->SetEnabled(false);
}
void AnimatorManager::onJump() {
  // Without a text, or with nothing left, a jump is not counted. From 3, the third jump shows 0
  // and starts the animator.
  if (itemCount <= 0 || !itemCountText) return;
  itemCountText->SetText(std::to_string(--itemCount));
  if (itemCount == 0 && itemCountAnimator) itemCountAnimator->SetEnabled(true);
}

void TouchButton::OnUiEvent(UiEventKind kind, PointerEvent& event) {
  if (kind != UiEventKind::Click) return Button::OnUiEvent(kind, event);
  // The base class gets the click as a press, so its own click handling is not reached from here.
  Button::OnUiEvent(UiEventKind::Down, event);
  onButtonDown.Raise();
}

// ---- joystick ----

void Joystick::ShowTouched(bool touched) {
  UIHelper::Active(up, !touched);
  UIHelper::Active(down, touched);
}

void Joystick::Start() {
  UIHelper::Active(joyStick, true);
  UIHelper::Active(down, false);
  cur_dir = {1, 0};
}

// Needs origin_pos from the touch that is ending. cur_dir is left alone and keeps the last
// direction.
void Joystick::Release() {
  down_touch_id = PointerEvent::kNone;
  if (bkg) bkg->GetTransform().SetPosition(origin_pos);
  GetTransform().SetLocalPosition({});
  ShowTouched(false);
}

void Joystick::Update() {
  mCurTimer += Time::deltaTime;
  const auto& touches = Input::Touches();
  const Canvas* canvas = Canvas::Of(&Owner());
  if (!bkg || !bkg->GetRect() || !canvas) return;
  RectTransform& ground = *bkg->GetRect();
  // No finger is held: look for one. Only a touch that begins in this frame counts, so a finger
  // that slides in from the right half does not take the stick. On a canvas 1920 pixels wide, x
  // has to be below 960.
  if (down_touch_id == PointerEvent::kNone) {
    auto found = std::find_if(touches.begin(), touches.end(), [&](const Touch& touch) {
      return touch.phase == TouchPhase::Began && touch.position.x < canvas->PixelSize().x / 2;
    });
    if (found == touches.end()) return;
    down_touch_id = found->fingerId;
    origin_pos = ground.Position();  // now: the screen may have been turned since the last touch
    Vector3 place;
    ui::ScreenPointToWorld(ground, found->position, canvas->camera, place);
    ground.SetPosition(place);
    return ShowTouched(true);
  }
  auto held =
      std::find_if(touches.begin(), touches.end(), [&](const Touch& touch) { return touch.fingerId == down_touch_id; });
  // A finger that has ended but is still listed leaves the knob where it is; the release comes
  // once it is missing from the list.
  if (held == touches.end()) return Release();
  if (held->phase != TouchPhase::Moved) return;
  Vector2 way = held->position - ui::WorldToScreen(canvas->camera, ground.Position());
  // The knob stays within move_range of the base: with 50, a way of (60, 80) is 100 long and
  // becomes (30, 40).
  if (way.Length() > move_range) way = way.Normalized() * move_range;
  GetTransform().SetLocalPosition({way.x, way.y, 0});
  // The knob has moved already; only the direction is held to one change per MaxSendMessageTimer.
  if (mCurTimer <= MaxSendMessageTimer) return;
  // A zero way has no direction, so the last one stays.
  if (way != Vector2{}) cur_dir = way.Normalized();
  mCurTimer = 0;
}

// ---- helpers of menu screens ----

void ImgLateUpdate::NoOneFrameLate() {
  if (refreshStatus != RefreshState::done) refreshStatus = RefreshState::refresh;
}
void ImgLateUpdate::Start() { StartRoutine(ShowLayout()); }
Routine ImgLateUpdate::ShowLayout() {
  // Gives way once before the script is called, so the layout is not done within Start itself.
  co_yield nullptr;
  LuaSystem::LuaUtil::CallMethod("ChatView", "ShowFacialMsgLayout", GetTransform().Parent());
  refreshStatus = RefreshState::done;
}

void FontTextureRebuild::Awake() {
  if (!m_Instance) {
    m_Instance = this;
    return;
  }
  console::Error("There is only one DynamicFontTextureRebuildTracker instance allowed!");
  // The whole object of the later instance goes, not just this component.
  Destroy(&Owner());
}

Sprite* SpriteData::At(const Sprites& sprites, int i) {
  return i >= 0 && i < static_cast<int>(sprites.size()) ? sprites[static_cast<size_t>(i)].Get() : nullptr;
}

// ---- groups of switches ----

Toggle* ToggleGroupExtension::GetActive(ToggleGroup* group) {
  // Goes through all toggles found, not a list kept by the group, so it costs more the more
  // toggles there are. No group gives null.
  for (Toggle* toggle : scenes::FindComponents<Toggle>())
    if (group && toggle->group.Get() == group && toggle->isOn) return toggle;
  return nullptr;
}
void ToggleGroupExtension::SetActiveToggle(ToggleGroup* group, Toggle* obj) {
  // A toggle that does not name this group changes nothing, neither itself nor the others.
  if (!group || !obj || obj->group.Get() != group) return;
  group->SwitchOffOthers(*obj);  // also when this one is on already
  obj->Set(true);
}

static void DescribeSmallWidgets() {
  Describe<UIAnimCtrl>("UIAnimCtrl", "Component")
      .Field("enableColor", &UIAnimCtrl::enableColor)
      .Field("enableOffset", &UIAnimCtrl::enableOffset)
      .Field("animColor", &UIAnimCtrl::animColor)
      .Field("animOffset", &UIAnimCtrl::animOffset);
  Describe<UIChange>("UIChange", "Component")
      .Field("joy1", &UIChange::joy1)
      .Field("joy2", &UIChange::joy2)
      .Field("joy3", &UIChange::joy3)
      .Operation("onClick", &UIChange::onClick);
  Describe<AnimatorManager>("AnimatorManager", "Component")
      .Field("turnSpeed", &AnimatorManager::turnSpeed)
      .Field("itemCountText", &AnimatorManager::itemCountText)
      .Field("itemCountAnimator", &AnimatorManager::itemCountAnimator)
      .Field("itemCount", &AnimatorManager::itemCount)
      .Operation("onJump", &AnimatorManager::onJump);
  Describe<TouchButton>("TouchButton", "Button").Field("onButtonDown", &TouchButton::onButtonDown);
  // Joystick raises no event, so whoever wants the direction has to ask for cur_dir.
  Describe<Joystick>("Joystick", "Component")
      .Field("joyStick", &Joystick::joyStick)
      .Field("bkg", &Joystick::bkg)
      .Field("up", &Joystick::up)
      .Field("down", &Joystick::down)
      .Field("move_range", &Joystick::move_range)
      .Field("MaxSendMessageTimer", &Joystick::MaxSendMessageTimer)
      .ReadOnly("cur_dir", &Joystick::cur_dir);
  Describe<ImgLateUpdate>("ImgLateUpdate", "Component").Operation("NoOneFrameLate", &ImgLateUpdate::NoOneFrameLate);
  Describe<FontTextureRebuild>("FontTextureRebuild", "Component");
  Describe<SpriteData>("SpriteData", "Component")
      .Field("kartTexture", &SpriteData::kartTexture)
      .Field("wheelTexture", &SpriteData::wheelTexture)
      .Field("charTexture", &SpriteData::charTexture)
      .Operation("GetKartImage", &SpriteData::GetKartImage)
      .Operation("GetWheelImage", &SpriteData::GetWheelImage)
      .Operation("GetCharImage", &SpriteData::GetCharImage);
}
static const Description kSmallWidgetTypes(&DescribeSmallWidgets);
