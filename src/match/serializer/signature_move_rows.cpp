/*
 * Describes the signature move part of a snapshot, with a field function and a table row for each
 * component. Most field functions are plain lists, but two moves also carry a list of targets
 * behind a shared pointer, which Targets unpacks for the visitor and packs again after reading.
 * Smash360 has a value that stays out of the snapshot, so its row names a function that rescues
 * this value when the component is copied over. SignatureMoveRows hands the table out.
 */
#include "match/model/components/adaptable_component.h"
#include "match/model/components/back_on_my_feet_component.h"
#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/cant_touch_this_component.h"
#include "match/model/components/edge_striker_component.h"
#include "match/model/components/flying_through_the_field_component.h"
#include "match/model/components/focused_component.h"
#include "match/model/components/golden_boy_component.h"
#include "match/model/components/hotshot_component.h"
#include "match/model/components/net_rusher_component.h"
#include "match/model/components/one_hit_one_point_component.h"
#include "match/model/components/put_on_a_show_component.h"
#include "match/model/components/relentless_component.h"
#include "match/model/components/resilient_component.h"
#include "match/model/components/signature_move_trigger_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/components/sniper_component.h"
#include "match/model/components/steady_hand_component.h"
#include "match/model/components/strong_arm_component.h"
#include "match/model/components/the_bastion_component.h"
#include "match/model/components/the_clutch_performer_component.h"
#include "match/model/components/the_gladiator_component.h"
#include "match/model/components/the_magician_component.h"
#include "match/model/components/the_pioneer_component.h"
#include "match/model/components/the_rockstar_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/components/underarm_serve_component.h"
#include "match/model/components/unstoppable_component.h"
#include "match/model/court_opponent_side.h"
#include "match/model/target_position.h"
#include "match/serializer/sync_row_macros.h"

