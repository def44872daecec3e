/*
 * Reads the text of a file list, checks it and finds its files by several names. FileList::Parse
 * hands the text to ParseFilelist, which cuts it into lines for ParseInfo, and one bad line makes
 * it refuse the whole list. The good entries go into the map by full path and, through Index, into
 * those by shorter names; GetFileInfo then asks the maps in turn. The maps share their FileInfo
 * objects, so a change to one shows under all its names.
 */
#include "content/FileList.h"

#include <charconv>

#include "core/Log.h"
#include "core/StringUtils.h"
#include "core/Task.h"
#include "engine/Files.h"
#include "net/WWWLoaderEx.h"

using engine::Routine;

namespace resource {

constexpr size_t kLongestLine = 1023;

// ---- one file ----

std::string FileInfo::ToString() const {
  return Format(
      "FileInfo, rel_pathname:{0}, version:{1}, size:{2}, crc:{3}, basepath:{4}, basename:{5}, fmts:{6}, ext:{7}",
      rel_pathname, version, size, crc, basepath, basename, fmts, ext);
}
std::string FileInfo::VersionInfo() const { return Format("version:{0}, size:{1}", version, size); }

std::string FileInfo::GetDownloadUrl() const {
  return WWWLoaderEx::GetVersionedUrl(basepath, rel_pathname, std::to_string(version));
}

// Compares the size first, so the checksum is not computed for bytes of another length. With crc 0
// the right size is enough. The cast keeps the low 32 bits: a listed -1 is compared as 4294967295.
std::string FileInfo::FaultOf(std::span<const uint8_t> bytes) const {
  bool hasSize = bytes.size() == static_cast<size_t>(size);
  // Some lists write the checksum as a signed number.
  if (hasSize && (crc == 0 || static_cast<uint32_t>(crc) == engine::Crc32(bytes))) return "";
  return StringUtils::Trim(FileListUtils::FormatLine(rel_pathname, version, size, crc)) + ": the file has another " +
         (hasSize ? "checksum" : "size");
}

// ---- entries by key ----

FileInfoPtr FileMap::Find(std::string_view key) const {
  auto found = places_.find(key);
  return found == places_.end() ? nullptr : entries_[found->second].second;
}
void FileMap::Set(std::string_view key, FileInfoPtr info) {
  // Add returns the entry that now holds the key; when that is an older one, the new info takes
  // over its slot and so its place in the order.
  if (Add(key, info) != info) entries_[places_.find(key)->second].second = std::move(info);
}
FileInfoPtr FileMap::Add(std::string_view key, const FileInfoPtr& info) {
  auto [place, isNew] = places_.try_emplace(std::string(key), entries_.size());
  // The entry's name views the key inside the map's node, which stays where it is when the table
  // grows.
  if (isNew) entries_.emplace_back(place->first, info);
  return entries_[place->second].second;
}
void FileMap::Remove(std::string_view key) {
  auto found = places_.find(key);
  if (found == places_.end()) return;
  // Empties the slot instead of erasing it, since the indexes of later entries would otherwise be
  // off by one. The same key added again gets a new slot at the end.
  entries_[found->second] = {};
  places_.erase(found);
}
void FileMap::Reserve(size_t count) {
  places_.reserve(count);
  entries_.reserve(count);
}
std::vector<FileMap::Entry> FileMap::All() const {
  std::vector<Entry> all = entries_;
  std::erase_if(all, [](const Entry& entry) { return !entry.second; });
  return all;
}

// ---- lines ----

// The text keeps everything after the first comma.
template <class T>
static bool TakeNumber(std::string_view& text, T& number) {
  std::string_view field = text.substr(0, text.find(','));
  // Example: "3,1024,77" gives 3 and leaves "1024,77". The last field has no comma to remove,
  // hence the minimum.
  text.remove_prefix(std::min(field.size() + 1, text.size()));
  auto [end, error] = std::from_chars(field.data(), field.data() + field.size(), number);
  // The number must fill the field: "12x", an empty field and a number too large for its type all
  // fail.
  return error == std::errc() && end == field.data() + field.size();
}

// Looks for dots and dashes in the file's name only, not in its folders.
static void SplitPath(FileInfo& info) {
  std::string_view name = info.rel_pathname;
  name.remove_prefix(name.rfind('/') + 1);
  // For "icon--len-q2.ab" dot is 12 and tags is 4, which gives ".ab", "--len-q2" and "icon".
  // Without a dot the ending is empty. The base name stops at the first dot, so "a.b.ab" gives "a"
  // and ".ab".
  size_t dot = std::min(name.rfind('.'), name.size()), tags = name.substr(0, dot).rfind("--");
  info.ext = name.substr(dot);
  if (tags != name.npos) info.fmts = name.substr(tags, dot - tags);
  info.basename = name.substr(0, std::min(name.find('.'), tags));
}

FileInfoPtr FileListUtils::ParseInfo(std::string_view line) {
  if (line.empty()) return nullptr;
  FileInfoPtr info;
  size_t comma = line.find(',');
  if (comma != line.npos && line.size() <= kLongestLine) {
    info = std::make_shared<FileInfo>();
    info->rel_pathname = line.substr(0, comma);
    SplitPath(*info);
    std::string_view rest = line.substr(comma + 1);
    // Each call takes its field off rest, so the order is that of the line. The checksum may be
    // missing; crc then stays 0. Anything after it makes the line invalid.
    bool isWhole = TakeNumber(rest, info->version) && TakeNumber(rest, info->size) &&
                   (rest.empty() || TakeNumber(rest, info->crc)) && rest.empty() && info->size > 0;
    if (isWhole && !info->HasError() && engine::files::IsPlainRelative(info->rel_pathname)) return info;
  }
  Log::LogError("parse line failed! line:{0}, info:{1}", line, info ? info->ToString() : "");
  return nullptr;
}

std::optional<FileMap> FileListUtils::ParseFilelist(const std::string& basepath, std::string_view text,
                                                    std::string_view skip_prefix) {
  FileMap files;
  files.Reserve(static_cast<size_t>(std::count(text.begin(), text.end(), '\n')) + 1);
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find_first_of("\r\n"));
    if (line.empty()) break;
    text.remove_prefix(line.size());
    // Takes "\r\n" as one line end; a "\n" left over would look like the empty line that ends the
    // list.
    text.remove_prefix(text.starts_with("\r\n") ? 2 : std::min<size_t>(1, text.size()));
    if (!skip_prefix.empty() && line.starts_with(skip_prefix)) continue;
    FileInfoPtr info = ParseInfo(line);
    if (!info) return {};
    info->basepath = basepath;
    files.Set(info->rel_pathname, info);
  }
  return files;
}

