// Pictures are drawn from shapes, with soft edges:
//
//   Sprites "icons" {
//     star = {size = {64, 64}, border = 0,
//       {star = {32, 32, 28, 13, 5}, fill = "#ffd23f", to = "#ff9f1c", stroke = 3, ink = "#7a4a00"},
//       {circle = {32, 32, 6}, fill = "#ffffff", alpha = 0.5}} }
//
// Shapes: circle {x, y, radius}, box {x, y, width, height, corner}, line {x1, y1, x2, y2, width}, poly {x, y, x, y,
// ...}, star {x, y, outer, inner, points}, ring {x, y, radius, width}, pen {{x, y, x, y, ...}, ...} for all that one
// round pen of `width` draws. Lengths in pixels from the bottom left; `fill` may run to a second colour `to` at the
// top; `soft` blurs the edge; `cut = true` takes away instead. `group` nests shapes: {group = {...}, at = {x, y}, scale
// = 2, turn = 90} draws them with their origin there, turned to the left. `photo` is a picture of models that fills
// all of it, see PackPhotos.h.
#include "PackPictures.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/Material.h"
#include "engine/Types.h"
#include "ui/AtlasInfo.h"

using namespace engine;

namespace {

using pack::ColorOf;

// Turns tables of shapes into pixels and encodes them as textures. DrawPicture checks the size,
// lays the background and lets Canvas::Draw blend the shapes in list order, so later ones cover
// earlier ones. For a plain shape, Draw asks OutlineOf for a signed distance and derives from it
// the coverage of a pixel. MakePicture encodes one canvas, while a Sheet packs several into one
// texture for MakeSprites and MakeAtlas. The makers for pictures and sprites draw at once and
// leave the encoding to Packer::Later, which gets the pixels moved into its task.
std::vector<float> Numbers(const Value& list) {
  std::vector<float> numbers;
  for (int i = 0; i < list.Count(); ++i) numbers.push_back(list[i].To<float>());
  return numbers;
}

// Projects p onto the line through a and b and clamps the result to the stretch between them. For
// p = (5, 3), a = (0, 0), b = (10, 0), t is 50 / 100 = 0.5 and the distance 3. A segment without
// length takes t = 0, which avoids a division by zero and measures to a.
float ToSegment(Vector2 p, Vector2 a, Vector2 b) {
  Vector2 way = b - a;
  float length = Dot(way, way);
  float t = length > 0 ? Clamp01(Dot(p - a, way) / length) : 0;
  return (p - a - way * t).Length();
}

// The size comes from the nearest edge, the sign from counting crossings to the right of p: an odd
// count means inside. k trails i and starts at the last corner, so the closing edge is tested
// without repeating the first corner in the list.
float ToPolygon(Vector2 p, const std::vector<Vector2>& corners) {
  float distance = 1e9f;
  bool inside = false;
  for (size_t i = 0, k = corners.size() - 1; i < corners.size(); k = i++) {
    Vector2 a = corners[i], b = corners[k];
    distance = std::min(distance, ToSegment(p, a, b));
    // The first test also guards the division, since it fails for level edges. A corner exactly at
    // the height of p counts as not above it for both of its edges, so a crossing there isn't
    // counted twice.
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
  }
  return inside ? -distance : distance;
}

// Distance from the edge, negative inside.
std::function<float(Vector2)> OutlineOf(const Value& shape) {
  // Runs before a function is built, so that the indices used inside the returned functions are in
  // range.
  auto need = [](const std::vector<float>& n, size_t count, const char* name) {
    if (n.size() < count) throw std::runtime_error(std::string(name) + " has too few numbers");
  };
  if (Value v = shape["circle"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 3, "circle");
    // The numbers are captured by copy because the function outlives this call.
    return [n](Vector2 p) { return (p - Vector2{n[0], n[1]}).Length() - n[2]; };
  }
  if (Value v = shape["ring"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 4, "ring");
    // Measures from the circle in the middle of the band. With radius 20 and width 4 the band
    // reaches from 18 to 22.
    return [n](Vector2 p) { return std::abs((p - Vector2{n[0], n[1]}).Length() - n[2]) - n[3] / 2; };
  }
  if (Value v = shape["box"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 4, "box");
    float corner = n.size() > 4 ? n[4] : 0;
    return [n, corner](Vector2 p) {
      // The box is shrunk by the corner radius and the distance reduced by it again, which rounds
      // the corners. For {0, 0, 10, 10, 2} `half` is (3, 3): the middle gives -3 - 2 = -5, and the
      // point (0, 5) on the edge gives 2 - 2 = 0.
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
  if (Value v = shape["pen"]; !v.IsNone()) {
    std::vector<std::vector<float>> strokes;
    for (int i = 0; i < v.Count(); ++i) need(strokes.emplace_back(Numbers(v[i])), 4, "a stroke of a pen");
    float half = shape["width"].Or(8.0f) / 2;
    // The nearest of all segments counts, so strokes that cross are one shape and a transparent
    // colour doesn't get denser there.
    return [strokes, half](Vector2 p) {
      float distance = 1e9f;
      // Steps by one point, as the end of a segment is the start of the next: {0, 0, 4, 0, 4, 4}
      // holds two segments.
      for (const auto& n : strokes)
        for (size_t i = 0; i + 3 < n.size(); i += 2)
          distance = std::min(distance, ToSegment(p, {n[i], n[i + 1]}, {n[i + 2], n[i + 3]}));
      return distance - half;
    };
  }
  std::vector<Vector2> corners;
  if (Value v = shape["star"]; !v.IsNone()) {
    auto n = Numbers(v);
    need(n, 5, "star");
    int points = static_cast<int>(n[4]);
    // Even corners lie at the outer radius, odd ones at the inner. Sine goes to x and cosine to y,
    // so the first tip points straight up. Five points give ten corners, 36 degrees apart.
    for (int i = 0; i < points * 2; ++i) {
      float angle = static_cast<float>(i) * kPi / static_cast<float>(points), reach = i % 2 ? n[3] : n[2];
      corners.push_back({n[0] + std::sin(angle) * reach, n[1] + std::cos(angle) * reach});
    }
  } else {
    auto n = Numbers(shape["poly"]);
    // Three corners are the least, and an odd count would leave an x without its y.
    if (n.size() < 6 || n.size() % 2)
      throw std::runtime_error("a shape wants one of circle, ring, box, line, pen, poly, star");
    for (size_t i = 0; i < n.size(); i += 2) corners.push_back({n[i], n[i + 1]});
  }
  // Moves the edge outwards by this many pixels, which also rounds the corners that stick out. It
  // works for stars and polygons; the other shapes have returned before.
  float round = shape["round"].Or(0.0f);
  return [corners, round](Vector2 p) { return ToPolygon(p, corners) - round; };
}

// Position, scale and rotation of a group in the picture.
struct Placement {
  Vector2 at;
  float scale = 1, turn = 0;  // radians

  // Turns to the left, as y runs up: (1, 0) turned by 90 degrees becomes (0, 1).
  static Vector2 Turned(Vector2 p, float turn) {
    float c = std::cos(turn), s = std::sin(turn);
    return {p.x * c - p.y * s, p.x * s + p.y * c};
  }
  // Takes a point of the picture back into the group's own coordinates. It undoes the steps in
  // reverse: shift, turn, scale. Shapes thus stay as written, and the pixels are moved instead.
  Vector2 ToGroup(Vector2 p) const { return Turned(p - at, -turn) / scale; }
  // Places a nested group. Its `at` is in units of the outer group, so it is turned and scaled by
  // that one first; scales multiply and turns add up. Inside a group at (10, 10) with scale 2,
  // `at` {3, 0} lands at (16, 10).
  Placement Of(const Value& group) const {
    auto place = Numbers(group["at"]);
    // Fills a short list with zeros, so both reads below are in range.
    place.resize(2);
    return {at + Turned({place[0], place[1]}, turn) * scale, scale * group["scale"].Or(1.0f),
            turn + group["turn"].Or(0.0f) * kDegToRad};
  }
};

struct Canvas {
  int width, height;
  std::vector<Color> pixels;
  pack::Packer* packer;

  // Calls itself for lists and groups until it reaches a photo or a plain shape. A table with list
  // entries is done after them; its named fields aren't read.
  void Draw(const Value& shape, const Placement& place = {}) {
    // A list of shapes, as functions return it, is drawn one by one.
    for (int i = 0; i < shape.Count(); ++i) Draw(shape[i], place);
    if (shape.Count() > 0) return;
    if (Value group = shape["group"]; !group.IsNone()) {
      for (int i = 0; i < group.Count(); ++i) Draw(group[i], place.Of(shape));
      return;
    }
    if (!shape["photo"].IsNone()) {
      pack::Photo photo = pack::TakePhoto(shape, width, height, *packer);
      // The photo is laid over what is there, so earlier shapes show through its transparent
      // pixels. It needs as many pixels as the canvas, hence the canvas size in the call.
      for (size_t i = 0; i < pixels.size(); ++i) pack::Blend(pixels[i], photo.pixels[i]);
      return;
    }
    // Comes after the branches for groups and photos, whose own keys aren't in this list.
    pack::CheckKeys(shape, "a shape",
                    {"circle", "ring", "box", "line", "pen", "poly", "star", "width", "round", "fill", "to", "stroke",
                     "ink", "alpha", "soft", "cut", "nofill"});
    auto own = OutlineOf(shape);
    // Multiplying by the scale turns the distance back into pixels of the picture: 3 units in a
    // group of scale 2 are 6 pixels. Otherwise edges would get softer or harder with the scale.
    auto outline = [&](Vector2 p) { return own(place.ToGroup(p)) * place.scale; };
    Color bottom = ColorOf(shape["fill"]), top = ColorOf(shape["to"], bottom),
          ink = ColorOf(shape["ink"], {0, 0, 0, 1});
    // A `line` shape takes no stroke. The default softness of one pixel ignores the scale, while a
    // given one grows with it; the lower limit of 0.5 keeps the divisions by `soft` below away
    // from zero.
    float alpha = shape["alpha"].Or(1.0f),
          line = shape["line"].Is(Value::Kind::List) ? 0 : shape["stroke"].Or(0.0f) * place.scale,
          soft = std::max(shape["soft"].IsNone() ? 1.0f : shape["soft"].To<float>() * place.scale, 0.5f);
    bool cut = shape["cut"].Or(false), hasFill = shape["nofill"].Or(false) == false;
    // Measures at the middle of the pixel, hence the half.
    auto distanceAt = [&](int x, int y) {
      return outline({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f});
    };
    // The gradient covers the height of the shape. Pixels too far from the shape are skipped.
    int low = height, high = -1;
    // A first pass finds the lowest and highest row that the shape touches. A hit ends its row by
    // pushing x past the width. Outside, x moves on by the distance rounded down to an even
    // number, at least 2: 7.6 becomes 6.
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width;) {
        float distance = distanceAt(x, y);
        if (distance < 0) low = std::min(low, y), high = y;
        x += distance < 0 ? width : std::max(static_cast<int>(distance) & ~1, 2);
      }
    for (int y = 0; y < height; ++y) {
      // For rows 10 to 50, row 30 gets the middle of both colours. A shape one row high takes the
      // bottom colour, which avoids a division by zero.
      Color fill = Lerp(bottom, top, high > low ? static_cast<float>(y - low) / static_cast<float>(high - low) : 0);
      fill.a = alpha;
      ink.a = alpha;
      for (int x = 0; x < width; ++x) {
        float distance = distanceAt(x, y), beyond = distance - line - soft;
        if (beyond > 0) {
          x += static_cast<int>(beyond);
          continue;
        }
        Color& pixel = pixels[static_cast<size_t>(y * width + x)];
        if (cut) {
          // Lowers the opacity of what is drawn so far and keeps its colour; shapes that follow
          // aren't cut. `alpha` plays no part here.
          pixel.a *= 1 - Clamp01(0.5f - distance / soft);
          continue;
        }
        // The ink covers the shape widened by the stroke, inside included, and the fill then
        // leaves just the rim visible. So the order matters, and with `nofill` the inside stays
        // ink. Coverage is 0.5 right on the edge and with soft = 1 runs from full to none within
        // half a pixel on either side.
        if (line > 0) pack::Blend(pixel, ink, Clamp01(0.5f - (distance - line) / soft));
        if (hasFill) pack::Blend(pixel, fill, Clamp01(0.5f - distance / soft));
      }
    }
  }

  std::vector<uint32_t> Packed() const {
    std::vector<uint32_t> packed;
    for (const Color& color : pixels) packed.push_back(color.Packed());
    return packed;
  }
};

Canvas DrawPicture(const Value& body, pack::Packer& packer) {
  pack::CheckKeys(body, "a picture", {"size", "back", "backTo", "border"});
  Value size = body["size"];
  int width = size[0].To<int>(), height = size[1].To<int>();
  // Checked before the pixels are allocated; up to 2048 the product of both still fits an int.
  if (width < 1 || height < 1 || width > 2048 || height > 2048)
    throw std::runtime_error("a picture wants size = {width, height}");
  Canvas canvas{width, height, std::vector<Color>(static_cast<size_t>(width * height), Color{0, 0, 0, 0}), &packer};
  if (!body["back"].IsNone()) {
    Color bottom = ColorOf(body["back"]), top = ColorOf(body["backTo"], bottom);
    // i / width is a whole division and gives the row. With four rows the steps are 0, 0.25, 0.5
    // and 0.75, so the top row stops short of `backTo`.
    for (int i = 0; i < width * height; ++i)
      canvas.pixels[static_cast<size_t>(i)] =
          Lerp(bottom, top, static_cast<float>(i / width) / static_cast<float>(height));
  }
  for (int i = 0; i < body.Count(); ++i) canvas.Draw(body[i]);
  return canvas;
}

// Gives invisible pixels the colour of a neighbour, because edges mix with it when the picture is scaled.
Bytes Encode(int width, int height, const std::vector<uint32_t>& drawn) {
  constexpr uint32_t kAlpha = 0xff000000;
  std::vector<uint32_t> pixels = drawn;
  // Reads from the drawn pixels and not from the changed copy, so that colour spreads by one pixel
  // and no further.
  auto at = [&](int x, int y) { return drawn[static_cast<size_t>(y * width + x)]; };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      uint32_t& pixel = pixels[static_cast<size_t>(y * width + x)];
      // Walks through the 3 x 3 neighbours from the bottom left, clamped at the borders, and stops
      // at the first colour found. Pixels that aren't entirely zero stay as they are.
      for (int i = 0; i < 9 && !pixel; ++i) {
        int nx = std::clamp(x + i % 3 - 1, 0, width - 1), ny = std::clamp(y + i / 3 - 1, 0, height - 1);
        // The colour is taken without its alpha, so the pixel remains invisible.
        if (at(nx, ny) & kAlpha) pixel = at(nx, ny) & ~kAlpha;
      }
    }
  return EncodePng(width, height, pixels);
}

Bytes MakePicture(const Value& body, pack::Packer& packer) {
  Canvas canvas = DrawPicture(body, packer);
  // The task owns the canvas, as the local one is gone when this returns.
  return packer.Later([canvas = std::move(canvas)] { return Encode(canvas.width, canvas.height, canvas.Packed()); });
}

// Several pictures in one texture, packed row by row with the tallest first.
struct Sheet {
  struct Cell {
    std::string name;
    Canvas canvas;
    Vector4 border;
    int x = 0, y = 0;
    Rect Place() const {
      return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(canvas.width),
              static_cast<float>(canvas.height)};
    }
  };
  int width = 256, height = 0;
  std::vector<Cell> cells;
  std::vector<uint32_t> pixels;

