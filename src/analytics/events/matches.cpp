#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::StartMemory(int32_t tourNumber, std::string_view matchType, std::string_view matchId,
                                  std::string_view region, std::string_view playerGameId,
                                  std::string_view opponentPublicId) {
  _stringMemory.Set("matchId", Given(matchId));
  _stringMemory.Set("region", Given(region));
  _stringMemory.Set("opponentId", Given(opponentPublicId));
  _stringMemory.Set("matchType", Given(matchType));
  _stringMemory.Set("gameId", Given(playerGameId));
  _intMemory.Set("tour", tourNumber);
  _floatMemory.Set("startTimestamp", Now());
  for (const char* name : {"playerStateOverride", "ballStateOverride"}) _intMemory.Set(name, 0);
  SetTimeScaleMonitoringResults(1, 1, 1);
}

void RudaraAnalytics::SetMatchMemory(int32_t tourNumber, std::string_view matchId, std::string_view region,
                                     std::string_view playerGameId, std::string_view opponentPublicId) {
  StartMemory(tourNumber, "BetMatch", matchId, region, playerGameId, opponentPublicId);
}

void RudaraAnalytics::SetFriendMatchMemory(int32_t tourNumber, std::string_view matchId,
                                           std::string_view region, std::string_view playerGameId,
                                           std::string_view opponentPublicId) {
  StartMemory(tourNumber, "FriendMatch", matchId, region, playerGameId, opponentPublicId);
}

void RudaraAnalytics::SetFriendMatchMemory(std::string_view tourId, int32_t tourNumber,
                                           std::string_view matchId, std::string_view region,
                                           std::string_view playerGameId, std::string_view opponentPublicId) {
  SetFriendMatchMemory(tourNumber, matchId, region, playerGameId, opponentPublicId);
  _stringMemory.Set("tourId", Given(tourId));
}

void RudaraAnalytics::SetClubSlamMatchMemory(std::string_view matchId, std::string_view region,
                                             std::string_view playerGameId,
                                             std::string_view opponentPublicId) {
  StartMemory(0, "ClubSlamMatch", matchId, region, playerGameId, opponentPublicId);
}

void RudaraAnalytics::SetPartyMatchMemory(std::string_view matchId, std::string_view region,
                                          std::string_view playerGameId, std::string_view opponentPublicId) {
  StartMemory(0, "PartyMatch", matchId, region, playerGameId, opponentPublicId);
}

void RudaraAnalytics::SetTournamentMatchMemory(std::string_view matchId, std::string_view region,
                                               std::string_view playerGameId,
                                               std::string_view opponentPublicId, bool isTryAgain) {
  _boolMemory.Set("IsTryAgain", isTryAgain);
  StartMemory(0, "TournamentMatch", matchId, region, playerGameId, opponentPublicId);
}

void RudaraAnalytics::SetBullseyeMatchMemory(std::string_view matchId, std::string_view region,
                                             std::string_view playerGameId) {
  StartMemory(0, "BullseyeMatch", matchId, region, playerGameId, kEmptyId);
}

void RudaraAnalytics::SetBossModeMatchMemory(std::string_view matchId, std::string_view region,
                                             std::string_view playerGameId,
                                             std::string_view opponentPublicId) {
  StartMemory(0, "BossModeMatch", matchId, region, playerGameId, opponentPublicId);
}

void RudaraAnalytics::SetLocalPlayerStaminaMemory(float initialStamina, float currentStamina) {
  _floatMemory.Set("playerStaminaStart", initialStamina);
  _floatMemory.Set("playerStaminaEnd", currentStamina);
}

void RudaraAnalytics::SetOpponentStaminaMemory(float initialStamina, float currentStamina) {
  _floatMemory.Set("opponentStaminaStart", initialStamina);
  _floatMemory.Set("opponentStaminaEnd", currentStamina);
}

void RudaraAnalytics::SetLocalPlayerSignatureMoveTriggerMemory(bool triggered) {
  _boolMemory.Set("playerSignatureMoveTriggered", triggered);
}

void RudaraAnalytics::SetOpponentSignatureMoveTriggerMemory(bool triggered) {
  _boolMemory.Set("opponentSignatureMoveTriggered", triggered);
}

void RudaraAnalytics::SetOnboardMemory(int32_t stage) { _intMemory.Set("tutorialStage", stage); }

void RudaraAnalytics::SetOnboardingStartMemory() { _floatMemory.Set("onboardingStart", Now()); }

void RudaraAnalytics::SetPracticeMemory(int32_t elapsedTime, int32_t totalPoints, int32_t ballsWithPoints,
                                        int32_t ballsWithoutPoints) {
  _intMemory.Set("elapsedTime", elapsedTime);
  _intMemory.Set("totalPoints", totalPoints);
  _intMemory.Set("ballsWithPoints", ballsWithPoints);
  _intMemory.Set("ballsWithoutPoints", ballsWithoutPoints);
}

void RudaraAnalytics::ResetPracticeMemory() {
  for (const char* key : {"elapsedTime", "totalPoints", "ballsWithPoints", "ballsWithoutPoints"})
    _intMemory.Reset(key);
}

void RudaraAnalytics::ResetMatchMemory() {
  for (const char* key : {"matchId", "opponentId", "matchType", "gameId"}) _stringMemory.Reset(key);
  _intMemory.Reset("tour");
  for (const char* key : {"startTimestamp", "timeScaleExpected", "timeScaleMin", "timeScaleMax"})
    _floatMemory.Reset(key);
  _boolMemory.Reset("IsTryAgain");
  _matchServeStrokeInputs.clear();
}

void RudaraAnalytics::MatchCancelled() {
  Log("MatchCancelled", [&](const PlayerFacts& player) {
    return json::Object({{"MatchId", Remembered("matchId")},
                         {"MatchType", Remembered("matchType")},
                         {"Locale", Locale()},
                         {"Region", Region(player)}});
  });
  ResetMatchMemory();
}

void RudaraAnalytics::StartMatchEvent(int32_t, std::string_view, const match::PlayerGameplayProfile&,
                                      const match::PlayerGameplayProfile&) {}

void RudaraAnalytics::StartFriendMatchEvent(std::string_view, std::string_view,
                                            const match::PlayerGameplayProfile&,
                                            const match::PlayerGameplayProfile&) {}

void RudaraAnalytics::WonMatch(const FinishedMatch&) {}

void RudaraAnalytics::LostMatch(const FinishedMatch&) {}

void RudaraAnalytics::CurrencyReSyncEvent(const match::EndMatchPlayerResult&, bool) {}

void RudaraAnalytics::PowerUpVar(std::string_view, int32_t, int32_t, const AffectedStat&, std::string_view,
                                 int32_t, int32_t) {}

void RudaraAnalytics::PowerUpVar(const metagame::BoosterInfo&, std::string_view, std::string_view, int32_t) {}

}  // namespace analytics
