/*
 * Checks the configurations of boosters, signature moves and attributes, each loaded through
 * UpdateConfig. The booster test starts from shipped documents and needs the tours as well, since
 * boosters are sorted by the tour that unlocks them. The inline documents mix complete entries
 * with sparse or malformed ones, to show which are left out, which get defaults and which make the
 * whole update throw.
 */
#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "metagame/model/items/metagame_attributes_config.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/items/metagame_signature_moves_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/shipped_document.h"

namespace metagame {
namespace {

TEST(ItemConfigsTest, BoostersHaveTypesAndEffects) {
  MetagameTourConfigs tours;
  tours.UpdateConfig(ShippedDocument("tours"));
  MetagameBoostersConfig boosters;
  boosters.UpdateConfig(ShippedDocument("boosters"));
  EXPECT_TRUE(boosters.IsEquipable(MetagameBoostersConfig::kEnergyDrinkBoosterId));
  EXPECT_EQ(
      boosters.GetBoosterConfig(MetagameBoostersConfig::kEnergyDrinkBoosterId)->Effect("staminaIncrement"),
      40);
  EXPECT_EQ(boosters.GetBoostersSortedByUnlockTour(tours, 3).size(), 1);
  core::OrderedMap<std::string, BoosterInfo> owned;
  for (const std::string_view id : MetagameBoostersConfig::kWildcardInventoryIds) {
    // Comparing two booleans for inequality means that exactly one holds: each id is either a
    // wildcard or a shard, not both and not neither.
    EXPECT_NE(boosters.IsWildcard(id), boosters.IsSMShard(boosters.GetBoosterType(id))) << id;
    owned[std::string(id)].Quantity = 2;
  }
  owned["other"].Quantity = 5;
  // Each listed id adds 2, so six ids make 12. The 5 of "other" can't be part of this even total.
  EXPECT_EQ(boosters.OwnedWildcardCount(owned), 12);
  EXPECT_THROW(boosters.GetBoosterType("other"), core::Argument);

  boosters.UpdateConfig(
      json::Parse(R"({"content": {"a": {"type": "Wren SM Shard"}, "b": {"type": "bruno SM Shard"},
    "c": {"type": "Energy Drink", "enabled": false}, "d": {"enabled": "perhaps"}, "e": 5}})"));
  // Two of the five entries are dropped: "d", whose flag isn't a boolean, and "e", which isn't an
  // object. A type that no member matches, as in "b", keeps its entry and reads as UNKNOWN.
  EXPECT_EQ(boosters.GetAllBoosters().size(), 3);
  EXPECT_EQ(boosters.GetBoosterConfig("a")->Type, BoosterType::SM_SHARD_WREN);
  EXPECT_EQ(boosters.GetBoosterConfig("b")->Type, BoosterType::UNKNOWN);
  EXPECT_FALSE(boosters.IsEquipable("c"));
}

TEST(ItemConfigsTest, SignatureMovesGrowWithTheirShards) {
  MetagameSignatureMovesConfig moves;
  moves.UpdateConfig(json::Parse(R"({"content": {
    "claw": {"metagame": {"type": 19, "characterItemID": "cat",
                          "upgrades": [{"requiredShards": 10}, {"requiredShards": 20}, {"requiredShards": 40}]},
             "physics": [{"fronthandPower": 1.5, "maxStack": 1}, {}, {}],
             "metadata": {"dynamicCourtTargets": [{"center": {"x": 1.5, "z": -2}, "scale": 3}, {}]}},
    "wall": {"metagame": {"type": 26, "linkedTo": "claw"}, "physics": [{"maxStack": 1.5}]}}})"));
  const SignatureMoveConfig& claw = *moves.GetSignatureMoveConfigByCharacterId("cat");
  EXPECT_EQ(claw.Type, SignatureMoveType::TheTiger);
  EXPECT_EQ(claw.GetPhysics(0).FronthandPower, 1.5f);
  // The second physics entry is empty, so 0.95 is the default of this field.
  EXPECT_EQ(claw.GetPhysics(1).MinSwipeStrength, 0.95f);
  EXPECT_THROW(claw.GetPhysics(3), core::OutOfRange);
  EXPECT_EQ(claw.DynamicCourtTargets->size(), 2);
  // The centre's x and z become the two components of the vector.
  EXPECT_EQ(claw.DynamicCourtTargets->front().center, core::Vector2(1.5f, -2));
  // Levels count from 0 and the first upgrade belongs to level 0, so level 0 looks at the second
  // one: 20 shards, of which 20 - 5 = 15 are missing. At the last level the requirement stays at
  // 40, but nothing is missing any more.
  const struct {
    int32_t level, required, missingOfFive;
  } upgrades[] = {{0, 20, 15}, {1, 40, 35}, {2, 40, 0}};
  for (const auto& [level, required, missing] : upgrades) {
    EXPECT_EQ(claw.GetNextUpgradeRequiredShards(level), required);
    EXPECT_EQ(claw.GetMissingShardsForNextUpgrade(level, 5), missing);
  }

