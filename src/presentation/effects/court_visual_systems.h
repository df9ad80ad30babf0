#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Shows the player who hesitates to serve where the ball must land.
class ServeAreaVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit ServeAreaVisibilitySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool Hesitates(const match::GameEntity& server) const;
  void Show(bool visible);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _areas, _localPlayers;
  const ecs::Group<match::GameStateEntity> _serves, _rallyEnds, _onboarding;
};

class ServeAreaPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeAreaPositionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _visibleAreas, _servers;
  const ecs::Group<match::GameStateEntity> _scores;
};

// The net gives way only where the ball may touch it.
class NetClothEnableSystem : public ecs::IExecuteSystem {
 public:
  explicit NetClothEnableSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _balls, _nets;
  const ecs::Group<match::GameStateEntity> _endGames;
};

}  // namespace presentation
