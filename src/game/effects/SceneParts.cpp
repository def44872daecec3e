/*
 * Holds small components that scenes attach to objects, largely independent of each other. Some
 * write to the object's own mesh or material: vertex colours, light directions, shifted texture
 * coordinates, or a diagram of spokes that Add reshapes. CubeMapGenerate renders six views into
 * one texture, and CubemapUser gives its renderers the cubemap of the nearest CubemapNode, at the
 * start, in each frame, or both. At the end, DescribeSceneParts registers the types with their
 * fields and operations by name.
 */
#include "effects/SceneParts.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/Console.h"
#include "engine/Sound.h"
#include "engine/Types.h"

using namespace engine;

// ---- colours and light ----

Mesh* VertexColorModify::ModelMesh() {
  auto* renderer = GetComponent<MeshRenderer>();
  return renderer ? renderer->OwnMesh() : nullptr;
}
void VertexColorModify::Paint() {
  // Noted even if there is no mesh to paint, so Update does not try again in each frame until the
  // colour changes.
  innerVertexColor_ = vertexColor;
  Mesh* mesh = ModelMesh();
  if (!mesh || mesh->vertices.empty()) return;
  for (Vertex& vertex : mesh->vertices) vertex.color = vertexColor.Packed();
  ++mesh->version;
}
void VertexColorModify::Start() { Paint(); }
void VertexColorModify::Update() {
  // Rewriting all vertices is spared while the colour stays the same.
  if (vertexColor != innerVertexColor_) Paint();
}

void SynchronizeLights::LateUpdate() {
  auto* renderer = GetComponent<Renderer>();
  Material* material = renderer ? renderer->OwnMaterial() : nullptr;
  if (!material) return;
  auto hand = [&](const SceneLight* light, const char* direction, const char* color) {
    // A light that is not set leaves the material's values for it untouched.
    if (!light) return;
    // Points against the light's forward axis, so towards where the light comes from: one shining
    // straight down gives (0, 1, 0).
    const Vector3 back = light->GetTransform().Rotation() * Vector3{0, 0, -1};
    material->SetColor(direction, {back.x, back.y, back.z, 0});
    material->SetColor(color, light->sunColor);
  };
  hand(light0, "_LightDirection0", "_MyLightColor0");
  hand(light1, "_LightDirection1", "_MyLightColor1");
}

void MeshEffect::Start() {
  auto* renderer = GetComponent<MeshRenderer>();
  // An object whose renderer has no mesh falls back to the mesh field, and the vertices of that
  // very mesh are then changed.
  Mesh* moved = renderer && renderer->mesh ? renderer->OwnMesh() : mesh.Get();
  if (!moved) return;
  // Fits the coordinates into the rectangle, whose y counts from the top while v counts from the
  // bottom. With x = 0.5, y = 0 and both sides 0.25, u runs from 0.5 to 0.75 and v from 0.75 to 1.
  for (Vertex& vertex : moved->vertices)
    vertex.uv = {vertex.uv.x * uv_rects.width + uv_rects.x, vertex.uv.y * uv_rects.height + 1 - uv_rects.YMax()};
  ++moved->version;
  uv_rects = {0, 0, 1, 1};  // copies of this object begin with the moved picture
}

void PlayBGM::Stop() {
  if (audioMgr) Sound::StopAll(audioMgr);
}
void PlayBGM::OnDestroy() { Stop(); }

// ---- the diagram ----

void Mesh_Test::Start() {
  constexpr int kMostSpokes = 100;
  // Three spokes are the fewest that enclose an area.
  if (num < 3 || num > kMostSpokes) {
    num = std::clamp(num, 3, kMostSpokes);
    console::Warning(Name() + ": a diagram has 3 to 100 spokes");
  }
  auto* renderer = GetComponent<MeshRenderer>();
  mesh_ = renderer ? renderer->OwnMesh() : nullptr;
  static std::minstd_rand dice;
  for (int k = 0; k < num; ++k) {
    // Spokes go clockwise from the top, as sine gives x and cosine y: of four, the first points to
    // (0, 1) and the second to (1, 0).
    const float angle = 2 * static_cast<float>(k) * kPi / static_cast<float>(num);
    point_.push_back({std::sin(angle), std::cos(angle), 0});
    randomAdd_.push_back(std::uniform_int_distribution(1, 9)(dice));
    // Tip of the spoke: its direction times its length. Add keeps the two in step.
    circlePositon_.push_back(point_.back() * static_cast<float>(randomAdd_.back()));
    totalNum += 10 * static_cast<float>(randomAdd_.back());
  }
  // Turns the sum into what is left of 100 per spoke, at 10 for each unit of length. Five spokes
  // with lengths adding up to 20 leave 500 - 200 = 300. The sum counts on totalNum being 0 before
  // the loop.
  totalNum = 100 * static_cast<float>(num) - totalNum;
  CirclePoint();
}

