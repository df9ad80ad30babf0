/*
 * Builds the tournament's screens with made-up data, for the table at the end, whose rows each
 * name a screen and the function that makes it. Where a screen needs a tournament, EnterTournament
 * or Offer puts a sample into the events cache first: the former for a player who takes part, the
 * latter for one who hasn't signed up. Some screens are reached by opening the hub and moving on
 * from there, others are made directly, and a round's end and its reward are presented on a
 * background. Looks, places and states are template arguments, so that each combination is a plain
 * function the table can hold.
 */
#include "assets/characters/look.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/error.h"
#include "engine/core/tween.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/events/events.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/matchmaking/matchmaking_view.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/season/quests_wheel.h"
#include "ui/screens/tournament/custom_popups.h"
#include "ui/screens/tournament/deck_selection.h"
#include "ui/screens/tournament/event_popup.h"
#include "ui/screens/tournament/match_panel.h"
#include "ui/screens/tournament/prize_popup.h"
#include "ui/screens/tournament/reward_view.h"
#include "ui/screens/tournament/round_end.h"
#include "ui/screens/tournament/sample_tournaments.h"
#include "ui/screens/tournament/scorecards.h"
#include "ui/screens/tournament/sign_up.h"
#include "ui/screens/tournament/sign_up_confirmation.h"
#include "ui/screens/tournament/team_cup.h"
#include "ui/screens/tournament/tournament_profile.h"
#include "ui/screens/tournament/tournament_view.h"
#include "ui/screens/tournament/try_again.h"

