// A scene that was put together from its description. It waits far below the world until it is shown.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "content/ArtSceneFile.h"
#include "content/LightmapEntry.h"
#include "engine/Camera.h"

namespace resource {

class ArtScene {
 public:
  static inline bool use_fog = true, use_batch = true;
  static inline bool has_fog = false;  // of the scene that was shown last

  ArtScene(ArtSceneFile file, const std::string& config);
  ArtScene(const ArtScene&) = delete;
  ~ArtScene();

  // `made` is what its template has become; without it an empty object takes the place.
  void CreateGo(size_t index, engine::SceneObject* made);
  bool IsCreated(size_t index) const { return _gos[index].go != nullptr; }
  int CreatedCount() const { return _num_create; }
  const ArtSceneFile& File() const { return _file; }
  engine::SceneObject* GetRoot() const { return _root; }

  bool Visible() const { return _visible; }
  // The pictures of lightmaps are asked for by the names of their files, once.
  void SetVisible(bool visible, const std::function<engine::Texture*(const std::string&)>& picture = {});
  void EnableLightmaps(bool enable);
  void EnableLights(bool enable);
  engine::Camera* GetSmallMapCamera() const;

  // ---- tools ----
  engine::SceneObject* Find(const std::string& name, bool raise_error) const;
  void SetMainCameraPos(engine::Transform& t) const;
  // Moves all that stands in the box up or down, until the lowest of it has this height.
  void SetAssetsHeight(const engine::Bounds& bounds, float height);

 private:
  struct Placed {
    engine::Ref<engine::SceneObject> go;
    std::string tag;
  };
  engine::Transform& ParentFor(const std::string& group);
  void PrepareSmallMap(engine::Camera& camera) const;
  void AssignLightmaps(const std::function<engine::Texture*(const std::string&)>& picture);
  void CombineGroups();
  void ApplySettings();

  ArtSceneFile _file;
  LightmapEntry _lm_entry;
  std::vector<Placed> _gos;  // beside the file's objects
  engine::Ref<engine::SceneObject> _root;
  std::map<std::string, engine::Ref<engine::SceneObject>> _combine_roots;
  engine::Ref<engine::SceneObject> _air;  // in force while the scene is shown
  int _num_create = 0;
  bool _visible = false, _init_show = false;
};

}  // namespace resource
