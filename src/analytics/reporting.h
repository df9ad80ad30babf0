#pragma once

#include "analytics/catalog/player_info.h"
#include "analytics/catalog/reward_item.h"
#include "analytics/collection_texts.h"
#include "analytics/event_texts.h"
#include "analytics/player_facts.h"
#include "analytics/rudara_analytics.h"
#include "engine/core/time.h"
#include "foundation/device/region.h"

// Helpers for the code that defines events.
namespace analytics {

template <class Build>
void RudaraAnalytics::Log(std::string_view event, const Build& parameters, bool forceLog) {
  const auto build = [](const void* data, const RudaraAnalytics& self) -> json::Value {
    const auto& parameters = *static_cast<const Build*>(data);
    if constexpr (std::invocable<const Build&>)
      return parameters();
    else
      return parameters(self.Player());
  };
  LogBuilt(event, build, &parameters, forceLog);
}

template <class Build>
void RudaraAnalytics::Send(const Build& message) {
  if (!_services.Module) return;
  try {
    if constexpr (std::invocable<const Build&>)
      SendEvent(message());
    else
      SendEvent(message(Player()));
  } catch (const std::exception& error) {
    logging::Error(error, "An analytics event could not be reported");
  }
}

inline std::string Locale() { return foundation::Region::Id(); }
inline float Now() { return static_cast<float>(core::Time::Real()); }  // seconds since the program's start

// An empty text often means that the value is unknown.
inline json::Value NullIfEmpty(std::string_view text) { return text.empty() ? json::Value() : text; }
inline std::optional<std::string> NulloptIfEmpty(std::string_view text) {
  return text.empty() ? std::nullopt : std::optional<std::string>(text);
}
template <class T>
json::Value OrNull(const std::optional<T>& value) {
  return value ? json::Value(*value) : json::Value();
}

// Merges objects into one. A later value of a key replaces the earlier one.
inline json::Value Merge(std::initializer_list<json::Value> sets) {
  json::Value all = json::Object();
  for (const json::Value& set : sets)
    if (!set.IsNull())
      for (const auto& [name, value] : set.Members()) all.Set(name, value);
  return all;
}

json::Value BattlePassKeys(const PlayerFacts& player);  // balances and progress; for events of several files
json::Value BalanceKeys(std::string_view location, const PlayerFacts& player);
catalog::PlayerInfo CreatePlayerInfo(const PlayerFacts& player);
std::vector<catalog::RewardItem> ConvertRewardItems(const metagame::MetagameBagPrize& prize);

}  // namespace analytics
