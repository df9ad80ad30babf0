#include "ui/screens/matchmaking/match_strings.h"

#include "configuration/runtime_configuration.h"
#include "engine/ui/button.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/purchase_pack_data.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/animated_button.h"
#include "ui/screens/consumables/out_of_strings.h"
#include "ui/screens/online_screens.h"

namespace ui {

struct MatchStringsTest : OnlineScreensTest {
  MatchStringsTest() { LoadShop(); }
  void Show(std::string replacedId = {}) {
    strings =
        core::Make<MatchStrings>(services.get(), Deck(), *screen, screen->TView(), std::move(replacedId));
    t.Step(1);
  }
  std::shared_ptr<const metagame::Deck> Deck() const {
    const auto& inventory = *services->Caches->PlayerInventoryCache;
    return inventory.GetDecks().at(size_t(inventory.ActiveDeckId()));
  }
  std::string StringId() const { return (*Deck())[metagame::ItemType::STRING]->ItemId; }
  void Recommend() {
    const ItemAttributes lineup =
        GetDeckAttributes(*Deck(), services->Configs->AttributesConfig, metagame::AttributeSelect::Regular);
    strings->SetRecommendedString(lineup, lineup);
    t.Step(0.1);
  }
  std::shared_ptr<MatchStrings> strings;
};

TEST_F(MatchStringsTest, AWildcardBuysASingleStringInTwoClicks) {
  const std::string wildcard(metagame::MetagameBoostersConfig::kWildcardStringId);
  metagame::PackReward reward;
  reward.Boosters[wildcard] = 1;
  Give(reward);
  Load();
  const auto before = Has();
  Show();
  t.Click("MatchStrings/AllStrings");
  t.Step(1);
  t.Click("EquipStringPopupView/Choice[1]/BuyWithWildcard");
  EXPECT_EQ(Has(), before);
  t.Click("EquipStringPopupView/Confirm");
  ASSERT_TRUE(Until([&] { return t.Shown("EquipStringPopupView/Equip"); }));
  EXPECT_FALSE(t.Shown("EquipStringPopupView/BuyWithWildcard")) << "there is no other wildcard";
  const auto has = Has();
  EXPECT_EQ(has.at(wildcard), 0);
  EXPECT_EQ(has.at("gems"), before.at("gems"));
  Load();  // the back end must have the same
  EXPECT_EQ(Has(), has);

  strings->TimerUpdate(3.4f, 0.4f);
  t.Step(0.1);
  EXPECT_NE(t.Read("EquipStringPopupView/Timer").find("4"), std::string::npos);
  strings->SetStarting();
  t.Until([&] { return !t.Shown("EquipStringPopupView"); });
}

TEST_F(MatchStringsTest, NewcomersAreRecommendedAStringTooAndTakingOneClosesTheList) {
  Show();
  Recommend();
  EXPECT_TRUE(t.Shown("StringChoice[0]/Buy")) << "the player owns none but the rookie's";
  Give({.HardCurrency = 1000});
  Load();
  t.Click("MatchStrings/AllStrings");
  t.Step(1);
  t.Click("EquipStringPopupView/Choice[1]/Buy");
  t.Click("EquipStringPopupView/Confirm");
  ASSERT_TRUE(Until([&] { return !t.Shown("EquipStringPopupView"); }));
}

// The opponent is found while the player buys a string.
TEST_F(MatchStringsTest, ANewRecommendationDoesntHideThatAPurchaseIsRunning) {
  Give({.HardCurrency = 1000});
  Load();
  Show();
  t.Click("MatchStrings/AllStrings");
  t.Step(1);
  t.Click("EquipStringPopupView/Choice[1]/Buy");
  t.Click("EquipStringPopupView/Confirm");
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(t.Shown("EquipStringPopupView/Choice[2]/PurchaseLoadingModal"));
    Recommend();
  }
  ASSERT_TRUE(Until([&] { return !t.Shown("EquipStringPopupView"); }));
}

TEST_F(MatchStringsTest, TheFormerStringCanReplaceTheRecommendedOneAgain) {
  Give({.HardCurrency = 1000});
  Load();
  Show();
  const std::string former = StringId();
  Recommend();
  t.Click("StringChoice[0]/Buy");
  t.Click("StringChoice[0]/Confirm");
  ASSERT_TRUE(Until([&] { return StringId() != former; }));
  t.Step(0.1);
  t.Click("StringChoice[1]/Equip");
  EXPECT_EQ(StringId(), former);
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("StringChoice[0]/Equip"));
}

TEST_F(MatchStringsTest, AStringThatRanOutCanBeHadBackAtOnce) {
  Give({.HardCurrency = 1000});  // enough for several strings
  Load();
  std::string gone;
  for (const std::string& id : StringsToChoose(services.get()))
    if (id != GetRecommendedStringId(services.get()) &&
        services->Caches->PlayerInventoryCache->GetCopiesOwned(id) == 0)
      gone = id;
  ASSERT_FALSE(gone.empty());
  Show(gone);
  const int64_t gems = Has().at("gems"), price = PackOfString(services.get(), gone)->BuyInfo.HardCurrency;
  t.Click("StringChoice[1]/Buy");
  auto& confirm = t.Get<AnimatedButton>("StringChoice[1]/Confirm");
  for (int i = 0; i < 2; ++i) confirm.SimulateClick();  // pressed twice before the answer arrives
  ASSERT_TRUE(Until([&] { return StringId() == gone; }));
  EXPECT_GT(services->Caches->PlayerInventoryCache->GetCopiesOwned(gone), 0);
  EXPECT_EQ(Has().at("gems"), gems - price);
}

}  // namespace ui
