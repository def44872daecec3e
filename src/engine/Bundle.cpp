/*
 * Opens ZIP archives of assets, makes each asset when it is first asked for, and ends those that
 * nobody holds. Bundle::Open unpacks the listed files into entries under a size budget. Load then
 * picks an entry by name and kind, hands its bytes to the registered AssetKind and keeps the
 * result in the entry. Open bundles, asset kinds and left-over assets sit in three lists shared by
 * the whole program. Kinds must be registered before the first Load, because an entry of an
 * unknown kind counts as missing. BundleWriter packs the layout that Open reads.
 */
#include "engine/Bundle.h"

#include <zip.h>

#include <nlohmann/json.hpp>

#include "engine/Console.h"
#include "engine/Frame.h"
#include "engine/Mesh.h"
#include "engine/SceneObject.h"
#include "engine/TemplateData.h"
#include "engine/Texture.h"

namespace engine {

namespace {

constexpr char kIndexName[] = "index.json";
// A bundle may unpack to this many bytes, or this many times its size if that is more, so that a tiny file cannot fill
// the memory.
constexpr uint64_t kUnpackedFloor = 64u << 20, kUnpackedPerByte = 16;

// The lists here are allocated once and not freed, so they can still be used while the program
// shuts down.
std::vector<Bundle*>& OpenBundles() {
  static auto* bundles = new std::vector<Bundle*>;
  return *bundles;
}
std::vector<AssetKind>& Kinds() {
  static auto* kinds = new std::vector<AssetKind>;
  return *kinds;
}
// Assets that outlive their closed bundle. UnloadUnusedAssets looks through them.
std::vector<Ref<Object>>& LeftOver() {
  // The reference in this list counts as one holder, so an asset with a count of 1 is held by
  // nobody else.
  static auto* loose = new std::vector<Ref<Object>>;
  return *loose;
}

struct ZipCloser {
  void operator()(zip_t* archive) const { zip_discard(archive); }
};
using Archive = std::unique_ptr<zip_t, ZipCloser>;

// The archive reads straight from `bytes` and neither copies nor frees them, so they must outlive
// it.
Archive OpenArchive(std::span<const uint8_t> bytes) {
  zip_error_t problem;
  zip_error_init(&problem);
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &problem);
  zip_t* archive = source ? zip_open_from_source(source, ZIP_RDONLY, &problem) : nullptr;
  // Copied here because the message belongs to `problem`, which is cleaned up below.
  std::string text = archive ? "" : zip_error_strerror(&problem);
  // An opened archive owns its source; after a failed opening the source still has to be freed
  // here.
  if (source && !archive) zip_source_free(source);
  zip_error_fini(&problem);
  if (!archive) throw std::runtime_error(text);
  return Archive(archive);
}

// Unpacks one file. `room` is the number of bytes that the archive may still unpack to.
Bytes ReadFile(zip_t* archive, const std::string& name, uint64_t& room) {
  zip_stat_t info;
  if (zip_stat(archive, name.c_str(), 0, &info) != 0) throw std::runtime_error("no " + name);
  // Compares the declared size before any memory is reserved. All files of an archive draw on the
  // same `room`.
  if (info.size > room) throw std::runtime_error(name + " is too large");
  room -= info.size;
  zip_file_t* file = zip_fopen(archive, name.c_str(), 0);
  if (!file) throw std::runtime_error(name + ": " + zip_strerror(archive));
  Bytes bytes(info.size);
  // Reading once more past the end makes the library compare the checksum.
  zip_int64_t read = zip_fread(file, bytes.data(), bytes.size());
  char more;
  // A short read or an error (-1) fails the first test; surplus data or a wrong checksum fails the
  // second.
  bool whole = read == static_cast<zip_int64_t>(info.size) && zip_fread(file, &more, 1) == 0;
  zip_fclose(file);
  if (!whole) throw std::runtime_error(name + " is damaged");
  return bytes;
}

}  // namespace

// Splits at the first colon, so later ones stay in the name: "a.ab:b:c" gives "a.ab" and "b:c".
AssetReference AssetReference::Parse(std::string_view text) {
  size_t colon = text.find(':');
  if (colon == text.npos) return {};
  return {std::string(text.substr(0, colon)), std::string(text.substr(colon + 1))};
}

