// Helpers for things that load: callbacks at the end, and progress of several together.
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
  using WaitBundleCallback = std::function<void(const Bundle& bundle, Context context)>;
  using AddSingleWWWCallback = std::function<void(const Item& item, Context context)>;

  // Calls back when the bundle or file is done, at once if it is already. If it never finishes, there is no call.
  static void WaitBundle(Bundle bundle, WaitBundleCallback callback, Context context);
  static void WaitPack(std::shared_ptr<ResPack> pack, std::function<void()> callback);
  static void AddSingleWWW(const std::string& name, AddSingleWWWCallback callback, Context context) {}
  // The same for a file, as a routine for the game's scheduler.
  static engine::Routine AddSingleWWWLoop(Item item, AddSingleWWWCallback callback, Context context);

  // Builds the bundle's object when it is done, and shows it below the parent if that still exists.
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
