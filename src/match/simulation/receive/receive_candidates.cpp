#include "match/simulation/receive/receive_candidates.h"

#include "match/model/components/bias_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/score_by_ball_height_weight_component.h"
#include "match/model/components/score_handicap_parameters_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/receive/max_reach_wrapper.h"
#include "match/simulation/receive/player_start_receive_state.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/trajectory/geometry_line_rect_clamp_util.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

using core::Vector2;
using core::Vector3;

namespace {

Vector2 Ground(Vector3 v) { return {v.x, v.z}; }

float Power(StrokeType type, const GameplayAttributes& attributes) {
  if (IsVolley(type)) return attributes.VolleyAttributes().Power;
  if (IsForehand(type)) return attributes.ForehandAttributes().Power;
  return IsBackhand(type) ? attributes.BackhandAttributes().Power : 0;
}

}  // namespace

// Values that a search needs hundreds of times.
struct ReceiveCandidates::Receiver {
  Receiver(const GameEntity& player, const core::Rect& walkArea, const FlightStateComponent& flight,
           const PlayerStartReceiveState& start)
      : Player(player),
        WalkArea(walkArea),
        Flight(flight),
        Start(start),
        Attributes(*player.gameplayAttributes().CharacterAttributes),
        Bias(player.bias()),
        LastInputPosition(player.player().LastInputPosition),
        ReachCenterHeight(CharacterUtil::CharacterReachCenterHeight(Attributes)),
        UnableToSwing(Attributes.UnableToSwing()),
        PowerSum(Attributes.VolleyAttributes().Power + Attributes.ForehandAttributes().Power +
                 Attributes.BackhandAttributes().Power) {}

  float HandicapTime(const BallPositionData& ball) const {
    return ball.ParametricTime / Flight.BallPower() - UnableToSwing;
  }

  const GameEntity& Player;
  const core::Rect& WalkArea;
  const FlightStateComponent& Flight;
  const PlayerStartReceiveState& Start;
  const GameplayAttributes& Attributes;
  const BiasComponent& Bias;
  const Vector3 LastInputPosition;
  const float ReachCenterHeight, UnableToSwing, PowerSum;
};

// A kind of stroke at one moment of the flight, with the part of its score that is the same wherever the
// player stands. `Add` sets the rest.
struct ReceiveCandidates::Stroke {
  Stroke(const Receiver& receiver, const BallPositionData& ball, StrokeType type, StrokeType powerType)
      : Ball(ball), BallTime(ball.ParametricTime / receiver.Flight.BallPower()) {
    const GameplayAttributes& attributes = receiver.Attributes;
    Variables = {
        .BallSpeedAtStrokePosition = receiver.Flight.BallPower() * Ground(ball.BallVelocity).Magnitude(),
        .BallHeight = ball.BallPosition.y,
        .BallRelativeHeight = ball.BallPosition.y / attributes.Height(),
        .HandicapTime = receiver.HandicapTime(ball),
        .Accuracy = StrokeUtil::GetAccuracy(type, attributes)};
    Score = StrokeUtil::GetRallyScore(Variables, receiver.Player.scoreByBallHeightWeight(),
                                      receiver.Player.scoreHandicapParameters(), attributes);
    Adjustments.BallAngleAdjustment = core::Sin(ball.PositioningAngleWithNet * core::kDegreesToRadians) *
                                      attributes.BallScoreAttributes().ReceivingAngleScoreConstant *
                                      receiver.Bias.AngleWeight;
    Adjustments.StrokePowerAdjustment =
        Power(powerType, attributes) / receiver.PowerSum * receiver.Bias.PowerWeight;
  }

  const BallPositionData& Ball;
  const float BallTime;              // seconds from the start of the flight
  ScoreVariables Variables;          // all but StrokeDistance
  BallScoreCalculator::Score Score;  // all but Distance
  AdjustedScoreData Adjustments;     // all but InputPositionAdjustment
};

