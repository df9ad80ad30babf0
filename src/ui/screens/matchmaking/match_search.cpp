/*
 * Describes the kinds of matches a player can enter: what the back end is told, which fees, caps
 * and terms apply, and how the steps are reported. Each factory fills a MatchSearch and gives it a
 * reports object for its kind. The reports object turns the steps of the search into analytics
 * calls and adds the context it was built with, such as a tour number, a court or a tournament.
 * Factories for matches without a stake also attach a function that later shows the agreed terms
 * on the matchmaking screen.
 */
#include "ui/screens/matchmaking/match_search.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/tour_assets.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/events/blitz.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/leagues/player_tournament.h"
#include "metagame/model/matches/metagame_party_match_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/party_match_request_handler.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/matchmaking/matchmaking_view.h"
#include "ui/screens/season/quests_wheel.h"
#include "ui/screens/tournament/match_panel.h"

namespace ui {

using metagame::MatchmakingMode;
using Analytics = std::shared_ptr<analytics::RudaraAnalytics>;
using match::MatchData;
using match::PlayerGameplayProfile;

// Flattens a found match into values of its own, so that a report does not depend on the match
// still being there. The player's id decides which of the two profiles is the opponent's. A bot is
// recognised by its id, so OpponentId has to be set before IsBot.
FoundOpponent::FoundOpponent(const metagame::FoundMatch& match, std::string_view playerId)
    : MatchId(match.Data.Match.MatchId),
      Region(match.Data.Match.Region),
      PlayerId(playerId),
      MatchQuality(match.Data.MatchQuality),
      MaxTTL(match.RemoteConfig.MaxTTL) {
  const PlayerGameplayProfile& opponent = match.Data.GetOpponentProfile(playerId);
  OpponentId = opponent.PlayerId;
  Trophies = opponent.Trophies;
  Mu = opponent.Mu;
  Sigma = opponent.Sigma;
  IsBot = OpponentId == PlayerGameplayProfile::BotId;
}

namespace {

// Copies the two numbers it needs from the tour, so the tour's configuration need not outlive the
// search.
class TourReports final : public MatchSearchReports {
 public:
  TourReports(Analytics analytics, const metagame::TourConfig& tour)
      : _analytics(std::move(analytics)), _tour(tour.TourNumber), _winTrophies(tour.WinTrophies) {}

  void EntryAllowed() override { _analytics->PressedEnterTour(0, _tour, _winTrophies); }
  void Requested() override { _analytics->EnteredMatchmaking(_tour); }
  // A request that was refused is reported as the same matchmaking error as a later failure. The
  // message is dropped and only the code is passed on.
  void NotRequested(std::string_view code, std::string_view) override { Failed(code); }
  void PressedCancel() override { _analytics->PressedCancelMatchmaking(_tour); }
  void Minimized() override { _analytics->MinimizedMatchmaking(_tour); }
  void Failed(std::string_view code) override { _analytics->MatchmakingError(code, _tour); }
  void Found(const FoundOpponent& found) override {
    // The ids go to the match memory alone: the report that follows carries no match id.
    _analytics->SetMatchMemory(_tour, found.MatchId, found.Region, found.PlayerId, found.OpponentId);
    _analytics->FoundMatch(_tour, found.Trophies, found.MaxTTL, found.IsBot, found.MatchQuality);
  }
  void Entered(const FoundOpponent& found) override {
    _analytics->EnteredMatchFromMatchmaking(_tour, found.MatchId, found.Trophies, found.IsBot,
                                            found.MatchQuality, found.Mu, found.Sigma);
  }
  void Started(const MatchData& match, const PlayerGameplayProfile& player,
               const PlayerGameplayProfile& opponent) override {
    _analytics->StartMatchEvent(_tour, match.MatchId, player, opponent);
  }

