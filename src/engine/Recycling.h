// Memory for small things that are made and freed all the time, such as routines, tweens and references. A freed block
// is kept for the next request of the same size, so a frame needs no memory from the system. For the main thread only.
#pragma once

#include <cstddef>

namespace engine {

class Recycling {
 public:
  static void* Take(size_t size);
  static void Give(void* block, size_t size) noexcept;
  // Makes so many bytes ready in advance, for each size of block.
  static void Reserve(size_t bytes);
};

// Base class for types that are made with `new`.
struct Recycled {
  static void* operator new(size_t size) { return Recycling::Take(size); }
  static void operator delete(void* block, size_t size) noexcept { Recycling::Give(block, size); }
};

// An allocator for containers and std::allocate_shared.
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
