#include "ui/screens/lineup/profile_deck_view.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/deck_orders.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/lineup/string_filter.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using metagame::ItemType;

struct LineupPartsTest : core::EngineTest {
  LineupPartsTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~LineupPartsTest() override { Localization::Reset(); }

  Driver t;
  Canvas& canvas = Canvas::Create("Parts");
};

TEST_F(LineupPartsTest, TheStringHasACardOrSharesItsPlaceWithATile) {
  const auto services = SampleServices();
  auto& view = ProfileDeckView::Create(canvas);
  std::vector<std::string> clicked;
  const core::Connection cards =
      view.CardClicked.Add([&](ItemType type) { clicked.emplace_back(core::Name(type)); });
  const core::Connection tile = view.InventoryClicked.Add([&] { clicked.push_back("wildcards"); });

  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  view.Setup(services, deck, ItemCardKind::DeckHome);
  t.Click("STRING");
  view.SetupBoosterConfig(false, /*useInventoryTile=*/true);
  view.SetDeckOrder(metagame::DeckNewOrder);
  view.Setup(services, deck, ItemCardKind::DeckHome);
  view.SetupInventoryTile(0);
  EXPECT_FALSE(t.Shown("Booster/CardBadge"));
  view.SetupInventoryTile(2);
  EXPECT_TRUE(t.Shown("Booster/CardBadge"));
  for (const char* place : {"STRING", "Booster", "WRISTBAND"}) t.Click(place);
  EXPECT_EQ(clicked, (std::vector<std::string>{"STRING", "STRING", "wildcards", "WRISTBAND"}));
  // The string is in the second row, on the left.
  EXPECT_LT(theme::RectOf(view.GetItemCardByType(ItemType::CHARACTER)).WorldRect().y -
                view.GetCardTransform(ItemType::STRING).WorldRect().YMax(),
            30);
  EXPECT_FLOAT_EQ(theme::RectOf(view.GetItemCardByType(ItemType::CHARACTER)).WorldRect().x,
                  view.GetCardTransform(ItemType::STRING).WorldRect().x);
}

TEST_F(LineupPartsTest, StringsAreFilteredByAllThatWasChosen) {
  using Filter = MatchmakingStringFilter;
  using enum MatchmakingStringFilterType;
  auto& bar = MatchmakingStringFilterBar::Create(canvas);
  std::vector<MatchmakingStringFilterType> chosen;
  const core::Connection listening = bar.FilterChanged.Add([&](const auto& filters) { chosen = filters; });
  for (const char* button : {"Critical", "LongCatch", "Critical", "QuickCatch"}) t.Click(button);
  EXPECT_EQ(chosen, (std::vector{LongCatch, QuickCatch}));
  const Filter::BuffTypes both{AttributeIdentifierType::LONG_CATCH, AttributeIdentifierType::QUICK_CATCH};
  EXPECT_TRUE(Filter::Matches(both, chosen));
  EXPECT_FALSE(Filter::Matches({AttributeIdentifierType::LONG_CATCH}, chosen));
  EXPECT_TRUE(Filter::Matches({}, {}));
  bar.ClearSelection();
  t.Click("LongCatch");
  EXPECT_EQ(chosen, std::vector{LongCatch});
}

}  // namespace
}  // namespace ui
