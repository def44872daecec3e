// Where the antenna of a kart stands: a rod with a head that swings when the kart brakes, speeds up or turns, and comes
// to rest. It sits on the body's template.
#pragma once

#include <string>

#include "engine/SceneObject.h"

class Rondel;

class SpringRod : public engine::Component {
 public:
  using SceneObject = engine::SceneObject;

  engine::Ref<SceneObject> childObj, rodObj;  // the head, and the rod
  float rodLength = 0.5f;
  float maxAngle = 10, spring = 10, damp = 2;  // with a damp of 1 or more, the rod keeps its angle
  int numSegment = 1;                          // the head sits at the end of the first one

  // Whose speed swings the rod. In the menus it is nobody's.
  void Setkart(Rondel* kart);
  // Makes copies of templates in place of the present parts. Empty names and missing templates leave them.
  void CreateArt(const std::string& headPath, const std::string& rodPath);
  void CreateArt(SceneObject* head, SceneObject* rod);
  // Hangs up these parts themselves.
  void CreateArtNoneCopy(SceneObject* head, SceneObject* rod);
  // The rod swings from now on, as if somebody had touched it.
  void SetStartOffset();

  void Start() override;
  void FixedUpdate() override;

 private:
  struct Swing {
    float theta = 0, speed = 0;  // degrees, and degrees a second
    void Step(float push, const SpringRod& rod);
  };
  void Place();

  engine::Ref<Rondel> kart_;
  engine::Vector3 prevSpeed_;
  Swing swingX_, swingZ_;  // about the axes of the root
  bool startOffset_ = false;
};
