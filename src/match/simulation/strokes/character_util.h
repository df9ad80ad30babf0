#pragma once

#include "engine/core/vector.h"
#include "match/simulation/config/court_sides.h"

namespace match {
class GameplayAttributes;
}

// How far a character reaches, and on which side of the body they meet a ball. Distances are measured from
// the reach centre, at three quarters of the character's height.
namespace match::CharacterUtil {

using core::Vector3;

// Limits of the distance classes, as shares of the character's reach.
inline constexpr float BodyUpperLimitRatio = 0.3635f, CloseUpperLimitRatio = 0.727f,
                       OptimalUpperLimitRatio = 1.136f, FarUpperLimitRatio = 1.273f;
inline constexpr float SmashDotThreshold = 0.5f;
inline constexpr float SmashStepBackRatio = 1.4f;
inline constexpr float MaxReachRatio = 1.6f;
inline constexpr float ReferenceRunningSpeed = 4.75f;  // m/s at which running animations play normally

float CharacterReachCenterHeight(const GameplayAttributes& attributes);
Vector3 CharacterReachCenter(const GameplayAttributes& attributes, Vector3 characterPos);
constexpr float MaxReach(float reach) { return reach * MaxReachRatio; }

constexpr float ReferenceRunningSpeedWithSlowdownFactor(float timeScaleFactor) {
  return ReferenceRunningSpeed / timeScaleFactor;
}
// Returns how fast the character's animations play; 1 is normal.
constexpr float GetCharacterSpeedMultiplier(float currentMovementSpeed, float timeScaleFactor) {
  return std::max(0.8f, currentMovementSpeed / ReferenceRunningSpeedWithSlowdownFactor(timeScaleFactor));
}

// Returns the vector from the reach centre to the ball. It is horizontal if the ball is lower.
Vector3 GetReachVector(Vector3 strokePoint, Vector3 reachCenter);

bool IsSmash(Vector3 strokePoint, Vector3 reachCenter);
constexpr bool HasStepBackSmashHeight(float ballHeight, float reach, float reachCenterHeight) {
  return ballHeight - reachCenterHeight >= SmashStepBackRatio * reach;
}
constexpr bool IsLowBall(Vector3 strokePoint, float reachCenterHeight) {
  return strokePoint.y < reachCenterHeight * 0.26666668f;
}

bool IsBodyStroke(Vector3 strokePoint, Vector3 reachCenter, float reach);
bool IsStrokeCloseDistance(Vector3 strokePoint, Vector3 reachCenter, float reach);
bool IsStrokeOptimalDistance(Vector3 strokePoint, Vector3 reachCenter, float reach);
bool IsStrokeFarDistance(Vector3 strokePoint, Vector3 reachCenter, float reach);
bool IsStrokeSuperFarDistance(Vector3 strokePoint, Vector3 reachCenter, float reach);

bool IsUsingForehand(bool leftHanded, Vector3 characterPosition, Vector3 ballPosition,
                     Vector3 ballIncomingDirection);
bool IsSmashForehand(bool leftHanded, Vector3 characterPosition, Vector3 ballIncomingDirection);

// Applies the character's factor for running towards the net or away from it. Sideways speed stays the same.
float GetCharacterSpeedByMovementDirection(const GameplayAttributes& characterAttributes,
                                           Vector3 playerLookDirection, float playerSpeed,
                                           HalfCourtSide playerCourtSide);

}  // namespace match::CharacterUtil
