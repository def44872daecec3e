// Lists the objects in memory by type and size.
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
    std::vector<std::string> refs;  // names of the holders
  };
  struct TypeInfo {
    const engine::TypeInfo* type;
    std::vector<ObjInfo> objs;  // the largest first
    int64_t size = 0;
  };
  // Valid until an object is destroyed.
  struct MemInfo {
    std::vector<TypeInfo> types;  // the largest first
    int count = 0;
    int64_t size = 0;
  };

  static MemInfo GetMemoryInfo();
  // Lists which objects are held by which bundles of the file list.
  static resource::ResUseMap CollectResUse();
  // Adds the names of holders to the objects. Throws for an object that is not listed.
  static void AddResUse(MemInfo& mem_info, const resource::ResUseMap& map);
  static ObjInfo* FindObj(MemInfo& mem_info, const engine::Object* obj);
  // True for types whose objects are not listed one by one.
  static bool IsSimpleDump(const TypeInfo& info);
  static void Dump();
};
