#include "match/rules/skills/lucky_visual_system.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/character_lucky_component.h"
#include "match/model/components/character_lucky_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

using M = GameMatcher;

LuckyVisualSystem::LuckyVisualSystem(Contexts& contexts)
    : _players(contexts.game.GetGroup(M::AllOf(M::Player, M::CharacterLucky, M::CharacterLuckyVisual))),
      _balls(contexts.game.GetGroup(M::Ball)) {}

void LuckyVisualSystem::Execute() {
  for (const GameEntity& ball : _balls) {
    const bool isGood = ball.hasOwner() && ball.hasFlightState() && ball.isLandInbounds();
    for (GameEntity& player : _players) {
      CharacterLuckyVisualComponent& visual = player.characterLuckyVisual();
      visual.Active = isGood && player.characterLucky().Triggered && ball.owner().Id == player.player().Id &&
                      ball.ball().ParametricTime > visual.ReconciliationGracePeriod;
    }
  }
}

}  // namespace match
