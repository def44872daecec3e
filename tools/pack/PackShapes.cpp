// Models are built from shapes with soft edges and their colour in the vertices:
//
//   Model "tree" {
//     {lathe = {0.14, 0, 0.1, 1.2}, color = "#8a5a34"},                   radius, height, radius, height, ...
//     {ball = {0.9, 0.8, 0.9}, at = {0, 1.8, 0}, color = "#4caf50", dark = "#2e7d32"},
//     {box = {1, 1, 1}, round = 0.1, turn = {0, 45, 0}, part = 2} }       part: which material
//
// Also: tube {radius, x, y, z, x, y, z, ...}, plane {width, depth}, prism {height, x, z, x, z, ...}, and for bodies
// loft {z, half width, half height, y, ...}: rings from the back to the front, round or, with `square` above 2, boxy.
// `dark` is the colour below, as if light came from above; `group` nests shapes under one placement; `uv` {x, y, width,
// height} is the part of its material's picture that lies on it, in parts of 1.
#include <algorithm>
#include <cmath>

#include "Packer.h"
#include "engine/Mesh.h"
#include "engine/Types.h"

using namespace engine;

// Builds meshes from tables of shapes, and reads colours for the pictures as well. MakeModel hands
// the entries to Builder::Add, which multiplies placements down through groups and has one of the
// functions for shapes fill a Piece in the shape's own space. Builder::Finish colours that piece
// by height, places it and appends it to the list of its material part. At the end MakeModel joins
// the parts into one Mesh. A missing colour becomes the fallback, a ready one is taken as it is,
// and text has to be # and six hex digits.
Color pack::ColorOf(const Value& value, Color otherwise) {
  if (value.IsNone()) return otherwise;
  if (auto* color = value.If<Color>()) return *color;
  std::string text = value.ToText();
  if (text.size() != 7 || text[0] != '#' || text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
    throw std::runtime_error("a colour is written #rrggbb, not " + text);
  // Reads two hex digits as a part of 1: in "#ff9f1c" they are 255, 159 and 28, so about 1, 0.62
  // and 0.11.
  auto part = [&](size_t at) { return static_cast<float>(std::stoi(text.substr(at, 2), nullptr, 16)) / 255; };
  return {part(1), part(3), part(5), 1};
}

namespace {

using pack::ColorOf;

// One shape, or later the sum of shapes in one material part. `normals` runs parallel to
// `vertices` and keeps full vectors, because Finish has to turn them before they are packed. Add
// keeps both lists equally long.
struct Piece {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Vector3> normals;

  uint32_t Add(Vector3 position, Vector3 normal, Vector2 uv = {}) {
    vertices.push_back({position, 0, 0xffffffff, uv});
    normals.push_back(normal);
    return static_cast<uint32_t>(vertices.size()) - 1;
  }
  // The corners go round the quad in order; its two triangles share the diagonal from a to c.
  void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { indices.insert(indices.end(), {a, b, c, a, c, d}); }

  // Builds a grid of quads. They face the side from which rows run up and columns to the right.
  template <class F>
  void Net(int rows, int columns, F at) {
    // Counting from the vertices already there lets one piece hold several nets, as the faces of a
    // box or the stretches of a lathe do.
    auto first = static_cast<uint32_t>(vertices.size());
    // `at` gets the row and column as parts of 1, both ends included, and has to add exactly one
    // vertex per call. The indices below rely on that order and number.
    for (int r = 0; r <= rows; ++r)
      for (int c = 0; c <= columns; ++c)
        at(static_cast<float>(r) / static_cast<float>(rows), static_cast<float>(c) / static_cast<float>(columns));
    for (int r = 0; r < rows; ++r)
      for (int c = 0; c < columns; ++c) {
        // A row has one vertex more than it has columns. With 2 columns, row 1 starts at first + 3
        // and the row above it at first + 6.
        uint32_t a = first + static_cast<uint32_t>(r * (columns + 1) + c), up = a + static_cast<uint32_t>(columns) + 1;
        Quad(a, up, up + 1, a + 1);
      }
  }
};

// Builds a box with round edges by moving the parts of a ball apart.
void AddBox(Piece& piece, Vector3 size, float round, int steps) {
  Vector3 half = size * 0.5f;
  // Limits the rounding to the smallest half size, so that `core` can't turn negative.
  round = std::min({round, half.x, half.y, half.z});
  Vector3 core{half.x - round, half.y - round, half.z - round};
  for (int face = 0; face < 6; ++face) {
    Vector3 axes[3] = {kRight, kUp, kForward};
    // Opposite faces flip `out`, and `right` flips with it through the cross product. That keeps
    // the quads of both facing outwards.
    Vector3 out = axes[face % 3] * (face < 3 ? 1.0f : -1.0f), up = axes[(face + 1) % 3], right = Cross(out, up);
    // Cells are small at the round edges, with a single large one between them.
    int cells = round > 0 ? steps * 2 + 1 : 1;
    auto place = [&](float t) {
      int k = static_cast<int>(std::lround(t * static_cast<float>(cells)));
      if (round <= 0) return std::pair{k ? 1.0f : -1.0f, 0.0f};
      return k <= steps ? std::pair{-1.0f, static_cast<float>(k) / static_cast<float>(steps) - 1}
                        : std::pair{1.0f, static_cast<float>(k - steps - 1) / static_cast<float>(steps)};
    };
    piece.Net(cells, cells, [&](float r, float c) {
      auto [signR, bendR] = place(r);
      auto [signC, bendC] = place(c);
      // A full bend is 45 degrees, where the neighbouring face meets this one with the same
      // normal, so no edge shows.
      float angleR = bendR * kPi / 4, angleC = bendC * kPi / 4;
      Vector3 normal = (out + up * std::tan(angleR) + right * std::tan(angleC)).Normalized();
      Vector3 side = out + up * signR + right * signC;
      // Goes to a corner of the core and from there along the normal. With half size 1 and round
      // 0.2, the flat part lies at 0.8 + 0.2 = 1.
      piece.Add(core * side + normal * round, round > 0 ? normal : out, {c, r});
    });
  }
}

void AddBall(Piece& piece, Vector3 radius, int steps) {
  piece.Net(steps, steps * 2, [&](float r, float c) {
    // Rows climb from the bottom pole to the top one. The angle around is negative so that columns
    // run to the right as seen from outside, which is the side a Net faces.
    float high = (r - 0.5f) * kPi, around = -c * 2 * kPi;
    Vector3 n{std::cos(high) * std::sin(around), std::sin(high), std::cos(high) * std::cos(around)};
    // Dividing by the radius once more keeps the normal upright on the surface of a stretched
    // ball; the direction from the centre would lean.
    piece.Add(n * radius, Vector3{n.x / radius.x, n.y / radius.y, n.z / radius.z}.Normalized(), {c, r});
  });
}

// Each stretch between two points of the profile gets a net of its own, so a corner can have two
// normals and stay sharp. The outside faces out when the profile runs from the bottom to the top.
// Fewer than two points give no surface.
void AddLathe(Piece& piece, const std::vector<float>& profile, int steps) {
  constexpr float kEdge = 0.45f;  // the profile is smooth where the cosine of its bend is above this
  auto slopeOf = [&](size_t i) {
    // The direction of the stretch turned by a quarter: x points away from the axis and y up. For
    // {0.14, 0, 0.1, 1.2} it is (1.2, 0.04) before normalizing, so out and slightly up.
    return Vector2{profile[i + 3] - profile[i + 1], profile[i] - profile[i + 2]}.Normalized();
  };
  for (size_t i = 0; i + 3 < profile.size(); i += 2) {
    float r0 = profile[i], y0 = profile[i + 1], r1 = profile[i + 2], y1 = profile[i + 3];
    Vector2 slope = slopeOf(i), ends[2] = {slope, slope};
    // At a pole, the opposite point of the ring is the next neighbour.
    Vector2 across{-slope.x, slope.y},
        before = r0 == 0  ? across
                 : i >= 2 ? slopeOf(i - 2)
                          : slope,
        after = r1 == 0                  ? across
                : i + 5 < profile.size() ? slopeOf(i + 2)
                                         : slope;
    // Adding both slopes gives the direction halfway once it is normalized below. Bends up to
    // about 63 degrees become smooth; a wall (1, 0) that meets a flat top (0, 1) has a cosine of 0
    // and keeps its edge.
    if (Dot(slope, before) > kEdge) ends[0] = slope + before;
    if (Dot(slope, after) > kEdge) ends[1] = slope + after;
    piece.Net(1, steps, [&](float r, float c) {
      float around = -c * 2 * kPi, radius = r0 + (r1 - r0) * r;
      Vector3 way{std::sin(around), 0, std::cos(around)};
      // The net has one row, so r is 0 or 1 and picks the lower or upper end.
      Vector2 bend = ends[r > 0.5f];
      piece.Add(way * radius + kUp * (y0 + (y1 - y0) * r), (way * bend.x + kUp * bend.y).Normalized(), {c, r});
    });
  }
}

// Four numbers make a ring. The ends stay open unless the last ring there shrinks to a point.
void AddLoft(Piece& piece, const std::vector<float>& numbers, float square, int steps) {
  int rows = static_cast<int>(numbers.size()) / 4 - 1;
  if (rows < 1) throw std::runtime_error("a loft wants two rings at least");
  // Rows outside are clamped, so the differences taken for the normal become one-sided at the
  // ends. Columns need no clamping, as the angle simply goes round.
  auto point = [&](int r, int c) {
    const float* ring = &numbers[static_cast<size_t>(std::clamp(r, 0, rows)) * 4];
    float around = static_cast<float>(c) / static_cast<float>(steps) * 2 * kPi;
    // With square = 2 the power is 1 and the ring an ellipse. With 4 it is 0.5, which lifts 0.71
    // to 0.84 and pushes the ring towards its corners. The sign is put back afterwards, since a
    // broken power of a negative number isn't a number.
    auto bulge = [&](float v) { return std::copysign(std::pow(std::abs(v), 2 / square), v); };
    return Vector3{-bulge(std::cos(around)) * ring[1], ring[3] + bulge(std::sin(around)) * ring[2], ring[0]};
  };
  piece.Net(rows, steps, [&](float r, float c) {
    int row = static_cast<int>(std::lround(r * static_cast<float>(rows))),
        column = static_cast<int>(std::lround(c * static_cast<float>(steps)));
    // Crosses the way along the body with the way around it, both taken between the neighbours of
    // the point.
    Vector3 normal =
        Cross(point(row + 1, column) - point(row - 1, column), point(row, column + 1) - point(row, column - 1));
    // The way around has no length at a point, so the normal looks forward at the front and
    // backward in row 0.
    if (normal.Length() < 1e-6f) normal = kForward * (row ? 1.0f : -1.0f);  // a pointed end
    piece.Add(point(row, column), normal.Normalized(), {c, r});
  });
}

void AddTube(Piece& piece, const std::vector<float>& numbers, int steps) {
  // at() throws for an empty list, where [] would read past its end.
  float radius = numbers.at(0);
  std::vector<Vector3> path;
  for (size_t i = 1; i + 2 < numbers.size(); i += 3) path.push_back({numbers[i], numbers[i + 1], numbers[i + 2]});
  if (path.size() < 2) throw std::runtime_error("a tube wants a radius and two points at least");
  int rows = static_cast<int>(path.size()) - 1;
  piece.Net(rows, steps, [&](float r, float c) {
    auto i = static_cast<size_t>(std::lround(r * static_cast<float>(rows)));
    // Points from the previous to the next point, so a ring at a bend halves the angle; at the
    // ends the point itself stands in for the missing neighbour. Between a stretch up and one to
    // the right, the ring faces (1, 1, 0).
    Vector3 way = (path[std::min(i + 1, path.size() - 1)] - path[i > 0 ? i - 1 : 0]).Normalized();
    Quaternion turn = Quaternion::FromTo(kUp, way);
    float around = -c * 2 * kPi;
    Vector3 n = turn * Vector3{std::sin(around), 0, std::cos(around)};
    piece.Add(path[i] + n * radius, n, {c, r});
  });
}

// Corners may be listed in either direction. Top and bottom are fans from the first corner, which
// suits a convex base.
void AddPrism(Piece& piece, const std::vector<float>& numbers) {
  float height = numbers.at(0);
  std::vector<Vector3> base;
  for (size_t i = 1; i + 1 < numbers.size(); i += 2) base.push_back({numbers[i], 0, numbers[i + 1]});
  float area = 0;  // its sign tells in which direction the corners go round
  // Sums up twice the signed area of the base. Reversing a negative one makes the walls face
  // outwards below.
  for (size_t i = 0; i < base.size(); ++i) area += Cross(base[(i + 1) % base.size()], base[i]).y;
  if (area < 0) std::reverse(base.begin(), base.end());
  for (size_t i = 0; i < base.size(); ++i) {
    Vector3 a = base[i], b = base[(i + 1) % base.size()], n = Cross(b - a, kUp).Normalized() * -1.0f;
    // Walls don't share vertices, so each keeps its own flat normal and the edges stay sharp.
    uint32_t q[] = {piece.Add(a, n), piece.Add(a + kUp * height, n), piece.Add(b + kUp * height, n), piece.Add(b, n)};
    piece.Quad(q[0], q[1], q[2], q[3]);
  }
  // The height has to be above 0, because y > 0 decides which cap is the top. The bottom takes its
  // corners in the opposite order to face down.
  for (float y : {0.0f, height}) {
    Vector3 n = y > 0 ? kUp : kUp * -1.0f;
    auto first = static_cast<uint32_t>(piece.vertices.size());
    for (const Vector3& corner : base) piece.Add(corner + kUp * y, n);
    for (uint32_t i = 1; i + 1 < base.size(); ++i)
      piece.indices.insert(piece.indices.end(), {first, first + (y > 0 ? i + 1 : i), first + (y > 0 ? i : i + 1)});
  }
}

// Entry 0 holds part 1. Numbers that no shape uses leave empty pieces, so the later ones keep
// their place.
struct Builder {
  std::vector<Piece> parts;

  // Walks down through groups with the product of the placements. A group passes on nothing but
  // its placement: colour or part have to stand at the shapes themselves.
  void Add(const Value& shape, const Matrix4& above) {
    // The last two are for content/karts.lua, which makes simpler models of the same shapes.
    pack::CheckKeys(shape, "a shape",
                    {"box",   "ball", "lathe", "loft", "tube",  "prism", "plane",  "group", "at",    "turn", "scale",
                     "color", "dark", "alpha", "part", "steps", "round", "square", "uv",    "small", "far"});
    Vector3 scale = shape["scale"].IsNumber() ? kOne * shape["scale"].To<float>()
                    : shape["scale"].IsNone() ? kOne
                                              : shape["scale"].To<Vector3>();
    // The shape's own placement applies first, then that of the groups around it, from the inside
    // out.
    Matrix4 place =
        above * Matrix4::TRS(shape["at"].To<Vector3>(), Quaternion::Euler(shape["turn"].To<Vector3>()), scale);
    if (Value group = shape["group"]; !group.IsNone()) {
      for (int i = 0; i < group.Count(); ++i) Add(group[i], place);
      return;
    }
    Piece piece;
    // 0 stands for the default of each kind of shape. In the chain below, the first key found
    // decides the shape.
    int steps = shape["steps"].Or(0);
    auto numbers = [&](const char* name) { return shape[name].To<std::vector<float>>(); };
    if (Value v = shape["box"]; !v.IsNone())
      AddBox(piece, v.To<Vector3>(), shape["round"].Or(0.0f), steps ? steps : shape["round"].Or(0.0f) > 0 ? 2 : 1);
    else if (Value v2 = shape["ball"]; !v2.IsNone())
      AddBall(piece, v2.IsNumber() ? kOne * v2.To<float>() : v2.To<Vector3>(), steps ? steps : 8);
    else if (!shape["lathe"].IsNone())
      AddLathe(piece, numbers("lathe"), steps ? steps : 14);
    else if (!shape["loft"].IsNone())
      AddLoft(piece, numbers("loft"), shape["square"].Or(2.0f), steps ? steps : 12);
    else if (!shape["tube"].IsNone())
      AddTube(piece, numbers("tube"), steps ? steps : 8);
    else if (!shape["prism"].IsNone())
      AddPrism(piece, numbers("prism"));
    else if (!shape["plane"].IsNone())
      piece.Net(std::max(steps, 1), std::max(steps, 1), [&, size = shape["plane"].To<Vector2>()](float r, float c) {
        // Lies flat around the origin and faces up, with columns along x and rows along z.
        piece.Add({(c - 0.5f) * size.x, 0, (r - 0.5f) * size.y}, kUp, {c, r});
      });
    else
      throw std::runtime_error("a shape wants one of box, ball, lathe, loft, tube, prism, plane, group");
    Finish(piece, shape, place);
  }

  void Finish(Piece& piece, const Value& shape, const Matrix4& place) {
    // Without `dark`, the lower colour is the light one dimmed, blue a little less than red and
    // green.
    Color light = ColorOf(shape["color"], {1, 1, 1, 1}),
          dark = ColorOf(shape["dark"], {light.r * 0.72f, light.g * 0.72f, light.b * 0.78f, 1});
    float alpha = shape["alpha"].Or(1.0f), low = 1e9f, high = -1e9f;
    // Height is measured before placing, so the shading turns along with the shape.
    for (Vertex& vertex : piece.vertices)
      low = std::min(low, vertex.position.y), high = std::max(high, vertex.position.y);
    // A mirroring placement reverses the direction in which corners go round; the swap below turns
    // the triangles back.
    const bool mirrored = TurnsInsideOut(place);
    const Vector4 picture = shape["uv"].IsNone() ? Vector4{0, 0, 1, 1} : shape["uv"].To<Vector4>();
    for (size_t i = 0; i < piece.vertices.size(); ++i) {
      Vertex& vertex = piece.vertices[i];
      // A flat shape has no height and gets the full light colour. Elsewhere the bottom starts
      // with a quarter of it, and halfway up the share is 0.25 + 0.375 = 0.625.
      float up = high > low ? (vertex.position.y - low) / (high - low) : 1;
      Color color = Lerp(dark, light, 0.25f + 0.75f * up);
      color.a = alpha;
      vertex.color = color.Packed();
      // Fits 0 to 1 into the chosen part of the picture: with {0.5, 0, 0.5, 0.5}, the corner (1,
      // 1) goes to (1, 0.5).
      vertex.uv = Vector2{picture.x, picture.y} + vertex.uv * Vector2{picture.z, picture.w};
      // Has to follow the colour, which still needs the height in the shape's own space.
      vertex.position = place.Point(vertex.position);
      vertex.normal = PackNormal(place.Direction(piece.normals[i]).Normalized());
    }
    // Parts count from 1 in the sources, so the lowest number allowed is 1.
    auto part = static_cast<size_t>(shape["part"].Or(1) - 1);
    if (parts.size() <= part) parts.resize(part + 1);
    // Taken after the resize, which may move the pieces in memory.
    Piece& into = parts[part];
    auto first = static_cast<uint32_t>(into.vertices.size());
    into.vertices.insert(into.vertices.end(), piece.vertices.begin(), piece.vertices.end());
    for (size_t i = 0; i + 2 < piece.indices.size(); i += 3) {
      uint32_t a = piece.indices[i], b = piece.indices[i + 1], c = piece.indices[i + 2];
      auto at = [&](uint32_t index) { return piece.vertices[index].position; };
      // The length of the cross product is twice the area of the triangle, measured after placing.
      // The vertices stay in the list, so the other indices remain right.
      if (Cross(at(b) - at(a), at(c) - at(a)).Length() < 1e-9f) continue;  // a pole has no width
      if (mirrored) std::swap(b, c);
      into.indices.insert(into.indices.end(), {first + a, first + b, first + c});
    }
  }
};

Bytes MakeModel(const Value& body, pack::Packer&) {
  Builder builder;
  for (int i = 0; i < body.Count(); ++i) builder.Add(body[i], Matrix4());
  auto* mesh = new Mesh;
  for (const Piece& part : builder.parts) {
    auto first = static_cast<uint32_t>(mesh->vertices.size());
    // Notes where the indices of this part begin, so it has to come before they are added. Empty
    // parts get an entry too, which keeps the numbers in step with the materials.
    mesh->parts.push_back(static_cast<uint32_t>(mesh->indices.size()));
    mesh->vertices.insert(mesh->vertices.end(), part.vertices.begin(), part.vertices.end());
    // Indices count within their part and are shifted by the vertices already in the mesh.
    for (uint32_t index : part.indices) mesh->indices.push_back(first + index);
  }
  Bytes bytes = mesh->Write();
  // The mesh is needed just for writing; the bytes are taken before it goes.
  DestroyNow(mesh);
  return bytes;
}

const pack::RegisterMaker model{{"Model", "mesh", &MakeModel}};

}  // namespace
