// Components for the gallery's pages with pictures, downloaded atlases and panels.
#include "app/Main.h"
#include "content/BundleManager.h"
#include "content/FileManager.h"
#include "core/Folders.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "resource/ResourceManager.h"
#include "ui/MyPanel.h"
#include "ui/ScreenFit.h"
#include "ui/ScreenShot.h"
#include "ui/ScreenShotRoot.h"
#include "ui/UguiManager.h"

namespace {

using namespace engine;

// Takes pictures of the garden, with a card that is visible in pictures only.
struct PhotoShow : Component {
  Ref<Camera> eye;
  Ref<RawImage> photo;
  Ref<Text> told;

  void Start() override {
    ScreenFit::Init();
    LuaSystem::ResourceManager::Initialize({});
  }
  // The picture is taken in the callback and not right after the call, because the view with the
  // card has to exist first.
  void Take() {
    ScreenShotRoot::CreatView("Postcard", [self = Ref(this)](SceneObject*) { self->Develop(); });
  }
  void Keep() {
    // Keep takes no new picture; it hands on the file that Develop has saved. Without a path there
    // is nothing to hand on, and the user is told so.
    const auto& file = ScreenShot::Instance()->SavePath();
    if (!file) return told->SetText("There is no picture yet.");
    PhotoAlbum::SaveExisting(*file, [self = Ref(this)] { self->told->SetText("It is in your album."); });
  }

 private:
  void Develop() {
    auto shot = ScreenShot::Instance();
    // The second camera belongs to the view created in Take and adds its card to what the garden's
    // camera sees.
    shot->RenderByCameras({eye, ScreenShotRoot::ScreenShotCamera});
    shot->SaveToFile("");
    photo->texture = shot->Texture();
    photo->Owner().SetActive(true);
    // Removes a message such as "It is in your album.", which was about the previous picture.
    told->SetText("");
  }
};

// Installs the list of the content folder, so that its files can be downloaded.
Routine UseDownloads() {
  // Returns at once if a list is installed, so several components can each ask for it before they
  // load.
  if (resource::FileManager::GetFileList()) co_return;
  resource::BundleManager::Init();
  // The packaged folder is addressed as a file URL, so its contents take the same way as
  // downloads.
  co_yield resource::FileManager::LoadFilelist("file:///" + Folders::AppContentPath());
}

// Shows the objects below it as soon as the atlas is loaded.
struct AtlasShow : Component {
  std::string atlas;
  Ref<SceneObject> shown;
  std::shared_ptr<mygui::UIResPack> pack;

  void OnEnable() override {
    // Hidden objects mean that the atlas has not finished loading. Once they are shown, enabling
    // the component again loads nothing.
    if (!shown->ActiveSelf()) StartRoutine(Load(this));
  }
  // Static, with a reference as its parameter: the routine keeps its own copy of the reference
  // over the frames in which it waits, instead of a bare this pointer.
  static Routine Load(Ref<AtlasShow> self) {
    // The file list has to be there before the atlas is asked for by name.
    co_yield UseDownloads();
    self->pack = std::make_shared<mygui::UIResPack>(false);
    self->pack->AddSingle(self->atlas);
    while (!self->pack->IsDone()) co_yield nullptr;
    // The pictures are activated only when the pack is done, and the reload follows, so that they
    // can take their sprites from the finished atlas.
    self->shown->SetActive(true);
    mygui::UIResPool::instance().ReloadResource(self->Owner());
  }
};
// Does not fetch its sprite by itself. It waits for LoadResource, which hands it the loader to
// ask.
struct AtlasPicture : Component, mygui::IResourceOwner {
  std::string id;
  void LoadResource(mygui::IResourceLoader& loader) override {
    Ref(GetComponent<Image>())->SetSprite(loader.SpriteFromId(this, id));
  }
};
struct ChatFace : Component {
  int face = 0;
  void OnEnable() override { StartRoutine(Move(this)); }
  static Routine Move(Ref<ChatFace> self) {
    while (true) {
      // Asked for anew ten times a second with the same arguments; a change in the picture
      // therefore comes from what the pool returns. The loop has no end of its own.
      Ref(self->GetComponent<Image>())->SetSprite(mygui::UIResPool::instance().GetSprite(self->face, 0));
      co_yield Seconds(0.1f);
    }
  }
};

// The root of a panel; buttons on the panel call it.
struct PanelRoot : Component {
  // Set by MakeRoot right after the component is added. While it is null, Close does nothing.
  mygui::IPanel* panel = nullptr;
  void Close() {
    if (panel) panel->OnPressBack();
  }
};
// Has to lie below an object with a PanelRoot, since Close looks for it among the parents.
struct PanelButtons : Component {
  void Close() { Ref(Owner().GetComponentInParent<PanelRoot>())->Close(); }
};

class WelcomePanel : public mygui::MyPanel {
 public:
  WelcomePanel() : MyPanel("ui/Welcome", false, mygui::PanelDepth::Normal) {}
  std::string ClassName() const override { return "WelcomePanel"; }
};

struct PanelShow : Component {
  std::shared_ptr<mygui::MyPanel> panel = std::make_shared<WelcomePanel>();

  void OnEnable() override {
    // This hook is static and shared by all panels. It is set before Open can be pressed, and
    // OnDisable does not take it back.
    mygui::UguiManager::CreatePanelInfo = &MakeRoot;
    StartRoutine(UseDownloads());
  }
  // Runs the tasks with the same clock as Main::Update, so this page does not need a Main
  // component to move them on.
  void Update() override { Task::UpdateAll(Main::TaskClock(Time::time)); }
  void OnDisable() override { panel->Hide(); }
  void Open() { panel->Show(); }

  // Makes a canvas above the others.
  static std::shared_ptr<mygui::PanelInfo> MakeRoot(const std::string& name, mygui::MyPanel& panel) {
    SceneObject* go = SceneObject::Create(name, nullptr, true);
    auto* canvas = go->AddComponent<Canvas>();
    canvas->sortOrder = panel.depth();
    canvas->fitsWhole = true;
    // A plain pointer: the panel belongs to PanelShow, and the root only refers to it.
    go->AddComponent<PanelRoot>()->panel = &panel;
    // Used as the deleter of the shared pointer, so the scene object goes together with the last
    // owner of the info.
    auto end = [](mygui::PanelInfo* info) {
      Destroy(info->go);
      delete info;
    };
    return {new mygui::PanelInfo{go, go->GetRect(), canvas, go->AddComponent<CanvasGroup>(), &panel}, end};
  }
};

const Description kAlbumTypes([] {
  Describe<PhotoShow>("PhotoShow", "Component")
      .Field("eye", &PhotoShow::eye)
      .Field("photo", &PhotoShow::photo)
      .Field("told", &PhotoShow::told)
      .Operation("Take", &PhotoShow::Take)
      .Operation("Keep", &PhotoShow::Keep);
  Describe<AtlasShow>("AtlasShow", "Component").Field("atlas", &AtlasShow::atlas).Field("shown", &AtlasShow::shown);
  Describe<AtlasPicture>("AtlasPicture", "Component").Field("id", &AtlasPicture::id);
  Describe<ChatFace>("ChatFace", "Component").Field("face", &ChatFace::face);
  Describe<PanelRoot>("PanelRoot", "Component");
  Describe<PanelButtons>("PanelButtons", "Component").Operation("Close", &PanelButtons::Close);
  Describe<PanelShow>("PanelShow", "Component").Operation("Open", &PanelShow::Open);
});

}  // namespace
