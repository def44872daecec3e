/*
 * Draws a still picture of placed models in software, triangle by triangle. TakePhoto sets up a
 * Film with the eye, the light and perhaps air, then adds the objects: their mesh parts are lit at
 * the corners, moved into the eye's space, clipped, projected and kept in a solid or a laid list.
 * Develop comes after that, because its bands of rows run in parallel and only read those lists.
 * Each band fills a strip finer than the photo, averages it down and blends it over the sky, or
 * over nothing if there is no air. Rows count from the bottom.
 */
#include "PackPhotos.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "PackPictures.h"
#include "ShownModels.h"
#include "engine/Shader.h"
#include "engine/Types.h"
#include "pack/InParallel.h"

using namespace engine;

namespace pack {

namespace {

// A photo pixel averages 3 * 3 = 9 film pixels, so time and memory grow with the square of this.
constexpr int kFiner = 3;         // pixels of the film for each pixel of the photo, in both directions
// Smaller bands need less memory for their strips, but walk over all triangles more often.
constexpr int kBand = 16;         // rows of the photo that are drawn at a time
// Must stay above zero, because Fill and DepthAt divide by a corner's depth.
constexpr float kNearest = 0.1f;  // metres from the eye; nearer things are cut off

// Red is in the lowest byte and alpha in the highest.
Color Unpacked(uint32_t color) {
  auto part = [&](int shift) { return static_cast<float>(color >> shift & 255) * (1.0f / 255); };
  return {part(0), part(8), part(16), part(24)};
}

// Between the nearest four pixels; a picture goes on beyond its edges as it begins.
Color ColorAt(const Texture& picture, Vector2 at) {
  // Colours belong to the middles of pixels, hence the half: in a picture 4 wide, 0.5 becomes 1.5,
  // halfway between columns 1 and 2.
  const float x = at.x * static_cast<float>(picture.Width()) - 0.5f,
              y = at.y * static_cast<float>(picture.Height()) - 0.5f;
  auto pixel = [&](float right, float up) {
    // The second remainder is for negative places: with size 4, -1 % 4 is -1, and (-1 + 4) % 4 is
    // 3, the last pixel.
    auto inside = [](float place, int size) { return (static_cast<int>(place) % size + size) % size; };
    const int column = inside(std::floor(x) + right, picture.Width()),
              row = inside(std::floor(y) + up, picture.Height());
    return Unpacked(picture.Pixels()[static_cast<size_t>(row * picture.Width() + column)]);
  };
  const float right = x - std::floor(x);
  return Lerp(Lerp(pixel(0, 0), pixel(1, 0), right), Lerp(pixel(0, 1), pixel(1, 1), right), y - std::floor(y));
}

class Film {
 public:
  Film(const Value& shape, int width, int height, Packer& packer)
      : packer_(packer), models_(packer), width_(width * kFiner), height_(height * kFiner) {
    eye_ = shape["eye"].To<Vector3>();
    look_ = Quaternion::LookRotation(shape["to"].To<Vector3>() - eye_);
    toEye_ = Matrix4::TRS(eye_, look_, kOne).Inverse();
    // Film pixels per metre sideways at a depth of one metre. "view" is the whole angle from
    // bottom to top, so a wider photo shows more at the sides: 300 rows at 40 degrees give 150 /
    // tan(20°), about 412.
    zoom_ = static_cast<float>(height_) / 2 / std::tan(shape["view"].Or(40.0f) * kDegToRad / 2);
    const Value light = shape["light"];
    // Points towards the sun, against its light, so that its dot product with a normal is positive
    // on the lit side.
    sun_ =
        Quaternion::Euler(light["rot"].IsNone() ? Vector3{40, -110, 0} : light["rot"].To<Vector3>()) * kForward * -1.0f;
    sunColor_ = ColorOf(light["sunColor"], {0.58f, 0.53f, 0.42f, 1});
    skyColor_ = ColorOf(light["skyAmbient"], {0.74f, 0.78f, 0.86f, 1});
    groundColor_ = ColorOf(light["groundAmbient"], {0.6f, 0.56f, 0.56f, 1});
    if (!light["skyTop"].IsNone()) air_ = ReadAir(light);
    // Has to stay the last step, since the constructor ends here without a cover and cover_
    // remains null.
    if (light["cover"].IsNone()) return;
    cover_ = &packer.FindPicture(light["cover"].To<AssetReference>());
    coverArea_ = light["coverArea"].To<Vector4>();
  }

