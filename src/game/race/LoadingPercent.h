// On the loading screen's view: how far it is, and something to look at and to read meanwhile.
#pragma once

#include "engine/Widgets.h"

class LoadingPercent : public engine::Component {
 public:
  engine::Ref<engine::Text> percentText, loadingTips;
  engine::Ref<engine::Slider> percentSlider;
  // Holds the small picture "MixSmall"; the other two are the view's own "Normal" and "NormalFullScreen".
  engine::Ref<engine::SceneObject> _objMixType;
  // In place of the pictures: on the way to the menu, and for players who are still at the very beginning.
  engine::Ref<engine::SceneObject> _objNewEntrance, _objFirstEnter, _objGameToMenu, _objFirstPiaoyi;

  // For one loading. `func` is called when a picture has been chosen.
  void OnInit(bool isEnterGame, const engine::Function& func, bool isToMenu);
  // The picture that fits the player's level.
  void GetCurrentShowType(bool isShow);
  // While karts are being built they tell how far it is: so many are still to come.
  void SetPercent(int cur, int amount);

  void Update() override { SetValue(); }
  void OnDisable() override;

 private:
  void SetValue();
  void Follow(float percent);
  void Show(engine::SceneObject* special, bool inPlaceOfPictures);
  void NextTip();

  engine::Ref<engine::Image> _imgContent, _imgFullScreen, _imgMixType;
  engine::Connection batches_;
  float targetPer = 0, curPer = 0;
  int curPerInt = -1;
  float tipStayTime = 0, curTipStayedTime = 0;  // seconds
  bool isLoadKart = false;
  bool begun_ = false;  // before, the view is as its template made it
};

// Content places it on loading screens of an older kind. It does nothing.
class LoadingUISelector : public engine::Component {};
