#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/rect.h"

namespace match {

class Contexts;
class GameEntity;

ENUM(StrokeHint, int32_t, None, SwipeRight, SwipeLeft, SwipeShorter, SwipeFarther, SwipeUpwards)

}  // namespace match

// Tells players in practice what to do differently after a ball that goes out.
namespace match::StrokeHintUtil {

StrokeHint GetHint(const GameEntity& ballEntity, const core::Rect& inbounds);
StrokeHint GetHint(core::Vector3 landingPoint, core::Vector3 targetPoint);
std::string_view GetHintMessage(StrokeHint hint);  // the text's key

// True in exactly one step of a flight: when the player can see where the ball goes.
bool IsDue(const Contexts& contexts, const GameEntity& ball);

}  // namespace match::StrokeHintUtil
