#pragma once

#include "metagame/matchmaking/matchmaking_client.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/framework/client_services.h"
#include "ui/screens/match/match_terms.h"

namespace metagame {
struct BlitzData;
struct PartyMatchInfo;
struct PlayerTournament;
}  // namespace metagame

namespace ui {

class MatchmakingView;

// The opponent who was found, as reported to analytics.
struct FoundOpponent {
  FoundOpponent(const metagame::FoundMatch& match, std::string_view playerId);

  std::string MatchId, Region, PlayerId, OpponentId;
  int32_t Trophies, MatchQuality, Mu, Sigma;
  bool IsBot;
  float MaxTTL;
};

// Reports a player's way into a match to analytics.
class MatchSearchReports {
 public:
  virtual ~MatchSearchReports() = default;
  virtual void EntryAllowed() {}  // nothing prevents the search any more
  virtual void Requested() {}
  virtual void NotRequested(std::string_view /*code*/, std::string_view /*message*/) {}
  virtual void PressedCancel() {}
  virtual void Minimized() {}
  virtual void Failed(std::string_view /*code*/) {}  // to cancel the search, or to enter the match
  virtual void Found(const FoundOpponent&) {}
  virtual void Entered(const FoundOpponent&) {}
  virtual void Started(const match::MatchData&, const match::PlayerGameplayProfile& /*player*/,
                       const match::PlayerGameplayProfile& /*opponent*/) {}
};

// An opponent who is known from the start: there is no search.
struct KnownOpponent {
  std::vector<std::string> ItemIds;  // including the champion
  std::string SkinId;                // empty: the champion's own clothes
  std::string HeadingKey;            // what kind of match this is
  std::string TitleKey;              // shown where players have their title
  bool IsGiant = false;
  std::string MessageKey;  // what a giant says; empty: nothing
};

// The match that a player wants, and what differs between kinds of matches until they start.
struct MatchSearch {
  struct OwnString {
    std::string ItemId;
    int32_t DeckId = 0;
  };

  std::string TourId;
  const metagame::MatchmakingMode* Mode = &metagame::MatchmakingMode::Default;
  json::Value Keys = json::Object();                     // further values for the back end
  std::optional<metagame::FoundMatch> Match;             // already found, such as a rematch: no search
  std::shared_ptr<metagame::IMatchmakingClient> Client;  // runs the search; null: the back end's
  std::shared_ptr<MatchSearchReports> Reports = std::make_shared<MatchSearchReports>();

  std::optional<int32_t> DeckId;    // none: the active one
  int32_t EntryFee = 0, Prize = 0;  // without a fee, no bets are shown
  bool IsForGems = false;           // fee and prize; otherwise they are coins
  int32_t LevelCap = 0;             // highest level of cards, as players see it; 0: no limit
  const char* CapTextKey = "tour_cap_stats";
  bool ChoosesString = true;     // once the opponent is known
  bool AllowsStrings = true;     // false: everybody plays with the simplest string
  std::string ReplacedStringId;  // the racket string that has just run out, to buy more; empty: none
  // What the player had equipped before the simplest string took its place for this match. None if nothing
  // was replaced.
  std::optional<OwnString> OwnStringBefore;
  int32_t ReservedGems = 0;  // gems that the match will cost
  bool IsTryAgain = false;   // another try at a tournament's round
  bool ShowsTrophies = true;
  std::function<void(MatchmakingView& view)> Dress;  // what this kind adds to the screen; may be null
  // Applies what the match changes about both lineups' stats; may be null.
  std::function<void(ItemAttributes& player, ItemAttributes& opponent)> ModifyStats;
  std::optional<KnownOpponent> Opponent;
  bool CanBeCancelled = true;
  // Names this kind of match in reports on strings that ran out, and on those that took their place.
  const char *OutOfStringsLocation = "Tour Selection", *AutoEquipLocation = "Matchmaking auto-equip";

  MatchTerms Terms() const { return {IsTryAgain, LevelCap, AllowsStrings}; }

  static MatchSearch OfTour(const Services& services, const metagame::TourConfig& tour);
  static MatchSearch OfFriend(const Services& services, std::string tourId, metagame::FoundMatch match,
                              const MatchTerms& agreed);
  static MatchSearch OfBlitz(const Services& services, const metagame::BlitzData& blitz);
  static MatchSearch OfClubSlam(const Services& services, metagame::ClubSlamCourt court,
                                bool hasDoublePoints);
  static MatchSearch OfParty(const Services& services, const metagame::PartyMatchInfo& party);
  static MatchSearch OfTournament(const Services& services,
                                  std::shared_ptr<const metagame::PlayerTournament> tournament,
                                  bool isTryAgain, int32_t gems);
};

}  // namespace ui
