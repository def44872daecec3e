/*
 * Fetches the bundle with a course's scenery, loads the scene, and can make slots for item boxes.
 * Start looks up the parent of the slots and sets off a chain: LoadSceneData works out the name of
 * the scenery, InitArtData starts the fetch, and LoadArtScene follows if a bundle arrives.
 * InitDesignData is no part of that chain and makes no slots unless Start has found a ToolBoxes
 * child.
 */
#include "course/InGameTrack.h"

#include "core/Folders.h"
#include "core/Task.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/SceneLoading.h"
#include "setup/RzData.h"

using namespace engine;

void InGameTrack::Start() {
  toolBoxes_ = GetTransform().Find("ToolBoxes");
  LoadSceneData(RzData::Instance().loadingData.LoadingSceneDataName);
}

// ---- scenery ----

void InGameTrack::LoadSceneData(const std::string& sceneName) {
  constexpr size_t kPrefix = 4;
  // "abcdef" becomes "ef", and the bundle "Art_ef". The minimum is needed because substr throws
  // when it starts beyond the end; a shorter name gives an empty course.
  const std::string course = sceneName.substr(std::min(kPrefix, sceneName.size()));
  console::Info(course);
  InitArtData("Art_" + course);
}

static std::string PathOf(const std::string& folder, const std::string& file) {
  // The name becomes part of a path, so one that is not plain and relative throws before any path
  // is made of it.
  if (!files::IsPlainRelative(file)) throw std::invalid_argument("no course can be called " + file);
  return Folders::AppContentPath() + folder + "/" + file;
}

void InGameTrack::InitArtData(const std::string& sceneName) {
  StartRoutine(LoadAssetAsync("file://" + PathOf("ArtScenes", sceneName + ".ab"), 1));
}

Routine InGameTrack::LoadAssetAsync(std::string url, int) {
  auto fetch = FetchBundle(url, url);
  co_yield fetch;
  if (fetch->bundle)
    Task::Run(LoadArtScene(fetch->bundle));
  else
    console::Error("下载失败");
}

Routine InGameTrack::LoadArtScene(Ref<Bundle> bundle) {
  co_yield nullptr;
  SceneLoad load = scenes::Load(RzData::Instance().loadingData.LoadingSceneDataName, true);
  while (!load->isDone) co_yield nullptr;
  // The bundle has to stay until the scene has finished loading out of it.
  if (bundle) bundle->Unload(false);
}

// ---- item boxes ----

void InGameTrack::InitDesignData(const std::string& sceneName) {
  if (auto read = files::Read(PathOf("Levels", sceneName + ".bytes"))) dataBytes_ = std::move(*read);
  ByteReader in(dataBytes_);
  auto readVector = [&in] {
    // The three reads are separate declarators and so run from left to right, as the file needs.
    // As arguments of a function call they could run in any order.
    const float x = in.Read<float>(), y = in.Read<float>(), z = in.Read<float>();
    return Vector3{x, y, z};
  };
  const size_t count = in.ReadCount<int32_t>(2 * sizeof(Vector3));
  for (size_t i = 1; i <= count && toolBoxes_; ++i) {
    Transform& slot = SceneObject::Create("tb_" + std::to_string(i), toolBoxes_)->GetTransform();
    // An entry is a position in the world, then angles relative to the parent. Swapping the two
    // reads would mix them up.
    slot.SetPosition(readVector());
    slot.SetLocalEulerAngles(readVector());
  }
}

static const Description kInGameTrackType([] {
  Describe<InGameTrack>("InGameTrack", "Component")
      .Operation("LoadSceneData", &InGameTrack::LoadSceneData)
      .Operation("InitArtData", &InGameTrack::InitArtData)
      .Operation("InitDesignData", &InGameTrack::InitDesignData);
});
