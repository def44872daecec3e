// On the loading screen's view: shows the progress, a picture and tips.
#pragma once

#include "engine/Widgets.h"

class LoadingPercent : public engine::Component {
 public:
  engine::Ref<engine::Text> percentText, loadingTips, courseName;
  engine::Ref<engine::Slider> percentSlider;
  // Holds the small picture "MixSmall"; the other two are the view's own "Normal" and "NormalFullScreen".
  engine::Ref<engine::SceneObject> _objMixType;
  // Shown in place of the pictures: on the way to the menu, and for beginners.
  engine::Ref<engine::SceneObject> _objNewEntrance, _objFirstEnter, _objGameToMenu, _objFirstPiaoyi;

  // Begins to show one loading. `func` is called when a picture has been chosen.
  void OnInit(bool isEnterGame, const engine::Function& func, bool isToMenu);
  // Chooses a picture that fits the player's level.
  void GetCurrentShowType(bool isShow);
  // Called whenever a kart has been built; `amount` are still to come.
  void SetPercent(int cur, int amount);
  // Follows the loading; called every frame.
  void SetValue();
  void SetLoadingType() {}  // the pictures follow from the player's level

  // After all that begins a race: the first picture already shows its course.
  void LateUpdate() override;
  void OnDisable() override;

 private:
  void Follow(float percent);
  void Show(engine::SceneObject* special, bool inPlaceOfPictures);
  void ShowCourse();
  bool ShowPicture(const std::string& name);
  void NextTip();

  engine::Ref<engine::Image> _imgContent, _imgFullScreen, _imgMixType;
  engine::Ref<engine::Image> picture_;  // the one of them that is shown on the way to a race
  engine::Ref<engine::Sprite> shown_;   // what it shows
  bool isFromTable_ = false;            // the table of tips names pictures: they stand in place of the course's
  int course_ = -1;
  engine::Connection batches_;
  float targetPer = 0, curPer = 0;
  int curPerInt = -1;
  float tipStayTime = 0, curTipStayedTime = 0;  // seconds
  bool isLoadKart = false;
  bool begun_ = false;  // since OnInit; until then the view stays as its template has it
};

// A component of older loading screens. It does nothing.
class LoadingUISelector : public engine::Component {};