  const SignatureMoveConfig& wall = moves.GetSignatureMoveConfig("wall");
  EXPECT_EQ(wall.GetNextUpgradeRequiredShards(0), 0);
  // With a maxStack of 1.5 "wall" is expected to be both; "claw", with 1, is neither.
  EXPECT_TRUE(wall.GetIsStackable() && wall.GetIsPercentageBased());
  EXPECT_FALSE(claw.GetIsStackable() || claw.GetIsPercentageBased());
  EXPECT_EQ(moves.ResolvePrimary("wall"), "claw");
  EXPECT_EQ(moves.ResolvePrimary("claw"), "claw");

  // The ids differ, so the clash lies in what both entries leave out, such as the character they
  // belong to.
  EXPECT_THROW(moves.UpdateConfig(json::Parse(R"({"content": {"a": {"metagame": {}, "physics": []},
                                                              "b": {"metagame": {}, "physics": []}}})")),
               core::DuplicateKey);
  // The failed update must leave the earlier moves in place and add none of its own: "wall" is
  // still known, "a" isn't.
  EXPECT_EQ(moves.GetSignatureMoveType("wall"), SignatureMoveType::TheBastion);
  EXPECT_EQ(moves.GetSignatureMoveType("a"), SignatureMoveType::None);
}

TEST(ItemConfigsTest, AttributesHaveIncrementsAndTiers) {
  MetagameAttributesConfig attributes;
  const logging::Capture log;
  attributes.UpdateConfig(json::Parse(R"({"content": {
    "attributes": {"serve": {"powerConstants": [[1, 4], [2], 3]}, "charm": {}}, "attributeTiers": [10, 20, 30],
    "skillAttributeTiers": {"quickCatch": [], "longCatch": [], "criticalBuff": [0.1, 0.2], "staminaBuff": [],
                            "counterStroke": [5, 6], "counterStrokeByType": {"serve": [6]}},
    "attributeIncrement": {"racquet": {"default": 0.5, "power": 1.5}},
    "slowdownFactor": {"constant": [0.1, 0.2], "valuesPowers": [1, 0], "slowdownFactorPowers": [2, 1]}}})"));
  EXPECT_TRUE(log.Contains("charm"));
  using enum AttributeIdentifierType;
  // A constant may be a fraction, a list of one number or a plain number: [1, 4] is 1 / 4 = 0.25.
  EXPECT_EQ(attributes.GetAttributeConfiguration(SERVE).PowerConstants, (std::vector<double>{0.25, 2, 3}));
  EXPECT_EQ(attributes.GetAttributeIncrement(ItemType::RACKET, POWER), 1.5f);
  // Speed has no increment of its own and takes the racket's default; shoes aren't listed at all
  // and get 0.
  EXPECT_EQ(attributes.GetAttributeIncrement(ItemType::RACKET, SPEED), 0.5f);
  EXPECT_EQ(attributes.GetAttributeIncrement(ItemType::SHOES, POWER), 0);
  // Tiers are positions counted from 1, found by comparing with a small tolerance: 20.005 matches
  // 20, the second entry. 25 lies between two entries and matches none, which gives 0.
  EXPECT_EQ(attributes.GetAttributeTier(20.005f), 2);
  EXPECT_EQ(attributes.GetAttributeTier(25), 0);
  EXPECT_EQ(attributes.GetSkillAttributeTier(CRITICAL_BUFF, 5, 0.2f), 2);
  // Serve has its own list, where 6 comes first. Volley has none and uses the common list [5, 6],
  // where 6 comes second.
  EXPECT_EQ(attributes.GetSkillAttributeTier(SCORE_BUFF_SERVE, 6, 0), 1);
  EXPECT_EQ(attributes.GetSkillAttributeTier(SCORE_BUFF_VOLLEY, 6, 0), 2);
  // Each constant is multiplied by powers of the value and of the factor: 0.1 * 2 * 0.5² + 0.2 * 1
  // * 0.5 = 0.05 + 0.1 = 0.15.
  EXPECT_FLOAT_EQ(attributes.GetAttributeValueNormalizedBySlowdownFactor(2, 0.5f), 0.15f);
  // The same sum gives 0.1 * 200 + 0.2 = 20.2 here, which is cut to 1.
  EXPECT_EQ(attributes.GetAttributeValueNormalizedBySlowdownFactor(200, 1), 1);
}

}  // namespace
}  // namespace metagame
