// Touch controls under real fingers.
#include "../CanvasTest.h"
#include "app/Types.h"
#include "engine/Collider.h"
#include "input/BrixTouchButton.h"
#include "input/BrixTouchInput.h"
#include "input/BrixTouchJoystick.h"
#include "input/BrixTouchPads.h"

using namespace engine;

namespace {

using Words = std::vector<std::string>;

// Add makes a control on an inactive object, the test sets its fields, and Show wakes it and runs
// a frame. From then on Finger feeds one touch state per frame and returns the events that this
// frame raised. Places are measured from the middle of the screen.
class TouchTest : public CanvasTest {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }

  template <class T>
  T* Add(const char* name, Vector2 place, Vector2 size) {
    auto* object = SceneObject::Create(name, &canvas->GetTransform(), true);
    // While the object is inactive the control does not start, so it meets the fields as the test
    // has set them by the time Show activates it.
    object->SetActive(false);
    object->GetRect()->SetSizeDelta(size);
    object->GetRect()->SetAnchoredPosition(place);
    object->AddComponent<Image>();
    return object->AddComponent<T>();
  }
  BrixTouchJoystick* AddStick(const char* name = "stick") {
    // The stick is 200 wide with its middle at (-400, 0), so it goes 100 to each side. A finger at
    // x = -350 therefore pushes it half of the way.
    auto* stick = Add<BrixTouchJoystick>(name, {-400, 0}, {200, 200});
    stick->thumb = SceneObject::Create("thumb", &stick->GetTransform(), true)->GetRect();
    Hear(*stick);
    return stick;
  }
  void Hear(TwoAxisControl& control) {
    // Makes a listener that appends its word to the list. The order of words in heard is thus the
    // order in which the events were raised.
    auto note = [this](const char* word) { return [this, word] { heard.push_back(word); }; };
    control.onTouchStart.event.Add(note("touch"));
    control.onTouchUp.event.Add(note("lift"));
    control.onMoveStart.event.Add(note("start"));
    control.onMoveEnd.event.Add(note("end"));
    control.OnDownRight.event.Add(note("right"));
    control.OnPressRight.event.Add(note("right on"));
    // The value is kept beside the word. It stays until the next move event, so after a frame
    // without one it still holds the older value.
    control.onMove.event.Add([this](Vector2 value) { heard.push_back("move"), moved = value; });
  }
  void Show(Component* control) {
    control->Owner().SetActive(true);
    frame::Run(0.01f);
  }
  // Fingers by their distance from the middle of the screen.
  Words Finger(bool down, Vector2 place, int id = 0) {
    // Cleared before the frame, so the result holds just what this one touch state caused.
    heard.clear();
    Input::SetFinger(id, down, Screen::Size() * 0.5f + place);
    frame::Run(0.01f);
    return heard;
  }

  Words heard;
  Vector2 moved;
};

TEST_F(TouchTest, AFollowingCameraStaysBeforeWalls) {
  auto* eye = SceneObject::Create("eye");
  auto* target = SceneObject::Create("target");
  auto addWall = [](float z) {
    auto* wall = SceneObject::Create("wall")->AddComponent<BoxCollider>();
    wall->size = {20, 20, 2};
    wall->GetTransform().SetPosition({0, 0, z});
    return wall;
  };
  // The walls are 2 thick. This one reaches from z = -1 to 1 and encloses the target, so it must
  // not stop the camera. The disabled one at -3 must not count either.
  addWall(0);  // around the target
  addWall(-3)->SetEnabled(false);
  addWall(-6);
  auto* stick = AddStick();
  stick->enableCamera = stick->enableWallDetection = true;
  stick->autoLinkTagCam = false;
  stick->cameraMode = BrixTouchBase::SmoothFollow;
  stick->cameraTransform = &eye->GetTransform();
  stick->cameraLookAt = &target->GetTransform();
  Show(stick);
  // The wall at -6 reaches from -7 to -5, and the camera stops at the face that looks towards the
  // target.
  EXPECT_NEAR(eye->GetTransform().Position().z, -5, 0.01f);
}

