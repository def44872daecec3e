// Small services over what loads: a call when it is done, and sums over lists.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Bundle.h"
#include "engine/SceneObject.h"

class ResPack;
namespace resource {
class BaseBundle;
class DownloadItem;
class PrefabBundle;
}  // namespace resource

struct DownloadHelper {
  using Bundle = std::shared_ptr<resource::BaseBundle>;
  using Item = std::shared_ptr<resource::DownloadItem>;
  using Items = std::vector<Item>;
  using Context = engine::Ref<engine::Object>;

  // These call at once for what is done already, and never when it is never done.
  static void WaitBundle(Bundle bundle, std::function<void(const Bundle& bundle, Context context)> callback,
                         Context context);
  static void WaitPack(std::shared_ptr<ResPack> pack, std::function<void()> callback);
  static void AddSingleWWW(const std::string& name, std::function<void(const Item& item, Context context)> callback,
                           Context context) {}

  // Built and shown below the parent, if that still exists when the bundle is done.
  static void DelayAddGameObject(engine::SceneObject* parent, Bundle bundle);
  static void DelayAddGameObject(engine::SceneObject* parent, const std::string& res_id);

  static bool IsAllDone(const Items& items);
  static bool IsAllDone(const std::vector<std::shared_ptr<resource::PrefabBundle>>& bundles);
  static float GetLoaded(const Items& items);
  static float GetTotal(const Items& items);
  static Item GetErrorItem(const Items& items);
  static bool HasError(const Items& items) { return GetErrorItem(items) != nullptr; }
  static Item FindItem(const Items& items, const std::string& name);
  static std::map<std::string, std::string> LoadAllTextAssets(engine::Bundle& bundle);
};
