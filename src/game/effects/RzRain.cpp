/*
 * Makes a few random meshes of upright streaks and lays them out as a grid of tiles that fall
 * around the main camera. Start bounds the settings, builds the meshes and then the tiles, which
 * hang under a tilted root below this component. Each frame RzRain moves the whole grid to the
 * camera, while each RzRainDrop lowers its own tile in the root's space, with settings it copied
 * once from the RzRain two levels above it.
 */
#include "effects/RzRain.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <string>

#include "engine/Camera.h"
#include "engine/Console.h"
#include "engine/Time.h"
#include "engine/Types.h"

using namespace engine;

void RzRain::CreateMesh(Ref<Mesh>& mesh) const {
  // Shared by all rains and not seeded, so the meshes differ from each other, but each run of the
  // game draws the same sequence.
  static std::minstd_rand dice;
  auto chance = [](float from, float to) { return std::uniform_real_distribution<float>(from, to)(dice); };
  mesh = new Mesh;
  constexpr float kTooNear = 3;  // metres: a drop before the lens would stand there like a post
  const float half = 0.215f * rain_drop_size;
  for (int i = 0; i < rain_drop_cnt; ++i) {
    const float a = chance(0, 1), b = chance(0, 1), c = chance(0, 1), e = chance(0, 1);
    const float p = chance(-2, 2), q = chance(-1, 1);
    Vector3 centre =
        Vector3{rain_size * (a - 0.5f), rain_mesh_height * b, rain_size * (c - 0.5f)} + Vector3{q, 4 * p, q};
    if (std::hypot(centre.x, centre.z) < kTooNear) centre.x += rain_size / 2;  // the eye is in the middle of its tile
    // These are half extents: with the default settings a streak is 0.086 wide and 0.4 to 0.6
    // high. All streaks lie flat across z, so without the turn in Update they would be seen
    // edge-on from the side.
    const Vector3 x = kRight * half, y = kUp * (rain_drop_size + e * rain_drop_flake_random);
    mesh->AddQuad({centre - x - y, centre - x + y, centre + x + y, centre + x - y}, {0, 0, 1, 1},
                  PackNormal({0, 0, -1}), 0xffffffff);
  }
  mesh->Changed();
}

// Hands the meshes out in turn: 0, 1, 2, then 0 again. Start must have made them before the first
// tile asks.
Mesh* RzRain::GetPregenMesh() { return pre_gen_mesh_[pre_gen_idx_++ % MAX_PREGEN_MESH_CNT]; }

// What a scene may ask for at most is far more than one sees as rain.
void RzRain::KeepInBounds() {
  auto keep = [this](auto& value, auto least, auto most, const char* what) {
    const auto asked = value;
    value = value >= least ? std::min(value, most) : least;  // also where it is no number
    // A NaN is unequal to everything, so it is reported as well.
    if (value != asked) console::Warning(Name() + ": rain with " + what + " " + std::to_string(asked));
  };
  keep(rain_drop_cnt, 0, 5000, "rain_drop_cnt");
  keep(rain_grid_width, 0, 9, "rain_grid_width");
  keep(rain_grid_len, 0, 9, "rain_grid_len");
  keep(rain_size, 1.0f, 500.0f, "rain_size");
  keep(rain_mesh_height, 0.0f, 500.0f, "rain_mesh_height");
  keep(rain_drop_size, 0.0f, 10.0f, "rain_drop_size");
  keep(rain_drop_flake_random, 0.0f, 10.0f, "rain_drop_flake_random");
  keep(rain_fall_speed, 0.0f, 1000.0f, "rain_fall_speed");
}

void RzRain::Start() {
  KeepInBounds();
  for (Ref<Mesh>& mesh : pre_gen_mesh_) CreateMesh(mesh);
  SceneObject* root = SceneObject::Create("RainDropRoot", &GetTransform());
  root->GetTransform().SetLocalEulerAngles(rain_rot);
  for (int i = 0; i < rain_grid_len; ++i)
    for (int j = 0; j < rain_grid_width; ++j) {
      SceneObject* tile = SceneObject::Create("RainDrop", &root->GetTransform());
      // Centred sideways and reaching ahead: with the defaults, columns stand at x = -40, 0 and
      // 40, and rows at z = 0, 40, 80 and 120.
      tile->GetTransform().SetLocalPosition(
          {(0.5f - static_cast<float>(rain_grid_width) / 2 + static_cast<float>(j)) * rain_size, 0,
           static_cast<float>(i) * rain_size});
      auto* renderer = tile->AddComponent<MeshRenderer>();
      renderer->mesh = GetPregenMesh();
      renderer->sharedMaterials = {rain_drop_mat};
      tile->AddComponent<RzRainDrop>();
    }
}

void RzRain::Update() {
  const Camera* eye = Camera::Main();
  if (!eye) return;
  GetTransform().SetPosition(eye->GetTransform().Position());
  // Takes over the yaw alone. With the pitch too, the rain would fall askew whenever the camera
  // looks up or down.
  GetTransform().SetEulerAngles({0, eye->GetTransform().EulerAngles().y, 0});
}

void RzRain::OnDestroy() {
  for (const Ref<Mesh>& mesh : pre_gen_mesh_) Destroy(mesh);
}

void RzRainDrop::Start() {
  const Transform* root = GetTransform().Parent();
  const RzRain* rain = root && root->Parent() ? root->Parent()->GetComponent<RzRain>() : nullptr;
  // The speed then stays 0, and the tile does not fall.
  if (!rain) return;
  drop_size = rain->rain_size;
  drop_height = rain->rain_mesh_height;
  top_y = rain->rain_top_y;
  bottom_y = rain->rain_bottom_y;
  drop_speed = rain->rain_fall_speed;
  Vector3 at = GetTransform().LocalPosition();
  GetTransform().SetLocalPosition({at.x, top_y, at.z});
}

void RzRainDrop::Update() {
  Vector3 at = GetTransform().LocalPosition();
  at.y -= Time::deltaTime * drop_speed;
  // Begins again exactly at the top, without carrying the overshoot along. With the defaults, a
  // fall of 6 at a speed of 23 takes about 0.26 seconds.
  if (at.y < bottom_y) at.y = top_y;
  GetTransform().SetLocalPosition(at);
}

static void DescribeRain() {
  using R = RzRain;
  Describe<R>("RzRain", "Component")
      .Field("rain_top_y", &R::rain_top_y)
      .Field("rain_bottom_y", &R::rain_bottom_y)
      .Field("rain_mesh_height", &R::rain_mesh_height)
      .Field("rain_drop_cnt", &R::rain_drop_cnt)
      .Field("rain_drop_size", &R::rain_drop_size)
      .Field("rain_drop_flake_random", &R::rain_drop_flake_random)
      .Field("rain_size", &R::rain_size)
      .Field("rain_fall_speed", &R::rain_fall_speed)
      .Field("rain_rot", &R::rain_rot)
      .Field("rain_grid_width", &R::rain_grid_width)
      .Field("rain_grid_len", &R::rain_grid_len)
      .Field("rain_drop_mat", &R::rain_drop_mat);
  Describe<RzRainDrop>("RzRainDrop", "Component");
}
static const Description kRainTypes(&DescribeRain);