TEST_F(TouchTest, WhatBeginsHiddenIsNotDrawn) {
  auto* button = Add<BrixTouchButton>("button", {-200, 0}, {100, 100});
  auto* pad = Add<BrixTouchTouchPad>("pad", {200, 0}, {100, 100});
  for (BrixTouchBase* control : std::initializer_list<BrixTouchBase*>{button, pad}) {
    // Hidden before the first activation, so starting up must not switch the picture on again. The
    // button hides by disabling its image, the pad by an alpha of 0.
    control->SetIsVisible(false);
    Show(control);
  }
  EXPECT_FALSE(button->GetComponent<Image>()->Enabled());
  EXPECT_EQ(pad->GetComponent<Image>()->color.a, 0);
  pad->SetIsVisible(true);
  EXPECT_EQ(pad->GetComponent<Image>()->color.a, 1);
}

TEST_F(TouchTest, AStickSteersAsFarAsItIsPushed) {
  BrixTouchJoystick* stick = AddStick();
  Show(stick);
  EXPECT_EQ(Finger(true, {-400, 0}), Words{"touch"});
  // Half of the way, less the dead zone; directions begin at half of the value.
  EXPECT_EQ(Finger(true, {-350, 0}), (Words{"start", "move"}));
  // The push is 0.5 and the dead zone 0.1. What is left is stretched to the full range: (0.5 -
  // 0.1) / (1 - 0.1) = 0.44. That is below one half, so no direction has been told yet.
  EXPECT_NEAR(moved.x, 0.4f / 0.9f, 1e-5f);
  // The finger is 300 from the middle, three times as far as the stick goes, and the value is held
  // at 1.
  EXPECT_EQ(Finger(true, {-100, 0}), (Words{"move", "right"})) << "farther than the stick goes";
  EXPECT_FLOAT_EQ(moved.x, 1);
  // A direction holds until the stick is back in the middle.
  EXPECT_EQ(Finger(true, {-370, 0}), (Words{"move", "right on"}));
  // 5 of 100 is a push of 0.05, below the dead zone of 0.1, so the movement ends although the
  // finger is still down.
  EXPECT_EQ(Finger(true, {-395, 0}), (Words{"end"})) << "inside the dead zone";
  // Pushes the stick out again, so that the release has a movement to end.
  Finger(true, {-300, 0});
  EXPECT_EQ(Finger(false, {-300, 0}), (Words{"end", "lift"})) << "the release is told once";
  EXPECT_EQ(stick->axisX.axisValue, 0);
}

TEST_F(TouchTest, KeysDriveAStickThatIsOutOfSight) {
  BrixTouchJoystick* stick = AddStick();
  stick->allowSimulationStandalone = true;
  // The picture is off, yet a key must still drive the axis, and at once to its full value.
  stick->visibleOnStandalone = false;
  stick->backGroundImage = stick->GetComponent<Image>();
  Show(stick);
  EXPECT_FALSE(stick->backGroundImage->Enabled());
  Input::SetKey("right", true);
  frame::Run(0.01f);
  EXPECT_EQ(stick->axisX.axisValue, 1);
  // Key states belong to Input and not to the fixture, so a key left down would reach the tests
  // after this one.
  Input::SetKey("right", false);
}

TEST_F(TouchTest, AStickOnAQuarterCircleRestsInItsMiddle) {
  BrixTouchJoystick* stick = AddStick();
  stick->isCircleMove = true;
  Show(stick);
  // The value has to be 0 before the first touch as well as after the release below, not only in
  // between.
  EXPECT_EQ(stick->axisX.axisValue, 0) << "nobody has touched it";
  Finger(true, {-400, 0});
  // Places count from the middle of the screen, so minus half of its height is the lowest row.
  // There the horizontal axis has its full value.
  Finger(true, {-300, -Screen::Size().y / 2});
  EXPECT_EQ(stick->axisX.axisValue, 1) << "along the lower edge";
  Finger(false, {-300, 0});
  EXPECT_EQ(stick->axisX.axisValue, 0);
}

