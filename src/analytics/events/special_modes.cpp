/*
 * Builds and sends the analytics of party matches, Bullseye challenges, mini games and boss
 * matches. Two main routes are used: Log takes an event name and a callback that returns JSON,
 * while Send takes a callback that returns a typed catalog message. The party matchmaking events
 * share one set of keys and a timer started by RequestedEnterPartyMatch, so that call has to come
 * before the events that report elapsed time. Finished and cancelled Bullseye challenges start
 * from the same message builder.
 */
#include "analytics/catalog/bullseye_challenge_finished.h"
#include "analytics/catalog/impression_metadata.h"
#include "analytics/catalog/start_minigame_match.h"
#include "analytics/reporting.h"
#include "foundation/security/unique_id.h"
#include "foundation/time/clock.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "metagame/model/matches/metagame_party_match_config.h"
#include "metagame/model/shop/offer.h"
#include "metagame/requests/party_match_request_handler.h"

namespace analytics {

// Describes the party itself, for the matchmaking events as well as StartMatch. PartyMatchConfig
// is read without a check, so it must be set before a party event is logged.
static json::Value PartyKeys(const metagame::PartyMatchInfo& party) {
  return json::Object({{"PartyMatchCode", party.MatchCode},
                       {"PartyMatchConfigName", party.ConfigName},
                       {"PartyMatchConfigLevelCap", party.PartyMatchConfig->LevelCap},
                       {"PartyMatchConfigAllowAllStrings", party.PartyMatchConfig->AllowAllStrings},
                       {"PartyMatchConfigTourId", party.PartyMatchConfig->TourId}});
}

// Joins the time since the request, the party's keys and the player's facts. MatchType is what
// marks these events as party matches, as names such as EnteredMatchmaking do not.
json::Value RudaraAnalytics::PartyMatchmakingKeys(const metagame::PartyMatchInfo& party,
                                                  const PlayerFacts& player) const {
  // The timer name must be the exact text that RequestedEnterPartyMatch gives to StartTimer;
  // changing one alone would separate the elapsed time from its start.
  return Merge(
      {json::Object({{"ElapsedTime", MillisecondsSince("partyMatchMatchmakingTimestamp")},
                     {"MatchType", "PartyMatch"}}),
       PartyKeys(party),
       json::Object({{"Locale", Locale()}, {"TotalTrophies", player.Trophies}, {"Region", Region(player)}})});
}

// The score of each continue is the total so far, not only what the continue has added.
static catalog::BullseyeChallengeFinished BullseyeMessage(const BullseyeChallenge& challenge,
                                                          const PlayerFacts& player) {
  const BullseyeChallenge::Progress& regular = challenge.Regular;
  // Starts with regular play as the whole result, so a challenge without continues already has its
  // total score, and its score and ball lists hold one entry each.
  catalog::BullseyeChallengeFinished message{.player_info = CreatePlayerInfo(player),
                                             .match_id = std::string(FormatEmptyId(challenge.MatchId)),
                                             .event_id = std::string(challenge.EventId),
                                             .match_count = challenge.MatchCount,
                                             .entry_type = std::string(challenge.EntryType),
                                             .premium_rounds = challenge.PremiumRounds,
                                             .total_score = regular.Score,
                                             .regular_score = regular.Score,
                                             .regular_balls_used = regular.BallsUsed,
                                             .retry_count = challenge.ContinueCount,
                                             .score_progression = {std::to_string(regular.Score)},
                                             .balls_used_progression = {std::to_string(regular.BallsUsed)}};
  // Example: regular play of 40 points with 9 balls, then continues of 55 points, 3 balls, 10 gems
  // and 70 points, 3 balls, 20 gems. The score list becomes 40, 55, 70 and the ball list 9, 3, 3.
  // The cost list is 10, 20: one entry shorter, as regular play adds no cost.
  for (const BullseyeChallenge::Progress& next : challenge.Continues) {
    // Assigned, not added, so the last continue decides the total; Continues must be in the order
    // played. Balls and gems are per continue and are summed instead.
    message.total_score = next.Score;
    message.premium_balls_used += next.BallsUsed;
    message.hard_currency_retry_cost += next.Gems;
    message.score_progression.push_back(std::to_string(next.Score));
    message.balls_used_progression.push_back(std::to_string(next.BallsUsed));
    message.hard_currency_cost_progression.push_back(std::to_string(next.Gems));
  }
  // Must come after the loop, which settles the total. In the example above, 70 - 40 gives 30
  // premium points, and 9 + 6 gives 15 balls.
  message.premium_score = message.total_score - message.regular_score;
  message.total_balls_used = message.regular_balls_used + message.premium_balls_used;
  // Whole-number division drops an incomplete round: 15 balls give 5 rounds, 10 balls give 3. The
  // total is divided after the balls are added, so 4 regular and 5 premium balls make 3 rounds in
  // all, with 1 regular.
  constexpr int32_t ballsPerRound = 3;
  message.total_rounds = message.total_balls_used / ballsPerRound;
  message.regular_rounds = message.regular_balls_used / ballsPerRound;
  return message;
}

// Common to the start and finish events of a Bullseye match. The trophies come from the caller,
// not from the player facts as the tour and league do. PlayerLeagueID ends in a capital D here,
// while the store events write PlayerLeagueId.
static json::Value BullseyeKeys(std::string_view eventId, std::string_view matchId, int32_t matchCount,
                                int32_t trophies, const PlayerFacts& player) {
  return json::Object({{"EventId", eventId},
                       {"MatchId", matchId},
                       {"MatchCount", matchCount},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"PlayerLeague", player.League},
                       {"PlayerLeagueID", player.LeagueId},
                       {"PlayerTrophies", trophies}});
}

