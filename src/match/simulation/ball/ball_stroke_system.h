#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/stroke_type.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class GameplayAttributes;
struct GameplayConfig;

// Sends a struck ball on its new flight, and judges that flight.
class BallStrokeSystem : public ecs::IExecuteSystem {
 public:
  BallStrokeSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

  // The character's power with the buffs of the moment. Bonuses above 1 add up; after a lower one only the
  // next counts.
  static float GetBallPower(StrokeType strokeType, const GameplayAttributes& attributes,
                            const GameEntity& playerEntity);

 private:
  void Strike(GameEntity& ball, GameEntity& striker, const GameStateEntity& gameState) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _collisions;
  const ecs::Group<GameStateEntity> _gameStates;
};

}  // namespace match
