// Pictures that scripts take: what is on them, what they leave as it was, and where their files may go.
#include <gtest/gtest.h>

#include <filesystem>

#include "app/Types.h"
#include "core/CameraUtils.h"
#include "core/Folders.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Screen.h"
#include "engine/Ui.h"
#include "engine/Window.h"
#include "ui/ScreenFit.h"
#include "ui/ScreenShot.h"
#include "ui/ScreenShotRoot.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

// The lowest byte is red and the highest is alpha.
constexpr uint32_t kRed = 0xff0000ff, kGreen = 0xff00ff00, kBlue = 0xffff0000;

// Every test gets its own data and cache folders below one that carries the process number, so
// that test programs running side by side do not touch each other's files. TearDown removes it
// all.
class ScreenShotTest : public testing::Test {
 protected:
  void SetUp() override {
    app::RegisterAllTypes();
    fs::create_directories(folder_);
    files::SetFolders("", folder_ + "/data", folder_ + "/cache");
  }
  void TearDown() override {
    ScreenShot::Destory();
    frame::Shutdown();
    fs::remove_all(folder_);
  }
  static Camera* Eye(const char* name, ClearKind clear) {
    auto* camera = SceneObject::Create(name)->AddComponent<Camera>();
    camera->orthographic = true;
    camera->clear = clear;
    camera->backgroundColor = {0, 0, 1, 1};
    return camera;
  }
  // A canvas whose left half has this colour.
  static void HalfCanvas(Camera* camera, Color color) {
    SceneObject* object = SceneObject::Create("canvas", nullptr, true);
    object->AddComponent<Canvas>()->camera = camera;
    SceneObject* half = SceneObject::Create("half", &object->GetTransform(), true);
    // The anchors span the left half and the size adds nothing to them, so the image fits a target
    // of any size.
    half->GetRect()->SetAnchorMin({0, 0});
    half->GetRect()->SetAnchorMax({0.5f, 1});
    half->GetRect()->SetSizeDelta({});
    half->AddComponent<Image>()->color = color;
  }
  static std::vector<uint32_t> OnScreen() {
    Canvas::UpdateAll();
    Window::Draw();
    int width = 0, height = 0;
    // Without a texture, the window itself is read.
    return Graphics::Get().ReadBack(nullptr, width, height);
  }
  const std::string folder_ = (fs::temp_directory_path() / ("screenshot-" + std::to_string(getpid()))).string();
};

// The screen shows the red canvas, which has no camera. The picture must not: world clears it to
// blue, and card, which clears only depth, lays green over the left half. The null and the
// inactive camera are passed over, but a camera that is merely disabled does take part.
TEST_F(ScreenShotTest, APictureShowsWhatItsCamerasSeeAndTheScreenStaysAsItIs) {
  if (!Window::Open("test", 64, 48)) GTEST_SKIP() << "nothing can be drawn here";
  Screen::samples = 1;
  ScreenFit::Init();
  Camera *world = Eye("world", ClearKind::Color), *card = Eye("card", ClearKind::Depth),
         *hidden = Eye("hidden", ClearKind::Color);
  card->SetEnabled(false);  // for pictures only
  hidden->Owner().SetActive(false);
  HalfCanvas(card, {0, 1, 0, 1});
  HalfCanvas(nullptr, {1, 0, 0, 1});
  auto before = OnScreen();
  ASSERT_EQ(before[0], kRed);

  auto shot = ScreenShot::Instance();
  shot->RenderByCameras({world, nullptr, hidden, card});
  // Drawn anew after the picture, the screen must match the earlier one pixel for pixel.
  EXPECT_EQ(OnScreen(), before);
  EXPECT_EQ(Screen::qualityLevel, 6);
  EXPECT_FALSE(world->targetTexture);

  shot->SaveToFile("");
  const std::string file = shot->SavePath().value();
  EXPECT_TRUE(file.starts_with(Folders::DataPath() + "screenshot/LarkvaleKart_2")) << file;
  Texture* read = Texture::FromFile(*files::Read(file));
  EXPECT_EQ(read->Width(), 64);
  EXPECT_EQ(read->Height(), 48);
  // Each column has a single colour, so the first and last pixels tell left from right whichever
  // row comes first.
  EXPECT_EQ(read->Pixels().front(), kGreen);
  EXPECT_EQ(read->Pixels().back(), kBlue);
  DestroyNow(read);
  Window::Close();
}

TEST_F(ScreenShotTest, FilesStayInTheFoldersOfTheGame) {
  fs::create_directories(Folders::DataPath());
  // The link lies in the data folder but leads out of it, so a path has to be judged by where it
  // ends up.
  fs::create_directory_symlink(folder_, Folders::DataPath() + "link");
  // The folder with "-2" begins with the same text as an allowed one but is another folder, so
  // comparing beginnings is not enough. A folder itself is no file to write, and a relative path
  // belongs to none of the folders.
  struct Case {
    std::string path;
    bool isAllowed;
  } cases[] = {
      {Folders::DataPath() + "new/a.png", true},       {files::PersistentFolder() + "/a.png", true},
      {files::CacheFolder() + "/x/../a.png", true},    {files::PersistentFolder(), false},
      {files::PersistentFolder() + "-2/a.png", false}, {Folders::DataPath() + "../../a.png", false},
      {Folders::DataPath() + "link/a.png", false},     {"a.png", false},
  };
  auto shot = ScreenShot::Instance();
  for (const Case& c : cases) {
    if (c.isAllowed)
      EXPECT_NO_THROW(shot->SaveToFile(c.path)) << c.path;
    else
      EXPECT_THROW(shot->SaveToFile(c.path), std::invalid_argument) << c.path;
    // The path is tidied first because the folder x need not exist, and looking through it would
    // then find nothing. A refused path must leave no file behind.
    EXPECT_EQ(fs::is_regular_file(fs::path(c.path).lexically_normal()), c.isAllowed) << c.path;
  }
}

