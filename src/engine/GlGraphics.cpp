/*
 * Draws the engine's views, interface and whole-picture effects with OpenGL, and hands the
 * finished screen to the window. A view starts with BeginView, which picks the target, clears it
 * and keeps the camera and surroundings; Draw and DrawUi then rely on those stored values, so they
 * must follow it. Draw takes a sorted list of items, writes one instance record for each, and
 * joins neighbours that look alike into instanced calls. Buffers are made when a mesh or interface
 * is first drawn and found again through the handle stored in it. Blending, depth and culling go
 * through one remembered Mode, and programs are cached by their words, texture, gloss and detail.
 */
#include "engine/GlGraphics.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <deque>
#include <fstream>
#include <string>
#include <unordered_map>

#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/GlProgram.h"
#include "engine/GlStore.h"
#include "engine/Quality.h"
#include "engine/Recycling.h"
#include "engine/Screen.h"
#include "engine/Time.h"

namespace engine {

namespace {

// OpenGL state for a drawing call. Each call names all of it, but only differences are sent to the driver.
struct Mode {
  // The defaults describe an ordinary solid surface, so Set({}) returns to that state and callers
  // name only what differs.
  Blending blending = Blending::None;
  bool color = true, depthTest = true, depthWrite = true, lies = false;
  GLenum depthFunction = GL_LESS;
  GLenum culled = GL_BACK;      // 0: neither side
  bool innerSideFirst = false;  // draws the far side first, for closed transparent shapes
  bool mirrored = false;
};

// What one object adds to its mesh: the upper three rows of its world matrix, its colours and its
// ceiling. DrawMesh reads it as attributes 4 to 9, five groups of four floats and then a single
// one, so the order here and the offsets there must change together.
struct Instance {
  float rows[3][4];
  Color tint, blend;
  float ceiling;
};

// A buffer of which all, a part or only a new end is written.
struct Buffer {
  GLuint name = 0;
  size_t room = 0, used = 0;  // bytes

  // The buffer must be bound to `kind`. Uploads the bytes in [from, to); the others are there already.
  void Write(GLenum kind, const void* data, size_t size, size_t from, size_t to) {
    auto* bytes = static_cast<const char*>(data);
    if (size > room) {
      // A first upload has `from` at 0 and gets exactly its size. An append of 200 bytes to a full
      // buffer of 1000 makes room for 2400.
      room = from > 0 ? size * 2 : size;  // double, because a list that grows will go on growing
      glBufferData(kind, static_cast<GLsizeiptr>(room), nullptr, GL_DYNAMIC_DRAW);
      // glBufferData drops the old contents, so the bytes before `from` have to be sent again too.
      from = 0, to = size;
    }
    if (to > from) glBufferSubData(kind, static_cast<GLintptr>(from), static_cast<GLsizeiptr>(to - from), bytes + from);
    used = size;
  }
};

// The vertex array and buffers behind one handle. `version` is that of the uploaded mesh; 0 tells
// DrawMesh that the attributes are not set up yet. Interfaces leave it at 0.
struct Shape {
  GLuint array = 0;
  Buffer vertices, indices;
  uint32_t version = 0;
};

// With a buffer bound, OpenGL takes its pointer arguments as byte offsets into that buffer.
void* At(size_t offset) { return reinterpret_cast<void*>(offset); }

constexpr size_t kUsualMeshes = 4096;

// Gives 0 when the size cannot be found out. Device::drawsByProcessor must be set before the call.
int MemoryMegabytes() {
  constexpr GLenum kDedicatedKilobytes = 0x9047;  // of GL_NVX_gpu_memory_info
  if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
    GLint kilobytes = 0;
    glGetIntegerv(kDedicatedKilobytes, &kilobytes);
    return kilobytes / 1024;
  }
  // Other drivers tell the system. The pictures of the processor itself take none of that memory.
  if (Device::drawsByProcessor) return 0;
  std::ifstream file("/sys/class/drm/card0/device/mem_info_vram_total");
  int64_t bytes = 0;
  file >> bytes;
  // Bytes become megabytes: 8589934592 gives 8192. If the file cannot be opened, `bytes` is still
  // 0.
  return static_cast<int>(bytes >> 20);
}

// Needs a current OpenGL context from construction on, because the members and the constructor
// already call the driver.
class GlGraphics : public Graphics {
 public:
  explicit GlGraphics(void (*present)()) : present_(present), ui_("", kUiVertex, kUiFragment) {
    auto say = [](GLenum what) {
      // glGetString returns null on an error, and a std::string must not be built from null.
      auto* text = reinterpret_cast<const char*>(glGetString(what));
      return std::string(text ? text : "");
    };
    Device::graphicsName = say(GL_RENDERER);
    Device::graphicsVendor = say(GL_VENDOR);
    Device::graphicsVersion = say(GL_VERSION);
    Device::graphicsShaders = say(GL_SHADING_LANGUAGE_VERSION);
    // llvmpipe is Mesa's renderer that runs on the processor. This has to be known before
    // MemoryMegabytes and the choice of samples below.
    Device::drawsByProcessor = Device::graphicsName.find("llvmpipe") != std::string::npos;
    Device::graphicsMegabytes = MemoryMegabytes();
    // Where the processor draws, smooth edges double the work.
    constexpr int kCoresForSamples = 16;
    if (Device::drawsByProcessor && Device::ProcessorCount() < kCoresForSamples) Screen::samples = 1;
    TryPrograms();
    glGenVertexArrays(1, &empty_);
    glGenBuffers(1, &instanceBuffer_);
    glGenBuffers(1, &quadIndices_);
    meshes_.reserve(kUsualMeshes);
  }
  ~GlGraphics() override {
    // Meshes and drawings may live longer than this object. With their handles back at 0, a later
    // instance makes new buffers for them and does not look up numbers it never gave out.
    for (Mesh* mesh : meshes_) mesh->handle = 0;
    for (UiDrawing* drawing : drawings_) drawing->handle = 0;
  }

