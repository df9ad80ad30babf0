/*
 * Builds whole platforms through the builder and checks which services start, who gets told of
 * sign-in results, and what remains on disk or in the registry afterwards. The fixture points the
 * "platform" address at a free local port and shares one secret store, one analytics recorder and
 * one list of authentication results among the platforms a test builds. Some tests start a backend
 * service on that port, and the others run with nothing listening there. Answers arrive while
 * frames are stepped, so a test builds, steps until its callback has run, and only then compares.
 * A second platform can be built only after the first is disposed of, released or reset.
 */
#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/platform/platform_services.h"
#include "cluster/brokers.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/until.h"
#include "engine/device/secret_store.h"
#include "platform/accounts/player_profile_manager.h"
#include "platform/api/i_user_report.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/tracking_transparency.h"
#include "platform/configuration/configuration_manager.h"
#include "platform/device/platform_player_consent.h"
#include "platform/http/platform_networking.h"
#include "platform/orvane_platform_builder.h"

namespace platform {
namespace {

// Keeps only the event ids, in the order they were logged, so that names.back() is the latest one.
struct EventNames final : IAnalyticsLogger {
  std::vector<std::string> names;
  void LogEvent(const std::string& eventId, const AnalyticsParameters&, bool) override {
    names.push_back(eventId);
  }
};

struct OrvanePlatformTest : core::EngineTest {
  // Read while the members are initialized, before the constructor's body replaces the address, so
  // the destructor can put the old one back for later tests.
  const core::Environment::Address usual = core::Environment::At("platform");
  std::shared_ptr<device::ISecretStore> secrets;
  std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  // Filled by the handler that Builder() installs, one entry per authentication result. Tests that
  // build twice clear it, or they would take the first platform's result for the second's.
  std::vector<PlatformAuthenticationResult> results;

  // The device folder must exist before the secret store is made in it. A port chosen per test
  // keeps a service of one test from answering another.
  OrvanePlatformTest() {
    std::filesystem::create_directories(core::Folders::Data() / "device");
    secrets = device::MakeSecretStore(core::Folders::Data() / "device");
    core::Environment::Set("platform", {"platform.localhost", cluster::FreePort()});
  }
  ~OrvanePlatformTest() override { core::Environment::Set("platform", usual); }

