/*
 * Turns a scored point into applause in two stages. The first system reacts to an added point and
 * creates a request entity whose type depends on the length of the rally; the second passes the
 * requests it finds to the audience managers. The request entity is their sole link, so other code
 * can ask for an animation the same way.
 */
#include "presentation/animation/audience_animation_systems.h"

#include "match/model/audience_animation_type.h"
#include "match/model/components/audience_animation_request_component.h"
#include "match/model/components/audience_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/effects/audience_manager.h"

namespace presentation {

using match::AudienceAnimationType;
using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

AudienceAnimationPointRequestSystem::AudienceAnimationPointRequestSystem(match::Contexts& contexts)
    : ReactiveSystem(contexts.gameState, {S::Point.Added()}),
      _contexts(contexts),
      _strokeCounters(contexts.game.GetGroup(G::RallyStrokeCounter)) {}

// Checks for the point again, because a collected entity may have lost it before the system runs.
bool AudienceAnimationPointRequestSystem::Filter(GameStateEntity& state) {
  return state.isLocalGameState() && state.hasPoint();
}

void AudienceAnimationPointRequestSystem::ExecuteOn(const std::vector<GameStateEntity*>&) {
  int32_t strokes = 0;
  // Counts are not added up: the last one above 0 wins, and without any the rally counts as 0
  // strokes.
  for (const GameEntity& counter : _strokeCounters)
    if (const int32_t count = counter.rallyStrokeCounter().Count; count > 0) strokes = count;
  GameEntity& request = _contexts.game.CreateEntity();
  // The limit is inclusive: 7 strokes bring the crowd to its feet, 6 leave it seated.
  request.AddAudienceAnimationRequest(nullptr, strokes >= LongRally ? AudienceAnimationType::ClappingStand
                                                                    : AudienceAnimationType::ClappingSit);
  request.isLateDestroy(true);
}

AudienceAnimationSystem::AudienceAnimationSystem(match::Contexts& contexts)
    : _audiences(contexts.game.GetGroup(G::Audience)),
      _requests(contexts.game.GetGroup(G::AudienceAnimationRequest)) {}

void AudienceAnimationSystem::Execute() {
  for (const GameEntity& request : _requests)
    for (const GameEntity& audience : _audiences) {
      const auto& manager = audience.audience().Visual;
      if (!manager) continue;
      const AudienceAnimationType type = request.audienceAnimationRequest().Type;
      // Idle draws on the manager's own set of tracks. Other types go as a list of one that points
      // at the local variable, which is gone after this pass of the loop.
      if (type == AudienceAnimationType::Idle)
        manager->TriggerAnimation(manager->gameplayIdleTracks, 1, true, true);
      else
        manager->TriggerAnimation({&type, 1}, 1, false, false);
    }
}

void RegisterAudienceAnimationSystems(match::SystemRegistry& registry) {
  match::AddSystems<AudienceAnimationPointRequestSystem, AudienceAnimationSystem>(registry);
}

}  // namespace presentation
