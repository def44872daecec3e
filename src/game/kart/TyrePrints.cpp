/*
 * Draws what the back wheels of the karts leave on the road, as meshes made of vertex pairs.
 * TyrePrintRoot looks at both back wheels of each kart, begins a TyrePrintObject when the player's
 * own kart drifts, and stops it when the drift ends. The mark then counts down its time by itself,
 * and the root destroys it once it says that it has disappeared. TyreTrail has a fixed number of
 * pairs instead and shifts their positions, between its own BeginSample and StopSample.
 */
#include "kart/TyrePrints.h"

#include "effects/RzGFXQuality.h"
#include "engine/Time.h"
#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"

using namespace engine;

// Whether `every` seconds have gone by since the last time; 0: each frame, unless the game is paused.
static bool IsDue(float& timer, float every) {
  if (every <= 0) return Time::deltaTime > 0;
  timer += Time::deltaTime;
  if (timer <= every) return false;
  // The remainder is kept, so that the average rate holds, but a long frame counts only once: with
  // `every` 0.1 and a timer that reaches 0.35, 0.05 stays and two samples are skipped.
  timer = std::fmod(timer, every);
  return true;
}

// Metres, so that lines and kerbs, which are painted a little above the road, hide no marks.
constexpr float kAboveRoad = 0.07f;

static uint32_t Faded(float alpha) { return Color{1, 1, 1, alpha}.Packed(); }

// ---- marks that stay ----

void TyrePrintObject::BeginSample(float t, Rondel& k, RzWheelPos wheel, float sampleT) {
  isStopSample = false;
  DisappearTime = t;
  disappearTimer = std::max(t, 0.0f);
  kart = &k;
  wheelPos = wheel;
  SampleTime = sampleT;
  isOnIce = k.IsWheelOnIce(wheel);
  if (renderer_) renderer_->blend = {1, 1, 1, isOnIce ? 0.9f : 0};
}

void TyrePrintObject::Awake() {
  renderer_ = GetComponent<MeshRenderer>();
  tyreMesh = new Mesh;
  constexpr size_t kUsualSamples = 200;
  tyreMesh->vertices.reserve(kUsualSamples * 2);
  tyreMesh->indices.reserve(kUsualSamples * 6);
  if (renderer_) renderer_->mesh = tyreMesh;
}

void TyrePrintObject::OnDestroy() { Destroy(tyreMesh); }

void TyrePrintObject::Update() {
  // This runs while sampling, too: DoSample winds the timer up again, so it runs out only when no
  // sample has succeeded for DisappearTime seconds.
  if (DisappearTime != -1 && !isDisappear && (disappearTimer -= Time::deltaTime) < 0) isDisappear = true;
  if (!isStopSample && IsDue(sampleTimer, SampleTime)) DoSample();
  if (!renderer_ || !main_camera) return;
  // Half of the longest side, plus 100: a mark 40 m long is drawn while the camera is nearer than
  // 120 m to its centre.
  Vector3 size = tyreMesh->bounds.Size() * 0.5f;
  float reach = std::max({size.x, size.y, size.z}) + 100;
  renderer_->SetEnabled((main_camera->GetTransform().Position() - tyreMesh->bounds.Center()).LengthSquared() <
                        reach * reach);
}

void TyrePrintObject::DoSample() {
  auto place = kart ? kart->GetBackWheelPos(wheelPos) : std::nullopt;
  if (!place) return;
  if (DisappearTime != -1) disappearTimer = DisappearTime;
  Mesh& mesh = *tyreMesh;
  // Before the first sample lastPos means nothing, so the length starts at 0.
  if (!mesh.vertices.empty()) totalLength += Distance(lastPos, *place);
  lastPos = *place;
  constexpr float kHalfWidth = 0.06f;
  // Across the way the kart moves, not the way it points, so that the mark keeps its width of 0.12
  // m in a slide.
  Vector3 up = kart->GetTransform().Up(), side = Cross(up, kart->real_speed_vec).Normalized() * kHalfWidth;
  Vector3 at = *place + up * kAboveRoad;
  // The colour is taken before alphaV rises: the first six samples get 0, 0.2, 0.4, 0.6, 0.8 and
  // 1, so the mark fades in.
  uint32_t normal = PackNormal(up), color = Faded(alphaV);
  alphaV = std::min(alphaV + 0.2f, 1.0f);
  mesh.vertices.push_back({at - side, normal, color, {0, totalLength}});
  mesh.vertices.push_back({at + side, normal, color, {1, totalLength}});
  // The first pair has nothing to join. With n = 4 the triangles are 2, 1, 0 and 2, 3, 1, which
  // share the edge from 1 to 2.
  if (auto n = static_cast<uint32_t>(mesh.vertices.size()); n >= 4)
    mesh.indices.insert(mesh.indices.end(), {n - 2, n - 3, n - 4, n - 2, n - 1, n - 3});
  mesh.Grew();
}

