#pragma once

#include "engine/core/rect.h"

namespace match {
class GameEntity;
}

// Where a player runs who can't reach the ball: as far towards `position` as he gets in time, so that he is
// seen to try.
namespace match::UnreachableBall {

using core::Vector3;

// The ball is behind the player before he can swing.
bool IsFlyBy(const GameEntity& player, const GameEntity& ball);

Vector3 GetReception(const GameEntity& player, const GameEntity& ball, Vector3 position);
// Towards `letPosition` until the ball touches the net, after `timeTillLetReaction` seconds.
Vector3 GetLetReception(const GameEntity& player, const GameEntity& ball, Vector3 position,
                        Vector3 letPosition, float timeTillLetReaction);
Vector3 GetNotCrossNetReception(const GameEntity& player, const GameEntity& ball, Vector3 position,
                                const core::Rect& walkArea);

}  // namespace match::UnreachableBall
