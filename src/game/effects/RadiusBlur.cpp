/*
 * Draws a camera's picture through a material, with the strength handed over as shader values just
 * before. The radial blur works in two small borrowed targets and returns to full size in its last
 * pass, while the colour fringes need a single pass.
 */
#include "effects/RadiusBlur.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Types.h"

using namespace engine;

void RadiusBlur::OnRenderImage(Texture& picture, Texture* target) {
  constexpr float kStrength = 0.002f;
  Material* blur = GetMaterial();
  blur->SetFloat("_Amount", blurAmount * kStrength);
  // Zero for the three small passes; the last one gets the real share.
  blur->SetFloat("_Share", 0);
  blur->SetTexture("_Mask", maskTex);
  // Few steps, each over the result of the one before, blur as well as many at once; and nobody sees that what is
  // blurred is only a third as wide and high.
  const int width = std::max(picture.Width() / 3, 1), height = std::max(picture.Height() / 3, 1);
  LentTarget one(width, height), other(width, height);
  Graphics& graphics = Graphics::Get();
  // A pass cannot read the target it writes, so the two take turns. The third result lies in
  // `one`, which the last pass reads.
  graphics.Lay(&picture, one, blur);
  graphics.Lay(one, other, blur);
  graphics.Lay(other, one, blur);
  constexpr float kWholeFrom = 4;  // weaker blurs fade in
  // A blurAmount of 2 gives a share of 0.5, and from 4 on it is 1.
  blur->SetFloat("_Share", Clamp01(blurAmount / kWholeFrom));
  graphics.Lay(one, target, blur);
}

bool ChromaticAberrationBlur::CheckResources() {
  if (!shader) shader = Shader::Find("Hidden/Blur/ChromaticAberrationBlur");
  // Written as a negation so that NaN fails too; it then becomes 0, like a negative value.
  if (!(intensity >= 0 && intensity <= 100)) {
    console::Warning(Name() + ": a lens cannot scatter colours by " + std::to_string(intensity) + " percent");
    intensity = intensity > 100 ? 100.0f : 0.0f;
  }
  return ImageEffect::CheckResources();
}
void ChromaticAberrationBlur::OnRenderImage(Texture& picture, Texture* target) {
  Material* fringes = GetMaterial();
  // From percent to a fraction: 25 becomes 0.25.
  fringes->SetFloat("_ChromaticAberrationBlur_Amount", intensity * 0.01f);
  Graphics::Get().Lay(&picture, target, fringes);
}

static void DescribeBlurs() {
  Describe<RadiusBlur>("RadiusBlur", "ImageEffect")
      .Field("blurAmount", &RadiusBlur::blurAmount)
      .Field("maskTex", &RadiusBlur::maskTex);
  using C = ChromaticAberrationBlur;
  Describe<C>("ChromaticAberrationBlur", "ImageEffect")
      .Field("intensity", &C::intensity)
      .Field("blurShader", static_cast<const Shader * C::*>(&C::shader));
}
static const Description kBlurTypes(&DescribeBlurs);
