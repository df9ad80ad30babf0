/*
 * Turns taps and the stick's deflection into move inputs. Execute first drops saved targets when a
 * rally is over, then reads the stick, then the taps, and finally sends saved targets whose player
 * is free again. The stick comes before the taps because its first move is itself created as a tap
 * and has to be picked up in the same step. Both paths end in MoveTo, which decides whether a
 * target is sent, saved or dropped.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/saved_move_input_component.h"
#include "match/model/components/tap_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/tap_to_move.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/input/i_court_view.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using core::Vector3;
using G = GameMatcher;
using S = GameStateMatcher;

constexpr float kTapReach = 100;  // metres from the camera
// The dead zone applies to the length of the deflection: (0.2, 0.2) is about 0.28 long and counts
// as released, (0.3, 0.2) is about 0.36 and steers.
constexpr float kStickDeadZone = 0.3f, kStickStepMeters = 2;
constexpr double kStickResendInterval = 0.15;

Vector3 OnGround(Vector3 direction) { return Vector3{direction.x, 0, direction.z}.Normalized(); }

// The local player runs to where the court is tapped, or where the gamepad's stick points. While they can't
// move, the last target is kept. In the step in which a serve begins, they stay where they are.
class PlayerMoveInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  // `stick` may be null.
  PlayerMoveInputCreatorSystem(Contexts& contexts, std::shared_ptr<const ICourtView> view,
                               std::shared_ptr<const IMoveStick> stick)
      : _contexts(contexts),
        _view(std::move(view)),
        _stick(std::move(stick)),
        _taps(contexts.input.GetGroup(InputMatcher::Tap)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::LocalPlayer, G::Clock))),
        _savedMoves(contexts.game.GetGroup(G::SavedMoveInput)),
        _tapMarkers(contexts.game.GetGroup(G::TapToMoveVisual)),
        _rallyEnds(contexts.gameState.GetGroup(S::AnyOf(S::Point, S::Fault, S::RetryServe, S::StartRally))),
        _serveStarts(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))),
        _endGames(contexts.gameState.GetGroup(S::EndGame)),
        _blocks(contexts.timeout.GetGroup(TimeoutMatcher::BlockMoveInput.NoneOf(TimeoutMatcher::Expired))) {}

  void Execute() override {
    // A target saved in one rally must not send the player running in the next.
    if (!_rallyEnds.IsEmpty())
      for (GameEntity& move : _savedMoves) move.Destroy();
    if (_blocks.IsEmpty() && _serveStarts.IsEmpty()) {
      MoveWithStick();
      MoveToTaps();
    }
    // This stands outside the condition, so a block holds back new targets but not one that is
    // already saved.
    SendSavedMoves();
  }

 private:
  void MoveWithStick() {
    if (!_stick || !_stick->SteersPlayer()) return;
    const core::Vector2 stick = core::ClampMagnitude(_stick->Deflection(), 1);
    const bool active = stick.Magnitude() >= kStickDeadZone;
    // A released stick passes this test once, while the moving flag is still set. That pass sends
    // the stop.
    if (!active && !_stickMoving) return;
    // Only an active stick is throttled. After a move at 10.00 the next one waits until 10.15, but
    // a release at 10.05 stops the player at once.
    if (active && _contexts.time.Now < _nextStickMoveTime) return;

    for (const GameEntity& player : _players) {
      if (!player.hasPosition()) continue;
      Vector3 target = player.position().Position;  // a released stick stops the player
      if (active)
        target +=
            (OnGround(_view->Forward()) * stick.y + OnGround(_view->Right()) * stick.x) * kStickStepMeters;
      // When the flag is unset, the stick must be active, or the method would have returned above.
      // The tap made here goes to the screen and back through PickGround, so this first target is
      // also subject to the ground test.
      if (_stickMoving) {
        MoveTo(player, target);
      } else {  // the stick's first move is shown like a tap
        const core::Vector2 point = _view->WorldToScreenPoint(target);
        _contexts.input.CreateEntity().AddTap({point.x, point.y, 0});
      }
    }
    // Set after the loop, which needs the old value to recognise the first move for each player.
    _stickMoving = active;
    _nextStickMoveTime = _contexts.time.Now + kStickResendInterval;
  }

  void MoveToTaps() {
    for (const InputEntity& input : _taps) {
      const Vector3 tap = input.tap().Position;
      const auto target = _view->PickGround(_view->ScreenPointToRay({tap.x, tap.y}), kTapReach);
      // A tap that misses the ground is ignored. Of several that hit, the last wins, since MoveTo
      // replaces earlier targets.
      if (!target) continue;
      for (const GameEntity& player : _players) {
        MoveTo(player, *target);
        for (GameEntity& marker : _tapMarkers) ScheduleTapToMove(marker);
      }
    }
  }

  // A busy player's target is saved even at the end of the game, where it is then not sent; a free
  // player's target is dropped there. When a move is sent directly, the saved one has to go, or
  // SendSavedMoves would add the outdated target in the same step.
  void MoveTo(const GameEntity& player, Vector3 position) {
    const int32_t now = player.clock().Tick, id = player.player().Id;
    if (player.hasStroking() || player.isLockedMovement()) {
      // The saved target is overwritten, not queued: a second tap during a stroke replaces the
      // first.
      GameEntity* saved = _savedMoves.GetSingleEntity();
      (saved ? *saved : _contexts.game.CreateEntity()).ReplaceSavedMoveInput(now, id, position);
    } else if (_endGames.IsEmpty()) {
      // Only the latest target counts, because the server accepts one move per tick.
      for (GameEntity& older : _savedMoves) older.Destroy();
      for (InputEntity& older : _contexts.input.GetEntitiesWithMoveInput(id)) older.Destroy();
      _contexts.input.CreateEntity().AddMoveInput(now, id, position);
    }
  }

  void SendSavedMoves() {
    if (!_endGames.IsEmpty()) return;
    for (GameEntity& saved : _savedMoves) {
      const SavedMoveInputComponent& move = saved.savedMoveInput();
      const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(move.OwnerId).Single();
      if (player.isLockedMovement() || player.hasStroking()) continue;
      // The tick is the player's current one, not that of the tap: a target saved at tick 100 and
      // released at tick 130 is sent with 130. The move refers to the saved entity's component, so
      // the entity may be destroyed only after this.
      _contexts.input.CreateEntity().AddMoveInput(player.clock().Tick, move.OwnerId, move.Position);
      saved.Destroy();
    }
  }

  Contexts& _contexts;
  const std::shared_ptr<const ICourtView> _view;
  const std::shared_ptr<const IMoveStick> _stick;
  const ecs::Group<InputEntity> _taps;
  const ecs::Group<GameEntity> _players, _savedMoves, _tapMarkers;
  const ecs::Group<GameStateEntity> _rallyEnds, _serveStarts, _endGames;
  const ecs::Group<TimeoutEntity> _blocks;
  double _nextStickMoveTime = 0;
  bool _stickMoving = false;
};

}  // namespace

void RegisterPlayerMoveInputCreatorSystem(SystemRegistry& registry) {
  AddSystem<PlayerMoveInputCreatorSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    auto view = build.Services.Find<ICourtView>();
    // Taps can't be mapped to the court without a view, so no system is made then. A missing stick
    // only turns off steering.
    if (!view) return nullptr;
    return std::make_shared<PlayerMoveInputCreatorSystem>(build.Contexts, std::move(view),
                                                          build.Services.Find<IMoveStick>());
  });
}

}  // namespace match
