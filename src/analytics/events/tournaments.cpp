/*
 * Builds and logs the tournament events, from browsing and registering through matchmaking and
 * match results to rewards and paid retries. Static helpers each return one group of keys, and the
 * event methods merge these with their own fields inside a lambda passed to Log or ReportResult.
 * The lambdas capture arguments by reference, so they must run before the event method returns.
 * PressedEnterTournamentMatch also starts the timer from which the later matchmaking events take
 * their elapsed time, so it has to come first. EnteredTournament additionally reports the currency
 * spent.
 */
#include "analytics/reporting.h"
#include "foundation/time/clock.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "metagame/model/leagues/player_tournament.h"

namespace analytics {

// The player's group in a tournament, and their place in it.
static json::Value BracketKeys(const metagame::PlayerTournament& tournament,
                               const metagame::TournamentBracket& bracket) {
  // The bracket must contain an entry for the player, since rank, score and match count are read
  // from it without a check. It is passed separately from the tournament so that callers can
  // report a bracket other than the last one.
  const metagame::TournamentPlayerEntry& entry = bracket.PlayerEntry();
  return json::Object({{"BracketId", bracket.BracketId},
                       {"BracketSize", bracket.Players.size()},
                       {"TournamentId", tournament.Id()},
                       {"TournamentLeague", tournament.LeagueType},
                       {"TournamentRound", core::Name(bracket.Round.RoundType)},
                       {"PlayerRanking", entry.Rank},
                       {"PlayerScore", entry.Score},
                       {"PlayerMatches", entry.TotalMatches}});
}

static json::Value WalletKeys(const PlayerFacts& player) {
  return json::Object({{"PlayerTrophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins}});
}

// Describes the player's current standing for events raised while looking around a joined
// tournament. It reads LastBracket() without the emptiness check that MatchModeKeys makes, so the
// tournament needs at least one bracket. SecondsRemaining is the time left in that bracket's
// round, not the registration time that RegistrationKeys reports under the same key.
static json::Value VisitKeys(const metagame::PlayerTournament& tournament, const PlayerFacts& player) {
  const metagame::TournamentBracket& bracket = tournament.LastBracket();
  return Merge({BracketKeys(tournament, bracket), WalletKeys(player),
                json::Object({{"SecondsRemaining", bracket.Round.RemainingActiveTime()}})});
}

// Serves events that need no bracket, so it works from the general Tournament and the chosen
// league instead of a PlayerTournament. TournamentEntryFee is the league's EntryCost; the fee for
// a single match is a different field, used in PressedEnterTournamentMatch.
static json::Value LeagueKeys(const metagame::Tournament& tournament,
                              const metagame::TournamentLeague& league, const PlayerFacts& player) {
  return Merge({json::Object({{"TournamentId", tournament.Id},
                              {"TournamentLeague", league.Type},
                              {"TournamentEntryFee", league.EntryCost}}),
                WalletKeys(player)});
}

// The seconds left to register. Empty if registration is closed.
static json::Value RegistrationKeys(const metagame::Tournament& tournament) {
  // The round stays null when the state is not OpenForRegistration, and may also be null when
  // there is no current qualification round. Both cases are handled by the test below.
  const metagame::TournamentRound* round =
      tournament.State() == metagame::TournamentState::OpenForRegistration
          ? tournament.CurrentQualificationRound()
          : nullptr;
  // An empty object adds nothing when merged, so a closed registration shows up as a missing
  // SecondsRemaining, not as zero.
  return round ? json::Object({{"SecondsRemaining", round->RemainingActiveTime()}}) : json::Object();
}

static json::Value TryAgainKeys(const metagame::PlayerTournament& tournament, const PlayerFacts& player) {
  const metagame::TournamentBracket& bracket = tournament.LastBracket();
  json::Value keys = BracketKeys(tournament, bracket);
  // The match count is sent under another name in these events. With TotalMatches at 3,
  // PlayerMatches disappears and PlayerMatchSlot is 3. BracketKeys returned a fresh value, so
  // other events keep their key.
  keys.Remove("PlayerMatches");
  // Only the gem balance is added, not the whole of WalletKeys, so trophies and coins are absent
  // from the try-again events.
  return Merge({keys, json::Object({{"PlayerMatchSlot", bracket.PlayerEntry().TotalMatches},
                                    {"PlayerBurnedMatches", bracket.BurnedMatches},
                                    {"PlayerSlotBurnedMatches", bracket.SlotBurnedMatches},
                                    {"PlayerHardCurrency", player.Gems}})});
}

static json::Value MatchModeKeys(const metagame::PlayerTournament& tournament, bool isTryAgain) {
  // A tournament may have no bracket yet, and LastBracket() must not be read then. TournamentRound
  // is still sent in that case, holding a default json::Value, so the set of keys stays the same.
  // Both branches are json::Value because the conditional operator needs a common type.
  const bool hasRound = !tournament.Brackets.empty();
  return json::Object(
      {{"TournamentId", tournament.Id()},
       {"TournamentLeague", tournament.LeagueType},
       {"TournamentRound",
        hasRound ? json::Value(core::Name(tournament.LastBracket().Round.RoundType)) : json::Value()},
       {"IsTryAgain", isTryAgain}});
}

// Common part of the matchmaking events. It is a member, unlike the helpers above, because it
// needs the timer, locale and region of the analytics object.
json::Value RudaraAnalytics::TournamentMatchmakingKeys(const metagame::PlayerTournament& tournament,
                                                       bool isTryAgain, const PlayerFacts& player) const {
  // The name must match the one given to StartTimer in PressedEnterTournamentMatch exactly; they
  // are separate literals, so a rename in one place would not be caught by the compiler.
  return json::Object({{"ElapsedTime", MillisecondsSince("tournamentMatchmakingTimestamp")},
                       {"MatchType", "TournamentMatch"},
                       {"TournamentId", tournament.Id()},
                       {"TournamentLeague", tournament.LeagueType},
                       {"IsTryAgain", isTryAgain},
                       {"Locale", Locale()},
                       {"TotalTrophies", player.Trophies},
                       {"Region", Region(player)}});
}

void RudaraAnalytics::AccessedTournamentByMainView(EnumName eventType) {
  // This builder takes no PlayerFacts, since the event holds nothing about the player.
  Log("PlayEventButtonClicked", [&] { return json::Object({{"eventType", eventType}}); });
}

void RudaraAnalytics::AccessedTournamentByEventsView(EnumName eventType) {
  Log("EventBannerClicked", [&] { return json::Object({{"eventType", eventType}}); });
}

void RudaraAnalytics::ClickedTournamentRules(const metagame::Tournament& tournament) {
  Log("ShowRulesClick", [&](const PlayerFacts& player) {
    return Merge({WalletKeys(player), RegistrationKeys(tournament)});
  });
}

// Needs a joined tournament with a bracket, because VisitKeys reads the last one. The prizes and
// ranking tab events below have the same requirement and the same keys, and are told apart by
// event name alone.
void RudaraAnalytics::ClickedTournamentDeck(const metagame::PlayerTournament& tournament) {
  Log("SelectTournamentDeckClick", [&](const PlayerFacts& player) { return VisitKeys(tournament, player); });
}

// The rank sent is that of the reward that was clicked. The player's own rank is not part of this
// event, which takes a Tournament and so has no bracket to read it from.
void RudaraAnalytics::ClickedTournamentReward(const metagame::Tournament& tournament, int32_t rewardRank,
                                              std::string_view location) {
  Log("TournamentRewardClick", [&](const PlayerFacts& player) {
    return Merge(
        {WalletKeys(player),
         json::Object(
             {{"TournamentId", tournament.Id}, {"TournamentRewardRank", rewardRank}, {"Location", location}}),
         RegistrationKeys(tournament)});
  });
}

void RudaraAnalytics::ClickedTournamentLeague(const metagame::Tournament& tournament,
                                              const metagame::TournamentLeague& league, bool canEnroll) {
  Log("TournamentLevelClick", [&](const PlayerFacts& player) {
    // CanEnter repeats the caller's decision; it is not worked out from the wallet and entry fee
    // sent beside it.
    return Merge({LeagueKeys(tournament, league, player), json::Object({{"CanEnter", canEnroll}}),
                  RegistrationKeys(tournament)});
  });
}

void RudaraAnalytics::ClickedTournamentPrizes(const metagame::PlayerTournament& tournament) {
  Log("PrizesTabShow", [&](const PlayerFacts& player) { return VisitKeys(tournament, player); });
}

void RudaraAnalytics::ClickedTournamentRanking(const metagame::PlayerTournament& tournament) {
  Log("RankingTabShow", [&](const PlayerFacts& player) { return VisitKeys(tournament, player); });
}

void RudaraAnalytics::ClickedTournamentPlayer(const metagame::PlayerTournament& tournament,
                                              const metagame::TournamentPlayerEntry& entry) {
  Log("PlayerEntryClicked", [&](const PlayerFacts& player) {
    // The clicked entry gets keys with an Entry prefix so that they do not collide with
    // PlayerRanking, PlayerScore and PlayerMatches, which VisitKeys already fills with the
    // player's own figures.
    return Merge({VisitKeys(tournament, player), json::Object({{"EntryPlayerRanking", entry.Rank},
                                                               {"EntryPlayerScore", entry.Score},
                                                               {"EntryPlayerMatches", entry.TotalMatches}})});
  });
}

// Records the attempt only. The outcome is logged by EnteredTournament or CancelEnterTournament,
// which share these league and registration keys, so the events can be compared.
void RudaraAnalytics::ClickedEnterTournament(const metagame::Tournament& tournament,
                                             const metagame::TournamentLeague& league) {
  Log("EnterTournamentClicked", [&](const PlayerFacts& player) {
    return Merge({LeagueKeys(tournament, league, player), RegistrationKeys(tournament)});
  });
}

void RudaraAnalytics::CancelEnterTournament(const metagame::Tournament& tournament,
                                            const metagame::TournamentLeague& league,
                                            std::string_view reason) {
  // The event is named as a failure although the method speaks of cancelling; the reason text
  // tells the cases apart.
  Log("EnterTournamentFailed", [&](const PlayerFacts& player) {
    return Merge({LeagueKeys(tournament, league, player), json::Object({{"Reason", reason}}),
                  RegistrationKeys(tournament)});
  });
}

// The coins and gems are the amounts paid, given as positive numbers. They do not appear in the
// event, which carries the league's listed entry cost, and serve only for the currency reports at
// the end.
void RudaraAnalytics::EnteredTournament(const metagame::Tournament& tournament,
                                        const metagame::TournamentLeague& league, int32_t coins,
                                        int32_t gems) {
  Log("EnteredTournament", [&](const PlayerFacts& player) {
    return Merge({LeagueKeys(tournament, league, player),
                  json::Object({{"TournamentEntryFeeCurrency", core::Name(tournament.TournamentPaymentType)},
                                {"IsFootballTournament", tournament.IsFootballTournament()}}),
                  RegistrationKeys(tournament)});
  });
  const char* kind = tournament.IsFootballTournament() ? "FootballTournamentEntryFee" : "TournamentEntryCost";
  // Spending is reported as a negative change, and a currency that was not used is skipped. Paying
  // 500 coins and 0 gems reports -500 coins and nothing for gems; a free entry logs the event
  // alone.
  if (coins > 0) CoinsVariation(-coins, kind);
  if (gems > 0) GemsVariation(-gems, kind);
}

// Shared by the seen, accepted and closed events of the popup, so that all three can be compared
// on the same keys. It leaves out the registration time that the other league events add.
static json::Value EventPopupKeys(const metagame::Tournament& tournament,
                                  const metagame::TournamentLeague& league, const PlayerFacts& player) {
  return Merge(
      {LeagueKeys(tournament, league, player), json::Object({{"HighestUnlockedTour", player.HighestTour}})});
}

void RudaraAnalytics::TournamentEventPopupSeen(const metagame::Tournament& tournament,
                                               const metagame::TournamentLeague& league) {
  Log("TournamentEventPopupSeen",
      [&](const PlayerFacts& player) { return EventPopupKeys(tournament, league, player); });
}

void RudaraAnalytics::TournamentEventPopupLetsGo(const metagame::Tournament& tournament,
                                                 const metagame::TournamentLeague& league) {
  Log("TournamentEventPopupLetsGo",
      [&](const PlayerFacts& player) { return EventPopupKeys(tournament, league, player); });
}

void RudaraAnalytics::TournamentEventPopupClosed(const metagame::Tournament& tournament,
                                                 const metagame::TournamentLeague& league) {
  Log("TournamentEventPopupClosed",
      [&](const PlayerFacts& player) { return EventPopupKeys(tournament, league, player); });
}

// The bracket comes from the caller and is not assumed to be the last one, so rewards of an
// earlier round are reported against the round they belong to.
void RudaraAnalytics::CollectedTournamentRewards(const metagame::PlayerTournament& tournament,
                                                 const metagame::TournamentBracket& bracket,
                                                 const metagame::MetagameBagPrize& prize) {
  Log("CollectedTournamentRewards", [&](const PlayerFacts& player) {
    return Merge({BracketKeys(tournament, bracket), WalletKeys(player),
                  json::Object({{"PrizeSoftCurrency", prize.SoftCurrency()},
                                {"PrizeHardCurrency", prize.HardCurrency},
                                {"PrizeCards", StringfyCards(prize.Items)}})});
  });
}

// Like the rewards event, it reports the bracket it is given. Disqualification is passed in and
// not derived from the rank or score.
void RudaraAnalytics::SeenTournamentRoundResult(const metagame::PlayerTournament& tournament,
                                                const metagame::TournamentBracket& bracket,
                                                bool disqualified) {
  Log("RoundResult", [&](const PlayerFacts& player) {
    return Merge({BracketKeys(tournament, bracket), WalletKeys(player),
                  json::Object({{"Disqualified", disqualified}})});
  });
}

void RudaraAnalytics::TutorialTournamentFinalScreen() {
  Log("TutorialTournamentFinalScreen", [&](const PlayerFacts& player) {
    // PlayerId is filled from the public id.
    return json::Object({{"PlayerId", player.PublicId}});
  });
}

// Takes plain values instead of a tournament, so nothing here ties the event to a tournament id.
// The remaining time is sent as received, under RemainingTime and not SecondsRemaining, so its
// unit is the caller's choice.
void RudaraAnalytics::RefreshedTournament(int32_t matchCount, EnumName round, bool qualifying,
                                          int64_t remainingTime) {
  Log("RefreshedTournament", [&] {
    return json::Object({{"MatchCount", matchCount},
                         {"TournamentRound", round},
                         {"Qualifying", qualifying},
                         {"RemainingTime", remainingTime}});
  });
}

void RudaraAnalytics::PressedEnterTournamentMatch(const metagame::PlayerTournament& tournament,
                                                  bool isTryAgain) {
  // Starts the clock for ElapsedTime in the matchmaking events that follow. Without this call they
  // would have no matching start to measure from.
  StartTimer("tournamentMatchmakingTimestamp");
  Log("PressedEnterTournamentMatch", [&](const PlayerFacts& player) {
    // The league can be null, in which case EntryFee is sent as 0. The fee is the one for
    // registering a match, not the cost of entering the tournament.
    const metagame::TournamentLeague* league = tournament.League();
    return json::Object({{"EntryFee", league ? league->MatchRegistrationFee : 0},
                         {"TournamentId", tournament.Id()},
                         {"TournamentLeague", tournament.LeagueType},
                         {"IsTryAgain", isTryAgain},
                         {"CoinsInWallet", player.Coins},
                         {"Locale", Locale()},
                         {"Region", Region(player)}});
  });
}

// Adds the UTC time of entry and the player's pings to the common keys. ElapsedTime here is the
// gap between pressing the button and reaching matchmaking.
void RudaraAnalytics::EnteredTournamentMatchmaking(const metagame::PlayerTournament& tournament,
                                                   bool isTryAgain) {
  Log("EnteredMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"EnteredTime", _services.Clock->UTCDateTimeNow()}}),
                  TournamentMatchmakingKeys(tournament, isTryAgain, player),
                  json::Object({{"Ping", StringfyDictionary(player.Pings)}})});
  });
}

// Cancelling and minimising send the same keys, so ElapsedTime tells how long the player had
// waited in either case.
void RudaraAnalytics::PressedCancelTournamentMatchmaking(const metagame::PlayerTournament& tournament,
                                                         bool isTryAgain) {
  Log("PressedCancelOnMatchmaking",
      [&](const PlayerFacts& player) { return TournamentMatchmakingKeys(tournament, isTryAgain, player); });
}

void RudaraAnalytics::MinimizedTournamentMatchmaking(const metagame::PlayerTournament& tournament,
                                                     bool isTryAgain) {
  Log("MinimizedOnMatchmaking",
      [&](const PlayerFacts& player) { return TournamentMatchmakingKeys(tournament, isTryAgain, player); });
}

// The opponent's trophies go out as OpponentTotalTrophies, to be read beside the player's
// TotalTrophies from the common keys.
void RudaraAnalytics::FoundMatchOnTournamentMatchmaking(const metagame::PlayerTournament& tournament,
                                                        std::string_view matchId, int32_t opponentTrophies,
                                                        float maxTTL, bool opponentIsBot, bool isTryAgain) {
  Log("FoundMatchFromMatchmaking", [&](const PlayerFacts& player) {
    return Merge(
        {json::Object({{"MatchId", matchId}}), TournamentMatchmakingKeys(tournament, isTryAgain, player),
         json::Object(
             {{"IsBot", opponentIsBot}, {"OpponentTotalTrophies", opponentTrophies}, {"MaxTTL", maxTTL}})});
  });
}

// Here the opponent's trophies are sent as OpponentCharacterTrophies, paired with the player's
// CharacterTrophies. The parameter has the same name as in the method above but fills a different
// key, so check which count is being passed.
void RudaraAnalytics::EnteredMatchFromTournamentMatchmaking(const metagame::PlayerTournament& tournament,
                                                            std::string_view matchId,
                                                            int32_t opponentTrophies, bool opponentIsBot,
                                                            bool isTryAgain) {
  Log("EnteredMatchFromMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"MatchId", matchId}}),
                  TournamentMatchmakingKeys(tournament, isTryAgain, player),
                  json::Object({{"IsBot", opponentIsBot},
                                {"CharacterTrophies", player.CharacterTrophies},
                                {"OpponentCharacterTrophies", opponentTrophies}})});
  });
}

