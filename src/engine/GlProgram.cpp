/*
 * Keeps the shader sources and links a vertex and a fragment source into one program, with the
 * constructor's words as switches for their #ifdef parts. For surfaces the vertex stage does the
 * lighting and the fog and hands on two sums, so that a plain textured pixel is the picture times
 * surface, plus added. After linking, a program gathers the uniforms whose names begin with an
 * underscore; places of uniforms are looked up by name when first asked for, and then remembered.
 * Values go to whichever program is current, so Use has to come before Set.
 */
#include "engine/GlProgram.h"

#include <epoxy/gl.h>

#include <sstream>
#include <stdexcept>
#include <utility>

#include "engine/Screen.h"

namespace engine {

// Light and fog are computed per vertex. That is enough for small, round shapes, and per-pixel work is what costs most
// where the processor draws.
const char kSurfaceVertex[] = R"glsl(
layout(location=0) in vec3 position; layout(location=1) in vec4 side; layout(location=2) in vec4 color; layout(location=3) in vec2 uv;
layout(location=4) in vec4 row0; layout(location=5) in vec4 row1; layout(location=6) in vec4 row2;
layout(location=7) in vec4 tint; layout(location=8) in vec4 blend; layout(location=9) in float ceiling;
uniform mat4 viewProjection; uniform vec3 eye; uniform vec3 sunDirection; uniform vec3 sunColor; uniform vec3 skyAmbient; uniform vec3 groundAmbient;
uniform float fogStart; uniform float fogLength; uniform vec3 fogColor; uniform vec3 emission; uniform float gloss; uniform vec4 uvTransform; uniform float time;
uniform vec4 _LightDirection0; uniform vec4 _LightDirection1; uniform vec4 _MyLightColor0; uniform vec4 _MyLightColor1;
uniform sampler2D lamps; uniform vec4 lampsArea; uniform vec4 bakedArea; uniform sampler2D cover; uniform sampler2D picture; uniform vec4 coverArea; uniform float wetness;
out vec4 surface; out vec3 added; out vec2 coordinates; out vec2 below; out vec3 facing; out vec4 seen; out float sunny; out float mirror; out vec2 mirrored;
#ifdef JOINED
uniform mat4 nodes[48];  // as JointRenderer has
#endif
void main() {
  vec4 local = vec4(position, 1.0);
  vec3 normal = side.xyz;
#ifdef JOINED
  // Each corner follows its own node, and shines by itself where it has no normal.
  bool shines = dot(normal, normal) < 0.1;
  mat4 node = nodes[int(side.w * 127.0 + 0.5)];
  local = node * local;
  normal = shines ? vec3(0.0, 1.0, 0.0) : mat3(node) * normal;
#endif
#ifdef CROWD
  // Spectators stand on whole metres of their model and look along its z. Each turns to the camera, and jumps when he likes.
  vec2 place = floor(position.xz + 0.5), off = position.xz - place;
  vec3 towards = eye - vec3(row0.w, row1.w, row2.w);
  vec2 way = normalize(vec2(dot(towards, vec3(row0.x, row1.x, row2.x)), dot(towards, vec3(row0.z, row1.z, row2.z))) - place);
  float mood = dot(place, vec2(1.9, 2.7)) + row0.w + row2.w, joy = abs(sin(time * (3.2 + 0.9 * sin(mood)) + mood));
  local.xz = place + vec2(way.y * off.x + way.x * off.y, way.y * off.y - way.x * off.x);
  local.xyz += vec3(0.05 * sin(time * 5.0 + mood), 0.28 * joy * joy, 0.0);
#endif
  vec3 world = vec3(dot(row0, local), dot(row1, local), dot(row2, local));
#ifdef CLOTH
  // The cloth is held at the start of its picture (u = 0) and free at the other end.
  world += vec3(0.16, 0.1, 0.16) * uv.x * sin(time * 5.0 - uv.x * 4.0 + world.x + world.z);
#endif
#ifdef HALO
  // In its model a halo is a square of four metres that lies on its back. It hangs a little in front of its lamp.
  vec3 off = vec3((uv.x - 0.5) * 4.0, 0.0, (uv.y - 0.5) * 4.0);
  world -= vec3(dot(row0.xyz, off), dot(row1.xyz, off), dot(row2.xyz, off));
  float away = distance(eye, world);
  vec3 toLens = (eye - world) / away, aside = normalize(vec3(toLens.z, 0.0, -toLens.x));
  world += toLens * 0.7 + (aside * off.x + cross(toLens, aside) * off.z) * length(row0.xyz);
#endif
#ifdef WATER
  world.y += sin(world.x * 0.35 + time * 1.3) * 0.06 + sin(world.z * 0.27 + time) * 0.06;
#endif
  world.y = min(world.y, ceiling);
  gl_Position = viewProjection * vec4(world, 1.0);
  coordinates = uv * uvTransform.xy + uvTransform.zw;
#ifdef FLOWS
  coordinates.x -= fract(time * 0.5);
#endif
  surface = color * tint;
#ifdef HALO
  surface.rgb *= smoothstep(6.0, 22.0, away);  // blinds nobody who drives past
#endif
#ifdef CONE
  surface.rgb *= smoothstep(3.0, 14.0, distance(eye, world));  // nor does it who drives through
#endif
  vec3 shine = emission, laid = blend.rgb;
#ifdef LIT
  vec3 n = normalize(vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal)));
  sunny = 1.0;
