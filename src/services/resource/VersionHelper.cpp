/*
 * Reads the version numbers of the app from BuildData and those of the patched files from
 * version.txt, and decides from them whether the data folder still fits the app. Init must run
 * before the numbers are compared or written. ReInstall empties the folder and starts it anew,
 * while TakeBack only sets the patch number back and drops the file list. BuilderConfig, at the
 * end, just joins names.
 */
#include "resource/VersionHelper.h"

#include <filesystem>
#include <vector>

#include "core/Folders.h"
#include "core/StringUtils.h"
#include "core/TextFormat.h"
#include "engine/BundleFetch.h"
#include "engine/Files.h"
#include "engine/SceneLoading.h"
#include "engine/Texture.h"
#include "engine/Types.h"

using engine::files::ReadText;

namespace Patch {

void VersionHelper::Init() {
  patchMainVersion = patchBuildNumber = PatchVersion = "";
  if (auto text = ReadText(VersionFilePath())) {
    auto pieces = StringUtils::Split(*text, ':');
    std::erase(pieces, "");
    // The order must match GetPatchVersionString: "1.2:30:35" gives main version 1.2, build 30 and
    // patch 35. Fields missing at the end stay empty.
    std::string* const fields[] = {&patchMainVersion, &patchBuildNumber, &PatchVersion};
    for (size_t i = 0; i < pieces.size() && i < 3; ++i) *fields[i] = pieces[i];
  }
  if (auto* data = engine::resources::Load<engine::TextAsset>("BuildData")) {
    auto lines = StringUtils::Split(data->text, '\n');
    if (lines.size() > 2) clientMainVersion = lines[2];
    if (lines.size() > 3) ClientBuildNumber = lines[3];
  }
  MainVersion = clientMainVersion;
  // patchBuildNumber gets no such default. Without a version file it stays empty, so
  // IsNeedReInstall is true as soon as the app has a build number.
  if (patchMainVersion.empty()) patchMainVersion = MainVersion;
  if (PatchVersion.empty()) PatchVersion = ClientBuildNumber;
}

std::string VersionHelper::VersionFilePath() { return Folders::DataPath() + "version.txt"; }
bool VersionHelper::IsNeedReInstall() {
  // Every difference counts, so an older app also leads to a reinstall. The patch number plays no
  // part.
  return clientMainVersion != patchMainVersion || ClientBuildNumber != patchBuildNumber;
}
bool VersionHelper::UpdateVersionFile() { return engine::files::Write(VersionFilePath(), GetPatchVersionString()); }

void VersionHelper::TakeBack() {
  Init();                         // reads the file again, because it decides
  // Writing the file now would store the app's own numbers, the two sides would match, and the
  // reinstall would be lost.
  if (IsNeedReInstall()) return;  // then all patched files are deleted anyway
  // "1.2:30:35" becomes "1.2:30:30", so the file no longer claims the patches after 30.
  PatchVersion = ClientBuildNumber;
  UpdateVersionFile();
  // The list continues from patches that are now incomplete.
  engine::files::Remove(Folders::DataPath() + "filelist.txt");
}

bool VersionHelper::ReInstall() {
  PatchVersion = ClientBuildNumber;
  engine::ClearBundleCache();
  std::error_code ignored;  // files that cannot be deleted are found when they are written
  // Collected first, because it is not specified whether a running directory_iterator notices
  // entries that are deleted.
  std::vector<std::filesystem::path> patched;
  for (std::filesystem::directory_iterator at(Folders::DataPath(), ignored), end; !ignored && at != end;
       at.increment(ignored))
    if (at->path().filename() != Folders::kOwn) patched.push_back(at->path());
  for (const auto& path : patched) std::filesystem::remove_all(path, ignored);
  // With version.txt gone, this sets PatchVersion to the app's build number.
  Init();
  if (!UpdateVersionFile()) return false;
  // These two go with the rest above, so they are made again from the built-in textures.
  for (const char* name : {"icon", "share"})
    if (auto* texture = engine::resources::Load<engine::Texture>(name))
      engine::files::Write(Folders::DataPath() + name + ".png",
                           engine::EncodePng(texture->Width(), texture->Height(), texture->Pixels()));
  return true;
}

std::string VersionHelper::GetPatchVersionString() {
  return Format("{0}:{1}:{2}", clientMainVersion, ClientBuildNumber, PatchVersion);
}
std::string VersionHelper::GetVersionString() {
  return Format("v {0}.{1} res {2}", clientMainVersion, ClientBuildNumber, PatchVersion);
}

std::string VersionHelper::GetCurrResVersion() {
  auto pieces = StringUtils::Split(clientMainVersion, '.');
  while (pieces.size() < 2) pieces.push_back("0");
  // "1.2.5" with build 30 gives "1.2.30", and "1" gives "1.0.30".
  return Format("{0}.{1}.{2}", pieces[0], pieces[1], ClientBuildNumber);
}

const std::string& VersionHelper::PackageVersion() {
  if (packageVersion.empty()) {
    auto pieces = StringUtils::Split(ApplicationVersion, '.');
    pieces.resize(3, "0");
    packageVersion = StringUtils::Join(pieces, ".");
  }
  return packageVersion;
}

static void DescribeVersionHelper() {
  using V = VersionHelper;
  engine::Describe<V>("Patch.VersionHelper")
      .Static("Init", &V::Init)
      .StaticProperty("VersionFilePath", &V::VersionFilePath)
      .Static("IsNeedReInstall", &V::IsNeedReInstall)
      .Static("UpdateVersionFile", &V::UpdateVersionFile)
      .Static("GetPatchVersionString", &V::GetPatchVersionString)
      .Static("GetVersionString", &V::GetVersionString)
      .Static("GetCurrResVersion", &V::GetCurrResVersion)
      .StaticProperty("PackageVersion", &V::PackageVersion)
      .StaticProperty(
          "MainVersion", +[] { return V::MainVersion; })
      .StaticProperty(
          "ClientBuildNumber", +[] { return V::ClientBuildNumber; })
      .StaticField("PatchVersion", &V::PatchVersion);
}
static const engine::Description kVersionHelperTypes(&DescribeVersionHelper);

}  // namespace Patch

const std::string& BuilderConfig::ly_name_id() {
  // The underscore and ly_id are added only if ly_id is not empty.
  static const std::string name = *ly_id ? std::string(ly_name) + "_" + ly_id : ly_name;
  return name;
}
const std::string& BuilderConfig::GetAppId() {
  static const std::string id = Format("{0}.{1}", app_id_prefix, ly_name);
  return id;
}
const std::string& BuilderConfig::GetVersionAndLianYun() {
  static const std::string text = Format("{0}-v{1}", ly_name_id(), local_version);
  return text;
}
const std::string& BuilderConfig::GetAppBinName(const std::string& version) {
  static const std::string name = Format("{0}-{1}-v{2}.{3}", app_name, ly_name_id(), version, app_ext);
  return name;
}
std::string BuilderConfig::GetFnameWithLang(const std::string& fname) {
  // With lang_id "en", "logo" becomes "logo--len"; with "cn" it stays "logo".
  return std::string(lang_id) == "cn" ? fname : fname + "--l" + lang_id;
}
