/*
 * Shows several exhibits as pictures in the user interface. Add makes a copy of a template, gives
 * its camera a layer and a square texture to draw into, and hands that texture to the image.
 * UpdateShowState switches the cameras according to whether their images can be seen, and has to
 * be called again when something moves. Clear gives up textures and copies together.
 */
#include "exhibit/ModelExhibitGroup.h"

#include <algorithm>

#include "core/GameObjectUtils.h"
#include "engine/Console.h"
#include "engine/Types.h"
#include "exhibit/KartExhibit.h"

using namespace engine;

// Each exhibit is alone on its layer, as far as there are layers.
constexpr int kFirstLayer = 8, kLayers = 24;

KartExhibit* ModelExhibitGroup::Add(RawImage* image, RectTransform* area, bool isRole) {
  const SceneObject* source = isRole ? RoleInstance : KartInstance;
  if (!source || !GroupNode) return nullptr;
  // Copies that fail below are not entered in the list, so they use up no number, and after Clear
  // the count starts at 0 again.
  auto number = static_cast<int>(unitList_.size());
  SceneObject* made = Instantiate(*source, GroupNode);
  made->name = std::to_string(number);
  Transform& place = made->GetTransform();
  constexpr float kApart = 100;  // metres between those that share a layer
  // Whole division: numbers 0 to 23 stand at 0, and number 25 stands at 100 and shares layer 9
  // with number 1. The distance keeps those two apart.
  place.SetLocalPosition({0, 0, kApart * static_cast<float>(number / kLayers)});
  place.SetLocalRotation({});
  place.SetLocalScale(kOne);
  const Transform *eye = place.Find("Camera"), *stand = place.Find("Exihibit");
  auto* camera = eye ? eye->GetComponent<Camera>() : nullptr;
  auto* exhibit = stand ? stand->GetComponent<KartExhibit>() : nullptr;
  if (!camera || !exhibit) {
    console::Error("no camera or no exhibit in " + source->name);
    Destroy(made);
    return nullptr;
  }
  int layer = number % kLayers + kFirstLayer;
  camera->cullingMask = 1u << layer;
  exhibit->SetLayer(layer);
  unitList_.emplace_back(image, area, camera, RenderTextureSize);
  // Comes last, when the camera has its layer and its texture; a template that is inactive thus
  // draws nothing before that.
  made->SetActive(true);
  return exhibit;
}

// Whether an area was given is noted at the start. An area that is lost later then counts as out
// of sight and not as the absence of a limit. The texture is freed by ModelExhibitGroup::Clear.
ExhibitGroupUnit::ExhibitGroupUnit(RawImage* img, RectTransform* area, Camera* exhibit, int size)
    : image(img),
      validArea(area),
      isAlwaysValid(!area),
      exhibitCamera(exhibit),
      film(Texture::CreateTarget(size, size)) {
  exhibit->targetTexture = film;
  if (img) img->texture = film;
}

// Two opposite corners are enough; smaller value and absolute difference give a proper rectangle
// even if the element is mirrored. Without a canvas camera the conversion gets null.
Rect ExhibitGroupUnit::GetUIRectInScreen(const RectTransform& rect) {
  Vector3 corners[4];
  rect.WorldCorners(corners);
  const Canvas* canvas = Canvas::Of(&rect.Owner());
  const Camera* eye = canvas ? canvas->camera.Get() : nullptr;
  Vector2 a = ui::WorldToScreen(eye, corners[0]), b = ui::WorldToScreen(eye, corners[2]);
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

// Without an area the picture counts as visible as long as its image exists, even an inactive one.
// Otherwise the rectangles must truly overlap: an area from 0 to 100 and a picture that begins at
// 100 merely touch, and the camera is switched off.
bool ExhibitGroupUnit::CheckValid() const {
  if (!image) return false;
  if (isAlwaysValid) return true;
  if (!validArea || !image->Owner().ActiveInHierarchy()) return false;
  Rect picture = GetUIRectInScreen(*image->Owner().GetRect()), area = GetUIRectInScreen(*validArea);
  return area.XMax() > picture.x && area.x < picture.XMax() && area.YMax() > picture.y && area.y < picture.YMax();
}

// Switches the camera's object and not the exhibit, which keeps its parts while out of sight.
void ExhibitGroupUnit::Update() const {
  if (exhibitCamera) exhibitCamera->Owner().SetActive(CheckValid());
}

void ModelExhibitGroup::UpdateShowState() {
  for (const ExhibitGroupUnit& unit : unitList_) unit.Update();
}

// The images let go of the textures before these are destroyed. Below GroupNode everything goes,
// including children that Add did not make, so nothing else should be kept there.
void ModelExhibitGroup::Clear() {
  for (const ExhibitGroupUnit& unit : unitList_) {
    if (unit.image) unit.image->texture = nullptr;
    Destroy(unit.film);
  }
  unitList_.clear();
  if (GroupNode) GameObjectUtils::DestroyChildren(GroupNode->Owner());
}

void ModelExhibitGroup::OnDestroy() { Clear(); }

static void DescribeModelExhibitGroup() {
  using G = ModelExhibitGroup;
  Describe<G>("ModelExhibitGroup", "Component")
      .Field("RoleInstance", &G::RoleInstance)
      .Field("KartInstance", &G::KartInstance)
      .Field("GroupNode", &G::GroupNode)
      .Field("RenderTextureSize", &G::RenderTextureSize)
      .Operation("Add", &G::Add)
      .Operation("UpdateShowState", &G::UpdateShowState)
      .Operation("Clear", &G::Clear);
}
static const Description modelExhibitGroupType(&DescribeModelExhibitGroup);
