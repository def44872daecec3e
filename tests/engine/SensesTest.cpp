/*
 * Checks what a user touches, sees and hears: pointer and key input, the layout of rectangles and
 * texts, tweens, sounds, particles and the reading of media files. For touches, Box builds a
 * picture with a Listener, Finger sets the state of the touch and runs frames, and Take returns
 * what the listeners have written into the global list heard since the last call. Events are sent
 * only while a frame runs, so changes of input made before it pile up and have to be worked off in
 * order. The tests of files at the end use no canvas and feed good and broken bytes to the same
 * readers.
 */
#include "../CanvasTest.h"
#include "engine/Bundle.h"
#include "engine/Console.h"
#include "engine/PackedSound.h"
#include "engine/Particles.h"
#include "engine/Rooms.h"
#include "engine/Sound.h"
#include "engine/Widgets.h"

using namespace engine;

namespace {

std::vector<std::string> heard;

class Listener : public Component, public UiListener {
 public:
  UiEventMask mask = 0;
  UiEventMask ListensTo() const override { return mask; }
  void OnUiEvent(UiEventKind kind, PointerEvent& event) override {
    // The kind is used as an index, so the words have to stand in the order of UiEventKind. A star
    // marks events that come while the pointer is dragging.
    static const char* names[] = {"enter", "exit", "down", "up", "click", "potential", "begin", "drag", "end", "drop"};
    heard.push_back(Owner().name + "." + names[static_cast<int>(kind)] + (event.dragging ? "*" : ""));
  }
};

// Makes a pointer its own as soon as it comes.
class Taker : public Listener {
 public:
  // Writes the event down first, then claims press and drag on entering, so that what follows goes
  // to this object even if the finger went down elsewhere.
  void OnUiEvent(UiEventKind kind, PointerEvent& event) override {
    Listener::OnUiEvent(kind, event);
    if (kind == UiEventKind::Enter) event.pressTarget = event.dragTarget = &Owner();
  }
};

class SensesTest : public CanvasTest {
 protected:
  void SetUp() override {
    heard.clear();
    RegisterEngineTypes();
    CanvasTest::SetUp();
    for (int i = 0; i < 4; ++i) frame::Run(0.1f);  // the taps of the test before are no part of a double tap
  }
  // The place is the distance from the middle of the parent. Each box has an Image and so lies in
  // the way of a finger; with a mask of 0 it has no listener, and what hits it goes to a parent
  // that listens.
  SceneObject* Box(const char* name, SceneObject* parent, Rect area, UiEventMask mask) {
    auto* object = SceneObject::Create(name, &parent->GetTransform(), true);
    object->GetRect()->SetSizeDelta({area.width, area.height});
    object->GetRect()->SetAnchoredPosition({area.x, area.y});
    object->AddComponent<Image>();
    if (mask) object->AddComponent<Listener>()->mask = mask;
    return object;
  }
  // Sets the finger at a distance from the middle of the screen, then runs frames of 0.01 s.
  // Without a frame nothing would be sent.
  void Finger(bool down, Vector2 fromMiddle, int frames = 1) {
    Input::SetFinger(0, down, Screen::Size() * 0.5f + fromMiddle);
    for (int i = 0; i < frames; ++i) frame::Run(0.01f);
  }
  std::vector<std::string> Take() { return std::exchange(heard, {}); }
};

using K = UiEventKind;
using Words = std::vector<std::string>;
// The kind logged as "potential" is in neither mask, so it does not turn up in the expected lists.
constexpr UiEventMask kPress = MaskOf(K::Enter, K::Exit, K::Down, K::Up, K::Click, K::Drop),
                      kDrag = MaskOf(K::BeginDrag, K::Drag, K::EndDrag);

TEST_F(SensesTest, ATouchIsEnterDownUpClickExit) {
  // The button reaches from -100 to 100 and its label from -50 to 50. The touch begins on the
  // label and ends on the bare button, which is one and the same target: no exit, no second enter,
  // and still a click.
  SceneObject* button = Box("button", canvas, {0, 0, 200, 100}, kPress);
  Box("label", button, {0, 0, 100, 50}, 0);
  Finger(true, {10, 0});
  EXPECT_EQ(Take(), (Words{"button.enter", "button.down"}));
  Finger(true, {80, 0});  // from the label to the button itself
  EXPECT_EQ(Take(), Words{});
  Finger(false, {80, 0});
  EXPECT_EQ(Take(), (Words{"button.up", "button.click", "button.exit"}));
}

TEST_F(SensesTest, NothingIsTouchedWhileTheEventSystemIsHidden) {
  Box("button", canvas, {0, 0, 200, 100}, kPress);
  auto* events = SceneObject::Create("events");
  events->AddComponent<EventSystem>();
  Finger(true, {});
  Take();
  // Hiding the system in the middle of a press ends it with up and exit but without a click. Once
  // the object is destroyed, touches work again, so it is a hidden system that blocks them and not
  // the lack of one.
  events->SetActive(false);
  Finger(false, {});
  EXPECT_EQ(Take(), (Words{"button.up", "button.exit"}));
  Finger(true, {});
  Finger(false, {});
  EXPECT_EQ(Take(), Words{});
  DestroyNow(events);
  Finger(true, {});
  EXPECT_EQ(Take(), (Words{"button.enter", "button.down"}));
}

TEST_F(SensesTest, TapsBetweenTwoFramesAllCount) {
  Box("button", canvas, {0, 0, 200, 100}, MaskOf(K::Click));
  // Four changes arrive before a single frame has run. They are spread over the frames that
  // follow, so that neither tap is swallowed.
  for (bool down : {true, false, true, false}) Input::SetFinger(0, down, Screen::Size() * 0.5f);
  for (int i = 0; i < 6; ++i) frame::Run(0.01f);
  EXPECT_EQ(Take(), (Words{"button.click", "button.click"}));
  EXPECT_EQ(Input::TouchCount(), 0);
}

TEST_F(SensesTest, ADoubleTapPressesNothingThatHasComeInThePlaceOfItsButton) {
  SceneObject* first = Box("first", canvas, {0, 0, 200, 100}, MaskOf(K::Click));
  Finger(true, {});
  Finger(false, {});
  // The button goes after the first tap and another takes its place. The second tap follows at
  // once and was meant for the old one, so it must press nothing.
  first->SetActive(false);
  Box("second", canvas, {0, 0, 200, 100}, MaskOf(K::Click));
  Finger(true, {});
  Finger(false, {});
  EXPECT_EQ(Take(), Words{"first.click"});
  // Thirty frames, or 0.3 s, without a touch are enough for the next tap to count as a new one.
  Finger(false, {}, 30);
  Finger(true, {});
  Finger(false, {});
  EXPECT_EQ(Take(), Words{"second.click"});
}

TEST_F(SensesTest, AFlickPressesWhereItBegan) {
  Box("left", canvas, {-100, 0, 100, 100}, MaskOf(K::Down));
  Box("right", canvas, {100, 0, 100, 100}, MaskOf(K::Down));
  // Down on the left and moved to the right before any frame has run. The press belongs to the
  // place of the first contact.
  Input::SetFinger(0, true, Screen::Size() * 0.5f + Vector2{-100, 0});
  Finger(true, {100, 0});
  EXPECT_EQ(Take(), Words{"left.down"});
  Finger(false, {100, 0}, 2);
}

TEST_F(SensesTest, ADragTakesThePressAwayAndEndsAfterTheDrop) {
  // The cell does not listen to drags, so they go to the list around it, while press and release
  // stay with the cell.
  SceneObject* list = Box("list", canvas, {0, 0, 400, 400}, kDrag);
  Box("cell", list, {0, 0, 100, 100}, kPress);
  Box("bin", canvas, {300, 0, 100, 100}, kPress);
  Finger(true, {});
  Take();
  Finger(true, {12, 0});  // as far as a thumb slips in a tap
  EXPECT_EQ(Take(), Words{});
  // 30 is past the distance where a drag begins, 12 was not. The cell gets its up at this moment
  // and no click later, so scrolling does not press what lies under the thumb.
  Finger(true, {30, 0});
  EXPECT_EQ(Take(), (Words{"list.begin*", "cell.up*", "list.drag*"}));
  Finger(true, {30, 0});  // resting sends nothing
  EXPECT_EQ(Take(), Words{});
  Finger(true, {300, 0});
  EXPECT_EQ(Take(), (Words{"cell.exit*", "bin.enter*", "list.drag*"}));
  // The drop comes before the end, so the receiver can still see what is being dragged before the
  // source tidies up.
  Finger(false, {300, 0});
  EXPECT_EQ(Take(), (Words{"bin.drop*", "list.end*", "bin.exit*"}));
}

TEST_F(SensesTest, AControlMayTakeThePointerOnEntering) {
  // Box is given no mask because Taker is the listener itself; a second one would write everything
  // twice.
  Box("stick", canvas, {0, 0, 100, 100}, 0)->AddComponent<Taker>()->mask = kPress | kDrag;
  Finger(true, {});
  Finger(false, {});
  EXPECT_EQ(Take(), (Words{"stick.enter", "stick.down", "stick.up", "stick.click", "stick.exit"}));
  // Swept in from elsewhere it gets the drag and the release.
  Finger(true, {200, 0});
  // The finger went down beside the stick, so there is no down, and because the pointer is
  // dragging there is no click. What is left are the events that Taker claimed on entering.
  Finger(true, {});
  Finger(false, {});
  EXPECT_EQ(Take(), (Words{"stick.enter", "stick.begin*", "stick.drag*", "stick.up*", "stick.drop*", "stick.end*",
                           "stick.exit*"}));
}

TEST_F(SensesTest, WhatIsHiddenWhileItIsDraggedHearsOfTheEnd) {
  SceneObject* card = Box("card", canvas, {0, 0, 200, 200}, kDrag);
  Finger(true, {});
  Finger(true, {30, 0});
  // Take() drops the beginning of the drag. Though hidden, the card must still hear the end, or it
  // would remain in its dragged state.
  card->SetActive(false);
  Take();
  Finger(false, {30, 0});
  EXPECT_EQ(Take(), Words{"card.end*"});
}

TEST_F(SensesTest, ThingsComeAndGoUnderARestingFinger) {
  Box("below", canvas, {0, 0, 200, 200}, kPress);
  Finger(true, {});
  Take();
  // The later sibling lies on top. The finger does not move, so what is under it has to be looked
  // up in every frame and not just on movement.
  SceneObject* above = Box("above", canvas, {0, 0, 200, 200}, kPress);
  Finger(true, {});
  EXPECT_EQ(Take(), (Words{"below.exit", "above.enter"}));
  // No exit from "above" is expected, since it no longer exists when the next frame looks.
  DestroyNow(above);
  Finger(true, {});
  EXPECT_EQ(Take(), Words{"below.enter"});
  Finger(false, {});
}

TEST_F(SensesTest, AKeyPressedTwiceBetweenTwoPicturesStaysDownWhileItIsHeld) {
  for (bool down : {true, false, true}) Input::SetKey("left", down);
  frame::Run(0.5f);
  frame::Run(0.01f);
  EXPECT_TRUE(Input::GetKey("left"));
  Input::SetKey("left", false);
  frame::Run(0.01f);
  EXPECT_FALSE(Input::GetKey("left"));
}

TEST_F(SensesTest, AFieldTakesLettersAgainAfterTheReturnKey) {
  auto* field = Box("field", canvas, {0, 0, 200, 60}, 0)->AddComponent<InputField>();
  field->textComponent = SceneObject::Create("words", &field->GetTransform(), true)->AddComponent<Text>();
  // The text lies over the field and would otherwise catch the taps itself.
  field->textComponent->raycastTarget = false;
  // Taps the field to give it the input, then lets the letters arrive and runs the frame that
  // takes them in.
  auto tapAndType = [&](const char* letters) {
    Finger(true, {});
    Finger(false, {});
    Input::AddText(letters);
    frame::Run(0.01f);
  };
  tapAndType("ab");
  Input::SetKey("return", true);
  Input::SetKey("return", false);
  frame::Run(0.01f);
  tapAndType("c车😀ع");
  EXPECT_EQ(field->GetText(), "abc车") << "what the font lacks would be boxes";
  // The key and the two repeated characters remove one letter each, so three go from the four and
  // "a" is left.
  Input::SetKey("backspace", true);
  Input::AddText("\b\b");  // held down
  Input::SetKey("backspace", false);
  frame::Run(0.01f);
  EXPECT_EQ(field->GetText(), "a");
  frame::Run(0.01f);
  // The escape key takes back what was typed since the return key, and is nobody else's then.
  auto isEscapeHeard = [] {
    Input::SetKey("escape", true);
    Input::SetKey("escape", false);
    frame::Run(0.01f);
    bool heard = Input::GetKeyDown("escape");
    frame::Run(0.01f);
    return heard;
  };
  // The return key was pressed at "ab", and that is the text the escape key goes back to, not the
  // "a" that stood there just before this typing.
  tapAndType("bc");
  EXPECT_FALSE(isEscapeHeard());
  EXPECT_EQ(field->GetText(), "ab");
  // The first press was used up by the field. Now nothing is being edited, so the second one
  // reaches the rest of the game.
  EXPECT_TRUE(isEscapeHeard());
  tapAndType("");
  EXPECT_TRUE(isEscapeHeard()) << "nothing was typed";
}

TEST_F(SensesTest, APictureThatIsGoneIsNotDrawn) {
  // Takes the place of the real drawing and keeps only the texture of each batch from the latest
  // pass.
  struct Recorder : Graphics {
    std::vector<Texture*> textures;
    bool IsDrawing() const override { return true; }
    void DrawUi(UiDrawing& drawing) override {
      textures.clear();
      for (const UiBatch& batch : drawing.batches) textures.push_back(batch.texture);
    }
  };
  auto made = std::make_unique<Recorder>();
  // Ownership goes to Graphics in the next line. This reference is good until
  // Graphics::Set(nullptr) at the end, so nothing may use it after that.
  Recorder& drawn = *made;
  Graphics::Set(std::move(made));
  auto* image = SceneObject::Create("photo", &canvas->GetTransform(), true)->AddComponent<RawImage>();
  Ref<Texture> photo = Texture::Create(4, 4);
  image->texture = photo;
  Canvas::DrawOverlays();
  EXPECT_EQ(drawn.textures, std::vector<Texture*>{photo});
  DestroyNow(photo);
  Canvas::DrawOverlays();
  // The batch is still there but has no texture; a pointer to the destroyed one must not reach the
  // drawing.
  EXPECT_EQ(drawn.textures, std::vector<Texture*>{nullptr});
  Graphics::Set(nullptr);
}

TEST_F(SensesTest, RectanglesFollowAnchorsAndPivot) {
  auto* rect = SceneObject::Create("rect", &canvas->GetTransform(), true)->GetRect();
  auto* parent = canvas->GetRect();
  parent->SetSizeDelta({1920, 1080});
  struct Case {
    Vector2 low, high, pivot, position, delta;
    Vector2 expectedSize, expectedLocal;
  };
  const Case cases[] = {
      {{1, 1}, {1, 1}, {1, 1}, {-20, -10}, {200, 100}, {200, 100}, {940, 530}},  // hangs in the top right corner
      {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}, {1920, 1080}, {0, 0}},      // fills the parent
      {{0, 0}, {1, 0}, {0, 0}, {30, 0}, {-60, 80}, {1860, 80}, {-930, -540}},    // a line at the bottom with margins
  };
  for (const Case& test : cases) {
    rect->SetAnchorMin(test.low), rect->SetAnchorMax(test.high), rect->SetPivot(test.pivot);
    rect->SetSizeDelta(test.delta), rect->SetAnchoredPosition(test.position);
    EXPECT_EQ(rect->Size(), test.expectedSize);
    EXPECT_EQ(rect->LocalPosition(), Vector3(test.expectedLocal.x, test.expectedLocal.y, 0));
  }
  // One offset can be set without moving the other.
  Vector2 low = rect->OffsetMin();
  rect->SetOffsetMax({-5, 90});
  EXPECT_EQ(rect->OffsetMin(), low);
  EXPECT_EQ(rect->Size().y, 90);
}

