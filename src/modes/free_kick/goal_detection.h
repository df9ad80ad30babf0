#pragma once

#include "engine/core/ref.h"
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "modes/free_kick/free_kick_stages.h"

namespace match {
class Contexts;
class FreeKickGameState;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;
enum class FreeKickBallOutcome : int32_t;
}  // namespace match
namespace presentation {
class TargetHitVisual;
}

namespace modes {

class FreeKickObstacleSwapper;

// Follows each struck ball until it is a goal, has hit an obstacle, or will surely be neither.
class FreeKickGoalDetectionSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickGoalDetectionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  struct Way {  // since the last step
    core::Vector3 From, To;
  };
  // How a resolved ball goes on, which then is only there to be seen. What is missing is as the ball is shown.
  struct Leaving {
    std::optional<core::Vector3> Velocity, Position;
  };
  void Follow(match::GameStateEntity& match, match::GameEntity& ball, int32_t tick);
  // True: nothing else happens to the ball in this step.
  bool MeetObstacle(match::GameStateEntity& match, match::GameEntity& ball, const Way& way, float radius);
  void CrossLine(match::GameStateEntity& match, match::GameEntity& ball, const Way& way, float radius,
                 const FreeKickGoal& goal);
  bool IsOver(const match::GameEntity& ball, int32_t tick) const;

  void Resolve(match::GameStateEntity& match, match::GameEntity& ball, match::FreeKickBallOutcome outcome,
               const std::optional<Leaving>& leaving, std::optional<core::Vector2> crossing = std::nullopt);
  int32_t Score(match::GameStateEntity& match, match::FreeKickBallOutcome outcome);
  void ShowPoints(const match::GameEntity& ball, int32_t points);
  void LeaveBehind(match::GameEntity& ball, const Leaving& leaving);
  void ReplayGoalVfx(bool isBonus);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _inPlay, _unresolved, _givenUp, _factories, _swappers, _effects, _nets;
  const ecs::Group<match::GameStateEntity> _matches, _clocks;
  const ecs::Group<match::TimeoutEntity> _requests, _expired;
  core::Ref<presentation::TargetHitVisual> _message;
};

}  // namespace modes
