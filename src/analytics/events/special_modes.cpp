#include "analytics/reporting.h"

namespace analytics {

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

static std::string ListText(const auto& elements) {
  json::Value list = json::Array();
  for (const auto& element : elements) list.Add(element);
  return json::Write(list);
}

json::Value BossModeMatchAnalyticsParameters::Started(const BossModeMatchStartedData& match) {
  return json::Object({{"variants", ListText(match.Variants)},
                       {"instanceId", match.InstanceId},
                       {"stage", match.Stage},
                       {"isReplayingLastStage", match.IsReplayingLastStage},
                       {"matchId", match.MatchId}});
}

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

void RudaraAnalytics::RequestedEnterPartyMatch(const metagame::PartyMatchInfo&) {}

void RudaraAnalytics::EnteredPartyMatchMatchmaking(const metagame::PartyMatchInfo&) {}

void RudaraAnalytics::PartyMatchMatchmakingError(const metagame::PartyMatchInfo&, std::string_view) {}

void RudaraAnalytics::MinimizedPartyMatchMatchmaking(const metagame::PartyMatchInfo&) {}

void RudaraAnalytics::PressedCancelPartyMatchMatchmaking(const metagame::PartyMatchInfo&) {}

void RudaraAnalytics::FoundMatchOnPartyMatchMatchmaking(const metagame::PartyMatchInfo&, std::string_view,
                                                        int32_t, float) {}

void RudaraAnalytics::EnteredMatchFromPartyMatchMatchmaking(const metagame::PartyMatchInfo&, std::string_view,
                                                            int32_t) {}

void RudaraAnalytics::StartPartyMatchEvent(const metagame::PartyMatchInfo&, std::string_view,
                                           const match::PlayerGameplayProfile&,
                                           const match::PlayerGameplayProfile&) {}

std::string RudaraAnalytics::BullseyeTicketImpressionEvent(const metagame::PurchasePackData&) { return {}; }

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
  Log("FinishBullseyeMatch", [&](const PlayerFacts& player) {
    return Merge({BullseyeKeys(eventId, matchId, matchCount, trophies, player),
                  json::Object({{"Score", score}, {"Prize", prize}})});
  });
}

void RudaraAnalytics::StartMinigameMatch(std::string_view, EnumName, std::string_view, int32_t, int32_t) {}

void RudaraAnalytics::BullseyeChallengeFinished(const metagame::MetagameBagPrize&, bool) {}

void RudaraAnalytics::BullseyeChallengeCancelled() {}

void RudaraAnalytics::BossModeMatchStarted(const BossModeMatchStartedData& match) {
  Log("BossModeMatchStarted", [&] { return BossModeMatchAnalyticsParameters::Started(match); });
}

void RudaraAnalytics::BossModeMatchFinished(const BossModeMatchFinishedData& match) {
  Log("BossModeMatchFinished", [&] { return BossModeMatchAnalyticsParameters::Finished(match); });
}

}  // namespace analytics
