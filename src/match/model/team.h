/*
 * Declares the teams and a lookup of the opponent, which gives B for None.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(Team, int32_t, None, A, B)

constexpr Team GetOpposingTeam(Team team) { return team == Team::B ? Team::A : Team::B; }

}  // namespace match
