/*
 * Works out in each step whether a player's luck is to be shown, from the state of the ball and
 * the Triggered flag, which it only reads. The flag is computed afresh for each ball, so it goes
 * off as soon as a condition fails, and without a ball it keeps its last value.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/character_lucky_component.h"
#include "match/model/components/character_lucky_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using M = GameMatcher;

// Shows a player's luck while the ball that it saved is in flight. A short grace period hides strokes that
// the server may still correct.
class LuckyVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit LuckyVisualSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(M::AllOf(M::Player, M::CharacterLucky, M::CharacterLuckyVisual))),
        _balls(contexts.game.GetGroup(M::Ball)) {}

  void Execute() override {
    for (const GameEntity& ball : _balls) {
      // The test of hasOwner must be part of this, because the owner is read below only if isGood
      // holds.
      const bool isGood = ball.hasOwner() && ball.hasFlightState() && ball.isLandInbounds();
      for (GameEntity& player : _players) {
        CharacterLuckyVisualComponent& visual = player.characterLuckyVisual();
        // A time equal to the grace period still hides the luck: with a period of 0.5, it shows
        // just after 0.5.
        visual.Active = isGood && player.characterLucky().Triggered &&
                        ball.owner().Id == player.player().Id &&
                        ball.ball().ParametricTime > visual.ReconciliationGracePeriod;
      }
    }
  }

 private:
  const ecs::Group<GameEntity> _players, _balls;
};

}  // namespace

void RegisterLuckyVisualSystem(SystemRegistry& registry) { AddSystem<LuckyVisualSystem>(registry); }

}  // namespace match
