// Films many exhibits at once, each into the picture of an entry of a list. Only entries in sight are filmed.
#pragma once

#include <vector>

#include "engine/Camera.h"
#include "engine/Ui.h"

class KartExhibit;

// One exhibit, and the picture that shows it.
struct ExhibitGroupUnit {
  ExhibitGroupUnit(engine::RawImage* img, engine::RectTransform* area, engine::Camera* exhibit, int size);

  // Films only while the picture is in sight.
  void Update() const;
  bool CheckValid() const;
  // Whatever canvas the rectangle belongs to.
  static engine::Rect GetUIRectInScreen(const engine::RectTransform& rect);

  engine::Ref<engine::RawImage> image;
  engine::Ref<engine::RectTransform> validArea;
  bool isAlwaysValid;
  engine::Ref<engine::Camera> exhibitCamera;
  engine::Ref<engine::Texture> film;
};

class ModelExhibitGroup : public engine::Component {
 public:
  using SceneObject = engine::SceneObject;

  // Templates with a child "Camera" and a child "Exihibit" that has the KartExhibit.
  engine::Ref<SceneObject> RoleInstance, KartInstance;
  // Holds the exhibits. Put it far from everything that is on layers 8 to 31 and from what other cameras see.
  engine::Ref<engine::Transform> GroupNode;
  int RenderTextureSize = 256;  // pixels

  // `area` is the part of the screen that shows the list; without one the picture always counts as seen.
  KartExhibit* Add(engine::RawImage* image, engine::RectTransform* area, bool isRole);
  // To be called when the list has moved.
  void UpdateShowState();
  void Clear();
  void OnDestroy() override;

 private:
  std::vector<ExhibitGroupUnit> unitList_;
};
