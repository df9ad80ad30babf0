/*
 * Works out when a character prepares its next stroke and which kind it shows. `Of` joins the type
 * from PlannedType with a window of ticks around the contact. PaceOf fits the length of the
 * animations to the character's speed, both there and in SwingTicks. ShowStrokeType stands apart:
 * it computes no times and only writes flags to the visual.
 */
#include "presentation/animation/stroke_preparation.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/signature_move_trigger_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/strokes/character_util.h"
#include "match/simulation/strokes/stroke_util.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::StrokeType;
namespace StrokeUtil = match::StrokeUtil;

namespace {

// Takes the kind of stroke from StrokeContact, which the player must have, and adds a strength to
// it. If several saved inputs carry the player's id, the last one counts.
StrokeType PlannedType(const match::GameEntity& player, const match::Contexts& contexts,
                       const match::GameplayConfig& config) {
  const StrokeType type = player.strokeContact().StrokeType;
  float speed = 0.4f;  // assumed until the player has swiped
  for (const match::GameEntity& swipe : contexts.game.GetEntitiesWithSavedStrokeInput(player.player().Id)) {
    const auto& attributes = *player.gameplayAttributes().CharacterAttributes;
    // The curve gets the swipe's speed, weighted by the rally power for this type, as a share of
    // the player's greatest power times the greatest shot speed.
    speed = config.Parameters.StrokeSpeedCurve().Evaluate(
        swipe.savedStrokeInput().InitialVelocity.Magnitude() * StrokeUtil::GetRallyPower(type, attributes) /
        (StrokeUtil::GetMaxPower(attributes) * attributes.MaxShotSpeed()));
  }
  return StrokeUtil::AddStrokeTypeStrenght(type, speed);
}

}  // namespace

StrokePreparation StrokePreparation::Of(const match::GameEntity& player, const match::Contexts& contexts,
                                        const match::GameplayConfig& config,
                                        const match::GameplayRemoteConfig& remoteConfig) {
  const float step = contexts.time.FixedStep;
  const StrokeType type = PlannedType(player, contexts, config);
  // A higher pace shortens the preparation: 30 ticks at a pace of 1.5 become 20, so with the
  // contact at tick 200 it starts at 180.
  const int32_t ticks = core::RoundToInt32(
      float(config.AnimationMetadata.GetPrepareAnimationTickDuration(type, step)) / PaceOf(player, contexts));
  // Players who aren't local get the latency tolerance on top, which moves `last` further back for
  // them.
  const float tolerance = match::GameplayParameters::StrokeToleranceForEntity(player, remoteConfig, step) +
                          (player.isLocal() ? 0 : remoteConfig.GeneralLatencyTolerance);
  const int32_t contact = player.strokeContact().StrokeTick;
  // The preparation starts at least one tick before the contact, even if a high pace rounds its
  // length to 0.
  return {type, contact - std::max(1, ticks), contact, contact + core::SecondsToTicks(tolerance, step)};
}

// The callers divide by this value, so it must not be 0. The player needs a Speed component.
float PaceOf(const match::GameEntity& player, const match::Contexts& contexts) {
  return match::CharacterUtil::GetCharacterSpeedMultiplier(player.speed().Value,
                                                           contexts.game.timeScale().Factor);
}

// Unlike the preparation in `Of`, the result has no lower bound of one tick.
int32_t SwingTicks(const match::GameEntity& player, StrokeType type, const match::Contexts& contexts,
                   const match::GameplayConfig& config) {
  return core::RoundToInt32(
      float(config.AnimationMetadata.GetStrokeTickDuration(type, contexts.time.FixedStep)) /
      PaceOf(player, contexts));
}

// Writes each flag whether it is true or false, so that none is left over from the type shown
// before. The swing and prepare flags are left to the caller.
void ShowStrokeType(const match::GameEntity& player, StrokeType type) {
  CharacterGameplayVisual& visual = *player.characterVisual().Visual;
  visual.SetOptimal(IsOptimal(type));
  visual.SetFar(IsFar(type));
  visual.SetSuperFar(IsSuperFar(type));
  visual.SetClose(IsClose(type));
  visual.SetServe(IsService(type));
  visual.SetUnderarmServe(IsUnderarmServe(type));
  visual.SetSmashForehand(IsSmashForehand(type));
  visual.SetSmashBackhand(IsSmashBackhand(type));
  visual.SetSmashStepBack(IsSmashStepBack(type));
  // This flag doesn't come from the type: the player must have the move, and its trigger must have
  // fired.
  visual.SetSmash360(player.hasSmash360() && player.hasSignatureMoveTrigger() &&
                     player.signatureMoveTrigger().SignatureMoveTriggered);
  // A forward stroke also counts as a ground stroke of its side; the forward flag at the end tells
  // the two apart.
  visual.SetForehandGroundStroke(IsForehandGroundStroke(type) || IsForwardForehand(type));
  visual.SetBackhandGroundStroke(IsBackhandGroundStroke(type) || IsForwardBackhand(type));
  visual.SetForehandVolley(IsForehandVolley(type));
  visual.SetBackhandVolley(IsBackhandVolley(type));
  visual.SetWeak(IsWeak(type));
  visual.SetMedium(IsMedium(type));
  visual.SetStrong(IsStrong(type));
  visual.SetSuperStrong(IsSuperStrong(type));
  visual.SetBody(IsBody(type));
  visual.SetLow(IsLow(type));
  visual.SetForward(IsForward(type));
}

}  // namespace presentation
