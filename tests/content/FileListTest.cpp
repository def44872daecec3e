// The list of files: its lines, its keys and its variants; and what is refused.
#include <gtest/gtest.h>

#include "content/FileManager.h"
#include "core/TextFormat.h"

using namespace resource;

// Parsing is a routine that works in steps, so it is driven to its end here without a frame loop.
// Lines that begin with the "#" given here are skipped.
static std::shared_ptr<FileList> ListOf(const std::string& text) {
  auto list = std::make_shared<FileList>();
  engine::Routine parse = list->Parse("https://x/", text, "#");
  while (parse.Step()) {
  }
  return list;
}

TEST(FileListTest, ALineSaysWhatAFileIs) {
  // A line is path, version, size and an optional checksum, which is 0 when left out or empty.
  // Tags begin at the double dash in the file's own name, so "v1.2/a--b/plain" has neither tag nor
  // extension. Version 0, negative or oversized numbers, and paths that leave the folder are
  // refused.
  struct Case {
    const char *line, *told;  // none: refused
  } cases[] = {
      {"ui/icon--len-q2.ab,3,1024,77", "icon|--len-q2|.ab|3|1024|77"},
      {"a/b.ab,1,10,", "b||.ab|1|10|0"},
      {"a/b.ab,1,10,-5", "b||.ab|1|10|-5"},
      {"v1.2/a--b/plain,1,10", "plain|||1|10|0"},
      {"a/b.ab,0,10", nullptr},
      {"a/b.ab,1", nullptr},
      {"a/b.ab,1,-10", nullptr},
      {"a/b.ab,1,ten", nullptr},
      {"a/b.ab,1,99999999999", nullptr},
      {"../b.ab,1,10", nullptr},
      {"/etc/b.ab,1,10", nullptr},
  };
  for (const Case& c : cases) {
    FileInfoPtr info = FileListUtils::ParseInfo(c.line);
    ASSERT_EQ(info != nullptr, c.told != nullptr) << c.line;
    if (info) {
      EXPECT_EQ(Format("{0}|{1}|{2}|{3}|{4}|{5}", info->basename, info->fmts, info->ext, info->version, info->size,
                       info->crc),
                c.told);
    }
  }
  EXPECT_FALSE(FileListUtils::ParseInfo(std::string(1020, 'a') + ",1,1")) << "too long";
  // The checksum of "a" is above 2^31, which some lists write as a negative number.
  const uint8_t a[] = {'a'};
  // Adding 2^32 to -390611389 gives 3904355907, the CRC-32 of "a", so both spellings must match.
  EXPECT_EQ(FileListUtils::ParseInfo("a.txt,1,1,-390611389")->FaultOf(a), "");
}

TEST(FileListTest, FilesAreFoundByEachOfTheirNames) {
  // Mixes the three kinds of line end. The skipped line has version 0, which would otherwise count
  // as a fault.
  auto list =
      ListOf("y/icon.ab,1,10\r\n#x/none.ab,0,0\rx/icon.ab,2,20\ny/icon.ab,3,10,5\nui/top--len.ab,1,1\n\nlate.ab,1,1\n");
  ASSERT_FALSE(list->HasError);
  EXPECT_EQ(list->Count(), 3) << "the empty line ends it, and a path counts once";
  // A file answers to its path, its path without tags, and its bare name with or without
  // extension. Where two files share a bare name, the one added last gets it.
  struct Case {
    const char *name, *path;
  } cases[] = {{"x/icon.ab", "x/icon.ab"},      {"icon", "y/icon.ab"},     {"icon.ab", "y/icon.ab"},
               {"ui/top.ab", "ui/top--len.ab"}, {"top", "ui/top--len.ab"}, {"late", ""}};
  for (const Case& c : cases) {
    FileInfoPtr info = list->GetFileInfo(c.name);
    EXPECT_EQ(info ? info->rel_pathname : "", c.path) << c.name;
  }
  EXPECT_EQ(list->GetFileInfo("y/icon.ab")->version, 3) << "the later line";
  EXPECT_EQ(list->FindFiles("y/").size(), 1u);
  // Merging counts as adding later, so "icon" now leads to x/icon.ab instead of y/icon.ab.
  list->Merge(*ListOf("x/icon.ab,9,20\n"));
  EXPECT_EQ(list->GetFileInfo("icon")->version, 9);
}

TEST(FileListTest, AListWithAFaultChangesNothing) {
  FileManager::SetFilelist(ListOf("a.ab,1,10\n"), false);
  // The "?" spoils one line, and the whole list is dropped: "a" stays at version 1 although its
  // own new line was fine.
  FileManager::SetFilelist(ListOf("a.ab,2,10\nb.ab,2,?\n"), false);
  ASSERT_TRUE(FileManager::HasFileInfo("a"));
  EXPECT_EQ(FileManager::FindFileInfo("a")->version, 1);
  EXPECT_TRUE(FileManager::GetLoadConfig(*FileManager::FindFileInfo("a"), false));
  FileManager::SetFilelist(nullptr, false);
  EXPECT_FALSE(FileManager::GetLoadConfig({}, false)) << "without a list there is nothing to load";
}

TEST(FileListTest, TagsTellVariantsApart) {
  using U = FileListUtils;
  EXPECT_EQ(U::SplitBaseNameFormat("ui/icon--len-q2.ab"), std::pair(std::string("icon"), std::string("--len-q2")));
  // The tag letter comes before its value: "-l" with "en" and "-q" with "2". One leading dash more
  // opens the whole group, and it stays when a tag is removed.
  EXPECT_EQ(U::GetFormat("--len-q2", "-q"), "-q2");
  EXPECT_EQ(U::RemoveFormat("--len-q2", "-l"), "--q2");
  EXPECT_EQ(U::AddFormat("", "-q2"), "--q2");
  // "cn" with quality 1 needs no tag at all, hence the empty text before the bar.
  EXPECT_EQ(FileList::GetNameFormat("cn", 1) + "|" + FileList::GetNameFormat("en", 2), "|--len-q2");
}
