/*
 * Rewards a point won with few strokes by granting volley and speed bonuses for the next one. The
 * trigger system copies each player's stroke count on every run and, when OfficialRally changes,
 * judges the finished point by the copy from the run before. Its verdict, ShouldTrigger, is shared
 * state: true adds the SignatureMoveTrigger, and false makes the clean-up system remove it.
 */
#include "match/model/components/net_rusher_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// After winning a point with few strokes, the player volleys better and runs faster in the next one.
namespace match::moves {

namespace {

using G = GameMatcher;

class NetRusherCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit NetRusherCleanUpSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::NetRusher, G::Clockable, G::SignatureMoveTrigger))) {}

  void Execute() override {
    // A verdict is reached after this system has run, so a move that wasn't earned again ends on
    // the next run.
    for (GameEntity& player : _players)
      if (!player.netRusher().ShouldTrigger) EndMove(player);
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class NetRusherTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit NetRusherTriggerSystem(Contexts& contexts)
      : _rallies(contexts.gameState.GetGroup(GameStateMatcher::RallyCounter)),
        _players(contexts.game.GetGroup(
            G::AllOf(G::NetRusher, G::Clockable, G::RallyPlayerStrokeCounter, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (const GameStateEntity& state : _rallies)
      for (GameEntity& player : _players) {
        // Must come before the copy below: NumberOfStrokes still holds the last point's count
        // here, and copying first could replace it with the new point's.
        JudgeLastPoint(player, state.rallyCounter().OfficialRally);
        player.netRusher().NumberOfStrokes = player.rallyPlayerStrokeCounter().count;
      }
  }

 private:
  // Acts only once per point, even if the serve is played again.
  static void JudgeLastPoint(GameEntity& player, int32_t point) {
    NetRusherComponent& move = player.netRusher();
    // Stores the new point and compares the old one in a single step, so later runs in the same
    // point return here.
    if (std::exchange(move.ActivatedOnRally, point) == point) return;
    // With a limit of 3, a point won with 1 to 3 strokes counts. A point won with 0 strokes
    // doesn't, nor does one with 4.
    move.ShouldTrigger = player.hasScored() && move.NumberOfStrokes > 0 &&
                         move.NumberOfStrokes <= move.NumberOfStrokesToDeactivate;
    // A move that is still running carries on into the next point, without being counted as
    // another trigger.
    if (!move.ShouldTrigger || player.hasSignatureMoveTrigger()) return;
    player.AddSignatureMoveTrigger(true, 1);
    CountTrigger(player);
  }

  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameEntity> _players;
};

class NetRusherSystem : public BonusSystem {
 public:
  explicit NetRusherSystem(Contexts& contexts) : BonusSystem(contexts, G::NetRusher) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const NetRusherComponent& move = player.netRusher();
    attributes.UpdateStrokeBonus(StrokeType::Volley, move.VolleyPowerBuff, move.VolleyAccuracyBuff);
    attributes.UpdateAgilityBonus(move.SpeedBuff);
  }
};

}  // namespace

void RegisterNetRusher(SystemRegistry& registry) {
  AddMove<NetRusherCleanUpSystem, NetRusherTriggerSystem, NetRusherSystem>(
      registry, G::NetRusher, "NetRusherSystems", "NetRusherVisualSystem");
}

}  // namespace match::moves
