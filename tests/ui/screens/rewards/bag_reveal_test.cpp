#include "ui/screens/rewards/bag_reveal.h"

#include "engine/core/engine_test.h"
#include "engine/core/random.h"

namespace ui {
namespace {

using State = BagReveal::State;

// Keeps track of the card on display, and records what a player would see.
struct Scene final : IBagScene {
  std::vector<std::string> shown;
  std::vector<std::string> summary, offered, rerolled;
  BagSection section = BagSection::Falling;
  size_t remaining = 0;
  int32_t rerollsLeft = 0;
  bool hasCard = false, isAnimating = false, isCeremony = false, isClosed = false;
  bool hasBag = true;
  int capStages = 0;

  void Play(BagSection now) override { section = now; }
  void SetRemainingCards(size_t amount) override { remaining = amount; }
  void SpawnCard(const BagItemPrizeData& prize, bool force) override {
    EXPECT_FALSE(isCeremony && isAnimating) << "nobody cuts a ceremony short";
    shown.push_back(prize.ItemID + "*" + std::to_string(prize.Quantity));
    hasCard = true;
    isCeremony = prize.IsUnlockReveal();
    isAnimating = isCeremony || !force;
    capStages = prize.Cap ? 2 : 0;
  }
  void ForceShowCard() override { isAnimating = false; }
  bool TryAdvanceCapReveal() override { return hasCard && capStages-- > 0; }
  void DismissCard() override { hasCard = isCeremony = false; }
  bool IsAnimating() const override { return isAnimating; }
  bool IsNewCard() const override { return isCeremony; }
  bool HasBag() const override { return hasBag; }
  bool NoCardShowing() const override { return !hasCard; }
  void ShowPrizeReroll(std::span<const BagItemPrizeData> cards, int32_t left) override {
    offered = Ids(cards);
    rerollsLeft = left;
  }
  void RerollCard(const std::string& itemId, int32_t left) override {
    rerolled.push_back(itemId);
    rerollsLeft = left;
  }
  void RestoreRerollCard(int32_t left) override { rerollsLeft = left; }
  void HidePrizeReroll() override { offered.clear(); }
  void ShowPrizeSummary(std::span<const BagItemPrizeData> cards) override { summary = Ids(cards); }
  void CloseSummary() override { isClosed = true; }

  static std::vector<std::string> Ids(std::span<const BagItemPrizeData> cards) {
    std::vector<std::string> ids;
    for (const BagItemPrizeData& card : cards)
      ids.push_back(card.ItemID + "*" + std::to_string(card.Quantity));
    return ids;
  }
};

BagItemPrizeData Card(std::string id, int32_t quantity = 1, bool isNew = false) {
  return {.ItemID = std::move(id), .Quantity = quantity, .IsNewCard = isNew};
}

using Strings = std::vector<std::string>;

struct BagRevealTest : core::EngineTest {
  Scene scene;
  BagReveal reveal{scene};

