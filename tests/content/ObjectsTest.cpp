// What is parked and used again, and what keeps the objects of a bundle.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "content/AssetBundleManager.h"
#include "content/DownloadItem.h"
#include "content/GameObjectCache.h"
#include "content/ShaderManager.h"
#include "engine/Device.h"
#include "engine/Frame.h"

using namespace engine;
using namespace resource;

class ObjectsTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  // Ends the frame's leftovers, so that objects of one test do not reach the next.
  void TearDown() override { frame::Shutdown(); }
};

TEST_F(ObjectsTest, ParkedObjectsWaitUntilThereIsNoMoreRoom) {
  // Room for two objects in total and one per name, as the steps below show.
  GameObjectCache cache("cards", 2, 1, true, true);
  std::string ended;
  // Throws on purpose: a failing listener must not keep the object alive or stop the cache.
  cache.OnDestroyEvent.Add([&](SceneObject* go) {
    ended += go->name;
    throw std::runtime_error("it goes all the same");
  });
  // These references do not own their objects and become empty once the object is destroyed.
  Ref<SceneObject> a = SceneObject::Create("a"), second = SceneObject::Create("A"), b = SceneObject::Create("b"),
                   c = SceneObject::Create("c");
  cache.Add("a", a);
  EXPECT_FALSE(a->ActiveInHierarchy());
  cache.Add("a", second);
  EXPECT_FALSE(second) << "one of each name is enough";
  cache.Add("b", b);
  cache.Add("c", c);
  frame::Run(0.01f);
  EXPECT_EQ(ended, "Aa") << "the oldest one makes room";
  EXPECT_EQ(cache.Get("a"), nullptr);
  EXPECT_EQ(cache.Get("b"), b);
  // All four Adds count, including the one whose object was turned away; of the two Gets, "a" was
  // the miss.
  EXPECT_EQ(Format("{0} {1} {2}", cache.AddCount(), cache.GetCount(), cache.MissCount()), "4 2 1");
}

TEST_F(ObjectsTest, ARateIsBetweenNothingAndAllEvenWithoutATotal) {
  // Covers a total of zero, where dividing is impossible: nothing loaded gives 0 and something
  // loaded gives 1. A negative amount is held at 0.
  struct Loader : IProgress {
    float loaded, total;
    Loader(float loaded, float total) : loaded(loaded), total(total) {}
    float GetLoaded() const override { return loaded; }
    float GetTotal() const override { return total; }
  };
  EXPECT_EQ(IProgressHelper::GetRate(Loader(1, 4)), 0.25f);
  EXPECT_EQ(IProgressHelper::GetRate(Loader(0, 0)), 0);
  EXPECT_EQ(IProgressHelper::GetRate(Loader(3, 0)), 1);
  EXPECT_EQ(IProgressHelper::GetRate(Loader(-1, 4)), 0);
}

TEST_F(ObjectsTest, OnlyTheNewestUserOfABundleCanUnloadIt) {
  BundleWriter writer;
  writer.items = {{"main", "text", {'m'}}, {"other", "text", {'o'}}};
  std::string error;
  // Add and Reuse each fill in a number for the caller, and a later Unload must present the newest
  // one.
  int first, second;
  auto ab = AssetBundleManager::Add("x.ab", Bundle::Open(writer.Write(), "x.ab", error), first);
  EXPECT_EQ(AssetBundleManager::Reuse("x.ab", second), ab);
  EXPECT_THROW(AssetBundleManager::Add("x.ab", nullptr, first), std::exception);
  Ref<Object> main = ab->MainObj();
  ASSERT_TRUE(main);

  // Reuse has issued a newer number since, so this request is stale and the bundle stays open.
  AssetBundleManager::Unload("x.ab", first, true);
  AssetBundleManager::Update();
  EXPECT_TRUE(ab->HasAB());
  // The file goes, the objects stay.
  AssetBundleManager::Unload("x.ab", second, false);
  AssetBundleManager::Update();
  UnloadUnusedAssets();
  frame::Run(0.01f);
  // The reference does not keep the object, so it is the bundle that carries it through the
  // clearing of unused assets.
  EXPECT_EQ(ab->MainObj(), main);
  // "other" was not loaded before the file was closed, so it can no longer be fetched.
  EXPECT_FALSE(ab->LoadObj("other"));
  EXPECT_EQ(AssetBundleManager::Dump(), "AssetBundleManager.Dump\n");

  // The same number still works after the file is gone, and this time the objects go too.
  AssetBundleManager::Unload("x.ab", second, true);
  AssetBundleManager::Update();
  EXPECT_FALSE(main);
  EXPECT_FALSE(AssetBundleManager::Reuse("x.ab", second));
  // A failed Reuse resets the caller's number to 0, so the old one cannot be used by mistake.
  EXPECT_EQ(second, 0);
}

TEST_F(ObjectsTest, ShadersThatADeviceDrawsBadlyAreReplaced) {
  constexpr char kDouble[] = "Transparent/Cutout/Diffuse (Double Side)", kZTest[] = "Transparent/ZTest (Double Side)";
  struct Case {
    const char *device, *name, *shader;
  } cases[] = {{"", "Diffuse", "Mobile/Diffuse"},
               {"", "Transparent/Diffuse", "Transparent/Diffuse"},
               {"", kZTest, kDouble},
               {"Adreno (TM) 205", "Transparent/Cutout/VertexLit", "Transparent/Cutout/Diffuse"},
               {"adreno 205", "Transparent/Cutout/VertexLit", kZTest}};
  ShaderManager::Init();
  for (const Case& c : cases) {
    // Init ran once before the loop, so Find has to look at the device name on each call. The last
    // two rows differ in the spelling of the device and get different replacements.
    Device::graphicsName = c.device;
    const Shader* shader = ShaderManager::Find(c.name, true);
    EXPECT_EQ(shader ? shader->name : "", std::string(c.shader)) << c.name;
  }
  // The name is global and would otherwise steer shader choice in later tests.
  Device::graphicsName.clear();
}
