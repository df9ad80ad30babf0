#include "configuration/runtime_configuration.h"
#include "engine/core/files.h"
#include "engine/ui/button.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/energy_drink_info.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/screen_reports.h"

namespace ui {
namespace {

struct ReportsTest : HubTest {
  const ScreenReports reports{*services};
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
};

TEST_F(ReportsTest, GemsAreOfferedInTheNameOfWhatLacksThem) {
  player.SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup);
  player.UpdateCurrencyRewards(0, 0);
  const auto& usual = services->Caches->PlayerShopCache->Stock().GemsPromotions;
  const std::string gems = " " + std::to_string(usual.AtIndex(1).second->Reward.HardCurrency) + ", ";
  Show();
  const auto wallet = std::make_shared<NullWalletViewController>();
  const auto decline = [&](const char* popup) {
    t.Until([&] { return t.Shown(popup); });
    t.Step(1);
    t.Click(std::string(popup) + "/Close");
    t.Until([&] { return !t.Shown(popup); });
  };

  hub->PresentViewController(CreateEnergyDrinkInfoPopupViewController(services, wallet));
  t.Step(1);
  for (int touch = 0; touch < 2; ++touch) {
    t.Click("EnergyDrinkInfoPopupView/Packs/ShopConsumableInnerViewCell[0]/Buy");
    t.Step(0.4);
  }
  decline("GemsPromotionView");
  decline("EnergyDrinkInfoPopupView");

  ui::ShowLineup(*hub);
  t.Step(1);
  t.Click("LineupView/CHARACTER");
  t.Until([&] { return t.Shown("CharacterDeckView"); });
  t.Click("CharacterDeckView/Upgrade");
  t.Until([&] { return t.Shown("BuyCoinsPopUpView"); });
  t.Step(1);
  t.Click("BuyCoinsPopUpView/Buy");
  decline("GemsPromotionView");

  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.OutOfCurrencyOfferConfiguration.EnableOutOfCurrencyOffer = true;
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  std::string packs;
  for (const auto& [name, amount] : {std::pair("low", 120), std::pair("medium", 130), std::pair("high", 140)})
    packs += std::string(packs.empty() ? "" : ",") + R"({"packInfo": {"packId": ")" + name +
             R"(", "name": ")" + name +
             R"(", "metadata": {"baseOfferValue": 500}, "reward": {"hardCurrency": )" +
             std::to_string(amount) + R"(}, "buyInfo": {"productSku": "com.orvaneworks.courtfall.gems80"}}})";
  services->Caches->PlayerShopCache->RefreshCache(
      json::Parse(R"({"gemPlusPromotionPacks": [)" + packs + "]}"));
  OfferGems(core::Ref<ViewController>(hub.get()), services, {.MissingGems = 20, .Location = "Menu"}, wallet)
      .Forget();
  t.Step(1);
  EXPECT_EQ(reports.Of("CurrencyOfferPopUpShow", {"Location", "Currency"}),
            "EquipBooster" + gems + "Character Deck View" + gems + "Menu 140, ");
}

TEST_F(ReportsTest, ReportsOfBagsCountCoinsForConvertedWildcardsAndNameThePriceFirst) {
  const json::Value prize = json::Parse(R"({"code": "DOZ-200", "payload": {
    "openingChestId": "b", "nextUnavailableUntil": "2100-01-01T00:00:00Z",
    "reward": {"softCurrency": 100, "hardCurrency": 2, "items": [], "boosters": [], "tickets": []},
    "rewardContent": [{"id": "bd6b35f0-e318-4458-8ced-f1c1d8ab116f", "quantity": 5, "metadata": {
      "wildcardCapResult": {"rarity": 2, "granted": 5, "cap": 10, "walletBefore": 8, "walletAfter": 10,
                            "stored": 2, "converted": 3, "conversion": {"goldFallback": 40}}}}]}})");
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    json::Write(json::Object(
                        {{"answers", json::Object({{"metagame.chestHandler.openFreeChest", prize},
                                                   {"metagame.chestHandler.openMatchChest", prize}})}})));
  Show();
  t.Click("FreeBags");
  SeePrize();
  t.Click("Bag1/content/Cell");
  t.Step(1);
  t.Click("BagContentView/OpenNow");
  SeePrize();
  for (const char* event : {"OpenFreeBag", "OpenBag"})
    EXPECT_EQ(reports.Of(event, {"AcquiredSoft"}), "140, ");
  EXPECT_TRUE(reports.Of("SoftCurrencyVar", {"Kind", "Delta"}).starts_with("FreeBag 140, MatchBag 140, "));
  EXPECT_EQ(reports.Of("HardCurrencyVar", {"Kind", "Delta"}),
            "FreeBag 2, ForceOpenMatchBag -30, MatchBag 2, ");
}

}  // namespace
}  // namespace ui
