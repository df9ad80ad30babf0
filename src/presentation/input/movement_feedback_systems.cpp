/*
 * Turns movement input into signs on the court: lines to the current and the saved target, markers
 * for taps, demonstration taps, and a hint for players who stay out of position. The systems read
 * entities from the game, input and game state contexts and pass positions to the visuals, which
 * do their own fading. Lines are refreshed at every Execute, while tap markers need a tap entity.
 * The hint is driven by tick counters on its entity and is taken down when a rally ends.
 */
#include "engine/core/scene_object.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/fake_move_input_component.h"
#include "match/model/components/fake_visual_input_position_component.h"
#include "match/model/components/gameplay_short_lived_message_request_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/player_visual_input_position_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/saved_move_input_component.h"
#include "match/model/components/tap_component.h"
#include "match/model/components/tap_to_move_visual_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/rules/input/i_court_view.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/input/movement_visuals.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using I = match::InputMatcher;
using S = match::GameStateMatcher;

// Shows where the player runs, and where they tapped.
class PlayerVisualInputPositionSystem : public ecs::IExecuteSystem {
 public:
  // The last group holds the rules entity as long as it has no EndGame, so an empty group means
  // that no match is running.
  PlayerVisualInputPositionSystem(match::Contexts& contexts, std::shared_ptr<match::ICourtView> view)
      : _view(std::move(view)),
        _players(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Position, G::RootTransform))),
        _sequences(contexts.game.GetGroup(G::PlayerVisualInputPosition)),
        _savedMoves(contexts.game.GetGroup(G::SavedMoveInput)),
        _taps(contexts.input.GetGroup(I::Tap)),
        _moves(contexts.input.GetGroup(I::MoveInput)),
        _running(contexts.gameState.GetGroup(S::Rules.NoneOf(S::EndGame))) {}

  void Execute() override {
    for (GameEntity& entity : _sequences) {
      MovementInputVisualSequence& sequence = *entity.playerVisualInputPosition().Sequence;
      for (const GameEntity& player : _players) ShowLines(player, sequence);
      // Lines are updated even when no match is running, since ShowLines is also what removes
      // them. Taps then leave no marker.
      if (!_running.IsEmpty() && !_taps.IsEmpty()) ShowTaps(sequence);
    }
  }

 private:
  void ShowLines(const GameEntity& player, MovementInputVisualSequence& sequence) {
    constexpr float there = 0.1f;  // metres
    // When a point begins, this is still the previous step's position.
    const Vector3 here = player.rootTransform().Transform->Position();
    // A player without a movement component counts as having arrived: the distance is 0 and the
    // current line goes.
    const Vector3 target = player.hasMovement() ? player.movement().TargetPosition : here;
    const bool isKnown = !_running.IsEmpty() && IsFinite(target);
    if (!isKnown || _savedMoves.IsEmpty()) sequence.HideEveryNotCurrentMovement();
    // The next line starts at the current target, not at the player, so the two lines join into
    // one path. If there are several saved moves, the last one stays.
    if (isKnown)
      for (const GameEntity& saved : _savedMoves)
        sequence.SetNextMovement(target, saved.savedMoveInput().Position);
    // The next line must be set before this point. On arrival, HideCurrentMovement moves on to
    // that line, which is then already in place as the current one. Height is left out of the
    // distance, so a player 0.05 from the target on the ground has arrived whatever the y values.
    if (isKnown && core::Vector2{target.x - here.x, target.z - here.z}.Magnitude() >= there)
      sequence.SetCurrentMovement(here, target);
    else
      sequence.HideCurrentMovement();
  }

  void ShowTaps(MovementInputVisualSequence& sequence) {
    constexpr float farthest = 100;
    for (const match::InputEntity& input : _taps) {
      const Vector3 pixel = input.tap().Position;
      // Without a view no pixel can be turned into a place, but the arrows below need none and are
      // still shown.
      if (!_view) break;
      // A tap whose ray meets no ground within the range, such as one at the sky, gets no marker.
      if (const auto point = _view->PickGround(_view->ScreenPointToRay({pixel.x, pixel.y}), farthest))
        sequence.ShowTapFeedbackVisual(*point);
    }
    // The arrow is a single marker, so the last call wins: a saved move takes it over from a move
    // of the same step.
    for (const match::InputEntity& move : _moves) sequence.ShowMovementArrowVisual(move.moveInput().Position);
    for (const GameEntity& saved : _savedMoves)
      sequence.ShowMovementArrowVisual(saved.savedMoveInput().Position);
  }

  const std::shared_ptr<match::ICourtView> _view;  // null: nobody taps
  const ecs::Group<match::GameEntity> _players, _sequences, _savedMoves;
  const ecs::Group<match::InputEntity> _taps, _moves;
  const ecs::Group<match::GameStateEntity> _running;
};

// Plays demonstration taps: every fake move is shown on every fake visual.
class PlayerVisualFakePositionInputSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerVisualFakePositionInputSystem(match::Contexts& contexts)
      : _visuals(contexts.game.GetGroup(G::FakeVisualInputPosition)),
        _fakes(contexts.input.GetGroup(I::FakeMoveInput)) {}

  void Execute() override {
    for (const match::InputEntity& fake : _fakes)
      for (GameEntity& visual : _visuals) {
        // The target has to be set first, because Show plays the markers at the visual's own
        // position.
        visual.fakeVisualInputPosition().Visual->SetTarget(fake.fakeMoveInput().Position);
        visual.fakeVisualInputPosition().Visual->Show();
      }
  }

 private:
  const ecs::Group<match::GameEntity> _visuals;
  const ecs::Group<match::InputEntity> _fakes;
};

