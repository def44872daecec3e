// A whole scene from the files that its description names: templates for all its objects, lightmaps, and the picture of
// the small map.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "content/ArtScene.h"
#include "content/AssetBundles.h"
#include "content/PrefabBundle.h"

namespace resource {

class SceneBundle : public BaseBundle {
 public:
  static constexpr char kKind[] = "SceneBundle";
  static inline bool dont_load_mask = false;

  explicit SceneBundle(const std::string& config, bool = false) : BaseBundle(config, false, false) {}
  ~SceneBundle() override { Destroy(); }
  const char* Kind() const override { return kKind; }

  // Also when files of its objects are missing.
  bool HasFailed() override;
  bool Visible() const { return _scene && _is_wanted; }
  // While it loads: shows it as soon as all of it is there.
  void SetVisible(bool visible);
  // Ends the scene, even while it is loading.
  void Destroy();

  // ---- of the scene; nothing and nobody before its description has been read ----
  engine::SceneObject* GetRoot() const { return _scene ? _scene->GetRoot() : nullptr; }
  void EnableLightmaps(bool enable) {
    if (_scene) _scene->EnableLightmaps(enable);
  }
  void EnableLights(bool enable) {
    if (_scene) _scene->EnableLights(enable);
  }
  engine::Camera* GetSmallMapCamera() const { return _scene ? _scene->GetSmallMapCamera() : nullptr; }
  engine::SceneObject* Find(const std::string& name, bool raise_error) const {
    return _scene ? _scene->Find(name, raise_error) : nullptr;
  }
  void SetMainCameraPos(engine::Transform& t) const {
    if (_scene) _scene->SetMainCameraPos(t);
  }
  void SetAssetsHeight(const engine::Bounds& bounds, float height) {
    if (_scene) _scene->SetAssetsHeight(bounds, height);
  }
  static void CheckGo(const engine::SceneObject& go) { ArtScene::CheckGo(go); }

  bool HasSmallMap() const { return _scene && _scene->File().smallMap; }
  engine::Texture* GetSmallMapTexture() { return HasSmallMap() ? PictureOf(Config() + ".tex") : nullptr; }
  bool IsMaskDone() const { return !_mask || _mask->IsDone(); }
  const engine::Bytes* GetMapMask() const { return _mask ? _mask->Bytes() : nullptr; }

  // Number of objects built so far; the total is 100 until their number is known.
  float GetLoaded() const override { return _scene ? static_cast<float>(_scene->CreatedCount()) : 0; }
  float GetTotal() const override { return _scene ? static_cast<float>(_scene->File().objects.size()) : 100; }
  void CollectResUse(ResUseInfo& info) const override;

 protected:
  engine::Routine CollectSubItems() override;
  engine::Object* OnBuild() override { return _scene ? _scene->GetRoot() : nullptr; }

 private:
  void RequestFiles();
  bool CreateReady();
  void Show();
  engine::Texture* PictureOf(const std::string& file);

  std::unique_ptr<ArtScene> _scene;
  bool _is_wanted = false;              // to be seen
  std::shared_ptr<DownloadItem> _mask;  // optional
  std::map<std::string, std::shared_ptr<PrefabBundle>> _templates;
  std::map<std::string, std::shared_ptr<SingleBundle>> _pictures;
};

}  // namespace resource
