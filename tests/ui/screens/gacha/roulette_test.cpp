#include "ui/screens/gacha/roulette.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/online_player.h"
#include "ui/art/icons.h"
#include "ui/screens/gacha/academy.h"
#include "ui/screens/gacha/pull_rules.h"
#include "ui/screens/sample_services.h"

namespace ui {

using metagame::GachaPrize;
using metagame::GachaPrizeFallbackType;
using metagame::GachaPrizeType;

TEST(AcademyShardBarStepsTest, PullsFillTheBarAndBeginAnew) {
  using enum AcademyShardBarSteps::Kind;
  const auto next = [](int32_t max) { return std::min(max + 5, 20); };
  using Steps = std::vector<AcademyShardBarSteps::Step>;
  EXPECT_EQ(AcademyShardBarSteps::Replay(10, 1, 10, next), (Steps{{Reward, 10, 0, 1, 15}}));
  EXPECT_EQ(
      AcademyShardBarSteps::Replay(0, 25, 10, next),
      (Steps{{Fill, 0, 10, 10, 10}, {Reward, 10, 0, 0, 15}, {Fill, 0, 15, 15, 15}, {Reward, 15, 0, 0, 20}}));
  EXPECT_EQ(AcademyShardBarSteps::Replay(8, 5, 10, next),
            (Steps{{Fill, 8, 10, 2, 10}, {Reward, 10, 0, 0, 15}, {Fill, 0, 3, 3, 15}}));
}

class PlanDrawTest : public core::EngineTest {
 protected:
  PlanDrawTest() {
    metagame::GachaTourConfiguration tour;
    tour.Levels.push_back({.Jackpot = {.PrizeCode = "jackpot", .PrizeType = GachaPrizeType::Skin}});
    tour.Prizes = {{.PrizeCode = "coins", .Tier = 1, .PrizeType = GachaPrizeType::SoftCurrency, .Amount = 5},
                   {.PrizeCode = "gems", .Tier = 3, .PrizeType = GachaPrizeType::HardCurrency, .Amount = 5},
                   {.PrizeCode = "card",
                    .Tier = 2,
                    .PrizeType = GachaPrizeType::Item,
                    .PrizeID = std::string(GachaPrizeCardView::OpenId),
                    .Amount = 5}};
    tour.Fallbacks[GachaPrizeFallbackType::Tier1Skin] = {.PrizeType = GachaPrizeType::SoftCurrency,
                                                         .Amount = 90};
    academy.GachaInstanceInformation.Tours["Tour1"] = tour;
    academy.PlayerGachaInformation.Tour = "Tour1";
  }
  metagame::DrawGachaPrizesResult Identify(std::initializer_list<std::array<const char*, 3>> drawn) {
    metagame::GachaNewDrawResponseDTO response;
    for (const auto& [code, id, fallback] : drawn) {
      metagame::GachaNewPrizeResponseDTO& prize = response.Draws.emplace_back().MainPrize;
      prize.PrizeCode = code;
      prize.PrizeId = id;
      prize.FallbackType = fallback;
    }
    return IdentifyPrizes(academy, 5, response, tokens);
  }
  metagame::GachaInstance academy;
  metagame::PlayerTokensCache tokens;
};

TEST_F(PlanDrawTest, TheBestPrizeSpins) {
  const auto drawn = Identify({{"coins", "", ""}, {"card", "falcon", ""}, {"unknown", "", ""}});
  EXPECT_EQ(drawn.GachaPrizes.size(), 2);
  EXPECT_EQ(drawn.DrawsCharged, 3);
  const RouletteDraw card = PlanDraw(drawn.GachaPrizes);
  EXPECT_EQ(card.Best.PrizeID, "falcon");
  EXPECT_TRUE(card.StopsOnPromotion(1) && !card.StopsOnPromotion(2));
  EXPECT_EQ(card.LastRow(), 2);

  const RouletteDraw jackpot = PlanDraw(Identify({{"gems", "", ""}, {"jackpot", "", ""}}).GachaPrizes);
  EXPECT_TRUE(jackpot.Best.IsJackpot && jackpot.StopsOnPromotion(3));
  // Players who already have the jackpot get coins instead, as an ordinary prize.
  const RouletteDraw again = PlanDraw(Identify({{"jackpot", "", "Tier1Skin"}}).GachaPrizes);
  EXPECT_FALSE(again.Best.IsJackpot);
  EXPECT_EQ(again.Best.Amount, 90);

  EXPECT_EQ(Identify({}).DrawsCharged, 5);
}

TEST(GachaRouletteRowPrizeCustomizerTest, ANearMissNeedsAnotherPrize) {
  const GachaPrize a{.PrizeCode = "a"}, b{.PrizeCode = "b"}, c{.PrizeCode = "c"};
  GachaRouletteRowPrizeCustomizer none({{}, 0, 0}), one({{a}, 0, 0}), three({{a, b, c}, 0, 100});
  one.SetPrize(a);
  EXPECT_FALSE(none.NearMiss(true) || none.Random());
  EXPECT_FALSE(one.NearMiss(true) || one.NearMiss(false));
  EXPECT_EQ(one.Featured()->PrizeCode, "a");
  three.SetPrize(a);
  std::string last;
  for (int i = 0; i < 50; ++i) {
    const auto miss = three.NearMiss(i % 2);
    ASSERT_TRUE(miss && miss->PrizeCode != "a" && miss->PrizeCode != last);
    last = miss->PrizeCode;
    EXPECT_NE(three.Random().has_value(), three.Random().has_value());  // every other card is an arrow
  }
}

struct RouletteTest : metagame::OnlineTest {
  RouletteTest() { art::ProvideIcons(); }
  const std::shared_ptr<ClientServices> services = SampleServices();
};

TEST_F(RouletteTest, RowsOpenUpToThePrize) {
  Wait(RefreshAcademy(services.get()));
  const GachaPrize rare =
      *services->Caches->EventsCache->GachaCache()->GachaInstance()->CurrentTourConfig().FindPrize("rare5");
  GachaRouletteView& view = GachaRouletteView::Create();
  const auto animations =
      core::Make<GachaRouletteAnimationController>(services.get(), view, core::CancelToken());
  const core::Task<> playing = animations->PlayAsync({.Best = rare}, 2);
  double now = 0;
  const auto goTo = [&](double time) {
    for (; now < time; now += 0.02) core::Frame::Step(0.02);
  };
  const auto restsInTheMiddle = [&](int32_t row) {
    return std::abs(view.Row(row).FeaturedCard()->GetTransform().Position().x -
                    view.GetTransform().Position().x) < 2;
  };
  goTo(1.9);
  EXPECT_FALSE(view.Row(2).IsOpen());
  goTo(2.2);
  EXPECT_TRUE(view.Row(2).IsOpen() && restsInTheMiddle(1));
  EXPECT_FALSE(view.Row(1).FeaturedCard()->PresentedPrize());  // shows an arrow instead of a prize
  goTo(3.7);
  EXPECT_TRUE(restsInTheMiddle(2));
  EXPECT_EQ(view.Row(2).FeaturedCard()->PresentedPrize()->PrizeCode, "rare5");
  EXPECT_FALSE(view.IsRevealing());
  goTo(4.4);
  EXPECT_TRUE(view.IsRevealing());
  goTo(7);
  EXPECT_TRUE(playing.IsEnded());
  EXPECT_FALSE(view.Row(3).IsOpen());

  // The tutorial shows a complete row, in which the card turns into an arrow and stays one.
  const core::Task<> closing = animations->ResetRouletteAsync();
  goTo(8);
  GachaPrizeCardView& stopped = *view.Row(1).FeaturedCard();
  const core::Task<> fixing = animations->TutorialPromotionAsync();
  GachaPrizeCardView& fixed = *view.Row(1).FeaturedCard();
  const auto width = [](const GachaPrizeCardView& card) { return card.GetTransform().LocalScale().x; };
  EXPECT_FALSE(fixed.PresentedPrize());
  EXPECT_EQ(width(fixed), 0);
  goTo(10);
  EXPECT_TRUE(fixing.IsEnded());
  EXPECT_EQ(width(stopped), 0);
  EXPECT_EQ(width(fixed), 1);
  EXPECT_FALSE(view.Row(2).IsOpen());
  view.Destroy();
}

}  // namespace ui
