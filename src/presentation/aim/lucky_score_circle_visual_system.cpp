/*
 * Carries each player's lucky flag over to that player's aim disc whenever Execute runs. The flag
 * is set elsewhere and only read here; the disc is found through the player's id, and the effect
 * itself belongs to its RandomPolarNetVisual.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_lucky_visual_component.h"
#include "match/model/components/local_player_error_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/aim/random_polar_net_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Adds an effect to the aim disc while a ball is in flight that the player's luck kept from landing out.
class LuckyScoreCircleVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit LuckyScoreCircleVisualSystem(match::Contexts& contexts)
      : _contexts(contexts), _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterLuckyVisual))) {}

  void Execute() override {
    for (const GameEntity& player : _players)
      for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(player.player().Id)) {
        RandomPolarNetVisual& visual = *disc.localPlayerErrorVisual().Visual;
        // The flag is passed on in every pass, not just when it changes, so a disc that appears
        // while the flag is set still gets the effect.
        if (player.characterLuckyVisual().Active)
          visual.ActiveLuckyScoreCircleVFX();
        else
          visual.ClearLuckyScoreCircleVfx();
      }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace

void RegisterLuckyScoreCircleVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<LuckyScoreCircleVisualSystem>(registry);
}

}  // namespace presentation