  // The order counts: drawing gives the sizes, Arrange turns them into places and a height, and
  // then the pixels can be allocated and filled.
  Sheet(const Value& body, pack::Packer& packer) {
    auto entries = body.ToMap();
    for (auto& [name, value] : entries->entries) {
      // A border is either one number for the four sides or a list of four.
      float border = value["border"].Is(Value::Kind::List) ? 0 : value["border"].Or(0.0f);
      Vector4 edges = value["border"].Is(Value::Kind::List) ? value["border"].To<Vector4>()
                                                            : Vector4{border, border, border, border};
      cells.push_back({name.ToText(), DrawPicture(value, packer), edges});
    }
    Arrange();
    // New pixels are zero, so the gaps between pictures are transparent.
    pixels.resize(static_cast<size_t>(width * height));
    for (const Cell& cell : cells) {
      auto packed = cell.canvas.Packed();
      for (int r = 0; r < cell.canvas.height; ++r)
        std::copy_n(packed.begin() + r * cell.canvas.width, cell.canvas.width,
                    pixels.begin() + (cell.y + r) * width + cell.x);
    }
  }

 private:
  void Arrange() {
    constexpr int kGap = 4;  // pixels between pictures; otherwise neighbours show when it is drawn at half its size
    // Stable, so that pictures of the same height keep their order and the layout doesn't vary.
    std::stable_sort(cells.begin(), cells.end(),
                     [](const Cell& a, const Cell& b) { return a.canvas.height > b.canvas.height; });
    // The width doubles until the widest picture fits with its gap, then until a square of it
    // holds the sum of the areas; the second growth ends at 2048. Ten pictures of 64 x 64 need 10
    // * 68 * 68 = 46240, less than 256 * 256, so 256 is enough.
    float area = 0;
    for (const Cell& cell : cells) {
      while (width < cell.canvas.width + kGap) width *= 2;
      area += static_cast<float>((cell.canvas.width + kGap) * (cell.canvas.height + kGap));
    }
    while (static_cast<float>(width) * static_cast<float>(width) < area && width < 2048) width *= 2;
    int x = kGap / 2, y = x, row = 0;
    for (Cell& cell : cells) {
      // Starts a new row when the picture and half a gap pass the right side. At width 256,
      // pictures 64 wide stand at 2, 70 and 138; the next would need 206 + 64 + 2 = 272. One
      // picture always fits a fresh row, because the width was chosen for it.
      if (x + cell.canvas.width + kGap / 2 > width) x = kGap / 2, y += row + kGap, row = 0;
      cell.x = x, cell.y = y;
      x += cell.canvas.width + kGap;
      row = std::max(row, cell.canvas.height);
    }
    // The height is what the rows need, not a power of two. Without pictures it is 2 + 0 + 2 = 4.
    height = y + row + kGap / 2;
  }
};

