/*
 * Checks how a remote configuration is downloaded, kept and refreshed, and how the A/B tests in it
 * reach the services. The fixture replaces the static transport, so a request stays pending until
 * the test answers it by hand, and a manual clock decides when a configuration is old. ABTest
 * turns the tests of a configuration into query parameters for later requests, attribution events
 * for analytics and a tracking request for segment experiments. Preferences outlive the objects,
 * so making a second RemoteConfig or ABTest stands for the next start of the game.
 */
#include "platform/configuration/ab_test.h"

#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "foundation/network/secure_networking.h"
#include "foundation/values/stable_hash.h"

namespace platform {
namespace {

using foundation::SecureNetworking;

struct ExperimentsTest : core::EngineTest {
  // Time stands still unless a test moves it. The unit is seconds, from which milliseconds are
  // derived.
  struct Clock final : foundation::IClock {
    int64_t now = 1'000'000;
    int64_t Now() const override { return now; }
    int64_t NowInMilliseconds() const override { return now * 1000; }
    std::string UTCDateTimeNow() const override { return {}; }
  };
  // Initialized before the constructor body replaces the transport, so it holds the real one.
  const decltype(SecureNetworking::Transport) original = SecureNetworking::Transport;
  std::vector<std::pair<http::Request, core::CompletionSource<http::Response>>> requests;
  std::shared_ptr<Identification> identification = std::make_shared<Identification>();
  std::shared_ptr<Clock> clock = std::make_shared<Clock>();
  ApplicationEvents application;
  std::string events;

  ExperimentsTest() {
    SecureNetworking::Transport = [this](http::Request request) {
      // emplace_back returns the new pair, and the caller gets the task of its source. That task
      // stays open until Answer completes it.
      return requests.emplace_back(std::move(request), core::CompletionSource<http::Response>())
          .second.GetTask();
    };
  }
  // The transport is static and its replacement captures this fixture, so leaving it in place
  // would let later tests call into a destroyed object.
  ~ExperimentsTest() override { SecureNetworking::Transport = original; }

  // Identification, application events and clock are shared between the configurations of a test;
  // the device record is new each time.
  std::shared_ptr<RemoteConfig> MakeConfig() {
    return core::Make<RemoteConfig>(RemoteConfigOptions{.Endpoint = "http://config"}, identification,
                                    std::make_shared<DeviceRecord>(), application, clock);
  }
  std::shared_ptr<ABTest> MakeTests(const std::shared_ptr<RemoteConfig>& config) {
    return core::Make<ABTest>(ABTestOptions{.LogEvent =
                                                [this](const std::string& id, const json::Value& parameters) {
                                                  events += id + json::Write(parameters);
                                                }},
                              config);
  }
  void Answer(const std::string& body) {  // answers the last request
    http::Response response;
    response.status = 200;
    response.body = body;
    // The source is copied out of the vector, because completing it may send another request, and
    // the growing vector would invalidate a reference.
    const auto source = requests.back().second;
    source.Complete(response);
    core::Frame::Step(0.1);
  }
  // Lists the parameters whose names start with "abt", in the order they are sent: layout in
  // version 3 gives "abt[layout]3 ".
  static std::string TestsIn(const RemoteConfig& config) {
    std::string text;
    for (const auto& [name, value] : config.GetQueryParameters())
      if (name.starts_with("abt")) text += name + value + " ";
    return text;
  }
};

TEST_F(ExperimentsTest, TheConfigurationComesAgainWhenItMayHaveChanged) {
  const auto config = MakeConfig();
  config->Download();
  config->ForceUpdate();  // the pending answer is outdated
  // This answers the download that ForceUpdate made outdated. Its content is dropped and a second
  // request takes its place, which the next Answer completes.
  Answer(R"({"a":1})");
  EXPECT_TRUE(config->Data().empty());
  ASSERT_EQ(requests.size(), 2u);
  Answer(R"({"a":2})");
  EXPECT_EQ(config->Get("a").Int(), 2);
  // The age must exceed 660 seconds: at 1,000,660 coming to the foreground asks nothing, at
  // 1,000,661 it sends the third request.
  clock->now += 660;
  application.ApplicationEnteredForeground();
  EXPECT_EQ(requests.size(), 2u);
  clock->now += 1;
  application.ApplicationEnteredForeground();
  EXPECT_EQ(requests.size(), 3u);
  EXPECT_EQ(MakeConfig()->Get("a").Int(), 2);  // known at the next start, before any answer
}

TEST_F(ExperimentsTest, PlayersMayStayOutOfNewTests) {
  const auto config = MakeConfig();
  auto tests = MakeTests(config);
  config->UpdateLocalConfig(
      R"({"QelABTests":{"tests":[{"name":"layout","group":"b","version":3,"isSegxpExperiment":true},
          {"name":"quiet","version":1,"state":"noanalytics"},{"name":"old","version":1,"state":"finished"}]},
          "SegXPTracking":{"trackingKey":"segment","trackingValue":"seg-7"}})");
  // One event for three tests: "quiet" asks for no analytics and "old" is finished. The segment
  // "seg-7" is taken from the tracking value of the same document.
  EXPECT_EQ(events, R"(ABTestAttribution{"name":"layout","version":3,"group":"b","segment":"seg-7"})");
  // A test without analytics is still sent as a parameter, a finished one isn't.
  EXPECT_EQ(TestsIn(*config), "abt[layout]3 abt[quiet]1 ");
  ASSERT_EQ(requests.size(), 1u);
  // The tracking request names "layout" alone, the one test marked as a segment experiment.
  EXPECT_EQ(requests[0].first.body, R"({"tracking_id":"seg-7","experiment_slugs":["layout"]})");

  tests->DisableNewTests();
  config->UpdateLocalConfig(
      R"({"QelABTests":{"tests":[{"name":"layout","version":4},{"name":"new","version":2}]}})");
  // Staying out is told by a negative version. "layout" was known before and moves on to 4, "new"
  // was not and becomes -2, and "quiet" stays listed although the second document lacks it.
  EXPECT_EQ(TestsIn(*config), "abt[layout]4 abt[quiet]1 abt[new]-2 ");  // nothing is listed twice
  EXPECT_EQ(requests.size(), 2u);  // the configuration is loaded again with the new tests
  tests->DisableSpecificTest("quiet");
  // A new ABTest over the same configuration reads the refusals back, so "quiet" keeps its -1 and
  // "new" its -2.
  tests = MakeTests(config);
  EXPECT_EQ(TestsIn(*config), "abt[layout]4 abt[quiet]-1 abt[new]-2 ");
}

