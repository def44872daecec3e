/*
 * Plays the states of a controller and writes the blended values of their clips into fields of the
 * model's components. StepAll does one frame: each enabled animator prepares, advances and poses,
 * while calls from clips wait in a shared queue until all have posed. Prepare comes before any use
 * of states; once it returns true, playing_ holds at least one. That list runs from the oldest
 * state to the newest, which is the current one and fades in over the others. Times of states
 * count lengths, not seconds: 1.5 is halfway through the second round.
 */
#include "engine/Animator.h"

#include <algorithm>

#include "engine/ComponentLists.h"
#include "engine/Time.h"

namespace engine {

namespace {

constexpr size_t kMostAtOnce = 4;  // states that can fade into each other
constexpr int kMostRounds = 100;   // how often a looping clip may make the same call in one frame

std::vector<Animator*>& All() {
  static auto* all = new std::vector<Animator*>;
  return *all;
}

// Calls of this frame's clips. They are made once every animator has posed its model.
struct DueCall {
  Ref<Animator> animator;
  Ref<const Clip> clip;
  size_t call;
};
std::vector<DueCall>& DueCalls() {
  static auto* calls = new std::vector<DueCall>;
  return *calls;
}

void Run(const DueCall& due) {
  // Looked at again because an earlier call of this frame may have destroyed the animator or
  // changed the clip.
  if (!due.animator || !due.clip || due.call >= due.clip->calls.size()) return;
  // A copy, since the operation called may change the clip's list.
  const ClipCall call = due.clip->calls[due.call];
  auto& components = due.animator->Owner().Components();
  // By index and with a fresh size each time, as an operation may add or remove components. Every
  // component that has the operation gets the call, not just the first.
  for (size_t i = 0; i < components.size(); ++i) {
    Component* component = components[i];
    if (IsDying(component) || !component->Type().HasOperation(call.operation)) continue;
    Guarded(call.operation, *component, [&] {
      bool isPlain = call.argument.IsNone();
      CallOn(component->Type(), component, call.operation, {&call.argument, isPlain ? 0u : 1u});
    });
  }
}

Vector4 Plus(Vector4 a, Vector4 b, float times) {
  return {a.x + b.x * times, a.y + b.y * times, a.z + b.z * times, a.w + b.w * times};
}
// Plus with -1 subtracts, so mixing 2 and 6 at 0.25 gives 2 + 4 * 0.25 = 3.
Vector4 Mix(Vector4 a, Vector4 b, float t) { return Plus(a, Plus(b, a, -1), t); }
// q and -q are the same rotation. Gives the one nearer to `other`, so that mixing takes the short way.
Vector4 Beside(Vector4 q, Vector4 other) {
  bool opposite = q.x * other.x + q.y * other.y + q.z * other.z + q.w * other.w < 0;
  return opposite ? Vector4{-q.x, -q.y, -q.z, -q.w} : q;
}
Vector4 AsNumbers(Quaternion q) { return {q.x, q.y, q.z, q.w}; }

Value AsValue(Value::Kind kind, Vector4 v) {
  switch (kind) {
    // A flag passes through the blend as 0 or 1 and flips once it is past the middle.
    case Value::Kind::Bool: return v.x > 0.5f;
    case Value::Kind::Vector2: return Vector2{v.x, v.y};
    case Value::Kind::Vector3: return Vector3{v.x, v.y, v.z};
    case Value::Kind::Vector4: return v;
    case Value::Kind::Quaternion: return Quaternion{v.x, v.y, v.z, v.w};
    case Value::Kind::Color: return Color{v.x, v.y, v.z, v.w};
    default: return v.x;
  }
}

}  // namespace

// ---- for the game ----

void Animator::Play(NameHash name, std::optional<float> from) {
  if (!Prepare()) return;
  const State* state = Find(name);
  if (!state) return;
  // Without a start given, the current state just runs on. Any start, even 0, begins it anew.
  bool goesOn = !from && &states_[playing_.back().state] == state;
  if (!goesOn) Enter(*state, 0, from.value_or(0));
}
void Animator::CrossFade(NameHash name, float seconds) {
  if (!Prepare()) return;
  // Unlike Play, this also enters the current state anew, fading from its old run to its new one.
  if (const State* state = Find(name)) Enter(*state, seconds);
}
void Animator::CrossFadeByFraction(NameHash name, float fraction) {
  if (!Prepare()) return;
  if (const State* state = Find(name)) Enter(*state, fraction * LengthOf(*state));
}

void Animator::SetFloat(NameHash parameter, float value) {
  // An unknown parameter is ignored here and reads as 0 in GetFloat.
  int index = Prepare() ? IndexOf(parameter) : -1;
  if (index >= 0) values_[static_cast<size_t>(index)] = value;
}
float Animator::GetFloat(NameHash parameter) {
  int index = Prepare() ? IndexOf(parameter) : -1;
  return index >= 0 ? values_[static_cast<size_t>(index)] : 0;
}
// The parameters as declared, with their starting values; the running values are in values_.
const Records<AnimatorParameter>& Animator::Parameters() const {
  static const Records<AnimatorParameter> none;
  return controller ? controller->parameters : none;
}

Animator::StateInfo Animator::CurrentState() {
  if (!Prepare()) return {};
  const State& state = states_[playing_.back().state];
  // Whole rounds are included: 2.25 is a quarter into the third.
  return {state.name, LengthOf(state), static_cast<float>(playing_.back().time)};
}

const Clip* Animator::DefaultClip() const {
  const bool hasClip = controller && !controller->states.empty() && !controller->states.front().clips.empty();
  return hasClip ? controller->states.front().clips.front().clip.Get() : nullptr;
}
void Animator::Rewind(bool plays) {
  restart_ = true;
  // Poses at once, so the model shows the start of the first state even if the animator is then
  // switched off and StepAll passes it by.
  if (Prepare()) Pose();
  SetEnabled(plays);
}

// ---- the controller ----

bool Animator::Prepare() {
  // Notices another controller by its identity. Changes to the parameters, states or transitions
  // of the same one are not picked up, since Build has copied them.
  if (controller.Identity() != prepared_.Identity()) Build();
  if (states_.empty() || !controller) return false;
  // Puts the parameters back to their starting values before entering the first state, whose blend
  // reads them.
  if (std::exchange(restart_, false)) {
    values_.clear();
    for (const AnimatorParameter& parameter : parameters_) values_.push_back(parameter.value);
    playing_.clear();
    Enter(states_.front(), 0);
  }
  return true;
}

void Animator::Build() {
  prepared_ = controller;
  restart_ = true;
  // Setting a field may call back and rebuild this animator, so the list is emptied first.
  for (Target& target : std::exchange(targets_, {}))
    if (target.component && target.driven) target.field->Set(target.component, AsValue(target.kind, target.rest));
  states_.clear();
  targets_.clear();
  if (!controller) return;
  // Enter keeps to this number, so the list does not grow beyond it.
  playing_.reserve(kMostAtOnce);
  parameters_ = controller->parameters;
  parameterNames_.clear();
  // Has to be filled before the states are made, for IndexOf searches it to resolve their blend
  // parameter.
  for (const AnimatorParameter& parameter : parameters_) parameterNames_.emplace_back(parameter.name);
  transitions_ = controller->transitions;
  for (const AnimatorState& content : controller->states) {
    State state{content.name, content.speed, IndexOf(content.blend), {}};
    for (const AnimatorState::Motion& motion : content.clips) {
      // A state whose clips are all missing stays without motions. It can still be played and
      // counts as one second long.
      if (!motion.clip) continue;
      state.motions.push_back({motion.clip, motion.at, {}});
      for (const ClipTrack& track : motion.clip->tracks) state.motions.back().targets.push_back(TargetOf(track));
    }
    states_.push_back(std::move(state));
  }
}

// Clips that drive the same field share one target, which is what lets their values be mixed.
// Gives an index because the list may still grow and move.
size_t Animator::TargetOf(const ClipTrack& track) {
  auto found = std::find_if(targets_.begin(), targets_.end(), [&](const Target& target) {
    return target.node == track.node && target.type == track.component && target.member == track.field;
  });
  if (found == targets_.end())
    found = targets_.insert(found, Target{.node = track.node, .type = track.component, .member = track.field});
  return static_cast<size_t>(found - targets_.begin());
}

void Animator::Bind(Target& target) {
  Transform* node = GetTransform().Find(target.node);
  Component* component = node ? node->Owner().FindComponent(target.type) : nullptr;
  // A target without its node, component or field stays unbound, and Enter tries again when the
  // next state begins.
  if (!component) return;
  // Angles are written through the rotation, so that turns can be mixed as quaternions and not
  // angle by angle.
  target.turns = target.member == "localEulerAngles";
  target.field = component->Type().FindField(target.turns ? "localRotation" : target.member);
  if (!target.field) return;
  // What the field holds at this moment becomes the rest value: clips blend against it, and the
  // field returns to it when no clip drives it any more.
  Value now = target.field->Get(component, Value(component));
  target.component = component;
  target.kind = now.GetKind();
  // Numbers and flags use x alone; vectors, colors and rotations fill up to four places.
  if (auto number = NumberIn(now)) target.rest.x = static_cast<float>(*number);
  if (auto* flag = now.If<bool>()) target.rest.x = *flag;
  NumbersIn(now, {&target.rest.x, 4});
  if (target.turns) target.restAngles = now.If<Quaternion>()->EulerAngles();
}

int Animator::IndexOf(NameHash parameter) const {
  auto found = std::find(parameterNames_.begin(), parameterNames_.end(), parameter);
  return found == parameterNames_.end() ? -1 : static_cast<int>(found - parameterNames_.begin());
}
const Animator::State* Animator::Find(NameHash name) const {
  auto found = std::find_if(states_.begin(), states_.end(), [&](const State& state) { return state.name == name; });
  return found == states_.end() ? nullptr : &*found;
}

// ---- states ----

void Animator::Enter(const State& state, float fadeSeconds, float from) {
  // Nodes of the model may have been added or removed since the last state began.
  for (Target& target : targets_)
    if (!target.component) Bind(target);
  // Without a fade the new state replaces all others at once.
  if (fadeSeconds <= 0) playing_.clear();
  // A fifth state pushes out the oldest. The next one then becomes the base, which Pose shows in
  // full whatever its fade.
  if (playing_.size() >= kMostAtOnce) playing_.erase(playing_.begin());
  bool fades = !playing_.empty();
  // The index comes from the address, so `state` must be an element of states_. A fade starts
  // below 1 only if fadeSeconds is above zero, which Advance relies on when it divides by it.
  playing_.push_back({static_cast<size_t>(&state - states_.data()), from, true, fades ? 0.0f : 1.0f, fadeSeconds});
}

// Finds the two motions around the blend value; their places must ascend. With places 0, 1 and 4
// and the value 2, `next` ends at 2, and the motions 1 and 2 mix with (2 - 1) / (4 - 1), a third
// of the second. The divisor is above zero, because the lower place is at most the value and the
// upper one is greater.
Animator::Weights Animator::WeightsOf(const State& state) const {
  auto& motions = state.motions;
  if (state.blend < 0 || motions.size() < 2) return {};
  float value = values_[static_cast<size_t>(state.blend)];
  size_t next = 0;
  while (next < motions.size() && motions[next].at <= value) ++next;
  if (next == 0) return {};
  if (next == motions.size()) return {next - 1, next - 1};
  return {next - 1, next, (value - motions[next - 1].at) / (motions[next].at - motions[next - 1].at)};
}

float Animator::LengthOf(const State& state) const {
  if (state.motions.empty()) return 1;
  Weights weights = WeightsOf(state);
  auto length = [&](size_t motion) { return state.motions[motion].clip ? state.motions[motion].clip->length : 1; };
  // The length is blended like the poses: 1 s and 2 s at 0.25 give 1.25 s, and both clips stay at
  // the same fraction of their way. The lower limit keeps Advance from dividing by zero.
  return std::max(Lerp(length(weights.first), length(weights.second), weights.ofSecond), 0.001f);
}

void Animator::Advance(float seconds) {
  for (size_t i = 0; i < playing_.size(); ++i) {
    Playing& playing = playing_[i];
    const State& state = states_[playing.state];
    double before = playing.time;
    bool isFresh = std::exchange(playing.fresh, false);  // a new state is first shown at its start, without moving on
    if (!isFresh) {
      // Seconds become a share of the length: 0.1 s in a state of 2 s adds 0.05.
      double way = static_cast<double>(seconds * speed * state.speed) / LengthOf(state);
      // An infinite or undefined step is dropped, as the time could not recover from it.
      if (std::isfinite(way)) playing.time += way;
      playing.fade = playing.fade < 1 ? std::min(playing.fade + seconds / playing.fadeSeconds, 1.0f) : 1;
    }
    CollectCalls(playing, before, isFresh);
  }
  // States beneath the newest one that has faded in fully are hidden and go. With fades 1, 1 and
  // 0.4 the search stops at the second, and only the first is erased.
  size_t covered = playing_.size() - 1;
  while (covered > 0 && playing_[covered].fade < 1) --covered;
  playing_.erase(playing_.begin(), playing_.begin() + static_cast<long>(covered));
  // Comes after the loop because Enter changes playing_.
  FollowTransition();
}

void Animator::CollectCalls(const Playing& playing, double before, bool fromStart) {
  const State& state = states_[playing.state];
  if (state.motions.empty()) return;
  Weights weights = WeightsOf(state);
  // Only the heavier of two blended clips makes its calls, so that a pair of footsteps, say, does
  // not sound twice.
  const Clip* clip = state.motions[weights.ofSecond > 0.5f ? weights.second : weights.first].clip;
  if (!clip) return;
  for (size_t i = 0; i < clip->calls.size(); ++i) {
    double at = clip->calls[i].time / std::max(clip->length, 0.001f);
    // For a call at 0.25 and a step from 2.9 to 3.3, floor(2.65) gives 2.25. That one is already
    // past, 3.25 is due, and 4.25 ends the loop.
    if (clip->loop) at += std::floor(before - at);  // when the call was last due, up to now
    for (int round = 0; at <= playing.time && round <= kMostRounds; ++at, ++round) {
      // A call exactly at `before` was made in the last frame, except when the state has just
      // begun: then a call at its very start is due now.
      if (at > before || (fromStart && at == before)) DueCalls().push_back({this, clip, i});
      if (!clip->loop) break;
    }
  }
}

bool Animator::Holds(const AnimatorTransition::Condition& condition) const {
  using Test = AnimatorTransition::Condition::Test;
  int index = IndexOf(condition.parameter);
  // An unknown parameter fails the condition, whatever its test. FollowTransition counts on that
  // when it uses the indices without asking again.
  if (index < 0) return false;
  float value = values_[static_cast<size_t>(index)];
  switch (condition.test) {
    case Test::On: return value != 0;
    case Test::Off: return value == 0;
    case Test::Above: return value > condition.value;
    case Test::Below: return value < condition.value;
    case Test::Is: return value == condition.value;
    case Test::IsNot: return value != condition.value;
  }
  return false;
}

void Animator::FollowTransition() {
  const Playing& now = playing_.back();
  const State& state = states_[now.state];
  // The first transition in the list that fits is taken, and no more than one per frame.
  for (const AnimatorTransition& transition : transitions_) {
    if (!transition.from.empty() && state.name != transition.from) continue;
    // Also in lengths: 0.5 lets the transition go from halfway through the state.
    if (now.time < transition.after) continue;
    if (!std::all_of(transition.when.begin(), transition.when.end(), [&](auto& one) { return Holds(one); })) continue;
    const State* next = Find(transition.to);
    if (!next) continue;
    bool byTrigger = false;
    for (auto& condition : transition.when) {
      auto index = static_cast<size_t>(IndexOf(condition.parameter));
      if (parameters_[index].kind != AnimatorParameter::Trigger) continue;
      byTrigger = true;
      // The transition uses up its triggers, so they do not set off another one in the next frame.
      values_[index] = 0;
    }
    // A transition from any state may lead to the present state again. Only a trigger may do that: a lasting condition
    // would restart the state in every frame.
    if (transition.from.empty() && next == &state && !byTrigger) continue;
    return Enter(*next, transition.fade);
  }
}

// ---- poses ----

void Animator::Sample(const Motion& motion, double time, float weight) {
  const Clip* clip = motion.clip;
  if (!clip || weight <= 0) return;
  // A looping clip wraps, so 2.25 is read at 0.25; others hold their last pose from 1 on.
  double part = clip->loop ? time - std::floor(time) : std::clamp(time, 0.0, 1.0);
  auto seconds = static_cast<float>(part) * clip->length;
  // The targets date from Build. If the clip's tracks have changed in number since then, only
  // those that both have are read.
  for (size_t i = 0; i < std::min(motion.targets.size(), clip->tracks.size()); ++i) {
    Target& target = targets_[motion.targets[i]];
    if (!target.component) continue;
    // Starts from the rest value, so parts without a curve keep it: a track that moves only y
    // leaves x and z alone.
    Vector4 value = target.turns ? Vector4{target.restAngles.x, target.restAngles.y, target.restAngles.z} : target.rest;
    auto& parts = clip->tracks[i].parts;
    for (size_t k = 0; k < parts.size() && k < 4; ++k)
      if (!parts[k].Empty()) (&value.x)[k] = parts[k].At(seconds);
    if (target.turns) value = Beside(AsNumbers(Quaternion::Euler({value.x, value.y, value.z})), target.rest);
    // Adds this clip's difference from the rest value, so that a clip without this target counts as resting.
    target.sample = Plus(target.sample, Plus(value, target.rest, -1), weight);
    target.driven = true;
  }
}

void Animator::Pose() {
  // Remembers what the last frame drove, for the write at the end.
  for (Target& target : targets_) target.wasDriven = std::exchange(target.driven, false);
  for (const Playing& playing : playing_) {
    const State& state = states_[playing.state];
    for (Target& target : targets_) target.sample = target.rest;
    if (!state.motions.empty()) {
      Weights weights = WeightsOf(state);
      Sample(state.motions[weights.first], playing.time, 1 - weights.ofSecond);
      Sample(state.motions[weights.second], playing.time, weights.ofSecond);
    }
    for (Target& target : targets_) {
      bool isFirst = &playing == &playing_.front();
      // Each state's rotation was brought near to the rest value, not to the pose so far, so the
      // side is chosen again before mixing.
      if (target.turns && !isFirst) target.sample = Beside(target.sample, target.pose);
      // The oldest state is laid down in full, and each later one is mixed over the result by its
      // fade.
      target.pose = isFirst ? target.sample : Mix(target.pose, target.sample, playing.fade);
    }
  }
  // A target that has just stopped being driven is written once more, which puts its rest value
  // back. After that the field is left to others.
  for (size_t i = 0; i < targets_.size(); ++i)
    if (const Target& target = targets_[i]; target.component && (target.driven || target.wasDriven))
      target.field->Set(target.component, AsValue(target.kind, target.pose));
}

// ---- the frame ----

void Animator::OnEnable() { All().push_back(this); }
void Animator::OnDisable() {
  std::erase(All(), this);
  // Switching off only the animator keeps its place in the state; when the whole object goes
  // inactive, it begins anew.
  if (!Owner().ActiveInHierarchy()) restart_ = true;
}

void Animator::StepAll() {
  auto& all = All();
  // By index, since setting fields may enable or disable animators and so change the list.
  for (size_t i = 0; i < all.size(); ++i)
    Guarded("Animator", *all[i], [animator = all[i]] {
      if (!animator->Prepare()) return;
      animator->Advance(Time::deltaTime);
      animator->Pose();
    });
  auto& calls = DueCalls();
  for (size_t i = 0; i < calls.size(); ++i) Run(calls[i]);
  calls.clear();
}

void DescribeAnimators() {
  // Run finds operations by name on all components of the object, the animator among them, so a
  // clip can set a trigger of its own animator.
  Describe<Animator>("Animator", "Component")
      .Field("controller", &Animator::controller)
      .Field("speed", &Animator::speed)
      .Operation("Play", &Animator::Play)
      .Operation("CrossFade", &Animator::CrossFade)
      .Operation("SetFloat", &Animator::SetFloat)
      .Operation("SetInteger", &Animator::SetInteger)
      .Operation("SetBool", &Animator::SetBool)
      .Operation("SetTrigger", &Animator::SetTrigger);
}

}  // namespace engine
