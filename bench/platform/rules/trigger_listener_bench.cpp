/*
 * Times an analytics event that matches no rule and no journey, and counts its allocations.
 * ListenedAnalytics hands each event straight to the registered loggers, while RemoteActions and
 * PlayerJourney are set up from local data: 40 triggers in a ready response and 40 journey events.
 * Both are built before the loop and destroyed before their folder is removed.
 */
#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/folders.h"
#include "platform/rules/player_journey.h"
#include "platform/rules/popup_screen.h"
#include "platform/rules/remote_actions.h"

namespace platform {
namespace {

// Passes events on to rules and journeys only.
struct ListenedAnalytics final : IAnalytics {
  std::vector<std::shared_ptr<IAnalyticsLogger>> loggers;

  void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                 bool oneTime = false) override {
    // Calls the loggers directly, so their work is done when SendEvent returns and falls into the
    // measured time.
    for (const auto& logger : loggers) logger->LogEvent(eventId, parameters, oneTime);
  }
  void SetIdentifier(const std::string&, const std::string&) override {}
  void AddLogger(std::shared_ptr<IAnalyticsLogger> added) override { loggers.push_back(std::move(added)); }
  void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) override { std::erase(loggers, logger); }
  // Completed from the start, so whoever awaits it goes on at once.
  core::Task<> TriggerAllEventsUpload() override { return core::Task<>::Completed(); }
  void AddTrackingConsentListener(std::function<void(bool)>) override {}
};

// Most events trigger nothing, but each takes time in the frame in which it happens.
void EventWithoutRules(benchmark::State& state) {
  const auto folder = std::filesystem::temp_directory_path() / "rudara_rules_bench";
  std::filesystem::create_directories(folder);
  const auto analytics = std::make_shared<ListenedAnalytics>();
  json::Value triggers = json::Array(), events = json::Array();
  // The names run from Journey0 to Journey39 and, for the triggers, from Event0 to Event39. The
  // event sent below is none of them.
  for (int i = 0; i < 40; ++i) events.Add("Journey" + std::to_string(i));
  for (int i = 0; i < 40; ++i)
    triggers.Add(json::Object({{"event_name", "Event" + std::to_string(i)}, {"rules", json::Array()}}));
  RulesProfile profile;
  profile.identification = std::make_shared<Identification>();
  profile.analytics = analytics;
  profile.folder = folder;
  profile.sessionFileType = {"Rules.Sessions", "Rules"};
  // The body is written once, here, and moved into the lambda. Each call returns a finished task
  // with a copy of it, so no request leaves the process.
  profile.ask = [body = json::Write(json::Object({{"triggers", triggers}}))] {
    return core::Task<http::Response>::Completed({.status = 200, .body = body});
  };
  profile.settings.enabled = true;
  {
    const auto popups = core::Make<PopupScreen>();
    JourneyProfile journeys{.folder = folder, .analytics = analytics, .popupTool = popups};
    // Delivers the state during the call itself and returns an empty connection, so no update
    // follows. The lambda refers to the local events, which outlive the journey.
    journeys.subscribe = [&](const std::string&, const auto& take) {
      take(json::Read<PlayerJourneyState>(json::Object({{"events", events}})));
      return core::Connection();
    };
    // Takes over the profile, which must not be used after this.
    const auto engine = core::Make<RemoteActions>(std::move(profile), nullptr);
    const auto journey = core::Make<PlayerJourney>(std::move(journeys));
    const std::string event = "ui:screen-transition-finished";
    const AnalyticsParameters parameters{{"a", "1"}, {"b", "2"}};
    // Read after everything is set up, so that only allocations from sending are counted.
    const int64_t before = Allocations();
    for (auto _ : state) analytics->SendEvent(event, parameters);
    // The sum for the whole run and not an average: one allocation in each of 1,000 events shows
    // as 1,000.
    state.counters["allocations"] = double(Allocations() - before);
  }
  // Comes after the inner block, so the objects that were given this folder are gone before it is
  // deleted.
  std::filesystem::remove_all(folder);
}
BENCHMARK(EventWithoutRules);

}  // namespace
}  // namespace platform
