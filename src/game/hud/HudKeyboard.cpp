// Driving with keys: they do what the controls on the screen do. Which key does what stands in DrivingKeys.def.
#include <cctype>
#include <stdexcept>

#include "engine/Input.h"
#include "engine/Text.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "input/BrixTouchButton.h"
#include "ui/KeyFocus.h"

using namespace engine;

struct DrivingKeys {
  const char *key, *other, *button;
  bool Any(bool (*is)(std::string_view)) const { return is(key) || is(other); }
};

static constexpr DrivingKeys KeysOf(std::string_view control) {
#define KEY(name, key, other, button) \
  if (control == #name) return {key, other, button};
#include "hud/DrivingKeys.def"
#undef KEY
  throw std::invalid_argument("No key drives \"" + std::string(control) + "\"");
}

static constexpr DrivingKeys kLeftKeys = KeysOf("Left"), kRightKeys = KeysOf("Right");

// Keys press the buttons of the screen, seen or not: lessons wait for those. So does a gamepad's stick.
void UIManager::PressByKeys(bool withSteering) {
  using enum TutorialKey;
  struct Key {
    TutorialKey button;
    DrivingKeys keys;
  };
  static constexpr Key kKeys[] = {
      {Key_LeftButton, kLeftKeys},
      {Key_RightButton, kRightKeys},
      {Key_DriftButton, KeysOf("Drift")},
      {Key_ToolButton, KeysOf("Item")},
      {Key_ToolDownButton, KeysOf("ItemBackwards")},
      {Key_SpecialButton, KeysOf("SecondStage")},
      {Key_BeginButton, KeysOf("Start")},
  };
  constexpr float kPressed = 0.5f;
  const float stick = Input::GetAxis("Horizontal");
  for (const Key& key : kKeys) {
    const int side = (key.button == Key_RightButton) - (key.button == Key_LeftButton);
    BrixTouchButton* button = side != 0 && !withSteering ? nullptr : GetTutorialButton(key.button);
    if (!button) continue;
    const bool leans = stick * static_cast<float>(side) > kPressed, isHeld = leans || key.keys.Any(&Input::GetKey);
    if (!run.isInPause && (key.keys.Any(&Input::GetKeyDown) || (leans && !run.heldByKeys.contains(key.button)))) {
      button->OnPointerDown();
      run.heldByKeys.insert(key.button);
      KeyFocus::ExpectKeys();
    }
    // Scripts and content press buttons, too: those stay down until they let go.
    if (!isHeld && run.heldByKeys.erase(key.button) && button->IsOnTouch()) button->OnPointerUp();
  }
}

// What keys do that press no button.
struct Action {
  DrivingKeys keys;
  void (UIManager::*down)();
  void (UIManager::*up)();
};
using U = UIManager;
static constexpr Action kActions[] = {
    {KeysOf("Brake"), &U::onBrakeDown, &U::onBrakeUp},
    {KeysOf("ItemForwards"), &U::OnDragUpSkill, nullptr},
    {KeysOf("LookBack"), &U::OnClickLookBack, &U::OnClickLookUp},
    {KeysOf("RoleSkill"), &U::OnRoleSkillBtnDown, &U::onRoleSkillBtnUp},
    {KeysOf("Respawn"), &U::OnReset, nullptr},
#ifdef RONDEL_DEBUG_KEYS
    {{"comma", "comma"}, &U::EnterBulletTime, nullptr},
    {{"period", "period"}, &U::LeaveBulletTime, nullptr},
#endif
};

// In a pause the keys belong to its menu: one that is still held drives no further.
void UIManager::ReleaseKeys() {
  using enum TutorialKey;
  auto drove = [](const DrivingKeys& keys) { return keys.Any(&Input::GetKey) || keys.Any(&Input::GetKeyUp); };
  for (const Action& key : kActions)
    if (key.up && drove(key.keys)) (this->*key.up)();
  TouchPads(run.isLeftCtrlDown && !drove(kLeftKeys), run.isRightCtrlDown && !drove(kRightKeys));
  for (TutorialKey key : {Key_LeftButton, Key_RightButton, Key_DriftButton, Key_ToolButton, Key_ToolDownButton,
                          Key_SpecialButton, Key_BeginButton})
    if (BrixTouchButton* button = GetTutorialButton(key); button && button->IsOnTouch()) button->OnPointerUp();
  run.heldByKeys.clear();
  if (std::exchange(run.keysSteer, false)) joy_stick = {}, SteerByStick();
}

void UIManager::DriveByKeys() {
  bool onPads = run.hud_type == CtrlType_LeftRight && !IsInTutourial;
  PressByKeys(!onPads);
  const bool left = kLeftKeys.Any(&Input::GetKey), right = kRightKeys.Any(&Input::GetKey);
  // On two pads the keys stand for those, below.
  if (!onPads || (!left && !right)) {
    auto x = static_cast<float>(right - left);
    if (x == 0) x = Input::GetAxis("Horizontal");  // a game pad
    // Without a key, the wheel belongs to the stick and the mouse. The frame after a key was let go sets it straight.
    if (x != 0 || run.keysSteer) joy_stick = {x, Input::GetAxis("Vertical")}, SteerByStick();
    run.keysSteer = x != 0;
  }
  for (const Action& key : kActions) {
    if (key.down && !run.isInPause && key.keys.Any(&Input::GetKeyDown))
      (this->*key.down)();
    else if (key.up && key.keys.Any(&Input::GetKeyUp))
      (this->*key.up)();
  }
#ifdef RONDEL_DEBUG_KEYS
  if (Input::GetKeyDown("t")) OnShowRankSwitchScene("GameResult");
#endif
  if (onPads) {
    const bool resumes = !run.keysDrive;  // a key that is still held after a pause steers again
    auto follow = [resumes](bool& side, const DrivingKeys& keys) {
      for (const char* key : {keys.key, keys.other})
        if (Input::GetKeyDown(key) || Input::GetKeyUp(key) || (resumes && Input::GetKey(key)))
          side = Input::GetKey(key);
    };
    bool onLeft = run.isLeftCtrlDown, onRight = run.isRightCtrlDown;
    follow(onLeft, kLeftKeys);
    follow(onRight, kRightKeys);
    TouchPads(onLeft, onRight);
  }
}

namespace {

// On a text, which becomes the key that drives a control, or the button of the gamepad that the player holds.
class DrivingKey : public Component {
 public:
  std::string control;
  void Awake() override {
    keys_ = KeysOf(control);
    Show();
  }
  void Update() override {
    if (isOnPad_ != Input::IsOnPad()) Show();
  }

 private:
  void Show() {
    isOnPad_ = Input::IsOnPad();
    std::string name = isOnPad_ ? keys_.button : keys_.key;
    if (name == "return")
      name = "↵";
    else if (name == "escape")
      name = "Esc";
    else if (!isOnPad_)
      name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    if (auto* text = GetComponent<Text>()) text->SetText(name);
  }
  DrivingKeys keys_{};
  bool isOnPad_ = false;
};

}  // namespace

static const Description drivingKey([] {
  Describe<DrivingKey>("DrivingKey", "Component").Field("control", &DrivingKey::control);
});
