#include "PackPhotos.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "ShownModels.h"
#include "engine/Shader.h"
#include "engine/Types.h"
#include "pack/InParallel.h"

using namespace engine;

namespace pack {

namespace {

constexpr int kFiner = 3;         // pixels of the film for each pixel of the photo, in both directions
constexpr int kBand = 16;         // rows of the photo that are drawn at a time
constexpr float kNearest = 0.1f;  // metres from the eye; nearer things are cut off

Color Unpacked(uint32_t color) {
  auto part = [&](int shift) { return static_cast<float>(color >> shift & 255) / 255; };
  return {part(0), part(8), part(16), part(24)};
}

class Film {
 public:
  Film(const Value& shape, int width, int height, const Packer& packer)
      : models_(packer), width_(width * kFiner), height_(height * kFiner) {
    eye_ = shape["eye"].To<Vector3>();
    Quaternion look = Quaternion::LookRotation(shape["to"].To<Vector3>() - eye_);
    toEye_ = Matrix4::TRS(eye_, look, kOne).Inverse();
    zoom_ = static_cast<float>(height_) / 2 / std::tan(shape["view"].Or(40.0f) * kDegToRad / 2);
    const Value light = shape["light"];
    sun_ =
        Quaternion::Euler(light["rot"].IsNone() ? Vector3{40, -30, 0} : light["rot"].To<Vector3>()) * kForward * -1.0f;
    sunColor_ = ColorOf(light["sunColor"], {0.74f, 0.68f, 0.54f, 1});
    skyColor_ = ColorOf(light["skyAmbient"], {0.74f, 0.78f, 0.86f, 1});
    groundColor_ = ColorOf(light["groundAmbient"], {0.6f, 0.56f, 0.56f, 1});
  }

  void Add(const TemplateData& node) {
    models_.ForEach(node, Matrix4(), [&](const ShownPart& shown) {
      const float away = Distance(shown.place.Translation(), eye_);
      if (away < shown.from || away >= shown.to) return;
      const Shader* shader = Shader::Find(shown.shader);
      const bool isSolid = shader && (shader->depth == Depth::Hides || shown.shader == "Water");
      if (isSolid) Draw(shown, shader->IsLit());
    });
  }

  Photo Develop() const {
    if (triangles_.empty()) throw std::runtime_error("a photo shows nothing");
    Photo photo{width_ / kFiner, height_ / kFiner, {}};
    photo.pixels.resize(static_cast<size_t>(photo.width * photo.height));
    InParallel(static_cast<size_t>((photo.height + kBand - 1) / kBand), [&](size_t band) {
      const int first = static_cast<int>(band) * kBand;
      DevelopRows(photo, first, std::min(first + kBand, photo.height));
    });
    return photo;
  }

 private:
  struct Corner {
    Vector3 at;  // relative to the eye
    Color color;
  };
  struct Triangle {
    Corner corners[3];
    Vector2 film[3];
    float area;
  };
  struct Strip {
    int first, end;                // rows of the film
    std::vector<uint32_t> pixels;  // 0 where nothing was drawn
    std::vector<float> depths;
  };

  void Draw(const ShownPart& shown, bool isLit) {
    const auto& [mesh, part, place, tint, shader, from, to, castsShadow] = shown;
    std::span<const uint32_t> corners = mesh.Part(part);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      Corner triangle[3];
      for (size_t k = 0; k < 3; ++k) {
        const Vertex& vertex = mesh.vertices[corners[i + k]];
        Color color = Unpacked(vertex.color) * tint;
        if (isLit) {
          Vector3 normal = place.Direction(UnpackNormal(vertex.normal)).Normalized();
          float facing = std::max(Dot(normal, sun_), 0.0f);
          Color sky = Lerp(groundColor_, skyColor_, normal.y * 0.5f + 0.5f);
          color = color *
                  Color(sky.r + sunColor_.r * facing, sky.g + sunColor_.g * facing, sky.b + sunColor_.b * facing, 1);
        }
        triangle[k] = {toEye_.Point(place.Point(vertex.position)),
                       {std::min(color.r, 1.0f), std::min(color.g, 1.0f), std::min(color.b, 1.0f), 1}};
      }
      Clip(triangle);
      if (shader.ends_with("Cloth")) std::swap(triangle[1], triangle[2]), Clip(triangle);  // one sees both sides
    }
  }
  // Cuts off the part of a triangle that is behind the eye.
  void Clip(const Corner (&triangle)[3]) {
    Corner seen[4];
    int count = 0;
    for (int i = 0; i < 3; ++i) {
      const Corner &a = triangle[i], &b = triangle[(i + 1) % 3];
      if (a.at.z >= kNearest) seen[count++] = a;
      if ((a.at.z >= kNearest) == (b.at.z >= kNearest)) continue;
      float part = (kNearest - a.at.z) / (b.at.z - a.at.z);
      seen[count++] = {a.at + (b.at - a.at) * part, Lerp(a.color, b.color, part)};
    }
    for (int i = 2; i < count; ++i) Fill(seen[0], seen[i - 1], seen[i]);
  }
  void Fill(const Corner& a, const Corner& b, const Corner& c) {
    auto film = [&](const Corner& corner) {
      return Vector2{corner.at.x, corner.at.y} * (zoom_ / corner.at.z) +
             Vector2{static_cast<float>(width_), static_cast<float>(height_)} * 0.5f;
    };
    Triangle seen{{a, b, c}, {film(a), film(b), film(c)}, 0};
    seen.area = Cross(seen.film[1] - seen.film[0], seen.film[2] - seen.film[0]);
    if (seen.area < 0) triangles_.push_back(seen);  // others face away
  }
  static float Cross(Vector2 u, Vector2 v) { return u.x * v.y - u.y * v.x; }

