// The panel that puts karts together.
#include "Texts.h"
#include "config/RzConfig.h"
#include "engine/Text.h"
#include "menu/UIFactoryControl.h"
#include "menu/UIFactoryRadarView.h"
#include "menu/UIFactoryView.h"

using namespace engine;

// Checks how the radar chart is drawn, how a kart's figures reach it, and what the labels of plans
// and parts say. Each test builds its objects below a root of its own, calls the view or control
// directly and reads the result back from fields or Text components, without running a frame.
// Names and nesting are part of the input here, not decoration.
class FactoryTest : public TestWithTexts {
 protected:
  void TearDown() override { DestroyNow(root); }
  template <class T>
  T* Make(const char* name = "part") {
    return SceneObject::Create(name, &root->GetTransform(), true)->AddComponent<T>();
  }
  Ref<SceneObject> root = SceneObject::Create("root", nullptr, true);
};

TEST_F(FactoryTest, ARadarChartHasAQuadForEachAxis) {
  auto* radar = Make<UIFactoryRadarView>();
  radar->GetTransform().AsRect()->SetSizeDelta({200, 100});
  std::vector<UiVertex> quads;
  radar->OnPopulateMesh(quads);
  EXPECT_TRUE(quads.empty());

  radar->values = {1, 0.5f, 0.5f, 0};
  // The axes are 0 to 3, so index 4 must be dropped rather than add a fifth axis; the 16 vertices
  // below, four for each axis, depend on it.
  radar->SetValue(4, 9);
  radar->SetValue(3, 0.25f);
  radar->OnPopulateMesh(quads);
  ASSERT_EQ(quads.size(), 16u);
  // Half of the rect is 100 by 50 and each value scales its own axis: 1 * 100 right, 0.5 * 50 up,
  // 0.5 * 100 left, 0.25 * 50 down.
  const Vector3 outer[] = {{100, 0, 0}, {0, 25, 0}, {-50, 0, 0}, {0, -12.5f, 0}};
  for (size_t axis = 0; axis < 4; ++axis) {
    EXPECT_LT(Distance(quads[axis * 4].position, outer[axis]), 0.001f) << axis;
    EXPECT_LT(Distance(quads[axis * 4 + 3].position, outer[(axis + 1) % 4]), 0.001f) << axis;
    EXPECT_EQ(quads[axis * 4 + 1].position, Vector3());
  }
  quads.clear();
  radar->isFill = false, radar->fillPercent = 0.5f, radar->useStateLine = true;
  radar->OnPopulateMesh(quads);
  EXPECT_EQ(quads.size(), 32u);
  // Unfilled, the inner edge leaves the centre and lies at fillPercent of the way out: 0.5 * 100 =
  // 50.
  EXPECT_LT(Distance(quads[1].position, {50, 0, 0}), 0.001f);
}

TEST_F(FactoryTest, TheFiguresOfAKartFillItsChart) {
  static auto& control = *new UIFactoryControl;  // modules live as long as the program
  control.View = Make<UIFactoryView>();
  control.fc.max_speed = 100, control.fc.mass = 100, control.fc.suv = 40, control.fc.drift_angle = 300;
  control.OnSetRadarData();  // there is no chart yet
  auto* radar = SceneObject::Create("chart", &control.View->GetTransform(), true)->AddComponent<UIFactoryRadarView>();
  radar->values.resize(6);
  control.OnSetRadarData();
  EXPECT_EQ(radar->values, (std::vector<float>{0.5f, 0, 0.5f, 0, 0.4f, 0}));
}

TEST_F(FactoryTest, PlansAndPartsAreCounted) {
  auto* view = Make<UIFactoryView>();
  view->saveText = Make<Text>();
  // The plan's number is taken from the object's name, while the label counts from one, so "2"
  // gives plan 2 and a 3 on the button.
  view->OnClickSolutionBtn(&Make<Image>("2")->Owner());
  EXPECT_EQ(view->planId, 2u);
  EXPECT_EQ(view->saveText->GetText(), "保存方案 3");

  auto* cell = Make<UIFactoryView::WarehouseCell>();
  auto* text = SceneObject::Create("Text", &cell->GetTransform(), true);
  auto* number = SceneObject::Create("Num", &text->GetTransform(), true)->AddComponent<Text>();
  cell->OnInitCell(1, 1, 7);
  cell->UpdateCell();
  cell->UpdateCell();
  EXPECT_EQ(number->GetText(), "-1");

  auto hidden = std::make_shared<RzKartBodyUnitCfg>(), shown = std::make_shared<RzKartBodyUnitCfg>();
  shown->_isShow = 1;
  auto* choice = Make<UIFactoryView::AssembleCell>();
  EXPECT_TRUE(choice->SetData(shown));
  EXPECT_FALSE(choice->SetData(hidden));
}
