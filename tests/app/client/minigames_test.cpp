#include "app/client/online_match_test.h"
#include "assets/factories/tour_assets.h"
#include "backend/events/bullseye.h"
#include "backend/wallet.h"
#include "engine/core/application.h"
#include "foundation/network/reconnection_strategy.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/mini_game_memory.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "presentation/assembly/match_art.h"
#include "ui/screens/events/events.h"
#include "ui/screens/freekick/main_menu.h"
#include "ui/screens/freekick/play_free_kick.h"
#include "ui/screens/offers/paying_player.h"
#include "ui/screens/popabarrel/main_menu.h"
#include "ui/screens/popabarrel/play_pop_a_barrel.h"
#include "ui/screens/practice/play_practice.h"

namespace app {
namespace {

TEST_F(OnlineMatchTest, PracticeLeadsFromHomeAndBack) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const core::Ref<ui::ViewController> before(hub.Get());
  for (const ui::PracticeType type : {ui::PracticeType::TimeTrial, ui::PracticeType::SwipeCalibration}) {
    const bool isTimed = type == ui::PracticeType::TimeTrial;
    const core::Task<> practice = ui::PlayPractice(hub, game->Session()->Services(), type);
    const char* const way = isTimed ? "PracticeTimeTrialView/exit" : "PracticeCalibrationView/_buttonBack";
    ASSERT_TRUE(Until([&] { return t.Shown(way) && !t.Shown("LoadingView"); })) << isTimed;
    EXPECT_FALSE(before) << "the hub has ended";
    const presentation::MatchArt& art = *game->Session()->Services()->MatchArt;
    EXPECT_TRUE(art.Arenas.IsArenaAssetsAlreadyLoaded(art.Tours->GetArenaAssetsById("TourPractice"),
                                                      match::TerrainType::Hard));
    if (!isTimed) {
      TakeGamepad();
      for (const bool isDown : {true, false}) Hold(input::GamepadButton::West, isDown);
      ClickWithGamepad("SwipeCalibrationView/_buttonBack");
      ASSERT_TRUE(Until([&] { return !t.Shown("SwipeCalibrationView"); }));
      EXPECT_TRUE(foundation::GamepadCursor::Suppressed);
    }
    t.Click(way);
    ASSERT_TRUE(Until([&] { return practice.IsEnded() && IsHome(); })) << isTimed;
  }
  EXPECT_FALSE(Matches().IsAway());

