#include "engine/Object.h"

#include <vector>

#include "engine/Console.h"
#include "engine/Recycling.h"
#include "engine/SceneObject.h"
#include "engine/Types.h"

namespace engine {

namespace {
std::vector<Object*>& Marked() {
  static auto* list = new std::vector<Object*>;
  return *list;
}
std::vector<Object*>& Graveyard() {
  static auto* list = new std::vector<Object*>;
  return *list;
}
std::vector<Object*>& Existing() {
  static auto* list = new std::vector<Object*>;
  return *list;
}
}  // namespace

RefBase::RefBase(Object* object) {
  if (!object || object->ended_) return;
  if (!object->slot_) object->slot_ = new (Recycling::Take(sizeof(RefSlot))) RefSlot{object, 0};
  slot_ = object->slot_;
  ++slot_->references;
}

void RefBase::Release() {
  if (--slot_->references != 0) return;
  if (slot_->object) slot_->object->slot_ = nullptr;
  Recycling::Give(slot_, sizeof(RefSlot));
}

Object::Object() : place_(static_cast<uint32_t>(Existing().size())) { Existing().push_back(this); }
Object::~Object() {
  if (slot_) slot_->object = nullptr;
  Object* last = Existing().back();
  Existing()[last->place_ = place_] = last;
  Existing().pop_back();
}

std::vector<Object*> AllObjects() {
  std::vector<Object*> all;
  all.reserve(Existing().size());
  for (Object* object : Existing())
    if (!object->gone_) all.push_back(object);
  return all;
}

size_t Object::MemorySize() const { return Type().size + ContentSize(); }

const std::string& Object::Name() const {
  static const std::string none;
  return none;
}

const TypeInfo& Object::Type() const { return TypeOfObject(*this); }

bool IsDying(const Object* object) { return !object || object->dying_ || object->gone_; }

// Refuses to destroy a transform alone, because everything relies on an object having one.
bool IsHeldByOwner(Object* object) {
  auto* transform = dynamic_cast<Transform*>(object);
  if (!transform || transform->Owner().gone_) return false;
  console::Error("the transform of " + transform->Name() + " cannot be destroyed without its object");
  return true;
}

void Destroy(Object* object) {
  if (!object || object->dying_ || object->gone_ || IsHeldByOwner(object)) return;
  object->dying_ = true;
  Marked().push_back(object);
}

void DestroyNow(Object* object) {
  if (!object || object->gone_ || IsHeldByOwner(object)) return;
  object->dying_ = true;
  object->gone_ = true;  // set first, so that a callback that destroys it again has no effect
  object->OnRetire();
  object->ended_ = true;
  if (object->slot_) object->slot_->object = nullptr;
  object->slot_ = nullptr;
  Graveyard().push_back(object);
}

void DestroyMarked() {
  // Callbacks may mark more objects, which are ended in the same pass.
  auto& marked = Marked();
  for (size_t i = 0; i < marked.size(); ++i) DestroyNow(marked[i]);
  marked.clear();
}

void FreeDestroyed() {
  // Objects that end during this loop wait for the next call. Two lists take turns, so that neither is allocated anew.
  static auto& dead = *new std::vector<Object*>;
  dead.swap(Graveyard());
  for (Object* object : dead) delete object;
  dead.clear();
}

}  // namespace engine
