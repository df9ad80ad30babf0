/*
 * Changes a player's cards, decks and boosters through `MetagameItemClient` against a back end
 * that runs inside the test, then checks that both sides agree. The client alters the collection
 * in `caches` as it goes, while `Login` fills an independent one from the server's answers.
 * `Describe` turns either into text, so that one comparison covers coins, gems, cards and
 * boosters. Where a test needs a state that the client doesn't bring about itself, it writes to
 * the account directly, and the caches have to be brought up to date before they are compared.
 */
#include "metagame/metagame_item_client.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/inventory/card_owner.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/real_claimer.h"
#include "metagame/session_caches.h"
#include "metagame/shop/premium.h"

namespace metagame {

class MetagameItemClientTest : public CardOwnerTest {
 protected:
  // The client gets the same `caches` pointer that the tests read, so its changes can be seen
  // there without asking it.
  MetagameItemClientTest() : CardOwnerTest({.HardCurrency = 100, .SoftCurrency = 1000}) {
    caches = Login();
    client = std::make_unique<MetagameItemClient>(MetagameItemClient::Services{
        player->lanes, caches, configs.ItemsConfig, std::make_shared<analytics::RudaraAnalytics>()});
  }

  // Returns the caches of a client that has just logged in.
  std::shared_ptr<MetagameCacheCollection> Login() const {
    const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    // The `Player` is a new object with the same token and id, so a login doesn't share the one in
    // `player`. The clock pointer has an empty owner: it doesn't keep the clock alive, so the
    // caches mustn't outlive `backend`. As both sides read one clock, moving it moves the client's
    // time too.
    auto loaded = std::make_shared<MetagameCacheCollection>(
        CreateCaches({.Player = std::make_shared<Player>("server", player->accessToken, player->id),
                      .Documents = configs,
                      .Configuration = configuration,
                      .Clock = std::shared_ptr<const foundation::IClock>(std::shared_ptr<void>(),
                                                                         &backend->GetServices().clock),
                      .Queue = player->lanes}));
    loaded->PremiumCache->UpdateCache(Ask("premiumHandler.getPlayerPremium"));
    UpdatePlayerCache(*loaded, Ask("playerHandler.getPlayer")["player"]);
    UpdateShopCache(*loaded, Ask("gemStoreHandler.getPlayerStore"));
    UpdateInventoryCache(*loaded, Ask("itemHandler.getInventory")["inventory"]);
    return loaded;
  }
  json::Value Ask(const std::string& route) const {
    return Wait(player->queue->RequestAsync("metagame." + route));
  }

  static std::string Describe(const MetagameCacheCollection& caches) {
    std::string text = std::to_string(caches.PlayerCache->SoftCurrency()) + " coins, " +
                       std::to_string(caches.PlayerCache->HardCurrency()) + " gems, " +
                       CardOwnerTest::Describe(*caches.PlayerInventoryCache);
    const auto& boosters = caches.PlayerBoosterInventoryCache->PlayerBoosters();
    // The `std::map` sorts the boosters by id, so that two caches with the same boosters give the
    // same text in whatever order their containers hold them.
    for (const auto& [id, booster] : std::map(boosters.begin(), boosters.end()))
      text += id + " " + std::to_string(booster.Quantity) + (booster.IsEquipped ? " equipped\n" : "\n");
    return text;
  }

