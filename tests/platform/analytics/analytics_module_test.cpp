/*
 * Checks that AnalyticsModule turns events into text for its listeners, survives listeners that
 * misbehave, and remembers its installation between starts. Listener writes down an event as its
 * id and its parameters in JSON, then runs an optional hook, which lets a test act in the middle
 * of a delivery. The last test works through files and preferences instead: what one module
 * stores, the next one must find.
 */
#include "platform/analytics/analytics_module.h"

#include "analytics/catalog/login_screen_sign_in_clicked.h"
#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/log.h"

namespace platform {
namespace {

struct Listener final : IAnalyticsLogger {
  std::vector<std::string> events;
  std::function<void()> then;
  void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) override {
    events.push_back(eventId + " " + json::Write(json::From(parameters)));
    if (then) then();
  }
};

struct AnalyticsModuleTest : core::EngineTest {
  const std::shared_ptr<Listener> listener = std::make_shared<Listener>();
};

TEST_F(AnalyticsModuleTest, ListenersGetEveryKindOfEventAsText) {
  const auto module = core::Make<AnalyticsModule>();
  module->AddLogger(listener);
  module->SendEvent("Bare");
  // Values become text on the way: true turns into True and 2.0 into 2; null is left out, while
  // empty text stays.
  module->LogEvent("Kinds", json::Object({{"yes", true}, {"none", nullptr}, {"real", 2.0}, {"empty", ""}}));
  module->Send(catalog::LoginScreenSignInClicked{.provider_type = catalog::ProviderType::GUEST});
  EXPECT_EQ(
      listener->events,
      (std::vector<std::string>{
          "Bare {}", R"(Kinds {"yes":"True","real":"2","empty":""})",
          R"(catalog.games.courtfall.loginscreen.LoginScreenSignInClicked {"provider_type":"GUEST"})"}));
}

TEST_F(AnalyticsModuleTest, ListenersMayFailComeAndGoWhileAnEventIsSent) {
  const auto module = core::Make<AnalyticsModule>();
  const auto failing = std::make_shared<Listener>(), late = std::make_shared<Listener>();
  // Runs while "first" is being sent. The late listener joins too late for that event and gets
  // only "second"; the exception is logged, and the listeners behind this one still get the event.
  failing->then = [&] {
    module->AddLogger(late);
    module->RemoveLogger(failing);
    throw core::InvalidOperation("it can't");
  };
  module->AddLogger(failing);
  module->AddLogger(listener);
  module->AddLogger(listener);
  const logging::Capture log;
  module->SendEvent("first");
  // listener was added twice, so one removal leaves one entry: "first" came twice, "second" comes
  // once.
  module->RemoveLogger(listener);
  module->RemoveLogger(failing);  // no longer there
  module->SendEvent("second");
  EXPECT_EQ(listener->events, (std::vector<std::string>{"first {}", "first {}", "second {}"}));
  EXPECT_EQ(failing->events.size(), 1);
  EXPECT_EQ(late->events, std::vector<std::string>{"second {}"});
  EXPECT_TRUE(log.Contains("it can't"));
}

TEST_F(AnalyticsModuleTest, UnknownLoggersInTheSettingsAreLeftOut) {
  const logging::Capture log(logging::Level::Debug);
  AnalyticsData data;
  data.AvailableAnalyticsLoggers = {{"Ghost", true}, {"Sleeping", false}, {"ConsoleAnalyticsLogger", true}};
  // Ghost is switched on but unknown and gets a log line, Sleeping is switched off and gets none,
  // and the console logger writes the event.
  core::Make<AnalyticsModule>(data)->SendEvent("shown", {{"a", "b"}});
  EXPECT_TRUE(log.Contains("Ghost"));
  EXPECT_FALSE(log.Contains("Sleeping"));
  EXPECT_TRUE(log.Contains("shown"));
}

TEST_F(AnalyticsModuleTest, KnowsItsInstallationAndTheLastSession) {
  core::Preferences::SetText("analytics-lastsessiontime", "yesterday");
  // Stored text that is no date counts as a session right now.
  EXPECT_NEAR(AnalyticsModule::LastSession().UnixSeconds(), time(nullptr), 5);
  EXPECT_EQ(AnalyticsModule::AdId(), "");
  core::ReplaceFile(core::Folders::Data() / "device-accounts.json",
                    R"({"advertising":{"id":"a-1","limited":true}})");
  EXPECT_EQ(AnalyticsModule::AdId(), "a-1");
  std::string id;
  for (const bool isFirst : {true, false}) {
    auto module = core::Make<AnalyticsModule>();
    EXPECT_EQ(module->IsFirstSession(), isFirst);
    EXPECT_NEAR(core::DateTime::Parse(module->ActivationDate())->UnixSeconds(), time(nullptr), 5);
    if (isFirst) id = module->FirstInstallId();
    // The id is noted in the first pass only, so the second module must have found it in storage.
    EXPECT_EQ(module->FirstInstallId(), id);
    // Only the first start is reported as an update.
    const std::string events =
        core::ReadFile(core::Folders::Data() / "analytics" / (isFirst ? "1.jsonl" : "2.jsonl")).value();
    EXPECT_EQ(events.find(R"("AppUpdate")") != std::string::npos, isFirst) << events;
    module = nullptr;
    core::Graveyard::Empty();
  }
  // Both modules have been let go, so this must not call into them; a crash would be the failure.
  core::Application::SetPaused(true);
  core::Application::SetPaused(false);
}

}  // namespace
}  // namespace platform
