/*
 * Checks what cards, inventory cells, attribute rows and wildcard offers show for given data. The
 * fixture provides the icons, sets English because the expected texts are English, and makes one
 * canvas on which the tests create their views. Several tests fill a view through Setup and read
 * back the caption at its foot; animated ones advance frames by hand first, and clicks go through
 * the driver by object name. One view is often set up several times in a row, so state left over
 * from an earlier setup would show up as a wrong result.
 */
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "metagame/model/items/item_config.h"
#include "ui/art/icons.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_card_view.h"
#include "ui/cards/item_list_view.h"
#include "ui/cards/wildcards.h"
#include "ui/kit/localization/localization.h"

namespace ui {
namespace {

using enum ItemCardKind;

struct CardsTest : core::EngineTest {
  CardsTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  // The language is static state and would otherwise carry over into later tests.
  ~CardsTest() override { Localization::Reset(); }

  // A hidden progress bar counts as an empty foot, so a table row can expect "" for a card that
  // shows none.
  static std::string FootOf(const CardView& card) {
    return card.Progress().GetObject().IsActiveSelf() ? theme::CaptionOf(card.Progress()).GetText() : "";
  }
  ItemCardInfo Card(int32_t level, int32_t copies) const {
    return {.Name = LocalizedString("Falcon"), .Level = level, .CopiesOwned = copies, .CopiesForUpgrade = 4};
  }
  Canvas& canvas = Canvas::Create("cards");
  Driver t;
};

TEST_F(CardsTest, TheFootSaysWhatMattersMost) {
  ItemCardInfo starter = Card(1, 0), maxed = Card(9, 5), reaches = Card(5, 1), exceeds = Card(6, 1);
  // At the maximum level, level 1 without copies reads "Starter", while level 9 with five spare
  // copies reads "+5/MAX".
  starter.IsMaxLevel = maxed.IsMaxLevel = true;
  // With a cap of 5, level 5 has just reached it and level 6 exceeds it. On DeckHome only the
  // second is locked, unless the cap is strict; then reaching it is enough.
  reaches.LevelCapByCharacter = exceeds.LevelCapByCharacter = 5;
  // Copied only now so that both carry the cap: strict is level 5 of 5, champion level 6 of 5.
  ItemCardInfo strict = reaches, champion = exceeds, string = Card(1, 7), summary = Card(1, 0);
  strict.UseStrictLevelCap = string.IsString = true;
  // A unique card above its cap still shows its copies, 1/4, instead of the lock.
  champion.Rarity = metagame::ItemRarity::UNIQUE;
  summary.CopiesEarned = 1234;
  const struct {
    ItemCardKind kind;
    ItemCardInfo card;
    std::string foot;
  } cases[] = {
      {DeckInternal, Card(2, 3), "3/4"},
      {DeckInternal, starter, "Starter"},
      {DeckInternal, maxed, "+5/MAX"},
      {DeckInternal, string, "Falcon"},
      {DeckHome, reaches, "1/4"},
      {DeckHome, exceeds, "<sprite name=\"lock\"> Level 5"},
      {DeckHome, strict, "<sprite name=\"lock\"> Level 5"},
      {DeckHome, champion, "1/4"},
      {DeckPopup, exceeds, "1/4"},
      {Summary, summary, "x1,234"},
      {MatchLog, Card(3, 0), "Lv 3"},
      {EarlyAccessLockedChampion, Card(3, 0), "<sprite name=\"clock\"> 0s"},  // early access has ended
  };
  ItemCardView& card = ItemCardView::Create(canvas);
  for (const auto& [kind, info, foot] : cases) {
    card.Setup(kind, info);
    EXPECT_EQ(FootOf(card), foot);
  }
  // The lock outranks the gem upgrade visual, which must leave the foot as it was.
  card.Setup(DeckHome, exceeds);
  card.SetupGemUpgradeVisual(true);
  EXPECT_EQ(FootOf(card), "<sprite name=\"lock\"> Level 5");
}

TEST_F(CardsTest, CopiesAreCountedAndSpent) {
  ItemCardView& card = ItemCardView::Create(canvas);
  ItemCardInfo info = Card(2, 2);
  info.CopiesEarned = 3;
  card.Setup(BagOpening, info);
  // The 2 owned copies are fewer than the 4 needed. The card becomes ready only once the 3 earned
  // ones have been counted in, 2 + 3 = 5, which the two seconds of frames below leave time for.
  EXPECT_FALSE(card.IsReadyToUpgrade());
  core::Frame::Step(1.0 / 30, 60);
  EXPECT_EQ(FootOf(card), "5/4");
  EXPECT_TRUE(card.IsReadyToUpgrade());

  info = Card(2, 5);
  // The upgrade spends 4 of the 5 copies, and the 1 left counts toward the 10 of the next level,
  // hence "1/10". Half a second in, the bar is not yet full; skipping goes straight to the final
  // numbers.
  info.NextItemQuantityToUpgrade = 10;
  card.Setup(Upgrade, info);
  core::Frame::Step(1.0 / 30, 15);
  EXPECT_LT(card.Progress().FillAmount(), 1);
  card.AnimationUpgradeSkip();
  EXPECT_EQ(FootOf(card), "1/10");
}

// Lists copy one card and then fill the copies repeatedly.
TEST_F(CardsTest, ACopyIsACardOfItsOwn) {
  ItemCardView& card = ItemCardView::Create(canvas);
  card.Setup(DeckInternal, Card(2, 3));
  ItemCardView& copy = *core::Instantiate(card.GetObject(), &canvas.GetTransform()).Get<ItemCardView>();
  // Ending the original, with a frame for it to take effect, shows whether the copy still leans on
  // parts of it. It also leaves a single ItemCardView for the click by name.
  card.GetObject().Destroy();
  core::Frame::Step(1.0 / 30);
  int clicks = 0;
  copy.Setup(DeckInternal, Card(2, 1));
  copy.SetupClickCallback([&] { ++clicks; });
  EXPECT_EQ(FootOf(copy), "1/4");
  t.Click("ItemCardView");
  EXPECT_EQ(clicks, 1);
}

TEST_F(CardsTest, CardsOfAnInventorySayWhatWasTouched) {
  ItemViewCell& cell = ItemViewCell::Create(canvas);
  std::string touched;
  const core::Connection item =
      cell.ItemClicked.Add([&](const std::string& id, ItemViewCell&) { touched += "item " + id + " "; });
  const core::Connection info = cell.InfoClicked.Add([&](const std::string& id) { touched += id + " "; });
  ItemCardInfo equipped = Card(2, 3);
  equipped.IsEquipped = true;
  cell.SetupUnlocked("a", equipped, /*isDeck=*/true);
  t.Click("ItemCardView");
  cell.ShowUpgradeButton(1200, /*hasEnoughSoftCurrency=*/false);
  cell.UnfoldButtons();
  // Gives the buttons time to unfold before one of them is clicked.
  t.Step(0.3f);
  EXPECT_TRUE(cell.IsExpanded());
  t.Click("Upgrade");
  // Filling the cell with another item also folds its buttons again.
  cell.SetupUnlocked("b", equipped, /*isDeck=*/false);
  EXPECT_FALSE(cell.IsExpanded());
  t.Click("ItemCardView");
  // A click on a card in the deck raises ItemClicked and adds "item a ". Upgrade without enough
  // currency, and a card outside the deck, raise InfoClicked instead and add just "a " and "b ".
  EXPECT_EQ(touched, "item a a b ");
  cell.SetupInventoryLocked("c", Card(1, 0));
  EXPECT_FALSE(t.Get<Button>("ItemCardView").IsInteractable());
}

TEST_F(CardsTest, ConsumablesSayHowManyAreLeft) {
  // An item that is not used up shows the infinity sign with a quantity of 1, but X0 with none.
  // The kind sets the form: Booster prints a negative number as it is, Summary puts a plus before
  // it, and MatchLog leaves the foot empty.
  const struct {
    ConsumableCardKind kind;
    ConsumableCardInfo card;
    const char* foot;
  } cases[] = {
      {ConsumableCardKind::DeckInternal, {.Quantity = 12}, "X12"},
      {ConsumableCardKind::DeckInternal, {.Quantity = 3, .QuantityCap = 10}, "X3/10"},
      {ConsumableCardKind::DeckInternal,
       {.Quantity = 1, .IsConsumable = false},
       "<sprite name=\"infinity\">"},
      {ConsumableCardKind::DeckInternal, {.Quantity = 0, .IsConsumable = false}, "X0"},
      {ConsumableCardKind::Booster, {.Quantity = -5}, "-5"},
      {ConsumableCardKind::Summary, {.Quantity = 3}, "+3"},
      {ConsumableCardKind::MatchLog, {.Quantity = 3}, ""},
  };
  ConsumableCardView& card = ConsumableCardView::Create(canvas);
  for (const auto& [kind, info, foot] : cases) {
    card.Setup(kind, info);
    EXPECT_EQ(FootOf(card), foot);
  }
}

TEST_F(CardsTest, AttributesShowWhatAnUpgradeOrACapMakesOfThem) {
  const ItemAttributeData attribute(nullptr, AttributeIdentifierType::SERVE, 20, 100, true);
  auto& row = UpgradeableAttributeView::Create(canvas, UpgradeableAttributeView::Ground::Light);
  row.SetupAttribute(attribute, {.Current = {"20", 0.2f}, .Comparison = AttributeNumber{"5", 0.25f}});
  EXPECT_EQ(std::tuple(row.Progress(), row.Improvement(), row.ImprovementText()),
            std::tuple(0.2f, 0.25f, "5"));
  // When the comparison is lower, the two parts of the bar swap: progress drops to the new 0.15
  // and the improvement part ends at the old 0.2.
  row.SetupAttribute(attribute, {.Current = {"20", 0.2f}, .Comparison = AttributeNumber{"-5", 0.15f}});
  EXPECT_EQ(std::tuple(row.Progress(), row.Improvement()), std::tuple(0.15f, 0.2f));
  row.SetupAttribute(attribute, {.Current = {"20", 0.2f}, .Max = AttributeNumber{"80", 0.8f}});
  row.SetMaxStatsVisible(true);
  EXPECT_EQ(std::tuple(row.ValueText(), row.Improvement()), std::tuple("80", 0.8f));
  // Without a comparison, hiding the maximum brings the improvement back to the current share,
  // 0.2, so no extra part remains.
  row.SetMaxStatsVisible(false);
  EXPECT_EQ(std::tuple(row.ValueText(), row.Improvement()), std::tuple("20", 0.2f));
}

TEST_F(CardsTest, WildcardsAreOfferedForWhatIsMissing) {
  metagame::ItemConfig item;
  item.MetagameInfo.Upgrades = {{4, 10}, {8, 20}};
  const auto cost = [](int32_t copies) { return copies * 10; };
  using Data = UpgradeCurrencyViewData;
  // Level 1 uses the second upgrade: 8 copies less the 5 owned leaves 3 missing, so 3 wildcards or
  // cost(3) = 30 gems. Both are offered although 2 wildcards and 7 gems do not cover them. Holding
  // 2 wildcards against the last argument of 2 counts as full.
  const Data lacking = Data::Create(item, {.Level = 1, .CopiesOwned = 5, .Gems = 7, .Wildcards = 2}, cost, 2);
  EXPECT_TRUE(lacking.WildCardInfo.AvailableToBuy && lacking.GemsInfo.AvailableToBuy);
  EXPECT_EQ(std::pair(lacking.WildCardInfo.MissingCost, lacking.GemsInfo.MissingCost), std::pair(3, 30));
  EXPECT_TRUE(lacking.IsWildcardInventoryFull());
  // Level 2 lies past both upgrades, so nothing is offered, and the inventory is not reported full
  // although 2 wildcards are held against 0.
  const Data maxed = Data::Create(item, {.Level = 2, .Wildcards = 2}, cost, 0);
  EXPECT_FALSE(maxed.IsVisible || maxed.WildCardInfo.AvailableToBuy || maxed.GemsInfo.AvailableToBuy ||
               maxed.IsWildcardInventoryFull());

  using enum WildcardCtaKind;
  EXPECT_EQ(DecideWildcardCta(WildShardBoosterId, 0, 3, true), Shards);
  EXPECT_EQ(DecideWildcardCta("other", 1, 1, true), UpgradeListing);
  // For string wildcards only the second argument differs here: 1 leads to the exchange, 0 to a
  // plain acknowledgement.
  EXPECT_EQ(DecideWildcardCta(StringWildcardBoosterId, 1, 0, true), StringExchange);
  EXPECT_EQ(DecideWildcardCta(StringWildcardBoosterId, 0, 0, true), Acknowledge);
}

}  // namespace
}  // namespace ui
