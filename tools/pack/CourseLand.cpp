// The land that carries the road, and the water beside it.
#include <algorithm>
#include <cmath>

#include "CourseShape.h"

using namespace engine;

namespace pack {

static constexpr float kMargin = 88;  // of land beyond the course

std::optional<float> CourseShape::GroundAt(float x, float z) const {
  std::optional<float> found;
  for (const sim::Road& road : course_.track.roads)
    for (const Section& s : road.sections)
      if (!(s.flags & Section::Tunnel) &&
          std::hypot(x - s.pos.x, z - s.pos.z) < s.wallLeft + (&road == &main_ ? 0.8f : 3))
        return found;
  for (const Face& face : faces) {
    if (!face.land) continue;
    const Vector3 &a = face.corners[0], &b = face.corners[1], &c = face.corners[2];
    float area = (b.x - a.x) * (c.z - a.z) - (c.x - a.x) * (b.z - a.z);
    if (std::abs(area) < 1e-3f) continue;
    float u = ((x - a.x) * (c.z - a.z) - (c.x - a.x) * (z - a.z)) / area,
          v = ((b.x - a.x) * (z - a.z) - (x - a.x) * (b.z - a.z)) / area;
    if (u < 0 || v < 0 || u + v > 1) continue;
    float y = a.y + (b.y - a.y) * u + (c.y - a.y) * v;
    if (!found || y > *found) found = y;
  }
  return found;
}

bool CourseShape::IsOnRoad(Vector3 at) const {
  return std::any_of(carried_.begin(), carried_.end(), [&](const Carried& road) {
    const Section* s = road.section;
    return std::hypot(at.x - s->pos.x, at.z - s->pos.z) < s->wallLeft - 0.5f;
  });
}

static float Rough(float x, float z) {
  return std::sin(x * 0.061f + 1) * std::sin(z * 0.055f + 2) + 0.35f * std::sin(x * 0.17f + z * 0.13f);
}

float CourseShape::Hills(float x, float z, float away) const {
  float sum = 0;
  for (const Hill& hill : hills_)
    sum += hill.height *
           Smooth((hill.radius - std::hypot(x - hill.x, z - hill.z) * (1 + 0.12f * Rough(x * 3, z * 3))) / hill.edge) *
           Smooth((away - 5) / std::max(14.0f, hill.edge / 2));  // they leave room for the road
  return sum;
}

// Between roads the land runs from one to the other. Further away it goes to `level` (or up by `rise`) over so many
// metres, with hills on it.
CourseShape::Spot CourseShape::SpotAt(float x, float z, bool meetsRoad) const {
  Spot spot{{x, 0, z}, 1e9f};
  float sum = 0, weights = 0, roof = 0;
  const Section* nearest = nullptr;
  for (auto [s, i] : carried_) {
    float away = std::hypot(x - s->pos.x, z - s->pos.z) - s->wallLeft,
          weight = std::pow(std::max(away, 0.0f) + 2, -4.0f);
    bool roofed = first_ >= 0 && i > first_ + 2 && i < last_ - 2;
    float above =
        roofed ? 14 + 12 * std::sin(kPi * static_cast<float>(i - first_) / static_cast<float>(last_ - first_)) : 0;
    sum += weight * (s->pos.y + above), weights += weight, roof += roofed ? weight : 0;
    if (away < spot.away) spot.away = away, nearest = s, spot.roofed = roofed;
  }
  const Value shore = look_["land"][IsInside(x, z) ? "inside" : "outside"];
  float y = sum / weights, beyond = std::max(spot.away - 3, 0.0f), rough = Rough(x, z);
  float far = Smooth(beyond / shore["over"].Or(40.0f)), uneven = rough * shore["rough"].Or(1.0f);
  if (Value level = shore["level"]; !level.IsNone())
    y += (level.To<float>() - y + uneven) * far * (1 - 0.85f * roof / weights);
  else
    y += (shore["rise"].Or(0.0f) + uneven) * far + std::min(beyond / 4, 1.0f) * (2.6f + 2 * rough);
  y += Hills(x, z, spot.away);
  const float snap = cell_ * 0.76f;
  if (spot.roofed) {
    if (spot.away < 4) y = std::max(y, nearest->pos.y + 11);
  } else if (std::abs(Dot(Vector3{x, 0, z} - Of(nearest->pos), Of(nearest->forward))) > 2 * sim::kSpacing) {
    spot.away = std::max(spot.away, 0.1f);  // before the end of a road, as below a bridge
  } else if (meetsRoad && std::abs(spot.away) < snap) {
    // Onto the edge of the road, so that the land ends where the road begins.
    Vector3 middle = Of(nearest->pos), way = Of(nearest->forward), right = Of(nearest->right),
            from = Vector3{x, middle.y, z} - middle;
    Vector3 edge = middle + right * ((nearest->wallLeft + 0.2f) * (Dot(from, right) < 0 ? -1.0f : 1.0f));
    spot.at = edge + way * Dot(from, way) - kUp * 0.2f;
    spot.away = 0;
    return spot;
  }
  // Bridges stand free.
  for (const sim::Road& road : course_.track.roads)
    for (const Section& s : road.sections)
      if ((s.flags & Section::Bridge || (trestle_ && &road != &main_)) && std::hypot(x - s.pos.x, z - s.pos.z) < 11)
        y = std::min(y, s.pos.y - 5);
  spot.at.y = y;
  return spot;
}

// Land and water are drawn on one grid.
Vector3 CourseShape::GridPoint(int column, int row) const {
  return {low_.x - kMargin + static_cast<float>(column) * cell_, waterLevel_,
          low_.z - kMargin + static_cast<float>(row) * cell_};
}

void CourseShape::PaintLand() {
  constexpr float kSunk = 0.4f;  // nobody sees what lies deeper
  auto columns = static_cast<int>((high_.x - low_.x + 2 * kMargin) / cell_),
       rows = static_cast<int>((high_.z - low_.z + 2 * kMargin) / cell_);
  std::vector<Spot> spots;
  for (int r = 0; r <= rows; ++r)
    for (int c = 0; c <= columns; ++c) spots.push_back(SpotAt(GridPoint(c, r).x, GridPoint(c, r).z));
  const Ink meadow = Paint("meadow"), rock = Paint("rock");
  auto triangle = [&](const Spot& a, const Spot& b, const Spot& c) {
    bool roofed = (a.roofed && a.away < 0) || (b.roofed && b.away < 0) || (c.roofed && c.away < 0);
    int low = 0, within = 0;
    for (const Spot* s : {&a, &b, &c}) low += !s->roofed && s->away <= 0, within += !s->roofed && s->away < 0;
    if (within > 0 || (roofed && low > 0) || (low == 3 && IsOnRoad((a.at + b.at + c.at) / 3))) return;
    if (std::max({a.at.y, b.at.y, c.at.y}) < waterLevel_ - kSunk) return;
    Face face{{a.at, b.at, c.at, c.at}, meadow};
    if (face.Normal().y < 0) std::swap(face.corners[0], face.corners[1]);
    if (face.Normal().y < 0.66f) face.ink = rock;
    // No two faces are quite alike.
    Vector3 middle = face.Middle();
    float shade = 1 + 0.06f * std::sin(middle.x * 1.7f + middle.y * 2.3f) * std::sin(middle.z * 1.9f);
    face.ink.color = face.ink.color * Color(shade, shade, shade, 1);
    face.land = true;
    faces.push_back(face);
    PaintSurf(face);
  };
  for (int r = 0; r < rows; ++r)
    for (int c = 0; c < columns; ++c) {
      const Spot* s = &spots[static_cast<size_t>(r * (columns + 1) + c)];
      const Spot *right = s + 1, *up = s + columns + 1, *over = up + 1;
      if ((r + c) % 2)
        triangle(*s, *up, *right), triangle(*up, *over, *right);
      else
        triangle(*s, *up, *over), triangle(*s, *over, *right);
    }
  if (waterLevel_ > -1e8f) PaintWater(spots, columns, rows);
}

// Sand along the water, snow on the heights.
Color CourseShape::LandColor(const Face& face, Vector3 at) const {
  Color color = face.ink.color;
  float wave = std::sin(at.x * 0.13f) + std::sin(at.z * 0.11f + 1);
  if (face.Normal().y < 0.66f) {  // rock lies in layers
    float layer = 1 + 0.06f * std::sin(at.y * 0.8f + 0.5f * wave);
    color = color * Color(layer, layer, layer, 1);
  }
  if (Value beach = look_["land"]["beach"]; !beach.IsNone() && face.Normal().y > 0.66f) {
    float high = Smooth((at.y - beach.To<float>() - 0.4f * wave) / 1.2f);
    color = Lerp(Lerp(Paint("wetsand").color, Paint("sand").color, (at.y - waterLevel_) / 0.6f), color, high);
  }
  if (Value snow = look_["land"]["snow"]; !snow.IsNone())
    color = Lerp(color, Color(1, 1, 1, 1), Smooth((at.y - snow.To<float>() - 1.5f * wave) / 7));
  return color;
}

// A white line where the water touches the land, and a thinner one before it.
void CourseShape::PaintSurf(const Face& face) {
  if (look_["paint"]["surf"].IsNone()) return;
  Vector3 ends[2];
  int found = 0;
  for (int i = 0; i < 3 && found < 2; ++i) {
    Vector3 a = face.corners[i], b = face.corners[(i + 1) % 3];
    if ((a.y < waterLevel_) != (b.y < waterLevel_)) ends[found++] = Lerp(a, b, (waterLevel_ - a.y) / (b.y - a.y));
  }
  if (found < 2) return;
  const Ink surf = Paint("surf");
  auto height = [&](Vector3 at, float x, float z) { return SpotAt(at.x + x, at.z + z, false).at.y; };
  auto out = [&](Vector3 at) {  // towards deeper water, the same for the neighbour
    constexpr float kAside = 4;
    return Vector3{height(at, -kAside, 0) - height(at, kAside, 0), 0, height(at, 0, -kAside) - height(at, 0, kAside)}
        .Normalized();
  };
  Vector3 ways[2] = {out(ends[0]), out(ends[1])};
  auto line = [&](float from, float wide, float wobble) {
    Vector3 p[4];
    for (int i = 0; i < 2; ++i) {
      float swell = wobble * std::sin(ends[i].x * 0.11f + ends[i].z * 0.13f);
      p[i] = ends[i] + ways[i] * (from + swell) + kUp * 0.17f;
      p[3 - i] = p[i] + ways[i] * (wide + 0.4f * swell);
    }
    Quad(p[0], p[1], p[2], p[3], kUp, surf);
  };
  line(-0.5f, 1.5f, 0.35f);
  Vector3 far = ends[0] + ways[0] * 9;
  if (height(far, 0, 0) < waterLevel_ - 2) line(2.8f, 0.45f, 0.8f);
}

// Lighter where it is shallow.
void CourseShape::PaintWater(const std::vector<Spot>& spots, int columns, int rows) {
  const Color shallow = Paint("shallows").color, middle = Paint("lagoon").color, deep = Paint("deep").color;
  auto spotAt = [&](int c, int r) -> const Spot& { return spots[static_cast<size_t>(r * (columns + 1) + c)]; };
  auto vertex = [&](int c, int r) {
    float depth = waterLevel_ - spotAt(c, r).at.y;
    return WaterVertex{GridPoint(c, r),
                       Lerp(Lerp(shallow, middle, Smooth((depth + 0.3f) / 2.6f)), deep, Smooth((depth - 3) / 6))};
  };
  auto paint = [&](int c, int r, int size) {
    water.insert(water.end(), {vertex(c, r), vertex(c, r + size), vertex(c + size, r + size), vertex(c + size, r)});
  };
  // How many points of a square lie as deep as that.
  auto countBelow = [&](int c, int r, int size, float depth) {
    int count = 0;
    for (int i = 0; i <= size; ++i)
      for (int k = 0; k <= size; ++k) count += spotAt(c + k, r + i).at.y < waterLevel_ - depth;
    return count;
  };
  constexpr int kStep = 2, kWide = 2 * kStep, kPoints = (kWide + 1) * (kWide + 1);
  for (int r = 0; r + kStep <= rows; r += kStep)
    for (int c = 0; c + kStep <= columns; c += kStep) {
      // Far from the land one piece does for four.
      int r0 = r / kWide * kWide, c0 = c / kWide * kWide;
      if (r0 + kWide <= rows && c0 + kWide <= columns && countBelow(c0, r0, kWide, 8) == kPoints) {
        if (r == r0 && c == c0) paint(c, r, kWide);
      } else if (countBelow(c, r, kStep, -0.3f) > 0) {
        paint(c, r, kStep);
      }
    }
  if (look_["water"]["sea"].Or(false)) PaintSea(columns / kStep * kStep, rows / kStep * kStep);
}

// From the water round the land to the horizon.
void CourseShape::PaintSea(int right, int top) {
  const Color deep = Paint("deep").color;
  Vector3 centre = (GridPoint(0, 0) + GridPoint(right, top)) * 0.5f;
  auto rings = [&](Vector3 a, Vector3 b) {
    constexpr float kReach[] = {0.98f, 1.3f, 2, 4, 9};
    for (int i = 0; i < 4; ++i) {
      auto at = [&](Vector3 edge, int k) {
        return WaterVertex{centre + (edge - centre) * kReach[k] - kUp * 0.2f, deep};
      };
      water.insert(water.end(), {at(a, i), at(a, i + 1), at(b, i + 1), at(b, i)});
    }
  };
  constexpr int kFar = 8;  // pieces of the land's grid at a time
  for (int c = 0, d; c < right; c = d) {
    d = std::min(c + kFar, right);
    rings(GridPoint(d, 0), GridPoint(c, 0));
    rings(GridPoint(c, top), GridPoint(d, top));
  }
  for (int r = 0, d; r < top; r = d) {
    d = std::min(r + kFar, top);
    rings(GridPoint(0, r), GridPoint(0, d));
    rings(GridPoint(right, d), GridPoint(right, r));
  }
}

}  // namespace pack