#ifdef REFLECTS
  // Glossy things are karts that drive in and out of the shade.
  if (coverArea.z > 0.0) sunny = textureLod(cover, (world.xz - coverArea.xy) * coverArea.zw, 1.0).a;
#endif
  vec3 light = mix(groundAmbient, skyAmbient, n.y * 0.5 + 0.5) + sunColor * sunny * max(dot(n, -sunDirection), 0.0);
  if (bakedArea.x != 0.0) {
    light = textureLod(lamps, uv * bakedArea.xy + bakedArea.zw, 0.0).rgb * 2.0;
  } else if (lampsArea.z > 0.0) {
    vec4 lamp = textureLod(lamps, (world.xz - lampsArea.xy) * lampsArea.zw, 0.0);
    light = light * lamp.a + lamp.rgb * (0.42 + 0.2 * n.y);
  }
#ifdef JOINED
  if (shines) light = vec3(1.0);
#endif
#ifdef LIGHTS
  light = groundAmbient + _MyLightColor0.rgb * max(dot(n, _LightDirection0.xyz), 0.0) + _MyLightColor1.rgb * max(dot(n, _LightDirection1.xyz), 0.0);
#endif
  surface.rgb *= light;
  laid *= light;
  // A faded object with a colour laid over it keeps a visible outline.
  if (blend.a > 0.0) surface.a = mix(surface.a, 1.0, blend.a * (1.0 - max(dot(n, normalize(eye - world)), 0.0)));
  facing = n;
#if defined(GLOSSY) && !defined(REFLECTS)
  vec3 toEye = normalize(eye - world), halfway = normalize(toEye - sunDirection);
  shine += gloss * (sunColor * pow(max(dot(n, halfway), 0.0), 8.0 + 56.0 * gloss) + skyAmbient * 0.35 * pow(1.0 - max(dot(n, toEye), 0.0), 4.0));
#endif
#endif
#ifdef GROUND
  below = (world.xz - coverArea.xy) * coverArea.zw;
  if (coverArea.z == 0.0) surface.a = 0.0;
#if DETAIL < 400
  surface.rgb *= textureLod(picture, vec2(0.5), 16.0).rgb;  // all of it in one colour
#endif
#endif
  shine += laid;
  float fog = clamp((distance(eye, world) - fogStart) / fogLength, 0.0, 1.0);
  seen = vec4(world - eye, 1.0 - fog * fog);
#ifdef ADDITIVE
  surface.rgb *= 1.0 - fog;
  added = shine * (1.0 - fog);
#else
  surface.rgb *= 1.0 - fog * fog;
  added = mix(shine, fogColor, fog * fog);
#endif
#ifdef RAIN
  // A wet road mirrors more at a flat angle.
  mirror = wetness * mix(1.0, 0.3, sqrt(clamp(normalize(eye - world).y, 0.0, 1.0)));
#endif
#ifdef WET
  // Wet ground mirrors the sky and the lamps that hang farther on, 4.4 metres above it.
  vec3 way = normalize(seen.xyz);
  float low = max(-way.y, 0.03), dry = 1.0 - low;
  mirrored = (world.xz + way.xz * (4.4 / low) - lampsArea.xy) * lampsArea.zw;
  mirror = gloss * seen.w * surface.a * dry * dry * dry * smoothstep(0.0, 0.06, -way.y);
#endif
#ifdef PLAIN
  surface.rgb += added;
