// Objects that can be destroyed, and the references that notice it. For the main thread only.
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

// One for each object that is referred to, shared by all references to it.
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

  // The described type that this object was created as, or its nearest described base.
  virtual const TypeInfo& Type() const;

  // Approximate memory use in bytes, with content.
  size_t MemorySize() const;

 protected:
  // Bytes that an asset holds besides the object itself: pixels, triangles, samples.
  virtual size_t ContentSize() const { return 0; }
  virtual ~Object();
  // Called once while the object is being destroyed. References to it are still valid.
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
  bool ended_ = false;  // its last callbacks have run, so no new reference can be made
  uint32_t place_;      // index in the list of all objects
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
  // Equal for all references to one object, even after it was destroyed. No other object gets it while one of them
  // exists.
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

// Refers to an object from one call to the next; gives none once the object is destroyed.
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

// Ends the object at the end of the frame. Until then it is alive, can be found and counts as a child. Ignores none.
void Destroy(Object* object);
// Ends the object at once: its callbacks run, and all references to it give none when the call returns. The memory
// stays until the end of the frame, because the caller may be one of the object's own functions.
void DestroyNow(Object* object);
bool IsDying(const Object* object);

// All objects, assets included, in no particular order.
std::vector<Object*> AllObjects();

// Steps of the frame: first end what Destroy has marked, then free the memory.
void DestroyMarked();
void FreeDestroyed();

// A parameter that must not be none. Passing none throws, so the function need not check.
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