TEST_F(SensesTest, ACanvasIsAsLargeAsWhatItsCameraDrawsInto) {
  Ref<Texture> target = Texture::CreateTarget(300, 600);
  auto* camera = SceneObject::Create("camera")->AddComponent<Camera>();
  camera->targetTexture = target;
  auto* own = canvas->GetComponent<Canvas>();
  own->camera = camera;
  // Only the reference height counts here: the canvas becomes 1200 high, and the target's shape
  // gives the width, 1200 * 300 / 600 = 600.
  own->referenceResolution = {1000, 1200};
  frame::Run(0.01f);
  EXPECT_EQ(canvas->GetRect()->Size(), (Vector2{600, 1200}));
  DestroyNow(target);
}

TEST_F(SensesTest, LayoutsInsideOfLayoutsStandInTheFirstPicture) {
  auto* column = Box("column", canvas, {0, 0, 400, 300}, 0)->AddComponent<VerticalLayoutGroup>();
  column->controlWidth = column->expandWidth = true;
  auto* row = Box("row", &column->Owner(), {0, 0, 10, 50}, 0)->AddComponent<HorizontalLayoutGroup>();
  row->alignment = TextAlign::UpperRight;
  SceneObject* cell = Box("cell", &row->Owner(), {0, 0, 100, 50}, 0);
  // One frame must do for both levels, and the order matters: placed before the row has its width
  // of 400, the cell would be aligned within 10. Its middle belongs at 400 - 50 = 350.
  frame::Run(0.01f);
  // The column gives the row its width, and the cell hangs at the row's right end.
  EXPECT_EQ(row->GetTransform().AsRect()->Size(), (Vector2{400, 50}));
  EXPECT_EQ(cell->GetRect()->AnchoredPosition().x, 350);
}

