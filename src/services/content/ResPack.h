// Several loads that a screen or a scene needs together.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/PrefabBundle.h"
#include "content/SceneBundle.h"

class ResPack {
 public:
  explicit ResPack(bool is_fastest) : _is_fastest(is_fastest) {}
  virtual ~ResPack() = default;

  // Adding a name again has no effect. Names of templates begin with "go_".
  void AddItems(const std::vector<std::string>& names);
  void AddPrefab(const std::string& name);
  void AddSingle(const std::string& name);
  void AddAudio(int sound_id);

  std::shared_ptr<resource::DownloadItem> GetItem(const std::string& name) const;
  const std::vector<std::string>& GetNames() const { return _names; }
  bool IsDone() { return _is_done || CheckDone(); }
  bool CheckDone();
  void CollectResUse(resource::ResUseInfo& info) const;

 protected:
  // Called once, when everything is loaded.
  virtual void OnLoaded() {}

  std::vector<std::shared_ptr<resource::DownloadItem>> _items;

 private:
  bool AddName(const std::string& name);

  bool _is_fastest, _is_done = false;
  std::vector<std::shared_ptr<resource::PrefabBundle>> _prefab_bundles;
  std::vector<std::string> _names;
};

enum class GamePrefabType { NoCache, SimpleEffect, TmpAppear, Attachment };

struct SceneBase {
  int id = 0, is_local_ai = 0, is_client_calc = 0;
};

// Progress of loading one scene: its objects, and what its owner loads besides.
class SceneResPack : public resource::IProgress {
 public:
  static constexpr int INIT_ANIMAT_COUNT = 1, INIT_PREFAB_COUNT = 1;
  struct PrefabInfo {
    GamePrefabType type = GamePrefabType::NoCache;
    std::string res_id;
  };
  // What is to be loaded. The owner fills it before LoadAll, and counts in `loaded` what has arrived.
  struct Wanted {
    int scene_id = 0;
    SceneBase scene_base;
    std::shared_ptr<resource::SceneBundle> scene_bundle;
    std::vector<int> anim_res_ids;
    std::vector<GamePrefabType> prefab_infos;
    std::vector<std::string> ac_list;  // clips
    std::vector<int> au_list;          // sounds
    std::vector<std::shared_ptr<resource::BaseBundle>> loaded_bundles;
    int loaded = 0;
  } wanted;

  bool IsDone() const { return _load_state == Done; }
  bool IsStart() const { return _load_state > Starting; }
  void SetLoadingOpt(bool is_create, bool is_fastest) { _create_go = is_create, _is_fastest = is_fastest; }
  engine::Routine LoadAll();
  float GetLoaded() const override;
  float GetTotal() const override;
  void CollectResUse(resource::ResUseInfo& info) const;
  void AddToCache(GamePrefabType type, const std::string& res_name, engine::Object* object) {}

  // These write one entry of the log in several pieces.
  void TraceStart() { _sb.clear(); }
  template <class... Args>
  void Trace(std::string_view fmt, const Args&... args) {
    _sb += Format(fmt, args...);
  }
  void TraceEnd() const;

 private:
  enum { Created, Starting, Loading, Done } _load_state = Created;
  int _res_total = 0;
  bool _is_fastest = false, _create_go = false;
  std::string _sb;
};
