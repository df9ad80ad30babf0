/*
 * Offers the server a spot at most once per rally, and judges it when throw input arrives.
 * LastCheckVisual holds the rally of the latest offer check, and the other steps measure
 * themselves against it: the toss is judged once for that rally, and a higher rally count tells
 * the clean-up that a new serve has begun. A toss inside the spot sets the trigger, the critical
 * buff and the animation flag, while the effects wait until the server is stroking.
 */
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/underarm_serve_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Now and then, the serving player is offered a spot behind the baseline. If they toss the ball there, they
// serve underarm, precisely and with critical power.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class UnderarmServeCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit UnderarmServeCleanUpSystem(Contexts& contexts)
      : _rallies(contexts.gameState.GetGroup(S::RallyCounter)),
        _ends(contexts.gameState.GetGroup(S::EndGame)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Clockable, G::UnderarmServe))) {}

  void Execute() override {
    for (const GameStateEntity& state : _rallies)
      for (GameEntity& player : _players) CleanUp(player, state.rallyCounter().Rally);
  }

 private:
  void CleanUp(GameEntity& player, int32_t rally) const {
    UnderarmServeComponent& move = player.underarmServe();
    // This holds only until OfferSpot raises LastCheckVisual to the new rally. The clean-up
    // therefore has to run before the trigger system, or a player who serves again would keep the
    // state of the last serve.
    const bool isNextServe = rally > move.LastCheckVisual;
    // The state is kept only for a current server whose rally has had its offer check, and only
    // while no EndGame entity exists. With LastCheckVisual at 5, rally 5 keeps it and rally 6
    // clears it.
    if (player.hasServer() && !isNextServe && _ends.IsEmpty()) return;
    move.ChosenIndex = -1;
    if (isNextServe) move.LastCheckCleanUp = rally;
    player.isUnderarmServeAnimation(false);
    EndCriticalMove(player);
  }

  const ecs::Group<GameStateEntity> _rallies, _ends;
  const ecs::Group<GameEntity> _players;
};

class UnderarmServeTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit UnderarmServeTriggerSystem(Contexts& contexts)
      : _contexts(contexts),
        _rallies(contexts.gameState.GetGroup(S::RallyCounter)),
        _servers(contexts.game.GetGroup(G::AllOf(G::Player, G::Clockable, G::UnderarmServe, G::Server,
                                                 G::Position, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (GameEntity& server : _servers) {
      // Judge runs before OfferSpot, so a toss is measured only against a spot that was offered in
      // an earlier Execute.
      if (!_contexts.input.GetEntitiesWithThrowInput(server.player().Id).IsEmpty()) Judge(server);
      for (const GameStateEntity& state : _rallies) OfferSpot(server, state.rallyCounter().Rally);
      if (IsTriggered(server) && server.hasStroking()) Show(server);
    }
  }

 private:
  void Show(GameEntity& server) {
    const int32_t rally = server.underarmServe().LastCheckVisual;
    // Stores the rally and compares it with the one stored before. Going from 4 to 5 shows the
    // effects, and later calls in rally 5 find 5 and stop.
    if (std::exchange(_shownIn, rally) == rally) return;
    ShowEffects(server, SmSfxTriggerType::Start);
  }

  static void Judge(GameEntity& server) {
    UnderarmServeComponent& move = server.underarmServe();
    if (move.ChosenIndex < 0 || move.LastCheckTrigger >= move.LastCheckVisual) return;
    // Recorded before the position is tested, so the first toss settles the matter: after a toss
    // outside the spot, another one in the same rally can't earn the move.
    move.LastCheckTrigger = move.LastCheckVisual;
    if (!IsInside(server, move.TargetPositions->at(move.ChosenIndex))) return;
    server.ReplaceSignatureMoveTrigger(true, 1);
    server.ReplaceCharacterCriticalBuff(move.CriticalMultiplier);
    server.isUnderarmServeAnimation(true);
    CountTrigger(server);
  }

  // Offers a spot once per serve, and never where the player already stands.
  void OfferSpot(GameEntity& server, int32_t rally) const {
    UnderarmServeComponent& move = server.underarmServe();
    if (move.LastCheckVisual >= rally) return;
    // Recorded before the chance is drawn. Otherwise a failed draw would be repeated on each
    // Execute, and an offer would become far more likely than ChanceActivate says.
    move.LastCheckVisual = rally;
    if (RandomFloat(_contexts, server, move.RandomCount) > move.ChanceActivate) return;
    // Collects indexes rather than spots, so that ChosenIndex still refers to TargetPositions. If
    // the server stands in spot 1 of 0, 1 and 2, the list is {0, 2}, and a draw of 5 takes element
    // 5 % 2 = 1, which is spot 2.
    std::vector<int32_t> spots;
    for (int32_t i = 0; i < static_cast<int32_t>(move.TargetPositions->size()); ++i)
      if (!IsInside(server, (*move.TargetPositions)[i])) spots.push_back(i);
    // Without this return, the modulo would divide by zero when there are no target positions or
    // the server stands inside all of them.
    if (spots.empty()) return;
    move.ChosenIndex = spots[DrawInt(_contexts, server, ++move.RandomCount) % spots.size()];
  }

  // The serve side is worked out from the server's current position, so the answer can change as
  // they move.
  static bool IsInside(const GameEntity& server, const TargetPosition& spot) {
    const core::Vector3 position = server.position().Position;
    return PlayerIsInsideTargetArea(spot, position, GetCourtServeSide(position));
  }

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameEntity> _servers;
  int32_t _shownIn = -1;  // the rally in which the effects were last shown
};

class UnderarmServeSystem : public BonusSystem {
 public:
  explicit UnderarmServeSystem(Contexts& contexts) : BonusSystem(contexts, G::UnderarmServe) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    // Only the accuracy depends on the move here. The critical power comes from the buff that
    // Judge sets.
    attributes.UpdateStrokeBonus(StrokeType::Service, 1, player.underarmServe().ServeAccuracyBuff);
  }
};

}  // namespace

void RegisterUnderarmServe(SystemRegistry& registry) {
  AddMove<UnderarmServeCleanUpSystem, UnderarmServeTriggerSystem, UnderarmServeSystem>(
      registry, G::UnderarmServe, "UnderarmServeSystems", "UnderarmServeVisualSystem");
}

}  // namespace match::moves
