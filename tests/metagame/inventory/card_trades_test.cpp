#include "backend/draw.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/card_trade_clients.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/string_trade_manager.h"
#include "metagame/lost_answer.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"

namespace metagame {

// An online player with some cards and the shipped documents.
class CardTradesTest : public OnlineTest {
 protected:
  CardTradesTest() {
    CopyContent();
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
  }

  void Give(const std::string& id, int32_t copies, int32_t level) {
    json::Value owned = player->account->data["inventory"], items = owned["items"];
    items.Set(id,
              json::Object(
                  {{"id", id}, {"quantity", copies}, {"level", level}, {"equipped", false}, {"new", false}}));
    owned.Set("items", items);
    player->account->data.Set("inventory", owned);
    inventory->UpdateCache(owned);
  }
  int64_t CopiesOf(const std::string& id) const {
    return player->account->data["inventory"]["items"][id]["quantity"].Int();
  }
  void MoveClock(int64_t seconds) {
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                      json::Write(json::Object({{"clock", seconds}})));
  }

  std::unique_ptr<OnlinePlayer> player;
  const MetagameConfigCollection documents = MetagameConfigCollection::Offline();
  const std::shared_ptr<const configuration::IRuntimeConfiguration> settings =
      configuration::ShippedConfiguration(core::Folders::Content());
  const std::shared_ptr<foundation::SystemClock> clock = std::make_shared<foundation::SystemClock>();
  const std::shared_ptr<FakePremium> premium = std::make_shared<FakePremium>();
  const std::shared_ptr<FakePlayer> wallet = std::make_shared<FakePlayer>();
  const std::shared_ptr<PlayerInventoryCache> inventory =
      std::make_shared<PlayerInventoryCache>(documents, premium, settings);
};

class MaxedCardTradesTest : public CardTradesTest {
 protected:
  const std::shared_ptr<MetagameMaxedCardTradeCache> trade =
      std::make_shared<MetagameMaxedCardTradeCache>(clock, documents.MaxedCardTradeConfig, premium);
  const std::shared_ptr<PlayerBoosterInventoryCache> boosters =
      std::make_shared<PlayerBoosterInventoryCache>(documents.BoostersConfig, documents.ItemsConfig);
  MetagameMaxedCardTradeClient client{player->lanes, trade, inventory, wallet, boosters};
};

