/*
 * Reports the club slam's analytics events, from its popups and deck choices through matchmaking
 * to the match result. Events leave by two main routes: Send takes a typed catalog message whose
 * shared part ClubSlamMessage fills in, while Log takes an event name and JSON keys, with the same
 * player and slam records embedded as JSON text. Both routes read the slam's state through
 * ClubSlam() inside the builder, and both take court figures from CourtOf, so they agree on retry
 * numbers. Match results go through ReportResult with extra slam keys.
 * EnteredClubSlamMatchmakingQueue has to come before EnteredClubSlamMatch or
 * PressedCancelClubSlamMatchmaking, which measure time from the timer it starts.
 */
#include "analytics/catalog/club_slam_character_selected.h"
#include "analytics/catalog/club_slam_deck_created.h"
#include "analytics/catalog/club_slam_entered_stats_tab.h"
#include "analytics/catalog/club_slam_entered_tab.h"
#include "analytics/catalog/club_slam_onboarding.h"
#include "analytics/catalog/club_slam_popup_closed.h"
#include "analytics/catalog/club_slam_popup_letsgo.h"
#include "analytics/catalog/club_slam_popup_seen.h"
#include "analytics/catalog/club_slam_pressed_play_match.h"
#include "analytics/catalog/club_slam_refreshed_results.h"
#include "analytics/catalog/club_slam_rewards_clicked.h"
#include "analytics/catalog/club_slam_rewards_collected.h"
#include "analytics/reporting.h"
#include "match/netcode/messages/end_match_player_result.h"

