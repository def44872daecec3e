// The flames of a kart on show: a copy of one template at each of the body's exhausts. They are hidden until Active.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/SceneObject.h"

class Boost : public std::enable_shared_from_this<Boost> {
 public:
  // `body` gives the model that has the exhausts, or none; `loaded` hears when flames have arrived, or are not
  // wanted any more.
  Boost(std::function<engine::SceneObject*()> body, std::function<void()> loaded)
      : body_(std::move(body)), loaded_(std::move(loaded)) {}

  int Id = -1;  // of the flames; -1: none
  bool IsLoadOK = true;

  void SetId(int id);
  void Active(bool active);
  bool IsVisible() const { return visible_; }
  void SetLayer(int layer);
  // Hangs the flames on the body that stands there now.
  void AttachToParent();
  void Drop();

 private:
  void OnLoadEnd(engine::SceneObject* source);

  std::function<engine::SceneObject*()> body_;
  std::function<void()> loaded_;
  engine::Ref<engine::SceneObject> source_;  // their template
  std::vector<engine::Ref<engine::SceneObject>> boosts_;
  bool visible_ = false;
  int layer_ = -1;
};