// Writes the list as JSON text, so that it travels as a single string value and not as a nested
// array. It accepts any range whose elements json::Value::Add can take.
static std::string ListText(const auto& elements) {
  json::Value list = json::Array();
  for (const auto& element : elements) list.Add(element);
  return json::Write(list);
}

// Variants are sent as text by ListText, in the same form as in Finished, so the two events of a
// match can be compared. The matchId and instanceId keys are also common to both.
json::Value BossModeMatchAnalyticsParameters::Started(const BossModeMatchStartedData& match) {
  return json::Object({{"variants", ListText(match.Variants)},
                       {"instanceId", match.InstanceId},
                       {"stage", match.Stage},
                       {"isReplayingLastStage", match.IsReplayingLastStage},
                       {"matchId", match.MatchId}});
}

// The stats and modifiers are written to JSON text first, as the lists are, which keeps the
// payload one level deep for them. Unlike Started, it has no isReplayingLastStage key.
json::Value BossModeMatchAnalyticsParameters::Finished(const BossModeMatchFinishedData& match) {
  return json::Object({{"variants", ListText(match.Variants)},
                       {"instanceId", match.InstanceId},
                       {"stage", match.Stage},
                       {"matchId", match.MatchId},
                       {"isForfeit", match.IsForfeit},
                       {"appWasKilled", match.AppWasKilled},
                       {"giantTargetHits", ListText(match.GiantTargetHits)},
                       {"playerStatsModifiers", json::Write(match.PlayerStatsModifiers)},
                       {"bossStatsModifiers", json::Write(match.BossStatsModifiers)},
                       {"bossSignatureMoveId", match.BossSignatureMoveId},
                       {"bossSignatureMoveLevel", match.BossSignatureMoveLevel},
                       {"playerStats", json::Write(match.PlayerStats)},
                       {"bossInitialStats", json::Write(match.BossInitialStats)}});
}

