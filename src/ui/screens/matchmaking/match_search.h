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

// Who was found, as it is reported.
struct FoundOpponent {
  FoundOpponent(const metagame::FoundMatch& match, std::string_view playerId);

  std::string MatchId, Region, PlayerId, OpponentId;
  int32_t Trophies, MatchQuality, Mu, Sigma;
  bool IsBot;
  float MaxTTL;
};

// What analytics hear of a player's way into a match.
class MatchSearchReports {
 public:
  virtual ~MatchSearchReports() = default;
  virtual void SetsOut() {}  // nothing keeps him from it
  virtual void Requested() {}
  virtual void NotRequested(std::string_view /*code*/, std::string_view /*message*/) {}
  virtual void PressedCancel() {}
  virtual void Minimized() {}
  virtual void Failed(std::string_view /*code*/) {}  // to cancel, or to enter the match
  virtual void Found(const FoundOpponent&) {}
  virtual void Entered(const FoundOpponent&) {}
  virtual void Started(const match::MatchData&, const match::PlayerGameplayProfile& /*player*/,
                       const match::PlayerGameplayProfile& /*opponent*/) {}
};

// Who is known before: nobody looks for him.
struct KnownOpponent {
  std::vector<std::string> ItemIds;  // with his champion
  std::string SkinId;                // empty: his own clothes
  std::string HeadingKey;            // what kind of match this is
  std::string TitleKey;              // where others wear theirs
  bool IsGiant = false;
  std::string MessageKey;  // that a giant says; empty: nothing
};

// What a player looks for, and what matches of that kind have of their own until they start.
struct MatchSearch {
  std::string TourId;
  const metagame::MatchmakingMode* Mode = &metagame::MatchmakingMode::Default;
  json::Value Keys = json::Object();                     // that the back end wants to know besides
  std::optional<metagame::FoundMatch> Match;             // a rematch: nobody looks for it
  std::shared_ptr<metagame::IMatchmakingClient> Client;  // who looks for it; null: the back end
  std::shared_ptr<MatchSearchReports> Reports = std::make_shared<MatchSearchReports>();

  std::optional<int32_t> DeckId;    // none: the active one
  int32_t EntryFee = 0, Prize = 0;  // without a fee no bets show
  bool IsForGems = false;           // both; otherwise they are coins
  int32_t LevelCap = 0;             // of cards, as players see them; 0: none
  const char* CapTextKey = "tour_cap_stats";
  bool ChoosesString = true;     // once he knows his opponent
  bool UsesUpStrings = true;     // false: all play with the simplest
  std::string ReplacedStringId;  // that ran out just now: he may buy some more. Empty: none has
  int32_t ReservedGems = 0;      // which the match will cost
  bool IsTryAgain = false;       // of a tournament's round
  bool ShowsTrophies = true;
  std::function<void(MatchmakingView& view)> Dress;  // what this kind adds to the screen; may be null
  // What the match makes of both lineups' stats; may be null.
  std::function<void(ItemAttributes& player, ItemAttributes& opponent)> ModifyStats;
  std::optional<KnownOpponent> Opponent;
  bool CanBeCancelled = true;
  // Names this kind of match in reports on strings that ran out, and on those that took their place.
  const char *OutOfStringsLocation = "Tour Selection", *AutoEquipLocation = "Matchmaking auto-equip";

  MatchTerms Terms() const { return {IsTryAgain, LevelCap, UsesUpStrings}; }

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
