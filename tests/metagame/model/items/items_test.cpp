#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/player_presets.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/items/physics_aggregator.h"
#include "metagame/model/metagame_config_collection.h"

namespace metagame {
namespace {

using match::PlayerItem;

json::Value Document(const std::string& name) {
  return json::Object({{"hash", "h"}, {"content", json::ParseFile("content/metagame/" + name + ".json")}});
}

const ItemConfigCollection& Shipped() {
  static const auto items = MetagameConfigCollection::Offline().ItemsConfig;
  return *items;
}

// The first card of each type that can or can't be upgraded.
std::vector<PlayerItem> Lineup(bool starter, int32_t level) {
  std::vector<PlayerItem> lineup;
  for (const core::EnumMember& type : core::Members<ItemType>()) {
    for (const ItemConfig* item : Shipped().GetAllItemsOfType(static_cast<ItemType>(type.value))) {
      if (item->IsEquipment() && item->IsStarterItem() != starter) continue;
      lineup.push_back({item->Id, item->IsString() ? 0 : level, item->MetagameInfo.Type});
      break;
    }
  }
  return lineup;
}

TEST(ItemsTest, ShippedLineupsReachFromTheWeakestToTheStrongestPlayer) {
  const match::PlayerPresets presets(
      match::ContentReader(json::ParseFile("content/gameplay/players.json"), "players.json"));
  const struct {
    std::vector<PlayerItem> lineup;
    const char* preset;
  } cases[] = {{Lineup(true, 0), "minimum"}, {Lineup(false, 5), "average"}, {Lineup(false, 10), "maximum"}};
  for (const auto& [lineup, preset] : cases) {
    SCOPED_TRACE(preset);
    ASSERT_EQ(lineup.size(), 8);
    const match::AttributesWrapper player = PhysicsAggregator(Shipped()).Aggregate(lineup);
    const match::AttributesWrapper expected = presets.Get(preset);
    using enum AttributeIdentifierType;
    for (const auto type : {SPEED, STAMINA, SERVE, VOLLEY, FOREHAND, BACKHAND}) {
      const auto stat = player.Physics->GetAttributePhysics(type),
                 goal = expected.Physics->GetAttributePhysics(type);
      EXPECT_NEAR(stat.Power, goal.Power, goal.Power * 0.001f) << core::Name(type);
      EXPECT_NEAR(stat.Accuracy, goal.Accuracy, goal.Accuracy * 0.001f) << core::Name(type);
    }
    EXPECT_EQ(player.Physics->Height, expected.Physics->Height);
    EXPECT_EQ(player.DeckDependent->UnableToSwing, expected.DeckDependent->UnableToSwing);
  }
}

TEST(ItemsTest, StringsMultiplyTheStaminaOfTheCardsBeforeThem) {
  ItemConfigCollection items;
  items.UpdateConfig(json::Parse(R"({"content": {
    "hero": {"physics": [{}, {"stamina": 50, "speed": 2}],
             "non_upgradable_physics": {"leftHanded": true, "responseTimeK": 1, "unableToSwingQuotaK": 0.5,
                                        "scoreByBallSpeedCurveType": 3},
             "skills": {"longCatch": {"multipliers": ["1.5", 2]},
                        "counterStroke": [{"strokeMask": 3, "errorRadiusMultiplier": 0.2}],
                        "randomBuff": {"stats": [{"weight": 2, "buffs": {"speed": 1.5}}, {"weight": 1}]},
                        "speedHandicap": {"keypoints": [{"speedRate": 0.5}, {"staminaRatio": 1, "speedRate": 1}]}},
             "metagame": {"type": 0, "rarity": 3, "category": 1, "baseLevel": 2, "upgrades": []}},
    "shoes": {"physics": [{"stamina": 10, "responseTime": 2}],
              "metagame": {"type": 2, "rarity": 0, "category": 1, "upgrades": [], "linkedTo": "hero"}},
    "string": {"physics": [{"stamina": 1.056}], "skills": {"staminaBuff": {"multiplier": 1.2}},
               "metagame": {"type": 7, "rarity": 0, "category": 4, "upgrades": [], "linkedTo": "hero"}}}})"));
  const PhysicsAggregator aggregator(items);
  const auto staminaOf = [&](std::vector<PlayerItem> lineup) {
    return aggregator.AggregateItems(lineup).Stamina;
  };
  EXPECT_FLOAT_EQ(staminaOf({{"hero"}, {"shoes"}, {"string"}}), 63.6f);
  EXPECT_FLOAT_EQ(staminaOf({{"hero"}, {"string"}, {"shoes"}}), 63);

