// What the back wheels of a drifting kart leave: marks that stay on the road, and short ribbons that follow the wheel.
#pragma once

#include <vector>

#include "engine/Camera.h"
#include "engine/Curve.h"
#include "engine/Renderer.h"
#include "simulation/Contract.h"

class Rondel;

class TyrePrintObject : public engine::Component {
 public:
  engine::Ref<engine::Camera> main_camera;  // marks that are far from it are not drawn
  // The mark takes a sample every `sampleT` seconds (0: each frame), and disappears `t` seconds after the last one (-1:
  // never).
  void BeginSample(float t, Rondel& k, RzWheelPos wheel, float sampleT);
  void StopSample();
  void AdjustAlpha();  // lets the end of the mark fade
  bool IsDisappear() const { return isDisappear; }
  bool isOnIce = false;  // which is scratched white
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void DoSample();
  float DisappearTime = -1, disappearTimer = 0, SampleTime = 0, sampleTimer = 0, totalLength = 0, alphaV = 0;
  bool isDisappear = false, isStopSample = true;
  engine::Ref<Rondel> kart;
  RzWheelPos wheelPos = WP_LB;
  engine::Vector3 lastPos;
  engine::Ref<engine::Mesh> tyreMesh;
  engine::Ref<engine::MeshRenderer> renderer_;
};

class TyreTrail : public engine::Component {
 public:
  float TrailTime = 1, TrailSize = 0.1f;                                    // seconds, metres
  engine::Gradient colorGradient{{0, 1}, {{1, 1, 1, 0.8f}, {1, 1, 1, 0}}};  // from the wheel to the end
  void BeginSample(Rondel& k, RzWheelPos wheel);
  void StopSample();
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void DoSample(bool isNew);  // or the newest one goes on with the wheel
  engine::Ref<Rondel> kart;
  RzWheelPos wheelPos = WP_LB;
  float SampleTime = 0, sampleTimer = 0;
  size_t maxSampleNum = 0, sampleNum = 0;
  bool isStopSample = true;
  engine::Ref<engine::Mesh> tyreTrailMesh;
  engine::Ref<engine::MeshRenderer> renderer_;
};

// Decides which wheels mark the road.
class TyrePrintRoot : public engine::Component {
 public:
  float highSelfTyreExistTime = -1, middleSelfTyreExistTime = 200, lowSelfTyreExistTime = 100;  // seconds
  // Makes the marks of a race in advance.
  void Prepare(engine::SceneObject& print);
  void Update() override;

 private:
  struct KartTyreInfo {
    int idx = 0;
    engine::Ref<Rondel> kart;
    engine::Ref<TyrePrintObject> curKartTyreLeft, curKartTyreRight;
  };
  void Mark(KartTyreInfo& info, bool left);
  std::vector<KartTyreInfo> allTyrePrints;
  std::vector<engine::Ref<TyrePrintObject>> tyrePrints, unused_;
};
