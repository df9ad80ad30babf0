#include "metagame/model/minigames/free_kick.h"

#include "engine/core/fields.h"

using namespace metagame;

#define NAME(Field) \
  { #Field, &R::Field, json::Optional }
FIELDS(FreeKickTargetData, NAME(Position), NAME(MovingTarget), NAME(MovementTime), NAME(ScoreMultiplier))
FIELDS(FreeKickObstacleData, NAME(ObstacleType), NAME(Position), NAME(HasMovement), NAME(MovementTime),
       NAME(SwingAngle), NAME(VerticalDistance), NAME(InvertStart), NAME(MovementPattern), NAME(Direction))
FIELDS(FreeKickStageData, NAME(Obstacles), NAME(Target))
FIELDS(FreeKickBallPositionData, NAME(X), NAME(Y))
FIELDS(FreeKickBallResultData, NAME(Outcome), NAME(Score), NAME(Position))
FIELDS(FreeKickResultData, NAME(Goals), NAME(ScoreTracker))
FIELDS(FreeKickMatchData, NAME(MatchId), NAME(TotalBalls), NAME(MaxGoals), NAME(IsTutorial),
       NAME(IsForcedTutorial), NAME(CharacterID), NAME(SecondsToBegin), NAME(Stages), NAME(StartTime),
       NAME(GameTicks), NAME(Result))
FIELDS(FreeKickPassRewardDto, NAME(Amount), NAME(RewardKind), NAME(RewardGroup), NAME(FixedRewardId))
FIELDS(FreeKickPassMilestoneDto, NAME(RequiredScore), NAME(Tier), NAME(FreeReward), NAME(PaidReward),
       NAME(FreeClaimed), NAME(PaidClaimed))
FIELDS(FreeKickPassDto, NAME(InstanceId), NAME(Score), NAME(LastClaimedFreeScore), NAME(LastClaimedPaidScore),
       NAME(PaidUnlocked), NAME(PaidProductSku), NAME(Milestones))
#undef NAME

namespace metagame {

bool FreeKickPassDto::HasActivePass() const {
  return InstanceId.find_first_not_of("0-") != InstanceId.npos && !Milestones.empty();
}

void FreeKickPassDto::MarkClaimedLocally(bool isPaid) {
  const auto claimed =
      isPaid ? &FreeKickPassMilestoneDto::PaidClaimed : &FreeKickPassMilestoneDto::FreeClaimed;
  for (FreeKickPassMilestoneDto& milestone : Milestones) {
    if (milestone.RequiredScore > Score) return;
    if (std::exchange(milestone.*claimed, true)) continue;
    (isPaid ? LastClaimedPaidScore : LastClaimedFreeScore) = milestone.RequiredScore;
    return;
  }
}

}  // namespace metagame
