#include "ui/screens/rewards/bag_presenter.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/text.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/wildcard_cap.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using metagame::ItemType;

struct BagPresenterTest : core::EngineTest {
  BagPresenterTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    services = SampleServices();
  }
  ~BagPresenterTest() override { Localization::Reset(); }

  std::string Item(ItemType type) const {
    return services->Configs->ItemsConfig->GetAllItemsOfType(type).at(1)->Id;
  }
  // Returns coins, a new card, wildcards beyond their cap, and a new champion.
  BagPrizes Prizes() const {
    const PrizeDataFactory make(services);
    const metagame::WildcardCapResult report{.Granted = 5,
                                             .Cap = 100,
                                             .WalletAfter = 100,
                                             .Converted = 3,
                                             .Conversion = {{.Card = {{Item(ItemType::SHOES), 3}}}}};
    const std::string wildcard(metagame::MetagameBoostersConfig::kWildcardCommonId);
    BagPrizes prizes{.SoftCurrency = 20,
                     .Cards = {make.CreateItemPrizeData(Item(ItemType::RACKET), 2, false),
                               make.CreateBoosterPrizeData(wildcard, 5, &report),
                               make.CreateItemPrizeData(Item(ItemType::CHARACTER), 1, false)}};
    prizes.Cards.front().IsNewCard = prizes.Cards.back().IsNewCard = true;
    return prizes;
  }
  BagPresenter& Open(Canvas& canvas) const {
    BagPresenter& bag = BagPresenter::Create(canvas, services, "gold");
    bag.ShowBag();
    bag.ShowPrize(Prizes());
    return bag;
  }
  // Taps as often as a player in a hurry.
  void TapUntil(const std::function<bool()>& holds) {
    for (int taps = 0; !holds(); ++taps) {
      ASSERT_LT(taps, 400) << "it never comes";
      if (t.Shown("BagPresenter/Background")) t.Click("BagPresenter/Background");
      t.Step(0.05);
    }
  }

  std::shared_ptr<ClientServices> services;
  Driver t;
};

TEST_F(BagPresenterTest, ACardIsNewOnce) {
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  std::string id;
  for (const metagame::ItemConfig* racket :
       services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::RACKET))
    if (!inventory.HasItem(racket->Id)) id = racket->Id;
  const PrizeDataFactory make(services);
  EXPECT_TRUE(make.CreateItemPrizeData(id, 1, /*updatedCache=*/false).IsNewCard);
  inventory.EarnItem(id, 1);  // as after the new card was shown
  EXPECT_FALSE(make.CreateItemPrizeData(id, 1, /*updatedCache=*/false).IsNewCard);
}

TEST_F(BagPresenterTest, LeavesNothingBehindHoweverManyBagsAreOpened) {
  std::optional<size_t> objects;
  for (int bags = 0; bags < 4; ++bags) {
    Canvas& canvas = Canvas::Create("Bag");
    bool hasEnded = false;
    const core::Connection ending = Open(canvas).Dismissed.Add([&] { hasEnded = true; });
    TapUntil([&] { return hasEnded; });
    canvas.GetObject().Destroy();
    t.Step(0.1);
    const size_t left = core::Scene::AllObjects(core::Including::Inactive).size();
    EXPECT_EQ(left, objects.value_or(left));
    objects = left;
  }
}

TEST_F(BagPresenterTest, PlayersInAHurryNeverReadTwoTitlesAtOnce) {
  BagPresenter& bag = Open(Canvas::Create("Bag"));
  const auto isNamed = [](const Text* text) {
    return text->GetObject().name == "Name" && !text->GetText().empty();
  };
  bool hadCeremony = false;
  ptrdiff_t namesBefore = 0;
  TapUntil([&] {
    const auto names = std::ranges::count_if(bag.GetObject().GetAllInChildren<Text>(), isNamed);
    EXPECT_LE(names, 1);
    const bool hasCeremony = bag.GetTransform().Find("Ceremonies")->Children().Count() > 0;
    const bool isSameCeremony = std::exchange(hadCeremony, hasCeremony) && hasCeremony;
    EXPECT_FALSE(isSameCeremony && names > namesBefore) << "a card came before the ceremony had gone";
    namesBefore = names;
    return t.Shown("PrizeSummary");
  });
  EXPECT_FALSE(t.Shown("NewCharacter"));
}

