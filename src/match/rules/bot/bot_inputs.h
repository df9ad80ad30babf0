#pragma once

#include "engine/core/vector.h"
#include "match/rules/approved_input.h"

namespace core {
struct Rect;
}

namespace match {

class MatchRandom;

core::Vector3 DrawPointIn(const core::Rect& rect, MatchRandom& random);  // on the ground

}  // namespace match
