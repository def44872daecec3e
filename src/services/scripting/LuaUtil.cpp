#include "scripting/LuaUtil.h"

#include <chrono>
#include <cmath>

#include "core/App.h"
#include "core/Folders.h"
#include "core/Random.h"
#include "core/StringUtils.h"
#include "engine/Bundle.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Types.h"
#include "scripting/LuaManager.h"

using namespace engine;

namespace LuaSystem {

Value LuaUtil::CallMethodWith(std::string_view module, std::string_view func, Arguments args) {
  if (!App::luaManager) return {};
  return App::luaManager->CallFunction(std::string(module) + "." + std::string(func), args);
}

std::string LuaUtil::GetFileText(const std::string& path) {
  auto text = files::ReadText(path);
  if (!text) throw std::runtime_error("cannot read " + path);
  return *text;
}

int64_t LuaUtil::Long(const Value& value) {
  if (auto* flag = value.If<bool>()) return *flag;
  if (auto* number = value.If<double>()) {
    if (!(std::abs(*number) < 9.2e18)) throw std::overflow_error("too large for a whole number: " + value.ToText());
    return static_cast<int64_t>(std::nearbyint(*number));
  }
  if (auto* text = value.If<std::string>()) {
    auto parsed = StringUtils::ParseLong(*text);
    if (!parsed) throw std::invalid_argument("no whole number: \"" + *text + "\"");
    return *parsed;
  }
  return value.To<int64_t>();
}
int LuaUtil::Int(const Value& value) {
  int64_t number = Long(value);
  if (number != static_cast<int>(number)) throw std::overflow_error("too large for 32 bits: " + value.ToText());
  return static_cast<int>(number);
}
double LuaUtil::Float(const Value& value) {
  auto* text = value.If<std::string>();
  const auto parsed = text ? StringUtils::ParseDouble(*text)
                           : std::optional(value.Is(Value::Kind::Bool) ? value.To<bool>() : value.To<double>());
  if (!parsed) throw std::invalid_argument("no number: \"" + *text + "\"");
  const auto number = static_cast<float>(*parsed);
  if (std::isinf(number)) throw std::overflow_error("too large for 32 bits: " + value.ToText());
  return std::nearbyint(static_cast<double>(number) * 100) / 100;
}
std::string LuaUtil::Uid(const std::string& uid) { return uid.substr(uid.rfind('_') + 1); }
int64_t LuaUtil::GetTime() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
      .count();
}

static SceneObject* ObjectAt(Transform* transform, const std::string& path) {
  Transform* found = transform ? transform->Find(path) : nullptr;
  return found ? &found->Owner() : nullptr;
}
SceneObject* LuaUtil::Child(SceneObject* object, const std::string& subnode) {
  return object ? ObjectAt(&object->GetTransform(), subnode) : nullptr;
}
SceneObject* LuaUtil::Peer(SceneObject* object, const std::string& subnode) {
  return object ? ObjectAt(object->GetTransform().Parent(), subnode) : nullptr;
}
void LuaUtil::ClearChild(Transform* transform) {
  for (int i = transform ? transform->ChildCount() - 1 : -1; i >= 0; --i) Destroy(&transform->Child(i)->Owner());
}

bool LuaUtil::NetAvailable() { return Device::NetworkReachability() != Reachability::None; }
bool LuaUtil::IsWifi() { return Device::NetworkReachability() == Reachability::Cable; }

void LuaUtil::ClearMemory() {
  static bool isAsked = false;
  if (std::exchange(isAsked, true)) return;
  frame::Post([] {
    isAsked = false;
    UnloadUnusedAssets();
    if (App::luaManager) App::luaManager->LuaGC();
  });
}

static void DescribeLuaUtil() {
  using U = LuaUtil;
  auto child = +[](Transform* transform, const std::string& path) { return ObjectAt(transform, path); };
  auto peer = +[](Transform* transform, const std::string& path) {
    return transform ? ObjectAt(transform->Parent(), path) : nullptr;
  };
  Describe<U>("LuaSystem.LuaUtil")
      .Static(
          "CallMethod", +[](const std::string& module, const std::string& func,
                            const std::vector<Value>& args) { return U::CallMethodWith(module, func, args); })
      .StaticProperty("DataPath", &Folders::DataPath)
      .StaticProperty("PacketAssertWWWPath", &Folders::PacketAssertWWWPath)
      .StaticProperty("HotPatchAssertWWWPatch", &Folders::HotPatchAssertWWWPatch)
      .Static("AppContentPath", &Folders::AppContentPath)
      .Static("GetRelativePath", &Folders::HotPatchAssertWWWPatch)
      .Static("md5", static_cast<std::string (*)(std::string_view)>(&Md5Hex))
      .Static("md5file", &Md5OfFile)
      .Static("GetFileText", &U::GetFileText)
      .Static("Int", &U::Int)
      .Static("Long", &U::Long)
      .Static("Float", &U::Float)
      .Static("Random", static_cast<int (*)(int, int)>(&Random::Range))
      .Static("Random", static_cast<float (*)(float, float)>(&Random::Range))
      .Static("Uid", &U::Uid)
      .Static("GetTime", &U::GetTime)
      .Static(
          "CreateVector3Array",
          +[](int size) {
            constexpr int kMost = 1'000'000;
            if (size < 0 || size > kMost) throw std::length_error("no array of " + std::to_string(size) + " vectors");
            return std::vector<Vector3>(static_cast<size_t>(size));
          })
      .Static("Child", &U::Child)
      .Static("Child", child)
      .Static("Peer", &U::Peer)
      .Static("Peer", peer)
      .Static("ClearChild", &U::ClearChild)
      .StaticProperty("NetAvailable", &U::NetAvailable)
      .StaticProperty("IsWifi", &U::IsWifi)
      .Static("Log", &console::Info)
      .Static("LogWarning", &console::Warning)
      .Static("LogError", &console::Error)
      .Static("CheckRuntimeFile", &U::CheckRuntimeFile)
      .Static(
          "CheckEnvironment", +[] { return true; })
      .Static("ClearMemory", &U::ClearMemory);
}
static const engine::Description kLuaUtilTypes(&DescribeLuaUtil);

}  // namespace LuaSystem
