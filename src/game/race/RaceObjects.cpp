// Makes the objects that a race needs on its course.
#include <pugixml.hpp>

#include "camera/CameraManager.h"
#include "config/ConfigHelper.h"
#include "core/StringUtils.h"
#include "engine/Camera.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Sound.h"
#include "race/RealPlayer.h"
#include "race/SceneControl.h"
#include "resource/InGameResManager.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "ui/SmallWidgets.h"

using namespace engine;

namespace {

// Builds a race scene below the track root from two sources: first a fixed set of prefabs, then
// the entries of the course's XML in the order of the file. LoadLevelData drives this and gives
// the helpers the XML element and the root. Problems end in an exception from Fault, and what was
// placed until then stays below the root. Order matters twice: the HUD must stand before the
// file's entries are handled, because the grid looks it up by path, and the grid receives the
// camera only if the CarCamera element came before it.
[[noreturn]] void Fault(const std::string& what) { throw std::runtime_error("the course's scene: " + what); }

SceneObject& Place(SceneObject* source, const std::string& name, Transform& root) {
  if (!source) Fault("no template for " + name);
  SceneObject* made = Instantiate(*source, &root);
  made->name = name;
  return *made;
}
SceneObject& PlacePrefab(const std::string& name, Transform& root) {
  return Place(InGameResManager::LoadPrefab(name), name, root);
}

// ---- what every race has ----

// Names in tables become names of files and bundles, so they may not lead out of their folders.
bool IsPlain(const std::string& name) { return files::IsPlainRelative(name); }

void PlaceScenery(const RzTrackUnitCfg& track, Transform& root) {
  auto placeIfThere = [&](const std::string& path, const char* name) {
    std::string bundle = InGameResManager::GetAssetBundleInfo("res/prefab", path).AssetBundleName;
    // The bundle is looked for before anything is loaded. Without it the source stays null and
    // this piece of scenery is skipped, whereas PlacePrefab throws when it gets no template.
    SceneObject* source = LuaSystem::ResourceManager::Exists(bundle) ? InGameResManager::LoadPrefab(path) : nullptr;
    if (!source) return;
    SceneObject* made = Instantiate(*source, &root);
    if (name) made->name = name;
    made->GetTransform().SetPosition({});
  };
  if (Race().singleGameMode == RzSingleGameMode::SubMode_Drift && IsPlain(track.trackArtName))
    placeIfThere("SceneDynamic/" + track.trackArtName + "_PYRoot", nullptr);
  std::string effects = track.trackLevelName + "_EffectRoot";
  placeIfThere("ArtEffect/" + effects, effects.c_str());
}

void PlaceUsual(const RzTrackUnitCfg& track, Transform& root) {
  // Without a touch screen the controls are small, and name their keys.
  const char* hud = Device::hasTouchScreen ? "InGameUI/InGameUI" : "InGameUI/InGameUI_Keys";
  // Both variants get the name InGameUI, so that PlaceGrid finds "InGameUI/HUD" whichever was
  // chosen.
  Place(InGameResManager::LoadUIPrefab(hud), "InGameUI", root);
  // A course can be driven without its lesson.
  if (track.isNew == 1 && IsPlain(track.tutPrefab))
    if (SceneObject* lesson = InGameResManager::LoadUIPrefab("TutorialPrefab/" + track.tutPrefab))
      Place(lesson, track.tutPrefab, root);
  constexpr Vector3 kOutOfSight{-1000, -1000, -1000};
  PlacePrefab("EffectWarmUp", root).GetTransform().SetLocalPosition(kOutOfSight);
  for (const char* name : {"BatchRoot", "TyrePrintRoot", "DynamicObjectRoot", "SkillObject"}) PlacePrefab(name, root);
  PlaceScenery(track, root);
}

// ---- what the file lists ----

pugi::xml_node Child(const pugi::xml_node& element, const char* name) {
  // For a missing child pugixml returns an empty node, which would go on to read as empty text.
  // Testing it here gives an error that names both elements instead.
  pugi::xml_node found = element.child(name);
  if (!found) Fault(std::string(element.name()) + " has no " + name);
  return found;
}

// The text is never null, even for a missing attribute, because pugixml then gives an empty
// string; so it can be put into the message as it is.
float Number(const char* text, const pugi::xml_node& element) {
  auto number = StringUtils::ParseDouble(text);
  if (!number) Fault(std::string(element.name()) + " holds \"" + text + "\" where a number belongs");
  return static_cast<float>(*number);
}

// Pos, Rot and Scale must all be there, or this throws. Callers create the object below its parent
// first, and only then set its place.
void PutWhereItSays(SceneObject& object, const pugi::xml_node& element) {
  Transform& node = object.GetTransform();
  node.SetPosition(SceneControl::GetValueByXml(element, "Pos"));
  node.SetEulerAngles(SceneControl::GetValueByXml(element, "Rot"));
  node.SetLocalScale(SceneControl::GetValueByXml(element, "Scale"));
}

// Indentation passes, as pugixml drops text of mere white space by default. A comment is an error:
// if the second of four slots were commented out and skipped, the last two would silently become
// numbers two and three.
std::vector<pugi::xml_node> Elements(const pugi::xml_node& parent) {
  std::vector<pugi::xml_node> found;
  for (const pugi::xml_node& child : parent.children()) {
    if (child.type() != pugi::node_element) Fault(std::string(parent.name()) + " may hold nothing but elements");
    found.push_back(child);
  }
  return found;
}

void PlaceMiniMapCamera(const pugi::xml_node& element, Transform& root) {
  SceneObject* made = SceneObject::Create("MiniMapCamera", &root);
  auto* camera = made->AddComponent<Camera>();
  // The camera is switched off as soon as it exists and is still off when this returns; only its
  // place and field of view come from the file.
  camera->SetEnabled(false);
  PutWhereItSays(*made, element);
  camera->fieldOfView = SceneControl::GetFloatValueByXml(element, "Fov");
}

// Each entry of Children becomes a new object below the prefab, in the order of the file. The list
// may be empty, but Children itself must exist.
void PlaceSlots(const char* name, const pugi::xml_node& element, Transform& root) {
  SceneObject& parent = PlacePrefab(name, root);
  for (const pugi::xml_node& slot : Elements(Child(element, "Children"))) {
    if (!slot.attribute("Name")) Fault(std::string("a slot of ") + name + " has no name");
    PutWhereItSays(*SceneObject::Create(slot.attribute("Name").value(), &parent.GetTransform()), slot);
  }
}

// The first entry of Children places the first child of Players, the second the second, and so on.
// With five entries and eight racers, the last three stay where the prefab has them; with nine
// entries this throws before a racer is moved.
void PlaceGrid(const pugi::xml_node& element, Transform& root, SceneObject* carCamera) {
  SceneObject& made = PlacePrefab("RealPlayer", root);
  Transform* hud = root.Find("InGameUI/HUD");
  // A countdown that the camera already has is kept. If the picture cannot be loaded, the race
  // goes on without one.
  if (auto* rig = carCamera ? carCamera->GetComponent<CameraManager>() : nullptr; rig && !rig->CountDownObject)
    if (SceneObject* picture = InGameResManager::LoadUIPrefab("InGameUI/CountDown"))
      rig->CountDownObject = &Place(picture, "CountDown", root);
  // InitWorldData copies the references at the moment of the call, so the camera and the HUD's
  // animator are set before it. If the component, HUD or camera is missing, nothing is handed over
  // here.
  if (auto* player = made.GetComponent<RealPlayer>(); player && hud && carCamera) {
    player->CarCamera = carCamera->GetComponent<CameraManager>();
    player->animMgr = hud->GetComponent<AnimatorManager>();
    player->InitWorldData();
  }
  auto slots = Elements(Child(element, "Children"));
  Transform* players = made.GetTransform().Find("Players");
  if (players && static_cast<int>(slots.size()) > players->ChildCount()) Fault("more starting places than racers");
  for (size_t i = 0; i < slots.size() && players; ++i)
    PutWhereItSays(players->Child(static_cast<int>(i))->Owner(), slots[i]);
  // A race through the device's camera needs no other.
  if (carCamera && LuaSystem::LuaValue::Get<bool>("ARControl.isArRace")) carCamera->SetActive(false);
}

}  // namespace

