// Small things that those who build scenes put on objects, each for one detail of the look.
#pragma once

#include <vector>

#include "engine/Camera.h"
#include "engine/Renderer.h"

// Tints its mesh. Clips may animate the colour.
class VertexColorModify : public engine::Component {
 public:
  engine::Color vertexColor{1, 1, 1, 1};
  // A copy of the object's mesh that is its own; none without a mesh.
  engine::Mesh* ModelMesh();
  void Start() override;
  void Update() override;

 private:
  void Paint();
  engine::Color innerVertexColor_{1, 1, 1, 1};  // as it is now
};

// Hands two lights to the object's material, whose shader is lit by them alone ("Two Lights"). They light nothing else
// while they are switched off.
class SynchronizeLights : public engine::Component {
 public:
  engine::Ref<engine::SceneLight> light0, light1;
  void LateUpdate() override;
};

// Moves its mesh's picture into a part of a larger picture.
class MeshEffect : public engine::Component {
 public:
  std::string group = "tool_blend";
  int me_id = 0;
  engine::Rect uv_rects{0, 0, 1, 1};  // its y counts from the picture's top
  engine::Ref<engine::Mesh> mesh;     // where the object has none
  void Start() override;
};

// Ends the sounds of an object with itself.
class PlayBGM : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> audioMgr;
  std::string ac;  // name of a sound, for whoever wants to play it there
  void Stop();
  void OnDestroy() override;
};

// A diagram with values from 1 to 10 as spokes, to try out meshes that change.
class Mesh_Test : public engine::Component {
 public:
  int num = 6;
  float totalNum = 0;  // points left
  void Start() override;
  // Makes the spoke longer or shorter by one, and pays for it.
  void Add(int spoke, bool longer);

 private:
  void CirclePoint();
  std::vector<engine::Vector3> point_, circlePositon_;
  std::vector<int> randomAdd_;
  engine::Ref<engine::Mesh> mesh_;
};

// ---- surroundings that things mirror ----

// Six pictures side by side show what is around a place: right, left, up, down, ahead, back.
class CubeMapGenerate : public engine::Component {
 public:
  engine::Ref<engine::Camera> Cam;
  engine::Ref<engine::Texture> result;  // one that cameras can draw into
  void Generate();
};

// A place of which such pictures were made.
class CubemapNode : public engine::Component {
 public:
  bool allowGeneratePNG = true, allowCubemapGeneration = true, allowAssign = true, overrideResolution = false;
  int resolution = 32;
  engine::Ref<engine::Texture> cubemap;
};

// Gives the object, and all below it, the pictures of the nearest node.
class CubemapUser : public engine::Component {
 public:
  bool startupSwap = false;        // when it starts
  bool realtimeSwitching = false;  // and again whenever another node is nearer
  bool softBlending = false;
  float fadeTime = 0;
  void Start() override;
  void Update() override;

 private:
  CubemapNode* Nearest() const;
  void TakeNearest();
  void Assign(const CubemapNode& node);
  std::vector<engine::Ref<CubemapNode>> nodes_;
  engine::Ref<CubemapNode> currentNode_;
};
