// The versions of the program, of the patched content and of the store's package.
#pragma once

#include <string>

namespace Patch {

struct VersionHelper {
  // The version of the store's package. A desktop program has no such package, so this is fixed.
  static constexpr char ApplicationVersion[] = "1.0.0";

  // Reads "version.txt" of the data folder and the built-in build data.
  static void Init();
  static std::string VersionFilePath();
  // True when the data folder was made by another build.
  static bool IsNeedReInstall();
  // False when the folder is not writable.
  static bool UpdateVersionFile();
  // Call it when patched files are missing: the server will be asked for all patches again.
  static void TakeBack();
  // Empties the data folder and marks it as this build's. False when it is not writable.
  static bool ReInstall();

  static std::string GetPatchVersionString();
  static std::string GetVersionString();
  static std::string GetCurrResVersion();
  static const std::string& PackageVersion();

  static inline std::string MainVersion, ClientBuildNumber, PatchVersion;

 private:
  static inline std::string patchMainVersion, patchBuildNumber, packageVersion, clientMainVersion;
};

}  // namespace Patch

// Constants of the build, and names made from them.
struct BuilderConfig {
  static constexpr char app_name[] = "tovi";
  static constexpr char app_id_prefix[] = "com.morvane.tovi";
  static constexpr char area_id[] = "cn";
  static constexpr char lang_id[] = "cn";
  static constexpr char ly_name[] = "mv";
  static constexpr char ly_id[] = "";
  static constexpr char local_version[] = "1.00.0.0000";
  static constexpr int vercode = 1462445578;
  static constexpr int is_shenhe = 0, full_app_quality = 0, xunfei_flag = 0;  // switches of other builds
  static constexpr char script_define[] = "";
  static constexpr char app_ext[] = "apk";
  static constexpr char os_name[] = "android";  // in the servers' paths
  static constexpr bool is_android = true, is_ios = false, is_app_store = false;

  static const std::string& ly_name_id();
  static const std::string& GetAppId();
  static const std::string& GetVersionAndLianYun();
  // The first call decides the name; later calls return the same.
  static const std::string& GetAppBinName(const std::string& version);
  static bool IsWorld() { return std::string(ly_name) == "world"; }
  static std::string GetFnameWithLang(const std::string& fname);
};

struct PlatformInfo {
  std::string name, res_url, servlist_url, account_login_url, report_url, plist_url, homepage, oldest_version,
      default_version;
};