TEST_F(ScreenShotTest, TheAlbumLiesInTheUsersFolderForPictures) {
  // The desktop's list is looked up below this folder, so the test reads its own and not the
  // user's.
  setenv("XDG_CONFIG_HOME", folder_.c_str(), 1);
  const std::string picture = Folders::DataPath() + "a.png", list = folder_ + "/user-dirs.dirs";
  files::Write(picture, std::string_view("a picture"));
  int saved = 0;
  auto save = [&](const std::string& file) { PhotoAlbum::SaveExisting(file, [&] { ++saved; }); };

  files::Write(list, "# the desktop's\nXDG_MUSIC_DIR=\"$HOME/Music\"\nXDG_PICTURES_DIR=\"" + folder_ + "/Bilder\"\n");
  files::Write(folder_ + "/Bilder/a.png", std::string_view("the player's own"));
  save(picture);
  // The picture goes into a Rondel folder of its own, so a picture of the same name that the
  // player already has stays as it was.
  EXPECT_EQ(files::ReadText(folder_ + "/Bilder/Rondel/a.png"), "a picture");
  EXPECT_EQ(files::ReadText(folder_ + "/Bilder/a.png"), "the player's own");

  EXPECT_THROW(save(list), std::exception) << "no file of the game";
  EXPECT_THROW(save(Folders::DataPath() + "missing.png"), std::exception);
  // Only the first of the three calls may report success.
  EXPECT_EQ(saved, 1);

  const std::string home = std::getenv("HOME");
  files::Write(list, std::string_view("XDG_PICTURES_DIR=\"$HOME/\"\n"));
  // The slash after $HOME must not be doubled.
  EXPECT_EQ(PhotoAlbum::Folder(), home + "/Rondel");
  fs::remove(list);
  EXPECT_EQ(PhotoAlbum::Folder(), home + "/Pictures/Rondel") << "where the desktop has no list";
  unsetenv("XDG_CONFIG_HOME");
}

// No frame runs between the calls, so the view that was taken away may still be found below the
// canvas. The list must hold the card once, from the first call only.
TEST_F(ScreenShotTest, AViewThatIsTakenAwayIsNotHandedOutAgain) {
  SceneObject* canvas = SceneObject::Create("Canvas", nullptr, true);
  canvas->AddComponent<ScreenShotRoot>();
  SceneObject* card = SceneObject::Create("CardView", &canvas->GetTransform(), true);
  std::vector<SceneObject*> given;
  auto take = [&](SceneObject* view) { given.push_back(view); };
  ScreenShotRoot::CreatView("Card", take);
  ScreenShotRoot::DestroyView("Card");
  ScreenShotRoot::CreatView("Card", take);
  EXPECT_EQ(given, std::vector{card});
}

TEST_F(ScreenShotTest, ScalingMixesNeighbours) {
  Texture* two = Texture::Create(2, 1, {0xff000000, 0xff0000ff});
  Texture* four = ScreenShot::ScaleTextureBilinear(two, 2);
  // The four columns read the source at 0, 0.5, 1 and 1.5: black, the even mix with 0x80 of red,
  // red, and red again, as nothing lies beyond the last pixel. The single row is repeated.
  EXPECT_EQ(four->Pixels(), (std::vector<uint32_t>{0xff000000, 0xff000080, 0xff0000ff, 0xff0000ff, 0xff000000,
                                                   0xff000080, 0xff0000ff, 0xff0000ff}));
  EXPECT_EQ(ScreenShot::ScaleTextureBilinear(two, 1)->Pixels(), two->Pixels());
  Texture* odd = ScreenShot::ScaleTextureBilinear(Texture::Create(5, 3), 0.5f);
  // Halves are rounded up: 2.5 becomes 3 and 1.5 becomes 2.
  EXPECT_EQ(std::pair(odd->Width(), odd->Height()), std::pair(3, 2));
  // NaN fails every comparison, so a check for factors that are too small or too large does not
  // catch it by itself.
  for (float factor : {0.0f, -1.0f, 1e9f, std::nanf("")})
    EXPECT_THROW(ScreenShot::ScaleTextureBilinear(two, factor), std::exception) << factor;
}

TEST_F(ScreenShotTest, PanelsShareThePictureBehindThem) {
  Camera* camera = Eye("main", ClearKind::Color);
  CameraUtils::SetMainCamera(camera);
  int taken = 0;
  // Counts how often the main camera really draws, which tells a shared picture from a new one.
  Connection drawn = camera->onPreRender.Connect([&](Camera&) { ++taken; });
  Screenshot first, second, third;
  ASSERT_TRUE(first.Texture());
  EXPECT_EQ(second.Texture(), first.Texture());
  EXPECT_EQ(taken, 1);
  first.Release();
  // The second Release must not count, or the picture would be dropped while the second panel
  // still holds it, and the next line would take another.
  first.Release();
  first.Texture();
  EXPECT_EQ(taken, 1) << "the second one still uses it";
  second.Release();
  // A new picture is due here: the last holder is gone, and what first asked for after its release
  // did not keep the old one.
  third.Texture();
  EXPECT_EQ(taken, 2);
  third.Release();
}

}  // namespace