#endif
}
)glsl";
// Without ADDITIVE, surface arrives dimmed by fog and added already holds the fog's colour: at fog
// 0.5 surface keeps 1 - 0.25 = 0.75, and added takes a quarter of fogColor. That is why added
// comes after the picture and is not multiplied by it. The cover counts double, so 0.5 in it
// changes nothing. CUBE and REFLECTS need LIT too, because facing is written only under that word.
// CUBE and MIRROR both read second, so one draw cannot give them different pictures. In
// surroundings, 0.49 instead of 0.5 keeps reads off the neighbouring picture's edge.
const char kSurfaceFragment[] = R"glsl(
in vec4 surface; in vec3 added; in vec2 coordinates; in vec2 below; in vec3 facing; in vec4 seen; in float sunny; in float mirror; in vec2 mirrored;
uniform sampler2D picture; uniform sampler2D cover; uniform float gloss; uniform float time;
uniform vec3 sunDirection; uniform vec3 sunColor; uniform vec3 skyTop; uniform vec3 skyHorizon; uniform vec3 groundAmbient;
uniform vec3 eye; uniform sampler2D lamps; uniform vec4 lampsArea; uniform sampler2D second; uniform vec2 pixels; uniform float solid;
out vec4 result;
#ifdef CUBE
// The pictures of the six directions lie side by side: right, left, up, down, ahead, back.
vec3 surroundings(vec3 way) {
  vec3 size = abs(way);
  float face; vec2 at;
  if (size.x > size.y && size.x > size.z) { face = way.x > 0.0 ? 0.0 : 1.0; at = vec2(way.x > 0.0 ? -way.z : way.z, way.y) / size.x; }
  else if (size.y > size.z) { face = way.y > 0.0 ? 2.0 : 3.0; at = vec2(way.x, way.y > 0.0 ? -way.z : way.z) / size.y; }
  else { face = way.z > 0.0 ? 4.0 : 5.0; at = vec2(way.z > 0.0 ? way.x : -way.x, way.y) / size.z; }
  return textureLod(second, vec2((face + 0.5 + at.x * 0.49) / 6.0, 0.5 + at.y * 0.49), 0.0).rgb;
}
#endif
void main() {
  float polish = gloss;
#if defined(GROUND)
  result = vec4(surface.rgb * mix(vec3(1.0), texture(cover, below).rgb * 2.0, surface.a), 1.0);
#if DETAIL >= 400
  result.rgb *= texture(picture, coordinates, -0.7).rgb;
#endif
  result.rgb += added;
#if defined(WET) && DETAIL >= 400
  vec3 lamp = textureLod(lamps, mirrored, 0.0).rgb;
  result.rgb += mirror * (lamp * lamp * 1.9 + skyHorizon * 0.25);
#endif
#ifdef RAIN
  // The reflections are drawn already. They show through this ground by its alpha, here more and there less.
#if DETAIL >= 400
  vec2 at = eye.xz + seen.xz;
  float wetter = sin(at.x * 0.83 + 1.7 * sin(at.y * 0.37)) * sin(at.y * 0.71 + 1.4 * sin(at.x * 0.43));
  float water = mirror * mix(0.5, 0.9, smoothstep(-0.5, 0.9, wetter));
  // A low sun draws a path of light on it, which is longer than wide.
  vec3 off = (reflect(normalize(seen.xyz), vec3(0.0, 1.0, 0.0)) + sunDirection) * vec3(1.0, 0.25, 1.0);
  result = vec4(result.rgb * (1.0 - 0.3 * water) + gloss * sunColor * exp(-110.0 * dot(off, off)), 1.0 - water);
#else
  result.rgb = mix(result.rgb, skyHorizon, 0.3 * mirror);
#endif
#endif
#elif defined(SURF)
  // Waves roll in from where surface.a is 0, break and run out on the shore, where it is 1.
  float lace = texture(picture, coordinates * 2.0).r, place = sin(coordinates.x * 2.1) + sin(coordinates.y * 1.7 + 1.0);
  float wave = fract(time * 0.15 + 0.21 * place), near = surface.a + 0.03 * sin(place * 9.0);
  float breaker = wave * (1.0 - smoothstep(0.0, 0.02 + 0.12 * wave, abs(near - wave)));
  float edge = smoothstep(0.7, 0.9, near + 0.08 * sin(time * 0.7 + place * 2.0));
  result = vec4(surface.rgb + added, smoothstep(0.3, 0.5, max(edge, breaker) - 0.45 * lace));
#elif defined(PLAIN)
  result = surface;
#else
  vec4 own = texture(picture, coordinates);
#ifdef JOINED
  polish *= own.a;
  own.a = 1.0;
#endif
  result = own * surface;
  result.rgb += added;
#endif
#ifdef CUBE
  vec3 outside = normalize(facing), look = normalize(seen.xyz);
  result.rgb = mix(result.rgb, surroundings(reflect(look, outside)) * result.rgb * 1.6, 0.35 + 0.5 * gloss) + surroundings(reflect(look, outside)) * 0.25 * pow(1.0 - max(-dot(outside, look), 0.0), 3.0);
#endif
#ifdef MIRROR
  // The picture in the mirror lies where this surface is on the screen. Waves move it, and a flat look shows more of it.
  if (textureSize(second, 0).x > 1) {
    vec2 wave = vec2(sin(seen.z * 0.9 + seen.x * 0.3 + time * 1.6), sin(seen.x * 0.7 + time * 1.1)) * 0.004;
    float flatness = 1.0 - clamp(-normalize(seen.xyz).y, 0.0, 1.0);
    result.rgb = mix(result.rgb, texture(second, gl_FragCoord.xy / pixels + wave).rgb, seen.w * gloss * (0.25 + 0.75 * flatness * flatness));
  }
#endif
#ifdef REFLECTS
  // Glossy things mirror the sky above a dark strip of land, and the sun; but not where an edge's normal turns away from
  // the eye.
  vec3 n = normalize(facing), way = normalize(seen.xyz);
  float across = min(dot(n, way), 0.0);
  vec3 back = way - 2.0 * across * n;
  float grazing = 1.0 + across, toSun = max(-dot(back, sunDirection), 0.0);
  vec3 sky = mix(groundAmbient * 0.5, mix(skyHorizon, skyTop, clamp(back.y, 0.0, 1.0)), smoothstep(-0.03, 0.05, back.y));
  result.rgb += polish * seen.w * (sky * (0.2 + 0.8 * grazing * grazing * grazing)
      + sunColor * sunny * (0.35 * pow(toSun, 12.0) + 3.5 * polish * smoothstep(0.965, 0.985, toSun)));
#endif
#ifdef ADDITIVE
  result.rgb *= result.a;
#endif
  result.a = max(result.a, solid);  // pictures that are kept have no holes there
}
)glsl";

