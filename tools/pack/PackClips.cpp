// Clips and the controllers of animators:
//
//   Clip "walk" {length = 0.8, loop = true,
//     nodes = {
//       ["Legs/Left"] = {turn = {x = smooth {0, -30, 0.4, 30, 0.8, -30}}},      pos, turn, scale: any of x, y, z
//       [""] = {["Camera.fieldOfView"] = straight {0, 60, 0.8, 70}}},           the animator's own object
//     calls = {{0.4, "OnStep", "left"}}}                                        operations beside the animator
//
//   AnimatorController "walker" {
//     parameters = {"float speed", "trigger wave"},
//     states = {
//       {"Move", by = "speed", {0, asset ":stand"}, {1, asset ":walk"}},        it begins in the first
//       {"Wave", asset ":wave"}},
//     transitions = {
//       {to = "Wave", when = "wave", fade = 0.2},                               from any state
//       {from = "Wave", to = "Move", fade = 0.3}}}                              at its end
#include <algorithm>
#include <sstream>

#include "Packer.h"
#include "engine/Clip.h"
#include "engine/SceneObject.h"

namespace {

using namespace engine;
using pack::CheckKeys;

// Never returns, so code after a failed check, such as the use of `known` in TrackOf, can rely on
// what was checked.
[[noreturn]] void Refuse(const std::string& problem) { throw std::runtime_error(problem); }

// Members without a value are left out, so a setting that the source does not give is absent from
// the result too.
Value Record(std::initializer_list<std::pair<const char*, Value>> members) {
  auto map = std::make_shared<Map>();
  for (auto& [name, value] : members)
    if (!value.IsNone()) map->Set(name, value);
  return Value(map);
}

// Reads the entries by position, from 0. Callers hand it settings that may be missing and count on
// getting no items then.
std::vector<Value> Items(const Value& list) {
  std::vector<Value> items;
  for (int i = 0; i < list.Count(); ++i) items.push_back(list[i]);
  return items;
}

// Keeps the order of the members and, like Record, drops those without a value. The list is taken
// by value because its members are moved out.
Bytes Write(std::vector<std::pair<std::string, Value>> members) {
  TemplateData data;
  for (auto& member : members)
    if (!member.second.IsNone()) data.placement.push_back(std::move(member));
  return data.Write();
}

// An empty list becomes no value, which Record and Write then leave out.
Value ListOrNone(std::vector<Value> items) { return items.empty() ? Value() : Value::ListOf(std::move(items)); }

// ---- clips ----

Value CurveOf(const Value& value) {
  // A plain number is a curve that stands still: a single key, with the number in second place.
  if (value.IsNumber()) return Record({{"keys", Value::ListOf({0, value, 0, 0})}});
  for (const char* kind : {"smooth", "straight", "steps", "keys"})
    if (!value[kind].IsNone()) return Record({{kind, value[kind]}});
  // No value tells TrackOf that this is not a curve itself, but may be a table of curves for
  // single parts.
  return {};
}

// Turns one line of a clip's node into a track and checks it against the engine's types, so a
// misspelt name stops the packing. "turn" becomes Transform and localEulerAngles;
// "Camera.fieldOfView" is split at its dot. A name without a dot that is none of the three short
// ones is looked up as a field of Transform.
Value TrackOf(const std::string& node, const std::string& member, const Value& curves) {
  std::string component = "Transform", field = member;
  if (member == "pos") field = "localPosition";
  if (member == "turn") field = "localEulerAngles";
  if (member == "scale") field = "localScale";
  // Splits at the last dot, so a component's name may contain dots itself.
  if (size_t dot = member.rfind('.'); dot != member.npos)
    component = member.substr(0, dot), field = member.substr(dot + 1);
  const TypeInfo* type = FindType(component);
  if (!type || !type->IsA(TypeOf<Component>())) Refuse("unknown component " + component);
  const FieldInfo* known = type->FindField(field);
  if (!known || known->readOnly) Refuse(component + " has no field " + field + " that can be moved");
  std::vector<Value> parts;
  // One curve for the whole field makes a list of one part.
  if (Value single = CurveOf(curves); !single.IsNone()) {
    parts.push_back(single);
  } else {
    for (auto& [letter, curve] : pack::SortedMembers(curves)) {
      // Colours use the same places as coordinates: "g" is found at 5, and 5 % 4 = 1, the place of
      // "y". The length is tested first because find would also accept "yz" or an empty name.
      size_t part = letter.size() == 1 ? std::string("xyzwrgba").find(letter) : std::string::npos;
      if (part == std::string::npos || CurveOf(curve).IsNone()) Refuse(member + " has no part " + letter);
      // Parts that are skipped get an empty record to hold their place: {y = ...} alone gives an
      // empty one and then the curve. The list only ever grows, since "w" may come before "x" and
      // must not be cut off again.
      if (parts.size() <= part % 4) parts.resize(part % 4 + 1, Record({{"keys", Value()}}));
      parts[part % 4] = CurveOf(curve);
    }
  }
  if (parts.empty()) Refuse(member + " needs a curve, or one for some of its parts");
  return Record({{"node", node}, {"component", component}, {"field", field}, {"parts", Value::ListOf(parts)}});
}

// Checks that some type has the operation. Whether the object that plays the clip has such a
// component is not known here.
Value CallOf(const Value& call) {
  std::string operation = call[1].ToText();
  auto types = AllTypes();
  if (std::none_of(types.begin(), types.end(), [&](const TypeInfo* type) { return type->HasOperation(operation); }))
    Refuse("no component has an operation " + operation);
  return Record({{"time", call[0]}, {"operation", operation}, {"argument", call[2]}});
}

Bytes MakeClip(const Value& body, pack::Packer&) {
  CheckKeys(body, "a clip", {"length", "loop", "nodes", "calls"});
  std::vector<Value> tracks, calls;
  for (auto& [node, members] : pack::SortedMembers(body["nodes"])) {
    if (!members.ToMap()) Refuse(node + " needs a table of what moves");
    for (auto& [member, curves] : pack::SortedMembers(members)) tracks.push_back(TrackOf(node, member, curves));
  }
  for (const Value& call : Items(body["calls"])) calls.push_back(CallOf(call));
  // The 1 serves only this check. A clip without a length is written without one.
  if (body["length"].Or(1.0f) <= 0) Refuse("a clip needs a length");
  return Write({{"length", body["length"]},
                {"loop", body["loop"]},
                {"tracks", ListOrNone(tracks)},
                {"calls", ListOrNone(calls)}});
}

// ---- controllers ----

struct ControllerMaker {
  // Names seen so far. States may only name parameters, and transitions only parameters and
  // states, that were added before them.
  std::vector<std::string> parameters, states;