  ui::PlayPractice(hub, game->Session()->Services(), ui::PracticeType::TimeTrial).Forget();
  ASSERT_TRUE(Until([&] { return t.Shown("PracticeTimeTrialView/exit"); }));
  Start();  // the running practice ends with its session
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_FALSE(t.Shown("PracticeTimeTrialView"));
}

// The player has paid for the premium wheel's spin when the game is killed.
TEST_F(SeasonedPlayersMatchTest, PrizeWheelsLeadFromHomeAndBack) {
  // Some requests go to subdomains.
  core::Environment::Set("platform", {"platform.localhost", backEnd->PlatformPort()});
  const auto payer = std::make_shared<ui::Payer>();
  store = std::make_shared<foundation::TestStore>(payer);
  Start();
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const auto popUp = [&] {
    hub->Context()->Popups->Popups = ui::MainHubPopups();
    return hub->Context()->Popups->Present(ui::MainHubTrigger::WheelFreeSpinPopup);
  };
  const auto enter = [&](const std::string& popup) {
    ASSERT_TRUE(Until([&] { return t.Shown(popup); }));
    t.Step(1);
    t.Click(popup + "/Play");
    ASSERT_TRUE(Until([&] { return t.Shown("WheelGameplayView/SwipingHand") && !t.Shown("LoadingView"); }));
    EXPECT_FALSE(hub);
  };
  const auto spinUntil = [&](const std::function<bool()>& holds) {
    const core::Vector2 screen = input::Input::ScreenSize();
    for (const auto& [phase, height] : {std::pair{input::TouchPhase::Began, 0.2f},
                                        {input::TouchPhase::Moved, 0.4f},
                                        {input::TouchPhase::Ended, 0.5f}}) {
      input::Input::ReportTouch(1, phase, {screen.x / 2, screen.y * height});
      t.Step();
    }
    ASSERT_TRUE(Until([&] { return t.Shown("WheelCollectRewardPopupView"); }));
    t.Step(1);
    t.Click("WheelCollectRewardPopupView/Collect");
    OpenPrizesUntil(holds);
  };

  ASSERT_TRUE(Until(popUp));  // shown once its pictures are loaded
  enter("WheelFreePopupView");
  spinUntil([&] { return t.Shown("WheelPremiumPopupView"); });
  enter("WheelPremiumPopupView");
  EXPECT_EQ(payer->asked, 1);

  Start();
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  ASSERT_TRUE(Until(popUp));
  enter("WheelPremiumPopupView");
  spinUntil([&] { return IsHome(); });
  EXPECT_EQ(payer->asked, 1);
  EXPECT_FALSE(popUp());  // not again before tomorrow
}

// A short match in which nobody strikes. A single hit would break any barrel.
struct PopABarrelMatchTest : SeasonedPlayersMatchTest {
  PopABarrelMatchTest() {
    json::Value games = json::ParseFile(content / "minigames.json");
    json::Value barrels = games["pop_a_barrel"], match = barrels["match"];
    match.Set("intervals", json::Array({"8s"}));
    match.Set("ballDamage", 800);
    barrels.Set("match", match);
    json::Value milestone = barrels["milestones"][1];
    milestone.Set("requiredXP", 48);
    barrels.Set("milestones", json::Array({barrels["milestones"][0], milestone}));
    games.Set("pop_a_barrel", barrels);
    core::ReplaceFile(content / "minigames.json", json::Write(games));
  }
  const metagame::MetagamePopABarrelCache& Event() const { return *Caches().EventsCache->PopABarrelCache(); }
  int64_t Tickets() { return backend::Wallet(Account()).Balance("pop_a_barrel"); }
  bool IsInMenu() const { return t.Shown("PopABarrelMainMenuView/Play") && !t.Shown("LoadingView"); }
  bool PlaysBarrels() const { return t.Shown("PopABarrelGameplayHUDView") && !t.Shown("LoadingView"); }
  void EnterMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Event().IsAvailable(); }));
    ui::OpenPopABarrel(&*hub, game->Session()->Services()).Forget();
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    t.Step(2);
  }
};

