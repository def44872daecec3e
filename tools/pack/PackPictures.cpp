// Pictures are drawn from shapes, with soft edges:
//
//   Sprites "icons" {
//     star = {size = {64, 64}, border = 0,
//       {star = {32, 32, 28, 13, 5}, fill = "#ffd23f", to = "#ff9f1c", line = 3, ink = "#7a4a00"},
//       {circle = {32, 32, 6}, fill = "#ffffff", alpha = 0.5}} }
//
// Shapes: circle {x, y, radius}, box {x, y, width, height, corner}, line {x1, y1, x2, y2, width}, poly {x, y, x, y,
// ...}, star {x, y, outer, inner, points}, ring {x, y, radius, width}. Lengths in pixels from the bottom left; `fill`
// may run to a second colour `to` at the top; `soft` blurs the edge; `cut = true` takes away instead.
#include <algorithm>
#include <cmath>

#include "Packer.h"
#include "engine/Texture.h"
#include "engine/Types.h"

using namespace engine;

namespace {

Color ColorOf(const Value& value, Color otherwise = {}) {
  if (value.IsNone()) return otherwise;
  if (auto* color = value.If<Color>()) return *color;
  std::string text = value.ToText();
  if (text.size() != 7 || text[0] != '#') throw std::runtime_error("a colour is written #rrggbb, not " + text);
  auto part = [&](size_t at) { return static_cast<float>(std::stoi(text.substr(at, 2), nullptr, 16)) / 255; };
  return {part(1), part(3), part(5), 1};
}

std::vector<float> Numbers(const Value& list) {
  std::vector<float> numbers;
  for (int i = 0; i < list.Count(); ++i) numbers.push_back(list[i].To<float>());
  return numbers;
}

float ToSegment(Vector2 p, Vector2 a, Vector2 b) {
  Vector2 way = b - a;
  float length = Dot(way, way);
  float t = length > 0 ? Clamp01(Dot(p - a, way) / length) : 0;
  return (p - a - way * t).Length();
}

float ToPolygon(Vector2 p, const std::vector<Vector2>& corners) {
  float distance = 1e9f;
  bool inside = false;
  for (size_t i = 0, k = corners.size() - 1; i < corners.size(); k = i++) {
    Vector2 a = corners[i], b = corners[k];
    distance = std::min(distance, ToSegment(p, a, b));
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
  }
  return inside ? -distance : distance;
}

// Distance from the edge, negative inside.
std::function<float(Vector2)> OutlineOf(const Value& shape) {
  auto need = [](const std::vector<float>& n, size_t count, const char* name) {
    if (n.size() < count) throw std::runtime_error(std::string(name) + " has too few numbers");
  };
  if (Value v = shape["circle"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 3, "circle");
    return [n](Vector2 p) { return (p - Vector2{n[0], n[1]}).Length() - n[2]; };
  }
  if (Value v = shape["ring"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 4, "ring");
    return [n](Vector2 p) { return std::abs((p - Vector2{n[0], n[1]}).Length() - n[2]) - n[3] / 2; };
  }
  if (Value v = shape["box"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 4, "box");
    float corner = n.size() > 4 ? n[4] : 0;
    return [n, corner](Vector2 p) {
      Vector2 half{n[2] / 2 - corner, n[3] / 2 - corner}, middle{n[0] + n[2] / 2, n[1] + n[3] / 2};
      Vector2 d{std::abs(p.x - middle.x) - half.x, std::abs(p.y - middle.y) - half.y};
      return Vector2{std::max(d.x, 0.0f), std::max(d.y, 0.0f)}.Length() + std::min(std::max(d.x, d.y), 0.0f) - corner;
    };
  }
  if (Value v = shape["line"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 5, "line");
    return [n](Vector2 p) { return ToSegment(p, {n[0], n[1]}, {n[2], n[3]}) - n[4] / 2; };
  }
  std::vector<Vector2> corners;
  if (Value v = shape["star"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 5, "star");
    int points = static_cast<int>(n[4]);
    for (int i = 0; i < points * 2; ++i) {
      float angle = static_cast<float>(i) * kPi / static_cast<float>(points), reach = i % 2 ? n[3] : n[2];
      corners.push_back({n[0] + std::sin(angle) * reach, n[1] + std::cos(angle) * reach});
    }
  } else {
    auto n = Numbers(shape["poly"]);
    if (n.size() < 6 || n.size() % 2)
      throw std::runtime_error("a shape wants one of circle, ring, box, line, poly, star");
    for (size_t i = 0; i < n.size(); i += 2) corners.push_back({n[i], n[i + 1]});
  }
  float round = shape["round"].Or(0.0f);
  return [corners, round](Vector2 p) { return ToPolygon(p, corners) - round; };
}

struct Canvas {
  int width, height;
  std::vector<Color> pixels;

  void Blend(Color& under, Color over, float coverage) {
    float alpha = over.a * coverage, rest = under.a * (1 - alpha), sum = alpha + rest;
    if (sum <= 0) return;
    under = {(over.r * alpha + under.r * rest) / sum, (over.g * alpha + under.g * rest) / sum,
             (over.b * alpha + under.b * rest) / sum, sum};
  }

