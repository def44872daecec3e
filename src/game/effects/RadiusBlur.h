// Effects on a camera's whole picture: speed that pulls its edges outwards, and a lens that scatters colours.
#pragma once

#include "engine/Camera.h"

// The race camera sets its strength in every frame, and switches it off for players whose machine is not fast enough.
class RadiusBlur : public engine::ImageEffect {
 public:
  float blurAmount = 0;
  engine::Ref<engine::Texture> maskTex;  // white where the picture may be blurred; none: everywhere

  bool IsSeen() const override { return blurAmount != 0; }
  void OnRenderImage(engine::Texture& picture, engine::Texture* target) override;
};

class ChromaticAberrationBlur : public engine::ImageEffect {
 public:
  float intensity = 0;  // percent

  bool IsSeen() const override { return intensity != 0; }
  bool CheckResources() override;
  void OnRenderImage(engine::Texture& picture, engine::Texture* target) override;
};
