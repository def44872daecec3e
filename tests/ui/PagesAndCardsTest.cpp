// What a finger moves from one thing to the next: pages, cards, long lists.
#include "../CanvasTest.h"
#include "app/Types.h"
#include "engine/Camera.h"
#include "ui/DataGrid.h"
#include "ui/MulitTouchScale.h"
#include "ui/ScaleScrollView.h"
#include "ui/ScrollPage.h"
#include "ui/SmallWidgets.h"

using namespace engine;
using namespace TarnEngine::UISystem;

namespace {

class PagesAndCardsTest : public CanvasTest {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  SceneObject* Box(const char* name, Transform* parent, Vector2 size) {
    auto* object = SceneObject::Create(name, parent ? parent : &canvas->GetTransform(), true);
    object->AddComponent<Image>();
    object->GetRect()->SetSizeDelta(size);
    return object;
  }
  // Anchors and pivot of the content are at its upper left corner, so its anchored position tells
  // directly how far it is scrolled. The fitter sizes it only along the way it scrolls.
  ScrollRect* View(Vector2 size, bool vertical) {
    SceneObject *view = Box("view", nullptr, size), *content = Box("content", &view->GetTransform(), size);
    for (auto set : {&RectTransform::SetAnchorMin, &RectTransform::SetAnchorMax, &RectTransform::SetPivot})
      (content->GetRect()->*set)({0, 1});
    auto* scroll = view->AddComponent<ScrollRect>();
    scroll->content = content->GetRect();
    scroll->vertical = vertical;
    scroll->horizontal = !vertical;
    auto* fitter = content->AddComponent<ContentSizeFitter>();
    fitter->fitWidth = !vertical;
    fitter->fitHeight = vertical;
    return scroll;
  }
  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(std::lround(seconds * 100)); ++i) frame::Run(0.01f);
  }
  // Puts the finger down in the middle of the screen, moves it in ten equal steps and lifts it in
  // a frame of its own. The first round moves nothing, so the press and the movement are seen
  // apart.
  void Drag(Vector2 way) {
    for (int i = 0; i <= 10; ++i) {
      Input::SetFinger(0, true, Screen::Size() * 0.5f + way * (static_cast<float>(i) / 10));
      frame::Run(0.01f);
    }
    Input::SetFinger(0, false, Screen::Size() * 0.5f + way);
    frame::Run(0.01f);
  }
};