  static void Check(const std::vector<std::string>& names, const std::string& name, const char* what) {
    if (std::find(names.begin(), names.end(), name) == names.end()) Refuse(std::string("no ") + what + " " + name);
  }

  // "float speed", or with the value at the beginning "float speed = 1".
  Value Parameter(const Value& text) {
    static const std::vector<std::string> kinds{"float", "int", "bool", "trigger"};
    std::istringstream words(text.ToText());
    std::string kind, name, equals;
    float value = 0;
    // For "float speed" the reading stops after the name, and value keeps its 0.
    words >> kind >> name >> equals >> value;
    Check(kinds, kind, "kind of parameter");
    parameters.push_back(name);
    // The kind is written as its place in the list, "bool" as 2, so the order of `kinds` is part
    // of the packed format.
    return Record(
        {{"name", name}, {"kind", std::find(kinds.begin(), kinds.end(), kind) - kinds.begin()}, {"value", value}});
  }

  Value State(const Value& state) {
    CheckKeys(state, "a state", {"by", "speed"});
    std::string name = state[0].ToText();
    states.push_back(name);
    std::vector<Value> clips;
    if (!state["by"].IsNone()) {
      Check(parameters, state["by"].ToText(), "parameter");
      // Entry 0 is the name, so the pairs of position and clip begin at 1.
      for (int i = 1; i < state.Count(); ++i) clips.push_back(Record({{"at", state[i][0]}, {"clip", state[i][1]}}));
      auto before = [](const Value& a, const Value& b) { return a["at"].To<float>() < b["at"].To<float>(); };
      // Equal positions pass; {1, ...} before {0, ...} is refused.
      if (!std::is_sorted(clips.begin(), clips.end(), before))
        Refuse(name + ": its clips come in the order of " + state["by"].ToText());
    } else if (!state[1].IsNone()) {
      clips.push_back(Record({{"clip", state[1]}}));
    }
    return Record({{"name", name}, {"blend", state["by"]}, {"speed", state["speed"]}, {"clips", ListOrNone(clips)}});
  }

  // "wave", "not press", "speed > 0.5"; also <, = and ~=.
  Value Condition(const std::string& text) {
    // Written by place as well, so new tests belong at the end. The empty text at 0 is the plain
    // "wave", which has no test.
    static const std::vector<std::string> tests{"", "not", ">", "<", "=", "~="};
    std::istringstream words(text);
    std::string name, test;
    float value = 0;
    words >> name;
    if (name == "not")
      test = std::exchange(name, ""), words >> name;
    else
      words >> test >> value;
    Check(parameters, name, "parameter");
    Check(tests, test, "test");
    return Record(
        {{"parameter", name}, {"test", std::find(tests.begin(), tests.end(), test) - tests.begin()}, {"value", value}});
  }

  Value Transition(const Value& transition) {
    CheckKeys(transition, "a transition", {"from", "to", "when", "after", "fade"});
    Value when = transition["when"];
    std::vector<Value> conditions;
    // `when` may be one text or a list of texts; a list adds one condition for each.
    if (when.Is(Value::Kind::Text)) conditions.push_back(Condition(when.ToText()));
    for (const Value& text : Items(when)) conditions.push_back(Condition(text.ToText()));
    for (const char* end : {"from", "to"})
      if (!transition[end].IsNone()) Check(states, transition[end].ToText(), "state");
    // With neither a time nor a condition the transition waits for the end of its state, written
    // as 1. With conditions alone, `after` stays absent.
    Value after = transition["after"].IsNone() && conditions.empty() ? Value(1) : transition["after"];
    return Record({{"from", transition["from"]},
                   {"to", transition["to"].ToText()},
                   {"after", after},
                   {"fade", transition["fade"]},
                   {"when", ListOrNone(conditions)}});
  }
};

// The three loops must run in this order, because the maker checks each name against those it has
// already collected.
Bytes MakeController(const Value& body, pack::Packer&) {
  CheckKeys(body, "an animator", {"parameters", "states", "transitions"});
  ControllerMaker maker;
  std::vector<Value> parameters, states, transitions;
  for (const Value& parameter : Items(body["parameters"])) parameters.push_back(maker.Parameter(parameter));
  for (const Value& state : Items(body["states"])) states.push_back(maker.State(state));
  for (const Value& transition : Items(body["transitions"])) transitions.push_back(maker.Transition(transition));
  if (states.empty()) Refuse("an animator needs a state");
  return Write({{"parameters", ListOrNone(parameters)},
                {"states", ListOrNone(states)},
                {"transitions", ListOrNone(transitions)}});
}

const pack::RegisterMaker clip{{"Clip", "clip", &MakeClip}};
const pack::RegisterMaker controller{{"AnimatorController", "animator", &MakeController}};

}  // namespace
