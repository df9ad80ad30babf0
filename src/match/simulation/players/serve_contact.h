#pragma once

namespace match {

class GameEntity;
struct StrokeContactComponent;

inline constexpr float kServeThrowTime = 0.8f;  // seconds from the server's hand to the racket

// Where and when the server's racket meets the ball that he throws at a tick; the same for him and the ball.
StrokeContactComponent PlanServeContact(const GameEntity& server, int32_t throwTick, float fixedStep);

}  // namespace match
