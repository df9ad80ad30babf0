/*
 * Describes, for a set of components, which fields a snapshot carries and in what order. The
 * network serializer uses these rows to write, read and compare components, so a changed order or
 * an added field changes the format for both ends. Flag rows have no fields, and the serializer
 * sends just a bool for them.
 */
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_reception_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/emoji_component.h"
#include "match/model/components/expected_receiver_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/let_reception_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/movement_handicap_component.h"
#include "match/model/components/owner_component.h"
#include "match/serializer/sync_row_macros.h"
#include "match/simulation/trajectory/world_constants.h"

namespace match {

namespace {

FIELDS_OF(BallReception, c.Position)
FIELDS_OF(Ball, c.Id, c.ParametricTime, c.RadiusInFlight)
FIELDS_OF(BallScore, c.ScoreOriginal, c.Score, c.ScoreSpeed, c.ScoreHeight, c.ScoreDistance,
          c.ScoreHandicapTime)
FIELDS_OF(BallScoreOverride, c.Id, c.Value)

void BoostersFields(BoostersComponent& c, SnapshotFields& f) {
  f(c.OwnerId);
  // Each booster is taken by reference, so that a read can fill it in.
  f.Items(c.EquippedBoosters, [&](PlayerBooster& b) { f(b.BoosterId, b.InitialAmount, b.ConsumedAmount); });
}

FIELDS_OF(Clock, c.Tick)
FIELDS_OF(Emoji, c.ShowEmoji, c.EmojiId)
FIELDS_OF(ExpectedReceiver, c.Id)

void FlightStateFields(FlightStateComponent& c, SnapshotFields& f) {
  // Works on copies, because the component is accessed through getters and setters. The calls
  // below use or fill the copies, and only a read puts them back.
  auto position = c.InitialPosition(), velocity = c.InitialVelocity(), restitution = c.Restitution();
  auto power = c.BallPower(), radius = c.RadiusInFlight(), netHeight = c.NetHeight();
  auto netMesh = c.NetMeshBounds();
  auto strokeType = c.StrokeType();
  auto ball = c.BallParameters();
  auto cord = c.CollisionParameters();
  // Constants may be null, in which case gravity and terminal velocity count as zero.
  float gravity = c.Constants() ? c.Constants()->Gravity : 0;
  core::Vector3 terminalVelocity = c.Constants() ? c.Constants()->TerminalVelocity : core::Vector3();

  f(position, velocity, restitution, power, gravity);
  // Stands between gravity and radius because the order of these calls is the order of the fields.
  f.Exact(terminalVelocity);
  f(radius, netHeight, netMesh, strokeType);
  f.Untested(ball.radius, cord.restitution, cord.friction);
  // Writing and comparing stop here and leave the component as it was.
  if (!f.IsReading()) return;

  c.SetInitialPosition(position);
  c.SetInitialVelocity(velocity);
  c.SetRestitution(restitution);
  // Only gravity and terminal velocity come from the snapshot; the reader's own world is the base
  // for the constants.
  c.SetConstants(f.World().With(gravity, terminalVelocity));
  c.SetBallPower(power);
  c.SetRadiusInFlight(radius);
  c.SetNetHeight(netHeight);
  c.SetNetMeshBounds(netMesh);
  c.SetStrokeType(strokeType);
  c.SetBallParameters({ball.radius});
  // The whole struct goes back, with just restitution and friction taken from the fields above.
  c.SetCollisionParameters(cord);
}

FIELDS_OF(LetReception, c.TimeLeft, c.Position)
FIELDS_OF(Movement, c.ParametricInitialPosition, c.ParametricTime, c.TargetPosition, c.Speed)
FIELDS_OF(MovementHandicap, c.SpeedRate, c.AgilityRate)
FIELDS_OF(Owner, c.Id)

}  // namespace

std::span<const SyncRow> BallRows() {
  // Static, because the returned span only points at the rows, which must outlive the call.
  static constexpr SyncRow rows[] = {
      ROW(BallReception),
      ROW(Ball),
      ROW(BallScore),
      ROW(BallScoreOverride),
      ROW(Boosters),
      ROW(Clock),
      FLAG_ROW(CloseToLine),
      ROW(Emoji),
      ROW(ExpectedReceiver),
      ROW(FlightState),
      FLAG_ROW(HandicappedReach),
      FLAG_ROW(InGame),
      FLAG_ROW(Jogging),
      FLAG_ROW(LandInbounds),
      FLAG_ROW(Let),
      ROW(LetReception),
      FLAG_ROW(LockedMovement),
      FLAG_ROW(LongCatchBoost),
      FLAG_ROW(MissedStroke),
      ROW(Movement),
      ROW(MovementHandicap),
      ROW(Owner),
  };
  return rows;
}

}  // namespace match