void ReceiveCandidates::Find(const GameEntity& player, const core::Rect& walkArea,
                             const FlightStateComponent& flight, float unableToMove,
                             const PlayerStartReceiveState& start, const IMaxReachWrapper& maxReach) {
  const Receiver receiver(player, walkArea, flight, start);
  const NewRudaraBallTrajectory& trajectory = flight.Trajectory();
  const float earliest = flight.BallPower() * unableToMove;
  const float bounce = trajectory.TimeTillNthBounce(1);

  _ballPositions.fill({});
  _scores.clear();
  if (!player.isServiceReceiver())
    SampleFlight(receiver, 0, VolleyBallPositionSamples, std::max(trajectory.CrossNetTime(), earliest),
                 bounce);
  SampleFlight(receiver, VolleyBallPositionSamples, BouncedBallPositionSamples, std::max(bounce, earliest),
               trajectory.TimeTillNthBounce(2));

  for (BallPositionData& ball : _ballPositions) {
    if (ball.IsValid) FindSmashPosition(receiver, ball);
  }
  for (const BallPositionData& ball : _ballPositions) {
    if (ball.IsValid) FindFrontAndBackhandPositions(receiver, ball, maxReach);
  }
  if (_scores.empty()) AddDespairReceivePosition(receiver);
}

// Samples the flight at moments evenly spread between two times, excluding both.
void ReceiveCandidates::SampleFlight(const Receiver& receiver, int32_t first, int32_t count, float from,
                                     float to) {
  if (!(from < to)) return;
  const Vector3 net{0, receiver.Flight.NetHeight(), 0};
  const float highest = receiver.Attributes.VerticalReachFactor() * receiver.Attributes.Height();
  const float step = (to - from) / static_cast<float>(count + 1);
  for (int32_t i = 1; i <= count; ++i) {
    BallPositionData& ball = _ballPositions[static_cast<size_t>(first + i - 1)];
    ball.ParametricTime = from + step * static_cast<float>(i);
    const auto [position, velocity] =
        receiver.Flight.Trajectory().PositionAndVelocityAtTime(ball.ParametricTime);
    ball.IsValid = !(position.y > highest);
    ball.BallPosition = position;
    ball.BallVelocity = velocity;
    ball.IsVolley = first == 0;
    const Vector3 fromNet = position - net;
    ball.PositioningAngleWithNet =
        core::Atan2(fromNet.y, Ground(fromNet).Magnitude()) * core::kRadiansToDegrees;
  }
}

// If the ball can be smashed, adds the place right under it and marks the ball as invalid, so that no places
// beside it are added.
void ReceiveCandidates::FindSmashPosition(const Receiver& receiver, BallPositionData& ball) {
  const Vector3 strokePoint = ball.BallPosition;
  const Vector3 center{strokePoint.x, receiver.ReachCenterHeight, strokePoint.z};
  if (!CharacterUtil::IsSmash(strokePoint, center)) return;
  const GameplayAttributes& attributes = receiver.Attributes;
  const StrokeType type = StrokeUtil::GetStrokeContactStrokeType(
      attributes.LeftHanded(), receiver.Player.hasServer(), receiver.Player.isUnderarmServeAnimation(),
      ball.IsVolley, attributes.Reach(), center, strokePoint, ball.BallVelocity);
  Add(receiver, {receiver, ball, type, StrokeType::Volley}, {strokePoint.x, 0, strokePoint.z},
      CharacterUtil::GetReachVector(strokePoint, center).Magnitude());
  ball.IsValid = false;
}

void ReceiveCandidates::FindFrontAndBackhandPositions(const Receiver& receiver, const BallPositionData& ball,
                                                      const IMaxReachWrapper& maxReachWrapper) {
  constexpr float kStepRatio = 0.1f;
  const GameplayAttributes& attributes = receiver.Attributes;
  const float reach = attributes.Reach(), maxReach = CharacterUtil::MaxReach(reach);
  const float step = (maxReach - reach) * kStepRatio;
  const auto [internal, external] = ReachLimits(
      reach, maxReach, maxReachWrapper.MaxReach(attributes, receiver.HandicapTime(ball)), kStepRatio, step);

  const auto stroke = [&](StrokeType type) {
    if (ball.IsVolley) type = StrokeType::Volley;
    return Stroke(receiver, ball, type, type);
  };
  const Stroke forehand = stroke(StrokeType::Forehand), backhand = stroke(StrokeType::Backhand);
  const Vector3 strokePoint = ball.BallPosition;
  const float above = std::max(0.f, strokePoint.y - receiver.ReachCenterHeight);
  for (int32_t i = -internal; i < external; ++i) {
    const float side = reach + static_cast<float>(i) * step;
    const float distance = std::sqrt(side * side + above * above);
    const Vector3 plus{strokePoint.x + distance, 0, strokePoint.z};
    const Vector3 minus{strokePoint.x - distance, 0, strokePoint.z};
    const bool isForehand =
        CharacterUtil::IsUsingForehand(attributes.LeftHanded(), plus, strokePoint, ball.BallVelocity);
    Add(receiver, isForehand ? forehand : backhand, plus, distance);
    Add(receiver, isForehand ? backhand : forehand, minus, distance);
  }
}

