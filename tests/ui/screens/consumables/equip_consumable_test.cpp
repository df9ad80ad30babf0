/*
 * Buys, equips and filters consumables on their screens, with a backend behind them. A test first
 * gives the player a reward, then opens the list and works through its popups by clicks, reading
 * the result from the client's caches. Loading again at the end and comparing shows whether client
 * and backend came to the same state. Purchases take two touches with a pause between them, which
 * is why 0.4 seconds are stepped after a touch on Buy.
 */
#include "ui/screens/consumables/equip_consumable.h"

#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_choice.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/screen_reports.h"

namespace ui {

using Boosters = metagame::MetagameBoostersConfig;

struct EquipConsumableTest : OnlineScreensTest {
  EquipConsumableTest() { LoadShop(); }

  // The reward is given before loading, so the caches already hold it when the list is built from
  // them.
  void Open(const metagame::PackReward& has) {
    Give(has);
    Load();
    screen->PresentViewController(CreateEquipConsumableViewController(
        services.get(), std::make_shared<NullWalletViewController>(),
        {.Items = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING),
         .Selected = std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID),
         .HasBoosters = true,
         .HasWildcards = true,
         .OnSelect = [this](const std::string& id) { selected = id; }}));
    t.Step(1);
  }
  // `has` is what the client believes after its own changes; loading replaces that with the
  // backend's answer, and a difference means that one of them missed a change.
  void ExpectTheBackEndAgrees() {
    const auto has = Has();
    Load();
    EXPECT_EQ(Has(), has);
  }

  const std::string deepBreath = "33cdfa58-11a7-472b-a409-c3ce53375b81";
  std::string selected;
};

TEST_F(EquipConsumableTest, StringsAreBoughtInTwoTouchesButNotByADoubleTap) {
  metagame::PackReward reward{.HardCurrency = 100};
  reward.Items[deepBreath] = 1;
  Open(reward);
  const auto before = Has();
  t.Click("EquipConsumableView/" + deepBreath);
  // Two taps with no time between them count as the first touch only, so nothing may be paid yet.
  for (int taps = 2; taps > 0; --taps) t.Click("ConsumableInfoView/Packs/ShopConsumableInnerViewCell[0]/Buy");
  EXPECT_EQ(Has(), before) << "that only asks";
  t.Step(0.4);
  t.Click("ConsumableInfoView/Packs/ShopConsumableInnerViewCell[0]/Buy");
  EXPECT_EQ(Has().at("gems"), before.at("gems") - 20);
  // One was given and the pack holds ten: 1 + 10 = 11, for 20 gems.
  EXPECT_EQ(Has().at(deepBreath), 11);
  t.Click("ConsumableInfoView/Equip");
  t.Until([&] { return !t.Shown("ConsumableInfoView"); });
  EXPECT_EQ(selected, deepBreath);
  ExpectTheBackEndAgrees();
}

TEST_F(EquipConsumableTest, UsedUpStringsAreRedAndNoFavouritesUntilSomeAreBought) {
  metagame::PackReward reward{.HardCurrency = 100};
  reward.Items[deepBreath] = 1;
  Open(reward);
  // Set after the list has opened, so the popup meets a string that is listed but used up.
  services->Caches->PlayerInventoryCache->UpdateItemAmount(deepBreath, 0);
  const ScreenReports reports(*services);
  t.Click("EquipConsumableView/" + deepBreath);
  const auto& number = t.Get<Text>("ConsumableInfoView/Quantity/text");
  EXPECT_EQ(number.GetText(), "x0");
  EXPECT_EQ(number.look.fill.stops[0].color, theme::Tone::Red.light);
  const auto& star = t.Get<AnimatedButton>("ConsumableInfoView/Favorite");
  EXPECT_FALSE(star.IsInteractable());
  // The first touch asks and the second buys; the pause keeps them from counting as a double tap.
  for (int touch = 0; touch < 2; ++touch) {
    t.Click("ConsumableInfoView/Packs/ShopConsumableInnerViewCell[0]/Buy");
    t.Step(0.4);
  }
  // Counted from the zero set above: 0 + 10 = 10. The number turns white and the star can be
  // touched again.
  t.Until([&] { return number.GetText() == "x10"; });
  EXPECT_EQ(number.look.fill.stops[0].color, core::Color::White);
  EXPECT_TRUE(star.IsInteractable());
  // With none left, the bought string is reported as a new card.
  t.Until([&] { return reports.Of("BuyItem", {"IsNewCard"}) == "True, "; });
}

TEST_F(EquipConsumableTest, StringsThatTheDiscountForgetsKeepTheirPopupClosed) {
  // Has to exist before the click, or the message would be missed.
  const logging::Capture log;
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.StringProgressiveDiscount.Enabled = true;
  // The services hold their configuration as const, so the changed copy can only be handed in
  // through a cast. The discount is on but knows no packs for this string, and the popup must stay
  // closed rather than show packs without a price.
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  Open({});
  t.Click("EquipConsumableView/" + deepBreath);
  EXPECT_FALSE(t.Shown("ConsumableInfoView"));
  EXPECT_TRUE(log.Contains("Consumable pack id is not present in the StringProgressDiscount config"));
}

