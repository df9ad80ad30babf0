#include "presentation/input/stroke_haptic_feedback_system.h"

#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_service.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/stroke_type.h"

namespace presentation {

using foundation::HapticService;
using match::GameEntity;

StrokeHapticFeedbackSystem::StrokeHapticFeedbackSystem(match::Contexts& contexts)
    : _contexts(contexts), _collisions(contexts.game.GetGroup(match::GameMatcher::StrokeCollision)) {}

void StrokeHapticFeedbackSystem::Execute() {
  for (const GameEntity& collision : _collisions) {
    const int32_t id = collision.strokeCollision().PlayerId;
    if (foundation::HapticConfig::Current().UsePackageHaptics && IsStrong(id)) {
      HapticService::PlayCriticalStroke();
      continue;
    }
    for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id))
      HapticService::PlayStroke(player.hasRandomPolarInputType() ? player.randomPolarInputType().RadialError
                                                                 : 0);
  }
}

bool StrokeHapticFeedbackSystem::IsStrong(int32_t playerId) const {
  for (const GameEntity& stroke : _contexts.game.GetEntitiesWithStroking(playerId))
    if (IsStrongOrStronger(stroke.stroking().StrokeType)) return true;
  return false;
}

}  // namespace presentation