std::string FileListUtils::FormatLine(std::string_view path, int version, int size, int64_t crc) {
  // Leaves out an unknown checksum, so that ParseInfo reads the line back with crc 0.
  return Format(crc != 0 ? "{0},{1},{2},{3}\n" : "{0},{1},{2}\n", path, version, size, crc);
}
std::string FileListUtils::SaveLocalFilelist(const FileMap& files) {
  std::string text;
  for (auto& [path, info] : files.All()) text += FormatLine(info->rel_pathname, info->version, info->size, info->crc);
  return text;
}

// ---- tags ----

std::pair<std::string, std::string> FileListUtils::SplitBaseNameFormat(std::string_view fname) {
  fname.remove_prefix(fname.rfind('/') + 1);
  fname = fname.substr(0, fname.rfind('.'));
  size_t tags = std::min(fname.rfind("--"), fname.size());
  return {std::string(fname.substr(0, tags)), std::string(fname.substr(tags))};
}

// The position of a tag: from its prefix to the next dash.
static std::pair<size_t, size_t> FindTag(std::string_view fmts, std::string_view prefix) {
  size_t start = fmts.find(prefix);
  if (start == fmts.npos) return {fmts.size(), 0};
  // In "--len-q2", "-l" is found at 1 and ends before the dash at 5, so the tag is "-len";
  // RemoveFormat then leaves "--q2".
  return {start, std::min(fmts.find('-', start + 1), fmts.size()) - start};
}
std::string FileListUtils::GetFormat(std::string_view fmts, std::string_view prefix) {
  auto [start, length] = FindTag(fmts, prefix);
  return std::string(fmts.substr(start, length));
}
std::string FileListUtils::RemoveFormat(std::string_view fmts, std::string_view prefix) {
  auto [start, length] = FindTag(fmts, prefix);
  return std::string(fmts).erase(start, length);
}
std::string FileListUtils::AddFormat(std::string_view fmts, std::string_view prefix) {
  // Tags begin with two dashes: "-q2" added to nothing gives "--q2", added to "--len" it gives
  // "--len-q2".
  return std::string(fmts.empty() ? "-" : fmts) + std::string(prefix);
}

