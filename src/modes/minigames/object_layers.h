#pragma once

namespace modes {

// Layers of what balls can hit in minigames.
inline constexpr int kObjectColliderLayer = 9;  // breaks, blows up, or is a goal
inline constexpr int kFreeKickObstacleLayer = 10, kFreeKickTargetLayer = 11, kFreeKickFakeBallLayer = 12,
                     kFreeKickNetLayer = 13;

}  // namespace modes
