#include "ui/screens/cards/card_purchases.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_purchase_broker.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/art/icons.h"
#include "ui/cards/wildcards.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/cards/buy_with_wildcards.h"
#include "ui/screens/cards/upgrade_buttons.h"
#include "ui/screens/cards/upgrade_currency.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/slow_line.h"

namespace ui {
namespace {

struct CardPurchasesTest : core::EngineTest {
  CardPurchasesTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    screen = core::Make<ViewControllerImplementation<CanvasView>>(
        Canvas::Create("Below").GetObject().Add<CanvasView>());
    services->Wireframe->PresentViewController(screen);
  }
  ~CardPurchasesTest() override {
    services->Wireframe->Destroy();
    Localization::Reset();
  }

  CardPurchase Of(const std::string& id) {
    return {.ItemId = id,
            .Location = "Inventory",
            .Over = screen.get(),
            .Wallet = std::make_shared<NullWalletViewController>(),
            .Refresh = [this] { ++refreshed; }};
  }
  std::string Find(const std::function<bool(const std::string& id)>& suits) const {
    for (const auto& [id, card] : inventory.Inventory())
      if (!services->Configs->ItemsConfig->GetItemConfig(id).IsString() && suits(id)) return id;
    throw core::InvalidOperation("the player has no such card");
  }
  int32_t PriceOf(const std::string& id) const {
    return services->Configs->ItemsConfig->GetItemConfig(id)
        .MetagameInfo.GetMetagameItemUpgradeInfo(inventory.GetPlayerItemInfo(id)->Level)
        .SoftCurrencyCost;
  }
  // Returns the card as a restart would load it.
  json::Value Stored(const std::string& id, const char* kind = "items") {
    const auto asking =
        services->ClientQueue->RequestAsync("metagame.itemHandler.getInventory", json::Object());
    core::RunUntilEnded(asking);
    return asking.Get()["inventory"][kind][id];
  }

