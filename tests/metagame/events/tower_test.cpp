#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/online_player.h"

namespace metagame {

struct TowerTest : OnlineTest {};

TEST_F(TowerTest, ARunPaysItsPrizesOnce) {
  StartBackend();
  OnlinePlayer player(*backend);
  const auto balance = [&](const char* currency) {
    return backend::Wallet(*player.account).Balance(currency);
  };
  int64_t gems = balance("hardCurrency");
  const int64_t coins = balance("softCurrency"), now = backend->GetServices().clock.Now();
  const TowerOfFortuneProvider::Charger charger = [&](const ChargerCurrency& cost) {
    gems -= cost.Amount;
    return core::Task<ChargerPaymentResponse>::Completed({.Success = true});
  };

  const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  configuration::RemoteConfiguration remote;
  remote.TowerOfFortuneConfiguration = {.Enabled = true};
  configuration->UpdateRemoteConfiguration(remote);
  const MetagameProvidersCollection providers(player.queue, configuration, {}, [] { ADD_FAILURE(); });
  Wait(providers.Update());
  TowerOfFortuneProvider& tower = *providers.TowerOfFortune;

  // One run up to the top, which costs what its bombs do; then one that ends with its first bomb.
  backend->GetServices().random = core::SeededRandom(1);
  int32_t bombs = 0;
  TowerOfFortuneProvider::Rewards granted;
  const TowerOfFortuneProvider::Rewarder rewarder = [&](const auto& prizes, const auto&) {
    granted = prizes;
  };
  EXPECT_EQ(Wait(tower.StartTowerOfFortune(charger, now)).Status,
            StartTowerOfFortuneStatus::TowerOfFortuneStartedWithSuccess);
  while (!tower.ReadyToEndTowerOfFortune()) {
    EXPECT_EQ(Wait(tower.ChooseCard()).size(), 4u);
    if (!tower.IsOnContinueState()) continue;
    ++bombs;
    Wait(tower.ContinuePlaying(charger, now));
  }
  EXPECT_GT(bombs, 0);
  EXPECT_EQ(balance("hardCurrency"), gems);
  Wait(tower.FinishTowerOfFortune(rewarder, false));
  // Floors 1 to 9 have 20 coins each time their number, three of them three times that.
  EXPECT_EQ(granted, (TowerOfFortuneProvider::Rewards{{"softCurrency", 1620}, {"hardCurrency", 50}}));
  gems += 50;
  Wait(player.queue->RequestAsync("metagame.towerOfFortuneHandler.finishTowerOfFortune"));
  EXPECT_EQ(balance("softCurrency"), coins + 1620);
  EXPECT_EQ(balance("hardCurrency"), gems);

  EXPECT_EQ(tower.GetEntryCost(now)->Amount, 20);
  Wait(tower.StartTowerOfFortune(charger, now));
  while (tower.IsOnPlayingState() && !tower.ReadyToEndTowerOfFortune()) Wait(tower.ChooseCard());
  EXPECT_TRUE(tower.IsOnContinueState());
  Wait(tower.FinishTowerOfFortune(rewarder, false));
  EXPECT_TRUE(granted.empty());
  EXPECT_EQ(balance("softCurrency"), coins + 1620);
  EXPECT_EQ(balance("hardCurrency"), gems);

  // Who hasn't heard what a card held asks again, and loses no floor.
  const auto open = [&](int32_t card) {
    return Wait(player.queue->RequestAsync("metagame.towerOfFortuneHandler.chooseCard",
                                           json::Object({{"card", card}})));
  };
  Wait(tower.StartTowerOfFortune(charger, now));
  const json::Value first = open(1);
  EXPECT_EQ(open(1), first);
  Wait(tower.Update(false));
  EXPECT_LE(tower.GetCurrentFloor().DisplayFloorNumber, 2);
  Wait(tower.FinishTowerOfFortune(rewarder, true));

  // The next day begins for free, the next week with another tower.
  backend->GetServices().clock.Move(7 * 86400);
  Wait(tower.Update(false));
  EXPECT_FALSE(tower.HasActiveInstance(now));
  EXPECT_EQ(tower.GetRemainingFreeEntries(now + 7 * 86400), 1);
}

}  // namespace metagame
