#pragma once

#include "configuration/event_settings.h"
#include "foundation/json/binary_records.h"
#include "platform/api/identification.h"
#include "platform/rules/criteria.h"
#include "platform/rules/rules_api.h"

namespace platform {

// What makes one rules engine differ from another. Each has everything for itself.
struct RulesProfile {
  configuration::RemoteActionsConfiguration settings;
  std::string playerId;  // as its service knows him
  std::shared_ptr<const Identification> identification;
  std::shared_ptr<IAnalytics> analytics;  // whose events it answers
  std::string eventPrefix;                // of its own ones there
  std::filesystem::path folder;           // one each: all write files of the same names
  foundation::BinaryClass sessionFile;    // how it numbers its starts there
  RulesApi::Ask ask;                      // null: there is no service
  bool keepEarlyEvents = false;           // until the first rules arrive; else they are dropped
  bool groupsDigits = false;              // in its criteria "1,500" is a number, too
  std::shared_ptr<ILiveOpsCriteriaFieldFetcher> fields;  // null: criteria can't ask the game
  // What isn't a popup; its payload is filled in. Null: it is only reported, not counted.
  std::function<void(const ApiConfig::Action& action)> custom;
  std::function<void()> onPoll;   // whenever rules are asked for
  std::function<void()> onRules;  // whenever some have arrived
  std::function<void(const std::string& why)> onRulesFailed;
};

// Of the platform's own engine, which shows its popups. Games may have one of theirs beside it. `address` is the
// rules' service's, the folder the player's on this device; `parameters` as in RulesApi::ServiceOfPlatform.
RulesProfile PlatformRulesProfile(std::shared_ptr<IPlatformNetworking> networking, const std::string& address,
                                  std::shared_ptr<const Identification> identification,
                                  std::shared_ptr<IAnalytics> analytics, std::filesystem::path folder,
                                  std::function<NameValues()> parameters = nullptr);

}  // namespace platform
