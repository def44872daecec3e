// Bundles with a single asset: a clip, a sound, or any other.
#pragma once

#include <set>

#include "content/BaseBundle.h"
#include "engine/Clip.h"

namespace resource {

class SingleBundle : public BaseBundle {
 public:
  static constexpr char kKind[] = "SingleBundle";
  SingleBundle(const std::string& config, bool is_fastest) : BaseBundle(config, is_fastest, false) {}
  const char* Kind() const override { return kKind; }

 protected:
  bool CollectAllItems() override { return item = AddDownload(Config()), true; }
  engine::Object* OnBuild() override { return item ? item->MainObj() : nullptr; }

  std::shared_ptr<DownloadItem> item;
};

class AudioBundle : public SingleBundle {
 public:
  static constexpr char kKind[] = "AudioBundle";
  using SingleBundle::SingleBundle;
  const char* Kind() const override { return kKind; }

  static std::string GetResName(int id) { return "ac_" + std::to_string(id); }
  // A bank of sounds.
  engine::Asset* Clip() { return dynamic_cast<engine::Asset*>(Build()); }
  std::string GetRelPathname() const { return item ? item->RelPathname() : ""; }
};

class AnimClipBundle : public BaseBundle {
 public:
  static constexpr char kKind[] = "AnimClipBundle";
  AnimClipBundle(const std::string& config, bool is_fastest) : BaseBundle(config, is_fastest, false) {}
  const char* Kind() const override { return kKind; }

  // While the clip plays, it calls this operation on the components beside its animator. Adding a name again has no
  // effect.
  void AddEvent(const std::string& name, float time);

 protected:
  bool CollectAllItems() override;
  engine::Object* OnBuild() override;

 private:
  std::shared_ptr<DownloadItem> item;
  std::set<std::string> _events;
};

}  // namespace resource
