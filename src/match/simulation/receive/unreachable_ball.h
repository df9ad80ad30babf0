#pragma once

#include "engine/core/rect.h"

namespace match {
class GameEntity;
}

// Decides where to send a player who can't reach the ball: as far towards `position` as time allows, so that
// they are seen to try.
namespace match::UnreachableBall {

using core::Vector3;

// Whether the ball passes the player before they can swing.
bool IsFlyBy(const GameEntity& player, const GameEntity& ball);

Vector3 GetChasePosition(const GameEntity& player, const GameEntity& ball, Vector3 position);
// First towards `letPosition`, until the ball touches the net after `timeTillLetReaction` seconds, then
// towards `position`.
Vector3 GetLetReception(const GameEntity& player, const GameEntity& ball, Vector3 position,
                        Vector3 letPosition, float timeTillLetReaction);
Vector3 GetNotCrossNetReception(const GameEntity& player, const GameEntity& ball, Vector3 position,
                                const core::Rect& walkArea);

}  // namespace match::UnreachableBall
