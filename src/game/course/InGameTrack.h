// For those who work on a course: loads its scenery out of a bundle of its own, and places its item boxes. Races do
// without.
#pragma once

#include "engine/BundleFetch.h"
#include "engine/SceneObject.h"

class InGameTrack : public engine::Component {
 public:
  // The first four characters of the name are left out.
  void LoadSceneData(const std::string& sceneName);
  void InitArtData(const std::string& sceneName);
  // Makes a slot for each item box that "Levels/NAME.bytes" lists. Without such a file the last one counts again.
  void InitDesignData(const std::string& sceneName);
  static engine::Routine LoadAssetAsync(std::string url, int version);
  static engine::Routine LoadArtScene(engine::Ref<engine::Bundle> bundle);
  void Start() override;

 private:
  engine::Bytes dataBytes_;
  engine::Ref<engine::Transform> toolBoxes_;
};
