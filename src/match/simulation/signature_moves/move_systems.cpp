/*
 * Implements the systems from which the moves derive their own. Each constructor takes the
 * component of a move and builds groups from it, so the players whose move is changed are those
 * who have it. Trigger systems start the move or add stacks, clean-up systems end it, and
 * BonusSystem translates the result into attributes; they work together through the trigger on the
 * player. Groups of game states act as switches: if they are empty, the phase isn't on.
 */
#include "match/simulation/signature_moves/move_systems.h"

#include "engine/core/numbers.h"
#include "match/model/components/deck_power_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/rules.h"

namespace match::moves {

using G = GameMatcher;
using S = GameStateMatcher;

BonusSystem::BonusSystem(Contexts& contexts, ecs::Holding<GameEntity> move)
    : _players(contexts.game.GetGroup(G::AllOf(G::GameplayAttributes, move))) {}

// Players without an active trigger are visited too, because resetting them here is what takes the
// bonus away after a move has ended.
void BonusSystem::Execute() {
  for (const GameEntity& player : _players) {
    GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
    if (IsTriggered(player))
      attributes.UpdateMoveBonuses([&] { Raise(player, attributes); });
    else
      attributes.ResetMoveBonuses();
  }
}

// A state with a Point is left out, so strokes are judged only while the point is open.
StrokeTriggerSystem::StrokeTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move)
    : _points(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules).NoneOf(S::Point))),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Clockable, move, G::SignatureMoveMatchStats))),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::Owner))) {}

void StrokeTriggerSystem::Execute() {
  for (const GameStateEntity& point : _points)
    for (GameEntity& player : _players)
      for (const GameEntity& ball : _balls) {
        // This refers to the flag in the move's own component, so two moves of one player judge
        // the same stroke independently.
        bool& isJudged = JudgedFlag(player);
        if (!IsNewStroke(player, ball, isJudged)) continue;
        // The flag is set before Judge runs, so a Judge that returns early still uses up the
        // stroke.
        isJudged = true;
        Judge(player, ball, *point.rules().Rules);
      }
}

void StrokeTriggerSystem::AddStackIfLandingIn(const core::Rect& area, const GameEntity& ball,
                                              GameEntity& player, float maxStack) {
  if (!BallTrajectoryHelper::EvaluateBallTrajectory(area, ball).Valid) return;
  // The check comes before AddStack, so the stroke that fills the last stack still counts as a
  // trigger, but those after it don't.
  if (!IsMaxedOut(player)) CountTrigger(player);
  AddStack(player, maxStack, SmSfxType::Power);
}

DeficitSystem::DeficitSystem(Contexts& contexts, ecs::Holding<GameEntity> move)
    : _scores(contexts.gameState.GetGroup(S::AllOf(S::Score).NoneOf(S::Point))),
      _players(contexts.game.GetGroup(G::AllOf(move, G::Clockable, G::Team, G::SignatureMoveMatchStats))) {}

// A point that is won or lost changes the deficit from the next point on.
void DeficitSystem::Execute() {
  // Judge gets the deficit unfiltered, because DeficitCleanUpSystem needs the values of 0 and less
  // to end the move.
  for (const GameStateEntity& score : _scores)
    for (GameEntity& player : _players) Judge(player, ScoreDeficit(player, score));
}

DeckTriggerSystem::DeckTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move, bool ofStrongest)
    : _ofStrongest(ofStrongest),
      _serves(contexts.gameState.GetGroup(S::AnyOf(S::Serve, S::RetryServe))),
      _decks(contexts.game.GetGroup(G::AllOf(G::Player, G::DeckPower))),
      _undecided(contexts.game.GetGroup(
          G::AllOf(move, G::DeckPower, G::SignatureMoveMatchStats).NoneOf(G::SignatureMoveTrigger))) {}

void DeckTriggerSystem::Execute() {
  if (_serves.IsEmpty()) return;
  for (GameEntity& player : _undecided) {
    const bool isRight = HasStrongestDeck(player) == _ofStrongest;
    // The trigger is added even if the answer is no. Its presence takes the player out of
    // _undecided, which is what makes the decision final.
    player.AddSignatureMoveTrigger(isRight, 1);
    if (isRight) CountTrigger(player);
  }
}

bool DeckTriggerSystem::HasStrongestDeck(const GameEntity& player) const {
  const float own = player.deckPower().DeckPower;
  for (const GameEntity& other : _decks) {
    const float power = other.deckPower().DeckPower;
    // An own power of 500 is strongest against 500 but not against 600. Approximately turns tiny
    // float differences into a tie. The player's own deck is in the group as well, but can't beat
    // itself.
    if (power > own && !core::Approximately(power, own)) return false;
  }
  return true;
}

StaminaTriggerSystem::StaminaTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move)
    : _players(contexts.game.GetGroup(
          G::AllOf(move, G::Stamina, G::SignatureMoveMatchStats).NoneOf(G::SignatureMoveTrigger))) {}

void StaminaTriggerSystem::Execute() {
  for (GameEntity& player : _players) {
    // A player without stamina gets no trigger and so stays in the group, to be checked again on
    // the next run.
    if (player.stamina().CurrentValue <= 0) continue;
    player.ReplaceSignatureMoveTrigger(true, 1);
    CountTrigger(player);
  }
}

ServeCleanUpSystem::ServeCleanUpSystem(Contexts& contexts, ecs::Holding<GameEntity> move)
    : _players(contexts.game.GetGroup(G::AllOf(move, G::Clockable, G::SignatureMoveTrigger))) {}

// No game state is checked here; AwaitsFirstStroke decides for each player.
void ServeCleanUpSystem::Execute() {
  for (GameEntity& player : _players)
    if (AwaitsFirstStroke(player)) EndMove(player);
}

MatchCleanUpSystem::MatchCleanUpSystem(Contexts& contexts, ecs::Holding<GameEntity> move)
    : _ends(contexts.gameState.GetGroup(S::EndGame)),
      _players(contexts.game.GetGroup(G::AllOf(move, G::SignatureMoveTrigger))) {}

void MatchCleanUpSystem::Execute() {
  if (_ends.IsEmpty()) return;
  for (GameEntity& player : _players) EndMove(player);
}

PointCleanUpSystem::PointCleanUpSystem(Contexts& contexts, ecs::Holding<GameEntity> move)
    : _serves(contexts.gameState.GetGroup(S::AnyOf(S::Serve, S::RetryServe))),
      _pauses(contexts.gameState.GetGroup(S::Intermission)),
      _players(
          contexts.game.GetGroup(G::AllOf(G::Player, G::GameplayAttributes, move, G::SignatureMoveTrigger))) {
}

void PointCleanUpSystem::Execute() {
  if (_serves.IsEmpty() && _pauses.IsEmpty()) return;
  // An intermission ends the move for everyone in the group. During a serve, a player who no
  // longer awaits their first stroke keeps the move, so stacks from the new point aren't lost.
  for (GameEntity& player : _players)
    if (!_pauses.IsEmpty() || AwaitsFirstStroke(player)) EndMove(player);
}

}  // namespace match::moves
