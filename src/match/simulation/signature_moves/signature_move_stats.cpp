/*
 * Records for each rally whether the player's team won it and the highest trigger state the player
 * reached. One system samples the state on every run and keeps the maximum. The other reacts when
 * a Point appears and moves that maximum into the player's match stats. Both share one
 * SignatureMoveRallyTriggerPeak, handed to them through the match's services.
 */
#include "match/ecs/reactive_system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/signature_move_match_stats_component.h"
#include "match/model/components/team_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/messages/signature_move_match_stats.h"
#include "match/simulation/signature_moves/moves.h"

// What the back end learns about the moves: who won each point, and how far each move was built up in it.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

// The highest trigger state of each player during a point.
class SignatureMoveRallyTriggerPeak {
 public:
  void Record(int32_t playerId, float state) {
    // A new player's entry starts at 0, so the peak is never negative.
    float& peak = _peaks[playerId];
    peak = std::max(peak, state);
  }
  float Consume(int32_t playerId) {
    // Takes the entry out of the map, so a second call returns 0 unless something was recorded in
    // between. An unknown player gives 0 as well.
    const auto peak = _peaks.extract(playerId);
    return peak ? peak.mapped() : 0;
  }
  void Clear() { _peaks.clear(); }

 private:
  std::map<int32_t, float> _peaks;
};

// Returns the stacks as a share of their maximum. Exceeds 1 for moves whose stacks are percentages.
float TriggerStateOf(const GameEntity& player) {
  const int32_t most = player.signatureMoveMatchStats().MaxStack;
  // 2 stacks of 4 give 0.5. A MaxStack below 1 gives 0, which avoids dividing by zero.
  return IsTriggered(player) && most >= 1 ? StacksOf(player) / static_cast<float>(most) : 0;
}

ecs::Group<GameEntity> PlayersWithMoves(Contexts& contexts) {
  return contexts.game.GetGroup(G::AllOf(G::Player, G::SignatureMoveMatchStats, G::Team));
}

class SignatureMoveRallyTriggerPeakSystem : public ecs::IExecuteSystem {
 public:
  SignatureMoveRallyTriggerPeakSystem(Contexts& contexts, std::shared_ptr<SignatureMoveRallyTriggerPeak> peak)
      : _peak(std::move(peak)),
        _players(PlayersWithMoves(contexts)),
        _starts(contexts.gameState.GetGroup(S::StartRally)) {}

  void Execute() override {
    const bool isStarting = !_starts.IsEmpty();
    // Clears only on the run in which StartRally appears. Clearing for as long as it exists would
    // throw away peaks already reached in the new rally. What was recorded between the last point
    // and this start is dropped here.
    if (isStarting && !_wasStarting) _peak->Clear();
    _wasStarting = isStarting;
    // Also runs right after clearing, so a move that is already active at the start counts towards
    // the new rally.
    for (const GameEntity& player : _players) _peak->Record(player.player().Id, TriggerStateOf(player));
  }

 private:
  const std::shared_ptr<SignatureMoveRallyTriggerPeak> _peak;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _starts;
  bool _wasStarting = false;
};

class SignatureMovesStatsSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  SignatureMovesStatsSystem(Contexts& contexts, std::shared_ptr<SignatureMoveRallyTriggerPeak> peak)
      : ReactiveSystem(contexts.gameState, {S::Point.Added()}),
        _peak(std::move(peak)),
        _players(PlayersWithMoves(contexts)) {}

 private:
  // The entity may have changed between the event and this run, so the Point is checked again
  // before it is read.
  bool Filter(GameStateEntity& state) override { return state.isGameState() && state.hasPoint(); }
  void ExecuteOn(const std::vector<GameStateEntity*>& states) override {
    for (const GameStateEntity* state : states)
      for (GameEntity& player : _players) {
        // The stats are keyed by Rally, not by the OfficialRally that the moves use to tell points
        // apart.
        const int32_t rally = state->rallyCounter().Rally;
        SignatureMoveMatchStats& stats = *player.signatureMoveMatchStats().Stats;
        // Overwrites an earlier entry, so a rally that is scored again keeps only its latest
        // result.
        stats.RallyResult.insert_or_assign(rally, state->point().ScoringTeam == player.team().Team);
        stats.RallyTrigger.insert_or_assign(rally, _peak->Consume(player.player().Id));
      }
  }

  const std::shared_ptr<SignatureMoveRallyTriggerPeak> _peak;
  const ecs::Group<GameEntity> _players;
};

// Leaves the system out of matches without moves.
template <class System>
void AddStatsSystem(SystemRegistry& registry) {
  AddSystem<System>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    // The check happens when the match is built, and a null result stands for no system. If moves
    // may change later, the system is needed even when nobody has one yet.
    if (!build.SignatureMovesMayChange && PlayersWithMoves(build.Contexts).IsEmpty()) return nullptr;
    // Whichever of the two systems is built first creates the peaks, and the other finds them.
    // With separate objects, the stats would never see what was recorded.
    auto peak = build.Services.Find<SignatureMoveRallyTriggerPeak>();
    if (!peak) build.Services.Provide(peak = std::make_shared<SignatureMoveRallyTriggerPeak>());
    return std::make_shared<System>(build.Contexts, std::move(peak));
  });
}

}  // namespace

void RegisterStats(SystemRegistry& registry) {
  AddStatsSystem<SignatureMoveRallyTriggerPeakSystem>(registry);
  AddStatsSystem<SignatureMovesStatsSystem>(registry);
}

}  // namespace match::moves