  std::shared_ptr<MetagameCacheCollection> caches;
  std::unique_ptr<MetagameItemClient> client;
};

// Compares twice, so that a difference in equipping or selecting shows before the later changes
// can cover it. The second deck is used because a change that went to the first one by mistake
// would then be noticed.
TEST_F(MetagameItemClientTest, WhatPlayersChangeIsThereAfterTheNextLogin) {
  const logging::Capture log;
  const auto decks = caches->PlayerInventoryCache->GetDecksByCharacter(champion);
  ASSERT_GE(decks.size(), 2u);
  const int32_t deck = decks[1]->Id;
  Wait(client->EquipItem(racket, "lineup", deck));
  Wait(client->SelectDeck(deck));
  EXPECT_EQ(Describe(*Login()), Describe(*caches));
  Wait(client->EquipDeck(deck));
  EXPECT_TRUE(Wait(client->ChangeDeckName(deck, "Clay")));
  // A name of nothing but spaces is refused with `false`, not with an exception, and the deck
  // stays "Clay".
  EXPECT_FALSE(Wait(client->ChangeDeckName(deck, "  ")));
  Wait(client->CopyDeck(decks[1]->EquippedItemsIds(), decks[0]->Id, "lineup"));
  Wait(client->UpgradeItem(racket, false));
  Wait(client->MarkItemFavorite(racket));
  client->MarkManyItemsAsSeen(std::vector{champion, racket});
  Wait(client->EquipBooster(drink, true));
  Wait(client->BuyItemWithWildcard(racket, 4));
  EXPECT_EQ(Describe(*Login()), Describe(*caches));
  // `decks` was fetched before the renaming, so the cache has to change the deck that others
  // already point to instead of replacing it.
  EXPECT_EQ(decks[1]->Name, "Clay");
  EXPECT_TRUE(log.Lines().empty());
}

// An inventory answer can be older than what the client has changed since it asked. Loading must
// therefore merge with the cache and not simply overwrite it.
TEST_F(MetagameItemClientTest, WhatPlayersChangeWhileTheInventoryComesStays) {
  // Both tasks are started before either is waited for, so the upgrade happens while the inventory
  // is on its way. Waiting for `loading` first would take the overlap away.
  const core::Task<> loading = client->LoadInventory();
  const core::Task<> upgrading = client->UpgradeItem(racket, false);
  Wait(loading);
  Wait(upgrading);
  EXPECT_EQ(caches->PlayerInventoryCache->GetPlayerItemInfo(racket)->Level, 1);
  EXPECT_EQ(Describe(*Login()), Describe(*caches));

  const auto& shoes = configs.ItemsConfig->GetAllItemsOfType(ItemType::SHOES);
  const std::string won = (*std::ranges::find_if(shoes, [&](const ItemConfig* card) {
                            return !caches->PlayerInventoryCache->HasItem(card->Id);
                          }))->Id;
  // The grant reaches only the account. `EarnItem` repeats it in the cache, as if the client had
  // just won the two cards, and the following load must not clear the mark of a new card.
  backend::Wallet(*player->account).Grant(backend->GetServices(), {.Items = {{won, 2}}});
  caches->PlayerInventoryCache->EarnItem(won, 2);
  Wait(client->LoadInventory());
  EXPECT_TRUE(caches->PlayerInventoryCache->GetPlayerItemInfo(won)->IsNewCard) << "it hasn't been shown yet";
}

TEST_F(MetagameItemClientTest, MovesThatAreUpgradedWhileTheInventoryComesArentOfferedAgain) {
  const auto& moves = configs.SignatureMovesConfig->SignatureMoveCollection();
  // The projection names its return type because a lambda would otherwise return a copy of each
  // id.
  const auto move = std::ranges::find(
      moves, champion, [](const auto& known) -> const std::string& { return known.second.CharacterItemId; });
  backend::Wallet(*player->account).Grant(backend->GetServices(), {.Boosters = {{move->second.ShardId, 20}}});
  Wait(client->LoadInventory());
  ASSERT_EQ(caches->PlayerInventoryCache->AvailableSignatureMoveUpgrades, std::set{move->first});
  // Works on the same inventory cache as `client`, so its upgrade and the running load meet in
  // `AvailableSignatureMoveUpgrades`.
  MetagameSignatureMoveClient upgrades(player->lanes, caches->PlayerInventoryCache,
                                       caches->PlayerBoosterInventoryCache, configs.SignatureMovesConfig,
                                       MakeClaimer(*caches, configs, nullptr));
  // The load starts while the move is still on offer and is finished after the upgrade. If its
  // answer were taken as it is, the move could be offered a second time.
  const core::Task<> loading = client->LoadInventory();
  EXPECT_EQ(Wait(upgrades.UpgradeAll()).size(), 1);
  Wait(loading);
  EXPECT_TRUE(caches->PlayerInventoryCache->AvailableSignatureMoveUpgrades.empty());
}

// The two forms share their cards, level and badge, but each has its own decks. The form whose
// deck was equipped last is the preferred one, even while another champion plays.
TEST_F(MetagameItemClientTest, AChampionComesInBothFormsAndStaysInTheOneThatWasChosen) {
  const logging::Capture log;
  const auto& champions = configs.ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER);
  const std::string second = (*std::ranges::find_if(champions,
                                                    [&](const ItemConfig*champion) {
                                                      return configs.ItemsConfig->IsSecondary(champion->Id);
                                                    }))
                                 ->Id,
                    first(configs.ItemsConfig->ResolvePrimary(second));
  const PlayerInventoryCache& inventory = *caches->PlayerInventoryCache;
  const int32_t usual = inventory.ActiveDeckId();
  // Only the primary form gets cards, yet the upgrade below is asked for with the secondary id. It
  // succeeds because the id leads to the same cards.
  backend::Wallet(*player->account).Grant(backend->GetServices(), {.Items = {{first, 9}}});
  Wait(client->LoadInventory());
  Wait(client->UpgradeItem(second, false));
  const auto decks = inventory.GetDecksByCharacter(second);
  ASSERT_EQ(decks.size(), inventory.GetDecksByCharacter(first).size());
  Wait(client->EquipDeck(decks[1]->Id));
  // Going back to the usual deck shows that the choice of form doesn't depend on the champion's
  // deck being active.
  Wait(client->EquipDeck(usual));
  Wait(client->DismissPurchaseWithGemsBadge(second));
  const auto later = Login();
  EXPECT_EQ(Describe(*later), Describe(*caches));
  EXPECT_EQ(later->PlayerInventoryCache->GetPlayerItemInfo(second)->Level, 1);
  EXPECT_TRUE(later->PlayerInventoryCache->GetPlayerItemInfo(first)->IsGemBadgeDismissedForLevel());
  EXPECT_EQ(later->PlayerInventoryCache->GetPreferredForm(first), second);
  Wait(client->EquipDeck(inventory.GetDecksByCharacter(first)[0]->Id));
  EXPECT_EQ(Login()->PlayerInventoryCache->GetPreferredForm(first), "");
  EXPECT_TRUE(log.Lines().empty());
}

