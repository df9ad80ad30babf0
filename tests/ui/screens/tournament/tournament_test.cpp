#include "ui/screens/tournament/tournament.h"

#include "assets/factories/bag_assets_repository.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"
#include "engine/ui/recycling_list.h"
#include "foundation/time/clock.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "ui/screens/events/event_kinds.h"
#include "ui/screens/events/events.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/mainhub/popups/tournament_popups.h"
#include "ui/screens/screen_reports.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/ranking_list.h"
#include "ui/screens/tournament/reward_view.h"
#include "ui/screens/tournament/round_end.h"
#include "ui/screens/tournament/sample_tournaments.h"
#include "ui/screens/tournament/sign_up.h"
#include "ui/screens/tournament/transition.h"

namespace ui {
namespace {

using metagame::MetagameEventType;

struct TournamentTest : HubTest {
  TournamentTest() {
    EXPECT_TRUE(Until([&] { return Tournaments().IsAvailable(); }));
  }
  const metagame::MetagameTournamentCache& Tournaments() const {
    return *services->Caches->EventsCache->TournamentCache();
  }
  bool Until(const std::function<bool()>& holds) const {
    return core::testing::Until(holds, [] { core::Frame::Step(0.02); });
  }
  void WaitFor(const char* name) const {
    ASSERT_TRUE(Until([&] { return t.Shown(name); })) << name;
    t.Step(1);
  }
  void ShowEvents() {
    Show();
    t.Click("TabBar/Events");
    t.Step(1);
  }
  void ShowTournament() {
    ShowEvents();
    hub->GetViewControllerByType<EventsViewController>()->PresentEventByType(MetagameEventType::Tournament);
    t.Step(2);
  }
  void ChangeSettings(const std::function<void(configuration::RemoteConfiguration& remote)>& change) const {
    configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
    change(remote);
    std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
        ->UpdateRemoteConfiguration(std::move(remote));
  }
  // From now on, the back end says that the player is the third of a group without others.
  void AnswerWithThirdPlace(const metagame::PlayerTournament& tournament) const {
    const json::Value own =
        json::Object({{"rank", 3}, {"publicId", services->Caches->PlayerCache->PublicId()}, {"name", "Ada"}});
    const json::Value bracket =
        json::Object({{"bracketId", tournament.LastBracket().BracketId}, {"players", json::Array({own})}});
    const json::Value answer =
        json::Object({{"code", "DOZ-200"}, {"payload", json::Object({{"bracket", bracket}})}});
    core::ReplaceFile(
        core::Folders::Data() / "backend/controls.json",
        json::Write(json::Object(
            {{"answers", json::Object({{"metagame.eventsHandler.getCurrentTournamentBracket", answer}})}})));
  }
  // Applies these controls, and moves the back end's clock an hour past the start of its next tournament: it
  // accepts sign-ups only for one that has begun.
  void Control(json::Value controls = json::Object()) const {
    const json::Value next =
        services->Caches->EventsCache->EventsList()->EventDataMap.at(MetagameEventType::Tournament);
    const auto start = core::DateTime::Parse(next["nextTournament"]["rounds"][0]["startDate"].Text()).value();
    controls.Set("clock", start.UnixSeconds() + 3600 - core::DateTime::Now().UnixSeconds());
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json", json::Write(controls));
  }
};

TEST_F(TournamentTest, PlayersChooseATeamPayAndAreIn) {
  const ScreenReports reports(*services);
  Control();
  OfferTournament(services,
                  {.Hour = 2, .Look = "TeamCupTournamentAssets", .TourId = "TournamentHardTeamCup"});
  ShowTournament();
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  const auto signUp = core::Make<TournamentSignUpViewController>(hub->Context());
  signUp->RequestSignUp({json::Object({{"invitedBy", "Ada"}})}).Forget();
  WaitFor("GenericPopupView");
  t.Click("GenericPopupView/Button2");
  WaitFor("TollwinCupSelectTeamView");
  t.Click("TollwinCupSelectTeamView/Blue");
  t.Click("TollwinCupSelectTeamView/Red");
  t.Click("TollwinCupSelectTeamView/Confirm");
  WaitFor("TournamentView");
  const auto tournament = Tournaments().SignedTournament();
  ASSERT_TRUE(tournament);
  EXPECT_EQ(tournament->GetPlayerTeamID(), 1);
  EXPECT_EQ(tournament->Metadata.Values["invitedBy"].Text(), "Ada");
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins - tournament->League()->EntryCost);
  EXPECT_TRUE(Until([&] { return tournament->LastBracket().Players.size() == 20; }));