TEST_F(PagesAndCardsTest, ADragTurnsOnePageAtMostAndNoneRestsBetweenTwo) {
  ScrollRect* scroll = View({400, 300}, false);
  auto* row = scroll->content->Owner().AddComponent<HorizontalLayoutGroup>();
  row->controlWidth = row->controlHeight = true;
  auto* pages = scroll->Owner().AddComponent<ScrollPage>();
  pages->Width = 400;
  std::vector<int> shown;
  int dots = 0;
  pages->OnPageChanged = [&](int count, int page) { dots = count, shown.push_back(page); };
  // There is no page to go to yet. The wish is kept, and the list of shown pages begins with 1
  // once the boxes are there.
  pages->ChangePage(1);  // before there are any
  Wait(0.2f);
  for (const char* name : {"0", "1", "2", "3", "4"}) Box(name, scroll->content, {400, 300});
  Wait(0.3f);
  struct {
    float way;
    int page;
  } cases[] = {{-40, 1}, {-150, 2}, {-390, 3}, {30, 3}, {150, 2}};
  // A page is 400 wide. 40 and 30 are too short and the page springs back, 150 is enough to turn
  // it, and 390 still turns only one. With five pages there are four steps between them, so page 3
  // rests at 0.75.
  for (auto [way, page] : cases) {
    Drag({way, 0});
    Wait(2);
    EXPECT_EQ(pages->CurrentPageIndex, page) << way;
    EXPECT_NEAR(scroll->NormalizedPosition().x, static_cast<float>(page) / 4, 0.01f) << way;
  }
  // Drags that spring back are not told.
  EXPECT_EQ(shown, (std::vector{1, 2, 3, 2}));
  // Another page is hidden: the same number stays, at its new place. Then there is none.
  scroll->content->Child(4)->Owner().SetActive(false);
  Wait(2);
  EXPECT_EQ(pages->CurrentPageIndex, 2);
  EXPECT_EQ(dots, 4);
  // Four pages leave three steps, so page 2 has moved from 2/4 to 2/3.
  EXPECT_NEAR(scroll->NormalizedPosition().x, 2.0f / 3, 0.01f);
  // Dots that appear only now tell the page, too.
  SceneObject *bar = Box("dots", nullptr, {100, 20}), *dot = Box("dot", &bar->GetTransform(), {20, 20});
  // Hidden while its fields are filled in, since the points look for their page view when they
  // become active.
  bar->SetActive(false);
  auto* points = bar->AddComponent<ScrollPagePoint>();
  points->scrollPage = pages;
  points->toggleGroup = &bar->GetTransform();
  points->togglePrefab = dot->AddComponent<Toggle>();
  bar->SetActive(true);
  Wait(0.02f);
  ASSERT_EQ(points->toggleList.size(), 4u);
  EXPECT_TRUE(points->toggleList[2]->isOn && !points->toggleList[0]->isOn);
  for (Transform* page : scroll->content->Children()) page->Owner().SetActive(false);
  Wait(0.1f);
  // With no page left the number is kept, not reset.
  EXPECT_EQ(pages->CurrentPageIndex, 2);
  // A view may name its page before it has any.
  auto* empty = View({400, 300}, false)->Owner().AddComponent<ScrollPage>();
  empty->CurrentPageIndex = 2;
  bar->SetActive(false);
  auto* early = bar->AddComponent<ScrollPagePoint>();
  early->scrollPage = empty;
  bar->SetActive(true);
  Wait(0.02f);
  // Page 2 has no dot to switch on here, and none may be looked up.
  EXPECT_TRUE(early->toggleList.empty());
}

TEST_F(PagesAndCardsTest, TwoFingersThatBeginInsideScale) {
  SceneObject* area = Box("area", nullptr, {300, 300});
  // With its lower left corner in the middle of the screen, the area holds points from 0 to 300 to
  // the right of that and above it.
  area->GetRect()->SetPivot({0, 0});
  area->GetRect()->SetAnchoredPosition({0, 0});
  area->SetActive(false);
  auto* pinch = area->AddComponent<MulitTouchScale>();
  std::vector<float> scales;
  pinch->OnScale = [&](float scale) { scales.push_back(scale); };
  area->SetActive(true);
  Vector2 corner = Screen::Size() * 0.5f;
  auto fingers = [&](float from, float to) {
    Input::SetFinger(1, true, corner + Vector2{from, 100});
    Input::SetFinger(2, true, corner + Vector2{to, 100});
    frame::Run(0.01f);
  };
  // The distances are 50, 100, 100 and 200. The first only begins; the others report one plus a
  // hundredth of the change: 1.5, 1 and 2. In the last call one finger has left the area, which
  // does no harm since it began inside.
  fingers(100, 150), fingers(100, 200), fingers(100, 200), fingers(-50, 150);
  EXPECT_EQ(scales, (std::vector{1.5f, 1.0f, 2.0f}));
  // Both are lifted for two frames, so the next pair counts as a new beginning.
  Input::SetFinger(1, false, {}), Input::SetFinger(2, false, {});
  frame::Run(0.01f), frame::Run(0.01f);
  scales.clear();
  fingers(-50, 150), fingers(-40, 200);
  EXPECT_TRUE(scales.empty()) << "one of them is outside";
}

