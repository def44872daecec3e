// Tests that draw many models as one mesh: wheels, race karts, karts on show. Each stands in a scene of its own.
#include <algorithm>

#include "config/RzConfig.h"
#include "engine/Animator.h"
#include "engine/Console.h"
#include "engine/Input.h"
#include "engine/MeshCombiner.h"
#include "engine/Panels.h"
#include "engine/Types.h"
#include "exhibit/KartExhibit.h"
#include "kart/BatchManager.h"
#include "kart/Rondel.h"
#include "race/RzGame.h"
#include "resource/InGameResManager.h"
#include "setup/RzData.h"
#include "ui/EventTriggerListener.h"

using namespace engine;

namespace {

using Thing = Ref<SceneObject>;

// Buttons stand below each other at the left; true when this one was tapped.
bool PanelButton(int place, std::string_view text) {
  // Tops are 50 apart and buttons 40 high, which leaves a gap of 10: place 0 stands at y 100,
  // place 1 at y 150.
  return panel::Button({20, 100.0f + 50.0f * static_cast<float>(place), 200, 40}, text);
}

// ---- wheels, moved by one matrix each ----

class WheelBatch : public Component {
 public:
  Thing btnBatch;
  bool isDraw = true;  // shows a button of its own
  std::vector<Thing> batchItems;
  // DoInit sizes this list to batchItems, and corners_ refers to it by item number, so the two
  // must change together.
  std::vector<Matrix4> insMatrix;  // one for each item, seen from here
  Ref<Material> insMat;
  Thing batchedObj;
  Ref<Material> batchedObjMat;

  // Makes the material when it is first needed and keeps it in insMat. It returns null while the
  // shader cannot be found, which DoInit takes as a reason to give up.
  Material* material() {
    const Shader* shader = Shader::Find("Hidden/(Ins)Normal Specular CubeReflect");
    if (!insMat && shader) insMat = new Material, insMat->shader = shader;
    return insMat;
  }
  // Only connects the button. Nothing is joined until it or the button in OnPanel is tapped.
  void Start() override {
    if (btnBatch)
      mygui::EventTriggerListener::Get(btnBatch.Get())->onClick = [self = Ref(this)](SceneObject*) { self->DoInit(); };
  }
  void OnPanel() override {
    if (isDraw && PanelButton(0, "测试batching")) DoInit();
  }
  void OnDisable() override {
    if (insMat) DestroyNow(insMat);
  }
  void OnDestroy() override { Destroy(mesh_), Destroy(batchedObjMat); }

  // Joins the items into one mesh. It gathers their corners, unmoved, in corners_ and their
  // triangles in the new mesh, hides the items that the mesh replaces, and leaves it to
  // MoveCorners to fill in the vertices. A second call builds everything anew.
  void DoInit() {
    // Without items or shader there is nothing to draw, so the component switches itself off and
    // OnPanel offers no further try.
    if (batchItems.empty() || !material()) return SetEnabled(false);
    const Material* source = nullptr;
    insMatrix.assign(batchItems.size(), {});
    corners_.clear();
    Mesh* whole = new Mesh;
    for (size_t i = 0; i < batchItems.size(); ++i) {
      if (!batchItems[i]) return Destroy(whole), SetEnabled(false);
      auto* item = batchItems[i]->GetComponent<MeshRenderer>();
      if (!item) continue;
      // One material draws the whole batch, so the look comes from the first item with a renderer,
      // even if that one has no mesh. The looks of later items are not used.
      if (!source) source = item->SharedMaterial();
      if (!item->mesh) continue;
      insMatrix[i] = MatrixOf(i);
      // Indices count from the start of their own mesh and must be shifted by the corners already
      // gathered. If the first wheel has 100 corners, index 7 of the second becomes 107.
      auto first = static_cast<uint32_t>(corners_.size());
      for (const Vertex& corner : item->mesh->vertices) corners_.push_back({i, corner});
      // Takes the triangles of part 0 only, although the corners of the whole mesh were copied.
      for (uint32_t index : item->mesh->Part(0)) whole->indices.push_back(first + index);
      batchItems[i]->SetActive(false);
    }
    // The former batch goes only after all items have been gathered, so the early returns above
    // leave its object in place.
    if (batchedObj) Destroy(batchedObj), Destroy(mesh_);
    mesh_ = whole;
    batchedObj = SceneObject::Create("batchWheels", &GetTransform());
    batchedObj->layer = Owner().layer;
    auto* renderer = batchedObj->AddComponent<MeshRenderer>();
    renderer->mesh = whole;
    renderer->sharedMaterials = {insMat};
    // CopyLook writes to this material, not through insMat. The two also end separately: insMat in
    // OnDisable, this one in OnDestroy.
    batchedObjMat = renderer->OwnMaterial();
    if (source) CopyLook(*source);
    MoveCorners();
  }
  // Follows the items, which still have transforms although they are switched off. An item that is
  // gone keeps its last matrix, and one added to the list later is not drawn until the next
  // DoInit.
  void Update() override {
    if (insMatrix.empty() || !mesh_) return;
    // Items may have come or gone since the mesh was made.
    for (size_t i = 0; i < std::min(insMatrix.size(), batchItems.size()); ++i)
      if (batchItems[i]) insMatrix[i] = MatrixOf(i);
    MoveCorners();
  }

