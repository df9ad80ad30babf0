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
// The deciding flights that landed in: their owner wins the point.
ecs::Group<TimeoutEntity> WinningFlights(TimeoutContext& timeout);

// Gives the team a point. It doesn't change the score if a player of the team can't score (guided matches).
void GivePoint(GameContext& game, GameStateEntity& state, Team team, bool isFootballGoal = false);

}  // namespace match
