// The course from above, with a head for each kart.
#pragma once

#include <functional>
#include <map>

#include "engine/Camera.h"
#include "engine/Event.h"
#include "engine/Ui.h"

class Rondel;

class MiniMapHeadItem : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sprite>> blueRoleRes, redRoleRes;  // by driver
  engine::Ref<engine::Image> myBack, headIcon;
  void SetItemInfo(bool isMain, uint8_t team, int roleId);
};

class MiniMapCtrl : public engine::Component {
 public:
  std::string pngDir = "/Art/MiniMapOutput/";
  bool ArtTestMode = false;             // the camera draws the map live
  bool OutputPng = false;               // a mark for artists, which nothing here reads
  engine::Ref<engine::Camera> miniCam;  // none: that of the course
  engine::Vector2 mapOffset;            // where the panel stands, from its anchor
  engine::Ref<engine::Texture> renderTx;
  engine::Ref<engine::SceneObject> headItem;
  engine::Ref<engine::RawImage> mapImg;
  engine::Ref<engine::RectTransform> headItemRoot;
  engine::Ref<engine::RectTransform> rootRT;  // nothing here reads it: heads lie on the picture
  bool isMapShow = true, isInitialized = false;

  // Calls `succAct` once the map's picture is loaded, or `failAct` when there is none.
  void OnInitialFinish(std::function<void()> succAct, std::function<void()> failAct);
  void SetMinimapActive(bool enable);
  void OnNetWeak(bool isWeak) { isWeakNet = isWeak; }
  // Saves what the map's camera sees into the data folder, for the artists who draw the maps.
  engine::Routine WritePng();
  void Start() override;
  void Update() override;

 private:
  void Fail();
  void TakePicture(engine::Texture* picture);
  MiniMapHeadItem* HeadOf(const Rondel& kart);

  std::map<int, engine::Ref<MiniMapHeadItem>> kartsList;  // by player
  std::function<void()> initialSuccFunc, initialFailFunc;
  engine::Connection netWeak_;
  bool isWeakNet = false;
};
