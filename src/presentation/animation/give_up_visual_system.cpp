#include "presentation/animation/give_up_visual_system.h"

#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

GiveUpVisualSystem::GiveUpVisualSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual, G::GameplayAttributes))),
      _ballMachines(contexts.game.GetGroup(G::BallMachine)) {}

void GiveUpVisualSystem::Execute() {
  for (GameEntity& player : _players)
    for (GameEntity& ball : _contexts.game.GetEntitiesWithExpectedReceiver(player.player().Id)) {
      if (!ball.hasBallVisual()) continue;
      const core::Vector2 facing = player.characterVisual().Orientation;
      const Vector3 toBall = ball.ballVisual().Position() - player.position().Position;
      const bool isRight = facing.y * toBall.x - facing.x * toBall.z > 0;
      CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      visual.SetForehand(isRight);
      visual.SetBackhand(!isRight);
      visual.SetGaveUp(player.isGiveUp() && _ballMachines.IsEmpty() && !player.hasMovement());
      if (player.isGiveUp() || player.isFlyBy()) player.isLockedMovement(true);
    }
}

}  // namespace presentation
