// The objects in memory, and who uses them, by the names of the holders.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Object.h"

namespace resource {

class ResUseInfo {
 public:
  explicit ResUseInfo(std::string name) : _name(std::move(name)) {}
  const std::string& Name() const { return _name; }
  // Adds an object once; ignores none.
  void AddObj(engine::Object* object);
  const std::vector<engine::Ref<engine::Object>>& GetObjs() const { return _objs; }
  int64_t Size() const;  // bytes, about

 private:
  std::string _name;
  std::vector<engine::Ref<engine::Object>> _objs;
};

class ResUseMap {
 public:
  const std::map<std::string, ResUseInfo>& GetDict() const { return _maps; }
  ResUseInfo& GetOrCreate(const std::string& name) { return _maps.try_emplace(name, name).first->second; }

 private:
  std::map<std::string, ResUseInfo> _maps;
};

}  // namespace resource