  for (const char* when : {"the player sets out", "the player is away already"}) {
    EnterMatchmaking(*hub->Context(),
                     MatchSearch::OfTournament(services, tournament, /*isTryAgain=*/false, 0))
        .Forget();
    EXPECT_TRUE(Until([&] { return !matches->played.empty(); }));
    EXPECT_EQ(reports.Of("PressedEnterTournamentMatch", {"IsTryAgain"}), "False, ") << when;
  }
}

TEST_F(TournamentTest, ARefusedSignUpCostsNothingAndCanBeRepeated) {
  OfferTournament(services, {.Hour = 2});
  ShowTournament();
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    R"({"answers": {"metagame.eventsHandler.tournamentSignUp": {"code": "DOZ-500"}}})");
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  for (int i = 0; i < 2; ++i) {
    t.Click("TournamentSignUpView/SignUp");
    WaitFor("GenericPopupView");
    t.Click("GenericPopupView/Button2");
    WaitFor("ShortLivedMessage");
    t.Until([&] { return !t.Shown("ShortLivedMessage"); }, 20);
  }
  EXPECT_TRUE(t.Shown("TournamentSignUpView"));
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins);
}

TEST_F(TournamentTest, WhileOneRoundIsOpenTheNextOneIsAnnounced) {
  OfferTournament(services, {.Hour = 2, .HasSecondQualification = true});
  ShowTournament();
  const auto& announced = t.Get<Text>("TournamentSignUpView/TimeToOpenRegistration");
  EXPECT_EQ(announced.GetText(), "Next sign-up opens in 1d 14h");
  metagame::TournamentRound& first = Tournaments().NextTournament()->Rounds.front();
  // A round that is about to begin is announced elsewhere.
  first.StartDate = core::DateTime::FromUnixSeconds(first.Now() + 60);
  EXPECT_TRUE(Until([&] { return announced.GetText().empty(); }));
}

TEST_F(TournamentTest, OperatorsMayWantItsArenaToBeThereFromTheStart) {
  using Bundles = std::set<std::string>;
  OfferTournament(services, {.TourId = "TournamentHardTeamCup"});
  metagame::Tournament tournament = *Tournaments().NextTournament();
  EXPECT_EQ(GetBundlesToDownload(services, tournament), Bundles{"viewsassetbundle.unity3d"});
  ChangeSettings([](auto& remote) { remote.BackgroundDownloadQueue.EventsFallback = true; });
  EXPECT_EQ(GetBundlesToDownload(services, tournament),
            (Bundles{"arenatollwincupassetbundle.unity3d", "tollwincupassetbundle.unity3d",
                     "viewsassetbundle.unity3d"}));
  tournament.FootballGameplay.emplace();
  tournament.TourId = "TourClubSlamFootball1";
  tournament.CustomizationAsset.Bundle = "neverheardofassetbundle.unity3d";
  EXPECT_EQ(GetBundlesToDownload(services, tournament),
            (Bundles{"arenafootballgrassassetbundle.unity3d", "footballassetbundle.unity3d"}));
}

TEST_F(TournamentTest, HomeStopsCallingAsTheEntryCloses) {
  OfferTournament(services, {.Hour = 2});
  Show();
  ASSERT_TRUE(t.Shown("PlayEvent"));
  metagame::TournamentRound& qualification = Tournaments().NextTournament()->Rounds.front();
  qualification.EndDate = core::DateTime::FromUnixSeconds(qualification.Now() - 60);
  EXPECT_TRUE(Until([&] { return !t.Shown("PlayEvent"); }));
}

TEST_F(TournamentTest, TheRowClimbsAfterAMatchAndEachTimeOnlyOnce) {
  const auto tournament = EnterTournament(services, {}, 14);
  ShowTournament();
  const auto& list = t.Get<RecyclingList>("TournamentRankingScrollView/list");
  for (const int32_t place : {9, 3}) {
    MoveTo(*tournament, place, services);
    const int row = place - 1;
    EXPECT_TRUE(Until([&] {
      return TournamentRanking(tournament->LastBracket(), "rookie").PlayerRow() == row &&
             list.FirstVisible() <= row && row <= list.LastVisible();
    })) << place;
  }
  EXPECT_EQ(tournament->LastBracket().PreviousPlayerPosition, 3);
}