  bool IsDrawing() const override { return true; }

  void BeginView(const View& view) override {
    // Fixed for the whole view, so that a change of the setting cannot mix programs of two details
    // within it.
    detail_ = Screen::shaderDetail;
    view_ = view;
    // A new number makes each surface program load its camera, light and fog values again when it
    // is next used.
    ++viewCount_;
    viewProjection_ = view.projection * view.view;
    store_.DrawInto(view.target);
    auto width = static_cast<float>(view.target ? view.target->Width() : Screen::width),
         height = static_cast<float>(view.target ? view.target->Height() : Screen::height);
    pixels_ = {width, height};
    // The viewport is given in fractions of the target: x = 0.5 on a target 1920 wide starts at
    // pixel 960.
    auto x = static_cast<int>(view.viewport.x * width), y = static_cast<int>(view.viewport.y * height),
         w = static_cast<int>(view.viewport.width * width), h = static_cast<int>(view.viewport.height * height);
    glViewport(x, y, w, h);
    // glClear ignores the viewport but obeys the scissor. Without it, a view on one half of the
    // screen would erase the other half.
    glEnable(GL_SCISSOR_TEST);
    glScissor(x, y, w, h);
    // Must come before the clear, since glClear also obeys the colour and depth masks, and the
    // last drawing may have left depth writing off.
    Set({});
    if (view.clear == ClearKind::Color)
      glClearColor(view.clearColor.r, view.clearColor.g, view.clearColor.b, view.clearColor.a);
    // Where nothing else is reflected, a wet road shows the sky above the horizon.
    isWet_ = view.clear == ClearKind::Sky && view.surroundings && view.surroundings->wetness > 0 &&
             Quality::Now().mirrors > 0;
    if (isWet_) {
      // Three tenths of the way from the horizon's colour to that of the top.
      const Color sky = Lerp(view.surroundings->skyHorizon, view.surroundings->skyTop, 0.3f);
      glClearColor(sky.r, sky.g, sky.b, 1);
    }
    // A dry sky view clears only depth, as DrawSky paints the free pixels later. A wet one needs
    // its colour now, because its covering surfaces are blended before the sky is drawn.
    if (view.clear != ClearKind::Nothing)
      glClear(GL_DEPTH_BUFFER_BIT | (view.clear == ClearKind::Color || isWet_ ? GL_COLOR_BUFFER_BIT : 0));
    glDisable(GL_SCISSOR_TEST);
  }

