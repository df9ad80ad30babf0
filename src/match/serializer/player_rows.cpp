/*
 * Describes the player part of a snapshot: which components belong to it and which of their
 * fields. The field functions hand references to a visitor, so one list serves for writing,
 * reading and comparing alike. Each row in the table ties a component to such a function, while
 * flag rows have no field list here. Where a plain copy isn't enough, a row also names a function
 * that takes the component over from another entity, as the stroke counter does. PlayerRows hands
 * the table out.
 */
#include "match/model/components/deck_power_component.h"
#include "match/model/components/pending_automatic_walk_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/power_buff_component.h"
#include "match/model/components/quick_catch_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/random_count_component.h"
#include "match/model/components/receiver_component.h"
#include "match/model/components/recover_movement_component.h"
#include "match/model/components/response_time_component.h"
#include "match/model/components/score_buff_component.h"
#include "match/model/components/scored_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/serving_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stamina_buff_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stamina_consumption_modifier_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/time_to_opponent_strike_component.h"
#include "match/model/stroke_type.h"
#include "match/serializer/sync_row_macros.h"

namespace match {

namespace {

// The order of the arguments is the order in which the values travel. Neither names nor lengths go
// with them, so adding, dropping or moving a field changes the format, and the writing and the
// reading side must change together.
FIELDS_OF(Player, c.Id, c.LastInputPosition)
FIELDS_OF(Position, c.Position)
FIELDS_OF(PowerBuff, c.Value)
FIELDS_OF(Receiver, c.BallId)
FIELDS_OF(ScoreBuff, c.Value)
FIELDS_OF(Server, c.TimesTried)
FIELDS_OF(Serving, c.StartTick)
FIELDS_OF(Speed, c.Value)
FIELDS_OF(Stamina, c.MaxValue, c.RallyValue, c.CurrentValue, c.EnergyDrinkVisualStamina, c.FreezeUntil,
          c.ConsumedValue)
FIELDS_OF(StaminaBuff, c.Multiplier)
FIELDS_OF(StaminaSpeed, c.Value)

void StaminaConsumptionModifierFields(StaminaConsumptionModifierComponent& c, SnapshotFields& f) {
  // A difference of 0.0005 would pass the usual tolerance of 0.001, but through Exact it counts as
  // a difference.
  f.Exact(c.AllStrokesConsumptionModifier);
  f.Untested(c.lastStrokeBaseConsumption, c.lastStrokeModifiedConsumption);
}

FIELDS_OF(StrokeCollision, c.PlayerId, c.BallId, c.SwipeNormalizedSpeed)

void StrokeContactFields(StrokeContactComponent& c, SnapshotFields& f) {
  // This must be a reference: a reader assigns through s, and with a copy the values it reads
  // would never reach the component.
  ScoreVariables& s = c.ScoreVariables;
  f(c.TicksFromInitialPosition, c.StrokeTick, c.StrokePoint, c.StrokeType, c.LongCatch);
  f(s.StrokeDistance, s.BallSpeedAtStrokePosition, s.BallHeight, s.BallRelativeHeight, s.HandicapTime,
    s.Accuracy);
}

FIELDS_OF(Stroking, c.OwnerId, c.StartTick, c.TicksDuration, c.CollisionTick, c.StrokeType, c.InitialVelocity,
          c.TargetPosition, c.StrokePoint, c.SwipeNormalizedSpeed, c.AnimationSpeedMultiplier, c.TimeToLand,
          c.TimeToLandWithoutPowerDump, c.MinTimeToLand)
FIELDS_OF(Team, c.Team)
FIELDS_OF(TimeToOpponentStrike, c.Value)
FIELDS_OF(ResponseTime, c.InitialDuration, c.TimeLeft)
FIELDS_OF(RandomCount, c.CriticalCount, c.CounterCount)
FIELDS_OF(StrokeSeed, c.StrokeSeed)
FIELDS_OF(PendingAutomaticWalk, c.WalkPosition, c.Speed)
FIELDS_OF(RecoverMovement, c.Direction, c.Speed)
FIELDS_OF(QuickCatch, c.HelpNormalized)

void DeckPowerFields(DeckPowerComponent& c, SnapshotFields& f) { f.Exact(c.DeckPower); }

FIELDS_OF(RallyPlayerStrokeCounter, c.count)

// A stroke that the server counted and the client didn't, or the other way round, is counted here too.
void TakeOverStrokeCounter(ecs::Entity& target, uint16_t component, const ecs::Entity& source,
                           uint16_t sourceComponent) {
  // The two entities may number their components differently, hence the two parameters. The flag
  // is touched only if the target uses the game's number and already has a counter; without one
  // there is no earlier count to compare with.
  if (component == GameComponentsLookup::RallyPlayerStrokeCounter && target.Has(component)) {
    // Each entity has to be asked with its own number, as the cast relies on finding this
    // component there.
    const auto count = [](const ecs::Entity& entity, uint16_t number) {
      return static_cast<RallyPlayerStrokeCounterComponent*>(entity.Instance(number))->count;
    };
    // Both counts must be read before the copy, which replaces the local one. With 4 here and 5 in
    // the source the flag is set, with 5 here and 4 in the source it is cleared, and with equal
    // counts it stays as it was.
    const int32_t local = count(target, component), remote = count(source, sourceComponent);
    if (local != remote) target.SetFlag(GameComponentsLookup::RallyPlayerStrokeCounted, remote > local);
  }
  target.CopyComponent(component, source, sourceComponent);
}

FIELDS_OF(Scored, c.Ace)

}  // namespace

std::span<const SyncRow> PlayerRows() {
  // The array is static because the returned span only points to it; a plain local array would be
  // gone when the function returns.
  static constexpr SyncRow rows[] = {
      ROW(Player),
      ROW(Position),
      ROW(PowerBuff),
      ROW(Receiver),
      ROW(ScoreBuff),
      ROW(Server),
      FLAG_ROW(ServiceReceiver),
      ROW(Serving),
      FLAG_ROW(Service),
      FLAG_ROW(Throw),
      ROW(Speed),
      ROW(Stamina),
      ROW(StaminaBuff),
      ROW(StaminaSpeed),
      ROW(StaminaConsumptionModifier),
      ROW(StrokeCollision),
      ROW(StrokeContact),
      FLAG_ROW(Stroked),
      FLAG_ROW(Stroker),
      ROW(Stroking),
      ROW(Team),
      ROW(TimeToOpponentStrike),
      FLAG_ROW(ValidTrajectory),
      ROW(ResponseTime),
      ROW(RandomCount),
      FLAG_ROW(FlyBy),
      FLAG_ROW(GiveUp),
      ROW(StrokeSeed),
      ROW(PendingAutomaticWalk),
      FLAG_ROW(Physics),
      ROW(RecoverMovement),
      ROW(QuickCatch),
      ROW(DeckPower),
      ROW(RallyPlayerStrokeCounter, &TakeOverStrokeCounter),
      ROW(Scored),
  };
  return rows;
}

}  // namespace match