TEST_F(PagesAndCardsTest, AStickComesToTheFingerOnAnyCanvas) {
  SceneObject *ground = Box("ground", nullptr, {200, 200}), *knob = Box("knob", &ground->GetTransform(), {50, 50});
  auto* stick = knob->AddComponent<Joystick>();
  stick->bkg = ground;
  // Once without a camera and once with one, as the way from a point on the screen to a place on
  // the canvas differs between them.
  for (Camera* eye : {static_cast<Camera*>(nullptr), SceneObject::Create("eye")->AddComponent<Camera>()}) {
    canvas->GetComponent<Canvas>()->camera = eye;
    Wait(0.02f);
    Vector2 finger{200, 150};
    Input::SetFinger(0, true, finger);
    Wait(0.02f);
    EXPECT_LT((ui::WorldToScreen(eye, ground->GetTransform().Position()) - finger).Length(), 0.1f);
    Input::SetFinger(0, true, finger + Vector2{0, 80});
    Wait(0.01f);
    // The finger has gone 80 up, but the knob stops at move_range.
    EXPECT_NEAR(knob->GetTransform().LocalPosition().y, stick->move_range, 0.1f);
    Input::SetFinger(0, false, finger);
    Wait(0.02f);
  }
}

TEST_F(PagesAndCardsTest, CardsShrinkWithTheirDistance) {
  auto* cards = Box("cards", nullptr, {800, 300})->AddComponent<CScaleScrollView>();
  cards->layoutGroup = Box("content", &cards->GetTransform(), {800, 300})->AddComponent<GridLayoutGroup>();
  cards->layoutGroup->cellSize = {300, 300};
  // Cells of 300 with a gap of -100 overlap and stand 200 apart. That 200 is the width the
  // distances below are counted in.
  cards->layoutGroup->spacing = {-100, 0};
  for (int i = 0; i < 5; ++i) {
    cards->GachaItem.push_back(Box(std::to_string(i).c_str(), &cards->layoutGroup->GetTransform(), {300, 300}));
    cards->GachaItemDefaultScale.push_back(1);
    cards->GachaItemRealTimeScale.push_back(1);
    cards->GachaItemScales[i] = 1;
  }
  frame::Run(0.01f);
  // Five digits give the order of drawing, the last one in front, followed by each card's scale in
  // hundredths.
  auto look = [&] {
    std::string order;
    for (Transform* card : cards->layoutGroup->GetTransform().Children()) order += card->Name();
    for (auto& card : cards->GachaItem)
      order += " " + std::to_string(std::lround(card->GetTransform().LocalScale().x * 100));
    return order;
  };
  cards->OnBeginDragCard(2);
  // Each card's width of distance takes 5 off 100, and the card in the middle gets 120. So
  // distances 2, 1, 0, 1, 2 give 90 95 120 95 90.
  EXPECT_EQ(look(), "01432 90 95 120 95 90");
  // A card's width is 200: the next one has come to the front, grows past its full size and is folded back.
  cards->Move(-240);
  // 240 is 1.2 widths. Cards 0, 1 and 2 are now 3.2, 2.2 and 1.2 away, which gives 84, 89 and 94;
  // card 4 is 0.8 away, which gives 96.
  EXPECT_EQ(look(), "01243 84 89 94 120 96");
  // There is no card 7, and nothing changes.
  cards->SetDefaultDepthAndScale(7);
  EXPECT_EQ(look(), "01243 84 89 94 120 96");
  // 50 widths would take 250 off 100 and make the scale negative, so it is held at 5.
  cards->Move(-10000);  // far beyond the last one nothing is turned inside out
  EXPECT_EQ(look(), "43210 120 5 5 5 5");
  // The bounds of the content.
  struct {
    float x;
    DragPosition way;
    float after;
  } bounds[] = {{-6800, DragPosition::Left, -6000},
                {-6800, DragPosition::Right, -6800},
                {-6700, DragPosition::Left, -6700},
                {60, DragPosition::Right, 0},
                {50, DragPosition::Right, 50}};
  RectTransform* content = cards->layoutGroup->GetTransform().AsRect();
  // Only a drag that leads further out is refused: at -6800 to the left but not to the right. A
  // little beyond the end is let through, as 50 is while 60 is put back to 0. Whenever the place
  // is corrected, IsValidDrag must have said no before.
  for (auto [x, way, after] : bounds) {
    content->SetAnchoredPosition({x, 0});
    EXPECT_EQ(cards->IsValidDrag(way), x == after);
    cards->OnHandleInValid(way);
    EXPECT_EQ(content->AnchoredPosition().x, after);
  }
}

