#include "assets/bundles/download_pause.h"
#include "assets/bundles/library_test.h"
#include "backend/http/http_service.h"
#include "backend/http/httplib_server.h"
#include "platform/modules/crash_log.h"

namespace assets {

using AssetBundleLibraryTest = LibraryTest;

TEST_F(AssetBundleLibraryTest, EachBundleComesOnceAndChangedOnesAgain) {
  Publish();
  auto library = Start();
  Wait(library->LoadEssentialRemoteBundles());
  EXPECT_EQ(library->EssentialRemoteBundlesProgress(), 1);
  std::ranges::sort(downloads);  // downloads run in parallel, in any order
  EXPECT_EQ(TakeDownloads(), (Names{"bags", "items"}));
  library->LoadBundlesInBackground();
  EXPECT_TRUE(Until([&] { return library->AllBackgroundDownloadsComplete(); }));
  EXPECT_EQ(TakeDownloads(), (Names{"docks", "road"}));

  const auto running = library;
  library = Start();
  Wait(library->LoadEssentialRemoteBundles());
  library->LoadBundlesInBackground();
  EXPECT_TRUE(library->AllBackgroundDownloadsComplete());
  EXPECT_EQ(TakeDownloads(), Names{});

  Write("docksassetbundle/a", R"({"Docks": {"color": "blue"}})");
  Publish();
  library = Start();
  EXPECT_EQ(library->BundleNumber(), "2");
  library->LoadBundlesInBackground();
  EXPECT_TRUE(Until([&] { return library->AllBackgroundDownloadsComplete(); }));
  EXPECT_EQ(TakeDownloads(), Names{"docks"});
  EXPECT_EQ(std::ranges::count(Cached(), "docksassetbundle.unity3d"), 1);
  EXPECT_TRUE(Load(*running, "lakeassetbundle.unity3d"));  // from the set that it started with
  EXPECT_TRUE(failures.empty());
}

TEST_F(AssetBundleLibraryTest, ALostManifestIsRequestedAgain) {
  std::atomic<int> status = 0, asked = 0, lost = 0;  // the first `lost` requests get `status`
  const backend::HttpService storage("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Get(".*", [&](const httplib::Request& request, httplib::Response& response) {
      response.set_header("x-amz-meta-assetbundle-url", "http://" + request.get_header_value("Host"));
      if (request.method == "GET" && ++asked <= lost) response.status = status;
      response.set_content(R"({"assetBundlesInfo": []})", "application/json");
    });
  });
  const auto library = AssetBundleLibraryFactory::Create(
      core::Make<AsyncLoader>(), {.Content = content,
                                  .BundlesUrl = "http://127.0.0.1:" + std::to_string(storage.Port()),
                                  .Configuration = configuration,
                                  .Network = [this] { return network; }});
  struct Case {
    int status, lost, asked;
  };
  for (const Case& each : {Case{503, 2, 3}, {503, 9, 3}, {404, 9, 1}}) {
    SCOPED_TRACE(each.lost);
    status = each.status;
    lost = each.lost;
    asked = 0;
    const auto loading = RemoteBundleManifestLoader(library).LoadManifestAsync();
    EXPECT_TRUE(Until([&] { return loading.IsEnded(); }));
    EXPECT_EQ(loading.HasSucceeded(), each.lost < each.asked);
    EXPECT_EQ(asked, each.asked);
  }
}

TEST_F(AssetBundleLibraryTest, DamagedBundlesAreTriedAgainAndNeverKept) {
  Publish();
  auto library = Start();
  const std::string whole = *core::ReadFile(Published("docksassetbundle.unity3d"));
  core::ReplaceFile(Published("docksassetbundle.unity3d"), whole.substr(1));
  logging::Capture log;
  const auto docks = library->LoadAssetBundle("docksassetbundle.unity3d", BundleLoadIntent::ByDemand);
  const auto others =
      library->LoadAssetBundles({"roadassetbundle.unity3d", "nobodysassetbundle", "bagsassetbundle.unity3d"},
                                BundleLoadIntent::ByDemand);
  EXPECT_FALSE(Wait(docks));
  EXPECT_EQ(failures, Names(4, "docks: CRC mismatch"));
  const auto loaded = Wait(others);
  EXPECT_TRUE(loaded[0] && !loaded[1] && loaded[2]);
  EXPECT_EQ(Cached(), (Names{"bagsassetbundle.unity3d", "roadassetbundle.unity3d"}));

  core::ReplaceFile(Published("docksassetbundle.unity3d"), whole);
  EXPECT_TRUE(Load(*library, "docksassetbundle.unity3d"));

  // The copy in the player's cache may be damaged, too.
  for (const auto& file :
       std::filesystem::directory_iterator(core::Folders::Data() / "cache/bundles/docksassetbundle.unity3d"))
    core::ReplaceFile(file.path(), "{");
  library = Start();
  TakeDownloads();
  EXPECT_TRUE(Load(*library, "docksassetbundle.unity3d"));
  EXPECT_EQ(TakeDownloads(), Names{"docks"});
}