  void Add(const TemplateData& node) {
    models_.ForEach(node, Matrix4(), [&](const ShownPart& shown) {
      // Measured to the part's origin, not to its nearest surface. `from` is included and `to` is
      // not, so of two ranges that meet at 50 only the farther one shows at exactly 50.
      const float away = Distance(shown.place.Translation(), eye_);
      if (away < shown.from || away >= shown.to) return;
      const Shader* shader = Shader::Find(shown.shader);
      // Water joins the solid things whatever its depth mode, and so comes out opaque. Parts whose
      // shader is not found are left out.
      if (shader && (shader->depth == Depth::Hides || shown.shader == "Water")) Draw(shown, *shader, solid_);
      if (shader && shader->depth == Depth::Lies && shader->blending == Blending::Mix) Draw(shown, *shader, laid_);
    });
  }

  Photo Develop() const {
    // Laid triangles alone do not count.
    if (solid_.empty()) throw std::runtime_error("a photo shows nothing");
    Photo photo{width_ / kFiner, height_ / kFiner, {}};
    photo.pixels.resize(static_cast<size_t>(photo.width * photo.height));
    // Rounds up, so 100 rows make 7 bands, the last with 4 rows. No two bands write the same row,
    // which is why they need no lock.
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
    Vector2 uv;
  };
  struct Triangle {
    Corner corners[3];
    const Texture* picture;
    Vector2 film[3];
    // Twice the area on the film, with a sign that tells which way the corners turn; negative in
    // every triangle that is kept.
    float area;
  };
  using Triangles = std::vector<Triangle>;
  // What fills the picture between things, and takes those that are far away.
  struct Air {
    Color skyTop, skyHorizon, fogColor;
    float fogStart, fogEnd;
  };
  static Air ReadAir(const Value& light) {
    return {ColorOf(light["skyTop"]), ColorOf(light["skyHorizon"]), ColorOf(light["fogColor"]),
            light["fogStart"].To<float>(), light["fogEnd"].To<float>()};
  }
  struct Strip {
    int first, end;                // rows of the film
    std::vector<uint32_t> pixels;  // 0 where nothing was drawn
    std::vector<float> depths;
  };

  // What is to be seen on a surface: shades on the ground, emblems on flags, arrows on pads. Other materials have small
  // patterns, which nobody misses.
  const Texture* PictureOf(const ShownPart& shown, const Shader& shader) const {
    // Null if the light has no cover; the ground then shows just its corner colours.
    if (shown.shader.ends_with("Ground")) return cover_;
    const bool isPainted = !shown.picture.name.empty() && !shader.IsLit();
    return isPainted ? &packer_.FindPicture(shown.picture) : nullptr;
  }

