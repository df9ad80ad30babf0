#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/rect.h"

namespace match {

class Contexts;
class GameEntity;

ENUM(StrokeHint, int32_t, None, SwipeRight, SwipeLeft, SwipeShorter, SwipeFarther, SwipeUpwards)

}  // namespace match

// What a player in practice should do differently when a ball went out.
namespace match::StrokeHintUtil {

StrokeHint GetHint(const GameEntity& ballEntity, const core::Rect& inbounds);
StrokeHint GetHint(core::Vector3 landingPoint, core::Vector3 targetPoint);
std::string_view GetHintMessage(StrokeHint hint);  // the text's key

// In the one step in which a struck ball is so far on its way that the player sees where it goes.
bool IsDue(const Contexts& contexts, const GameEntity& ball);

}  // namespace match::StrokeHintUtil
