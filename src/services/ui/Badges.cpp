/*
 * Keeps two tables, one for red points and one for "new" tags, that lead from a script's key to a
 * mark and the object it lies on. Each manager's Init fetches the template that Copy clones, so it
 * has to come before an Add that needs a new mark. Add gives an existing mark the new key or makes
 * one, and the other calls find it by key. Pictures arrive later, so callbacks for keyed marks
 * look the key up again instead of keeping a pointer. A mark takes its own record out when it is
 * destroyed.
 */
#include "ui/Badges.h"

#include <map>

#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaValue.h"
#include "ui/UIHelper.h"

using namespace engine;
using LuaSystem::LuaValue;
using LuaSystem::ResourceManager;

namespace {

// All marks of one kind, by their keys, each with the object that it lies on.
template <class T>
class Marks {
 public:
  Ref<SceneObject> instObj;  // what they are copied from

  void Load(const char* bundle, const char* asset) {
    // The callback may keep `this` because Points and Tags never delete their tables. If what was
    // made is no SceneObject, instObj stays empty and Copy goes on refusing.
    ResourceManager::LoadPrefab(bundle, asset, [this](Object* made) { instObj = dynamic_cast<SceneObject*>(made); });
  }
  // A record whose mark is gone or about to go counts as none, so Add can put a fresh mark under
  // the same key.
  T* Find(const std::string& name) const {
    auto found = records_.find(name);
    return found != records_.end() && Stays(found->second) ? found->second.mark.Get() : nullptr;
  }
  // The mark that lies on this object.
  T* On(Transform& parent) const {
    for (auto& [name, record] : records_)
      if (record.parent.Get() == &parent && Stays(record)) return record.mark;
    return nullptr;
  }
  // Asks for the record alone, without the Stays test, so it can be true where Find gives null.
  bool Has(const std::string& name) const { return records_.contains(name); }
  void Put(const std::string& name, T* mark, Transform* parent) { records_[name] = {mark, parent}; }
  void Forget(const std::string& name) { records_.erase(name); }
  // For a mark that is being destroyed. Its key may belong to another mark by now, which stays.
  void Forget(const T* mark) {
    // Add uses this too, to free the old key before the same mark is put under a new one.
    std::erase_if(records_, [&](auto& entry) { return entry.second.mark.Get() == mark; });
  }
  // The copy is not in the table yet: the caller has to Put it. Null when there is no template, or
  // when the template has no T on its top object.
  T* Copy(const std::string& name, Transform& parent) {
    if (!instObj) return Log::LogWarning("no mark {0}: its template has not been loaded yet", name), nullptr;
    SceneObject* made = Instantiate(*instObj, &parent);
    made->name = name;
    made->GetTransform().SetLocalScale(kOne);
    made->GetTransform().SetLocalPosition({});
    if (RectTransform* rect = made->GetRect()) rect->SetAnchoredPosition({});
    return made->GetComponent<T>();
  }

 private:
  // The parent is the one given to Put. On compares with it and not with the mark's present place
  // in the tree.
  struct Record {
    Ref<T> mark;
    Ref<Transform> parent;
  };
  // A mark for which EndsWithFrame holds is treated as gone although its pointer is still set.
  static bool Stays(const Record& record) { return record.mark && !GameObjectUtils::EndsWithFrame(*record.mark); }
  std::map<std::string, Record> records_;
};

// Made at first use and never deleted, so a mark destroyed while the program shuts down still
// finds the table to leave.
Marks<RedPoint>& Points() {
  static auto* marks = new Marks<RedPoint>;
  return *marks;
}
Marks<NewTag>& Tags() {
  static auto* marks = new Marks<NewTag>;
  return *marks;
}

// 99 gives "99", 100 gives "99+". Zero and less are written out too, but the callers hide the mark
// then.
std::string CountText(int count) { return count >= 100 ? "99+" : std::to_string(count); }

// "bundle/sprite"; the sprite comes later.
void LoadIcon(const std::string& imgName, std::function<void(Sprite*)> func) {
  // "common/dot" asks for sprite "dot" of bundle "common". Without a slash nothing is loaded and
  // func is never called, so the mark stays as it was.
  auto parts = StringUtils::Split(imgName, '/');
  if (parts.size() >= 2) ResourceManager::LoadCommonSprite(parts[0], parts[1], std::move(func));
}

// Without a sprite the old picture stays. The native size is that of the picture, so it is set
// after it.
void ShowIcon(Image* image, Sprite* sprite) {
  if (!image || !sprite) return;
  image->SetSprite(sprite);
  image->SetNativeSize();
}

}  // namespace

// ---- red points ----

void RedPoint::OnDestroy() { Points().Forget(this); }

