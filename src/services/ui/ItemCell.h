// The cell that shows an item, in any size.
#pragma once

#include <string>

#include "engine/SceneObject.h"

struct ItemCellHelper {
  static void Init();
  // Without a parent.
  static engine::SceneObject* NewCellItem(float scale);
  // Scales the distances of a child from its parent's edges.
  static void ResetFitChild(engine::RectTransform* parent, const std::string& childName, float scale);
  // The object's child of that name or place, made when missing.
  static engine::SceneObject* AddCellItem(engine::Object* obj, float scale);
  static engine::Transform* FindWithCreate(engine::Object* obj, const std::string& childName, float scale);
  static engine::Transform* FindWithCreateByIndex(engine::Object* obj, int index, float scale);
};
