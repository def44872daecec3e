// Names over karts, and signs for what flies.
#pragma once

#include "engine/Text.h"

// A racer's name over his kart, or at the screen's edge, pointing to him.
class InGameHud : public engine::Component {
 public:
  engine::Ref<engine::Image> headIcon;
  engine::Ref<engine::Text> nameRight, nameLeft;
  engine::Ref<engine::SceneObject> nameRightObj, nameLeftObj;
  engine::Ref<engine::RectTransform> backPoint;
  std::vector<engine::Ref<engine::Sprite>> backRes;  // no team, red, blue
  std::vector<engine::Ref<engine::Sprite>> roleRes;  // by driver

  void SetName(const std::string& name);
  void SetIcon(int roleId);
  void SetTeam(uint8_t team);
  void SetDir(float x, float y);
  void SetDir(engine::Vector2 dir) { SetDir(dir.x, dir.y); }
  void SetSide(bool isLeft);
  engine::RectTransform* SelfTrans() const;
  // Comes and goes softly; for tags that would lie on each other. Whether there is anything of it to see.
  bool Fade(bool seen);
  float distance = 0;  // metres from the camera
  // Of a marker: whether its racer is near and out of sight, on which side he drives, and where in the row it stands
  // (both -1 to 1).
  bool isWanted = false;
  float side = 0, place = 0;
  void Start() override { SetSide(true); }

 private:
  engine::Ref<engine::CanvasGroup> group_;
};

// An item that flies at the player.
class ToolTipUI : public engine::Component {
 public:
  void InitToolTip(int key, int tarId, engine::Transform* trans);
  int Key() const { return _keyValue; }
  void Update() override;

 private:
  engine::Ref<engine::Transform> _toolTrans, _targetTrans;
  engine::Ref<engine::Image> _skillIcon, _fill;
  int _keyValue = 0, _targetId = 0;
  float time = 0;  // seconds until it arrives
};
