/*
 * Shows one progress cell for each racer of a local network race. OnRzLoadingInit looks up the
 * view under the UI root, lets InitView set up the hidden template cell, and has InitAllCells
 * build the cells from Race().lanGameData.allPlayers. From then on the cells read loadPercent from
 * that shared list by themselves in each Update. UILoadingControl stands apart from this and only
 * writes to the log.
 */
#include "menu/UIRzLoading.h"

#include <cmath>

#include "core/App.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "scripting/LuaUtil.h"
#include "setup/RzData.h"
#include "ui/UguiManager.h"

using namespace engine;
using namespace hud;
using LuaSystem::LuaUtil;

void UIRzLoadingView::RzLoadingCell::InitCell(SceneObject* object, const RzPlayerData& racer) {
  root = object;
  Idx = racer.playerIdx;
  ProgressCell = LuaUtil::Get<Slider>(object, "Bottom/Slider");
  Name = LuaUtil::Get<Text>(object, "Bottom/Name");
  Num = LuaUtil::Get<Text>(object, "Bottom/Num");
  role = LuaUtil::Get<Image>(object, "Head");
  WriteName(Name, racer.playerName);
}

// Values above 100 are cut, so 120 gives "100%". The bar gets the exact number but the text a
// rounded one: 41.7 moves the bar to 41.7 and reads "42%".
void UIRzLoadingView::RzLoadingCell::SetPercent(float value) {
  value = std::min(value, 100.0f);
  if (ProgressCell) ProgressCell->SetValue(value);
  Write(Num, std::to_string(std::lrint(value)) + "%");
}

// Idx serves as the position in allPlayers. If the list no longer reaches that far, the cell keeps
// its last value.
void UIRzLoadingView::RzLoadingCell::HandleLocalProgress() {
  const auto& racers = Race().lanGameData.allPlayers;
  if (Idx >= 0 && Idx < static_cast<int>(racers.size()))
    SetPercent(static_cast<float>(racers[static_cast<size_t>(Idx)].loadPercent));
}

void UIRzLoadingView::InitView() {
  _rzLoadingRes = LuaUtil::Child(&Owner(), "Cell");
  Show(_rzLoadingRes, false);
  _content = LuaUtil::Get<GridLayoutGroup>(&Owner(), "Scroll View/Viewport/Content");
  Show(this, true);
}

void UIRzLoadingView::InitAllCells() {
  // The old cells must go first, or a second race would add its racers below those of the first.
  if (_content) GameObjectUtils::DestroyChildren(_content->Owner());
  Reset();
  for (const RzPlayerData& racer : Race().lanGameData.allPlayers) InitCell(racer);
}

void UIRzLoadingView::InitCell(const RzPlayerData& racer) {
  if (!_rzLoadingRes || !_content) return;
  SceneObject* made = Instantiate(*_rzLoadingRes, &_content->GetTransform());
  // The template was hidden by InitView and its copy starts hidden too.
  made->SetActive(true);
  auto* cell = made->AddComponent<RzLoadingCell>();
  cell->InitCell(made, racer);
  made->name = std::to_string(racer.playerIdx);
  _dictCell[racer.playerIdx] = cell;
}

// An index without a cell, or one whose cell is gone, is ignored.
void UIRzLoadingView::SetPercent(int index, float value) {
  auto found = _dictCell.find(index);
  if (found != _dictCell.end() && found->second) found->second->SetPercent(value);
}

void UIRzLoadingControl::OnRzLoadingInit() {
  if (View) {
    Show(View, true);
  } else {
    Transform* root = App::uiManager ? App::uiManager->UIRoot() : nullptr;
    View = LuaUtil::Get<UIRzLoadingView>(root ? &root->Owner() : nullptr, "UI_LanLoading");
    // View stays empty here, so the next call searches again.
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