// Each setting here leaves a divisor at zero or a part missing. The axes must then give 0 or go on
// working, and not pass on an infinite or undefined number.
TEST_F(TouchTest, SettingsThatDivideByNothingSteerNowhere) {
  BrixTouchJoystick* stick = AddStick();
  stick->thumb = nullptr;
  stick->axisX.isEnertia = true;  // without a measure of it
  // The stretch after the dead zone divides by 1 - deadValue, which is 0 here. The vertical axis
  // has to stay at 0 although the finger goes 100 upwards.
  stick->axisY.deadValue = 1;
  Show(stick);
  Finger(true, {-400, 0});
  Finger(true, {-300, 100});
  // The push is diagonal, so the horizontal part need not reach 1. The bound only asks that this
  // axis still steers.
  EXPECT_GT(moved.x, 0.5f);
  EXPECT_EQ(moved.y, 0);
  // From here on the radius is the user's own, and none has been set.
  stick->radiusBase = BrixTouchJoystick::RadiusBase::UserDefined;
  Finger(true, {-350, 0});
  EXPECT_EQ(stick->axisX.axisValue, 0);
}

TEST_F(TouchTest, ASecondFingerTakesTheStickOver) {
  BrixTouchJoystick* stick = AddStick();
  Show(stick);
  Finger(true, {-400, 0});
  // The second finger lands 10 from the middle, a push of 0.1 that does not get past the dead
  // zone. The axis therefore reads 0 until this finger moves on.
  EXPECT_EQ(Finger(true, {-390, 0}, 1), Words{"touch"});
  Finger(true, {-200, 0});
  EXPECT_EQ(stick->axisX.axisValue, 0) << "the first finger steers no more";
  Finger(true, {-200, 0}, 1);
  EXPECT_EQ(stick->axisX.axisValue, 1);
  // Lifting the finger that lost the stick must not let go of it; it rests only once the second
  // finger leaves.
  Finger(false, {-200, 0});
  EXPECT_EQ(stick->axisX.axisValue, 1);
  Finger(false, {-200, 0}, 1);
  EXPECT_EQ(stick->axisX.axisValue, 0);
}

TEST_F(TouchTest, AStickComesToTheFingerUnlessAButtonIsThere) {
  BrixTouchJoystick* stick = AddStick();
  // A dynamic stick is out of sight until a finger lands in its area, and it then takes the place
  // of that finger as its middle.
  stick->joystickType = BrixTouchJoystick::Dynamic;
  stick->joystickArea = BrixTouchJoystick::JoystickArea::Left;
  stick->backGroundImage = stick->GetComponent<Image>();
  stick->SetAnchor(BrixTouchBase::BottomLeft);
  // The button lies in the left half, inside the stick's own area, so the area alone would allow
  // the first touch below.
  auto* button = Add<BrixTouchButton>("button", {-400, 200}, {100, 100});
  Show(stick);
  Show(button);
  EXPECT_FALSE(stick->IsVisible());
  Finger(true, {-400, 200});
  EXPECT_FALSE(stick->IsVisible()) << "a button lies there";
  Finger(false, {-400, 200});
  Finger(true, {200, 0});
  EXPECT_FALSE(stick->IsVisible()) << "not its half";
  Finger(false, {200, 0});
  Finger(true, {-200, -100});
  EXPECT_TRUE(stick->IsVisible());
  Finger(true, {-150, -100});
  // The stick came up at (-200, -100). The finger is now 100 to the right of that, which is the
  // full way.
  Finger(true, {-100, -100});
  EXPECT_EQ(stick->axisX.axisValue, 1);
  Finger(false, {-100, -100});
  // The stick does not vanish in the frame of the release, so one more is run before looking.
  frame::Run(0.01f);
  EXPECT_FALSE(stick->IsVisible());
  EXPECT_EQ(stick->axisX.axisValue, 0);
}