TEST_F(SensesTest, EveryUnitOfATextOwnsAQuad) {
  auto* text = SceneObject::Create("text", &canvas->GetTransform(), true)->AddComponent<Text>();
  // At the end half a letter, as cut texts have it, and a mark that keyboards write behind hearts.
  text->text = "a <b>b</b>\nc😀\xed\xa0\xbd\ufe0f";
  // There is one quad of four corners for each UTF-16 unit and one more for the end, so a position
  // in the text leads straight to its quad, including units that show nothing.
  auto quads = text->GenerateQuads(text->text, {400, 200});
  size_t units = ToUtf16(text->text).size();
  ASSERT_EQ(units, 16u);
  ASSERT_EQ(quads.size(), (units + 1) * 4);
  auto width = [&](size_t unit) { return quads[unit * 4 + 1].position.x - quads[unit * 4].position.x; };
  // Units 0, 5 and 11 are the letters a, b and c. The hidden ones are the space, parts of the
  // tags, the line break, the half letter and the mark; the emoji at 12 and 13 is not judged here.
  for (size_t seen : {0u, 5u, 11u}) EXPECT_GT(width(seen), 0) << seen;
  for (size_t hidden : {1u, 2u, 3u, 4u, 6u, 9u, 10u, 14u, 15u}) EXPECT_EQ(width(hidden), 0) << hidden;
  // Top left, top right, bottom right, bottom left; the second line lies below the first.
  EXPECT_GT(quads[0].position.y, quads[3].position.y);
  EXPECT_EQ(quads[1].position.x, quads[2].position.x);
  // Quad 44 / 4 = 11 is the letter c, the first one on the second line.
  EXPECT_LT(quads[44].position.y, quads[0].position.y);
  // The half letter has to survive the way there and back unchanged.
  EXPECT_EQ(ToUtf8(ToUtf16(text->text)), text->text);
}