void RudaraAnalytics::TournamentMatchmakingError(const metagame::PlayerTournament& tournament,
                                                 bool isTryAgain, std::string_view error) {
  Log("ErrorOnMatchmaking", [&](const PlayerFacts& player) {
    json::Value keys = TournamentMatchmakingKeys(tournament, isTryAgain, player);
    // The error event carries no waiting time. The key is removed from this event's own copy,
    // which is why keys is not const.
    keys.Remove("ElapsedTime");
    return Merge({json::Object({{"Error", error}}), keys});
  });
}

void RudaraAnalytics::StartTournamentMatchEvent(const metagame::PlayerTournament& tournament,
                                                std::string_view matchId,
                                                const match::PlayerGameplayProfile& player,
                                                const match::PlayerGameplayProfile& opponent,
                                                bool isTryAgain) {
  // The gameplay stats are sent before StartMatch is logged. The builder's argument is called
  // facts because player already names the match profile here.
  SendGameplayStats(player, opponent);
  Log("StartMatch", [&](const PlayerFacts& facts) {
    return Merge({MatchKeys(matchId, player, opponent, facts), MatchModeKeys(tournament, isTryAgain)});
  });
}

void RudaraAnalytics::WonTournamentMatch(const metagame::PlayerTournament& tournament,
                                         const FinishedMatch& match, bool isTryAgain) {
  // The flags say that the match was won and whether it ended by forfeit. A win by forfeit means
  // the opponent gave up, so the opponent's result is consulted: if they quit, both flags are
  // true.
  ReportResult(match, true, match.OpponentResult.Forfeited,
               [&](const PlayerFacts&) { return MatchModeKeys(tournament, isTryAgain); });
}