// Builds the whole fan anew from the tips, one triangle per spoke: the centre, this tip and the
// next. Triangles share no vertices, because a tip has another u in each of its two.
void Mesh_Test::CirclePoint() {
  if (!mesh_) return;
  mesh_->vertices.clear();
  mesh_->indices.clear();
  mesh_->parts.clear();
  for (size_t k = 0; k < circlePositon_.size(); ++k) {
    const uint32_t first = static_cast<uint32_t>(mesh_->vertices.size()), normal = PackNormal({0, 0, -1});
    mesh_->vertices.push_back({{}, normal, 0xffffffff, {0, 0}});
    mesh_->vertices.push_back({circlePositon_[k], normal, 0xffffffff, {0, 1}});
    // The remainder closes the ring: of five spokes, the last is joined to spoke 0.
    mesh_->vertices.push_back({circlePositon_[(k + 1) % circlePositon_.size()], normal, 0xffffffff, {1, 1}});
    for (uint32_t corner : {0, 1, 2}) mesh_->indices.push_back(first + corner);
  }
  mesh_->Changed();
}

void Mesh_Test::Add(int spoke, bool longer) {
  // A negative spoke wraps to a huge number, so the one comparison below rejects it too.
  const auto k = static_cast<size_t>(spoke);
  if (k >= randomAdd_.size()) return;
  int& value = randomAdd_[k];
  // Lengths stay from 1 to 10. At either end nothing is moved or paid for, and the mesh is not
  // rebuilt.
  if (longer ? value > 9 : value < 2) {
    value = longer ? 10 : 1;
    return;
  }
  const int step = longer ? 1 : -1;
  value += step;
  circlePositon_[k] += point_[k] * static_cast<float>(step);
  // Growing costs 10 and shrinking gives 10 back: from length 4 to 5, a totalNum of 300 becomes
  // 290.
  totalNum -= 10 * static_cast<float>(step);
  CirclePoint();
}

// ---- surroundings ----

void CubeMapGenerate::Generate() {
  if (!Cam || !result) return;
  // Look and up directions, in the order in which the views lie in the texture: right, left, up,
  // down, front, back. Looking up or down needs another up axis, since one parallel to the look
  // would leave the turn undefined.
  static constexpr Vector3 kLooks[][2] = {{{1, 0, 0}, {0, 1, 0}},  {{-1, 0, 0}, {0, 1, 0}}, {{0, 1, 0}, {0, 0, -1}},
                                          {{0, -1, 0}, {0, 0, 1}}, {{0, 0, 1}, {0, 1, 0}},  {{0, 0, -1}, {0, 1, 0}}};
  // The camera is borrowed: its target and viewport are kept here and put back at the end.
  const Ref<Texture> target = std::exchange(Cam->targetTexture, result);
  const Rect viewport = Cam->viewport;
  // Six square views of 90 degrees meet at their edges and cover all directions without a gap.
  Cam->SetProjection(Matrix4::Perspective(90, 1, Cam->nearPlane, Cam->farPlane));
  for (int i = 0; i < 6; ++i) {
    // Each view fills a sixth of the width; the third, for one, begins at 1/3. For square views
    // the texture must be six times as wide as high, such as 384 x 64.
    Cam->viewport = {static_cast<float>(i) / 6, 0, 1.0f / 6, 1};
    const Quaternion turn = Quaternion::LookRotation(kLooks[i][0], kLooks[i][1]);
    Cam->SetWorldToCamera(Matrix4::TRS(Cam->GetTransform().Position(), turn, kOne).Inverse(), false);
    Cam->Render();
  }
  Cam->ResetWorldToCamera();
  Cam->ResetProjection();
  Cam->viewport = viewport;
  Cam->targetTexture = target;
}