TEST_F(PagesAndCardsTest, ACardKeepsDragsAcrossItsRow) {
  ScrollRect* scroll = View({400, 300}, false);
  scroll->content->SetSize({2000, 300});
  // The size was set by hand, and the fitter would take it away again in the next layout.
  DestroyNow(scroll->content->Owner().GetComponent<ContentSizeFitter>());
  auto* card = Box("7", scroll->content, {2000, 300})->AddComponent<CDragOnCard>();
  card->m_ScrollRect = scroll;
  card->scrollView = scroll->Owner().AddComponent<CScaleScrollView>();
  card->scrollView->layoutGroup = scroll->content->Owner().AddComponent<GridLayoutGroup>();
  // Switched off, so that it leaves the card at the size and place given here.
  card->scrollView->layoutGroup->SetEnabled(false);
  int begun = -1, chosen = 0;
  card->BeginDragCallBack = [&](int number) { begun = number; };
  card->Owner().AddComponent<Button>()->onClick.event.Add([&] { ++chosen; });
  struct {
    Vector2 way;
    bool isSelf;
    DragPosition direction;
  } cases[] = {{{50, 200}, true, DragPosition::Right}, {{-200, 50}, false, DragPosition::Left}};
  // The longer side of the way decides. {50, 200} goes across the row, so the card keeps it and
  // the content stays; {-200, 50} goes along the row and is passed on to it. The direction follows
  // the sign of x in both cases.
  for (auto& [way, isSelf, direction] : cases) {
    float before = scroll->content->AnchoredPosition().x;
    Drag(way);
    EXPECT_EQ(card->isSelf, isSelf);
    EXPECT_EQ(card->m_dragPosition, direction);
    EXPECT_EQ(scroll->content->AnchoredPosition().x == before, isSelf);
  }
  // The number comes from the object's name, "7".
  EXPECT_EQ(begun, 7);
  EXPECT_EQ(chosen, 0) << "whoever moves the row chooses no card";
  // The row still glides from the drag before. Its place is taken after the first frame of the
  // touch and must be the same ten frames later.
  Input::SetFinger(0, true, Screen::Size() * 0.5f);
  Wait(0.01f);
  float touched = scroll->content->AnchoredPosition().x;
  Wait(0.1f);
  EXPECT_EQ(scroll->content->AnchoredPosition().x, touched) << "a touch stops the gliding row";
  Input::SetFinger(0, false, Screen::Size() * 0.5f);
  Wait(0.01f);
  Drag({0, Screen::Size().y * 0.018f});
  EXPECT_EQ(chosen, 1) << "a thumb that taps slips a little";
  // A name that is no number cannot be told as one, so the callback is not called.
  card->Owner().name = "seven";
  begun = -1;
  Drag({-50, 0});
  EXPECT_EQ(begun, -1);
}