// Makes all sprites of a table.
Bytes MakeSprites(const Value& body, pack::Packer& packer) {
  Sheet sheet(body, packer);
  for (const Sheet::Cell& cell : sheet.cells) {
    ByteWriter writer;
    // A sprite names the texture it lies on, which is the asset being made here.
    writer.WriteText(packer.AssetName());
    const Rect place = cell.Place();
    for (float number : {place.x, place.y, place.width, place.height, 0.5f, 0.5f}) writer.Write(number);
    BinaryIOUtils::Write(writer, cell.border);
    packer.Add(packer.CurrentBundle(), cell.name, "sprite", writer.Take());
  }
  // The sheet is moved away last, since the loop above still reads its cells.
  return packer.Later([sheet = std::move(sheet)] { return Encode(sheet.width, sheet.height, sheet.pixels); });
}

// Atlas "info" {{star = {...}, coin = {...}}, {...}}: an index over textures of their own, one for each table.
Bytes MakeAtlas(const Value& body, pack::Packer& packer) {
  // Collected apart, because the number of sprites stands before them in the index and is known
  // after the last table.
  ByteWriter sprites;
  std::set<std::string> names;
  for (int i = 0; i < body.Count(); ++i) {
    Sheet sheet(body[i], packer);
    for (const Sheet::Cell& cell : sheet.cells) {
      // The set spans the tables, so a name has to be unique in the whole atlas.
      if (!names.insert(cell.name).second) throw std::runtime_error(cell.name + " exists twice");
      sprites.WriteText(cell.name);
      // The number of the table, which is also the number in the name of its texture, "tex_0" for
      // the first.
      sprites.Write(static_cast<uint8_t>(i));
      BinaryIOUtils::Write(sprites, cell.Place());
      BinaryIOUtils::Write(sprites, cell.border);
    }
    packer.Add(packer.CurrentBundle(), "tex_" + std::to_string(i), "texture",
               Encode(sheet.width, sheet.height, sheet.pixels));
  }
  ByteWriter index;
  index.Write(AtlasInfo::VERSION);
  index.Write(static_cast<uint8_t>(body.Count()));
  index.Write(static_cast<int32_t>(names.size()));
  index.WriteBytes(sprites.Written());
  return index.Take();
}

