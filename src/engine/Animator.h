// Moves the nodes below its object, and the described fields of their components, by clips. An animator is in one state
// at a time and fades from one state to the next. Naming a state, a parameter or a node that is missing does nothing.
#pragma once

#include <optional>
#include <vector>

#include "engine/Clip.h"
#include "engine/SceneObject.h"

namespace engine {

class Animator : public Component {
 public:
  Ref<AnimatorController> controller;  // assigning another one restarts the animator
  float speed = 1;

  // Enters the state without a fade, at `from` (0 to 1 of its length). Without `from`, a state that already plays goes
  // on.
  void Play(NameHash state, std::optional<float> from = {});
  void CrossFade(NameHash state, float seconds);
  // The fade lasts a fraction of the length of the state that begins.
  void CrossFadeByFraction(NameHash state, float fraction);

  void SetFloat(NameHash parameter, float value);
  void SetInteger(NameHash parameter, int value) { SetFloat(parameter, static_cast<float>(value)); }
  void SetBool(NameHash parameter, bool value) { SetFloat(parameter, value); }
  // The trigger stays set until a transition has used it.
  void SetTrigger(NameHash parameter) { SetFloat(parameter, 1); }
  // The value of a parameter of any kind: a bool is 0 or 1.
  float GetFloat(NameHash parameter);
  // In the order of the controller.
  const Records<AnimatorParameter>& Parameters() const;

  // The state that the animator is in, or is fading to.
  struct StateInfo {
    NameHash name;
    float length = 0;  // seconds
    float time = 0;    // how many times it has played: 1.5 is the middle of the second time
    bool IsName(NameHash other) const { return name == other; }
  };
  StateInfo CurrentState();

  // What it plays first; none without a clip.
  const Clip* DefaultClip() const;
  // Shows the beginning of its first state at once. Then it plays from there, or is disabled.
  void Rewind(bool plays);

  void OnEnable() override;
  // An animator hidden with its object restarts when it is shown; one that was merely disabled goes on where it was.
  void OnDisable() override;
  // The frame's step: moves all animators, then makes the calls that their clips hold.
  static void StepAll();

 private:
  // A member that clips of the controller move.
  struct Target {
    std::string node, type, member;  // as the clips' tracks name it
    Ref<Component> component;
    const FieldInfo* field = nullptr;
    Value::Kind kind = Value::Kind::None;
    bool turns = false;    // the tracks hold angles, which are mixed as rotations
    Vector3 restAngles;    // angles for the axes that no track moves
    Vector4 rest;          // the value before any clip moved it; it returns there when no clip moves it any more
    Vector4 sample, pose;  // the value from one state; the mix of all states
    bool driven = false, wasDriven = false;
  };
  struct Motion {
    Ref<Clip> clip;
    float at;
    std::vector<size_t> targets;  // one for each track of the clip
  };
  struct State {
    NameHash name;
    float speed;
    int blend;  // index of the parameter that mixes the clips
    std::vector<Motion> motions;
  };
  struct Playing {
    size_t state;
    double time = 0;  // in lengths of the state
    bool fresh = true;
    float fade = 1, fadeSeconds = 0;
  };
  struct Weights {
    size_t first = 0, second = 0;  // indices of two motions
    float ofSecond = 0;
  };

  // Starts anew after a change of controller or a restart; false when there is nothing to play.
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
  // Copies of the controller's lists, because scripts may write to the controller at any time.
  Records<AnimatorParameter> parameters_;
  std::vector<NameHash> parameterNames_;  // of the same, since they are looked up in every frame
  Records<AnimatorTransition> transitions_;
  bool restart_ = true;
  std::vector<float> values_;  // one for each parameter
  std::vector<State> states_;
  std::vector<Playing> playing_;  // the states that fade out, then the current one
  std::vector<Target> targets_;
};

void DescribeAnimators();

}  // namespace engine
