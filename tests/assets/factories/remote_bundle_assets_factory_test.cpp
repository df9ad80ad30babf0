/*
 * Loads two bundles as one unit and records the events that the factory raises. Callers who ask
 * while a load is running share it, and its end is announced by a single event. The tests break
 * off a load by a damaged file, by a caller's token and through the downloader, then ask again to
 * show that the factory can go on from there.
 */
#include "assets/factories/remote_bundle_assets_factory.h"

#include "assets/bundles/library_test.h"

namespace assets {
namespace {

struct RemoteBundleAssetsFactoryTest : LibraryTest {
  RemoteBundleAssetsFactoryTest() {
    Publish();
    library = Start();
    factory = core::Make<RemoteBundleAssetsFactory>(library, Names{"lakeassetbundle", "docksassetbundle"});
    // Makes a callback that adds the given word to events, so a test can compare both which events
    // came and how many.
    const auto note = [this](const char* what) { return [this, what] { events.emplace_back(what); }; };
    noting[0] = factory->AssetsReady.Add(note("ready"));
    noting[1] = factory->DownloadFailed.Add(note("failed"));
    noting[2] = factory->DownloadCancelled.Add(note("cancelled"));
  }
  // Hands over the events so far and clears them, so each check sees only what came since the last
  // one.
  Names TakeEvents() { return std::exchange(events, {}); }

  std::shared_ptr<IAssetBundleLibrary> library;
  std::shared_ptr<RemoteBundleAssetsFactory> factory;
  Names events;
  // Declared last, so the connections are destroyed before the events they write to and the
  // factory they listen to.
  core::Connection noting[3];
};

TEST_F(RemoteBundleAssetsFactoryTest, GoesOnWhereItFailedAndAnswersAllWhoAsk) {
  const auto file = Published("docksassetbundle.unity3d");
  const std::string whole = *core::ReadFile(file);
  core::ReplaceFile(file, whole.substr(1));
  EXPECT_FALSE(Wait(factory->LoadBundleAsync()));
  EXPECT_EQ(factory->Failure(), RemoteBundleLoadFailure::DownloadFailed);
  EXPECT_EQ(TakeEvents(), Names{"failed"});
  EXPECT_NE(factory->AssetBundle(), nullptr);  // the first bundle has arrived
  EXPECT_FALSE(factory->IsBundleDownloaded());

  core::ReplaceFile(file, whole);
  core::CancelSource leaving;
  // Three callers share one load. Cancelling the token of the first withdraws that caller alone,
  // and the other two still get their answer from a single ready event.
  const core::Task<bool> left = factory->LoadBundleAsync(leaving.Token()), first = factory->LoadBundleAsync(),
                         second = factory->LoadBundleAsync();
  const std::shared_ptr<Downloader> downloader = factory->BundleDownloader();
  leaving.Cancel();
  EXPECT_TRUE(left.IsCancelled());
  EXPECT_TRUE(Wait(first) && Wait(second));
  EXPECT_EQ(TakeEvents(), Names{"ready"});
  EXPECT_EQ(downloader->DownloadedBytes(), downloader->TotalSize());
  // The list covers both tries. Lake arrived in the first and isn't fetched again in the second.
  EXPECT_EQ(TakeDownloads(), (Names{"lake", "docks"}));

  factory->Unload();
  EXPECT_FALSE(factory->IsBundleDownloaded());
  EXPECT_TRUE(Wait(factory->LoadBundleAsync()));
  EXPECT_EQ(TakeDownloads(), Names{});  // the bundles are still on this device
}

TEST_F(RemoteBundleAssetsFactoryTest, MayBeCancelledAndAskedAgain) {
  const core::Task<bool> load = factory->LoadBundleAsync();
  // A retry during a running load must not add a load or an event: below, only the cancellation is
  // recorded.
  factory->BundleDownloader()->Retry();  // as an impatient player does
  factory->BundleDownloader()->Cancel();
  // Cancelling through the downloader ends the load with false, whereas a caller's own token
  // leaves its task cancelled.
  EXPECT_FALSE(Wait(load));
  EXPECT_EQ(factory->Failure(), RemoteBundleLoadFailure::DownloadCancelled);
  EXPECT_FALSE(factory->IsDownloadOngoing());
  EXPECT_EQ(TakeEvents(), Names{"cancelled"});
  EXPECT_TRUE(Wait(factory->LoadBundleAsync()));
  EXPECT_EQ(TakeEvents(), Names{"ready"});
}

}  // namespace
}  // namespace assets
