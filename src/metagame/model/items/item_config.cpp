/*
 * Turns one card's entry in the items document into an ItemConfig and answers questions about its
 * levels and attributes. The private structs and the FIELDS tables mirror the document, whose
 * shape differs in places from the types that matches use. ItemConfig::Read parses into those
 * structs, moves or copies the result into the card and picks the shape of the skills by the
 * card's type; SetSkills and SetCharacterSkills then translate them for matches. Levels passed to
 * the getters count upgrades, and adding a base level gives the display level by which physics are
 * stored.
 */
#include "metagame/model/items/item_config.h"

#include "engine/core/fields.h"
#include "foundation/security/unique_id.h"

namespace metagame {
namespace {

// Skills whose shape in the items document differs from that in matches.
struct Counter {
  match::StrokeType strokeMask{};
  float errorRadiusMultiplier = 0;
  float chanceActivate = 1;
  bool hudCounter = false, replacesStringBuff = false, suppressedByCatch = false;
};
// The document wraps the list in an object, {"multipliers": [...]}. SetSkills unwraps it, and the
// skill that holds it decides which setter gets the numbers: SetMaxSpeed for longCatch,
// SetUnableToSwing for quickCatch.
struct Multipliers {
  std::vector<float> multipliers;
};
struct SpeedHandicap {
  struct Point {
    float staminaRatio = 0, speedRate = 0;
  };
  std::vector<Point> keypoints;
  float activeSince = 0;
};
// The document nests the factors by direction, while the match type has them side by side. Factors
// start at 1 and the chance at 0, so a character without a spin entry has no chance of spin.
struct Spin {
  struct Factors {
    float bounceHeightFactor = 1, bounceSpeedFactor = 1, criticalMultiplier = 1;
  };
  float chance = 0;
  Factors topspin, backspin;
};
struct RandomBuff {
  struct Option {
    float weight = 0;
    // An option without buffs is skipped by SetCharacterSkills together with its weight, so it
    // adds nothing to the list that matches get.
    std::optional<match::RandomBuffStats> buffs;
  };
  std::vector<Option> stats;
};

struct StringSkills {
  std::vector<Counter> counterStroke;
  // Empty when the card lacks the skill, in which case SetSkills does not touch the match's value.
  // The plain members below are copied either way.
  std::optional<Multipliers> longCatch, quickCatch;
  match::StaminaBuffAttributes staminaBuff;
  match::CriticalBuffAttributes criticalBuff;
};
// Derives from StringSkills so that the basic skills of a character go through the same SetSkills
// as those of other cards. A skill added to the base reaches both kinds, one added here only
// characters.
struct CharacterSkills : StringSkills {
  match::StaminaConsumptionAttributes staminaConsumption;
  match::StaminaFreezeAttributes staminaFreeze;
  match::StartingStrokesAttributes startingStrokes;
  RandomBuff randomBuff;
  std::optional<SpeedHandicap> speedHandicap;
  match::LuckyAttributes lucky;
  Spin spin;
  match::CatchAttributes catches;
};

struct Metagame {
  ItemRarity rarity{};
  ItemType type{};
  int32_t baseLevel = 1, category = 0;
  std::vector<MetagameItemUpgradeInfo> upgrades;
  std::string tour, earlyAccessUntil, availableUntil, linkedTo;
};

// Leaves out the skills, because their shape depends on metagame.type, which is known only once
// this part has been read.
struct Item {
  std::vector<PhysicsItemInfo> physics;
  ConstantPhysicsItemInfo constants;
  Metagame metagame;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using Spin = metagame::Spin;

// Each table pairs keys of the document with members, and keys not marked Optional have to be
// present. The spelling is fixed by the document and not uniform: the forehand is "fronthandPower"
// in physics but "forehandPower" in random buffs, and "catch" fills `catches`.
FIELDS(metagame::Counter, {"strokeMask", &R::strokeMask},
       {"errorRadiusMultiplier", &R::errorRadiusMultiplier}, {"chanceActivate", &R::chanceActivate, Optional},
       {"hudCounter", &R::hudCounter, Optional}, {"replacesStringBuff", &R::replacesStringBuff, Optional},
       {"suppressedByCatch", &R::suppressedByCatch, Optional})
FIELDS(metagame::Multipliers, {"multipliers", &R::multipliers})
FIELDS(match::StaminaBuffAttributes, {"multiplier", &R::StaminaMultiplier})
FIELDS(match::CriticalBuffAttributes, {"chance", &R::CriticalChance}, {"multiplier", &R::PowerMultiplier})
FIELDS(match::StaminaConsumptionAttributes, {"staminaConsumptionK", &R::K, Optional},
       {"staminaSpeedRelaxedK", &R::RelaxedK, Optional}, {"staminaShotS", &R::S, Optional},
       {"staminaShotM", &R::M, Optional}, {"staminaSpeedReceiveK", &R::ReceiveK, Optional})
FIELDS(match::StaminaFreezeAttributes, {"duration", &R::Duration})
FIELDS(match::StartingStrokesAttributes, {"fronthandPowerBuff", &R::forehandPowerBuff},
       {"servePowerBuff", &R::servePowerBuff}, {"numberOfStrokesActive", &R::numberOfStrokesActive},
       {"chanceActivate", &R::chanceActivate})
FIELDS(match::RandomBuffStats, {"servePower", &R::servePower, Optional},
       {"serveAccuracy", &R::serveAccuracy, Optional}, {"forehandPower", &R::forehandPower, Optional},
       {"forehandAccuracy", &R::forehandAccuracy, Optional}, {"backhandPower", &R::backhandPower, Optional},
       {"backhandAccuracy", &R::backhandAccuracy, Optional}, {"volleyPower", &R::volleyPower, Optional},
       {"volleyAccuracy", &R::volleyAccuracy, Optional}, {"stamina", &R::stamina, Optional},
       {"speed", &R::speed, Optional})
FIELDS(metagame::RandomBuff::Option, {"weight", &R::weight, Optional}, {"buffs", &R::buffs, Optional})
FIELDS(metagame::RandomBuff, {"stats", &R::stats, Optional})
FIELDS(metagame::SpeedHandicap::Point, {"staminaRatio", &R::staminaRatio, Optional},
       {"speedRate", &R::speedRate, Optional})
FIELDS(metagame::SpeedHandicap, {"keypoints", &R::keypoints}, {"activeSince", &R::activeSince, Optional})
FIELDS(match::LuckyAttributes, {"probability", &R::Probability, Optional},
       {"reconciliationGracePeriod", &R::ReconciliationGracePeriod, Optional})
FIELDS(Spin::Factors, {"bounceHeightFactor", &R::bounceHeightFactor, Optional},
       {"bounceSpeedFactor", &R::bounceSpeedFactor, Optional},
       {"criticalMultiplier", &R::criticalMultiplier, Optional})
FIELDS(Spin, {"chance", &R::chance}, {"topspin", &R::topspin, Optional}, {"backspin", &R::backspin, Optional})
FIELDS(match::CatchAttributes, {"longCatch", &R::LongCatch, Optional},
       {"quickCatch", &R::QuickCatch, Optional})
FIELDS(metagame::StringSkills, {"counterStroke", &R::counterStroke, Optional},
       {"longCatch", &R::longCatch, Optional}, {"quickCatch", &R::quickCatch, Optional},
       {"staminaBuff", &R::staminaBuff, Optional}, {"criticalBuff", &R::criticalBuff, Optional})
FIELDS(metagame::CharacterSkills, {json::BaseFields<metagame::StringSkills>()},
       {"staminaConsumption", &R::staminaConsumption, Optional},
       {"staminaFreeze", &R::staminaFreeze, Optional}, {"startingStrokes", &R::startingStrokes, Optional},
       {"randomBuff", &R::randomBuff, Optional}, {"speedHandicap", &R::speedHandicap, Optional},
       {"lucky", &R::lucky, Optional}, {"spin", &R::spin, Optional}, {"catch", &R::catches, Optional})

FIELDS(metagame::PhysicsItemInfo, {"servePower", &R::ServePower, Optional},
       {"backhandPower", &R::BackhandPower, Optional}, {"fronthandPower", &R::FronthandPower, Optional},
       {"volleyPower", &R::VolleyPower, Optional}, {"serveAccuracy", &R::ServeAccuracy, Optional},
       {"backhandAccuracy", &R::BackhandAccuracy, Optional},
       {"fronthandAccuracy", &R::FronthandAccuracy, Optional},
       {"volleyAccuracy", &R::VolleyAccuracy, Optional}, {"speed", &R::Speed, Optional},
       {"stamina", &R::Stamina, Optional})
FIELDS(metagame::ConstantPhysicsItemInfo, {"height", &R::Height, Optional}, {"reach", &R::Reach, Optional},
       {"verticalReachFactor", &R::VerticalReachFactor, Optional}, {"leftHanded", &R::LeftHanded, Optional},
       {"maxShotSpeed", &R::MaxShotSpeed, Optional},
       {"receivingAngleScoreK", &R::ReceivingAngleScoreConstant, Optional},
       {"receivingInputScoreK", &R::ReceivingInputScoreConstant, Optional},
       {"scoreByBallSpeedCurveType", &R::ScoreByBallSpeedCurveType, Optional},
       {"scoreByBallDistanceCurveType", &R::ScoreByBallDistanceCurveType, Optional},
       {"scoreByBallHeightCurveType", &R::ScoreByBallHeightCurveType, Optional},
       {"scoreByHandicapTimeCurveType", &R::ScoreByHandicapTimeCurveType, Optional},
       {"responseTimeK", &R::ResponseTimeK, Optional}, {"unableToSwingK", &R::UnableToSwingK, Optional},
       {"maxRecoverTimeK", &R::MaxRecoverTimeK, Optional}, {"minRecoverTimeK", &R::MinRecoverTimeK, Optional},
       {"receiveTimeSurplusThresholdK", &R::ReceiveTimeSurplusThresholdK, Optional},
       {"unableToSwingQuotaK", &R::UnableToSwingQuotaK, Optional},
       {"maxPenalizedHandicapTimeK", &R::MaxPenalizedHandicapTimeK, Optional},
       {"maxScoreHandicapScorePenalty", &R::MaxScoreHandicapScorePenalty, Optional},
       {"minLongCatchScoreOverride", &R::MinLongCatchScoreOverride, Optional},
       {"maxLongCatchScoreOverride", &R::MaxLongCatchScoreOverride, Optional},
       {"minQuickCatchScoreOverride", &R::MinQuickCatchScoreOverride, Optional},
       {"maxQuickCatchScoreOverride", &R::MaxQuickCatchScoreOverride, Optional},
       {"forwardSpeedMultiplier", &R::ForwardSpeedMultiplier, Optional},
       {"backwardSpeedMultiplier", &R::BackwardSpeedMultiplier, Optional})
FIELDS(metagame::MetagameItemUpgradeInfo, {"quantity", &R::Quantity}, {"softCost", &R::SoftCurrencyCost})
FIELDS(metagame::Metagame, {"rarity", &R::rarity}, {"type", &R::type}, {"baseLevel", &R::baseLevel, Optional},
       {"category", &R::category}, {"upgrades", &R::upgrades}, {"tour", &R::tour, Optional},
       {"earlyAccessUntil", &R::earlyAccessUntil, Optional}, {"availableUntil", &R::availableUntil, Optional},
       {"linkedTo", &R::linkedTo, Optional})
FIELDS(metagame::Item, {"physics", &R::physics}, {"non_upgradable_physics", &R::constants, Optional},
       {"metagame", &R::metagame})

namespace metagame {

namespace {

// Maps the power and the accuracy key of a stroke to the same attribute. The keys must match those
// in the table of PhysicsItemInfo: a stat that is added there but not here gives NONE and is
// missing from the card's relevant attributes.
AttributeIdentifierType AttributeOf(std::string_view physicsKey) {
  using enum AttributeIdentifierType;
  static const std::unordered_map<std::string_view, AttributeIdentifierType> attributes = {
      {"servePower", SERVE},        {"serveAccuracy", SERVE},        {"volleyPower", VOLLEY},
      {"volleyAccuracy", VOLLEY},   {"backhandPower", BACKHAND},     {"backhandAccuracy", BACKHAND},
      {"fronthandPower", FOREHAND}, {"fronthandAccuracy", FOREHAND}, {"speed", SPEED},
      {"stamina", STAMINA}};
  const auto found = attributes.find(physicsKey);
  return found == attributes.end() ? NONE : found->second;
}

void SetSkills(const StringSkills& from, match::SkillsAttributes& to) {
  // Values go in by position, so their order has to follow that of the counter type in matches.
  // Entries are appended, so a second call on the same target would double them.
  for (const Counter& counter : from.counterStroke)
    to.Counters.emplace_back(counter.strokeMask, counter.errorRadiusMultiplier, counter.chanceActivate,
                             counter.hudCounter, counter.replacesStringBuff, counter.suppressedByCatch);
  if (from.longCatch) to.LongCatch.SetMaxSpeed(from.longCatch->multipliers);
  if (from.quickCatch) to.QuickCatch.SetUnableToSwing(from.quickCatch->multipliers);
  to.StaminaBuff = from.staminaBuff;
  to.CriticalBuff = from.criticalBuff;
}

void SetCharacterSkills(const CharacterSkills& from, match::CharacterSkillsAttributes& to) {
  SetSkills(from, to);
  to.StaminaConsumption = from.staminaConsumption;
  to.StaminaFreeze = from.staminaFreeze;
  to.StartingStrokes = from.startingStrokes;
  for (const RandomBuff::Option& option : from.randomBuff.stats)
    if (option.buffs) to.RandomBuff.stats.push_back({*option.buffs, option.weight});
  // The order within each pair matters: the stamina ratio comes first, as the input of the curve,
  // then the speed rate.
  if (from.speedHandicap) {
    std::vector<std::pair<float, float>> points;
    for (const SpeedHandicap::Point& point : from.speedHandicap->keypoints)
      points.emplace_back(point.staminaRatio, point.speedRate);
    to.SpeedHandicapCurve = {from.speedHandicap->activeSince, core::Curve::Linear(points)};
  }
  to.Lucky = from.lucky;
  to.Spin.SpinChance = from.spin.chance;
  to.Spin.TopspinBounceHeightFactor = from.spin.topspin.bounceHeightFactor;
  to.Spin.TopspinBounceSpeedFactor = from.spin.topspin.bounceSpeedFactor;
  to.Spin.TopspinCriticalMultiplier = from.spin.topspin.criticalMultiplier;
  to.Spin.BackspinBounceHeightFactor = from.spin.backspin.bounceHeightFactor;
  to.Spin.BackspinBounceSpeedFactor = from.spin.backspin.bounceSpeedFactor;
  to.Spin.BackspinCriticalMultiplier = from.spin.backspin.criticalMultiplier;
  to.Catch = from.catches;
}

}  // namespace

// FOREHAND reads the Fronthand fields; both words stand for the same stroke here. A card with
// VolleyPower 12 and VolleyAccuracy 7 gives {12, 7} for VOLLEY, while Speed 30 gives {30, 0} for
// SPEED.
match::StrokeAttributes PhysicsItemInfo::GetAttributePhysics(AttributeIdentifierType identifierType) const {
  using enum AttributeIdentifierType;
  switch (identifierType) {
    case SERVE: return {ServePower, ServeAccuracy};
    case VOLLEY: return {VolleyPower, VolleyAccuracy};
    case BACKHAND: return {BackhandPower, BackhandAccuracy};
    case FOREHAND: return {FronthandPower, FronthandAccuracy};
    case SPEED: return {Speed, 0};
    case STAMINA: return {Stamina, 0};
    default: return {};
  }
}

ItemConfig ItemConfig::Read(const std::string& id, const json::Value& value) {
  auto item = json::Read<Item>(value, json::Complete, id);
  ItemConfig config;
  config.Id = id;
  config._physics = std::move(item.physics);
  config._constantPhysics = item.constants;
  // The keys are taken from the document again because a parsed stat of 0 looks the same as one
  // that was left out. All levels count, and the order is that of first appearance: the keys
  // speed, servePower, serveAccuracy give SPEED, SERVE, since serveAccuracy finds SERVE already in
  // the list.
  for (const json::Value& level : value["physics"].Items()) {
    for (const json::Member& stat : level.Members()) {
      const AttributeIdentifierType attribute = AttributeOf(stat.key);
      if (attribute != AttributeIdentifierType::NONE && !config.IsRelevantAttribute(attribute))
        config._relevantAttributes.push_back(attribute);
    }
  }

  Metagame& metagame = item.metagame;
  MetagameItemInfo& info = config.MetagameInfo;
  info.Rarity = metagame.rarity;
  info.Type = metagame.type;
  info.BaseLevel = metagame.baseLevel;
  info.Category = metagame.category;
  info.Upgrades = std::move(metagame.upgrades);
  info.UnlockTourId = std::move(metagame.tour);
  // If Parse gives no date, the fallbacks are the earliest and the latest one, so early access
  // counts as long over and availability as unlimited.
  info.EarlyAccessUntil = core::DateTime::Parse(metagame.earlyAccessUntil).value_or(core::DateTime::Min);
  info.AvailableUntil = core::DateTime::Parse(metagame.availableUntil).value_or(core::DateTime::Max);
  info.LinkedToItemId = std::move(metagame.linkedTo);

  // IsCharacter looks at MetagameInfo.Type, so the type has to be set before this choice. Reading
  // a character as StringSkills would lose its own skills, such as spin and lucky.
  if (config.IsCharacter())
    SetCharacterSkills(json::Read<CharacterSkills>(value["skills"], json::Complete, id), config.Skills);
  else
    SetSkills(json::Read<StringSkills>(value["skills"], json::Complete, id), config.Skills);
  return config;
}

// Compares display levels, then converts back to upgrades. With BaseLevel 4, level 6 and cap 8,
// the display level 10 becomes 8 and the result is 4. With cap 3 the difference is -1 and the
// result is 0, which still displays as 4; CapLevelByDisplayValue deals with that case.
int32_t ItemConfig::GetCappedLevel(int32_t level, int32_t displayLevelCap) const {
  return std::max(std::min(GetDisplayLevel(level), displayLevelCap) - MetagameInfo.BaseLevel, 0);
}

const PhysicsItemInfo& ItemConfig::GetPhysicsWithBaseLevel(int32_t level, int32_t baseLevel) const {
  // Display levels start at 1 and the list at 0, so level 2 with base level 4 is display level 6
  // and index 5. The level may be negative, as CapForMatch can return it: -2 with base level 5
  // gives index 2.
  const int32_t index = level + baseLevel - 1;
  if (index < 0 || index >= static_cast<int32_t>(_physics.size()))
    throw core::OutOfRange("item " + Id + " has no physics for level " + std::to_string(level));
  return _physics[index];
}

const ConstantPhysicsItemInfo& ItemConfig::GetConstantPhysics() const {
  // Read fills _constantPhysics for cards of any type. The check keeps callers from taking the
  // defaults of, say, a racket, such as a height of 0, for real values.
  if (!IsCharacter())
    throw core::InvalidOperation("Should not access ConstantPhysics through a item of type " +
                                 std::string(core::Name(MetagameInfo.Type)));
  return _constantPhysics;
}

bool ItemConfig::IsRelevantAttribute(AttributeIdentifierType type) const {
  return std::ranges::find(_relevantAttributes, type) != _relevantAttributes.end();
}

// Only the id and the tour change: Fake(12) sets "Tour12" and leaves type, rarity, physics and any
// link to a primary card as they were. Apply it to a copy, as ItemConfigCollection stores its
// cards by id and groups them by tour while loading.
void ItemConfig::Fake(int32_t tourNumber) {
  Id = foundation::UniqueId::Generate().ToString();
  MetagameInfo.UnlockTourId = "Tour" + std::to_string(tourNumber);
}

}  // namespace metagame
