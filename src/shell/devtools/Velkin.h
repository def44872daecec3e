// Takes pictures of a kart from the cameras of a studio, one file for each.
#pragma once

#include "engine/Camera.h"
#include "kart/KartDynamicBase.h"

class UIFactoryView;

class Velkin : public KartDynamicBase {
 public:
  static inline std::string DisplayFolder = "KartDisplayPrefab/";
  engine::Ref<UIFactoryView> _view;
  std::vector<engine::Ref<engine::Camera>> Cameras;
  std::string picPath;
  bool hideUI = false;  // while a picture is taken

  std::string ResourcesFolder() const override { return DisplayFolder; }
  void Start() override;
  void Update() override;

  void PerformanceChange();
  void HandleChangeRole(int value, int newRoleSkinId, int newHatId) { Change(roleId, value); }
  void HandleChangeKart(int value, int newKartSkinId) { Change(kartId, value); }
  void HandleChangeWheel(int value) { Change(wheelId, value); }

  // Handlers of buttons. The second takes the picture of the camera whose number is the button's name.
  void ClickSaveScreen(SceneObject* obj);
  void ClickSaveSingleScreen(SceneObject* obj);
  engine::Routine CaptureContinuseCameraSwitch();
  engine::Routine CaptureByEngine(engine::Ref<engine::Camera> mCamera, std::string mFileName);
  // Without the rest of the screen, in a size of its own.
  engine::Routine CaptureByCamera(engine::Ref<engine::Camera> mCamera, engine::Rect mRect, std::string mFileName);

 private:
  void Change(int& id, int value) {
    id = value;
    PerformanceChange();
  }
  SceneObject* Button(const std::string& name) const;
  int pictures_ = 0;  // being taken
};
