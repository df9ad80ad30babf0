/*
 * Turns matchmaking, tour, league and rematch moments into named events with a JSON body, plus one
 * start-up event. Methods hand Log a name and usually a callback that builds the body; callbacks
 * that need player data receive it as PlayerFacts, the others take no argument. The search events
 * are tied together by the "matchmakingTimestamp" timer: PressedEnterTour starts it, later events
 * such as FoundMatch report the time since then, and EnteredMatchFromMatchmaking sets it back to
 * zero. Called out of order, they would not measure the current search. TourUnlocked also sends
 * attribution events.
 */
#include "analytics/reporting.h"
#include "foundation/time/clock.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace analytics {

// Builds the fields shared by both league standing events. The old league comes from the arguments
// and the next one from player, so the facts must already hold the new league when the event is
// logged. A move from league A to B needs oldLeagueType A and player.League B.
static json::Value LeagueStandingKeys(int32_t playersInLeague, std::string_view oldLeagueType,
                                      std::string_view oldLeagueId, bool advanced,
                                      const PlayerFacts& player) {
  return json::Object({{"Ranking", player.LeaguePosition},
                       {"TotalWinnings", player.Wins},
                       {"TotalPlayersInLeague", playersInLeague},
                       {"PlayerLeague", oldLeagueType},
                       {"PlayerLeagueId", oldLeagueId},
                       {"Advanced", advanced},
                       {"PlayerNextLeague", player.League},
                       {"PlayerNextLeagueId", player.LeagueId}});
}

// Common body for cancelling and minimizing. ElapsedTime is worked out when the body is built, so
// a search that is minimized and later cancelled reports two times counted from the same start.
json::Value RudaraAnalytics::MatchmakingKeys(int32_t tourNumber, const PlayerFacts& player) const {
  return json::Object({{"ElapsedTime", MillisecondsSince("matchmakingTimestamp")},
                       {"MatchType", "BetMatch"},
                       {"Locale", Locale()},
                       {"Tour", tourNumber},
                       {"CharacterTrophies", player.CharacterTrophies},
                       {"TotalTrophies", player.Trophies},
                       {"Region", Region(player)}});
}

void RudaraAnalytics::PressedPlayOnMainMenu() { Log("PressedPlayOnMain"); }

// Reports an entry fee of 0. A tour with number 3 and 20 win trophies becomes the call (0, 3, 20),
// and the timer is started there, not here.
void RudaraAnalytics::PressedEnterTour(const metagame::TourConfig& tour) {
  PressedEnterTour(0, tour.TourNumber, tour.WinTrophies);
}

// Reports the fee as passed in, next to the coins held in the player facts at that moment. Nothing
// is deducted here.
void RudaraAnalytics::PressedEnterTour(int32_t entryFee, int32_t tourNumber, int32_t trophiesGainIfWin) {
  StartTimer("matchmakingTimestamp");
  // The callback captures the arguments by reference, here and in the other events, so it may only
  // run before the method returns.
  Log("PressedEnterTour", [&](const PlayerFacts& player) {
    return json::Object({{"EntryFee", entryFee},
                         {"Tour", tourNumber},
                         {"TrophiesGainIfWin", trophiesGainIfWin},
                         {"TotalTrophies", player.Trophies},
                         {"CoinsInWallet", player.Coins},
                         {"HighestUnlockedTour", player.HighestTour},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId},
                         {"IsTourMechanic", true},
                         {"CharacterTrophies", player.CharacterTrophies}});
  });
}

// Sends both a clock reading and the time since the tour was pressed. StringfyDictionary flattens
// the pings, so Ping is one field rather than a nested object.
void RudaraAnalytics::EnteredMatchmaking(int32_t tourNumber) {
  Log("EnteredMatchmaking", [&](const PlayerFacts& player) {
    return json::Object({{"EnteredTime", _services.Clock->UTCDateTimeNow()},
                         {"ElapsedTime", MillisecondsSince("matchmakingTimestamp")},
                         {"MatchType", "BetMatch"},
                         {"Locale", Locale()},
                         {"Tour", tourNumber},
                         {"TotalTrophies", player.Trophies},
                         {"Region", Region(player)},
                         {"Ping", StringfyDictionary(player.Pings)},
                         {"Mu", player.Mu},
                         {"Sigma", player.Sigma},
                         {"CharacterTrophies", player.CharacterTrophies}});
  });
}

// The opponent's figure goes out as OpponentCharacterTrophies, so its counterpart on the player's
// side is CharacterTrophies, not TotalTrophies. The timer is read but left running, because
// EnteredMatchFromMatchmaking still needs it.
void RudaraAnalytics::FoundMatch(int32_t tourNumber, int32_t opponentTrophies, float maxTTL, bool againstBot,
                                 int32_t matchQuality) {
  Log("FoundMatchOnMatchmaking", [&](const PlayerFacts& player) {
    return json::Object({{"ElapsedTime", MillisecondsSince("matchmakingTimestamp")},
                         {"MatchType", "BetMatch"},
                         {"Tour", tourNumber},
                         {"TotalTrophies", player.Trophies},
                         {"OpponentCharacterTrophies", opponentTrophies},
                         {"Locale", Locale()},
                         {"Region", Region(player)},
                         {"MaxTTL", maxTTL},
                         {"IsBot", againstBot},
                         {"MatchQuality", matchQuality},
                         {"CharacterTrophies", player.CharacterTrophies}});
  });
}