TEST_F(SensesTest, ATextThatFitsHasSmallerLettersWhereItIsTooWide) {
  auto* text = SceneObject::Create("text", &canvas->GetTransform(), true)->AddComponent<Text>();
  text->wrap = false;
  auto width = [&](const std::string& words) {
    auto quads = text->GenerateQuads(words, {100, 40});
    // Index 4n - 3 is the top right corner of the last letter. Bytes and units are the same here
    // because the words are plain digits.
    return quads[words.size() * 4 - 3].position.x - quads[0].position.x;
  };
  const float little = width("12"), much = width("2147483647");
  text->fits = true;
  // Only what is too wide shrinks: the short text keeps its width, the long one goes from over 120
  // to the room of 100, give or take a unit for rounding.
  EXPECT_EQ(width("12"), little);
  EXPECT_GT(much, 120);
  EXPECT_LE(width("2147483647"), 101);
}

TEST_F(SensesTest, LinesBreakAlikeOnEveryScreen) {
  auto* text = SceneObject::Create("text", &canvas->GetTransform(), true)->AddComponent<Text>();
  constexpr char kWords[] = "不好意思, that last bend was mine";
  float width = text->SizeOf(kWords).x, line = text->SizeOf(kWords).y;
  for (float height : {500.0f, 700.0f, 1111.0f}) {
    // Another reference height changes the scale at which letters are measured. Given exactly its
    // own width, the text has to stay on one line, that is, below one and a half line heights.
    canvas->GetComponent<Canvas>()->referenceResolution.y = height;
    EXPECT_LT(text->SizeOf(kWords, width).y, line * 1.5f) << height;
  }
}

