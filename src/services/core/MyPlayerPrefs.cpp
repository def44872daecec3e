/*
 * Holds one set of preferences in memory as text and reads or writes it as ini, and keeps separate
 * text files for users' caches. Load replaces the whole store; the setters change only memory and
 * mark it, and Save writes it out if marked. Objects pass through the same integer and boolean
 * accessors, one key for each field. The cache functions go straight to disk, and Alone puts a
 * lock file around a change that scripts make.
 */
#include "core/MyPlayerPrefs.h"

#include <chrono>
#include <thread>

#include "core/Log.h"
#include "engine/Files.h"
#include "engine/Types.h"

using namespace engine;

namespace {

struct Store {
  std::string _pathname;
  bool _modify = false;
  StringDict _dict;
} store;

void Set(const std::string& key, std::string text) {
  // Numbers are kept as text too, so the getters parse on each call and a key may be read as
  // another type than it was set.
  store._dict[key] = std::move(text);
  store._modify = true;
}

// Calls `call` for each field that can be saved, and says whether it is a bool rather than a number.
template <class F>
void ForEachField(const Value& obj, F call) {
  const TypeInfo* type = nullptr;
  void* self = SelfOf(obj, type);
  for (const FieldInfo* field : MyPlayerPrefs::GetFields(obj)) {
    if (field->name.starts_with('_')) continue;
    // Kinds are told apart by the address of their descriptor. Fields of kinds other than bool and
    // int are passed over silently.
    bool isFlag = field->kind == &detail::KindOf<bool>();
    if (isFlag || field->kind == &detail::KindOf<int>()) call(*field, self, isFlag);
  }
}

}  // namespace

void MyPlayerPrefs::Load(const std::string& pathname) {
  Log::LogInfo("load PlayerPrefs, pathname:{0}", pathname);
  auto text = files::ReadText(pathname);
  // Stops here, because an empty store would later overwrite the file.
  if (!text && files::Exists(pathname)) throw std::runtime_error("cannot read " + pathname);
  // A file that does not exist counts as empty text. Changes to the former store that were not
  // saved are dropped here.
  store = {pathname, false, TextParser::ParseIni(text.value_or(""))};
}

bool MyPlayerPrefs::Save() {
  if (!store._modify) return true;
  if (!files::Write(store._pathname, TextParser::SaveIni(store._dict))) return false;
  store._modify = false;
  return true;
}

int MyPlayerPrefs::GetInt(const std::string& key, int def_value) {
  return StringDictUtils::GetInt(store._dict, key, def_value);
}
int64_t MyPlayerPrefs::GetLong(const std::string& key, int64_t def_value) {
  return StringDictUtils::GetLong(store._dict, key, def_value);
}
float MyPlayerPrefs::GetFloat(const std::string& key, float def_value) {
  return StringDictUtils::GetFloat(store._dict, key, def_value);
}
std::string MyPlayerPrefs::GetString(const std::string& key, const std::string& def_value) {
  return StringDictUtils::GetString(store._dict, key, def_value);
}
// The default travels as 0 or 1, and a stored number other than 0 reads as true.
bool MyPlayerPrefs::GetBoolean(const std::string& name, bool defaultValue) { return GetInt(name, defaultValue) != 0; }
void MyPlayerPrefs::SetInt(const std::string& key, int value) { Set(key, std::to_string(value)); }
void MyPlayerPrefs::SetLong(const std::string& key, int64_t value) { Set(key, std::to_string(value)); }
// Uses Value's own text form; std::to_string would keep just six decimals and turn 0.0000001 into
// 0.000000.
void MyPlayerPrefs::SetFloat(const std::string& key, float value) { Set(key, Value(value).ToText()); }
void MyPlayerPrefs::SetString(const std::string& key, const std::string& value) { Set(key, value); }
void MyPlayerPrefs::Remove(const std::string& key) {
  store._dict.erase(key);
  store._modify = true;
}

