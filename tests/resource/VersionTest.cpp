/*
 * Checks how the data folder is tied to one build, how lists of patch files are merged, and how a
 * server's path and version are picked by its id. The first test writes a version file and lets
 * VersionHelper::Init read it into shared state, so Init has to follow each write before that
 * state is looked at. ReInstall then clears the patches and writes the version file anew. The
 * other two tests work on texts in memory.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "app/Types.h"
#include "core/Folders.h"
#include "engine/Files.h"
#include "resource/Config.h"
#include "resource/PatchFiles.h"
#include "resource/VersionHelper.h"

using Patch::PatchFileList;
using Patch::VersionHelper;
namespace files = engine::files;

TEST(VersionTest, TheDataFolderBelongsToOneBuild) {
  char path[] = "/tmp/version-test-XXXXXX";
  std::string folder = mkdtemp(path);
  files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
  app::RegisterAllTypes();
  // The sample content is build 1 of version 0.1.0.
  struct Case {
    // Holds version, build and patch, parted by colons. A missing patch falls back to 1, while an
    // empty build or another version makes the folder foreign.
    const char* file;
    bool foreign;
    const char* patch;
  } cases[] = {{"", true, "1"},
               {"0.1.0:1:230", false, "230"},
               {"0.1.0:1", false, "1"},
               {"0.1.0::230", true, "1"},
               {"0.2.0:1:230", true, "230"}};
  for (const Case& c : cases) {
    files::Write(VersionHelper::VersionFilePath(), std::string(c.file));
    VersionHelper::Init();
    EXPECT_EQ(VersionHelper::IsNeedReInstall(), c.foreign) << c.file;
    EXPECT_EQ(VersionHelper::PatchVersion, c.patch) << c.file;
  }
  // Patches go, and what the player has made himself stays.
  std::string data = Folders::DataPath();
  files::Write(data + "ui/title.ab", "patch");
  files::Write(data + "own/best_0.bytes", "ghost");
  // The last case left a foreign version in the file; afterwards it must name this build, so that
  // the next Init accepts the folder.
  VersionHelper::ReInstall();
  EXPECT_FALSE(files::Exists(data + "ui"));
  EXPECT_TRUE(files::Exists(data + "own/best_0.bytes"));
  EXPECT_EQ(files::ReadText(VersionHelper::VersionFilePath()), "0.1.0:1:1");
  VersionHelper::Init();
  EXPECT_FALSE(VersionHelper::IsNeedReInstall());
  std::filesystem::remove_all(folder);
}

TEST(PatchFileListTest, NewerEntriesWinAndOlderOnesStay) {
  PatchFileList list =
      PatchFileList::FromJson(R"({"version": "3", "FILES": [{"FileName": "a", "FileMD5": "3a"}, {"FileName": "b"}]})");
  // Entry a is in both lists and keeps its newer checksum; its older size of 7 is dropped with the
  // older entry. Only c brings a size, hence the total of 5.
  PatchFileList older{"2", {{"a", "2a", "", 7}, {"c", "2c", "", 5}}};
  list.MergeFrom(older);
  list = PatchFileList::FromJson(list.ToJson());
  ASSERT_EQ(list.Files.size(), 3u);
  EXPECT_EQ(list.Version, "3");
  EXPECT_EQ(list.Files[0].FileMD5, "3a");
  EXPECT_EQ(list.Files[2].FileName, "c");
  EXPECT_EQ(list.TotalSize(), 5);
  EXPECT_ANY_THROW(PatchFileList::FromJson("<html>"));
}

TEST(VersionConfigTest, TheFirstLineThatFitsWins) {
  // 150 takes the range because that line comes before its own. 200 falls to the default, as
  // "200-x" is no range, and the default yields to a later line that fits. For 300 mv-android wins
  // over android.
  const char* text =
      "# servers\ndefault:pa,va\n100-199:pb,vb\n150:pc,vc\n200-x:pd,vd\n300:path=pe&android=ve&mv-android=vf\n";
  struct Case {
    int id;
    const char *path, *version;
  } cases[] = {{150, "pb", "vb"}, {5, "pa", "va"}, {200, "pa", "va"}, {300, "pe", "vf"}};
  for (const Case& c : cases) {
    std::string path, version;
    EXPECT_TRUE(VersionConfigUtils::ParseConfig(c.id, text, version, path));
    EXPECT_EQ(path + " " + version, std::string(c.path) + " " + c.version) << c.id;
  }
}