  // The items must be sorted by queue, and the faded ones among them from far to near. Sorting
  // equal meshes and materials next to each other saves drawing calls.
  void Draw(std::span<const DrawItem> items) override {
    if (!items.empty()) FillInstances(items);
    // The sky, an interface or an effect may have made another program current since the last
    // call, so the first material has to select its own again.
    programInUse_ = nullptr;
    // Binary search for the first item whose queue is at least `queue`; gives items.size() if
    // there is none.
    auto from = [&](int queue) {
      return static_cast<size_t>(
          std::partition_point(items.begin(), items.end(), [&](const DrawItem& item) { return item.queue < queue; }) -
          items.begin());
    };
    // These are borders between ranges. With 2 mirrored, 5 solid, 2 transparent and 1 faded item
    // they are 2, 7 and 9. An item exactly in kSeeThroughQueue still belongs to the solid ones.
    size_t mirrored = from(DrawItem::kMirroredQueue + 1), seeThrough = from(Shader::kSeeThroughQueue + 1),
           faded = from(DrawItem::kFadedQueue);
    // Transparent things test depth but do not write it, so that they do not hide what is drawn
    // after them. Adding gives the same sum in either order, so only mixed shapes with some
    // thickness need their far side drawn first.
    auto clear = [](const DrawItem& item) {
      const Shader& shader = *item.material->shader;
      bool mixes = shader.blending != Blending::Add, lies = shader.depth == Depth::Lies;
      return Mode{.blending = mixes ? Blending::Mix : Blending::Add,
                  .depthWrite = false,
                  .lies = lies,
                  .culled = 0,
                  .innerSideFirst = mixes && !lies && !IsFlat(*item.mesh)};
    };
    auto solid = [this, clear](const DrawItem& item) {
      const Shader& shader = *item.material->shader;
      if (shader.depth == Depth::Lies) return clear(item);  // on the ground, before what stands there
      // In a wet view such a surface is mixed with the colour already there, but unlike a
      // transparent one it still writes depth and hides what lies behind.
      bool covers = isWet_ && shader.blending == Blending::Mix && shader.depth == Depth::Hides;
      return Mode{.blending = covers ? Blending::Mix : Blending::None,
                  .culled = item.material->doubleSided || shader.doubleSided ? 0u : GL_BACK};
    };
    if (mirrored > 0) {
      DrawRange(items, 0, mirrored, solid);
      // Depth writing must be on for the clear below, and an item that lies on the ground may have
      // turned it off.
      Set({});
      // What the mirrored queue left in the depth buffer must not hide the items that follow; its
      // colours stay.
      glClear(GL_DEPTH_BUFFER_BIT);
    }
    DrawRange(items, mirrored, seeThrough, solid);
    // The sky is drawn after all solid things, so that only pixels they left free are painted, and before transparent
    // ones.
    if (view_.clear == ClearKind::Sky) DrawSky();
    DrawRange(items, seeThrough, faded, clear);
    // Faded objects come one by one, from far to near: each shows through the next. Only its depth is written first, so
    // that one sees its near side, and not its inside.
    for (size_t end; faded < items.size(); faded = end) {
      // Items at the same distance are treated as one object: distances 9, 9, 4 give a group of
      // two and then a group of one.
      for (end = faded + 1; end < items.size() && items[end].distance == items[faded].distance;) ++end;
      DrawRange(items, faded, end, [](const DrawItem&) { return Mode{.color = false}; });
      // The second pass meets the very depths that the first one wrote, so it needs GL_LEQUAL;
      // with GL_LESS nothing would appear.
      DrawRange(items, faded, end, [](const DrawItem&) {
        return Mode{.blending = Blending::Mix, .depthWrite = false, .depthFunction = GL_LEQUAL};
      });
    }
  }

