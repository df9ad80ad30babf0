/*
 * Decides which of the machine's balls are bombs and puts new barrels where old ones broke. The
 * launch system asks the current interval about the next shot, notes the answer in the game state
 * and applies it to the balls. The spawn system fills each barrel entity from the place in the
 * current interval that has its position. Both take their settings from the match's
 * PopABarrelInterval, so a change of interval shows in the next launch or spawn.
 */
#include "engine/core/log.h"
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_machine_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/minigame_ball_machine_control_component.h"
#include "match/model/components/pop_a_barrel_barrel_component.h"
#include "match/model/components/pop_a_barrel_game_state_component.h"
#include "match/model/components/pop_a_barrel_interval_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "modes/pop_a_barrel/pop_a_barrel_interfaces.h"
#include "presentation/ball/ball_visual.h"

namespace modes {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using BarrelMatcher = match::GameMatcher;
using BarrelStateMatcher = match::GameStateMatcher;

// Turns the machine's balls into bombs where the current interval says so. Bombs fly in a higher arc.
class PopABarrelBallLaunchSystem : public ecs::IExecuteSystem {
 public:
  PopABarrelBallLaunchSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _config(std::move(config)),
        _balls(contexts.game.GetGroup(BarrelMatcher::AllOf(BarrelMatcher::Ball, BarrelMatcher::FlightState))),
        _machines(contexts.game.GetGroup(BarrelMatcher::AllOf(
            BarrelMatcher::BallMachine, BarrelMatcher::MinigameBallMachineControl, BarrelMatcher::Position))),
        _launches(contexts.game.GetGroup(BarrelMatcher::BallMachineLaunch)),
        _matches(contexts.gameState.GetGroup(BarrelStateMatcher::AllOf(
            BarrelStateMatcher::PopABarrelInterval, BarrelStateMatcher::PopABarrelGameState))) {}

  void Execute() override {
    // Handles each launch entity of this step in turn, for each match and machine. Launches come
    // before the clean-up below.
    for (uint32_t launch = 0; launch < _launches.Count(); ++launch)
      for (GameStateEntity& match : _matches)
        for (GameEntity& machine : _machines) Launch(match, machine);
    // A bomb that exploded in the last step stayed a bomb until now, so that all systems could react to it.
    for (GameEntity& ball : _balls)
      if (ball.isInvisible()) ball.isBomb(false);
  }

 private:
  void Launch(GameStateEntity& match, GameEntity& machine) {
    const match::PopABarrelIntervalComponent& intervals = match.popABarrelInterval();
    // Without an interval the launch is only logged, and the balls keep their flags and
    // velocities.
    if (!intervals.CurrentInterval) return logging::Error("Pop-a-barrel interval is null");
    // Asked once for a launch and not once for each ball, so that all balls and the recorded
    // BallLaunch agree.
    const auto [isBomb, position] = intervals.CurrentInterval->GetIsNextShotBomb();
    match.popABarrelGameState().State->BallLaunch = {intervals.GetIntervalIndex(), isBomb, position};
    for (GameEntity& ball : _balls) {
      ball.isBomb(isBomb);
      if (ball.hasBallVisual()) ball.ballVisual().Visual->SetBombActive(isBomb);
      // Only a bomb gets a new velocity; an ordinary ball keeps the one it was launched with. The
      // flag is written in both cases, so a former bomb turns back into a ball.
      if (isBomb) ball.flightState().SetInitialVelocity(BombVelocity(match, machine));
    }
  }