 private:
  // The right-hand matrix acts first: from the item's space to the world, then into the space of
  // this object, the parent of the batch. With no rotation or scale, an item at world x 5 and this
  // object at x 3 give a shift of 2.
  Matrix4 MatrixOf(size_t item) const {
    return GetTransform().WorldToLocal() * batchItems[item]->GetTransform().LocalToWorld();
  }
  // Carries over just the properties listed here, so a further one that the shader needs must be
  // added to the list of its kind.
  void CopyLook(const Material& source) {
    for (const char* name : {"_Color", "_SpecColor", "_ReflectColor", "_RimColor"})
      batchedObjMat->SetColor(name, source.GetColor(name));
    for (const char* name : {"_MainTex", "_EmissionTex", "_BumpTex", "_Cube", "_CtrlTex"})
      batchedObjMat->SetTexture(name, source.GetTexture(name));
    for (const char* name : {"_Shininess", "_Power", "_BumpLevel", "_RimPower"})
      batchedObjMat->SetFloat(name, source.GetFloat(name));
    batchedObjMat->scale = source.scale, batchedObjMat->offset = source.offset;
  }
  // Starts from the untouched corners each time. Moving the previous result instead would apply
  // the matrices again and again and pile up rounding errors.
  void MoveCorners() {
    mesh_->vertices.clear();
    for (const auto& [item, corner] : corners_) {
      Vertex& moved = mesh_->vertices.emplace_back(corner);
      moved.position = insMatrix[item].Point(corner.position);
      // A normal is stored packed, so it is unpacked, turned without the shift, and brought back
      // to length 1, because a scale in the matrix would change its length.
      moved.normal = PackNormal(insMatrix[item].Direction(UnpackNormal(corner.normal)).Normalized());
    }
    mesh_->Changed();
  }

  // The corners are in the space of their own item. The number is the item's place in both
  // batchItems and insMatrix.
  std::vector<std::pair<size_t, Vertex>> corners_;  // with their items
  Ref<Mesh> mesh_;
};

// ---- models, joined with their pictures ----

// Joins what can be joined, below `parent`, and switches off the parts' own renderers.
JointRenderer* Join(const std::vector<MeshRenderer*>& parts, Transform& parent) {
  SceneObject* whole = SceneObject::Create("CombinedMesh", &parent);
  whole->layer = parent.Owner().layer;
  JointRenderer& joined = CombineMeshes(parts, *whole);
  // Only the parts that were really joined are switched off. Any other part goes on drawing itself
  // and would vanish if this loop ran over `parts`.
  for (const auto& part : joined.sources) part->SetEnabled(false);
  return &joined;
}
// Collects the renderers below the model and drops those whose object BatchManager does not accept
// for joining.
std::vector<MeshRenderer*> PartsOf(const SceneObject& model) {
  std::vector<MeshRenderer*> parts = model.GetComponentsInChildren<MeshRenderer>(true);
  std::erase_if(parts, [](MeshRenderer* part) { return !BatchManager::isValidBatch(part->Owner()); });
  return parts;
}

// A race kart without a race.
class TestDynamicBatch : public Component {
 public:
  std::vector<Ref<Rondel>> allTestKarts;
  int testRoleId = 0, testKartId = 0, testWheelID = 0;
  bool showGUI = true;

  // The race data and the game state are set before the kart is loaded, so that they are in place
  // when its art is updated.
  void Start() override {
    Race().singleGameData.TestBatch = true;
    RzGame::Instance()->SetCurGameState(RzGameStateEnum::GS_InGame);
    OnLoadModel();
  }
  void OnPanel() override {
    if (showGUI && PanelButton(0, "Batch")) OnLoadModel();
  }
  void Update() override {
    // The keys move the first kart only, however many the button has added.
    Rondel* first = allTestKarts.empty() ? nullptr : allTestKarts[0].Get();
    if (first && Input::GetKeyUp("a")) first->WheelRotAnimation(3, 0);
    if (first && Input::GetKeyUp("d")) first->WheelRotAnimation(-3, 0);
  }

