/*
 * Carries the changes requested in ServerCheats over to the entities of the players and the match.
 * Most requests wait in its containers until Execute takes them out, in a fixed order that settles
 * conflicts between them; handicapped reach and slowdown come as events and act as soon as they
 * are raised. Players are looked up by id, and signature moves are given from a table of test
 * values. The system is built only if the match's services include a ServerCheats object, which it
 * shares with whoever fills it.
 */
#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/cant_touch_this_component.h"
#include "match/model/components/edge_striker_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/signature_move_type.h"
#include "match/model/target_position.h"
#include "match/netcode/messages/signature_move_match_stats.h"
#include "match/netcode/server/server_cheats.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using G = GameMatcher;

// Generated from the SIGNATURE_MOVES list, so a move added there is also removed by
// RemoveAllSignatureMoves without a change here.
constexpr ecs::Holding<GameEntity> kMoves[] = {
#define MOVE(name) G::name,
    SIGNATURE_MOVES(MOVE)
#undef MOVE
};

// MaxStack goes into the match stats, while Give puts the move's own component on the player.
// Where MaxStack is not 0, the same number is also passed inside Give, such as 10 for CantKeepUp,
// so change both together.
struct TestMove {
  int32_t MaxStack;
  void (*Give)(GameEntity& player);
};

// Returns the move with values that make its effects obvious, or null if cheats can't give the move.
const TestMove* FindTestMove(SignatureMoveType type) {
  using M = SignatureMoveType;
  // Built at the first call and never changed, so the pointers returned into it stay valid.
  static const std::map<M, TestMove> moves = {
      {M::StrongArm, {0, [](GameEntity& p) { p.ReplaceStrongArm(10, 10); }}},
      {M::FlyingThroughTheField, {0, [](GameEntity& p) { p.ReplaceFlyingThroughTheField(5, 5); }}},
      {M::CantKeepUp, {10, [](GameEntity& p) { p.ReplaceCantKeepUp(5, 5, 10, false); }}},
      {M::CantTouchThis, {2, [](GameEntity& p) { p.ReplaceCantTouchThis(5, 10, 2, false); }}},
      {M::BackOnMyFeet, {0, [](GameEntity& p) { p.ReplaceBackOnMyFeet(5, 5, false, 0); }}},
      {M::EdgeStriker, {10, [](GameEntity& p) { p.ReplaceEdgeStriker(5, 5, 10, false); }}},
      {M::TheClutchPerformer, {0, [](GameEntity& p) { p.ReplaceTheClutchPerformer(80, 2, 2, 4, -1); }}},
      {M::SteadyHand, {0, [](GameEntity& p) { p.ReplaceSteadyHand(10, 10, 2, -1); }}},
      {M::Adaptable, {0, [](GameEntity& p) { p.ReplaceAdaptable(2, false); }}},
      {M::UnderarmServe,
       {0,
        [](GameEntity& p) {
          p.ReplaceUnderarmServe(std::make_shared<const TargetPositions>(), 2, 1, 1, 0, -1, -1, -1, -1);
        }}},
      {M::TheGladiator, {0, [](GameEntity& p) { p.ReplaceTheGladiator(5, 10, 3, 0); }}},
      {M::GoldenBoy, {0, [](GameEntity& p) { p.ReplaceGoldenBoy(1.3f, 1.3f, 1.8f, 0.2f, 0); }}},
      {M::ThePioneer, {0, [](GameEntity& p) { p.ReplaceThePioneer(2, 2, 2, 2, 0.7f, -1); }}},
      {M::Smash360, {0, [](GameEntity& p) { p.ReplaceSmash360(2, 1, 80, false, 0, -1); }}},
      {M::TheBastion, {5, [](GameEntity& p) { p.ReplaceTheBastion(1.5f, 5); }}},
      {M::TheRockstar, {5, [](GameEntity& p) { p.ReplaceTheRockstar(1.5f, 1.5f, 5, false); }}},
  };
  const auto move = moves.find(type);
  return move == moves.end() ? nullptr : &move->second;
}

