#pragma once

#include "match/ecs/group.h"
#include "match/model/team.h"

namespace match {

class GameContext;
class GameStateEntity;
class TimeoutContext;
class TimeoutEntity;

// The flights that end in this step with nobody left to strike the ball: they decide the point.
ecs::Group<TimeoutEntity> DecidingFlights(TimeoutContext& timeout);
// Those of them that landed in: their owner wins the point.
ecs::Group<TimeoutEntity> WinningFlights(TimeoutContext& timeout);

// Decides the point. It won't count where the team has a player who can't score, as in guided matches.
void GivePoint(GameContext& game, GameStateEntity& state, Team team, bool isFootballGoal = false);

}  // namespace match
