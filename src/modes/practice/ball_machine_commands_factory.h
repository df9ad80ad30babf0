#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/vector.h"

namespace match {
class GameContext;
}

namespace modes {

// What a ball machine throws, one command after the other.
ENUM(BallMachineScript, int32_t, Practice, MinigameControl, EndlessAngular, EndlessStraightLine,
     StrongStrokes, Points, PointsSequenced, Hard, BasicSwipeDisplay, BasicSwipePlayerTest,
     BasicSwipePlayerTestForcePlayerMoveToRightCorner)

class BallMachineCommandsFactory {
 public:
  BallMachineCommandsFactory(match::GameContext& gameContext, BallMachineScript script)
      : _gameContext(gameContext), _script(script) {}

  void AddCommands() const;  // an entity each

 private:
  match::GameContext& _gameContext;
  const BallMachineScript _script;
};

}  // namespace modes