  void Draw(const ShownPart& shown, const Shader& shader, Triangles& list) {
    const Texture* picture = PictureOf(shown, shader);
    const Matrix4& place = shown.place;
    // A mirrored place reverses the turn of the corners, and Fill would drop the front sides
    // unless two corners were swapped back.
    const bool isMirrored = TurnsInsideOut(place);
    std::span<const uint32_t> corners = shown.mesh.Part(shown.part);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      Corner triangle[3];
      for (size_t k = 0; k < 3; ++k) {
        const Vertex& vertex = shown.mesh.vertices[corners[i + k]];
        Color color = Unpacked(vertex.color) * shown.tint;
        // Light is worked out per corner and may go above 1 here; Shown cuts it off after mixing.
        if (shader.IsLit()) {
          Vector3 normal = place.Direction(UnpackNormal(vertex.normal)).Normalized();
          float facing = std::max(Dot(normal, sun_), 0.0f);
          // A normal straight up takes all of the sky colour, one straight down all of the ground
          // colour, a level one half of each.
          Color sky = Lerp(groundColor_, skyColor_, normal.y * 0.5f + 0.5f);
          color = color *
                  Color(sky.r + sunColor_.r * facing, sky.g + sunColor_.g * facing, sky.b + sunColor_.b * facing, 1);
        }
        const Vector3 at = place.Point(vertex.position);
        triangle[k] = {toEye_.Point(at), color, vertex.uv};
        // The cover is laid out by world x and z instead of the mesh's own uv, so it runs on from
        // one ground part to the next.
        if (picture == cover_)
          triangle[k].uv = {(at.x - coverArea_.x) * coverArea_.z, (at.z - coverArea_.y) * coverArea_.w};
      }
      if (isMirrored) std::swap(triangle[1], triangle[2]);
      Clip(triangle, picture, list);
      if (shown.shader != "Cloth") continue;
      std::swap(triangle[1], triangle[2]);  // one sees both sides
      Clip(triangle, picture, list);
    }
  }
  // Cuts off the part of a triangle that is behind the eye.
  void Clip(const Corner (&triangle)[3], const Texture* picture, Triangles& list) const {
    // One cut through a triangle leaves at most four corners.
    Corner seen[4];
    int count = 0;
    for (int i = 0; i < 3; ++i) {
      const Corner &a = triangle[i], &b = triangle[(i + 1) % 3];
      if (a.at.z >= kNearest) seen[count++] = a;
      // Only an edge that crosses the limit gets a new corner, so the division below is never by
      // zero.
      if ((a.at.z >= kNearest) == (b.at.z >= kNearest)) continue;
      // From depth -0.9 to 1.1 this is (0.1 + 0.9) / 2 = 0.5, the middle of the edge.
      float part = (kNearest - a.at.z) / (b.at.z - a.at.z);
      seen[count++] = {a.at + (b.at - a.at) * part, Lerp(a.color, b.color, part), a.uv + (b.uv - a.uv) * part};
    }
    // Corners were kept in order, so a fan from the first one keeps the turn that Fill tests.
    for (int i = 2; i < count; ++i) Fill(seen[0], seen[i - 1], seen[i], picture, list);
  }
  void Fill(const Corner& a, const Corner& b, const Corner& c, const Texture* picture, Triangles& list) const {
    auto film = [&](const Corner& corner) {
      return Vector2{corner.at.x, corner.at.y} * (zoom_ / corner.at.z) +
             Vector2{static_cast<float>(width_), static_cast<float>(height_)} * 0.5f;
    };
    Triangle seen{{a, b, c}, picture, {film(a), film(b), film(c)}, 0};
    seen.area = Cross(seen.film[1] - seen.film[0], seen.film[2] - seen.film[0]);
    // Triangles without area go too, which lets PartsAt divide by it.
    if (seen.area < 0) list.push_back(seen);  // others face away
  }
  static float Cross(Vector2 u, Vector2 v) { return u.x * v.y - u.y * v.x; }

