// Turns the sources of the sample content into the files that the program reads.
#pragma once

#include <functional>
#include <future>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/Bundle.h"
#include "engine/TemplateData.h"
#include "engine/Texture.h"
#include "pack/TrackCompiler.h"
#include "scripting/ScriptState.h"

namespace pack {

class Packer;

// A word of the vocabulary that makes one kind of asset: `Picture "star" {...}` calls the maker named "Picture" with
// the table. It throws with the reason when the table is wrong.
struct Maker {
  std::string word;
  std::string kind;  // as the bundle's index names it
  std::function<engine::Bytes(const engine::Value& body, Packer& packer)> make;
};
std::vector<Maker>& Makers();
// Define a static variable of this type in the maker's file.
struct RegisterMaker {
  explicit RegisterMaker(Maker maker) { Makers().push_back(std::move(maker)); }
};

// The named members of a table in a stable order; empty when it is no table.
std::vector<std::pair<std::string, engine::Value>> SortedMembers(const engine::Value& table);
// Throws for an unknown key, because it is most likely a typing mistake; `what` says what has none of that name.
void CheckKeys(const engine::Value& table, const char* what, std::initializer_list<std::string_view> known);
// Reads "#rrggbb"; a colour is returned as it is.
engine::Color ColorOf(const engine::Value& value, engine::Color otherwise = {1, 1, 1, 1});

// Number of meshes that a course is divided into; see PackCourses.cpp.
constexpr int kCourseTiles = 12;

// Converts an object and its children, as the vocabulary has made them.
engine::TemplateData ReadNode(const engine::Value& node, int inheritedLayer = 0);

class Packer {
 public:
  Packer(std::string content, std::string output) : content_(std::move(content)), output_(std::move(output)) {}
  // False when there was any fault. Each fault is printed with its place.
  bool Run();

  // Functions for makers and for packing single kinds.
  const sim::CompiledTrack& Course(const std::string& name);
  // The table with a course's look; see CoursePlan.h.
  engine::Value Look(const std::string& course);
  // Height of the land beside a course; none on its road.
  std::optional<float> GroundAt(const std::string& course, float x, float z);
  // The area that the picture of a course's lamps covers, as SceneLight expects it.
  engine::Vector4 LampsArea(const std::string& course);
  engine::Vector4 CoverArea(const std::string& course);
  void Add(const std::string& bundle, const std::string& name, const std::string& kind, engine::Bytes bytes);
  // For makers whose last step is slow and needs no other data: it runs in the background. Return the result of this
  // call in place of the bytes.
  engine::Bytes Later(std::function<engine::Bytes()> lastStep);
  // An asset that is packed already; throws when it is not there.
  const engine::Bytes& Find(const engine::AssetReference& asset, const std::string& kind);
  // The same for a texture.
  const engine::Texture& FindPicture(const engine::AssetReference& asset);
  // Of a sound bank; courses may name no other sounds.
  void AddSoundEvent(const std::string& name) { soundEvents_.insert(name); }
  // The bundle of the asset that is being made.
  const std::string& CurrentBundle() const { return bundle_; }
  const std::string& AssetName() const { return asset_; }
  // Runs a source and returns what it returns.
  engine::Value RunSource(const std::string& relativePath);
  void Fault(const std::string& text);

 private:
  struct Reference {
    engine::AssetReference asset;
    std::string source, from;
  };
  struct Checked {
    engine::TemplateData data;
    std::string where;
  };
  void DefineWords();
  void DefineCourseWords();
  void AddTemplate(const engine::Value& node, const std::string& kind, const std::string& bundle,
                   const std::string& name);
  void AddPrefab(const std::string& path, const engine::Value& node);
  void PackFolder(const std::string& folder, const std::string& bundle);
  void PackBundles();
  void PackScripts();
  void PackResources();
  void PackTables();
  void PackTracks();
  void PackFilms();
  void FinishItems();
  void WriteAll();
  void Write(const std::string& name, std::span<const uint8_t> bytes);
  void WriteLists();
  void CheckAll();
  void CheckLooks();
  bool Has(const engine::AssetReference& asset) const;

  std::string content_, output_;
  scripting::ScriptState script_;
  std::string bundle_;  // that the source being run belongs to
  std::string asset_;
  std::map<std::string, engine::BundleWriter> bundles_;
  std::future<engine::Bytes> lastStep_;                                              // of the asset that is being made
  std::map<std::pair<std::string, size_t>, std::future<engine::Bytes>> unfinished_;  // by bundle and place in it
  std::map<std::string, std::shared_ptr<engine::Texture>> pictures_;                 // that FindPicture has read
  // By path below the output, where nothing is written before all is known to be good.
  std::map<std::string, std::string> files_;
  std::map<std::string, std::future<engine::Bytes>> films_;
  std::set<std::string> downloads_;  // bundles that the file list knows and the manifest does not
  std::map<std::string, sim::CompiledTrack> courses_;
  std::map<std::string, engine::Value> looks_;
  std::set<std::string> soundEvents_;
  std::vector<Reference> references_;
  std::vector<Checked> templates_;
  struct Written {
    size_t size;
    uint32_t crc;
    std::string md5;
  };
  std::map<std::string, Written> written_;  // by path below the output
  std::shared_ptr<engine::Map> tables_ = std::make_shared<engine::Map>();
  int faults_ = 0;
};

}  // namespace pack
