// The one object through which scripts reach the interface and the game. Made anew at every start. Other folders add
// what scripts ask of them, in their files named ...ForScripts.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Layout.h"
#include "engine/Routine.h"
#include "engine/Widgets.h"
#include "ui/WordFilter.h"

namespace mygui {

class MyPanel;
struct PanelInfo;

class UguiManager {
 public:
  // Finds the roots of the interface and reads the list of words that names must not hold.
  void Init();

  // ---- roots, loading screen, menu scene ----
  engine::Transform* UIRoot() const { return _root; }
  engine::Camera* UICamera() const { return _uiCamera; }
  void AddRootLua();
  void OperateCommonBack(bool ret);
  void HideMainUI();
  void ActiveSdk(bool ret);
  void QuitApp();
  void ShowLoading(bool ret, bool isTrigger, engine::Function func, bool isToMenu);
  // Hides the interface as soon as the loading screen covers it.
  engine::Routine HideMainAfterLoading();
  bool isTutorial = false;  // the next return to the menu ends a lesson

  // ---- on the way to the menu and to races; see facade/MenuScene.cpp ----
  void OpenGameScene(std::function<void()> onReady);
  void OnSet3DShowDefaultPos();
  void OnTestInit();
  void SetupLoading(bool isTrigger, engine::Function func, bool isToMenu);

  // ---- objects of the interface ----
  void ShowPanels(const std::string& uiName, bool ret);
  void SetLayerStringRecursively(engine::SceneObject* obj, const std::string& layer);
  // See GameObjectUtils.
  static void ForeachTransform(engine::Transform& root, const std::function<bool(engine::Transform&)>& visitor);
  void DeleteChildren(engine::Needed<engine::SceneObject> obj);
  // The program brings one font, "WenQuanYi Micro Hei".
  engine::Font* GetFontByName(const std::string& name);
  engine::SceneObject* GetResLoadGO(const std::string& resName);
  void SetLoopListLength(engine::Needed<engine::SceneObject> list, int len,
                         std::function<void(engine::SceneObject*, int)> createdFunc);
  void OnEditEnd(engine::Needed<engine::InputField> field, engine::Function f);
  void OnValueChange(engine::Needed<engine::InputField> field, engine::Function f);
  void OnScrollValueChange(engine::Needed<engine::ScrollRect> scroll, engine::Function f);
  void OnSetLayoutLeft(engine::Needed<engine::HorizontalLayoutGroup> group, int left) { group->padding.left = left; }
  void OnChangePadding(engine::Needed<engine::Transform> tr, int value);
  void SetPosWorldToRectTrans(engine::Needed<engine::RectTransform> rt, engine::Vector3 realPos, engine::Camera* cam);
  engine::Vector2 GetUiPosFromTrans(engine::Transform* trans, engine::Camera* cam);

  // ---- roots for panels of MyPanel ----
  // The game has none to give, so nothing of such a panel is seen. Whoever shows one puts other functions here.
  static inline std::function<std::shared_ptr<PanelInfo>(const std::string& name, MyPanel& mp)> CreatePanelInfo =
      [](const std::string&, MyPanel&) { return std::shared_ptr<PanelInfo>(); };
  static inline std::function<void(PanelInfo&)> UpdateAlpha = [](PanelInfo&) {}, UpdateOrder = [](PanelInfo&) {};
  static void HidePanel(PanelInfo& pi, bool ret) {}

  WordFilter words;
  // Reports a step of a lesson to the publisher's platform.
  static void SendMarkStep(const std::string& tag, int mainId, int subId, const std::string& ext);

 private:
  std::string UIPath = "UI_";
  engine::Ref<engine::Transform> _root, _loadingRoot;
  engine::Ref<engine::SceneObject> _commonBack;
  engine::Ref<engine::Camera> _uiCamera;
};

}  // namespace mygui
