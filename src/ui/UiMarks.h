// Templates that many views share: the red dot, the "new" mark, the cell of an item. Loaded once after each start.
#pragma once

#include "engine/SceneObject.h"

template <int kWhich>
struct SharedTemplate {
  static void Init();
  static inline engine::Ref<engine::SceneObject> Template;
};
using RedPointManager = SharedTemplate<0>;
using NewTagManager = SharedTemplate<1>;
using ItemCellHelper = SharedTemplate<2>;
