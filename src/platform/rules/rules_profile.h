#pragma once

#include "configuration/event_settings.h"
#include "foundation/json/binary_records.h"
#include "platform/api/identification.h"
#include "platform/rules/criteria.h"
#include "platform/rules/rules_api.h"

namespace platform {

// What makes one rules engine differ from another. Engines share none of this.
struct RulesProfile {
  configuration::RemoteActionsConfiguration settings;
  std::string playerId;  // as the rules' service knows the player
  std::shared_ptr<const Identification> identification;
  std::shared_ptr<IAnalytics> analytics;    // whose events it reacts to
  std::string eventPrefix;                  // of the events that it reports
  std::filesystem::path folder;             // one for each engine, as file names are the same
  foundation::BinaryClass sessionFileType;  // the type of the file in which the engine counts its starts
  RulesApi::Ask ask;                        // null: there is no service
  bool keepEarlyEvents = false;  // keeps events until the first rules arrive; else they are dropped
  bool groupsDigits = false;     // in its criteria "1,500" is a number, too
  std::shared_ptr<ILiveOpsCriteriaFieldFetcher> fields;  // null: criteria can't ask the game
  // Called for actions that aren't popups, with placeholders in their payload replaced. Null: they are only
  // reported, not counted.
  std::function<void(const ApiConfig::Action& action)> custom;
  std::function<void()> onPoll;   // whenever rules are asked for
  std::function<void()> onRules;  // whenever some have arrived
  std::function<void(const std::string& why)> onRulesFailed;
};

// Returns the profile of the platform's own engine, which shows the platform's popups. Games may have an
// engine of their own beside it. `address` is that of the rules' service, `folder` belongs to the player. For
// `parameters` see RulesApi::ServiceOfPlatform.
RulesProfile PlatformRulesProfile(std::shared_ptr<IPlatformNetworking> networking, const std::string& address,
                                  std::shared_ptr<const Identification> identification,
                                  std::shared_ptr<IAnalytics> analytics, std::filesystem::path folder,
                                  std::function<NameValues()> parameters = nullptr);

}  // namespace platform