TEST_F(ExperimentsTest, AGameMayBringItsOwnTestsStoreAndPost) {
  // Stands in for the remote configuration: it supplies the tests and records the parameters it is
  // given.
  struct Source final : IABTestSource {
    ABTestConfig config;
    NameValues told;
    ABTestConfig Get() override { return config; }
    void AddCustomParameters(const NameValues& parameters, bool) override { told = parameters; }
  };
  struct Store final : IABTestStore {
    std::vector<ABTestTest> kept;
    void Save(const std::vector<ABTestTest>& tests) override { kept = tests; }
    std::vector<ABTestTest> Load() override { return kept; }
    void Clear() override { kept.clear(); }
  };
  const auto source = std::make_shared<Source>();
  // The game's own store sits behind ABTestPreferences, which passes saved tests on to it.
  const auto remote = std::make_shared<Store>();
  std::string posted;
  const auto tests = core::Make<ABTest>(
      ABTestOptions{.Source = source,
                    .Store = std::make_shared<ABTestPreferences>(remote),
                    .PostTracking = [&](const std::string&, const std::string& path,
                                        const std::string& body) { posted = path + body; }},
      nullptr);
  // The second test is written by position, as name, group and version. The first has no group,
  // which matters for the hash below.
  source->config = {.tests = {{.name = "b", .version = 2, .isSegxpExperiment = true}, {"a", "x", 1}},
                    .SegXPTracking = {"segment", "seg-7"}};
  source->Update();
  EXPECT_EQ(tests->GetTests().size(), 2u);
  EXPECT_EQ(source->told, (NameValues{{"abt[b]", "2"}, {"abt[a]", "1"}}));
  EXPECT_EQ(posted, R"(/api/v1/experiments/trackings{"tracking_id":"seg-7","experiment_slugs":["b"]})");
  // PostTracking took the tracking request, so nothing reached the transport.
  EXPECT_TRUE(requests.empty());
  EXPECT_EQ(remote->kept.size(), 2u);
  constexpr const char* hash = "Qel.ABTests.DefaultSerializer.LastSavedHash";
  // The hashed text is ordered by name, not by arrival: "a" in version 1 with group "x" gives
  // "a:1=x", then "b" in version 2 without a group gives "b:2=(undef)".
  EXPECT_EQ(core::Preferences::GetInt(hash), foundation::StableHash("a:1=xb:2=(undef)"));
  // Pins the hash function itself. Hashes are kept in the preferences, so a different result for
  // the same text would no longer match what is already saved.
  EXPECT_EQ(foundation::StableHash("abc"), 1099313834);

  core::Preferences::SetText("ABTest.KnowTests", "{");
  const logging::Capture log;
  source->Update();  // unreadable tests are deleted in both stores, and saved anew
  EXPECT_EQ(remote->kept.size(), 2u);
}

TEST_F(ExperimentsTest, TheConfigurationComesFromWhereItsEnvironmentIs) {
  std::string asked;
  // Goes through each value of the enum, so a new environment changes the expected text and has to
  // be decided here.
  for (const auto& member : core::Members<PlatformEnvironment>()) {
    identification->Environment = static_cast<PlatformEnvironment>(member.value);
    const auto config = core::Make<RemoteConfig>(
        RemoteConfigOptions{.HttpClientGet =
                                [&](const SecureNetworking::Request& request) {
                                  asked += request.login + "@" + request.url + request.path + "\n";
                                  http::Response answer;
                                  answer.status = 200;
                                  answer.body = R"({"a":1})";
                                  // The task is already completed when it is returned, so the
                                  // value can be read right after Download without stepping a
                                  // frame.
                                  return core::Task<http::Response>::Completed(answer);
                                }},
        identification, std::make_shared<DeviceRecord>(), application, clock);
    config->Download();
    EXPECT_EQ(config->Get("a").Int(), 1);
  }
  const std::string test = "courtfall@https://config-staging.courtfall.example/config\n",
                    live = "courtfall@https://config.courtfall.example/config\n";
  // In the order of the enum, the third and sixth environments use the live address and the other
  // four the staging one.
  EXPECT_EQ(asked, test + test + live + test + test + live);
  EXPECT_TRUE(requests.empty());
}

}  // namespace
}  // namespace platform
