/*
 * Checks the events that describe how long the steps of a start take. Steps registered before
 * InjectAnalytics are kept and sent once the analytics arrive, later ones go out at once, and
 * Reported turns the events into one short line to compare. Time comes from a counter that the
 * tests move by hand.
 */
#include "session/startup_loading_time.h"

#include "analytics/reported_events.h"
#include "configuration/test_client_config.h"

namespace session {

struct StartupTimes : analytics::ReportedEvents {
  StartupTimes() { Deprecate("none"); }

  const std::shared_ptr<configuration::TestClientConfig> client =
      std::make_shared<configuration::TestClientConfig>();
  int64_t now = 1000;
  // Reads now at each call through the captured this, so a test advances the clock by adding to
  // it.
  StartupLoadingTime timing{client, [this] { return now; }};

  // Returns "Load 5-20" for a step, "Load -" for one that has only begun, and "ended 30" for the whole start.
  std::string Reported() const {
    std::string result;
    for (const std::string& event : module->Events) {
      // An event is its name, a space and a JSON object, so the text after the name can be parsed
      // as it is.
      const std::string name = event.substr(0, event.find(' '));
      const json::Value values = json::Parse(event.substr(name.size()));
      const std::string method = json::ToText(values["methodName"]);
      const std::string start = json::ToText(values["startingAtMilliseconds"]);
      const std::string end = json::ToText(values["endingAtMilliseconds"]);
      if (name == "StartupMethodStart") result += method + " - ";
      if (name == "StartupMethodEnd") result += method + " " + start + "-" + end + " ";
      if (name == "StartupLoadingEnded") result += "ended " + end + " ";
    }
    return result;
  }
};

TEST_F(StartupTimes, StepsBeforeTheAnalyticsAreReportedLater) {
  // 300 ms had already passed when the clock stood at 1000, so a reading of 1005 is reported as
  // 305.
  timing.SetupMode(false, /*elapsed=*/300);
  timing.RegisterMethodStart("A", "Early");
  timing.RegisterMethodStart("A", "Long");
  now += 5;
  timing.RegisterMethodEnd("A", "Early");
  timing.InjectAnalytics(analytics);
  timing.StopMeasureTime();  // time doesn't count while the player decides
  now += 60'000;
  timing.ResumeMeasureTime();
  // An end without a start is still reported, with its start left blank: "Unknown -305".
  timing.RegisterMethodEnd("A", "Unknown");
  timing.RegisterLoadingEnded();
  now += 5;
  timing.RegisterMethodEnd("A", "Long");
  timing.RegisterMethodStart("A", "Late");  // ignored, because loading has ended
  // Early's end comes before Long's start, although Long began first: kept steps are sent one step
  // at a time. The minute between stop and resume is missing, so Long, still open when loading
  // ended, closes at 310.
  EXPECT_EQ(Reported(),
            "InitializeCoreDependencies - InitializeCoreDependencies 0-300 "
            "Early - Early 300-305 Long - Unknown -305 ended 305 Long 300-310 ");
}

TEST_F(StartupTimes, OperatorsCanSwitchThemOffDuringAStart) {
  timing.SetupMode(true);
  timing.RegisterMethodStart("A", "Early");
  client->config.StartupLoadingTimeAnalytics.enabled = false;
  timing.ReEvaluateAfterConfigLoaded();
  timing.InjectAnalytics(analytics);
  timing.RegisterMethodEnd("A", "Early");
  // Setting up again must not undo the operators' decision, nor may the step kept from before it
  // come out.
  timing.SetupMode(true);
  timing.RegisterLoadingEnded();
  EXPECT_EQ(Reported(), "");
}

}  // namespace session
