/*
 * Deletes history entries once the server's state for them has been processed. A player's state
 * trims that player's snapshots and the recorded inputs, a ball's state trims snapshots only. The
 * cut is the tick of the state, unless the entity has a fast-forward pending. Since it reads the
 * Processed and FastForward marks, this system has to run after those that set them in the same
 * step.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_kinds.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using R = RemoteStateMatcher;

// Booster inputs are kept for the whole match.
bool IsForgotten(InputMessageType kind) { return kind != InputMessageType::BoosterActivationInput; }

// The tick itself is included: for 40, the entry of tick 40 goes and that of 41 stays.
void ForgetUpTo(int32_t tick, const ecs::Group<HistoryEntity>& entries) {
  for (HistoryEntity& entry : entries)
    if (entry.clock().Tick <= tick) entry.Destroy();
}

void ForgetSnapshots(const ecs::Group<GameEntity>& entities, const RemoteStateEntity& state,
                     const ecs::Group<HistoryEntity>& snapshots) {
  // With the largest int32_t as the limit, the tick test passes for every snapshot; these come
  // from a prediction that the correction has replaced. If no game entity has the id, the loop
  // doesn't run and the snapshots stay.
  for (const GameEntity& entity : entities)
    ForgetUpTo(entity.hasFastForward() ? std::numeric_limits<int32_t>::max() : state.clock().Tick, snapshots);
}

// Forgets the history that the server has confirmed in this step. An entity that is about to be simulated
// again loses all its snapshots, but keeps its inputs for later ticks.
class ClientHistoryCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit ClientHistoryCleanupSystem(Contexts& contexts)
      : _contexts(contexts),
        _processedPlayers(contexts.remoteState.GetGroup(R::AllOf(R::Processed, R::Player))),
        _processedBalls(contexts.remoteState.GetGroup(R::AllOf(R::Processed, R::Ball))) {}

  void Execute() override {
    for (const RemoteStateEntity& state : _processedPlayers) {
      const int32_t id = state.player().Id;
      ForgetSnapshots(_contexts.game.GetEntitiesWithPlayer(id), state,
                      _contexts.history.GetEntitiesWithPlayer(id));
      // Inputs are cut at the state's tick even during a fast-forward, because the later ones are
      // what the new simulation replays.
      ForgetInputs(state);
    }
    for (const RemoteStateEntity& state : _processedBalls) {
      const int32_t id = state.ball().Id;
      ForgetSnapshots(_contexts.game.GetEntitiesWithBall(id), state,
                      _contexts.history.GetEntitiesWithBall(id));
    }
  }

 private:
  void ForgetInputs(const RemoteStateEntity& playerState) {
    HistoryContext& history = _contexts.history;
    ForEachInputKind([&](auto kind) {
      // Comes before the wipeout check, so booster inputs outlast a wipeout as well.
      if (!IsForgotten(kind.Type)) return;
      // A wipeout clears the whole group of this kind, whatever the tick or player of an entry.
      if (playerState.isWipeout())
        for (HistoryEntity& input : history.GetGroup(kind.Record)) input.Destroy();
      else
        ForgetUpTo(playerState.clock().Tick, kind.RecordsOf(playerState.player().Id, history));
    });
  }

  Contexts& _contexts;
  const ecs::Group<RemoteStateEntity> _processedPlayers, _processedBalls;
};

}  // namespace

void RegisterClientHistoryCleanupSystem(SystemRegistry& registry) {
  AddSystem<ClientHistoryCleanupSystem>(registry);
}

}  // namespace match