 private:
  const Analytics _analytics;
  const int32_t _tour, _winTrophies;
};

// For matches against friends, which need no search.
class FriendReports final : public MatchSearchReports {
 public:
  // Overrides only the failure and the steps that follow once there is a match. Requesting,
  // cancelling and minimizing fall through to the empty methods of the base class and leave no
  // trace in analytics.
  explicit FriendReports(Analytics analytics) : _analytics(std::move(analytics)) {}

  void Failed(std::string_view code) override { _analytics->FriendMatchmakingError(code); }
  void Found(const FoundOpponent& found) override {
    _analytics->SetFriendMatchMemory(kDefaultTour, found.MatchId, found.Region, found.PlayerId,
                                     found.OpponentId);
    _analytics->FoundMatch(kDefaultTour, found.Trophies, found.MaxTTL, found.IsBot, found.MatchQuality);
  }
  void Entered(const FoundOpponent& found) override {
    _analytics->EnteredMatchFromFriendlyMatchRequest(kDefaultTour, found.MatchId, found.Trophies);
  }
  void Started(const MatchData& match, const PlayerGameplayProfile& player,
               const PlayerGameplayProfile& opponent) override {
    // The match data is at hand here, so its own tour id is reported instead of the default
    // number.
    _analytics->StartFriendMatchEvent(match.TourId, match.MatchId, player, opponent);
  }

 private:
  // Fills the tour number in the reports that are made from a FoundOpponent, which does not carry
  // a tour.
  static constexpr int32_t kDefaultTour = 1;
  const Analytics _analytics;
};

// Reports nothing about the search. Only remembers the match, for the reports that are made during it.
class BlitzReports final : public MatchSearchReports {
 public:
  // The tour number is looked up by the caller, since a blitz only names its tour by id.
  BlitzReports(Analytics analytics, int32_t tour) : _analytics(std::move(analytics)), _tour(tour) {}

  void Found(const FoundOpponent& found) override {
    _analytics->SetMatchMemory(_tour, found.MatchId, found.Region, found.PlayerId, found.OpponentId);
  }

 private:
  const Analytics _analytics;
  const int32_t _tour;
};

// Identifies matches by their court instead of a tour number. EntryAllowed is not overridden, so
// the first report is made when the request has been accepted or refused.
class ClubSlamReports final : public MatchSearchReports {
 public:
  ClubSlamReports(Analytics analytics, metagame::ClubSlamCourt court, bool hasDoublePoints)
      : _analytics(std::move(analytics)), _court(court), _hasDoublePoints(hasDoublePoints) {}

  void Requested() override { _analytics->EnteredClubSlamMatchmakingQueue(_court, true); }
  // Refusals use the same event as accepted requests, with false as the last argument. Both the
  // code and the message are dropped, unlike in Failed, which passes the code on.
  void NotRequested(std::string_view, std::string_view) override {
    _analytics->EnteredClubSlamMatchmakingQueue(_court, false);
  }
  void PressedCancel() override { _analytics->PressedCancelClubSlamMatchmaking(TourId()); }
  void Minimized() override { _analytics->MinimizedClubSlamMatchmaking(); }
  void Failed(std::string_view code) override { _analytics->ClubSlamMatchmakingError(code, TourId()); }
  void Found(const FoundOpponent& found) override {
    _analytics->SetClubSlamMatchMemory(found.MatchId, found.Region, found.PlayerId, found.OpponentId);
    _analytics->FoundMatchOnClubSlamMatchmaking(found.MatchId, found.Trophies, found.MaxTTL, found.IsBot,
                                                _court);
  }
  void Entered(const FoundOpponent& found) override {
    _analytics->EnteredClubSlamMatch(found.MatchId, found.Trophies, found.IsBot, _court, _hasDoublePoints);
  }
  void Started(const MatchData& match, const PlayerGameplayProfile& player,
               const PlayerGameplayProfile& opponent) override {
    _analytics->StartClubSlamMatch(_court, match.MatchId, player, opponent);
  }

