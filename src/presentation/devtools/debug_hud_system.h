/*
 * Declares a system that shows developers numbers from the match. Its Read methods, its timestamps
 * and its strings are private, so other code reaches it through the constructor and Execute alone.
 * The strings and times are members because they have to last from one run to the next.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
struct GameplayRemoteConfig;
}  // namespace match

namespace devtools {

// Tells developers the numbers behind what happens in the match.
class DebugHUDSystem : public ecs::IExecuteSystem {
 public:
  DebugHUDSystem(match::Contexts& contexts, std::shared_ptr<match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  void ReadRally();
  void ReadSwipe();
  void ReadScores();
  void ReadPlayers();
  bool IsOpponents(const match::GameEntity& ball) const;  // who struck it
  const match::GameEntity* IncomingBall(const match::GameEntity& player) const;
  bool IsFresh(double timestamp) const;
  std::string GetDebugString() const;

  // Held by reference, so the contexts must outlive the system.
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _debugHudGroup, _swipeGroup, _swipeTimeGroup, _ballGroup,
      _smash360BallGroup, _playerGroup;
  const ecs::Group<match::InputEntity> _inputBallScoreTriggerGroup;
  const ecs::Group<match::GameStateEntity> _startRallyGroup;

  // Both start at 0, before anything has been swiped or scored.
  double _swipeTimestamp = 0, _scoresTimestamp = 0;
  std::string _swipeText, _adjustedScoreText, _rawScoreText, _remoteConfigText, _signatureMoveText,
      _characterSkillText, _bossStatsText;
};

}  // namespace devtools
