// Tests of what cameras see, of shapes that change, and of the tables; and a camera for collections.
#include <algorithm>
#include <limits>

#include "config/RzConfig.h"
#include "core/App.h"
#include "core/CameraUtils.h"
#include "engine/Collider.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Ribbons.h"
#include "engine/RoutineValues.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "ui/EventTriggerListener.h"

using namespace engine;

namespace {

// ---- what a camera sees of the ground ----

class TestCameraObject : public Component {
 public:
  Ref<Camera> _camera;

  void Start() override {
    _camera = GetComponent<Camera>();
    _lr = Owner().AddComponent<LineRenderer>();
    // This component owns the material and destroys it in OnDestroy.
    line_ = new Material;
    line_->shader = Shader::Find("Decal");
    _lr->sharedMaterials = {line_};
    _lr->startColor = _lr->endColor = {1, 0, 0, 1};
    _lr->startWidth = _lr->endWidth = 1;
    _lr->flat = _lr->loop = true;
  }
  void OnDestroy() override { Destroy(line_); }
  void Update() override {
    // Start looks for a camera on the object itself; without one, the parent is asked in each
    // frame until it has one.
    if (!_camera && Owner().Parent()) _camera = Owner().Parent()->GetComponent<Camera>();
    if (!_camera) return;
    const auto hits = Collider::Along(_camera->ScreenPointToRay(_camera->PixelSize() * 0.5f), 1000);
    if (hits.empty()) return;
    console::Info("hitt name = " + hits.front()->Name());
    // The plane is level and goes through the position of the object that was hit, not through the
    // point where the ray met it.
    if (!GetPlaneCorners(kUp, hits.front()->GetTransform().Position())) return;
    // Tells LateUpdate to draw the corners again. It is reached only when all four corners were
    // found.
    _index = 0;
    console::Info("corners.Length = " + std::to_string(corners.size()));
  }
  void LateUpdate() override {
    // The corners are found in the order (0,0), (1,0), (0,1), (1,1). Joining them in that order
    // would cross the picture diagonally, while 0, 1, 3, 2 goes round it.
    static constexpr size_t kRound[] = {0, 1, 3, 2};  // along the edges
    // Cleared in each frame and refilled only if Update has set _index back to 0, so the frame
    // disappears as soon as a corner misses the ground.
    _lr->positions.clear();
    for (; _index < corners.size(); ++_index) {
      console::Info("_index = " + std::to_string(_index));
      _lr->positions.push_back(corners[kRound[_index]]);
    }
  }

  bool IsVisibleFrom(Renderer* renderer) const { return renderer && _camera && _camera->Sees(renderer->WorldBounds()); }
  // Makes sure that the ray can meet the object.
  void HandleDrawOrNot(Needed<SceneObject> obj, bool drawNow) { obj->GetOrAddComponent<BoxCollider>(); }

 private:
  static constexpr size_t kCorners = 4;

  static bool GetRayPlaneIntersection(const Ray& ray, Vector3 normal, Vector3 point, Vector3& met) {
    Vector3 way = ray.direction.Normalized();
    // From a height of 10 straight down to a plane at 0 this is -10 / -1 = 10. A ray along the
    // plane divides by zero and gives an infinity or NaN, and a plane behind the ray gives a
    // negative number; the test below turns all of them down.
    float distance = Dot(point - ray.origin, normal) / Dot(way, normal);
    bool isMet = distance >= 0 && distance < std::numeric_limits<float>::infinity();
    met = isMet ? ray.origin + way * distance : Vector3();
    return isMet;
  }
  bool GetPlaneCorners(Vector3 normal, Vector3 point) {
    // Collected apart and copied only when all four rays meet the plane, so a failed try leaves
    // the old corners whole. This happens, for example, when the horizon is in view and the upper
    // rays go above it.
    std::vector<Vector3> found(kCorners);
    const Vector2 size = _camera->PixelSize(), parts[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    for (size_t i = 0; i < kCorners; ++i)
      if (!GetRayPlaneIntersection(_camera->ScreenPointToRay(parts[i] * size), normal, point, found[i])) return false;
    corners = found;
    return true;
  }

  Ref<LineRenderer> _lr;
  Ref<Material> line_;
  std::vector<Vector3> corners;
  size_t _index = 0;
};

// ---- a shape between others ----

// A mesh that is drawn towards others, which have the same corners elsewhere.
class MorphRenderer : public MeshRenderer {
 public:
  std::vector<Ref<Mesh>> shapes;
  // In percent.
  void SetBlendShapeWeight(int index, float weight) {
    if (index < 0 || index >= static_cast<int>(shapes.size())) return;
    // New weights start at 0, so shapes that were never set add nothing.
    weights_.resize(shapes.size());
    // Blends only when the weight differs from the last one, which lets TestMorph call this in
    // every frame at little cost.
    if (std::exchange(weights_[static_cast<size_t>(index)], weight) != weight) Blend();
  }
  void OnDestroy() override {
    MeshRenderer::OnDestroy();
    // The mesh belongs to this renderer only after the first blend. Until then it is the one that
    // was assigned, which must not be destroyed here.
    if (plain_) Destroy(mesh);
  }

