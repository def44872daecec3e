#include "menu/UIRzLoading.h"

#include <cmath>

#include "core/App.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "race/RzData.h"
#include "ui/UguiManager.h"

using namespace engine;
using namespace hud;

template <class T>
static T* At(Transform* root, const char* path) {
  Transform* found = root ? root->Find(path) : nullptr;
  return found ? found->GetComponent<T>() : nullptr;
}

void UIRzLoadingView::RzLoadingCell::InitCell(SceneObject* object, const RzPlayerData& racer) {
  root = object;
  Idx = racer.playerIdx;
  Transform* place = &object->GetTransform();
  ProgressCell = At<Slider>(place, "Bottom/Slider");
  Name = At<Text>(place, "Bottom/Name");
  Num = At<Text>(place, "Bottom/Num");
  role = At<Image>(place, "Head");
  WriteName(Name, racer.playerName);
}

void UIRzLoadingView::RzLoadingCell::SetPercent(float value) {
  value = std::min(value, 100.0f);
  if (ProgressCell) ProgressCell->SetValue(value);
  Write(Num, std::to_string(std::lrint(value)) + "%");
}

void UIRzLoadingView::RzLoadingCell::HandleLocalProgress() {
  const auto& racers = Race().lanGameData.allPlayers;
  if (Idx >= 0 && Idx < static_cast<int>(racers.size()))
    SetPercent(static_cast<float>(racers[static_cast<size_t>(Idx)].loadPercent));
}

void UIRzLoadingView::InitView() {
  Transform* cell = GetTransform().Find("Cell");
  _rzLoadingRes = cell ? &cell->Owner() : nullptr;
  Show(_rzLoadingRes, false);
  _content = At<GridLayoutGroup>(&GetTransform(), "Scroll View/Viewport/Content");
  Show(this, true);
}

void UIRzLoadingView::InitAllCells() {
  if (_content) GameObjectUtils::DestroyChildren(_content->Owner());
  Reset();
  for (const RzPlayerData& racer : Race().lanGameData.allPlayers) InitCell(racer);
}

void UIRzLoadingView::InitCell(const RzPlayerData& racer) {
  if (!_rzLoadingRes || !_content) return;
  SceneObject* made = Instantiate(*_rzLoadingRes, &_content->GetTransform());
  made->SetActive(true);
  auto* cell = made->AddComponent<RzLoadingCell>();
  cell->InitCell(made, racer);
  made->name = std::to_string(racer.playerIdx);
  _dictCell[racer.playerIdx] = cell;
}

void UIRzLoadingView::SetPercent(int index, float value) {
  auto found = _dictCell.find(index);
  if (found != _dictCell.end() && found->second) found->second->SetPercent(value);
}

void UIRzLoadingControl::OnRzLoadingInit() {
  if (View) {
    Show(View, true);
  } else {
    View = At<UIRzLoadingView>(App::uiManager ? App::uiManager->UIRoot() : nullptr, "UI_LanLoading");
    if (!View) return;
    View->InitView();
  }
  View->InitAllCells();
}
void UIRzLoadingControl::OnRzLoadingHide() { Show(View, false); }

// ---- the loading screen ----

void UILoadingControl::ShowBigLoading(const std::string& title) {
  Log::LogGameState("ShowBigLoading, title:{0}", title);
  SetLoadingTitle(title);
}
void UILoadingControl::SetLoadingTitle(const std::string& title) {
  Log::LogGameState("SetLoadingTitle, title:{0}", title);
}
void UILoadingControl::HideBigLoading() { Log::LogGameState("HideBigLoading"); }
void UILoadingControl::SetErrorTitle(const std::string& error) {
  Log::LogGameState("SetErrorTitle, title:{0}", error);
  if (!error.empty()) Log::LogError(error);
}
void UILoadingControl::ShowHealthGame(bool show) { Log::LogGameState("ShowHealthGame, bShow:{0}", show); }

static void DescribeLoading() {
  Describe<UIRzLoadingView::RzLoadingCell>("UIRzLoadingView.RzLoadingCell", "Component");
  Describe<UIRzLoadingView>("UIRzLoadingView", "Component");
}
static const engine::Description loading(&DescribeLoading);
