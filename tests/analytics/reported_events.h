#pragma once

#include "analytics/player_collection.h"
#include "analytics/player_facts.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "metagame/model/clock_at.h"
#include "platform/api/recording_analytics.h"

namespace analytics {

// An analytics facade whose events the test reads as they were sent: "Name key=value key=value".
struct ReportedEvents : core::EngineTest {
  PlayerFacts player{.PublicId = "maya",
                     .Trophies = 120,
                     .Gems = 7,
                     .Coins = 300,
                     .HighestTour = 2,
                     .HighestTourId = "Tour2"};
  PlayerCollection collection;
  ShopFacts shop;
  SeasonFacts season;
  ClubSlamFacts clubSlam;
  const std::shared_ptr<platform::RecordingAnalytics> module =
      std::make_shared<platform::RecordingAnalytics>();
  const std::shared_ptr<configuration::ReleaseRuntimeConfiguration> configuration =
      std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  const std::shared_ptr<metagame::ClockAt> clock = std::make_shared<metagame::ClockAt>(1000);
  const std::shared_ptr<RudaraAnalytics> analytics =
      std::make_shared<RudaraAnalytics>(AnalyticsServices{.Module = module,
                                                          .Configuration = configuration,
                                                          .Clock = clock,
                                                          .Player = [this] { return player; },
                                                          .Collection = [this] { return collection; },
                                                          .Shop = [this] { return shop; },
                                                          .Season = [this] { return season; },
                                                          .ClubSlam = [this] { return clubSlam; }});

  // Returns the names of events sent since the last call.
  std::vector<std::string> TakeNames() const {
    std::vector<std::string> names;
    for (const std::string& event : std::exchange(module->Events, {}))
      names.push_back(event.substr(0, event.find(' ')));
    return names;
  }
  // Returns the parameters of the first event with this name.
  json::Value ParametersOf(const std::string& name) const {
    for (const std::string& event : module->Events)
      if (event.starts_with(name + " ")) return json::Parse(event.substr(name.size() + 1));
    return {};
  }

  void Deprecate(const std::string& event) const {
    configuration::RemoteConfiguration remote;
    remote.DeprecatedAnalyticEvents = {event};
    configuration->UpdateRemoteConfiguration(std::move(remote));
  }
};

}  // namespace analytics
