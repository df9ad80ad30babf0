#include "liveops/remote_actions.h"

#include "engine/core/log.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "ui/screens/mainhub/hub_test.h"

namespace liveops {
namespace {

struct GameActionsTest : ui::HubTest {
  const metagame::MetagamePlayerShopCache& shop = *services->Caches->PlayerShopCache;
};

TEST_F(GameActionsTest, OffersAreForSaleAtHomeAndInTheShop) {
  const auto offers = [&](metagame::HookType place) {
    std::string all;
    for (const auto& offer : shop.AvailableOffersWithHook(place, metagame::ShopTabType::Default))
      if (offer->Id == "ten-matches")
        all += std::to_string(offer->Pack->BuyInfo.HardCurrency) +
               " gems: " + std::to_string(offer->Reward().SoftCurrency);
    return all;
  };
  const platform::ApiConfig::Action action{
      .type = "contextualOffer",
      .payload = R"({"offerInstanceID":"ten-matches","model_name":"pack","params":["Tour4"]})"};
  for (int i = 0; i < 2; ++i) {  // the second time, the player already has the offer
    ExecuteLiveOpsAction(services, action);
    t.Until([&] { return !offers(metagame::HookType::Store).empty(); });
    t.Step(1);
    for (const auto place : {metagame::HookType::Home, metagame::HookType::Store})
      EXPECT_EQ(offers(place), "60 gems: 6000");
  }
}

TEST_F(GameActionsTest, ThePiggyBankIsOfferedAsItIs) {
  ExecuteLiveOpsAction(services, {.type = "anything"});
  EXPECT_FALSE(shop.PiggyBankContextualOffer);
  ExecuteLiveOpsAction(services, {.type = "piggyBankContextualOffer"});
  ASSERT_TRUE(shop.PiggyBankContextualOffer);
  const metagame::MetagamePiggyBankCache& bank = *services->Caches->PiggyBankCache;
  EXPECT_EQ(shop.PiggyBankContextualOffer->PiggyBankLevel, bank.Current().Level);
  EXPECT_EQ(shop.PiggyBankContextualOffer->IapId, bank.GetIAPByPiggyBankLevel());
}

}  // namespace
}  // namespace liveops
