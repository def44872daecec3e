/*
 * Puts a head for each kart on a picture of the course. Start gets the picture from the image
 * itself, from a loaded sprite or, in ArtTestMode, from the camera; TakePicture then opens the
 * map, or Fail hides it. Both call functions that OnInitialFinish stores, so these have to be set
 * before the outcome is known. After that Update asks HeadOf for each kart's head and places it
 * with the map's camera, which is still needed for this when it no longer draws.
 */
#include "hud/MiniMapCtrl.h"

#include "core/Folders.h"
#include "engine/Files.h"
#include "engine/Graphics.h"
#include "engine/Routine.h"
#include "engine/SceneLoading.h"
#include "engine/Texture.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/RankPanelCtrl.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "resource/ResourceManager.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;
using LuaSystem::ResourceManager;

void MiniMapHeadItem::SetItemInfo(bool isMain, uint8_t team, int roleId) {
  constexpr uint8_t kRed = 0, kBlue = 1;
  if (myBack) myBack->SetEnabled(isMain);
  // An unknown team leaves the icon as it is. Racers without a team use the blue pictures.
  if (team != kRed && team != kBlue && team != RzPlayerData::kNoTeam) return;
  SetSprite(headIcon, At(team == kRed ? redRoleRes : blueRoleRes, roleId));
}

// ---- the picture ----

void MiniMapCtrl::Start() {
  if (!miniCam)
    if (SceneObject* found = scenes::FindObject("TrackRoot/MiniMapCamera")) miniCam = found->GetComponent<Camera>();
  if (!miniCam || !mapImg) return Fail();
  if (ResourceManager::IsInitialized && !mapImg->texture) {
    Show(mapImg, false);
    ResourceManager::LoadCommonSprite("Minimap", scenes::Active().name, [self = Ref<MiniMapCtrl>(this)](Sprite* map) {
      // The load may finish after the panel is gone, which the Ref shows.
      if (!self) return;
      if (!map) return self->Fail();
      if (!map->texture) return;
      // Its part of a texture that it may share.
      auto width = static_cast<float>(map->texture->Width()), height = static_cast<float>(map->texture->Height());
      // Scaled from pixels to parts of the texture: x 512 and width 256 in one 1024 wide give 0.5
      // and 0.25.
      self->mapImg->uvRect = {map->rect.x / width, map->rect.y / height, map->rect.width / width,
                              map->rect.height / height};
      self->TakePicture(map->texture);
    });
    return;
  }
  miniCam->targetTexture = renderTx;
  miniCam->SetEnabled(ArtTestMode);
  if (ArtTestMode)
    mapImg->texture = renderTx;
  else if (SceneObject* road = scenes::FindObject("TrackRoot/RoadCamera"))
    road->SetActive(false);
  // Outside ArtTestMode the picture must already be set on mapImg to get past this point.
  mapImg->texture ? TakePicture(mapImg->texture) : Fail();
}

void MiniMapCtrl::Fail() {
  if (initialFailFunc) initialFailFunc();
  Show(this, false);
}

void MiniMapCtrl::TakePicture(Texture* picture) {
  mapImg->texture = picture;
  if (!ArtTestMode && miniCam) miniCam->SetEnabled(false);
  Show(mapImg, true);
  Show(headItem, false);
  if (RectTransform* panel = Owner().GetRect()) panel->SetAnchoredPosition(mapOffset);
  Show(headItemRoot, true);
  // Set before the callback, so that it can already call SetMinimapActive, which ignores calls
  // until then.
  isInitialized = true;
  if (initialSuccFunc) initialSuccFunc();
  isWeakNet = RzVWorld::Instance().isNetWeak;  // it may have become so while nobody saw the map
  if (UIManager* hud = UIManager::Instance())
    netWeak_ = hud->onNetWeakCallback.Connect(this, [this](bool isWeak) { OnNetWeak(isWeak); });
}

Routine MiniMapCtrl::WritePng() {
  // By the end of the frame the camera has drawn into renderTx.
  co_yield EndOfFrame();
  if (!renderTx) co_return;
  int width = 0, height = 0;
  auto pixels = Graphics::Get().ReadBack(renderTx, width, height);
  if (!pixels.empty())
    files::Write(Folders::DataPath() + pngDir + scenes::Active().name + ".png", EncodePng(width, height, pixels));
}

