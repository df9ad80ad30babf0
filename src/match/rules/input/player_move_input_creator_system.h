#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class ICourtView;
class IMoveStick;
class InputEntity;
class TimeoutEntity;

// The local player runs to where the court is tapped, or where the gamepad's stick points. While he can't
// move, the last target is kept.
class PlayerMoveInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  // `stick` may be null.
  PlayerMoveInputCreatorSystem(Contexts& contexts, std::shared_ptr<const ICourtView> view,
                               std::shared_ptr<const IMoveStick> stick);
  void Execute() override;

 private:
  void MoveWithStick();
  void MoveToTaps();
  void MoveTo(const GameEntity& player, core::Vector3 position);
  void SendSavedMoves();

  Contexts& _contexts;
  const std::shared_ptr<const ICourtView> _view;
  const std::shared_ptr<const IMoveStick> _stick;
  const ecs::Group<InputEntity> _taps;
  const ecs::Group<GameEntity> _players, _savedMoves, _tapMarkers;
  const ecs::Group<GameStateEntity> _rallyEnds, _endGames;
  const ecs::Group<TimeoutEntity> _blocks;
  double _nextStickMoveTime = 0;
  bool _stickMoving = false;
};

}  // namespace match
