/*
 * Checks the settings of the shop: store prices, premium products, video rewards, piggy banks and
 * champion badges. Each test feeds a small document to one settings object and then asks for
 * values, with attention to fallbacks and to the edges of levels and ranges. Some settings also
 * depend on the remote configuration, which Switches lets a test change after the document has
 * been read.
 */
#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/shop/metagame_ads_config.h"
#include "metagame/model/shop/metagame_champion_badge_config.h"
#include "metagame/model/shop/metagame_piggy_bank_config.h"
#include "metagame/model/shop/metagame_premium_config.h"
#include "metagame/model/shop/metagame_shop_config.h"

namespace metagame {
namespace {

json::Value Document(const char* content) { return json::Object({{"content", json::Parse(content)}}); }

// Gives the tests a remote configuration they can write to. The settings objects share it, so a
// change shows in their next answer without another update.
struct Switches : configuration::IRuntimeConfiguration {
  configuration::RemoteConfiguration& Remote() { return _remote; }
};

TEST(ShopConfigsTest, StoresAskACentLessThanWholeDollars) {
  MetagameShopConfig shop;
  shop.UpdateConfig(Document(R"({"productSkus": {"gems": {"price": 5}, "free": {"price": 0},
      "chest": {"price": 1500}, "pass": {"price": 10, "renewalPrice": 20, "type": "subscription"}}})"));
  // A cent is taken off the whole price, so 5 becomes 4.99 and 1500 becomes 1,499.99. A price of 0
  // stays 0.
  EXPECT_EQ(shop.GetExpectedPrice("gems"), "$4.99");
  EXPECT_EQ(shop.GetExpectedPrice("chest"), "$1,499.99");
  EXPECT_EQ(shop.GetExpectedPrice("free"), "$0.00");
  // Without a renewal price, the normal price applies to renewals too.
  EXPECT_FLOAT_EQ(shop.Skus().at("gems").RenewalPrice, 4.99f);
  const IAPProduct& pass = shop.Skus().at("pass");
  EXPECT_FLOAT_EQ(pass.RenewalPrice, 19.99f);
  EXPECT_EQ(pass.Type, IAPProductType::Subscription);
  EXPECT_THROW(shop.GetExpectedPrice("gold"), core::OutOfRange);
}

TEST(ShopConfigsTest, AGroupOfPlayersPaysItsOwnPriceOrTheDefaultOne) {
  const auto switches = std::make_shared<Switches>();
  MetagamePremiumConfig premium(switches);
  EXPECT_FALSE(premium.FreeTrialEnabled());
  premium.UpdateConfig(Document(R"({"acquirePremiumEnabled": true, "freeTrialDays": 3, "extraDecksQty": 2,
      "perks": {"freeEntryEnabled": true, "showBagReroll": true, "showQuestReroll": true,
                "showPremiumQuest": true, "showExtraDeck": true, "showFasterMaxedOutCooldown": true},
      "products": {"weekly": "w", "monthly": "m"},
      "productsPerTestGroup": {"cheap": {"weekly": "cheap w", "weeklyFreeTrial": "cheap trial"}}})"));
  EXPECT_EQ(premium.Pricing.WeeklyProductSku(), "w");
  // Three trial days aren't enough: the default products have no weekly trial. The group "cheap"
  // has one, so the trial is enabled once that group is set.
  EXPECT_FALSE(premium.FreeTrialEnabled());
  switches->Remote().Premium.Group = "cheap";
  EXPECT_EQ(premium.Pricing.WeeklyProductSku(), "cheap w");
  // The group has no monthly product, so the default one is used.
  EXPECT_EQ(premium.Pricing.MonthlyProductSku(), "m");
  EXPECT_EQ(premium.Pricing.NameKey("cheap trial"), "weeklyFreeTrial");
  // "w" is the default weekly product, which the group has replaced with its own, so it has no
  // name now.
  EXPECT_EQ(premium.Pricing.NameKey("w"), "unknown");
  EXPECT_TRUE(premium.FreeTrialEnabled());
}

TEST(ShopConfigsTest, VideosGiveWhatTheirPlacementAndTourSay) {
  const char* shard = "bd6b35f0-e318-4458-8ced-f1c1d8ab116f";
  const std::string wildcard(MetagameBoostersConfig::kWildcardRareId);
  const auto widget = [&](const std::string& id, const char* bag) {
    return json::Parse(R"({"default": {"wildcards": {"id": ")" + id + R"(", "quantity": 2}, "bag": )" + bag +
                       "}}");
  };
  MetagameAdsConfig ads;
  EXPECT_EQ(ads.GetEndMatchAdsConfig("Tour1", true).value, 0);
  // A prize that arrives before its placement is configured has no effect.
  ads.UpdatePrizeConfig(widget(wildcard, "null"), MetagameAdPlacement::WidgetFreeReward);
  EXPECT_FALSE(ads.GetWidgetFreeRewardPrize("Tour1").IsValid());  // the placement isn't configured

  // The capture has to exist before the update, whose log output it collects. The two spellings of
  // the widget placement lead to one line, and the rest of the document is still read.
  logging::Capture log;
  ads.UpdateConfig(json::Parse(R"({"widgetFreeReward": {}, "WidgetFreeReward": {},
      "endMatchVideoAds": {"prizeSegments": {"Default": {
          "Default": {"endMatchResult": {"win": {"chance": 0.5, "value": 50}, "lose": {"value": 20}}},
          "perTour": {"Tour2": {"endMatchResult": {"win": {"value": 90}}}}}}}})"));
  EXPECT_EQ(log.Lines().size(), 1u);
  // Tour1 has no entry of its own and uses the default. Tour2 has one, which replaces the default
  // entirely: it names no prize for a loss, so the value is 0 and not 20.
  EXPECT_EQ(ads.GetEndMatchAdsConfig("Tour1", false).value, 20);
  EXPECT_EQ(ads.GetEndMatchAdsConfig("Tour2", true).value, 90);
  EXPECT_EQ(ads.GetEndMatchAdsConfig("Tour2", false).value, 0);
  ads.UpdatePrizeConfig(json::Parse(R"({"default": {"endMatchResult": {"win": {"value": 70}}}})"),
                        MetagameAdPlacement::EndMatch);
  // The new prizes replace the old ones as a whole, so the 90 for Tour2 is gone and the new
  // default applies.
  EXPECT_EQ(ads.GetEndMatchAdsConfig("Tour2", true).value, 70);

  using enum WidgetFreeRewardKind;
  const char* king = R"({"subType": "king", "quantity": 1})";
  // The wildcard id without a bag means wildcards, and another id with a bag means a bag. The two
  // mixed cases are contradictory and give Unknown.
  const struct {
    std::string wildcards;
    const char* bag;
    WidgetFreeRewardKind kind;
  } cases[] = {
      {wildcard, "null", Wildcards}, {shard, king, Bag}, {wildcard, king, Unknown}, {shard, "null", Unknown}};
  for (const auto& [id, bag, kind] : cases) {
    ads.UpdatePrizeConfig(widget(id, bag), MetagameAdPlacement::WidgetFreeReward);
    EXPECT_EQ(ads.GetWidgetFreeRewardPrize("Tour1").Kind, kind) << id << bag;
  }
}

TEST(ShopConfigsTest, ThePiggyBankGrowsByLevels) {
  const char* text = R"({"piggyBanks": {"Tour1": [{"costToOpen": 50, "maxPoints": 10, "rewards": {
        "currencies": [{"type": "soft", "max": 100}, {"type": "hard", "max": 5}],
        "randomItemsByRarity": [{"items": {"rare": {"max": 3}}}],
        "fixedItems": [{"itemId": "nylon", "max": 2}]}}]},
      "timeToExpire": "12h", "pointsPerChest": {"king": 3}, "thresholdToOpen": 0.5,
      "iapToPiggyBankLevel": {"sku": 1}})";
  MetagamePiggyBankConfig bank;
  bank.UpdateConfig(Document(text));
  const PiggyBank& first = bank.GetConfig("Tour1", 1);
  std::string rewards;
  for (const PiggyBankReward& reward : first.Rewards)
    rewards += reward.Type + ":" + reward.SubType + ":" + std::to_string(reward.Amount) + " ";
  // Rewards keep the order of currencies, random items, then fixed items. The middle part is the
  // subtype, which is empty except for the fixed item.
  EXPECT_EQ(rewards, "soft::100 hard::5 rare::3 string:nylon:2 ");
  EXPECT_EQ(bank.TimeToExpire, std::chrono::hours(12));
  EXPECT_EQ(bank.GetIAPByPiggyBankLevel(1), "sku");
  EXPECT_EQ(bank.GetIAPByPiggyBankLevel(2), "");
  // Levels start at 1, and this tour has just one, so 0 and 2 lie on either side of the range.
  for (const int32_t level : {0, 2}) EXPECT_THROW(bank.GetConfig("Tour1", level), core::OutOfRange);

  std::string broken = text;
  broken.replace(broken.find("12h"), 3, "12x");
  // The message is compared here, since it has to name the setting and quote the wrong value.
  try {
    bank.UpdateConfig(Document(broken.c_str()));
    FAIL() << "no error";
  } catch (const core::Format& error) {
    EXPECT_STREQ(error.what(), "piggy_bank/timeToExpire: \"12x\" is no duration");
  }
}

