// A scene that was built from its description. Until it is shown, it is kept far below the world.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "content/ArtSceneFile.h"
#include "content/LightmapEntry.h"
#include "engine/Camera.h"

// Tags of objects in scenery.
struct ObjTag {
  static constexpr char CheckShader[] = "CheckShader", ExportPrefab[] = "ExportPrefab", Element[] = "Element",
                        Light[] = "Light";
};

namespace resource {

class ArtScene {
 public:
  static inline bool use_fog = true, use_batch = true;
  static inline bool has_fog = false;  // of the scene that was shown last

  ArtScene(ArtSceneFile file, const std::string& config);
  ArtScene(const ArtScene&) = delete;
  ~ArtScene();

  // `made` is the instance of the object's template. Without it, an empty object takes its place.
  void CreateGo(size_t index, engine::SceneObject* made);
  bool IsCreated(size_t index) const { return _gos[index].go != nullptr; }
  int CreatedCount() const { return _num_create; }
  const ArtSceneFile& File() const { return _file; }
  engine::SceneObject* GetRoot() const { return _root; }

  // `picture` is called once for each lightmap, with its file name.
  void SetVisible(bool visible, const std::function<engine::Texture*(const std::string&)>& picture = {});
  void EnableLightmaps(bool enable);
  void EnableLights(bool enable);
  engine::Camera* GetSmallMapCamera() const;

  // ---- tools ----
  engine::SceneObject* Find(const std::string& name, bool raise_error) const;
  void SetMainCameraPos(engine::Transform& t) const;
  // Moves all objects inside the box up or down together, so that the lowest one has this height.
  void SetAssetsHeight(const engine::Bounds& bounds, float height);
  // Reports colliders with hollows. The engine has none.
  static void CheckGo(const engine::SceneObject& go) {}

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
  std::vector<Placed> _gos;  // one for each object of the file
  engine::Ref<engine::SceneObject> _root;
  std::map<std::string, engine::Ref<engine::SceneObject>> _combine_roots;
  engine::Ref<engine::SceneObject> _air;  // its light is used while the scene is shown
  int _num_create = 0;
  bool _visible = false, _init_show = false;
};

}  // namespace resource