void RudaraAnalytics::LostTournamentMatch(const metagame::PlayerTournament& tournament,
                                          const FinishedMatch& match, bool isTryAgain) {
  // On a loss the forfeit that matters is the player's own, so the flag comes from PlayerResult.
  // The builder ignores its PlayerFacts, as only the tournament fields are added here.
  ReportResult(match, false, match.PlayerResult.Forfeited,
               [&](const PlayerFacts&) { return MatchModeKeys(tournament, isTryAgain); });
}

// All try-again events go through TryAgainKeys and so need a last bracket holding the player's
// entry. This one is sent without a gem cost.
void RudaraAnalytics::TournamentTryAgainButtonClicked(const metagame::PlayerTournament& tournament) {
  Log("TournamentTryAgainButtonClicked",
      [&](const PlayerFacts& player) { return TryAgainKeys(tournament, player); });
}

void RudaraAnalytics::TournamentTryAgainAfterMatchPopupSeen(const metagame::PlayerTournament& tournament,
                                                            int32_t gems) {
  Log("TournamentTryAgainAfterMatchPopupSeen", [&](const PlayerFacts& player) {
    return Merge({TryAgainKeys(tournament, player), json::Object({{"TournamentTryAgainGemsCost", gems}})});
  });
}

// Retries can be accepted right after a match or from elsewhere, so the caller says which, and
// gives the gem cost.
void RudaraAnalytics::TournamentTryAgainAccepted(const metagame::PlayerTournament& tournament,
                                                 bool isAfterMatch, int32_t gems) {
  Log("TournamentTryAgainAccepted", [&](const PlayerFacts& player) {
    return Merge({TryAgainKeys(tournament, player), json::Object({{"IsTryAgainAfterMatch", isAfterMatch},
                                                                  {"TournamentTryAgainGemsCost", gems}})});
  });
}

void RudaraAnalytics::TournamentTryAgainRejected(const metagame::PlayerTournament& tournament, int32_t gems) {
  Log("TournamentTryAgainRejected", [&](const PlayerFacts& player) {
    // The flag is fixed to true, so a rejection is always reported as coming after a match; the
    // method has no parameter for another origin.
    return Merge({TryAgainKeys(tournament, player),
                  json::Object({{"IsTryAgainAfterMatch", true}, {"TournamentTryAgainGemsCost", gems}})});
  });
}

}  // namespace analytics
