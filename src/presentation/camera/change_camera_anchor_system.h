#pragma once

#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Raises events when a viewer chooses from whose side to watch a replay.
class ICameraSideControl {
 public:
  virtual ~ICameraSideControl() = default;
  core::Event<> HomeSideCamera, OpponentSideCamera;
};

// Turns the arena round, which is only built to be seen from one end.
class IReplayArenaFlipper {
 public:
  virtual ~IReplayArenaFlipper() = default;
  virtual void FlipForPlayer(int32_t playerId) = 0;
};

class ChangeCameraAnchorSystem : public ecs::IExecuteSystem {
 public:
  ChangeCameraAnchorSystem(match::Contexts& contexts, ICameraSideControl& control,
                           std::shared_ptr<IReplayArenaFlipper> flipper);
  void Execute() override;

 private:
  void RequestChange(bool homeTeam);
  void Swap(match::GameEntity& from, match::GameEntity& to);

  const ecs::Group<match::GameEntity> _players, _requested, _anchors, _cameras, _nets;
  const ecs::Group<match::GameStateEntity> _scores;
  const std::shared_ptr<IReplayArenaFlipper> _flipper;
  core::Connection _home, _opponent;
};

}  // namespace presentation
