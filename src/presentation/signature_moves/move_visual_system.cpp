#include "presentation/signature_moves/move_visual_system.h"

#include "engine/core/scene_object.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_view_controller_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/signature_move_court_highlight_component.h"
#include "match/model/components/signature_move_vfx_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/signature_moves/signature_move.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/signature_move_court_highlight_area.h"
#include "presentation/hud/i_gameplay_view_controller.h"
#include "presentation/signature_moves/signature_move_effects.h"

namespace presentation {

using match::GameEntity;
using match::moves::IsTriggered;
using match::moves::StacksOf;
using G = match::GameMatcher;

MoveVisualSystem::MoveVisualSystem(match::Contexts& contexts, const MoveVisual& move)
    : _contexts(contexts),
      _move(move),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual, move.Move))),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::Owner, G::FlightState, G::WarpedParametricTime))),
      _courts(contexts.game.GetGroup(G::SignatureMoveCourtHighlight)),
      _screens(contexts.game.GetGroup(G::GameplayViewController)),
      _repeated(contexts.game.GetGroup(G::FastForward)),
      _ends(contexts.gameState.GetGroup(match::GameStateMatcher::EndGame)) {}

void MoveVisualSystem::Execute() {
  if (!_repeated.IsEmpty()) return;  // these ticks are simulated again, and were shown before
  for (const GameEntity& screen : _screens)
    if (!screen.gameplayViewController().View->GameplayLoaded()) return;
  for (GameEntity& player : _players) Show(player);
}

// Returns 0 if the move is inactive or the match has ended, otherwise its number of stacks, or 1 for moves
// that don't count any.
int MoveVisualSystem::StageOf(const GameEntity& player) const {
  if (!IsTriggered(player) || !_ends.IsEmpty()) return 0;
  return _move.MaxStacks && !_move.IsPercentage ? std::max(1, int(StacksOf(player))) : 1;
}

void MoveVisualSystem::Show(GameEntity& player) {
  const int stage = StageOf(player), shown = std::exchange(_shown[player.player().Id], stage);
  const bool isAsked = player.hasSignatureMoveVfx() && player.signatureMoveVfx().ShouldTriggerVfx;
  if (stage > shown || (stage > 0 && isAsked)) PlayBurst(player, isAsked, shown == 0);
  if (stage > 0) {
    FollowStacks(player);
    FollowStrokes(player);
    FollowRuns(player);
  } else if (shown > 0) {
    CharacterGameplayVisual& visual = *player.characterVisual().Visual;
    visual.SignatureMoveDisableWisp();
    visual.SignatureMoveDisableTrail();
    visual.SignatureMoveDisableIndicator();
  }
  if (!_move.LightCourt) return;
  for (GameEntity& entity : _courts) {
    SignatureMoveCourtHighlightArea& court =
        *entity.signatureMoveCourtHighlight().SignatureMoveCourHighlightArea;
    court.GetObject().SetActive(_ends.IsEmpty());
    court.SetAimer(player.position().Position.z < 0, !player.isHomeTeam());
    _move.LightCourt(player, HasBounced(player), court);
  }
}

// Returns whether the ball that the player has struck was shown to bounce.
bool MoveVisualSystem::HasBounced(const GameEntity& player) const {
  for (const GameEntity& ball : _balls) {
    const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
    if (ball.owner().Id == player.player().Id && ball.warpedParametricTime().ParametricTime >= bounce)
      return true;
  }
  return false;
}

// If the match has asked for the burst, it has asked for the sound, too. Otherwise the sound is added here.
void MoveVisualSystem::PlayBurst(GameEntity& player, bool isAsked, bool isFirst) const {
  CharacterGameplayVisual& visual = *player.characterVisual().Visual;
  AddSignatureMoveEffects(visual, _move.Type);
  if (Has(MoveVisual::Burst)) visual.SignatureMovePlayTrigger();
  if (!isAsked)
    player.ReplaceSignatureMoveAudioTrigger(
        _move.Sound, isFirst ? match::SmSfxTriggerType::Start : match::SmSfxTriggerType::Stack);
  player.ReplaceSignatureMoveVfx(false, false);
}

MoveVisualSystem::Growth MoveVisualSystem::GrowthOf(const GameEntity& player) const {
  if (!_move.MaxStacks) return {1, 1};
  return {std::max(1, int(_move.MaxStacks(player))), int(StacksOf(player))};
}

void MoveVisualSystem::FollowStacks(const GameEntity& player) const {
  CharacterGameplayVisual& visual = *player.characterVisual().Visual;
  const auto [most, stacks] = GrowthOf(player);
  // The indicator is a ring that counts stacks. Moves without a wisp have no other lasting sign.
  if ((_move.MaxStacks && !_move.IsPercentage) || !Has(MoveVisual::Wisp))
    visual.SignatureMovePlayIndicator(most, stacks);
  if (!Has(MoveVisual::Wisp)) return;
  if (_move.MaxStacks) visual.SignatureMoveScaleWisp(most, stacks);
  visual.SignatureMovePlayWisp(most, stacks);
}

void MoveVisualSystem::FollowStrokes(const GameEntity& player) const {
  if (!Has(MoveVisual::Trail)) return;
  CharacterGameplayVisual& visual = *player.characterVisual().Visual;
  const auto [most, stacks] = GrowthOf(player);
  const int32_t tick = player.clock().Tick;
  const bool strikes = player.hasStroking() && tick >= player.stroking().StartTick &&
                       tick < player.stroking().StartTick + player.stroking().TicksDuration;
  strikes ? visual.SignatureMovePlayTrail(most, stacks) : visual.SignatureMoveDisableTrail();
}

// Leaves after-images from the player's first step to a ball until they reach it.
void MoveVisualSystem::FollowRuns(const GameEntity& player) const {
  if (!Has(MoveVisual::Ghosts) || !player.hasReceiver() || !player.hasStrokeContact()) return;
  const match::StrokeContactComponent& contact = player.strokeContact();
  if (player.clock().Tick == contact.StrokeTick - contact.TicksFromInitialPosition + 1)
    player.characterVisual().Visual->RunSignatureMoveGhostEffect(_contexts.time.FixedStep *
                                                                 float(contact.TicksFromInitialPosition));
}

}  // namespace presentation