TEST_F(EquipConsumableTest, BoughtEnergyDrinksAreTakenAlong) {
  metagame::PackReward reward{.HardCurrency = 100};
  const std::string drink(Boosters::kEnergyDrinkBoosterId);
  reward.Boosters[drink] = 1;
  backend::Wallet(*online->account).Add("maxTrophies", 100);  // drinks are sold from the second tour on
  Open(reward);
  const auto& boosters = *services->Caches->PlayerBoosterInventoryCache;
  ASSERT_FALSE(boosters[drink].IsEquipped);
  t.Click("EquipConsumableView/" + drink);
  ASSERT_TRUE(Until([&] { return t.Shown("EnergyDrinkInfoPopupView"); }));
  t.Step(1);
  for (int touch = 0; touch < 2; ++touch) {
    t.Click("EnergyDrinkInfoPopupView/Packs/ShopConsumableInnerViewCell[0]/Buy");
    t.Step(0.4);
  }
  // The cache has 1 + 5 = 6 at once, while the popup still shows the old number and only follows
  // when the drinks have flown in.
  EXPECT_EQ(boosters[drink].Quantity, 6);
  const auto& number = t.Get<Text>("EnergyDrinkInfoPopupView/Quantity/text");
  EXPECT_EQ(number.GetText(), "x1") << "the bought ones are still on their way";
  t.Until([&] { return number.GetText() == "x6"; });
  // Nobody touched Equip: buying alone takes the drink along.
  EXPECT_TRUE(Until([&] { return boosters[drink].IsEquipped; }));
  ExpectTheBackEndAgrees();
  // Asked again after loading, so the backend must have stored the choice too.
  EXPECT_TRUE(boosters[drink].IsEquipped);
}

TEST_F(EquipConsumableTest, WildcardsBecomeStrings) {
  metagame::PackReward reward;
  const std::string wildcard(Boosters::kWildcardStringId);
  reward.Boosters[wildcard] = 6;
  Open(reward);
  t.Click("EquipConsumableView/" + wildcard);
  t.Click("WildcardDetailPopupView/Use");
  t.Until([&] { return t.Shown("WildcardsConsumableView"); });
  t.Click("WildcardsConsumableView/" + deepBreath + "/Button");
  // The second cell turns five wildcards into five strings. With six wildcards that leaves 6 - 5 =
  // 1, and the third cell, for ten, isn't shown.
  const std::string five = "ConsumableInfoView/ShopConsumableInnerViewCell[1]/Buy";
  EXPECT_FALSE(t.Shown("ConsumableInfoView/ShopConsumableInnerViewCell[2]"))
      << "the player can't pay for ten";
  for (int touch = 0; touch < 2; ++touch) {
    t.Click(five);
    t.Step(0.4);
  }
  // Until the strings arrive they may have no entry, which `[]` reads as 0 where `at` would throw.
  ASSERT_TRUE(Until([&] { return Has()[deepBreath] == 5; }));
  EXPECT_EQ(Has().at(wildcard), 1);
  ExpectTheBackEndAgrees();
}

TEST_F(EquipConsumableTest, AWildcardForChampionsLeadsToTheirPagesAndChangesNoOtherDeck) {
  const std::string bruno = "769722e0-5795-4a8e-8ae3-0ef6a259a185", wildcard(Boosters::kWildcardCharacterId);
  metagame::PackReward reward;
  reward.Items[bruno] = 1;
  reward.Boosters[wildcard] = 1;
  Open(reward);
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  // A copy of the name and the number of the deck, since choosing the champion makes another deck
  // the active one. Afterwards the old deck is found by that number and must still have its old
  // champion.
  const std::string before(inventory.ActiveDeck().CharacterItemId());
  const int32_t deck = inventory.ActiveDeckId();
  t.Click("EquipConsumableView/" + wildcard);
  t.Click("WildcardDetailPopupView/Use");
  t.Until([&] { return t.Shown("EquipCardView"); });
  t.Step(1);
  t.Click("EquipCardView/" + bruno);
  t.Until([&] { return t.Shown("CharacterDeckView"); });
  t.Step(1);
  t.Click("CharacterDeckView/Select");
  EXPECT_EQ(inventory.ActiveDeck().CharacterItemId(), bruno);
  EXPECT_EQ(inventory.GetDecks()[size_t(deck)]->CharacterItemId(), before);
  t.Click("CharacterDeckView/Back");
  t.Until([&] { return !t.Shown("CharacterDeckView"); });
  EXPECT_TRUE(t.Shown("EquipCardView/" + bruno));
  ExpectTheBackEndAgrees();
}

TEST_F(EquipConsumableTest, AFilterLeavesStringsThatAreGoodForIt) {
  const auto open = [](const Services& session) {
    // Finds the screen by its name in the list of consumable screens; a name that isn't listed
    // gives an empty pointer.
    for (const ListedScreen& listed : ConsumableScreens.Screens)
      if (listed.Name == std::string_view("StringList")) return listed.Make(session);
    return ViewController::Pointer();
  };
  screen->PresentViewController(open(services.get()));
  t.Step(1);
  const auto cards = [] {
    // Cards that the filter hides may still be in the scene, so only active ones are counted.
    return std::ranges::count_if(core::Scene::FindAll<MatchmakingConsumableCardView>(),
                                 [](const auto* card) { return card->GetObject().IsActive(); });
  };
  const auto all = cards();
  t.Click("StringList/ForehandCounter");
  EXPECT_GT(cards(), 0);
  EXPECT_LT(cards(), all);
  t.Click("StringList/LongCatch");
  EXPECT_EQ(cards(), 0) << "none can do both";
  // A second click takes a filter off again, and with both off the full number must be back.
  t.Click("StringList/LongCatch");
  t.Click("StringList/ForehandCounter");
  EXPECT_EQ(cards(), all);
}

}  // namespace ui
