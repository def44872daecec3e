// Shadows with a kart's own outline. Once in a race, far away from the course, a camera looks at a still copy of the
// kart from above. What it sees becomes the soft picture that is laid on the road below the kart.
#pragma once

#include <vector>

#include "engine/Camera.h"

class KartShadow;

class ShadowGenerate : public engine::Component {
 public:
  engine::Color shadowColor{0.25f, 0.25f, 0.25f, 1};  // its alpha: how much of the ground it hides
  int iterations = 3;                                 // of the blur
  float blurSpread = 0.6f;

  // One for each kind of wheels.
  engine::Ref<engine::Texture> normalShadow, antiWheelShadow;
  bool isNormalTexReady = false, isAntiWheelTexReady = false, isTexReady = false;
  engine::Ref<KartShadow> shadowKartComp;
  engine::Event<> OnShadowOk;  // both pictures are there

  // Asks for one picture: 1: the kart rolls, 2: it hovers.
  void DoCamera(int type);
  void OnGenerateShadowOk() { OnShadowOk.Raise(); }

  void Start() override;
  void LateUpdate() override;
  void OnDestroy() override;

  // A quarter as wide and high as what the camera saw; dark where the kart hides the ground.
  static std::vector<uint32_t> SoftShadow(const std::vector<uint32_t>& seen, int width, int height, int iterations,
                                          float spread, engine::Color color);

 private:
  void TakePicture(engine::Ref<engine::Texture>& shadow);
  bool doCamera = false;
  int renderType = 0;
};

// Makes the shadows of a race one after the other, never two in one frame.
class ShadowManager : public engine::Component {
 public:
  void AddJob(ShadowGenerate* job);
  void StartJobs();
  void Reset();
  void Awake() override;

 private:
  static engine::Routine ShadowMake(engine::Ref<ShadowManager> manager);
  std::vector<engine::Ref<ShadowGenerate>> shadowMakerJobs;
  engine::RoutineHandle routine_;
  size_t idx = 0;
};