namespace analytics {

// Renames the keys for untyped events: "club_id" becomes "ClubId".
static json::Value InUpperCamelCase(const json::Value& value) {
  // Arrays have no keys of their own, but objects inside them do, so each element is converted in
  // turn and the order is kept.
  if (value.IsArray()) {
    json::Value items = json::Array();
    for (const json::Value& item : value.Items()) items.Add(InUpperCamelCase(item));
    return items;
  }
  // Scalars end the recursion unchanged. A string value such as "club_id" keeps its spelling,
  // because only keys are renamed.
  if (!value.IsObject()) return value;
  json::Value members = json::Object();
  for (const auto& [key, member] : value.Members()) {
    std::string name;
    for (const char c : key) {
      // A letter starts a word when nothing has been written yet or when the last character
      // written is an underscore. For "club_id", 'c' becomes 'C', the underscore is first
      // appended, and then 'i' finds it at the end, removes it and goes in as 'I'. An underscore
      // at the end of a key has no follower to remove it, so it stays.
      const bool isStart = name.empty() || name.back() == '_';
      if (isStart && !name.empty()) name.pop_back();
      // The cast to unsigned char is needed because std::toupper is undefined for negative values
      // other than EOF, which non-ASCII bytes become where char is signed.
      name += isStart ? static_cast<char>(std::toupper(static_cast<unsigned char>(c))) : c;
    }
    // Different source keys can end up with one name: "club_id" and "clubId" both give "ClubId".
    // Fields of one record must therefore differ by more than this.
    members.Set(name, InUpperCamelCase(member));
  }
  return members;
}

// Returns a string, not a JSON object. The keys have to be renamed before writing, since whatever
// receives the text sees one opaque value.
static std::string RecordText(catalog::MessageRef record) {
  return json::Write(InUpperCamelCase(catalog::ToParameters(record)));
}

// Log events merge these two keys with their own. Each holds a whole record as text, so a reader
// has to parse the value a second time to reach a field inside it.
json::Value RudaraAnalytics::ClubSlamKeys(const PlayerFacts& player) const {
  return json::Object(
      {{"ClubSlamInfo", RecordText(ClubSlam().Info)}, {"PlayerInfo", RecordText(CreatePlayerInfo(player))}});
}

// Works on a copy, so the stored facts don't change however often a court is reported. A court
// with no entry gives a default Court instead of an error.
static ClubSlamFacts::Court CourtOf(const ClubSlamFacts& slam, metagame::ClubSlamCourt court) {
  const auto found = slam.Courts.find(court);
  ClubSlamFacts::Court state = found == slam.Courts.end() ? ClubSlamFacts::Court() : found->second;
  // During a retry the reported number is one above the stored one: a stored 0 is sent as 1, a
  // stored 2 as 3. Without a retry the stored number goes out as it is.
  if (state.IsTryAgain) ++state.TryAgainNumber;
  return state;
}

// The Log counterpart of the court fields set in EnteredClubSlamMatchmakingQueue. Price is the
// court's try-again cost and is filled in even when IsTryAgain is false, so read the two together.
json::Value RudaraAnalytics::ClubSlamCourtKeys(metagame::ClubSlamCourt court) const {
  const ClubSlamFacts::Court state = CourtOf(ClubSlam(), court);
  return json::Object({{"Court", core::Name(court)},
                       {"IsTryAgain", state.IsTryAgain},
                       {"TryAgainNumber", state.TryAgainNumber},
                       {"Price", state.TryAgainCost}});
}

// All typed events of the club slam have the player and the slam's state.
template <class Message>
static Message ClubSlamMessage(const PlayerFacts& player, const ClubSlamFacts& slam) {
  // Message can be any catalog type with both player_info and clubslam_info; a type lacking either
  // one fails to compile here. Callers add the event's own fields to the returned message.
  Message message;
  message.player_info = CreatePlayerInfo(player);
  message.clubslam_info = slam.Info;
  return message;
}

void RudaraAnalytics::ClubSlamPopupSeen() {
  // The builder captures by reference, as do the others here, so it has to run before the method
  // returns. Kept for later, the builders that use parameters would read ones that no longer
  // exist.
  Send([&](const PlayerFacts& player) {
    return ClubSlamMessage<catalog::ClubSlamPopupSeen>(player, ClubSlam());
  });
}

void RudaraAnalytics::ClubSlamPopupLetsGo() {
  Send([&](const PlayerFacts& player) {
    return ClubSlamMessage<catalog::ClubSlamPopupLetsgo>(player, ClubSlam());
  });
}

void RudaraAnalytics::ClubSlamPopupClosed() {
  Send([&](const PlayerFacts& player) {
    return ClubSlamMessage<catalog::ClubSlamPopupClosed>(player, ClubSlam());
  });
}

void RudaraAnalytics::ClubSlamOnboarding(std::string_view step) {
  Send([&](const PlayerFacts& player) {
    auto message = ClubSlamMessage<catalog::ClubSlamOnboarding>(player, ClubSlam());
    message.step = step;
    return message;
  });
}

void RudaraAnalytics::EnteredClubSlamTab() {
  Send([&](const PlayerFacts& player) {
    return ClubSlamMessage<catalog::ClubSlamEnteredTab>(player, ClubSlam());
  });
}

void RudaraAnalytics::RefreshedClubSlam() {
  Send([&](const PlayerFacts& player) {
    return ClubSlamMessage<catalog::ClubSlamRefreshedResults>(player, ClubSlam());
  });
}

void RudaraAnalytics::ClubSlamRewardClick() {
  Send([&](const PlayerFacts& player) {
    // Reading the state once into a local makes the shared slam record, the rank and the result
    // come from the same snapshot.
    const ClubSlamFacts slam = ClubSlam();
    auto message = ClubSlamMessage<catalog::ClubSlamRewardsClicked>(player, slam);
    message.ranking_position = slam.Rank;
    message.current_result = slam.Result;
    return message;
  });
}

void RudaraAnalytics::CollectedClubSlamRewards(std::string_view bagType, std::string_view tourId,
                                               const metagame::MetagameBagPrize& prize) {
  Send([&](const PlayerFacts& player) {
    // Rank and result are taken from the Previous fields here, whereas ClubSlamRewardClick sends
    // the current ones. Keep the two apart when comparing the events.
    const ClubSlamFacts slam = ClubSlam();
    auto message = ClubSlamMessage<catalog::ClubSlamRewardsCollected>(player, slam);
    // The same prize feeds the item list and the two currency fields below.
    message.reward_items = ConvertRewardItems(prize);
    message.result = slam.PreviousResult;
    message.bag_type = bagType;
    message.soft_currency = prize.SoftCurrency();
    message.hard_currency = prize.HardCurrency;
    message.tour_id = tourId;
    message.club_slam_rank = slam.PreviousRank;
    return message;
  });
}

void RudaraAnalytics::ClubSlamStatsTabSelected(std::string_view tabType) {
  Send([&](const PlayerFacts& player) {
    auto message = ClubSlamMessage<catalog::ClubSlamEnteredStatsTab>(player, ClubSlam());
    message.tab = tabType;
    return message;
  });
}

void RudaraAnalytics::CreatedClubSlamDeck(std::string_view location) {
  Send([&](const PlayerFacts& player) {
    const ClubSlamFacts slam = ClubSlam();
    auto message = ClubSlamMessage<catalog::ClubSlamDeckCreated>(player, slam);
    // This is the deck marked active in the slam's state, not one named by the caller, so the
    // state must already reflect the new deck if the event is to describe it.
    message.player_deck = slam.ActiveDeck;
    message.location = location;
    return message;
  });
}

void RudaraAnalytics::SelectedClubSlamCharacter(int32_t deckIndex) {
  Send([&](const PlayerFacts& player) {
    const ClubSlamFacts slam = ClubSlam();
    auto message = ClubSlamMessage<catalog::ClubSlamCharacterSelected>(player, slam);
    // Sends the deck at the given index, which need not be the active one. The cast turns a
    // negative index into a huge one, so -1 lies past the end of the list, not before its start.
    message.player_deck = slam.Info.all_player_decks.at(static_cast<size_t>(deckIndex));
    return message;
  });
}

void RudaraAnalytics::EnteredClubSlamMatchmakingQueue(metagame::ClubSlamCourt court, bool success) {
  // The timer starts even when success is false. Its name is repeated as a literal in
  // EnteredClubSlamMatch and PressedCancelClubSlamMatchmaking, so all three have to change
  // together.
  StartTimer("clubSlamMatchmakingTimestamp");
  Send([&](const PlayerFacts& player) {
    const ClubSlamFacts slam = ClubSlam();
    // Takes the court from the same snapshot as the rest of the message, with the retry number
    // already raised by CourtOf.
    const ClubSlamFacts::Court state = CourtOf(slam, court);
    auto message = ClubSlamMessage<catalog::ClubSlamPressedPlayMatch>(player, slam);
    message.court = core::Name(court);
    message.is_try_again = state.IsTryAgain;
    message.try_again_number = state.TryAgainNumber;
    message.price = state.TryAgainCost;
    message.successful = success;
    message.player_deck = slam.ActiveDeck;
    return message;
  });
}

void RudaraAnalytics::MinimizedClubSlamMatchmaking() {
  Log("MinimizedClubSlamMatchmaking", [&](const PlayerFacts& player) { return ClubSlamKeys(player); });
}

void RudaraAnalytics::StartClubSlamMatch(metagame::ClubSlamCourt court, std::string_view matchId,
                                         const match::PlayerGameplayProfile& player,
                                         const match::PlayerGameplayProfile& opponent) {
  // The gameplay stats go out as a separate report ahead of the match event. The builder below
  // names its argument facts because player is already the gameplay profile.
  SendGameplayStats(player, opponent);
  Log("StartClubSlamMatch", [&](const PlayerFacts& facts) {
    return Merge(
        {MatchKeys(matchId, player, opponent, facts), ClubSlamKeys(facts), ClubSlamCourtKeys(court)});
  });
}

void RudaraAnalytics::FoundMatchOnClubSlamMatchmaking(std::string_view matchId, int32_t opponentTrophies,
                                                      float maxTTL, bool opponentIsBot,
                                                      metagame::ClubSlamCourt court) {
  // The event name doesn't mention the club slam; the MatchType value and the slam keys tell these
  // matches apart.
  Log("FoundMatchFromMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"MatchId", matchId},
                                {"MatchType", "ClubSlamMatch"},
                                {"IsBot", opponentIsBot},
                                {"Locale", Locale()},
                                {"TotalTrophies", player.Trophies},
                                {"OpponentTotalTrophies", opponentTrophies},
                                {"Region", Region(player)},
                                {"MaxTTL", maxTTL}}),
                  ClubSlamCourtKeys(court), ClubSlamKeys(player)});
  });
}

