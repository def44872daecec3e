// The menus' 3D showroom. Scripts choose what is on the turntable, the background, and the camera's view. Its objects
// are looked up each time the menu scene opens.
#pragma once

#include <string>
#include <vector>

#include "core/Modules.h"
#include "engine/Camera.h"
#include "engine/Event.h"
#include "engine/PointerEvents.h"

class AutoMoveAndRotate;
class KartDynamicBase;
class KartShow;
namespace engine {
class Animator;
}

class UI3DControl : public Control {
 public:
  using SceneObject = engine::SceneObject;
  enum class em_Type { em_Char, em_Kart, em_Wheel, em_All };

  UI3DControl() : Control("UI3DControl") {}
  void OnGameSceneInit();
  void OnSet3DShowDefaultPos();

  // ---- events for KartShow ----
  engine::Event<int, int, int> EventChangeRole;           // driver, skin, hat
  engine::Event<int, int, bool> EventChangeKart;          // kart, skin, without the driver
  engine::Event<int, bool> EventChangeWheel;              // wheels, without the driver
  engine::Event<const std::vector<int>&> EventChangeAll;  // in the order of ShownParts
  void SendEventChangeRole(int value, int roleSkinId) { EventChangeRole.Raise(value, roleSkinId, 0); }
  void SendEventChangeKart(int value, bool hideRole) { EventChangeKart.Raise(value, 0, hideRole); }
  void SendEventChangeWheel(int value, bool hideRole) { EventChangeWheel.Raise(value, hideRole); }
  void SendEventChangeAll(int roleId, int kartId, int wheelId, int aerialId, int roleSkinId, int hatId,
                          int kartSkinId) {
    EventChangeAll.Raise({roleId, kartId, wheelId, aerialId, roleSkinId, hatId, kartSkinId});
  }

  // ---- the main show ----
  KartShow* GetKartShow() const;
  SceneObject* ObjKartShow() const;
  // A show has been made anew. If it was the main one, so is the new one.
  void OnReCover(const KartShow& old, KartShow& made);
  // Sets one of the KartShow's ids, which is shown with its next change.
  template <int KartDynamicBase::*id>
  int ShownId() const;
  template <int KartDynamicBase::*id>
  void SetShownId(int value);
  int BoostId() const;
  void SetBoostId(int value);
  void LoadModelType(int type);
  void ResetDefKartShow(bool resetCam);
  void SetBoostOn(int id, bool isShow);
  void SetSpecAnimEnable(bool enable);
  void PlaySaveSound();
  void OnLogOut();
  void SetMainModelActive(bool show);
  void ResetDefaultModelContent();

  // ---- its driver ----
  engine::Animator* OnGetSingleAnimator() const;
  void SetCurrentAniTrigger(const std::string& trigger);
  void OnPlayImdt(const std::string& name);
  bool IsAnimatorPlaying() const;
  std::vector<int> GetAllTriggersIdx() const;

  // ---- camera ----
  engine::Camera* KartCamera() const { return kartCamera; }
  void SetKartCameraDepth(int depth);
  void SetKartCameraPos(engine::Vector3 localPos);
  void SetKartCameraRot(engine::Vector3 euler);
  void SetKartCameraScale(engine::Vector3 scale);
  void SetKartCameraTrans(engine::Vector3 localPos, engine::Vector3 euler, engine::Vector3 scale, float fov);
  void ResetKartCamera();

  // ---- backgrounds, boards, turntable ----
  SceneObject* SetNewBackground(const std::string& name);
  void ResetDefBackground();
  void SetMainBackgroundActive(bool show);
  void LoadShowBoard();
  void RemoveShowBoard();
  AutoMoveAndRotate* RotateRoot() const;
  void HandleRot(const engine::PointerEvent& event, bool isSideShow);
  void SetAutoRotateStatus(bool setOn);

  // Adds another KartShow to any object.
  void BindKartShowToGo(engine::Needed<SceneObject> go, int roleID, int kartID, int tyreID, int aerialId, int skinId,
                        int hatId, int kartSkinId, bool loadLowPoly);

  em_Type TypeNow = em_Type::em_Char;  // kept for the scripts

 private:
  struct CameraPlace {
    engine::Vector3 position, scale;
    engine::Quaternion rotation;
    float depth = 0, fieldOfView = 0;
  };

  engine::Ref<AutoMoveAndRotate> rotateRoot;
  engine::Ref<KartShow> mainKartShow;
  engine::Ref<engine::Camera> kartCamera;
  engine::Ref<SceneObject> backgroundRoot, mainBackground, showBoard, defaultBoard;
  CameraPlace defaultPlace_;
};