TEST_F(MaxedCardTradesTest, SpareCopiesOfABestCardBecomeOtherCards) {
  wallet->gems = 100;
  const std::string racket = "37f7510d-42fc-473c-b90d-60f4cf59480b";
  Give(racket, 60, 11);
  EXPECT_TRUE(trade->TradeExpired());

  const core::Task<> prepared = client.PreparePlayerMaxedCardTrade();
  EXPECT_TRUE(client.WaitingForRefresh());
  Wait(prepared);
  EXPECT_FALSE(client.WaitingForRefresh());
  EXPECT_TRUE(trade->HasValidTrade() && trade->PlayerHasTradeAvailable() && trade->FreeTrade());
  EXPECT_EQ(trade->PlayerItemId(), racket);
  EXPECT_EQ(trade->PlayerItemQuantity(), 50);
  EXPECT_NEAR(double(trade->TimeLeft()), 48 * 3600, 60);
  premium->isActive = true;
  EXPECT_NEAR(double(trade->TimeLeft()), 24 * 3600, 60);
  premium->isActive = false;

  Wait(client.OpenPlayerMaxedCardTradeBag());
  EXPECT_TRUE(trade->InTradeProcess());
  ASSERT_EQ(trade->TradeOptions().size(), 3);
  const PlayerMaxedCardTradeOption option = trade->TradeOptions()[1];
  EXPECT_EQ(option.Quantity, 40);
  const core::Task<> confirmed = client.ConfirmPlayerMaxedCardTradeOption(option.Id);
  EXPECT_EQ(inventory->GetCopiesOwned(racket), 10);  // even before the answer arrives
  EXPECT_EQ(inventory->GetCopiesOwned(option.ItemId), 40);
  Wait(confirmed);
  EXPECT_EQ(CopiesOf(racket), 10);
  EXPECT_EQ(CopiesOf(option.ItemId), 40);
  EXPECT_TRUE(trade->TradeLocked() && trade->PlayerHasToClaimRefresh());
  EXPECT_EQ(trade->TradeCost(), 20);
  EXPECT_FALSE(trade->HasValidTrade());  // the next trade would need more copies

  Give(racket, 50, 11);
  EXPECT_TRUE(
      LoseAnswer<void>(*player, "metagame.maxedCardsTradeHandler.buyRefreshPlayerMaxedCardTrade", [&] {
        return client.BuyRefreshPlayerMaxedCardTrade();
      }).HasSucceeded());
  EXPECT_EQ(wallet->gems, 80);
  EXPECT_EQ(player->account->data["balances"]["hardCurrency"].Int(), 80);
  EXPECT_TRUE(trade->PlayerHasTradeAvailable() && !trade->TradeLocked() && !trade->FreeTrade());
  MoveClock(49 * 3600);
  Wait(client.PreparePlayerMaxedCardTrade());
  EXPECT_TRUE(trade->FreeTrade());

  const logging::Capture log;  // Nothing is paid for options that aren't offered.
  EXPECT_EQ(CodeOf(client.ConfirmPlayerMaxedCardTradeOption("unknown")), "DOZ-404");
  EXPECT_EQ(inventory->GetCopiesOwned(racket), 50);
  EXPECT_EQ(CopiesOf(racket), 50);

  // The home screen asks for a new trade as long as none is waiting.
  core::ReplaceFile(
      core::Folders::Data() / "backend/controls.json",
      R"({"answers":{"metagame.maxedCardsTradeHandler.preparePlayerMaxedCardTrade":{"code":"DOZ-500"}}})");
  EXPECT_EQ(CodeOf(client.PreparePlayerMaxedCardTrade()), "DOZ-500");
  core::Frame::Step(1, 25);
  EXPECT_TRUE(client.WaitingForRefresh());
  core::Frame::Step(1, 10);
  EXPECT_FALSE(client.WaitingForRefresh());
}

// Options that give money need no id. Games can't show options of an unknown type.
TEST_F(MaxedCardTradesTest, PlayersWithAllCardsCanTakeMoney) {
  ChangeDocument("maxed_card_trade", [](json::Value& trades) {
    trades.Set("fallbackTradeOptions", json::Parse(R"([{"tradeOptionType": 7, "quantity": 1},
        {"tradeOptionType": 1, "quantity": 500}, {"tradeOptionType": 2, "quantity": 10}])"));
  });
  for (const ItemConfig* card : backend::CardsInBags(backend->GetServices(), ItemRarity::COMMON, "Tour1"))
    Give(card->Id, 50, card->GetMaxLevel());
  Wait(client.PreparePlayerMaxedCardTrade());
  ASSERT_EQ(trade->TradeOptions().size(), 2);
  const int64_t coins = player->account->data["balances"]["softCurrency"].Int();
  Wait(client.ConfirmPlayerMaxedCardTradeOption(trade->TradeOptions()[0].Id));
  EXPECT_EQ(player->account->data["balances"]["softCurrency"].Int(), coins + 500);
}

// The screen where players choose an option has no way out.
TEST_F(MaxedCardTradesTest, APlayerIsOfferedNoTradeWithoutAnyOption) {
  const std::string racket = "37f7510d-42fc-473c-b90d-60f4cf59480b";
  Give(racket, 60, 11);
  Wait(client.PreparePlayerMaxedCardTrade());
  EXPECT_TRUE(trade->PlayerHasTradeAvailable());

  ChangeDocument("maxed_card_trade", [](json::Value& trades) {
    for (const char* options : {"tradeOptions", "fallbackTradeOptions"}) trades.Set(options, json::Array());
  });
  json::Value kept = player->account->data["maxedCardTrade"];
  kept.Set("tradeOptions", json::Array());  // as former releases offered it
  player->account->data.Set("maxedCardTrade", kept);
  Wait(client.PreparePlayerMaxedCardTrade());
  EXPECT_FALSE(trade->PlayerHasTradeAvailable());
}