void RudaraAnalytics::EnteredClubSlamMatch(std::string_view matchId, int32_t opponentTrophies,
                                           bool opponentIsBot, metagame::ClubSlamCourt court,
                                           bool playerIsDoubleSPBoosted) {
  // ElapsedTime counts from the last start of the matchmaking timer, so it covers the wait from
  // entering the queue up to this call.
  Log("EnteredMatchFromClubSlamMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"MatchId", matchId},
                                {"MatchType", "ClubSlamMatch"},
                                {"ElapsedTime", SecondsSince("clubSlamMatchmakingTimestamp")},
                                {"IsBot", opponentIsBot},
                                {"Locale", Locale()},
                                {"TotalTrophies", player.Trophies},
                                {"OpponentTotalTrophies", opponentTrophies},
                                {"Region", Region(player)},
                                {"IsBoosted", playerIsDoubleSPBoosted}}),
                  ClubSlamCourtKeys(court), ClubSlamKeys(player)});
  });
}

void RudaraAnalytics::ClubSlamMatchmakingError(std::string_view error, std::string_view tourId) {
  // There is no court parameter, so the event carries TourId and the slam keys but no court keys.
  Log("ErrorOnClubSlamMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"Error", error},
                                {"MatchType", "ClubSlamMatch"},
                                {"Locale", Locale()},
                                {"TourId", tourId},
                                {"TotalTrophies", player.Trophies},
                                {"Region", Region(player)}}),
                  ClubSlamKeys(player)});
  });
}

