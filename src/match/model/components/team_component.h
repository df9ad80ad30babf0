/*
 * Holds a team, None until it is set, and derives the opposing one.
 */
#pragma once

#include "match/model/team.h"

namespace match {

struct TeamComponent {
  match::Team Team = match::Team::None;

  match::Team GetOpponentTeam() const { return GetOpposingTeam(Team); }
};

}  // namespace match