// Needs no vertex buffer: vertices 0, 1 and 2 become the corners (-1, -1), (3, -1) and (-1, 3),
// one triangle that covers the whole screen. Its depth of 1 is the far plane, so a depth test of
// "less" against a cleared buffer would reject it. The direction runs from the near plane to the
// far plane through the same pixel, which spares the shader the position of the eye. It is not of
// unit length.
const char kSkyVertex[] = R"glsl(
uniform mat4 inverseViewProjection; out vec3 direction;
void main() {
  vec2 corner = vec2(float(gl_VertexID & 1) * 4.0 - 1.0, float(gl_VertexID >> 1) * 4.0 - 1.0);
  gl_Position = vec4(corner, 1.0, 1.0);
  vec4 far = inverseViewProjection * vec4(corner, 1.0, 1.0), near = inverseViewProjection * vec4(corner, -1.0, 1.0);
  direction = far.xyz / far.w - near.xyz / near.w;
}
)glsl";
// The sun's disc is cut by cosine: full within about 2.1 degrees of its centre (0.9993) and gone
// beyond about 2.8 (0.9988). Below a DETAIL of 400 the early return leaves out the glow around it.
// The glow needs a single pow: wide is the 12th power, its fourth power is the 48th, and the next
// line raises that to the 192nd. At or below the horizon the gradient stays at skyHorizon.
const char kSkyFragment[] = R"glsl(
in vec3 direction; uniform vec3 skyTop; uniform vec3 skyHorizon; uniform vec3 sunDirection; uniform vec3 sunColor; out vec4 result;
void main() {
  vec3 d = normalize(direction);
  float toSun = max(dot(d, -sunDirection), 0.0);
#if DETAIL < 400
  result = vec4(mix(skyHorizon, skyTop, sqrt(max(d.y, 0.0))) + sunColor * 0.9 * smoothstep(0.9988, 0.9993, toSun), 1.0);
  return;
#endif
  vec3 c = mix(skyHorizon, skyTop, pow(clamp(d.y, 0.0, 1.0), 0.55) * smoothstep(0.0, 0.12, d.y));
  float wide = pow(toSun, 12.0), narrow = wide * wide * wide * wide;
  narrow *= narrow * narrow * narrow;
  c += sunColor * (0.18 * wide + 0.3 * narrow + 0.9 * smoothstep(0.9988, 0.9993, toSun));
  result = vec4(c, 1.0);
}
)glsl";

