/*
 * Gathers the objects of one holder and adds up their memory.
 */
#include "content/ResUseMap.h"

#include <algorithm>

namespace resource {

void ResUseInfo::AddObj(engine::Object* object) {
  if (object && std::find(_objs.begin(), _objs.end(), object) == _objs.end()) _objs.push_back(object);
}

int64_t ResUseInfo::Size() const {
  int64_t size = 0;
  // AddObj refuses null, so an empty reference lost its object later.
  for (engine::Object* object : _objs)
    if (object) size += static_cast<int64_t>(object->MemorySize());
  return size;
}

}  // namespace resource
