/*
 * Remembers facts about the current match under text keys and builds the match events from them.
 * One of the Set...MatchMemory methods must run first, since the start, result and cancel events
 * read the match type or id from that memory. Stamina, signature moves and serve strokes are added
 * during play. WonMatch and LostMatch both lead to ReportResult, which sends the events and the
 * currency changes but does not clear the memory. ResetMatchMemory therefore belongs after the
 * result, as in MatchCancelled, which sends its event first.
 */
#include "analytics/catalog/power_up_var.h"
#include "analytics/milestone_tracker.h"
#include "analytics/reporting.h"
#include "configuration/app_preferences.h"
#include "configuration/runtime_configuration.h"
#include "engine/input/input.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/netcode/messages/match_ended_message.h"
#include "metagame/model/metagame_config_collection.h"

namespace analytics {

// Returns one player's attributes as JSON, with `side` before each key.
static std::string AttributesText(const std::string& side, const match::PhysicsAttributes& attributes) {
  // The attributes are written out as text, so the surrounding event holds them as one string
  // value and not as a nested object.
  return json::Write(json::Object({{side + "Stamina", attributes.Stamina},
                                   {side + "CharacterSpeed", attributes.CharacterSpeed},
                                   {side + "ForehandPower", attributes.ForehandAttributes.Power},
                                   {side + "ForehandAccuracy", attributes.ForehandAttributes.Accuracy},
                                   {side + "BackhandPower", attributes.BackhandAttributes.Power},
                                   {side + "BackhandAccuracy", attributes.BackhandAttributes.Accuracy},
                                   {side + "ServePower", attributes.ServeAttributes.Power},
                                   {side + "ServeAccuracy", attributes.ServeAttributes.Accuracy},
                                   {side + "VolleyPower", attributes.VolleyAttributes.Power},
                                   {side + "VolleyAccuracy", attributes.VolleyAttributes.Accuracy}}));
}

// A profile without physics attributes gives an empty JSON object, so the field can still be
// parsed.
static std::string StatsText(const std::string& side, const match::PlayerGameplayProfile& profile) {
  return profile.AttributesWrapper.Physics ? AttributesText(side, *profile.AttributesWrapper.Physics) : "{}";
}

// The id and level come from the profile. Whether the move was used is passed in, because the
// caller looks that up in the match memory.
static std::string SignatureMoveText(const std::string& side, const match::PlayerGameplayProfile& profile,
                                     bool isTriggered) {
  return json::Write(json::Object({{side + "SignatureMoveId", profile.SignatureMove.SignatureMoveId},
                                   {side + "SignatureMoveLevel", profile.SignatureMove.Level},
                                   {side + "SignatureMoveTriggered", isTriggered}}));
}

// Takes the first equipped item of type CHARACTER. With none equipped, the result is a default
// json::Value in place of an id.
static json::Value CharacterOf(const match::PlayerGameplayProfile& profile) {
  const auto character =
      std::ranges::find(profile.EquippedItems, match::ItemType::CHARACTER, &match::PlayerItem::Type);
  return character == profile.EquippedItems.end() ? json::Value() : json::Value(character->Id);
}

// Maps each booster to its initial amount, not to what is left. If an id occurs twice, the later
// amount replaces the earlier one.
static Counts BoostersOf(const match::PlayerGameplayProfile& profile) {
  Counts boosters;
  for (const match::PlayerBooster& booster : profile.Boosters)
    boosters[booster.BoosterId] = booster.InitialAmount;
  return boosters;
}

// Asks the BoosterName function first, when one is set, and otherwise looks in the configuration
// documents. With no documents or an unknown id, the name is empty. Documents that are present
// must have their BoostersConfig set.
static std::string PowerUpName(const PlayerCollection& owned, std::string_view boosterId) {
  if (owned.BoosterName) return owned.BoosterName(boosterId);
  const auto* booster =
      owned.Documents ? owned.Documents->BoostersConfig->GetBoosterConfig(boosterId) : nullptr;
  return booster ? booster->Name : std::string();
}

// Builds the keys shared by the start events. The match id is passed in but the type comes from
// memory, so the memory must be set before the match start is reported.
json::Value RudaraAnalytics::MatchKeys(std::string_view matchId, const match::PlayerGameplayProfile& player,
                                       const match::PlayerGameplayProfile& opponent,
                                       const PlayerFacts& facts) const {
  const Counts boosters = BoostersOf(player);
  Counts powerUps;
  // The player's collection is fetched just when there are boosters to sort.
  if (!boosters.empty()) {
    const PlayerCollection owned = Collection();
    // Power-ups are listed twice, here and among all the boosters. With boosters A: 2 and B: 1,
    // where B alone is a power-up, PlayerBoosters has both and PlayerPowerUps has B: 1. Without
    // documents the second list stays empty.
    for (const auto& [id, amount] : boosters)
      if (owned.Documents && owned.Documents->BoostersConfig->IsPowerUp(id)) powerUps[id] = amount;
  }
  return json::Object({{"MatchId", matchId},
                       {"MatchCount", facts.TotalMatches},
                       {"MatchType", StoredText("matchType")},
                       {"PlayerTrophies", facts.Trophies},
                       {"PlayerDeck", StringfyDeck(player.EquippedItems)},
                       {"PlayerSkin", FormatEmptyId(player.EquippedSkin)},
                       {"PlayerBoosters", StringfyDictionary(boosters)},
                       {"PlayerPowerUps", StringfyDictionary(powerUps)},
                       {"PlayerStats", StatsText("Player", player)},
                       {"PlayerMu", player.Mu},
                       {"PlayerSigma", player.Sigma},
                       {"OpponentId", opponent.PlayerId},
                       {"OpponentTrophies", opponent.Trophies},
                       {"OpponentDeck", StringfyDeck(opponent.EquippedItems)},
                       {"OpponentSkin", FormatEmptyId(opponent.EquippedSkin)},
                       {"OpponentBoosters", StringfyDictionary(BoostersOf(opponent))},
                       {"OpponentStats", StatsText("Opponent", opponent)},
                       {"OpponentMu", opponent.Mu},
                       {"OpponentSigma", opponent.Sigma},
                       {"BotSkill", opponent.BotSkill},
                       {"IsBot", opponent.IsBot()},
                       {"HighestUnlockedTour", facts.HighestTour},
                       {"PlayerLeague", facts.League},
                       {"PlayerLeagueId", facts.LeagueId},
                       {"Region", Region(facts)},
                       {"Locale", Locale()}});
}

// Combines the match memory, the player's current facts and the finished match. Memory must still
// hold this match's values, so it cannot be reset before the result events are built.
json::Value RudaraAnalytics::ResultKeys(const FinishedMatch& match, const PlayerFacts& player) const {
  const auto wasTriggered = [&](std::string_view name) { return _boolMemory.Get(name); };
  // ElapsedTime counts from the moment StartMemory stored startTimestamp: with a start of 100 and
  // a current time of 130.5 it is 30.5. It is worked out anew each time these keys are built, so
  // events of the same match can differ slightly.
  return json::Object(
      {{"MatchId", StoredText("matchId")},
       {"MatchType", StoredText("matchType")},
       {"ElapsedTime", Now() - _floatMemory.Get("startTimestamp")},
       {"MatchCount", player.TotalMatches},
       {"TotalWins", player.Wins},
       {"Tour", _intMemory.Get("tour")},
       {"HighestUnlockedTour", player.HighestTour},
       {"PlayerTrophies", player.Trophies},
       {"Region", Region(player)},
       {"Locale", Locale()},
       {"PlayerDeck", StringfyDeck(match.Player.EquippedItems)},
       {"PlayerLeague", player.League},
       {"PlayerLeagueId", player.LeagueId},
       {"PlayerInitialStamina", _floatMemory.Get("playerStaminaStart")},
       {"PlayerFinalStamina", _floatMemory.Get("playerStaminaEnd")},
       {"OpponentInitialStamina", _floatMemory.Get("opponentStaminaStart")},
       {"OpponentFinalStamina", _floatMemory.Get("opponentStaminaEnd")},
       {"CharacterID", CharacterOf(match.Player)},
       {"CharacterTrophiesAfter", match.PlayerResult.Trophies},
       {"OpponentCharacterTrophiesAfter", match.OpponentResult.Trophies},
       {"OpponentCharacterID", CharacterOf(match.Opponent)},
       {"PlayerStateOverrideCount", _intMemory.Get("playerStateOverride")},
       {"BallStateOverrideCount", _intMemory.Get("ballStateOverride")},
       {"PlayerStats", StatsText("Player", match.Player)},
       {"OpponentStats", StatsText("Opponent", match.Opponent)},
       {"PlayerSignatureMove",
        SignatureMoveText("Player", match.Player, wasTriggered("playerSignatureMoveTriggered"))},
       {"OpponentSignatureMove",
        SignatureMoveText("Opponent", match.Opponent, wasTriggered("opponentSignatureMoveTriggered"))},
       {"PointWinnerArray", match.PointWinners},
       {"SignatureMoveStateArray", match.SignatureMoveStates}});
}

// Sends one event for each side. The side's name begins both the event name and its keys, as in
// PlayerGameplayStats and PlayerStats.
void RudaraAnalytics::SendGameplayStats(const match::PlayerGameplayProfile& player,
                                        const match::PlayerGameplayProfile& opponent) {
  // The list holds pointers, so the profiles themselves are not copied.
  for (const auto& [side, profile] :
       {std::pair<std::string, const match::PlayerGameplayProfile*>{"Player", &player},
        {"Opponent", &opponent}})
    Log(side + "GameplayStats", [&] {
      json::Value stats = json::Object({{side + "Stats", StatsText(side, *profile)}});
      // A structured binding has to name all four parts, although just the first two are used
      // below.
      const auto& [physics, deck, strings, character] = profile->AttributesWrapper;
      // Without physics or deck values the timings cannot be worked out, so the event carries the
      // attributes text alone.
      if (!physics || !deck) return stats;
      // The deck's times are divided by the character's speed, so a faster character gets shorter
      // ones: a response time of 0.6 at speed 1.5 is sent as 0.4. This needs a speed other than
      // zero.
      const float speed = physics->CharacterSpeed;
      return Merge(
          {stats,
           json::Object({{side + "ResponseTime", deck->ResponseTime / speed},
                         {side + "UnableToSwing", deck->UnableToSwing / speed},
                         {side + "MinRecoverTime", deck->MinRecoverTime / speed},
                         {side + "MaxRecoverTime", deck->MaxRecoverTime / speed},
                         {side + "ReceiveTimeSurplusThreshold", deck->ReceiveTimeSurplusThreshold / speed},
                         {side + "MaxPenalizedHandicapTime", deck->MaxPenalizedHandicapTime / speed}})});
    });
}

// Sends one event for each entry in the result's booster list, apart from the one id skipped
// below.
void RudaraAnalytics::SendPowerUpStats(const match::EndMatchPlayerResult& result) {
  for (const match::EndMatchConsumedBoosters& booster : result.Boosters) {
    if (booster.Id == metagame::MetagameBoostersConfig::kDoubleSPBoosterId) continue;
    Log("PlayerPowerUpGameplayStats", [&] {
      // The balance before is the amount available, and the consumed amount is a positive delta: 5
      // available and 2 consumed leave a balance of 3.
      return json::Object({{"MatchId", StoredText("matchId")},
                           {"MatchType", StoredText("matchType")},
                           {"PowerUpId", booster.Id},
                           {"PowerUpName", PowerUpName(Collection(), booster.Id)},
                           {"PowerUpTier", ""},
                           {"PowerUpBalanceBefore", booster.AmountAvailable},
                           {"PowerUpBalanceAfter", booster.AmountAvailable - booster.AmountConsumed},
                           {"PowerUpDelta", booster.AmountConsumed}});
    });
  }
}

// Every kind of match ends with these events.
void RudaraAnalytics::ReportResult(const FinishedMatch& match, bool isWinner, bool isForfeit,
                                   const ModeKeys& modeKeys) {
  // Sent ahead of the result events, and again here although the start events have already sent
  // them once.
  SendGameplayStats(match.Player, match.Opponent);
  // Club slam matches send no power-up stats.
  if (StoredText("matchType") != "ClubSlamMatch") SendPowerUpStats(match.PlayerResult);
  // Builds the keys that the abandoned, won or lost, and finished events share. The mode's own
  // keys are merged with the common ones.
  const auto keys = [&](const PlayerFacts& player) {
    json::Value all = Merge({ResultKeys(match, player), modeKeys(player)});
    // The score sent is the loser's in both cases: the player's own after a defeat, the opponent's
    // after a win.
    if (!isWinner) return Merge({all, json::Object({{"PlayerScore", float(match.PlayerResult.Score)}})});
    return Merge({all, json::Object({{"OpponentScore", float(match.OpponentResult.Score)},
                                     {"OpponentAbandoned", isForfeit}})});
  };
  // A player who gives up gets AbandonedMatch in addition to LostMatch and MatchFinished. When the
  // opponent gives up, there is no extra event, just OpponentAbandoned set to true.
  if (!isWinner && isForfeit) Log("AbandonedMatch", keys);
  Log(isWinner ? "WonMatch" : "LostMatch", keys);
  // Sent after wins and defeats alike, so IsWinner is added to tell them apart. The builder reads
  // the remote configuration, so the configuration service must be set.
  Log("MatchFinished", [&](const PlayerFacts& player) {
    const auto& calibration = _services.Configuration->RemoteConfiguration().SwipeCalibration;
    // A player who has stored no sensitivity is reported with the configured default.
    const float sensitivity =
        configuration::RudaraAppPreferences().GetSwipeSensitivity().value_or(calibration.DefaultValue);
    // Holds the strokes gathered since ResetMatchMemory last cleared them.
    json::Value strokes = json::Array();
    for (const ServeStrokeInputAnalyticsDTO& serve : _matchServeStrokeInputs) strokes.Add(serve.ToJson());
    // The sensitivity is limited to the configured range before it is sent. If the range were 1 to
    // 3, a stored 5 would be sent as 3.
    const json::Value serves = json::Object(
        {{"dpi", input::Input::Dpi()},
         {"sensitivity", std::min(std::max(sensitivity, calibration.MinRange), calibration.MaxRange)},
         {"strokeInputs", strokes}});
    // Stays a default value for a match without football data, and Merge below is still given it.
    json::Value football;
    if (const auto* goals = match.Football)
      football = json::Object({{"IsFootballMatch", goals->IsFootballMatch},
                               {"PlayerGoalsScored", goals->PlayerGoalsScored},
                               {"PlayerGoalPoints", goals->PlayerGoalPoints},
                               {"OpponentGoalsScored", goals->OpponentGoalsScored},
                               {"OpponentGoalPoints", goals->OpponentGoalPoints}});
    // The time scales fall back to 1 when memory holds no measurement. The serve data is written
    // as text, like the player stats.
    return Merge({keys(player),
                  json::Object({{"IsWinner", isWinner},
                                {"serveInfo", json::Write(serves)},
                                {"EngineTimeScaleExpected", _floatMemory.TryGet("timeScaleExpected", 1)},
                                {"EngineTimeScaleMin", _floatMemory.TryGet("timeScaleMin", 1)},
                                {"EngineTimeScaleMax", _floatMemory.TryGet("timeScaleMax", 1)}}),
                  football});
  });
  EvaluateMilestones();
  // The winner's amount is the tour's whole prize, which includes their own fee. Adding the loser's amount,
  // minus the same fee, leaves what the winner has gained.
  const bool hasWonTour = isWinner && _stringMemory.TryGet("matchType", {}) == "BetMatch";
  // With a fee of 100 and a prize of 200, the winner's 200 and the loser's -100 make 100. A loser
  // reports their own -100 unchanged.
  const int32_t coins =
      match.PlayerResult.SoftCurrencyDelta + (hasWonTour ? match.OpponentResult.SoftCurrencyDelta : 0);
  const json::Value more =
      json::Object({{"IsFootballMatch", match.Football && match.Football->IsFootballMatch},
                    {"MatchType", OrNull(_stringMemory.TryGet("matchType", {}))}});
  // A change of zero sends no currency event.
  if (coins) CoinsVariation(coins, "MatchLost", more);
  // Gems need no correction for the fee, so the player's own change is used as it is.
  if (const int32_t gems = match.PlayerResult.HardCurrencyDelta) GemsVariation(gems, "MatchCost", more);
}

// The player's rating after the match comes from the current facts, but the opponent's comes from
// the result. PlayerMu and PlayerSigma are thus the new values only if the facts were updated
// before this is built. The Before values come from the match profiles.
static json::Value RatingKeys(const FinishedMatch& match, const PlayerFacts& player) {
  return json::Object({{"PlayerMu", player.Mu},
                       {"PlayerSigma", player.Sigma},
                       {"OpponentMu", match.OpponentResult.Mu},
                       {"OpponentSigma", match.OpponentResult.Sigma},
                       {"PlayerMuBefore", match.Player.Mu},
                       {"PlayerSigmaBefore", match.Player.Sigma},
                       {"OpponentMuBefore", match.Opponent.Mu},
                       {"OpponentSigmaBefore", match.Opponent.Sigma},
                       {"PlayerTrophiesAfter", match.PlayerResult.Trophies},
                       {"TrophyDelta", match.PlayerResult.TrophiesDelta}});
}

// Has values for four of the stored types. PartyMatch, BullseyeMatch, BossModeMatch and a missing
// type all give MATCH_TYPE_INVALID, because an empty optional equals no text.
static catalog::MatchType GetMatchType(const std::optional<std::string>& matchType) {
  using enum catalog::MatchType;
  if (matchType == "BetMatch") return BET_MATCH;
  if (matchType == "TournamentMatch") return TOURNAMENT_MATCH;
  if (matchType == "FriendMatch") return FRIEND_MATCH;
  return matchType == "ClubSlamMatch" ? CLUB_SLAM_MATCH : MATCH_TYPE_INVALID;
}

// The common start of each kind of match. Empty texts are stored as nullopt, so a later TryGet can
// tell a missing value from a real one.
void RudaraAnalytics::StartMemory(int32_t tourNumber, std::string_view matchType, std::string_view matchId,
                                  std::string_view region, std::string_view playerGameId,
                                  std::string_view opponentPublicId) {
  _stringMemory.Set("matchId", NulloptIfEmpty(matchId));
  _stringMemory.Set("region", NulloptIfEmpty(region));
  _stringMemory.Set("opponentId", NulloptIfEmpty(opponentPublicId));
  _stringMemory.Set("matchType", NulloptIfEmpty(matchType));
  _stringMemory.Set("gameId", NulloptIfEmpty(playerGameId));
  _intMemory.Set("tour", tourNumber);
  // ResultKeys subtracts this from the current time, so the call should come when the match
  // begins.
  _floatMemory.Set("startTimestamp", Now());
  // ResetMatchMemory does not touch these counts, so they have to go back to zero here or they
  // would carry over from the previous match.
  for (const char* name : {"playerStateOverride", "ballStateOverride"}) _intMemory.Set(name, 0);
  // Starts from 1, the same value ReportResult falls back on.
  SetTimeScaleMonitoringResults(1, 1, 1);
}

// The type stored here matters beyond its label: ReportResult and CurrencyReSyncEvent compare it
// with this text to decide how the entry fee is counted.
void RudaraAnalytics::SetMatchMemory(int32_t tourNumber, std::string_view matchId, std::string_view region,
                                     std::string_view playerGameId, std::string_view opponentPublicId) {
  StartMemory(tourNumber, "BetMatch", matchId, region, playerGameId, opponentPublicId);
}

void RudaraAnalytics::SetFriendMatchMemory(int32_t tourNumber, std::string_view matchId,
                                           std::string_view region, std::string_view playerGameId,
                                           std::string_view opponentPublicId) {
  StartMemory(tourNumber, "FriendMatch", matchId, region, playerGameId, opponentPublicId);
  StartTimer("friendMatchmakingTimestamp");    // runs until the player has entered the match
  _longMemory.Set("matchmakingTimestamp", 0);  // friends need no search
}

// Does all that the other overload does and also stores the tour's text id. ResetMatchMemory
// leaves that id in place, so it lasts until it is set again.
void RudaraAnalytics::SetFriendMatchMemory(std::string_view tourId, int32_t tourNumber,
                                           std::string_view matchId, std::string_view region,
                                           std::string_view playerGameId, std::string_view opponentPublicId) {
  SetFriendMatchMemory(tourNumber, matchId, region, playerGameId, opponentPublicId);
  _stringMemory.Set("tourId", NulloptIfEmpty(tourId));
}

// A club slam match has no tour number, so 0 is stored. The party, tournament, bullseye and boss
// modes do the same.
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
  // StartMemory knows nothing of this flag. ResetMatchMemory clears it, so it does not outlast the
  // match.
  _boolMemory.Set("IsTryAgain", isTryAgain);
  StartMemory(0, "TournamentMatch", matchId, region, playerGameId, opponentPublicId);
}

