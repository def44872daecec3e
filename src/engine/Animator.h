// Moves the nodes below its object, and the described fields of their components, by clips. It is in one state at a
// time and fades from one to the next. What is missing (a state, a parameter, a node) does nothing.
#pragma once

#include <optional>
#include <vector>

#include "engine/Clip.h"
#include "engine/SceneObject.h"

namespace engine {

class Animator : public Component {
 public:
  Ref<AnimatorController> controller;  // with another one it begins anew
  float speed = 1;

  // At once. Without a start (0 to 1) a state that is playing already goes on.
  void Play(NameHash state, std::optional<float> from = {});
  void CrossFade(NameHash state, float seconds);
  // Over a part of the length of the state it fades to.
  void CrossFadeByFraction(NameHash state, float fraction);

  void SetFloat(NameHash parameter, float value);
  void SetInteger(NameHash parameter, int value) { SetFloat(parameter, static_cast<float>(value)); }
  void SetBool(NameHash parameter, bool value) { SetFloat(parameter, value); }
  // Stays set until a transition has followed it.
  void SetTrigger(NameHash parameter) { SetFloat(parameter, 1); }
  // Of any kind: a bool is 0 or 1.
  float GetFloat(NameHash parameter);
  // In the order of the controller.
  const std::vector<AnimatorParameter>& Parameters() const;

  // The state it is in, or fading to.
  struct StateInfo {
    NameHash name;
    float length = 0;  // seconds
    float time = 0;    // how often it has been played: 1.5 is the middle of the second time
    bool IsName(NameHash other) const { return name == other; }
  };
  StateInfo CurrentState();

  void OnEnable() override;
  // Hidden with its object it begins anew when it is shown; merely disabled it waits.
  void OnDisable() override;
  // The frame's step: all of them, then what their clips call.
  static void StepAll();

 private:
  // A member that clips of the controller move.
  struct Target {
    std::string node, type, member;  // as the tracks name it
    Ref<Component> component;
    const FieldInfo* field = nullptr;
    Value::Kind kind = Value::Kind::None;
    bool turns = false;    // curves of angles, mixed as rotations
    Vector3 restAngles;    // what they leave alone
    Vector4 rest;          // before any clip touched it; where no clip moves it any more it returns there
    Vector4 sample, pose;  // of one state, of all
    bool driven = false, wasDriven = false;
  };
  struct Motion {
    Ref<Clip> clip;
    float at;
    std::vector<size_t> targets;  // of its tracks
  };
  struct State {
    NameHash name;
    float speed;
    int blend;  // parameter
    std::vector<Motion> motions;
  };
  struct Playing {
    size_t state;
    double time = 0;  // in lengths of the state
    bool fresh = true;
    float fade = 1, fadeSeconds = 0;
  };
  struct Weights {
    size_t first = 0, second = 0;  // motions
    float ofSecond = 0;
  };

  // Follows another controller and a restart; false when there is nothing to play.
  bool Prepare();
  void Build();
  size_t TargetOf(const ClipTrack& track);
  void Bind(Target& target);
  int IndexOf(NameHash parameter) const;
  const State* Find(NameHash state) const;
  void Enter(const State& state, float fadeSeconds, float from = 0);
  Weights WeightsOf(const State& state) const;
  float LengthOf(const State& state) const;
  void Advance(float seconds);
  void CollectCalls(const Playing& playing, double before, bool fromStart);
  void FollowTransition();
  bool Holds(const AnimatorTransition::Condition& condition) const;
  void Sample(const Motion& motion, double time, float weight);
  void Pose();

  Ref<AnimatorController> prepared_;
  // Its own copies: scripts may write to the controller at any time.
  std::vector<AnimatorParameter> parameters_;
  std::vector<AnimatorTransition> transitions_;
  bool restart_ = true;
  std::vector<float> values_;  // of the parameters
  std::vector<State> states_;
  std::vector<Playing> playing_;  // those that fade out, then the one it is in
  std::vector<Target> targets_;
};

void DescribeAnimators();

}  // namespace engine
