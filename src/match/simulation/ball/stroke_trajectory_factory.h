#pragma once

#include "engine/core/vector.h"

namespace match {
class GameEntity;
}

// Spin acts on a ball's bounces alone: it bends the factors on the velocity at each bounce.
namespace match::StrokeTrajectoryFactory {

using core::Vector3;

Vector3 ApplySpinRestitution(Vector3 restitution, float bounceHeightFactor, float bounceSpeedFactor);

// The restitution of the player's coming stroke. Apply only looks; Consume, once for each stroke, also turns
// the pending spin into that of the current stroke.
Vector3 ApplyPendingModifiers(const GameEntity& playerEntity, Vector3 restitution);
Vector3 ConsumePendingForStroke(GameEntity& playerEntity, Vector3 restitution);

}  // namespace match::StrokeTrajectoryFactory