Bundle* Bundle::Open(Bytes bytes, std::string_view name, std::string& error) {
  std::vector<Entry> entries;
  // The floor and the multiple add up: a bundle of 1 MiB may unpack to 64 + 16 = 80 MiB, its index
  // included.
  uint64_t room = kUnpackedFloor + bytes.size() * kUnpackedPerByte;
  // Everything is read before the bundle is created, so a damaged file leaves nothing half open.
  // Missing keys and wrong types in the index throw as well and end up in `error`.
  try {
    Archive archive = OpenArchive(bytes);
    auto index = nlohmann::json::parse(AsText(ReadFile(archive.get(), kIndexName, room)));
    for (auto& item : index.at("assets")) {
      Entry entry{item.at("name"), item.at("kind"), item.at("file"), {}, {}};
      entry.bytes = ReadFile(archive.get(), entry.file, room);
      entries.push_back(std::move(entry));
    }
  } catch (const std::exception& problem) {
    error = "bundle " + std::string(name) + " cannot be read: " + problem.what();
    return nullptr;
  }
  auto* bundle = new Bundle;
  bundle->name = name;
  bundle->entries_ = std::move(entries);
  OpenBundles().push_back(bundle);
  return bundle;
}

void Bundle::LeaveIn(const std::string& path) {
  // The deleter of a shared_ptr runs even for a null pointer, which is what a failed opening
  // gives, hence its test. In that case the entries keep their bytes and Load goes on using those.
  archive_.reset(zip_open(path.c_str(), ZIP_RDONLY, nullptr),
                 [](zip_t* archive) { archive ? zip_discard(archive) : void(); });
  if (!archive_) return;
  // Swapping with an empty vector gives the memory back, whereas clear() would keep the capacity.
  for (Entry& entry : entries_) Bytes().swap(entry.bytes);
}

Bundle::~Bundle() { std::erase(OpenBundles(), this); }

// When two open bundles share a name, the one opened first is found.
Bundle* Bundle::Find(std::string_view name) {
  for (Bundle* bundle : OpenBundles())
    if (bundle->name == name) return bundle;
  return nullptr;
}
std::vector<Bundle*> Bundle::All() { return OpenBundles(); }

size_t Bundle::ContentSize() const {
  size_t bytes = 0;
  for (const Entry& entry : entries_) bytes += entry.bytes.size();
  return bytes;
}

// Entries may share a name if their kinds differ, so a name match of the wrong kind does not end
// the search. `kind` may also be a base type of the entry's type.
const Bundle::Entry* Bundle::FindEntry(std::string_view wanted, const TypeInfo& kind) const {
  for (const Entry& entry : entries_) {
    if (entry.name != wanted) continue;
    const AssetKind* known = FindAssetKind(entry.kind);
    if (known && known->type->IsA(kind)) return &entry;
  }
  return nullptr;
}
bool Bundle::Has(std::string_view wanted, const TypeInfo& kind) const { return FindEntry(wanted, kind) != nullptr; }

Object* Bundle::Load(std::string_view wanted, const TypeInfo& kind) {
  // FindEntry is const because Has uses it too; Load has to change the entry.
  auto* entry = const_cast<Entry*>(FindEntry(wanted, kind));
  if (!entry) {
    console::Error("missing asset " + name + ":" + std::string(wanted) + " (" + kind.Name() + ")");
    return nullptr;
  }
  if (entry->loaded) return entry->loaded;
  // Making an asset can lead back to Load for the assets it refers to. If A needs B and B needs A,
  // the second request for A stops here instead of recursing without end.
  if (entry->making) {
    console::Error("asset " + name + ":" + entry->name + " needs itself");
    return nullptr;
  }
  entry->making = true;
  Object* made = nullptr;
  try {
    uint64_t room = UINT64_MAX;  // it was measured when the bundle was opened
    // Kept in a variable because `make` gets only a view of the bytes, which must stay valid
    // during the call.
    const Bytes fromFile = archive_ ? ReadFile(archive_.get(), entry->file, room) : Bytes();
    made = FindAssetKind(entry->kind)->make(archive_ ? fromFile : entry->bytes, *this, entry->name);
    if (auto* asset = dynamic_cast<Asset*>(made)) asset->name = entry->name;
    entry->loaded = made;
  } catch (const std::exception& problem) {
    console::Error("asset " + name + ":" + entry->name + " cannot be made: " + problem.what());
  }
  // Reached after a failure too, since the exception was caught. `loaded` is then still unset, so
  // the next Load tries again.
  entry->making = false;
  return made;
}