 private:
  void Blend() {
    // The first blend keeps the assigned mesh as the plain shape and draws a copy from then on, so
    // the assigned one is never changed.
    if (!plain_) {
      plain_ = mesh;
      mesh = new Mesh;
      mesh->indices = plain_->indices, mesh->parts = plain_->parts;
    }
    // Every blend starts from the plain corners, so that repeated calls don't add up.
    mesh->vertices = plain_->vertices;
    for (size_t shape = 0; shape < shapes.size(); ++shape) {
      const auto& to = shapes[shape]->vertices;
      // Each shape adds its own distance from the plain one, scaled by its weight: a corner at 1
      // with a target at 3 and a weight of 50 moves to 2. Several shapes add together, and corners
      // that a shape lacks stay where they are.
      for (size_t i = 0; i < std::min(to.size(), plain_->vertices.size()); ++i)
        mesh->vertices[i].position =
            mesh->vertices[i].position + (to[i].position - plain_->vertices[i].position) * (weights_[shape] / 100);
    }
    mesh->Changed();
  }
  std::vector<float> weights_;
  Ref<Mesh> plain_;
};

class TestMorph : public Component {
 public:
  Ref<MorphRenderer> sr;
  int index = 0, value = 0;
  void Start() override { sr = GetComponent<MorphRenderer>(); }
  void Update() override {
    // Sent in each frame, so a change to index or value from outside takes effect by itself. A
    // shape that index has left keeps its last weight.
    if (sr) sr->SetBlendShapeWeight(index, static_cast<float>(value));
  }
  // The fraction is cut off, so 37.9 becomes 37.
  void SetValue(float percent) { value = static_cast<int>(percent); }
};

// ---- tables ----

struct TestCfgBin : Component {
  // Loading is all that happens here; the component checks no result.
  void Start() override { RzConfig::Instance().LoadAllEx(); }
};

// ---- pictures of a collection ----

class ForCol : public Component {
 public:
  Ref<Transform> objRoot;                       // its children are the collection
  Ref<SceneObject> objClick, objNext, objSave;  // buttons, and the word that a picture is saved
  Ref<Camera> mainCam;
  int curIdx = 0, Width = 180, Heigh = 260;
  std::string picPath;
  // The member has the same name as its type, which is why the type is written with its namespace
  // inside this class.
  Ref<engine::Texture> Texture;

  void Start() override {
    picPath = App::GetLocalSavePath("CollectionExport") + "/";
    Texture = engine::Texture::Create(Width, Heigh);
    // The handler keeps a Ref to this component and not a bare pointer, and a button that isn't
    // set is passed over.
    auto onClick = [self = Ref(this)](SceneObject* button, void (ForCol::*call)()) {
      if (button) mygui::EventTriggerListener::Get(button)->onClick = [self, call](SceneObject*) { (*self.*call)(); };
    };
    onClick(objClick, &ForCol::Save);
    onClick(objNext, &ForCol::Next);
    onClick(objSave, &ForCol::HideNotice);
  }
  void OnDestroy() override { Destroy(Texture); }

  // The whole screen.
  Routine CaptureByEngine(std::string mFileName) {
    co_yield EndOfFrame();
    if (!Screen::Capture(mFileName)) console::Error("the picture is not saved: " + mFileName);
    co_yield Seconds(1);
  }

 private:
  void HideNotice() { objSave->SetActive(false); }
  void Next() {
    // Also keeps the remainder below from dividing by zero.
    if (!objRoot || objRoot->ChildCount() == 0) return;
    if (Transform* old = objRoot->Child(curIdx)) old->Owner().SetActive(false);
    // With three children the index goes 0, 1, 2 and back to 0.
    curIdx = (curIdx + 1) % objRoot->ChildCount();
    objRoot->Child(curIdx)->Owner().SetActive(true);
  }
  void Save() { StartRoutine(SavePicture()); }
  Routine SavePicture() {
    co_yield nullptr;
    Transform* shown = objRoot ? objRoot->Child(curIdx) : nullptr;
    if (!mainCam || !shown) co_return;
    // Takes the picture from mainCam at Width by Heigh, unlike CaptureByEngine, which saves the
    // screen.
    Texture->SetPixels(CameraUtils::TakePicture(*mainCam, Width, Heigh));
    std::string file = picPath + shown->Name() + ".png";
    // The notice appears only after a successful write; a failure goes to the console.
    if (!files::Write(file, EncodePng(Width, Heigh, Texture->Pixels())))
      console::Error("the picture is not saved: " + file);
    else if (objSave)
      objSave->SetActive(true);
  }
};

const Description kSmallTests([] {
  Describe<TestCameraObject>("TestCameraObject", "Component")
      .Field("_camera", &TestCameraObject::_camera)
      .Operation("IsVisibleFrom", &TestCameraObject::IsVisibleFrom)
      .Operation("HandleDrawOrNot", &TestCameraObject::HandleDrawOrNot);
  Describe<MorphRenderer>("MorphRenderer", "MeshRenderer").Field("shapes", &MorphRenderer::shapes);
  // The renderer isn't among the fields, since Start finds it on the same object.
  Describe<TestMorph>("TestMorph", "Component")
      .Field("index", &TestMorph::index)
      .Field("value", &TestMorph::value)
      .Operation("SetValue", &TestMorph::SetValue);
  Describe<TestCfgBin>("TestCfgBin", "Component");
  Describe<ForCol>("ForCol", "Component")
      .Field("objRoot", &ForCol::objRoot)
      .Field("objClick", &ForCol::objClick)
      .Field("objNext", &ForCol::objNext)
      .Field("objSave", &ForCol::objSave)
      .Field("mainCam", &ForCol::mainCam)
      .Field("Width", &ForCol::Width)
      .Field("Heigh", &ForCol::Heigh)
      .ReadOnly("picPath", &ForCol::picPath)
      .Operation("CaptureByEngine", &ForCol::CaptureByEngine);
});

}  // namespace