// No opponent is passed in for this mode, so kEmptyId stands in its place.
void RudaraAnalytics::SetBullseyeMatchMemory(std::string_view matchId, std::string_view region,
                                             std::string_view playerGameId) {
  StartMemory(0, "BullseyeMatch", matchId, region, playerGameId, kEmptyId);
}

void RudaraAnalytics::SetBossModeMatchMemory(std::string_view matchId, std::string_view region,
                                             std::string_view playerGameId,
                                             std::string_view opponentPublicId) {
  StartMemory(0, "BossModeMatch", matchId, region, playerGameId, opponentPublicId);
}

// Each call replaces both values, so the last call before the result supplies the final stamina.
// Starting or resetting a match leaves them unchanged, so they must be set for every match.
void RudaraAnalytics::SetLocalPlayerStaminaMemory(float initialStamina, float currentStamina) {
  _floatMemory.Set("playerStaminaStart", initialStamina);
  _floatMemory.Set("playerStaminaEnd", currentStamina);
}

void RudaraAnalytics::SetOpponentStaminaMemory(float initialStamina, float currentStamina) {
  _floatMemory.Set("opponentStaminaStart", initialStamina);
  _floatMemory.Set("opponentStaminaEnd", currentStamina);
}

// Neither StartMemory nor ResetMatchMemory clears this flag. It must be set for each match, also
// when it is false, or the previous value is reported. The same holds for the opponent's flag.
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

