#include "engine/GlGraphics.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <string>
#include <unordered_map>

#include "engine/Console.h"
#include "engine/Screen.h"
#include "engine/Time.h"

namespace engine {

DrawStatistics drawStatistics;

namespace {

constexpr char kHeader[] = "#version 300 es\nprecision highp float;\n";

// What every surface shader shares. Light and fog are worked out per vertex: shapes are round and small, and what a
// pixel has to do costs most where no graphics processor draws.
constexpr char kSurfaceVertex[] = R"glsl(
layout(location=0) in vec3 position; layout(location=1) in vec3 normal; layout(location=2) in vec4 color; layout(location=3) in vec2 uv;
layout(location=4) in vec4 row0; layout(location=5) in vec4 row1; layout(location=6) in vec4 row2; layout(location=7) in vec4 tint;
uniform mat4 viewProjection; uniform vec3 eye; uniform vec3 sunDirection; uniform vec3 sunColor; uniform vec3 skyAmbient; uniform vec3 groundAmbient;
uniform vec2 fogRange; uniform vec3 fogColor; uniform vec4 materialColor; uniform vec3 emission; uniform float gloss; uniform vec4 uvTransform; uniform float time;
out vec4 surface; out vec3 added; out vec2 coordinates;
void main() {
  vec4 local = vec4(position, 1.0);
  vec3 world = vec3(dot(row0, local), dot(row1, local), dot(row2, local));
#ifdef WATER
  world.y += sin(world.x * 0.35 + time * 1.3) * 0.06 + sin(world.z * 0.27 + time) * 0.06;
#endif
  gl_Position = viewProjection * vec4(world, 1.0);
  coordinates = uv * uvTransform.xy + uvTransform.zw;
  surface = color * materialColor * tint;
  vec3 shine = emission;
#ifdef LIT
  vec3 n = normalize(vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal)));
  vec3 toEye = normalize(eye - world);
  float facing = max(dot(n, -sunDirection), 0.0);
  surface.rgb *= mix(groundAmbient, skyAmbient, n.y * 0.5 + 0.5) + sunColor * facing;
  vec3 halfway = normalize(toEye - sunDirection);
  shine += gloss * (sunColor * pow(max(dot(n, halfway), 0.0), 8.0 + 56.0 * gloss) + skyAmbient * 0.35 * pow(1.0 - max(dot(n, toEye), 0.0), 4.0));
#endif
  float fog = clamp((distance(eye, world) - fogRange.x) / (fogRange.y - fogRange.x), 0.0, 1.0);
#ifdef ADDITIVE
  surface.rgb *= 1.0 - fog;
  added = shine * (1.0 - fog);
#else
  surface.rgb *= 1.0 - fog * fog;
  added = mix(shine, fogColor, fog * fog);
#endif
#ifdef PLAIN
  surface.rgb += added;
#endif
}
)glsl";
constexpr char kSurfaceFragment[] = R"glsl(
in vec4 surface; in vec3 added; in vec2 coordinates; uniform sampler2D picture; out vec4 result;
void main() {
#ifdef PLAIN
  result = surface;
#else
  result = texture(picture, coordinates) * surface;
  result.rgb += added;
#endif
#ifdef ADDITIVE
  result.rgb *= result.a;
#endif
}
)glsl";

constexpr char kSkyVertex[] = R"glsl(
uniform mat4 inverseViewProjection; out vec3 direction;
void main() {
  vec2 corner = vec2(float(gl_VertexID & 1) * 4.0 - 1.0, float(gl_VertexID >> 1) * 4.0 - 1.0);
  gl_Position = vec4(corner, 1.0, 1.0);
  vec4 far = inverseViewProjection * vec4(corner, 1.0, 1.0), near = inverseViewProjection * vec4(corner, -1.0, 1.0);
  direction = far.xyz / far.w - near.xyz / near.w;
}
)glsl";
constexpr char kSkyFragment[] = R"glsl(
in vec3 direction; uniform vec3 skyTop; uniform vec3 skyHorizon; uniform vec3 sunDirection; uniform vec3 sunColor; out vec4 result;
void main() {
  vec3 d = normalize(direction);
  vec3 c = mix(skyHorizon, skyTop, pow(clamp(d.y, 0.0, 1.0), 0.55));
  float toSun = max(dot(d, -sunDirection), 0.0);
  c += sunColor * (0.18 * pow(toSun, 12.0) + 0.9 * smoothstep(0.9988, 0.9993, toSun));
  result = vec4(c, 1.0);
}
)glsl";

