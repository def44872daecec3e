/*
 * Publishes objects of a view in a Lua table so that scripts reach them by name. Awake settles the
 * table's name and writes the entries, and OnDestroy overwrites them with null. Each operation
 * fetches the table afresh by its name and does nothing if there is none.
 */
#include "ui/NameMapToLua.h"

#include "core/Log.h"
#include "core/TextFormat.h"
#include "engine/Types.h"
#include "scripting/LuaValue.h"

using namespace engine;
using LuaSystem::LuaValue;

Value NameMapToLua::Table() const { return LuaValue::GetTable(LuaTableName); }

// A name may hold any letters, dots too.
static void Write(const Value& table, const std::string& name, Object* target) {
  (*table.If<std::shared_ptr<List>>())->Assign(name, target);
}

// Visits the lists in a fixed order and skips units without a name. Targets that are null are
// passed on too, because UnMapFromLua needs their names; visitors that need a target must check
// it.
template <class F>
void NameMapToLua::ForEachUnit(F visit) {
  auto all = [&](auto& list) {
    for (auto& unit : list)
      if (!unit.Name.empty()) visit(unit.Name, static_cast<Object*>(unit.target.Get()));
  };
  // The order decides who gets a name: if an object and a sprite are both called "icon", the
  // object is written and the sprite is reported.
  all(NameObj), all(NameTrans), all(NameRectTrans), all(NameText), all(NameImg), all(NameSprite);
}

void NameMapToLua::Awake() {
  // The derived name is stored, so a later renaming of the object does not change which table is
  // cleaned up.
  if (LuaTableName.empty()) {
    constexpr std::string_view kCopy = "(clone)";
    LuaTableName = Owner().name;
    // Repeats until no mark is left: "bag(clone)(clone)" becomes "bag". The search is
    // case-sensitive.
    for (size_t at; (at = LuaTableName.find(kCopy)) != std::string::npos;) LuaTableName.erase(at, kCopy.size());
  }
  MapToLua();
}

bool NameMapToLua::CheckName(const Value& table, const std::string& mapName) const {
  if (table[mapName].IsNone()) return true;
  Log::LogError(Format("NameMapToLua : {0} in lua table: {1} already existed !", mapName, LuaTableName));
  return false;
}

void NameMapToLua::MapToLua() {
  Value table = Table();
  if (table.IsNone()) return;
  ForEachUnit([&](const std::string& name, Object* target) {
    // The target is tested first, so an empty unit causes no message about a taken name.
    if (target && CheckName(table, name)) Write(table, name, target);
  });
}

void NameMapToLua::ReMapSpriteToLua() {
  Value table = Table();
  if (table.IsNone()) return;
  // Goes without CheckName, which would turn down the very names that MapToLua has written. A unit
  // without a sprite leaves its entry as it is.
  for (auto& unit : NameSprite)
    if (!unit.Name.empty() && unit.target) Write(table, unit.Name, unit.target);
}

void NameMapToLua::UnMapFromLua() {
  Value table = Table();
  // Works from the names alone, since the targets may already be gone when the view is destroyed.
  if (!table.IsNone()) ForEachUnit([&](const std::string& name, Object*) { Write(table, name, nullptr); });
}

template <class T>
static void DescribeUnit(const char* type, const char* target) {
  using U = NameMapToLua::Unit<T>;
  // The member is called target in every unit, but is described under a name of its own for each
  // type, such as "Obj" or "rt".
  Describe<U>(type).Field("Name", &U::Name).Field(target, &U::target);
}

static void DescribeNameMap() {
  using N = NameMapToLua;
  DescribeUnit<SceneObject>("NameMapToLua.ObjUnit", "Obj");
  DescribeUnit<Transform>("NameMapToLua.TransUnit", "Trans");
  DescribeUnit<RectTransform>("NameMapToLua.RectTransUnit", "rt");
  DescribeUnit<Text>("NameMapToLua.TextUnit", "text");
  DescribeUnit<Image>("NameMapToLua.ImageUnit", "img");
  DescribeUnit<Sprite>("NameMapToLua.SpriteUnit", "sprite");
  Describe<N>("NameMapToLua", "Component")
      .Field("LuaTableName", &N::LuaTableName)
      .Field("NameObj", &N::NameObj)
      .Field("NameTrans", &N::NameTrans)
      .Field("NameRectTrans", &N::NameRectTrans)
      .Field("NameText", &N::NameText)
      .Field("NameImg", &N::NameImg)
      .Field("NameSprite", &N::NameSprite);
}
static const Description kNameMapTypes(&DescribeNameMap);
