// What can be destroyed, and how it is remembered. All of it belongs to the main thread.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace engine {

class Object;
class TypeInfo;

struct NullReference : std::runtime_error {
  NullReference() : std::runtime_error("NullReference: the object is gone or was never set") {}
};

// One per remembered object, shared by all its references.
struct RefSlot {
  Object* object;
  uint32_t references;
};

// Base of scene objects, components and assets. Created with `new` by the engine's own functions (SceneObject::Create,
// AddComponent, asset loaders) and ended by Destroy or DestroyNow, never by `delete`.
class Object {
 public:
  Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  virtual const std::string& Name() const;

  // The described type this object was created as, or the nearest base that is known.
  virtual const TypeInfo& Type() const;

  // What it takes in memory, about.
  size_t MemorySize() const;

 protected:
  // What an asset keeps beside itself: pixels, triangles, samples.
  virtual size_t ContentSize() const { return 0; }
  virtual ~Object();
  // Runs once when the object is being destroyed, while references to it still hold.
  virtual void OnRetire() {}

 private:
  friend class RefBase;
  friend class SceneObject;
  friend struct Cloning;
  friend bool IsDying(const Object* object);
  friend void Destroy(Object* object);
  friend void DestroyNow(Object* object);
  friend bool IsHeldByOwner(Object* object);
  friend void DestroyMarked();
  friend void FreeDestroyed();
  friend std::vector<Object*> AllObjects();

  friend class Component;
  friend class ComponentLists;

  RefSlot* slot_ = nullptr;
  Object* copy_ = nullptr;  // its counterpart while a copy is being made
  bool dying_ = false;
  bool gone_ = false;
  bool ended_ = false;  // its last callbacks have run: nobody can refer to it any more
  uint32_t place_;      // in the list of all
};

// An object with a name of its own that belongs to no scene: textures, sprites, templates, sounds.
class Asset : public Object {
 public:
  std::string name;
  const std::string& Name() const override { return name; }
};

class RefBase {
 public:
  RefBase() = default;
  RefBase(const RefBase& other) : slot_(other.slot_) {
    if (slot_) ++slot_->references;
  }
  RefBase(RefBase&& other) noexcept : slot_(std::exchange(other.slot_, nullptr)) {}
  RefBase& operator=(RefBase other) noexcept { return std::swap(slot_, other.slot_), *this; }
  ~RefBase() {
    if (slot_) Release();
  }
  // The same for all references to one object, also after its end, and no other object's while one of them exists.
  const void* Identity() const { return slot_; }
  // How many references the object has, this one included.
  uint32_t Count() const { return slot_ ? slot_->references : 0; }

 protected:
  explicit RefBase(Object* object);
  Object* Target() const { return slot_ ? slot_->object : nullptr; }

 private:
  void Release();
  RefSlot* slot_ = nullptr;
};

template <class U, class T>
concept PointsLike = std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>;

// How anything is remembered from one call to the next: reads as none once its target is gone.
template <class T>
class Ref : public RefBase {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : RefBase(const_cast<std::remove_const_t<T>*>(object)) {}
  template <PointsLike<T> U>
  Ref(const Ref<U>& other) : Ref(other.Get()) {}

  T* Get() const { return static_cast<T*>(Target()); }
  operator T*() const { return Get(); }
  explicit operator bool() const { return Target() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) throw NullReference();
    return *object;
  }
};

// At the end of the frame; until then the object is alive, is found and counts as a child. None is ignored.
void Destroy(Object* object);
// At once: its callbacks run and all references to it are none when the call returns. The memory stays until the end
// of the frame, because the caller may be one of its own functions.
void DestroyNow(Object* object);
bool IsDying(const Object* object);

// All that there are, assets included, in no order.
std::vector<Object*> AllObjects();

// The frame's own steps: end what Destroy marked, then give memory back.
void DestroyMarked();
void FreeDestroyed();

// A parameter that must not be none: whoever passes none gets the exception, and the function need not ask.
template <class T>
class Needed {
 public:
  Needed(T* object) : object_(object) {
    if (!object) throw NullReference();
  }
  operator T*() const { return object_; }
  T* operator->() const { return object_; }

 private:
  T* object_;
};

}  // namespace engine