TEST_F(TouchTest, AStickThatComesFromItsRestLiesStraightUnderTheFinger) {
  BrixTouchJoystick* stick = AddStick();
  stick->joystickType = BrixTouchJoystick::Dynamic;
  stick->isAlwaysShowJoystick = stick->isNoOffsetThumb = true;
  // With the pivot in the lower left corner, the position of the stick is not its middle. Placing
  // it under the finger has to allow for that, or the first touch would already steer.
  stick->GetTransform().AsRect()->SetPivot({0, 0});
  stick->staticPositionX = -400;
  Show(stick);
  Finger(true, {-340, 0});
  EXPECT_TRUE(stick->IsVisible());
  EXPECT_EQ(stick->axisX.axisValue, 0);
  // This is 60 from where the finger came down, a push of 0.6. Past the dead zone that gives 0.5 /
  // 0.9 = 0.56, just over the bound.
  Finger(true, {-280, 0});
  EXPECT_GT(stick->axisX.axisValue, 0.5f);
}

TEST_F(TouchTest, AStickThatIsPlacedByItsCornerRestsInItsMiddle) {
  BrixTouchJoystick* stick = AddStick();
  // The corner now lies at (-400, 0), so the stick covers -400 to -200 across and 0 to 200
  // upwards. Its middle is (-300, 100), where the finger is put first.
  stick->GetTransform().AsRect()->SetPivot({0, 0});
  stick->isNoOffsetThumb = true;
  Show(stick);
  Finger(true, {-300, 100});
  EXPECT_EQ(stick->axisX.axisValue, 0);
  Finger(true, {-200, 100});
  EXPECT_EQ(stick->axisX.axisValue, 1);
}

TEST_F(TouchTest, AButtonTellsOfEveryTapAndOfEachFrameItIsHeld) {
  auto* button = Add<BrixTouchButton>("button", {0, 0}, {100, 100});
  auto note = [this](const char* word) { return [this, word] { heard.push_back(word); }; };
  button->onDown.event.Add(note("down"));
  button->onUp.event.Add(note("up"));
  button->onPressed.event.Add(note("held"));
  Show(button);
  // The frame of the press already counts as held, so both words come in it. The next frame brings
  // the held event alone.
  EXPECT_EQ(Finger(true, {}), (Words{"down", "held"}));
  EXPECT_EQ(Finger(true, {}), Words{"held"});
  EXPECT_TRUE(button->IsOnTouch());
  // The button ends 50 from its middle. At 200 the finger is still down but off the button, which
  // counts as a release, and no held event follows in that frame.
  EXPECT_EQ(Finger(true, {200, 0}), Words{"up"}) << "the finger slid off";
  Finger(false, {200, 0});

  // By code: also when no finger may, and only what code pressed is released by code.
  Finger(true, {});
  heard.clear();
  button->OnPointerUp();
  button->OnPointerDown();
  // A finger holds the button at this point, so neither call from code may change anything: the
  // release is not code's to make, and the button is down already.
  EXPECT_EQ(heard, Words{});
  // Switching the button off drops the touch without an up event. Presses from code go on working,
  // as the end of the test shows.
  button->SetIsActivated(false);
  EXPECT_FALSE(button->IsOnTouch());
  EXPECT_EQ(heard, Words{}) << "nobody let go of it";
  Finger(false, {});
  heard.clear();
  button->OnPointerDown();
  button->OnPointerUp();
  EXPECT_EQ(heard, (Words{"down", "up"}));
}

