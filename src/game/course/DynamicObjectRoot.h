// Shows the things of a course that the simulation moves along paths or turns, as the last record has them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/SceneObject.h"

struct DynamicObjectData;

class DynamicObjectRoot : public engine::Component {
 public:
  std::vector<std::string> PrefabNames;  // by the type of the thing

  // Places a thing, and makes it where the record has it for the first time.
  void SetData(const DynamicObjectData& data);
  void Update() override;

 private:
  std::map<int, std::vector<engine::Ref<engine::Transform>>> dynamicObjects_;  // their pieces by their ids
};
