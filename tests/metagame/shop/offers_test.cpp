#include "../model/clock_at.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "metagame/shop/rolling_offer.h"

namespace metagame {
namespace {

json::Value Chain(std::string_view id, int priority, std::initializer_list<int> purchases,
                  std::string_view reward = R"("softCurrency": 5)") {
  json::Value milestones = json::Array();
  for (const int count : purchases)
    milestones.Add(json::Object({{"id", std::to_string(milestones.Size())},
                                 {"purchaseCount", count},
                                 {"packInfo", json::Parse(R"({"packId": "p", "buyInfo": {}, "reward": {)" +
                                                          std::string(reward) + "}}")}}));
  return json::Object({{"id", id},
                       {"end", "2030-01-01T00:00:00Z"},
                       {"milestones", milestones},
                       {"metadata", json::Object({{"priority", priority}})}});
}

struct RollingOfferTest : OnlineTest {
  std::string Shown(HookType hook = HookType::Home) const {
    std::string ids;
    for (const auto& offer : cache.GetPrioritizedOffersByHook(hook)) ids += offer->Id;
    return ids;
  }

  std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(1'700'000'000);
  MetagameRollingOfferCache cache{{.clock = clock, .items = MetagameConfigCollection::Offline().ItemsConfig},
                                  std::make_shared<LifetimeEvents>()};
  logging::Capture log;
};

TEST_F(RollingOfferTest, OneMilestoneOpensTheNext) {
  RollingOffer offer(Chain("a", 1, {1, 0, 0}), *clock);
  EXPECT_EQ(offer.GetCurrentMilestone()->Id, "1");
  EXPECT_TRUE(offer.SetClaimed("1"));
  EXPECT_EQ(offer.GetCurrentMilestone()->Id, "2");
  EXPECT_EQ(offer.PurchaseCount(), 2);
  offer.SetClaimed("2");
  EXPECT_TRUE(offer.SoldOut());
  EXPECT_FALSE(offer.GetCurrentMilestone());

  const RollingOffer gap(Chain("b", 1, {1, 0, 1}), *clock);
  EXPECT_TRUE(gap.SoldOut());
  EXPECT_FALSE(gap.GetCurrentMilestone());
}

TEST_F(RollingOfferTest, OffersThatCanBeUsedAreShownByImportance) {
  cache.UpdateCache(json::Object(
      {{"offers",
        json::Array({Chain("a", 5, {0}), Chain("b", 9, {0}), 7,
                     json::Parse(R"({"id": "broken", "milestones": [{}]})"), Chain("c", 5, {0}),
                     Chain("sold", 5, {1}), Chain("unknown", 5, {0}, R"("items": {"unheard of": 1})")})}}));
  EXPECT_EQ(Shown(), "bac");
  EXPECT_EQ(Shown(HookType::Intrusive), "");
  EXPECT_EQ(log.Lines().size(), 1);
  EXPECT_TRUE(log.Contains("broken"));
  clock->now = 1893456000;
  EXPECT_EQ(Shown(), "");

  json::Value single = Chain("d", 1, {0});
  single.Remove("end");
  cache.UpdateCache(single);  // valid for a second
  EXPECT_EQ(Shown(), "d");
  ++clock->now;
  EXPECT_EQ(Shown(), "");
}

TEST_F(RollingOfferTest, AScreenGoesOnWithItsChainAfterTheNextLogin) {
  cache.UpdateCache(Chain("a", 1, {0, 0}));
  const auto shown = cache.Find("a");
  const Offer& bought = shown->Milestones[0];
  cache.UpdateCache(Chain("a", 2, {1, 0}));
  EXPECT_EQ(cache.Find("a"), shown);
  EXPECT_EQ(shown->Metadata.Priority, 2);
  EXPECT_EQ(&shown->Milestones[0], &bought);
  EXPECT_EQ(bought.PurchaseCount, 1);
  shown->SetClaimed("1");
  EXPECT_EQ(Shown(), "") << "the shop offers no step again that the player has taken";
  cache.UpdateCache(Chain("a", 1, {0, 0, 0}));
  EXPECT_NE(cache.Find("a"), shown) << "it has other steps";
}

TEST_F(RollingOfferTest, WhatWasSeenIsRememberedAndForeignLooksAreLeftOut) {
  cache.MarkSeen("a");
  cache.MarkSeen("");
  EXPECT_TRUE(cache.HasSeen("a"));
  EXPECT_FALSE(cache.HasSeen(""));

  for (const char* bundle : {"rollingofferassetbundle", "other", "other"}) {
    json::Value chain = Chain("a", 1, {0});
    const json::Value look = json::Object({{"name", "look"}, {"bundle", bundle}});
    chain.Set("metadata", json::Object({{"customization", look}}));
    const RollingOffer offer(chain, *clock);
    EXPECT_EQ(offer.Milestones[0].Metadata.Customization.Asset.Name,
              std::string_view(bundle) == "other" ? "" : "look");
  }
  EXPECT_EQ(log.Lines().size(), 1);
}

TEST(OneTimeOfferTest, AnOfferLastsTenMinutes) {
  const auto clock = std::make_shared<ClockAt>(1000);
  MetagameOneTimeOfferCache cache(clock);
  EXPECT_FALSE(cache.HasValidOffer());
  match::MatchEndOfferMessage offer;
  cache.AddOneTimeOffer("Tour1", offer);
  EXPECT_EQ(cache.GetTourId(), "Tour1");
  clock->now = 1599;
  EXPECT_TRUE(cache.HasValidOffer());
  offer.TourID = "Tour2";
  cache.AddOneTimeOffer("Tour1", offer);
  EXPECT_EQ(cache.GetTourId(), "Tour2");
  clock->now += 600;
  EXPECT_FALSE(cache.HasValidOffer());
  EXPECT_EQ(cache.GetOffer().TourID, "Tour2");  // kept for a screen that still shows it
  cache.UpdateCache();
  EXPECT_THROW(cache.GetOffer(), std::bad_optional_access);
}

}  // namespace
}  // namespace metagame