TEST_F(BagPresenterTest, AWaitForPrizesShowsUntilTheyAreKnown) {
  BagPresenter& bag = BagPresenter::Create(Canvas::Create("Bag"), services, "");
  bag.PrepareShowWithoutBag();
  for (int taps = 0; taps < 5; ++taps) {
    t.Step(0.5);
    t.Click("BagPresenter/Background");  // nothing comes out of the bag yet
  }
  EXPECT_TRUE(t.Shown("Waiting"));
  bag.ShowPrize(Prizes());
  bag.StartRewardsAnimation();
  t.Step(0.1);
  EXPECT_FALSE(t.Shown("Waiting"));
  TapUntil([&] { return t.Shown("PrizeSummary"); });
}

TEST_F(BagPresenterTest, ASinglePrizeRisesFromBelowTheScreenWithoutACountOfCards) {
  BagPresenter& bag = BagPresenter::Create(Canvas::Create("Bag"), services, "");
  bag.PrepareShowWithoutBag();
  bag.ShowPrize({.Cards = {PrizeDataFactory(services).CreateItemPrizeData(Item(ItemType::RACKET), 2, true)}});
  bag.StartRewardsAnimation();
  t.Until([&] {
    EXPECT_FALSE(t.Shown("CardsLeft"));
    return t.Shown("Prize");
  });
  EXPECT_LT(t.Find("Prize/Light").Offset().y, -800);
}

TEST_F(BagPresenterTest, SurplusWildcardsConvertWithoutATap) {
  Canvas& canvas = Canvas::Create("Bag");
  BagPresenter& bag = BagPresenter::Create(canvas, services, "gold");
  BagPrizes prizes = Prizes();
  const std::string shoes = prizes.Cards[1].Cap->ConvertedCardPrize->Name.Text;
  prizes = {.Cards = {prizes.Cards[1]}};
  bag.ShowBag();
  bag.ShowPrize(prizes);
  bag.StartRewardsAnimation();
  const auto wait = [](double seconds) { core::Frame::Step(0.02, int(seconds / 0.02)); };
  wait(0.7 + 0.8 + 5.7);
  EXPECT_NE(t.Read("Prize/Name"), shoes);
  wait(0.6);
  EXPECT_EQ(t.Read("Prize/Name"), shoes);
}

TEST_F(BagPresenterTest, ARefusedRerollLeavesAllButtonsOn) {
  Canvas& canvas = Canvas::Create("Bag");
  BagPresenter& bag = Open(canvas);
  bag.SetupRerollsLeft(1);
  std::string asked;
  const core::Connection asking = bag.RerollItem.Add([&](const std::string& id) { asked = id; });
  TapUntil([&] { return t.Shown("PrizeReroll"); });
  const std::string racket = Item(ItemType::RACKET), card = "PrizeReroll/" + racket + "/ItemCardView";
  for (const double tapAt : {0.1, 0.3, 0.5}) {
    EXPECT_FALSE(t.Get<Button>("PrizeReroll/Keep").IsInteractable()) << tapAt << ": nobody has read it yet";
    t.Step(0.2);
  }
  t.Step(0.3);
  t.Click(card);
  EXPECT_EQ(asked, racket);
  t.Step(1);
  EXPECT_FALSE(t.Shown(card));
  bag.OnRerollRefused();
  t.Step(0.1);
  EXPECT_TRUE(t.Shown(card)) << "the player still has it";
  t.Click("PrizeReroll/Keep");
  t.Until([&] { return t.Shown("PrizeSummary"); });
}

}  // namespace
}  // namespace ui
