/*
 * Reads the operators' settings for achievements, game statistics and activities from JSON, by
 * tables that pair each key with a member.
 */
#include "configuration/client_configuration.h"

#include "engine/core/fields.h"

using configuration::AchievementsConfiguration;

FIELDS(configuration::AnalyticsEventFilter, {"parameterName", &R::parameterName},
       {"parameterValue", &R::parameterValue})
FIELDS(AchievementsConfiguration::Instance, {"eventName", &R::eventName},
       {"scoreParameterName", &R::scoreParameterName}, {"targetScore", &R::targetScore},
       {"filters", &R::filters}, {"googlePlayId", &R::googlePlayId})
FIELDS(AchievementsConfiguration, {"androidEnabled", &R::androidEnabled}, {"instances", &R::instances})
FIELDS(configuration::GameStatsConfiguration, {"enabled", &R::enabled}, {"refreshOn", &R::refreshOn})
FIELDS(configuration::ActivitiesConfiguration, {"enabled", &R::enabled})
FIELDS(configuration::ClientConfiguration, {"AchievementsConfiguration", &R::AchievementsConfiguration},
       {"GameStatsConfiguration", &R::GameStatsConfiguration},
       {"ActivitiesConfiguration", &R::ActivitiesConfiguration})

namespace configuration {

// Nothing is caught or checked here: json::Lenient decides how strictly the scope is read, and
// whatever Read throws reaches the caller. A change to the treatment of bad input for this scope
// alone belongs in these arguments.
ClientConfiguration ClientConfiguration::FromJson(const json::Value& scope) {
  return json::Read<ClientConfiguration>(scope, json::Lenient, "client-config");
}

}  // namespace configuration
