/*
 * Redirects players after a let, once the delay in their let reception has run out. The players
 * fall into two separate groups. Those without a response time get a new movement at once; those
 * still reacting only have their reception point changed, and PlayerResponseSystem sends them
 * there later. In both cases the let reception is removed, so it acts once.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/ball_reception_component.h"
#include "match/model/components/let_reception_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// When the ball has touched the net, sends players to where it goes now. Those who haven't reacted yet run
// there once they do.
class PlayerLetResponseSystem : public ecs::OccasionalSystem {
 public:
  explicit PlayerLetResponseSystem(Contexts& contexts)
      : OccasionalSystem(contexts.game.GetGroup(GameMatcher::LetReception)),
        _contexts(contexts),
        _running(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Clockable, GameMatcher::LetReception, GameMatcher::Position)
                .NoneOf(GameMatcher::ResponseTime))),
        _reacting(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clockable, GameMatcher::LetReception,
                                                            GameMatcher::ResponseTime))) {}

  void Execute() override {
    const float step = _contexts.ScaledFixedStep();
    for (GameEntity& player : _running) {
      LetReceptionComponent& let = player.letReception();
      let.TimeLeft -= step;
      // A delay that lands exactly on zero is over. With 0.01 s left and a step of 0.03 s, the
      // result is -0.02, so the player is 0.02 s late.
      if (let.TimeLeft > 0) continue;
      const float overdue = -let.TimeLeft;
      core::Vector3 start = player.position().Position;
      float speed = player.speed().Value;
      if (player.hasMovement()) {
        const MovementComponent& run = player.movement();
        // A player already running keeps the speed of that run instead of the general one.
        speed = run.Speed;
        // Takes back the stretch run in the old direction since the delay ended: 0.02 s at speed 5
        // is 0.1.
        start -= run.Direction() * overdue * speed;
      }
      start += (let.Position - start).Normalized() * speed * overdue;
      player.ReplaceMovement(start, overdue, let.Position, speed);
      player.RemoveLetReception();
    }
    for (GameEntity& player : _reacting) {
      LetReceptionComponent& let = player.letReception();
      let.TimeLeft -= step;
      if (let.TimeLeft > 0) continue;
      // Must happen while the response time is still there, because PlayerResponseSystem reads
      // this point when it starts the run and then removes it. The group doesn't ask for
      // BallReception, so a player with a response time has to have one too.
      player.ballReception().Position = let.Position;
      player.RemoveLetReception();
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _running;
  const ecs::Group<GameEntity> _reacting;
};

}  // namespace

void RegisterPlayerLetResponseSystem(SystemRegistry& registry) {
  AddSystem<PlayerLetResponseSystem>(registry);
}

}  // namespace match