TEST_F(TournamentTest, TheButtonToThePlayersRowGoesOnceItIsTapped) {
  EnterTournament(services, {}, 1);
  ShowTournament();
  auto& list = t.Get<RecyclingList>("TournamentRankingScrollView/list");
  for (const float position : {2000.f, 1500.f}) {
    list.SetPositionAlong(position);
    t.Step();
  }
  const core::Ref<const Button> button = &t.Get<Button>("TournamentRankingScrollView/ToPlayerAbove");
  t.Until([&] { return button->IsInteractable(); });
  t.Click("TournamentRankingScrollView/ToPlayerAbove");
  for (int frame = 0; frame < 120; ++frame) t.Step();
  EXPECT_FALSE(button->GetObject().IsActive());
}

TEST_F(TournamentTest, EnteredPlayersPlayOnAfterTournamentsMoveToAHigherTour) {
  EnterTournament(services);
  metagame::MetagameEventsConfig& first = *services->Configs->EventsConfig;
  first.MinTournamentTourId = first.MinBullseyeTourId = "Tour4";
  ASSERT_FALSE(Tournaments().UnlockedTournaments());
  const auto events = services->Caches->EventsCache->AllOnGoing();
  const auto event =
      std::ranges::find(events, MetagameEventType::Tournament, [](const auto& each) { return each->Type; });
  ASSERT_NE(event, events.end());
  EXPECT_FALSE(EventMessage(*services->Caches->EventsCache, **event));
  ShowEvents();
  EXPECT_TRUE(t.Shown("EventsListingView/Tournament"));
  EXPECT_FALSE(t.Shown("EventsListingView/Bullseye"));
  t.Click("EventsListingView/Tournament");
  WaitFor("TournamentView/Play");
}

// Operators can let the game ask after each match whether the player wants another try.
TEST_F(TournamentTest, AnotherTryNeedsGemsAndIsntOfferedOnceAResultIsKept) {
  const ScreenReports reports(*services);
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  ChangeSettings([](auto& remote) { remote.TournamentGroupConfiguration.TryAgainAfterMatchEnabled = true; });
  const auto tournament = EnterTournament(services, {}, 14);
  ShowTournament();
  MoveTo(*tournament, 9, services);  // as after a match of the player
  WaitFor("TryAgainAfterMatchPopupView");
  t.Click("TryAgainAfterMatchPopupView/Info");
  EXPECT_FALSE(t.Shown("TryAgainAfterMatchPopupView/Keep"));
  t.Click("TryAgainAfterMatchPopupView/Close");  // closes only the explanation
  player.AddCurrencyRewards(-player.HardCurrency(), 0);
  t.Click("TryAgainAfterMatchPopupView/TryAgain");
  WaitFor("GemsPromotionView/Close");
  t.Click("GemsPromotionView/Close");
  t.Until([&] { return !t.Shown("GemsPromotionView"); });
  EXPECT_EQ(reports.Of("TournamentTryAgainAccepted", {"IsTryAgainAfterMatch"}), "");
  t.Click("TryAgainAfterMatchPopupView/Keep");
  t.Step(1);
  MoveTo(*tournament, 9, services);
  t.Step(1);
  EXPECT_FALSE(t.Shown("TryAgainAfterMatchPopupView"));
}

TEST_F(TournamentTest, EliminatedPlayersDontWaitForResults) {
  ChangeSettings([](auto& remote) { remote.TournamentGroupConfiguration.TryAgainAfterMatchEnabled = true; });
  const auto tournament =
      EnterTournament(services, {.Hour = SampleTournament::QualificationIsSettled}, /*place=*/15);
  for (auto& player : tournament->LastBracket().Players) player.TotalMatches = 100;
  ShowTournament();
  EXPECT_EQ(t.Read("TournamentView/State"), "Out this time");
}