ReceiveCandidates::Limits ReceiveCandidates::ReachLimits(float reach, float maxReach, float maxHandicapped,
                                                         float stepRatio, float step) {
  const int32_t most = core::RoundToInt32(1 / stepRatio);
  // A stranger's replay may name an infinite reach, for which the quotient is no number.
  const int32_t shorter = core::Clamp(core::CeilToInt32((maxReach - maxHandicapped) / step), 0, most);
  Limits limits{2 + shorter, most - shorter};
  if (reach - static_cast<float>(limits.Internal) * step < 0)
    limits.Internal = core::FloorToInt32(reach / step);
  return limits;
}

void ReceiveCandidates::Add(const Receiver& receiver, const Stroke& stroke, Vector3 position,
                            float strokeDistance) {
  if (!receiver.WalkArea.Contains(Ground(position))) return;
  const GameplayAttributes& attributes = receiver.Attributes;
  ScoreData& candidate = _scores.emplace_back();
  candidate.BallPositionData = &stroke.Ball;
  candidate.CharacterReceivePosition = position;
  candidate.TimeSurplus = receiver.Start.TimeSurplus(stroke.BallTime, position);
  candidate.ScoreVariables = stroke.Variables;
  candidate.ScoreVariables.StrokeDistance = strokeDistance;

  AdjustedScoreData& adjusted = candidate.AdjustedScore;
  adjusted = stroke.Adjustments;
  if (receiver.LastInputPosition.SqrMagnitude() != 0)
    adjusted.InputPositionAdjustment = -(std::abs(receiver.LastInputPosition.z - position.z) *
                                         attributes.BallScoreAttributes().ReceivingInputScoreConstant) *
                                       receiver.Bias.InputWeight;
  BallScoreCalculator::Score score = stroke.Score;
  score.Distance =
      BallScoreCalculator::BallDistanceScoreContribution(attributes.BallScoreCurves(), strokeDistance);
  candidate.Score = score.Total() + adjusted.BallAngleAdjustment + adjusted.InputPositionAdjustment +
                    adjusted.StrokePowerAdjustment;
}

// Called if the ball can't be reached from the walk area. Adds a place near its path, marked as too late.
void ReceiveCandidates::AddDespairReceivePosition(const Receiver& receiver) {
  const NewRudaraBallTrajectory& trajectory = receiver.Flight.Trajectory();
  const Vector3 first = trajectory.BouncePosition(1), second = trajectory.BouncePosition(2);
  const Vector3 player = receiver.Start.Position;
  Vector3 position = (first + second) / 2;
  if (!(first.z * second.z > 0)) {
    const float x =
        (first.x * second.z - first.z * second.x - player.z * (first.x - second.x)) / (second.z - first.z);
    position = {x, 0, player.z};
  }
  if (!receiver.WalkArea.Contains(Ground(position)))
    position = GeometryLineRectClampUtil::ClampPosition(receiver.WalkArea, Ground(player), Ground(position));
  _scores.push_back({.CharacterReceivePosition = position,
                     .TimeSurplus = -1,
                     .ScoreVariables = {.HandicapTime = -1, .Accuracy = 1}});
}

ReceiveCandidates::Picks ReceiveCandidates::PickBest() const {
  const ScoreData *best = &_scores.front(), *longCatch = best, *quickCatch = best;
  for (const ScoreData& candidate : _scores) {
    const float handicapTime = candidate.ScoreVariables.HandicapTime;
    if (candidate.TimeSurplus > longCatch->TimeSurplus && handicapTime >= 0) longCatch = &candidate;
    if ((candidate.Score >= best->Score && candidate.IsFullyReachable()) ||
        (!best->IsFullyReachable() && candidate.TimeSurplus >= best->TimeSurplus))
      best = &candidate;
    if (handicapTime > quickCatch->ScoreVariables.HandicapTime && candidate.TimeSurplus > 0)
      quickCatch = &candidate;
  }
  return {best, longCatch->ScoreVariables.HandicapTime >= 0 ? longCatch : nullptr,
          quickCatch->TimeSurplus >= 0 ? quickCatch : nullptr};
}

}  // namespace match