TEST_F(PopABarrelMatchTest, LeadsFromTheMenuThroughMoreTimeBackToIt) {
  TakeGamepad();
  EnterMenu();
  const int64_t tickets = Tickets();
  const int32_t gems = Player().HardCurrency;
  const std::string drink(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
  Caches().PlayerBoosterInventoryCache->SetBoosterAmount(drink, 1);
  Caches().PlayerBoosterInventoryCache->UpdateEquippedBooster(drink, false);
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial);
  t.Click("PopABarrelMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  EXPECT_FALSE(t.Shown("EnergyDrinkButton")) << "the player has taken it off";
  using foundation::ReconnectionStrategy, foundation::ReconnectionStrategySelector;
  EXPECT_EQ(ReconnectionStrategySelector::GetSelectedStrategy(), ReconnectionStrategy::RestartGame);
  LoseConnection();
  EXPECT_EQ(Tickets(), tickets - 1);
  EXPECT_EQ(Caches().PlayerTokensCache->GetAmountOf("pop_a_barrel"), tickets - 1);
  ASSERT_TRUE(
      Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Clock1") && !t.Shown("LoadingView"); }));
  EXPECT_EQ(ReconnectionStrategySelector::GetSelectedStrategy(), ReconnectionStrategy::Reconnect);
  t.Step(2);
  Caches().PlayerBoosterInventoryCache->SetBoosterAmount(drink, 1);
  Caches().PlayerBoosterInventoryCache->UpdateEquippedBooster(drink, true);
  ClickWithGamepad("PopABarrelMatchSummaryPopup/Clock1/Buy");
  ASSERT_TRUE(Until([&] { return !t.Shown("PopABarrelMatchSummaryPopup") && PlaysBarrels(); }));
  EXPECT_TRUE(Until([&] { return t.Shown("EnergyDrinkButton"); }));
  EXPECT_EQ(Player().HardCurrency, gems - 20);
  EXPECT_EQ(backend::Wallet(Account()).Balance("hardCurrency"), gems - 20);
  ASSERT_TRUE(Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Collect"); }));
  EXPECT_FALSE(t.Shown("PopABarrelMatchSummaryPopup/Clock1"));
  t.Step(2);
  ASSERT_TRUE(t.Shown("GameplayBasicView"));
  ClickWithGamepad("PopABarrelMatchSummaryPopup/Collect");
  bool isCourtBare = false;  // the summary covers the court until the match has closed
  ASSERT_TRUE(Until([&] {
    isCourtBare |= t.Shown("GameplayBasicView") && !t.Shown("PopABarrelMatchSummaryPopup");
    return IsInMenu();
  }));
  EXPECT_FALSE(isCourtBare);
  EXPECT_FALSE(ui::IsPopABarrelMatchRunning());
  EXPECT_EQ(Tickets(), tickets - 1);
}

// Players who come back get everything from the barrels they broke before.
TEST_F(PopABarrelMatchTest, ItsLootIsThePlayersAtOnceAndAtTheNextLogin) {
  const auto possessions = [&] {
    const metagame::PlayerInventoryCache& cards = *Caches().PlayerInventoryCache;
    std::map<std::string, int64_t> all{{"coins", Player().SoftCurrency}, {"gems", Player().HardCurrency}};
    for (const auto& [id, card] : cards.Inventory()) all[id] = card->CopiesOwned;
    all["bags"] = Caches().BagCache->HasPendingChest();
    return all;
  };
  EnterMenu();
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial);
  const auto before = possessions();
  t.Click("PopABarrelMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  {
    json::Value all = Account().data["minigames"], barrels = all["pop_a_barrel"], match = barrels["match"];
    match.Set("result",
              json::Object({{"poppedBarrels", json::Array({"coins", "strings", "cards", "gems", "bag"})},
                            {"successfulBarrelHits", 5}}));
    barrels.Set("match", match);
    all.Set("pop_a_barrel", barrels);
    Account().data.Set("minigames", all);
  }
  backEnd->GetServices().clock.Move(30);
  Start();
  ASSERT_TRUE(Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Collect"); }));
  const auto after = possessions();
  EXPECT_EQ(after.at("coins"), before.at("coins") + 20);
  EXPECT_EQ(after.at("gems"), before.at("gems") + 1);
  EXPECT_TRUE(after.at("bags"));
  EXPECT_EQ(Event().Instance()->PlayerProgression.CurrentXP, 5 * 2 + 4 + 6 + 6 + 10 + 12);
  Start();
  EnterMenu();
  EXPECT_EQ(possessions(), after);

  OpenPrizesUntil([&] { return t.Shown("PopABarrelMainMenuView/Claim"); });  // the match's prizes come first
  const int64_t coins = Player().SoftCurrency;
  t.Click("PopABarrelMainMenuView/Claim");
  OpenPrizesUntil([&] { return Player().SoftCurrency == coins + 200; });
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins + 200);
}

// The game is killed during a match, and again after its end, before the back end's answer arrives.
TEST_F(PopABarrelMatchTest, ARestartLeadsBackToTheMatchOrToTheMenuIfItIsOver) {
  EnterMenu();
  const int64_t tickets = Tickets();
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial);
  t.Click("PopABarrelMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  Start();
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  EXPECT_EQ(Tickets(), tickets - 1);
  ASSERT_TRUE(Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Collect"); }));

  metagame::MiniGameHelpers::SetRejoinMinigameMatch("pop_a_barrel", true);
  const int64_t coins = Player().SoftCurrency;
  Start();
  ASSERT_TRUE(Until([&] { return IsInMenu(); }));
  EXPECT_FALSE(ui::IsPopABarrelMatchRunning());
  EXPECT_EQ(Player().SoftCurrency, coins);
}

// Matches of two balls, which nobody strikes.
struct FreeKickOnlineTest : SeasonedPlayersMatchTest {
  FreeKickOnlineTest() {
    json::Value games = json::ParseFile(content / "minigames.json");
    json::Value freeKick = games["free_kick"], match = freeKick["match"];
    const json::Value stages = match["stages"];
    match.Set("stages", json::Array({stages[0], stages[1]}));
    match.Set("totalBalls", 2);
    freeKick.Set("match", match);
    json::Value pass = freeKick["pass"], milestone = pass["milestones"][0];
    milestone.Set("requiredScore", 2);
    pass.Set("milestones", json::Array({milestone}));
    freeKick.Set("pass", pass);
    games.Set("free_kick", freeKick);
    core::ReplaceFile(content / "minigames.json", json::Write(games));
  }
  const metagame::MetagameFreeKickCache& Event() const { return *Caches().EventsCache->FreeKickCache(); }
  int64_t Tickets() { return backend::Wallet(Account()).Balance("free_kick"); }
  bool IsInMenu() const { return t.Shown("FreeKickMainMenuView/Play") && !t.Shown("LoadingView"); }
  bool Plays() const { return t.Shown("FreeKickGameplayHUDView") && !t.Shown("LoadingView"); }
  void EnterMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Event().IsAvailable(); }));
    ui::OpenFreeKick(*hub, game->Session()->Services());
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    t.Step(2);
  }
  void End(const char* score) {
    ASSERT_TRUE(Until([&] { return t.Shown("EndGamePopup/Exit"); }));
    t.Step(1);
    EXPECT_EQ(t.Read("EndGamePopup/score"), score);
    TakeGamepad();
    ClickWithGamepad("EndGamePopup/Exit");
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    EXPECT_FALSE(ui::IsFreeKickMatchRunning());
  }
};

