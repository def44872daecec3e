// Pages for screens that no menu opens, and what can be put on them.
#pragma once

#include <string_view>
#include <vector>

#include "engine/SceneObject.h"

// What a screen is told: two results as they happen, none, one far too large, and one of things that no table has.
enum class Sample { Usual, Other, Empty, Huge, Unknown };

// The objects of an open page; they stand below the interface's root.
struct OpenPage {
  std::vector<engine::Ref<engine::SceneObject>> parts;

  // The first component of this kind; hidden ones count.
  template <class T>
  T* Find() const {
    for (engine::SceneObject* part : parts)
      if (T* found = part ? part->GetComponentInChildren<T>(true) : nullptr) return found;
    return nullptr;
  }
};

struct PageContents {
  std::string_view page;
  void (*fill)(const OpenPage& page, Sample sample);  // none: the page fills itself
  void (*end)() = nullptr;                            // takes back what the page has changed elsewhere
};
// None for a page that only shows what its template says.
const PageContents* ContentsOf(std::string_view page);
