/*
 * Keeps canvases fitted to the screen or to their camera, builds the quads of images, finds the
 * graphic under a point and runs callbacks bound in content. Enabled canvases enter themselves in
 * one shared list, which updating, drawing and hit testing all walk in sort order. UpdateAll has
 * to run before DrawFor and DrawOverlays, so that they draw with current sizes and layouts. Hit
 * testing orders the canvases, walks down their object trees and casts a ray onto the plane of
 * each rectangle it has to test.
 */
#include "engine/Ui.h"

#include <algorithm>
#include <cmath>

#include "engine/CanvasDrawing.h"
#include "engine/Console.h"
#include "engine/Layout.h"
#include "engine/Panels.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "engine/Widgets.h"

namespace engine {

namespace {

// The vector is created on first use and never destroyed, so a canvas disabled during program exit
// can still remove itself.
std::vector<Canvas*>& Canvases() {
  static auto* list = new std::vector<Canvas*>;
  return *list;
}

}  // namespace

// ---- canvas ----

const std::vector<Canvas*>& Canvas::All() {
  // sortOrder is a plain field that can change at any time, so the order is checked on each call.
  // The stable sort keeps canvases of equal order as they were enabled. Callers get the live list
  // and must not enable or disable a canvas while walking it.
  auto& list = Canvases();
  auto comesFirst = [](Canvas* a, Canvas* b) { return a->sortOrder < b->sortOrder; };
  if (!std::is_sorted(list.begin(), list.end(), comesFirst)) std::stable_sort(list.begin(), list.end(), comesFirst);
  return list;
}

Canvas* Canvas::Of(const SceneObject* object) { return object ? object->GetComponentInParent<Canvas>() : nullptr; }

void Canvas::OnEnable() {
  // Made once and kept while disabled. A canvas that was never enabled has none, which is why Draw
  // and Prepare test for it.
  if (!drawing_) drawing_ = std::make_shared<CanvasDrawing>();
  Canvases().push_back(this);
  Fit();
}
void Canvas::OnDisable() { std::erase(Canvases(), this); }
void Canvas::Start() { Fit(); }

Vector2 Canvas::PixelSize() const { return camera ? camera->PixelSize() : Screen::Size(); }

float Canvas::ScaleFactor() const {
  Vector2 size = PixelSize();
  if (fitsWhole) {
    Vector2 whole = referenceResolution;
    // The swap looks only at the screen, so the reference has to be given in landscape form:
    // 1920x1080 becomes 1080x1920 on an upright screen.
    if (size.y > size.x) std::swap(whole.x, whole.y);
    return std::min(size.x / whole.x, size.y / whole.y);
  }
  // Blends the two ratios by multiplying powers, not by averaging. A 3840x1080 screen with
  // reference 1920x1080 has ratios 2 and 1, so a match of 0.5 gives about 1.41.
  float scale = std::pow(size.x / referenceResolution.x, 1 - match) * std::pow(size.y / referenceResolution.y, match);
  // The cap keeps size.x / scale from falling below leastWidth. At 1080x1920 with match 1 the
  // scale would be 1.78 and the canvas 607 units wide; a leastWidth of 1080 lowers the scale to 1.
  return leastWidth > 0 ? std::min(scale, size.x / leastWidth) : scale;
}

void Canvas::Fit() {
  RectTransform* rect = Owner().GetRect();
  if (!rect) return;
  float scale = ScaleFactor();
  Vector2 size = PixelSize();
  if (rect->Parent() && rect->Parent()->AsRect()) return;  // a nested canvas is placed by the outer one
  rect->SetSizeDelta(size / scale);
  if (!camera) {
    // The position is that of the pivot. Offsetting it by the pivot's share of the screen keeps
    // the lower left corner at the world's origin, where pixels are counted from.
    rect->SetPosition({size.x * rect->Pivot().x, size.y * rect->Pivot().y, 0});
    rect->SetLocalScale({scale, scale, scale});
    return;
  }
  Transform& eye = camera->GetTransform();
  // Half the height of the view at planeDistance. With a field of view of 90 degrees and a
  // distance of 100 this is 100, so a canvas 1080 units high gets a unit of 200 / 1080 = 0.185.
  float half = camera->orthographic ? camera->orthographicSize
                                    : std::tan(camera->fieldOfView * 0.5f * kDegToRad) * planeDistance;
  float unit = half * 2 / (size.y / scale);
  rect->SetRotation(eye.Rotation());
  // Puts the pivot on the camera's axis, so the canvas covers the view evenly only with a pivot of
  // (0.5, 0.5).
  rect->SetPosition(eye.Position() + eye.Forward() * planeDistance);
  rect->SetLocalScale({unit, unit, unit});
}

void Canvas::UpdateAll() {
  for (Canvas* canvas : All()) canvas->Fit();
  LayoutAll();
}

// Starts at the parent so that the canvas does not find itself. Of accepts null, which covers an
// object without a parent.
bool Canvas::IsNested() const { return Canvas::Of(Owner().Parent()) != nullptr; }

void Canvas::Draw() {
  // Without the test for nesting, an inner canvas would be drawn twice, once by itself and once
  // with the outer one.
  if (!drawing_ || IsNested()) return;
  drawing_->Update(*this);
  Graphics::Get().DrawUi(drawing_->picture);
}

void Canvas::Prepare() {
  if (drawing_) drawing_->Prepare(*this);
}

void Canvas::DrawFor(const Camera& camera) {
  // The mask has one bit per layer: layer 5 is drawn if bit 5 is set. The & 31 keeps the shift
  // within the 32 layers.
  for (Canvas* canvas : All())
    if (canvas->camera.Get() == &camera && (camera.cullingMask >> (canvas->Owner().layer & 31) & 1)) canvas->Draw();
}

void Canvas::DrawOverlays() {
  if (!Graphics::Get().IsDrawing()) return;
  Vector2 size = Screen::Size();
  View view;
  // The projection below maps 0 to -1 and the screen's size to 1 on both axes, so x = 960 on a
  // screen 1920 wide lands on 0, the middle.
  view.view = Matrix4();
  // One world unit is one pixel.
  view.projection = {{2 / size.x, 0, 0, 0, 0, 2 / size.y, 0, 0, 0, 0, 0.0001f, 0, -1, -1, 0, 1}};
  view.clear = ClearKind::Depth;
  Graphics::Get().BeginView(view);
  for (Canvas* canvas : All())
    if (!canvas->camera) canvas->Draw();
}

// ---- hits ----

// Searches backwards, because what is drawn last is on top.
static Graphic* TopmostIn(SceneObject& object, Vector2 position, const Camera* camera) {
  // A lambda, so that the ray is cast only where the answer matters. An object without a rectangle
  // is never hit.
  auto isUnder = [&] { return object.GetRect() && ui::ContainsScreenPoint(*object.GetRect(), position, camera); };
  // These checks come first because they rule out the whole subtree, the object's own graphics
  // included. Components that are not running are skipped, so a disabled mask does not clip.
  for (Component* component : object.Components()) {
    if (!component->IsRunning()) continue;
    // The cast relies on uiRole, which the CanvasGroup constructor sets. No other class may use
    // that role.
    if (component->uiRole == UiRole::Group && !static_cast<CanvasGroup*>(component)->blocksRaycasts) return nullptr;
    if (component->uiRole == UiRole::Mask && object.GetRect() && !isUnder()) return nullptr;
  }
  // Children are drawn over their parent and so are asked before its own graphics. ActiveSelf is
  // enough here, because the objects above were checked on the way down.
  auto children = object.GetTransform().Children();
  for (size_t i = children.size(); i-- > 0;)
    if (children[i]->Owner().ActiveSelf())
      if (Graphic* found = TopmostIn(children[i]->Owner(), position, camera)) return found;
  auto& components = object.Components();
  for (size_t i = components.size(); i-- > 0;)
    if (components[i]->uiRole == UiRole::Graphic && components[i]->IsRunning())
      if (auto* graphic = static_cast<Graphic*>(components[i]); graphic->raycastTarget && isUnder()) return graphic;
  return nullptr;
}

Graphic* EventSystem::GraphicAt(Vector2 position) {
  // A point on a panel counts as a hit on no graphic, whatever lies beneath.
  if (panel::Covers(position)) return nullptr;
  // Canvases without a camera are above those with one. Then the camera's depth counts, then the sort order.
  auto liesBelow = [](Canvas* a, Canvas* b) {
    bool left = a->camera, right = b->camera;
    if (left != right) return left;
    return left && a->camera->depth != b->camera->depth ? a->camera->depth < b->camera->depth
                                                        : a->sortOrder < b->sortOrder;
  };
  // Static only to reuse its memory; it is refilled on each call, so pointers from an earlier call
  // are not read.
  static std::vector<Canvas*> canvases;
  canvases.clear();
  // upper_bound inserts behind equals, which keeps the order of All among them. The backward
  // search then meets the later one first, matching what is drawn on top.
  for (Canvas* canvas : Canvas::All())
    if (canvas->takesTouches && canvas->Owner().ActiveInHierarchy() && !canvas->IsNested())
      canvases.insert(std::upper_bound(canvases.begin(), canvases.end(), canvas, liesBelow), canvas);
  for (size_t i = canvases.size(); i-- > 0;)
    if (Graphic* found = TopmostIn(canvases[i]->Owner(), position, canvases[i]->camera)) return found;
  return nullptr;
}

// ---- points ----

namespace ui {

Vector2 WorldToScreen(const Camera* camera, Vector3 world) {
  return camera ? camera->WorldToScreenPoint(world).XY() : world.XY();
}

bool ScreenPointToWorld(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector3& world) {
  // Without a camera, world x and y are already pixels, so the ray runs straight into the screen
  // from z = -1000.
  Ray ray = camera ? camera->ScreenPointToRay(screen) : Ray{{screen.x, screen.y, -1000}, kForward};
  Vector3 normal = rect.Forward();
  float along = Dot(ray.direction, normal);
  world = {};
  // A ray almost parallel to the plane would make the division below blow up. A negative distance
  // means that the plane lies behind the ray's start. In both cases world stays zero.
  if (std::abs(along) < 1e-6f) return false;
  float distance = Dot(rect.Position() - ray.origin, normal) / along;
  if (distance < 0) return false;
  world = ray.origin + ray.direction * distance;
  return true;
}
bool ScreenPointToLocal(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector2& local) {
  Vector3 world;
  local = {};
  if (!ScreenPointToWorld(rect, screen, camera, world)) return false;
  local = rect.InverseTransformPoint(world).XY();
  return true;
}
bool ContainsScreenPoint(const RectTransform& rect, Vector2 screen, const Camera* camera) {
  Vector2 local;
  // Compares in the rectangle's own coordinates, so rotated and scaled rectangles need no special
  // case.
  return ScreenPointToLocal(rect, screen, camera, local) && rect.GetRect().Contains(local);
}

}  // namespace ui

// ---- graphics ----

Rect Graphic::PixelAdjustedRect() const {
  const RectTransform* rect = GetTransform().AsRect();
  return rect ? rect->GetRect() : Rect{};
}

static void AddQuad(std::vector<UiVertex>& quads, Rect place, Rect uv) {
  // The vertices are white; the graphic's color plays no part in building quads.
  quads.push_back({{place.x, place.y, 0}, 0xffffffff, {uv.x, uv.y}});
  quads.push_back({{place.x, place.YMax(), 0}, 0xffffffff, {uv.x, uv.YMax()}});
  quads.push_back({{place.XMax(), place.YMax(), 0}, 0xffffffff, {uv.XMax(), uv.YMax()}});
  quads.push_back({{place.XMax(), place.y, 0}, 0xffffffff, {uv.XMax(), uv.y}});
}

uint32_t Image::MeshVersion() {
  // Fields can be written directly, so the values behind the last quads are compared with the
  // present ones. A difference raises the version, which is why the setters below only assign. A
  // new field that affects the quads belongs in Drawn too.
  Drawn now{sprite.Identity(), sliced, preserveAspect, fillMethod, fillAmount};
  if (std::exchange(drawn_, now) != now) SetAllDirty();
  return version_;
}
void Image::SetSprite(Sprite* value) { sprite = value; }
void Image::SetFillAmount(float value) { fillAmount = value; }
void Image::SetNativeSize() {
  if (sprite && Owner().GetRect()) Owner().GetRect()->SetSize(sprite->rect.Size());
}
Vector2 Image::PreferredSize() { return sprite ? sprite->rect.Size() : Vector2{}; }

namespace {

// Cuts the quad down to the filled part of a circle around its middle, clockwise from the top.
void AddRadial(std::vector<UiVertex>& quads, Rect place, Rect uv, float amount) {
  // With 32 steps the corners, at turns 0.125, 0.375 and so on, fall on the border between two
  // steps. A count not divisible by 4 would cut them off.
  constexpr int kSteps = 32;
  // Gives the point on the edge of a unit square for a part of a full turn. Dividing by the larger
  // of x and y stretches the circle to the square: 0 gives (0.5, 1), 0.125 the corner (1, 1) and
  // 0.25 gives (1, 0.5).
  auto at = [&](float turn) {
    float angle = turn * 2 * kPi, x = std::sin(angle), y = std::cos(angle);
    float reach = 0.5f / std::max(std::abs(x), std::abs(y));
    return Vector2{0.5f + x * reach, 0.5f + y * reach};
  };
  auto vertex = [&](Vector2 p) {
    return UiVertex{{place.x + p.x * place.width, place.y + p.y * place.height, 0},
                    0xffffffff,
                    {uv.x + p.x * uv.width, uv.y + p.y * uv.height}};
  };
  for (int i = 0; i < kSteps; ++i) {
    // The last step is cut at amount. For 0.05 the steps are 0 to 0.03125 and 0.03125 to 0.05; the
    // third would start at 0.0625 and ends the loop. An amount of 0 adds nothing.
    float from = static_cast<float>(i) / kSteps, to = std::min(static_cast<float>(i + 1) / kSteps, amount);
    if (to <= from) break;
    UiVertex middle = vertex({0.5f, 0.5f});
    quads.insert(quads.end(), {middle, vertex(at(from)), vertex(at((from + to) / 2)), vertex(at(to))});
  }
}

}  // namespace

void Image::OnPopulateMesh(std::vector<UiVertex>& quads) {
  if (waitsForSprite && !sprite) return;
  Rect place = PixelAdjustedRect(), uv{0, 0, 1, 1};
  Vector4 border;
  if (sprite && sprite->texture) {
    float w = static_cast<float>(sprite->texture->Width()), h = static_cast<float>(sprite->texture->Height());
    uv = {sprite->rect.x / w, sprite->rect.y / h, sprite->rect.width / w, sprite->rect.height / h};
    border = sprite->border;
    // Shrinks the longer side and centres the result: a 200x100 sprite in a 300x100 rectangle gets
    // 200x100. Heights of zero are left out because both ratios divide by them.
    if (preserveAspect && sprite->rect.height > 0 && place.height > 0) {
      float wanted = sprite->rect.width / sprite->rect.height, is = place.width / place.height;
      Vector2 size =
          is > wanted ? Vector2{place.height * wanted, place.height} : Vector2{place.width, place.width / wanted};
      place = {place.Center().x - size.x / 2, place.Center().y - size.y / 2, size.x, size.y};
    }
  }
  float amount = Clamp01(fillAmount);
  if (fillMethod == FillMethod::Radial) return AddRadial(quads, place, uv, amount);
  // Place and uv shrink together, so the image is cut off and not squeezed. It fills from the
  // left, or from the bottom when vertical.
  if (fillMethod == FillMethod::Horizontal) place.width *= amount, uv.width *= amount;
  if (fillMethod == FillMethod::Vertical) place.height *= amount, uv.height *= amount;
  // border differs from zero only if there is a sprite with a texture, so the code below may use
  // sprite without testing it. Partly filled images are not sliced.
  if (!sliced || border == Vector4{} || fillMethod != FillMethod::None) return AddQuad(quads, place, uv);

  // Nine parts. The borders shrink together when the rectangle is too small for them.
  float shrink = std::min({1.0f, place.width / std::max(border.x + border.z, 0.001f),
                           place.height / std::max(border.y + border.w, 0.001f)});
  // Borders are in sprite pixels. Only their place on screen shrinks, not their uv: two borders of
  // 20 in a width of 30 become 15 each, still show all their pixels and leave the middle column
  // empty.
  float perPixelX = uv.width / sprite->rect.width, perPixelY = uv.height / sprite->rect.height;
  float x[] = {place.x, place.x + border.x * shrink, place.XMax() - border.z * shrink, place.XMax()};
  float y[] = {place.y, place.y + border.y * shrink, place.YMax() - border.w * shrink, place.YMax()};
  float u[] = {uv.x, uv.x + border.x * perPixelX, uv.XMax() - border.z * perPixelX, uv.XMax()};
  float v[] = {uv.y, uv.y + border.y * perPixelY, uv.YMax() - border.w * perPixelY, uv.YMax()};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      AddQuad(quads, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
              {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]});
}

