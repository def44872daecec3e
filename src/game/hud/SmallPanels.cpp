/*
 * Shows messages over the race and the quality of the connection. ShowTipView picks one of three
 * modals and stores what its button shall do; button, background and Answer all end in OnClick or
 * CommonClickCallback, which close the view. WifiPanelCtrl turns a ping into a level, and
 * WifiAnimeCtrl runs a light around its cells while the network is weak.
 */
#include "hud/SmallPanels.h"

#include "engine/Time.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "hud/HudTools.h"

using namespace engine;
using namespace hud;

// ---- messages ----

void TipViewCtrl::Awake() {
  // Adds a Button where the object has none; an object that is not set yields an empty connection.
  // The inner function copies call, as it outlives Awake.
  auto click = [this](SceneObject* object, auto call) {
    if (!object) return Connection();
    return object->GetOrAddComponent<Button>().onClick.event.Connect(this, [this, call] { (this->*call)(); });
  };
  ok_ = click(btnOk, &TipViewCtrl::OnClick);
  back_ = click(modal3Back, &TipViewCtrl::CommonClickCallback);
}

void TipViewCtrl::ShowTipView(int type, const std::string& msg, UIManager::VoidDelegate onOk) {
  // All off first, so that at most one modal is on. A type outside 1 to 3 shows none, and the test
  // below keeps the index between 0 and 2.
  for (Transform* child : GetTransform().Children()) Show(child, false);
  const Ref<SceneObject> modals[] = {modal1, modal2, modal3};
  const Ref<Text> texts[] = {modal1Text, modal2Text, modal3Text};
  if (type < 1 || type > 3) return;
  Show(modals[type - 1], true);
  Write(texts[type - 1], msg);
  EventSystem::Select(type == 1 ? btnOk.Get() : nullptr);  // the return key presses what one sees, and nothing below
  // By the button itself, so that keys press it, too.
  onOkAct = nullptr;
  if (type == 1 && onOk)
    onOkAct = [this, onOk = std::move(onOk)] {
      // Hidden before the call, not after: a callback that opens the next message in this view
      // would otherwise see it closed at once.
      Show(this, false);
      onOk(btnOk.Get());
    };
}

// The action is moved out before it runs. It may call ShowTipView, which clears onOkAct and so
// would destroy the function while it is running; and a second click cannot run it again.
void TipViewCtrl::OnClick() { onOkAct ? std::exchange(onOkAct, nullptr)() : CommonClickCallback(); }
void TipViewCtrl::CommonClickCallback() { Show(this, false); }
void TipViewCtrl::Answer() {
  if (IsShown(btnOk)) return OnClick();
  if (IsShown(modal3)) CommonClickCallback();
}
void TipViewCtrl::SetMsg(const std::string& msg) { Write(modal1Text, msg); }
void TipViewCtrl::MessageBox(const std::string& msg, std::function<void()> onOK) {
  Show(this, true);
  // Wraps the callback to fit the delegate, whose button argument is not needed. An empty onOK is
  // allowed: the button then just closes the message.
  ShowTipView(1, msg, [onOK = std::move(onOK)](SceneObject*) {
    if (onOK) onOK();
  });
}

// ---- the network ----

void WifiPanelCtrl::SetEnable(bool enable) {
  isShow = enable;
  Show(WifiLevel1, enable);
  Show(WifiLevel2, false);
  Show(WifiLevel3, false);
}

void WifiPanelCtrl::SetPing(int64_t p) {
  constexpr int64_t kGood = 50, kFair = 200;  // milliseconds
  // Without this, the next ping would bring back a display that SetEnable has switched off.
  if (!isShow) return;
  // Both limits belong to the better level: 50 shows the first, 51 and 200 the second.
  Show(WifiLevel1, p <= kGood);
  Show(WifiLevel2, p > kGood && p <= kFair);
  Show(WifiLevel3, false);
}

void WifiAnimeCtrl::Start() {
  if (weakWifi)
    for (int i = 0; i < std::min<int>(weakWifi->GetTransform().ChildCount(), 8); ++i)
      weakWifiCell[static_cast<size_t>(i)] = weakWifi->GetTransform().Child(i)->GetComponent<Image>();
  // Eight cells have seven steps between them: a minAlpha of 0.2 gives 0.8 / 7, about 0.114, and
  // the last cell ends at 0.2. It is worked out once, so a later change of minAlpha has no effect.
  alphaGap = (1 - minAlpha) / 7;
}

void WifiAnimeCtrl::SetWifiStatus(bool weak) {
  isWeak = weak;
  Show(normalWifi, !weak);
  Show(weakWifi, weak);
  Show(wifiPanel, weak);
  // The next weak phase then begins at the first cell again.
  if (!weak) timer = 0, highlightIdx = 0;
}

void WifiAnimeCtrl::Update() {
  if (!isWeak) return;
  if (timer > highlightTime) {
    timer = 0;
    highlightIdx = (highlightIdx + 1) % weakWifiCell.size();
    return;
  }
  // The brightest cell is highlightIdx and the rest fade in order, wrapping at the end: with 3,
  // cell 3 has alpha 1, cell 4 comes next and cell 2 is the faintest.
  for (size_t i = 0; i < weakWifiCell.size(); ++i)
    if (Image* cell = weakWifiCell[(i + highlightIdx) % weakWifiCell.size()])
      cell->color = {1, 1, 1, 1 - static_cast<float>(i) * alphaGap};
  timer += Time::deltaTime;
}

static void DescribeSmallPanels() {
  using T = TipViewCtrl;
  Describe<T>("TipViewCtrl", "Component")
      .Field("modal1", &T::modal1)
      .Field("modal2", &T::modal2)
      .Field("modal3", &T::modal3)
      .Field("modal1Text", &T::modal1Text)
      .Field("modal2Text", &T::modal2Text)
      .Field("modal3Text", &T::modal3Text)
      .Field("btnOk", &T::btnOk)
      .Field("modal3Back", &T::modal3Back)
      .Operation("ShowTipView", &T::ShowTipView)
      .Operation("SetMsg", &T::SetMsg)
      .Operation("MessageBox", &T::MessageBox)
      .Operation("OnClick", &T::OnClick)
      .Operation("CommonClickCallback", &T::CommonClickCallback);
  Describe<WifiPanelCtrl>("WifiPanelCtrl", "Component")
      .Field("WifiLevel1", &WifiPanelCtrl::WifiLevel1)
      .Field("WifiLevel2", &WifiPanelCtrl::WifiLevel2)
      .Field("WifiLevel3", &WifiPanelCtrl::WifiLevel3);
  using W = WifiAnimeCtrl;
  Describe<W>("WifiAnimeCtrl", "Component")
      .Field("normalWifi", &W::normalWifi)
      .Field("weakWifi", &W::weakWifi)
      .Field("wifiPanel", &W::wifiPanel)
      .Field("highlightTime", &W::highlightTime)
      .Field("minAlpha", &W::minAlpha);
  Describe<QevHUD>("QevHUD", "Component")
      .Field("pointer", &QevHUD::pointer)
      .Field("topSpeed", &QevHUD::topSpeed)
      .Field("min_rot", &QevHUD::min_rot)
      .Field("max_rot", &QevHUD::max_rot);
}
static const engine::Description smallPanels(&DescribeSmallPanels);