// The keys must stay the same as those written by SetPracticeMemory, or a value from an earlier
// practice would remain.
void RudaraAnalytics::ResetPracticeMemory() {
  for (const char* key : {"elapsedTime", "totalPoints", "ballsWithPoints", "ballsWithoutPoints"})
    _intMemory.Reset(key);
}

// Clears the ids, the type, the tour, the start time and the time scales. The region and the
// override counts are left, since StartMemory writes them again for the next match.
void RudaraAnalytics::ResetMatchMemory() {
  for (const char* key : {"matchId", "opponentId", "matchType", "gameId"}) _stringMemory.Reset(key);
  _intMemory.Reset("tour");
  for (const char* key : {"startTimestamp", "timeScaleExpected", "timeScaleMin", "timeScaleMax"})
    _floatMemory.Reset(key);
  _boolMemory.Reset("IsTryAgain");
  // Without this, the next MatchFinished would also contain the strokes of this match.
  _matchServeStrokeInputs.clear();
}

void RudaraAnalytics::MatchCancelled() {
  Log("MatchCancelled", [&](const PlayerFacts& player) {
    return json::Object({{"MatchId", StoredText("matchId")},
                         {"MatchType", StoredText("matchType")},
                         {"Locale", Locale()},
                         {"Region", Region(player)}});
  });
  // Must follow the event, which reads the match id and type from the memory cleared here.
  ResetMatchMemory();
}

