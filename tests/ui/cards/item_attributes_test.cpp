/*
 * Checks how item attributes get from configuration to the numbers, texts and order on a card.
 * Handmade values come first and pin down rounding, normalizing and comparison. Then a factory
 * over a small item collection and the offline attribute configuration picks what each card shows.
 * The last test runs such a factory over the shipped items and holds its values against
 * ItemAttributeHelper.
 */
#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localization.h"

namespace ui {
namespace {

using enum AttributeIdentifierType;
using metagame::MetagameConfigCollection;

struct ItemAttributesTest : core::EngineTest {
  ItemAttributesTest() { Localization::SetPreferredLanguageAsync("en").Forget(); }
  ~ItemAttributesTest() override { Localization::Reset(); }
};

// Keeps the order of the attributes, since the tests compare the sequence and not just the set.
std::vector<AttributeIdentifierType> TypesOf(const ItemAttributes& attributes) {
  std::vector<AttributeIdentifierType> types;
  for (const ItemAttributeData& attribute : attributes) types.push_back(attribute.Type());
  return types;
}

TEST_F(ItemAttributesTest, ValuesShowAsWholeNumbers) {
  const auto attribute = [](float value) { return ItemAttributeData(nullptr, SERVE, value, 20, true); };
  // Values are rounded down, not toward zero: 12.9 gives 12, but -0.5 gives -1.
  EXPECT_EQ(attribute(12.9f).StartValue(), 12);
  EXPECT_EQ(attribute(-0.5f).StartValue(), -1);
  // The difference is taken between whole values, 15 - 10 = 5, although 15.2 - 10.7 is 4.5.
  EXPECT_EQ(attribute(10.7f).GetDeltaValue(attribute(15.2f)), 5);
  EXPECT_EQ(attribute(5).GetStartValueNormalized(), 0.25f);

  // Start and increase are both 2.5, yet the texts read 3 and 2, so that together they make the 5
  // reached.
  UpgradeAttributeData change = attribute(2.5f).UpgradeTo(attribute(5));
  EXPECT_EQ(std::pair(change.GetDifferenceDisplayValue(), change.GetUpgradeDisplayValue()),
            std::pair(std::string("3"), std::string("2")));  // halves round to even
  EXPECT_EQ(change.GetUpgradeValueNormalized(), 0.125f);
  // The multiplier scales start, increase and maximum alike, 2.5 to 25 and 20 to 200, so the share
  // of the bar remains 0.125.
  change.PowerValueMultiplier = 10;
  EXPECT_EQ(std::tuple(change.StartValue(), change.GetIncrement(), change.MaxValue()),
            std::tuple(25.f, 25.f, 200.f));
}

TEST_F(ItemAttributesTest, BodiesAreComparedByTheirMeasures) {
  const auto [height, reach] = CharacterFixedAttributeData::Parse({.Height = 1.84f, .Reach = 0.75f});
  EXPECT_EQ(std::pair(height.Name.Text, height.GetDisplayValue()),
            std::pair(std::string("HEIGHT"), std::string("1.84m")));
  // A full bar stands for 2.3 m, as 1.84 / 2.3 = 0.8.
  EXPECT_NEAR(height.NormalizedValue(), 0.8f, 1e-5f);
  CharacterFixedAttributeData shorter = height;
  shorter.Value = 1.15f;
  EXPECT_TRUE(height.GreaterThan(shorter) && !height.GreaterThan(height) &&
              height.GreaterOrEqualThan(height));
  CharacterFixedAttributeData slower = height;  // an attribute of which less is better
  slower.IsLowerBetter = shorter.IsLowerBetter = true;
  // With less being better, 1.15 m now beats 1.84 m. Being half of 2.3, it normalizes to 0.5 in
  // either direction, so the share checked next does not depend on the flag.
  EXPECT_TRUE(shorter.GreaterThan(slower));
  EXPECT_NEAR(shorter.NormalizedValue(), 0.5f, 1e-5f);
  EXPECT_EQ(reach.NormalizedValue(), 0.5f);
}

TEST_F(ItemAttributesTest, DescriptionsHaveTheirNumbers) {
  // Each type reads its value in its own way. A QUICK_CATCH of 0.8 leaves 80% of the wait, so 20%
  // sooner; an accuracy factor of 0.25 is inverted to 4x; 1.125 is 12.5% more and shows as 12%;
  // 1.5 is 50% more, here with its chance of 35%. The SPEED text has no place for a number.
  const struct {
    AttributeIdentifierType type;
    float value, chance;
    const char* text;
  } cases[] = {{QUICK_CATCH, 0.8f, 1, "Ready again 20% sooner after each shot"},
               {SCORE_BUFF_SERVE, 0.25f, 1, "Returns serves with 4x the accuracy"},
               {STAMINA_BUFF, 1.125f, 1, "12% more stamina"},
               {CRITICAL_BUFF, 1.5f, 0.35f, "On easy balls: 35% chance of 50% more power"},
               {SPEED, 3, 1, "How fast your champion gets to the ball."}};
  for (const auto& [type, value, chance, text] : cases)
    EXPECT_EQ(AttributeIdentifier(type).GetAttributeDescriptionWithValues(value, chance).Text, text);

  // A missing icon or sub-label is normal and must stay out of the log, while a missing label
  // gives an empty text and logs one line.
  const logging::Capture log;
  EXPECT_STREQ(AttributeIdentifier(OUTER_LINE_VALUE).GetAttributeIconName(), "icnMissing");
  EXPECT_FALSE(AttributeIdentifier(OUTER_LINE_VALUE).GetSubAttributeLabel());
  EXPECT_EQ(log.Lines().size(), 0);
  EXPECT_EQ(AttributeIdentifier(LUCKY).GetAttributeLabel().Text, "");
  EXPECT_EQ(log.Lines().size(), 1);
}

TEST_F(ItemAttributesTest, CardsShowWhatTheyAreAboutWithTheirBestAtTheEnd) {
  const auto items = std::make_shared<metagame::ItemConfigCollection>();
  items->UpdateConfig(json::Parse(R"({"content": {
    "racket": {"physics": [{"backhandPower": 1, "serveAccuracy": 2, "fronthandPower": 3}],
               "metagame": {"type": 1, "rarity": 0, "category": 1, "upgrades": []}},
    "shoes": {"physics": [{"speed": 1, "stamina": 1, "servePower": 2, "volleyPower": 3}],
              "metagame": {"type": 2, "rarity": 0, "category": 1, "upgrades": []}},
    "string": {"physics": [{"servePower": 1.25, "serveAccuracy": 1.25, "speed": 1.1}],
               "skills": {"staminaBuff": {"multiplier": 1.7}},
               "metagame": {"type": 7, "rarity": 0, "category": 4, "upgrades": []}}}})"));
  const auto config = MetagameConfigCollection::Offline().AttributesConfig;
  const ItemAttributeFactory factory(items, config);
  const auto relevantOf = [&](const char* id) {
    return TypesOf(factory.GetItemRelevantAttributes(items->GetItemConfig(id), 0));
  };
  // Neither the order in the JSON nor the raw size settles the sequence: backhand is listed before
  // serve but comes after it, and the shoes end with a speed of 1, after a volley of 3.
  EXPECT_EQ(relevantOf("racket"), (std::vector{SERVE, BACKHAND, FOREHAND}));
  EXPECT_EQ(relevantOf("shoes"), (std::vector{STAMINA, SERVE, VOLLEY, SPEED}));