void RudaraAnalytics::RequestedEnterPartyMatch(const metagame::PartyMatchInfo& party) {
  // Restarting the clock comes before the log call, so the measured time also covers the logging
  // of the request.
  StartTimer("partyMatchMatchmakingTimestamp");
  Log("RequestedEnterPartyMatch", [&](const PlayerFacts& player) {
    return Merge({PartyKeys(party), json::Object({{"Locale", Locale()}, {"Region", Region(player)}})});
  });
}

// EnteredTime is a UTC time of day and date from the clock service, whereas ElapsedTime counts
// milliseconds since the request.
void RudaraAnalytics::EnteredPartyMatchMatchmaking(const metagame::PartyMatchInfo& party) {
  Log("EnteredMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"EnteredTime", _services.Clock->UTCDateTimeNow()}}),
                  PartyMatchmakingKeys(party, player),
                  json::Object({{"Ping", StringfyDictionary(player.Pings)}})});
  });
}

void RudaraAnalytics::PartyMatchMatchmakingError(const metagame::PartyMatchInfo& party,
                                                 std::string_view error) {
  Log("ErrorOnMatchmaking", [&](const PlayerFacts& player) {
    json::Value keys = PartyMatchmakingKeys(party, player);
    // An error event reuses the common matchmaking keys but goes out without the elapsed time. The
    // key must be removed before the merge, by the same name that PartyMatchmakingKeys gives it.
    keys.Remove("ElapsedTime");
    return Merge({json::Object({{"Error", error}}), keys});
  });
}

void RudaraAnalytics::MinimizedPartyMatchMatchmaking(const metagame::PartyMatchInfo& party) {
  Log("MinimizedOnMatchmaking",
      [&](const PlayerFacts& player) { return PartyMatchmakingKeys(party, player); });
}

void RudaraAnalytics::PressedCancelPartyMatchMatchmaking(const metagame::PartyMatchInfo& party) {
  Log("PressedCancelOnMatchmaking",
      [&](const PlayerFacts& player) { return PartyMatchmakingKeys(party, player); });
}

void RudaraAnalytics::FoundMatchOnPartyMatchMatchmaking(const metagame::PartyMatchInfo& party,
                                                        std::string_view matchId, int32_t opponentTrophies,
                                                        float maxTtl) {
  // Compares total trophies: the opponent's value here pairs with TotalTrophies from the common
  // keys.
  Log("FoundMatchFromMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"MatchId", matchId}}), PartyMatchmakingKeys(party, player),
                  json::Object({{"OpponentTotalTrophies", opponentTrophies}, {"MaxTTL", maxTtl}})});
  });
}

void RudaraAnalytics::EnteredMatchFromPartyMatchMatchmaking(const metagame::PartyMatchInfo& party,
                                                            std::string_view matchId,
                                                            int32_t opponentTrophies) {
  // Compares character trophies instead of total trophies, so opponentTrophies must be the value
  // for the opponent's character.
  Log("EnteredMatchFromMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"MatchId", matchId}}), PartyMatchmakingKeys(party, player),
                  json::Object({{"CharacterTrophies", player.CharacterTrophies},
                                {"OpponentCharacterTrophies", opponentTrophies}})});
  });
}

void RudaraAnalytics::StartPartyMatchEvent(const metagame::PartyMatchInfo& party, std::string_view matchId,
                                           const match::PlayerGameplayProfile& player,
                                           const match::PlayerGameplayProfile& opponent) {
  // The stats of both players go out as a separate message, ahead of StartMatch.
  SendGameplayStats(player, opponent);
  // The facts are named differently here because player is already the gameplay profile of this
  // match.
  Log("StartMatch", [&](const PlayerFacts& facts) {
    return Merge({MatchKeys(matchId, player, opponent, facts), PartyKeys(party)});
  });
}

// Returns the id that was sent with the impression, so the caller can tie later events to it. A
// new id is generated on each call, so showing the same pack twice gives two impressions.
std::string RudaraAnalytics::BullseyeTicketImpressionEvent(const metagame::PurchasePackData& pack) {
  const std::string impressionId = foundation::UniqueId::Generate().ToString();
  SendImpression(pack, "BullseyeMainScreen", metagame::ProductKind::BullseyeTicket,
                 catalog::ImpressionKind::OTHER, impressionId);
  return impressionId;
}

