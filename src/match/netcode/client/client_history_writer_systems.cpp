/*
 * Fills the history with ball snapshots, player snapshots and copies of the inputs. Both kinds of
 * snapshot go through EntityNetworkSerializer, which BallRemoteStateProcessSystem also uses to
 * compare an entry with a server state. Each record is a new entry, never an update of an old one,
 * and ClientHistoryCleanupSystem deletes them later. The player and input systems read the input
 * context, so they must run while the step's inputs are still in it.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_kinds.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/systems/add_system.h"

// These systems record what the client predicted. The server's states are compared with the record. Where one
// differs, the recorded inputs are simulated again.
namespace match {

namespace {

// Records the local ball whenever it begins a new flight.
class BallHistoryWriterSystem : public ecs::IExecuteSystem {
 public:
  explicit BallHistoryWriterSystem(Contexts& contexts)
      : _contexts(contexts),
        _localBalls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Local))) {}

  void Execute() override {
    for (const GameEntity& ball : _localBalls) {
      // A ball that goes on in the same flight adds nothing. Without an entry, as after a cleanup,
      // it is recorded even in the middle of a flight.
      const HistoryEntity* latest = FindLatest(ball.ball().Id);
      if (!latest || KeepHistory(*latest, ball))
        EntityNetworkSerializer::Overwrite(_contexts.history.CreateEntity(), ball);
    }
  }

 private:
  const HistoryEntity* FindLatest(int32_t ballId) const {
    const HistoryEntity* latest = nullptr;
    // Of two entries with the same tick, the one visited later wins.
    for (const HistoryEntity& entry : _contexts.history.GetEntitiesWithBall(ballId))
      if (!latest || entry.clock().Tick >= latest->clock().Tick) latest = &entry;
    return latest;
  }

  static bool KeepHistory(const HistoryEntity& latest, const GameEntity& ball) {
    // If either side has no flight, only gaining or losing one counts as a change. This also
    // guards the reads of both flight states below.
    if (!latest.hasFlightState() || !ball.hasFlightState())
      return latest.hasFlightState() != ball.hasFlightState();
    // A flight is told by its start position and velocity, so moving along it makes no new entry.
    const FlightStateComponent &before = latest.flightState(), &now = ball.flightState();
    return before.InitialPosition() != now.InitialPosition() ||
           before.InitialVelocity() != now.InitialVelocity();
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _localBalls;
};

// Records the local player at each tick with an input: the server answers these with the player's state.
class PlayerHistoryWriterSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerHistoryWriterSystem(Contexts& contexts)
      : _contexts(contexts),
        _localPlayers(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Local, GameMatcher::Clockable))) {}

  void Execute() override {
    for (const GameEntity& player : _localPlayers)
      if (KeepHistory(player)) EntityNetworkSerializer::Overwrite(_contexts.history.CreateEntity(), player);
  }

 private:
  bool KeepHistory(const GameEntity& player) const {
    bool keeps = false;
    // NoStrokeInput doesn't count: a player with no other kind of input isn't recorded at this
    // tick.
    ForEachInputKind([&](auto kind) {
      if (kind.Type != InputMessageType::NoStrokeInput)
        keeps |= !kind.InputsOf(player.player().Id, _contexts.input).IsEmpty();
    });
    return keeps;
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _localPlayers;
};

// Copies the inputs of each kind into the history, from which they can be simulated again after a
// correction. Unlike the snapshot systems it filters neither by player nor by kind, so
// NoStrokeInput is copied too.
class ClientInputHistoryWriterSystem : public ecs::IExecuteSystem {
 public:
  explicit ClientInputHistoryWriterSystem(Contexts& contexts) : _contexts(contexts) {}
  void Execute() override {
    ForEachInputKind([&](auto kind) {
      for (const InputEntity& input : _contexts.input.GetGroup(kind.Input)) {
        HistoryEntity& entry = _contexts.history.CreateEntity();
        // The entry carries the input's own simulation tick, because the cleanup compares this
        // clock with the tick of the server's state.
        entry.AddClock(InputIn(input, kind).SimulationTick);
        // The same data is known by kind.Input in the input context and by kind.Record in the
        // history, so the copy needs both.
        entry.CopyComponent(kind.Record.component, input, kind.Input.component);
      }
    });
  }

 private:
  Contexts& _contexts;
};

}  // namespace

void RegisterClientHistoryWriterSystems(SystemRegistry& registry) {
  AddSystems<BallHistoryWriterSystem, PlayerHistoryWriterSystem, ClientInputHistoryWriterSystem>(registry);
}

}  // namespace match
