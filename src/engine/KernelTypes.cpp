/*
 * Gives the engine's own classes the names by which content reads, sets and calls them. Each
 * function below fills in type descriptions by chaining entries that pair a name with a member
 * pointer or a small function. RegisterKernelTypes runs them in order, so Object, Asset and
 * Component are described before the classes that name them as their base. AddByName goes the
 * other way: it takes a name from content and looks up the description to create a component.
 */
#include "engine/KernelTypes.h"

#include "engine/Bundle.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/RoutineValues.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/TemplateData.h"
#include "engine/Time.h"
#include "engine/Tween.h"

namespace engine {

namespace {

// A component reference has an owner to point to, so null is dealt with by the caller, in the
// static of the same name below.
SceneObject* ObjectOf(Component& component) { return &component.Owner(); }

// Both checks come before AddComponent, so a refused name throws and leaves the object as it was.
Component* AddByName(SceneObject& object, const std::string& type) {
  const TypeInfo* known = FindType(type);
  // The null test stands first because an unknown name has no type to ask. A known class that is
  // no component, such as Asset, ends in the same error.
  if (!known || !known->IsA(TypeOf<Component>())) throw ConversionError("no component class " + type);
  // IsA instead of a comparison: RectTransform, which names Transform as its base, is refused as
  // well.
  if (known->IsA(TypeOf<Transform>())) throw ConversionError("an object has one transform and gets no other");
  return object.AddComponent(*known);
}

// A property given only a getter has no way to be set by that name. The plus before a lambda turns
// it into a plain function pointer.
void DescribeSceneObject() {
  Describe<Object>("Object").Property("name", &Object::Name);
  Describe<Asset>("Asset", "Object").Field("name", &Asset::name);
  // activeSelf has no setter, so content switches an object through SetActive. The lambda of
  // Instantiate dereferences its source, which is why that is Needed, while the parent is passed
  // on as the pointer that came in.
  Describe<SceneObject>("SceneObject", "Object")
      .Field("name", &SceneObject::name)
      .Field("tag", &SceneObject::tag)
      .Field("layer", &SceneObject::layer)
      .Property("activeSelf", &SceneObject::ActiveSelf)
      .Property("activeInHierarchy", &SceneObject::ActiveInHierarchy)
      .Property("transform", &SceneObject::GetTransform)
      .Operation("SetActive", &SceneObject::SetActive)
      .Operation("GetComponent", &SceneObject::FindComponent)
      .Operation("AddComponent", &AddByName)
      .Static("Find", &scenes::FindObject)
      .Static("FindByTag", &scenes::FindByTag)
      .Static(
          "Instantiate", +[](Needed<SceneObject> source, Transform* parent) { return Instantiate(*source, parent); })
      .Static(
          "Destroy", +[](Object* object) { Destroy(object); });
  // The static ObjectOf answers null for a null component and does not dereference it.
  Describe<Component>("Component", "Object")
      .Property("enabled", &Component::Enabled, &Component::SetEnabled)
      .Property("transform", &Component::GetTransform)
      .Static(
          "ObjectOf", +[](Component* component) { return component ? ObjectOf(*component) : nullptr; });
}

void DescribeTransforms() {
  // parent and childCount have no setter: the hierarchy changes through SetParent and the sibling
  // operations, while the places and angles can be assigned directly.
  Describe<Transform>("Transform", "Component")
      .Property("parent", &Transform::Parent)
      .Property("childCount", &Transform::ChildCount)
      .Property("position", &Transform::Position, &Transform::SetPosition)
      .Property("rotation", &Transform::Rotation, &Transform::SetRotation)
      .Property("eulerAngles", &Transform::EulerAngles, &Transform::SetEulerAngles)
      .Property("localPosition", &Transform::LocalPosition, &Transform::SetLocalPosition)
      .Property("localRotation", &Transform::LocalRotation, &Transform::SetLocalRotation)
      .Property("localEulerAngles", &Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles)
      .Property("localScale", &Transform::LocalScale, &Transform::SetLocalScale)
      .Operation("SetParent", &Transform::SetParent)
      .Operation("Child", &Transform::Child)
      .Operation("Find", &Transform::Find)
      .Operation("SetSiblingIndex", &Transform::SetSiblingIndex)
      .Operation("SetAsLastSibling", &Transform::SetAsLastSibling)
      .Operation("SetAsFirstSibling", &Transform::SetAsFirstSibling);
  // Each entry has a getter and a setter, so the same rectangle can be changed through its
  // anchors, its offsets or its size.
  Describe<RectTransform>("RectTransform", "Transform")
      .Property("anchorMin", &RectTransform::AnchorMin, &RectTransform::SetAnchorMin)
      .Property("anchorMax", &RectTransform::AnchorMax, &RectTransform::SetAnchorMax)
      .Property("pivot", &RectTransform::Pivot, &RectTransform::SetPivot)
      .Property("anchoredPosition", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition)
      .Property("sizeDelta", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta)
      .Property("offsetMin", &RectTransform::OffsetMin, &RectTransform::SetOffsetMin)
      .Property("offsetMax", &RectTransform::OffsetMax, &RectTransform::SetOffsetMax)
      .Property("size", &RectTransform::Size, &RectTransform::SetSize);
}

void DescribeServices() {
  // Nothing but statics, so content needs no instance. The kind of value is part of the function's
  // name, one pair of Get and Set for each of the three kinds.
  Describe<Preferences>("Preferences")
      .Static("GetInt", &Preferences::GetInt)
      .Static("GetFloat", &Preferences::GetFloat)
      .Static("GetString", &Preferences::GetString)
      .Static("SetInt", &Preferences::SetInt)
      .Static("SetFloat", &Preferences::SetFloat)
      .Static("SetString", &Preferences::SetString)
      .Static("HasKey", &Preferences::HasKey)
      .Static("DeleteKey", &Preferences::DeleteKey)
      .Static("Save", &Preferences::Save);
  // These hand over the address of the static variables, not a getter. Only RealtimeSinceStartup
  // is a call.
  Describe<Time>("Time")
      .StaticField("time", &Time::time)
      .StaticField("deltaTime", &Time::deltaTime)
      .StaticField("unscaledTime", &Time::unscaledTime)
      .StaticField("unscaledDeltaTime", &Time::unscaledDeltaTime)
      .StaticField("timeScale", &Time::timeScale)
      .StaticField("frameCount", &Time::frameCount)
      .Static("RealtimeSinceStartup", &Time::RealtimeSinceStartup);
  // Wrapped in getters, unlike the fields of Time, so that content can read these values but has
  // no setter for them.
  Describe<Screen>("Screen")
      .StaticProperty(
          "width", +[] { return Screen::width; })
      .StaticProperty(
          "height", +[] { return Screen::height; })
      .StaticProperty(
          "dpi", +[] { return Screen::dpi; });
}

void DescribeInput() {
  // Each name is paired with its enumerator, so the number comes from the enum and not from the
  // place in this list.
  DescribeEnum("TouchPhase")
      .Constant("Began", TouchPhase::Began)
      .Constant("Moved", TouchPhase::Moved)
      .Constant("Stationary", TouchPhase::Stationary)
      .Constant("Ended", TouchPhase::Ended)
      .Constant("Canceled", TouchPhase::Canceled);
  // ReadOnly, because a touch tells what happened and content has nothing to set in it.
  Describe<Touch>("Touch")
      .ReadOnly("fingerId", &Touch::fingerId)
      .ReadOnly("phase", &Touch::phase)
      .ReadOnly("position", &Touch::position)
      .ReadOnly("deltaPosition", &Touch::deltaPosition);
  // touchSupported is the one entry here that does not ask Input: it reads the flag of Device.
  Describe<Input>("Input")
      .StaticProperty(
          "touches", +[] { return Input::Touches(); })
      .StaticProperty("touchCount", &Input::TouchCount)
      .StaticProperty(
          "touchSupported", +[] { return Device::hasTouchScreen; })
      .StaticProperty("mousePosition", &Input::MousePosition)
      .Static("GetKey", &Input::GetKey)
      .Static("GetKeyDown", &Input::GetKeyDown)
      .Static("GetKeyUp", &Input::GetKeyUp)
      .Static("GetAxis", &Input::GetAxis);
}

// Complete has no method of its own: it calls Kill with true, so a change to how Kill treats that
// flag changes both names.
void DescribeTweens() {
  DescribeEnum("Ease")
      .Constant("Default", Ease::Default)
      .Constant("Linear", Ease::Linear)
      .Constant("InQuad", Ease::InQuad)
      .Constant("OutQuad", Ease::OutQuad)
      .Constant("InOutQuad", Ease::InOutQuad)
      .Constant("InCubic", Ease::InCubic)
      .Constant("OutCubic", Ease::OutCubic)
      .Constant("InOutCubic", Ease::InOutCubic)
      .Constant("OutBack", Ease::OutBack)
      .Constant("OutElastic", Ease::OutElastic)
      .Constant("InFlash", Ease::InFlash);
  // The first four return the tween, so that calls can be chained.
  Describe<Tween>("Tween")
      .Operation("SetDelay", &Tween::Delay)
      .Operation("SetEase", &Tween::SetEase)
      .Operation("SetLoops", &Tween::Loops)
      .Operation("OnComplete", &Tween::OnComplete)
      .Operation("IsPlaying", &Tween::IsPlaying)
      .Operation("Kill", &Tween::Kill)
      .Operation(
          "Complete", +[](Tween& tween) { tween.Kill(true); });
}

}  // namespace

// DescribeSceneObject has to stay ahead of DescribeTransforms to keep bases before derived
// classes, as Transform builds on Component.
void RegisterKernelTypes() {
  DescribeSceneObject();
  DescribeTransforms();
  DescribeServices();
  DescribeInput();
  DescribeTweens();
  DescribeReferences();
  DescribeRoutines();
  // Comes last, when Asset and the other kernel types have their descriptions.
  RegisterBasicAssetKinds();
}

}  // namespace engine
