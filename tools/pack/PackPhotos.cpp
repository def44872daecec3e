#include "PackPhotos.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/Mesh.h"
#include "engine/Types.h"

using namespace engine;

namespace pack {

namespace {

constexpr int kFiner = 3;         // pixels of the film for one of the photo, both ways
constexpr float kNearest = 0.1f;  // metres before the eye

Color Unpacked(uint32_t color) {
  auto part = [&](int shift) { return static_cast<float>(color >> shift & 255) / 255; };
  return {part(0), part(8), part(16), part(24)};
}

class Film {
 public:
  Film(const Value& shape, int width, int height, const Packer& packer)
      : packer_(packer), width_(width * kFiner), height_(height * kFiner) {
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
    pixels_.resize(static_cast<size_t>(width_ * height_));
    depths_.resize(pixels_.size(), 1e9f);
  }

  Film(const Film&) = delete;
  ~Film() {
    for (auto& [name, mesh] : meshes_) DestroyNow(mesh);
  }

  void Add(const TemplateData& node, const Matrix4& above) {
    if (!node.active) return;
    Vector3 at, angles, scale = kOne;
    for (auto& [name, value] : node.placement) {
      if (name == "localPosition") at = value.To<Vector3>();
      if (name == "localEulerAngles") angles = value.To<Vector3>();
      if (name == "localScale") scale = value.To<Vector3>();
    }
    Matrix4 place = above * Matrix4::TRS(at, Quaternion::Euler(angles), scale);
    for (const auto& part : node.components)
      if (part.type == "MeshRenderer") Draw(part, place);
    for (const TemplateData& child : node.children) Add(child, place);
  }

  Photo Develop() const {
    Photo photo{width_ / kFiner, height_ / kFiner, {}};
    for (int y = 0; y < photo.height; ++y)
      for (int x = 0; x < photo.width; ++x) {
        Color sum{0, 0, 0, 0};
        for (int i = 0; i < kFiner * kFiner; ++i) {
          const Color c =
              Unpacked(pixels_[static_cast<size_t>((y * kFiner + i / kFiner) * width_ + x * kFiner + i % kFiner)]);
          sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b, sum.a + c.a};
        }
        float full = std::max(sum.a, 1.0f);
        photo.pixels.push_back({sum.r / full, sum.g / full, sum.b / full, sum.a / (kFiner * kFiner)});
      }
    return photo;
  }

 private:
  struct Corner {
    Vector3 at;  // as the eye sees it
    Color color;
  };

  void Draw(const TemplateData::Part& part, const Matrix4& place) {
    AssetReference name;
    std::vector<AssetReference> materials;
    Color tint;
    float from = 0, to = 1e9f;
    for (auto& [field, value] : part.fields) {
      if (field == "mesh") name = value.To<AssetReference>();
      if (field == "sharedMaterials")
        for (int i = 0; i < value.Count(); ++i) materials.push_back(value[i].To<AssetReference>());
      if (field == "tint") tint = value.To<Color>();
      if (field == "showFrom") from = value.To<float>();
      if (field == "showTo") to = value.To<float>();
    }
    const float away = Distance(place.Translation(), eye_);
    if (away < from || away >= to || materials.empty()) return;
    auto& mesh = meshes_[name.ToText()];
    if (!mesh) mesh = Mesh::Read(packer_.Find(name, "mesh"));
    for (int i = 0; i < mesh->PartCount(); ++i) {
      std::string shader = ShaderOf(materials[std::min(static_cast<size_t>(i), materials.size() - 1)]);
      if (shader == "Lit" || shader == "Unlit" || shader == "Water") Draw(*mesh, i, place, tint, shader != "Unlit");
    }
  }
  std::string ShaderOf(const AssetReference& material) const {
    for (auto& [name, value] : TemplateData::Read(packer_.Find(material, "material")).placement)
      if (name == "shader") return value.ToText();
    return "Lit";
  }
  void Draw(const Mesh& mesh, int part, const Matrix4& place, Color tint, bool isLit) {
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
    }
  }
  // What lies behind the eye is cut off.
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
    auto cross = [](Vector2 u, Vector2 v) { return u.x * v.y - u.y * v.x; };
    const Vector2 p = film(a), q = film(b), r = film(c);
    const float area = cross(q - p, r - p);
    if (area >= 0) return;  // seen from behind
    auto edge = [](float value, int most) { return std::clamp(static_cast<int>(value), 0, most); };
    const int left = edge(std::min({p.x, q.x, r.x}), width_), right = edge(std::max({p.x, q.x, r.x}) + 1, width_),
              low = edge(std::min({p.y, q.y, r.y}), height_), high = edge(std::max({p.y, q.y, r.y}) + 1, height_);
    for (int y = low; y < high; ++y)
      for (int x = left; x < right; ++x) {
        Vector2 at{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
        float u = cross(r - q, at - q) / area, v = cross(p - r, at - r) / area, w = 1 - u - v;
        if (u < 0 || v < 0 || w < 0) continue;
        const float far = 1 / (u / a.at.z + v / b.at.z + w / c.at.z);
        const auto i = static_cast<size_t>(y * width_ + x);
        if (far >= depths_[i]) continue;
        depths_[i] = far;
        pixels_[i] = Color(a.color.r * u + b.color.r * v + c.color.r * w, a.color.g * u + b.color.g * v + c.color.g * w,
                           a.color.b * u + b.color.b * v + c.color.b * w, 1)
                         .Packed();
      }
  }

  const Packer& packer_;
  int width_, height_;
  Vector3 eye_, sun_;
  Matrix4 toEye_;
  float zoom_;
  Color sunColor_, skyColor_, groundColor_;
  std::vector<uint32_t> pixels_;  // 0 where nothing is seen
  std::vector<float> depths_;
  std::map<std::string, Mesh*> meshes_;
};

}  // namespace

Photo TakePhoto(const Value& shape, int width, int height, const Packer& packer) {
  Film film(shape, width, height, packer);
  const Value objects = shape["photo"];
  for (int i = 0; i < objects.Count(); ++i) film.Add(ReadNode(objects[i]), Matrix4());
  return film.Develop();
}

}  // namespace pack