// The inputs are numbered differently from those of the surface shader: color is at 1 and uv at 2,
// not at 2 and 3. A vertex layout made for one does not fit the other.
const char kUiVertex[] = R"glsl(
layout(location=0) in vec3 position; layout(location=1) in vec4 color; layout(location=2) in vec2 uv;
uniform mat4 viewProjection; out vec4 tint; out vec2 coordinates;
void main() { gl_Position = viewProjection * vec4(position, 1.0); tint = color; coordinates = uv; }
)glsl";
// Text and pictures can share a draw. In text, a u above 1.5 marks a picture and is shifted back
// by 2, so 2.25 reads at 0.25; the u of letters must therefore stay at 1.5 or below. Letters take
// only alpha from the picture, inlaid pictures take only alpha from the tint. With adds at 1 the
// colour is multiplied by its alpha, with 0 it stays as it is.
const char kUiFragment[] = R"glsl(
in vec4 tint; in vec2 coordinates; uniform sampler2D picture; uniform float isText; uniform float adds; out vec4 result;
void main() {
  bool inlaid = isText > 0.5 && coordinates.x > 1.5;  // a picture between letters
  vec4 c = texture(picture, coordinates - vec2(inlaid ? 2.0 : 0.0, 0.0), -0.5);  // crisp rather than soft
  result = inlaid ? vec4(c.rgb, tint.a * c.a) : isText > 0.5 ? vec4(tint.rgb, tint.a * c.a) : c * tint;
  result.rgb *= mix(1.0, result.a, adds);
}
)glsl";

// The same oversized triangle as for the sky, again without a vertex buffer. Its corners get 0 and
// 2 as coordinates, so the visible part runs from exactly 0 to 1.
const char kPictureVertex[] = R"glsl(
out vec2 at;
void main() {
  vec2 corner = vec2(float(gl_VertexID & 1) * 4.0 - 1.0, float(gl_VertexID >> 1) * 4.0 - 1.0);
  gl_Position = vec4(corner, 0.0, 1.0);
  at = corner * 0.5 + 0.5;
}
)glsl";
// The words must name exactly one of ZOOM and FRINGES, since each brings its own main. With _Share
// at 0, ZOOM averages three reads towards the middle: at 0.9 with an _Amount of 0.1 they lie at
// 0.9, 0.88 and 0.86. With _Share above 0 it reads the picture once and returns the share as
// alpha, which is 0 within 0.14 of the middle and full from 0.42 on. The loop over second runs
// once at most, and not at all if that picture is one pixel wide. In FRINGES the shift grows with
// the cube of the distance.
const char kPictureFragment[] = R"glsl(
in vec2 at; uniform sampler2D picture; uniform sampler2D second; out vec4 result;
#ifdef ZOOM
// Moves the picture's edges outwards. It is applied several times, so that few places need to be read each time. At last
// it is laid over the sharp picture, of which the middle, where one looks, stays free.
uniform float _Amount; uniform float _Share;
void main() {
  vec2 way = at - 0.5;
  if (_Share > 0.0) {
    float share = _Share * smoothstep(0.14, 0.42, length(way));
    // A loop, because where the processor draws, both sides of a condition cost time.
    for (int i = 1; i < min(textureSize(second, 0).x, 2); ++i) share *= texture(second, at).r;
    result = vec4(texture(picture, at).rgb, share);
  }
  vec3 sum = vec3(0.0);
  int places = _Share > 0.0 ? 0 : 3;
  for (int i = 0; i < places; ++i) sum += texture(picture, at - way * _Amount * 0.5 * float(i)).rgb;
  if (places > 0) result = vec4(sum / 3.0, 1.0);
}
#endif
#ifdef FRINGES
// Red is a little larger than the picture, blue a little smaller, more so towards the edges.
uniform float _ChromaticAberrationBlur_Amount;
void main() {
  vec2 off = (at - 0.5) * dot(at - 0.5, at - 0.5) * 2.0 * _ChromaticAberrationBlur_Amount;
  vec4 middle = texture(picture, at);
  result = vec4(texture(picture, at - off).r, (middle.g * 2.0 + texture(picture, at - off * 0.5).g + texture(picture, at + off * 0.5).g) * 0.25, texture(picture, at + off).b, 1.0);
}
#endif
)glsl";

