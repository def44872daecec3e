// What lies in memory, by type and size.
#pragma once

#include <string>
#include <vector>

#include "content/ResUseMap.h"
#include "engine/Types.h"

class MemoryProfile {
 public:
  struct ObjInfo {
    engine::Object* obj;
    int64_t size;
    std::vector<std::string> refs;  // names of who holds it
  };
  struct TypeInfo {
    const engine::TypeInfo* type;
    std::vector<ObjInfo> objs;  // the largest first
    int64_t size = 0;
  };
  // Good for as long as nothing is destroyed.
  struct MemInfo {
    std::vector<TypeInfo> types;  // the largest first
    int count = 0;
    int64_t size = 0;
  };

  static MemInfo GetMemoryInfo();
  // Who holds what, of the bundles that the file list gave.
  static resource::ResUseMap CollectResUse();
  // Writes the holders to what they hold. Throws for an object that is not in the list.
  static void AddResUse(MemInfo& mem_info, const resource::ResUseMap& map);
  static ObjInfo* FindObj(MemInfo& mem_info, const engine::Object* obj);
  // Whether its objects are not worth a line each.
  static bool IsSimpleDump(const TypeInfo& info);
  static void Dump();
};
