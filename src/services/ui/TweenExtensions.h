// Fades and scalings that an object carries ready-made.
#pragma once

#include <memory>
#include <vector>

#include "engine/Records.h"
#include "engine/Tween.h"
#include "engine/Ui.h"
#include "ui/SmallWidgets.h"

enum class TweenPlayMode { WhenShow, WhenCreate, Manual };

class ReadyTween : public engine::Component {
 public:
  TweenPlayMode mode = TweenPlayMode::WhenShow;

  // Starts from the beginning. A tween that still runs is put to its end first.
  virtual void Play();
  // Ends the tween at once, with its last values.
  virtual void Stop() = 0;

  void OnEnable() override;
  void Start() override;

 protected:
  virtual void Begin() = 0;
};

// ---- single ones, which go on while the object is hidden ----

class TweenExFade : public ReadyTween {
 public:
  float from = 0, to = 1, time = 0, delayTime = 0;
  bool isSingle = false;    // only the object's own graphic
  bool isAutoHide = false;  // the object, at the end
  void Play() override;
  void Stop() override;

 protected:
  void Begin() override;

 private:
  engine::Tween::Handle tweener;
};

class TweenExScale : public ReadyTween {
 public:
  engine::Vector3 from, to, to2;
  float time = 0, time2 = 0, delayTime = 0;
  void Stop() override;

 protected:
  void Begin() override;

 private:
  engine::Tween::Handle tweener;
};

// ---- chains, which end when the object is hidden ----

struct FadeUnit {
  float To = 0;
  float Time = 0;                                // seconds
  engine::Ease EaseMode = engine::Ease::Linear;  // kept; all steps slow down towards their end
  float DelayTime = 0;
  int Loop = 0;
};

class TweenChain : public ReadyTween {
 public:
  int Loop = 0;  // of all steps; -1: for ever
  void Stop() override;
  void OnDisable() override { Stop(); }

 protected:
  // Makes the chain of a first step of no length and one for each unit, which begins where the one before has ended.
  template <class Unit, class Value, class MakeStep>
  void Chain(const engine::Records<Unit>& units, Value from, MakeStep makeStep);

 private:
  std::shared_ptr<engine::Sequence> tweener;
};

class TweenMultFade : public TweenChain {
 public:
  bool IsSingle = false;  // only the object's own picture or text
  float From = 0;
  engine::Records<FadeUnit> Fades;
  void Awake() override;

 protected:
  void Begin() override;

 private:
  engine::Tween::Handle MakeStep(float from, float to, float time) const;
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::Graphic> graphic;
};

class TweenMultScale : public TweenChain {
 public:
  engine::Vector3 From;
  engine::Records<ScaleUnit> Sacales;
  void OnEnable() override;

 protected:
  void Begin() override;
};

// A developer's panel with two switches.
class TweenTool : public engine::Component {
 public:
  engine::Ref<engine::Transform> RootPath;
  engine::Ref<engine::SceneObject> saveBtn, backImg, backBtm, imgBackObj, btnBackObj;
  void Start() override;
};
