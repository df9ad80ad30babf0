#include "analytics/milestone_tracker.h"
#include "analytics/purchase_analytics.h"
#include "analytics/reported_events.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/netcode/messages/match_ended_message.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/offer.h"
#include "platform/analytics/platform_singular.h"
#include "platform/api/recording_logger.h"

namespace analytics {
namespace {

using match::ItemType;
using Texts = std::vector<std::string>;

struct PlayerEventsTest : ReportedEvents {
  const std::shared_ptr<const metagame::MetagameConfigCollection> documents = [] {
    static const auto all = std::make_shared<const metagame::MetagameConfigCollection>(
        metagame::MetagameConfigCollection::Offline());
    return all;
  }();
  const std::string racket = documents->ItemsConfig->GetAllItemsOfType(ItemType::RACKET).front()->Id;

  PlayerEventsTest() {
    collection.Documents = documents;
    collection.Cards = {{.ItemId = racket, .CopiesOwned = 5, .Level = 3}};
    collection.Deck = collection.Cards;
  }
  std::string Rackets(int32_t copies) const {
    return R"({"racket":")" + racket + ":" + std::to_string(copies) + R"(:3"})";
  }
};

struct FinishedMatchTest : PlayerEventsTest {
  match::PlayerGameplayProfile maya{.PlayerId = "maya"}, ines{.PlayerId = "ines"};
  match::EndMatchPlayerResult mayas{
      .TrophiesDelta = 30, .SoftCurrencyDelta = 200, .Trophies = 150, .Score = 5},
      ineses{.SoftCurrencyDelta = -100, .Score = 3};
  const FinishedMatch match{maya, ines, mayas, ineses};

