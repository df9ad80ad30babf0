#pragma once

#include "engine/core/vector.h"

namespace core {
struct Rect;
}

namespace match {

class Contexts;
class InputEntity;
class MatchRandom;

// What the bot's systems share: inputs like those of a remote player, but approved at once.

int32_t GlobalTick(Contexts& contexts);

// For the caller to fill with one input.
InputEntity& CreateApprovedInput(Contexts& contexts);

core::Vector3 DrawPointIn(const core::Rect& rect, MatchRandom& random);  // on the ground

}  // namespace match
