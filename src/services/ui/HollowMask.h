// A dark layer over the whole screen with one bright, touchable thing: how a guide points at a button.
#pragma once

#include <vector>

#include "engine/Ui.h"

// On the layer itself, whose raw image is the dark. Its children lie over the dark and over what is highlighted.
class HollowMaskHelper : public engine::Component {
 public:
  static inline const engine::Color darkColor{0, 0, 0, 0.625f}, transColor{0, 0, 0, 0};

  // Highlights one thing in place of the one before. `btnObj` lies over it and catches the clicks meant for it.
  void SetHallow(engine::Object* target, engine::Object* btnObj, bool transparent);
  // Ends the highlight. The layer stays, and so does what catches the clicks.
  void RestoreCloneObjectAndClean();
  // Shows the object a frame later.
  static engine::Routine RestoreCloneObject(engine::Ref<engine::SceneObject> object);

  void LateUpdate() override { UpdateCloneObject(); }
  void OnDestroy() override { RestoreCloneObjectAndClean(); }

 private:
  // The highlighted object itself is not drawn; a copy of it is, over the dark.
  struct HollowMaskCloneObject {
    struct Part {
      engine::Ref<engine::Graphic> target, clone;
      void Mirror() const;
    };
    std::vector<Part> parts;
    engine::Ref<engine::SceneObject> cloneObject;
  };
  void CopyTarget();
  void UpdateCloneObject();

  engine::Ref<engine::RectTransform> rectTrans, btnTrans;
  HollowMaskCloneObject clonedUI;
};