  // Serve power and serve accuracy, both 1.25, end up as one SERVE entry.
  const ItemAttributes string = factory.GetConsumableRelevantAttributes(items->GetItemConfig("string"));
  EXPECT_EQ(TypesOf(string), (std::vector{STAMINA_BUFF, SPEED, SERVE}));  // skills without a tier come first
  EXPECT_EQ(string[0].AttributeTier, 0);
  EXPECT_EQ(string[2].AttributeTier, config->GetAttributeTier(1.2f));  // the tier of 1.2 also applies to 1.25
}

// Cards, lineups and matches must compute the same values, and the best card of all must fill its bar.
TEST_F(ItemAttributesTest, ShippedCardsFillTheirBars) {
  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const ItemAttributeFactory factory(configs.ItemsConfig, configs.AttributesConfig);
  float highest = 0;
  for (const auto& [id, item] : configs.ItemsConfig->GetConfigs()) {
    if (!item.IsEquipment()) continue;
    const ItemAttributes attributes = factory.GetItemAttributes(item, item.GetMaxLevel());
    const auto values = metagame::ItemAttributeHelper::GetItemAttributesValue(item, item.GetMaxLevel(),
                                                                              *configs.AttributesConfig);
    // Compares length, order and values, so both sides must list the same attributes in the same
    // sequence. A mismatch stops the test and names the item.
    ASSERT_TRUE(std::ranges::equal(attributes, values, {}, &ItemAttributeData::StartValue)) << id;
    for (const ItemAttributeData& attribute : factory.GetItemRelevantAttributes(item, item.GetMaxLevel()))
      highest = std::max(highest, attribute.GetStartValueNormalized());
  }
  // Exactly 1 means that at least one card fills its bar and that none runs past the end.
  EXPECT_EQ(highest, 1);
}

}  // namespace
}  // namespace ui
