/*
 * Checks how a purchase pack is read: which currency its price is in, which parts it must have and
 * how its hooks are named. Prices are tested on their own first, then as part of a whole pack,
 * where price and reward must both be objects.
 */
#include "metagame/model/shop/purchase_pack_data.h"

#include <gtest/gtest.h>

#include "engine/core/fields.h"

namespace metagame {
namespace {

TEST(PurchasePackDataTest, PricesAreInOneCurrency) {
  using enum BuyInfo::CurrencyType;
  // When a price names several currencies, the first of hard, soft, store product and token wins.
  // A token with a blank id is no price.
  const struct {
    const char* price;
    BuyInfo::CurrencyType currency;
  } cases[] = {{R"({"hardCurrency": 20, "softCurrency": 5, "productSku": "gems"})", Hard},
               {R"({"softCurrency": 5, "productSku": "gems"})", Soft},
               {R"({"productSku": "gems", "tokenCurrency": {"id": "t", "cost": 2}})", Iap},
               {R"({"tokenCurrency": {"id": "t", "cost": 2}})", Token},
               {R"({"tokenCurrency": {"id": " "}})", None},
               {"{}", None}};
  for (const auto& [price, currency] : cases)
    EXPECT_EQ(json::Read<BuyInfo>(json::Parse(price), json::Complete).Currency(), currency) << price;
}

TEST(PurchasePackDataTest, APackNeedsAPriceAndAReward) {
  const auto pack = PurchasePackData::Read(json::Parse(
      R"({"packId": "a", "name": "pack", "buyInfo": {"hardCurrency": 20}, "reward": {"softCurrency": 500}})"));
  EXPECT_EQ(pack.BuyInfo.HardCurrency, 20);
  EXPECT_EQ(pack.Reward.SoftCurrency, 500);
  // The document has no metadata, and an object stands in for it.
  EXPECT_TRUE(pack.Metadata.IsObject());
  // In order: no price, a reward that is a number, and a price that is null.
  for (const char* text :
       {R"({"packId": "a", "reward": {}})", R"({"packId": "a", "buyInfo": {}, "reward": 5})",
        R"({"packId": "a", "buyInfo": null, "reward": {}})"})
    EXPECT_THROW(PurchasePackData::Read(json::Parse(text)), core::Format) << text;
}

TEST(PurchasePackDataTest, OffersKnowTheirHooks) {
  EXPECT_EQ(Hook::Read(json::Parse(R"({"type": "Store"})")).Type, HookType::Store);
  // An unknown name, here one in the wrong letter case, gives None instead of an error.
  EXPECT_EQ(Hook::Read(json::Parse(R"({"type": "store"})")).Type, HookType::None);
}

}  // namespace
}  // namespace metagame
