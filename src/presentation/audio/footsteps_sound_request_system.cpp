#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/court_terrain_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/court_terrain_properties.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/collision_surface_type.h"
#include "presentation/audio/sound_requests.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;

// Requests a sound for each step of the players.
class FootstepsSoundRequestSystem : public ecs::ISystem {
 public:
  explicit FootstepsSoundRequestSystem(match::Contexts& contexts)
      : _contexts(contexts), _terrains(contexts.gameState.GetGroup(match::GameStateMatcher::CourtTerrain)) {
    for (const GameEntity& player : contexts.game.GetGroup(match::GameMatcher::CharacterVisual))
      _steps.push_back(player.characterVisual().Visual->StepEvent.Add(
          [this](core::SceneObject& character, int id) { OnStep(character, id); }));
  }

 private:
  void OnStep(core::SceneObject& character, int32_t playerId) const {
    const auto surface = GetSurfaceFromTerrain(_terrains.Single().courtTerrain().Properties->Type);
    for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId))
      if (player.hasMovement())
        CreateSoundRequest(_contexts.game, match::SoundEventType::Footstep, &character)
            .AddFloatIntParameter(player.characterVisual().Visual->MovementSpeed(), int32_t(surface));
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _terrains;
  std::vector<core::Connection> _steps;
};

}  // namespace

void RegisterFootstepsSoundRequestSystem(match::SystemRegistry& registry) {
  match::AddSystem<FootstepsSoundRequestSystem>(registry);
}

}  // namespace presentation
