#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Lets a character watch a ball pass that will go out.
class FlyByVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit FlyByVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual).NoneOf(G::MinigamePlayer))) {}

  void Execute() override {
    constexpr float Before = 0.2f;  // metres until the ball is beside the player
    for (GameEntity& player : _players)
      for (GameEntity& ball : _contexts.game.GetEntitiesWithExpectedReceiver(player.player().Id)) {
        if (!ball.hasBallVisual()) continue;
        CharacterGameplayVisual& visual = *player.characterVisual().Visual;
        const float own = player.position().Position.z, its = ball.ballVisual().Position().z;
        const bool isBeside = std::abs(own) - std::abs(its) <= Before && (own < 0) == (its < 0);
        visual.SetFlyBy(player.isFlyBy() && (visual.GetFlyBy() || isBeside));
      }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace

void RegisterFlyByVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<FlyByVisualSystem>(registry);
}

}  // namespace presentation
