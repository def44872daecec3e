// A card of light beside the road, such as the glow around a lamp. It fades as one looks along its plane, so that
// nobody sees how thin it is.
#pragma once

#include "engine/Renderer.h"

class RzBloomNormal : public engine::Component {
 public:
  engine::Ref<engine::Texture> BloomTex;
  engine::Color TintColor{1, 1, 1, 0.5f};
  bool Adjust_Cam = false;

  // Shows the texture and the colour as they are set now.
  void CreateMat();
  // The camera that shows the race now, or its introduction.
  static engine::Camera* GetPlayingCamera();
  void BN_Adjust(const engine::Camera* camera);
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  engine::Ref<engine::Material> mat_;
};
