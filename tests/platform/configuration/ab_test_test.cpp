#include "platform/configuration/ab_test.h"

#include "engine/core/engine_test.h"
#include "foundation/network/secure_networking.h"

namespace platform {
namespace {

using foundation::SecureNetworking;

struct ExperimentsTest : core::EngineTest {
  struct Clock final : foundation::IClock {
    int64_t now = 1'000'000;
    int64_t Now() const override { return now; }
    int64_t NowInMilliseconds() const override { return now * 1000; }
    std::string UTCDateTimeNow() const override { return {}; }
  };
  const decltype(SecureNetworking::Transport) original = SecureNetworking::Transport;
  std::vector<std::pair<http::Request, core::CompletionSource<http::Response>>> requests;
  std::shared_ptr<Identification> identification = std::make_shared<Identification>();
  std::shared_ptr<Clock> clock = std::make_shared<Clock>();
  ApplicationEvents application;
  std::string events;

  ExperimentsTest() {
    SecureNetworking::Transport = [this](http::Request request) {
      return requests.emplace_back(std::move(request), core::CompletionSource<http::Response>())
          .second.GetTask();
    };
  }
  ~ExperimentsTest() override { SecureNetworking::Transport = original; }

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
  void Answer(const std::string& body) {  // to the last request
    http::Response response;
    response.status = 200;
    response.body = body;
    const auto source = requests.back().second;
    source.Complete(response);
    core::Frame::Step(0.1);
  }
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
  config->ForceUpdate();  // the answer under way is of before
  Answer(R"({"a":1})");
  EXPECT_TRUE(config->Data().empty());
  ASSERT_EQ(requests.size(), 2u);
  Answer(R"({"a":2})");
  EXPECT_EQ(config->Get("a").Int(), 2);
  clock->now += 660;
  application.ApplicationEnteredForeground();
  EXPECT_EQ(requests.size(), 2u);
  clock->now += 1;
  application.ApplicationEnteredForeground();
  EXPECT_EQ(requests.size(), 3u);
  EXPECT_EQ(MakeConfig()->Get("a").Int(), 2);  // at the next start, before any answer
}

TEST_F(ExperimentsTest, PlayersMayStayOutOfNewTests) {
  const auto config = MakeConfig();
  auto tests = MakeTests(config);
  config->UpdateLocalConfig(
      R"({"QelABTests":{"tests":[{"name":"layout","group":"b","version":3,"isSegxpExperiment":true},
          {"name":"quiet","version":1,"state":"noanalytics"},{"name":"old","version":1,"state":"finished"}]},
          "SegXPTracking":{"trackingKey":"segment","trackingValue":"seg-7"}})");
  EXPECT_EQ(events, R"(ABTestAttribution{"name":"layout","version":3,"group":"b","segment":"seg-7"})");
  EXPECT_EQ(TestsIn(*config), "abt[layout]3 abt[quiet]1 ");
  ASSERT_EQ(requests.size(), 1u);
  EXPECT_EQ(requests[0].first.body, R"({"tracking_id":"seg-7","experiment_slugs":["layout"]})");

  tests->DisableNewTests();
  config->UpdateLocalConfig(
      R"({"QelABTests":{"tests":[{"name":"layout","version":4},{"name":"new","version":2}]}})");
  EXPECT_EQ(TestsIn(*config), "abt[layout]4 abt[quiet]1 abt[new]-2 ");  // nothing twice
  EXPECT_EQ(requests.size(), 2u);                                       // the configuration learns it now
  tests->DisableSpecificTest("quiet");
  tests = MakeTests(config);
  EXPECT_EQ(TestsIn(*config), "abt[layout]4 abt[quiet]-1 abt[new]-2 ");
}

}  // namespace
}  // namespace platform
