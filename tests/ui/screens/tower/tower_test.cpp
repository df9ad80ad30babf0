#include "ui/screens/tower/tower.h"

#include "configuration/runtime_configuration.h"
#include "engine/ui/button.h"
#include "foundation/time/clock.h"
#include "metagame/events/metagame_providers_collection.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/tower/entry_popup.h"

namespace ui {
namespace {

using metagame::TowerOfFortuneCurrency;

constexpr const char* kBomb = "TowerOfFortuneBombPopupView";

struct TowerScreensTest : OnlineScreensTest {
  TowerScreensTest() : OnlineScreensTest(/*hasOwnContent=*/true) {
    ChangeDocument("tower_of_fortune", [](json::Value& tower) {
      json::Value instance = tower["instance"];
      instance.Set("numberOfFloors", 60);  // no player can get to the top without a bomb
      tower.Set("instance", instance);
    });
    const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    configuration->UpdateRemoteConfiguration(
        configuration::ShippedConfiguration(core::Folders::Content())->RemoteConfiguration());
    services->Configuration = configuration;
    services->Providers = std::make_shared<const metagame::MetagameProvidersCollection>(
        online->queue, configuration, nullptr, [] { ADD_FAILURE() << "the game restarts"; });
    Wait(Tower().Update(false));
    metagame::MetagameLifetimeEvents memory = TowerOfFortuneMemory(services);
    memory.MarkAllSeen({std::string(kTowerOfFortuneIntroVideo), std::string(kTowerOfFortuneTutorial)});
    backend::Wallet(*online->account).Add("maxTrophies", 100);  // the tower opens in the second tour
    SetGems(100);
  }

  metagame::TowerOfFortuneProvider& Tower() const { return *services->Providers->TowerOfFortune; }
  int32_t Gems() const { return services->Caches->PlayerCache->HardCurrency(); }
  int64_t GemsAtTheBackend() const { return backend::Wallet(*online->account).Balance("hardCurrency"); }
  void SetGems(int32_t gems) {
    backend::Wallet(*online->account).Add("hardCurrency", gems - GemsAtTheBackend());
    Load();
  }
  void StepUntil(const std::function<bool()>& holds) {
    ASSERT_TRUE(Until([&] {
      t.Step(0.1);
      return holds();
    }));
  }

  void Enter() {
    const auto popup = CreateTowerOfFortunePopupViewController(
        services, std::make_shared<NullWalletViewController>(), /*isUnlocked=*/false);
    screen->PresentViewController(popup);
    t.Step(1);
    t.Click("TowerOfFortunePopupView/Play");
    StepUntil([&] { return popup->HasEntered() && !t.Shown("TowerOfFortunePopupView"); });
  }
  void OpenTower() {
    tower = CreateTowerOfFortuneViewController(services);
    screen->PresentViewController(tower);
  }
  int ClosedCards() const {
    int cards = 0;
    for (int i = 0; i < 4; ++i) cards += t.Shown("Cards/Card" + std::to_string(i));
    return cards;
  }
  bool CanPick(const std::string& card) const {
    return t.Shown(card) && t.Get<Button>(card).IsInteractable();
  }
  void PickUntilBomb() {
    for (int picks = 0; picks < 60 && !t.Shown(kBomb); ++picks) {
      StepUntil([&] { return CanPick("Cards/Card0") || CanPick("Cards/Card1"); });
      t.Click(CanPick("Cards/Card0") ? "Cards/Card0" : "Cards/Card1");
      StepUntil([&] { return t.Shown(kBomb) || CanPick("Cards/Card0") || CanPick("Cards/Card1"); });
    }
    t.Step(1);
  }