 private:
  // Each call adds one more kart at this object's origin and leaves the earlier ones there.
  // Without the prefab nothing happens.
  void OnLoadModel() {
    SceneObject* source = InGameResManager::LoadPrefab("kart_InGame");
    if (!source) return;
    SceneObject* made = Instantiate(*source, &GetTransform());
    made->GetTransform().SetLocalPosition({});
    made->GetTransform().SetLocalRotation({});
    if (auto* kart = made->GetComponent<Rondel>()) {
      allTestKarts.push_back(kart);
      kart->player_idx = 0;
      // Comes before the search for parts below, so that they are collected from the kart as this
      // call leaves it.
      kart->UpdateKartArt(testRoleId, testKartId, testWheelID, "testKart0");
    }
    Transform* model = made->GetTransform().Find("body/kartInGame");
    if (!model) return;
    std::vector<MeshRenderer*> parts = PartsOf(model->Owner());
    // Logs the number of candidates, their names, and then the number that was joined. A smaller
    // second number shows that some parts still draw themselves.
    console::Info(std::to_string(parts.size()));
    for (MeshRenderer* part : parts) console::Info(part->Name());
    console::Info(std::to_string(Join(parts, made->GetTransform())->sources.size()));
  }
};

class TestKartBatch : public Component {
 public:
  int KartId = 0, RoleId = 0, TyreId = 0, KSkinId = 0, RSkinId = 0, AerialId = 0, HatId = 0;
  Ref<KartExhibit> modelShow;
  Thing objOriginal;
  std::vector<Thing> wheels;

  void Start() override {
    RzConfig::Instance().LoadAllEx();
    // The arguments do not follow the order of the fields above: AerialId and RSkinId come before
    // HatId and KSkinId. All are ints, so the compiler would not notice a swap.
    if (modelShow) modelShow->UpdateAll(RoleId, KartId, TyreId, AerialId, RSkinId, HatId, KSkinId, -1);
    if (!objOriginal) return;
    std::vector<MeshRenderer*> parts = PartsOf(*objOriginal);
    // Wheels are found by their exact name, and only among the parts that PartsOf let through.
    for (MeshRenderer* part : parts)
      if (part->Name() == "wheel") wheels.emplace_back(&part->Owner());
    Join(parts, objOriginal->GetTransform());
  }
  void OnPanel() override {
    if (PanelButton(0, "Show Wheel")) ShowWheels(true);
    if (PanelButton(1, "Hide Wheel")) ShowWheels(false);
    PanelButton(2, "Show AntiWheel");
    PanelButton(3, "Hide AntiWheel");
  }

 private:
  // Switches the wheels' objects, not their renderers, which Join may have disabled. Wheels that
  // no longer exist are skipped.
  void ShowWheels(bool on) {
    for (const Thing& wheel : wheels)
      if (wheel) wheel->SetActive(on);
  }
};

// One part of a kart and one of a driver.
class TestBatcing : public Component {
 public:
  Thing Marla, Kart;  // templates

  // Copies both templates and joins one renderer of each, the kart's first. If one template is not
  // set, the other is still used alone.
  void Start() override {
    std::vector<MeshRenderer*> parts;
    for (const Thing& source : {Kart, Marla}) {
      if (!source) continue;
      SceneObject* made = Instantiate(*source, &GetTransform());
      // The template may be switched off in the scene, and its copy has to be visible.
      made->SetActive(true);
      if (auto* animator = made->GetComponent<Animator>()) animator->Play("Idle");
      if (auto* part = made->GetComponentInChildren<MeshRenderer>()) parts.push_back(part);
    }
    if (!parts.empty()) Join(parts, GetTransform());
  }
};

const Description kBatchTests([] {
  using W = WheelBatch;
  Describe<W>("WheelBatch", "Component")
      .Field("btnBatch", &W::btnBatch)
      .Field("isDraw", &W::isDraw)
      .Field("batchItems", &W::batchItems);
  using D = TestDynamicBatch;
  // allTestKarts is not listed, because OnLoadModel fills it.
  Describe<D>("TestDynamicBatch", "Component")
      .Field("testRoleId", &D::testRoleId)
      .Field("testKartId", &D::testKartId)
      .Field("testWheelID", &D::testWheelID)
      .Field("showGUI", &D::showGUI);
  using K = TestKartBatch;
  // wheels is not listed, because Start fills it.
  Describe<K>("TestKartBatch", "Component")
      .Field("KartId", &K::KartId)
      .Field("RoleId", &K::RoleId)
      .Field("TyreId", &K::TyreId)
      .Field("KSkinId", &K::KSkinId)
      .Field("RSkinId", &K::RSkinId)
      .Field("AerialId", &K::AerialId)
      .Field("HatId", &K::HatId)
      .Field("modelShow", &K::modelShow)
      .Field("objOriginal", &K::objOriginal);
  Describe<TestBatcing>("TestBatcing", "Component")
      .Field("Marla", &TestBatcing::Marla)
      .Field("Kart", &TestBatcing::Kart);
});

}  // namespace
