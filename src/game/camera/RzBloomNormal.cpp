/*
 * Fades a glowing card by the angle at which the playing camera sees it. Awake gives the card a
 * material of its own; when Adjust_Cam is set, Update finds the camera each frame and writes a
 * dimmed tint into that material, which OnDestroy destroys.
 */
#include "camera/RzBloomNormal.h"

#include "camera/ArtSceneCameraSuper.h"
#include "camera/CameraManager.h"
#include "core/Log.h"
#include "engine/Types.h"
#include "kart/RaceShown.h"

using namespace engine;

void RzBloomNormal::Awake() { CreateMat(); }

void RzBloomNormal::CreateMat() {
  if (!BloomTex) return Log::LogError("Bloom Texture is Not Set !!");
  auto* renderer = GetComponent<Renderer>();
  if (!renderer) return;
  // Made once and then kept, so a later call only refreshes it.
  if (!mat_) (mat_ = new Material)->name = "Do NOT Change this Mat";
  renderer->sharedMaterials = {mat_};
  mat_->shader = Shader::Find("Tolvar/FX/Unlit Bloom");
  mat_->texture = BloomTex;
  mat_->color = TintColor;
}

Camera* RzBloomNormal::GetPlayingCamera() {
  const RzRaceShown& world = ShownRace();
  if (!world.CarCamera) return nullptr;
  // The introduction's camera counts only while the race's rig is hidden.
  if (world.CarCamera->Owner().ActiveInHierarchy()) return world.CarCamera->GetCurrentCamera();
  const bool isIntroduced = world.artSceneCamera && world.artSceneCamera->Owner().ActiveInHierarchy();
  return isIntroduced ? world.artSceneCamera->GetComponent<Camera>() : nullptr;
}

void RzBloomNormal::BN_Adjust(const Camera* camera) {
  if (!camera || !mat_) return;
  const Vector3 way = (camera->GetTransform().Position() - GetTransform().Position()).Normalized();
  // The absolute value treats both faces alike. Seen 60 degrees off its up axis, the card keeps
  // half its tint: alpha 0.5 becomes 0.25. Starting from TintColor each time keeps the fading from
  // adding up over frames.
  const float facing = std::abs(Dot(way, GetTransform().Up()));
  mat_->color = {TintColor.r * facing, TintColor.g * facing, TintColor.b * facing, TintColor.a * facing};
}

void RzBloomNormal::Update() {
  if (Adjust_Cam) BN_Adjust(GetPlayingCamera());
}
void RzBloomNormal::OnDestroy() { DestroyNow(mat_); }

static void DescribeGlowCard() {
  using B = RzBloomNormal;
  Describe<B>("RzBloomNormal", "Component")
      .Field("BloomTex", &B::BloomTex)
      .Field("TintColor", &B::TintColor)
      .Field("Adjust_Cam", &B::Adjust_Cam)
      .Operation("CreateMat", &B::CreateMat);
}
static const Description kGlowCardTypes(&DescribeGlowCard);