void TyrePrintObject::StopSample() {
  isStopSample = true;
  AdjustAlpha();
}

void TyrePrintObject::AdjustAlpha() {
  if (!tyreMesh) return;
  auto& vertices = tyreMesh->vertices;
  // Only about the later half changes, so the beginning keeps its fade-in. Of 5 pairs (10
  // vertices) last is 2: the pairs at 8, 6 and 4 get 0.5, 0.7 and 0.9.
  int last = (static_cast<int>(vertices.size() / 2) - 1) / 2;
  if (vertices.size() < 4) return;
  for (int i = 0; i <= last; ++i) {
    size_t pair = vertices.size() - 2 * (static_cast<size_t>(i) + 1);
    vertices[pair].color = vertices[pair + 1].color = Faded(std::min(0.5f + 0.2f * static_cast<float>(i), 1.0f));
  }
  tyreMesh->Changed();
}

// ---- ribbons that follow ----

void TyreTrail::BeginSample(Rondel& k, RzWheelPos wheel) {
  isStopSample = false;
  kart = &k;
  wheelPos = wheel;
}

void TyreTrail::StopSample() {
  isStopSample = true;
  // The old positions stay in the mesh, but DoSample draws none of them until new samples have
  // replaced them.
  sampleNum = 0;
  sampleTimer = 0;
  if (renderer_) renderer_->SetEnabled(false);
}

void TyreTrail::Start() {
  renderer_ = GetComponent<MeshRenderer>();
  tyreTrailMesh = new Mesh;
  if (renderer_) renderer_->mesh = tyreTrailMesh, renderer_->SetEnabled(false);
  float rate = static_cast<float>(Time::targetFrameRate <= 0 ? 60 : std::clamp(Time::targetFrameRate, 4, 60));
  SampleTime = 1 / rate;
  TrailTime = std::min(std::max(0.25f, TrailTime), 10.0f);  // NaN becomes 0.25, too
  // The smallest rate and time give 4 * 0.25 = 1, so the first pair, which DoSample writes,
  // exists; the largest give 600 pairs. A later change of TrailTime has no effect.
  maxSampleNum = static_cast<size_t>(rate * TrailTime);
  // Vertex pair i always shows the sample that is i samples old: colours stay, and positions move on.
  Mesh& mesh = *tyreTrailMesh;
  mesh.indices.reserve(maxSampleNum * 6);
  for (size_t i = 0; i < maxSampleNum; ++i) {
    float age = static_cast<float>(i) / static_cast<float>(maxSampleNum);
    uint32_t color = colorGradient.At(age).Packed();
    for (float edge : {0.0f, 1.0f}) mesh.vertices.push_back({{}, PackNormal(kUp), color, {age, edge}});
  }
}

void TyreTrail::OnDestroy() { Destroy(tyreTrailMesh); }

void TyreTrail::Update() {
  if (isStopSample) return;
  const bool isDue = IsDue(sampleTimer, SampleTime);
  // Between two samples the newest pair moves with the wheel, so the ribbon does not lag behind;
  // before the first one there is nothing to move.
  if (isDue || sampleNum > 0) DoSample(isDue);
}

void TyreTrail::DoSample(bool isNew) {
  auto place = kart ? kart->GetBackWheelPos(wheelPos) : std::nullopt;
  auto normal = kart ? kart->GetBackWheelNormal(wheelPos) : std::nullopt;
  if (!place || !normal) return;
  Mesh& mesh = *tyreTrailMesh;
  if (isNew) {
    // From the back, so that each position is read before it is overwritten: 5 takes 3, 4 takes 2,
    // 3 takes 1, 2 takes 0.
    for (size_t i = mesh.vertices.size(); i-- > 2;) mesh.vertices[i].position = mesh.vertices[i - 2].position;
    sampleNum = std::min(sampleNum + 1, maxSampleNum);
  }
  Vector3 outside = kart->GetTransform().Right() * (wheelPos == WP_LB ? -TrailSize : TrailSize);
  Vector3 at = *place + *normal * kAboveRoad;
  mesh.vertices[0].position = at;
  mesh.vertices[1].position = at + *normal * TrailSize + outside;
  // Older samples belong to an earlier drift, and are not drawn.
  mesh.indices.clear();
  for (uint32_t n = 2; n < sampleNum * 2; n += 2)
    mesh.indices.insert(mesh.indices.end(), {n, n - 1, n - 2, n, n + 1, n - 1});
  mesh.Changed();
  if (renderer_) renderer_->SetEnabled(sampleNum >= 2);
}