// Reminds new players who stay behind in a corner that taps move them.
class TapToMoveHintVisualSystem : public ecs::IExecuteSystem {
 public:
  // Players who serve or whose movement is locked are left out, as taps would not move them
  // freely. While the group is empty, the tick counters stand still.
  explicit TapToMoveHintVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _hints(contexts.game.GetGroup(G::TapToMoveVisual)),
        _players(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Position, G::Team)
                                            .AndAnyOf(G::Receiver, G::Stroker)
                                            .NoneOf(G::LockedMovement, G::Server))),
        _rallyEnds(contexts.gameState.GetGroup(S::AnyOf(S::Point, S::Fault, S::Let, S::EndGame))),
        _rules(contexts.gameState.GetGroup(S::Rules)) {}

  void Execute() override {
    const auto hide = [](GameEntity& hint) {
      hint.isShowing(false);
      hint.tapToMoveVisual().Visual->SetActive(false);
    };
    // Between rallies the hints are also unblocked, so that a block lasts no longer than the
    // rally. The return keeps the counters from running meanwhile.
    if (!_rallyEnds.IsEmpty()) {
      for (GameEntity& hint : _hints) {
        hint.isBlocked(false);
        hide(hint);
      }
      return;
    }
    for (const GameEntity& player : _players)
      for (const match::GameStateEntity& state : _rules) {
        const match::Rules& rules = *state.rules().Rules;
        const bool isWanted = IsOutOfPosition(player, rules);
        for (GameEntity& hint : _hints) {
          auto& visual = hint.tapToMoveVisual();
          // The order of the conditions matters: the cooldown runs down even while the player
          // stands well, and stops while the hint shows. A cooldown of 3 falls to 2, 1 and 0, so
          // the hint may appear at the third step, or later, once the player is out of position.
          if (hint.isScheduled() && !hint.isShowing() && --visual.TicksCooldown < 1 && isWanted)
            Show(hint, player, rules);
          // This also runs in the step that has just shown the hint, so that step counts: with 3
          // ticks remaining, the hint goes at the second step after it appeared. A player who
          // leaves the corner ends it at once.
          if (hint.isShowing() && (--visual.TicksRemaining < 1 || !isWanted)) hide(hint);
        }
      }
  }

 private:
  // True if the player is in the back half of their side, and far from its middle.
  static bool IsOutOfPosition(const GameEntity& player, const match::Rules& rules) {
    const match::Team team = player.team().Team;
    const Vector3 place = player.position().Position;
    const core::Rect &walkable = rules.GetRallyWalkableArea(team), &court = rules.GetRallyInboundsRect(team);
    // Depth is measured over the walkable area, which allows for standing behind the court, and
    // width over the court itself. If the area starts at z -14 and is 12 long, z -11 gives 0.25,
    // which is behind on the negative side. On a court from x -4 to 4, x 2 gives 0.75, which is
    // far enough from the middle.
    const float depth = (place.z - walkable.y) / walkable.height, width = (place.x - court.x) / court.width;
    const bool isBehind =
        rules.GetHalfCourtSide(team) == match::HalfCourtSide::Negative ? depth <= 0.5f : depth >= 0.5f;
    // Places beside the court give a width below 0 or above 1 and count as well.
    return isBehind && (width >= 0.66f || width <= 0.33f);
  }

  void Show(GameEntity& hint, const GameEntity& player, const match::Rules& rules) {
    // The sign of z selects the player's half. With an inbounds height of 12 the hint stands at z
    // 9 or -9, on the middle line, and is turned round on the positive half.
    const float half = core::Sign(player.position().Position.z);
    core::SceneObject& visual = *hint.tapToMoveVisual().Visual;
    visual.GetTransform().SetPosition(
        {0, 0, 0.75f * half * rules.GetRallyInboundsRect(player.team().Team).height});
    visual.GetTransform().SetRotation(core::Quaternion::Euler(0, half > 0 ? 180 : 0, 0));
    visual.SetActive(true);
    hint.isShowing(true);
    // The text is an entity of its own with its own timer, so hiding the hint does not remove it.
    GameEntity& message = _contexts.game.CreateEntity();
    message.AddGameplayShortLivedMessageRequest(ui::Localizer::Localize("tap_to_move").Text);
    message.AddFixedTimer(10);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _hints, _players;
  const ecs::Group<match::GameStateEntity> _rallyEnds, _rules;
};

}  // namespace

void RegisterMovementFeedbackSystems(match::SystemRegistry& registry) {
  match::AddSystems<PlayerVisualFakePositionInputSystem, TapToMoveHintVisualSystem>(registry);
  // This system needs a factory because it takes the court view besides the contexts. The view is
  // looked up with Find, as the system can work without one.
  match::AddSystem<PlayerVisualInputPositionSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<PlayerVisualInputPositionSystem>(build.Contexts,
                                                             build.Services.Find<match::ICourtView>());
  });
}

}  // namespace presentation
