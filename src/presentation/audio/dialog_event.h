#pragma once

#include "engine/core/enumeration.h"

// What the audience knows about the match when something happens. The dialogues in content/audio/match.json
// use the same names.
namespace presentation::DialogEvent {

ENUM(GameState, int32_t, Playing, StartRally, Point, Fault, Let, OfficialReview, Intermission, EndMatch)
ENUM(NetState, int32_t, None, Net, NetStripe)
ENUM(ScoreboardState, int32_t, None, Deuce, MoreThan10, MatchPoint)
ENUM(ServiceState, int32_t, None, FirstServe, SecondServe)
ENUM(TrajectoryState, int32_t, None, CloseToLine, FarAway)
ENUM(WinState, int32_t, None, Home, Visitor)
ENUM(StrokerState, int32_t, None, Home, Visitor)
ENUM(RallyState, int32_t, None, OneStroke, TwoStrokes, RallyState1, RallyState2)
ENUM(ArenaState, int32_t, None, Small, Medium, Large)
ENUM(DeuceState, int32_t, None, First, Third)

}  // namespace presentation::DialogEvent