TEST_F(FreeKickOnlineTest, ARestartedGamePlaysOnForTheSameTicket) {
  EnterMenu();
  const int64_t tickets = Tickets();
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::FreeKickTutorial);
  t.Click("FreeKickMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(Caches().PlayerTokensCache->GetAmountOf("free_kick"), tickets - 1);
  const auto reported = [&] { return Account().data["minigames"]["free_kick"]["match"]["result"]; };
  ASSERT_TRUE(Until([&] { return reported()["scoreTracker"].Size() == 1; }));
  {
    json::Value all = Account().data["minigames"], freeKick = all["free_kick"], match = freeKick["match"];
    match.Set("result",
              json::Parse(R"({"goals": 2, "scoreTracker": [{"outcome": "TargetGoal", "score": 2}]})"));
    freeKick.Set("match", match);
    all.Set("free_kick", freeKick);
    Account().data.Set("minigames", all);
  }
  const auto payer = std::make_shared<ui::Payer>();
  store = std::make_shared<foundation::TestStore>(payer);
  Start();
  ASSERT_TRUE(Until([&] { return Plays(); }));
  End("2/4");
  EXPECT_EQ(Tickets(), tickets - 1);
  EXPECT_EQ(Caches().FreeKickPassCache->Pass()->Score, 2);
  EXPECT_EQ(Account().data["minigames"]["free_kick"]["pass"]["score"], 2);

  // The goals reach a prize of the paid pass, which the player now buys.
  foundation::GamepadCursor::End();
  t.Step(1);
  t.Click("FreeKickMainMenuView/BuyPass");
  t.Step(1);
  t.Click("BuyFreeKickPassPopupView/Buy");
  ASSERT_TRUE(Until([&] { return t.Shown("ProPassPurchaseFeedBackView"); }));
  EXPECT_EQ(payer->asked, 1);
  ASSERT_TRUE(Until([&] { return !t.Shown("ProPassPurchaseFeedBackView"); }));
  const auto cards = [&] {
    int32_t copies = 0;
    for (const auto& [id, card] : Caches().PlayerInventoryCache->Inventory()) copies += card->CopiesOwned;
    return copies;
  };
  const int32_t before = cards();
  t.Click("FreeKickPassPanelView/Premium");
  t.Get<ui::Button>("FreeKickMainMenuView/Play").Clicked();  // too early: a match would cover the prize
  OpenPrizesUntil([&] { return cards() > before; });
  EXPECT_TRUE(Caches().FreeKickPassCache->Pass()->Milestones.front().PaidClaimed);
}

