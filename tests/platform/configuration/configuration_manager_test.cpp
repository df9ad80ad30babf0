/*
 * Checks where ConfigurationManager finds the scopes it is asked for: the remote service, the copy
 * kept in the secret store, or the files shipped with the game. A plain fetch moves on to another
 * source when one fails, and reports the reasons together if none can answer; a fetch that names a
 * source stays with it. The fixture's fields are the inputs: tests change the recorded answer, the
 * options, the cache or the network, then make a manager and look at the scopes, the requests sent
 * and the telemetry. The last test covers how a refusal by the service is put into words.
 */
#include "platform/configuration/configuration_manager.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/device/secret_store.h"
#include "platform/api/recording_networking.h"
#include "platform/api/recording_telemetry.h"
#include "platform/configuration/configuration_api_exception.h"

namespace platform {
namespace {

// Options and cache are handed over when a manager is made, so they are set before MakeManager.
// The network is asked through a function that reads the field at the time of the call.
struct ConfigurationManagerTest : core::EngineTest {
  std::shared_ptr<RecordingNetworking> networking = std::make_shared<RecordingNetworking>();
  std::shared_ptr<Identification> identification = std::make_shared<Identification>();
  std::shared_ptr<device::ISecretStore> cache = device::MakeSecretStore(core::Folders::Data());
  std::shared_ptr<PlatformThreading> threading = std::make_shared<PlatformThreading>();
  RecordingTelemetry telemetry;

  ConfigurationOptions options;
  device::Network network = device::Network::WiFi;

  std::shared_ptr<ConfigurationManager> MakeManager() {
    const ConfigurationManager::Services services{
        networking, identification, std::make_shared<DeviceRecord>(), nullptr, nullptr,
        threading,  cache,          [this] { return network; }};
    return core::Make<ConfigurationManager>(options, services, telemetry, MakeNullPlatformLogger());
  }
  // Steps at most 100 frames, so a task that hangs can't run the loop forever. The reference comes
  // from the task, so callers with a temporary task copy the result or use it in the same
  // expression.
  template <class T>
  static const T& Wait(const core::Task<T>& task) {
    for (int i = 0; i < 100 && !task.IsEnded(); ++i) core::Frame::Step(0.1);
    return task.Get();
  }