  // Taps like a patient player, who waits until everything has come to rest.
  void TapThrough() {
    for (int taps = 0; !scene.isClosed && scene.offered.empty(); ++taps) {
      ASSERT_LT(taps, 100) << "the bag never ends";
      reveal.NextReward();
      reveal.OnPrizeShown();
      scene.isAnimating = false;
      reveal.CheckStateChange();
    }
  }
};

BagItemPrizeData Title() {
  return {
      .PrizeType = PrizeTypeEnum::Title, .ItemID = "title", .Quantity = 1, .TitleInfo = match::PlayerTitle()};
}
BagItemPrizeData FullWildcard() {
  return {.PrizeType = PrizeTypeEnum::Booster,
          .ItemID = "wildcard",
          .Quantity = 5,
          .Cap = {{.GrantedAmount = 5, .ConvertedGoldAmount = 60}}};
}

TEST_F(BagRevealTest, AfterANewCardATapGoesBackToTheBagIfThereIsOne) {
  for (const bool hasBag : {true, false}) {
    Scene stage;
    stage.hasBag = hasBag;
    BagReveal opening(stage);
    opening.ShowPrize({.Cards = {Card("a", 1, true), Card("b"), Card("c")}});
    opening.NextReward();
    stage.isAnimating = false;
    opening.NextReward();
    opening.OnPrizeShown();
    EXPECT_EQ(stage.shown.size(), hasBag ? 1 : 2);
  }
}

struct Order {
  const char* name;
  BagPrizes prizes;
  Strings shown, summary;
};

struct BagOrderTest : BagRevealTest, ::testing::WithParamInterface<int> {};

const std::vector<Order>& Orders() {
  static const std::vector<BagItemPrizeData> cards{Title(), Card("a", 3), FullWildcard(), Card("b", 2, true)};
  static const std::vector<Order> orders{
      {"coins and gems come first, but for titles; coins add up in the summary",
       {.SoftCurrency = 200, .HardCurrency = 3, .Cards = cards},
       {"title*1", "softCurrency*200", "hardCurrency*3", "a*3", "wildcard*5", "b*2"},
       {"title*1", "softCurrency*260", "hardCurrency*3", "a*3", "b*2"}},
      {"a bag that shows its draws begins with new cards",
       {.SoftCurrency = 30,
        .HardCurrency = 3,
        .Cards = {Card("a", 3), Card("b", 2, true)},
        .SeparateSoftCurrencyDraws = {10, 20},
        .SkinFallbackDraws = {{"skin", 500}}},
       {"b*2", "a*3", "softCurrency*10", "softCurrency*20", "hardCurrency*3", "softCurrency*500"},
       {"b*2", "a*3", "softCurrency*10", "softCurrency*20", "hardCurrency*3", "softCurrency*500"}},
      {"only what is new is shown alone",
       {.SoftCurrency = 30, .Cards = cards, .SkipCardReveal = true},
       {"title*1", "b*2"},
       {"title*1", "softCurrency*90", "a*3", "b*2"}},
      {"nothing new: the summary at once",
       {.HardCurrency = 2, .Cards = {Card("a")}, .SkipCardReveal = true},
       {},
       {"hardCurrency*2", "a*1"}},
      {"an empty bag ends, too", {}, {}, {}},
  };
  return orders;
}

TEST_P(BagOrderTest, EachPrizeShowsOnceAndInItsPlace) {
  const Order& order = Orders()[size_t(GetParam())];
  SCOPED_TRACE(order.name);
  reveal.NextReward();  // has no effect before there are prizes
  reveal.ShowPrize(order.prizes);
  EXPECT_EQ(scene.remaining, order.shown.size());
  TapThrough();
  EXPECT_EQ(scene.shown, order.shown);
  EXPECT_EQ(scene.summary, order.summary);
  EXPECT_EQ(scene.remaining, 0u);
}
INSTANTIATE_TEST_SUITE_P(All, BagOrderTest, ::testing::Range(0, 5));

// Whenever the player taps, and whatever the film is showing, everything must appear.
TEST_F(BagRevealTest, AnyOrderOfTapsLeadsToTheEnd) {
  const BagPrizes prizes{
      .SoftCurrency = 20,
      .Cards = {Title(), Card("a"), FullWildcard(), Card("b", 1, true), Card("c", 1, true)}};
  const Strings all{"title*1", "softCurrency*20", "a*1", "wildcard*5", "b*1", "c*1"};
  for (uint64_t seed = 1; seed <= 300; ++seed) {
    SCOPED_TRACE(seed);
    core::SeededRandom random(seed);
    Scene seen;
    BagReveal opening(seen);
    opening.ShowPrize(prizes);
    int steps = 0;
    while (!seen.isClosed && ++steps < 1000) switch (random.Next() % 5) {
        case 0: opening.CheckStateChange(); break;
        case 1: opening.OnPrizeShown(); break;
        case 2: seen.isAnimating = false; break;
        default: opening.NextReward(); break;
      }
    EXPECT_TRUE(seen.isClosed);
    EXPECT_EQ(seen.shown, all);
    if (HasFailure()) return;
  }
}

TEST_F(BagRevealTest, ATapDuringTheFlightRevealsTheCardAndTheNextOneDismissesIt) {
  reveal.ShowPrize({.Cards = {Card("a"), Card("b")}});
  reveal.NextReward();
  EXPECT_EQ(scene.section, BagSection::Open);
  reveal.OnPrizeShown();
  EXPECT_TRUE(scene.isAnimating);
  reveal.NextReward();
  EXPECT_FALSE(scene.isAnimating);
  EXPECT_EQ(scene.section, BagSection::OpenIdle);
  EXPECT_EQ(scene.shown, Strings{"a*1"});
  reveal.NextReward();
  EXPECT_EQ(scene.section, BagSection::MoreCards);
  reveal.NextReward();  // while the card is still coming out of the bag
  EXPECT_EQ(scene.shown, (Strings{"a*1", "b*1"}));
  EXPECT_EQ(scene.section, BagSection::EmptyIdle);
}

TEST_F(BagRevealTest, CardsAreDrawnAnewAsOftenAsTheBagAllows) {
  reveal.SetupRerollsLeft(2);
  reveal.ShowPrize({.SoftCurrency = 20, .Cards = {Card("a"), Card("b")}});
  TapThrough();
  EXPECT_EQ(scene.offered, (Strings{"a*1", "b*1"}));

  reveal.RerollItem("a");
  reveal.RerollItem("b");  // ignored: only one card can be swapped at a time
  reveal.RerollCompleted();
  reveal.NextReward();
  EXPECT_EQ(scene.rerolled, Strings{"a"});
  reveal.OnRerollRefused();
  EXPECT_EQ(scene.rerollsLeft, 2) << "it is given back";

  reveal.RerollItem("b");
  reveal.UpdateRerolledCard(Card("c", 4));
  EXPECT_FALSE(scene.offered.empty()) << "it still burns";
  reveal.OnCardBurnt();
  reveal.OnPrizeShown();
  EXPECT_EQ(scene.shown.back(), "c*4");
  TapThrough();
  EXPECT_EQ(scene.offered, (Strings{"a*1", "c*4"}));

  reveal.RerollItem("a");
  reveal.OnCardBurnt();
  reveal.UpdateRerolledCard(Card("d", 1, true));
  EXPECT_EQ(scene.shown.back(), "d*1") << "new ones don't wait for the bag";
  TapThrough();  // no swaps are left
  EXPECT_EQ(scene.summary, (Strings{"softCurrency*20", "d*1", "c*4"}));
}

}  // namespace
}  // namespace ui