std::vector<std::string> Bundle::Names() const {
  std::vector<std::string> names;
  for (const Entry& entry : entries_) names.push_back(entry.name);
  return names;
}
std::vector<std::string> Bundle::Names(const TypeInfo& kind) const {
  std::vector<std::string> names;
  for (const Entry& entry : entries_)
    if (const AssetKind* known = FindAssetKind(entry.kind); known && known->type->IsA(kind))
      names.push_back(entry.name);
  return names;
}

void Bundle::EndUnused() {
  if (!archive_) return;
  for (Entry& entry : entries_) {
    // A count of 1 is the entry's own reference. Assets of other kinds than the three below stay
    // until the bundle is unloaded.
    if (entry.loaded.Count() != 1) continue;
    Object* asset = entry.loaded;
    if (dynamic_cast<Texture*>(asset) || dynamic_cast<Mesh*>(asset) || dynamic_cast<SceneAsset*>(asset))
      DestroyNow(asset);
  }
}

void Bundle::Unload(bool withAssets) {
  for (Entry& entry : entries_) {
    if (!entry.loaded) continue;
    if (withAssets)
      DestroyNow(entry.loaded);
    else
      LeftOver().push_back(entry.loaded);
  }
  // Drops the entries' references, so that a left-over asset counts only its real holders and the
  // one in the list.
  entries_.clear();
  std::erase(OpenBundles(), this);
  // Must come last, as it ends the object whose method is running.
  DestroyNow(this);
}

void RegisterAssetKind(AssetKind kind) {
  // A kind registered again under the same name replaces the earlier one.
  std::erase_if(Kinds(), [&](const AssetKind& known) { return known.name == kind.name; });
  Kinds().push_back(std::move(kind));
}
// The pointer leads into the list and holds only until the next RegisterAssetKind.
const AssetKind* FindAssetKind(std::string_view name) {
  for (const AssetKind& kind : Kinds())
    if (kind.name == name) return &kind;
  return nullptr;
}

void RegisterBasicAssetKinds() {
  RegisterAssetKind(
      {"text", &TypeOf<TextAsset>(), [](std::span<const uint8_t> bytes, const Bundle&, const std::string&) -> Object* {
         auto* asset = new TextAsset;
         asset->text = AsText(bytes);
         return asset;
       }});
  RegisterAssetKind({"template", &TypeOf<SceneObject>(),
                     [](std::span<const uint8_t> bytes, const Bundle& bundle, const std::string& name) -> Object* {
                       return BuildTemplate(TemplateData::Read(bytes), bundle.name + ":" + name);
                     }});
  RegisterAssetKind({"scene", &TypeOf<SceneAsset>(),
                     [](std::span<const uint8_t> bytes, const Bundle&, const std::string&) -> Object* {
                       // Read before the asset is allocated, so damaged bytes throw without
                       // leaving an asset behind.
                       TemplateData content = TemplateData::Read(bytes);
                       auto* asset = new SceneAsset;
                       asset->content = std::move(content);
                       return asset;
                     }});
  RegisterAssetKind({"manifest", &TypeOf<BundleManifest>(),
                     [](std::span<const uint8_t> bytes, const Bundle&, const std::string&) -> Object* {
                       return BundleManifest::FromText(AsText(bytes));
                     }});
}

// Looks among open bundles only and opens none, so the bundles that an asset depends on must be
// open before it is made.
Object* ResolveAsset(const AssetReference& reference, const TypeInfo& kind) {
  if (Bundle* bundle = Bundle::Find(reference.bundle)) return bundle->Load(reference.name, kind);
  console::Error("missing bundle for asset " + reference.ToText());
  return nullptr;
}

void EndWhenUnused(Asset& asset) { LeftOver().push_back(&asset); }

