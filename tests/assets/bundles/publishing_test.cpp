/*
 * Publishes bundles through a real back end and reads them back over HTTP, as a client would. The
 * first test follows one content folder through several restarts and checks when a new numbered
 * set appears and that the first one stays readable. The others cover how long a requester keeps
 * an address and how its exception splits long values for the log.
 */
#include "assets/bundles/asset_bundle_url_requester.h"
#include "assets/bundles/bundle_server.h"
#include "assets/bundles/bundle_sources.h"

namespace assets {

using PublishingTest = BundleServerTest;

TEST_F(PublishingTest, ChangedBundlesComeAsANewSetAndTheOldOneStays) {
  WriteList(R"({"viewsassetbundle": {"builtIn": true}, "itemsassetbundle": {"essential": true},
                "docksassetbundle": {"background": 90}})");
  Write("docksassetbundle/b", R"({"Docks": {"type": "Court", "color": "red"}})");
  Write("docksassetbundle/a", R"({"Pier": {"type": "Court"}})");
  Write("dealassetbundle/a", "{}");
  // `ask` returns the address of the bundles' set as a client gets it, `read` a file's content.
  const auto ask = [&](const std::string& build) {
    AssetBundleUrlRequester requester(StorageUrl() + "/{0}/{1}/assetbundles_url.txt", "android", build);
    return Wait(requester.GetBundlesStorageUrlAsync());
  };
  const auto read = [&](const std::string& url) { return Wait(http::Send({.url = url})).body; };
  Publish();
  const std::string first = ask("7");
  EXPECT_EQ(first, StorageUrl() + "/bundles/1");
  // The records of both files are joined in the order of the file names: Pier from a comes before
  // Docks from b, although b was written first.
  const std::string docks = R"({"Pier":{"type":"Court"},"Docks":{"type":"Court","color":"red"}})";
  EXPECT_EQ(read(first + "/docksassetbundle.unity3d"), docks);

  const auto manifest =
      AssetBundleCollection::Parse(read(first + "/remoteassetbundlecollection.json"), "manifest");
  // The entries are sorted by name: deal, which has a file but no list entry, then docks, then
  // items, which is listed but has no file.
  ASSERT_EQ(manifest.assetBundlesInfo.size(), 3u);  // built-in bundles aren't published
  EXPECT_TRUE(manifest.assetBundlesInfo[2].IsEssential);
  const AssetBundleInfo& info = manifest.assetBundlesInfo[1];
  EXPECT_EQ(info.Name, "docksassetbundle.unity3d");
  EXPECT_EQ(info.BackgroundDownloadPriority, 90);
  EXPECT_EQ(info.Size, docks.size());
  EXPECT_EQ(info.Crc, BundleCrc(docks));

  Publish();
  EXPECT_EQ(ask("8"), first);  // nothing has changed, so there is no new set

  const auto objects = core::Folders::Data() / "backend" / "objects";
  // A rename can't replace a folder that has content, so the target has to go first.
  std::filesystem::remove_all(objects);
  std::filesystem::rename(objects.string() + "-published", objects);  // where earlier versions stored them
  Publish();
  std::filesystem::remove_all(objects);  // operators may delete these files at any time
  EXPECT_EQ(ask("8"), first);
  // The folder with the old files is gone by now, so this works only if Publish has copied them to
  // where it stores them today.
  EXPECT_EQ(read(first + "/docksassetbundle.unity3d"), docks);

  Write("docksassetbundle/b", R"({"Docks": {"type": "Court", "color": "blue"}})");
  Publish();
  EXPECT_EQ(ask("8"), StorageUrl() + "/bundles/2");
  // Set 1 still has the red court, so clients that already hold its address aren't affected by set
  // 2.
  EXPECT_EQ(read(first + "/docksassetbundle.unity3d"), docks);

  logging::Capture log(logging::Level::Error);
  // File a already defines Pier. The duplicate must stop the whole publication, which leaves set 2
  // as the current one.
  Write("docksassetbundle/c", R"({"Pier": {}})");
  Publish();
  EXPECT_EQ(ask("8"), StorageUrl() + "/bundles/2");
  EXPECT_TRUE(log.Contains("another file has Pier, too"));
}

TEST_F(PublishingTest, AddressesAreKeptForAMinuteButFailuresAreNot) {
  WriteList("{}");
  Publish();
  // Built while the back end runs, since StorageUrl asks it for its port. The address stays valid
  // later because Publish reuses that port.
  const std::string url = StorageUrl() + "/{0}/{1}/assetbundles_url.txt";
  StopBackend();
  AssetBundleUrlRequester requester(url, "android", "7");
  const auto failed = requester.GetBundlesStorageUrlAsync();
  EXPECT_TRUE(Until([&] { return failed.IsEnded(); }));
  EXPECT_THROW(failed.Get(), AssetBundleRequestUrlException);

  Publish();
  // The same requester now succeeds, so it must have sent a new request instead of repeating the
  // stored failure.
  Wait(requester.GetBundlesStorageUrlAsync());
  EXPECT_EQ(requester.BundleNumber(), "1");
  const auto elsewhere = requester.ChangeFileUrlAsync(StorageUrl() + "/nowhere.txt");
  EXPECT_TRUE(Until([&] { return elsewhere.IsEnded(); }));
  EXPECT_TRUE(elsewhere.HasFailed());
  EXPECT_EQ(requester.BundleNumber(), "");  // the number of the former file is forgotten
  Wait(requester.ChangeFileUrlAsync(url));
  StopBackend();
  // After 55 seconds the address is still kept, so the request ends at once although the back end
  // is down. Ten more make 65, past the minute, and the new request has to fail.
  core::Frame::Step(55);
  EXPECT_TRUE(requester.GetBundlesStorageUrlAsync().IsEnded());
  core::Frame::Step(10);
  const auto again = requester.GetBundlesStorageUrlAsync();
  EXPECT_TRUE(Until([&] { return again.IsEnded(); }));
  EXPECT_TRUE(again.HasFailed());
}

TEST(AssetBundleRequestUrlExceptionTest, LongValuesAreReportedInPieces) {
  // 600 characters give pieces of 256, 256 and 88 with numbered keys. A value of exactly 256 still
  // fits in one piece, so its key has no number.
  const AssetBundleRequestUrlException error(std::string(600, 'x'), std::string(256, 'y'), "Flow");
  std::vector<std::pair<std::string, size_t>> sizes;
  for (const auto& [key, value] : error.LogErrorProperties()) sizes.emplace_back(key, value.size());
  EXPECT_EQ(sizes, (std::vector<std::pair<std::string, size_t>>{{"FileUrl_1", 256},
                                                                {"FileUrl_2", 256},
                                                                {"FileUrl_3", 88},
                                                                {"HttpError", 256},
                                                                {"FlowTriggeredError", 4}}));
}

}  // namespace assets
