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
  constexpr float Lunge = 4.5f;  // metres until the ball is beside the player
  for (GameEntity& player : _players)
    for (GameEntity& ball : _contexts.game.GetEntitiesWithExpectedReceiver(player.player().Id)) {
      if (!ball.hasBallVisual()) continue;
      const core::Vector2 facing = player.characterVisual().Orientation;
      const Vector3 toBall = ball.ballVisual().Position() - player.position().Position;
      const bool isRight = facing.y * toBall.x - facing.x * toBall.z > 0;
      CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      const float depth = player.position().Position.z, its = ball.ballVisual().Position().z;
      const bool isHere = std::abs(depth) - std::abs(its) <= Lunge && (depth < 0) == (its < 0);
      if (!isHere || !visual.GetGaveUp()) {  // he stays on the side to which he reaches
        visual.SetForehand(isRight);
        visual.SetBackhand(!isRight);
      }
      visual.SetReachesOut(isHere);
      visual.SetGaveUp(player.isGiveUp() && _ballMachines.IsEmpty() && (isHere || !player.hasMovement()));
      if (player.isGiveUp() || player.isFlyBy()) player.isLockedMovement(true);
    }
}

}  // namespace presentation