void RudaraAnalytics::PressedCancelClubSlamMatchmaking(std::string_view tourId) {
  // Reads the same timer as EnteredClubSlamMatch, so waits that end in a cancel and waits that end
  // in a match are measured from the same point.
  Log("PressedCancelOnClubSlamMatchmaking", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"ElapsedTime", SecondsSince("clubSlamMatchmakingTimestamp")},
                                {"MatchType", "ClubSlamMatch"},
                                {"Locale", Locale()},
                                {"TourId", tourId},
                                {"TotalTrophies", player.Trophies},
                                {"Region", Region(player)}}),
                  ClubSlamKeys(player)});
  });
}

// Club slam matches report a forfeit as an ordinary win or defeat.
void RudaraAnalytics::ClubSlamWonMatch(metagame::ClubSlamCourt court, const FinishedMatch& match) {
  // The first flag is what separates this call from the one in ClubSlamLostMatch. The second stays
  // false for both, even if the match ended by forfeit.
  ReportResult(match, true, false, [&](const PlayerFacts& player) {
    return Merge({json::Object({{"SlamPointsEarned", match.PlayerResult.SlamPointsDelta}}),
                  ClubSlamCourtKeys(court), ClubSlamKeys(player)});
  });
}

void RudaraAnalytics::ClubSlamLostMatch(metagame::ClubSlamCourt court, const FinishedMatch& match) {
  ReportResult(match, false, false, [&](const PlayerFacts& player) {
    // SlamPointsEarned is the delta exactly as the result holds it, with no clamping at zero for a
    // defeat.
    return Merge({json::Object({{"SlamPointsEarned", match.PlayerResult.SlamPointsDelta}}),
                  ClubSlamCourtKeys(court), ClubSlamKeys(player)});
  });
}

}  // namespace analytics
