// Driving with keys: they do what the controls on the screen do. Which key does what stands in DrivingKeys.def.
#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "engine/Input.h"
#include "engine/Text.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "input/BrixTouchButton.h"
#include "ui/KeyFocus.h"

using namespace engine;

static constexpr const char* KeyOf(std::string_view control) {
#define KEY(name, key) \
  if (control == #name) return key;
#include "hud/DrivingKeys.def"
#undef KEY
  throw std::invalid_argument("No key drives \"" + std::string(control) + "\"");
}

// Of each side, its letter and its arrow.
static constexpr const char* kLeftKeys[] = {KeyOf("Left"), "left"};
static constexpr const char* kRightKeys[] = {KeyOf("Right"), "right"};

// Keys press the buttons of the screen, seen or not: lessons wait for those.
void UIManager::PressByKeys(bool withSteering) {
  using enum TutorialKey;
  struct Key {
    TutorialKey button;
    const char *name, *other;
  };
  static constexpr Key kKeys[] = {
      {Key_LeftButton, kLeftKeys[0], kLeftKeys[1]},
      {Key_RightButton, kRightKeys[0], kRightKeys[1]},
      {Key_DriftButton, KeyOf("Drift")},
      {Key_ToolButton, KeyOf("Item")},
      {Key_ToolDownButton, KeyOf("ItemBackwards")},
      {Key_SpecialButton, KeyOf("SecondStage")},
      {Key_BeginButton, KeyOf("Start")},
  };
  for (const Key& key : kKeys) {
    bool steers = key.button == Key_LeftButton || key.button == Key_RightButton;
    BrixTouchButton* button = steers && !withSteering ? nullptr : GetTutorialButton(key.button);
    if (!button) continue;
    auto either = [&](bool (*is)(std::string_view)) { return is(key.name) || (key.other && is(key.other)); };
    if (!run.isInPause && either(&Input::GetKeyDown)) button->OnPointerDown(), KeyFocus::ExpectKeys();
    if (button->IsOnTouch() && !either(&Input::GetKey)) button->OnPointerUp();
  }
}

// What keys do that press no button.
struct Action {
  const char* name;
  void (UIManager::*down)();
  void (UIManager::*up)();
};
using U = UIManager;
static constexpr Action kActions[] = {
    {KeyOf("Brake"), &U::onBrakeDown, &U::onBrakeUp},
    {KeyOf("ItemForwards"), &U::OnDragUpSkill, nullptr},
    {KeyOf("LookBack"), &U::OnClickLookBack, &U::OnClickLookUp},
    {KeyOf("RoleSkill"), &U::OnRoleSkillBtnDown, &U::onRoleSkillBtnUp},
    {KeyOf("Respawn"), &U::OnReset, nullptr},
#ifdef RONDEL_DEBUG_KEYS
    {"comma", &U::EnterBulletTime, nullptr},
    {"period", &U::LeaveBulletTime, nullptr},
#endif
};

// In a pause the keys belong to its menu: one that is still held drives no further.
void UIManager::ReleaseKeys() {
  using enum TutorialKey;
  for (const Action& key : kActions)
    if (key.up && (Input::GetKey(key.name) || Input::GetKeyUp(key.name))) (this->*key.up)();
  for (TutorialKey key : {Key_LeftButton, Key_RightButton, Key_DriftButton, Key_ToolButton, Key_ToolDownButton,
                          Key_SpecialButton, Key_BeginButton})
    if (BrixTouchButton* button = GetTutorialButton(key); button && button->IsOnTouch()) button->OnPointerUp();
  if (std::exchange(run.keysSteer, false)) joy_stick = {}, SteerByStick();
}

void UIManager::UpdateEditorControl() {
  bool onPads = run.hud_type == CtrlType_LeftRight && !IsInTutourial;
  PressByKeys(!onPads);
  if (!onPads) {
    auto held = [](const auto& keys) { return std::any_of(std::begin(keys), std::end(keys), &Input::GetKey); };
    float x = static_cast<float>(held(kRightKeys) - held(kLeftKeys));
    if (x == 0) x = Input::GetAxis("Horizontal");  // a game pad
    // Without a key, the wheel belongs to the stick and the mouse. The frame after a key was let go sets it straight.
    if (x != 0 || run.keysSteer) joy_stick = {x, Input::GetAxis("Vertical")}, SteerByStick();
    run.keysSteer = x != 0;
  }
  for (const Action& key : kActions) {
    if (key.down && !run.isInPause && Input::GetKeyDown(key.name))
      (this->*key.down)();
    else if (key.up && Input::GetKeyUp(key.name))
      (this->*key.up)();
  }
#ifdef RONDEL_DEBUG_KEYS
  if (Input::GetKeyDown("t")) OnShowRankSwitchScene("GameResult");
#endif
  if (onPads) {
    auto follow = [](bool& side, const auto& keys) {
      for (const char* key : keys)
        if (Input::GetKeyDown(key) || Input::GetKeyUp(key)) side = Input::GetKey(key);
    };
    bool left = run.isLeftCtrlDown, right = run.isRightCtrlDown;
    follow(left, kLeftKeys);
    follow(right, kRightKeys);
    TouchPads(left, right);
  }
}

namespace {

// On a text, which becomes the key that drives a control.
class DrivingKey : public Component {
 public:
  std::string control;
  void Awake() override {
    std::string key = KeyOf(control);
    for (char& letter : key) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    if (auto* text = GetComponent<Text>()) text->SetText(key);
  }
};

}  // namespace

static const Description drivingKey([] {
  Describe<DrivingKey>("DrivingKey", "Component").Field("control", &DrivingKey::control);
});