// The field's present value serves as the default, so a missing key leaves it as it was. With the
// name "opt", an int field "volume" is looked up as "opt.volume".
void MyPlayerPrefs::LoadObject(const std::string& name, const Value& obj) {
  ForEachField(obj, [&](const FieldInfo& field, void* self, bool isFlag) {
    std::string key = name + "." + field.name;
    if (isFlag)
      field.Set(self, GetBoolean(key, field.Get(self).To<bool>()));
    else
      field.Set(self, GetInt(key, field.Get(self).To<int>()));
  });
}

// The prefix is compared with the bare field name, not with the whole key; an empty one lets all
// fields through. Flags are stored as 1 or 0. Nothing reaches the disk until Save is called.
void MyPlayerPrefs::SaveObject(const std::string& name, const Value& obj, const std::string& prefix_has) {
  ForEachField(obj, [&](const FieldInfo& field, void* self, bool isFlag) {
    if (!field.name.starts_with(prefix_has)) return;
    SetInt(name + "." + field.name, isFlag ? field.Get(self).To<bool>() : field.Get(self).To<int>());
  });
}

const std::vector<const FieldInfo*>& MyPlayerPrefs::GetFields(const Value& obj) {
  const TypeInfo* type = nullptr;
  // Called only for the type, which it hands back through the second argument.
  SelfOf(obj, type);
  return type->CopiedFields();
}

// ---- per-user text caches ----

std::string CacheDataHelper::CachePath() { return files::PersistentFolder() + "/player_data_cache/"; }

// An empty user id is allowed and puts the file directly into the cache folder; the file name has
// to pass the check in either case. User "u1" with file "bag" gives "u1/bag.txt" below that
// folder.
std::string CacheDataHelper::GetUserCachFilePath(const std::string& userId, const std::string& fileName) {
  if ((!userId.empty() && !files::IsPlainRelative(userId)) || !files::IsPlainRelative(fileName))
    throw std::invalid_argument("refused: a cache file named " + userId + "/" + fileName);
  return userId.empty() ? Format("{0}/{1}.txt", CachePath(), fileName)
                        : Format("{0}/{1}/{2}.txt", CachePath(), userId, fileName);
}

void CacheDataHelper::SaveCacheData(const std::string& userId, const std::string& fileName, const std::string& data) {
  std::string path = GetUserCachFilePath(userId, fileName);
  // Failure is thrown rather than returned, so a caller cannot miss that the data was not stored.
  if (!files::Write(path, data)) throw std::runtime_error("cannot write " + path);
}

std::optional<std::string> CacheDataHelper::ReadCacheData(const std::string& userId, const std::string& fileName) {
  return files::ReadText(GetUserCachFilePath(userId, fileName));
}

namespace {
// A change may make others: they share its turn.
struct Turn {
  static inline files::Lock lock;
  // Counts nested turns. It is a plain int without protection, so turns must all be taken on one
  // thread.
  static inline int depth = 0;
  Turn() {
    // An inner turn goes on at once, since the outermost one has already dealt with the lock.
    if (depth++ > 0) return;
    // Milliseconds. Who keeps it longer hangs, and holds up no other game.
    for (int patience = 200; !lock.Take(files::PersistentFolder() + "/player_data.lock") && patience > 0; --patience)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ~Turn() {
    // Only the outermost turn releases, and it does so too when the change throws.
    if (--depth == 0) lock.Release();
  }
};
}  // namespace

Value CacheDataHelper::Alone(const Function& change) {
  // Lives until the result of `change` has been built, so the whole change falls within the turn.
  Turn turn;
  return change();
}

static void DescribeCacheDataHelper() {
  Describe<CacheDataHelper>("CacheDataHelper")
      .StaticProperty("CachePath", &CacheDataHelper::CachePath)
      .Static("SaveCacheData", &CacheDataHelper::SaveCacheData)
      .Static("ReadCacheData", &CacheDataHelper::ReadCacheData)
      .Static("Alone", &CacheDataHelper::Alone);
}
static const engine::Description kCacheDataHelperTypes(&DescribeCacheDataHelper);
