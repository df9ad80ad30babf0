/*
 * Checks RulesApi against a real local HTTP service whose rules file changes between requests, and
 * against a callback that counts requests and answers 500. GetRules starts a request, OnRules
 * delivers what could be read, and stepping frames drives the retries.
 */
#include "platform/rules/rules_api.h"

#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/until.h"

namespace platform {
namespace {

struct RulesApiTest : core::EngineTest {};

TEST_F(RulesApiTest, GamesGetTheRulesThatOperatorsWroteLastWithoutAMistake) {
  const std::filesystem::path data = core::Folders::Data(), file = data / "liveops" / "rules.json";
  const backend::Controls controls{data / "controls.json"};
  const backend::Clock clock{controls};
  // Port 0 lets the system choose a free port.
  const backend::HttpService service{"127.0.0.1", 0, [&](httplib::Server& server) {
                                       backend::AddPlatformServices(server, data, data, controls, clock);
                                     }};
  std::filesystem::create_directories(file.parent_path());

  RulesApi api(RulesApi::ServiceOfGame("http://127.0.0.1:" + std::to_string(service.Port()), "token",
                                       "com.game", "me"));
  std::string trigger;
  const core::Connection onRules =
      api.OnRules.Add([&](const ApiConfig& rules) { trigger = rules.triggers.at(0).event_name; });
  // The second document breaks off, yet WonMatch must arrive again: a broken file does not replace
  // the last readable rules. Clearing `trigger` keeps the first result from passing for the
  // second.
  for (const char* written : {R"({"triggers":[{"event_name":"WonMatch"}]})", R"({"triggers":[{"event_na)"}) {
    core::ReplaceFile(file, written);
    trigger.clear();
    api.GetRules();
    EXPECT_TRUE(core::testing::Until([&] { return trigger == "WonMatch"; }, [] { core::Frame::Step(0.1f); }));
  }
}

TEST_F(RulesApiTest, NothingIsAskedDuringAPause) {
  int requests = 0;
  const auto api = core::Make<RulesApi>([&] {
    ++requests;
    return core::Task<http::Response>::Completed({.status = 500});
  });
  const logging::Capture log;
  api->GetRules();
  core::Frame::Step(0.1, 100);  // the next attempt would be at 15 seconds
  EXPECT_EQ(requests, 4);
  // Ten paused seconds bring no request, and the 1.2 seconds after Resume bring exactly one: 4 to
  // 5, then 5 to 6.
  for (int pause = 0; pause < 2; ++pause) {
    api->Pause();
    core::Frame::Step(0.1, 100);
    EXPECT_EQ(requests, 4 + pause);
    api->Resume();
    core::Frame::Step(0.1, 12);
    EXPECT_EQ(requests, 5 + pause);
  }
  api->Pause();
}

}  // namespace
}  // namespace platform