  FinishedMatchTest() {
    maya.EquippedItems = {{"fast shoes", 2, ItemType::SHOES}, {"zoe", 4, ItemType::CHARACTER}};
    analytics->SetMatchMemory(2, "match", "eu", "1", "ines");
  }
};

TEST_F(FinishedMatchTest, AMatchEndsWithItsResultAndWhatItBrought) {
  analytics->CurrencyReSyncEvent(mayas, true);
  analytics->WonMatch(match);
  const json::Value won = ParametersOf("WonMatch");
  EXPECT_EQ(won["PlayerDeck"].Text(), R"({"character":"zoe:4","shoes":"fast shoes:2"})");
  EXPECT_EQ(won["CharacterID"].Text(), "zoe");
  EXPECT_EQ(won["OpponentScore"].Text(), "3");
  EXPECT_EQ(TakeNames(), (Texts{"CurrencyResync", "PlayerGameplayStats", "OpponentGameplayStats", "WonMatch",
                                "MatchFinished", "SoftCurrencyVar"}));
}

// A tour's prize includes the player's own entry fee.
TEST_F(FinishedMatchTest, CoinsAreReportedAsThePlayerGainedOrLostThem) {
  const auto coins = [&](const std::function<void()>& end) {
    module->Events.clear();
    end();
    return ParametersOf("SoftCurrencyVar")["Delta"].Text();
  };
  EXPECT_EQ(coins([&] { analytics->WonMatch(match); }), "100");
  std::swap(mayas, ineses);
  EXPECT_EQ(coins([&] { analytics->LostMatch(match); }), "-100");
  std::swap(mayas, ineses);
  analytics->SetClubSlamMatchMemory("match", "eu", "1", "ines");
  EXPECT_EQ(coins([&] { analytics->ClubSlamWonMatch(metagame::ClubSlamCourt::Clay, match); }), "200");
}

TEST_F(FinishedMatchTest, GivingUpAbandonsTheMatchUnlessItIsForTheClub) {
  mayas = {.Forfeited = true};
  analytics->LostMatch(match);
  EXPECT_EQ(TakeNames(), (Texts{"PlayerGameplayStats", "OpponentGameplayStats", "AbandonedMatch", "LostMatch",
                                "MatchFinished"}));
  clubSlam.Courts[metagame::ClubSlamCourt::Clay] = {true, 2, 10};
  clubSlam.Info.club_slam_cycle_id = "cycle";
  analytics->ClubSlamLostMatch(metagame::ClubSlamCourt::Clay, match);
  const json::Value lost = ParametersOf("LostMatch");
  EXPECT_EQ(lost["TryAgainNumber"].Text(), "3");
  EXPECT_EQ(json::Parse(lost["ClubSlamInfo"].Text())["ClubSlamCycleId"].Text(), "cycle");
  EXPECT_EQ(TakeNames(),
            (Texts{"PlayerGameplayStats", "OpponentGameplayStats", "LostMatch", "MatchFinished"}));
}

TEST_F(FinishedMatchTest, ServesAreKeptUntilTheMatchIsOver) {
  const std::array<core::Vector2, 2> line{{{16, 4}, {-12, 8}}};
  analytics->CaptureServeFingerprint(
      {.PolylineHash = ServeStrokeInputAnalyticsDTO::HashPolyline(line), .ServeCount = 1});
  analytics->WonMatch(match);
  const json::Value serves = json::Parse(ParametersOf("MatchFinished")["serveInfo"].Text());
  ASSERT_EQ(serves["strokeInputs"].Size(), 1u);
  EXPECT_EQ(serves["strokeInputs"][0]["polylineHash"].Text(), "fca2ec6a34c0d43b");
  module->Events.clear();
  analytics->ResetMatchMemory();
  analytics->WonMatch(match);
  EXPECT_EQ(json::Parse(ParametersOf("MatchFinished")["serveInfo"].Text())["strokeInputs"].Size(), 0u);
}

// Rematches and matches between friends need no search.
TEST_F(PlayerEventsTest, OnlyMatchesThatWereSearchedForReportASearchTime) {
  const auto found = [&] {
    module->Events.clear();
    clock->now += 20;
    analytics->FoundMatch(1, 100, 2, false, 1);
    return ParametersOf("FoundMatchOnMatchmaking")["ElapsedTime"].Text();
  };
  EXPECT_EQ(found(), "0");
  analytics->PressedEnterTour(0, 1, 30);
  EXPECT_EQ(found(), "20000");
  analytics->EnteredMatchFromMatchmaking(1, "match", 100, false, 1, 1500, 100);
  EXPECT_EQ(ParametersOf("EnteredMatchFromMatchmaking")["ElapsedTime"].Text(), "20000");
  EXPECT_EQ(found(), "0");
  analytics->PressedEnterTour(0, 1, 30);
  analytics->PressedCancelMatchmaking(1);
  analytics->SetFriendMatchMemory(1, "match", "eu", "1", "ines");
  EXPECT_EQ(found(), "0");
}

// The player gets a bag's content only after the report.
TEST_F(PlayerEventsTest, ReportsOfOpenedBagsAddTheirContentToTheBalances) {
  const std::vector<metagame::BagItemPrize> cards{{racket, 2}};
  const OpenedBag bag{.TourId = "Tour2", .Coins = 60, .Cards = cards, .NewCards = {}};
  analytics->IncrementOpenedMatchBagCount(false);
  analytics->OpenBag(bag, "king", 0, 3600, false);
  const json::Value opened = ParametersOf("OpenBag"), change = ParametersOf("CardVar");
  EXPECT_EQ(opened["TotalBagsOpened"].Text(), "1");
  EXPECT_EQ(opened["PlayerSoftNew"].Text(), "360");
  EXPECT_EQ(opened["PlayerCardsNew"].Text(), Rackets(7));
  EXPECT_EQ(ParametersOf("SoftCurrencyVar")["BalanceAfter"].Text(), "360");
  EXPECT_EQ(change["Delta"].Text(), racket + ":2");
  EXPECT_EQ(change["PlayerCards"].Text(), Rackets(5));
  EXPECT_EQ(change["PlayerCardsAfter"].Text(), Rackets(7));
  // Coins are always reported, gems only if they change.
  EXPECT_EQ(TakeNames(), (Texts{"SoftCurrencyVar", "OpenBag", "CardVar"}));
}

TEST_F(PlayerEventsTest, BagReportsTellWhatThePlayerOwnsAfterwardsWhetherTheContentIsCreditedYetOrNot) {
  const metagame::MetagameBagPrize prize{
      .BaseSoftCurrency = 60, .HardCurrency = 3, .Items = {{racket, 2}}, .Boosters = {}};
  const auto report = [&](bool isCredited) {
    module->Events.clear();
    analytics->OpenPendingBag(prize, "ShopBag", isCredited);
    return Texts{ParametersOf("SoftCurrencyVar")["BalanceAfter"].Text(),
                 ParametersOf("HardCurrencyVar")["BalanceAfter"].Text(),
                 ParametersOf("CardVar")["PlayerCards"].Text(),
                 ParametersOf("CardVar")["PlayerCardsAfter"].Text()};
  };
  EXPECT_EQ(report(false), (Texts{"360", "10", Rackets(5), Rackets(7)}));
  EXPECT_EQ(report(true), (Texts{"300", "7", Rackets(3), Rackets(5)}));
}

TEST_F(PlayerEventsTest, AnUnknownCardStopsNoPurchase) {
  collection.Cards.push_back({.ItemId = "a card of tomorrow"});
  const logging::Capture log;
  analytics->BuyCard(racket, 20, "Shop", false, 1);
  EXPECT_EQ(ParametersOf("BuyItem")["PlayerHardOld"].Text(), "27");
  EXPECT_EQ(TakeNames(), Texts{"BuyItem"});
  EXPECT_TRUE(log.Contains("a card of tomorrow"));
}

TEST_F(PlayerEventsTest, AnOfferIsKnownByItsImpressionUntilItIsBought) {
  const auto pack = std::make_shared<metagame::PurchasePackData>();
  pack->BuyInfo.Sku = "gems.small";
  pack->Reward.HardCurrency = 80;
  pack->Reward.Items[racket] = 2;
  const metagame::Offer offer{.Id = "welcome", .Pack = pack};
  shop.PriceText = [](const std::string& sku) { return sku == "gems.small" ? "$4.999" : ""; };

  const std::string shown = analytics->ShownOffer(offer, "Home", catalog::ImpressionKind::POPUP);
  EXPECT_EQ(ParametersOf("OfferShow")["OfferContents"].Text(), "Hard:80|" + racket + ":2");
  const json::Value impression = ParametersOf("catalog.purchases.paidcontent.ContentImpression");
  EXPECT_EQ(impression["impression_id"].Text(), shown);
  EXPECT_EQ(impression["price"].Text(), "4.999");

  auto purchase =
      PurchaseAnalyticsDTO::FromOffer(offer, "$4.999", 60, "Home", catalog::ImpressionKind::POPUP);
  EXPECT_EQ(purchase.Price, 4.99);  // cut off after the cents
  EXPECT_EQ(GetNormalizedIAPPrice("$19.99"), 19.99);
  purchase.ImpressionId = shown;
  analytics->ContentPurchased(purchase);
  EXPECT_EQ(purchase.Metadata["ImpressionId"].Text(), shown);
  EXPECT_EQ(purchase.Metadata["OfferId"].Text(), "welcome");
}

TEST_F(PlayerEventsTest, PurchasesTellWhatWasSpecialAboutThem) {
  const auto bank = PurchaseAnalyticsDTO::FromPiggyBank(
      "bank", "$2.99",
      {.Level = 2, .PercentageFull = 80, .Rewards = {{"hard", "", 30}, {"string", "nylon", 4}}}, "Home");
  EXPECT_EQ(bank.CurrencyContent, (PurchaseAnalyticsDTO::Amounts{{"HardCurrency", 30}}));
  EXPECT_EQ(bank.ItemContent, (PurchaseAnalyticsDTO::Amounts{{"nylon", 4}}));
  EXPECT_EQ(bank.Metadata["PercentageFull"], json::Value(80));
  const auto trial =
      PurchaseAnalyticsDTO::FromSubscription("week", "$4.99", "Home", "Weekly", "Popup", true, true);
  EXPECT_EQ(trial.RevenueType, catalog::RevenueType::FREE);
  EXPECT_EQ(trial.Price, 4.99);
  EXPECT_EQ(json::Write(trial.Metadata), R"({"ClickType":"Weekly","Kind":"Popup","IsAutoShow":true})");
}

TEST_F(PlayerEventsTest, AScreenReportsItsGoodsOnceEachTimeThatItOpens) {
  ContentImpressionLog log;
  int32_t reports = 0;
  const auto show = [&] { return log.ImpressOnce("gems", [&] { return std::to_string(++reports); }); };
  for (const char* impression : {"1", "2"}) {
    EXPECT_TRUE(log.BeginPresentation());
    EXPECT_FALSE(log.BeginPresentation());
    EXPECT_EQ(log.ImpressionIdFor("gems"), "");
    EXPECT_EQ(show(), impression);
    EXPECT_EQ(show(), impression);
    log.EndPresentation();
    EXPECT_EQ(log.ImpressionIdFor("gems"), impression);  // for purchases right after the screen has closed
  }
}

TEST_F(PlayerEventsTest, QuestsAreShownByTheirKinds) {
  using enum metagame::QuestType;
  season.ActiveQuests = {
      {.Id = "a", .Type = Daily}, {.Id = "b", .Type = Lifetime}, {.Id = "c", .Type = Daily}};
  season.SeasonalQuests = {{.Id = "d", .Type = Seasonal}};
  analytics->ShowQuests();
  const std::string daily = ParametersOf("DailyQuestsShow")["QuestStatus"].Text();
  EXPECT_EQ(std::ranges::count(daily, '|'), 1);
  EXPECT_EQ(TakeNames(), (Texts{"DailyQuestsShow", "OnboardingQuestsShow", "SeasonalQuestsShow"}));
}

TEST_F(PlayerEventsTest, AMinigameThatIsNeitherFreeNorPaidForCantBegin) {
  EXPECT_THROW(analytics->StartMinigameMatch({.MinigameType = "super_bullseye"}), core::Argument);
  analytics->StartMinigameMatch({.MinigameType = "super_bullseye", .EntryType = "Free"});
  EXPECT_EQ(module->Events.size(), 1u);
}

TEST_F(PlayerEventsTest, TheBullseyeCountsContinuesByThemselves) {
  analytics->BullseyeChallengeCancelled({.Regular = {40, 9}, .Continues = {{55, 3, 10}, {70, 3, 20}}});
  const json::Value match = ParametersOf("catalog.games.courtfall.minigames.BullseyeChallengeFinished");
  EXPECT_EQ(match["premium_score"].Text(), "30");
  EXPECT_EQ(match["total_rounds"].Text(), "5");
  EXPECT_EQ(match["hard_currency_retry_cost"].Text(), "30");
}

TEST_F(PlayerEventsTest, AdvertisersHearWhoUnlocksTheFourthTourInTheFirstFiveDays) {
  constexpr int64_t day = 86400;
  analytics->SetSingular(core::Make<platform::PlatformSingular>(std::make_shared<platform::Identification>(),
                                                                std::make_shared<platform::RecordingLogger>(),
                                                                nullptr, module));
  player.InstalledAt = 100 * day;
  const auto after = [&](int64_t seconds) {
    clock->now = player.InstalledAt + seconds;
    module->Events.clear();
    analytics->TourUnlocked(4, 0, 0);
    return std::ranges::count(module->Events, R"(singular:Event {"name":"Tour4_DSI5"})");
  };
  EXPECT_EQ(after(5 * day), 1);
  EXPECT_EQ(after(5 * day + 1), 0);
}

TEST(SingularMilestoneTrackerTest, EachMilestoneIsToldOnce) {
  Texts sent;
  std::vector<int32_t> champions;
  SingularMilestoneTracker milestones([&](std::string_view event) { sent.emplace_back(event); },
                                      [&] { return champions; }, 0);
  const auto after = [&](int32_t matches) {
    milestones.EvaluateMatchMilestones(matches);
    return std::exchange(sent, {});
  };
  EXPECT_EQ(after(1), Texts{"first_match_played"});
  EXPECT_EQ(after(24), Texts{});
  EXPECT_EQ(after(500), (Texts{"matches_played_25", "matches_played_100", "matches_played_400"}));
  champions = {450, 410, 400};
  EXPECT_EQ(after(501), (Texts{"char_trophies_200_x1", "char_trophies_200_x3", "char_trophies_400_x1",
                               "char_trophies_400_x3"}));
  EXPECT_EQ(after(502), Texts{});
}

}  // namespace
}  // namespace analytics
