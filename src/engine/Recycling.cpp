#include "engine/Recycling.h"

#include <array>
#include <new>

namespace engine {

namespace {

// Recycles nothing under the address sanitizer, which must see every block being freed.
#ifdef __SANITIZE_ADDRESS__
constexpr size_t kLargest = 0;
#else
constexpr size_t kLargest = 512;
#endif
constexpr size_t kStep = 32;

struct Free {
  Free* next;
};
struct Shelf {
  Free* first = nullptr;
  size_t count = 0;
  void Put(void* block) {
    first = new (block) Free{first};
    ++count;
  }
};
// One shelf for each size: kStep, 2 * kStep and so on.
std::array<Shelf, kLargest / kStep> shelves;

bool IsShelved(size_t size) { return size > 0 && size <= kLargest; }
size_t ShelfOf(size_t size) { return (size - 1) / kStep; }

}  // namespace

void* Recycling::Take(size_t size) {
  if (!IsShelved(size)) return ::operator new(size);
  Shelf& shelf = shelves[ShelfOf(size)];
  if (!shelf.first) return ::operator new((ShelfOf(size) + 1) * kStep);
  --shelf.count;
  Free* taken = shelf.first;
  shelf.first = taken->next;
  return taken;
}

void Recycling::Give(void* block, size_t size) noexcept {
  if (IsShelved(size))
    shelves[ShelfOf(size)].Put(block);
  else
    ::operator delete(block);
}

void Recycling::Reserve(size_t bytes) {
  for (size_t i = 0; i < shelves.size(); ++i)
    for (size_t size = (i + 1) * kStep; shelves[i].count * size < bytes;) shelves[i].Put(::operator new(size));
}

}  // namespace engine
