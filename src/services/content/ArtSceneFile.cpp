/*
 * Turns the XML text of a scene into an ArtSceneFile. Read parses the text, then Reader walks the
 * tree and passes each known element to its function in kElements, which converts the attributes
 * through Element and adds the result to the scene. Conversion faults are thrown without a place,
 * and Reader puts file and line in front. Uses of lightmaps are checked only after the walk, when
 * the number of lightmaps is known.
 */
#include "content/ArtSceneFile.h"

#include <algorithm>
#include <pugixml.hpp>
#include <stdexcept>

#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Files.h"

using namespace engine;

namespace resource {

namespace {

// One element of the file, with its attributes converted.
struct Element {
  pugi::xml_node node;

  // In pugixml an attribute is empty when it is absent; one that is present with the value ""
  // still counts.
  bool Has(const char* name) const { return !node.attribute(name).empty(); }
  std::string Text(const char* name) const { return node.attribute(name).value(); }
  int Int(const char* name) const {
    // Unlike Number, this has no default: a missing attribute reaches the parser as empty text.
    auto number = StringUtils::ParseInt(Text(name));
    if (!number) throw std::invalid_argument(std::string(name) + "=\"" + Text(name) + "\" is no whole number");
    return *number;
  }
  float Number(const char* name) const {
    if (!Has(name)) return 0;
    auto number = StringUtils::ParseDouble(Text(name));
    if (!number) throw std::invalid_argument(std::string(name) + "=\"" + Text(name) + "\" is no number");
    return static_cast<float>(*number);
  }
  std::optional<bool> Switch(const char* name) const {
    if (!Has(name)) return {};
    // Only "0" means off. Any other text, even "false", means on.
    return Text(name) != "0";
  }
  std::string FileName(const char* name) const {
    std::string text = Text(name);
    // An empty name passes, as it stands for no file.
    if (!text.empty() && !files::IsPlainRelative(text))
      throw std::invalid_argument(std::string(name) + "=\"" + text + "\" leads out of its folder");
    return text;
  }
};

void ReadObject(const Element& e, ArtSceneFile& scene) {
  // A skipped element takes no index, so later objects move up by one.
  if (!e.Has("prefab") && !e.Has("name")) return;
  GoInfo object{e.Text("name"),
                e.FileName("prefab"),
                DataParse::GetVector3(e.Text("pos")),
                DataParse::GetQuaternion(e.Text("rot")),
                DataParse::GetVector3(e.Text("scale"), kOne),
                e.Switch("mr_enabled"),
                e.Switch("mc_enabled"),
                e.Text("group"),
                {}};
  // Either attribute makes the object a camera, and the missing one becomes 0.
  if (e.Has("fov") || e.Has("size")) object.camera_info = {e.Number("fov"), e.Number("size")};
  if (object.camera_info && e.Has("width") && e.Has("height")) {
    // The first small map wins. Its object number is the size of the list before this object is
    // added below: for the third object it is 2.
    if (scene.smallMap)
      Log::LogError("AddSmallMap error!");
    else
      scene.smallMap = {scene.objects.size(), e.Int("width"), e.Int("height")};
  }
  scene.objects.push_back(std::move(object));
}

void ReadLightmap(const Element& e, ArtSceneFile& scene) {
  int index = e.Int("index");
  // An entry without any picture is left out and does not count as a lightmap when uses are
  // checked.
  if (e.Has("near") || e.Has("far")) scene.lightmaps.push_back({index, e.FileName("near"), e.FileName("far")});
}

void ReadLightmapUse(const Element& e, ArtSceneFile& scene) {
  // A repeated key replaces the earlier entry.
  scene.lightmapUses[e.Text("key")] = {e.Int("index"), DataParse::GetVector4(e.Text("offset"))};
}

void ReadSettings(const Element& e, ArtSceneFile& scene) {
  // A second element replaces all settings of the first. The fog mode is converted even when fog
  // is off, so a bad value still throws.
  scene.settings = {DataParse::GetBool(e.Text("fog")),
                    e.Int("fogMode"),
                    DataParse::GetColor(e.Text("fogColor")),
                    e.Number("fogDensity"),
                    e.Number("fogStartDistance"),
                    e.Number("fogEndDistance"),
                    DataParse::GetColor(e.Text("ambientLight"))};
}

constexpr std::pair<const char*, void (*)(const Element&, ArtSceneFile&)> kElements[] = {
    {"go", &ReadObject}, {"lightmap", &ReadLightmap}, {"lm_attrib", &ReadLightmapUse}, {"rs", &ReadSettings}};

// Visits elements at any depth, in the order of the file.
struct Reader : pugi::xml_tree_walker {
  ArtSceneFile& scene;
  // Held by reference, so the function must outlive the reader. Read keeps it in a named variable
  // for that reason.
  const std::function<std::string(const pugi::xml_node&)>& where;
  bool inside = false;

  Reader(ArtSceneFile& into, const std::function<std::string(const pugi::xml_node&)>& say) : scene(into), where(say) {}
  bool for_each(pugi::xml_node& node) override {
    std::string_view kind = node.name();
    // The flag is never reset: known elements before the first "scene" are ignored, and all that
    // follow it are read.
    if (!inside && kind == "scene") {
      inside = true;
      scene.name = node.attribute("name").value();
    }
    for (auto& [name, read] : kElements) {
      if (!inside || kind != name) continue;
      try {
        read({node}, scene);
      } catch (const std::exception& problem) {
        throw std::runtime_error(where(node) + problem.what());
      }
    }
    return true;
  }
};

}  // namespace

ArtSceneFile ArtSceneFile::Read(std::string_view text, const std::string& file) {
  auto lineAt = [&](ptrdiff_t offset) {
    auto end = text.begin() + std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(text.size()));
    return file + ":" + std::to_string(1 + std::count(text.begin(), end, '\n')) + ": ";
  };
  pugi::xml_document document;
  auto result = document.load_buffer(text.data(), text.size());
  if (!result) throw std::runtime_error(lineAt(result.offset) + result.description());
  ArtSceneFile scene;
  std::function<std::string(const pugi::xml_node&)> where = [&](const pugi::xml_node& node) {
    return lineAt(node.offset_debug());
  };
  Reader reader(scene, where);
  document.traverse(reader);
  std::erase_if(scene.lightmapUses, [&](const auto& use) {
    const int index = use.second.index;
    // With two lightmaps, 0 and 1 are valid, while 2 and negative numbers are dropped.
    const bool isThere = index >= 0 && index < static_cast<int>(scene.lightmaps.size());
    if (!isThere) Log::LogError("{0}: there is no lightmap {1} for {2}", file, index, use.first);
    return !isThere;  // it would show another scene's
  });
  return scene;
}

}  // namespace resource