TEST_F(MaxedCardTradesTest, WildcardsStandInForMissingCopies) {
  const std::string racket = "37f7510d-42fc-473c-b90d-60f4cf59480b",
                    wildcard(MetagameBoostersConfig::kWildcardCommonId);
  json::Value owned = player->account->data["inventory"];
  owned.Set(
      "boosters",
      json::Object({{wildcard, json::Object({{"id", wildcard}, {"quantity", 70}, {"isEquipped", false}})}}));
  player->account->data.Set("inventory", owned);
  Give(racket, 3, 11);
  boosters->UpdateCache(player->account->data["inventory"]);
  Wait(client.PreparePlayerMaxedCardTrade());
  EXPECT_EQ(trade->WildcardBoosterId(), wildcard);
  Wait(client.ConfirmPlayerMaxedCardTradeOption(trade->TradeOptions().at(0).Id));
  EXPECT_EQ((*boosters)[wildcard].Quantity, 20);
  EXPECT_EQ(player->account->data["inventory"]["boosters"][wildcard]["quantity"].Int(), 20);
  EXPECT_EQ(CopiesOf(racket), 3);
}

TEST_F(CardTradesTest, StringsAreTradedOnceThereAreEnough) {
  const std::string strings = "33cdfa58-11a7-472b-a409-c3ce53375b81";
  const auto trade =
      std::make_shared<MetagameStringsTradeCache>(clock, premium, settings, inventory, documents.ItemsConfig);
  const auto client = std::make_shared<MetagameStringTradeClient>(player->lanes, trade, inventory, wallet);
  const StringTradeManager manager(inventory, trade, client, {}, settings);
  Give(strings, 9, 0);
  EXPECT_FALSE(trade->HasEligibleString());
  Give(strings, 12, 0);
  EXPECT_TRUE(Until([&] { return trade->PlayerHasTradeData(); }));  // the manager has requested a trade
  EXPECT_TRUE(trade->HasValidTrade() && trade->IsFeatureVisibleOnStore());
  EXPECT_EQ(trade->PlayerItemQuantity(), 6);

  trade->SetPlayerItemId(trade->TradeOptions().at(0).ItemId);
  const std::string given = trade->PlayerItemId();
  Wait(client->OpenPlayerStringTradeBag());
  for (const PlayerMaxedCardTradeOption& option : trade->TradeOptions()) EXPECT_NE(option.ItemId, given);
  const std::string shown = trade->TradeOptions().at(0).ItemId;
  trade->SetPlayerItemId(shown);
  Wait(client->OpenPlayerStringTradeBag());
  EXPECT_EQ(trade->TradeOptions().at(0).ItemId, shown) << "or players could go on until they like them";
  trade->SetPlayerItemId(strings);
  const PlayerMaxedCardTradeOption option = trade->TradeOptions().at(shown == strings ? 1 : 0);
  const int32_t before = inventory->GetCopiesOwned(option.ItemId);
  EXPECT_TRUE(LoseAnswer<void>(*player, "metagame.stringTradeHandler.confirmPlayerStringTradeOption", [&] {
                return client->ConfirmPlayerStringTradeOption(strings, option.Id);
              }).HasSucceeded());
  EXPECT_EQ(inventory->GetCopiesOwned(strings), 6);
  EXPECT_EQ(CopiesOf(strings), 6);
  EXPECT_EQ(inventory->GetCopiesOwned(option.ItemId), before + 3);
  EXPECT_TRUE(trade->StringTradeHidden());  // the 6 copies left are too few for another trade

  const logging::Capture log;
  EXPECT_EQ(CodeOf(client->ConfirmPlayerStringTradeOption(strings, trade->TradeOptions().at(1).Id)),
            "DOZ-403");
  EXPECT_EQ(inventory->GetCopiesOwned(strings), 6) << "one trade at a time";

  const std::string id = player->id;
  player.reset();
  backend.reset();
  StartBackend();
  const json::Value& stored = backend->GetServices().players.Find(id)->data;
  EXPECT_EQ(stored["stringTrade"]["tradeClaims"].Int(), 1);
  EXPECT_EQ(stored["inventory"]["items"][strings]["quantity"].Int(), 6);
}

}  // namespace metagame