void RudaraAnalytics::StartMatchEvent(int32_t tourNumber, std::string_view matchId,
                                      const match::PlayerGameplayProfile& player,
                                      const match::PlayerGameplayProfile& opponent) {
  SendGameplayStats(player, opponent);
  const auto keys = [&](const PlayerFacts& facts) {
    return Merge({MatchKeys(matchId, player, opponent, facts),
                  json::Object({{"Tour", tourNumber},
                                {"CharacterTrophies", facts.CharacterTrophies},
                                {"OpponentCharacterTrophies", opponent.Trophies}})});
  };
  // Both start events use the same builder, so a first match has identical keys under two names.
  Log("StartMatch", keys);
  // The first match is recognised by a count of zero, so this must be called before the match is
  // added to the player's total. It is sent in addition to StartMatch.
  if (_services.Module && PlayerOrNobody().TotalMatches == 0) Log("StartMatchFirst", keys);
}

// Tour holds the tour's text id here, while StartMatchEvent sends a number. The character trophies
// and the event for a first match are left out.
void RudaraAnalytics::StartFriendMatchEvent(std::string_view tourId, std::string_view matchId,
                                            const match::PlayerGameplayProfile& player,
                                            const match::PlayerGameplayProfile& opponent) {
  SendGameplayStats(player, opponent);
  Log("StartMatch", [&](const PlayerFacts& facts) {
    return Merge({MatchKeys(matchId, player, opponent, facts), json::Object({{"Tour", tourId}})});
  });
}