TEST_F(AssetBundleLibraryTest, NobodyGetsInWithoutTheEssentialBundles) {
  Publish();
  const auto library = Start();
  const std::string whole = *core::ReadFile(Published("itemsassetbundle.unity3d"));
  const logging::Capture log;
  core::ReplaceFile(Published("itemsassetbundle.unity3d"), "{");
  EXPECT_THROW(Wait(library->LoadEssentialRemoteBundles()), AssetBundleNetworkException);
  core::ReplaceFile(Published("itemsassetbundle.unity3d"), whole);
  Wait(library->LoadEssentialRemoteBundles());

  // A running game keeps the bundles that it has loaded.
  AssetBundleCollection newer = Wait(RemoteBundleManifestLoader(library).LoadManifestAsync());
  for (AssetBundleInfo& bundle : newer.assetBundlesInfo) bundle.HashString = "of tomorrow";
  library->SetupRemoteAssetBundleCollection(newer);
  ASSERT_TRUE(library->WillNeedDownload("itemsassetbundle.unity3d"));
  StopBackend();
  Wait(library->LoadEssentialRemoteBundles());
}

TEST_F(AssetBundleLibraryTest, WhatCannotBeStoredIsUsedAllTheSame) {
  Publish();
  const auto library = Start();
  core::ReplaceFile(core::Folders::Data() / "cache/bundles/docksassetbundle.unity3d", "in the way");
  const logging::Capture log;
  EXPECT_TRUE(Load(*library, "docksassetbundle.unity3d"));
  EXPECT_TRUE(Load(*library, "docksassetbundle.unity3d"));
  EXPECT_EQ(downloads, Names{"docks"});
  EXPECT_TRUE(failures.empty());
}

TEST_F(AssetBundleLibraryTest, UrgentDownloadsGoFirstAndFailedOnesLast) {
  Publish();
  settings.BundleDownloadQueueConfiguration = {
      .Enabled = true, .MaxConcurrentDownload = 1, .MaxRetries = 1, .EnableDownloadLogs = true};
  const platform::CrashLog log;
  const auto library = Start();
  core::ReplaceFile(Published("docksassetbundle.unity3d"), "{}");
  Names order;
  const auto downloaded =
      library->AssetBundleDownloaded.Add([&](const auto& d) { order.push_back(NameOf(d)); });
  const auto failed =
      library->AssetBundleDownloadError.Add([&](const auto& d, auto&) { order.push_back(NameOf(d)); });
  const auto load = [&](const std::string& name, bool isUrgent) {
    return library->LoadAssetBundleAsync(name + "assetbundle.unity3d", {}, BundleLoadIntent::ByDemand,
                                         isUrgent);
  };
  library->SetAllowDownloads(false);  // otherwise the first download may end before the others are asked for
  const auto docks = load("docks", false), road = load("road", false), lake = load("lake", false);
  load("bags", true).Forget();
  load("lake", true).Forget();
  library->SetAllowDownloads(true);
  EXPECT_TRUE(Until([&] { return docks.IsEnded() && road.IsEnded(); }));
  EXPECT_EQ(order, (Names{"lake", "bags", "docks", "road", "docks"}));
  EXPECT_THROW(docks.Get(), AssetBundleNetworkException);
  EXPECT_TRUE(lake.Get());

  const std::string line = "[Queue] Bundle lakeassetbundle.unity3d ";
  EXPECT_TRUE(log.Contains(line + "was already in the queue, will prioritize it."));
  EXPECT_FALSE(log.Contains(line + "is loaded."));
  load("lake", false).Forget();
  EXPECT_TRUE(log.Contains(line + "is loaded."));
}

struct Listener : core::Object, IDownloadProgressListener {
  void OnDownloadProgressChanged(const DownloadProgress& progress) override {
    bytes.insert(progress.DownloadedBytes);
  }
  void OnDownloadCompleted() override { end = "completed"; }
  void OnDownloadNotFound() override { end = "not found"; }
  std::set<uint64_t> bytes;
  std::string end;
};