void RedPoint::SetCount(int count) {
  SetActive(count > 0);
  if (TxtCount) TxtCount->SetText(CountText(count));
}
void RedPoint::SetIcon(Sprite* spr) {
  SetActive(spr);
  ShowIcon(ImgIcon, spr);
}
void RedPoint::SetText(const std::string& txt) {
  SetActive(!txt.empty());
  UIHelper::SetTextId(TxtText, txt);
}
// Needs both a picture and a count of at least 1 to be seen. Unlike SetIcon, the size comes from
// the caller and not from the picture.
void RedPoint::SetIconCount(Sprite* spr, int count, Vector2 size) {
  SetActive(spr && count >= 1);
  if (TxtCount2) TxtCount2->SetText(CountText(count));
  if (!spr || !ImgIcon2) return;
  ImgIcon2->SetSprite(spr);
  if (RectTransform* rect = ImgIcon2->GetTransform().AsRect()) rect->SetSizeDelta(size);
}
void RedPoint::SetType(int type) {
  if (type == rpType) return;
  rpType = type;
  auto looks = GetTransform().Children();
  // The looks are the direct children, in order: type 2 leaves only the child at index 1 on. Type
  // 0, or one above their number, turns all of them off.
  for (int i = 0; i < static_cast<int>(looks.size()); ++i) looks[i]->Owner().SetActive(type == i + 1);
}

void RedPointManager::Init() { Points().Load("RedPoint", "RedPointItem"); }
void RedPointManager::Remove(const std::string& name) { Points().Forget(name); }
bool RedPointManager::Has(const std::string& name) { return Points().Has(name); }
RedPoint* RedPointManager::GetRedPoint(const std::string& name) { return Points().Find(name); }

// A key that has a living mark stays with it, even if another object is given. Otherwise the mark
// comes from one of three places: the one already recorded on the object, a child named
// "redPoint", or a new copy. Only the copy is aligned; the others keep their place.
void RedPointManager::Add(const std::string& name, Object* obj, int alignType) {
  Transform* parent = UIHelper::ToTransform(obj);
  if (!parent || Points().Find(name)) return;
  RedPoint* point = Points().On(*parent);
  if (point) {
    Points().Forget(point);
    point->Owner().name = name;
  } else if (Transform* there = parent->Find("redPoint"); there && !IsDying(&there->Owner())) {
    point = there->Owner().GetComponent<RedPoint>();  // placed by the view itself
  } else {
    // The name lets a later Add find this copy again as a child, once Remove has dropped its
    // record.
    point = Points().Copy("redPoint", *parent);
    if (point) NewTagManager::SetAlignment(point->GetTransform().AsRect(), alignType);
  }
  if (!point) return;
  point->ShowName = name;
  Points().Put(name, point, parent);
}

// An empty name hides the mark at once. Otherwise the key may be dropped or given to another mark
// during loading, so the callback asks for it anew.
void RedPointManager::SetIcon(const std::string& name, const std::string& imgName) {
  RedPoint* point = GetRedPoint(name);
  if (!point) return;
  if (imgName.empty()) return point->SetIcon(nullptr);
  LoadIcon(imgName, [name](Sprite* sprite) {
    if (RedPoint* still = GetRedPoint(name)) still->SetIcon(sprite);
  });
}

// The count and size are read before loading starts, and the callback carries copies of them, so
// it does not need iconInfo any more.
void RedPointManager::SetIconText(const std::string& name, const Value& iconInfo) {
  RedPoint* point = GetRedPoint(name);
  if (!point) return;
  if (iconInfo.IsNone()) return point->SetIcon(nullptr);
  int count = LuaValue::To<int>(iconInfo["count"]);
  auto size = LuaValue::To<Vector2>(iconInfo["size"]);
  LoadIcon(LuaValue::To<std::string>(iconInfo["iconName"]), [=](Sprite* sprite) {
    if (RedPoint* still = GetRedPoint(name)) still->SetIconCount(sprite, count, size);
  });
}

// ---- "new" tags ----

void NewTag::OnDestroy() { Tags().Forget(this); }
void NewTag::SetIcon(Sprite* spr) { ShowIcon(ImgIcon, spr); }

void NewTagManager::Init() { Tags().Load("NewTag", "NewTagItem"); }
// Drops the record only; the tag itself is neither hidden nor destroyed.
void NewTagManager::OnDestroy(const std::string& name) { Tags().Forget(name); }
NewTag* NewTagManager::GetNewTag(const std::string& name) { return Tags().Find(name); }
bool NewTagManager::IsNewTagExist(Object* obj) {
  Transform* parent = UIHelper::ToTransform(obj);
  return parent && Tags().On(*parent);
}

// Anchors the middle of the rectangle to a corner and shifts it inwards by half its size. For type
// 1 and a size of 40 by 20 the corner is (0, 1) and the shift (20, -10). Other types, such as the
// default 0, change nothing.
void NewTagManager::SetAlignment(RectTransform* rt, int alignType) {
  if (!rt || alignType < 1 || alignType > 3) return;
  static constexpr Vector2 kCorners[] = {{0, 1}, {1, 0}, {0, 0}};
  Vector2 corner = kCorners[alignType - 1];
  rt->SetAnchorMin(corner);
  rt->SetAnchorMax(corner);
  rt->SetPivot({0.5f, 0.5f});
  rt->SetAnchoredPosition(rt->Size() * Vector2{0.5f - corner.x, 0.5f - corner.y});
}