 private:
  // Derived from the court at each call, so the two cannot disagree.
  std::string TourId() const { return metagame::ClubSlamCourtExtensions::GetTourId(_court); }

  const Analytics _analytics;
  const metagame::ClubSlamCourt _court;
  const bool _hasDoublePoints;
};

// Keeps its own copy of the party's details and hands it to the reports of each step, so they all
// describe the party as it was when the search was set up.
class PartyReports final : public MatchSearchReports {
 public:
  PartyReports(Analytics analytics, metagame::PartyMatchInfo party)
      : _analytics(std::move(analytics)), _party(std::move(party)) {}

  void EntryAllowed() override { _analytics->RequestedEnterPartyMatch(_party); }
  void Requested() override { _analytics->EnteredPartyMatchMatchmaking(_party); }
  void NotRequested(std::string_view code, std::string_view) override { Failed(code); }
  void PressedCancel() override { _analytics->PressedCancelPartyMatchMatchmaking(_party); }
  void Minimized() override { _analytics->MinimizedPartyMatchMatchmaking(_party); }
  void Failed(std::string_view code) override { _analytics->PartyMatchMatchmakingError(_party, code); }
  // The reports for parties leave out whether the opponent is a bot and the quality of the match,
  // which the ones for tours include.
  void Found(const FoundOpponent& found) override {
    _analytics->SetPartyMatchMemory(found.MatchId, found.Region, found.PlayerId, found.OpponentId);
    _analytics->FoundMatchOnPartyMatchMatchmaking(_party, found.MatchId, found.Trophies, found.MaxTTL);
  }
  void Entered(const FoundOpponent& found) override {
    _analytics->EnteredMatchFromPartyMatchMatchmaking(_party, found.MatchId, found.Trophies);
  }
  void Started(const MatchData& match, const PlayerGameplayProfile& player,
               const PlayerGameplayProfile& opponent) override {
    _analytics->StartPartyMatchEvent(_party, match.MatchId, player, opponent);
  }

 private:
  const Analytics _analytics;
  const metagame::PartyMatchInfo _party;
};

// Shares ownership of the tournament, because it is dereferenced in reports up to the start of the
// match. The pointer must not be null. The flag for another try goes along with each report, so
// first and repeated tries can be told apart.
class TournamentReports final : public MatchSearchReports {
 public:
  using Tournament = std::shared_ptr<const metagame::PlayerTournament>;
  TournamentReports(Analytics analytics, Tournament tournament, bool isTryAgain)
      : _analytics(std::move(analytics)), _tournament(std::move(tournament)), _isTryAgain(isTryAgain) {}

  void EntryAllowed() override { _analytics->PressedEnterTournamentMatch(*_tournament, _isTryAgain); }
  void Requested() override { _analytics->EnteredTournamentMatchmaking(*_tournament, _isTryAgain); }
  void NotRequested(std::string_view code, std::string_view) override { Failed(code); }
  void PressedCancel() override { _analytics->PressedCancelTournamentMatchmaking(*_tournament, _isTryAgain); }
  void Minimized() override { _analytics->MinimizedTournamentMatchmaking(*_tournament, _isTryAgain); }
  void Failed(std::string_view code) override {
    _analytics->TournamentMatchmakingError(*_tournament, _isTryAgain, code);
  }
  void Found(const FoundOpponent& found) override {
    _analytics->SetTournamentMatchMemory(found.MatchId, found.Region, found.PlayerId, found.OpponentId,
                                         _isTryAgain);
    _analytics->FoundMatchOnTournamentMatchmaking(*_tournament, found.MatchId, found.Trophies, found.MaxTTL,
                                                  found.IsBot, _isTryAgain);
  }
  void Entered(const FoundOpponent& found) override {
    _analytics->EnteredMatchFromTournamentMatchmaking(*_tournament, found.MatchId, found.Trophies,
                                                      found.IsBot, _isTryAgain);
  }
  void Started(const MatchData& match, const PlayerGameplayProfile& player,
               const PlayerGameplayProfile& opponent) override {
    _analytics->StartTournamentMatchEvent(*_tournament, match.MatchId, player, opponent, _isTryAgain);
  }

