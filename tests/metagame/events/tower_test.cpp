#include "backend/events/tower.h"

#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/online_player.h"

namespace metagame {

struct TowerTest : OnlineTest {
  static std::set<std::string> AsIds(const std::vector<TowerOfFortuneReward>& cards) {
    std::set<std::string> ids;
    for (const TowerOfFortuneReward& card : cards) ids.insert(card.Id);
    return ids;
  }
};

TEST_F(TowerTest, ARunPaysItsPrizesOnce) {
  StartBackend();
  OnlinePlayer player(*backend);
  const auto balance = [&](const char* currency) {
    return backend::Wallet(*player.account).Balance(currency);
  };
  EXPECT_EQ(CodeOf(player.queue->RequestOffQueueAsync("metagame.towerOfFortuneHandler.startTowerOfFortune")),
            "DOZ-403");  // this player is in the first tour, and the tower opens in the second
  backend::Wallet(*player.account).Add("maxTrophies", 100);
  backend::Wallet(*player.account).Add("hardCurrency", 1000);  // enough for any number of bombs
  int64_t gems = balance("hardCurrency");
  const int64_t coins = balance("softCurrency"), now = backend->GetServices().clock.Now();
  const TowerOfFortuneProvider::Charger charger = [&](const ChargerCurrency& cost) {
    if (cost.Type == TowerOfFortuneCurrency::kHardCurrency) gems -= cost.Amount;
    return core::Task<ChargerPaymentResponse>::Completed({.Success = true});
  };

  const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  configuration::RemoteConfiguration remote;
  remote.TowerOfFortuneConfiguration = {.Enabled = true};
  configuration->UpdateRemoteConfiguration(remote);
  const MetagameProvidersCollection providers(player.queue, configuration, {}, [] { ADD_FAILURE(); });
  Wait(providers.Update());
  TowerOfFortuneProvider& tower = *providers.TowerOfFortune;

  // The first run reaches the top, and the player pays for each of its bombs. The second run ends at its
  // first bomb.
  backend->GetServices().random.Seed(1);
  int32_t bombs = 0;
  TowerOfFortuneProvider::Rewards granted;
  const TowerOfFortuneProvider::Rewarder rewarder = [&](const auto& prizes, const auto&) {
    granted = prizes;
  };
  EXPECT_EQ(Wait(tower.StartTowerOfFortune(charger, now)).Status,
            StartTowerOfFortuneStatus::TowerOfFortuneStartedWithSuccess);
  TowerOfFortuneProvider::Rewards won;
  while (!tower.ReadyToEndTowerOfFortune()) {
    const size_t closed = tower.IsFloorFirstTryUsed() ? 3 : 4;
    const std::vector<TowerOfFortuneReward> cards = Wait(tower.ChooseCard());
    const std::set<std::string> different = AsIds(cards);
    EXPECT_EQ(cards.size(), closed);
    EXPECT_EQ(different.size(), closed);
    EXPECT_EQ(different.contains("bomb"), closed == 4);
    if (cards.front().Id != "bomb") won[cards.front().Id] += cards.front().Amount;
    if (!tower.IsOnContinueState()) continue;
    ++bombs;
    Wait(tower.ContinuePlaying(charger, now));
  }
  EXPECT_GT(bombs, 0);
  EXPECT_EQ(balance("hardCurrency"), gems);
  Wait(tower.FinishTowerOfFortune(rewarder, false));
  EXPECT_EQ(granted, won);
  const int64_t wonCoins = won["softCurrency"];
  gems += won["hardCurrency"];
  const json::Value before = player.account->data;
  Wait(player.queue->RequestAsync("metagame.towerOfFortuneHandler.finishTowerOfFortune"));
  EXPECT_EQ(player.account->data, before);
  EXPECT_EQ(balance("softCurrency"), coins + wonCoins);
  EXPECT_EQ(balance("hardCurrency"), gems);

  EXPECT_EQ(tower.GetEntryCost(now)->Amount, 20);
  Wait(tower.StartTowerOfFortune(charger, now));
  while (tower.IsOnPlayingState() && !tower.ReadyToEndTowerOfFortune()) Wait(tower.ChooseCard());
  EXPECT_TRUE(tower.IsOnContinueState());
  Wait(tower.FinishTowerOfFortune(rewarder, false));
  EXPECT_TRUE(granted.empty());
  EXPECT_EQ(balance("softCurrency"), coins + wonCoins);
  EXPECT_EQ(balance("hardCurrency"), gems);

  // If the answer with a card's content was lost, the client asks again, and the player loses no floor.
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

  // A ticket pays for an entry instead of gems.
  backend::Wallet(*player.account).Add(TowerOfFortuneCurrency::kTicket, 1);
  Wait(tower.Update(false));
  EXPECT_TRUE(tower.IsFreeEntry(now));
  Wait(tower.StartTowerOfFortune(charger, now));
  Wait(tower.FinishTowerOfFortune(rewarder, true));
  EXPECT_EQ(balance("towerOfFortuneTicket"), 0);
  EXPECT_EQ(balance("hardCurrency"), gems);
  EXPECT_FALSE(tower.IsFreeEntry(now));

  // The next day starts with a free entry, and the next week with another tower.
  backend->GetServices().clock.Move(7 * 86400);
  Wait(tower.Update(false));
  EXPECT_FALSE(tower.HasActiveInstance(now));
  EXPECT_EQ(tower.GetRemainingFreeEntries(now + 7 * 86400), 1);
}

TEST_F(TowerTest, LaterEntriesBringAsMuchMoreAsPlayersAreTold) {
  StartBackend();
  const OnlinePlayer player(*backend);
  backend::Tower tower(backend->GetServices(), *player.account);
  tower.instance.EntryMultipliers = {1, 3};
  const auto coinsAtEntry = [&](int32_t entry) {
    tower.run.EntriesCount = entry;
    return tower.Prizes({.DisplayFloorNumber = 2}).front().Amount;
  };
  EXPECT_EQ(coinsAtEntry(1), 3 * coinsAtEntry(0));
  EXPECT_EQ(coinsAtEntry(7), coinsAtEntry(1));
}

}  // namespace metagame