namespace match {

namespace {

// Settings such as MaxStack are listed beside running values such as AppliedBuff. Both go through
// the same visitor, so a client that was set up with another limit shows up as a difference just
// like one that counted wrongly.
FIELDS_OF(SignatureMoveTrigger, c.SignatureMoveTriggered, c.TriggerCount)
FIELDS_OF(StrongArm, c.forehandPowerBuff, c.backhandPowerBuff)
FIELDS_OF(FlyingThroughTheField, c.forehandPowerBuff, c.backhandPowerBuff)
FIELDS_OF(CantKeepUp, c.MaxForehandPowerBuff, c.MaxBackhandPowerBuff, c.MaxStack, c.AppliedBuff)
FIELDS_OF(CantTouchThis, c.MaxVolleyPowerBuff, c.SpeedBuff, c.MaxStack, c.AppliedBuff)
FIELDS_OF(BackOnMyFeet, c.MaxSpeedBuff, c.MaxPointDiference, c.Triggered, c.LastScoreDifference)
FIELDS_OF(PutOnAShow, c.SpeedBuff, c.VolleyPowerBuff, c.AppliedBuff, c.NumberOfRalliesActivation,
          c.LastActivationRally, c.LastCleanupRally)
FIELDS_OF(OneHitOnePoint, c.MaxPowerBuff, c.MaxAccuracyBuff, c.MaxVolleyPowerBuff, c.MaxPointDiference,
          c.Triggered, c.LastScoreDifference)
FIELDS_OF(Hotshot, c.StrokesPowerBuff, c.StrokesAccuracyBuff, c.NumberOfStrokesActive, c.NumberOfStrokes,
          c.Triggered)
FIELDS_OF(Relentless, c.SpeedBuff, c.ForehandPowerBuff, c.OpponentStaminaPercentageToStartReduction,
          c.NormalizedOpponentStamina)
FIELDS_OF(Resilient, c.SpeedBuff, c.BackhandAccuracyBuff, c.BackhandPowerBuff, c.NumberOfStrokesToActivate,
          c.NumberOfStrokes, c.ShouldTrigger, c.AppliedBuff, c.nextCleanupRally)
FIELDS_OF(Unstoppable, c.MaxForehandPowerBuff, c.MaxBackhandPowerBuff, c.MaxStack, c.LastSideHit,
          c.AppliedBuffThisRally, c.CheckedForBallHitThisStroke, c.ShouldReset)
FIELDS_OF(Focused, c.StrokesPowerBuff, c.StrokesAccuracyBuff, c.NormalizedOwnStamina)
FIELDS_OF(GoldenBoy, c.ForehandPowerBuff, c.BackhandPowerBuff, c.SpeedBuff, c.MaxBuffStaminaThreshold,
          c.NormalizedConsumedStamina)
FIELDS_OF(Sniper, c.ForehandPowerBuff, c.BackhandPowerBuff, c.StackLossPercentPerRally, c.MaxStack,
          c.OuterLineStackValue, c.InnerLineStackValue, c.AppliedBuffThisStroke,
          c.CheckedForBallHitThisStroke, c.CheckedForResetThisRally)
FIELDS_OF(NetRusher, c.SpeedBuff, c.VolleyAccuracyBuff, c.VolleyPowerBuff, c.NumberOfStrokesToDeactivate,
          c.NumberOfStrokes, c.ShouldTrigger, c.AppliedBuff, c.ActivatedOnRally)
FIELDS_OF(EdgeStriker, c.MaxForehandPowerBuff, c.MaxBackhandPowerBuff, c.MaxStack, c.CheckedTriggerThisStroke)
FIELDS_OF(TheClutchPerformer, c.MaxBallScoreToActivate, c.MaxForehandPowerBuff, c.MoveSpeedBuff,
          c.NumberOfStrokesActive, c.LastCheck)
FIELDS_OF(ThePioneer, c.ForehandPowerBuff, c.ForehandAccuracyBuff, c.NumberOfStrokesActive,
          c.MaxNumberOfStrokesActive, c.MinSwipeStrength, c.LastCheck)
FIELDS_OF(SteadyHand, c.ForehandAccuracyBuff, c.BackhandAccuracyBuff, c.NumberOfStrokesActive, c.LastCheck)
FIELDS_OF(Adaptable, c.StatPercent, c.DoneThisRally)

// Targets come from the move's configuration and never change, so copies share them.
void Targets(std::shared_ptr<const TargetPositions>& shared, SnapshotFields& f) {
  // The visitor needs fields it can assign to, but the shared list is const and may have other
  // owners, so it works on a copy. A null pointer is treated as an empty list and travels as a
  // count of 0.
  TargetPositions targets = shared ? *shared : TargetPositions();
  // The count goes first, then the center and scale of each target in turn: two targets give 2,
  // center, scale, center, scale. A reader empties the copy and appends as many targets as the
  // count says.
  f.WithoutTesting(
      [&] { f.Items(targets, [&](TargetPosition& target) { f(target.center, target.scale); }); });
  // A reader makes a new list instead of changing the old one, so other owners of the old list
  // don't notice. A count of 0 leaves a pointer to an empty list, not null. Writers and comparers
  // keep the pointer they had.
  if (f.IsReading()) shared = std::make_shared<TargetPositions>(std::move(targets));
}

void TheTigerFields(TheTigerComponent& c, SnapshotFields& f) {
  // The targets come before the other fields, and as their number varies, a reader can find
  // CriticalMultiplier only after it has read the whole list.
  Targets(c.TargetPositions, f);
  f.Untested(c.CriticalMultiplier);
  f(c.RandomCount, c.ChosenIndex, c.LastCheck);
}

void UnderarmServeFields(UnderarmServeComponent& c, SnapshotFields& f) {
  // Shares the layout of TheTiger's targets, but the fields that follow differ, so the two
  // functions can't be exchanged.
  Targets(c.TargetPositions, f);
  f.Untested(c.CriticalMultiplier, c.ServeAccuracyBuff, c.ChanceActivate);
  f(c.RandomCount, c.ChosenIndex, c.LastCheckTrigger, c.LastCheckCleanUp, c.LastCheckVisual);
}

FIELDS_OF(TheGladiator, c.ForehandPower, c.ForehandAccuracy, c.StrokesToActivate, c.StrokeCount)
FIELDS_OF(TheMagician, c.MaxLineDistanceToActivate, c.MaxForehandPowerBuff, c.MoveSpeedBuff,
          c.NumberOfStrokesActive, c.LastCheck, c.VisualEnabled)

void Smash360Fields(Smash360Component& c, SnapshotFields& f) {
  // These three go before RandomCount and LastCheck, and a reader relies on that order.
  f.Untested(c.CriticalMultiplier, c.ChanceActivate, c.MinBallScoreToActivate);
  f(c.RandomCount, c.LastCheck);
}

// MinBallScoreIgnoresScoreBuff never travels, so the game entity keeps its own.
void TakeOverSmash360(ecs::Entity& target, uint16_t component, const ecs::Entity& source,
                      uint16_t sourceComponent) {
  // Looks the instance up at each call, so that using it after the copy doesn't depend on the copy
  // having kept the same object. The target must have the component when this is called.
  const auto ignores = [&]() -> bool& {
    return static_cast<Smash360Component*>(target.Instance(component))->MinBallScoreIgnoresScoreBuff;
  };
  // The target's number tells the direction. If it is the game's number for Smash360, the game
  // entity is being overwritten; otherwise the target is taken to be a copy made from the game
  // entity. This needs the other numberings to give Smash360 a different number.
  const bool fromGame = component != GameComponentsLookup::Smash360;
  // The order of the tests matters: ignores() reads the target's instance, so Has must be asked
  // first. A game entity without the component gets false.
  const bool own = !fromGame && target.Has(component) && ignores();
  target.CopyComponent(component, source, sourceComponent);
  // The copy has just brought the source's value, so the saved one is put back. If the game entity
  // had true and the source has false, it ends with true. In the other direction the copied value
  // stays, so the copy matches the game entity.
  if (!fromGame) ignores() = own;
}

FIELDS_OF(TheBastion, c.MoveSpeedBuff, c.MaxStack)
FIELDS_OF(TheRockstar, c.MaxBackhandPowerBuff, c.MaxBackhandAccuracyBuff, c.MaxStack,
          c.CheckedTriggerThisStroke)

}  // namespace

std::span<const SyncRow> SignatureMoveRows() {
  // Static storage keeps the returned span valid after the call. Smash360 is the one row here with
  // its own function for taking over.
  static constexpr SyncRow rows[] = {
      ROW(SignatureMoveTrigger),
      ROW(StrongArm),
      ROW(FlyingThroughTheField),
      ROW(CantKeepUp),
      ROW(CantTouchThis),
      ROW(BackOnMyFeet),
      ROW(PutOnAShow),
      ROW(OneHitOnePoint),
      ROW(Hotshot),
      ROW(Relentless),
      ROW(Resilient),
      ROW(Unstoppable),
      ROW(Focused),
      ROW(GoldenBoy),
      ROW(Sniper),
      ROW(NetRusher),
      ROW(EdgeStriker),
      ROW(TheClutchPerformer),
      ROW(ThePioneer),
      ROW(SteadyHand),
      ROW(Adaptable),
      ROW(TheTiger),
      ROW(UnderarmServe),
      ROW(TheGladiator),
      ROW(TheMagician),
      ROW(Smash360, &TakeOverSmash360),
      ROW(TheBastion),
      ROW(TheRockstar),
  };
  return rows;
}

}  // namespace match
