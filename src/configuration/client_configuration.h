#pragma once

#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

// What operators switch for all clients alike, in the platform's scope "client-config".
namespace configuration {

struct AnalyticsEventFilter {
  std::string parameterName;
  json::Value parameterValue;  // of the same kind as the event's, too
};

// Achievements that events of analytics bring forward.
struct AchievementsConfiguration {
  struct Instance {
    std::string eventName, scoreParameterName;
    int64_t targetScore = 0;
    std::vector<AnalyticsEventFilter> filters;  // all of them hold
    std::string googlePlayId;                   // empty: not there
  };

  bool androidEnabled = false;
  core::OrderedMap<std::string, Instance> instances;
};

struct GameStatsConfiguration {
  bool enabled = false;
  std::vector<std::string> refreshOn{"MatchFinished"};  // events
};

struct ActivitiesConfiguration {
  bool enabled = false;
};

struct ClientConfiguration {
  configuration::AchievementsConfiguration AchievementsConfiguration;
  configuration::GameStatsConfiguration GameStatsConfiguration;
  configuration::ActivitiesConfiguration ActivitiesConfiguration;

  static ClientConfiguration FromJson(const json::Value& scope);
};

}  // namespace configuration