  // Makes a new builder on each call, but with the fixture's own secrets and analytics, so a
  // second platform sees the first one's stored secrets and adds to the same event list. One
  // attempt per request keeps failures from being retried with growing pauses. The handler
  // captures this, so it may run only while the fixture lives.
  OrvanePlatformBuilder Builder(OrvanePlatformOptions options = {.ProjectId = "courtfall"}) {
    OrvanePlatformBuilder builder(options, secrets);
    builder.WithAnalytics("app", {.CustomAnalytics = analytics})
        .WithConfiguration({.DisableFetchOnInit = true})
        .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
        .WithAuthenticationResultHandler(
            [this](IOrvanePlatform&, const auto& result) { results.push_back(result); });
    return builder;
  }
  // Leaves automatic authentication off, so these platforms don't try to sign in and no backend is
  // needed.
  std::shared_ptr<IOrvanePlatform> BuildAgeAssurance() {
    return Builder()
        .WithAgeAssurance()
        .WithAccountManagerOptions({.DisableAutomaticAuthentication = true})
        .Build();
  }
  // Unlike BuildAgeAssurance(), this leaves automatic authentication on: a result, good or bad,
  // reaches results once frames are stepped.
  std::shared_ptr<IOrvanePlatform> BuildMain() {
    return Builder()
        .WithAgeAssurance()
        .WithSingular()
        .WithUserReport()
        .WithNotificationCenter({})
        .WithTelemetry({.SamplingRate = 0.05})
        .Build();
  }
  // Call this straight after a build, because it reads the newest event and expects it to be the
  // one for initialization. The event is recorded as its name, a space and a JSON object, so the
  // text from the first brace on can be parsed.
  std::string EnabledServices() const {
    const std::string& event = analytics->Events.back();
    EXPECT_TRUE(event.starts_with("PlatformSDKInitialized ")) << event;
    return json::Parse(event.substr(event.find('{')))["enabled_services"].Text();
  }
  // Steps frames of 0.1 until the condition holds. A failed ASSERT_TRUE leaves only this helper,
  // so the calling test goes on to its next line.
  void RunUntil(const std::function<bool()>& reached) {
    ASSERT_TRUE(core::testing::Until(reached, [] { core::Frame::Step(0.1); }));
  }
};

TEST_F(OrvanePlatformTest, OnlyOneAtATime) {
  auto first = BuildAgeAssurance();
  EXPECT_EQ(
      EnabledServices(),
      "AccountManager;CloudSave;DeviceInfo;Identification;Logging;Networking;PlayerConsent;PlayerProfile;"
      "Telemetry;TrackingTransparency;Analytics;AgeAssurance;Configuration");
  // The second build has to throw while the first platform is still registered. FAIL() reports the
  // case in which it doesn't.
  try {
    BuildMain();
    FAIL() << "a second platform";
  } catch (const core::InvalidOperation& error) {
    EXPECT_NE(std::string(error.what()).find("can only be initialized once"), std::string::npos);
  }
  // Disposing is enough to make room, even though the variable still holds the object.
  first->Dispose();
  const auto main = BuildMain();
  EXPECT_EQ(
      EnabledServices(),
      "AccountManager;CloudSave;DeviceInfo;Identification;Logging;Networking;PlayerConsent;PlayerProfile;"
      "Telemetry;TrackingTransparency;Analytics;Singular;Notifications;UserReport;AgeAssurance;"
      "Configuration");
  // Releasing the old platform this late must not unregister the newer one.
  first = nullptr;  // another platform has been registered since
  EXPECT_TRUE(OrvanePlatformBuilder::IsAlreadyBuilt());
  // The reset clears the registration although main still holds its platform.
  OrvanePlatform::ResetState();
  EXPECT_FALSE(OrvanePlatformBuilder::IsAlreadyBuilt());
}

TEST_F(OrvanePlatformTest, AFailedBuildLeavesNothingBehind) {
  // The options are checked as soon as the builder is made: these two lines throw without any call
  // of Build().
  EXPECT_THROW(Builder({.ProjectId = ""}), core::Argument);
  EXPECT_THROW(Builder({.ProjectId = "courtfall", .Environment = PlatformEnvironment(6)}), core::Argument);
  EXPECT_THROW(Builder().WithPlayer("Maya").Build(), core::Argument);
  // A tag named "platform" clashes with one that the telemetry already has, and a duplicate is an
  // error, not a replacement.
  EXPECT_THROW(Builder().WithTelemetry({.AdditionalGlobalTags = {{"platform", "mine"}}}).Build(),
               core::DuplicateKey);
  EXPECT_FALSE(OrvanePlatformBuilder::IsAlreadyBuilt());
  const std::string id = "0f8fad5b-d9cb-469f-a165-70867728950e";
  // A build that succeeds after four failures shows that none of them kept the single place
  // occupied. A UUID is accepted as the player's id where "Maya" was not.
  EXPECT_EQ(Builder().WithPlayer(id).Build()->Identification->Player.AccountId, id);
}

// Starts twice on the same device folder and the same backend, then searches the files under the
// data folder for the token in plain text.
TEST_F(OrvanePlatformTest, AuthenticatesAndKeepsTheTokenOutOfAllFiles) {
  const uint16_t port = core::Environment::At("platform").port;
  const backend::Controls controls(core::Folders::Data() / "controls.json");
  const backend::Clock clock(controls);
  // Listens on the port that the fixture put into the environment, which is how the platform finds
  // it.
  const backend::HttpService service("127.0.0.1", port, [&](httplib::Server& server) {
    backend::AddPlatformServices(server, core::Folders::Data() / "backend", {}, controls, clock);
  });
  std::string token, id;
  for (int start = 0; start < 2; ++start) {  // the first start creates the account, the second logs in
    // A new store on the same folder makes the second start depend on what the first one wrote to
    // disk, not on values still in memory.
    secrets = device::MakeSecretStore(core::Folders::Data() / "device");
    // Without this the second pass would stop waiting at once, satisfied by the first pass's
    // result.
    results.clear();
    // Lives for one pass only, and its release allows the next pass to build again.
    const auto platform = BuildMain();
    RunUntil([&] { return !results.empty(); });
    // A result carries either a player or an error, so the error is read for the message only when
    // the player is missing.
    ASSERT_TRUE(results[0].Player) << results[0].Error->Message;
    EXPECT_TRUE(platform->Account->IsAuthenticated());
    const PlatformPlayer& player = platform->Identification->Player;
    // Copies both values on the first start. The comparison below is therefore trivial in that
    // pass and proves something only in the second, when the same account and token must come
    // back.
    if (start == 0) std::tie(token, id) = std::tie(player.AuthenticationToken, player.AccountId);
    EXPECT_EQ(std::tie(player.AuthenticationToken, player.AccountId), std::tie(token, id));
  }
  // An empty token would be found at position 0 of every file, so stop here with a clearer
  // failure.
  ASSERT_FALSE(token.empty());
  // Preferences still in memory have to reach their file before the search, or a token among them
  // would be missed.
  core::Preferences::Flush();
  int files = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(core::Folders::Data())) {
    if (!file.is_regular_file()) continue;
    ++files;
    EXPECT_EQ(core::ReadFile(file.path())->find(token), std::string::npos) << file.path();
  }
  // Guards against a search that passes because there was hardly anything to search.
  EXPECT_GT(files, 3);
}

TEST_F(OrvanePlatformTest, PlayersShowOthersTheirProfile) {
  const backend::Controls controls(core::Folders::Data() / "controls.json");
  const backend::Clock clock(controls);
  const backend::HttpService service(
      "127.0.0.1", core::Environment::At("platform").port, [&](httplib::Server& server) {
        backend::AddPlatformServices(server, core::Folders::Data() / "backend", {}, controls, clock);
      });
  auto platform = BuildMain();
  RunUntil([&] { return !results.empty(); });
  const std::string id = platform->Identification->Player.AccountId;
  // One slot for answers and errors alike. An empty string means that nothing has arrived yet.
  std::string heard;
  const auto hear = [&](const PlayerProfile& profile) { heard = profile.Name + " " + profile.AccountID; };
  const auto fail = [&](const auto& error) { heard = error.ErrorMessage; };
  const auto wait = [&] {  // doesn't wait if the answer came at once
    RunUntil([&] { return !heard.empty(); });
    // Takes the answer and empties the slot, so the next wait() can't return an old one.
    return std::exchange(heard, {});
  };
  platform->PlayerProfileManager->FetchPlayerProfile(hear, fail);
  // Nothing has been published for this new account, so the fetch ends in the error callback.
  EXPECT_EQ(wait(), "Player Profile not found");
  platform->PlayerProfileManager->PublishPlayerProfile({.Name = "Maya"}, hear, fail);
  // Checked before waiting: the player's own profile is readable without the backend's
  // confirmation.
  EXPECT_EQ(platform->PlayerProfileManager->PlayerProfile()->Name, "Maya");
  EXPECT_EQ(wait(), "Maya " + id);

  // Needed because BuildMain() runs before the assignment lets go of the old platform, and two
  // can't be registered together.
  platform->Dispose();
  platform = BuildMain();
  EXPECT_EQ(platform->PlayerProfileManager->PlayerProfile()->Name, "Maya");  // known before any answer
  // Drops the first platform's result, so that the wait below is for the second platform's
  // sign-in.
  results.clear();
  RunUntil([&] { return !results.empty(); });
  // The second id belongs to nobody here. It is left out of the answer instead of failing the
  // request, which gives one profile and the text "1Maya".
  platform->PlayerProfileManager->FetchPublicPlayerProfiles(
      {id, "7c9e6679-7425-40de-944b-e07fc1f90ae7"},
      [&](const auto& profiles) { heard = std::to_string(profiles.size()) + profiles.at(id).Name; }, fail);
  EXPECT_EQ(wait(), "1Maya");
  // A document that doesn't exist is reported as an error whose message ends in the HTTP status.
  platform->CloudSave->FetchDocument<json::Value>("none", nullptr,
                                                  [&](const auto& error) { heard = error.ErrorMessage; });
  EXPECT_TRUE(wait().ends_with("(404)")) << heard;
}

// With loggers but no CustomAnalytics the platform still logs events, and passes them to those
// loggers.
TEST_F(OrvanePlatformTest, BringsItsOwnAnalyticsToGamesWithoutAny) {
  const auto listener = std::make_shared<EventNames>();
  OrvanePlatformBuilder builder({.ProjectId = "courtfall"}, secrets);
  builder.WithAnalytics("", {.Loggers = {listener}}).WithAudience({});
  auto platform = builder.Build();
  EXPECT_EQ(listener->names.back(), "PlatformSDKInitialized");
  EXPECT_FALSE(platform->Audiences);  // needs the live operations' token
  platform->Dispose();
  // The same builder can build again after Dispose() and keeps its earlier settings:
  // WithAudience() isn't repeated, yet audiences now appear.
  platform = builder.WithLiveOps({.ApiToken = "token"}).Build();
  EXPECT_TRUE(platform->Audiences);
}

TEST_F(OrvanePlatformTest, WorksWithoutAnalyticsAndTellsLateHandlers) {
  OrvanePlatformBuilder builder({.ProjectId = "courtfall"}, secrets);
  builder.WithSingular().WithNotificationCenter({}).WithNetworkingOptions(
      {.ExponentialBackoffMaxAttempts = 1});
  const auto platform = builder.Build();
  EXPECT_TRUE(platform->Singular);
  EXPECT_FALSE(platform->NotificationCenter);  // it needs analytics, which this platform lacks
  bool isTold = false;
  // Added to the builder after Build(), and still told of the result. Nothing listens on the port,
  // so the handler accepts any outcome, not just a success.
  builder.WithAuthenticationResultHandler([&](IOrvanePlatform&, const auto&) { isTold = true; });
  RunUntil([&] { return isTold; });
}

TEST_F(OrvanePlatformTest, TheDeviceSaysWhatAdvertisersMayKnow) {
  // The text of the device's accounts file, with the tracking status and advertising id that must
  // follow from it.
  struct Case {
    const char* accounts;
    TrackingTransparencyStatus status;
    std::string id;
  };
  // Tracking is granted only in the case with an explicit consent. The limited case is denied but
  // still shows its id "a-1", and a device without an advertising entry gives an id of zeros.
  const std::vector<Case> cases = {
      {R"({"advertising":{"id":"a-1"},"consent":"Granted"})", TrackingTransparencyStatus::Granted, "a-1"},
      {R"({"advertising":{"id":"a-1","limited":true}})", TrackingTransparencyStatus::Denied, "a-1"},
      {"{}", TrackingTransparencyStatus::Denied, "00000000-0000-0000-0000-000000000000"}};
  for (const auto& [accounts, status, id] : cases) {
    // Written before the build, so that each platform starts with its own case's file.
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json", accounts);
    const auto platform = BuildAgeAssurance();
    // Stays empty until the callback runs, which tells "no answer yet" from an answer of any
    // status.
    std::optional<TrackingTransparencyStatus> told;
    platform->TrackingTransparency->OnStatusResolved([&](auto resolved) { told = resolved; });
    RunUntil([&] { return told.has_value(); });
    EXPECT_EQ(told, status);
    EXPECT_EQ(platform->Identification->AdId(), id);
    // Consent to data collection is separate from tracking: it is granted in all three cases, even
    // where tracking is denied.
    EXPECT_EQ(platform->PlayerConsent->ConsentStatus(), DataCollectionConsentStatus::Granted);
    platform->Dispose();
  }
}

TEST_F(OrvanePlatformTest, NativeLibrariesHearOfTheHeaders) {
  struct Library final : IPlatformNetworkingBinding {
    std::vector<std::string> heard;
    void SetPlatformHeadersFromJSON(const std::string& headers) override { heard.push_back(headers); }
  };
  const auto library = std::make_shared<Library>();
  const auto platform = Builder().WithNetworkingBinding(library).Build();
  // The binding must have been called exactly once by the time Build() returns. This is an
  // assertion because the next line reads the first entry.
  ASSERT_EQ(library->heard.size(), 1u);
  EXPECT_EQ(json::Parse(library->heard[0])["Orvane-Platform-Player-Id"],
            platform->Identification->Player.AccountId);
}

// No service is started, so nothing answers on the fixture's port and each request has to end with
// a failure of its own.
TEST_F(OrvanePlatformTest, RequestsWithoutAnyHostFailInsteadOfHanging) {
  const auto platform = BuildMain();
  std::optional<int32_t> saved;
  platform->PlayerProfileManager->PublishPlayerProfile({.Name = "Maya"}, nullptr,
                                                       [&](const auto& error) { saved = error.ErrorCode; });
  // No frame has been stepped yet: publishing without a signed-in player is refused within the
  // call itself.
  EXPECT_EQ(saved, 400);  // not authenticated
  // A refused profile isn't kept locally either, unlike one published after signing in.
  EXPECT_FALSE(platform->PlayerProfileManager->PlayerProfile());
  const auto report =
      platform->UserReport->SendPlayerReport({ReportReason::Cheating}, "", "someone", "Ann", "");
  const auto scopes = platform->Configuration->FetchScopes({"client-config"});
  // Waits for the report, the scopes and the sign-in together, since Get() is used only on
  // requests that have ended.
  RunUntil([&] { return report.IsEnded() && scopes.IsEnded() && !results.empty(); });
  EXPECT_FALSE(report.Get().IsSuccessful());
  EXPECT_FALSE(scopes.Get().IsSuccessful());
  EXPECT_TRUE(results[0].Error);
}

}  // namespace
}  // namespace platform
