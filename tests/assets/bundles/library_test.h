/*
 * Gives tests a client library that runs against a real back end and records what it downloads.
 * The constructor prepares settings and bundle files; Start then hands over the settings, creates
 * the library, subscribes to its events and takes it through loading in the order a client needs.
 * Start with storage reads the port of the running back end, so one has to be up by then.
 */
#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "assets/bundles/bundle_manifest_loader.h"
#include "assets/bundles/bundle_server.h"
#include "configuration/runtime_configuration.h"

namespace assets {

using Names = std::vector<std::string>;

// For clients of a back end that publishes bundles.
class LibraryTest : public BundleServerTest {
 protected:
  LibraryTest() {
    settings.BundleDownloadQueueConfiguration = {
        .Enabled = true, .MaxConcurrentDownload = 2, .MaxRetries = 3};
    settings.DeleteBundlesConfiguration.UseNewCacheName =
        settings.DeleteBundlesConfiguration.DeleteOldVersions = true;
    WriteList(R"({"viewsassetbundle": {"builtIn": true},
                  "itemsassetbundle": {"essential": true}, "bagsassetbundle": {"essential": true},
                  "roadassetbundle": {"background": 60}, "docksassetbundle": {"background": 90}})");
    Write("viewsassetbundle/a", R"({"Card": {"type": "Card"}})");
    Write("docksassetbundle/a", R"({"Docks": {"color": "red"}})");
    // This bundle has no entry in the list above, and its 1000 characters make it far larger than
    // the others.
    Write("lakeassetbundle/a", R"({"Lake": {"text": ")" + std::string(1000, 'x') + R"("}})");
  }

  // Returns the library of a freshly started client that has loaded its manifest.
  std::shared_ptr<IAssetBundleLibrary> Start(bool hasStorage = true) {
    // The settings are handed over at each start, so a test changes them before calling Start.
    configuration->UpdateRemoteConfiguration(settings);
    auto library = AssetBundleLibraryFactory::Create(
        core::Make<AsyncLoader>(),
        {.Content = content,
         .BundlesUrl = hasStorage ? StorageUrl() + "/{0}/{1}/assetbundles_url.txt" : "",
         .Configuration = configuration,
         .Network = [this] { return network; }});
    _connections.push_back(library->AssetBundleDownloaded.Add(
        [this](const AssetBundleDownload& download) { downloads.push_back(NameOf(download)); }));
    _connections.push_back(library->AssetBundleDownloadError.Add(
        [this](const AssetBundleDownload& download, const std::exception& error) {
          failures.push_back(NameOf(download) + ": " + error.what());
        }));
    EXPECT_TRUE(Wait(library->LoadEssentials()));
    library->SetupBundleDeletion(settings.DeleteBundlesConfiguration);
    if (hasStorage)
      library->SetupRemoteAssetBundleCollection(
          Wait(RemoteBundleManifestLoader(library).LoadManifestAsync()));
    // Downloads are allowed last, when the essentials are loaded and the remote collection, if
    // there is one, has been set.
    library->SetAllowDownloads(true);
    return library;
  }
  // Shortens "docksassetbundle.unity3d" to "docks". A name without "assetbundle" stays whole,
  // because find then returns npos.
  static std::string NameOf(const AssetBundleDownload& download) {
    return download.Name.substr(0, download.Name.find("assetbundle"));
  }
  static std::shared_ptr<AssetBundleWrapper> Load(IAssetBundleLibrary& library, const std::string& name) {
    return Wait(library.LoadAssetBundle(name, BundleLoadIntent::ByDemand));
  }
  // Empties the list as well, so the next call returns only later downloads.
  Names TakeDownloads() { return std::exchange(downloads, {}); }
  // Lists the name of the folder around each cached file, so a folder with two files appears
  // twice. Sorting is needed because directory iteration has no fixed order. Throws if the cache
  // folder doesn't exist.
  static Names Cached() {
    Names files;
    const auto cache = core::Folders::Data() / "cache/bundles";
    for (const auto& file : std::filesystem::recursive_directory_iterator(cache))
      if (file.is_regular_file()) files.push_back(file.path().parent_path().filename());
    std::ranges::sort(files);
    return files;
  }
  // The file in which the back end stores a published bundle.
  static std::filesystem::path Published(const std::string& name) {
    // The 1 in the hashed path is the number of the set, so this finds files of the first
    // published set only.
    return core::Folders::Data() / "backend/objects-published" /
           (foundation::RequestSigner::HashOf("content/bundles/1/" + name) + ".data");
  }

  configuration::RemoteConfiguration settings;
  std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  // The library reads this through a callback, so a test can change it while the client runs.
  device::Network network = device::Network::WiFi;
  Names downloads, failures;

 private:
  std::vector<core::Connection> _connections;
};

}  // namespace assets