void RudaraAnalytics::PressedCancelMatchmaking(int32_t tourNumber) {
  Log("PressedCancelOnMatchmaking",
      [&](const PlayerFacts& player) { return MatchmakingKeys(tourNumber, player); });
}

// Does not touch the timer, so a match found after minimizing still counts from the press on the
// tour.
void RudaraAnalytics::MinimizedMatchmaking(int32_t tourNumber) {
  Log("MinimizedOnMatchmaking",
      [&](const PlayerFacts& player) { return MatchmakingKeys(tourNumber, player); });
}

// The value of opponentElo is sent as OpponentMu, beside PlayerMu. Renaming either key would break
// that pairing for readers of the event.
void RudaraAnalytics::EnteredMatchFromMatchmaking(int32_t tourNumber, std::string_view matchId,
                                                  int32_t opponentTrophies, bool opponentIsBot,
                                                  int32_t matchQuality, int32_t opponentElo,
                                                  int32_t opponentSigma) {
  Log("EnteredMatchFromMatchmaking", [&](const PlayerFacts& player) {
    return json::Object({{"MatchId", matchId},
                         {"MatchType", "BetMatch"},
                         {"MatchCount", player.TotalMatches},
                         {"Tour", tourNumber},
                         {"ElapsedTime", MillisecondsSince("matchmakingTimestamp")},
                         {"Locale", Locale()},
                         {"TotalTrophies", player.Trophies},
                         {"Region", Region(player)},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId},
                         {"IsBot", opponentIsBot},
                         {"MatchQuality", matchQuality},
                         {"PlayerMu", player.Mu},
                         {"PlayerSigma", player.Sigma},
                         {"OpponentMu", opponentElo},
                         {"OpponentSigma", opponentSigma},
                         {"CharacterTrophies", player.CharacterTrophies},
                         {"OpponentCharacterTrophies", opponentTrophies}});
  });
  // Must stay below Log, whose body still reads this timer. Cleared first, ElapsedTime would no
  // longer be counted from the press on the tour.
  _longMemory.Set("matchmakingTimestamp", 0);  // a rematch needs no search
}

// Carries the fields of MatchmakingKeys plus Error, but no ElapsedTime, so it does not depend on a
// started timer.
void RudaraAnalytics::MatchmakingError(std::string_view error, int32_t tourNumber) {
  Log("ErrorOnMatchmaking", [&](const PlayerFacts& player) {
    return json::Object({{"Error", error},
                         {"MatchType", "BetMatch"},
                         {"Locale", Locale()},
                         {"Tour", tourNumber},
                         {"CharacterTrophies", player.CharacterTrophies},
                         {"TotalTrophies", player.Trophies},
                         {"Region", Region(player)}});
  });
}

// startTime must come from the same clock and unit as Clock->Now(): a start of 1000 and a current
// time of 1012 give a duration of 12. No player facts are requested.
void RudaraAnalytics::GameInitialized(int64_t startTime) {
  Log("GameInitialized", [&] {
    return json::Object({{"UTCDateTime", _services.Clock->UTCDateTimeNow()},
                         {"InitializationDuration", _services.Clock->Now() - startTime}});
  });
}

// The trophy total is an argument, not player.Trophies, so the caller decides which total belongs
// to the event. The league fields do come from player.
static json::Value TourKeys(int32_t tourNumber, int32_t trophiesRequired, int32_t totalTrophies,
                            const PlayerFacts& player) {
  return json::Object({{"Tour", tourNumber},
                       {"TrophiesRequired", trophiesRequired},
                       {"TotalTrophies", totalTrophies},
                       {"PlayerLeague", player.League},
                       {"PlayerLeagueId", player.LeagueId}});
}

void RudaraAnalytics::TourUnlocked(int32_t tourNumber, int32_t trophiesRequired, int32_t totalTrophies) {
  Log("TourUnlocked", [&](const PlayerFacts& player) {
    return TourKeys(tourNumber, trophiesRequired, totalTrophies, player);
  });
  // The "TourUnlocked" event has been logged by now, so a null _singular skips only the
  // attribution events.
  if (!_singular) return;
  // This is 432000 seconds, so Now() and InstalledAt must both count in seconds for the comparison
  // below to hold.
  constexpr int64_t fiveDays = 5 * 86400;
  // The limit is inclusive: with InstalledAt at 1000000, an unlock at 1432000 still counts and one
  // at 1432001 does not. PlayerOrNobody is used because PlayerFacts are only handed to the
  // callback above.
  if (tourNumber == 4 && _services.Clock->Now() <= PlayerOrNobody().InstalledAt + fiveDays)
    SendAttributionEvent("Tour4_DSI5");
  // Sent whatever the tour number, so an early unlock of tour 4 sends "Tour4_DSI5" and then
  // "Tour4".
  SendAttributionEvent("Tour" + std::to_string(tourNumber));
}

