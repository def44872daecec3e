#include "engine/Preferences.h"

#include <nlohmann/json.hpp>

#include "engine/Console.h"
#include "engine/Files.h"

namespace engine {

namespace {

struct Store {
  nlohmann::json values = nlohmann::json::object();
  bool loaded = false;
  bool changed = false;
};
std::string Path() { return files::PersistentFolder() + "/preferences.json"; }

Store* const store = new Store;

Store& Get() {
  if (store->loaded) return *store;
  store->loaded = true;
  auto text = files::ReadText(Path());
  if (!text) return *store;
  auto parsed = nlohmann::json::parse(*text, nullptr, false);
  if (parsed.is_object()) {
    store->values = std::move(parsed);
    // Keeps only numbers and texts. Anything else was not written by us, and deep nesting could not be saved again.
    for (auto value = store->values.begin(); value != store->values.end();)
      value = value->is_structured() ? store->values.erase(value) : std::next(value);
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
  Get().values[std::string(key)] = std::move(value);
  Get().changed = true;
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
  if (Get().values.erase(std::string(key)) > 0) Get().changed = true;
}
bool Preferences::Save() {
  Store& store = Get();
  if (!store.changed) return true;
  if (!files::Write(Path(), store.values.dump(2, ' ', false, nlohmann::json::error_handler_t::replace))) return false;
  store.changed = false;
  return true;
}
void Preferences::Reload() { *store = Store(); }

}  // namespace engine
