#include "race/LoadingPercent.h"

#include <malloc.h>

#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "core/Modules.h"
#include "core/ScriptCall.h"
#include "engine/Console.h"
#include "engine/Frame.h"
#include "engine/Texture.h"
#include "engine/Time.h"
#include "race/SceneControl.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "ui/UIHelper.h"

using namespace engine;
using namespace LuaSystem;

static RzLoadingData& Request() { return RzData::Instance().loadingData; }
static int PlayerLevel() { return LuaValue::GetPb<int>("RzLuaData.uintUserLev"); }

// ---- the beginning of a loading ----

void LoadingPercent::OnInit(bool isEnterGame, const Function& func, bool isToMenu) {
  for (SceneObject* special :
       {_objNewEntrance.Get(), _objGameToMenu.Get(), _objFirstEnter.Get(), _objFirstPiaoyi.Get()})
    UIHelper::Active(special, false);
  _imgContent = UIHelper::GetImg(this, "Normal");
  _imgFullScreen = UIHelper::GetImg(this, "NormalFullScreen");
  _imgMixType = UIHelper::GetImg(_objMixType, "MixSmall");
  // From the first kart that has been built on, the bar follows the karts.
  if (SceneControl* scene = MM::Get().scene; scene && scene->EventBatchFinish.Empty())
    batches_ = scene->EventBatchFinish.Connect(this, [this](int cur, int amount) { SetPercent(cur, amount); });

  isLoadKart = false;  // karts may also have been built while this view was hidden
  picture_ = nullptr;
  course_ = -1;
  if (courseName) courseName->SetText("");
  targetPer = curPer = 0;
  curPerInt = -1;
  Follow(0);
  tipStayTime = RzConfig::Instance().WorldGlobalCfg.loading_tips_stay_time;
  curTipStayedTime = tipStayTime;  // the first tip is shown at once
  begun_ = true;
  bool entering = !isToMenu && (isEnterGame || Request().nextState == RzGameStateEnum::GS_InGame);
  int state = LuaValue::Get<int>("RzLuaData.CreatState");
  if (state == 3) {
    Show(entering ? _objNewEntrance : _objFirstEnter, entering);
  } else if (!entering) {
    Show(_objGameToMenu, false);
  } else if (state == 1) {
    Show(_objFirstPiaoyi, true);
  } else {
    GetCurrentShowType(true);
    if (func) func();
  }
  Guarded([&] { LuaUtil::CallMethod("Game", "OnShowLoading", entering); });
}

void LoadingPercent::Show(SceneObject* special, bool inPlaceOfPictures) {
  if (special && inPlaceOfPictures) {
    UIHelper::Active(_imgContent, false);
    UIHelper::Active(_imgFullScreen, false);
  }
  UIHelper::Active(special, true);
}

void LoadingPercent::GetCurrentShowType(bool isShow) {
  auto row = ConfigHelper::GetLoadCfgByLev(PlayerLevel());
  if (!row) return;
  constexpr int FullScreen = 1, Mixed = 2;
  int kind = row->_typeId;
  UIHelper::Active(_imgContent, kind != FullScreen && kind != Mixed);
  UIHelper::Active(_imgFullScreen, kind == FullScreen);
  UIHelper::Active(_objMixType, kind == Mixed);
  picture_ = kind == Mixed ? _imgMixType : kind == FullScreen ? _imgFullScreen : _imgContent;
  isFromTable_ = isShow && ShowPicture(ConfigHelper::GetRandomPicByCfg(*row));
}

// If the picture is missing, the last one stays: an image without a sprite is a white screen.
bool LoadingPercent::ShowPicture(const std::string& name) {
  Sprite* sprite = name.empty() || !picture_ ? nullptr : ResourceManager::LoadSingleSpriteSync("LoadingAtlas", name);
  if (sprite) picture_->SetSprite(shown_ = sprite);
  return sprite;
}

// Which course it will be is known soon after the screen shows.
void LoadingPercent::ShowCourse() {
  if (!picture_ || Request().nextState != RzGameStateEnum::GS_InGame || Race().trackId == course_) return;
  course_ = Race().trackId;
  auto track = ConfigHelper::GetTrackById(course_);
  if (!track) return;
  if (!isFromTable_) ShowPicture(track->trackSpriteName);
  if (courseName) courseName->SetText(LocalizationMgr::GetTextById("Track_" + std::to_string(course_)).value_or(""));
}

// ---- as it goes on ----

// Up to 95 percent the bar moves smoothly, by its whole length in a second at most. The rest is shown at once.
void LoadingPercent::Follow(float percent) {
  targetPer = Clamp01(percent);
  curPer = targetPer < 0.95f ? std::min(curPer + Time::deltaTime, targetPer) : targetPer;
  if (percentSlider) percentSlider->SetValue(curPer);
  int whole = std::clamp(static_cast<int>(curPer * 100), 0, 100);
  if (isLoadKart || whole == curPerInt) return;
  curPerInt = whole;
  if (percentText) percentText->SetText(std::to_string(whole) + "%");
}

void LoadingPercent::LateUpdate() {
  ShowCourse();
  SetValue();
}

void LoadingPercent::SetValue() {
  if (isLoadKart || !begun_) return;
  Follow(Request().loadingPercent);
  if (curTipStayedTime >= tipStayTime && loadingTips)
    NextTip();
  else
    curTipStayedTime += Time::deltaTime;
}

void LoadingPercent::NextTip() {
  if (!loadingTips) return;
  console::Info("change txt");
  curTipStayedTime = 0;
  loadingTips->SetText(ConfigHelper::GetTipFromLevel(PlayerLevel(), -1).value_or(""));
}

void LoadingPercent::SetPercent(int, int amount) {
  isLoadKart = true;
  float& percent = Request().loadingPercent;
  percent = amount > 0 ? percent + (1 - percent) / static_cast<float>(amount) : 1;
  Follow(percent);
}

void LoadingPercent::OnDisable() {
  // The pictures are large; the next loading makes them anew. They and all else that only loading needed go back to the
  // system.
  if (shown_) {
    if (picture_) picture_->SetSprite(nullptr);
    constexpr uint32_t kUnused = 2;  // the bundle refers to both, this view to the sprite, and that one to the texture
    if (shown_.Count() == kUnused) {
      if (shown_->texture.Count() == kUnused) DestroyNow(shown_->texture);
      DestroyNow(shown_);
    }
    shown_ = nullptr;
  }
  frame::AfterDestruction([] { malloc_trim(0); });
  isLoadKart = false;
  LuaUtil::CallMethod("Game", "OnHideLoading");
}

static void DescribeLoadingPercent() {
  using L = LoadingPercent;
  Describe<LoadingUISelector>("LoadingUISelector", "Component");
  Describe<L>("LoadingPercent", "Component")
      .Field("percentText", &L::percentText)
      .Field("loadingTips", &L::loadingTips)
      .Field("courseName", &L::courseName)
      .Field("percentSlider", &L::percentSlider)
      .Field("_objMixType", &L::_objMixType)
      .Field("_objNewEntrance", &L::_objNewEntrance)
      .Field("_objFirstEnter", &L::_objFirstEnter)
      .Field("_objGameToMenu", &L::_objGameToMenu)
      .Field("_objFirstPiaoyi", &L::_objFirstPiaoyi);
}
static const Description kLoadingPercentTypes(&DescribeLoadingPercent);
