#pragma once

#include "engine/core/date_time.h"
#include "engine/core/json.h"

namespace platform {

enum class JourneyStepCounterType : int32_t { Unknown, Individual, Global };
enum class JourneyComparisonType : int32_t {
  Unknown,
  GreaterThanOrEqual,
  LessThanOrEqual,
  Equal,
  NotEqual,
  GreaterThan,
  LessThan,
  Contains
};

// Journeys as the platform's service has planned them. The service itself decides how far players are; games
// may show what comes next. Each type is a text: its name at the service, or its number.
struct JourneyComparison {
  std::string ComparisonType, TargetValue;
  JourneyComparisonType ParseComparisonTypeEnum() const;
};
struct JourneyStepTriggerConditionConfig : JourneyComparison {
  std::string Variable;  // a parameter of the event
};
struct JourneyStepCounterConfig {
  std::string CounterType, EventName, GroupBy;
  std::vector<JourneyComparison> Conditions;
  JourneyStepCounterType ParseCounterTypeEnum() const;
};
struct JourneyStepPopupConfig {
  std::string ActionId, PopupId;
};
struct JourneyStepConfig {
  using RewardMap = std::map<std::string, std::map<std::string, json::Value>>;

  std::string TriggerEventName;
  std::vector<JourneyStepTriggerConditionConfig> TriggerConditions;
  std::vector<JourneyStepCounterConfig> Counters;
  std::string Rewards;  // JSON
  std::optional<JourneyStepPopupConfig> Popup;
  RewardMap ParseRewards() const;  // empty if there are none, or if they can't be read
};
struct JourneyConfig {
  std::string JourneyId, JourneyName;
  std::vector<JourneyStepConfig> Steps;
  int64_t StartDate = 0, EndDate = 0;  // Unix seconds; 0: it has none
  std::optional<core::DateTime> ParseStartDateToUtcDateTime() const;
  std::optional<core::DateTime> ParseEndDateToUtcDateTime() const;
};
struct JourneyConfigs {
  std::vector<JourneyConfig> List;
};

}  // namespace platform
