#pragma once

#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/stroke_type.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class GameplayAttributes;
struct GameplayConfig;

// Sends a struck ball on its new flight, and judges that flight.
class BallStrokeSystem : public ecs::OccasionalSystem {
 public:
  BallStrokeSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

  // Returns the character's power times the factor of all their buffs. Factors above 1 add their bonuses: 1.2
  // and 1.3 give 1.5. As long as the combined factor is 1 or less, the next buff replaces it.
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