constexpr char kUiVertex[] = R"glsl(
layout(location=0) in vec3 position; layout(location=1) in vec4 color; layout(location=2) in vec2 uv;
uniform mat4 viewProjection; out vec4 tint; out vec2 coordinates;
void main() { gl_Position = viewProjection * vec4(position, 1.0); tint = color; coordinates = uv; }
)glsl";
constexpr char kUiFragment[] = R"glsl(
in vec4 tint; in vec2 coordinates; uniform sampler2D picture; uniform float isText; out vec4 result;
void main() {
  vec4 c = texture(picture, coordinates);
  result = isText > 0.5 ? vec4(tint.rgb, tint.a * c.a) : c * tint;
}
)glsl";

GLuint Compile(GLenum kind, const std::string& source) {
  GLuint shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char log[2048];
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  throw std::runtime_error(std::string("shader: ") + log);
}

class Program {
 public:
  Program(const std::string& defines, const char* vertex, const char* fragment) : id_(glCreateProgram()) {
    GLuint shaders[] = {Compile(GL_VERTEX_SHADER, kHeader + defines + vertex),
                        Compile(GL_FRAGMENT_SHADER, kHeader + defines + fragment)};
    for (GLuint shader : shaders) glAttachShader(id_, shader);
    glLinkProgram(id_);
    for (GLuint shader : shaders) glDeleteShader(shader);
    GLint good = 0;
    glGetProgramiv(id_, GL_LINK_STATUS, &good);
    if (good) return;
    char log[2048];
    glGetProgramInfoLog(id_, sizeof log, nullptr, log);
    throw std::runtime_error(std::string("shader: ") + log);
  }
  void Use() const { glUseProgram(id_); }
  GLint operator[](const char* uniform) {
    auto [entry, isNew] = places_.try_emplace(uniform);
    if (isNew) entry->second = glGetUniformLocation(id_, uniform);
    return entry->second;
  }
  void Set(const char* uniform, const Matrix4& value) { glUniformMatrix4fv((*this)[uniform], 1, GL_FALSE, value.m); }
  void Set(const char* uniform, Vector3 value) { glUniform3f((*this)[uniform], value.x, value.y, value.z); }
  void Set(const char* uniform, Color value) { glUniform3f((*this)[uniform], value.r, value.g, value.b); }

 private:
  GLuint id_;
  std::unordered_map<const char*, GLint> places_;  // the names are literals: their addresses do
};

// What glows adds up the same in any order.
bool BlendsInOrder(const Material& material) { return material.IsTransparent() && material.shader != "Additive"; }

struct Instance {
  float rows[3][4];
  float tint[4];
};