TEST_F(TouchTest, APadTellsHowFarTheFingerWentInEachFrame) {
  auto* pad = Add<BrixTouchTouchPad>("pad", {0, 0}, {600, 400});
  Hear(*pad);
  Show(pad);
  EXPECT_EQ(Finger(true, {}), Words{"touch"});
  // A pad reports the way since the last frame and not the distance from its middle: from 0 to 12
  // gives 12. The same place in the next frame is no movement and ends it.
  EXPECT_EQ(Finger(true, {12, 0}), (Words{"start", "move", "right"}));
  EXPECT_EQ(moved, (Vector2{12, 0}));
  EXPECT_NEAR(pad->lastTouchWorldPosition.x, Screen::Size().x / 2 + 12, 0.01f);
  EXPECT_EQ(Finger(true, {12, 0}), Words{"end"}) << "the finger rests";
  pad->isDPI = true;
  // With isDPI the way is scaled to 100 dots an inch: 12 * 100 / 240 = 5. At 0 dpi that division
  // is impossible, and the 6 pixels are passed on as they are.
  Screen::dpi = 240;
  Finger(true, {24, 0});
  EXPECT_EQ(moved, (Vector2{5, 0}));
  Screen::dpi = 0;
  Finger(true, {30, 0});
  EXPECT_EQ(moved, (Vector2{6, 0})) << "a screen that does not say how large it is";
  Screen::dpi = 400;
  // The pad is 600 wide and so ends 300 from its middle. Leaving it counts as a lift, and the
  // remembered place goes back to zero.
  EXPECT_EQ(Finger(true, {400, 0}).back(), "lift") << "out of the pad";
  EXPECT_EQ(pad->lastTouchWorldPosition, Vector3{});
}

TEST_F(TouchTest, ADirectionPadHasFourOrEightWays) {
  auto* pad = Add<BrixTouchDPad>("cross", {-150, -150}, {300, 300});
  // The pivot is the lower left corner and lies at (-150, -150), so the middle of this pad of 300
  // by 300 is the middle of the screen.
  pad->GetTransform().AsRect()->SetPivot({0, 0});
  Show(pad);
  // A place, then the axes expected with Two_Axis and with Four_Axis. In a corner such as (-120,
  // 80) the first gives nothing and the second gives both directions. At 50 from the middle the
  // pad still rests, at 60 it steers.
  struct {
    Vector2 place, four, eight;
  } cases[] = {{{-120, 0}, {-1, 0}, {-1, 0}},
               {{-120, 80}, {0, 0}, {-1, 1}},
               {{0, 0}, {0, 0}, {0, 0}},
               {{-50, 0}, {0, 0}, {0, 0}},
               {{10, -60}, {0, -1}, {0, -1}}};
  for (auto& [place, four, eight] : cases) {
    for (bool all : {false, true}) {
      pad->dPadAxisCount = all ? BrixTouchBase::Four_Axis : BrixTouchBase::Two_Axis;
      Finger(true, place);
      EXPECT_EQ((Vector2{pad->axisX.axisValue, pad->axisY.axisValue}), all ? eight : four) << place.x << ' ' << place.y;
      // Lifted after each case, so that the next one begins as a new touch.
      Finger(false, place);
    }
  }
  pad->enableKeySimulation = true;
  Input::SetKey("left", true);
  frame::Run(0.01f);
  EXPECT_EQ(pad->axisX.axisValue, -1);
  // The key is still down here, so it is the hiding alone that brings the axis back to 0.
  pad->SetIsVisible(false);
  frame::Run(0.01f);
  EXPECT_EQ(pad->axisX.axisValue, 0) << "keys move only a pad that one sees";
  Input::SetKey("left", false);
}