 private:
  const Analytics _analytics;
  const Tournament _tournament;
  const bool _isTryAgain;
};

}  // namespace

// Describes a match on a regular tour, in the default mode. The string can be chosen once the
// player has unlocked a tour above number 1, whichever tour is played now: someone who has reached
// tour 3 may also choose on tour 1.
MatchSearch MatchSearch::OfTour(const Services& services, const metagame::TourConfig& tour) {
  // Only coins count as a fee here. A tour that costs 100 coins gets an EntryFee of 100, but with
  // any other payment method it gets 0, and so shows no bets. The payment method itself still
  // reaches the back end through the keys.
  const bool isCoins = tour.EntryPaymentMethod == metagame::MatchPaymentMethod::SoftCurrency;
  // Members that are not named here keep the defaults from the struct. The named ones have to
  // follow the order of their declaration, so a new member needs its place in both.
  return {.TourId = tour.TourId,
          .Keys = json::Object({{"paymentMethod", core::Name(tour.EntryPaymentMethod)}}),
          .Reports = std::make_shared<TourReports>(services->Analytics, tour),
          .EntryFee = isCoins ? tour.EntryFee : 0,
          .Prize = tour.Prize,
          .LevelCap = tour.CapLevel,
          .ChoosesString = services->Caches->PlayerCache->HighestUnlockedTour().TourNumber > 1};
}

// For matches against friends and in parties, which have no stake: shows the court and the agreed terms in
// its place. Hides the quests, as these matches only count for the quest to play a friend.
static std::function<void(MatchmakingView&)> ShowTerms(const Services& services, const std::string& tourId,
                                                       const MatchTerms& terms) {
  // Runs later, when the screen exists, so it captures copies. References to the id and the terms
  // could be dangling by then.
  return [services, tourId, terms](MatchmakingView& view) {
    // Indexed by the value of the terrain type, so the order has to follow the enum. The assertion
    // notices a missing or an extra icon, but not two that are swapped.
    static constexpr const char* courts[] = {"slam_court_grass", "slam_court_clay", "slam_court_hard"};
    static_assert(std::size(courts) == core::MemberCount<match::TerrainType>());
    const auto look = services->TourAssets->GetTourAssetsById(tourId);
    view.Quests().GetObject().SetActive(false);
    RectTransform& place = view.RecreateWaitPlace();
    place.SetOffset({0, -450});  // lower than a stake would be, as the quests are hidden
    Image& stage = theme::CreateStage(
        place, place.Size(),
        Surface(Fill(look->MainColor, look->DarkColor), 46).Border(6, theme::Rgb(0xFFD23A)).Shadow(14, 8));
    theme::Place(theme::CreateIcon(stage, "rays"), {-290, 0}, {1300, 1300}).color =
        core::Color::White.WithAlpha(0.22f);
    const match::TerrainType ground = services->Configs->TourConfig->GetTerrainTypeByTourId(tourId);
    theme::Place(theme::CreateIcon(stage, courts[size_t(ground)]), {-290, -4}, {370, 320});
    theme::Place(CreateLocalizedText(stage, look->LocalizationKey, theme::GoldTitle(72)), {200, 96},
                 {560, 110});
    // Adds one column, with the label at height 6 and its value 72 units below. The columns are
    // centred at 60 and 340 and are 270 wide, which leaves a gap of 10 between them. Capturing by
    // reference works because the lambda is only called within this function.
    const auto term = [&](const char* key, const LocalizedString& value, float x) {
      theme::Place(CreateLocalizedText(stage, key, theme::Strong(theme::Pale, 36)), {x, 6}, {270, 50});
      Text& text = theme::CreateText(stage, "", theme::Strong(core::Color::White, 52));
      Localizer::ApplyLocalization(&theme::Place(text, {x, -66}, {270, 70}), value);
    };
    // A cap of 0 means no limit and gets a text of its own. A cap of 7 would be shown as the level
    // label with 7 filled in.
    term("social_friendly_match_max_card_level",
         terms.LevelCap > 0 ? Localizer::Localize("level_small_label", {terms.LevelCap})
                            : Localizer::Localize("social_friendly_match_no_cap"),
         60);
    term("social_friendly_match_strings",
         Localizer::Localize(terms.AllowsStrings ? "social_friendly_match_all_strings"
                                                 : "social_friendly_match_only_nylon"),
         340);
  };
}

// The match is passed in ready, so there is no search and nothing to cancel. With no fee set, no
// bets are shown, and ShowTerms fills their place. If the friends agreed on no strings, choosing
// one is switched off as well, since both flags come from the same term.
MatchSearch MatchSearch::OfFriend(const Services& services, std::string tourId, metagame::FoundMatch match,
                                  const MatchTerms& agreed) {
  return {.TourId = tourId,
          .Match = std::move(match),
          .Reports = std::make_shared<FriendReports>(services->Analytics),
          .LevelCap = agreed.LevelCap,
          .ChoosesString = agreed.AllowsStrings,
          .AllowsStrings = agreed.AllowsStrings,
          .Dress = ShowTerms(services, tourId, agreed),
          .CanBeCancelled = false};
}

MatchSearch MatchSearch::OfBlitz(const Services& services, const metagame::BlitzData& blitz) {
  // The level cap depends on the player's blitz league, not on the tour that the blitz is played
  // on.
  const std::string league = services->Caches->EventsCache->BlitzCache()->GetBlitzLeague();
  return {.TourId = blitz.TourID,
          .Mode = &MatchmakingMode::Blitz,
          .Reports = std::make_shared<BlitzReports>(
              services->Analytics, services->Configs->TourConfig->GetTourById(blitz.TourID).TourNumber),
          .LevelCap = services->Configs->EventsConfig->GetCapLevel(league),
          .CapTextKey = "tournament_cap_stats",
          .OutOfStringsLocation = "Blitz",
          .AutoEquipLocation = "BlitzMatchmaking auto-equip"};
}

// Describes a match on one of the club slam's courts. The court determines the tour, and the deck
// comes from the active lineup instead of the player's usual choice. The boosters and the price of
// another try depend on the state of the slam.
MatchSearch MatchSearch::OfClubSlam(const Services& services, metagame::ClubSlamCourt court,
                                    bool hasDoublePoints) {
  const std::string tourId = metagame::ClubSlamCourtExtensions::GetTourId(court);
  json::Value keys = json::Object({{"tourId", tourId}});
  const std::string doublePoints(metagame::MetagameBoostersConfig::kDoubleSPBoosterId);
  // Maps the booster's id to an amount of 1. Without double points the key is absent, rather than
  // present with 0.
  if (hasDoublePoints) keys.Set("boosterIds", json::Object({{doublePoints, 1}}));
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // The court may have no entry yet. Then isAgain is false, because the comparison with the end
  // comes first, and the entry is not read here or for ReservedGems below.
  const auto today = caches.ClubSlamCache->CourtData().find(court);
  const bool isAgain =
      today != caches.ClubSlamCache->CourtData().end() &&
      today->second.CourtState(services->Clock->Now()) == metagame::ClubSlamCourtState::TryAgain;
  // May be null if the lineup has no such deck. DeckId then stays empty, which stands for the
  // active deck.
  const auto deck = caches.ClubSlamLineupCache->ActiveDeckOf(caches.ClubSlamLineupCache->ActiveLineupId());
  return {.TourId = tourId,
          .Mode = &MatchmakingMode::ClubSlam,
          .Keys = std::move(keys),
          .Reports = std::make_shared<ClubSlamReports>(services->Analytics, court, hasDoublePoints),
          .DeckId = deck ? std::optional(deck->Id) : std::nullopt,
          .LevelCap = caches.ClubSlamCache->MatchLevelCap(),
          .CapTextKey = "club_slam_cap_stats",
          .ReservedGems = isAgain ? today->second.TryAgainCost : 0,
          .OutOfStringsLocation = "Club Slam",
          .AutoEquipLocation = "ClubSlamMatchmaking auto-equip"};
}

// The configuration is only read if the party is valid. Otherwise the tour id is empty, the cap is
// 0, meaning no limit, and only the simplest string is allowed. The match code and the name of the
// configuration are sent in either case.
MatchSearch MatchSearch::OfParty(const Services& services, const metagame::PartyMatchInfo& party) {
  const bool allStrings = party.IsValid() && party.PartyMatchConfig->AllowAllStrings;
  const std::string tourId = party.IsValid() ? party.PartyMatchConfig->TourId : "";
  const int32_t levelCap = party.IsValid() ? party.PartyMatchConfig->LevelCap : 0;
  return {.TourId = tourId,
          .Mode = &MatchmakingMode::PartyMatch,
          .Keys = json::Object({{"matchCode", party.MatchCode}, {"configName", party.ConfigName}}),
          .Reports = std::make_shared<PartyReports>(services->Analytics, party),
          .LevelCap = levelCap,
          .ChoosesString = allStrings,
          .AllowsStrings = allStrings,
          .Dress = ShowTerms(services, tourId, {.LevelCap = levelCap, .AllowsStrings = allStrings}),
          .OutOfStringsLocation = "Party Match",
          .AutoEquipLocation = "PartyMatchMaking"};
}

// Describes a match in a tournament, which must not be null. Its league may be missing, and then
// fee and prize are both 0. The level cap is looked up by the league type, so it does not need the
// league itself. The caller decides how many gems to reserve.
MatchSearch MatchSearch::OfTournament(const Services& services,
                                      std::shared_ptr<const metagame::PlayerTournament> tournament,
                                      bool isTryAgain, int32_t gems) {
  const std::string tourId = tournament->Tournament.TourId;
  const int32_t levelCap = services->Configs->EventsConfig->GetCapLevel(tournament->LeagueType);
  const metagame::TournamentLeague* const league = tournament->League();
  const bool isForGems =
      tournament->Tournament.TournamentPaymentType == metagame::MatchPaymentMethod::HardCurrency;
  // With a registration fee of 20, a first try costs 20 in either currency. Another try costs 20
  // again in a tournament for coins, but has a fee of 0 in one for gems.
  const bool paysFee = league && !(isForGems && isTryAgain);  // another try for gems has its own price
  // Holds its own pointer to the tournament, which stays alive until the screen is dressed. That
  // is also why the parameter can be moved into the reports below: nothing reads it after that.
  const auto dress = [services, tournament, isTryAgain](MatchmakingView& view) {
    AddTournamentToSearch(view, services, *tournament, isTryAgain);
  };
  return {
      .TourId = tourId,
      .Mode = &MatchmakingMode::Tournament,
      .Keys = json::Object({{"isTryAgainMatch", isTryAgain}}),
      .Reports = std::make_shared<TournamentReports>(services->Analytics, std::move(tournament), isTryAgain),
      .EntryFee = paysFee ? league->MatchRegistrationFee : 0,
      .Prize = league ? league->MatchReward : 0,
      .IsForGems = isForGems,
      .LevelCap = levelCap,
      .CapTextKey = "tournament_cap_stats",
      .ReservedGems = gems,
      .IsTryAgain = isTryAgain,
      .ShowsTrophies = false,
      .Dress = dress,
      .OutOfStringsLocation = "Tournament",
      .AutoEquipLocation = "TournamentMatchmaking auto-equip"};
}

}  // namespace ui