uint32_t RawImage::MeshVersion() {
  if (std::exchange(drawn_, uvRect) != uvRect) SetAllDirty();
  return version_;
}
void RawImage::OnPopulateMesh(std::vector<UiVertex>& quads) {
  Rect place = PixelAdjustedRect(), uv = uvRect;
  if (covers && texture && place.width > 0 && place.height > 0) {
    // Compares the shape of the rectangle with that of the chosen part of the texture. A 200x100
    // texture in a square gives wider = 0.5, so the middle half of its width is seen, from u =
    // 0.25 to 0.75.
    Vector2 size = PreferredSize() * uvRect.Size();
    float wider = place.width / place.height / (size.x / size.y);
    Vector2 seen = wider < 1 ? Vector2{uv.width * wider, uv.height} : Vector2{uv.width, uv.height / wider};
    uv = {uv.Center().x - seen.x / 2, uv.Center().y - seen.y / 2, seen.x, seen.y};
  }
  AddQuad(quads, place, uv);
}
Vector2 RawImage::PreferredSize() {
  return texture ? Vector2{static_cast<float>(texture->Width()), static_cast<float>(texture->Height())} : Vector2{};
}

// ---- callbacks from content ----

void UiCallback::Repoint() {
  // Both references have to be moved, or a callback could act on one object with an argument from
  // the other hierarchy. Arguments that are not object references stay as they are.
  target = static_cast<SceneObject*>(Cloning::Counterpart(target.Get()));
  if (auto* object = argument.If<Ref<Object>>()) argument = Value(Cloning::Counterpart(object->Get()));
}

