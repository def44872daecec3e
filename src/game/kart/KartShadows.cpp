/*
 * Photographs each kart from above and turns the picture into a soft shadow texture.
 * ShadowManager's routine takes one job at a time: it switches the job on, asks for the rolling
 * picture, waits, then does the same for the hovering one. ShadowGenerate only notes the request
 * in DoCamera and takes the picture in its next LateUpdate. The ready flags and the job's enabled
 * state are all that the routine waits for, so a job that fails has to disable itself.
 */
#include "kart/KartShadows.h"

#include <algorithm>

#include "core/CameraUtils.h"
#include "core/Log.h"
#include "engine/Console.h"
#include "engine/Routine.h"
#include "kart/KartDisplay.h"
#include "kart/RaceShown.h"

using namespace engine;

// ---- one kart's pictures ----

void ShadowGenerate::Start() {
  // ShadowMake stops waiting for a disabled job, so a job without a camera or a drawing device
  // can't hold up the others.
  if (!Graphics::Get().IsDrawing() || !GetComponent<Camera>()) SetEnabled(false);
  constexpr int kMostBlurs = 16;
  if (iterations >= 0 && iterations <= kMostBlurs) return;
  console::Warning(Name() + ": a shadow is blurred 0 to 16 times, not " + std::to_string(iterations));
  // A value of 20 becomes 16, and -1 becomes 0, which means no blur.
  iterations = std::clamp(iterations, 0, kMostBlurs);
}

void ShadowGenerate::DoCamera(int type) {
  doCamera = true;
  isTexReady = false;
  renderType = type;
  // Types 1 and 2 become kart types 0 and 1. The copy must have the right wheels before LateUpdate
  // takes the picture.
  if (shadowKartComp && (type == 1 || type == 2)) shadowKartComp->SetKartType(type - 1);
}

void ShadowGenerate::LateUpdate() {
  if (!doCamera || renderType == 0) return;
  TakePicture(renderType == 2 ? antiWheelShadow : normalShadow);
  doCamera = false;
  renderType = 0;
  // Read from the textures, not from the request: after the first picture only the normal flag is
  // set, and isTexReady needs both.
  isNormalTexReady = bool(normalShadow);
  isAntiWheelTexReady = bool(antiWheelShadow);
  isTexReady = isNormalTexReady && isAntiWheelTexReady;
}

void ShadowGenerate::TakePicture(Ref<Texture>& shadow) {
  constexpr int kSide = 256;  // pixels
  auto* camera = GetComponent<Camera>();
  if (!camera) return;
  const std::vector<uint32_t> seen = CameraUtils::TakePicture(*camera, kSide, kSide);
  if (seen.empty()) return SetEnabled(false);  // or its job would wait for ever
  auto pixels = SoftShadow(seen, kSide, kSide, iterations, blurSpread, shadowColor);
  // A second picture goes into the existing texture, so those who hold it keep a valid one. Its
  // side is 256 / 4 = 64 pixels.
  if (shadow)
    shadow->SetPixels(std::move(pixels));
  else
    shadow = Texture::Create(kSide / 4, kSide / 4, std::move(pixels));
}

void ShadowGenerate::OnDestroy() {
  for (auto& shadow : {normalShadow, antiWheelShadow}) Destroy(shadow);
}