  // Returns "scope=content from Source", or the error.
  std::string Fetch(const std::vector<std::string>& names) {
    std::string text;
    // A new manager for each fetch, so that nothing remembered in memory can answer in place of
    // the sources under test.
    const auto manager = MakeManager();
    const auto fetch = manager->FetchScopes(names);
    for (int i = 0; i < 100 && !fetch.IsEnded(); ++i) core::Frame::Step(0.1);
    // Keeps a fetch that ran out of frames apart from one that ended with an error.
    if (!fetch.IsEnded()) return "no answer";
    if (!fetch.Get().IsSuccessful()) return fetch.Get().Exception()->what();
    const Scopes& scopes = fetch.Get().Value();
    for (const std::string& name : scopes.ScopesFound()) {
      const ConfigScope& scope = *scopes.GetConfigScope(name);
      text +=
          name + "=" + json::Write(scope.RawScope) + " from " + std::string(core::Name(scope.ConfigSource));
    }
    return text;
  }
};

TEST_F(ConfigurationManagerTest, AGamesFiltersReplaceThePlatforms) {
  const NameValues filters{{"region", "BR"}, {"league", "gold"}, {"region", "PT"}};
  Wait(MakeManager()->FetchScopes({"client-config"}, {.AppFilters = filters}));
  std::vector<std::string> sent;
  for (const auto& [name, value] : networking->Requests[0].QueryParameters)
    if (name == "region" || name == "league") sent.push_back(name + " " + value);
  // Values with the same name are joined into one parameter in the order given: "BR" and "PT"
  // become "BR,PT".
  EXPECT_EQ(sent, (std::vector<std::string>{"region BR,PT", "league gold"}));
}

TEST_F(ConfigurationManagerTest, TheLastAnswerServesWhenTheServiceIsAway) {
  identification->GameVersion = "1.0";
  networking->Answer.RawData = R"({"configurations":{"client-config":{"speed":3}}})";
  EXPECT_EQ(Fetch({"client-config"}), R"(client-config={"speed":3} from Remote)");
  EXPECT_EQ(networking->Requests[0].QueryParameters.back(),
            (std::pair<std::string, std::string>("configurationScopes", "client-config")));
  while (!std::filesystem::exists(core::Folders::Data() / "secrets.json")) std::this_thread::yield();

  // The loop above has waited for the secrets file, because the answer is returned without waiting
  // for its copy to be stored. From here on the service gives no data.
  networking->Answer = {.Error = NetworkResponseError{"refused"}};
  EXPECT_EQ(Fetch({"client-config"}), R"(client-config={"speed":3} from DiskCache)");
  // "other" was not fetched before, so the cache has no copy either. The error holds one line for
  // each source tried, in the order they were tried.
  EXPECT_EQ(Fetch({"other"}),
            "[InternetNotReachable:'Request failed. Exception: No RawData available, probably internet isn't "
            "reachable: refused']\n"
            "[FileNotFound:'File not found. FileName:other']");

  const auto file = core::Folders::Data() / "secrets.json";
  // The intact text is kept so that it can be put back for the version check.
  const std::string whole = *core::ReadFile(file);
  json::Value damaged = json::Object();
  const json::Value stored = json::Parse(whole);
  // The names stay and the values are spoilt, so the entry is found but can't be read. That must
  // be told apart from a missing one.
  for (const auto& [name, secret] : stored.Members()) damaged.Set(name, "00");
  core::ReplaceFile(file, json::Write(damaged));
  // The store is made again after each change to the file, so that nothing the earlier one holds
  // in memory is used.
  cache = device::MakeSecretStore(core::Folders::Data());
  EXPECT_NE(Fetch({"client-config"}).find("DeserializationFailedOnDiskCache"), std::string::npos);
  // With the damage undone, the version is the one remaining reason to refuse the cached copy.
  core::ReplaceFile(file, whole);
  cache = device::MakeSecretStore(core::Folders::Data());

  identification->GameVersion = "1.1";  // data for the old version may not fit
  EXPECT_NE(Fetch({"client-config"}).find("GameVersionDoesNotMatch"), std::string::npos);
}

TEST_F(ConfigurationManagerTest, WithoutANetworkNobodyIsAsked) {
  // No folder of shipped scopes is set yet, so this source has no provider. Since it was named
  // explicitly, the other sources are not tried, and no telemetry is written.
  const auto shipped = Wait(MakeManager()->FetchScopes({"client-config"}, ConfigSource::UnityJsonFiles));
  EXPECT_STREQ(shipped.Exception()->what(), "[ProviderNotFound:'Provider UnityJsonFiles not found']");
  EXPECT_TRUE(telemetry.Entries.empty());
  options.ShippedScopes = core::Folders::Data() / "shipped";
  std::filesystem::create_directories(options.ShippedScopes);
  // The file is named after the scope it holds.
  core::ReplaceFile(options.ShippedScopes / "client-config.json", R"({"speed":1})");
  network = device::Network::None;
  EXPECT_EQ(Fetch({"client-config"}), R"(client-config={"speed":1} from UnityJsonFiles)");
  EXPECT_TRUE(networking->Requests.empty());
  // Counts the entries that agree in full name, the value 1 and the complete set of tags.
  const auto count = [&](const std::string& name, const Tags& tags) {
    return std::ranges::count(
        telemetry.Entries,
        RecordingTelemetry::Entry{"orvane.platform.sdk.configuration.manager." + name, 1, tags});
  };
  // An answer from a fallback is not counted as a success: it gives one error, one fallback tagged
  // with the source that helped, and one failure for the remote source.
  EXPECT_EQ(count("success", {}), 0);
  EXPECT_EQ(count("error", {}), 1);
  EXPECT_EQ(count("fallback", {{"provider", "UnityJsonFiles"}}), 1);
  EXPECT_EQ(
      count("failure",
            {{"error_type", "InternetNotReachable"}, {"scope", "UnspecifiedScope"}, {"provider", "Remote"}}),
      1);
}

TEST_F(ConfigurationManagerTest, TypedReadsKnowWhatTheServiceSaid) {
  // One manager serves the whole test, because Get reads what the last successful fetch left in
  // it.
  const auto manager = MakeManager();
  using Speeds = std::map<std::string, int>;
  const Speeds usual{{"speed", 1}};
  // Before the first fetch, Get returns the value passed in. It does the same below when the
  // document doesn't fit the type asked for.
  EXPECT_EQ(manager->Get(usual), usual);
  networking->Answer.RawData = R"({"configurations":{"client-config":{"speed":3}}})";
  EXPECT_EQ(Wait(manager->FetchFromRemote<Speeds>()).Value().at("speed"), 3);
  EXPECT_EQ(manager->Get(usual).at("speed"), 3);
  EXPECT_EQ(manager->Get(std::vector<int>{7}), std::vector<int>{7});  // the document isn't a list
  networking->Answer = {.Error = NetworkResponseError{"refused"}};
  EXPECT_FALSE(Wait(manager->FetchFromRemote<Speeds>()).IsSuccessful());
  // A failed fetch leaves the earlier document in place, so the speed is still 3 and not the usual
  // 1.
  EXPECT_EQ(manager->Get(usual).at("speed"), 3);
}

TEST_F(ConfigurationManagerTest, ACleanedCacheForgetsOnlyThisPlayersScopes) {
  identification->Player.AccountId = "ana";
  const auto manager = MakeManager();
  // Writes the entries directly under the cache's own names, made of the lowercase environment,
  // the account id and the scope. The names must match those of the manager, or the first fetch
  // below finds nothing.
  for (const std::string player : {"ana", "eve"})
    cache->Set("configuration " + std::string(ToLowercaseString(identification->Environment)) + " " + player +
                   " client-config",
               R"({"rawScope":{"speed":3},"version":""})");
  EXPECT_TRUE(Wait(manager->FetchScopes({"client-config"}, ConfigSource::DiskCache)).IsSuccessful());
  const auto cleaned = manager->CleanDiskCache();
  // Cleaning ends through work posted from elsewhere, so each turn gives it up to a millisecond of
  // real time; frames alone could pass before it is done.
  while (!cleaned.IsEnded()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.1);
  }
  EXPECT_FALSE(Wait(manager->FetchScopes({"client-config"}, ConfigSource::DiskCache)).IsSuccessful());
  // The same manager picks up the changed account on its next fetch, and Eve's entry has survived
  // the cleaning of Ana's.
  identification->Player.AccountId = "eve";
  EXPECT_TRUE(Wait(manager->FetchScopes({"client-config"}, ConfigSource::DiskCache)).IsSuccessful());
}

TEST_F(ConfigurationManagerTest, RefusalsTellTheServicesOwnWords) {
  NetworkResponse response{.RawData = R"({"code":5,"message":"no project","details":[{"@type":"other"},
                     {"@type":"type.googleapis.com/google.rpc.BadRequest",
                      "fieldViolations":[{"field":"project","description":"unknown"}]}]})",
                           .Error = NetworkResponseError{"404"}};
  // Code 5 is shown with its name, NotFound. A detail of a known type lists its field violations
  // as "project = unknown", and one of another type is named with a note that nothing is known
  // about it.
  EXPECT_EQ(ConfigurationApiException::FromPlatformNetworkResponse(response).ToString(),
            "ConfigurationApiException: no project. Code=NotFound (5)\nDetails:\n\nother:\nNo info for type "
            "other\n\ntype.googleapis.com/google.rpc.BadRequest:\nField violations:\nproject = unknown\n");
  // A body that isn't JSON has no code to read, so the error falls back to Unknown (2), keeps the
  // parse failure as its cause and ends with the network's own description, 404.
  response.RawData = "<html>";
  const std::string text = ConfigurationApiException::FromPlatformNetworkResponse(response).ToString();
  EXPECT_TRUE(
      text.starts_with("ConfigurationApiException: Failed to parse Configuration error response. "
                       "Code=Unknown (2)\nCaused by "));
  EXPECT_TRUE(text.ends_with("Owner = ConfigurationManager\nDescription = 404\n"));
}

}  // namespace
}  // namespace platform