TEST_F(AssetBundleLibraryTest, DownloadsCountUpAndMayBeCancelled) {
  Publish();
  const auto library = Start();
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"downloadSpeed": 2000})");
  const auto load = [&] {
    return library->LoadAssetBundle("lakeassetbundle.unity3d", BundleLoadIntent::ByDemand);
  };
  const auto cancelled = load(), joined = load();
  Listener listener;
  library->SetBundleDownloadProgressListener("lakeassetbundle.unity3d", &listener);
  EXPECT_TRUE(Until([&] { return listener.bytes.size() > 3; }));
  EXPECT_TRUE(library->GetDownloadStats("lakeassetbundle.unity3d").IsDownloading);
  library->CancelAssetBundleDownload("lakeassetbundle.unity3d");
  EXPECT_FALSE(Wait(cancelled) || Wait(joined));
  core::Frame::Step(0.01);
  EXPECT_EQ(listener.end, "not found");

  const auto held = load();
  auto match = std::make_unique<DownloadPause>(library);
  auto rematch = std::make_unique<DownloadPause>(library);
  match.reset();
  library->SetAllowDownloads(true);  // as after a new login during the match
  core::Frame::Step(1);
  EXPECT_FALSE(held.IsEnded());
  rematch.reset();
  library->SetBundleDownloadProgressListener("lakeassetbundle.unity3d", &listener);
  EXPECT_TRUE(Wait(held));
  core::Frame::Step(0.01);
  EXPECT_EQ(listener.end, "completed");
  EXPECT_EQ(downloads, Names{"lake"});
  EXPECT_TRUE(failures.empty());
}

TEST_F(AssetBundleLibraryTest, WithoutTheQueueCancelledDownloadsAreReported) {
  Publish();
  settings.BundleDownloadQueueConfiguration.Enabled = false;
  const auto library = Start();
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"downloadSpeed": 2000})");
  const auto lake = library->LoadAssetBundle("lakeassetbundle.unity3d", BundleLoadIntent::ByDemand);
  EXPECT_TRUE(
      Until([&] { return library->GetDownloadStats("lakeassetbundle.unity3d").BytesDownloaded > 0; }));
  library->CancelAssetBundleDownload("lakeassetbundle.unity3d");
  EXPECT_FALSE(Wait(lake));
  EXPECT_TRUE(Until([&] { return !failures.empty(); }));
  EXPECT_EQ(failures, Names{"lake: Request aborted"});
}

TEST_F(AssetBundleLibraryTest, BackgroundDownloadsNeedWiFiUnlessSomebodyWaits) {
  Publish();
  network = device::Network::Mobile;
  const auto library = Start();
  library->LoadBundlesInBackground();
  core::Frame::Step(2);
  EXPECT_EQ(library->GetDownloadStats("docksassetbundle.unity3d").IsDownloading, false);

  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"downloadSpeed": 40})");
  network = device::Network::WiFi;
  core::Frame::Step(6);
  EXPECT_TRUE(library->GetDownloadStats("docksassetbundle.unity3d").IsDownloading);
  network = device::Network::Mobile;
  core::Frame::Step(6);
  EXPECT_FALSE(library->GetDownloadStats("docksassetbundle.unity3d").IsDownloading);

  network = device::Network::WiFi;
  core::Frame::Step(31);
  core::Frame::Step(1);
  const auto docks = library->LoadAssetBundle("docksassetbundle.unity3d", BundleLoadIntent::ByDemand);
  network = device::Network::Mobile;
  core::Frame::Step(6);
  EXPECT_TRUE(Wait(docks));
}

TEST_F(AssetBundleLibraryTest, NamesWithoutExtensionMeanThePlayersVariant) {
  const auto library = Start(false);
  EXPECT_TRUE(library->BundleViewObjects()->ContainsAsset("Card"));
  // Without a storage, all bundles are built in.
  EXPECT_TRUE(library->GetLoadedAssetBundleWrapper("docksassetbundle.unity3d"));
  library->SetActiveVariants({{"hd", 0}, kPlainVariant});
  const auto docks = library->GetLoadedAssetBundleWrapper("docksassetbundle");
  EXPECT_EQ(docks, library->GetLoadedAssetBundleWrapper("docksassetbundle.unity3d"));
  EXPECT_EQ(library->GetLoadedAssetBundleWrapper("nobodysassetbundle"), nullptr);
  EXPECT_THROW(library->WillNeedLoad("nobodysassetbundle"), BundleNotFoundException);

  docks->Unload();
  EXPECT_TRUE(library->WillNeedLoad("docksassetbundle").NeedsLoad);
  EXPECT_TRUE(Load(*library, "docksassetbundle"));
}

}  // namespace assets