// A skipped lesson leads straight into the first match.
TEST_F(FreeKickOnlineTest, BeginsWithALesson) {
  EnterMenu();
  const int64_t tickets = Tickets();
  t.Click("FreeKickMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("FreeKickTutorialSkip/Skip") && !t.Shown("LoadingView"); }));
  EXPECT_EQ(Tickets(), tickets);
  LoseConnection();
  t.Step(2);
  t.Click("FreeKickTutorialSkip/Skip");
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView/Button2"); }));
  t.Step(1);
  t.Click("GenericPopupView/Button2");
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(Tickets(), tickets - 1);
  End("0/4");
}

struct BullseyeOnlineTest : SeasonedPlayersMatchTest {
  const metagame::Bullseye& Event() const {
    return *Caches().EventsCache->BullseyeCache()->CurrentBullseye();
  }
  bool IsInMenu() const { return t.Shown("SuperBullseyeMainMenuView/Play") && !t.Shown("LoadingView"); }
  bool Plays() const { return t.Shown("BullseyeHUDView/score") && !t.Shown("LoadingView"); }
  void EnterMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Caches().EventsCache->BullseyeCache()->IsAvailable(); }));
    hub->Show(ui::MainHubTab::Events);
    hub->GetViewControllerByType<ui::EventsViewController>()->PresentEventByType(
        configuration::MetagameEventType::Bullseye);
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    t.Step(2);
  }
  // If a lost connection swallows the tap, the game logs in again and shows the menu, where the player taps
  // again.
  void EnterSetup() {
    EnterMenu();
    ASSERT_TRUE(Until([&] {
      constexpr const char* play = "SuperBullseyeMainMenuView/Play";
      if (IsInMenu() && t.Get<ui::Button>(play).IsInteractable()) t.Click(play);
      return t.Shown("SuperBullseyeSetupView") && !t.Shown("LoadingView");
    }));
    t.Step(2);
  }
  void AwaitResult() {
    ASSERT_TRUE(
        Until([&] { return t.Shown("SuperBullseyeInGamePopupView/Leave") && !t.Shown("LoadingView"); }));
    t.Step(2);
  }
};

// Nobody strikes in these runs.
TEST_F(BullseyeOnlineTest, LeadsFromTheMenuThroughMoreRoundsBackToIt) {
  EnterSetup();
  const int32_t gems = Player().HardCurrency, tickets = Event().TicketsFree;
  t.Click("SuperBullseyeSetupView/Play");
  ASSERT_TRUE(Until([&, step = 0]() mutable {  // the connection is cut while the player joins
    const bool hasMatch = backEnd->GetServices().matches.Plays(Account().id);
    if (hasMatch && ++step % 5 == 0 && step < 50 && !Plays()) {
      core::Application::SetPaused(true);
      core::Application::SetPaused(false);
    }
    return Plays();
  }));
  Start();  // the game is closed and restarted
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(Event().TicketsFree, tickets);
  LoseConnection();
  AwaitResult();
  EXPECT_EQ(Event().TicketsFree, tickets - 1);
  TakeGamepad();
  ClickWithGamepad("SuperBullseyeInGamePopupView/Continue1/Buy");
  ASSERT_TRUE(Until([&] { return !t.Shown("SuperBullseyeInGamePopupView") && Plays(); }));
  Start();
  AwaitResult();
  EXPECT_TRUE(Until([&] { return Player().HardCurrency == gems - 30; })) << Player().HardCurrency;
  EXPECT_EQ(backend::Wallet(Account()).Balance("hardCurrency"), gems - 30);
  ClickWithGamepad("SuperBullseyeInGamePopupView/Leave");
  ASSERT_TRUE(Until([&] { return t.Shown("SuperBullseyeSetupView"); }));
  t.Step(2);
  for (const bool isDown : {true, false}) Hold(input::GamepadButton::East, isDown);
  ASSERT_TRUE(Until([&] { return IsInMenu(); }));
  EXPECT_EQ(Event().TicketsFree, tickets - 1);
}

// The back end is away when the run ends, so the player leaves without the result.
TEST_F(BullseyeOnlineTest, ARunOutlivesTheBackEnd) {
  EnterSetup();
  const int32_t tickets = Event().TicketsFree;
  t.Click("SuperBullseyeSetupView/Play");
  ASSERT_TRUE(Until([&] { return Plays(); }));
  backEnd.reset();
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));
  EXPECT_EQ(t.Read("ShortLivedMessage"),
            "We can't save your match result right now. It will count as soon as we can.");
  ASSERT_TRUE(BringBackEndBack());
  EXPECT_TRUE(UntilTryingAgain([&] { return Event().TicketsFree == tickets - 1; }));
}

// If the back end hasn't heard that a match server has died, it believes that the server's runs still go on.
TEST_F(BullseyeOnlineTest, ALostRunDoesntBlockOtherMatches) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  backEnd->GetServices().matches.Enter(Account().id, json::Object({{"matchId", "gone"},
                                                                   {"matchType", "miniGameMatch"},
                                                                   {"teamA", json::Array()},
                                                                   {"ip", "127.0.0.1"},
                                                                   {"port", matchServer->Port()}}));
  Enter();
  EXPECT_EQ(Matches().Match()->Match().Match().MatchType, "normalMatch");
}