CubemapNode* CubemapUser::Nearest() const {
  CubemapNode* nearest = nullptr;
  float least = 0;
  for (const auto& node : nodes_) {
    // Nodes may have gone since Start collected them. If none is left, the result is null and
    // TakeNearest keeps the present cubemap.
    if (!node) continue;
    const float distance = Distance(node->GetTransform().Position(), GetTransform().Position());
    if (!nearest || distance < least) nearest = node, least = distance;
  }
  return nearest;
}

void CubemapUser::Start() {
  // Removes this component, not its object. Callers return at once, so no nodes are used after a
  // failed check.
  auto giveUp = [this](const std::string& why) {
    console::Error(why);
    Destroy(this);
  };
  const auto renderers = Owner().GetComponentsInChildren<Renderer>(true);
  if (renderers.empty()) return giveUp("No renderer found for object " + Name());
  // One material with the property, on any renderer of the object or its children, is enough.
  const bool mirrors = std::any_of(renderers.begin(), renderers.end(), [](const Renderer* renderer) {
    return std::any_of(renderer->sharedMaterials.begin(), renderer->sharedMaterials.end(),
                       [](const Ref<Material>& material) { return material && material->HasProperty("_Cube"); });
  });
  if (!mirrors)
    return giveUp(Name() + " is a Cubemap User, but no Materials have a _Cube property for attaching Cubemaps!");
  // Collected once, so nodes that appear later are not considered.
  for (CubemapNode* node : scenes::FindComponents<CubemapNode>()) nodes_.emplace_back(node);
  if (nodes_.empty())
    return giveUp("There are no cubemap nodes in your scene! Please add one or more cubemap nodes to your scene.");
  if (startupSwap) TakeNearest();
}

void CubemapUser::Update() {
  if (realtimeSwitching) TakeNearest();
}

void CubemapUser::TakeNearest() {
  CubemapNode* nearest = Nearest();
  if (!nearest || nearest == currentNode_) return;
  // Noted before Assign, so a nearest node without a cubemap is reported once and not in each
  // frame.
  currentNode_ = nearest;
  Assign(*nearest);
}

void CubemapUser::Assign(const CubemapNode& node) {
  if (!node.cubemap)
    return console::Error("Failed to assign Cubemap to \"" + Name() + "\" because Node " + node.Name() +
                          " seems to have not stored a corresponding Cubemap in cubemap variable.");
  // Looks at the shared material first and asks for an own one just where there is a _Cube to set.
  // Materials without it stay as they are.
  for (Renderer* renderer : Owner().GetComponentsInChildren<Renderer>(true))
    for (int i = 0; i < static_cast<int>(renderer->sharedMaterials.size()); ++i)
      if (const Material* material = renderer->SharedMaterial(i); material && material->HasProperty("_Cube"))
        renderer->OwnMaterial(i)->SetTexture("_Cube", node.cubemap);
  console::Info("Assigned Cubemap " + node.cubemap->name + " successfully to \"" + Name() + "\" Shader!");
}

namespace {

// Makes the pictures of all nodes while a scene is built. Scenes keep its settings, but the game itself has no use for
// it.
class Cubemapper : public Component {
 public:
  // Numbered from 0 in the same order as the views in CubeMapGenerate::Generate.
  enum DIR { Right, Left, Top, Bottom, Front, Back };
  bool generate = false, makePNG = false, useLinearSpace = true, useMipMaps = false, smoothEdges = true;
  std::string pathCubemaps, pathCubemapPNG;
  float mipMapBias = 0, farClipPlane = 1000;
  int smoothEdgesWidth = 1, resolution = 32, nodeResolution = 32;
  ClearKind camClearFlags = ClearKind::Sky;
  Color camBGColor{0.192f, 0.302f, 0.475f, 0.02f};
  uint32_t cullingMask = 0xffffffff;
  // Removes the whole object that carries the settings, not just this component.
  void Start() override { Destroy(&Owner()); }
};
// These types have no content of their own; they exist here to be registered by name below.
class CubemapNodeContainer : public Component {};
class WorldBound : public Component {};
struct DynTexture {};

}  // namespace

