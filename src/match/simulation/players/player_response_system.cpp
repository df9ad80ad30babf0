/*
 * Counts down the players' response time and then sends them towards the reception point. The
 * run's speed follows from the direction and the rules, and a separate stamina speed is derived
 * from how fast the player needs to be. Responding removes both the response time and the
 * reception, so it happens once per reaction. A let may change the reception point up to then,
 * through PlayerLetResponseSystem.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/ball_reception_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/response_time_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/players/player_speed.h"
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Lets players react: they start towards the ball once their response time has run out.
class PlayerResponseSystem : public ecs::OccasionalSystem {
 public:
  PlayerResponseSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : OccasionalSystem(contexts.game.GetGroup(GameMatcher::ResponseTime)),
        _contexts(contexts),
        _config(std::move(config)),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(
            GameMatcher::Position, GameMatcher::Speed, GameMatcher::ResponseTime, GameMatcher::BallReception,
            GameMatcher::Clockable, GameMatcher::StaminaSpeed))),
        _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::StrokeContact, GameMatcher::Ball))),
        _rules(contexts.gameState.GetGroup(GameStateMatcher::Rules)) {}

  void Execute() override {
    const float step = _contexts.ScaledFixedStep();
    // The countdown sits inside the rules loop, so without a rules entity nobody reacts, and with
    // two the time would pass twice as fast.
    for (GameStateEntity& state : _rules) {
      for (GameEntity& player : _players) {
        float& timeLeft = player.responseTime().TimeLeft;
        const float before = timeLeft;
        timeLeft -= step;
        // Tests the value from before this step, so the response comes on the call after the time
        // ran out. With 0.01 s left and a step of 0.02 s, the first call leaves -0.01 and the
        // second responds, 0.01 s overdue.
        if (before <= 0) Respond(player, *state.rules().Rules, -before);
      }
    }
  }

 private:
  // The player should have started `overdue` seconds ago.
  void Respond(GameEntity& player, const Rules& rules, float overdue) const {
    const core::Vector3 reception = player.ballReception().Position;
    // A reference, so the changes below move the player at once and also count in the distance
    // that NeededSpeed measures.
    core::Vector3& position = player.position().Position;
    float speed = SpeedTowards(player, reception - position, player.speed().Value, rules);
    float startTime = 0;
    // A player in mid-swing isn't shifted; the new run starts where they stand, with no time
    // elapsed.
    if (!player.hasStroking()) {
      // Takes back the steps that the player has run in the old direction since the response time ran out.
      if (player.hasMovement()) {
        const MovementComponent& run = player.movement();
        const float oldSpeed =
            SpeedTowards(player, run.TargetPosition - run.ParametricInitialPosition, run.Speed, rules);
        position -= run.Direction() * oldSpeed * overdue;
      }
      position += (reception - position).Normalized() * speed * overdue;
      startTime = overdue;
    }
    // The needed speed is capped at what the player can run. This has to come before the boost,
    // which is meant for the run alone, and before the removals below, because NeededSpeed reads
    // both components.
    player.ReplaceStaminaSpeed(std::min(NeededSpeed(player, speed), speed) *
                               SimulationUtils::GetStaminaReceiveK(player, *_config));
    if (player.isLongCatchBoost())
      speed *= player.gameplayAttributes()
                   .CharacterAttributes->StringSkillsAttributes()
                   .LongCatch.CurrentSpeedBoost;
    player.ReplaceMovement(position, startTime, reception, speed);
    player.RemoveResponseTime();
    player.RemoveBallReception();
  }

  // Returns the speed at which the player just meets the ball in time. It may exceed `speed`.
  float NeededSpeed(const GameEntity& player, float speed) const {
    const float distance = core::Distance(player.ballReception().Position, player.position().Position);
    // Without a ball that has a stroke contact, the full speed is taken as needed. If there are
    // several, the last one visited decides.
    float needed = speed;
    for (GameEntity& ball : _balls) {
      const float flight =
          _contexts.ScaledFixedStep() * static_cast<float>(ball.strokeContact().TicksFromInitialPosition);
      // The response time uses up part of the flight. With 60 ticks of 0.02 s and a response of
      // 0.3 s, 0.9 s remain, so a distance of 4.5 needs a speed of 5.
      const float time = flight - player.responseTime().InitialDuration;
      needed = time > 0 ? distance / time : speed;  // too late already: full speed
    }
    return needed;
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameStateEntity> _rules;
};

}  // namespace

void RegisterPlayerResponseSystem(SystemRegistry& registry) { AddSystem<PlayerResponseSystem>(registry); }

}  // namespace match
