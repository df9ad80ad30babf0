#pragma once

namespace match {

class GameEntity;
struct StrokeContactComponent;

inline constexpr float kServeThrowTime = 0.8f;  // seconds from the serving player's hand to the racket

// Plans where and when the serving player's racket meets the tossed ball. Player and ball use the same plan.
StrokeContactComponent PlanServeContact(const GameEntity& server, int32_t throwTick, float fixedStep);

}  // namespace match