TEST_F(PagesAndCardsTest, AListOfThousandsKeepsItsWindowAlive) {
  ScrollRect* scroll = View({400, 300}, true);
  auto* column = scroll->content->Owner().AddComponent<VerticalLayoutGroup>();
  // Rows of 50 and gaps of 10 make steps of 60. Ten thousand of them are 600000, less the one gap
  // that the last row does not need.
  column->spacing = 10;
  auto* grid = scroll->content->Owner().AddComponent<DataGrid>();
  grid->useLoopItems = true;
  grid->Resolution = {};
  SceneObject* row = SceneObject::CreateTemplate("row", true);
  row->GetRect()->SetSizeDelta({400, 50});
  row->AddComponent<LayoutElement>()->preferredHeight = 50;
  SceneObject::Create("Text", &row->GetTransform(), true)->AddComponent<Text>();
  // Nothing to scroll by yet.
  scroll->SetNormalizedPosition({0, 0.5f});
  frame::Run(0.01f);
  grid->SetItemRender(row, "TarnEngine.UISystem.DGItemRender");
  std::vector<Value> data;
  for (int i = 0; i < 10000; ++i) data.push_back(std::to_string(i));
  std::vector<std::string> chosen;
  grid->onItemSelected = [&](const Value& datum) { chosen.push_back(datum.ToText()); };
  grid->SetData(data);
  grid->ResetScrollPosition(false);
  // The view is 300 high and shows five rows; up to two more may be alive for those cut off at its
  // edges. A row's text is its number, which tells whether the right one lies at the top.
  auto check = [&](int firstSeen) {
    Wait(0.05f);
    size_t alive = 0;
    for (Transform* view : scroll->content->Children()) alive += view->Owner().ActiveSelf();
    EXPECT_LE(alive, 7u) << "five fit";
    EXPECT_NEAR(scroll->content->Size().y, 10000 * 60, 10);
    // The row that belongs there lies at the top of the view.
    float top = scroll->content->LocalPosition().y - 150;
    const Text* label = nullptr;
    for (Transform* view : scroll->content->Children())
      if (std::abs(-view->AsRect()->AnchoredPosition().y - 25 - top) < 31 && !label)
        label = view->Owner().GetComponentInChildren<Text>();
    ASSERT_TRUE(label);
    EXPECT_NEAR(std::stoi(label->text), firstSeen, 1);
  };
  // The list was reset to its end, where the last five of 10000 rows begin with 9995.
  check(9995);
  for (float part : {0.5f, 0.0f, 1.0f}) {
    scroll->SetNormalizedPosition({0, part});
    // Position 1 is the top and 0 the bottom: 0.5 gives 4997, 0 gives 9995 and 1 gives 0.
    check(static_cast<int>((1 - part) * 9995));
  }
  grid->Select(Value("4711"));
  grid->Select(Value("nobody"));
  grid->Remove(Value("0"));
  // New data choose their first row, "0". 4711 is found though no view shows it, the unknown value
  // tells nothing, and when "0" is removed the new first row, "1", is chosen.
  EXPECT_EQ(chosen, (std::vector<std::string>{"0", "4711", "1"}));
  const Value none;
  Call(Value(static_cast<Object*>(grid)), "Select", {&none, 1});
  EXPECT_TRUE(grid->SelectedData().IsNone()) << "a script takes the selection back";
  EXPECT_EQ(grid->DataCount(), 9999);
  grid->SetData({});
  Wait(0.05f);
  EXPECT_EQ(scroll->content->ChildCount(), 0);
}

TEST_F(PagesAndCardsTest, AListAlsoRunsSideways) {
  for (int rows : {1, 2}) {
    ScrollRect* scroll = View({400, 300}, false);
    SceneObject& content = scroll->content->Owner();
    SceneObject* cell = SceneObject::CreateTemplate("cell", true);
    cell->GetRect()->SetSizeDelta({80, 120});
    auto* element = cell->AddComponent<LayoutElement>();
    element->preferredWidth = 80, element->preferredHeight = 120;
    // One row is laid out by a horizontal group, several by a grid; the list must find its
    // measures from either.
    if (rows > 1) {
      auto* cells = content.AddComponent<GridLayoutGroup>();
      cells->rows = rows;
      cells->cellSize = {80, 120};
    } else {
      content.AddComponent<HorizontalLayoutGroup>();
    }
    auto* grid = content.AddComponent<DataGrid>();
    grid->useLoopItems = true;
    grid->Resolution = {};
    grid->SetItemRender(cell, "TarnEngine.UISystem.DGItemRender");
    std::vector<Value> data;
    for (int i = 0; i < 1000; ++i) data.emplace_back(i);
    grid->SetData(data);
    Wait(0.02f);
    EXPECT_EQ(scroll->content->Size().x, static_cast<float>(80 * 1000 / rows));
    scroll->SetNormalizedPosition({0.5f, 1});
    Wait(0.02f);
    for (auto& view : grid->ItemRenders()) {
      // Columns are filled from top to bottom: with two rows, items 6 and 7 both belong to column
      // 3, whose middle is at 3 * 80 + 40 = 280.
      int column = view->m_renderData.To<int>() / rows;
      EXPECT_EQ(view->GetTransform().AsRect()->AnchoredPosition().x, static_cast<float>(column * 80 + 40));
    }
    // The whole-number division comes first, so this is the left edge of the column and not a
    // place within it.
    float seen = static_cast<float>(grid->ItemRenders().front()->m_renderData.To<int>() / rows * 80);
    EXPECT_NEAR(seen, -scroll->content->AnchoredPosition().x, 80);
    // Removed at once, so the view of the next round does not share the canvas with it.
    DestroyNow(&scroll->Owner());
  }
}

