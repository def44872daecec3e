// An object template whose materials, models, clips and sounds may be in files of their own. Its text "deps" lists
// them, one "object.kind=file" a line.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "content/BaseBundle.h"
#include "core/StringUtils.h"

namespace engine {
class Animator;
class Clip;
class SoundBankUser;
}  // namespace engine

namespace resource {

class PrefabBundle : public BaseBundle {
 public:
  static constexpr char kKind[] = "PrefabBundle";
  static inline uint32_t clear_mask = 0;  // objects on these layers are removed from every template

  PrefabBundle(const std::string& config, bool is_fastest) : BaseBundle(config, is_fastest, true) {}
  const char* Kind() const override { return kKind; }

  // "go_123" for the number 123; names are returned as they are.
  static std::string GetResName(const std::string& res_id);
  // Creates a bundle that is in no cache.
  static std::shared_ptr<PrefabBundle> Create(const std::string& res_id, bool is_fastest) {
    return Make<PrefabBundle>(GetResName(res_id), is_fastest);
  }

  // Gives the animator a controller of its own, with the clip as its first state. Does nothing without an animator.
  static void SetClip(engine::Animator* animation, engine::Clip* clip);
  // A sound is a bank that has an event with the bank's name.
  static void SetSound(engine::SoundBankUser* source, engine::Asset* clip, bool play);
  // Waits for one more file, under the name that a line of "deps" gives it.
  void AddDependItem(const std::string& key, const std::string& value);

 protected:
  engine::Routine CollectSubItems() override;
  engine::Object* OnBuild() override;
  virtual void ParseDepends();

  std::shared_ptr<DownloadItem> _item;
  StringDict _deps;

 private:
  void BuildDepends(engine::SceneObject& copy) const;
  void BuildDepend(const std::string& key, const std::string& value,
                   const std::vector<engine::Ref<engine::Object>>& objs) const;

  std::map<std::string, std::shared_ptr<DownloadItem>> _dep_items;
  std::string _dep_str;
};

}  // namespace resource