TEST_F(SensesTest, NoLineBeginsWithAFullStopOrEndsWithABracket) {
  auto* text = SceneObject::Create("text", &canvas->GetTransform(), true)->AddComponent<Text>();
  struct {
    // Each case gives the text, a piece of it whose width is the room, and the piece that should
    // be the widest line. In the first, four characters fit but the full stop would start the next
    // line, so the fourth goes down with it. In the second, the opening bracket moves down. The
    // third breaks where the room ends.
    const char *words, *room, *widest;
  } cases[] = {
      {"我们开始。", "我们开始", "我们开"}, {"准备好（了）", "准备好（", "准备好"}, {"我们开始", "我们开", "我们开"}};
  for (auto& [words, room, widest] : cases)
    EXPECT_FLOAT_EQ(text->SizeOf(words, text->SizeOf(room).x).x, text->SizeOf(widest).x) << words;
}

TEST_F(SensesTest, TweensRunInOrderAndSequencesGrow) {
  float value = 0;
  auto get = [&] { return value; };
  auto set = [&](float v) { value = v; };
  auto make = [&](float end) { return TweenTo<float>(nullptr, get, set, end, 1)->SetEase(Ease::Linear); };
  int completed = 0;
  // Two tweens drive the same value. After 0.5 s the first has set 5, and the second starts from
  // there towards 100: 5 + 0.5 * 95 = 52.5.
  make(10)->OnComplete([&] { ++completed; });
  make(100);  // the later one wins, and sets out from where the first one has come to
  frame::Run(0.5f);
  EXPECT_FLOAT_EQ(value, 5 + 0.5f * 95);
  frame::Run(0.6f);
  EXPECT_FLOAT_EQ(value, 100);
  EXPECT_EQ(completed, 1);

  auto sequence = Sequence::Create();
  sequence->Append(make(0));
  frame::Run(1.0f);
  // By now the first part has run its full second, so the sequence has to take up its work again.
  sequence->Append(make(7));  // also while or after it runs
  for (int i = 0; i < 5; ++i) frame::Run(0.3f);
  EXPECT_FLOAT_EQ(value, 7);

  Ref<SceneObject> gone = SceneObject::Create("gone");
  // Bound to an object that goes before the first step, the tween must not write its value any
  // more.
  TweenTo<float>(gone, get, set, 50, 1);
  DestroyNow(gone);
  frame::Run(1);
  EXPECT_FLOAT_EQ(value, 7);
}

