#pragma once

#include "engine/core/vector.h"

namespace match {
class GameEntity;
}

// Spin affects only a ball's bounces: it changes the factors on the velocity at each bounce.
namespace match::StrokeTrajectoryFactory {

using core::Vector3;

Vector3 ApplySpinRestitution(Vector3 restitution, float bounceHeightFactor, float bounceSpeedFactor);

// Both return the restitution of the player's next stroke. ApplyPendingModifiers changes nothing.
// ConsumePendingForStroke, called once per stroke, also makes the pending spin that of the current stroke.
Vector3 ApplyPendingModifiers(const GameEntity& playerEntity, Vector3 restitution);
Vector3 ConsumePendingForStroke(GameEntity& playerEntity, Vector3 restitution);

}  // namespace match::StrokeTrajectoryFactory
