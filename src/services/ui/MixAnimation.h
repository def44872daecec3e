// Steps that run one after the other each time the object is shown: something appears, is typed, fades, fills or grows.
#pragma once

#include "engine/Records.h"
#include "engine/Routine.h"
#include "engine/Tween.h"
#include "engine/Ui.h"

enum class MixAnimType { Enable, Disable, Delay, Text, Alpha, Scale, VectorScale, FillAmount };

struct MixAnimNode {
  MixAnimType Type = MixAnimType::Enable;
  engine::Ref<engine::Object> Node;
  bool ShowOnInit = false;  // whether the object is shown before its step, which reverses that
  float Time = 0;           // seconds; for a text: a letter
  bool Loop = false;        // for ever, and nobody waits for it
  float FromFloat = 0, ToFloat = 1;
  engine::Vector3 FromVector, ToVector{1, 1, 1};

  engine::SceneObject* Obj() const;
  void Repoint();
  // Seconds to wait.
  float DoAnimation();
  void Turn() const;
  void Skip();

 private:
  engine::Tween::Handle tween;
};

class MixAnimation : public engine::Component {
 public:
  engine::Records<MixAnimNode> AnimNodes;
  bool Playing() const { return playing_; }
  // To the end at once.
  void SkipAnim();
  void ResetAnimNode();

  void Awake() override { ResetAnimNode(); }
  void OnEnable() override;
  void OnDisable() override { SkipAnim(); }

 private:
  engine::Routine Run();
  engine::RoutineHandle run_;
  bool playing_ = false;
};