TEST_F(SensesTest, ATweenMayEndItselfWhereItIsApplied) {
  float value = 0;
  int completed = 0;
  // Declared before the tween is made because the setter captures it by reference. The setter
  // first runs in a frame, when the handle has been assigned.
  Tween::Handle tween;
  tween = TweenTo<float>(
              nullptr, [&] { return value; }, [&](float v) { value = v, tween->Kill(true); }, 10, 1)
              ->OnComplete([&] { ++completed; });
  frame::Run(0.1f);
  frame::Run(0.1f);
  // Ending it with true carries it to its end value from inside its own setter, and completion is
  // still reported once only.
  EXPECT_EQ(value, 10);
  EXPECT_EQ(completed, 1);
}

TEST_F(SensesTest, ATweenMayMoveIntoASequenceWhileTweensAreStepped) {
  int completed = 0;
  auto make = [&](float seconds) {
    return StartTween(nullptr, seconds, nullptr, nullptr)->OnComplete([&] { ++completed; });
  };
  auto sequence = Sequence::Create();
  auto waiting = make(0.1f);
  // Appending takes the waiting tween out of the running ones while these are being stepped. This
  // callback replaces the counting one, so the two completions are those of the waiting tween and
  // of the last one.
  make(0)->OnComplete([&] { sequence->Append(waiting); });
  make(0);
  for (int i = 0; i < 9; ++i) frame::Run(0.02f);
  EXPECT_EQ(completed, 2);
  EXPECT_FALSE(sequence->IsPlaying());
}