class GlGraphics : public Graphics {
 public:
  explicit GlGraphics(void (*present)())
      : present_(present),
        lit_("#define LIT\n", kSurfaceVertex, kSurfaceFragment),
        plain_("#define LIT\n#define PLAIN\n", kSurfaceVertex, kSurfaceFragment),
        unlit_("", kSurfaceVertex, kSurfaceFragment),
        additive_("#define ADDITIVE\n", kSurfaceVertex, kSurfaceFragment),
        water_("#define LIT\n#define WATER\n", kSurfaceVertex, kSurfaceFragment),
        sky_("", kSkyVertex, kSkyFragment),
        ui_("", kUiVertex, kUiFragment) {
    auto* renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    if (renderer && std::strstr(renderer, "llvmpipe")) Screen::samples = 1;
    uint32_t white = 0xffffffff;
    glGenTextures(1, &white_);
    glBindTexture(GL_TEXTURE_2D, white_);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glGenVertexArrays(1, &empty_);
    glGenBuffers(1, &instanceBuffer_);
    glGenVertexArrays(1, &uiArray_);
    glGenBuffers(1, &uiVertices_);
    glGenBuffers(1, &uiIndices_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  }

  bool IsDrawing() const override { return true; }

  void BeginView(const View& view) override {
    view_ = view;
    viewProjection_ = view.projection * view.view;
    BindTarget(view.target);
    int width = view.target ? view.target->Width() : Screen::width,
        height = view.target ? view.target->Height() : Screen::height;
    Rect area{view.viewport.x * static_cast<float>(width), view.viewport.y * static_cast<float>(height),
              view.viewport.width * static_cast<float>(width), view.viewport.height * static_cast<float>(height)};
    glViewport(static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.width),
               static_cast<int>(area.height));
    glEnable(GL_SCISSOR_TEST);
    glScissor(static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.width),
              static_cast<int>(area.height));
    glDepthMask(GL_TRUE);
    if (view.clear == ClearKind::Color)
      glClearColor(view.clearColor.r, view.clearColor.g, view.clearColor.b, view.clearColor.a);
    if (view.clear != ClearKind::Nothing)
      glClear(GL_DEPTH_BUFFER_BIT | (view.clear == ClearKind::Color ? GL_COLOR_BUFFER_BIT : 0));
    skyWaits_ = view.clear == ClearKind::Sky;
    glDisable(GL_SCISSOR_TEST);
  }

  void Draw(std::span<const DrawItem> items) override {
    if (!items.empty()) FillInstances(items);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);  // left-handed
    lastMaterial_ = nullptr;
    lastProgram_ = nullptr;
    for (size_t begin = 0, end; begin < items.size(); begin = end) {
      const DrawItem& item = items[begin];
      for (end = begin + 1; end < items.size() && items[end].mesh == item.mesh &&
                            items[end].material == item.material && items[end].part == item.part &&
                            Mirrored(items[end].world) == Mirrored(item.world);)
        ++end;
      if (item.material->IsTransparent()) DrawSky();
      UseMaterial(*item.material);
      glFrontFace(Mirrored(item.world) ? GL_CCW : GL_CW);
      if (BlendsInOrder(*item.material)) {
        // One looks through the near side at the far one, which therefore comes first.
        glCullFace(GL_FRONT);
        DrawMesh(*item.mesh, item.part, begin, end - begin);
        glCullFace(GL_BACK);
      }
      DrawMesh(*item.mesh, item.part, begin, end - begin);
    }
    DrawSky();
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
  }

  void DrawUi(std::span<const UiVertex> vertices, std::span<const UiBatch> batches) override {
    if (batches.empty()) return;
    glBindVertexArray(uiArray_);
    glBindBuffer(GL_ARRAY_BUFFER, uiVertices_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
    PrepareUiArray(vertices.size() / 4);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    ui_.Use();
    ui_.Set("viewProjection", viewProjection_);
    for (const UiBatch& batch : batches) {
      BindTexture(batch.texture);
      glUniform1f(ui_["isText"], batch.isText);
      if (batch.clipped) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(static_cast<int>(std::floor(batch.clip.x)), static_cast<int>(std::floor(batch.clip.y)),
                  static_cast<int>(std::ceil(batch.clip.width)), static_cast<int>(std::ceil(batch.clip.height)));
      } else {
        glDisable(GL_SCISSOR_TEST);
      }
      glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.quadCount * 6), GL_UNSIGNED_INT,
                     reinterpret_cast<void*>(static_cast<uintptr_t>(batch.firstQuad) * 6 * sizeof(uint32_t)));
      ++drawStatistics.drawCalls;
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
  }

  void Present() override {
    if (!screen_.width) return;
    Resolve();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen_.resolved);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, screen_.width, screen_.height, 0, 0, Screen::windowWidth, Screen::windowHeight,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    present_();
  }

  std::vector<uint32_t> ReadBack(Texture* target, int& width, int& height) override {
    if (target) {
      BindTarget(target);
      width = target->Width(), height = target->Height();
    } else {
      width = screen_.width, height = screen_.height;
      if (!width) return {};
      Resolve();
      glBindFramebuffer(GL_FRAMEBUFFER, screen_.resolved);
    }
    std::vector<uint32_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    if (!target)
      for (uint32_t& pixel : pixels) pixel |= 0xff000000;  // a screen is opaque
    return pixels;
  }

  void Forget(Texture& texture) override {
    glDeleteTextures(1, &texture.handle);
    if (auto found = targets_.find(&texture); found != targets_.end()) {
      glDeleteFramebuffers(1, &found->second.frame);
      glDeleteRenderbuffers(1, &found->second.depth);
      targets_.erase(found);
    }
    texture.handle = 0;
  }
  void Forget(Mesh& mesh) override {
    auto found = meshes_.find(mesh.handle);
    if (found != meshes_.end()) {
      glDeleteVertexArrays(1, &found->second.array);
      glDeleteBuffers(2, found->second.buffers);
      meshes_.erase(found);
    }
    mesh.handle = 0;
  }

 private:
  struct Target {
    GLuint frame = 0, depth = 0;
  };
  struct MeshBuffers {
    GLuint array = 0, buffers[2] = {};
    uint32_t version = 0;
  };
  struct ScreenBuffers {
    int width = 0, height = 0, samples = 0;
    GLuint frame = 0, color = 0, depth = 0, resolved = 0, picture = 0;
  };

  static bool Mirrored(const Matrix4& m) {
    Vector3 x{m.m[0], m.m[1], m.m[2]}, y{m.m[4], m.m[5], m.m[6]}, z{m.m[8], m.m[9], m.m[10]};
    return Dot(Cross(x, y), z) < 0;
  }

  void BindTarget(Texture* target) {
    if (!target) {
      PrepareScreen();
      glBindFramebuffer(GL_FRAMEBUFFER, screen_.frame);
      return;
    }
    Target& known = targets_[target];
    if (!known.frame) {
      UploadTexture(*target);
      glGenFramebuffers(1, &known.frame);
      glBindFramebuffer(GL_FRAMEBUFFER, known.frame);
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target->handle, 0);
      glGenRenderbuffers(1, &known.depth);
      glBindRenderbuffer(GL_RENDERBUFFER, known.depth);
      glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, target->Width(), target->Height());
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, known.depth);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, known.frame);
  }

  // The screen is drawn aside, at its own size and with several samples a pixel, and brought to the window at the end.
  void PrepareScreen() {
    if (screen_.width == Screen::width && screen_.height == Screen::height && screen_.samples == Screen::samples)
      return;
    glDeleteFramebuffers(1, &screen_.frame);
    glDeleteFramebuffers(1, &screen_.resolved);
    glDeleteRenderbuffers(1, &screen_.color);
    glDeleteRenderbuffers(1, &screen_.depth);
    glDeleteRenderbuffers(1, &screen_.picture);
    screen_ = {Screen::width, Screen::height, Screen::samples};
    auto attach = [&](GLuint& buffer, GLenum format, GLenum place, int samples) {
      glGenRenderbuffers(1, &buffer);
      glBindRenderbuffer(GL_RENDERBUFFER, buffer);
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, screen_.width, screen_.height);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    int samples = screen_.samples > 1 ? screen_.samples : 0;
    glGenFramebuffers(1, &screen_.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, screen_.frame);
    attach(screen_.color, GL_RGBA8, GL_COLOR_ATTACHMENT0, samples);
    attach(screen_.depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, samples);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glGenFramebuffers(1, &screen_.resolved);
    glBindFramebuffer(GL_FRAMEBUFFER, screen_.resolved);
    attach(screen_.picture, GL_RGBA8, GL_COLOR_ATTACHMENT0, 0);
  }
  void Resolve() {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen_.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen_.resolved);
    glBlitFramebuffer(0, 0, screen_.width, screen_.height, 0, 0, screen_.width, screen_.height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
  }

  // Behind all that is solid, and before what one looks through: only what is still bare is painted.
  void DrawSky() {
    if (!std::exchange(skyWaits_, false)) return;
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glDepthMask(GL_FALSE);
    sky_.Use();
    sky_.Set("inverseViewProjection", viewProjection_.Inverse());
    sky_.Set("skyTop", view_.surroundings->skyTop);
    sky_.Set("skyHorizon", view_.surroundings->skyHorizon);
    sky_.Set("sunDirection", view_.surroundings->sunDirection);
    sky_.Set("sunColor", view_.surroundings->sunColor);
    glBindVertexArray(empty_);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDepthFunc(GL_LESS);
    glDepthMask(GL_TRUE);
    lastMaterial_ = nullptr;
    lastProgram_ = nullptr;
  }

  void FillInstances(std::span<const DrawItem> items) {
    instances_.resize(items.size());
    for (size_t i = 0; i < items.size(); ++i) {
      const float* m = items[i].world.m;
      const Color& t = items[i].tint;
      instances_[i] = {{{m[0], m[4], m[8], m[12]}, {m[1], m[5], m[9], m[13]}, {m[2], m[6], m[10], m[14]}},
                       {t.r, t.g, t.b, t.a}};
    }
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances_.size() * sizeof(Instance)), instances_.data(),
                 GL_STREAM_DRAW);
  }

  void UseMaterial(const Material& material) {
    if (&material == lastMaterial_) return;
    lastMaterial_ = &material;
    Program& program = material.shader == "Unlit"      ? unlit_
                       : material.shader == "Additive" ? additive_
                       : material.shader == "Water"    ? water_
                       : material.texture              ? lit_
                                                       : plain_;
    if (&program != lastProgram_) {
      lastProgram_ = &program;
      program.Use();
      const Surroundings& air = *view_.surroundings;
      program.Set("viewProjection", viewProjection_);
      program.Set("eye", view_.eye);
      program.Set("sunDirection", air.sunDirection);
      program.Set("sunColor", air.sunColor);
      program.Set("skyAmbient", air.skyAmbient);
      program.Set("groundAmbient", air.groundAmbient);
      program.Set("fogColor", air.fogColor);
      glUniform2f(program["fogRange"], air.fogStart, air.fogEnd);
      glUniform1f(program["time"], Time::time);
    }
    const Color& c = material.color;
    glUniform4f(program["materialColor"], c.r, c.g, c.b, c.a);
    program.Set("emission", material.emission);
    glUniform1f(program["gloss"], material.gloss);
    glUniform4f(program["uvTransform"], material.scale.x, material.scale.y, material.offset.x, material.offset.y);
    BindTexture(material.texture);
    if (material.IsTransparent()) {
      glEnable(GL_BLEND);
      glDepthMask(GL_FALSE);
      if (material.shader == "Additive")
        glBlendFunc(GL_ONE, GL_ONE);
      else
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    } else {
      glDisable(GL_BLEND);
      glDepthMask(GL_TRUE);
    }
    if (!BlendsInOrder(material) && (material.doubleSided || material.IsTransparent()))
      glDisable(GL_CULL_FACE);
    else
      glEnable(GL_CULL_FACE);
  }

  void DrawMesh(Mesh& mesh, int part, size_t firstInstance, size_t count) {
    UploadMesh(mesh);
    glBindVertexArray(meshes_[mesh.handle].array);
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
    for (GLuint i = 0; i < 4; ++i)
      glVertexAttribPointer(4 + i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                            reinterpret_cast<void*>(firstInstance * sizeof(Instance) + i * 4 * sizeof(float)));
    std::span<const uint32_t> indices = mesh.Part(part);
    auto begin = static_cast<size_t>(indices.data() - mesh.indices.data());
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_INT,
                            reinterpret_cast<void*>(begin * sizeof(uint32_t)), static_cast<GLsizei>(count));
    ++drawStatistics.drawCalls;
    drawStatistics.triangles += static_cast<int>(indices.size() / 3 * count);
  }

  void UploadMesh(Mesh& mesh) {
    if (!mesh.handle) {
      mesh.handle = ++lastMesh_;
      MeshBuffers& made = meshes_[mesh.handle];
      glGenVertexArrays(1, &made.array);
      glGenBuffers(2, made.buffers);
    }
    MeshBuffers& known = meshes_[mesh.handle];
    if (known.version == mesh.version) return;
    bool isNew = known.version == 0;
    known.version = mesh.version;
    glBindVertexArray(known.array);
    glBindBuffer(GL_ARRAY_BUFFER, known.buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(Vertex)), mesh.vertices.data(),
                 GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, known.buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.indices.size() * sizeof(uint32_t)),
                 mesh.indices.data(), GL_STATIC_DRAW);
    if (!isNew) return;
    auto at = [](size_t offset) { return reinterpret_cast<void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 3, GL_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, normal)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    glVertexAttribPointer(3, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, uv)));
    for (GLuint i = 0; i < 8; ++i) glEnableVertexAttribArray(i);
    for (GLuint i = 4; i < 8; ++i) glVertexAttribDivisor(i, 1);
  }

  void BindTexture(Texture* texture) {
    glActiveTexture(GL_TEXTURE0);
    if (!texture) {
      glBindTexture(GL_TEXTURE_2D, white_);
      return;
    }
    UploadTexture(*texture);
    glBindTexture(GL_TEXTURE_2D, texture->handle);
  }

  void UploadTexture(Texture& texture) {
    Texture::Dirty dirty = texture.TakeDirty();
    bool isNew = texture.handle == 0;
    if (!isNew && dirty.to <= dirty.from) return;
    if (isNew) glGenTextures(1, &texture.handle);
    glBindTexture(GL_TEXTURE_2D, texture.handle);
    int width = texture.Width(), height = texture.Height();
    if (isNew) {
      glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   texture.IsTarget() ? nullptr : texture.Pixels().data());
      GLint edge = texture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE, smooth = texture.smooth ? GL_LINEAR : GL_NEAREST;
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : smooth);
    } else {
      glTexSubImage2D(GL_TEXTURE_2D, 0, 0, dirty.from, width, dirty.to - dirty.from, GL_RGBA, GL_UNSIGNED_BYTE,
                      texture.Pixels().data() + static_cast<size_t>(dirty.from) * static_cast<size_t>(width));
    }
    if (texture.mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  }

  void PrepareUiArray(size_t quads) {
    if (quads > uiQuads_) {
      uiQuads_ = std::max<size_t>(quads * 2, 1024);
      std::vector<uint32_t> indices;
      for (uint32_t quad = 0; quad < uiQuads_; ++quad)
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(quad * 4 + corner);
      glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, uiIndices_);
      glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)), indices.data(),
                   GL_STATIC_DRAW);
    }
    auto at = [](size_t offset) { return reinterpret_cast<void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(UiVertex), at(offsetof(UiVertex, position)));
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(UiVertex), at(offsetof(UiVertex, color)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(UiVertex), at(offsetof(UiVertex, uv)));
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
  }

  void (*present_)();
  Program lit_, plain_, unlit_, additive_, water_, sky_, ui_;
  Program* lastProgram_ = nullptr;
  const Material* lastMaterial_ = nullptr;
  View view_;
  bool skyWaits_ = false;
  Matrix4 viewProjection_;
  ScreenBuffers screen_;
  std::unordered_map<Texture*, Target> targets_;
  std::unordered_map<uint32_t, MeshBuffers> meshes_;
  uint32_t lastMesh_ = 0;
  std::vector<Instance> instances_;
  GLuint white_ = 0, empty_ = 0, instanceBuffer_ = 0, uiArray_ = 0, uiVertices_ = 0, uiIndices_ = 0;
  size_t uiQuads_ = 0;
};

std::unique_ptr<Graphics>& Room() {
  static auto* room = new std::unique_ptr<Graphics>(std::make_unique<Graphics>());
  return *room;
}

}  // namespace

Graphics& Graphics::Get() { return *Room(); }
void Graphics::Set(std::unique_ptr<Graphics> graphics) {
  Room() = graphics ? std::move(graphics) : std::make_unique<Graphics>();
}

std::unique_ptr<Graphics> CreateGlGraphics(void (*present)()) { return std::make_unique<GlGraphics>(present); }

}  // namespace engine
