#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/folders.h"
#include "platform/rules/remote_actions.h"

namespace platform {
namespace {

// Tells nobody but the rules.
struct ListenedAnalytics final : IAnalytics {
  std::shared_ptr<IAnalyticsLogger> logger;

  void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                 bool oneTime = false) override {
    if (logger) logger->LogEvent(eventId, parameters, oneTime);
  }
  void SetIdentifier(const std::string&, const std::string&) override {}
  void AddLogger(std::shared_ptr<IAnalyticsLogger> added) override { logger = std::move(added); }
  void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>&) override { logger = nullptr; }
  core::Task<> TriggerAllEventsUpload() override { return core::Task<>::Completed(); }
  void AddTrackingConsentListener(std::function<void(bool)>) override {}
};

// Most events are nobody's trigger. Each costs the frame in which it happens.
void EventWithoutRules(benchmark::State& state) {
  const auto folder = std::filesystem::temp_directory_path() / "rudara_rules_bench";
  std::filesystem::create_directories(folder);
  const auto analytics = std::make_shared<ListenedAnalytics>();
  json::Value triggers = json::Array();
  for (int i = 0; i < 40; ++i)
    triggers.Add(json::Object({{"event_name", "Event" + std::to_string(i)}, {"rules", json::Array()}}));
  RulesProfile profile;
  profile.identification = std::make_shared<Identification>();
  profile.analytics = analytics;
  profile.folder = folder;
  profile.sessionFile = {"Rules.Sessions", "Rules"};
  profile.ask = [body = json::Write(json::Object({{"triggers", triggers}}))] {
    return core::Task<http::Response>::Completed({.status = 200, .body = body});
  };
  profile.settings.enabled = true;
  {
    const auto engine = core::Make<RemoteActions>(std::move(profile), nullptr);
    const std::string event = "ui:screen-transition-finished";
    const AnalyticsParameters parameters{{"a", "1"}, {"b", "2"}};
    const int64_t before = Allocations();
    for (auto _ : state) analytics->SendEvent(event, parameters);
    state.counters["allocations"] = double(Allocations() - before);
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(EventWithoutRules);

}  // namespace
}  // namespace platform
