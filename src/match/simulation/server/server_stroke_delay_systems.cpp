#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// A striker whose client falls silent still meets the ball: once the time until the contact has passed on the
// server's clock, the player is simulated up to it.
class ServerPlayerStrokeDelayCreateSystem : public ecs::OccasionalSystem {
 public:
  explicit ServerPlayerStrokeDelayCreateSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::StrokeInput)),
        _contexts(contexts),
        _strokes(contexts.input.GetGroup(InputMatcher::StrokeInput)) {}

  void Execute() override {
    for (const InputEntity& input : _strokes) {
      const StrokeInputComponent& stroke = input.strokeInput();
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(stroke.OwnerId)) {
        const int32_t now = player.clock().Tick;
        if (!player.hasStroking() || player.stroking().StartTick != now) continue;  // no swing began
        const int32_t duration = player.stroking().CollisionTick - now;
        TimeoutEntity& delay = _contexts.timeout.CreateEntity();
        delay.AddStrokeDelay(stroke.OwnerId, stroke.BallId, now, duration);
        delay.AddFixedTimer(duration);
        delay.isDestroyWhenExpired(true);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _strokes;
};

// Ends the delay early once the client reports when the opponent will strike: it has then simulated the
// player's own contact.
class ServerPlayerStrokeDelayCancelSystem : public ecs::OccasionalSystem {
 public:
  explicit ServerPlayerStrokeDelayCancelSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::TimeToOpponentStrikeInput)),
        _contexts(contexts),
        _timesToOpponentStrike(contexts.input.GetGroup(InputMatcher::TimeToOpponentStrikeInput)) {}

  void Execute() override {
    for (const InputEntity& input : _timesToOpponentStrike) {
      const int32_t owner = input.timeToOpponentStrikeInput().OwnerId;
      for (TimeoutEntity& delay : _contexts.timeout.GetEntitiesWithStrokeDelay(owner)) delay.isExpired(true);
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _timesToOpponentStrike;
};

}  // namespace

void RegisterServerStrokeDelaySystems(SystemRegistry& registry) {
  AddSystems<ServerPlayerStrokeDelayCreateSystem, ServerPlayerStrokeDelayCancelSystem>(registry);
}

}  // namespace match
