/*
 * Joins many plain renderers into one mesh with one picture and one material. CombineMeshes picks
 * the renderers that qualify, packs their materials' pictures into a square, copies the corners
 * with a node number each, and sorts the triangles into parts by viewing distance. At drawing time
 * Collect chooses the part for the distance and supplies one matrix per node, so that nodes can
 * still move or vanish. The order of sources, nodes_ and pose_ must therefore stay the same as the
 * numbers in the corners.
 */
#include "engine/MeshCombiner.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

#include <algorithm>
#include <set>
#include <string_view>

namespace engine {

namespace {

// A material's piece of the common picture, without its edge. What has no picture of its own is plain.
struct Piece {
  static constexpr int kEdge = 1;  // pixels all around that repeat the outermost ones, so that no neighbour shines in
  const Material* material;
  int width = 1, height = 1, x = 0, y = 0;

  explicit Piece(const Material& look) : material(&look) {
    if (look.texture) width = look.texture->Width(), height = look.texture->Height();
  }
  void Halve() { width = std::max(width / 2, 1), height = std::max(height / 2, 1); }

  // Each pixel holds the material's colours, and how glossy it is as a share of the glossiest.
  void Paint(std::vector<uint32_t>& pixels, int row, float glossiest) const {
    // CombineMeshes gives the joint material the highest gloss, so this share times that gloss is
    // the material's own again: 0.2 among a highest of 0.8 is stored as 0.25.
    const float share = material->shader->IsLit() && glossiest > 0 ? material->gloss / glossiest : 0;
    for (int j = -kEdge; j < height + kEdge; ++j)
      for (int i = -kEdge; i < width + kEdge; ++i) {
        // Clamping repeats the border pixels into the edge. The material's own alpha is dropped in
        // the next line, which suits materials without blending.
        Color color = material->color * PictureAt(std::clamp(i, 0, width - 1), std::clamp(j, 0, height - 1));
        color.a = share;
        pixels[static_cast<size_t>((y + j) * row + x + i)] = color.Packed();
      }
  }
  // From the material's coordinates to those of the common picture.
  Vector2 Place(Vector2 uv, int size) const {
    // Plain pieces are one pixel wide, and its middle is used for every corner: at x = 5 in a
    // picture of 8 that is 5.5 / 8 = 0.6875.
    uv = material->texture ? uv * material->scale + material->offset : Vector2{0.5f, 0.5f};
    auto whole = static_cast<float>(size);
    return {(static_cast<float>(x) + uv.x * static_cast<float>(width)) / whole,
            (static_cast<float>(y) + uv.y * static_cast<float>(height)) / whole};
  }

