// Pictures and texts with the colours they had, to darken them and to bring them back. Those that are gone are left
// out. A copy of what is dark knows the colours, too, when its component describes this as a field.
#pragma once

#include <utility>
#include <vector>

#include "engine/Ui.h"

class GraphicColors {
 public:
  // The object's own, or all of its tree.
  void AddOwn(const engine::SceneObject& object);
  void AddTree(const engine::SceneObject& object, bool inactiveToo = true);
  bool Empty() const { return colors_.empty(); }
  void Clear() { colors_.clear(); }

  void Dim(float brightness);
  void SetAlpha(float alpha);
  void Restore();
  void Repoint();
  const std::vector<std::pair<engine::Ref<engine::Graphic>, engine::Color>>& All() const { return colors_; }

 private:
  std::vector<std::pair<engine::Ref<engine::Graphic>, engine::Color>> colors_;
  bool isChanged_ = false;
};
