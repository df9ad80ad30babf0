#include "metagame/model/items/metagame_signature_moves_config.h"

#include "engine/core/fields.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {
namespace {

struct Upgrade {
  int32_t requiredShards = INT32_MAX;
};
struct MoveMetagame {
  std::string name, characterItemID, shardID, linkedTo;
  SignatureMoveType type = SignatureMoveType::None;
  std::vector<Upgrade> upgrades;
};
struct Center {
  float x = 0, z = 0;
};
struct Target {
  Center center;
  float scale = 0;
};
struct Metadata {
  std::vector<Target> dynamicCourtTargets;
  int32_t activationDifficultLevel = 1;
  std::vector<int32_t> attributeLevels;
};
struct Move {
  MoveMetagame metagame;
  std::vector<SignatureMovePhysics> physics;
  std::optional<Metadata> metadata;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::SignatureMovePhysics, {json::BaseFields<metagame::PhysicsItemInfo>()},
       {"maxStack", &R::MaxStack, Optional}, {"maxPointsDifference", &R::MaxPointsDifference, Optional},
       {"numberOfRallies", &R::NumberOfRallies, Optional},
       {"numberOfStrokesActive", &R::NumberOfStrokesActive, Optional},
       {"strokesPowerBuff", &R::StrokesPowerBuff, Optional},
       {"strokesAccuracyBuff", &R::StrokesAccuracyBuff, Optional},
       {"maxStrokesPowerBuff", &R::MaxStrokesPowerBuff, Optional},
       {"maxStrokesAccuracyBuff", &R::MaxStrokesAccuracyBuff, Optional},
       {"maxStaminaConsumptionReduction", &R::MaxStaminaConsumptionReduction, Optional},
       {"opponentStaminaPercentageToStartReduction", &R::OpponentStaminaPercentageToStartReduction, Optional},
       {"numberOfStrokesToActivate", &R::NumberOfStrokesToActivate, Optional},
       {"numberOfStrokesToDeactivate", &R::NumberOfStrokesToDeactivate, Optional},
       {"stackLossPercentPerRally", &R::StackLossPercentPerRally, Optional},
       {"outerLineStackValue", &R::OuterLineStackValue, Optional},
       {"innerLineStackValue", &R::InnerLineStackValue, Optional},
       {"moveSpeedBuff", &R::MoveSpeedBuff, Optional},
       {"maxBallScoreToActivate", &R::MaxBallScoreToActivate, Optional},
       {"strokesPercentBuff", &R::StrokesPercentBuff, Optional},
       {"criticalGuaranteedMultiplier", &R::CriticalGuaranteedMultiplier, Optional},
       {"chanceActivate", &R::ChanceActivate, Optional},
       {"maxLineDistanceToActivate", &R::MaxLineDistanceToActivate, Optional},
       {"maxBuffStaminaThreshold", &R::MaxBuffStaminaThreshold, Optional},
       {"maxNumberOfStrokesActive", &R::MaxNumberOfStrokesActive, Optional},
       {"minSwipeStrength", &R::MinSwipeStrength, Optional},
       {"minBallScoreToActivate", &R::MinBallScoreToActivate, Optional},
       {"minBallScoreIgnoresScoreBuff", &R::MinBallScoreIgnoresScoreBuff, Optional})
FIELDS(metagame::Upgrade, {"requiredShards", &R::requiredShards, Optional})
FIELDS(metagame::MoveMetagame, {"name", &R::name, Optional},
       {"characterItemID", &R::characterItemID, Optional}, {"shardID", &R::shardID, Optional},
       {"linkedTo", &R::linkedTo, Optional}, {"type", &R::type, Optional},
       {"upgrades", &R::upgrades, Optional})
FIELDS(metagame::Center, {"x", &R::x, Optional}, {"z", &R::z, Optional})
FIELDS(metagame::Target, {"center", &R::center, Optional}, {"scale", &R::scale, Optional})
FIELDS(metagame::Metadata, {"dynamicCourtTargets", &R::dynamicCourtTargets, Optional},
       {"activationDifficultLevel", &R::activationDifficultLevel, Optional},
       {"attributeLevels", &R::attributeLevels, Optional})
FIELDS(metagame::Move, {"metagame", &R::metagame}, {"physics", &R::physics},
       {"metadata", &R::metadata, Optional})

namespace metagame {

namespace {

SignatureMoveConfig ReadMove(const std::string& id, const json::Value& value) {
  auto move = json::Read<Move>(value, json::Complete, id);
  SignatureMoveConfig config{.Id = id,
                             .CharacterItemId = std::move(move.metagame.characterItemID),
                             .Name = std::move(move.metagame.name),
                             .ShardId = std::move(move.metagame.shardID),
                             .Type = move.metagame.type,
                             .LinkedToMoveId = std::move(move.metagame.linkedTo),
                             .Physics = std::move(move.physics)};
  for (const Upgrade& upgrade : move.metagame.upgrades)
    config.RequiredShards.push_back(upgrade.requiredShards);
  auto targets = std::make_shared<match::TargetPositions>();
  if (move.metadata) {
    for (const Target& target : move.metadata->dynamicCourtTargets)
      targets->push_back({{target.center.x, target.center.z}, target.scale});
    config.ActivationDifficultLevel = move.metadata->activationDifficultLevel;
    config.AttributeLevels = std::move(move.metadata->attributeLevels);
  }
  config.DynamicCourtTargets = std::move(targets);
  return config;
}

}  // namespace

match::StrokeAttributes SignatureMovePhysics::GetStrokeAttributePhysics(
    AttributeIdentifierType identifierType) const {
  using enum AttributeIdentifierType;
  switch (identifierType) {
    case POWER_BUFF_BACKHAND: return {BackhandPower, 0};
    case POWER_BUFF_FOREHAND: return {FronthandPower, 0};
    case POWER_BUFF_VOLLEY: return {VolleyPower, 0};
    case POWER_BUFF_SERVE: return {ServePower, 0};
    case ACCURACY_BUFF_BACKHAND: return {0, BackhandAccuracy};
    case ACCURACY_BUFF_FOREHAND: return {0, FronthandAccuracy};
    case ACCURACY_BUFF_VOLLEY: return {0, VolleyAccuracy};
    case ACCURACY_BUFF_SERVE: return {0, ServeAccuracy};
    case SPEED_BUFF_AGILITY: return {Speed, 0};
    case POWER_BUFF_ALL_STROKES: return {StrokesPowerBuff, 0};
    case ACCURACY_BUFF_ALL_STROKES: return {0, StrokesAccuracyBuff};
    case MAX_POWER_BUFF_ALL_STROKES: return {MaxStrokesPowerBuff, 0};
    case MAX_ACCURACY_BUFF_ALL_STROKES: return {0, MaxStrokesAccuracyBuff};
    default: return {};
  }
}

const SignatureMovePhysics& SignatureMoveConfig::GetPhysics(int32_t level) const {
  if (level < 0 || level > GetMaxLevel())
    throw core::OutOfRange("signature move " + Id + " has no level " + std::to_string(level));
  return Physics[level];
}

int32_t SignatureMoveConfig::GetNextUpgradeRequiredShards(int32_t level) const {
  if (RequiredShards.empty()) return 0;
  return RequiredShards[std::clamp(level + 1, 0, static_cast<int32_t>(RequiredShards.size()) - 1)];
}

int32_t SignatureMoveConfig::GetMissingShardsForNextUpgrade(int32_t level, int32_t shards) const {
  return IsMaxLevel(level) ? 0 : std::max(GetNextUpgradeRequiredShards(level) - shards, 0);
}

bool SignatureMoveConfig::GetIsStackable() const {
  const SignatureMovePhysics& first = GetPhysics(0);
  return first.MaxStack > 1 || first.MaxPointsDifference > 1 || first.NumberOfRallies > 1 ||
         first.NumberOfStrokesActive > 1 || first.MaxStrokesAccuracyBuff > 0 ||
         first.MaxStrokesPowerBuff > 0 || first.MaxBuffStaminaThreshold > 0;
}

bool SignatureMoveConfig::GetIsPercentageBased() const {
  const SignatureMovePhysics& first = GetPhysics(0);
  return first.MaxStaminaConsumptionReduction > 0 || first.MaxStrokesAccuracyBuff > 0 ||
         first.MaxStrokesPowerBuff > 0 || first.MaxBuffStaminaThreshold > 0 ||
         Type == SignatureMoveType::TheBastion;
}

void MetagameSignatureMovesConfig::UpdateConfig(const json::Value& data) {
  core::OrderedMap<std::string, SignatureMoveConfig> moves;
  std::set<std::string> characters;
  for (const json::Member& member : data.At("content").Members()) {
    SignatureMoveConfig move = ReadMove(member.key, member.value);
    if (!characters.insert(move.CharacterItemId).second)
      throw core::DuplicateKey("character " + move.CharacterItemId + " has two signature moves");
    moves.insert_or_assign(member.key, std::move(move));
  }
  _moves = std::move(moves);
}

const SignatureMoveConfig& MetagameSignatureMovesConfig::GetSignatureMoveConfig(std::string_view id) const {
  const auto found = _moves.find(id);
  if (found != _moves.end()) return found->second;
  throw platform::WithObservability(
      core::OutOfRange("Error while getting info on signature move id = " + std::string(id)));
}

const SignatureMoveConfig* MetagameSignatureMovesConfig::GetSignatureMoveConfigByCharacterId(
    std::string_view characterId) const {
  for (const auto& [id, move] : _moves)
    if (move.CharacterItemId == characterId) return &move;
  return nullptr;
}

SignatureMoveType MetagameSignatureMovesConfig::GetSignatureMoveType(std::string_view id) const {
  const auto found = _moves.find(id);
  return found == _moves.end() ? SignatureMoveType::None : found->second.Type;
}

std::string_view MetagameSignatureMovesConfig::ResolvePrimary(std::string_view id) const {
  const auto found = _moves.find(id);
  const bool isLinked = found != _moves.end() && !found->second.LinkedToMoveId.empty();
  return isLinked ? std::string_view(found->second.LinkedToMoveId) : id;
}

}  // namespace metagame