void UiCallback::Call(Arguments arguments) const {
  // Splits at the last dot: "Image.SetFillAmount" gives the type Image and the operation
  // SetFillAmount.
  size_t dot = operation.rfind('.');
  const TypeInfo* type = FindType(operation.substr(0, dot));
  Object* receiver = nullptr;
  // A SceneObject is not among its own components, so operations on the object itself need a
  // separate case.
  if (target && type)
    receiver = type == &TypeOf<SceneObject>() ? static_cast<Object*>(target.Get()) : target->GetComponent(*type);
  if (!receiver) return console::Error("nobody answers to " + operation + (target ? " on " + target->name : ""));
  if (!argument.IsNone()) arguments = {&argument, 1};
  // Nothing thrown gets out, so one failing callback does not keep UiEvent::Raise from calling the
  // rest.
  try {
    CallOn(receiver->Type(), receiver, operation.substr(dot + 1), arguments);
  } catch (...) {
    console::CaughtException(operation);
  }
}

Value ValueTraits<UiCallback>::To(const UiCallback& value) {
  auto map = std::make_shared<Map>();
  // From reads these same three keys, and Fits looks for "call", so they have to change together.
  map->Set("target", Value(value.target.Get()));
  map->Set("call", value.operation);
  map->Set("with", value.argument);
  return Value(std::move(map));
}
UiCallback ValueTraits<UiCallback>::From(const Value& value) {
  UiCallback callback{value["target"].To<Ref<SceneObject>>(), value["call"].ToText(), value["with"]};
  // Unknown types and operations are refused on conversion, before any event is raised. Whether
  // the target has the component is found out only in Call.
  size_t dot = callback.operation.rfind('.');
  const TypeInfo* type = FindType(callback.operation.substr(0, dot));
  if (dot == callback.operation.npos || !type || !type->HasOperation(callback.operation.substr(dot + 1)))
    throw ConversionError("no operation " + callback.operation);
  return callback;
}

