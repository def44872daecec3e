/*
 * Takes a snapshot of the engine's objects, grouped by type and sorted by size, and logs it as
 * text. GetMemoryInfo builds the snapshot, and AddResUse then writes the names of the holders into
 * its entries, which it looks up through FindObj. Dump runs both in that order and formats the
 * result. The snapshot holds bare pointers to objects, so no object may be destroyed between
 * taking it and printing it.
 */
#include "devtools/MemoryProfile.h"

#include <cxxabi.h>

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <unordered_map>

#include "content/BundleManager.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/SceneObject.h"
#include "engine/Texture.h"

using namespace engine;

// The sort is stable, so entries of equal size stay in the order in which they were met.
template <class T>
static void LargestFirst(std::vector<T>& list) {
  std::stable_sort(list.begin(), list.end(), [](const T& a, const T& b) { return a.size > b.size; });
}

MemoryProfile::MemInfo MemoryProfile::GetMemoryInfo() {
  MemInfo info;
  // Keeps the index of each type's group instead of a pointer, because push_back may move the
  // groups.
  std::unordered_map<const engine::TypeInfo*, size_t> places;
  for (Object* object : AllObjects()) {
    const engine::TypeInfo& type = object->Type();
    // The index offered is the length before the push, so the first type gets 0 and the next gets
    // 1. For a known type the offer is ignored and the old index comes back.
    auto [place, isNew] = places.try_emplace(&type, info.types.size());
    if (isNew) info.types.push_back({&type, {}});
    auto size = static_cast<int64_t>(object->MemorySize());
    TypeInfo& group = info.types[place->second];
    group.objs.push_back({object, size, {}});
    group.size += size;
    info.size += size;
    ++info.count;
  }
  // Sorting must wait until all objects are grouped, since the indexes in places hold only while
  // the groups keep their order.
  for (TypeInfo& type : info.types) LargestFirst(type.objs);
  LargestFirst(info.types);
  return info;
}

// Each type has one group, so the search ends at the first match. The object is asked for its type
// and must therefore be alive. The result points into mem_info and is good only while its lists
// don't change.
MemoryProfile::ObjInfo* MemoryProfile::FindObj(MemInfo& mem_info, const Object* obj) {
  for (TypeInfo& type : mem_info.types) {
    if (type.type != &obj->Type()) continue;
    auto found = std::find_if(type.objs.begin(), type.objs.end(), [&](const ObjInfo& info) { return info.obj == obj; });
    return found == type.objs.end() ? nullptr : &*found;
  }
  return nullptr;
}

resource::ResUseMap MemoryProfile::CollectResUse() {
  resource::ResUseMap map;
  resource::BundleManager::CollectResUse(map);
  return map;
}

// An object held by two bundles gets both names. The snapshot must already contain every live
// object in the map.
void MemoryProfile::AddResUse(MemInfo& mem_info, const resource::ResUseMap& map) {
  for (auto& [name, holder] : map.GetDict()) {
    for (Object* object : holder.GetObjs()) {
      if (!object) continue;  // destroyed since the list was made
      ObjInfo* found = FindObj(mem_info, object);
      if (!found) throw std::logic_error("AddResUse, 找不到对象:" + Value(object).ToText());
      found->refs.push_back(name);
    }
  }
}

// The limit of 1 MiB applies to the whole type, not to one object: 1,048,575 bytes in all still
// count as simple. Object and SceneObject must match exactly, so types derived from them can be
// listed in detail.
bool MemoryProfile::IsSimpleDump(const TypeInfo& info) {
  return info.type->IsA(TypeOf<Component>()) || info.type == &TypeOf<Object>() || info.type == &TypeOf<SceneObject>() ||
         info.size < 1 << 20;
}

// Also for classes that nothing reaches by name and that are not described.
static std::string NameOf(const engine::TypeInfo& type) {
  if (!type.Name().empty()) return type.Name();
  // The demangler returns a buffer from malloc, which must be freed, or null on failure, when the
  // raw name is used instead.
  char* full = abi::__cxa_demangle(type.cppType->name(), nullptr, nullptr, nullptr);
  std::string name = full ? full : type.cppType->name();
  std::free(full);
  // Cuts off the namespaces, so "engine::Mesh" becomes "Mesh". Without a colon rfind gives npos,
  // and npos + 1 is 0, which keeps the whole name.
  return name.substr(name.rfind(':') + 1);
}

static std::string TextureFacts(const Texture& texture) {
  std::string text = Format(", wh:{0}x{1}, asiol_level:1", texture.Width(), texture.Height());
  if (texture.IsTarget()) return text + Format(", genMips:{0}, fmt:RGBA32, depth:24", texture.mipmaps);
  auto longest = static_cast<unsigned>(std::max(texture.Width(), texture.Height()));
  // A full chain halves the longer side down to 1, so 256 gives bit_width 9, for the levels 256,
  // 128 and so on to 1.
  return text + Format(", mipmap-count:{0}, fmt:RGBA32", texture.mipmaps ? std::bit_width(longest) : 1);
}

void MemoryProfile::Dump() {
  MemInfo info = GetMemoryInfo();
  AddResUse(info, CollectResUse());
  std::string text = Format("Dump, count:{0}, size:{1:N0}\n", info.count, info.size);
  for (const TypeInfo& type : info.types) {
    text += Format("  type:{0}, count:{1}, size:{2:N0}\n", NameOf(*type.type), type.objs.size(), type.size);
    if (IsSimpleDump(type)) continue;
    for (const ObjInfo& object : type.objs) {
      text += Format("    name:{0}, size:{1:N0}", object.obj->Name(), object.size);
      if (auto* texture = dynamic_cast<const Texture*>(object.obj)) text += TextureFacts(*texture);
      text += Format(", refs:{0}\n", StringUtils::FormatList(object.refs));
    }
  }
  Log::LogInfo(text);
}

static const Description kMemoryTypes([] {
  Describe<MemoryProfile::MemInfo>("MemoryProfile.MemInfo")
      .ReadOnly("count", &MemoryProfile::MemInfo::count)
      .ReadOnly("size", &MemoryProfile::MemInfo::size);
  Describe<MemoryProfile>("MemoryProfile")
      .Static("GetMemoryInfo", &MemoryProfile::GetMemoryInfo)
      .Static("Dump", &MemoryProfile::Dump);
});