  // Each batch is a run of quads with one texture and one clip. Depth is not tested, so later
  // batches cover earlier ones and their order matters.
  void DrawUi(UiDrawing& drawing) override {
    if (drawing.batches.empty()) return;
    Shape& shape = ShapeOf(drawing, drawings_);
    glBindBuffer(GL_ARRAY_BUFFER, shape.vertices.name);
    // Only the changed vertices are sent, unless the buffer is too small and must be filled anew.
    // An unchanged drawing has both marks at 0 and sends nothing.
    shape.vertices.Write(GL_ARRAY_BUFFER, drawing.vertices.data(), drawing.vertices.size() * sizeof(UiVertex),
                         drawing.changedFrom * sizeof(UiVertex), drawing.changedTo * sizeof(UiVertex));
    drawing.changedFrom = drawing.changedTo = 0;
    // A quad has four vertices. The call sets up the vertex array that ShapeOf bound, reading from
    // the vertex buffer bound above, so it must follow both.
    NeedQuads(drawing.vertices.size() / 4);
    ui_.Use();
    ui_.Set("viewProjection", viewProjection_);
    for (const UiBatch& batch : drawing.batches) {
      if (batch.quadCount == 0) continue;
      Set({.blending = batch.adds ? Blending::Add : Blending::Mix,
           .depthTest = false,
           .depthWrite = false,
           .culled = 0});
      store_.Bind(batch.texture);
      ui_.Set("isText", batch.isText ? 1.0f : 0.0f);
      ui_.Set("adds", batch.adds ? 1.0f : 0.0f);
      if (batch.clipped) {
        glEnable(GL_SCISSOR_TEST);
        // The scissor takes whole pixels: a corner at 10.4 becomes 10, and a width of 20.2 becomes
        // 21.
        glScissor(static_cast<int>(std::floor(batch.clip.x)), static_cast<int>(std::floor(batch.clip.y)),
                  static_cast<int>(std::ceil(batch.clip.width)), static_cast<int>(std::ceil(batch.clip.height)));
      } else {
        glDisable(GL_SCISSOR_TEST);
      }
      // Six indices of four bytes for each quad: a batch whose first quad is 3 starts at byte 72.
      glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.quadCount * 6), GL_UNSIGNED_INT,
                     At(batch.firstQuad * 6 * sizeof(uint32_t)));
      ++drawStatistics.drawCalls;
    }
    glDisable(GL_SCISSOR_TEST);
  }

  bool CanApply(const Material& effect) override {
    try {
      // Drivers finish a program only when it is drawn with.
      LentTarget picture(16, 16), over(16, 16);
      Lay(picture, over, &effect);
      return true;
    } catch (const std::exception& error) {
      console::Warning(std::string(effect.shader->name) + ": " + error.what());
      return false;
    }
  }

  void Lay(Texture* picture, Texture* over, const Material* effect) override {
    // Without an effect this is a plain copy, and without a target as well it does nothing. With
    // an effect, a null `over` means the screen.
    if (!effect) return over ? store_.Copy(picture, *over) : void();
    auto [entry, isNew] = effects_.try_emplace(effect->shader);
    // If making the program throws, the empty entry stays in the map. Later calls then reach the
    // throw below and do not compile again.
    if (isNew) entry->second = std::make_unique<GlProgram>(effect->shader->program, kPictureVertex, kPictureFragment);
    if (!entry->second) throw std::runtime_error("does not compile");
    GlProgram& program = *entry->second;
    store_.DrawInto(over);
    glViewport(0, 0, over ? over->Width() : Screen::width, over ? over->Height() : Screen::height);
    Set({.blending = effect->shader->blending, .depthTest = false, .depthWrite = false, .culled = 0});
    program.Use();
    // Must come before the Bind below: it may switch to another texture unit, and it ends with
    // unit 0 active, where the picture belongs.
    UseOwnValues(program, *effect);
    store_.Bind(picture);
    glBindVertexArray(empty_);
    // The bound vertex array has no attributes, so the vertex shader has to work out the three
    // corners from the vertex number.
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++drawStatistics.drawCalls;
  }

  void Present() override {
    if (!store_.ReadScreen()) return;
    // Framebuffer 0 is the window. The blit stretches the screen to it, for example from 1280x720
    // to 1920x1080. It obeys the scissor test, which BeginView and DrawUi leave switched off.
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, store_.ScreenWidth(), store_.ScreenHeight(), 0, 0, Screen::windowWidth,
                      Screen::windowHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    present_();
  }

  std::vector<uint32_t> ReadBack(Texture* target, int& width, int& height) override {
    if (target) {
      if (!target->handle) store_.DrawInto(target);
      return width = target->Width(), height = target->Height(), store_.Read(*target);
    }
    width = store_.ScreenWidth(), height = store_.ScreenHeight();
    // An empty result means that there is no screen to read, although width and height have been
    // set.
    if (!store_.ReadScreen()) return {};
    std::vector<uint32_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (uint32_t& pixel : pixels) pixel |= 0xff000000;  // the screen's alpha has no meaning
    return pixels;
  }

  void Forget(Texture& texture) override { store_.Forget(texture); }
  // Must be called before a drawn mesh is destroyed, because meshes_ keeps a plain pointer that
  // the destructor writes through. The same holds for interfaces.
  void Forget(Mesh& mesh) override { ForgetShape(mesh, meshes_); }
  void Forget(UiDrawing& drawing) override { ForgetShape(drawing, drawings_); }

 private:
  // One compiled variant for surfaces. The first four members are the key that ProgramFor searches
  // by; `words` is only a view, so the shader's text must outlive the program.
  struct SurfaceProgram {
    std::string_view words;  // of the shader's row
    bool plain, glossy;
    int detail;
    GlProgram program;
    uint32_t view = 0;  // the view whose fog, light and eye were set last
  };

  // A shape such as a 2 by 2 by 0 quad has no inside, so drawing its far side separately would be
  // wasted.
  static bool IsFlat(const Mesh& mesh) {
    Vector3 size = mesh.bounds.Size();
    return std::min({size.x, size.y, size.z}) < 0.001f;
  }

  // Sends only what differs from mode_. Changing any of this state with a direct OpenGL call would
  // make mode_ wrong, and a later Set could then leave out a change that is needed.
  void Set(const Mode& mode) {
    auto put = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    // The first call sends everything, since the driver's state is not known yet.
    bool all = !std::exchange(modeIsKnown_, true);
    if (all || mode.blending != mode_.blending) {
      put(GL_BLEND, mode.blending != Blending::None);
      // When mixing, alpha has factors of its own, so that coverage adds up: 0.5 over 0.5 gives
      // 0.75. With the factors of the colours it would stay at 0.5.
      if (mode.blending == Blending::Add)
        glBlendFunc(GL_ONE, GL_ONE);
      else
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    if (all || mode.color != mode_.color) glColorMask(mode.color, mode.color, mode.color, mode.color);
    if (all || mode.depthTest != mode_.depthTest) put(GL_DEPTH_TEST, mode.depthTest);
    if (all || mode.depthWrite != mode_.depthWrite) glDepthMask(mode.depthWrite);
    if (all || mode.depthFunction != mode_.depthFunction) glDepthFunc(mode.depthFunction);
    // Pulls the surface slightly towards the viewer, so that something lying on the ground wins
    // the depth test against the ground itself.
    if (all || mode.lies != mode_.lies) {
      put(GL_POLYGON_OFFSET_FILL, mode.lies);
      glPolygonOffset(-1, -4);
    }
    if (all || mode.culled != mode_.culled) {
      put(GL_CULL_FACE, mode.culled != 0);
      if (mode.culled != 0) glCullFace(mode.culled);
    }
    if (all || mode.mirrored != mode_.mirrored) glFrontFace(mode.mirrored ? GL_CCW : GL_CW);  // left-handed
    mode_ = mode;
  }

  // Draws items [begin, limit) with the mode that `modeOf` gives for the first of each run. Only
  // neighbours are joined: A A B A takes three runs. `begin` is also the run's first place in the
  // instance buffer, so FillInstances must have seen the same list.
  template <class F>
  void DrawRange(std::span<const DrawItem> items, size_t begin, size_t limit, F modeOf) {
    for (size_t end; begin < limit; begin = end) {
      const DrawItem& item = items[begin];
      for (end = begin + 1; end < limit && items[end].mesh == item.mesh && items[end].material == item.material &&
                            items[end].part == item.part && items[end].mirrored == item.mirrored &&
                            items[end].look.baked == item.look.baked &&
                            items[end].look.nodes.data() == item.look.nodes.data();)
        ++end;
      UseMaterial(*item.material);
      if (item.look.baked) UseBakedLight(*item.look.baked);
      // Uniforms go to the current program, so this has to come after UseMaterial.
      if (!item.look.nodes.empty())
        glUniformMatrix4fv(programInUse_->program["nodes"], static_cast<GLsizei>(item.look.nodes.size()), GL_FALSE,
                           item.look.nodes[0].m);
      Mode mode = modeOf(item);
      // Mirroring turns the winding of triangles around; a mirrored object in a mirrored view has
      // its usual winding again.
      mode.mirrored = item.mirrored != view_.mirrored;
      programInUse_->program.Set("solid", mode.blending == Blending::None ? 1.0f : 0.0f);
      // Culling the front leaves the far side, which is drawn now; the calls below add the near
      // side over it.
      if (mode.innerSideFirst) {
        mode.culled = GL_FRONT;
        Set(mode);
        DrawMesh(*item.mesh, item.part, begin, end - begin);
        mode.culled = GL_BACK;
      }
      Set(mode);
      DrawMesh(*item.mesh, item.part, begin, end - begin);
      // Baked light takes the texture unit of the lamps, and UseMaterial sets that only once for a
      // program in each view. Without putting it back, the next objects would be lit by this one's
      // picture.
      if (item.look.baked) UseBakedLight({view_.surroundings->lamps, {}});
    }
  }

  void DrawSky() {
    // A sky at the farthest depth equals the cleared value of 1, which GL_LESS would reject.
    Set({.depthWrite = false, .depthFunction = GL_LEQUAL, .culled = 0});
    GlProgram& sky = skies_.try_emplace(detail_, "", kSkyVertex, kSkyFragment).first->second;
    sky.Use();
    sky.Set("inverseViewProjection", viewProjection_.Inverse());
    sky.Set("skyTop", view_.surroundings->skyTop);
    sky.Set("skyHorizon", view_.surroundings->skyHorizon);
    sky.Set("sunDirection", view_.surroundings->sunDirection);
    sky.Set("sunColor", view_.surroundings->sunColor);
    glBindVertexArray(empty_);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    // The sky's program is now current, so the next UseMaterial must not take the earlier one for
    // selected.
    programInUse_ = nullptr;
  }

  // Combines the object's look with its material's into one factor and one addend.
  void FillInstances(std::span<const DrawItem> items) {
    instances_.resize(items.size());
    for (size_t i = 0; i < items.size(); ++i) {
      const float* m = items[i].world.m;
      const Material& material = *items[i].material;
      const Look& look = items[i].look;
      Color factor = material.color * look.tint, addend = material.blend * look.tint;
      // The material's blend comes first, then the look's tint, then the look's blend. With a
      // material colour of 0.8, tint 0.5, a material blend of 1 at alpha 0.5 and a look blend of 1
      // at alpha 0.25, the factor is 0.15 and the addend 0.4375. A white texel thus becomes
      // 0.5875, the same as doing the steps one by one.
      auto lay = [&](float& f, float& a, float over) {
        f *= (1 - material.blend.a) * (1 - look.blend.a);
        a = a * material.blend.a * (1 - look.blend.a) + over * look.blend.a;
      };
      lay(factor.r, addend.r, look.blend.r);
      lay(factor.g, addend.g, look.blend.g);
      lay(factor.b, addend.b, look.blend.b);
      // The alpha of a solid material is ignored, even while the object fades.
      const bool fades = items[i].queue == DrawItem::kFadedQueue;
      factor.a = fades ? look.tint.a : factor.a * material.alpha;
      // Twice the look's blend, limited to 1: 0.2 gives 0.4, and 0.6 gives 1.
      addend.a = fades ? std::min(look.blend.a * 2, 1.0f) : 0;
      // The matrix is stored column by column, so a row takes every fourth number. The last row is
      // left out, as it is 0 0 0 1 for any move, turn or scaling.
      instances_[i] = {{{m[0], m[4], m[8], m[12]}, {m[1], m[5], m[9], m[13]}, {m[2], m[6], m[10], m[14]}},
                       factor,
                       addend,
                       items[i].ceiling};
    }
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
    // New storage on each call lets the driver keep the old one for drawings that still wait to
    // read it.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances_.size() * sizeof(Instance)), instances_.data(),
                 GL_STREAM_DRAW);
  }

  // Makes all programs once and keeps none, since each takes a megabyte and most are never drawn with. A driver that
  // refuses one is noticed at once, and it has the others at hand when they are wanted.
  void TryPrograms() {
    // No view has begun yet, and ProgramFor builds for the detail in detail_.
    detail_ = Screen::shaderDetail;
    for (const Shader& shader : Shader::All()) {
      const std::string_view words = shader.program;
      // A shader with LIT among its words is tried in four variants, another one in two, and those
      // for whole pictures in none.
      for (bool plain : {false, true})
        for (bool glossy : {false, true})
          if (shader.queue != Shader::kPictureQueue && (!glossy || words.find("LIT") != words.npos))
            ProgramFor(words, plain, glossy);
    }
    programs_.clear();
    glReleaseShaderCompiler();
  }
  // What only some shaders take from their materials.
  void UseOwnValues(GlProgram& program, const Material& material) {
    for (const GlProgram::Own& own : program.OwnValues()) {
      // A property that the material lacks is set to zero; otherwise the value of the material
      // drawn before would remain in the program.
      const Color value = material.HasProperty(own.name) ? material.GetColor(own.name) : Color{0, 0, 0, 0};
      own.isNumber ? glUniform1f(own.place, value.r) : glUniform4f(own.place, value.r, value.g, value.b, value.a);
    }
    if (!material.shader->second) return;
    // Units 0 to 2 are taken by the material's texture, the lamps or baked light, and the cover.
    constexpr int kUnit = 3;
    glUniform1i(program["second"], kUnit);
    glActiveTexture(GL_TEXTURE0 + kUnit);
    store_.Bind(material.GetTexture(material.shader->second));
    // Other code binds to unit 0 without selecting it, so it must be active again.
    glActiveTexture(GL_TEXTURE0);
  }

  // Finds a variant or compiles it on first use. The reference stays valid while more are added,
  // because a deque does not move its elements when it grows at the end.
  SurfaceProgram& ProgramFor(std::string_view words, bool plain, bool glossy) {
    for (SurfaceProgram& known : programs_)
      if (known.words == words && known.plain == plain && known.glossy == glossy && known.detail == detail_)
        return known;
    const bool reflects =
        glossy && detail_ >= 400 && words.find("WATER") == words.npos && words.find("CUBE") == words.npos;
    // A plain and glossy "LIT" at detail 400 becomes "LIT PLAIN GLOSSY REFLECTS"; at 399 the last
    // word is missing.
    const std::string all =
        std::string(words) + (plain ? " PLAIN" : "") + (glossy ? " GLOSSY" : "") + (reflects ? " REFLECTS" : "");
    return programs_.emplace_back(
        SurfaceProgram{words, plain, glossy, detail_, GlProgram(all, kSurfaceVertex, kSurfaceFragment)});
  }

  // Binds a texture that shows something about the whole scene, seen from above.
  void UseFromAbove(GlProgram& program, int unit, const char* name, Texture* picture, const char* areaName,
                    Vector4 area) {
    glUniform1i(program[name], unit);
    // Without a picture the area is all zero, whatever the caller passed.
    program.Set(areaName, picture ? area : Vector4{});
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    store_.Bind(picture);
    glActiveTexture(GL_TEXTURE0);
  }

  // Uses unit 1, where the lamps are otherwise bound, and needs a program in use. DrawRange puts
  // the lamps back afterwards.
  void UseBakedLight(const BakedLight& light) {
    programInUse_->program.Set("bakedArea", light.area);
    glActiveTexture(GL_TEXTURE1);
    store_.Bind(light.picture);
    glActiveTexture(GL_TEXTURE0);
  }

  // Makes a material's program current and loads its values, doing as little as possible: nothing
  // for the same material, no search for the same variant, and the view's values only once for
  // each program.
  void UseMaterial(const Material& material) {
    if (programInUse_ && &material == materialInUse_) return;
    materialInUse_ = &material;
    // The view's replacement shader applies to the mirrored and solid queues only; transparent and
    // faded items keep their own.
    const bool isReplaced = view_.replacement && material.Queue() <= Shader::kSeeThroughQueue;
    const Shader& shader = isReplaced ? *view_.replacement : *material.shader;
    // What is meant for whole pictures leaves a surface plain.
    std::string_view words = shader.queue == Shader::kPictureQueue ? "" : shader.program;
    bool plain = !material.texture, glossy = material.gloss > 0 && words.find("LIT") != words.npos;
    SurfaceProgram* wanted = programInUse_;
    if (!wanted || wanted->words != words || wanted->plain != plain || wanted->glossy != glossy)  // all of one detail
      wanted = &ProgramFor(words, plain, glossy);
    GlProgram& program = wanted->program;
    if (std::exchange(programInUse_, wanted) != wanted) program.Use();
    // A new program holds 0 and viewCount_ is at least 1 after BeginView, so its first use loads
    // everything.
    if (std::exchange(wanted->view, viewCount_) != viewCount_) {
      const Surroundings& air = *view_.surroundings;
      program.Set("viewProjection", viewProjection_);
      program.Set("eye", view_.eye);
      program.Set("sunDirection", air.sunDirection);
      program.Set("sunColor", air.sunColor);
      program.Set("skyAmbient", air.skyAmbient);
      program.Set("groundAmbient", air.groundAmbient);
      program.Set("fogColor", air.fogColor);
      program.Set("fogStart", air.fogStart);
      // Given as a length: fog from 50 to 300 has 250.
      program.Set("fogLength", air.fogEnd - air.fogStart);
      program.Set("time", Time::time);
      program.Set("skyTop", air.skyTop);
      program.Set("skyHorizon", air.skyHorizon);
      if (words.find("LIT") != words.npos || words.find("WET") != words.npos)
        UseFromAbove(program, 1, "lamps", air.lamps, "lampsArea", air.lampsArea);
      UseFromAbove(program, 2, "cover", air.cover, "coverArea", air.coverArea);
      program.Set("wetness", air.wetness);
      glUniform2f(program["pixels"], pixels_.x, pixels_.y);
    }
    program.Set("emission", material.emission);
    program.Set("gloss", material.gloss);
    UseOwnValues(program, material);
    // The plain variant is the one for materials without a texture, so there is nothing to place
    // or bind.
    if (plain) return;
    program.Set("uvTransform", Vector4{material.scale.x, material.scale.y, material.offset.x, material.offset.y});
    store_.Bind(material.texture);
  }

  // Finds or makes the buffers of a mesh or an interface by its handle.
  template <class T>
  Shape& ShapeOf(T& thing, std::vector<T*>& list) {
    // Handle 0 means not drawn yet; numbers are given out from 1. The shape's vertex array is left
    // bound, and callers count on that, since it also remembers the index buffer.
    if (!thing.handle) {
      list.push_back(&thing);
      Shape& made = shapes_[thing.handle = ++lastHandle_];
      glGenVertexArrays(1, &made.array);
      glGenBuffers(1, &made.vertices.name);
      glGenBuffers(1, &made.indices.name);
    }
    Shape& shape = shapes_[thing.handle];
    glBindVertexArray(shape.array);
    return shape;
  }
  template <class T>
  void ForgetShape(T& thing, std::vector<T*>& list) {
    // Something that was never drawn has handle 0, which is not in the map, so forgetting it does
    // nothing. Forgetting twice is harmless for the same reason.
    auto found = shapes_.find(std::exchange(thing.handle, 0));
    if (found == shapes_.end()) return;
    glDeleteVertexArrays(1, &found->second.array);
    glDeleteBuffers(1, &found->second.vertices.name);
    glDeleteBuffers(1, &found->second.indices.name);
    shapes_.erase(found);
    std::erase(list, &thing);
  }

  void DrawMesh(Mesh& mesh, int part, size_t firstInstance, size_t count) {
    Shape& shape = ShapeOf(mesh, meshes_);
    size_t vertexBytes = mesh.vertices.size() * sizeof(Vertex), indexBytes = mesh.indices.size() * sizeof(uint32_t);
    bool isNew = shape.version == 0, same = shape.version == mesh.version;
    // A changed version sends the whole mesh again. With the same version, vertices that grew from
    // 1000 to 1200 bytes send only the last 200. Changing vertices in place without a new version
    // therefore goes unnoticed.
    if (!same || shape.vertices.used != vertexBytes || shape.indices.used != indexBytes) {
      shape.version = mesh.version;
      // If the version is the same, the mesh has only grown: upload the new part.
      glBindBuffer(GL_ARRAY_BUFFER, shape.vertices.name);
      shape.vertices.Write(GL_ARRAY_BUFFER, mesh.vertices.data(), vertexBytes, same ? shape.vertices.used : 0,
                           vertexBytes);
      glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, shape.indices.name);
      shape.indices.Write(GL_ELEMENT_ARRAY_BUFFER, mesh.indices.data(), indexBytes, same ? shape.indices.used : 0,
                          indexBytes);
      // Once is enough: the buffers keep their names when they get new storage, and the vertex
      // array remembers them.
      if (isNew) {
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), At(offsetof(Vertex, position)));
        glVertexAttribPointer(1, 4, GL_BYTE, GL_TRUE, sizeof(Vertex), At(offsetof(Vertex, normal)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), At(offsetof(Vertex, color)));
        glVertexAttribPointer(3, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), At(offsetof(Vertex, uv)));
        for (GLuint i = 0; i < 10; ++i) glEnableVertexAttribArray(i);
        // Attributes 4 to 9 move on once for each object, not for each vertex.
        for (GLuint i = 4; i < 10; ++i) glVertexAttribDivisor(i, 1);
      }
    }
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
    // Set anew for each call, because the run's start is part of the offset: with 84 bytes to an
    // instance, a run that begins at item 3 reads from byte 252.
    for (GLuint i = 0; i < 5; ++i)
      glVertexAttribPointer(4 + i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                            At(firstInstance * sizeof(Instance) + i * 4 * sizeof(float)));
    glVertexAttribPointer(9, 1, GL_FLOAT, GL_FALSE, sizeof(Instance),
                          At(firstInstance * sizeof(Instance) + offsetof(Instance, ceiling)));
    std::span<const uint32_t> indices = mesh.Part(part);
    // The part is a window into the mesh's own index list, so the distance between the two
    // pointers is its first index.
    auto begin = static_cast<size_t>(indices.data() - mesh.indices.data());
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_INT,
                            At(begin * sizeof(uint32_t)), static_cast<GLsizei>(count));
    ++drawStatistics.drawCalls;
    // 36 indices drawn for 10 objects count as 120 triangles.
    drawStatistics.triangles += static_cast<int>(indices.size() / 3 * count);
  }

  // Sets up the bound vertex array. All interfaces share one list of quad indices.
  void NeedQuads(size_t count) {
    // The vertex array remembers this binding, so it is made for every drawing even when the list
    // is long enough.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, quadIndices_);
    if (count > quads_) {
      // Growing to twice the need makes refills rare: 100 quads give a list of 1024, and 2000 give
      // 4000. The buffer keeps its name, so vertex arrays set up earlier see the longer list.
      quads_ = std::max<size_t>(count * 2, 1024);
      std::vector<uint32_t> indices;
      // Two triangles for each quad: quad 1 gets 4, 5, 6 and 4, 6, 7. The corners must therefore
      // be stored in order around the quad.
      for (uint32_t quad = 0; quad < quads_; ++quad)
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(quad * 4 + corner);
      glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)), indices.data(),
                   GL_STATIC_DRAW);
    }
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(UiVertex), At(offsetof(UiVertex, position)));
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(UiVertex), At(offsetof(UiVertex, color)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(UiVertex), At(offsetof(UiVertex, uv)));
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
  }

  void (*present_)();
  GlStore store_;
  GlProgram ui_;
  std::unordered_map<int, GlProgram> skies_;                               // by their detail
  std::unordered_map<const Shader*, std::unique_ptr<GlProgram>> effects_;  // on whole pictures; none: not possible here
  std::deque<SurfaceProgram> programs_;
  // Points into programs_, so it must be null or set again after that list is cleared; Draw starts
  // by setting it to null.
  SurfaceProgram* programInUse_ = nullptr;
  const Material* materialInUse_ = nullptr;
  View view_;
  bool isWet_ = false;  // the view's ground is wet
  uint32_t viewCount_ = 0;
  int detail_ = -1;  // of the programs in use
  Matrix4 viewProjection_;
  Vector2 pixels_;  // of the view's target
  Mode mode_;
  bool modeIsKnown_ = false;
  std::unordered_map<uint32_t, Shape, std::hash<uint32_t>, std::equal_to<>, Recycler<std::pair<const uint32_t, Shape>>>
      shapes_{kUsualMeshes};
  // Those that hold a handle now, so that the destructor can take it back.
  std::vector<Mesh*> meshes_;
  std::vector<UiDrawing*> drawings_;
  uint32_t lastHandle_ = 0;
  std::vector<Instance> instances_;
  // empty_ is a vertex array without attributes, for the sky and whole pictures; drawing needs one
  // bound even when nothing is read from it.
  GLuint empty_ = 0, instanceBuffer_ = 0, quadIndices_ = 0;
  size_t quads_ = 0;
};

}  // namespace

// The context must be current already. `present` is called at the end of each Present that had a
// screen to show.
std::unique_ptr<Graphics> CreateGlGraphics(void (*present)()) { return std::make_unique<GlGraphics>(present); }

}  // namespace engine