TEST_F(TouchTest, AControlComesBackAsItWasMade) {
  auto* button = Add<BrixTouchButton>("button", {0, 0}, {200, 100});
  Show(button);
  button->SetIsActivated(false);
  button->SetIsVisible(false);
  // Going inactive and back switches the control on again but leaves it hidden. The two states are
  // thus kept in different ways.
  button->Owner().SetActive(false);
  Show(button);
  EXPECT_TRUE(button->IsActivated());
  EXPECT_FALSE(button->IsVisible()) << "that it was hidden is remembered";
  button->SetAnchor(BrixTouchBase::TopRight);
  button->SetAnchorOffet({20, 10});
  EXPECT_EQ(button->GetTransform().AsRect()->AnchorMin(), (Vector2{1, 1}));
  // The offset is counted from the screen's corner to the edge of the button, while the position
  // is that of its middle. Half of 200 by 100 is added: 20 + 100 = 120 and 10 + 50 = 60, both
  // negative because they lead away from the upper right corner.
  EXPECT_EQ(button->GetTransform().AsRect()->AnchoredPosition(), (Vector2{-120, -60}));
}

TEST_F(TouchTest, ALayoutThatSetsSomeOfAnAxisKeepsTheRest) {
  auto* pad = Add<BrixTouchTouchPad>("pad", {}, {100, 100});
  auto part = std::make_shared<Map>();
  // The map names a single field. Writing it must change the axis in place, since an axis built
  // anew from the map would lose its name and speed.
  part->Set("deadValue", 0.3f);
  SetField(Value(static_cast<Object*>(pad)), "axisY", part);
  EXPECT_EQ(pad->axisY.deadValue, 0.3f);
  EXPECT_EQ(pad->axisY.name, "Vertical");
  EXPECT_EQ(pad->axisY.speed, 1);
}

TEST_F(TouchTest, TheNextRacesStickHasItsAxes) {
  BrixTouchJoystick* first = AddStick();
  Show(first);
  ASSERT_EQ(BrixTouchInput::FindAxis("Horizontal"), &first->axisX);
  // Hidden by its own switch it never leaves the list, and the list must not keep a control that is gone.
  first->SetEnabled(false);
  DestroyNow(&first->Owner());
  EXPECT_EQ(BrixTouchInput::FindAxis("Horizontal"), nullptr);
  BrixTouchJoystick* second = AddStick();
  Show(second);
  EXPECT_EQ(BrixTouchInput::FindAxis("Horizontal"), &second->axisX);
  // Calls the method by its name, with arguments as plain values, and must reach the axis of the
  // second stick rather than that of the destroyed one.
  Call(Value(static_cast<Object*>(&BrixTouchInput::Instance())), "SetAxisDeadValue",
       std::vector<Value>{Value("Horizontal"), Value(0.5f)});
  EXPECT_EQ(second->axisX.deadValue, 0.5f);
  // The next one comes in the frame in which this one is to end.
  Destroy(&second->Owner());
  // Destroy waits for the end of the frame, so the second and third stick are alive together for a
  // while and share the axis name. When the second one leaves, it must not take the third one's
  // entries with it.
  BrixTouchJoystick* third = AddStick();
  Show(third);
  EXPECT_EQ(BrixTouchInput::FindAxis("Horizontal"), &third->axisX);
  EXPECT_EQ(BrixTouchInput::FindControl(third->Name()), third);
}

TEST_F(TouchTest, AnAxisOfOnesOwnIsKnownUntilItLeaves) {
  BrixTouchAxis own("Throttle");
  // The list refers to this very axis and not to a copy, as the speed set by name arrives in it.
  // It therefore has to be taken out again before the local variable ends.
  BrixTouchInput::Instance().RegisterAxis(own);
  BrixTouchInput::SetAxisSpeed("Throttle", 3);
  EXPECT_EQ(own.speed, 3);
  // The sensitivity that is read back is the same number as the speed.
  EXPECT_EQ(BrixTouchInput::GetAxisSensitivity("Throttle"), 3);
  BrixTouchInput::Instance().UnRegisterAxis(own);
  EXPECT_EQ(BrixTouchInput::FindAxis("Throttle"), nullptr);
}

}  // namespace