TEST_F(TournamentTest, TheEndOfARoundIsToldOnce) {
  EnterTournament(services, {.Hour = SampleTournament::FinalStarts}, 5);
  Show();
  const HubContext& context = *hub->Context();
  ASSERT_TRUE(IsTournamentTransitionDue(context));
  const core::Task<> shown = ShowTournamentTransition(&context);
  WaitFor("TournamentRoundEndView");
  t.Click("TournamentRoundEndView/Continue");
  ASSERT_TRUE(Until([&] { return shown.IsEnded(); }));
  EXPECT_TRUE(t.Shown("TabBar/Events"));
  EXPECT_TRUE(hub->IsShown(MainHubTab::Events));  // there are more events to play
  EXPECT_FALSE(IsTournamentTransitionDue(context));
}

TEST_F(TournamentTest, TheRoundEndScreenWaitsUntilTheFormerScreenHasClosedAndCanThenBeLeft) {
  EnterTournament(services, {.Hour = SampleTournament::FinalStarts}, 5);
  Show();
  hub->PresentViewController(MakeScreen("Former popup"));
  const core::Task<> shown = ShowTournamentTransition(hub->Context());
  t.Step(1);
  EXPECT_TRUE(t.Shown("MainHubView/TabBar")) << "nothing has covered the hub yet";
  hub->DismissPresentedViewController(true);
  WaitFor("TournamentRoundEndView");
  t.Click("TournamentRoundEndView/Continue");
  ASSERT_TRUE(Until([&] { return shown.IsEnded(); }));
  EXPECT_TRUE(t.Shown("MainHubView/TabBar"));
}

TEST_F(TournamentTest, NewStandingsDontScrollTheListOfARoundThatHasEnded) {
  const auto tournament = EnterTournament(services, {.Hour = SampleTournament::QualificationIsSettled}, 5);
  Show();
  hub->PresentViewController(core::Make<TournamentRoundEndViewController>(
      services, tournament, tournament->Brackets.back(), metagame::RoundEndState::Qualified));
  t.Step(1);
  auto& list = t.Get<RecyclingList>("TournamentRoundEndView/list");
  list.Jump(list.Count() - 1, {});
  t.Step();
  const int scrolledTo = list.FirstVisible();
  EXPECT_GT(scrolledTo, 5);
  MoveTo(*tournament, 5, services);
  t.Step();
  EXPECT_EQ(list.FirstVisible(), scrolledTo);
}

// This back end knows nothing of the sample tournament, so its standings can't be loaded at first.
TEST_F(TournamentTest, StandingsThatCantBeLoadedAreAskedForAgain) {
  for (const std::string screen : {"TournamentView", "TournamentRoundEndView"}) {
    const auto tournament = EnterTournament(services, {.Hour = SampleTournament::FinalStarts}, /*place=*/5);
    tournament->LastBracket().Players.clear();
    if (screen == "TournamentView")
      ShowTournament();
    else
      hub->PresentViewController(core::Make<TournamentRoundEndViewController>(
          services, tournament, tournament->Brackets.back(), metagame::RoundEndState::Qualified));
    const std::string retry = screen + "/Retry";
    WaitFor(retry.c_str());
    AnswerWithThirdPlace(*tournament);
    t.Click(retry);
    EXPECT_TRUE(Until([&] { return tournament->LastBracket().Players.size() == 1; }));
    t.Step(1);
    EXPECT_FALSE(t.Shown(retry));
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json", "{}");
  }
}

TEST_F(TournamentTest, NothingLiesOverItsPlayButtonOnceARoundsEndIsTold) {
  EnterTournament(services, {.Hour = SampleTournament::FinalStarts}, 5);
  ShowTournament();
  ASSERT_FALSE(t.Shown("TabBar/Events"));
  const core::Task<> shown = ShowTournamentTransition(hub->Context());
  WaitFor("TournamentRoundEndView");
  t.Click("TournamentRoundEndView/Continue");
  ASSERT_TRUE(Until([&] { return shown.IsEnded(); }));
  WaitFor("TournamentView");
  EXPECT_FALSE(t.Shown("TabBar/Events"));
}

