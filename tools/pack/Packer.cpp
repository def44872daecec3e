/*
 * Runs the Lua sources of a content folder and turns what they define into bundles, loose files
 * and lists of downloads. `Run` fixes the order: words for the scripts, then bundles, scripts,
 * resources, tables and tracks, then films, checks and at last the writing. The words that a
 * running source calls work on shared state, above all `bundle_`, the bundle being packed. Last
 * steps of assets may run in the background until `FinishItems` or `Find` collects them. Problems
 * are counted in `faults_`, and `Run` writes its output only if there are none after the checks.
 */
#include "Packer.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <set>

#include "config/TablePacker.h"
#include "content/FileManager.h"
#include "engine/Console.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/SceneObject.h"
#include "pack/PackFilms.h"
#include "pack/TrackCompiler.h"
#include "resource/InGameResManager.h"

namespace pack {

using namespace engine;
namespace fs = std::filesystem;

namespace {

// Takes the scenes, resources, tables, levels and checksums, and is the last bundle to be written.
constexpr char kBuiltin[] = "builtin.ab";

// Files below a folder, sorted, as paths relative to it.
std::vector<std::string> FilesBelow(const std::string& folder) {
  std::vector<std::string> found;
  // With an error code, a folder that does not exist gives no files instead of an exception, so a
  // content folder may be left out.
  std::error_code error;
  for (auto& entry : fs::recursive_directory_iterator(folder, error))
    if (entry.is_regular_file()) found.push_back(fs::relative(entry.path(), folder).generic_string());
  // The order in which a directory is read is not specified. Sources must run in the same order
  // everywhere, because later ones may use what earlier ones made.
  std::sort(found.begin(), found.end());
  return found;
}

// Without a dot, `rfind` gives npos and the whole path is returned.
std::string WithoutEnding(const std::string& path) { return path.substr(0, path.rfind('.')); }
// "ui/a.lua" gives "ui", and "a.lua" gives "", by which callers know a file at the top level.
std::string FolderOf(const std::string& path) {
  size_t slash = path.rfind('/');
  return slash == path.npos ? "" : path.substr(0, slash);
}

// Takes a number as it is and looks up a name; a negative result of the lookup means that the name
// is unknown. `source` is only for the message.
int LayerOf(const Value& layer, const std::string& source) {
  if (layer.IsNone()) return 0;
  if (layer.IsNumber()) return layer.To<int>();
  int number = LayerByName(layer.ToText());
  if (number < 0) throw std::runtime_error(source + ": unknown layer " + layer.ToText());
  return number;
}

// The ids of the texts that an object and its children show.
void FindTexts(const TemplateData& node, std::set<std::string>& ids) {
  // The set keeps an id once, however many objects show it. `PackTables` hands the ids to the
  // packing of languages.
  for (const auto& part : node.components)
    for (auto& [field, value] : part.fields)
      if (field == "TextID" && !value.ToText().empty()) ids.insert(value.ToText());
  for (const TemplateData& child : node.children) FindTexts(child, ids);
}

}  // namespace

// The order is that of the map's entries. What is not a table gives an empty list, so a component
// may leave out its fields.
std::vector<std::pair<std::string, Value>> SortedMembers(const Value& table) {
  std::vector<std::pair<std::string, Value>> members;
  if (auto map = table.ToMap())
    for (auto& [key, value] : map->entries) members.emplace_back(key.ToText(), value);
  return members;
}

// Numbered keys pass unchecked, because they are the list part of a table. An event {"tick", bus =
// "BGM"} passes if "bus" is known, while a misspelt "buss" throws.
void CheckKeys(const Value& table, const char* what, std::initializer_list<std::string_view> known) {
  auto entries = table.ToMap();
  if (!entries) throw std::runtime_error(std::string(what) + " is a table");
  for (auto& [key, value] : entries->entries)
    if (!key.IsNumber() && std::find(known.begin(), known.end(), key.ToText()) == known.end())
      throw std::runtime_error(std::string(what) + " has no " + key.ToText());
}

// Reads a node and, by calling itself, all its children. `source` has to be read before the layer,
// because `LayerOf` names it when the layer is unknown.
TemplateData ReadNode(const Value& node, int inheritedLayer) {
  TemplateData data;
  data.name = node["name"].ToText();
  data.source = node["source"].ToText();
  data.tag = node["tag"].ToText();
  data.layer = node["layer"].IsNone() ? inheritedLayer : LayerOf(node["layer"], data.source);
  data.active = node["active"].Or(true);
  data.rect = node["rect"].Or(false);
  for (int i = 0, count = node["placement"].Count(); i < count; ++i) {
    Value pair = node["placement"][i];
    data.placement.emplace_back(pair[0].ToText(), pair[1]);
  }
  for (int i = 0, count = node["components"].Count(); i < count; ++i) {
    Value part = node["components"][i];
    data.components.push_back(
        {part["type"].ToText(), part["enabled"].Or(true), SortedMembers(part["fields"]), part["source"].ToText()});
  }
  // Hands on the node's own result, not `inheritedLayer`, so a layer holds for everything below
  // until a child sets another.
  for (int i = 0, count = node["children"].Count(); i < count; ++i)
    data.children.push_back(ReadNode(node["children"][i], data.layer));
  return data;
}

// Made at the first call, so it exists whichever file's static objects ask for it first; the order
// of static initialisation between files is not fixed.
std::vector<Maker>& Makers() {
  static std::vector<Maker> makers;
  return makers;
}

// Only counts and prints, and the caller goes on. One run can so report many problems, and `Run`
// looks at the count between its stages.
void Packer::Fault(const std::string& text) {
  ++faults_;
  std::fprintf(stderr, "%s\n", text.c_str());
}

// Name and kind together must be unique in a bundle; a text and a texture may share a name. Of two
// equal ones the first stays. New items go to the end, so the indices kept in `unfinished_` stay
// right.
void Packer::Add(const std::string& bundle, const std::string& name, const std::string& kind, Bytes bytes) {
  auto& items = bundles_[bundle].items;
  for (auto& item : items)
    if (item.name == name && item.kind == kind) return Fault(bundle + ":" + name + " (" + kind + ") exists twice");
  items.push_back({name, kind, std::move(bytes)});
}

// Starts the step on another thread at once and returns empty bytes, which hold the item's place.
// The step must own its data, because the maker returns before it is done. `addAsset` moves the
// future from `lastStep_` to `unfinished_`.
Bytes Packer::Later(std::function<Bytes()> lastStep) {
  lastStep_ = std::async(std::launch::async, std::move(lastStep));
  return {};
}

// Waits for the background steps. `get` throws again what a step threw, which becomes a fault with
// the item's name here. Bundles must not be written before this, as their items could still be
// empty.
void Packer::FinishItems() {
  for (auto& [place, bytes] : unfinished_) {
    auto& item = bundles_[place.first].items[place.second];
    try {
      item.bytes = bytes.get();
    } catch (const std::exception& problem) {
      Fault(place.first + ":" + item.name + ": " + problem.what());
    }
  }
  unfinished_.clear();
}

// Finds only what is packed already, so sources that use it depend on the order of packing. The
// result refers to the item's own bytes and is no copy.
const Bytes& Packer::Find(const AssetReference& asset, const std::string& kind) {
  auto bundle = bundles_.find(asset.bundle);
  for (size_t i = 0; bundle != bundles_.end() && i < bundle->second.items.size(); ++i) {
    auto& item = bundle->second.items[i];
    // A tile is a picture too, so it also answers when a texture is asked for.
    const bool isKind = item.kind == kind || (item.kind == "tile" && kind == "texture");
    if (item.name != asset.name || !isKind) continue;
    // Waits for this one item. Taking it out of the map matters, because a future gives its result
    // only once and `FinishItems` would ask again.
    if (auto later = unfinished_.extract({asset.bundle, i})) item.bytes = later.mapped().get();
    return item.bytes;
  }
  throw std::runtime_error("there is no " + kind + " " + asset.ToText() + ", or it is made later");
}

// Decodes a picture at the first request and keeps it under the asset's text. If `Find` throws,
// the entry stays empty and the next call tries again.
const Texture& Packer::FindPicture(const AssetReference& asset) {
  auto& picture = pictures_[asset.ToText()];
  if (!picture) picture = {Texture::FromFile(Find(asset, "texture")), [](Texture* made) { DestroyNow(made); }};
  return *picture;
}

void Packer::AddTemplate(const Value& node, const std::string& kind, const std::string& bundle,
                         const std::string& name) {
  TemplateData data = ReadNode(node);
  data.name = name;
  Add(bundle, name, kind, data.Write());
  // Kept because `PackTables` searches it for text ids and `CheckAll` builds it. The move has to
  // come after `Write`, which still needs the data.
  templates_.push_back({std::move(data), bundle + ":" + name});
}

// Adds the template under the path that the game asks for. What it refers to stays in the bundle being packed.
void Packer::AddPrefab(const std::string& path, const Value& node) {
  auto [bundle, name] = InGameResManager::GetAssetBundleInfo("res/prefab", path);
  AddTemplate(node, "template", bundle, name);
  // The prefab may land in another bundle than its assets, so that bundle has to depend on the one
  // being packed. Further dependencies are followed from there in `WriteAll`.
  auto& dependencies = bundles_[bundle].dependencies;
  if (std::find(dependencies.begin(), dependencies.end(), bundle_) == dependencies.end())
    dependencies.push_back(bundle_);
}

// Gives the scripts their words. Those that are called only for their effect end in `, Value()`,
// which gives the script an empty result.
void Packer::DefineWords() {
  auto define = [&](const char* name, std::function<Value(Arguments)> call) {
    script_.Set(name, Function::Of(std::move(call)));
  };
  define("isComponent", [](Arguments a) {
    const TypeInfo* type = FindType(a[0].ToText());
    return Value(type && type->create && type->IsA(TypeOf<Component>()));
  });
  // An unknown type and one without constants both give none, not an empty table.
  define("constantsOf", [](Arguments a) {
    const TypeInfo* type = FindType(a[0].ToText());
    if (!type || type->constants.empty()) return Value();
    auto constants = std::make_shared<Map>();
    for (auto& [name, value] : type->constants) constants->Set(name, value);
    return Value(std::move(constants));
  });
  define("localReference", [](Arguments a) { return ValueTraits<LocalReference>::To({a[0].ToText()}); });
  // Completes the bundle of a reference: left out, it is the one being packed, and "ui/icons"
  // becomes "ui/icons.ab". Whether the asset exists is not asked until `CheckAll`, so a source may
  // refer to what is packed later. `WriteAll` makes dependencies of the recorded references.
  define("assetReference", [this](Arguments a) {
    AssetReference reference = AssetReference::Parse(a[0].ToText());
    if (reference.name.empty()) throw std::runtime_error("an asset is written bundle:name, not " + a[0].ToText());
    if (reference.bundle.empty()) reference.bundle = bundle_;
    if (!resource::FileManager::IsAssetBundle(reference.bundle)) reference.bundle += ".ab";
    references_.push_back({reference, a[1].ToText(), bundle_});
    return ValueTraits<AssetReference>::To(reference);
  });
  define("setTable", [this](Arguments a) { return tables_->Set(a[0], a[1]), Value(); });
  define("addTemplate",
         [this](Arguments a) { return AddTemplate(a[0], a[1].ToText(), bundle_, a[0]["name"].ToText()), Value(); });
  define("addFile", [this](Arguments a) { return files_[a[0].ToText()] = a[1].ToText(), Value(); });
  // A second film of the same name replaces the first. Its bytes are fetched in `Run`, just before
  // they are written.
  define("addFilm", [this](Arguments a) {
    return films_.insert_or_assign("video/" + a[0].ToText() + ".mp4", MakeFilm(a[1], *this)), Value();
  });
  define("addPrefab", [this](Arguments a) { return AddPrefab(a[0].ToText(), a[1]), Value(); });
  // Takes the word, the name, the body and the place in the source. The word has to be one from
  // `assetWords`. What the maker throws becomes a fault with that place, and the script runs on to
  // the next asset.
  define("addAsset", [this](Arguments a) {
    std::string word = a[0].ToText();
    auto maker = std::find_if(Makers().begin(), Makers().end(), [&](const Maker& known) { return known.word == word; });
    asset_ = a[1].ToText();
    try {
      Add(bundle_, asset_, maker->kind, maker->make(a[2], *this));
      // `Add` has just put the item at the end, so the last index is its place.
      if (lastStep_.valid()) unfinished_[{bundle_, bundles_[bundle_].items.size() - 1}] = std::move(lastStep_);
    } catch (const std::exception& problem) {
      Fault(a[3].ToText() + ": " + problem.what());
    }
    return Value();
  });
  std::vector<Value> words;
  for (const Maker& maker : Makers()) words.push_back(maker.word);
  auto list = std::make_shared<Map>();
  // Lua lists count from 1.
  for (size_t i = 0; i < words.size(); ++i) list->entries.emplace_back(static_cast<int>(i + 1), words[i]);
  script_.Set("assetWords", Value(list));
  DefineCourseWords();
  // Runs after all words are set, so it can build on them.
  script_.RunFile(VOCABULARY);
}

Value Packer::RunSource(const std::string& relativePath) {
  // The chunk's name is the path in the project, so that error messages name a file that can be opened.
  auto source = files::ReadText(content_ + "/" + relativePath);
  if (!source) throw std::runtime_error("no source " + relativePath);
  // Lua takes a chunk name that begins with "@" as the name of a file and shows it so in messages.
  return script_.Run(*source, "@content/" + relativePath);
}

// Packs all Lua files of a folder into one bundle. Files at the top level define what all folders may use.
void Packer::PackFolder(const std::string& folder, const std::string& bundle) {
  // Has to be set before a source runs, because the words that add or refer to assets read it.
  bundle_ = bundle;
  for (const std::string& file : FilesBelow(content_ + "/" + folder)) {
    // Files in subfolders are skipped here, as `PackBundles` makes a bundle of each such folder:
    // bundles/ui/a.lua goes into "ui.ab", bundles/ui/icons/b.lua into "ui/icons.ab".
    if (!file.ends_with(".lua") || !FolderOf(file).empty()) continue;
    try {
      RunSource(folder + "/" + file);
    } catch (const std::exception& problem) {
      Fault(problem.what());
    }
  }
}

void Packer::PackBundles() {
  for (const std::string root : {"bundles/", "downloads/"}) {
    // A set names a folder once, however many files it has, and in alphabetical order. With
    // `Find`, a folder can therefore reach assets of earlier folders, but not of later ones.
    std::set<std::string> folders;
    for (const std::string& file : FilesBelow(content_ + "/" + root))
      if (file.ends_with(".lua") && !FolderOf(file).empty()) folders.insert(FolderOf(file));
    for (const std::string& folder : folders) {
      std::string bundle = resource::FileManager::IsAssetBundle(folder) ? folder : folder + ".ab";
      // Remembered because `WriteAll` leaves these out of the manifest and the checksums.
      if (root == "downloads/") downloads_.insert(bundle);
      PackFolder(root + folder, bundle);
      if (faults_ > 0) return;  // what comes later may refer to it, and would only repeat them
    }
  }
  PackFolder("scenes", kBuiltin);
}

// scripts/logics/Game.lua becomes "Game.lua.bytes" in "lua/lua_logics.ab"; a file at the top goes into "lua/lua.ab".
void Packer::PackScripts() {
  for (const std::string& file : FilesBelow(content_ + "/scripts")) {
    std::string folder = FolderOf(file), bundle = "lua/lua";
    // The folder "UI/Main" gives "lua/lua_ui_main".
    for (char c : folder.empty() ? "" : "_" + folder) bundle += c == '/' ? '_' : static_cast<char>(std::tolower(c));
    std::string name = folder.empty() ? file : file.substr(folder.size() + 1);
    Bytes source = *files::Read(content_ + "/scripts/" + file);
    try {
      // Wrapped in a function, the script is compiled but not run, which is enough to find errors
      // of syntax. The wrapper opens on the script's first line, so line numbers in messages stay
      // right, and the line break before `end` keeps a closing comment from swallowing it.
      script_.Run("return function() " + std::string(AsText(source)) + "\nend", "@content/scripts/" + file);
    } catch (const std::exception& problem) {
      Fault(problem.what());
    }
    Add(bundle + ".ab", name + ".bytes", "text", std::move(source));
  }
}

// Packs texts that the program reads by their path without ending.
void Packer::PackTables() {
  // The sources fill `tables_` by calling `setTable`, so all of them have to run before the tables
  // are packed.
  for (const std::string& file : FilesBelow(content_ + "/tables")) {
    try {
      RunSource("tables/" + file);
    } catch (const std::exception& problem) {
      Fault(problem.what());
    }
  }
  Add(kBuiltin, "Config/rz_config", "text",
      config::PackTables(tables_, [this](const std::string& fault) { Fault("content/tables: " + fault); }));
  std::vector<std::pair<std::string, std::string>> languages;
  // A language file that cannot be read counts as an empty text.
  for (const std::string file : {"/texts/cn.txt", "/texts/en.txt", "/texts/tw.txt"})
    languages.emplace_back("content" + file, files::ReadText(content_ + file).value_or(""));
  // Collects the ids that templates and table rows use. The bundles must be packed before, or
  // `templates_` would lack their texts.
  std::set<std::string> shown;
  for (const Checked& checked : templates_) FindTexts(checked.data, shown);
  for (auto& [name, table] : tables_->entries)
    for (int i = 0; i < table.Count(); ++i)
      for (const char* field : {"_info", "sectionInfo", "describe"})  // with which text a row says what it is
        if (Value id = table[i][field]; !id.IsNone()) shown.insert(id.ToText());
  Add(kBuiltin, "Config/language", "text",
      config::PackLanguages(languages, shown, [this](const std::string& fault) { Fault(fault); }));
}

// Packs what is made from a course's text: level data, track-base file and others.
void Packer::PackTracks() {
  for (const std::string& file : FilesBelow(content_ + "/tracks")) {
    if (!file.ends_with(".track")) continue;
    try {
      std::string name = WithoutEnding(file);
      const auto& compiled = Course(name);
      auto pack = [&](const std::string& level, const sim::Track& track) {
        Add(kBuiltin, "Levels/" + level, "text", track.Write());
        files_["scenebase/" + level + ".xml"] = compiled.TrackBase();
      };
      pack(name, compiled.track);
      // A course with puddles becomes two levels: hill.track gives "Levels/hill" and
      // "Levels/hill_rain". The second has the track for rain, but the same track base.
      if (!compiled.puddles.empty()) pack(name + "_rain", compiled.InTheRain());
    } catch (const std::exception& problem) {
      Fault(problem.what());
    }
  }
}

// Comes last, because films show assets that are packed already.
void Packer::PackFilms() {
  for (const std::string& file : FilesBelow(content_ + "/films")) {
    try {
      RunSource("films/" + file);
    } catch (const std::exception& problem) {
      Fault(problem.what());
    }
  }
}

void Packer::PackResources() {
  // The ending is dropped and the kind is always "text", so two files that differ only in their
  // ending are reported by `Add` as existing twice.
  for (const std::string& file : FilesBelow(content_ + "/resources"))
    Add(kBuiltin, WithoutEnding(file), "text", *files::Read(content_ + "/resources/" + file));
}

void Packer::WriteAll() {
  // Turns references between bundles into dependencies, each named once. This comes before the
  // loop below, which writes them into the bundles.
  for (const Reference& reference : references_) {
    if (reference.asset.bundle == reference.from) continue;
    auto& dependencies = bundles_[reference.from].dependencies;
    if (std::find(dependencies.begin(), dependencies.end(), reference.asset.bundle) == dependencies.end())
      dependencies.push_back(reference.asset.bundle);
  }
  BundleManifest manifest;
  nlohmann::json checksums = nlohmann::json::object();
  for (auto& [name, bundle] : bundles_) {
    std::sort(bundle.dependencies.begin(), bundle.dependencies.end());
    if (name == kBuiltin) continue;  // written last, because it holds the checksums of the others
    Bytes bytes = bundle.Write();
    Write(name, bytes);
    // Downloads are written like the others, but get no entry in the manifest or the checksums.
    if (downloads_.contains(name)) continue;
    manifest.bundles[name].hash = Md5Hex(bytes);
    checksums[name] = Crc32(bytes);
    // Adds indirect dependencies too.
    std::vector<std::string> open = bundle.dependencies;
    auto& all = manifest.bundles[name].dependencies;
    // `open` grows while it is walked, hence the index. Skipping the bundle itself and those
    // already listed ends circles: if a needs b, b needs c and c needs a, then a gets b and c.
    for (size_t i = 0; i < open.size(); ++i) {
      if (open[i] == name || std::find(all.begin(), all.end(), open[i]) != all.end()) continue;
      all.push_back(open[i]);
      auto found = bundles_.find(open[i]);
      if (found != bundles_.end())
        open.insert(open.end(), found->second.dependencies.begin(), found->second.dependencies.end());
    }
  }
  BundleWriter list;
  std::string text = manifest.ToText();
  list.items.push_back({"AssetBundleManifest", "manifest", Bytes(text.begin(), text.end())});
  Write("StreamingAssets", list.Write());
  // Updates bring theirs as a file.
  std::string sums = checksums.dump(1);
  Write("assetbundle_crc.txt", AsBytes(sums));
  // Must come before the next line, which writes this bundle. For the same reason its own checksum
  // cannot be among them.
  Add(kBuiltin, "assetbundle_crc", "text", Bytes(sums.begin(), sums.end()));
  Write(kBuiltin, bundles_[kBuiltin].Write());
  WriteLists();
}

// Also notes size and checksums under the name, from which `WriteLists` makes its lists. What is
// written past this method does not appear there.
void Packer::Write(const std::string& name, std::span<const uint8_t> bytes) {
  if (!files::Write(output_ + "/" + name, bytes)) ++faults_;  // which says why
  written_[name] = {bytes.size(), Crc32(bytes), Md5Hex(bytes)};
}

// Writes the lists of downloads: one for loading single files, one for keeping a copy of the folder.
void Packer::WriteLists() {
  std::string list;
  for (auto& [name, file] : written_) {
    // The version follows from the content, so it is the same wherever the content is packed.
    int version = std::max(1, static_cast<int>(file.crc & 0x7fffffff));
    list += resource::FileListUtils::FormatLine(name, version, static_cast<int>(file.size), file.crc);
  }
  // Goes through `Write`, so this list is itself among the files of the second one below.
  // files.txt is written directly and stands in neither.
  Write(resource::FileList::GetFilename(1), AsBytes(list));
  std::string sums;
  for (auto& [name, file] : written_) sums += name + "|" + file.md5 + "\n";
  if (!files::Write(output_ + "/files.txt", sums)) ++faults_;
}

// Compares only bundle and name, so an asset of another kind counts as well.
bool Packer::Has(const AssetReference& asset) const {
  auto found = bundles_.find(asset.bundle);
  return found != bundles_.end() &&
         std::ranges::any_of(found->second.items, [&](const auto& item) { return item.name == asset.name; });
}

// What one hears on the courses, and their lessons.
void Packer::CheckLooks() {
  for (auto& [course, look] : looks_) {
    // A course may leave out its music; only an event that is named has to exist.
    auto check = [&](const Value& event) {
      if (!event.IsNone() && !soundEvents_.contains(event.ToText()))
        Fault("content/tracks/" + course + ".lua: there is no sound " + event.ToText());
    };
    check(look["music"]);
    if (Value lesson = look["lesson"]; !lesson.IsNone() && !Has({"ui/tutorialprefab.ab", lesson.ToText()}))
      Fault("content/tracks/" + course + ".lua: there is no lesson " + lesson.ToText());
    for (int i = 0; i < look["sounds"].Count(); ++i) check(look["sounds"][i][0]);
  }
}

// Builds everything once, as the program will, because the program would wait silently for most missing names.
void Packer::CheckAll() {
  // Missing assets are reported first, and the method stops there, because building with them
  // would only bring further faults.
  for (const Reference& reference : references_)
    if (!Has(reference.asset)) Fault(reference.source + ": no asset " + reference.asset.ToText());
  CheckLooks();
  if (faults_ > 0) return;
  for (auto& [name, writer] : bundles_) {
    std::string error;
    // Opens each bundle from memory, as it would be written, under its own name. The templates and
    // assets below need them open.
    if (!Bundle::Open(writer.Write(), name, error)) Fault(error);
  }
  // Problems that are only reported to the console count as faults too. It has to be connected
  // before anything is built or loaded.
  Connection errors = console::OnMessage().Connect([this](const console::Message& message) {
    if (message.kind != MessageKind::Information) ++faults_;
  });
  for (const Checked& checked : templates_) {
    try {
      DestroyNow(BuildTemplate(checked.data, checked.where));
    } catch (const std::exception& problem) {
      Fault(problem.what());
    }
  }
  // The loaded assets are not used; loading is the test, and its messages are counted by the
  // connection above.
  for (Bundle* bundle : Bundle::All())
    for (const std::string& name : bundle->Names(TypeOf<Asset>())) bundle->Load<Asset>(name);
}

bool Packer::Run() {
  try {
    DefineWords();
    // Files at the top define what the other sources use, so a fault in one of them or in the
    // vocabulary ends the run at once.
    for (const std::string& file : FilesBelow(content_))
      if (FolderOf(file).empty() && file.ends_with(".lua")) RunSource(file);
  } catch (const std::exception& problem) {
    Fault(problem.what());
    return false;
  }
  PackBundles();
  if (faults_ > 0) return false;
  PackScripts();
  PackResources();
  PackTables();
  PackTracks();
  // Films may show assets, and the checks write whole bundles, so both need the finished bytes.
  FinishItems();
  PackFilms();
  CheckAll();
  if (faults_ > 0) return false;
  // Loose files and films come before `WriteAll`, because its lists hold only what has been
  // written by then.
  for (auto& [name, text] : files_) Write(name, AsBytes(text));
  for (auto& [name, film] : films_) Write(name, film.get());
  WriteAll();
  if (faults_ > 0) return false;
  // Names each bundle with its number of items, for example "ui.ab 12", and is written only after
  // all else went without a fault.
  std::string list;
  for (auto& [name, bundle] : bundles_) list += name + " " + std::to_string(bundle.items.size()) + "\n";
  return files::Write(output_ + "/packed.txt", list);
}

}  // namespace pack
