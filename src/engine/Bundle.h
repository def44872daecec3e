// Bundles: ZIP files ending ".ab" that hold assets and an index of their names, kinds and the bundles they need.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Types.h"

struct zip;

namespace engine {

// A text or any other bytes.
class TextAsset : public Asset {
 public:
  std::string text;

 protected:
  size_t ContentSize() const override { return text.size(); }
};

// Names an asset of any bundle: "ui/common.ab:star". In content it stands where the asset itself is wanted.
struct AssetReference {
  std::string bundle, name;
  // Empty parts when there is no colon.
  static AssetReference Parse(std::string_view text);
  std::string ToText() const { return bundle + ":" + name; }
};

class Bundle : public Asset {
 public:
  // Gives none, with the reason in `error`, when the bytes are no complete bundle.
  static Bundle* Open(Bytes bytes, std::string_view name, std::string& error);
  // The open bundle of this name.
  static Bundle* Find(std::string_view name);
  static std::vector<Bundle*> All();

  // Names must match exactly. The first call makes the asset; for a missing one it gives none and writes an error line.
  Object* Load(std::string_view name, const TypeInfo& kind);
  template <class T>
  T* Load(std::string_view name) {
    return dynamic_cast<T*>(Load(name, TypeOf<T>()));
  }
  // Like Load, but silent when there is no such asset.
  template <class T>
  T* TryLoad(std::string_view name) {
    return Has(name, TypeOf<T>()) ? Load<T>(name) : nullptr;
  }
  bool Has(std::string_view name, const TypeInfo& kind) const;
  template <class T>
  std::vector<T*> LoadAll() {
    std::vector<T*> found;
    for (const std::string& asset : Names(TypeOf<T>()))
      if (T* made = Load<T>(asset)) found.push_back(made);  // damaged assets are left out
    return found;
  }
  // In the order of the index.
  std::vector<std::string> Names() const;
  std::vector<std::string> Names(const TypeInfo& kind) const;

  // For a bundle that was read from this file: its assets are read again when wanted, and take no memory before.
  void LeaveIn(const std::string& path);
  // Ends the textures, meshes and scenes that nobody holds any more and that can be read again.
  void EndUnused();
  // Closes the bundle. Its assets end with it, or live on until UnloadUnusedAssets finds that nobody holds them.
  void Unload(bool withAssets);

 protected:
  ~Bundle() override;
  size_t ContentSize() const override;

 private:
  struct Entry {
    std::string name, kind, file;
    Bytes bytes;  // none while they are left in the archive
    Ref<Object> loaded;
    bool making = false;
  };
  const Entry* FindEntry(std::string_view name, const TypeInfo& kind) const;

  std::vector<Entry> entries_;
  std::shared_ptr<zip> archive_;
};

// How one kind of asset is made from its bytes. The name is the one in a bundle's index.
struct AssetKind {
  std::string name;
  const TypeInfo* type = nullptr;
  // Throws with the reason when the bytes are damaged.
  std::function<Object*(std::span<const uint8_t> bytes, const Bundle& bundle, const std::string& name)> make;
};
void RegisterAssetKind(AssetKind kind);
const AssetKind* FindAssetKind(std::string_view name);
void RegisterBasicAssetKinds();  // text, template, scene

// The asset a reference names, out of an open bundle; none and an error line when it is not there.
Object* ResolveAsset(const AssetReference& reference, const TypeInfo& kind);

// Ends the assets of closed bundles that nobody holds any more, and such textures, meshes and scenes of open ones
// that can be read again.
// However often it is called, it runs once, in the next frame.
void UnloadUnusedAssets();
// UnloadUnusedAssets will end this asset too, when nobody holds it. For assets that were not made by a bundle.
void EndWhenUnused(Asset& asset);

// A bundle as the packer writes it.
struct BundleWriter {
  struct Item {
    std::string name, kind;
    Bytes bytes;
  };
  std::vector<Item> items;
  std::vector<std::string> dependencies;
  Bytes Write() const;
};

// Lists every bundle; written as the asset "AssetBundleManifest" of the manifest bundle.
class BundleManifest : public Asset {
 public:
  struct Entry {
    std::string hash;                       // 128 bits in hexadecimal
    std::vector<std::string> dependencies;  // all of them, also indirect ones
  };
  std::map<std::string, Entry, std::less<>> bundles;

  std::vector<std::string> GetAllAssetBundles() const;
  const std::vector<std::string>& GetAllDependencies(std::string_view bundle) const;
  std::string GetAssetBundleHash(std::string_view bundle) const;

  std::string ToText() const;
  static BundleManifest* FromText(std::string_view text);
};

}  // namespace engine
