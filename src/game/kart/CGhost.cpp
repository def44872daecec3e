/*
 * Shows a kart from recorded samples. RefreshData puts the pose of a sample on the parent and its
 * extra yaw on the ghost, and turns the wheels; Update hands the model a constant steer and speed,
 * and tells it when hovering begins or ends. Update does nothing until StartUpdate has been
 * called.
 */
#include "kart/CGhost.h"

#include "kart/CarEffect.h"
#include "kart/Rondel.h"

using namespace engine;

void CGhost::Awake() {
  carEffect = GetComponent<CarEffect>();
  if (!carEffect) return;
  // CarEffect asks its kart before its ghost, so the kart must be none for the ghost's status to
  // count.
  carEffect->car = nullptr;
  carEffect->ghost = this;
}

void CGhost::UpdateKartArt(const RzPlayerData& data) {
  kart_id = data.kartId, role_id = data.charId, wheel_id = data.wheelId;
  if (!kartArt) return;
  kartArt->SetData(role_id, kart_id, wheel_id);
  kartArt->TryUpdateKart(true);
}

void CGhost::StartUpdate() {
  canDoUpdate = true;
  if (kartArt) kartArt->canDoUpdate = true;
}

void CGhost::ConfigCarEffect(const RzPlayerData&) {
  if (!carEffect || !kartArt) return;
  // GenerateBoostGroup copies this name into each exhaust it makes, so it has to be set before
  // exhausts are added.
  carEffect->flames = "Tail_normal";
  kartArt->ConfigBoostEffect(*carEffect);
}

int CGhost::GetWheelPosByName(const std::string& name) { return Rondel::GetWheelPosByName(name); }

void CGhost::GenerateShadow() {
  if (kartArt) kartArt->SetShadowLevel(0);
}

void CGhost::RefreshData(const VisGhost& sample) {
  kart_status = sample.status;
  if (Transform* holder = GetTransform().Parent()) {
    holder->SetPosition(sample.pose.position);
    holder->SetRotation(sample.pose.rotation);
  }
  GetTransform().SetLocalEulerAngles({0, sample.visualYaw, 0});
  // Each sample adds 0.1 degrees, wrapped at 360, so a full turn takes 3600 samples whatever the
  // speed.
  wheelPitch_ = Repeat(wheelPitch_ + 0.1f, 360);
  for (size_t wheel = 0; kartArt && wheel < WP_NUM; ++wheel)
    if (Transform* mount = kartArt->WheelRoot[wheel])
      mount->SetLocalEulerAngles({wheelPitch_, wheel <= WP_RF ? sample.steer : 0, 0});
}

void CGhost::Update() {
  if (!canDoUpdate || !kartArt) return;
  kartArt->SetCurKartSteer(GetSteer());
  kartArt->SetSpeed(GetCurSpeedKmh());
  bool hovers = CheckKartStatus(KS_ANTI_GRAVITY);
  if (std::exchange(antiWheelShow, hovers) != hovers) kartArt->ShowAntiWheel(hovers);
}

static const Description kGhostType([] { Describe<CGhost>("CGhost", "Component").Field("kartArt", &CGhost::kartArt); });