TEST_F(SensesTest, SoundsOutliveTheBundleTheyCameFrom) {
  SoundBankData bank;
  bank.clips.push_back({"tick", 22050, std::vector<int16_t>(22050)});
  bank.events.push_back({"Play_Tick", SoundBankData::Action::Play, {"tick"}});
  BundleWriter writer;
  writer.items = {{"Menu", "soundbank", bank.Write()}};
  std::string error;
  Bundle* bundle = Bundle::Open(writer.Write(), "sounds.ab", error);
  ASSERT_TRUE(bundle) << error;
  // The bank is stored as "Menu" and its event as "Play_Tick"; both are found in lower case.
  EXPECT_TRUE(Sound::LoadBank("menu"));
  // Unloading takes the bundle's contents along, so the bank must hold its own sounds by now.
  bundle->Unload(true);
  frame::Run(0.01f);
  EXPECT_NE(Sound::PostEvent("play_tick", nullptr), 0u);
  EXPECT_EQ(Sound::PostEvent("play_tick", nullptr), 0u) << "twice at once is no louder";

  // Two objects use it, and one after the other goes.
  SceneObject* users[] = {SceneObject::Create("one"), SceneObject::Create("two")};
  for (SceneObject* user : users) {
    // Adding a component to a hidden object puts off its waking until the name of the bank is set.
    user->SetActive(false);
    user->AddComponent<SoundBankUser>()->bank = "Menu";
    user->SetActive(true);
    Sound::PostEvent("play_tick", user);
  }
  DestroyNow(users[0]);
  // Three sounds were playing: one without an object and one for each user. The first user takes
  // only its own along. With the last user the bank goes too, and with it the sound that belongs
  // to nobody.
  EXPECT_EQ(Sound::PlayingCount(), 2u);
  DestroyNow(users[1]);
  EXPECT_EQ(Sound::PlayingCount(), 0u);
}

// A device plays so many sounds at once, and no more.
TEST_F(SensesTest, ATuneForWhichThereIsNoRoomHoldsNobodyUp) {
  // OpenAL Soft then plays into nothing, so the test needs no sound hardware. It has to be set
  // before the device is opened.
  setenv("ALSOFT_DRIVERS", "null", 1);
  ASSERT_TRUE(Sound::Open());
  SoundBankData bank;
  bank.clips.push_back({"tune", 1000, {}, PackedSound::Pack(std::vector<int16_t>(2000, 100))});
  bank.events.push_back({.name = "Play_Tune", .clips = {"tune"}, .loop = true});
  BundleWriter writer;
  writer.items = {{"Tunes", "soundbank", bank.Write()}};
  std::string error;
  Bundle* bundle = Bundle::Open(writer.Write(), "tunes.ab", error);
  ASSERT_TRUE(Sound::LoadBank("Tunes"));
  // More loops than a device has room for. Those without room still get an id, and unloading the
  // bank must not wait for them to begin.
  for (int i = 0; i < 300; ++i) EXPECT_NE(Sound::PostEvent("Play_Tune", nullptr), 0u);
  Sound::UnloadBank("Tunes");
  Sound::Close();
  bundle->Unload(true);
}

TEST_F(SensesTest, ParticleSystemsKeepTheirTimeWithoutAPicture) {
  auto* system = SceneObject::Create("sparks")->AddComponent<ParticleSystem>();
  system->loop = false;
  system->duration = 0.5f;
  system->lifetime = {0.4f, 0.4f};
  // At 0.4 s the system still gives off particles, at 0.6 s it has stopped, but some are still in
  // the air. The last ones appear by 0.5 s and live 0.4 s, so by 1 s none is left.
  for (int i = 0; i < 4; ++i) frame::Run(0.1f);
  EXPECT_TRUE(system->IsPlaying());
  for (int i = 0; i < 2; ++i) frame::Run(0.1f);
  EXPECT_FALSE(system->IsPlaying());
  EXPECT_TRUE(system->IsAlive());
  for (int i = 0; i < 4; ++i) frame::Run(0.1f);
  EXPECT_FALSE(system->IsAlive());
}