TEST_F(PagesAndCardsTest, AListMarksTheRowThatWasClicked) {
  ScrollRect* scroll = View({400, 300}, true);
  scroll->Owner().SetActive(false);
  scroll->content->Owner().AddComponent<VerticalLayoutGroup>();
  auto* group = scroll->content->Owner().AddComponent<ToggleGroup>();
  auto* grid = scroll->content->Owner().AddComponent<DataGrid>();
  grid->useLoopItems = true;
  grid->Resolution = {};
  SceneObject* row = Box("row", nullptr, {400, 60});
  row->AddComponent<LayoutElement>()->preferredHeight = 60;
  row->AddComponent<Toggle>()->group = group;
  // The row serves only as a pattern for the views and must not be seen or clicked itself.
  row->SetActive(false);
  grid->SetItemRender(row, "TarnEngine.UISystem.DGItemRender");
  std::vector<std::string> chosen;
  grid->onItemSelected = [&](const Value& datum) { chosen.push_back(datum.ToText()); };
  grid->SetData({"a", "b", "c"});  // they show as soon as the list does
  scroll->Owner().SetActive(true);
  Wait(0.02f);
  // The last one stays marked when it is clicked again.
  for (size_t clicked : {2u, 1u, 1u}) {
    Vector2 there = grid->ItemRenders()[clicked]->GetTransform().Position().XY();
    Input::SetFinger(0, true, there), frame::Run(0.01f);
    Input::SetFinger(0, false, there), frame::Run(0.01f);
    for (size_t i = 0; i < 3; ++i)
      EXPECT_EQ(grid->ItemRenders()[i]->GetComponent<Toggle>()->isOn, i == clicked) << clicked << ", row " << i;
  }
  // "a" comes from SetData, the others from the clicks. A click on the marked row tells it once
  // more.
  EXPECT_EQ(chosen, (std::vector<std::string>{"a", "c", "b", "b"}));
  // Code that chooses a row tells its switches, too, also while the list is hidden.
  std::string told;
  for (auto& view : grid->ItemRenders())
    view->GetComponent<Toggle>()->onValueChanged.event.Add(
        [&, name = view->m_renderData.ToText()](bool on) { told += (on ? "+" : "-") + name; });
  // b was marked by the last click, so choosing a switches b off first. The change made while the
  // list is hidden is told in the same order: -a, then +c.
  grid->Select(0);
  scroll->Owner().SetActive(false);
  ToggleGroupExtension::SetActiveToggle(group, grid->ItemRenders()[2]->GetComponent<Toggle>());
  EXPECT_EQ(told, "-b+a-a+c");
  // New data choose their first row, which is out of sight here.
  scroll->Owner().SetActive(true);
  std::vector<Value> many;
  for (int i = 0; i < 100; ++i) many.emplace_back(i);
  // The second SetData runs at the lower end of the list and chooses row 0, which has no view
  // there. Views are used again for other rows, so none of them may keep a mark from its former
  // row.
  grid->SetData(many);
  grid->ResetScrollPosition(false);
  grid->SetData(many);
  for (auto& view : grid->ItemRenders())
    EXPECT_FALSE(view->GetComponent<Toggle>()->isOn) << view->m_renderData.ToText();
  const size_t count = grid->ItemRenders().size();
  grid->SetItemRender(row, "TarnEngine.UISystem.DGItemRender");
  EXPECT_EQ(grid->ItemRenders().size(), count) << "the same data, on other views";
}

}  // namespace