// ---- who marks the road ----

void TyrePrintRoot::Prepare(SceneObject& print) {
  constexpr size_t kUsualPrints = 64;
  tyrePrints.reserve(kUsualPrints);
  unused_.reserve(kUsualPrints);
  while (unused_.size() < kUsualPrints) {
    SceneObject* made = Instantiate(print, &GetTransform());
    auto* mark = made->GetComponent<TyrePrintObject>();
    if (!mark) return Destroy(made);
    made->SetActive(false);
    unused_.emplace_back(mark);
  }
}

void TyrePrintRoot::Update() {
  // The list is made once, when the race first has karts; later ones are not taken in.
  if (allTyrePrints.empty())
    for (const auto& kart : ShownRace().AllKartInGame()) {
      if (kart) allTyrePrints.push_back({kart->player_idx, kart, nullptr, nullptr});
      if (kart && kart->IsSelf() && kart->tyrePrintPrefab) Prepare(*kart->tyrePrintPrefab);
    }
  for (KartTyreInfo& info : allTyrePrints) {
    if (!info.kart || !info.kart->tyrePrintPrefab) continue;
    Mark(info, true);
    Mark(info, false);
  }
  // BeginSample does not empty the mesh, so a used mark is destroyed and does not go back into
  // unused_.
  std::erase_if(tyrePrints, [](const Ref<TyrePrintObject>& print) {
    if (print && !print->IsDisappear()) return false;
    if (print) Destroy(&print->Owner());
    return true;
  });
}

void TyrePrintRoot::Mark(KartTyreInfo& info, bool left) {
  constexpr int kMiddle = 1, kHigh = 2;
  Rondel& kart = *info.kart;
  const RzWheelPos wheel = left ? WP_LB : WP_RB;
  const int tier = RzGFXQuality::Instance().cur_gfx_level();
  const bool marks = kart.IsDrifting() && !kart.CheckKartStatus(KS_ANTI_GRAVITY) && !kart.CheckKartStatus(KS_JUMP) &&
                     kart.IsWheelOnGround(wheel);
  // Other karts get their effect only at the highest level; lasting marks are left by the player's
  // own kart alone.
  if (tier == kHigh || kart.IsSelf()) kart.SetTyreEffect(marks, left);
  if (!kart.IsSelf()) return;
  Ref<TyrePrintObject>& print = left ? info.curKartTyreLeft : info.curKartTyreRight;
  // A mark has one blend, so a change between road and ice ends it. The new one begins in a later
  // frame, since this branch leaves print empty.
  if (!marks || (print && print->isOnIce != kart.IsWheelOnIce(wheel))) {
    if (print) print->StopSample();
    print = nullptr;
  } else if (!print) {
    if (unused_.empty()) {
      print = Instantiate(*kart.tyrePrintPrefab, &GetTransform())->GetComponent<TyrePrintObject>();
    } else {
      print = unused_.back();
      unused_.pop_back();
    }
    if (!print) return;
    print->Owner().SetActive(true);
    if (kart.camMgr) print->main_camera = kart.camMgr->GetCurrentCamera();
    float seconds = tier == kHigh     ? highSelfTyreExistTime
                    : tier == kMiddle ? middleSelfTyreExistTime
                                      : lowSelfTyreExistTime;
    print->BeginSample(seconds, kart, wheel, 0);
    tyrePrints.push_back(print);
  }
}

static void DescribeTyrePrints() {
  Describe<TyrePrintObject>("TyrePrintObject", "Component");
  Describe<TyreTrail>("TyreTrail", "Component")
      .Field("TrailTime", &TyreTrail::TrailTime)
      .Field("TrailSize", &TyreTrail::TrailSize)
      .Field("colorGradient", &TyreTrail::colorGradient);
  Describe<TyrePrintRoot>("TyrePrintRoot", "Component")
      .Field("highSelfTyreExistTime", &TyrePrintRoot::highSelfTyreExistTime)
      .Field("middleSelfTyreExistTime", &TyrePrintRoot::middleSelfTyreExistTime)
      .Field("lowSelfTyreExistTime", &TyrePrintRoot::lowSelfTyreExistTime);
}
static const Description tyrePrintTypes(&DescribeTyrePrints);
