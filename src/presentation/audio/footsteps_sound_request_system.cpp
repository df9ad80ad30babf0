#include "presentation/audio/footsteps_sound_request_system.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/components/court_terrain_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/court_terrain_properties.h"
#include "presentation/audio/collision_surface_type.h"
#include "presentation/audio/sound_requests.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;

FootstepsSoundRequestSystem::FootstepsSoundRequestSystem(match::Contexts& contexts)
    : _contexts(contexts), _terrains(contexts.gameState.GetGroup(match::GameStateMatcher::CourtTerrain)) {
  for (const GameEntity& player : contexts.game.GetGroup(match::GameMatcher::CharacterVisual))
    _steps.push_back(player.characterVisual().Visual->StepEvent.Add(
        [this](core::SceneObject& character, int id) { OnStep(character, id); }));
}

void FootstepsSoundRequestSystem::OnStep(core::SceneObject& character, int32_t playerId) const {
  const auto surface = GetSurfaceFromTerrain(_terrains.Single().courtTerrain().Properties->Type);
  for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId))
    if (player.hasMovement())
      CreateSoundRequest(_contexts.game, match::SoundEventType::Footstep, &character)
          .AddFloatIntParameter(player.characterVisual().Visual->MovementSpeed(), int32_t(surface));
}

}  // namespace presentation