// Uses the same body as TourUnlocked, so the two can be compared key by key, but sends no
// attribution event.
void RudaraAnalytics::TourLocked(int32_t tourNumber, int32_t trophiesRequired, int32_t totalTrophies) {
  Log("TourLocked", [&](const PlayerFacts& player) {
    return TourKeys(tourNumber, trophiesRequired, totalTrophies, player);
  });
}

// Tour is text here, while TourUnlocked and TourLocked put a number under the same key.
void RudaraAnalytics::TourRelocked(std::string_view tour) {
  Log("TourRelocked", [&] { return json::Object({{"Tour", tour}}); });
}

// Has its own event name and does not pass through TourUnlocked, so regaining a tour sends no
// attribution event and is not counted as an unlock.
void RudaraAnalytics::RelockedTourUnlocked(std::string_view tour) {
  Log("RelockedTourUnlocked", [&] { return json::Object({{"Tour", tour}}); });
}

void RudaraAnalytics::ClickedRematch(std::string_view tourId, bool wonMatch, int32_t playerPoints,
                                     int32_t opponentPoints) {
  // MatchId is not an argument but comes from the stored "matchId" text, which must still belong
  // to the match just played when this runs.
  Log("ClickedRematch", [&](const PlayerFacts& player) {
    return json::Object({{"TourId", tourId},
                         {"WonMatch", wonMatch},
                         {"PlayerPoints", playerPoints},
                         {"OpponentPoints", opponentPoints},
                         {"MatchId", StoredText("matchId")},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId},
                         {"Mu", player.Mu},
                         {"Sigma", player.Sigma},
                         {"Locale", Locale()},
                         {"Region", Region(player)},
                         {"Ping", StringfyDictionary(player.Pings)}});
  });
}

// Does not start the search timer; that happens in PressedEnterTour.
void RudaraAnalytics::ClickedFindNewMatch(std::string_view tourId, bool wonMatch) {
  Log("ClickedFindNewMatch", [&](const PlayerFacts& player) {
    return json::Object({{"TourId", tourId},
                         {"WonMatch", wonMatch},
                         {"Locale", Locale()},
                         {"Region", Region(player)},
                         {"Ping", StringfyDictionary(player.Pings)}});
  });
}

void RudaraAnalytics::ShowLeagueStandingWithPrize(int32_t playersInLeague, std::string_view oldLeagueType,
                                                  std::string_view oldLeagueId, bool advanced,
                                                  std::string_view bagType) {
  // Uses the same event name as the variant without a prize. Merge adds BagReward to the shared
  // fields, and the presence of that key tells the two apart.
  Log("ShowLeagueStanding", [&](const PlayerFacts& player) {
    return Merge({LeagueStandingKeys(playersInLeague, oldLeagueType, oldLeagueId, advanced, player),
                  json::Object({{"BagReward", bagType}})});
  });
}

void RudaraAnalytics::ShowLeagueStandingWithoutPrize(int32_t playersInLeague, std::string_view oldLeagueType,
                                                     std::string_view oldLeagueId, bool advanced) {
  Log("ShowLeagueStanding", [&](const PlayerFacts& player) {
    return LeagueStandingKeys(playersInLeague, oldLeagueType, oldLeagueId, advanced, player);
  });
}

// HighestUnlockedTour is filled from HighestTourId here, whereas PressedEnterTour fills the same
// key from HighestTour, so the values need not have the same form.
void RudaraAnalytics::RankingChangeAfterMatch(int32_t oldRanking, int32_t newRanking) {
  Log("RankingChangeAfterMatch", [&](const PlayerFacts& player) {
    return json::Object({{"NewRanking", newRanking},
                         {"OldRanking", oldRanking},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId},
                         {"TimeUntilLeagueFinishes", player.LeagueSecondsLeft},
                         {"MatchCount", player.TotalMatches},
                         {"HighestUnlockedTour", player.HighestTourId},
                         {"PlayerTrophies", player.Trophies}});
  });
}

void RudaraAnalytics::LogMatchmakingErrorAttributes(const json::Value& playerAttributes,
                                                    const json::Value& opponentAttributes) {
  // Both attribute sets are written out as JSON text first, so the event holds two strings instead
  // of nested objects, and a reader has to parse them again.
  Log("MatchmakingStringRecommendationError", [&] {
    return json::Object({{"player-attributes", json::Write(playerAttributes)},
                         {"opponent-attributes", json::Write(opponentAttributes)}});
  });
}

void RudaraAnalytics::SendLeaguePopupTabClicked(std::string_view tabName) {
  Log("LeaguePopupTabClicked", [&] { return json::Object({{"tabName", tabName}}); });
}

}  // namespace analytics