  void Draw(const Value& shape) {
    auto outline = OutlineOf(shape);
    Color bottom = ColorOf(shape["fill"]), top = ColorOf(shape["to"], bottom),
          ink = ColorOf(shape["ink"], {0, 0, 0, 1});
    float alpha = shape["alpha"].Or(1.0f), line = shape["line"].Is(Value::Kind::List) ? 0 : shape["stroke"].Or(0.0f),
          soft = std::max(shape["soft"].Or(1.0f), 0.5f);
    bool cut = shape["cut"].Or(false), hasFill = shape["nofill"].Or(false) == false;
    // The gradient runs over the shape's own height.
    float low = 1e9f, high = -1e9f;
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; x += 2)
        if (outline({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}) < 0)
          low = std::min(low, static_cast<float>(y)), high = std::max(high, static_cast<float>(y));
    for (int y = 0; y < height; ++y) {
      Color fill = Lerp(bottom, top, high > low ? (static_cast<float>(y) - low) / (high - low) : 0);
      fill.a = alpha;
      ink.a = alpha;
      for (int x = 0; x < width; ++x) {
        float distance = outline({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f});
        Color& pixel = pixels[static_cast<size_t>(y * width + x)];
        if (cut) {
          pixel.a *= 1 - Clamp01(0.5f - distance / soft);
          continue;
        }
        if (line > 0) Blend(pixel, ink, Clamp01(0.5f - (distance - line) / soft));
        if (hasFill) Blend(pixel, fill, Clamp01(0.5f - distance / soft));
      }
    }
  }

  std::vector<uint32_t> Packed() const {
    std::vector<uint32_t> packed;
    for (const Color& color : pixels) packed.push_back(color.Packed());
    return packed;
  }
};

Canvas DrawPicture(const Value& body) {
  Value size = body["size"];
  int width = size[0].To<int>(), height = size[1].To<int>();
  if (width < 1 || height < 1 || width > 2048 || height > 2048)
    throw std::runtime_error("a picture wants size = {width, height}");
  Canvas canvas{width, height, std::vector<Color>(static_cast<size_t>(width * height), Color{0, 0, 0, 0})};
  if (!body["back"].IsNone()) {
    Color bottom = ColorOf(body["back"]), top = ColorOf(body["backTo"], bottom);
    for (int i = 0; i < width * height; ++i)
      canvas.pixels[static_cast<size_t>(i)] =
          Lerp(bottom, top, static_cast<float>(i / width) / static_cast<float>(height));
  }
  for (int i = 0; i < body.Count(); ++i) {
    Value shape = body[i];
    // A list of shapes, as a function returns it, counts as its members.
    if (shape.Count() > 0)
      for (int k = 0; k < shape.Count(); ++k) canvas.Draw(shape[k]);
    else
      canvas.Draw(shape);
  }
  return canvas;
}

Bytes MakePicture(const Value& body, pack::Packer&) {
  Canvas canvas = DrawPicture(body);
  return EncodePng(canvas.width, canvas.height, canvas.Packed());
}

// All sprites of one table share a texture, packed row by row from the tallest down.
Bytes MakeSprites(const Value& body, pack::Packer& packer) {
  struct Cell {
    std::string name;
    Canvas canvas;
    Vector4 border;
    int x = 0, y = 0;
  };
  std::vector<Cell> cells;
  int widest = 1;
  auto entries = body.ToMap();
  for (auto& [name, value] : entries->entries) {
    float border = value["border"].Is(Value::Kind::List) ? 0 : value["border"].Or(0.0f);
    Vector4 edges =
        value["border"].Is(Value::Kind::List) ? value["border"].To<Vector4>() : Vector4{border, border, border, border};
    cells.push_back({name.ToText(), DrawPicture(value), edges});
    widest = std::max(widest, cells.back().canvas.width + 2);
  }
  std::stable_sort(cells.begin(), cells.end(),
                   [](const Cell& a, const Cell& b) { return a.canvas.height > b.canvas.height; });
  int width = 256, x = 1, y = 1, row = 0;
  while (width < widest) width *= 2;
  float area = 0;
  for (const Cell& cell : cells) area += static_cast<float>((cell.canvas.width + 2) * (cell.canvas.height + 2));
  while (static_cast<float>(width) * static_cast<float>(width) < area && width < 2048) width *= 2;
  for (Cell& cell : cells) {
    if (x + cell.canvas.width + 1 > width) x = 1, y += row + 2, row = 0;
    cell.x = x, cell.y = y;
    x += cell.canvas.width + 2;
    row = std::max(row, cell.canvas.height);
  }
  int height = y + row + 1;
  std::vector<uint32_t> pixels(static_cast<size_t>(width * height));
  std::string texture = packer.AssetName();
  for (const Cell& cell : cells) {
    auto packed = cell.canvas.Packed();
    for (int r = 0; r < cell.canvas.height; ++r)
      std::copy_n(packed.begin() + r * cell.canvas.width, cell.canvas.width,
                  pixels.begin() + (cell.y + r) * width + cell.x);
    ByteWriter writer;
    writer.WriteText(texture);
    for (int number : {cell.x, cell.y, cell.canvas.width, cell.canvas.height}) writer.Write(static_cast<float>(number));
    for (float number : {0.5f, 0.5f, cell.border.x, cell.border.y, cell.border.z, cell.border.w}) writer.Write(number);
    packer.Add(packer.CurrentBundle(), cell.name, "sprite", writer.Take());
  }
  return EncodePng(width, height, pixels);
}

const pack::RegisterMaker picture{{"Picture", "texture", &MakePicture}};
const pack::RegisterMaker tile{{"Tile", "tile", &MakePicture}};
const pack::RegisterMaker sprites{{"Sprites", "texture", &MakeSprites}};

// Material "paint" {color = "#ff0000", gloss = 0.6}: the described fields by name.
const pack::RegisterMaker material{{"Material", "material", [](const Value& body, pack::Packer&) {
                                      TemplateData data;
                                      auto entries = body.ToMap();
                                      for (auto& [name, value] : entries->entries) {
                                        bool isColor = name.ToText() == "color" || name.ToText() == "emission";
                                        data.placement.emplace_back(name.ToText(),
                                                                    isColor ? Value(ColorOf(value)) : value);
                                      }
                                      return data.Write();
                                    }}};

}  // namespace
