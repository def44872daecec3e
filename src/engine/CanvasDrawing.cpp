/*
 * Turns the graphics below a canvas into one array of vertices and a list of batches. Update walks
 * the objects into entries_ and compares them with before_, the entries of the last picture. Patch
 * then rewrites the changed graphics in place, or Build lays out everything anew. MakeQuads fills
 * a graphic's own quads, and WriteQuads moves them into the world, tints them and copies them into
 * the graphic's room. rooms_ is matched to the entries by index and stays valid from one Build to
 * the next, as long as the graphics keep their order.
 */
#include "engine/CanvasDrawing.h"

#include <algorithm>

#include "engine/Console.h"
#include "engine/Text.h"

namespace engine {

// The upright box around the four corners on the screen; a mask that is turned therefore clips by
// this box and not by its own edges.
static Rect ScreenRectOf(const RectTransform& rect, const Camera* camera) {
  Vector3 corners[4];
  rect.WorldCorners(corners);
  Vector2 low = ui::WorldToScreen(camera, corners[0]), high = low;
  for (const Vector3& corner : corners) {
    Vector2 p = ui::WorldToScreen(camera, corner);
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// ---- what there is to see ----

void CanvasDrawing::Walk(SceneObject& object, float alpha, int clip) {
  // Groups and masks are handled before the graphics, so they apply to graphics on the same object
  // whatever the order of its components. `alpha` and `clip` are copies, so siblings of this
  // object are not affected. Two nested groups of 0.5 give 0.25.
  for (Component* component : object.Components()) {
    if (component->uiRole == UiRole::None || !component->IsRunning()) continue;
    if (component->uiRole == UiRole::Group) alpha *= static_cast<CanvasGroup*>(component)->alpha;
    if (component->uiRole == UiRole::Mask && object.GetRect()) {
      Rect rect = ScreenRectOf(*object.GetRect(), camera_);
      // A mask inside another shows only what both let through. Entries keep an index, because the
      // vector may move its rectangles when it grows.
      clips_.push_back(clip < 0 ? rect : clips_[static_cast<size_t>(clip)].Overlap(rect));
      clip = static_cast<int>(clips_.size()) - 1;
    }
  }
  for (Component* component : object.Components())
    if (component->uiRole == UiRole::Graphic && component->IsRunning())
      AddEntry(*static_cast<Graphic*>(component), alpha, clip);
  // Children follow their parent's graphics, and Build keeps this order in the batches.
  for (Transform* child : object.GetTransform().Children())
    if (child->Owner().ActiveSelf()) Walk(child->Owner(), alpha, clip);
}

void CanvasDrawing::AddEntry(Graphic& graphic, float alpha, int clip) {
  // Holds what decides whether a graphic must be written again. The two version numbers stand for
  // its mesh and its transform, so neither has to be compared in full.
  Entry entry{&graphic,
              graphic.MainTexture(),
              graphic.IsText(),
              false,
              clip,
              graphic.MeshVersion(),
              graphic.GetTransform().Version(),
              graphic.color,
              {1, 1, 0, 0}};
  entry.tint.a *= alpha * graphic.rendererAlpha;
  if (const Material* material = graphic.material) {
    entry.tint = entry.tint * material->color;
    entry.uvTransform = {material->scale.x, material->scale.y, material->offset.x, material->offset.y};
    entry.adds = material->shader && material->shader->blending == Blending::Add;
    // The material's texture is only a substitute for a graphic that has none itself.
    if (!entry.texture) entry.texture = material->texture;
  }
  entries_.push_back(entry);
}

void CanvasDrawing::Update(Canvas& canvas) {
  camera_ = canvas.camera;
  scale_ = canvas.ScaleFactor();
  // A second round is needed when a text has emptied its font's texture: texts written before it must be laid out
  // again.
  for (int round = 0; round < 2; ++round) {
    entries_.clear();
    clips_.clear();
    Walk(canvas.Owner(), 1, -1);
    // Read after the walk, so that a difference below can only come from making the quads.
    uint32_t version = Graphic::LastVersion();
    // Patch may stop after it has rewritten some graphics; that does no harm, because Build writes
    // all of them.
    if (!Patch()) Build();
    // before_ now describes what the picture holds, and the old vector lends its memory to the
    // next walk.
    std::swap(before_, entries_);
    std::swap(clipsBefore_, clips_);
    if (version == Graphic::LastVersion()) return;
  }
}

// Reserves memory ahead of the first picture, so that later updates seldom have to allocate.
void CanvasDrawing::Prepare(Canvas& canvas) {
  constexpr size_t kWholeCircle = 32 * 4;  // vertices of a radial fill; few other graphics need more
  auto graphics = canvas.Owner().GetComponentsInChildren<Graphic>(true);
  size_t vertices = 0;
  for (Graphic* graphic : graphics) {
    graphic->quads_.reserve(kWholeCircle);
    if (auto* words = dynamic_cast<Text*>(graphic)) {
      // Lays the text out once with more characters than it shows, so that its quads have room to
      // grow. The real text is put back afterwards.
      std::string shown = std::exchange(words->text, words->text + " 0123456789:.,/+-%");
      words->OnPopulateMesh(graphic->quads_);
      words->text = std::move(shown);
    }
    // The quads now belong to the lengthened text, so MakeQuads must not take them for up to date.
    graphic->made_ = {};
    vertices += graphic->quads_.capacity();
  }
  for (auto* entries : {&entries_, &before_}) entries->reserve(graphics.size());
  for (auto* clips : {&clips_, &clipsBefore_}) clips->reserve(graphics.size());
  rooms_.reserve(graphics.size());
  picture.vertices.reserve(vertices);
  picture.batches.reserve(graphics.size());
}

// ---- how it gets into the picture ----

// Rewrites only the graphics that have changed. False when a graphic does not fit into its old place.
bool CanvasDrawing::Patch() {
  // Patch leaves the batches alone, and these contain the clip rectangles, so a mask that has
  // moved needs a Build.
  if (entries_.size() != before_.size() || clips_ != clipsBefore_) return false;
  for (size_t i = 0; i < entries_.size(); ++i)
    if (!entries_[i].HasPlaceOf(before_[i])) return false;
  for (size_t i = 0; i < entries_.size(); ++i) {
    if (entries_[i] == before_[i]) continue;
    MakeQuads(entries_[i]);
    // Fewer quads than before still fit, since WriteQuads blanks the rest of the room.
    if (entries_[i].graphic->quads_.size() > rooms_[i].size) return false;
    WriteQuads(entries_[i], rooms_[i]);
  }
  return true;
}

void CanvasDrawing::Build() {
  rooms_.clear();
  picture.batches.clear();
  size_t end = 0;
  for (const Entry& entry : entries_) {
    MakeQuads(entry);
    size_t size = entry.graphic->quads_.size();
    // Adds 16 vertices and rounds up to a multiple of 32: five letters have 20 vertices and get
    // 64. An empty text gets 32, so its first letters fit without a Build.
    if (entry.isText) size = (size + 16 + 31) / 32 * 32;  // spare room, so that the text can grow by a few letters
    // Graphics without vertices get a room, too, or the indices of rooms_ and entries_ would no
    // longer match.
    rooms_.push_back({end, size});
    if (size == 0) continue;
    UiBatch batch{entry.texture, entry.isText, entry.adds, entry.clip >= 0};
    if (batch.clipped) batch.clip = clips_[static_cast<size_t>(entry.clip)];
    batch.firstQuad = static_cast<uint32_t>(end / 4);
    // Only neighbours are joined. Joining across a different batch would change which graphic
    // covers which.
    if (picture.batches.empty() || !picture.batches.back().IsDrawnAs(batch)) picture.batches.push_back(batch);
    picture.batches.back().quadCount += static_cast<uint32_t>(size / 4);
    end += size;
  }
  picture.vertices.resize(end);
  // The vertices are written after the resize, which may move the array.
  for (size_t i = 0; i < entries_.size(); ++i) WriteQuads(entries_[i], rooms_[i]);
  picture.Changed(0, end);
}

void CanvasDrawing::MakeQuads(const Entry& entry) const {
  Graphic& graphic = *entry.graphic;
  Graphic::Made wanted{entry.mesh, graphic.PixelAdjustedRect(), scale_};
  // The new state is stored before the mesh is made, so a graphic whose OnPopulateMesh throws is
  // not tried again until its mesh version, rectangle or scale changes.
  if (std::exchange(graphic.made_, wanted) == wanted) return;
  graphic.quads_.clear();
  try {
    graphic.OnPopulateMesh(graphic.quads_);
  } catch (...) {
    // Drops what was made before the exception, so the graphic shows nothing instead of a part.
    graphic.quads_.clear();
    console::CaughtException(graphic.Name() + ".OnPopulateMesh");
  }
}

void CanvasDrawing::WriteQuads(const Entry& entry, Room room) {
  const std::vector<UiVertex>& quads = entry.graphic->quads_;
  const Matrix4& world = entry.graphic->GetTransform().LocalToWorld();
  const Vector4& uv = entry.uvTransform;
  uint32_t tint = entry.tint.Packed();
  // Vertices that are not white, as letters coloured by markup, keep their own colour and only fade with the graphic.
  Color over{1, 1, 1, entry.tint.a};
  // Neighbouring vertices mostly share a colour, so it is mixed again only when it changes. White
  // is the starting value and maps straight to the tint.
  uint32_t lastOwn = 0xffffffff, lastMixed = tint;
  UiVertex* to = picture.vertices.data() + room.first;
  // An invisible graphic writes no quads but keeps its room, so fading it in again needs only a
  // Patch.
  for (const UiVertex& vertex : entry.tint.a > 0 ? std::span(quads) : std::span<const UiVertex>()) {
    if (vertex.color != lastOwn) {
      auto part = [&](int shift) { return static_cast<float>(vertex.color >> shift & 0xff) / 255; };
      lastOwn = vertex.color;
      // Red is in the lowest byte and alpha in the highest: 0xff0000ff is opaque red, and with a
      // tint alpha of 0.5 it stays red at half alpha.
      lastMixed = lastOwn == 0xffffffff ? tint : (over * Color{part(0), part(8), part(16), part(24)}).Packed();
    }
    *to++ = {world.Point(vertex.position), lastMixed, {vertex.uv.x * uv.x + uv.z, vertex.uv.y * uv.y + uv.w}};
  }
  // Overwrites what a longer mesh left behind. The four equal vertices of a blank quad cover no
  // area.
  std::fill(to, picture.vertices.data() + room.first + room.size, UiVertex{});
  picture.Changed(room.first, room.first + room.size);
}

}  // namespace engine
