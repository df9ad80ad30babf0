/*
 * Switches the dust at the players' feet to match the run that the animator shows. For each player
 * it reads the animator's flags, finds the effects by the player's id and sets both feet anew on
 * each Execute, so nothing has to be remembered between calls.
 */
#include "engine/core/rect.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/game_effects_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/characters/smoke_run_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Running feet raise dust.
class SmokeRunDisableSystem : public ecs::IExecuteSystem {
 public:
  explicit SmokeRunDisableSystem(match::Contexts& contexts)
      : _contexts(contexts), _players(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Player))) {}

  void Execute() override {
    using Player = AnimatorHash::Player;
    static constexpr auto Court = core::Rect::MinMax(-5.6f, -12, 5.6f, 12);
    for (GameEntity& player : _players) {
      const animation::Animator& animator = player.characterVisual().Visual->Animator();
      // One of the three flags is enough to count as running; with none set, both kinds of dust
      // are switched off below.
      const bool runs = animator.GetBool(Player::Far) || animator.GetBool(Player::Moving) ||
                        animator.GetBool(Player::SuperFar);
      for (GameEntity& entity : _contexts.game.GetEntitiesWithGameEffectsVisual(player.player().Id)) {
        const auto& effects = entity.gameEffectsVisual();
        for (const auto* foot :
             {&effects.SmokeRunLeftToeParticleSystem, &effects.SmokeRunRightToeHitWeakParticleSystem}) {
          // Tests the particle system held in the effects, not the address in the list, which is
          // never null.
          if (!*foot) continue;
          // Each foot is judged by itself: a runner with one foot over the line gets (true, false)
          // for the foot inside and (false, true) for the other. Both are never true at once.
          const bool isInside = Court.Contains((*foot)->GetPosition());
          (*foot)->ToggleParticles(isInside && runs, !isInside && runs);
        }
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace

void RegisterSmokeRunDisableSystem(match::SystemRegistry& registry) {
  match::AddSystem<SmokeRunDisableSystem>(registry);
}

}  // namespace presentation