// ---- the list ----

Routine FileList::Parse(std::string basepath, std::string text, std::string skip_prefix) {
  // The text is read in one go; only the indexing below pauses. After a fault the maps stay as
  // they were.
  auto files = FileListUtils::ParseFilelist(basepath, text, skip_prefix);
  HasError = !files;
  if (HasError) co_return;
  for (FileMap* map : {&rel_pathname_map, &fname_map, &short_name_map})
    map->Reserve(static_cast<size_t>(map->Count() + files->Count()));
  std::string clashes;
  int indexed = 0;
  for (auto& [path, info] : files->All()) {
    rel_pathname_map.Set(path, info);
    Index(info, clashes);
    // Looks at the frame time only after every 101st entry. Until the routine ends, lookups may
    // miss files.
    if (++indexed % 101 == 0 && FrameTime::IsFrameTimeout()) co_yield nullptr;
  }
  if (!clashes.empty()) Log::LogError("检测到资源重复:\n{0}", clashes);
}

void FileList::Index(const FileInfoPtr& info, std::string& clashes) {
  // With the pair "-l" and "-len", a file tagged "--lde" is left out here, and GetFileInfo finds
  // it only by its full path.
  if (!info->fmts.empty())
    for (auto& [prefix, required] : Formats)
      if (FileListUtils::HasFormat(info->fmts, prefix) && !FileListUtils::HasFormat(info->fmts, required)) return;
  auto add = [&](FileMap& map, const std::string& key) {
    if (FileInfoPtr first = map.Add(key, info); first != info)
      clashes += Format("  key:{0}, 位置1: {1}, 位置2: {2}\n", key, first->rel_pathname, info->rel_pathname);
  };
  std::string fname = info->basename + info->ext;
  // "ui/icon--len.ab" is entered here as "ui/icon.ab", below as "icon.ab" and as "icon".
  if (!info->fmts.empty())
    add(uni_pathname_map, info->rel_pathname.substr(0, info->rel_pathname.rfind('/') + 1) + fname);
  add(fname_map, fname);
  if (info->ext == ".ab") add(short_name_map, info->basename);
}

// The other list's entry replaces the older one under each key they share, whereas Index keeps the
// first. Entries that the other list lacks stay.
void FileList::Merge(const FileList& other) {
  for (auto map :
       {&FileList::rel_pathname_map, &FileList::uni_pathname_map, &FileList::short_name_map, &FileList::fname_map})
    for (auto& [key, info] : (other.*map).All()) (this->*map).Set(key, info);
}

FileInfoPtr FileList::GetFileInfo(std::string_view name) const {
  for (const FileMap* map : {&rel_pathname_map, &uni_pathname_map, &short_name_map, &fname_map})
    if (FileInfoPtr info = map->Find(name)) return info;
  return nullptr;
}

std::vector<FileInfoPtr> FileList::FindFiles(std::string_view prefix) const {
  std::vector<FileInfoPtr> found;
  for (auto& [path, info] : rel_pathname_map.All())
    if (path.starts_with(prefix)) found.push_back(info);
  return found;
}

std::string FileList::Dump() const {
  std::string text = "FileList.Dump\n";
  const std::pair<const char*, const FileMap*> maps[] = {
      {"rel_pathname_map", &rel_pathname_map}, {"fname_map", &fname_map}, {"short_name_map", &short_name_map}};
  for (auto& [title, map] : maps) {
    text += Format("  {0}\n", title);
    for (auto& [key, info] : map->All()) text += Format("    {0} -> {1}\n", key, info->rel_pathname);
  }
  return text;
}

std::string FileList::GetNameFormat(const std::string& lang_id, int quality) {
  // Language "en" with quality 2 gives "--len-q2", "cn" with 2 gives "--q2", and "cn" with 1 gives
  // no tags.
  bool isHome = lang_id == "cn";
  std::string tags = isHome ? "" : "--l" + lang_id;
  return quality == 1 ? tags : tags + (isHome ? "--q2" : "-q2");
}

}  // namespace resource