// Pictures come from others, too: in the chat, or in the codes that are read.
TEST(Damaged, AJpegWithMoreCodesThanTablesHoldIsRefused) {
  // The good file and the broken one come from the same builder and differ in fifteen bytes only,
  // so the refusal can have no other cause.
  auto jpeg = [](uint8_t codesOfOneLength) {
    Bytes file{0xFF, 0xD8, 0xFF, 0xDB, 0, 67, 0};
    auto add = [&](std::initializer_list<uint8_t> bytes) { file.insert(file.end(), bytes); };
    file.insert(file.end(), 64, 1);                          // how coarsely it is stored: not at all
    add({0xFF, 0xC0, 0, 11, 8, 0, 8, 0, 8, 1, 1, 0x11, 0});  // eight by eight, without colour
    add({0xFF, 0xC4, 0, 20, 0, 1}), file.insert(file.end(), 15, codesOfOneLength), add({10});
    add({0xFF, 0xC4, 0, 20, 0x10, 1}), file.insert(file.end(), 15, 0), add({0});
    add({0xFF, 0xDA, 0, 8, 1, 1, 0, 0, 63, 0, 0x7F, 0x0F, 0xFF, 0xD9});  // one white block
    return file;
  };
  auto* white = Texture::FromFile(jpeg(0));
  EXPECT_EQ(white->Width(), 8);
  EXPECT_EQ(white->Pixels(), std::vector<uint32_t>(64, 0xffffffffu));
  DestroyNow(white);
  EXPECT_THROW(Texture::FromFile(jpeg(255)), std::runtime_error);
}

TEST(PackedSound, ComesBackTheSame) {
  for (size_t count : {1, 64, 65, 1000}) {
    std::vector<int16_t> samples;
    // Two values are stored for each count, left and right in turn, so samples is twice as long as
    // the length that is reported.
    for (size_t i = 0; i < count; ++i) {
      samples.push_back(static_cast<int16_t>(12000 * std::sin(static_cast<double>(i) * 0.1)));
      samples.push_back(static_cast<int16_t>(9000 * std::sin(static_cast<double>(i) * 0.23)));
    }
    const Bytes packed = PackedSound::Pack(samples);
    EXPECT_EQ(PackedSound::Length(packed), count);
    // Piece by piece it is the same as at once.
    std::vector<int16_t> heard;
    // Pieces of 200 do not fit each count evenly, so the decoder has to carry its state from one
    // call to the next and give a shorter piece at the end.
    for (PackedSound rest(packed); !rest.IsOver();)
      for (int16_t sample : rest.Take(200)) heard.push_back(sample);
    EXPECT_EQ(PackedSound(packed).Take(count), heard);
    ASSERT_EQ(heard.size(), samples.size()) << "a loop would stumble where it begins again";
    // The packing loses a little, so the values may differ by 150, against waves of up to 12000.
    for (size_t i = 0; i < samples.size(); ++i) EXPECT_NEAR(heard[i], samples[i], 150);
  }
}

TEST(Damaged, PicturesFontsAndSoundsAreRefused) {
  Bytes png = EncodePng(4, 4, std::vector<uint32_t>(16, 0xff0000ff));
  auto* texture = Texture::FromFile(png);
  EXPECT_EQ(texture->Pixels()[5], 0xff0000ffu);
  DestroyNow(texture);
  // Packed data that begins with a block of no known type: refused without a reason.
  Bytes unknown = png;
  // The place to spoil lies 6 bytes from the start of this name: its four letters and the two
  // bytes of the zlib header come first, then the first packed block.
  constexpr char kData[] = "IDAT";
  *(std::search(unknown.begin(), unknown.end(), kData, kData + 4) + 6) = 0x07;
  EXPECT_THROW(Texture::FromFile(unknown), std::runtime_error);
  png.resize(png.size() / 2);
  EXPECT_THROW(Texture::FromFile(png), std::runtime_error);
  png[16] = 0x7f;  // a width of two billion
  EXPECT_THROW(Texture::FromFile(png), std::runtime_error);
  // Sizes that a caller asks for are refused as invalid arguments, whereas broken data from a file
  // is a runtime error. The first case would be 2^40 pixels.
  EXPECT_THROW(Texture::Create(1 << 20, 1 << 20), std::invalid_argument);
  EXPECT_THROW(Texture::Create(0, 5), std::invalid_argument);
  EXPECT_THROW(Font::FromFile(SOURCE_DIR "/README.md"), std::runtime_error);
  SoundBankData bank;
  bank.clips.push_back({"tick", 22050, std::vector<int16_t>(100)});
  Bytes bytes = bank.Write();
  // The whole bank is read once before it is cut, which shows that the later refusal is due to the
  // missing bytes.
  EXPECT_EQ(SoundBankData::Read(bytes).clips[0].samples.size(), 100u);
  bytes.resize(40);
  EXPECT_THROW(SoundBankData::Read(bytes), std::runtime_error);
  bank.clips[0] = {"tune", 22050, {}, Bytes(2)};
  EXPECT_THROW(SoundBankData::Read(bank.Write()), std::runtime_error) << "a block without samples";
}

}  // namespace
