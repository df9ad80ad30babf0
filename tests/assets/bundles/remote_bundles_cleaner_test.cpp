/*
 * Checks which cached bundles are deleted and which survive, using a real cache on disk. Add
 * registers a bundle in the state map and stores its file, while Store only writes to the cache,
 * which is how the tests create outdated versions and names that no state knows. The tests then
 * run a sweep or lower the size limit and compare the names left in the cache.
 */
#include "assets/bundles/remote_bundles_cleaner.h"

#include "assets/bundles/bundle_cache.h"
#include "engine/core/engine_test.h"

namespace assets {

class RemoteBundlesCleanerTest : public core::EngineTest {
 protected:
  void Add(const std::string& name, bool isEssential = false) {
    AssetBundleInfo info;
    info.Name = name;
    info.HashString = std::string(32, 'a');
    info.IsEssential = isEssential;
    bundles.Add(name, std::make_shared<AssetBundleState>(info));
    Store(name, 'a');
  }
  // Repeats the version character to get a hash of 32. Each file has 100 bytes, on which the size
  // limits in the last test rely.
  void Store(const std::string& cacheName, char version) {
    const std::string hash(32, version);
    core::RunUntilEnded(cache->Store({cacheName, hash}, std::string(100, 'x')));
  }
  // Runs the daily sweep. The second call on the same day does nothing.
  void PassDay(RemoteBundlesCleaner& cleaner) {
    // An old date makes the first call count as a new day. If the second counted too, the unused
    // bundle would go before day 3.
    core::Preferences::SetText("SCHEDULER_DATE", "200101");
    cleaner.ValidateRemoteBundlesAndDeleteIfNecessary(bundles);
    cleaner.ValidateRemoteBundlesAndDeleteIfNecessary(bundles);
  }
  std::string Cached() const {
    std::string names;
    for (const std::string& name : cache->CacheNames()) names += name + " ";
    return names;
  }

  std::shared_ptr<BundleCache> cache = core::Make<BundleCache>(core::Folders::Data() / "cache/bundles");
  RemoteBundlesCleaner::States bundles;
};

TEST_F(RemoteBundlesCleanerTest, UnusedBundlesGoAfterSomeDays) {
  for (const char* name : {"asked", "lent", "unused"}) Add(name);
  Add("vital", true);
  bundles.at("lent")->SetAssetBundleWrapper(std::make_shared<AssetBundleWrapper>("lent", json::Object()));
  for (int32_t day = 1; day <= 3; ++day) {
    EXPECT_EQ(Cached(), "asked lent unused vital ") << day;
    // A new cleaner each day stands for a restart, so the count of unused days has to outlive the
    // object. With a limit of 2, the unused bundle is still there when day 3 begins and goes in
    // that day's sweep.
    RemoteBundlesCleaner cleaner(cache, {.DeleteUnusedBundles = true, .DaysToDelete = 2});
    // A request on day 2 starts the count anew, so this bundle outlasts the unused one.
    if (day == 2) cleaner.OnAssetbundleRequested(bundles.at("asked")->AssetBundleInfo);
    PassDay(cleaner);
  }
  EXPECT_EQ(Cached(), "asked lent vital ");
  RemoteBundlesCleaner off(cache, {.DaysToDelete = 0});
  PassDay(off);
  EXPECT_EQ(Cached(), "asked lent vital ");
}

TEST_F(RemoteBundlesCleanerTest, OldVersionsAndOldNamesGo) {
  Add("docks");
  Store("docks", 'b');
  Store("docks_42", 'a');
  RemoteBundlesCleaner cleaner(cache, {.DeleteDeprecatedBundles = true, .DeleteOldVersions = true});
  cleaner.DeleteOldVersions(bundles.at("docks")->AssetBundleInfo);
  EXPECT_TRUE(cache->Holds({"docks", std::string(32, 'a')}));
  EXPECT_FALSE(cache->Holds({"docks", std::string(32, 'b')}));
  cleaner.DeleteDeprecatedBundles(bundles);
  EXPECT_EQ(Cached(), "docks ");
  Store("lake_7", 'a');
  cleaner.DeleteDeprecatedBundles(bundles);  // runs only once
  EXPECT_EQ(Cached(), "docks lake_7 ");
}

TEST_F(RemoteBundlesCleanerTest, TheCacheKeepsWhatIsLoadedAndWasUsedLast) {
  for (const char* name : {"a", "b", "c", "d"}) Add(name);
  const auto user = std::make_shared<int>();
  cache->KeepFor(bundles.at("a")->AssetBundleInfo.Cached(), user);
  EXPECT_TRUE(cache->Read(bundles.at("b")->AssetBundleInfo.Cached()));
  // Four files take 400 bytes, so one must go. The first is kept for its user and b has just been
  // read, which leaves c as the one unused for longest.
  cache->SetMaximumSize(399);
  EXPECT_EQ(Cached(), "a b d ");
  // The order of use is known after a restart, too.
  cache = core::Make<BundleCache>(core::Folders::Data() / "cache/bundles");
  // Leaves room for one file. Nobody holds a in the new cache, so only the last use counts, and
  // that was the read of b.
  cache->SetMaximumSize(199);
  EXPECT_EQ(Cached(), "b ");
}

}  // namespace assets