TEST_F(TournamentTest, ItsCardTellsOfARoundThatHasBeenSettledMeanwhile) {
  Show();
  hub->Context()->Popups->Popups = MainHubPopups();
  t.Click("TabBar/Events");
  t.Step(1);
  EnterTournament(services, {.Hour = SampleTournament::FinalStarts}, 5);
  t.Step(1);
  t.Click("EventsListingView/Tournament");
  WaitFor("TournamentRoundEndView");
  t.Click("TournamentRoundEndView/Continue");
  WaitFor("TournamentView");
}

// A player who missed the final only hears of the prize, and can enter the tournament that has begun since.
TEST_F(TournamentTest, AFinalsPrizeEndsTheTournament) {
  EnterTournament(services, {.Hour = SampleTournament::Ended}, 5);
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    R"({"answers": {"metagame.eventsHandler.claimTournamentReward":
                       {"code": "DOZ-200", "payload": {"reward": {"softCurrency": 40}}}}})");
  Show();
  hub->Context()->Popups->Popups = MainHubPopups();
  EXPECT_EQ(t.Read("PlayEvent"), "Claim");
  t.Click("PlayEvent");
  WaitFor("TournamentRoundEndView");
  EXPECT_FALSE(Tournaments().ShouldShowTournamentQualificationTransition());
  t.Click("TournamentRoundEndView/Continue");
  WaitFor("TournamentRewardView");
  t.Click("TournamentRewardView/Claim");
  EXPECT_TRUE(Until([&] { return !Tournaments().SignedTournament(); }));
  SeePrize();
  t.Step(1);
  EXPECT_FALSE(hub->Presenting()) << "all of this shows once";
}

// Players can continue after 2 seconds at most, whatever is still loading.
TEST_F(TournamentTest, OnlyTheWinnerOfTheFinalLiftsTheCup) {
  const auto tournament = EnterTournament(services, {.Hour = SampleTournament::Ended}, /*place=*/0);
  Show();
  const auto show = [&](metagame::RoundEndState state) {
    const auto screen = core::Make<TournamentRewardViewController>(
        services, *tournament->League(), tournament->Brackets.back(), state,
        LoadTournamentAssets(services, tournament->Tournament.CustomizationAsset));
    hub->PresentViewController(screen);
    return screen;
  };
  const auto final = show(metagame::RoundEndState::Final);
  t.Step(1.5);
  EXPECT_FALSE(t.Shown("TournamentRewardView/Claim"));
  t.Step(0.6);
  EXPECT_TRUE(t.Shown("TournamentRewardView/Claim"));
  MoveTo(*tournament, 3, services);
  t.Step(0.5);
  EXPECT_EQ(t.Read("TournamentRewardView/Place"), "3rd");
  EXPECT_FALSE(t.Shown("TournamentRewardView/Champion"));
  MoveTo(*tournament, 1, services);
  t.Step(0.1);
  EXPECT_EQ(t.Read("TournamentRewardView/Place"), "WINNER");
  EXPECT_TRUE(t.Shown("TournamentRewardView/Champion"));
  final->SelfDismiss();
  t.Step(1);

  show(metagame::RoundEndState::Qualified);
  t.Step(0.1);
  EXPECT_EQ(t.Read("TournamentRewardView/Place"), "1st");
  EXPECT_FALSE(t.Shown("TournamentRewardView/Champion"));
}

TEST_F(TournamentTest, ThePrizesScreenLoadsAMissingPlace) {
  const auto tournament = EnterTournament(services, {.Hour = SampleTournament::Ended}, /*place=*/0);
  Show();
  AnswerWithThirdPlace(*tournament);
  hub->PresentViewController(core::Make<TournamentRewardViewController>(
      services, *tournament->League(), tournament->Brackets.back(), metagame::RoundEndState::Final,
      LoadTournamentAssets(services, tournament->Tournament.CustomizationAsset)));
  ASSERT_TRUE(Until([&] { return t.Shown("TournamentRewardView/Place"); }));
  EXPECT_EQ(t.Read("TournamentRewardView/Place"), "3rd");
}

