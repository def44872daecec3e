/*
 * Plays real films through a player, a surface and a widget on one object and checks times,
 * pictures, callbacks and errors. The fixture points the data and cache folders at a folder of its
 * own, so a test can plant newer or damaged copies under data/rondel, which come before the
 * packaged film. Show builds the object and remembers its player; Run and Until then step the
 * frames. The bit and byte helpers make a narrower or broken film out of a good one.
 */
#include <unistd.h>

#include <cstring>
#include <filesystem>

#include "../CanvasTest.h"
#include "app/Types.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "ui/VideoSectionUI.h"

using namespace engine;

namespace {

constexpr char kLesson[] = "video/lesson.mp4";  // six seconds

class VideoTest : public CanvasTest {
 protected:
  void SetUp() override {
    app::RegisterAllTypes();
    CanvasTest::SetUp();
    files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
    Time::timeScale = 0;  // films go on while the game stands still
  }
  void TearDown() override {
    Time::timeScale = 1;
    Time::targetFrameRate = 60;
    CanvasTest::TearDown();
    std::filesystem::remove_all(folder);
  }

  // Its player, surface and widget come in the order in which content writes them.
  template <class Widget>
  Widget* Show(const std::string& film) {
    auto* object = SceneObject::Create("film", &canvas->GetTransform(), true);
    object->SetActive(false);
    object->AddComponent<FilmSurface>();
    player = object->AddComponent<FilmPlayer>();
    player->path = film;
    auto* widget = object->AddComponent<Widget>();
    object->SetActive(true);
    return widget;
  }
  static void Run(double seconds) {
    // Frames of 20 ms. The added half rounds to the nearest count: 3.9 s give 195.5, cut to 195,
    // even where the product falls a hair short.
    for (int i = 0; i < static_cast<int>(seconds * 50 + 0.5); ++i) frame::Run(0.02f);
  }
  template <class Condition>
  static bool Until(Condition condition) {
    // Gives up after 600 frames of 20 ms, so a film that never gets ready fails the test instead
    // of hanging it.
    for (int i = 0; i < 600 && !condition(); ++i) frame::Run(0.02f);
    return condition();
  }