namespace ui {

namespace {

using metagame::TournamentRoundType;

constexpr int32_t kCap = 6;

enum class Look : uint8_t { Hard, Clay, Grass, TeamCup };
// Fields not named here keep the defaults of SampleTournament: grass and team cup carry the name
// of the hard tournament, and the hour is 26 until a caller changes it.
SampleTournament SampleWith(Look look) {
  switch (look) {
    case Look::Clay:
      return {.Look = "ClayTournamentAssets", .NameKey = "tournament_clay_name", .TourId = "TournamentClay"};
    case Look::Grass: return {.Look = "GrassTournamentAssets", .TourId = "TournamentGrass"};
    case Look::TeamCup: return {.Look = "TeamCupTournamentAssets", .TourId = "TournamentHardTeamCup"};
    default: return {};
  }
}

// Reads the tournament back from the cache, so callers get the model with its leagues and rounds,
// not the JSON that was put in.
std::shared_ptr<const metagame::Tournament> Offer(const Services& services,
                                                  const SampleTournament& sample = {}) {
  OfferTournament(services, sample);
  return services->Caches->EventsCache->TournamentCache()->NextTournament();
}

// The tab comes first, so that the hub has its events controller when it is looked up.
void ShowTournament(MainHubViewController& hub) {
  hub.Show(MainHubTab::Events);
  hub.GetViewControllerByType<EventsViewController>()->PresentEventByType(
      metagame::MetagameEventType::Tournament);
}
// Callers put their tournament into the cache before this, so the hub is built with it in place.
// The next step is a plain function pointer, which means that a lambda passed here can't capture
// anything.
ViewController::Pointer MakeHubWithTournament(const Services& services,
                                              void (*next)(MainHubViewController& hub)) {
  if (!services->Caches->EventsCache->UnlockedEvents())
    throw core::InvalidOperation("this player has no events yet");
  return MakeHubThenOpen(services, next);
}
ViewController::Pointer ShowPlayed(const Services& services, const SampleTournament& sample) {
  EnterTournament(services, sample);
  return MakeHubWithTournament(services, ShowTournament);
}

template <Look look>
ViewController::Pointer MakeTournament(const Services& services) {
  return ShowPlayed(services, SampleWith(look));
}
// Only offers the tournament: the event data then contains no signed tournament, so the player
// hasn't entered yet.
template <Look look>
ViewController::Pointer MakeSignUp(const Services& services) {
  Offer(services, SampleWith(look));
  return MakeHubWithTournament(services, ShowTournament);
}

ViewController::Pointer MakePrizes(const Services& services) {
  EnterTournament(services);
  return MakeHubWithTournament(services, [](MainHubViewController& hub) {
    ShowTournament(hub);
    // Raises the view's own event, as a click on the prizes would. The view has to exist by now,
    // which is why ShowTournament runs first.
    hub.TView().GetObject().GetInChildren<TournamentView>()->PrizesClicked();
  });
}
// The player has finished, and waits for the results of all others.
ViewController::Pointer MakeWaiting(const Services& services) {
  // Hour 40 lies between the end of the matches and hour 41, when the standings are settled, so
  // the bracket isn't promoted yet.
  return ShowPlayed(services, {.Hour = SampleTournament::QualificationEnds});
}
ViewController::Pointer MakeOut(const Services& services) {
  // Ten players go on, so place 14 is out. At hour 41 the qualification is settled, and the final,
  // which starts at 42, has no bracket yet.
  EnterTournament(services, {.Hour = SampleTournament::QualificationIsSettled}, 14);
  return MakeHubWithTournament(services, ShowTournament);
}
// Players who don't sign up now have another chance.
ViewController::Pointer MakeFirstOfTwoSignUps(const Services& services) {
  // The hour stays at 26, within the first qualification; its copy follows as the second round.
  Offer(services, {.HasSecondQualification = true});
  return MakeHubWithTournament(services, ShowTournament);
}
ViewController::Pointer MakeClosedSignUp(const Services& services) {
  // By hour 42 the final has begun, and this sample has no second qualification.
  Offer(services, {.Hour = SampleTournament::FinalStarts});
  return MakeHubWithTournament(services, ShowTournament);
}

ViewController::Pointer MakeRules(const Services& services) {
  return CreateTournamentRulesViewController(services, "", *Offer(services));
}
// The tournament is the same hard one as in MakeRules; only the name passed along differs.
ViewController::Pointer MakeTeamCupRules(const Services& services) {
  return CreateTournamentRulesViewController(services, "teamCup", *Offer(services));
}
ViewController::Pointer MakeTeams(const Services& services) {
  // Needs just the tour's id, so nothing is offered here.
  return core::Make<TollwinCupSelectTeamViewController>(services, SampleWith(Look::TeamCup).TourId);
}
ViewController::Pointer MakeConditions(const Services& services) {
  // The league's name is localized within this statement, while the pointer from Offer still holds
  // the tournament. The fee is a fixed sample, not read from the league.
  const LocalizedString league = Localizer::Localize(Offer(services)->GetLeague("rookie")->NameKey);
  const LocalizedString fee = Localizer::Localize("soft_currency_amount", {"100"});
  return core::Make<TournamentCustomizedSignUpConfirmationPopupViewController>(
      services, GenericPopupStyle{Localizer::Localize("tournaments_confirm_sign_title", {league}),
                                  Localizer::Localize("tournaments_confirm_sign_message", {league, fee})});
}

// Shows what the first place in the junior league's final receives. The league belongs to the
// tournament, so the pointer is kept in a variable for as long as the league is used.
ViewController::Pointer MakePrize(const Services& services) {
  const auto tournament = Offer(services);
  const metagame::TournamentLeague& league = *tournament->GetLeague("junior");
  return core::Make<TournamentRankingBagContentViewController>(
      services, std::make_shared<NullWalletViewController>(),
      TournamentPrize{league, league.GetReward(1, TournamentRoundType::Final),
                      LoadTournamentAssets(services, tournament->CustomizationAsset)});
}
template <Look look>
ViewController::Pointer MakeEventPopup(const Services& services) {
  const auto tournament = Offer(services, SampleWith(look));
  return core::Make<TournamentEventPopupViewController>(
      services, std::make_shared<NullWalletViewController>(), tournament, *tournament->GetLeague("junior"));
}

ViewController::Pointer MakeProfile(const Services& services) {
  const auto tournament = EnterTournament(services);
  // The entry comes from the standings just made: place 9 with 21 points.
  return CreateTournamentProfileViewController(services, tournament, tournament->LastBracket().PlayerEntry(),
                                               kCap);
}
ViewController::Pointer MakeDecks(const Services& services) {
  return CreateTournamentDeckSelectionViewController(services, kCap);
}

ViewController::Pointer MakeTryAgain(const Services& services) {
  const auto tournament = EnterTournament(services);
  const auto popup =
      core::Make<TournamentTryAgainViewController>(services, *tournament, tournament->Brackets.back());
  // Five results that add up to 28 against 23. The second, 2 against 7, is the player's lowest,
  // hence index 1.
  metagame::TournamentRoundScoreCard card{.RoundType = TournamentRoundType::Qualification,
                                          .LowestScoreIndex = 1};
  for (const auto& [own, others] : {std::pair{7, 4}, {2, 7}, {7, 5}, {5, 7}, {7, 0}}) {
    card.Scores.push_back({int32_t(card.Scores.size()), own, others});
    // Added up by hand, because the scorecard shows the totals as given.
    card.TotalScore += own;
    card.OpponentTotalScore += others;
  }
  // Fills the cells with these results and names index 1 as the match that another try would
  // replace, in line with LowestScoreIndex.
  popup->TView().Scorecard().UpdateRound(card, tournament->LastBracket().Round.MaxMatches, 1);
  return popup;
}
// Returns the exact type rather than a general pointer, so that MakeTryAgainInfo can reach the
// view.
std::shared_ptr<TryAgainAfterMatchPopupViewController> MakeOtherTry(const Services& services) {
  return core::Make<TryAgainAfterMatchPopupViewController>(
      services, std::make_shared<NullWalletViewController>(),
      metagame::MatchResultSimplified{.Player = {{"Wilhelmina", 5}}, .Opponent = {{"Tarek", 7}}}, 10);
}
ViewController::Pointer MakeTryAgainAfterMatch(const Services& services) { return MakeOtherTry(services); }
ViewController::Pointer MakeTryAgainInfo(const Services& services) {
  const auto popup = MakeOtherTry(services);
  popup->TView().ShowInfoContent();
  return popup;
}

// The end of a round, on its usual background.
template <metagame::RoundEndState state, int32_t place>
ViewController::Pointer MakeRoundEnd(const Services& services) {
  // State and place are separate arguments, which the table has to pair sensibly. The final needs
  // the end of the tournament at hour 67, the other states the settled qualification at 41, so
  // that the last bracket is the round in question.
  const bool isFinal = state == metagame::RoundEndState::Final;
  SampleTournament sample = SampleWith(isFinal ? Look::Clay : Look::Hard);
  sample.Hour = isFinal ? SampleTournament::Ended : SampleTournament::QualificationIsSettled;
  const auto tournament = EnterTournament(services, sample, place);
  const auto ground = core::Make<TournamentTransitionViewController>(services, tournament->Tournament);
  // Runs 0.1 after the background is made, thus once this function has returned it to be shown.
  // Services and tournament are captured by copy, as the locals are gone by then.
  core::Sequence::Create(ground->TView()).Wait(0.1).Call([=, on = core::Ref<ViewController>(ground.get())] {
    on->PresentViewController(core::Make<TournamentRoundEndViewController>(
        services, tournament, tournament->Brackets.back(), state));
  });
  return ground;
}
template <Look look, int32_t place, metagame::RoundEndState state = metagame::RoundEndState::Final>
ViewController::Pointer MakeReward(const Services& services) {
  SampleTournament sample = SampleWith(look);
  // The tournament has ended even where the state is Qualified, so the last bracket is the
  // final's. With place 0 the player is missing from its standings.
  sample.Hour = SampleTournament::Ended;
  const auto tournament = EnterTournament(services, sample, place);
  const auto ground = core::Make<TournamentTransitionViewController>(services, tournament->Tournament);
  core::Sequence::Create(ground->TView()).Wait(0.1).Call([=, on = core::Ref<ViewController>(ground.get())] {
    on->PresentViewController(core::Make<TournamentRewardViewController>(
        services, *tournament->League(), tournament->Brackets.back(), state,
        LoadTournamentAssets(services, tournament->Tournament.CustomizationAsset)));
  });
  return ground;
}

// A bare view with a general controller: no search runs here, and what the view shows is set by
// hand. Name and look are the player's own, from the caches, while trophies, opponents and the
// estimated time are fixed.
ViewController::Pointer MakeSearch(const Services& services) {
  const auto screen = core::Make<ViewControllerImplementation<MatchmakingView>>(MatchmakingView::Create());
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  screen->TView().SetupPlayer({.Name = services->Caches->PlayerCache->Name(), .Trophies = 562},
                              services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin));
  screen->TView().SetCharacterPool({assets::Look::Named("Tarek"), assets::Look::Named("Maya")});
  screen->TView().SetEstimatedTime(8);
  screen->TView().Quests().SetDataFetcher([] {
    return std::vector<QuestsWheelViewModel>{{Localizer::Localize("quest_name_points_bag"), 18, 25}};
  });
  // At hour 42 the last bracket is the final, just begun and not settled.
  SampleTournament sample = SampleWith(Look::Clay);
  sample.Hour = SampleTournament::FinalStarts;
  AddTournamentToSearch(screen->TView(), services, *EnterTournament(services, sample), /*isTryAgain=*/false);
  return screen;
}

// Another variant of a template needs just another row here. Places and states belong together:
// with ten places to go on, 5 is qualified and 14 is out.
constexpr ListedScreen kTournamentScreens[] = {
    {"TournamentView", MakeTournament<Look::Hard>, 3},
    {"TournamentViewClay", MakeTournament<Look::Clay>, 3},
    {"TournamentViewGrass", MakeTournament<Look::Grass>, 3},
    {"TournamentViewTeamCup", MakeTournament<Look::TeamCup>, 3},
    {"TournamentPrizes", MakePrizes, 3},
    {"TournamentWaiting", MakeWaiting, 3},
    {"TournamentOut", MakeOut, 3},
    {"TournamentSignUpView", MakeSignUp<Look::Hard>, 3},
    {"TournamentSignUpViewClay", MakeSignUp<Look::Clay>, 3},
    {"TournamentSignUpViewGrass", MakeSignUp<Look::Grass>, 3},
    {"TournamentSignUpViewTeamCup", MakeSignUp<Look::TeamCup>, 3},
    {"TournamentSignUpFirstOfTwo", MakeFirstOfTwoSignUps, 3},
    {"TournamentSignUpClosed", MakeClosedSignUp, 3},
    {"TournamentRulesView", MakeRules},
    {"TeamCupRules", MakeTeamCupRules},
    {"TollwinCupSelectTeamView", MakeTeams},
    {"TournamentCustomizedSignUpConfirmationPopupView", MakeConditions},
    {"TournamentBagContentView", MakePrize},
    {"TournamentEventPopupView", MakeEventPopup<Look::Hard>},
    {"TournamentEventPopupClay", MakeEventPopup<Look::Clay>},
    {"TournamentProfile", MakeProfile, 2},
    {"TournamentDeckSelectionView", MakeDecks},
    {"TournamentTryAgainView", MakeTryAgain},
    {"TryAgainAfterMatchPopupView", MakeTryAgainAfterMatch},
    {"TryAgainAfterMatchInfo", MakeTryAgainInfo},
    {"TournamentRoundEndView", MakeRoundEnd<metagame::RoundEndState::Qualified, 5>, 2},
    {"TournamentRoundEndOut", MakeRoundEnd<metagame::RoundEndState::Disqualified, 14>, 2},
    {"TournamentRoundEndFinal", MakeRoundEnd<metagame::RoundEndState::Final, 1>, 2},
    {"TournamentRewardView", MakeReward<Look::Clay, 1>, 4},
    {"TournamentRewardQualified", MakeReward<Look::Hard, 1, metagame::RoundEndState::Qualified>, 3},
    {"TournamentRewardQuiet", MakeReward<Look::Grass, 14>, 3},
    {"TournamentRewardWaiting", MakeReward<Look::Clay, 0>, 3},
    {"TournamentMatchmaking", MakeSearch},
};

}  // namespace

// Initialized at compile time, so that the folder is ready before any start-up code runs, whatever
// the order of the files.
constinit const ScreenFolder TournamentScreens{"tournament", kTournamentScreens, false, /*HasScene=*/true};

}  // namespace ui