  Strip Exposed(int first, int end) const {
    Strip strip{first * kFiner, end * kFiner, {}, {}};
    strip.pixels.resize(static_cast<size_t>(width_ * (strip.end - strip.first)));
    strip.depths.resize(strip.pixels.size(), 1e9f);
    // Finds the nearest triangle first and colours afterwards, so that each pixel is coloured once
    // however many solid things lie behind each other.
    std::vector<const Triangle*> nearest(strip.pixels.size());
    for (const Triangle& triangle : solid_)
      Expose(triangle, strip, [&](size_t i, float far) { strip.depths[i] = far, nearest[i] = &triangle; });
    auto pointAt = [&](size_t i) {
      const int place = static_cast<int>(i);
      return Vector2{static_cast<float>(place % width_) + 0.5f,
                     static_cast<float>(strip.first + place / width_) + 0.5f};
    };
    for (size_t i = 0; i < nearest.size(); ++i) {
      if (!nearest[i]) continue;
      Color color = Shown(*nearest[i], pointAt(i));
      // Solid things hide fully, whatever alpha their colours carry; DevelopRows counts this alpha
      // as coverage.
      color.a = 1;
      strip.pixels[i] = color.Packed();
    }
    // Needs the finished solid depths. It leaves them unchanged, so decals hide behind solid
    // things but blend over each other in the order they were added.
    for (const Triangle& triangle : laid_)
      Expose(triangle, strip, [&](size_t i, float) {
        Color under = Unpacked(strip.pixels[i]);
        Blend(under, Shown(triangle, pointAt(i)));
        strip.pixels[i] = under.Packed();
      });
    return strip;
  }
  void DevelopRows(Photo& photo, int first, int end) const {
    const Strip strip = Exposed(first, end);
    for (int y = first; y < end; ++y)
      for (int x = 0; x < photo.width; ++x) {
        // Colours are weighted by alpha, so empty film pixels do not darken an edge: with 6 of 9
        // covered, the colour is the mean of those 6 and the alpha is 6 / 9.
        Color sum{0, 0, 0, 0};
        for (int i = 0; i < kFiner * kFiner; ++i) {
          const Color c = Unpacked(
              strip
                  .pixels[static_cast<size_t>(((y - first) * kFiner + i / kFiner) * width_ + x * kFiner + i % kFiner)]);
          sum = {sum.r + c.r * c.a, sum.g + c.g * c.a, sum.b + c.b * c.a, sum.a + c.a};
        }
        // Keeps the division valid where nothing was drawn.
        float full = std::max(sum.a, 0.001f);
        Color& pixel = photo.pixels[static_cast<size_t>(y * photo.width + x)];
        pixel = air_ ? SkyAt(x, y) : Color{0, 0, 0, 0};
        Blend(pixel, {sum.r / full, sum.g / full, sum.b / full, sum.a / (kFiner * kFiner)});
      }
  }
  // From the eye through a point of the film.
  Vector3 Way(float x, float y) const {
    return {x - static_cast<float>(width_) / 2, y - static_cast<float>(height_) / 2, zoom_};
  }
  Color SkyAt(int x, int y) const {
    auto middle = [](int pixel) { return (static_cast<float>(pixel) + 0.5f) * kFiner; };
    // Turned into the world, so the horizon stays level when the eye tilts; below it, the clamp
    // gives the plain horizon colour.
    const float up = Clamp01((look_ * Way(middle(x), middle(y)).Normalized()).y);
    // The second factor eases in the change just above the horizon: at 0.06 the power gives about
    // 0.21, and half of that is used.
    return Lerp(air_->skyHorizon, air_->skyTop, std::pow(up, 0.55f) * Clamp01(up / 0.12f));
  }
  Color InFog(Color color, float away) const {
    const float fog = Clamp01((away - air_->fogStart) / (air_->fogEnd - air_->fogStart)), alpha = color.a;
    // Squared, so fog begins slowly: halfway between start and end it takes a quarter.
    color = Lerp(color, air_->fogColor, fog * fog);
    color.a = alpha;
    return color;
  }
  // How much each corner of a triangle counts in a point of the film, and how far that is from the eye.
  static Vector3 PartsAt(const Triangle& triangle, Vector2 at) {
    const auto& [p, q, r] = triangle.film;
    // Each corner's share is the area between the point and the opposite edge, over the whole.
    // Inside, both areas are negative, so the shares are positive.
    const float u = Cross(r - q, at - q) / triangle.area, v = Cross(p - r, at - r) / triangle.area;
    return {u, v, 1 - u - v};
  }
  static float DepthAt(const Triangle& triangle, Vector3 parts) {
    const auto& [a, b, c] = triangle.corners;
    // Depth does not change evenly across the film, but 1 / depth does: midway between depths 1
    // and 3 it is 1 / (0.5 + 0.5 / 3) = 1.5, not 2.
    return 1 / (parts.x / a.at.z + parts.y / b.at.z + parts.z / c.at.z);
  }
  // Calls back for each pixel where nothing nearer was drawn.
  template <typename Call>
  void Expose(const Triangle& triangle, const Strip& strip, Call call) const {
    const auto& [p, q, r] = triangle.film;
    auto edge = [](float value, int least, int most) { return std::clamp(static_cast<int>(value), least, most); };
    // Cut to the strip's rows, so that each band draws its own piece of a large triangle. The
    // added 1 makes the end exclusive.
    const int low = edge(std::min({p.y, q.y, r.y}), strip.first, strip.end),
              high = edge(std::max({p.y, q.y, r.y}) + 1, strip.first, strip.end);
    if (low == high) return;
    const int left = edge(std::min({p.x, q.x, r.x}), 0, width_), right = edge(std::max({p.x, q.x, r.x}) + 1, 0, width_);
    for (int y = low; y < high; ++y)
      for (int x = left; x < right; ++x) {
        const Vector3 parts = PartsAt(triangle, {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f});
        if (parts.x < 0 || parts.y < 0 || parts.z < 0) continue;
        const float far = DepthAt(triangle, parts);
        const auto i = static_cast<size_t>((y - strip.first) * width_ + x);
        // The solid pass changes these depths in `call`, so later triangles are tested against
        // them. At equal depth the earlier triangle stays.
        if (far < strip.depths[i]) call(i, far);
      }
  }
  // What a triangle shows in a point of the film.
  Color Shown(const Triangle& triangle, Vector2 at) const {
    const auto& [a, b, c] = triangle.corners;
    const Vector3 parts = PartsAt(triangle, at);
    const float far = DepthAt(triangle, parts);
    auto mix = [&](float x, float y, float z) { return std::min(x * parts.x + y * parts.y + z * parts.z, 1.0f); };
    Color color{mix(a.color.r, b.color.r, c.color.r), mix(a.color.g, b.color.g, c.color.g),
                mix(a.color.b, b.color.b, c.color.b), mix(a.color.a, b.color.a, c.color.a)};
    // Places in a picture get nearer to each other with the distance.
    if (triangle.picture)
      color = Painted(color, *triangle.picture,
                      (a.uv * (parts.x / a.at.z) + b.uv * (parts.y / b.at.z) + c.uv * (parts.z / c.at.z)) * far);
    // Depth is measured straight ahead, while fog needs the true distance: at 45 degrees to the
    // side, a depth of 10 is about 14.1 away.
    return air_ ? InFog(color, far * Way(at.x, at.y).Length() / zoom_) : color;
  }
  Color Painted(Color color, const Texture& picture, Vector2 uv) const {
    const Color own = ColorAt(picture, uv);
    if (&picture != cover_) return color * own;
    // As "Ground" does: 0.5 leaves the ground as it is, and its alpha says how much of this it takes.
    auto covered = [&](float ground, float cover) { return std::min(ground * Lerp(1, cover * 2, color.a), 1.0f); };
    // Ground 0.4 under cover 0.75 becomes 0.6 at alpha 1 and 0.5 at alpha 0.5. Alpha is used up as
    // that share, so the result is opaque.
    return {covered(color.r, own.r), covered(color.g, own.g), covered(color.b, own.b), 1};
  }

  Packer& packer_;
  ShownModels models_;
  int width_, height_;
  Vector3 eye_, sun_;
  Quaternion look_;
  Matrix4 toEye_;
  float zoom_;
  Color sunColor_, skyColor_, groundColor_;
  std::optional<Air> air_;
  // Also compared by address to tell ground from other pictures. Triangles hold such pointers too,
  // so the packer's pictures must stay in place until Develop is done.
  const Texture* cover_ = nullptr;
  Vector4 coverArea_;
  Triangles solid_, laid_;  // decals lie on solid things
};

}  // namespace

// Width and height are in photo pixels. Throws if no solid triangle faces the eye from in front of
// it.
Photo TakePhoto(const Value& shape, int width, int height, Packer& packer) {
  Film film(shape, width, height, packer);
  const Value objects = shape["photo"];
  for (int i = 0; i < objects.Count(); ++i) film.Add(ReadNode(objects[i]));
  return film.Develop();
}

}  // namespace pack