void MiniMapCtrl::OnInitialFinish(std::function<void()> succAct, std::function<void()> failAct) {
  initialSuccFunc = std::move(succAct);
  initialFailFunc = std::move(failAct);
}

void MiniMapCtrl::SetMinimapActive(bool enable) {
  // A call before the picture is there is dropped, not remembered.
  if (!isInitialized) return;
  isMapShow = enable;
  Show(mapImg, enable);
  Show(headItemRoot, enable);
  for (auto& [player, head] : kartsList) Show(head, enable);
}

// ---- the heads ----

MiniMapHeadItem* MiniMapCtrl::HeadOf(const Rondel& kart) {
  // A reference into the map, so filling `head` below stores it. The entry stays empty while the
  // racer's data is missing, and the next frame tries again.
  Ref<MiniMapHeadItem>& head = kartsList[kart.player_idx];
  if (head || !headItem || !headItemRoot) return head;
  const RzPlayerData* racer = Race().GetPlayerData(kart.player_idx);
  if (!racer) return nullptr;
  SceneObject* made = Instantiate(*headItem, headItemRoot);
  head = made->GetComponent<MiniMapHeadItem>();
  if (head) head->SetItemInfo(kart.IsSelf(), racer->teamId, racer->charId);
  made->GetTransform().SetLocalScale(kOne * (kart.IsSelf() ? 1 : 0.75f));
  made->SetActive(true);
  return head;
}

void MiniMapCtrl::Update() {
  if (!isInitialized || !isMapShow || !miniCam || !headItemRoot) return;
  Vector2 size = headItemRoot->Size();
  for (const auto& kart : RzVWorld::Instance().AllKartInGame()) {
    MiniMapHeadItem* head = kart ? HeadOf(*kart) : nullptr;
    if (!head) continue;
    Show(head, !RankPanelCtrl::IsSentHome(kart->kartRank));
    // Viewport coordinates run from 0 to 1 across the view, so 0.5 is taken off to measure from
    // the middle. At x 0.75, with an aspect of 16:9 and a map 300 high, the head stands 0.25 *
    // 1.78 * 300 = 133 to the right.
    Vector3 at = miniCam->WorldToViewportPoint(kart->GetTransform().Position());
    // The camera has the shape of the screen, the map one of its own: only heights are the same.
    head->Owner().GetRect()->SetAnchoredPosition({(at.x - 0.5f) * miniCam->Aspect() * size.y, (at.y - 0.5f) * size.y});
    // The own kart's state is the one kept by OnNetWeak; the others carry theirs themselves.
    if (Transform* mark = head->GetTransform().Find("WeakNet"))
      Show(mark, kart->IsSelf() ? isWeakNet : kart->isWeakNet);
    // The last sibling is drawn on top, so other heads do not cover the player's own. The check
    // avoids reordering when it is already last.
    if (kart->IsSelf() && head->GetTransform().SiblingIndex() != headItemRoot->ChildCount() - 1)
      head->GetTransform().SetAsLastSibling();
  }
}

static void DescribeMiniMap() {
  Describe<MiniMapHeadItem>("MiniMapHeadItem", "Component")
      .Field("blueRoleRes", &MiniMapHeadItem::blueRoleRes)
      .Field("redRoleRes", &MiniMapHeadItem::redRoleRes)
      .Field("myBack", &MiniMapHeadItem::myBack)
      .Field("headIcon", &MiniMapHeadItem::headIcon);
  using M = MiniMapCtrl;
  Describe<M>("MiniMapCtrl", "Component")
      .Field("pngDir", &M::pngDir)
      .Field("ArtTestMode", &M::ArtTestMode)
      .Field("OutputPng", &M::OutputPng)
      .Field("miniCam", &M::miniCam)
      .Field("mapOffset", &M::mapOffset)
      .Field("renderTx", &M::renderTx)
      .Field("headItem", &M::headItem)
      .Field("mapImg", &M::mapImg)
      .Field("headItemRoot", &M::headItemRoot)
      .Field("rootRT", &M::rootRT);
}
static const engine::Description miniMap(&DescribeMiniMap);