// The forfeit flag is the opponent's here and the player's own in LostMatch, so in both it says
// whether the losing side gave up.
void RudaraAnalytics::WonMatch(const FinishedMatch& match) {
  ReportResult(match, true, match.OpponentResult.Forfeited,
               [&](const PlayerFacts& player) { return RatingKeys(match, player); });
}

void RudaraAnalytics::LostMatch(const FinishedMatch& match) {
  ReportResult(match, false, match.PlayerResult.Forfeited,
               [&](const PlayerFacts& player) { return RatingKeys(match, player); });
}

// Sends the local balances beside those in the match result, together with the balance the player
// should have locally, so that differences show up. Friend matches send nothing.
void RudaraAnalytics::CurrencyReSyncEvent(const match::EndMatchPlayerResult& result, bool wonMatch) {
  const std::optional<std::string> matchType = _stringMemory.TryGet("matchType", {});
  if (matchType == "FriendMatch") return;
  Log("CurrencyResync", [&](const PlayerFacts& player) {
    // Stay 0 for types other than bet and tournament matches, so a 0 there does not mean an empty
    // balance.
    int64_t expectedCoins = 0, expectedGems = 0;
    if (matchType == "BetMatch" || matchType == "TournamentMatch") {
      const PlayerCollection owned = Collection();
      int32_t entry = player.TournamentEntryCost;
      // A bet match takes its fee from the tour in the result, or 0 without a tour configuration.
      // A tournament keeps the player's own entry cost.
      if (matchType == "BetMatch")
        entry = owned.Documents && owned.Documents->TourConfig
                    ? owned.Documents->TourConfig->GetTourById(result.TourId).EntryFee
                    : 0;
      // The winner's change is the whole prize including their fee, so the fee is taken off. With
      // 500 coins, a prize of 200 and a fee of 100, a winner should have 600. A loser's -100
      // already is the fee, which gives 400.
      expectedCoins = player.Coins + result.SoftCurrencyDelta - (wonMatch ? entry : 0);
      expectedGems = player.Gems + result.HardCurrencyDelta;
    }
    return json::Object({{"LocalSoft", player.Coins},
                         {"LocalHard", player.Gems},
                         {"LocalTrophies", player.Trophies},
                         {"RemoteSoft", result.SoftCurrency},
                         {"RemoteHard", result.HardCurrency},
                         {"RemoteTrophies", result.Trophies},
                         {"RemoteDiffSoft", result.SoftCurrencyDelta},
                         {"RemoteDiffHard", result.HardCurrencyDelta},
                         {"RemoteDiffTrophies", result.TrophiesDelta},
                         {"MatchId", StoredText("matchId")},
                         {"MatchType", OrNull(matchType)},
                         {"ExpectedLocalSoft", expectedCoins},
                         {"ExpectedLocalHard", expectedGems},
                         {"TourId", result.TourId}});
  });
}

