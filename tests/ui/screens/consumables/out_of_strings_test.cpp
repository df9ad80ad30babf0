/*
 * Opens the popup for a player whose strings have run out, and checks that buying there also
 * equips the string and that the full list leads back to the popup.
 */
#include "ui/screens/consumables/out_of_strings.h"

#include "ui/screens/common/wallet.h"
#include "ui/screens/online_screens.h"

namespace ui {

struct OutOfStringsTest : OnlineScreensTest {
  OutOfStringsTest() { LoadShop(); }
  void Open() {
    const auto& inventory = *services->Caches->PlayerInventoryCache;
    popup =
        CreateOutOfStringsPopupViewController(services.get(), std::make_shared<NullWalletViewController>(),
                                              "Blitz", inventory.GetDecks().at(inventory.ActiveDeckId()));
    screen->PresentViewController(popup);
    t.Step(1);
  }
  std::shared_ptr<OutOfStringsPopupViewController> popup;
};

TEST_F(OutOfStringsTest, TwoClicksBuyStringsAndEquipThem) {
  Give({.HardCurrency = 100});
  Load();
  // Asked for before the popup opens, so the test knows which string its choice should buy.
  const std::string id = GetRecommendedStringId(services.get());
  ASSERT_FALSE(id.empty());
  const auto before = Has();
  Open();
  // Buy only asks and changes nothing; Confirm pays.
  t.Click("OutOfStringsPopupView/Choice/Buy");
  EXPECT_EQ(Has(), before);
  t.Click("OutOfStringsPopupView/Choice/Confirm");
  ASSERT_TRUE(Until([&] { return !screen->Presenting(); }));
  EXPECT_TRUE(popup->HasBought());
  const auto has = Has();
  EXPECT_EQ(has.at("gems"), before.at("gems") - 20);
  // The player had none of them, so the pack of ten gives exactly 10.
  EXPECT_EQ(has.at(id), 10);
  // Looks into the active deck at each call, so the same check holds after loading again.
  const auto string = [this] {
    return services->Caches->PlayerInventoryCache->ActiveDeck()[metagame::ItemType::STRING]->ItemId;
  };
  EXPECT_EQ(string(), id);
  Load();  // the back end must have the same
  EXPECT_EQ(Has(), has);
  EXPECT_EQ(string(), id);
}

TEST_F(OutOfStringsTest, TheListOfAllStringsLeadsBackToTheTwoCards) {
  Open();
  t.Click("OutOfStringsPopupView/ShowAll");
  t.Click("OutOfStringsPopupView/CloseAll");
  t.Step(1);
  EXPECT_TRUE(t.Shown("OutOfStringsPopupView/ShowAll"));
}

}  // namespace ui