  const std::shared_ptr<ClientServices> services = SampleServices();
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  ViewController::Pointer screen;
  int refreshed = 0;
  Driver t;
};

TEST_F(CardPurchasesTest, GemsMakeUpForMissingCoins) {
  const std::string id = Find([&](const std::string& card) { return inventory.IsUpgradeAvailable(card); });
  const int32_t level = inventory.GetPlayerItemInfo(id)->Level, price = PriceOf(id);
  player.UpdateCurrencyRewards(100, price - 40);
  const metagame::MetagamePurchaseBroker broker(
      services->Caches->PlayerCache, services->Caches->PlayerShopCache, services->Caches->PlayerTokensCache);
  const int32_t gems = broker.CalculateCurrencyValues(price).GemsCost;
  EXPECT_EQ(gems, 1);

  const auto refusing = UpgradeCard(services, Of(id));
  t.Step();
  t.Click("BuyCoinsPopUpView/Close");
  t.Until([&] { return refusing.IsEnded(); }, 3);
  EXPECT_FALSE(refusing.Get());
  EXPECT_EQ(inventory.GetPlayerItemInfo(id)->Level, level);

  const auto upgrading = UpgradeCard(services, Of(id));
  t.Step();
  t.Click("BuyCoinsPopUpView/Buy");
  t.Until([&] { return t.Shown("UpgradeItemView"); });
  EXPECT_EQ(inventory.GetPlayerItemInfo(id)->Level, level + 1);
  EXPECT_EQ(player.HardCurrency(), 100 - gems);
  EXPECT_EQ(player.SoftCurrency(), 0);
  EXPECT_EQ(refreshed, 1);
  EXPECT_EQ(Stored(id)["level"], json::Value(level + 1));
}

TEST_F(CardPurchasesTest, TheLastTapOnACelebrationDoesntPayForTheNextOne) {
  const std::string id = Find([&](const std::string& card) { return inventory.IsUpgradeAvailable(card); });
  const int32_t level = inventory.GetPlayerItemInfo(id)->Level;
  inventory.EarnItem(id, 1000);
  player.UpdateCurrencyRewards(0, 1'000'000);
  Canvas& card = Canvas::Create("Card");
  UpgradeButtons& buttons = UpgradeButtons::Create(card, card, {});
  buttons.Setup(services, Of(id));
  for (const int32_t reached : {level + 1, level + 2}) {
    buttons.Upgrade().Click();
    t.Until([&] { return t.Shown("UpgradeItemView"); });
    while (t.Shown("UpgradeItemView")) t.Click("UpgradeItemView/Background");
    buttons.Upgrade().Click();
    EXPECT_EQ(inventory.GetPlayerItemInfo(id)->Level, reached);
    t.Step(1);
  }
}

TEST_F(CardPurchasesTest, WildcardsBuyAsManyCopiesAsThereAre) {
  const std::string id = Find([&](const std::string& card) {
    const CurrencyInfo wildcards = CreateUpgradeCurrencyViewData(services, card).WildCardInfo;
    return wildcards.AvailableToBuy && wildcards.Amount > 0;
  });
  const CurrencyInfo before = CreateUpgradeCurrencyViewData(services, id).WildCardInfo;
  const int32_t copies = inventory.GetCopiesOwned(id), bought = std::min(before.Amount, before.MissingCost);
  BuyCopies(services, Of(id), /*useGems=*/false);
  t.Step();
  int played = 0;
  for (int i = 0; i < 2; ++i)
    t.Get<BuyWithWildcardsView>("BuyWithWildcardsPopup").PlayBuyAnimation([&] { ++played; });
  t.Until([&] { return played == 2; });
  t.Click("BuyWithWildcardsPopup/Buy");
  EXPECT_EQ(inventory.GetCopiesOwned(id), copies + bought);
  EXPECT_EQ(CreateUpgradeCurrencyViewData(services, id).WildCardInfo.Amount, before.Amount - bought);
  EXPECT_EQ(refreshed, 1);
  EXPECT_EQ(Stored(id)["quantity"], json::Value(copies + bought));
}

TEST_F(CardPurchasesTest, GemsBuyAllMissingCopiesOrAreOffered) {
  const std::string id = Find([&](const std::string& card) {
    return CreateUpgradeCurrencyViewData(services, card).GemsInfo.AvailableToBuy;
  });
  const UpgradeCurrencyViewData before = CreateUpgradeCurrencyViewData(services, id);
  const int32_t price = before.GemsInfo.MissingCost;
  EXPECT_EQ(services->Caches->PlayerShopCache->Stock().MissingCards.GetTotalMissingCardsGemCostByRarity(
                7, metagame::ItemRarity::COMMON),
            25);
  player.UpdateCurrencyRewards(price - 1, 0);
  BuyCopies(services, Of(id), /*useGems=*/true);
  t.Step();
  t.Click("BuyWithWildcardsPopup/Buy");
  t.Until([&] { return t.Shown("GemsPromotionView"); });
  EXPECT_EQ(refreshed, 0);
  t.Click("GemsPromotionView/Close");
  t.Until([&] { return !t.Shown("GemsPromotionView"); });

  player.UpdateCurrencyRewards(price, 0);
  t.Click("BuyWithWildcardsPopup/Buy");
  EXPECT_EQ(player.HardCurrency(), 0);
  EXPECT_TRUE(inventory.IsUpgradeAvailable(id));
  EXPECT_FALSE(CreateUpgradeCurrencyViewData(services, id).GemsInfo.AvailableToBuy);
}

TEST_F(CardPurchasesTest, WildShardsPayForAMovesWholeNextLevelOrForNothing) {
  const std::string wild(WildShardBoosterId);
  metagame::PlayerBoosterInventoryCache& boosters = *services->Caches->PlayerBoosterInventoryCache;
  const metagame::MetagameSignatureMoveCache& owned = *services->Caches->SignatureMoveCache;
  const auto& moves = services->Configs->SignatureMovesConfig->SignatureMoveCollection();
  const auto [id, move] = *std::ranges::find_if(
      moves, [&](const auto& known) { return owned.GetSignatureMoveLevel(known.first) < 0; });
  const int32_t price = move.GetNextUpgradeRequiredShards(-1), before = boosters[wild].Quantity;
  ASSERT_GT(before, price);

  const auto open = [&] {
    screen->PresentViewController(
        CreateBuyWithWildshardsViewController(services, std::make_shared<NullWalletViewController>(), id));
    t.Step();
  };
  boosters.SetBoosterAmount(wild, price - 1);
  open();
  EXPECT_ANY_THROW(t.Click("BuyWithWildcardsPopup/Buy"));
  screen->DismissPresentedViewController(/*forceDestroy=*/true);

  boosters.SetBoosterAmount(wild, before);
  const SlowLine line(*services);
  open();
  t.Click("BuyWithWildcardsPopup/Buy");
  t.Click("BuyWithWildcardsPopup/Close");
  t.Step(1);
  EXPECT_TRUE(t.Shown("BuyWithWildcardsPopup")) << "another popup could be paid, too";
  line.Answer();
  t.Until([&] { return !t.Shown("BuyWithWildcardsPopup"); });
  EXPECT_EQ(owned.GetSignatureMoveLevel(id), 0);
  EXPECT_EQ(boosters[wild].Quantity, before - price);
  EXPECT_EQ(Stored(wild, "boosters")["quantity"], json::Value(before - price));
}

}  // namespace
}  // namespace ui
