#include "engine/Collider.h"

#include <algorithm>

#include "engine/ComponentLists.h"
#include "engine/Time.h"

namespace engine {

namespace {

// A collider that moved faster than this was teleported, so it touches nothing on the way.
constexpr float kFastest = 200;  // metres a second

std::vector<Collider*>& All() {
  static auto* all = new std::vector<Collider*>;
  return *all;
}

float Reach(const Box& box, Vector3 axis) {
  return std::abs(Dot(box.toSide[0], axis)) + std::abs(Dot(box.toSide[1], axis)) + std::abs(Dot(box.toSide[2], axis));
}

Bounds BoundsOf(const Box& box) {
  Vector3 reach{Reach(box, kRight), Reach(box, kUp), Reach(box, kForward)};
  return {box.center - reach, box.center + reach};
}

bool Overlap(const Bounds& a, const Bounds& b) {
  return a.min.x <= b.max.x && b.min.x <= a.max.x && a.min.y <= b.max.y && b.min.y <= a.max.y && a.min.z <= b.max.z &&
         b.min.z <= a.max.z;
}

void Tell(Collider& collider, Collider& other, bool enters) {
  auto& components = collider.Owner().Components();
  for (size_t i = 0; i < components.size(); ++i) {
    if (!components[i]->IsRunning()) continue;
    Guarded(enters ? "OnTriggerEnter" : "OnTriggerExit", *components[i],
            [&] { enters ? components[i]->OnTriggerEnter(other) : components[i]->OnTriggerExit(other); });
  }
}

}  // namespace

// Two boxes are apart as long as a plane fits between them. For each possible direction of such a plane, this finds the
// part of the way along which the boxes overlap in that direction. They touch if all these parts have some of the way
// in common.
std::optional<float> Meets(const Box& moving, Vector3 way, const Box& other) {
  Vector3 between = other.center - moving.center;
  float first = 0, last = 1;
  auto meetAlong = [&](Vector3 axis) {
    float reach = Reach(moving, axis) + Reach(other, axis), distance = Dot(between, axis), speed = Dot(way, axis);
    if (speed == 0) return std::abs(distance) <= reach;
    float from = (distance - reach) / speed, to = (distance + reach) / speed;
    first = std::max(first, std::min(from, to));
    last = std::min(last, std::max(from, to));
    return first <= last;
  };
  for (const Box* box : {&moving, &other})
    for (int i = 0; i < 3; ++i)
      if (!meetAlong(Cross(box->toSide[i], box->toSide[(i + 1) % 3]))) return {};
  for (Vector3 side : moving.toSide)
    for (Vector3 otherSide : other.toSide)
      // The cross product of parallel sides is only rounding error, and the axes of the faces have covered this case.
      if (Vector3 axis = Cross(side, otherSide);
          axis.LengthSquared() > 1e-6f * side.LengthSquared() * otherSide.LengthSquared() && !meetAlong(axis))
        return {};
  return first;
}

Bounds Collider::WorldBounds() const { return BoundsOf(WorldBox()); }

Box BoxCollider::WorldBox() const {
  const Matrix4& world = GetTransform().LocalToWorld();
  auto half = [](float length) { return std::max(length / 2, 0.0001f); };  // a flat box still has three directions
  return {world.Point(center),
          {world.Direction({half(size.x), 0, 0}), world.Direction({0, half(size.y), 0}),
           world.Direction({0, 0, half(size.z)})}};
}

std::vector<Collider*> Collider::Along(const Ray& ray, float length, uint32_t layers) {
  std::vector<std::pair<float, Collider*>> met;
  for (Collider* collider : All())
    if (layers >> (collider->Owner().layer & 31) & 1)
      if (auto part = Meets({ray.origin, {}}, ray.direction * length, collider->WorldBox()))
        met.emplace_back(*part, collider);
  std::stable_sort(met.begin(), met.end(), [](auto& a, auto& b) { return a.first < b.first; });
  std::vector<Collider*> colliders;
  for (auto& [part, collider] : met) colliders.push_back(collider);
  return colliders;
}

void Collider::OnEnable() {
  All().push_back(this);
  placed_ = false;
}
void Collider::OnDisable() {
  std::erase(All(), this);
  inside_.clear();
}

void Collider::Place() {
  Vector3 before = box_.center;
  box_ = WorldBox();
  way_ = placed_ ? box_.center - before : Vector3{};
  if (way_.Length() > kFastest * std::max(Time::deltaTime, Time::fixedDeltaTime)) way_ = {};
  placed_ = true;
  swept_ = BoundsOf(box_);
  Bounds start{swept_.min - way_, swept_.max - way_};
  swept_.Add(start.min);
  swept_.Add(start.max);
}

bool Collider::Touches(const Collider& body) const {
  if (!Overlap(swept_, body.swept_)) return false;
  Vector3 way = body.way_ - way_;
  Box start = body.box_;
  start.center -= way;
  return Meets(start, way, box_).has_value();
}

void Collider::StepAll() {
  struct News {
    Ref<Collider> trigger, body;
    bool enters;
  };
  static std::vector<News> news;  // reported after all tests, because listeners may enable and disable colliders
  static std::vector<Collider*> triggers, bodies;
  constexpr size_t kUsualNews = 64;
  news.reserve(kUsualNews);
  triggers.clear();
  bodies.clear();
  for (Collider* collider : All()) {
    collider->Place();
    (collider->isTrigger ? triggers : bodies).push_back(collider);
  }
  for (Collider* trigger : triggers) {
    auto& inside = trigger->inside_;
    std::erase_if(inside, [&](const Ref<Collider>& body) {
      bool stays = body && body->IsRunning() && !body->isTrigger && trigger->Touches(*body);
      if (body && !stays) news.push_back({trigger, body, false});
      return !stays;
    });
    for (Collider* body : bodies) {
      if (!trigger->Touches(*body)) continue;
      if (std::find(inside.begin(), inside.end(), body) != inside.end()) continue;
      inside.push_back(body);
      news.push_back({trigger, body, true});
    }
  }
  for (auto& [trigger, body, enters] : news) {
    if (trigger && body) Tell(*trigger, *body, enters);
    if (trigger && body) Tell(*body, *trigger, enters);
  }
  news.clear();
}

void DescribeColliders() {
  Describe<Collider>("Collider", "Component").Field("isTrigger", &Collider::isTrigger);
  Describe<BoxCollider>("BoxCollider", "Collider")
      .Field("center", &BoxCollider::center)
      .Field("size", &BoxCollider::size);
}

}  // namespace engine
