/*
 * Checks the wording of offers, the pictures of shop packs and the grouping of offers. OfferTexts
 * draws on item names, bag assets, the tour config and a price function, here a small table, to
 * describe one reward that the test strips down step by step. The shop test walks through the
 * shipped store file, so each pack added there needs a picture and a matching name.
 */
#include "assets/factories/offer_texts.h"

#include "assets/bundles/library_test.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"

namespace assets {
namespace {

TEST_F(LibraryTest, OffersSayWhatIsInThem) {
  // The expected texts are English. The language is shared by the whole program, which is why the
  // test resets it at the end.
  ui::Localization::SetPreferredLanguageAsync("en").Forget();
  content = core::Folders::Content();  // the bundles that come with the game
  const auto library = Start(false);
  const auto configs = metagame::MetagameConfigCollection::Offline();
  const auto items = core::Make<ItemAssetsFactory>(library);
  const OfferTexts texts(
      {.items = items,
       .bags = core::Make<BagAssetsRepository>(library),
       .tours = configs.TourConfig,
       .gemPriceOfBag = [](const std::string& type) {
         // Only gold and king have a price. Other types return nothing, which puts them behind the
         // priced ones.
         return type == "gold" ? std::optional(90) : type == "king" ? std::optional(240) : std::nullopt;
       }});
  // King at 240 precedes gold at 90. Silver and free have no price and keep the order in which
  // they were given.
  EXPECT_EQ(texts.OrderByPrice({"silver", "gold", "free", "king"}),
            (std::vector<std::string>{"king", "gold", "silver", "free"}));

  // Takes the card and its name from the game's data, so the test doesn't depend on which racket
  // is the starter.
  const std::string card = configs.ItemsConfig->GetStarterItemByType(metagame::ItemType::RACKET).Id,
                    name = items->GetItemName(card).Text;
  metagame::PackReward reward;
  reward.Items[card] = 4;
  reward.HardCurrency = 5;
  reward.Chests = {{"gold", 1}, {"king", 2}};
  reward.ChestsTour = "Tour2";
  const std::string bags = "2x King's bag + Gold bag";
  // Bags are listed by price, so king comes before gold. Gems appear without their amount, and
  // only the card stack text below gives the number of cards.
  EXPECT_EQ(texts.FormatBigPrizeDescription(reward), name + " + " + bags + " - Tour 2 + Gems");
  EXPECT_EQ(texts.FormatCardStackPrizeDescription(reward), "4x " + name + " + " + bags + " - Tour 2 + Gems");
  // The small text speaks of bags alone. With two kinds the tour goes on a line of its own, with
  // one kind it stays on the same line.
  EXPECT_EQ(texts.FormatSmallPrizeDescription(reward), bags + "\nTour 2");
  reward.Chests.erase("king");
  EXPECT_EQ(texts.FormatSmallPrizeDescription(reward), "Gold bag - Tour 2");
  reward.Chests.clear();
  // Without bags the small text is empty, although the reward still holds cards and gems.
  EXPECT_EQ(texts.FormatSmallPrizeDescription(reward), "");
  EXPECT_EQ(OfferTexts::FormatBagPrizesDescription().Text, "Bag");
  ui::Localization::Reset();
}

TEST_F(LibraryTest, EachPackOfTheShopHasItsPicture) {
  ui::art::ProvideIcons();
  content = core::Folders::Content();
  const FeatureAssets features(Start(false));
  const json::Value store = json::ParseFile(core::Folders::Content() / "metagame/store.json");
  json::Value packs = json::Array();
  for (const json::Value& pack : store["gemPacks"].Items()) packs.Add(pack);
  // Gem packs are a plain list, but these two sections are keyed by tour, so their packs are one
  // level deeper.
  for (const char* section : {"goldPacks", "chestPacks"})
    for (const json::Member& tour : store[section].Members())
      for (const json::Value& pack : tour.value.Items()) packs.Add(pack);
  for (const json::Value& pack : packs.Items()) {
    const std::string id = pack["packInfo"]["packId"].Text();
    ASSERT_TRUE(features.GetShopCellSprite(id)) << id;
    EXPECT_EQ(features.GetShopCell(id)->NameKey, pack["packInfo"]["name"].Text());
  }
  EXPECT_EQ(features.GetShopCell("unknown"), nullptr);
}

TEST(OfferGroupsTest, OffersAreComparedWithTheFirstOfTheirGroup) {
  const std::vector<int> offers{1, 2, 3, 5, 2, 12};
  const auto groups =
      GroupOffers(std::span(offers), [](int first, int other) { return (other - first) % 2 == 0; });
  // 3 and 5 differ from 1 by even numbers and join it. 2 doesn't, so it opens a group, which 12
  // joins. The second 2 repeats an offer already placed and isn't added again.
  EXPECT_EQ(groups, (std::vector<std::vector<int>>{{1, 3, 5}, {2, 12}}));
}

}  // namespace
}  // namespace assets
