/*
 * Checks item configurations, the player physics put together from a lineup, the capping of
 * levels, the state of a player's items and the power of decks. Lineup picks cards from the
 * shipped items, and PhysicsAggregator looks them up by id and merges them in lineup order. Tests
 * on shipped content compare results with presets or with each other, while the others use small
 * configurations whose results can be worked out by hand.
 */
#include <gtest/gtest.h>

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/player_presets.h"
#include "metagame/model/items/character_item_state.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/items/physics_aggregator.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shipped_document.h"

namespace metagame {
namespace {

using match::PlayerItem;

// Loads the offline configurations on the first call and keeps just the items for the rest of the
// run.
const ItemConfigCollection& ShippedItems() {
  static const auto items = MetagameConfigCollection::Offline().ItemsConfig;
  return *items;
}

// Returns the first starter card of each type, or the first that isn't one.
std::vector<PlayerItem> Lineup(bool starter, int32_t level) {
  std::vector<PlayerItem> lineup;
  // The lineup follows the order of the enum's members. This order matters, because a string
  // multiplies only the stamina of the cards before it.
  for (const core::EnumMember& type : core::Members<ItemType>()) {
    for (const ItemConfig* item : ShippedItems().GetAllItemsOfType(static_cast<ItemType>(type.value))) {
      // The starter filter applies to equipment alone; for other items both kinds of lineup take
      // the first one.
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
    float tolerance;  // upgradable cards differ a little from each other
  } cases[] = {{Lineup(true, 0), "minimum", 0.0001f}, {Lineup(false, 11), "maximum", 0.02f}};
  // Levels count from 0, so level 11 on a card with base level 1 shows 12, the common top level
  // that the next test checks.
  for (const auto& [lineup, preset, tolerance] : cases) {
    SCOPED_TRACE(preset);
    // Expects one card for each type. A type without a matching card would be missing from the
    // sums, so the test stops here.
    ASSERT_EQ(lineup.size(), 8);
    const match::AttributesWrapper player = PhysicsAggregator(ShippedItems()).Aggregate(lineup);
    const match::AttributesWrapper expected = presets.Get(preset);
    using enum AttributeIdentifierType;
    for (const auto type : {SPEED, STAMINA, SERVE, VOLLEY, FOREHAND, BACKHAND}) {
      const auto stat = player.Physics->GetAttributePhysics(type),
                 goal = expected.Physics->GetAttributePhysics(type);
      // The tolerance is relative to the preset: at 0.02, a goal of 50 allows a difference of 1.
      EXPECT_NEAR(stat.Power, goal.Power, goal.Power * tolerance) << core::Name(type);
      EXPECT_NEAR(stat.Accuracy, goal.Accuracy, goal.Accuracy * tolerance) << core::Name(type);
    }
    EXPECT_EQ(player.Physics->Height, expected.Physics->Height);
    EXPECT_EQ(player.DeckDependent->UnableToSwing, expected.DeckDependent->UnableToSwing);
  }
}

TEST(ItemsTest, ShippedCardsEndAtTheSameLevel) {
  for (const auto& [id, card] : ShippedItems().GetConfigs()) {
    if (!card.MetagameInfo.HasUpgrades()) continue;
    // Shown levels include the base level, so a card that starts higher has fewer upgrades on its
    // way to 12.
    EXPECT_EQ(card.GetDisplayMaxLevel(), 12) << id;
    EXPECT_GT(card.GetPhysics(card.GetMaxLevel()).GetAttributePhysics(card.RelevantAttributes()[0]).Power,
              card.GetPhysics(0).GetAttributePhysics(card.RelevantAttributes()[0]).Power)
        << id;
    // Characters bring all six attributes, every other upgradable card three.
    EXPECT_EQ(card.RelevantAttributes().size(), card.IsCharacter() ? 6 : 3) << id;
  }
}

TEST(ItemsTest, StringsMultiplyTheStaminaOfTheCardsBeforeThem) {
  ItemConfigCollection items;
  // The hero's base level of 2 makes level 0 read the second physics entry, the one with 50
  // stamina. The string's stamina isn't an amount but a factor.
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
  // The factor 1.056 is rounded to 1.06, and (50 + 10) * 1.06 = 63.6; unrounded it would give
  // 63.36.
  EXPECT_FLOAT_EQ(staminaOf({{"hero"}, {"shoes"}, {"string"}}), 63.6f);
  // The shoes now come after the string and are added unmultiplied: 50 * 1.06 + 10 = 63.
  EXPECT_FLOAT_EQ(staminaOf({{"hero"}, {"string"}, {"shoes"}}), 63);

  const match::AttributesWrapper player = aggregator.Aggregate(std::vector<PlayerItem>{{"hero"}, {"string"}});
  EXPECT_TRUE(player.Physics->LeftHanded);
  EXPECT_EQ(player.Physics->BallScoreAttributes.ScoreByBallDistanceCurveType, 3);
  EXPECT_EQ(player.DeckDependent->UnableToSwing, 1.5f);
  EXPECT_EQ(player.StringSkills->StaminaBuff.StaminaMultiplier, 1.2f);
  const match::CharacterSkillsAttributes& skills = *player.CharacterSkills;
  // Multipliers may be written as text or as numbers.
  EXPECT_EQ(skills.LongCatch.MaxSpeedBoost(), (std::vector<float>{1.5f, 2}));
  EXPECT_EQ(skills.Counters.at(0).Mask, match::StrokeType::Forehand | match::StrokeType::Backhand);
  // The document sets no chance, so a counter without one is certain to activate.
  EXPECT_EQ(skills.Counters.at(0).chanceActivate, 1);
  // The second entry has a weight but no buffs, and is left out.
  ASSERT_EQ(skills.RandomBuff.stats.size(), 1);
  EXPECT_EQ(skills.RandomBuff.stats[0].buffs.speed, 1.5f);
  // The first keypoint has no stamina ratio and so lies at 0. Halfway between 0.5 at 0 and 1 at 1
  // the curve gives 0.75.
  EXPECT_EQ(skills.SpeedHandicapCurve.Curve.Evaluate(0.5f), 0.75f);

  // Stamina is the only attribute in the shoes' physics; the response time doesn't count as one.
  EXPECT_EQ(items.GetItemConfig("shoes").RelevantAttributes().size(), 1);
  EXPECT_EQ(items.GetSecondaryOf("hero")->Id, "string");
  EXPECT_EQ(items.ResolvePrimary("shoes"), "hero");
  // An id without a configuration resolves to itself instead of failing.
  EXPECT_EQ(items.ResolvePrimary("unknown"), "unknown");
  // All eight types have an entry, though the document has items of just three.
  EXPECT_EQ(items.GetItemsByType().size(), 8);
  const logging::Capture log;
  EXPECT_THROW(staminaOf({{"unknown"}}), core::OutOfRange);
  // The hero has no third physics entry, which level 1 on top of base level 2 would need.
  EXPECT_THROW(staminaOf({{"hero", 1}}), core::OutOfRange);
  EXPECT_THROW(items.GetItemConfig("shoes").GetConstantPhysics(), core::InvalidOperation);

  EXPECT_ANY_THROW(items.UpdateConfig(json::Parse(R"({"content": {"new": {"physics": []}}})")));
  EXPECT_TRUE(items.HasItem("hero"));  // the earlier configuration stays
}

TEST(ItemsTest, UpgradesSpendCopies) {
  MetagameItemInfo item{.Upgrades = {{2, 5}, {4, 20}, {8, 50}}, .UnlockTourId = "Tour5"};
  EXPECT_EQ(item.UnlockTourNumber(), 5);
  // Copies are spent upgrade by upgrade: 2 + 4 = 6 fit into 10, but the third upgrade needs 2 + 4
  // + 8 = 14 in all.
  EXPECT_EQ(item.GetCurrentMaxUpgradableLevel(0, 10), 2);
  EXPECT_EQ(item.GetCurrentMaxUpgradableLevel(0, 14), 3);
  EXPECT_TRUE(item.IsUpgradeAvailable(1, 4));
  // Three upgrades end at level 3, so no number of copies helps there; the next cost is then -1.
  EXPECT_FALSE(item.IsUpgradeAvailable(3, 100));
  EXPECT_EQ(item.GetCopiesForNextLevel(3), -1);
  item.Upgrades.clear();
  EXPECT_FALSE(item.IsUpgradeAvailable(0, 100));
}

TEST(ItemsTest, LevelsAreCappedByWhatPlayersSee) {
  ItemConfig gear;
  gear.MetagameInfo = {.Type = ItemType::SHOES, .Upgrades = std::vector<MetagameItemUpgradeInfo>(9)};
  ItemConfig champion = gear, starter = gear;
  champion.MetagameInfo.BaseLevel = 6;
  starter.MetagameInfo.Upgrades.clear();
  // On base level 1, level 4 shows 5 and the simulated level 2 shows 3.
  const PlayerItemInfo info{.Level = 4, .SimulatedLevel = 2};
  using enum AttributeSelect;
  // A cap is a shown level, so a base of 1 and a cap of 3 leave level 2. A level that just reaches
  // the cap counts as capped only when strict is set, and isn't lowered even then. For a champion
  // with base 6, a cap of 8 leaves 8 - 6 = 2; a cap of 3 lies below its base, so the base drops to
  // 1 as well. Starter cards have no upgrades and aren't capped.
  const struct {
    const ItemConfig& item;
    std::optional<int32_t> cap;
    AttributeSelect select;
    bool strict, capped;
    int32_t physical, base;
  } cases[] = {
      {gear, {}, Regular, false, false, 4, 1},   {gear, 5, Regular, false, false, 4, 1},
      {gear, 5, Regular, true, true, 4, 1},      {gear, 3, Regular, false, true, 2, 1},
      {gear, 3, Simulated, false, false, 2, 1},  {gear, 3, Maxed, false, true, 2, 1},
      {champion, 8, Maxed, false, true, 2, 6},   {champion, 3, Regular, false, true, 2, 1},
      {starter, 1, Regular, false, false, 4, 1},
  };
  for (const auto& [item, cap, select, strict, capped, physical, base] : cases) {
    const auto level = ItemLevelHelper::CapLevelByDisplayValue(info, item, cap, select, 1, strict);
    EXPECT_EQ(level.IsCapped, capped);
    EXPECT_EQ(level.PhysicalLevel, physical);
    EXPECT_EQ(level.PhysicalBaseLevel, base);
  }
}

TEST(ItemsTest, PlayersItemsRememberWhatWasDismissed) {
  const json::Value data = json::Parse(
      R"({"id": "cat", "quantity": 1, "level": 3, "equipped": true, "new": false,
          "favoritedAt": "2026-05-01T12:00:00.250+02:00"})");
  auto info = std::make_shared<PlayerItemInfo>(json::Read<PlayerItemInfo>(data, json::Complete, "items"));
  // The offset is taken into account and the milliseconds are kept: 12:00 at +02:00 is 10:00 UTC.
  EXPECT_EQ(info->FavoritedAt, core::DateTime::Parse("2026-05-01T10:00:00.250Z"));
  EXPECT_FALSE(info->IsGemBadgeDismissedForLevel());
  info->DismissGemBadge();
  EXPECT_TRUE(info->IsGemBadgeDismissedForLevel());
  // The dismissal holds for one level only, so the badge is due again after an upgrade.
  ++info->Level;
  EXPECT_FALSE(info->IsGemBadgeDismissedForLevel());

  ItemConfig cat;
  cat.MetagameInfo.Upgrades.resize(9, {2, 10});
  // The state shares info with the test, so changes made on either side are seen by the other.
  CharacterItemState state(cat, info, CharacterItemState::Availability::Available);
  // The next upgrade needs 2 copies, and the item was read with a quantity of 1.
  EXPECT_FALSE(state.CanUpgrade());
  state.Equip();
  EXPECT_TRUE(info->IsFavorite() && info->Equipped);
  info->CopiesOwned = 0;
  state.Equip();  // first removes the mark as favourite
  EXPECT_TRUE(!info->IsFavorite() && info->Equipped && state.Equipped());

  json::Value incomplete = data;
  incomplete.Remove("quantity");
  // With Complete, a missing quantity is an error and doesn't become 0.
  EXPECT_THROW(json::Read<PlayerItemInfo>(incomplete, json::Complete), core::Format);
}

TEST(ItemsTest, RaritiesHaveNamesInDocuments) {
  // Goes through every member, so a new rarity whose text doesn't lead back to it fails here.
  for (const core::EnumMember& member : core::Members<ItemRarity>()) {
    const auto rarity = static_cast<ItemRarity>(member.value);
    EXPECT_EQ(MetagameItemRarityExtensions::GetRarity(MetagameItemRarityExtensions::GetStringId(rarity)),
              rarity);
  }
  EXPECT_EQ(MetagameItemRarityExtensions::GetRarity("Rare"), ItemRarity::UNKNOWN);
}

TEST(ItemsTest, DecksGetStrongerWithTheirCards) {
  MetagameAttributesConfig attributes;
  attributes.UpdateConfig(ShippedDocument("attributes"));
  const auto power = [&](const std::vector<PlayerItem>& lineup) {
    return ItemAttributeHelper::GetDeckPower(lineup, ShippedItems(), attributes);
  };
  EXPECT_GT(power(Lineup(true, 0)), 100);
  EXPECT_GT(power(Lineup(false, 10)), 1.7f * power(Lineup(true, 0)));
  // Constants come in order of rising powers: 1 + 0.5 * 2 + 0.25 * 4 = 3.
  EXPECT_EQ(ItemAttributeHelper::Polynomial(2, std::vector<double>{1, 0.5, 0.25}), 3);
  // The polynomials give 3 * 1 = 3 and 4 * 2 = 8, which are weighted 0.4 and 0.6: 1.2 + 4.8 = 6.
  EXPECT_EQ(ItemAttributeHelper::GetAttributeValue({1, 2}, {0.5f, {0, 3}, {0, 4}}, 0.6f), 6);
  // The first polynomial gives -3.2, but an attribute's value doesn't go below 0.
  EXPECT_EQ(ItemAttributeHelper::GetAttributeValue({1, 0}, {1, {-3.2}, {}}, 0), 0);
}

}  // namespace
}  // namespace metagame