TEST(ShopConfigsTest, CoinsPerPointDependOnTourAndBalance) {
  MetagameCoinsPiggyBankConfiguration bank;
  // The balance selects an earning range, whose "range" is an index into the list of the tour's
  // group. The upper bound is exclusive and -1 means no bound: for Tour1, 999 gives index 0 and so
  // 10, while 1000 gives index 1 and so 5.
  bank.UpdateConfig(Document(R"({"purchasePack": "p", "maxPurchases": 3, "minWinsToEnable": 2,
      "initialCoins": 100, "fillingRatioMultiplier": 1, "purchaseMultiplier": 2,
      "earningRanges": [{"minValue": 0, "maxValue": 1000, "range": 0},
                        {"minValue": 1000, "maxValue": -1, "range": 1}],
      "earningsPerTourRange": {"low": [10, 5], "high": [20]},
      "tourToTourRange": {"Tour1": "low", "Tour4": "high"}})"));
  for (const auto& [coins, rate] : {std::pair(999, 10), std::pair(1000, 5), std::pair(50000, 5)})
    EXPECT_EQ(bank.GetSoftCurrencyPerPoints("Tour1", coins), rate) << coins;
  // In order: the list "high" has no index 1, Tour2 belongs to no group, and a negative balance is
  // below the first range.
  EXPECT_THROW(bank.GetSoftCurrencyPerPoints("Tour4", 1000), core::OutOfRange);
  EXPECT_THROW(bank.GetSoftCurrencyPerPoints("Tour2", 0), core::OutOfRange);
  EXPECT_THROW(bank.GetSoftCurrencyPerPoints("Tour1", -1), core::OutOfRange);
}

