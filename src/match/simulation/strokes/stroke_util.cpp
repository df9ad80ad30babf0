/*
 * Turns the geometry of a contact into StrokeType flags, and those flags or a speed into ratings.
 * A contact is tested as a serve, then as a smash, and only then as an ordinary stroke with
 * height, distance and side. Strength is added separately, once a speed is known. The court
 * functions at the end work on the ground plane, with the net at z = 0 and z held in the y of a
 * Vector2.
 */
#include "match/simulation/strokes/stroke_util.h"

#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/strokes/character_util.h"

namespace match::StrokeUtil {

using enum StrokeType;

StrokeType GetStrokeContactStrokeType(bool leftHanded, bool serving, bool underarmServe, bool volley,
                                      float reach, Vector3 reachCenter, Vector3 strokePoint,
                                      Vector3 ballIncomingDirection) {
  if (serving) return underarmServe ? Service | Body | UnderarmServe : Service | Body;

  const StrokeType kind = volley ? Volley : None;
  if (CharacterUtil::IsSmash(strokePoint, reachCenter)) {
    // A step-back smash is a Forehand for left-handers and right-handers alike, so it returns
    // before the side test.
    if (CharacterUtil::HasStepBackSmashHeight(strokePoint.y, reach, reachCenter.y))
      return kind | Smash | Stepback | Forehand;
    const Vector3 character{reachCenter.x, 0, reachCenter.z};
    const bool forehand = CharacterUtil::IsSmashForehand(leftHanded, character, ballIncomingDirection);
    return kind | Smash | (forehand ? Forehand : Backhand);
  }

  StrokeType type = kind | GetStrokeHeight(strokePoint, reachCenter.y);
  // A body stroke gets no distance flag and counts as Backhand, so it is rated by the backhand
  // attributes unless it is a volley.
  if (CharacterUtil::IsBodyStroke(strokePoint, reachCenter, reach))
    type |= Body | Backhand;
  else
    type |= GetStrokeDistance(strokePoint, reachCenter, reach) |
            (CharacterUtil::IsUsingForehand(leftHanded, reachCenter, strokePoint, ballIncomingDirection)
                 ? Forehand
                 : Backhand);
  return volley ? type : type | Ground;
}

// Tests from near to far, and the first match wins. A ball that fits no range also gives None.
StrokeType GetStrokeDistance(Vector3 strokePoint, Vector3 reachCenter, float reach) {
  if (CharacterUtil::IsStrokeCloseDistance(strokePoint, reachCenter, reach)) return Close;
  if (CharacterUtil::IsStrokeOptimalDistance(strokePoint, reachCenter, reach)) return Optimal;
  if (CharacterUtil::IsStrokeFarDistance(strokePoint, reachCenter, reach)) return Far;
  if (CharacterUtil::IsStrokeSuperFarDistance(strokePoint, reachCenter, reach)) return SuperFar;
  return None;
}

StrokeType GetStrokeHeight(Vector3 strokePoint, float reachCenterHeight) {
  return CharacterUtil::IsLowBall(strokePoint, reachCenterHeight) ? Low : None;
}

StrokeType AddDefaultStrokeTypeStrenght(StrokeType current) { return EraseStrokeStrength(current) | Medium; }

// The speed is already a fraction of the maximum, hence the limit of 1. The old strength is erased
// first, because combining flags alone would leave two strengths set.
StrokeType AddStrokeTypeStrenght(StrokeType current, float normalizedShotSpeed) {
  return EraseStrokeStrength(current) | GetStrokeStrength(normalizedShotSpeed, 1);
}

StrokeType GetStrokeStrength(float speed, float maxShotSpeed) {
  // Each limit belongs to the weaker class: with a maximum of 1, 0.5 is Medium, 0.8 Strong and
  // 0.95 SuperStrong. NaN fails every comparison and ends as None.
  if (speed <= 0.3f * maxShotSpeed) return Weak;
  if (speed <= 0.7f * maxShotSpeed) return Medium;
  if (speed <= 0.9f * maxShotSpeed) return Strong;
  return speed > 0.9f * maxShotSpeed ? SuperStrong : None;
}

float GetAccuracy(StrokeType strokeType, const GameplayAttributes& attributes) {
  if (IsVolley(strokeType)) return attributes.VolleyAttributes().Accuracy;
  if (IsForehand(strokeType)) return attributes.ForehandAttributes().Accuracy;
  return attributes.BackhandAttributes().Accuracy;
}

float GetRallyPower(StrokeType strokeType, const GameplayAttributes& attributes) {
  if (IsService(strokeType)) return attributes.ServeAttributes().Power;
  // Tested before the sides, because a volley also carries Forehand or Backhand.
  if (IsVolley(strokeType)) return attributes.VolleyAttributes().Power;
  if (IsForehand(strokeType)) return attributes.ForehandAttributes().Power;
  if (IsBackhand(strokeType)) return attributes.BackhandAttributes().Power;
  return 1;
}

float GetMaxPower(const GameplayAttributes& attributes) {
  return std::max({attributes.ServeAttributes().Power, attributes.VolleyAttributes().Power,
                   attributes.ForehandAttributes().Power, attributes.BackhandAttributes().Power});
}

BallScoreCalculator::Score GetRallyScore(const ScoreVariables& scoreVariables,
                                         const ScoreByBallHeightWeightComponent& ballHeightWeight,
                                         const ScoreHandicapParametersComponent& handicapParameters,
                                         const GameplayAttributes& receiverAttributes) {
  return BallScoreCalculator::ShotScore(receiverAttributes.BallScoreCurves(), scoreVariables,
                                        ballHeightWeight, handicapParameters);
}

bool IsForward(Vector3 receivePosition, Vector3 ballPosition) {
  const Vector2 toBall{ballPosition.x - receivePosition.x, ballPosition.z - receivePosition.z};
  // The player faces the net, so the reference direction flips with his half. From z = -10, a ball
  // 3 aside and 5 ahead is at about 31 degrees and counts; 5 aside and 1 ahead is at about 79 and
  // does not.
  return core::Angle(toBall, {0, receivePosition.z > 0 ? -1.f : 1.f}) < 75;
}

Vector3 NetTestPosition(Vector2 a, Vector2 b, float netHeight, float ballRadius) {
  // Solves the line for z = 0: (3, -10) and (0, 5) give x = 15 / 15 = 1. The points must differ in
  // z, or this divides by zero.
  return {(a.x * b.y - a.y * b.x) / (b.y - a.y), netHeight + ballRadius, 0};
}

Vector3 BaselineTestPosition(Vector2 a, Vector2 b, float yMax, float minX, float maxX) {
  const float x = a.x + (b.x - a.x) * ((yMax - a.y) / (b.y - a.y));
  const float sideX = std::min(std::max(x, minX), maxX);
  // The line is outside the sidelines when it reaches the baseline, so find where it crossed the
  // nearer one. With yMax 12 and sidelines at -4 and 4, (0, -10) to (4, 10) reaches x = 4.4, so
  // the result is (4, 0, 10).
  if (sideX != x) {
    const float z = a.y + (b.y - a.y) * ((sideX - a.x) / (b.x - a.x));
    if (std::abs(z) <= std::abs(yMax) && z * yMax >= 0) return {sideX, 0, z};
  }
  // Also reached when the sideline is crossed in the other half; x then lies outside minX to maxX.
  return {x, 0, yMax};
}

}  // namespace match::StrokeUtil
