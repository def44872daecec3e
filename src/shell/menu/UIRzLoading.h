// How far each racer has loaded a race on the local network, and the loading screen of older menus.
#pragma once

#include <map>
#include <string>

#include "core/Modules.h"
#include "engine/Event.h"
#include "engine/Layout.h"
#include "engine/Text.h"
#include "engine/Widgets.h"
#include "setup/RzPlayerData.h"

// Lists the racers of a local network race with how far each has loaded, and declares the two
// controls for loading screens. UIRzLoadingControl owns the way in: it finds the view once, then
// shows it and has its cells rebuilt for each race. InitView must come before InitAllCells, since
// cells are copied from the template that it finds.
class UIRzLoadingView : public engine::Component {
 public:
  // A racer, and how much he has loaded.
  class RzLoadingCell : public engine::Component {
   public:
    engine::Ref<engine::SceneObject> root;
    // The racer's playerIdx, which is also the key of his cell in _dictCell.
    int Idx = 0;
    engine::Ref<engine::Slider> ProgressCell;
    engine::Ref<engine::Text> Name, Num;
    engine::Ref<engine::Image> role;
    void InitCell(engine::SceneObject* object, const RzPlayerData& racer);
    void SetPercent(float value);
    void HandleLocalProgress();
    // Progress is fetched in every frame, so nobody has to push it to the cell.
    void Update() override { HandleLocalProgress(); }
  };

  void InitView();
  void InitAllCells();
  void InitCell(const RzPlayerData& racer);
  // Only forgets the cells; InitAllCells destroys their objects beforehand.
  void Reset() { _dictCell.clear(); }
  void SetPercent(int index, float value);

 private:
  engine::Ref<engine::SceneObject> _rzLoadingRes;  // a hidden cell
  engine::Ref<engine::GridLayoutGroup> _content;
  std::map<int, engine::Ref<RzLoadingCell>> _dictCell;
};

class UIRzLoadingControl : public Control {
 public:
  UIRzLoadingControl() : Control("UIRzLoadingControl") {}
  struct UIRzLoadingModel : Model {
    explicit UIRzLoadingModel(UIRzLoadingControl* owner) : Model("UIRzLoadingModel"), control(owner) {}
    UIRzLoadingControl* control;
  } model{this};
  engine::Event<float> EventLoacalProgress;
  // Empty until the first OnRzLoadingInit finds it, then kept and only shown or hidden.
  engine::Ref<UIRzLoadingView> View;
  void OnRzLoadingInit();
  void OnRzLoadingHide();
};

// Only writes what it is asked for.
class UILoadingControl : public Control {
 public:
  UILoadingControl() : Control("UILoadingControl") {}
  struct UILoadingModel : Model {
    explicit UILoadingModel(UILoadingControl* owner) : Model("UILoadingModel"), control(owner) {}
    UILoadingControl* control;
  } model{this};
  void ShowBigLoading(const std::string& title);
  void SetLoadingTitle(const std::string& title);
  void HideBigLoading();
  void SetErrorTitle(const std::string& error);
  void ShowRandomSceneTip(bool show) {}
  void ShowHealthGame(bool show);
};