// Shrinks the picture by four, blurs it and colours it. Only the alpha of `seen` counts, so the
// kart's own colours don't matter.
std::vector<uint32_t> ShadowGenerate::SoftShadow(const std::vector<uint32_t>& seen, int width, int height,
                                                 int iterations, float spread, Color color) {
  constexpr int kBlock = 4;
  const int columns = width / kBlock, rows = height / kBlock;
  std::vector<float> cover(static_cast<size_t>(columns) * static_cast<size_t>(rows));
  auto at = [&](int x, int y) -> float& {
    // Points beyond the edge take the nearest edge pixel, so the blur never reads outside the
    // array.
    x = std::clamp(x, 0, columns - 1), y = std::clamp(y, 0, rows - 1);
    return cover[static_cast<size_t>(y) * static_cast<size_t>(columns) + static_cast<size_t>(x)];
  };
  for (int y = 0; y < rows * kBlock; ++y)
    for (int x = 0; x < columns * kBlock; ++x)
      if (seen[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)] >> 24)
        at(x / kBlock, y / kBlock) += 1.0f / (kBlock * kBlock);

  std::vector<float> soft(cover.size());
  for (int i = 0; i < iterations; ++i) {
    // The mean of four points, each between four pixels.
    const float reach = 0.5f + static_cast<float>(i) * spread;
    const int whole = static_cast<int>(std::floor(reach));
    const float part = reach - static_cast<float>(whole);
    auto point = [&](int x, int y, int right, int up) {
      int nearX = x + right * whole, nearY = y + up * whole;
      float near = std::lerp(at(nearX, nearY), at(nearX + right, nearY), part);
      return std::lerp(near, std::lerp(at(nearX, nearY + up), at(nearX + right, nearY + up), part), part);
    };
    // Written to a second array, because each pixel must be blurred from the previous pass, not
    // from neighbours already changed.
    for (int y = 0; y < rows; ++y)
      for (int x = 0; x < columns; ++x)
        soft[static_cast<size_t>(y) * static_cast<size_t>(columns) + static_cast<size_t>(x)] =
            (point(x, y, -1, -1) + point(x, y, -1, 1) + point(x, y, 1, 1) + point(x, y, 1, -1)) / 4;
    cover.swap(soft);
  }
  std::vector<uint32_t> pixels;
  // Colour is the same everywhere; cover times the colour's alpha makes the shadow's strength.
  for (float part : cover) pixels.push_back(Color{color.r, color.g, color.b, part * color.a}.Packed());
  return pixels;
}

// ---- all of a race ----

void ShadowManager::Awake() { ShownRace().shadowMgr = this; }

void ShadowManager::AddJob(ShadowGenerate* job) {
  // A null job or one already in the list is ignored, so adding it twice is harmless.
  if (job && std::find(shadowMakerJobs.begin(), shadowMakerJobs.end(), job) == shadowMakerJobs.end())
    shadowMakerJobs.emplace_back(job);
}

void ShadowManager::StartJobs() {
  idx = 0;
  // The old routine must end first, as both would move the same idx.
  StopRoutine(routine_);
  routine_ = StartRoutine(ShadowMake(this));
}

void ShadowManager::Reset() {
  StopRoutine(routine_);
  shadowMakerJobs.clear();
}

Routine ShadowManager::ShadowMake(Ref<ShadowManager> manager) {
  for (; manager->idx < manager->shadowMakerJobs.size(); ++manager->idx) {
    // Held as a Ref, since the job can vanish while the routine waits; hence the new test of job
    // after each wait.
    Ref<ShadowGenerate> job = manager->shadowMakerJobs[manager->idx];
    if (!job) continue;
    job->Owner().SetActive(true);
    // A machine that cannot make pictures switches the job off: its kart keeps the plain shadow.
    if (!job->isNormalTexReady) job->DoCamera(1);
    while (job && job->Enabled() && !job->isNormalTexReady) co_yield nullptr;
    if (job && !job->isAntiWheelTexReady) job->DoCamera(2);
    while (job && job->Enabled() && !job->isAntiWheelTexReady) co_yield nullptr;
    if (!job) continue;
    // False if the job switched itself off. Then nobody is told, but the objects are still put
    // away below.
    if (job->isTexReady) {
      job->OnGenerateShadowOk();
      Log::LogInfo("Player {0} shadow OK!", manager->idx);
    }
    job->Owner().SetActive(false);
    if (SceneObject* rig = job->Owner().Parent()) rig->SetActive(false);
    // The copy has served both pictures by now, so it can go.
    if (job->shadowKartComp) Destroy(&job->shadowKartComp->Owner());
  }
}

static void DescribeKartShadows() {
  Describe<ShadowGenerate>("ShadowGenerate", "Component")
      .Field("shadowColor", &ShadowGenerate::shadowColor)
      .Field("iterations", &ShadowGenerate::iterations)
      .Field("blurSpread", &ShadowGenerate::blurSpread);
  Describe<ShadowManager>("ShadowManager", "Component");
}
static const Description kKartShadowTypes(&DescribeKartShadows);
