#include "resource/PatchFiles.h"

#include <algorithm>
#include <filesystem>

#include "core/JsonHelper.h"
#include "engine/Files.h"
#include "engine/Types.h"

namespace files = engine::files;
using engine::Map;
using engine::Value;

namespace Patch {

constexpr char kByteOrderMark[] = "\xEF\xBB\xBF";
constexpr int64_t kLargestFile = int64_t{1} << 40;  // sums of them stay whole numbers

void RemoveLeftOvers(const std::string& folder) {
  std::error_code error;
  std::vector<std::filesystem::path> found;
  for (std::filesystem::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    std::string name = at->path().filename();
    size_t digits = name.find_last_not_of("0123456789") + 1;
    if (name.ends_with(kPart) || (digits < name.size() && name.substr(0, digits).ends_with(files::kUnfinished)))
      found.push_back(at->path());
  }
  for (const auto& path : found) files::RemoveLeftOver(path);
}

PatchFileList PatchFileList::FromJson(const std::string& text) {
  Value json = JsonHelper::StringToJson(text.starts_with(kByteOrderMark) ? text.substr(3) : text);
  PatchFileList list;
  list.Version = JsonHelper::Member(json, "Version").ToText();
  Value files = JsonHelper::Member(json, "Files");
  if (!files.Is(Value::Kind::List)) throw std::invalid_argument("the patch's list names no files");
  for (int i = 0; i < files.Count(); ++i) {
    Value file = files[i];
    list.Files.push_back({JsonHelper::Member(file, "FileName").ToText(), JsonHelper::Member(file, "FileMD5").ToText(),
                          JsonHelper::Member(file, "FileUrl").ToText(),
                          std::clamp<int64_t>(JsonHelper::Member(file, "FileSize").To<int64_t>(), 0, kLargestFile)});
  }
  return list;
}

PatchFileList PatchFileList::FromFile(const std::string& path) {
  auto text = files::ReadText(path);
  if (!text) throw std::runtime_error("cannot read " + path);
  return FromJson(*text);
}

std::string PatchFileList::ToJson() const {
  std::vector<Value> files;
  for (const PatchFile& file : Files) {
    auto entry = std::make_shared<Map>();
    entry->Set("FileName", file.FileName);
    entry->Set("FileMD5", file.FileMD5);
    entry->Set("FileUrl", file.FileUrl);
    entry->Set("FileSize", file.FileSize);
    files.push_back(entry);
  }
  auto json = std::make_shared<Map>();
  json->Set("Version", Version);
  json->Set("Files", Value::ListOf(std::move(files)));
  return kByteOrderMark + JsonHelper::Write(json, 2);
}

void PatchFileList::MergeFrom(const PatchFileList& older) {
  size_t own = Files.size();
  for (const PatchFile& file : older.Files) {
    auto same = [&](const PatchFile& newer) { return newer.FileName == file.FileName; };
    if (std::none_of(Files.begin(), Files.begin() + static_cast<std::ptrdiff_t>(own), same)) Files.push_back(file);
  }
}

int64_t PatchFileList::TotalSize() const {
  int64_t total = 0;
  for (const PatchFile& file : Files) total += file.FileSize;
  return total;
}

VersionRequestResult VersionRequestResult::FromJson(const std::string& text) {
  Value json = JsonHelper::StringToJson(text);
  VersionRequestResult result;
  result.NeedUpdate = JsonHelper::Member(json, "NeedUpdate").To<bool>();
  result.ApiLevel = JsonHelper::Member(json, "ApiLevel").To<int>();
  result.NewVersion = JsonHelper::Member(json, "NewVersion").ToText();
  result.Url = JsonHelper::Member(json, "Url").ToText();
  result.FileList = JsonHelper::Member(json, "FileList").To<std::vector<int>>();
  std::sort(result.FileList.begin(), result.FileList.end());
  return result;
}

}  // namespace Patch
