#include "engine/Preferences.h"

#include <nlohmann/json.hpp>
#include <set>

#include "engine/Console.h"
#include "engine/Files.h"

namespace engine {

namespace {

struct Store {
  nlohmann::json values = nlohmann::json::object();
  bool loaded = false;
  std::set<std::string, std::less<>> changed;  // keys since the last time it was saved
};
std::string Path() { return files::PersistentFolder() + "/preferences.json"; }

Store* const store = new Store;

// No object if the text is damaged.
nlohmann::json Parse(const std::string& text) {
  auto values = nlohmann::json::parse(text, nullptr, false);
  if (!values.is_object()) return {};
  // Keeps only numbers and texts. Anything else was not written by us, and deep nesting could not be saved again.
  for (auto value = values.begin(); value != values.end();)
    value = value->is_structured() ? values.erase(value) : std::next(value);
  return values;
}

Store& Get() {
  if (store->loaded) return *store;
  store->loaded = true;
  auto text = files::ReadText(Path());
  if (!text) return *store;
  if (auto values = Parse(*text); values.is_object()) {
    store->values = std::move(values);
  } else {
    // The damaged file is kept, in case somebody wants to recover something from it.
    console::Error("the preferences are damaged and start anew; the old file is " + Path() + ".damaged");
    files::Write(Path() + ".damaged", *text);
  }
  return *store;
}

template <class T>
T Read(std::string_view key, T otherwise, bool (nlohmann::json::*is)() const noexcept) {
  auto& values = Get().values;
  auto found = values.find(std::string(key));
  return found != values.end() && ((*found).*is)() ? found->template get<T>() : otherwise;
}
template <class T>
void Change(std::string_view key, T value) {
  nlohmann::json& old = Get().values[std::string(key)];
  nlohmann::json now = std::move(value);
  if (old == now && old.is_number_float() == now.is_number_float()) return;
  old = std::move(now);
  Get().changed.emplace(key);
}

// What is on the disk, with our changes: another game that runs beside this one may have saved its own there.
nlohmann::json Merged(const Store& store) {
  auto values = Parse(files::ReadText(Path()).value_or(""));
  if (!values.is_object()) return store.values;
  for (const std::string& key : store.changed) {
    if (auto own = store.values.find(key); own != store.values.end())
      values[key] = *own;
    else
      values.erase(key);
  }
  return values;
}

}  // namespace

int Preferences::GetInt(std::string_view key, int otherwise) {
  return Read(key, otherwise, &nlohmann::json::is_number_integer);
}
float Preferences::GetFloat(std::string_view key, float otherwise) {
  return Read(key, otherwise, &nlohmann::json::is_number);
}
std::string Preferences::GetString(std::string_view key, std::string_view otherwise) {
  return Read(key, std::string(otherwise), &nlohmann::json::is_string);
}
void Preferences::SetInt(std::string_view key, int value) { Change(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Change(key, value); }
void Preferences::SetString(std::string_view key, std::string_view value) { Change(key, std::string(value)); }
bool Preferences::HasKey(std::string_view key) { return Get().values.contains(std::string(key)); }

void Preferences::DeleteKey(std::string_view key) {
  if (Get().values.erase(std::string(key)) > 0) Get().changed.emplace(key);
}
bool Preferences::Save() {
  Store& store = Get();
  if (store.changed.empty()) return true;
  if (!files::Write(Path(), Merged(store).dump(2, ' ', false, nlohmann::json::error_handler_t::replace))) return false;
  store.changed.clear();
  return true;
}
void Preferences::Reload() { *store = Store(); }

}  // namespace engine