// Reports a power-up being used during a match, so delta is the amount taken away: 5 before and a
// delta of 2 leave 3. Match id, type and tour come from memory and must still be set.
void RudaraAnalytics::PowerUpVar(std::string_view boosterId, int32_t totalBefore, int32_t delta,
                                 const AffectedStat& affectedStat, std::string_view source,
                                 int32_t playerScore, int32_t opponentScore) {
  Send([&](const PlayerFacts& player) {
    return catalog::PowerUpVar{.player_info = CreatePlayerInfo(player),
                               .source = std::string(source),
                               .powerup_id = std::string(boosterId),
                               .powerup_name = PowerUpName(Collection(), boosterId),
                               .powerup_balance_before = totalBefore,
                               .powerup_balance_after = totalBefore - delta,
                               .powerup_delta = delta,
                               .affected_stat = std::string(affectedStat.StatName),
                               .stat_before = affectedStat.StatBefore,
                               .stat_after = affectedStat.StatAfter(),
                               .stat_delta = affectedStat.StatDelta,
                               .match_id = _stringMemory.TryGet("matchId", {}).value_or(""),
                               .match_type = GetMatchType(_stringMemory.TryGet("matchType", {})),
                               .match_tour = _intMemory.Get("tour"),
                               .player_score = playerScore,
                               .opponent_score = opponentScore};
  });
}

// Reports a change outside a match, where delta is added: a quantity of 5 and a delta of 2 give 7.
// The quantity must therefore be the one before the change. The match and stat fields keep their
// defaults.
void RudaraAnalytics::PowerUpVar(const metagame::BoosterInfo& booster, std::string_view source,
                                 std::string_view skuCode, int32_t delta) {
  Send([&](const PlayerFacts& player) {
    return catalog::PowerUpVar{.player_info = CreatePlayerInfo(player),
                               .source = std::string(source),
                               .sku_code = std::string(skuCode),
                               .powerup_id = booster.BoosterId,
                               .powerup_name = PowerUpName(Collection(), booster.BoosterId),
                               .powerup_balance_before = booster.Quantity,
                               .powerup_balance_after = booster.Quantity + delta,
                               .powerup_delta = delta};
  });
}

}  // namespace analytics
