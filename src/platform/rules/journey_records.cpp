/*
 * Maps journey records to the service's JSON keys and turns their texts into enums, rewards and
 * dates. The records keep what the service sent, and the Parse methods convert it anew at each
 * call, so an unknown state or broken rewards don't keep a record from being read. What can't be
 * understood comes out as the first enum value or an empty map.
 */
#include "platform/rules/journey_records.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "platform/popups/live_ops_log.h"
#include "platform/rules/journey_configs.h"

// The quoted names are the JSON keys and can differ from the members, as with "actionId" and
// actionID. Renaming a member leaves the JSON as it is, but with another key the field is no
// longer found. JourneyStepTriggerConditionConfig takes over its base's fields through BaseFields.
FIELDS(platform::PlayerJourneyState::Action, {"actionId", &R::actionID}, {"payload", &R::payload},
       {"actionType", &R::actionType}, {"execute", &R::execute})
FIELDS(platform::PlayerJourneyState::Counter, {"eventName", &R::eventName}, {"counter", &R::counter},
       {"groupBy", &R::groupBy}, {"groupId", &R::groupId})
FIELDS(platform::PlayerJourneyState::PopupInstance, {"popupId", &R::popupId}, {"actionId", &R::actionId},
       {"state", &R::state})
FIELDS(platform::PlayerJourneyState::Journey, {"journeyId", &R::journeyId}, {"state", &R::state},
       {"currentStepIndex", &R::currentStepIndex}, {"individualCounters", &R::individualCounters},
       {"globalCounters", &R::globalCounters}, {"popups", &R::popups})
FIELDS(platform::PlayerJourneyState, {"events", &R::events}, {"actions", &R::actions},
       {"instanceStates", &R::instanceStates})

FIELDS(platform::JourneyComparison, {"comparisonType", &R::ComparisonType}, {"targetValue", &R::TargetValue})
FIELDS(platform::JourneyStepTriggerConditionConfig, {json::BaseFields<platform::JourneyComparison>()},
       {"variable", &R::Variable})
FIELDS(platform::JourneyStepCounterConfig, {"counterType", &R::CounterType}, {"eventName", &R::EventName},
       {"groupBy", &R::GroupBy}, {"conditions", &R::Conditions})
FIELDS(platform::JourneyStepPopupConfig, {"actionId", &R::ActionId}, {"popupId", &R::PopupId})
FIELDS(platform::JourneyStepConfig, {"triggerEventName", &R::TriggerEventName},
       {"triggerConditions", &R::TriggerConditions}, {"counters", &R::Counters}, {"rewards", &R::Rewards},
       {"popup", &R::Popup})
FIELDS(platform::JourneyConfig, {"journeyId", &R::JourneyId}, {"journeyName", &R::JourneyName},
       {"steps", &R::Steps}, {"startDate", &R::StartDate}, {"endDate", &R::EndDate})
FIELDS(platform::JourneyConfigs, {"journeyConfigs", &R::List})

namespace platform {

// Ignores case and takes the first match. A missing name gives an empty text, so callers can't
// tell it from an empty value.
std::string TextInPayload(const json::Value& payload, std::string_view name) {
  for (const json::Member& member : payload.Members())
    if (core::EqualsIgnoringCase(member.key, name)) return json::ToText(member.value);
  return {};
}

// Reads the service's name for a value, or its number. Returns the first value for anything that this client
// doesn't know.
template <class E>
static E ParseServiceName(const std::string& text, std::initializer_list<std::string_view> names) {
  // The position becomes the enum's value, so `names` has to follow the enum's order without gaps.
  // With the three counter types, "GLOBAL" gives 2, "1" isn't a name and is read as the number 1,
  // and "7" is out of range and gives 0.
  size_t index = std::ranges::find(names, text) - names.begin();
  if (index == names.size()) index = core::ParseNumber<uint32_t>(text).value_or(0);
  return static_cast<E>(index < names.size() ? index : 0);
}

JourneyState PlayerJourneyState::Journey::ParseJourneyState() const {
  return ParseServiceName<JourneyState>(
      state, {"UNKNOWN_STATE", "STATE_ELIGIBLE", "STATE_PART_OF", "STATE_FINISHED"});
}
PopupState PlayerJourneyState::PopupInstance::ParsePopupState() const {
  return ParseServiceName<PopupState>(state,
                                      {"POPUP_STATE_NOT_MATCHING_CONDITIONS", "POPUP_STATE_TO_BE_SHOWN"});
}
JourneyStepCounterType JourneyStepCounterConfig::ParseCounterTypeEnum() const {
  return ParseServiceName<JourneyStepCounterType>(CounterType,
                                                  {"UNKNOWN_COUNTER_TYPE", "INDIVIDUAL", "GLOBAL"});
}
JourneyComparisonType JourneyComparison::ParseComparisonTypeEnum() const {
  return ParseServiceName<JourneyComparisonType>(
      ComparisonType, {"UNKNOWN_COMPARISON_TYPE", "GREATER_THAN_OR_EQUAL", "LESS_THAN_OR_EQUAL", "EQUAL",
                       "NOT_EQUAL", "GREATER_THAN", "LESS_THAN", "CONTAINS"});
}

// Rewards is JSON within a text, so it needs a parse of its own. An empty text gives an empty map
// without a warning, an unreadable one gives the same with a warning. Only core::Error is caught
// here.
JourneyStepConfig::RewardMap JourneyStepConfig::ParseRewards() const {
  if (!Rewards.empty()) try {
      return json::Read<RewardMap>(json::Parse(Rewards, "rewards"));
    } catch (const core::Error& error) {
      LiveOpsLog::Warning("A journey's rewards can't be read: {reason}", {error.what()});
    }
  return {};
}

// 0 stands for no date, so it mustn't become the first second of 1970.
static std::optional<core::DateTime> DateOfJourney(int64_t seconds) {
  return seconds ? std::optional(core::DateTime::FromUnixSeconds(seconds)) : std::nullopt;
}
std::optional<core::DateTime> JourneyConfig::ParseStartDateToUtcDateTime() const {
  return DateOfJourney(StartDate);
}
std::optional<core::DateTime> JourneyConfig::ParseEndDateToUtcDateTime() const {
  return DateOfJourney(EndDate);
}

}  // namespace platform