// Each of these ties a word of the sources to a kind of asset and its maker. A tile is drawn just
// like a picture and differs in kind.
const pack::RegisterMaker picture{{"Picture", "texture", &MakePicture}};
const pack::RegisterMaker tile{{"Tile", "tile", &MakePicture}};
const pack::RegisterMaker sprites{{"Sprites", "texture", &MakeSprites}};
const pack::RegisterMaker atlas{{"Atlas", "text", &MakeAtlas}};

// Material "paint" {color = "#ff0000", gloss = 0.6}: the described fields by name.
const pack::RegisterMaker material{{"Material", "material", [](const Value& body, pack::Packer&) {
                                      TemplateData data;
                                      auto entries = body.ToMap();
                                      for (auto& [name, value] : entries->entries) {
                                        // A misspelt field stops the packing instead of being
                                        // lost.
                                        if (!TypeOf<Material>().FindField(name.ToText()))
                                          throw std::runtime_error("a material has no " + name.ToText());
                                        if (name.ToText() == "shader") ValueTraits<const Shader*>::From(value);
                                        // Text means a colour, except for the shader, which is
                                        // itself given as text. Other values go through unchanged.
                                        bool isColor = name.ToText() != "shader" && value.Is(Value::Kind::Text);
                                        data.placement.emplace_back(name.ToText(),
                                                                    isColor ? Value(ColorOf(value)) : value);
                                      }
                                      return data.Write();
                                    }}};

}  // namespace

// Colours aren't multiplied by their alpha, so the weighted sum is divided by the new alpha.
// Half-transparent over opaque gives the average; over a fully transparent pixel the new colour
// stays pure. Where both are invisible, it returns before dividing by zero.
void pack::Blend(Color& under, Color over, float coverage) {
  float alpha = over.a * coverage, rest = under.a * (1 - alpha), sum = alpha + rest;
  if (sum <= 0) return;
  under = {(over.r * alpha + under.r * rest) / sum, (over.g * alpha + under.g * rest) / sum,
           (over.b * alpha + under.b * rest) / sum, sum};
}

// Stops before packing and encoding, for callers that go on working with the colours themselves.
pack::Photo pack::PaintPicture(const Value& body, Packer& packer) {
  Canvas canvas = DrawPicture(body, packer);
  return {canvas.width, canvas.height, std::move(canvas.pixels)};
}