  void DevelopRows(Photo& photo, int first, int end) const {
    Strip strip{first * kFiner, end * kFiner, {}, {}};
    strip.pixels.resize(static_cast<size_t>(width_ * (strip.end - strip.first)));
    strip.depths.resize(strip.pixels.size(), 1e9f);
    for (const Triangle& triangle : triangles_) Expose(triangle, strip);
    for (int y = first; y < end; ++y)
      for (int x = 0; x < photo.width; ++x) {
        Color sum{0, 0, 0, 0};
        for (int i = 0; i < kFiner * kFiner; ++i) {
          const Color c = Unpacked(
              strip
                  .pixels[static_cast<size_t>(((y - first) * kFiner + i / kFiner) * width_ + x * kFiner + i % kFiner)]);
          sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b, sum.a + c.a};
        }
        float full = std::max(sum.a, 1.0f);
        photo.pixels[static_cast<size_t>(y * photo.width + x)] = {sum.r / full, sum.g / full, sum.b / full,
                                                                  sum.a / (kFiner * kFiner)};
      }
  }
  void Expose(const Triangle& triangle, Strip& strip) const {
    const auto& [a, b, c] = triangle.corners;
    const auto& [p, q, r] = triangle.film;
    const float area = triangle.area;
    auto edge = [](float value, int least, int most) { return std::clamp(static_cast<int>(value), least, most); };
    const int low = edge(std::min({p.y, q.y, r.y}), strip.first, strip.end),
              high = edge(std::max({p.y, q.y, r.y}) + 1, strip.first, strip.end);
    if (low == high) return;
    const int left = edge(std::min({p.x, q.x, r.x}), 0, width_), right = edge(std::max({p.x, q.x, r.x}) + 1, 0, width_);
    for (int y = low; y < high; ++y)
      for (int x = left; x < right; ++x) {
        Vector2 at{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
        float u = Cross(r - q, at - q) / area, v = Cross(p - r, at - r) / area, w = 1 - u - v;
        if (u < 0 || v < 0 || w < 0) continue;
        const float far = 1 / (u / a.at.z + v / b.at.z + w / c.at.z);
        const auto i = static_cast<size_t>((y - strip.first) * width_ + x);
        if (far >= strip.depths[i]) continue;
        strip.depths[i] = far;
        strip.pixels[i] =
            Color(a.color.r * u + b.color.r * v + c.color.r * w, a.color.g * u + b.color.g * v + c.color.g * w,
                  a.color.b * u + b.color.b * v + c.color.b * w, 1)
                .Packed();
      }
  }

  ShownModels models_;
  int width_, height_;
  Vector3 eye_, sun_;
  Matrix4 toEye_;
  float zoom_;
  Color sunColor_, skyColor_, groundColor_;
  std::vector<Triangle> triangles_;
};

}  // namespace

Photo TakePhoto(const Value& shape, int width, int height, const Packer& packer) {
  Film film(shape, width, height, packer);
  const Value objects = shape["photo"];
  for (int i = 0; i < objects.Count(); ++i) film.Add(ReadNode(objects[i]));
  return film.Develop();
}

}  // namespace pack