// The strings are the names by which fields and operations are registered, so renaming a member in
// C++ must leave its string alone.
static void DescribeSceneParts() {
  Describe<VertexColorModify>("VertexColorModify", "Component").Field("vertexColor", &VertexColorModify::vertexColor);
  Describe<SynchronizeLights>("SynchronizeLights", "Component")
      .Field("light0", &SynchronizeLights::light0)
      .Field("light1", &SynchronizeLights::light1);
  Describe<MeshEffect>("MeshEffect", "Component")
      .Field("group", &MeshEffect::group)
      .Field("me_id", &MeshEffect::me_id)
      .Field("uv_rects", &MeshEffect::uv_rects)
      .Field("mesh", &MeshEffect::mesh);
  Describe<PlayBGM>("PlayBGM", "Component")
      .Field("audioMgr", &PlayBGM::audioMgr)
      .Field("ac", &PlayBGM::ac)
      .Operation("Stop", &PlayBGM::Stop);
  Describe<Mesh_Test>("Mesh_Test", "Component")
      .Field("num", &Mesh_Test::num)
      .Field("totalNum", &Mesh_Test::totalNum)
      .Operation("Add", &Mesh_Test::Add);
  Describe<CubeMapGenerate>("CubeMapGenerate", "Component")
      .Field("Cam", &CubeMapGenerate::Cam)
      .Field("result", &CubeMapGenerate::result)
      .Operation("Generate", &CubeMapGenerate::Generate);
  Describe<CubemapNode>("CubemapNode", "Component")
      .Field("allowGeneratePNG", &CubemapNode::allowGeneratePNG)
      .Field("allowCubemapGeneration", &CubemapNode::allowCubemapGeneration)
      .Field("allowAssign", &CubemapNode::allowAssign)
      .Field("overrideResolution", &CubemapNode::overrideResolution)
      .Field("resolution", &CubemapNode::resolution)
      .Field("cubemap", &CubemapNode::cubemap);
  Describe<CubemapUser>("CubemapUser", "Component")
      .Field("startupSwap", &CubemapUser::startupSwap)
      .Field("realtimeSwitching", &CubemapUser::realtimeSwitching)
      .Field("softBlending", &CubemapUser::softBlending)
      .Field("fadeTime", &CubemapUser::fadeTime);
  DescribeEnum("Cubemapper.DIR")
      .Constant("Right", Cubemapper::Right)
      .Constant("Left", Cubemapper::Left)
      .Constant("Top", Cubemapper::Top)
      .Constant("Bottom", Cubemapper::Bottom)
      .Constant("Front", Cubemapper::Front)
      .Constant("Back", Cubemapper::Back);
  Describe<Cubemapper>("Cubemapper", "Component")
      .Field("generate", &Cubemapper::generate)
      .Field("makePNG", &Cubemapper::makePNG)
      .Field("pathCubemaps", &Cubemapper::pathCubemaps)
      .Field("pathCubemapPNG", &Cubemapper::pathCubemapPNG)
      .Field("useLinearSpace", &Cubemapper::useLinearSpace)
      .Field("useMipMaps", &Cubemapper::useMipMaps)
      .Field("mipMapBias", &Cubemapper::mipMapBias)
      .Field("smoothEdges", &Cubemapper::smoothEdges)
      .Field("smoothEdgesWidth", &Cubemapper::smoothEdgesWidth)
      .Field("camClearFlags", &Cubemapper::camClearFlags)
      .Field("camBGColor", &Cubemapper::camBGColor)
      .Field("cullingMask", &Cubemapper::cullingMask)
      .Field("farClipPlane", &Cubemapper::farClipPlane)
      .Field("resolution", &Cubemapper::resolution)
      .Field("nodeResolution", &Cubemapper::nodeResolution);
  Describe<CubemapNodeContainer>("CubemapNodeContainer", "Component");
  Describe<WorldBound>("WorldBound", "Component");
  Describe<DynTexture>("DynTexture").Constructor();
}
// Passes the function on during static initialisation, so no other code has to call it.
static const Description kScenePartTypes(&DescribeSceneParts);
