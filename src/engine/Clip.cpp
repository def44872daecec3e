/*
 * Computes the number that stands for a name and describes the types of clips and animators by
 * field name. Parts are described before the types that hold them, and the two asset types are
 * registered last, as "clip" and "animator".
 */
#include "engine/Clip.h"

#include "engine/TemplateData.h"

namespace engine {

NameHash::NameHash(std::string_view name) {
  // This is 32-bit FNV-1a, whose unsigned product wraps around. The cast to uint8_t gives bytes
  // above 127 the same hash whether char is signed or not. Two names may share a number, and
  // nothing here detects that.
  uint32_t hash = 2166136261u;
  for (char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  value = static_cast<int>(hash);
}

void DescribeClips() {
  Describe<ClipTrack>("ClipTrack")
      .Field("node", &ClipTrack::node)
      .Field("component", &ClipTrack::component)
      .Field("field", &ClipTrack::field)
      .Field("parts", &ClipTrack::parts);
  Describe<ClipCall>("ClipCall")
      .Field("time", &ClipCall::time)
      .Field("operation", &ClipCall::operation)
      .Field("argument", &ClipCall::argument);
  Describe<Clip>("Clip", "Asset")
      .Field("length", &Clip::length)
      .Field("loop", &Clip::loop)
      .Field("tracks", &Clip::tracks)
      .Field("calls", &Clip::calls);
  // `kind` is converted through CheckedEnum, so a number outside 0 to 3 throws a ConversionError.
  Describe<AnimatorParameter>("AnimatorParameter")
      .Field("name", &AnimatorParameter::name)
      .Field("kind", &AnimatorParameter::kind)
      .Field("value", &AnimatorParameter::value);
  Describe<AnimatorState::Motion>("AnimatorMotion")
      .Field("clip", &AnimatorState::Motion::clip)
      .Field("at", &AnimatorState::Motion::at);
  Describe<AnimatorState>("AnimatorState")
      .Field("name", &AnimatorState::name)
      .Field("blend", &AnimatorState::blend)
      .Field("clips", &AnimatorState::clips)
      .Field("speed", &AnimatorState::speed);
  // `test` is checked in the same way and accepts 0 to 5, from On to IsNot.
  Describe<AnimatorTransition::Condition>("AnimatorCondition")
      .Field("parameter", &AnimatorTransition::Condition::parameter)
      .Field("test", &AnimatorTransition::Condition::test)
      .Field("value", &AnimatorTransition::Condition::value);
  Describe<AnimatorTransition>("AnimatorTransition")
      .Field("from", &AnimatorTransition::from)
      .Field("to", &AnimatorTransition::to)
      .Field("when", &AnimatorTransition::when)
      .Field("after", &AnimatorTransition::after)
      .Field("fade", &AnimatorTransition::fade);
  Describe<AnimatorController>("AnimatorController", "Asset")
      .Field("parameters", &AnimatorController::parameters)
      .Field("states", &AnimatorController::states)
      .Field("transitions", &AnimatorController::transitions);
  RegisterDescribedAsset("clip", TypeOf<Clip>());
  RegisterDescribedAsset("animator", TypeOf<AnimatorController>());
}

}  // namespace engine