// Applies developers' cheats. Ignores unknown player ids.
class ServerCheatsHandlerSystem : public ecs::IExecuteSystem {
 public:
  // The handlers must go through _cheats, since the parameter is empty once it has been moved
  // from. This relies on _cheats being declared before the connections. The object must not be
  // null, because its events are used right here.
  ServerCheatsHandlerSystem(Contexts& contexts, std::shared_ptr<ServerCheats> cheats,
                            std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _cheats(std::move(cheats)),
        _config(std::move(config)),
        _startGame(contexts.gameState.GetGroup(GameStateMatcher::StartGame)),
        _onHandicapReach(_cheats->OnHandicapReach.Add([this](int16_t playerId) { HandicapReach(playerId); })),
        _onSlowdown(_cheats->OnCustomSlowdownFactor.Add([this](float factor) { SlowDown(factor); })) {}

  void Execute() override {
    _contexts.time.RequireStepIn(1);  // cheats can arrive at any time, so no step may be skipped
    // Unlike the containers below, Stats is not emptied: its entries are applied in each step that
    // finds a StartGame entity.
    if (!_startGame.IsEmpty())
      for (const auto& [id, info] : _cheats->Stats)
        PhysicsStatsOverrideUtils::OverridePlayer(_contexts.game, id, info, _cheats->CharacterConstants,
                                                  _config->CharacterCurves);
    // The exchange leaves an empty container behind, so a request is applied once. Additions run
    // before removals: a player in both lists ends up without a move.
    for (const auto& [id, type] : std::exchange(_cheats->SignatureMovesToAdd, {})) AddSignatureMove(id, type);
    for (const int16_t id : std::exchange(_cheats->SignatureMovesToRemove, {})) RemoveAllSignatureMoves(id);
    // Runs before the triggers are added, because it removes the trigger of the listed players. A
    // player in both StrongestDecks and TriggersToAdd therefore ends up with one.
    StrengthenDecks(std::exchange(_cheats->StrongestDecks, {}), _cheats->DeckPowerForEveryone);
    for (const int16_t id : std::exchange(_cheats->TriggersToAdd, {})) AddTrigger(id);
    for (const int16_t id : std::exchange(_cheats->TriggersToRemove, {})) RemoveTrigger(id);
    // Comes last so that it also reaches moves given in this step: CantKeepUp is given with 10 and
    // then lowered to 3.
    for (const int16_t id : std::exchange(_cheats->SmallerMaxStacks, {})) ShrinkMaxStack(id);
  }

 private:
  void AddSignatureMove(int16_t playerId, SignatureMoveType type) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId)) {
      // Has to be read before the moves are removed, as the value is lost with the old Smash360.
      // It is put back below if the new move is Smash360 again.
      const bool ignoresScoreBuff = player.hasSmash360() && player.smash360().MinBallScoreIgnoresScoreBuff;
      RemoveAllSignatureMoves(playerId);
      const TestMove* move = FindTestMove(type);
      // A type that is not in the table still costs the player the old moves, which are already
      // gone at this point.
      if (!move) continue;
      // Starts with a new stats object, so nothing counted for the previous move carries over.
      player.ReplaceSignatureMoveMatchStats(std::make_shared<SignatureMoveMatchStats>(), move->MaxStack);
      move->Give(player);
      if (player.hasSmash360()) player.smash360().MinBallScoreIgnoresScoreBuff = ignoresScoreBuff;
    }
  }

  void RemoveAllSignatureMoves(int16_t playerId) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId))
      for (const auto move : kMoves)  // all except TheMagician
        if (move.component != G::TheMagician.component && player.Has(move.component))
          player.RemoveComponent(move.component);
  }

  // The order of the ids matters. For 7, 3, 9 without the flag, player 7 gets 20, player 3 gets 10
  // and player 9 keeps their power; with the flag, all three get 15. The flag does not reach
  // players outside the list. Each listed player loses the trigger in either case.
  void StrengthenDecks(const std::vector<int16_t>& players, bool everyone) {
    for (size_t i = 0; i < players.size(); ++i)
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(players[i])) {
        if (everyone)
          player.ReplaceDeckPower(15);
        else if (i < 2)
          player.ReplaceDeckPower(i == 0 ? 20 : 10);
        if (player.hasSignatureMoveTrigger()) player.RemoveSignatureMoveTrigger();
      }
  }

  void AddTrigger(int16_t playerId) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId))
      player.ReplaceSignatureMoveTrigger(true, 1);
  }

  void RemoveTrigger(int16_t playerId) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId))
      if (player.hasSignatureMoveTrigger()) player.RemoveSignatureMoveTrigger();
  }

  // Only changes moves that the player has; it gives none. The limit is set to 3 whatever it was
  // before.
  void ShrinkMaxStack(int16_t playerId) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId)) {
      if (player.hasCantKeepUp()) player.cantKeepUp().MaxStack = 3;
      if (player.hasCantTouchThis()) player.cantTouchThis().MaxStack = 3;
      if (player.hasEdgeStriker()) player.edgeStriker().MaxStack = 3;
    }
  }

  void HandicapReach(int16_t playerId) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId)) player.isHandicappedReach(true);
  }

  void SlowDown(float factor) {
    // A factor of 2 gives a time scale of 0.5, and a factor of 0.5 gives 2. Zero, negative values
    // and NaN fail the test and leave the scale as it is, which also avoids a division by zero.
    if (factor > 0) _contexts.game.timeScale().Factor = 1 / factor;
  }

  Contexts& _contexts;
  const std::shared_ptr<ServerCheats> _cheats;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _startGame;
  const core::Connection _onHandicapReach, _onSlowdown;
};

}  // namespace

// Without a ServerCheats service there must be no system, since its constructor uses the object
// straight away.
void RegisterServerCheatsHandlerSystem(SystemRegistry& registry) {
  AddSystem<ServerCheatsHandlerSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    auto cheats = build.Services.Find<ServerCheats>();
    if (!cheats) return nullptr;
    return std::make_shared<ServerCheatsHandlerSystem>(build.Contexts, std::move(cheats), build.Config);
  });
}

}  // namespace match
