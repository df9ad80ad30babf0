/*
 * Builds the JSON report of a finished match from the match data, its result and the game's
 * configuration. ReportOf writes the match-wide values and calls ToJson once for the winner and
 * once for the loser, handing each their own football goals. ToJson joins two sources: the
 * player's profile, and the statistics filed under the same id in the match's end data. The FIELDS
 * tables bind JSON keys to members for the structs that go through json::From, while the other
 * objects are spelled out by hand. Nothing is kept between calls.
 */
#include "match/assembly/server/match_report.h"

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/metagame_config_collection.h"

// The strings are keys of the report, so changing one changes what its reader must look for; the
// member behind it can be renamed freely.
FIELDS(match::FootballGoals, {"goals", &R::Goals}, {"goalsScore", &R::GoalsScore})
FIELDS(match::IndividualMatchStats, {"serverWinner", &R::ServerWinner}, {"volleyWinner", &R::VolleyWinner},
       {"backhandWinner", &R::BackhandWinner}, {"forehandWinner", &R::ForehandWinner},
       {"longcatchWonRally", &R::LongcatchWonRally}, {"quickCatchWonRally", &R::QuickCatchWonRally},
       {"powerBuffWonRally", &R::PowerBuffWonRally}, {"staminaBefore", &R::StaminaBefore},
       {"staminaConsumed", &R::StaminaConsumed})

namespace match {

namespace {

// Converts the items in the list's own order. An empty list gives an empty array, so the key that
// holds it is still written.
template <class List, class Convert>
json::Value ListOf(const List& list, Convert convert) {
  json::Value array = json::Array();
  for (const auto& item : list) array.Add(convert(item));
  return array;
}

// These members are reported under a key of their own, invalidInputStats, and the FIELDS table of
// IndividualMatchStats leaves them out.
json::Value InvalidInputsOf(const IndividualMatchStats& stats) {
  return json::Object({{"validInputCount", stats.ValidInputCount},
                       {"invalidInputCount", stats.InvalidInputCount},
                       {"invalidTickMin", stats.InvalidTickMin},
                       {"invalidTickMinClientTick", stats.InvalidTickMinClientTick},
                       {"invalidTickMax", stats.InvalidTickMax},
                       {"invalidTickMaxClientTick", stats.InvalidTickMaxClientTick},
                       {"invalidTickMean", stats.InvalidTickMean},
                       {"invalidTickFirstValue", stats.InvalidTickFirstValue},
                       {"invalidTickFirstClientTick", stats.InvalidTickFirstClientTick},
                       {"invalidTickLastValue", stats.InvalidTickLastValue},
                       {"invalidTickLastClientTick", stats.InvalidTickLastClientTick}});
}

json::Value ToJson(const PlayerGameplayProfile& player, const MatchResult& result, const FootballGoals& goals,
                   const metagame::MetagameConfigCollection& configs) {
  // The values are read by position further down, from 0 for agility to 5 for backhand. If the
  // helper's order changed, the report would swap them without a compile error.
  const auto power = metagame::ItemAttributeHelper::GetGearValues(player.EquippedItems, *configs.ItemsConfig,
                                                                  *configs.AttributesConfig);
  // A player without an entry in the end data still gets a full stats object, filled with the
  // defaults of IndividualMatchStats.
  const auto played = std::ranges::find(result.End.Players, player.Id, &MatchEnd::PlayerResult::Id);
  const IndividualMatchStats stats =
      played != result.End.Players.end() ? played->Stats : IndividualMatchStats();

  json::Value items = ListOf(player.EquippedItems, [](const PlayerItem& item) {
    return json::Object({{"id", item.Id}, {"level", item.Level}});
  });
  // The skin travels as one more item, last in the list and with level 0. An unset skin is sent as
  // the empty UUID, so the list is one longer than EquippedItems in either case.
  items.Add(json::Object(
      {{"id", player.EquippedSkin.empty() ? foundation::kEmptyUuid : std::string_view(player.EquippedSkin)},
       {"level", 0}}));
  json::Value json = json::Object(
      {{"privateId", player.PlayerPrivateId},
       {"publicId", player.PlayerId},
       {"name", player.Name},
       {"tourId", player.TourId},
       {"trophies", player.Trophies},
       {"items", items},
       {"abGroups", ListOf(player.AbGroups, [](const std::string& group) { return json::Value(group); })},
       {"consumablePackId", player.ConsumablePackId},
       {"botSkill", player.BotSkill},
       {"stats", json::From(stats)},
       {"invalidInputStats", InvalidInputsOf(stats)},
       {"paymentMethod", player.PaymentMethod},
       {"boosters", ListOf(player.Boosters,
                           [](const PlayerBooster& booster) {
                             return json::Object({{"id", booster.BoosterId},
                                                  {"amountAvailable", booster.InitialAmount},
                                                  {"amountConsumed", booster.ConsumedAmount}});
                           })},
       {"footballGoals", json::From(goals)},
       {"signatureMove", json::Object({{"id", foundation::kEmptyUuid}, {"level", 0}, {"triggerCount", 0}})},
       {"playerServes", ListOf(result.End.Report.ServeHistory,
                               [&](Team server) { return json::Value(server == player.Team); })},
       {"power", json::Object({{"agility", core::TruncToInt32(power[0])},
                               {"stamina", core::TruncToInt32(power[1])},
                               {"serve", core::TruncToInt32(power[2])},
                               {"volley", core::TruncToInt32(power[3])},
                               {"forehand", core::TruncToInt32(power[4])},
                               {"backhand", core::TruncToInt32(power[5])}})}});
  // For a player without a club the key is left out, not written as null.
  if (player.Club)
    json.Set("club", json::Object({{"name", player.Club->Name}, {"badge", player.Club->Badge}}));
  return json;
}

}  // namespace

json::Value ReportOf(const MatchData& match, const MatchResult& result,
                     const metagame::MetagameConfigCollection& configs) {
  // Index 0 belongs to the winner and 1 to the loser. A match without goals falls back to two
  // default values, so both players' objects have footballGoals either way.
  const auto [winnerGoals, loserGoals] = result.Goals.value_or(std::array<FootballGoals, 2>());
  const ServerMatchReport& course = result.End.Report;
  // The histories become booleans relative to someone: winnerRallyPoints to the winning team,
  // playerServes to the player described. If the winner is on team X and the score history is X,
  // Y, X, winnerRallyPoints is true, false, true. Each team is an array of one player.
  return json::Object(
      {{"matchId", result.MatchId},
       {"winnerPoints", result.WinnerPoints},
       {"loserPoints", result.LoserPoints},
       {"forfeiterPublicIds",
        ListOf(result.ForfeiterIds, [](const std::string& id) { return json::Value(id); })},
       {"winnerTeam", json::Array({ToJson(result.Winner, result, winnerGoals, configs)})},
       {"loserTeam", json::Array({ToJson(result.Loser, result, loserGoals, configs)})},
       {"rematchCount", result.RematchCount},
       {"isDisconnection", result.IsDisconnection},
       {"isFootballMatch", match.FootballGameplay.has_value()},
       {"winnerRallyPoints",
        ListOf(course.ScoreHistory, [&](Team team) { return json::Value(team == result.Winner.Team); })},
       {"rallyLengths", ListOf(course.RallyLengths, [](int32_t length) { return json::Value(length); })}});
}

}  // namespace match