TEST(ShopConfigsTest, ChampionBadgesComeByGroupAndLevel) {
  const auto switches = std::make_shared<Switches>();
  const auto badge = [](int32_t level, const char* more = "") {
    return R"({"hardCurrencyPerPoint": 1, "maxHardCurrency": 9, "minHardCurrency": 1, "level": )" +
           std::to_string(level) + more + "}";
  };
  const auto document = [](const std::string& badges) {
    return Document(
        (R"({"championBadges": {"default": {"Tour3": [)" + badges + R"(]}}, "timeToExpire": "24h"})")
            .c_str());
  };
  MetagameChampionBadgeConfig config(switches);
  config.UpdateConfig(document(badge(2) + "," + badge(3, R"(, "buyInfo": {"productSku": "badge"})")));
  // No badges exist for this group, so the default ones are used. The refuse counts are keyed by
  // the level as text.
  switches->Remote().ChampionBadge = {.Group = "unknown", .MaxRefuseCountPerLevel = {{"2", 3}, {"3", 0}}};
  const TourChampionBadges& badges = config.ChampionBadgesPerTour().at("Tour3");
  // Levels outside the list take the nearest badge: 0 gives the badge of level 2, which is free as
  // it has no price, and 9 gives that of level 3.
  EXPECT_TRUE(badges.GetChampionBadgeForLevel(0).IsFree());
  EXPECT_EQ(badges.GetChampionBadgeForLevel(9).ProductSKU, "badge");
  EXPECT_EQ(config.GetMaxRefuseCount(2), 3);
  // A level without an entry has a count of 0.
  EXPECT_EQ(config.GetMaxRefuseCount(4), 0);
  EXPECT_TRUE(config.HasAnyMaxRefuseCount());
  // A tour needs at least one badge, and levels must follow each other without a gap. They needn't
  // start at 1, as the list above begins at 2.
  for (const std::string& wrong : {std::string(), badge(1) + "," + badge(3)})
    EXPECT_THROW(config.UpdateConfig(document(wrong)), core::Format) << wrong;
}

}  // namespace
}  // namespace metagame