 private:
  Color PictureAt(int i, int j) const {
    const Texture* picture = material->texture;
    if (!picture) return {};
    // Picks the nearest pixel of the full picture. The division comes before the multiplication by
    // the width so that the row is a whole number: row 1 of a piece halved from 4 to 2 reads row
    // 2.
    const int from = j * picture->Height() / height * picture->Width() + i * picture->Width() / width;
    const uint32_t pixel = picture->Pixels()[static_cast<size_t>(from)];
    auto part = [pixel](int shift) { return static_cast<float>(pixel >> shift & 255) / 255; };
    return {part(0), part(8), part(16), 1};
  }
};

// The smallest square that holds all pieces; pictures shrink until they fit.
int Pack(std::vector<Piece>& pieces, int largest) {
  // Tries squares of 8, 16 and so on up to `largest`, then halves the pieces and starts again. A
  // lone picture of 64 needs 66 with its edges, hence a square of 128; if `largest` is 64 it
  // shrinks to 32 and fits into 64. The result is 0 if nothing fitted.
  constexpr int kSmallest = 8;
  for (int tries = 0; tries < 16; ++tries) {
    for (int size = kSmallest; size <= largest; size *= 2) {
      std::vector<stbrp_rect> places;
      for (const Piece& piece : pieces)
        places.push_back({0, piece.width + 2 * Piece::kEdge, piece.height + 2 * Piece::kEdge, 0, 0, 0});
      // With as many nodes as the square is wide, the packer cannot run out of them.
      std::vector<stbrp_node> nodes(static_cast<size_t>(size));
      stbrp_context context;
      stbrp_init_target(&context, size, size, nodes.data(), size);
      if (!stbrp_pack_rects(&context, places.data(), static_cast<int>(places.size()))) continue;
      // The packer hands the rectangles back in their original order, so the indices match.
      // Positions skip the edge, which Paint fills from -kEdge on.
      for (size_t i = 0; i < pieces.size(); ++i)
        pieces[i].x = places[i].x + Piece::kEdge, pieces[i].y = places[i].y + Piece::kEdge;
      return size;
    }
    for (Piece& piece : pieces) piece.Halve();
  }
  return 0;
}

// The common material draws plain and lit surfaces: nothing that waves, reflects the ground or shows its inside.
bool IsPlain(const Material& look) {
  // "nothing" matches neither program, so the test below ends before it uses a missing shader.
  const std::string_view program = look.shader ? look.shader->program : "nothing";
  return (program.empty() || program == "LIT") && look.shader->blending == Blending::None && !look.doubleSided &&
         !look.shader->doubleSided && look.Queue() <= Shader::kSeeThroughQueue;
}

bool CanJoin(const MeshRenderer& renderer) {
  if (!renderer.mesh || !renderer.Enabled()) return false;
  for (int part = 0; part < renderer.mesh->PartCount(); ++part) {
    const Material* material = renderer.MaterialOf(part);
    if (!material || !IsPlain(*material)) return false;
    // Place ignores the coordinates of untextured parts, so they may have any value.
    if (!material->texture) continue;
    if (material->texture->IsTarget()) return false;
    for (uint32_t corner : renderer.mesh->Part(part)) {
      const Vector2 uv = renderer.mesh->vertices[corner].uv * material->scale + material->offset;
      // Coordinates beyond 0 to 1 would repeat a picture of its own, but in the common one they
      // reach into a neighbour. A scale of 2 takes 1 to 2 and rules the renderer out; 0.001 is
      // left for rounding.
      if (std::min(uv.x, uv.y) < -0.001f || std::max(uv.x, uv.y) > 1.001f) return false;
    }
  }
  return true;
}

}  // namespace

JointRenderer& CombineMeshes(std::span<MeshRenderer* const> renderers, SceneObject& owner, int largestPicture) {
  auto& joint = *owner.AddComponent<JointRenderer>();
  std::vector<Piece> pieces;
  // One piece per material, however many renderers share it. Inserting invalidates earlier
  // results; the later pass finds each material already present, so its references hold and the
  // packed places stay valid.
  auto pieceOf = [&](const Material& material) {
    auto found = std::ranges::find(pieces, &material, &Piece::material);
    return found != pieces.end() ? found : pieces.insert(pieces.end(), Piece(material));
  };
  // The distances at which some source appears or disappears, sorted and without duplicates. 0 is
  // no limit: as showTo it means that there is no end.
  std::set<float> limits;
  for (MeshRenderer* renderer : renderers) {
    // The node number gets eight bits beside the normal, so the number of sources needs a cap.
    // Renderers that are passed over are missing from joint.sources, which is how a caller can
    // tell.
    if (joint.sources.size() == JointRenderer::kMostNodes || !CanJoin(*renderer)) continue;
    joint.sources.emplace_back(renderer);
    joint.nodes_.emplace_back(&renderer->GetTransform());
    for (float limit : {renderer->showFrom, renderer->showTo})
      if (limit > 0) limits.insert(limit);
    for (int part = 0; part < renderer->mesh->PartCount(); ++part) pieceOf(*renderer->MaterialOf(part));
  }
  joint.partEnds_.assign(limits.begin(), limits.end());
  const int size = Pack(pieces, largestPicture);
  // Without a picture nothing is joined: the parts below stay empty and Collect draws nothing.
  if (size == 0) joint.sources.clear();

  // Corners stay in the space of their node, whose number stands beside their normal.
  auto* mesh = new Mesh;
  const Matrix4 toOwner = owner.GetTransform().LocalToWorld().Inverse();
  std::vector<std::vector<uint32_t>> triangles(joint.sources.size());
  Bounds bounds;
  for (size_t node = 0; node < joint.sources.size(); ++node) {
    const MeshRenderer& source = *joint.sources[node];
    const Matrix4 place = toOwner * source.GetTransform().LocalToWorld();
    for (int part = 0; part < source.mesh->PartCount(); ++part) {
      const Material& material = *source.MaterialOf(part);
      const Piece& piece = *pieceOf(material);
      constexpr uint32_t kNone = ~0u;
      // Maps old corners to new ones, so shared corners stay shared. It starts afresh for each
      // part, because another material means another place in the picture.
      std::vector<uint32_t> made(source.mesh->vertices.size(), kNone);
      for (uint32_t corner : source.mesh->Part(part)) {
        if (made[corner] != kNone) {
          triangles[node].push_back(made[corner]);
          continue;
        }
        Vertex vertex = source.mesh->vertices[corner];
        // Without a normal, a corner shines by itself.
        vertex.normal = (material.shader->IsLit() ? vertex.normal & 0xffffff : 0) | static_cast<uint32_t>(node) << 24;
        vertex.uv = piece.Place(vertex.uv, size);
        const Vector3 at = place.Point(vertex.position);
        // Has to come before the push_back below, which ends the state that marks the first
        // corner.
        if (mesh->vertices.empty()) bounds = {at, at};
        bounds.Add(at);
        triangles[node].push_back(made[corner] = static_cast<uint32_t>(mesh->vertices.size()));
        mesh->vertices.push_back(vertex);
      }
    }
    // A mirrored placement reverses the way round of its triangles; swapping two corners of each
    // restores it.
    if (TurnsInsideOut(place))
      for (size_t i = 0; i + 2 < triangles[node].size(); i += 3) std::swap(triangles[node][i], triangles[node][i + 1]);
  }
  // n limits make n + 1 parts, and a source's triangles are repeated in each part where it shows.
  // If A shows up to 20 and B from 20, part 0 holds A and part 1 holds B. Testing the start of a
  // range is enough, as nothing changes within it. Empty parts are kept so that the numbers agree
  // with PartAt.
  for (size_t part = 0; part <= joint.partEnds_.size(); ++part) {
    const float from = part == 0 ? 0 : joint.partEnds_[part - 1];
    mesh->parts.push_back(static_cast<uint32_t>(mesh->indices.size()));
    for (size_t node = 0; node < joint.sources.size(); ++node) {
      const MeshRenderer& source = *joint.sources[node];
      if (from < source.showFrom || (source.showTo > 0 && from >= source.showTo)) continue;
      mesh->indices.insert(mesh->indices.end(), triangles[node].begin(), triangles[node].end());
    }
  }
  constexpr float kRoom = 0.4f;  // metres that the nodes may move
  // Set by hand in the owner's space. Changed, Grew and RecalculateBounds would measure the
  // corners as they are stored, each in the space of its node, so they must not be used on this
  // mesh.
  mesh->bounds = {bounds.min - kOne * kRoom, bounds.max + kOne * kRoom};
  joint.mesh = mesh;

  auto* material = new Material;
  material->shader = Shader::Find("Joined");
  for (const Piece& piece : pieces) {
    material->queue = std::max(material->queue, piece.material->Queue());
    // Must be complete before Paint, which divides by the highest gloss.
    if (piece.material->shader->IsLit()) material->gloss = std::max(material->gloss, piece.material->gloss);
  }
  if (size > 0) {
    std::vector<uint32_t> pixels(static_cast<size_t>(size) * static_cast<size_t>(size));
    for (const Piece& piece : pieces) piece.Paint(pixels, size, material->gloss);
    material->texture = Texture::Create(size, size, std::move(pixels));
  }
  joint.sharedMaterials = {material};
  return joint;
}

// ---- drawing ----

int JointRenderer::PartAt(float distance) const {
  // Counts the limits up to and including the distance: with 20 and 50, 10 gives part 0, 20 gives
  // 1 and 60 gives 2. A limit belongs to the farther part, as in CombineMeshes.
  return static_cast<int>(std::ranges::upper_bound(partEnds_, distance) - partEnds_.begin());
}

void JointRenderer::Collect(Vector3 eye, DrawList& list) {
  const Material* material = SharedMaterial();
  if (!mesh || !material) return;
  const Matrix4& world = GetTransform().LocalToWorld();
  const Matrix4 toOwn = world.Inverse();
  // One matrix per node, from its space to this object's, since `world` is applied separately.
  // Nodes that are gone or inactive get scale 0, which shrinks their triangles to a point without
  // shifting the numbers of the others.
  pose_.clear();
  for (const Ref<Transform>& node : nodes_)
    pose_.push_back(node && node->Owner().ActiveInHierarchy() ? toOwn * node->LocalToWorld()
                                                              : Matrix4::TRS({}, {}, {}));
  const float reach = Distance(GetTransform().Position(), eye);
  Look look{tint, blend, nullptr, pose_};
  auto draw = [&](float distance, auto&& add) {
    if (int part = PartAt(distance); !mesh->Part(part).empty()) add(part);
  };
  // The mirror image picks its part as if it were farther away by kSimplerInMirror.
  if (const float height = list.MirroredAt(eye, GetTransform().Position()); height > 0)
    draw(reach + DrawList::kSimplerInMirror, [&](int part) {
      // Nothing of it is below its ground, which may slope.
      list.AddMirrored(*mesh, part, *material, world * Matrix4::TRS({}, {}, {1, -height, 1}), look,
                       DrawItem::kNoCeiling);
    });
  // Comes after the mirror image, which is handed the tint without this fading.
  look.tint.a *= list.SeenPart(GetTransform().Position());
  // Reach stretches the distances for choosing a part: at 30 with a Reach of 2, the part for 15 is
  // drawn. The list still gets the true distance.
  draw(reach / list.Reach(), [&](int part) { list.Add(*mesh, part, *material, world, look, reach); });
}

void JointRenderer::OnDestroy() {
  MeshRenderer::OnDestroy();
  // CombineMeshes made the mesh, material and picture for this renderer alone, so they go with it.
  // The picture goes before the material through which it is reached.
  Destroy(mesh);
  for (const Ref<Material>& material : sharedMaterials)
    if (material) Destroy(material->texture), Destroy(material);
}

}  // namespace engine
