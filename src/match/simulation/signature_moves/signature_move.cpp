/*
 * Provides the shared building blocks of the moves: registration, stacks, effects, stroke timing,
 * score and court geometry, and random draws. The SignatureMoveTrigger component is the common
 * state. Its presence means that a move is under way, and its TriggerCount holds the stacks, which
 * a move may use as a strength, a duration or a percentage. Functions that read other components,
 * such as SignatureMoveMatchStats or StrokeSeed, expect the caller to pass a player who has them.
 */
#include "match/simulation/signature_moves/signature_move.h"

#include "engine/core/numbers.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/signature_move_match_stats_component.h"
#include "match/model/components/signature_move_trigger_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_entity.h"
#include "match/model/input_context.h"
#include "match/netcode/messages/signature_move_match_stats.h"
#include "match/simulation/random_util.h"

namespace match::moves {

void AddMoveFeature(SystemRegistry& registry, ecs::Holding<GameEntity> move, SystemId feature,
                    const std::vector<SystemId>& systems) {
  // The lambda runs later, when a match is built, so it keeps its own copy of `move`.
  registry.AddFeature(feature, feature, systems, [move](const MatchBuild& build) {
    // If moves can change during the match, the current players say nothing about which systems
    // will be needed.
    if (build.SignatureMovesMayChange) return true;
    // Doesn't ask for a group per move: all these groups would then exist in every match.
    for (const GameEntity& player : build.Contexts.game.GetGroup(GameMatcher::Player))
      if (player.Has(move.component)) return true;
    return false;
  });
}

float NormalizeBuff(float maxValue, float maxStack, float currentStack) {
  // Returns 1 for a maximum of 0 or less, which avoids dividing by zero. A `maxValue` of 1.3 with
  // 2 of 3 stacks gives 0.3 / 3 * 2 + 1 = 1.2. Stacks above `maxStack` aren't capped, so the
  // result then exceeds `maxValue`.
  return currentStack == 0 || maxStack <= 0 ? 1 : (maxValue - 1) / maxStack * currentStack + 1;
}

float StacksOf(const GameEntity& player) {
  return player.hasSignatureMoveTrigger() ? player.signatureMoveTrigger().TriggerCount : 0;
}

bool IsTriggered(const GameEntity& player) {
  // The component alone isn't enough: its flag must be set as well.
  return player.hasSignatureMoveTrigger() && player.signatureMoveTrigger().SignatureMoveTriggered;
}

bool IsMaxedOut(const GameEntity& player) {
  return player.hasSignatureMoveTrigger() &&
         StacksOf(player) >= static_cast<float>(player.signatureMoveMatchStats().MaxStack);
}

void AddStack(GameEntity& player, float maxStack, SmSfxType sound) {
  // At 3 of 3 stacks, 3 + 1 is cut back to 3, yet the effects are shown again. `maxStack` mustn't
  // be negative, because std::clamp needs an upper bound that isn't below the lower one.
  const float stacks = player.hasSignatureMoveTrigger() ? std::clamp(StacksOf(player) + 1, 0.f, maxStack) : 1;
  player.ReplaceSignatureMoveTrigger(true, stacks);
  ShowEffects(player, core::Approximately(stacks, 1) ? SmSfxTriggerType::Start : SmSfxTriggerType::Stack,
              sound);
}

// Counts each call, so callers must make sure that they call it once per activation and not once
// per tick.
void CountTrigger(GameEntity& player) { ++player.signatureMoveMatchStats().Stats->TotalTriggers; }

void SetStaminaShare(const GameEntity& player, float& field, float share) {
  if (!player.isClockable()) return;  // the player's stamina changes later, in their own tick
  field = share;
  // Needs an existing SignatureMoveTrigger. A share of 0.35 becomes 35 stacks.
  player.signatureMoveTrigger().TriggerCount = share * 100;
}

void EndMove(GameEntity& player) {
  if (player.hasSignatureMoveTrigger()) player.RemoveSignatureMoveTrigger();
}

void EndCriticalMove(GameEntity& player) {
  // Without a trigger the CharacterCriticalBuff is left alone too.
  if (!player.hasSignatureMoveTrigger()) return;
  player.RemoveSignatureMoveTrigger();
  if (player.hasCharacterCriticalBuff()) player.RemoveCharacterCriticalBuff();
}

bool IsNewStroke(const GameEntity& player, const GameEntity& ball, bool& judged) {
  // A count of 0 covers the serve, before which the player needn't have a Receiver.
  const bool isToStrike = player.hasReceiver() || player.rallyPlayerStrokeCounter().count == 0;
  if (isToStrike && player.isClockable()) judged = false;
  // Only reads `judged` here: the caller has to set it after handling the stroke, or the same
  // stroke is reported again.
  return !isToStrike && !judged && ball.owner().Id == player.player().Id;
}

void ShowEffects(GameEntity& player, SmSfxTriggerType which, SmSfxType sound) {
  if (player.hasFastForward()) return;  // the effects of repeated ticks were shown before
  player.ReplaceSignatureMoveAudioTrigger(sound, which);
  player.ReplaceSignatureMoveVfx(true, false);
}

void RestartMove(GameEntity& player, float stacks) {
  // Must be read before the trigger is replaced, since afterwards every move would look as if it
  // had been running.
  const auto which = IsTriggered(player) ? SmSfxTriggerType::Stack : SmSfxTriggerType::Start;
  player.ReplaceSignatureMoveTrigger(true, stacks);
  ShowEffects(player, which);
}

bool AwaitsFirstStroke(const GameEntity& player) {
  // The counter may still be 0 during the swing, so Stroking is checked too.
  return player.rallyPlayerStrokeCounter().count == 0 && !player.hasStroking();
}

bool IsStriking(const GameEntity& player) {
  // With a CollisionTick of 120, this holds in tick 120 until the player is marked as stroked, and
  // HasStruck holds in tick 121. Neither holds for longer than one tick, so callers can act on
  // them without remembering the stroke.
  return player.isClockable() && player.hasStroking() && player.hasStrokeContact() && !player.isStroked() &&
         player.clock().Tick == player.stroking().CollisionTick;
}

bool HasStruck(const GameEntity& player) {
  return player.isClockable() && player.hasStroking() && player.isStroked() &&
         player.clock().Tick == player.stroking().CollisionTick + 1;
}

void SpendStacks(GameEntity& player, float count) {
  const float left = StacksOf(player) - count;
  // Fractions count as stacks left: 1.5 - 1 keeps the move going with 0.5. Without a trigger the
  // result is negative and EndMove does nothing.
  if (left > 0)
    player.ReplaceSignatureMoveTrigger(true, left);
  else
    EndMove(player);
}

bool IsReceiving(const GameEntity& player, InputContext& inputs) {
  // The input covers the time between planning the run and receiving the component.
  return player.hasReceiver() || !inputs.GetEntitiesWithReceiveBallInput(player.player().Id).IsEmpty();
}

int32_t ScoreDeficit(const GameEntity& player, const GameStateEntity& score) {
  const int32_t lead = score.score().ScoreTeamA - score.score().ScoreTeamB;
  // Negative when the player's team leads. At 2 to 5, the result is 3 for team A and -3 for team
  // B.
  return player.team().Team == Team::A ? -lead : lead;
}

HalfCourtSide GetOpposingHalfCourtSide(core::Vector3 position) {
  // A position exactly on z = 0 counts as the positive half, so the answer is Negative.
  return position.z < 0 ? HalfCourtSide::Positive : HalfCourtSide::Negative;
}

CourtServeSide GetCourtServeSide(core::Vector3 position) {
  return position.x >= 0 ? CourtServeSide::Right : CourtServeSide::Left;
}

bool PlayerIsInsideTargetArea(const TargetPosition& target, core::Vector3 player, CourtServeSide side) {
  // The target is defined for the right side and mirrored for the left. With a centre of 3 and a
  // scale of 0.5, the left area reaches from -3.5 to -2.5, edges included.
  const float centre = side == CourtServeSide::Right ? target.center.x : -target.center.x;
  return std::abs(player.x - centre) <= target.scale;
}

static int32_t SeedOf(Contexts& contexts, const GameEntity& player) {
  // Mixes the match's seed with that of the stroke, so the same `count` gives the same draw until
  // StrokeSeed changes. Callers must pass different counts to get independent draws within a
  // stroke.
  return RandomUtil::GetSeed(contexts.game.seed().Seed, player.strokeSeed().StrokeSeed,
                             RandomSeedType::SignatureMove);
}
float RandomFloat(Contexts& contexts, const GameEntity& player, int32_t count) {
  return RandomUtil::GetRandomFloat(SeedOf(contexts, player), count);
}
int32_t DrawInt(Contexts& contexts, const GameEntity& player, int32_t count) {
  return RandomUtil::GetRandomInt(SeedOf(contexts, player), count);
}

GameEntity* GetOpponent(const GameEntity& player, const ecs::Group<GameEntity>& players) {
  // Takes the first player with another id, so the group decides who can be found. Returns null if
  // it holds nobody else.
  for (GameEntity& other : players)
    if (other.player().Id != player.player().Id) return &other;
  return nullptr;
}

}  // namespace match::moves
