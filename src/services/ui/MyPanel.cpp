/*
 * Runs the life of a panel from loading its content to releasing it. Show enters the panel in a
 * shared list and starts _Show as a task, which obtains a root, waits for resources and hangs the
 * content below that root. Hide stops the task, leaves the list and gives everything up again. The
 * list holds shared pointers, which keeps a shown panel alive. Setters may be called at any time:
 * they store the value and pass it on only while there is a root.
 */
#include "ui/MyPanel.h"

#include <filesystem>

#include "content/BundleManager.h"
#include "core/Log.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "resource/InGameResManager.h"
#include "ui/TweenUtils.h"
#include "ui/UguiManager.h"

using namespace engine;

namespace mygui {

// Without a name there is no bundle to ask for, so such a panel counts as local whatever the
// caller passes.
MyPanel::MyPanel(const std::string& res_name, bool use_local_res, int depth)
    : _res_name(res_name), _use_local_res(use_local_res || res_name.empty()), _depth(depth) {}

// ---- showing ----

void MyPanel::Show() {
  Hide();
  // Hide returns early for a panel that is not shown, so tasks are stopped here as well.
  StopTasks();
  _show = true;
  _show_panel_list.push_back(shared_from_this());
  if (_is_debug)
    Log::LogInfo("Panel.Show, res_name:{0}, time:{1}, frameCount:{2}", _res_name, Time::time, Time::frameCount);
  if (_background_mode == BackgroundMode::Texture) _background_mode = BackgroundMode::Screenshot;
  // Overrides whatever flag was set before: a panel on a screenshot hides everything behind it.
  if (_background_mode == BackgroundMode::Screenshot) _hide_flag = HideFlag::HideAll;
  _hide_alpha = _hide_flag == HideFlag::None ? 0.0f : 1.0f;
  _self_alpha = 1;
  if (_show_mode == ShowMode::Effect) _mouse_enabled = false;
  OnStartShowEvent.Raise(*this);
  // A listener of the event may have hidden the panel again; loading must not start then.
  if (!_show) return;
  if (!_task) _task = Task::Create();
  _task->Start(_Show());
}

void MyPanel::DelayShow(float delay_time) {
  // Read by the wait in _Show, and only for content from a bundle. The value is kept, so a plain
  // Show before that time waits too.
  _time_can_show = Time::time + delay_time;
  Show();
}

std::string MyPanel::ContentName() const {
  // "Views/BagPanel.prefab" becomes "bagpanel", and the bundle is then "ui_bagpanel".
  return StringUtils::ToLower(std::filesystem::path(_res_name).stem().string());
}

Routine MyPanel::_Show() {
  const int begun = Time::frameCount;
  _info = UguiManager::CreatePanelInfo(ClassName(), *this);
  if (!_info) throw std::runtime_error("no root for the panel " + ClassName());
  _info->canvas->takesTouches = _mouse_enabled;
  // Set as soon as there is a root, so that a load that ends early does not leave an empty one
  // behind.
  Task::SetLeave([this] { _ShowCleanup(); });
  if (_use_local_res) {
    _go = MakeLocalContent();
  } else {
    _bundle = resource::BundleManager::GetBundle<resource::UIBundle>("ui_" + ContentName(), true);
    _res_pack = std::make_shared<UIResPack>(true);
    while (!_bundle->IsDone() || !_res_pack->IsDone()) co_yield nullptr;
    while (!_is_fastest && Time::time < _time_can_show) co_yield nullptr;
    while (!_is_fastest && FrameTime::IsFrameTimeout()) co_yield nullptr;
    // If all was ready at once, one frame still passes, so bundle content is never built in the
    // frame in which the task began. _is_fastest skips the waits for the delay and for frame time,
    // but not this one.
    if (Time::frameCount == begun) co_yield nullptr;
    _go = dynamic_cast<SceneObject*>(_bundle->Build());
    if (!_go) throw std::runtime_error("no content for the panel " + ClassName());
    _go->name = ContentName();
  }
  // Parent first, then activate: components of inactive content must find their root when they
  // wake.
  _go->GetTransform().SetParent(_info->rt, false);
  _go->SetActive(true);
}

// Made inactive, so that its components wake only when it hangs below its root.
SceneObject* MyPanel::MakeLocalContent() const {
  if (_res_name.empty()) {
    SceneObject* made = SceneObject::Create(ClassName(), nullptr, true);
    made->SetActive(false);
    return made;
  }
  SceneObject* prefab = InGameResManager::LoadPrefab(_res_name);
  if (!prefab) throw std::runtime_error("no content for the panel " + ClassName());
  const bool wasActive = prefab->ActiveSelf();
  // The copy takes over the active state, so the template is switched off while it is copied and
  // then put back as it was, because others share it.
  prefab->SetActive(false);
  SceneObject* made = Instantiate(*prefab);
  prefab->SetActive(wasActive);
  made->name = ContentName();
  UIResPool::instance().ReloadFonts(*made);
  return made;
}

void MyPanel::_ShowCleanup() {
  // With content in place the root stays, as the panel is now showing; without it the root is
  // given back.
  if (!_go) _info = nullptr;
}

// ---- hiding ----

void MyPanel::Hide() {
  if (!_show) return;
  // Erasing the panel from the list may drop the last other reference, and the lines after that
  // still use its members.
  auto self = shared_from_this();
  // Raised before anything is released, so listeners still find the root and the content.
  OnStartHideEvent.Raise(*this);
  StopTasks();
  _show = false;
  std::erase(_show_panel_list, self);
  resource::UIBundle::Unload(_go);
  _go = nullptr;
  _info = nullptr;
  _bundle = nullptr;
  _res_pack = nullptr;
  if (_back_screen) _back_screen->Release();
  _back_screen = nullptr;
  _back_img = nullptr;
  // A fresh event is put in place before the old one is raised. A listener that subscribes again
  // or shows the panel anew thus waits for the next hiding.
  std::exchange(_on_hide, std::make_unique<Event<>>())->Raise();
}

void MyPanel::PlayHide() {
  OnStartPlayHideEvent.Raise(*this);
  if (_show_effect == ShowEffect::None)
    Hide();
  else
    PlayHide(_show_effect);
}
void MyPanel::PlayHide(ShowEffect) {
  if (_show) StopTasks();
}
bool MyPanel::OnPressBack() {
  PlayHide();
  return true;
}
void MyPanel::OnClickBelow(const std::string& btn_id) {
  // One button can be exempt, so that a click on it leaves the panel open.
  if (_hide_when_click_below && btn_id != _hide_when_click_below_ignore_btn_id) PlayHide();
}
void MyPanel::StopTasks() {
  if (_task) _task->Stop();
}

void MyPanel::HideByLeaveScene() {
  // Goes over a copy, because Hide erases from the list itself.
  for (const auto& panel : std::vector(_show_panel_list))
    if (panel->_hide_when_leave_scene) panel->Hide();
}

// ---- how it stands to others ----

void MyPanel::ChangeDepth(int value) {
  // The new depth is stored in any case; the manager is told only if it differs and a root exists.
  if (std::exchange(_depth, value) != value && _info) UguiManager::UpdateOrder(*_info);
}
void MyPanel::SetIgnoreHideUi(bool value) {
  if (std::exchange(_ignore_hide_ui, value) != value && _info) UguiManager::UpdateAlpha(*_info);
}
void MyPanel::SetMouseEnabled(bool value) {
  _mouse_enabled = value;
  if (_info) _info->canvas->takesTouches = value;
}
void MyPanel::SetHideAlpha(float value) {
  // A panel that hides nothing keeps the alpha of 0 that Show gave it.
  if (_hide_flag == HideFlag::None) return;
  if (std::exchange(_hide_alpha, value) != value && _info) UguiManager::UpdateAlpha(*_info);
}
void MyPanel::SetSelfAlpha(float value) {
  _self_alpha = value;
  // The tint of the screenshot depends on this alpha, so it has to follow each change.
  if (_background_mode == BackgroundMode::Screenshot) SetBackColor(GetBackScreenColor());
}

// ---- looks ----

void MyPanel::SetBackColor(Color c) {
  if (_back_img) _back_img->color = c;
}
Color MyPanel::GetBackScreenColor() const {
  // White at alpha 0, the full background colour at 1. With the default grey of 0.5, an alpha of
  // 0.5 gives 0.75.
  return Lerp({1, 1, 1, 1}, _background_color.value_or(DEF_SCREEN_SHOT_COLOR), _self_alpha);
}

Routine MyPanel::ChangeAlpha(float a1, float a2, float duration, bool use_real_time, bool self_alpha, bool hide_alpha) {
  const float start = TweenUtils::GetTimeNow(use_real_time);
  while (true) {
    const float rate = TweenUtils::GetRate(start, use_real_time, duration, nullptr), alpha = Lerp(a1, a2, rate);
    if (self_alpha) SetSelfAlpha(alpha);
    if (hide_alpha) SetHideAlpha(alpha);
    // Tested after the setters, so that the final value is written before the routine ends.
    if (rate >= 1) co_return;
    co_yield nullptr;
  }
}

Routine MyPanel::_PlayShowEffect(bool is_show, ShowEffect) {
  if (!_show) co_return;
  if (!is_show) Task::SetLeave([this] { Hide(); });
  OnEffectEndEvent.Raise();
}
Routine MyPanel::_ShowEffect_Alpha(bool is_show) {
  // Showing runs from 0 to 1, hiding from 1 to 0.
  const float from = is_show ? 0.0f : 1.0f;
  co_yield Task::Call(ChangeAlpha(from, 1 - from, SHOW_EFFECT_DURATION, _effect_use_real_time, true, true));
}
Routine MyPanel::_ShowEffect_Slide(bool is_show) {
  // Needs the content to exist already, as _go is used unchecked.
  RectTransform* rect = _go->GetRect();
  // The hidden place lies a sixth of the screen height lower, for example 180 at a height of 1080.
  const Vector2 shown = rect->AnchoredPosition(), hidden = shown - Vector2{0, static_cast<float>(Screen::height / 6)};
  if (is_show) rect->SetAnchoredPosition(hidden);
  co_yield Task::Call(
      TweenUtils::MovePos(rect, is_show ? shown : hidden, SHOW_EFFECT_DURATION, _effect_use_real_time, nullptr));
}

// ---- for the log ----

void MyPanel::CollectResUse(resource::ResUseMap& map) {
  // Panels with local content have no bundle and are left out. Panels of the same class share one
  // entry.
  for (const auto& panel : _show_panel_list)
    if (panel->_bundle) panel->CollectResUse(map.GetOrCreate(Format("MyPanel({0})", panel->ClassName())));
}
void MyPanel::CollectResUse(resource::ResUseInfo& info) const {
  if (_bundle) _bundle->CollectResUse(info);
}

}  // namespace mygui
