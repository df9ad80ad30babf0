#pragma once

#include "engine/core/date_time.h"

namespace metagame {

// A free kick match, as the back end describes it. Everything here is read with json::Read.
struct FreeKickTargetData {
  std::string Position;  // in the goal, such as "goalBottomCenter"
  bool MovingTarget = false;
  float MovementTime = 0;
  int32_t ScoreMultiplier = 0;
};
struct FreeKickObstacleData {
  std::string ObstacleType, Position;
  bool HasMovement = false;
  float MovementTime = 0, SwingAngle = 0, VerticalDistance = 0;
  bool InvertStart = false;
  std::string MovementPattern, Direction;
};
struct FreeKickStageData {
  std::vector<FreeKickObstacleData> Obstacles;
  std::optional<FreeKickTargetData> Target;
};
struct FreeKickBallPositionData {
  float X = 0, Y = 0;
};
struct FreeKickBallResultData {
  std::string Outcome;  // "Goal", "TargetGoal", "Miss", "Blocked"
  int32_t Score = 0;
  std::optional<FreeKickBallPositionData> Position;  // where it crossed the goal line
};
struct FreeKickResultData {
  int32_t Goals = 0;
  std::vector<FreeKickBallResultData> ScoreTracker;
};
struct FreeKickMatchData {
  std::string MatchId;
  int32_t TotalBalls = 0, MaxGoals = 0;
  bool IsTutorial = false, IsForcedTutorial = false;
  std::string CharacterID;
  float SecondsToBegin = 0;
  std::vector<FreeKickStageData> Stages;
  core::DateTime StartTime;
  int64_t GameTicks = 0;
  FreeKickResultData Result;
};

struct FreeKickPassRewardDto {
  int32_t Amount = 0;
  std::string RewardKind, RewardGroup, FixedRewardId;
};
struct FreeKickPassMilestoneDto {
  int32_t RequiredScore = 0, Tier = 0;
  std::vector<FreeKickPassRewardDto> FreeReward, PaidReward;
  bool FreeClaimed = false, PaidClaimed = false;
};

// Rewards for goals, with a second track that costs money. Clients update it at once; the back end's next
// answer replaces it.
struct FreeKickPassDto {
  static constexpr std::string_view PackType = "free_kick_pass";  // in orders for the second track

  std::string InstanceId;
  int32_t Score = 0, LastClaimedFreeScore = 0, LastClaimedPaidScore = 0;
  bool PaidUnlocked = false;
  std::string PaidProductSku;
  std::vector<FreeKickPassMilestoneDto> Milestones;

  bool HasActivePass() const;
  void ApplyMatchProgress(int32_t goals) { Score += std::max(goals, 0); }
  void MarkClaimedLocally(bool isPaid);  // marks the first milestone that is reached and unclaimed
};

}  // namespace metagame
