/*
 * Collects the edges of its object's mesh once, then writes a quad for each edge that is to be
 * seen whenever a camera draws it. Start copies the settings, makes the material and hands the
 * three edges of each triangle to AddLine, which merges those within one plane. Write filters the
 * lines, moves them into the world and gives them their width. Lines are kept in the mesh's space,
 * so the object can move without a new list.
 */
#include "effects/WireFrameRenderHelper.h"

#include "engine/Camera.h"
#include "engine/Console.h"
#include "engine/Types.h"

using namespace engine;

// Neighbouring triangles usually run along their common edge in opposite directions, so both
// orders count as equal.
bool WireFrameRenderHelper::Line::operator==(const Line& other) const {
  return (Near(PointA, other.PointA) && Near(PointB, other.PointB)) ||
         (Near(PointA, other.PointB) && Near(PointB, other.PointA));
}

// Across a line from a to b, as seen from the eye.
static Vector3 Across(Vector3 eye, Vector3 a, Vector3 b, float width) {
  // The cross product is at right angles to the line and to the view. Half the width goes to
  // either side: 0.01 gives 0.005 each way.
  return Cross(eye - (a + b) * 0.5f, b - a).Normalized() * (width * 0.5f);
}

void WireFrameRenderHelper::AddLine(Line line) {
  // The cosine of about 8 degrees. The diagonal of a flat square is therefore kept once, as an
  // inner line, while an edge of a cube is kept twice, once with the normal of each face.
  constexpr float kOnePlane = 0.99f;
  for (Line& known : LinesArray)
    if (known == line && Dot(known.LineNormal, line.LineNormal) > kOnePlane) {
      known.innerLine = true;
      return;
    }
  // The side is fixed here, from where the main camera stands now, and serves quads that do not
  // turn.
  if (const Camera* eye = Camera::Main())
    line.side = Across(GetTransform().InverseTransformPoint(eye->GetTransform().Position()), line.PointA, line.PointB,
                       settings_.width);
  LinesArray.push_back(line);
}

void WireFrameRenderHelper::Start() {
  // This has to come before the first AddLine, which reads the width. A LineWidth of 1 becomes
  // 0.01 metres.
  settings_ = {singleLine, DynamicQuad, CheckDir, QuadOnly, LineWidth * 0.01f};
  auto* material = new Material;
  material->shader = Shader::Find(singleLine ? "Quorrin/LineShader" : "Quorrin/WireFrame");
  sharedMaterials = {material};
  const auto* shown = GetComponent<MeshRenderer>();
  const Mesh* mesh = shown ? shown->mesh.Get() : nullptr;
  // Even this many give up to 12000 edges, and so up to some 72 million comparisons.
  constexpr size_t kMostTriangles = 4000;  // more of them would take seconds
  size_t count = mesh ? mesh->indices.size() / 3 : 0;
  if (count > kMostTriangles)
    console::Warning(Name() + ": too large to show its edges, which are those of its first triangles");
  for (size_t i = 0; i < std::min(count, kMostTriangles) * 3; i += 3) {
    Vector3 corners[3];
    for (size_t k = 0; k < 3; ++k) corners[k] = mesh->vertices[mesh->indices[i + k]].position;
    Vector3 normal = Cross(corners[1] - corners[0], corners[2] - corners[1]).Normalized();
    // The remainder closes the triangle: corners 0 to 1, 1 to 2, and 2 back to 0.
    for (size_t k = 0; k < 3; ++k) AddLine({corners[k], corners[(k + 1) % 3], normal, {}});
  }
}

void WireFrameRenderHelper::OnDestroy() {
  // Start made this material for this component alone, so it goes with it.
  for (auto& material : sharedMaterials) Destroy(material);
  LiveRenderer::OnDestroy();
}

Bounds WireFrameRenderHelper::WorldBounds() const {
  const auto* shown = GetComponent<MeshRenderer>();
  return shown ? shown->WorldBounds() : Bounds{GetTransform().Position(), GetTransform().Position()};
}

void WireFrameRenderHelper::Write(const Camera& camera, Mesh& mesh) {
  const Matrix4& place = GetTransform().LocalToWorld();
  const Vector3 eye = camera.GetTransform().Position(), ahead = camera.GetTransform().Forward();
  // How large a pixel is, one metre before the camera.
  const float pixel = 2 / (camera.Projection().m[5] * std::max(camera.PixelSize().y, 1.0f));
  const uint32_t color = Seen(LineColor);
  for (const Line& line : LinesArray) {
    const Vector3 a = place.Point(line.PointA), b = place.Point(line.PointB), middle = (a + b) * 0.5f;
    // A positive product means that the face looks the same way as the view, so its back is turned
    // to the eye.
    if (settings_.checksDirection && Dot(middle - eye, GetTransform().TransformDirection(line.LineNormal)) > 0)
      continue;
    if (settings_.quadsOnly && line.innerLine) continue;
    // Worked out for each end on its own: a single line gets wider with the distance ahead, 0.01
    // at 10 metres for a pixel of 0.001, and so looks equally thin all along. Ends behind the
    // camera get no width, and an orthographic camera needs no such growth.
    auto side = [&](Vector3 point) {
      if (settings_.single)
        return Across(eye, a, b, pixel * (camera.orthographic ? 1 : std::max(Dot(point - eye, ahead), 0.0f)));
      return settings_.turns ? Across(eye, a, b, settings_.width) : place.Direction(line.side);
    };
    const Vector3 atA = side(a), atB = side(b);
    mesh.AddQuad({a - atA, a + atA, b + atB, b - atB}, {0, 0, 1, 1}, PackNormal(ahead * -1), color);
  }
}

static void DescribeWireFrame() {
  using W = WireFrameRenderHelper;
  Describe<W>("WireFrameRenderHelper", "LiveRenderer")
      .Field("LineColor", &W::LineColor)
      .Field("singleLine", &W::singleLine)
      .Field("LineWidth", &W::LineWidth)
      .Field("DynamicQuad", &W::DynamicQuad)
      .Field("CheckDir", &W::CheckDir)
      .Field("QuadOnly", &W::QuadOnly);
}
static const Description kWireFrameType(&DescribeWireFrame);