void RudaraAnalytics::ClickedBullseyeButtonEvent(std::string_view eventId, int32_t matchCount) {
  Log("ClickedBullseyeButton", [&] {
    return json::Object({{"EventId", eventId}, {"MatchCount", matchCount}});
  });
}

void RudaraAnalytics::BullseyeFindMatchBeingCalledMoreThanOnce(std::string_view flow) {
  Log("BullseyeFindMatchBeingCalledMoreThanOnce", [&] { return json::Object({{"Flow", flow}}); });
}

void RudaraAnalytics::StartBullseyeMatchEvent(std::string_view eventId, std::string_view matchId,
                                              int32_t matchCount, int32_t trophies) {
  Log("StartBullseyeMatch", [&](const PlayerFacts& player) {
    return BullseyeKeys(eventId, matchId, matchCount, trophies, player);
  });
}

void RudaraAnalytics::FinishBullseyeMatchEvent(std::string_view eventId, std::string_view matchId,
                                               int32_t matchCount, int32_t score, int32_t prize,
                                               int32_t trophies) {
  // Repeats the keys of the start event and adds the result, so start and finish can be joined by
  // MatchId.
  Log("FinishBullseyeMatch", [&](const PlayerFacts& player) {
    return Merge({BullseyeKeys(eventId, matchId, matchCount, trophies, player),
                  json::Object({{"Score", score}, {"Prize", prize}})});
  });
}

void RudaraAnalytics::StartMinigameMatch(const MinigameEntry& entry) {
  // Checked before Send, so an undefined entry type throws to the caller and no message is built.
  // The comparison is by exact text.
  if (entry.EntryType == "Undefined") throw core::Argument("unsupported mini game entry type");
  Send([&](const PlayerFacts& player) {
    return catalog::StartMinigameMatch{.player_info = CreatePlayerInfo(player),
                                       .minigame_type = std::string(entry.MinigameType),
                                       .entry_type = std::string(entry.EntryType),
                                       .sku_code = std::string(entry.Sku),
                                       .hard_currency_cost = entry.Gems,
                                       .soft_currency_cost = entry.Coins,
                                       .match_id = std::string(entry.MatchId),
                                       .event_id = std::string(entry.EventId),
                                       .match_count = entry.MatchCount};
  });
}

void RudaraAnalytics::BullseyeChallengeFinished(const BullseyeChallenge& challenge,
                                                const metagame::MetagameBagPrize& prize, int32_t bagsEarned,
                                                bool playerDisconnected) {
  Send([&](const PlayerFacts& player) {
    // The shared builder fills in the scores, balls and costs; the outcome known only at the end
    // is added on top.
    catalog::BullseyeChallengeFinished message = BullseyeMessage(challenge, player);
    message.bags_earned = bagsEarned;
    message.rewards_won = ConvertRewardItems(prize);
    message.player_disconnected = playerDisconnected;
    return message;
  });
}

void RudaraAnalytics::BullseyeChallengeCancelled(const BullseyeChallenge& challenge) {
  // Sends the same message type as a finished challenge, but does not set bags_earned, rewards_won
  // or player_disconnected, which keep the defaults of the message.
  Send([&](const PlayerFacts& player) { return BullseyeMessage(challenge, player); });
}

void RudaraAnalytics::BossModeMatchStarted(const BossModeMatchStartedData& match) {
  Log("BossModeMatchStarted", [&] { return BossModeMatchAnalyticsParameters::Started(match); });
}

void RudaraAnalytics::BossModeMatchFinished(const BossModeMatchFinishedData& match) {
  Log("BossModeMatchFinished", [&] { return BossModeMatchAnalyticsParameters::Finished(match); });
}

}  // namespace analytics
