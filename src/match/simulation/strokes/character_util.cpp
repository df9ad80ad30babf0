/*
 * Sorts strokes by where the ball is relative to the character's reach centre, and adjusts running
 * speed to the direction of movement. The distance tests share GetReachVector and divide its
 * length into adjoining ranges that exclude their lower limit and include their upper one, so a
 * distance belongs to exactly one class. The forehand tests look only at the sign of a horizontal
 * cross product.
 */
#include "match/simulation/strokes/character_util.h"

#include "match/simulation/config/gameplay_attributes.h"

namespace match::CharacterUtil {

namespace {

float Distance(Vector3 strokePoint, Vector3 reachCenter) {
  return GetReachVector(strokePoint, reachCenter).Magnitude();
}

// A ball straight ahead is a backhand for left-handed and right-handed players alike.
bool IsForehandSide(bool leftHanded, float side) { return leftHanded ? side < 0 : side > 0; }

}  // namespace

float CharacterReachCenterHeight(const GameplayAttributes& attributes) { return attributes.Height() * 0.75f; }

Vector3 CharacterReachCenter(const GameplayAttributes& attributes, Vector3 characterPos) {
  return {characterPos.x, CharacterReachCenterHeight(attributes), characterPos.z};
}

Vector3 GetReachVector(Vector3 strokePoint, Vector3 reachCenter) {
  Vector3 reach = strokePoint - reachCenter;
  // The depth below the centre doesn't count as distance: an offset of (3, -4, 0) has length 3
  // instead of 5. A vector no longer than kShortestDirection stays as it is.
  if (reach.y < 0 && reach.Magnitude() > core::kShortestDirection) reach.y = 0;
  return reach;
}

bool IsSmash(Vector3 strokePoint, Vector3 reachCenter) {
  // The normalized y is the sine of the angle above the horizontal, so 0.5 demands more than 30
  // degrees. A ball below the centre never qualifies.
  return GetReachVector(strokePoint, reachCenter).Normalized().y > SmashDotThreshold;
}

bool IsBodyStroke(Vector3 strokePoint, Vector3 reachCenter, float reach) {
  return Distance(strokePoint, reachCenter) <= BodyUpperLimitRatio * reach;
}

bool IsStrokeCloseDistance(Vector3 strokePoint, Vector3 reachCenter, float reach) {
  const float distance = Distance(strokePoint, reachCenter);
  return distance > BodyUpperLimitRatio * reach && distance <= CloseUpperLimitRatio * reach;
}

bool IsStrokeOptimalDistance(Vector3 strokePoint, Vector3 reachCenter, float reach) {
  const float distance = Distance(strokePoint, reachCenter);
  // With a reach of 2, this class covers distances above 1.454 and up to 2.272.
  return distance > CloseUpperLimitRatio * reach && distance <= OptimalUpperLimitRatio * reach;
}

bool IsStrokeFarDistance(Vector3 strokePoint, Vector3 reachCenter, float reach) {
  const float distance = Distance(strokePoint, reachCenter);
  return distance > OptimalUpperLimitRatio * reach && distance <= FarUpperLimitRatio * reach;
}

bool IsStrokeSuperFarDistance(Vector3 strokePoint, Vector3 reachCenter, float reach) {
  return Distance(strokePoint, reachCenter) > FarUpperLimitRatio * reach;
}

bool IsUsingForehand(bool leftHanded, Vector3 character, Vector3 ball, Vector3 incoming) {
  // For a ball that flies towards negative z and is 1 further along x than the character, this is
  // 0 - 1 * -1 = 1: a forehand for right-handed players and a backhand for left-handed ones.
  return IsForehandSide(leftHanded,
                        (ball.z - character.z) * incoming.x - (ball.x - character.x) * incoming.z);
}

bool IsSmashForehand(bool leftHanded, Vector3 character, Vector3 incoming) {
  // Gives the same value as IsUsingForehand would for a ball at the character's own x and at z =
  // 0.
  return IsForehandSide(leftHanded, -incoming.x * character.z);
}

float GetCharacterSpeedByMovementDirection(const GameplayAttributes& attributes, Vector3 lookDirection,
                                           float speed, HalfCourtSide side) {
  // The net is towards positive z for the negative side and towards negative z for the other.
  const bool forward = side == HalfCourtSide::Negative ? lookDirection.z > 0 : lookDirection.z < 0;
  const float multiplier =
      forward ? attributes.ForwardSpeedMultiplier() : attributes.BackwardSpeedMultiplier();
  const float across = lookDirection.Normalized().x * speed;
  // Rounding can make the difference slightly negative when the character runs sideways, and the
  // root would then be NaN. With speed 5, direction (0.6, 0, 0.8) and multiplier 0.5, across is 3,
  // along is 4 * 0.5 = 2, and the result is about 3.61.
  const float along = std::sqrt(std::max(0.f, speed * speed - across * across)) * multiplier;
  return std::sqrt(across * across + along * along);
}

}  // namespace match::CharacterUtil