  // Aims at the same spot as the machine's normal shot, but changes the time the flight may take.
  // With a TimeToLand of 1 s and a multiplier of 1.5 the bomb has 1.5 s for the same way, which
  // takes a higher arc.
  core::Vector3 BombVelocity(const GameStateEntity& match, GameEntity& machine) const {
    auto& control = machine.minigameBallMachineControl();
    return _config->TrajectoryMath->GetWorldSpaceInitialVelocity(
        *_config->WorldConstants, machine.position().Position + machine.ballMachine().SpawnPoint,
        control.GetControlShotPosition(),
        control.TimeToLand * match.popABarrelGameState().State->BombTemplate.LaunchMultiplier);
  }

  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _machines, _launches;
  const ecs::Group<match::GameStateEntity> _matches;
};

// Barrels take turns at their places: the next one comes some time after the last one broke.
class PopABarrelBarrelSpawnSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelBarrelSpawnSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _barrels(contexts.game.GetGroup(BarrelMatcher::PopABarrelBarrel)),
        _matches(contexts.gameState.GetGroup(
            BarrelStateMatcher::AllOf(BarrelStateMatcher::PopABarrelGameState, BarrelStateMatcher::Clock,
                                      BarrelStateMatcher::PopABarrelInterval))) {}

  // Treats two cases for each barrel entity: the first filling, which happens at once and makes no
  // event, and the return of a broken barrel, which waits for its tick and is announced.
  void Execute() override {
    for (GameStateEntity& match : _matches)
      for (GameEntity& entity : _barrels) {
        const match::PopABarrelBarrelComponent& barrel = entity.popABarrelBarrel();
        // A negative SpawnInterval marks an entity that hasn't been filled; SpawnBarrel replaces
        // it with the interval's index.
        if (barrel.SpawnInterval < 0) SpawnBarrel(entity, match);
        // A respawn tick under 1 means that none is set. With a respawn tick of 120, an empty
        // barrel waits at tick 119 and comes back at 120. SpawnBarrel must stay last, because it
        // changes the barrel and may run only once the other conditions hold. If it finds no
        // place, nothing has changed and the next step tries again.
        if (barrel.BarrelRespawnTick < 1 || barrel.BarrelHitPoints > 0 ||
            match.clock().Tick < barrel.BarrelRespawnTick || !SpawnBarrel(entity, match))
          continue;
        // One event stands for one barrel that came back, but it doesn't tell which.
        GameEntity& event = _contexts.game.CreateEntity();
        event.isFixedLateDestroy(true);
        event.isPopABarrelBarrelSpawn(true);
      }
  }

 private:
  // Returns false if no barrel has this place in the current interval.
  bool SpawnBarrel(GameEntity& entity, GameStateEntity& match) {
    match::PopABarrelBarrelComponent& barrel = entity.popABarrelBarrel();
    const match::PopABarrelIntervalComponent& intervals = match.popABarrelInterval();
    for (match::PopABarrelBarrelConfiguration& place : intervals.CurrentInterval->BarrelConfigurations) {
      // The barrel's configured position is its key, and the first place that matches is used.
      if (!place.IsPosition(barrel.ConfiguredPosition)) continue;
      // Taken only after a place has matched, so that no place gives out a barrel that isn't put
      // up.
      const auto [next, queueIndex] = place.GetNextBarrelTemplate();
      // Both values start equal, so the bar is full. Hit points above 0 also keep Execute from
      // spawning again, since the respawn tick isn't cleared here.
      barrel.BarrelHitPoints = barrel.TotalBarrelHitPoints = next.HitPoints;
      // Stores seconds with their fraction: 1500 ms become 1.5.
      barrel.RespawnInterval = std::chrono::duration<double>(next.RespawnTime).count();
      barrel.BarrelTemplate = next.TemplateId;
      barrel.BarrelType = next.Type;
      barrel.SpawnInterval = intervals.GetIntervalIndex();
      barrel.TemplateQueueIndex = queueIndex;
      // The type must come before the hit points, because the view paints the mesh that
      // SetHitPoints picks in the type's colours. The last argument makes the barrel grow in
      // instead of shudder.
      barrel.BarrelView->SetBarrelType(next.Type);
      barrel.BarrelView->SetHitPoints(next.HitPoints, next.HitPoints, false, true);
      return true;
    }
    return false;
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _barrels;
  const ecs::Group<match::GameStateEntity> _matches;
};

}  // namespace

void RegisterBarrelSystems(match::SystemRegistry& registry) {
  match::AddSystems<PopABarrelBallLaunchSystem, PopABarrelBarrelSpawnSystem>(registry);
}

}  // namespace modes