  const match::AttributesWrapper player = aggregator.Aggregate(std::vector<PlayerItem>{{"hero"}, {"string"}});
  EXPECT_TRUE(player.Physics->LeftHanded);
  EXPECT_EQ(player.Physics->BallScoreAttributes.ScoreByBallDistanceCurveType, 3);
  EXPECT_EQ(player.DeckDependent->UnableToSwing, 1.5f);
  EXPECT_EQ(player.StringSkills->StaminaBuff.StaminaMultiplier, 1.2f);
  const match::CharacterSkillsAttributes& skills = *player.CharacterSkills;
  EXPECT_EQ(skills.LongCatch.MaxSpeedBoost(), (std::vector<float>{1.5f, 2}));
  EXPECT_EQ(skills.Counters.at(0).Mask, match::StrokeType::Forehand | match::StrokeType::Backhand);
  EXPECT_EQ(skills.Counters.at(0).chanceActivate, 1);
  ASSERT_EQ(skills.RandomBuff.stats.size(), 1);
  EXPECT_EQ(skills.RandomBuff.stats[0].buffs.speed, 1.5f);
  EXPECT_EQ(skills.SpeedHandicapCurve.Curve.Evaluate(0.5f), 0.75f);

  EXPECT_EQ(items.GetItemConfig("shoes").RelevantAttributes().size(), 1);
  EXPECT_EQ(items.GetSecondaryOf("hero")->Id, "string");
  EXPECT_EQ(items.ResolvePrimary("shoes"), "hero");
  const logging::Capture log;
  EXPECT_THROW(staminaOf({{"unknown"}}), core::OutOfRange);
  EXPECT_THROW(staminaOf({{"hero", 1}}), core::OutOfRange);
  EXPECT_THROW(items.GetItemConfig("shoes").GetConstantPhysics(), core::InvalidOperation);

  EXPECT_ANY_THROW(items.UpdateConfig(json::Parse(R"({"content": {"new": {"physics": []}}})")));
  EXPECT_TRUE(items.HasItem("hero"));  // it still works with what it had
}

TEST(ItemsTest, UpgradesSpendCopies) {
  MetagameItemInfo item{.Upgrades = {{2, 5}, {4, 20}, {8, 50}}, .UnlockTourId = "Tour5"};
  EXPECT_EQ(item.UnlockTourNumber(), 5);
  EXPECT_EQ(item.GetCurrentMaxUpgradableLevel(0, 10), 2);
  EXPECT_EQ(item.GetCurrentMaxUpgradableLevel(0, 14), 3);
  EXPECT_TRUE(item.IsUpgradeAvailable(1, 4));
  EXPECT_FALSE(item.IsUpgradeAvailable(3, 100));
  EXPECT_EQ(item.GetCopiesForNextLevel(3), -1);
  item.Upgrades.clear();
  EXPECT_FALSE(item.IsUpgradeAvailable(0, 100));
}

TEST(ItemsTest, DecksGetStrongerWithTheirCards) {
  MetagameAttributesConfig attributes;
  attributes.UpdateConfig(Document("attributes"));
  const auto power = [&](const std::vector<PlayerItem>& lineup) {
    return ItemAttributeHelper::GetDeckPower(lineup, Shipped(), attributes);
  };
  EXPECT_GT(power(Lineup(true, 0)), 100);
  EXPECT_GT(power(Lineup(false, 10)), 1.7f * power(Lineup(true, 0)));
  EXPECT_EQ(ItemAttributeHelper::Polynomial(2, std::vector<double>{1, 0.5, 0.25}), 3);
  EXPECT_EQ(ItemAttributeHelper::GetAttributeValue({1, 2}, {0.5f, {0, 3}, {0, 4}}, 0.6f), 6);
  EXPECT_EQ(ItemAttributeHelper::GetAttributeValue({1, 0}, {1, {-3.2}, {}}, 0), 0);
}

}  // namespace
}  // namespace metagame
