// What lies in memory, by type and size.
#pragma once

#include <string>
#include <vector>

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
  static ObjInfo* FindObj(MemInfo& mem_info, const engine::Object* obj);
  // Whether its objects are not worth a line each.
  static bool IsSimpleDump(const TypeInfo& info);
  static void Dump();
};