// Moves the picture inside the tag, not the tag itself.
static void Align(NewTag& tag, int alignType) {
  if (tag.ImgIcon) NewTagManager::SetAlignment(tag.ImgIcon->GetTransform().AsRect(), alignType);
}

void NewTagManager::Add(const std::string& name, Object* obj, const std::string& imgName, int alignType) {
  Transform* parent = UIHelper::ToTransform(obj);
  if (!parent || Tags().Find(name)) return;
  NewTag* tag = Tags().On(*parent);
  if (tag) {
    // A tag taken over from another key keeps its picture and place: imgName and alignType count
    // only for a new copy.
    Tags().Forget(tag);
    tag->Owner().name = name;
  } else {
    tag = Tags().Copy(name, *parent);
    if (!tag) return;
    // Relies on the sprite coming after the Put below, or the key would not be found. Aligning
    // comes last because SetIcon changes the size from which SetAlignment works out the shift.
    LoadIcon(imgName, [name, alignType](Sprite* sprite) {
      NewTag* still = GetNewTag(name);
      if (!still) return;
      still->SetIcon(sprite);
      Align(*still, alignType);
    });
  }
  tag->Owner().SetActive(true);
  Tags().Put(name, tag, parent);
}

// Does nothing if the object has a tag already. The new tag starts with the template's picture,
// and Put replaces the record. The former tag is left where it lies; when it is destroyed, Forget
// goes by the mark and leaves the new record alone.
void NewTagManager::ReplaceObj(const std::string& name, Object* obj) {
  Transform* parent = UIHelper::ToTransform(obj);
  if (!parent || Tags().On(*parent)) return;
  NewTag* tag = Tags().Copy(name, *parent);
  if (!tag) return;
  tag->Owner().SetActive(true);
  Tags().Put(name, tag, parent);
}

void NewTagManager::AddOverlayTag(Object* obj, const std::string& imgName, int alignType) {
  Transform* parent = UIHelper::ToTransform(obj);
  Ref<NewTag> tag = parent ? Tags().Copy("NewTag", *parent) : nullptr;
  if (!tag) return;
  // There is no key to look up, so the callback holds the tag itself and tests whether it still
  // exists. On does not see such a tag, so IsNewTagExist does not count it and several can lie on
  // one object.
  LoadIcon(imgName, [tag, alignType](Sprite* sprite) {
    if (!tag) return;
    tag->SetIcon(sprite);
    Align(*tag, alignType);
    tag->Owner().SetActive(true);
  });
}

void NewTagManager::SetIcon(const std::string& name, const std::string& imgName) {
  if (!GetNewTag(name)) return;
  LoadIcon(imgName, [name](Sprite* sprite) {
    if (NewTag* still = GetNewTag(name)) still->SetIcon(sprite);
  });
}

void NewTagManager::Active(const std::string& name, bool bShow) {
  if (NewTag* tag = GetNewTag(name)) tag->Owner().SetActive(bShow);
}

// ---- for scripts ----

template <auto operation, class A>
static void OnPoint(const std::string& name, A argument) {
  // Makes a script function out of a RedPoint method; for a key without a living mark it does
  // nothing.
  if (RedPoint* point = RedPointManager::GetRedPoint(name)) (point->*operation)(argument);
}

static void DescribeBadges() {
  using P = RedPointManager;
  using N = NewTagManager;
  Describe<RedPoint>("RedPoint", "Component")
      .Field("ImgIcon", &RedPoint::ImgIcon)
      .Field("ImgIcon2", &RedPoint::ImgIcon2)
      .Field("TxtCount", &RedPoint::TxtCount)
      .Field("TxtCount2", &RedPoint::TxtCount2)
      .Field("TxtText", &RedPoint::TxtText);
  Describe<NewTag>("NewTag", "Component").Field("ImgIcon", &NewTag::ImgIcon);
  // What acts at once on a mark goes through OnPoint; SetIcon and SetIconText have functions of
  // their own because they load a picture first.
  Describe<P>("RedPointManager")
      .Static("Init", &P::Init)
      .Static("Add", &P::Add)
      .Static("Remove", &P::Remove)
      .Static("Has", &P::Has)
      .Static("SetType", &OnPoint<&RedPoint::SetType, int>)
      .Static("SetNormal", &OnPoint<&RedPoint::SetActive, bool>)
      .Static("SetCount", &OnPoint<&RedPoint::SetCount, int>)
      .Static("SetText", &OnPoint<&RedPoint::SetText, const std::string&>)
      .Static("SetIcon", &P::SetIcon)
      .Static("SetIconText", &P::SetIconText);
  Describe<N>("NewTagManager")
      .Static("Init", &N::Init)
      .Static("Add", &N::Add)
      .Static("ReplaceObj", &N::ReplaceObj)
      .Static("AddOverlayTag", &N::AddOverlayTag)
      .Static("SetAlignment", &N::SetAlignment)
      .Static("IsNewTagExist", &N::IsNewTagExist)
      .Static("SetIcon", &N::SetIcon)
      .Static("Active", &N::Active)
      .Static("OnDestroy", &N::OnDestroy);
}
static const Description kBadgeTypes(&DescribeBadges);