// Returns a shader that the caller has to delete, or throws with the first 2047 characters of the
// driver's log.
static GLuint Compile(GLenum kind, const std::string& source) {
  GLuint shader = glCreateShader(kind);
  const char* text = source.c_str();
  // Without a length the driver reads up to the closing zero. It copies the text, so source may go
  // away after the call.
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char log[2048];
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  throw std::runtime_error(std::string("shader: ") + log);
}

// Both stages get the same header, so their #ifdef parts agree on what is handed from one to the
// other. The words are split at white space: "LIT GLOSSY" gives two #define lines. An empty list
// gives none.
GlProgram::GlProgram(std::string_view words, const char* vertex, const char* fragment) : id_(glCreateProgram()) {
  // The version has to come before everything else in a shader, so the sources themselves must not
  // name one. DETAIL is fixed here: a later change of Screen::shaderDetail does not reach programs
  // that exist already.
  std::string header =
      "#version 300 es\nprecision highp float;\n#define DETAIL " + std::to_string(Screen::shaderDetail) + "\n";
  std::istringstream list{std::string(words)};
  for (std::string word; list >> word;) header += "#define " + word + "\n";
  GLuint shaders[] = {Compile(GL_VERTEX_SHADER, header + vertex), Compile(GL_FRAGMENT_SHADER, header + fragment)};
  for (GLuint shader : shaders) glAttachShader(id_, shader);
  glLinkProgram(id_);
  // The linked program no longer needs its shaders. Deleting one that is still attached would only
  // mark it, so it is detached first.
  for (GLuint shader : shaders) glDetachShader(id_, shader), glDeleteShader(shader);
  GLint good = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &good);
  if (good) {
    // Has to wait for a successful link, because only then are the active uniforms known.
    FindOwnValues();
    return;
  }
  char log[2048];
  glGetProgramInfoLog(id_, sizeof log, nullptr, log);
  throw std::runtime_error(std::string("shader: ") + log);
}

// Leaves 0 in the other program, whose destructor then does nothing, because glDeleteProgram
// ignores 0. Without that, both would delete the same program.
GlProgram::GlProgram(GlProgram&& other) noexcept
    : id_(std::exchange(other.id_, 0)), own_(std::move(other.own_)), places_(std::move(other.places_)) {}
GlProgram::~GlProgram() { glDeleteProgram(id_); }

// Lists only uniforms that are active, so one in a part that is switched off, or one that has no
// effect on the result, does not appear.
void GlProgram::FindOwnValues() {
  GLint count = 0;
  glGetProgramiv(id_, GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; ++i) {
    // Room for 63 characters. A longer name would be cut, and its place would then not be found.
    char name[64];
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(id_, static_cast<GLuint>(i), sizeof name, nullptr, &size, &type, name);
    // For example, _Amount is kept as a number, while _LightDirection0, a vec4, is not.
    if (name[0] == '_') own_.push_back({name, glGetUniformLocation(id_, name), type == GL_FLOAT});
  }
}

void GlProgram::Use() const { glUseProgram(id_); }
// Compares the addresses of names and not their text. Equal names at two addresses merely cost a
// second lookup, but a buffer that is filled with another name would get the place of the first.
int GlProgram::operator[](const char* uniform) {
  auto [entry, isNew] = places_.try_emplace(uniform);
  // A uniform that the program lacks gives -1, which is remembered too. The glUniform calls ignore
  // -1, so callers may set values that this program's words have switched off.
  if (isNew) entry->second = glGetUniformLocation(id_, uniform);
  return entry->second;
}
void GlProgram::Set(const char* uniform, const Matrix4& value) {
  // GL_FALSE hands the numbers over as they lie, so OpenGL takes m column by column.
  glUniformMatrix4fv((*this)[uniform], 1, GL_FALSE, value.m);
}
void GlProgram::Set(const char* uniform, Vector3 value) { glUniform3f((*this)[uniform], value.x, value.y, value.z); }
void GlProgram::Set(const char* uniform, Vector4 value) {
  glUniform4f((*this)[uniform], value.x, value.y, value.z, value.w);
}
void GlProgram::Set(const char* uniform, Color value) { glUniform3f((*this)[uniform], value.r, value.g, value.b); }
void GlProgram::Set(const char* uniform, float value) { glUniform1f((*this)[uniform], value); }

}  // namespace engine
