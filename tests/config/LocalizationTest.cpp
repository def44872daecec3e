/*
 * Checks how text ids become texts in the chosen language, from the binary table on disk up to the
 * components that are told of a change, and how the packer builds such a table from plain text.
 * The fixture points the data folder at an emptied temporary directory and reloads the
 * preferences, so a test writes its own table there before it selects a language or reloads. The
 * remaining tests cover the ordered text store and the mapping between flags and languages.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "config/Lang.h"
#include "config/LocalizationMgr.h"
#include "config/TablePacker.h"
#include "core/Folders.h"
#include "engine/Files.h"
#include "engine/Preferences.h"

using namespace engine;

namespace {

struct Label : LocalizedComponent {
  int refreshed = 0;
  void Refresh() override { ++refreshed; }
};
// Added ahead of a Label on the same object, so the Label's count shows whether one throwing
// component stops the rest.
struct Faulty : LocalizedComponent {
  void Refresh() override { throw std::runtime_error("no place {1}"); }
};

class LocalizationTest : public testing::Test {
 protected:
  void SetUp() override {
    folder_ = testing::TempDir() + "languages";
    std::filesystem::remove_all(folder_);
    files::SetFolders("", folder_, "");
    Preferences::Reload();
  }
  void TearDown() override { std::filesystem::remove_all(folder_); }

  void WriteTable(const Bytes& bytes) {
    ASSERT_TRUE(files::Write(Folders::DataPath() + "config/language.bytes", bytes));
  }

  std::string folder_;
};

}  // namespace

// A row starts with a little-endian 32-bit count of its texts, id included, and each text has its
// length in front. The first row is 3 texts: "a", the three bytes of 甲, and "A{0". The repeated
// "a" with x and y must lose to the first one.
TEST_F(LocalizationTest, TextsFollowTheChosenLanguage) {
  // "a" with 甲, A, and no third language; then "c", which lacks the second one, too; then the first id again.
  WriteTable({3, 0, 0, 0, 3, 0,   0, 0,   1, 'a', 3, 0xe7, 0x94, 0xb2, 3, 'A', '{', '0',
              2, 0, 0, 0, 1, 'c', 1, 'C', 3, 0,   0, 0,    1,    'a',  1, 'x', 1,   'y'});
  LocalizationMgr::SetLanguage(LanguageType::CN);
  LocalizationMgr::ReLoad();
  EXPECT_EQ(LocalizationMgr::GetTextById("a"), "甲");
  EXPECT_EQ(LocalizationMgr::GetTextById("c"), "C");
  EXPECT_EQ(LocalizationMgr::GetTextById("missing"), "missing");
  EXPECT_EQ(LocalizationMgr::GetTextById({}), std::nullopt);

  auto* screen = SceneObject::Create("screen");
  screen->AddComponent<Faulty>();
  auto* label = screen->AddComponent<Label>();
  LocalizationMgr::RegistRoot(screen);
  LocalizationMgr::SetLanguage(LanguageType::EN);
  EXPECT_EQ(LocalizationMgr::GetTextById("a"), "A{0");
  EXPECT_EQ(LocalizationMgr::GetTextById("c"), "c");
  EXPECT_EQ(Preferences::GetInt("LanguageType"), 2);
  EXPECT_EQ(label->refreshed, 1);

  // The same again does nothing; numbers that are no language change nothing either.
  for (int type : {2, 4, -1, 99}) LocalizationMgr::SetLanguage(static_cast<LanguageType>(type));
  EXPECT_EQ(label->refreshed, 1);
  EXPECT_EQ(LocalizationMgr::GetLanguage(), 2);

  // The first row has no column for this one: every id answers itself.
  LocalizationMgr::SetLanguage(LanguageType::TW);
  EXPECT_EQ(LocalizationMgr::GetTextById("a"), "a");
  LocalizationMgr::UnRegistRoot(screen);
  DestroyNow(screen);
}

TEST_F(LocalizationTest, DamagedTablesAreRefused) {
  WriteTable({0, 0, 0, 0});
  LocalizationMgr::SetLanguage(LanguageType::EN);
  // In turn: a count of -1, one promised row with no bytes behind it, a row of 2147483647 texts,
  // and a text of 5 bytes of which one is there.
  const Bytes damaged[] = {
      {0xff, 0xff, 0xff, 0xff}, {1, 0, 0, 0}, {1, 0, 0, 0, 0xff, 0xff, 0xff, 0x7f}, {1, 0, 0, 0, 1, 0, 0, 0, 5, 'a'}};
  for (auto& bytes : damaged) {
    WriteTable(bytes);
    EXPECT_THROW(LocalizationMgr::ReLoad(), std::runtime_error) << bytes.size();
    EXPECT_EQ(LocalizationMgr::GetTextById("Menu_Play"), "Menu_Play");
  }
}

TEST_F(LocalizationTest, EveryLanguageMustHaveEveryTextOnce) {
  std::string faults;
  auto tell = [&](const std::string& fault) { faults += fault + ";"; };
  EXPECT_TRUE(config::PackLanguages({{"en", "a = 1\nb = 2"}, {"tw", "a = 1\nc = 3"}}, {"a", "d"}, tell).empty());
  EXPECT_EQ(faults, "tw has no text b;en has no text c;en has no text d;tw has no text d;");
  faults.clear();
  // The range stands for a1, a2 and a3, so the second line repeats a3.
  EXPECT_TRUE(config::PackLanguages({{"en", "a1..3 = x\na3 = y"}}, {}, tell).empty());
  EXPECT_EQ(faults, "en has two texts a3;");
  // Rows of id and columns, in a stable order.
  EXPECT_EQ(config::PackLanguages({{"en", "# note\nb=2\na = 1"}}, {}, tell),
            (Bytes{2, 0, 0, 0, 2, 0, 0, 0, 1, 'a', 1, '1', 2, 0, 0, 0, 1, 'b', 1, '2'}));
}

// Loading tip_b again replaces its text but leaves it in its first place, ahead of tip_a.
TEST(Lang, KeepsTheOrderInWhichTextsCame) {
  Lang::LoadString("tip_b=1\ntip_a=2\nother=3");
  Lang::LoadString("tip_0=4\ntip_b=5");
  EXPECT_EQ(Lang::FilterId("tip_"), (std::vector<std::string>{"tip_b", "tip_a", "tip_0"}));
  EXPECT_EQ(Lang::GetString("tip_b"), "5");
}

TEST(Localization, FlagsNameLanguages) {
  EXPECT_EQ(LocalizationMgr::LanguageTypeToFlag(LanguageType::TW), "tw");
  EXPECT_EQ(LocalizationMgr::FlagToLanguageType("cn"), LanguageType::CN);
  for (const char* unknown : {"", "CN", "de"})
    EXPECT_EQ(LocalizationMgr::FlagToLanguageType(unknown), LanguageType::None) << unknown;
}