// Reads a child with three attributes: a Pos with x="1" y="0" z="-2.5" gives {1, 0, -2.5}.
Vector3 SceneControl::GetValueByXml(const pugi::xml_node& element, const char* name) {
  pugi::xml_node value = Child(element, name);
  return {Number(value.attribute("x").value(), value), Number(value.attribute("y").value(), value),
          Number(value.attribute("z").value(), value)};
}

// Unlike a vector, a single number stands in the element's text and not in an attribute.
float SceneControl::GetFloatValueByXml(const pugi::xml_node& element, const char* name) {
  pugi::xml_node value = Child(element, name);
  return Number(value.text().get(), value);
}

void SceneControl::SetAkEventIdByXml(SceneObject& object, const pugi::xml_node& element) {
  // Remembered so that an object that came in inactive is not switched on at the end.
  const bool isActive = object.ActiveSelf();
  object.SetActive(false);  // they begin with what they are given here
  if (pugi::xml_node bank = element.child("SoundBank")) object.AddComponent<SoundBankUser>()->bank = bank.text().get();
  if (pugi::xml_node event = element.child("SoundEvent")) {
    auto* source = object.AddComponent<SoundSource>();
    source->event = event.text().get();
    // Switched off on its own, so that activating the object again below does not enable the
    // source with it.
    source->SetEnabled(false);
  }
  object.SetActive(isActive);
}

// The text is parsed before anything is placed, so a damaged file throws while the root is still
// untouched. A fault in a later entry leaves the earlier objects standing.
void SceneControl::LoadLevelData(const std::string& trackBase) {
  Transform& root = trackRoot_->GetTransform();
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  pugi::xml_document document;
  // Comments are parsed, too, and rejected by Elements: things are numbered by their order in the file.
  pugi::xml_parse_result result = document.load_buffer(trackBase.data(), trackBase.size(),
                                                       pugi::parse_default | pugi::parse_comments | pugi::parse_pi);
  if (!result) Fault(result.description());
  PlaceUsual(*track, root);
  // Set by the CarCamera entry and read by the RealPlayer entry. If the file lists them the other
  // way round, the racers are still placed, but without the handover to the race.
  SceneObject* carCamera = nullptr;
  for (const pugi::xml_node& element : Elements(Child(document, "SceneBaseCell"))) {
    // A name that matches none of the branches is passed over without an error.
    std::string name = element.name();
    if (name == "CarCamera")
      PutWhereItSays(*(carCamera = &PlacePrefab("CarCamera", root)), element);
    else if (name == "MiniMapCamera")
      PlaceMiniMapCamera(element, root);
    else if (name == "ToolBox")
      PlaceSlots("ToolBoxes", element, root);
    else if (name == "CoinsRoot" || name == "CheckPointRoot")
      PlaceSlots(element.name(), element, root);
    else if (name == "RealPlayer")
      PlaceGrid(element, root, carCamera);
  }
}