void UnloadUnusedAssets() {
  static bool asked = false;
  // While a run is waiting, further calls return here.
  if (std::exchange(asked, true)) return;
  frame::Post([] {
    // Reset before the work, so that a call made during it, like the one at the end, can post
    // another run.
    asked = false;
    for (Bundle* bundle : OpenBundles()) bundle->EndUnused();
    // If A holds B and both are left over, the first run ends A, the next one ends B, and a third
    // ends nothing and so posts no more. Empty references leave the list as well.
    size_t ended = std::erase_if(LeftOver(), [](const Ref<Object>& asset) {
      if (asset && asset.Count() > 1) return false;
      DestroyNow(asset);
      return true;
    });
    // An ended asset releases what it referred to only when its memory is freed, at the end of the frame: look again
    // then.
    if (ended > 0) UnloadUnusedAssets();
  });
}

Bytes BundleWriter::Write() const {
  nlohmann::ordered_json index;
  index["dependencies"] = dependencies;
  index["assets"] = nlohmann::ordered_json::array();
  zip_error_t problem;
  zip_error_init(&problem);
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &problem);
  // zip_close gives up the archive's hold on the target; this extra one keeps it readable
  // afterwards.
  zip_source_keep(target);
  zip_t* archive = zip_open_from_source(target, ZIP_CREATE | ZIP_TRUNCATE, &problem);
  if (!archive) throw std::runtime_error(zip_error_strerror(&problem));
  // The bytes are not copied but read in zip_close, so `items` and `text` must stay unchanged
  // until then.
  auto add = [&](const std::string& file, std::span<const uint8_t> bytes) {
    zip_int64_t at = zip_file_add(archive, file.c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0),
                                  ZIP_FL_ENC_UTF_8);
    zip_set_file_compression(archive, static_cast<zip_uint64_t>(at), ZIP_CM_STORE, 0);
    zip_file_set_mtime(archive, static_cast<zip_uint64_t>(at), 1000000000, 0);  // the same content gives the same file
  };
  for (size_t i = 0; i < items.size(); ++i) {
    // Files are called "0", "1" and so on, so asset names may repeat or hold characters unfit for
    // a path.
    std::string file = std::to_string(i);
    index["assets"].push_back({{"name", items[i].name}, {"kind", items[i].kind}, {"file", file}});
    add(file, items[i].bytes);
  }
  // The index can be added only after the loop has filled it. Its place in the archive does not
  // matter, since Open looks it up by name.
  std::string text = index.dump(1);
  add(kIndexName, AsBytes(text));
  if (zip_close(archive) != 0) throw std::runtime_error(zip_strerror(archive));
  // The finished archive is now in `target`: its end gives the size, then it is read from the
  // start.
  zip_source_open(target);
  zip_source_seek(target, 0, SEEK_END);
  Bytes bytes(static_cast<size_t>(zip_source_tell(target)));
  zip_source_seek(target, 0, SEEK_SET);
  zip_source_read(target, bytes.data(), bytes.size());
  zip_source_close(target);
  zip_source_free(target);
  return bytes;
}

// ---- manifest ----

std::vector<std::string> BundleManifest::GetAllAssetBundles() const {
  std::vector<std::string> names;
  for (auto& [bundle, entry] : bundles) names.push_back(bundle);
  return names;
}
const std::vector<std::string>& BundleManifest::GetAllDependencies(std::string_view bundle) const {
  // Lets an unknown bundle return a reference that stays valid.
  static const std::vector<std::string> none;
  auto found = bundles.find(bundle);
  return found == bundles.end() ? none : found->second.dependencies;
}
std::string BundleManifest::GetAssetBundleHash(std::string_view bundle) const {
  auto found = bundles.find(bundle);
  return found == bundles.end() ? "" : found->second.hash;
}

std::string BundleManifest::ToText() const {
  // Without this a manifest with no bundles would be written as null instead of {}.
  nlohmann::json all = nlohmann::json::object();
  for (auto& [bundle, entry] : bundles) all[bundle] = {{"hash", entry.hash}, {"dependencies", entry.dependencies}};
  return all.dump(1);
}
BundleManifest* BundleManifest::FromText(std::string_view text) {
  // Filled before the manifest object is created, so that malformed text throws without leaving
  // one behind.
  auto manifest = std::make_unique<std::map<std::string, Entry, std::less<>>>();
  nlohmann::json all = nlohmann::json::parse(text);
  for (auto& [bundle, entry] : all.items())
    (*manifest)[bundle] = {entry.at("hash"), entry.at("dependencies").get<std::vector<std::string>>()};
  auto* result = new BundleManifest;
  result->bundles = std::move(*manifest);
  return result;
}

}  // namespace engine
