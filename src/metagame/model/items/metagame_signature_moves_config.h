#pragma once

#include "engine/core/ordered_map.h"
#include "match/model/signature_move_type.h"
#include "match/model/target_position.h"
#include "metagame/model/items/item_config.h"

namespace metagame {

using match::SignatureMoveType;

// What a signature move does at one level: factors on its player's abilities, and when it becomes active. The
// type of the move decides which fields count.
struct SignatureMovePhysics : PhysicsItemInfo {
  float MaxStack = 0, MaxPointsDifference = 0;
  int32_t NumberOfRallies = 0, NumberOfStrokesActive = 0;
  float StrokesPowerBuff = 0, StrokesAccuracyBuff = 0, MaxStrokesPowerBuff = 0, MaxStrokesAccuracyBuff = 0;
  float MaxStaminaConsumptionReduction = 0, OpponentStaminaPercentageToStartReduction = 0;
  int32_t NumberOfStrokesToActivate = 0, NumberOfStrokesToDeactivate = 0;
  float StackLossPercentPerRally = 0;
  int32_t OuterLineStackValue = 0, InnerLineStackValue = 0;
  float MoveSpeedBuff = 0;
  int32_t MaxBallScoreToActivate = 0;
  float StrokesPercentBuff = 0, CriticalGuaranteedMultiplier = 0, ChanceActivate = 0;
  float MaxLineDistanceToActivate = 0, MaxBuffStaminaThreshold = 0;
  int32_t MaxNumberOfStrokesActive = 2;
  float MinSwipeStrength = 0.95f;
  int32_t MinBallScoreToActivate = INT32_MAX;
  bool MinBallScoreIgnoresScoreBuff = false;

  match::StrokeAttributes GetStrokeAttributePhysics(AttributeIdentifierType identifierType) const;
};

// The special ability of a character. Levels count from 0.
struct SignatureMoveConfig {
  std::string Id, CharacterItemId;
  std::string Name;     // part of the keys of its texts
  std::string ShardId;  // the character's own shard; empty if the move takes only wild shards
  SignatureMoveType Type = SignatureMoveType::None;
  std::string LinkedToMoveId;           // the primary form's move; empty unless this is a second form's
  std::vector<int32_t> RequiredShards;  // for each upgrade
  std::vector<SignatureMovePhysics> Physics;
  std::shared_ptr<const match::TargetPositions> DynamicCourtTargets;  // spots that the move aims at
  int32_t ActivationDifficultLevel = 1;  // how hard the move is to activate, from 1 to 3
  std::vector<int32_t> AttributeLevels;  // strength of each attribute compared with other moves, from 1 to 3

  const SignatureMovePhysics& GetPhysics(int32_t level) const;  // throws if there is no such level
  int32_t GetMaxLevel() const { return static_cast<int32_t>(Physics.size()) - 1; }
  bool IsMaxLevel(int32_t level) const { return level == GetMaxLevel(); }
  int32_t GetNextLevel(int32_t level) const { return std::min(level + 1, GetMaxLevel()); }
  int32_t GetNextUpgradeRequiredShards(int32_t level) const;
  int32_t GetMissingShardsForNextUpgrade(int32_t level, int32_t shards) const;

  // Whether the move's strength is shown as a number of stacks, and as a percentage.
  bool GetIsStackable() const;
  bool GetIsPercentageBased() const;
};

// A signature move that the player has.
struct PlayerSignatureMove {
  std::string SignatureMoveId;
  int32_t Level = 0;
  bool IsNew = false;

  void IncreaseLevel() { ++Level; }
};

class MetagameSignatureMovesConfig {
 public:
  void UpdateConfig(const json::Value& data);  // if it throws, the old moves stay

  const SignatureMoveConfig& GetSignatureMoveConfig(std::string_view id) const;  // throws if unknown
  const SignatureMoveConfig* GetSignatureMoveConfigByCharacterId(std::string_view characterId) const;
  SignatureMoveType GetSignatureMoveType(std::string_view id) const;  // None if unknown
  // Returns the primary move that this one is linked to, or `id` itself.
  std::string_view ResolvePrimary(std::string_view id) const;
  const core::OrderedMap<std::string, SignatureMoveConfig>& SignatureMoveCollection() const { return _moves; }

 private:
  core::OrderedMap<std::string, SignatureMoveConfig> _moves;
};

}  // namespace metagame
