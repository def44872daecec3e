// A named thing that is built from files of the list, once all of them are loaded. Each subclass says which files it
// needs and how to build from them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/DownloadItem.h"
#include "core/Task.h"
#include "engine/SceneObject.h"

namespace resource {

class BaseBundle : public IProgress, public std::enable_shared_from_this<BaseBundle> {
 public:
  BaseBundle(std::string config, bool is_fastest, bool split_done)
      : _config(std::move(config)), _is_fastest(is_fastest), _split_done(split_done) {}
  BaseBundle(const BaseBundle&) = delete;
  ~BaseBundle() override { StopSubItems(); }

  // Create bundles with this function: it collects their files when the object is complete, which a constructor could
  // not do.
  template <class T>
  static std::shared_ptr<T> Make(const std::string& config, bool is_fastest) {
    auto bundle = std::make_shared<T>(config, is_fastest);
    bundle->Collect();
    return bundle;
  }

  bool NeedInitGo = true;  // the built object gets the bundle's name
  int state = 0;           // for use by the bundle's owner

  virtual const char* Kind() const = 0;
  const std::string& Config() const { return _config; }
  const std::string& Name() const { return _config; }
  bool IsDone();
  // None, with a line in the log, while something is missing.
  engine::Object* Build();

  std::shared_ptr<DownloadItem> ErrorItem() const;
  bool HasError() const { return ErrorItem() != nullptr; }
  // True when files were missing or no list was known. A new bundle of the same name may then succeed.
  virtual bool HasFailed() { return IsDone() && (_items.empty() || HasError()); }
  float GetLoaded() const override;
  float GetTotal() const override;
  virtual void CollectResUse(ResUseInfo& info) const;
  void StopSubItems();
  void Speedup() {}

  virtual std::string ToString() const;
  void Dump() const;
  std::string GetWhyNotDone() const;

 protected:
  // True when all items are known at once; otherwise CollectSubItems goes on as a task.
  virtual bool CollectAllItems() { return false; }
  virtual engine::Routine CollectSubItems() { co_return; }
  virtual void OnLoadDone() {}
  virtual engine::Object* OnBuild() = 0;

  // Adds a file to wait for; none while no list is installed.
  std::shared_ptr<DownloadItem> AddDownload(const std::string& name);
  void InitGO(engine::SceneObject* go, bool disable_cameras) const;
  // Keeps the files loaded as long as this object exists, even when the caches drop them.
  void KeepFor(engine::SceneObject& go);

 private:
  void Collect();

  std::string _config;
  bool _is_fastest, _split_done;
  std::vector<std::shared_ptr<DownloadItem>> _items;
  std::shared_ptr<Task> _collect_sub_items_task;
  enum { Loading, Loaded, Done } _is_done = Loading;
};

}  // namespace resource