TEST_F(MetagameItemClientTest, ADeckOfThePassIsReplacedWhenThePassEnds) {
  const logging::Capture log;
  backend::Services& services = backend->GetServices();
  // The pass began 60 seconds ago and ends in 60. Moving the clock by 120 later puts it 60 seconds
  // past the end.
  player->account->data.Set("premium", json::Object({{"startsAt", services.clock.TimestampIn(-60)},
                                                     {"endsAt", services.clock.TimestampIn(60)},
                                                     {"type", "weekly"}}));
  *caches = *Login();
  // Taken after the new login, whose contents were assigned into the existing collection. That way
  // `client` goes on with the collection it was given.
  const PlayerInventoryCache& inventory = *caches->PlayerInventoryCache;
  // A copy, because the active deck changes below and the champion of the first one is needed at
  // the end.
  const std::string other(inventory.ActiveDeck().CharacterItemId());
  const auto decks = inventory.GetDecksByCharacter(champion);
  Wait(client->EquipDeck(decks.back()->Id));
  services.clock.Move(120);
  // Moving the clock tells nobody. This call makes the cache notice that the pass has ended, and
  // the inventory then falls back to the champion's first deck.
  caches->PremiumCache->NotifyIfActiveChanged();
  EXPECT_EQ(inventory.ActiveDeckId(), decks.front()->Id);
  EXPECT_TRUE(decks.front()->Selected);
  Wait(client->EquipItem(racket, "lineup"));
  EXPECT_EQ(Describe(*Login()), Describe(*caches));

  // The client doesn't send requests that the back end would refuse.
  EXPECT_THROW(client->EquipItem(racket, "lineup", decks.back()->Id), core::InvalidOperation);
  // The exception comes from the call itself, before there is a task to wait for. The comparison
  // below shows that a refused call leaves both sides as they were.
  EXPECT_THROW(client->EquipDeck(decks.back()->Id), core::InvalidOperation);
  EXPECT_THROW(client->EquipItem(other, "lineup"), core::InvalidOperation);
  EXPECT_EQ(Describe(*Login()), Describe(*caches));
  EXPECT_TRUE(log.Lines().empty());
}

TEST_F(MetagameItemClientTest, GemsMakeUpForMissingCoins) {
  backend::Wallet wallet(*player->account);
  // Leaves exactly one coin: with a balance of 1000, it adds -999. The client doesn't hear of
  // this, so the player is asked for again before the upgrade.
  wallet.Add("softCurrency", 1 - wallet.Balance("softCurrency"));
  UpdatePlayerCache(*caches, Ask("playerHandler.getPlayer")["player"]);
  Wait(client->UpgradeItem(racket, true));
  // The last coin is spent before gems are. The comparison of the texts then checks that both
  // sides took the same number of gems.
  EXPECT_EQ(caches->PlayerCache->SoftCurrency(), 0);
  EXPECT_EQ(Describe(*Login()), Describe(*caches));
}

}  // namespace metagame
