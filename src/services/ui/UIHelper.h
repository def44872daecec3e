// Short ways to common steps on the interface, for scripts and the game. An object may be given as itself, as one of
// its components or as its transform. A child path may be empty: the object itself. What is missing is left alone.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Ui.h"
#include "ui/EventTriggerListener.h"

class ClickListener;
class ToggleButton;

struct UIHelper {
  using Object = engine::Object;
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;
  using Text = std::string;
  using Clicked = std::function<void(SceneObject*)>;

  static SceneObject* ToGameObject(Object* obj);
  static Transform* ToTransform(Object* obj);
  static bool IsValid(Object* obj) { return obj && !engine::IsDying(obj); }

  // ---- showing and hiding ----
  static void Active(Object* obj, bool bActive, const Text& childName = {});
  // Children of that name become `bActive`, all others the opposite. Returns the last child of that name.
  static Transform* ActiveSoleChild(Object* obj, bool bActive, const Text& childName = {});
  static SceneObject* HideAllChild(Object* obj);
  // Shows or hides the object and all below it whose names begin with `name`.
  static void OperWithName(Object* obj, const Text& name, bool oper);
  static void Translucence(Object* obj, float val, const Text& childName = {});
  static void DoFade(Object* obj, float from, float to, float time, bool isSingle, const engine::Function& func);

  // ---- children ----
  static Transform* Find(Object* obj, const std::optional<Text>& childName);
  template <class T>
  static T* Part(Object* obj, const Text& childName = {}) {
    Transform* found = Find(obj, childName);
    return found ? found->Owner().GetComponent<T>() : nullptr;
  }
  static Transform* FindByIndex(Object* obj, int index);
  // Where there is no such child, a copy of the template becomes one.
  static Transform* FindWithCreate(Object* obj, const Text& childName, Object* instObj);
  static Transform* FindWithCreateByIndex(Object* obj, int index, Object* instObj);
  static void ForeachChild(Object* obj, const std::function<void(Transform*, int)>& func);

  // ---- texts ----
  static void SetText(Object* obj, const Text& strText, const Text& childName = {});
  // Shows the text with this id in the player's language.
  static void SetTextId(Object* obj, const Text& strId, const Text& childName = {});
  static void SetTextFormat(Object* obj, const Text& strId, const std::vector<Text>& args, const Text& childName = {});
  // As many letters as fit into `len`, where Latin ones count 1 and others 2; what was cut, or just fits, ends in
  // `repleace`.
  static Text GetChar(const Text& str, int len, const Text& repleace);

  // ---- pictures ----
  static engine::Image* GetImg(Object* obj, const Text& childName = {});
  // Names are "bundle/sprite". The sprite comes later; of several requests for one picture the last one counts.
  static void SetObjImgByFullName(Object* obj, const Text& resName, const Text& childName = {});
  static void SetObjImgByResName(Object* obj, const Text& abName, const Text& picName, const Text& childName = {});
  static void SetImgByFullName(engine::Image* img, const Text& resName);
  static void SetImgByResName(engine::Image* img, const Text& abName, const Text& picName);
  static void SetImgByResNameFunc(engine::Image* img, const Text& abName, const Text& picName,
                                  const engine::Function& func);
  static void SetColor(Object* obj, engine::Color color, const Text& childName = {});
  static void SetBrightness(Object* obj, float val);

  // ---- input ----
  static ClickListener* SetClick(Object* obj, Clicked func, const Text& childName = {}, bool useNormalEffect = false,
                                 const Text& soundName = {});
  static ToggleButton* SetToggle(Object* obj, std::function<void(SceneObject*, bool)> func, const Text& childName = {});
};
