// Memory for what comes and goes all the time in a few sizes: routines, tweens, references. What one gives back, the
// next one of its size takes, so that a frame asks the system for none. For the main thread alone.
#pragma once

#include <cstddef>

namespace engine {

class Recycling {
 public:
  static void* Take(size_t size);
  static void Give(void* block, size_t size) noexcept;
  // Has so many bytes of each size ready.
  static void Reserve(size_t bytes);
};

// Base of what is made with `new`.
struct Recycled {
  static void* operator new(size_t size) { return Recycling::Take(size); }
  static void operator delete(void* block, size_t size) noexcept { Recycling::Give(block, size); }
};

// For containers, and for std::allocate_shared.
template <class T>
struct Recycler {
  using value_type = T;
  Recycler() = default;
  template <class U>
  Recycler(const Recycler<U>&) {}

  T* allocate(size_t count) { return static_cast<T*>(Recycling::Take(count * sizeof(T))); }
  void deallocate(T* block, size_t count) noexcept { Recycling::Give(block, count * sizeof(T)); }
  friend bool operator==(const Recycler&, const Recycler&) { return true; }
};

}  // namespace engine
