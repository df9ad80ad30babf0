#pragma once

#include "engine/core/rect.h"

// Line calls. The ball leaves an elliptic mark, long in its direction of travel; a ball whose centre lands
// outside is still in when its mark reaches the line. On the court's plane: x across, y along it, the net at
// y = 0.

namespace match::official_review {

struct BallEllipse {
  core::Vector2 Alignment;  // direction of travel at the bounce
  core::Vector2 Position;   // the mark's centre
  float P = 0.08f;          // half its width, across the direction of travel
  float Q = 0.12f;          // half its length

  static BallEllipse FromBounce(core::Vector3 position, core::Vector3 velocity);
};

// Whether the ball is in. The rectangle must be entirely on one side of the net.
bool BallLandedInsideRect(const BallEllipse& ball, const core::Rect& inbounds);

// Whether a mark outside the rectangle lies within epsilon of the nearest line, at a corner of both lines.
bool CloseToLine(const BallEllipse& ball, const core::Rect& inbounds, float epsilon);

// From the mark to the nearest line; infinite inside the rectangle.
float BallDistanceToInbounds(const BallEllipse& ball, const core::Rect& inbounds);

// The smallest distance to the side lines and the half's baseline.
float BallDistanceToNearestOuterLine(const BallEllipse& ball, const core::Rect& inbounds,
                                     bool halfIsPositive);

}  // namespace match::official_review