// ---- descriptions ----

void DescribeUi() {
  // Content refers to these strings, and UiCallback looks up types and operations by them, so
  // renaming one breaks the callbacks that use it.
  DescribeEnum("FillMethod")
      .Constant("None", FillMethod::None)
      .Constant("Horizontal", FillMethod::Horizontal)
      .Constant("Vertical", FillMethod::Vertical)
      .Constant("Radial", FillMethod::Radial);
  Describe<Canvas>("Canvas", "Component")
      .Field("sortOrder", &Canvas::sortOrder)
      .Field("camera", &Canvas::camera)
      .Field("referenceResolution", &Canvas::referenceResolution)
      .Field("match", &Canvas::match)
      .Field("leastWidth", &Canvas::leastWidth)
      .Field("fitsWhole", &Canvas::fitsWhole)
      .Field("planeDistance", &Canvas::planeDistance)
      .Field("takesTouches", &Canvas::takesTouches);
  Describe<CanvasGroup>("CanvasGroup", "Component")
      .Field("alpha", &CanvasGroup::alpha)
      .Field("interactable", &CanvasGroup::interactable)
      .Field("blocksRaycasts", &CanvasGroup::blocksRaycasts);
  Describe<RectMask>("RectMask", "Component");
  Describe<Graphic>("Graphic", "Component")
      .Field("color", &Graphic::color)
      .Field("material", &Graphic::material)
      .Field("raycastTarget", &Graphic::raycastTarget)
      .Operation("SetAllDirty", &Graphic::SetAllDirty);
  // SetSprite and SetFillAmount are described besides their fields because a UiCallback accepts
  // only operations.
  Describe<Image>("Image", "Graphic")
      .Field("sprite", &Image::sprite)
      .Field("waitsForSprite", &Image::waitsForSprite)
      .Field("sliced", &Image::sliced)
      .Field("preserveAspect", &Image::preserveAspect)
      .Field("fillMethod", &Image::fillMethod)
      .Field("fillAmount", &Image::fillAmount)
      .Operation("SetSprite", &Image::SetSprite)
      .Operation("SetFillAmount", &Image::SetFillAmount)
      .Operation("SetNativeSize", &Image::SetNativeSize);
  Describe<RawImage>("RawImage", "Graphic")
      .Field("texture", &RawImage::texture)
      .Field("uvRect", &RawImage::uvRect)
      .Field("covers", &RawImage::covers);
  Describe<TouchArea>("TouchArea", "Graphic");
  DescribeTexts();
  DescribeLayouts();
  DescribeWidgets();
}

}  // namespace engine