  std::shared_ptr<TowerOfFortuneViewController> tower;
};

TEST_F(TowerScreensTest, ABombCostsMoreEachTimeAndLeavesTheOtherCards) {
  Enter();
  EXPECT_EQ(Gems(), 100);  // the day's first run is free
  OpenTower();
  PickUntilBomb();
  const int32_t floor = Tower().GetCurrentFloor().DisplayFloorNumber;
  t.Click("TowerOfFortuneBombPopupView/Continue");
  StepUntil([&] { return CanPick("Cards/Card1") || CanPick("Cards/Card0"); });
  EXPECT_EQ(ClosedCards(), 3);
  EXPECT_EQ(Gems(), 90);
  EXPECT_EQ(Tower().GetCurrentFloor().DisplayFloorNumber, floor);

  PickUntilBomb();
  EXPECT_GT(Tower().GetCurrentFloor().DisplayFloorNumber, floor);
  EXPECT_EQ(Tower().GetContinueCost().Amount, 20);

  t.Click("TowerOfFortuneBombPopupView/GiveUp");
  t.Step(1);
  t.Click("TowerOfFortuneGiveUpPopupView/GiveUp");
  StepUntil([&] { return !t.Shown("TowerOfFortuneView"); });
  EXPECT_FALSE(tower->Won().HasRewards());
  EXPECT_EQ(GemsAtTheBackend(), 90);
}

TEST_F(TowerScreensTest, ANewcomerFirstSeesTheFloorThatTheGuideExplains) {
  metagame::MetagameLifetimeEvents memory = TowerOfFortuneMemory(services);
  for (const auto event : {kTowerOfFortuneIntroVideo, kTowerOfFortuneTutorial}) memory.ClearEvent(event);
  Enter();
  std::set<std::string> floors;
  const core::Connection drawing = core::Frame::Add(core::Phase::Draw, "look at the floor", [&] {
    if (!t.Shown("TowerOfFortuneView")) return;
    for (const Text* text : t.Find("TowerOfFortuneView").GetObject().GetAllInChildren<Text>())
      if (text->GetText().starts_with("Floor")) floors.insert(text->GetText());
  });
  OpenTower();
  StepUntil([&] { return t.Shown("CoachOverlayView"); });
  EXPECT_EQ(floors, std::set<std::string>{"Floor 4"});
}

TEST_F(TowerScreensTest, PlayersWithTooFewGemsForABombAreOfferedSomeAndLoseNothing) {
  LoadShop();
  Enter();
  OpenTower();
  PickUntilBomb();
  SetGems(9);
  const size_t loot = Tower().GetPendingRewards().size();
  t.Click("TowerOfFortuneBombPopupView/Continue");
  StepUntil([&] { return t.Shown("GemsPromotionView/Close"); });
  t.Step(1);
  t.Click("GemsPromotionView/Close");
  StepUntil([&] { return t.Shown(kBomb) && !t.Shown("GemsPromotionView"); });
  t.Step(1);
  EXPECT_TRUE(Tower().IsOnContinueState());
  EXPECT_EQ(Tower().GetPendingRewards().size(), loot);
  EXPECT_EQ(Gems(), 9);

  SetGems(10);
  t.Click("TowerOfFortuneBombPopupView/Continue");
  StepUntil([&] { return CanPick("Cards/Card1") || CanPick("Cards/Card0"); });
  EXPECT_EQ(Gems(), 0);

  core::ReplaceFile(
      core::Folders::Data() / "backend/controls.json",
      R"({"answers": {"metagame.towerOfFortuneHandler.chooseCard": {"code": "DOZ-200", "payload": 5}}})");
  bool hasRestarted = false;  // after an unreadable answer, the game can only restart
  services->RestartGame = [&] { hasRestarted = true; };
  t.Click(CanPick("Cards/Card0") ? "Cards/Card0" : "Cards/Card1");
  StepUntil([&] { return hasRestarted; });
}

TEST_F(TowerScreensTest, ARunThatABombStopsCanGoOnInTheNextWeeksTower) {
  Enter();
  while (!Tower().IsOnContinueState()) Wait(Tower().ChooseCard());
  constexpr int64_t week = 7 * 86400;
  backend->GetServices().clock.Move(week);
  services->Clock =
      std::make_shared<foundation::SafeClock>(foundation::SafeClock::MillisecondsSinceEpoch() + week * 1000);
  ASSERT_FALSE(Tower().HasActiveInstance(services->Clock->Now()));
  OpenTower();
  StepUntil([&] { return t.Shown(kBomb); });
  t.Step(1);
  t.Click("TowerOfFortuneBombPopupView/Continue");
  StepUntil([&] { return CanPick("Cards/Card1") || CanPick("Cards/Card0"); });
  EXPECT_EQ(Gems(), 90);
}

TEST_F(TowerScreensTest, ATicketSavesTheGemsAndLeavingKeepsTheLoot) {
  Enter();
  Wait(Tower().FinishTowerOfFortune([](const auto&, const auto&) {}, true));
  backend::Wallet(*online->account).Add(TowerOfFortuneCurrency::kTicket, 1);
  Wait(Tower().Update(false));
  Enter();
  EXPECT_EQ(Gems(), 100);
  EXPECT_EQ(GemsAtTheBackend(), 100);

  while (Tower().GetPendingRewards().empty()) {
    Wait(Tower().ChooseCard());
    if (Tower().IsOnContinueState())
      Wait(Tower().ContinuePlaying(
          [](const auto&) {
            return core::Task<metagame::ChargerPaymentResponse>::Completed({.Success = true});
          },
          services->Clock->Now()));
  }
  OpenTower();
  StepUntil([&] { return CanPick("Cards/Card0"); });
  t.Click("TowerOfFortuneView/Back");
  t.Step(1);
  t.Click("TowerOfFortuneGiveUpPopupView/GiveUp");
  StepUntil([&] { return !t.Shown("TowerOfFortuneView"); });
  EXPECT_FALSE(Tower().HasStartedPlaying());
  EXPECT_TRUE(tower->Won().HasRewards() || !tower->Won().PackReward.Chests.empty());
}

}  // namespace
}  // namespace ui
