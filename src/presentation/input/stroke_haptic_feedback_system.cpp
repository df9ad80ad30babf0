/*
 * Plays a haptic effect for each stroke collision in the group whenever the system runs. The
 * collision gives a player id, which leads to that player's other entities: stroking ones decide
 * whether the strong effect applies, and player ones supply the error for the graded effect.
 * Nothing is remembered between runs.
 */
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_service.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/stroke_type.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

using foundation::HapticService;
using match::GameEntity;

// Lets the player feel how well a racket met the ball.
class StrokeHapticFeedbackSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeHapticFeedbackSystem(match::Contexts& contexts)
      : _contexts(contexts), _collisions(contexts.game.GetGroup(match::GameMatcher::StrokeCollision)) {}

  void Execute() override {
    for (const GameEntity& collision : _collisions) {
      const int32_t id = collision.strokeCollision().PlayerId;
      // The config is tested first, so strokes are searched only while package haptics are on.
      // While they are off, even a strong stroke gets the graded effect below.
      if (foundation::HapticConfig::Current().UsePackageHaptics && IsStrong(id)) {
        HapticService::PlayCriticalStroke();
        continue;
      }
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id))
        HapticService::PlayStroke(player.hasRandomPolarInputType() ? player.randomPolarInputType().RadialError
                                                                   : 0);
    }
  }

 private:
  bool IsStrong(int32_t playerId) const {
    // One strong stroke is enough. A player without a stroking entity counts as not strong.
    for (const GameEntity& stroke : _contexts.game.GetEntitiesWithStroking(playerId))
      if (IsStrongOrStronger(stroke.stroking().StrokeType)) return true;
    return false;
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _collisions;
};

}  // namespace

void RegisterStrokeHapticFeedbackSystem(match::SystemRegistry& registry) {
  match::AddSystem<StrokeHapticFeedbackSystem>(registry);
}

}  // namespace presentation