  std::string folder = testing::TempDir() + "video-" + std::to_string(getpid());
  Ref<FilmPlayer> player;
};

TEST_F(VideoTest, AFilmPlaysPausesRewindsAndEndsOnTime) {
  auto* video = Show<VideoUI>(kLesson);
  auto* surface = video->GetComponent<FilmSurface>();
  EXPECT_FALSE(surface->Enabled());
  std::string told;
  auto tell = [&](char what) { return [&told, what](VideoUI*) { told += what; }; };
  video->RegistEvent(tell('r'), tell('e'), tell('f'));
  ASSERT_TRUE(Until([&] { return told == "rf"; }));
  // A late listener hears it at once.
  video->RegistEvent(tell('R'), tell('e'), tell('F'));
  EXPECT_EQ(told, "rfRF");

  video->Play();
  EXPECT_TRUE(surface->Enabled());
  Run(2);
  EXPECT_NEAR(player->CurrentTimeMs(), 2000, 1);
  // Row 360, column 640: the middle of a picture of 1280 by 720.
  uint32_t middle = surface->texture->Pixels()[1280 * 360 + 640];
  video->Pause();
  Run(1);
  EXPECT_NEAR(player->CurrentTimeMs(), 2000, 1);
  video->ReWind(false);
  Run(3);
  EXPECT_NEAR(player->CurrentTimeMs(), 0, 1) << "it was paused";
  video->Play();
  Run(2);
  EXPECT_EQ(surface->texture->Pixels()[1280 * 360 + 640], middle) << "the same moment looks the same";
  // Two seconds have played since the rewind; 3.9 more make 5.9 of six, and the next 0.2 pass the
  // end.
  Run(3.9);
  EXPECT_EQ(told, "rfRF");
  Run(0.2);
  EXPECT_EQ(told, "rfRFe");
  EXPECT_FALSE(player->IsPlaying());
}

TEST_F(VideoTest, SectionsStopWhereSomethingIsExplained) {
  // Set before Show, as the widget raises the rate to 60 when it becomes active and gives this 30
  // back when it is switched off.
  Time::targetFrameRate = 30;
  auto* video = Show<VideoSectionUI>(kLesson);
  EXPECT_EQ(Time::targetFrameRate, 60);
  std::string told;
  video->OnPlayEvent = [&](const std::string& name, float time) {
    told += name + std::to_string(std::lround(time)) + " ";
  };
  // The last field tells whether the film halts there: true at 1 s, false at 3 s. So two seconds
  // of frames leave it at 1000 ms, give or take a frame of 20 ms, while after the second section
  // it runs on to its end.
  for (float time : {1.0f, 3.0f})
    video->PlaySection.push_back(std::make_shared<VideoSectionEvent>(VideoSectionEvent{"at", time, time < 2}));
  ASSERT_TRUE(Until([&] { return player->CanPlay(); }));
  video->Play();
  Run(2);
  EXPECT_EQ(told, "at1 ");
  EXPECT_NEAR(player->CurrentTimeMs(), 1000, 21);
  video->Play();
  Run(2.5);
  EXPECT_EQ(told, "at1 at3 ");
  // The end is told like a section, with the name "end" and the time -1.
  Run(3);
  EXPECT_EQ(told, "at1 at3 end-1 ");
  video->Owner().SetActive(false);
  EXPECT_EQ(Time::targetFrameRate, 30);
}

TEST_F(VideoTest, ANewerCopyIsPlayedInPlaceOfThePackagedFilm) {
  files::Write(folder + "/data/rondel/video/new.mp4", *files::Read(std::string(CONTENT_DIR "/") + kLesson));
  auto* video = Show<VideoUI>(kLesson);
  ASSERT_TRUE(Until([&] { return player->CanPlay(); }));
  video->Play();
  Run(0.5);
  // The film that it has already is stopped, and not opened anew.
  video->SetVideo("lesson.mp4");
  EXPECT_TRUE(player->CanPlay());
  EXPECT_FALSE(player->IsPlaying());
  int firstFrames = 0;
  video->RegistEvent({}, {}, [&](VideoUI*) { ++firstFrames; });
  Run(0.5);
  EXPECT_EQ(firstFrames, 1) << "it begins like the first time";
  EXPECT_TRUE(video->GetComponent<FilmSurface>()->texture);
  video->SetVideo("new.mp4");
  EXPECT_FALSE(video->GetComponent<FilmSurface>()->texture) << "nothing is left of the film before";
  EXPECT_EQ(player->location, FilmLocation::PersistentData);
  EXPECT_EQ(player->path, "rondel/video/new.mp4");
  EXPECT_TRUE(Until([&] { return player->CanPlay(); }));
}

TEST_F(VideoTest, ADamagedNewerCopyMakesRoomForThePackagedFilm) {
  const std::string newer = folder + "/data/rondel/" + kLesson;
  // Seven bytes are no film: the player begins with this copy, fails on it, deletes it and turns
  // to the packaged path. The Play called in between is not lost.
  files::Write(newer, "damaged");
  auto* video = Show<VideoUI>(kLesson);
  EXPECT_EQ(player->location, FilmLocation::PersistentData);
  video->Play();
  EXPECT_TRUE(Until([&] { return player->IsPlaying(); }));
  EXPECT_EQ(player->path, kLesson);
  EXPECT_FALSE(files::Exists(newer));
}

// Every occurrence of so many bits becomes others.
void ReplaceBits(Bytes& bytes, uint64_t from, uint64_t to, int count) {
  // Needs a count from 1 to 63, as a shift by 64 is undefined, and a pattern without bits above
  // the count, which could never match.
  const uint64_t mask = (uint64_t{1} << count) - 1;
  uint64_t window = 0;
  for (size_t i = 0; i < bytes.size() * 8; ++i) {
    // Bits enter from the highest of each byte, so a pattern is found at any bit offset. Until
    // enough bits are in, the upper places of the window are zero: the pattern must have its top
    // bit set, as 1 << 27 does for 28 bits, or a match near the start would reach before the first
    // byte.
    window = window << 1 | (bytes[i / 8] >> (7 - i % 8) & 1);
    if ((window & mask) != from) continue;
    for (int k = 0; k < count; ++k) {
      size_t at = i - static_cast<size_t>(k);
      auto bit = static_cast<uint8_t>(1 << (7 - at % 8));
      bytes[at / 8] = static_cast<uint8_t>(to >> k & 1 ? bytes[at / 8] | bit : bytes[at / 8] & ~bit);
    }
  }
}
void Overwrite(Bytes& bytes, std::string_view box, size_t offset, std::initializer_list<uint8_t> with) {
  auto found = std::search(bytes.begin(), bytes.end(), box.begin(), box.end());
  ASSERT_NE(found, bytes.end());
  std::copy(with.begin(), with.end(), found + static_cast<std::ptrdiff_t>(offset));
}

// One that is a little narrower than what it was made of shows the same.
TEST_F(VideoTest, AFilmOfAnyWidthHasItsPixelsInTheirPlaces) {
  Bytes film = *files::Read(CONTENT_DIR "/video/intro.mp4");
  // These 28 bits are a marker, 13 of width from bit 14, a marker at bit 13 and 13 of height. A
  // width of 1275 still takes 80 blocks of 16 pixels, as 1280 does, so the coded pictures fit
  // unchanged.
  ReplaceBits(film, 1 << 27 | 1280 << 14 | 1 << 13 | 720, 1 << 27 | 1275 << 14 | 1 << 13 | 720, 28);
  files::Write(folder + "/data/rondel/video/narrow.mp4", film);
  auto pictureOf = [&](const std::string& path, int width) {
    auto* video = Show<VideoUI>(path);
    video->Play();
    Run(1);
    const Texture& shown = *video->GetComponent<FilmSurface>()->texture;
    EXPECT_EQ(shown.Width(), width);
    return shown.Pixels();
  };
  const std::vector<uint32_t> whole = pictureOf("video/intro.mp4", 1280), narrow = pictureOf("video/narrow.mp4", 1275);
  // Rows are compared one by one because they begin at different places: row 2 at 2550 in the
  // narrow picture, at 2560 in the whole one.
  for (size_t y = 0; y < 720; ++y)
    ASSERT_TRUE(std::equal(narrow.begin() + y * 1275, narrow.begin() + (y + 1) * 1275, whole.begin() + y * 1280))
        << "row " << y;
}

TEST_F(VideoTest, AFilmThatCannotBePlayedEndsInAnError) {
  const Bytes whole = *files::Read(std::string(CONTENT_DIR "/") + kLesson);
  const std::pair<const char*, std::function<void(Bytes&)>> faults[] = {
      {"cut off", [](Bytes& film) { film.resize(film.size() / 2); }},
      {"no film", [](Bytes& film) { std::memset(film.data(), '#', film.size()); }},
      {"torn",
       [](Bytes& film) {
         std::fill(film.begin() + 2000, film.begin() + static_cast<std::ptrdiff_t>(film.size() * 3 / 4), uint8_t{0});
       }},
      // Width and height of MPEG-4 have 13 bits each, between markers.
      {"far too wide",
       [](Bytes& film) {
         ReplaceBits(film, 1 << 27 | 1280 << 14 | 1 << 13 | 720, 1 << 27 | 8000 << 14 | 1 << 13 | 720, 28);
       }},
      {"endless",
       [](Bytes& film) {
         Overwrite(film, "mdhd", 20, {0x7f, 0xff, 0xff, 0xff});
         Overwrite(film, "stts", 16, {0x00, 0xff, 0xff, 0xff});
       }},
  };
  auto expectError = [&](const std::string& film, const std::string& what) {
    SCOPED_TRACE(what);
    std::string error;
    Connection errors = console::OnMessage().Connect([&](const console::Message& message) {
      if (message.kind == MessageKind::Error) error = message.text;
    });
    auto* video = Show<VideoUI>(film);
    video->Play();
    video->RegistEvent({}, [](VideoUI*) { ADD_FAILURE() << "it has no end"; }, {});
    Until([&] { return player->HasFailed(); });
    EXPECT_TRUE(player->HasFailed());
    // The path is read after the failure, since it may change when the player turns from one copy
    // to another.
    EXPECT_EQ(error, "video load failed name = " + player->path);
    DestroyNow(&video->Owner());
  };
  for (auto& [what, damage] : faults) {
    Bytes film = whole;
    damage(film);
    files::Write(folder + "/data/rondel/video/bad.mp4", film);
    expectError("video/bad.mp4", what);
  }
  expectError("video/none.mp4", "missing");
  // Readable, but not among the game's films.
  files::Write(folder + "/data/outside.mp4", whole);
  // From data/rondel this leads to data/outside.mp4, a film without damage: its place alone must
  // make it fail.
  expectError("../outside.mp4", "outside");
}

}  // namespace