TEST_F(TournamentTest, ATouchShowsTheCelebrationsEndAndClaimsNothing) {
  const auto tournament = EnterTournament(services, {.Hour = SampleTournament::Ended}, 1);
  Show();
  const auto screen = core::Make<TournamentRewardViewController>(
      services, *tournament->League(), tournament->Brackets.back(), metagame::RoundEndState::Final,
      LoadTournamentAssets(services, tournament->Tournament.CustomizationAsset));
  hub->PresentViewController(screen);
  t.Step(0.3);
  const auto touch = [&](const char* name) { t.Get<Button>(name).Click(); };
  touch("TournamentRewardView/Background");
  t.Step(0.1);
  touch("TournamentRewardView/Claim");  // the second tap of a double tap
  EXPECT_TRUE(screen->Presented());
  t.Step(0.5);
  touch("TournamentRewardView/Claim");
  EXPECT_TRUE(screen->IsTaken());
}

TEST_F(TournamentTest, ItsPopupGreetsOnceADay) {
  OfferTournament(services, {.Hour = 2});
  Show();
  const HubContext& context = *hub->Context();
  ASSERT_TRUE(IsTournamentEventDue(context));
  ShowTournamentEvent(context).Forget();
  WaitFor("TournamentEventPopupView");
  EXPECT_FALSE(IsTournamentEventDue(context));
  t.Click("TournamentEventPopupView/LetsGo");
  ASSERT_TRUE(Until([&] { return hub->IsShown(MainHubTab::Events); }));
}

// Who qualifies depends on the standings and on the number of matches played.
TEST(TournamentRankingTest, TheZoneEndsWithSomebodyWhoHasPlayedEnough) {
  const auto sizeOf = [](int32_t zone, std::initializer_list<int32_t> matches) {
    std::vector<metagame::TournamentPlayerEntry> players;
    for (const int32_t played : matches) players.push_back({.TotalMatches = played});
    return TournamentRanking::GetQualificationSize(zone, players, 3);
  };
  EXPECT_EQ(sizeOf(3, {5, 5, 5, 5}), 3);
  EXPECT_EQ(sizeOf(3, {5, 1, 3, 5}), 3);
  EXPECT_EQ(sizeOf(3, {5, 1, 2, 5}), 1);
  EXPECT_EQ(sizeOf(3, {0, 0}), 0);
  EXPECT_EQ(sizeOf(9, {4, 4}), 2);
}

TEST(TournamentRankingTest, OneRowExplainsATie) {
  TournamentRanking ranking;
  for (const char* id : {"a", "b", "c", "d"}) ranking.Entries.push_back({.Id = id, .Score = 7, .Balance = 2});
  const auto tied = [&](const char* player) {
    ranking.PlayerEntry.Id = player;
    std::string rows;
    for (int row = 0; row < ranking.Count(); ++row)
      if (ranking.IsPlayerCellTied(row)) rows += std::to_string(row);
    return rows;
  };
  EXPECT_EQ(tied("a"), "1");  // the row below explains the tie, as nobody is above this player
  EXPECT_EQ(tied("b"), "1");
  EXPECT_EQ(tied("nobody"), "");
  ranking.HasQualificationZone = true;
  ranking.QualificationSize = 2;  // the line separates b and c
  EXPECT_EQ(tied("c"), "4");
}

TEST_F(TournamentTest, APrizesBagHasTheSmallPictureThatOperatorsGiveIt) {
  const auto tournament = EnterTournament(services);
  const metagame::TournamentReward prize{.Rank = 1, .BagType = "gold"};
  const auto bag = services->BagAssets->GetBagAssetsByType("gold");
  auto& cell = TournamentPrizeViewCell::Create(RectTransform::Create("Prizes", nullptr));
  const struct {
    const char *small, *bundle;
    std::string shown;
  } cases[] = {{"", "", bag->BagSpriteAddress},
               {"gem", "viewsassetbundle.unity3d", "gem"},
               {"gem", "notpublishedassetbundle.unity3d", "default_bag"}};
  for (const auto& [small, bundle, shown] : cases) {
    const_cast<assets::MetagameBagAssets&>(*bag).SmallBagSpriteAddress = small;
    const_cast<assets::MetagameBagAssets&>(*bag).SmallBagSpriteBundle = bundle;
    cell.Setup(services, *tournament->League(), prize,
               LoadTournamentAssets(services, tournament->Tournament.CustomizationAsset));
    const auto pictures = cell.GetObject().GetAllInChildren<Image>();
    EXPECT_NE(std::ranges::find(pictures, Sprites::Find(shown), &Image::sprite), pictures.end()) << bundle;
  }
}

}  // namespace
}  // namespace ui