// The player's game loaded everything just before the result came.
TEST_F(BullseyeOnlineTest, PlayersSeeALateResultBeforeTheyPlayOn) {
  EnterSetup();
  EXPECT_EQ(t.Read("SuperBullseyeSetupView/Facts"), "Best: ––");
  backend::Services& server = backEnd->GetServices();
  server.Change([&] {
    backend::Bullseye bullseye(server, Account());
    bullseye.EndMatch(bullseye.Start().id, 110);
    server.push(Account().id, "metagame.onLateMatchResult", json::Object());
    return true;
  });
  EXPECT_TRUE(Until([&] { return t.Read("SuperBullseyeSetupView/Facts") == "Best: 110"; }));
  EXPECT_TRUE(Event().HasPendingRewards);
}

struct TicketBuyerTest : BullseyeOnlineTest {
  TicketBuyerTest() {
    const auto change = [&](const char* file, std::string_view from, std::string_view to) {
      std::string text = core::ReadFile(content / file).value();
      text.replace(text.find(from), from.size(), to);
      core::ReplaceFile(content / file, text);
    };
    change("bullseye.json", R"("freeTickets": 1)", R"("freeTickets": 0)");
    change("bullseye.json", R"("score": 60)", R"("score": 0)");  // every run wins the first bag
    change("seasoned_player.json", R"("bullseyeTicket": 2)", R"("bullseyeTicket": 0)");
    change("store.json", R"("buyInfo": {"hardCurrency": 25})", R"("buyInfo": {"productSku": "a.ticket"})");
    change("shop.json", R"("productSkus": {)", R"("productSkus": {"a.ticket": {"price": 1},)");
    store = std::make_shared<foundation::TestStore>(payer);
    Start();
  }
  const std::shared_ptr<ui::Payer> payer = std::make_shared<ui::Payer>();
};

// The player minimises the game during the run, and so loses the connection to the match server.
TEST_F(TicketBuyerTest, MoneyBuysARunThatOutlivesItsConnection) {
  EnterSetup();
  EXPECT_FALSE(t.Shown("SuperBullseyeSetupView/Play"));
  t.Click("SuperBullseyeSetupView/bullseye1/Buy");
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(payer->asked, 1);
  EXPECT_EQ(backend::Wallet(Account()).Balance("bullseyeTicket"), 1);
  core::Application::SetPaused(true);
  t.Step(1);
  core::Application::SetPaused(false);
  ASSERT_TRUE(Until([&] { return !Plays(); }));
  ASSERT_TRUE(Until([&] { return Plays(); }));
  AwaitResult();
  EXPECT_EQ(backend::Wallet(Account()).Balance("bullseyeTicket"), 0);
  EXPECT_EQ(Event().Tickets, 0);

  const int64_t coins = Player().SoftCurrency;
  t.Click("SuperBullseyeInGamePopupView/Leave");
  OpenPrizesUntil([&] { return t.Shown("SuperBullseyeSetupView/bullseye1/Buy"); });
  EXPECT_EQ(Player().SoftCurrency, coins + 100);
  backend::Wallet(Account()).Add("bullseyeTicket", 1);  // a ticket from elsewhere
  Caches().EventsCache->BullseyeCache()->AddTickets(1);
  EXPECT_TRUE(Until([&] { return Plays(); }));

  AwaitResult();
  const int32_t gems = Caches().PlayerCache->HardCurrency();
  t.Click("SuperBullseyeInGamePopupView/Continue1/Buy");
  ASSERT_TRUE(Until([&] { return !t.Shown("SuperBullseyeInGamePopupView") && Plays(); }));
  EXPECT_EQ(Caches().PlayerCache->HardCurrency(), gems - 30);
  matchServer = nullptr;  // the server has crashed, so the player gets back the gems paid for more balls
  ASSERT_TRUE(Until([&] {
    if (t.Shown("GenericPopupView/Button1")) {
      t.Click("GenericPopupView/Button1");
      t.Step(1);  // until the popup has closed
    }
    return IsInMenu();
  }));
  EXPECT_EQ(Caches().PlayerCache->HardCurrency(), gems);
}

}  // namespace
}  // namespace app
