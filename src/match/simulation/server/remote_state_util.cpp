/*
 * Flattens the game state entity into one plain component. Optional parts of the entity become a
 * flag plus values, so a reader has to look at the flag before using the values. The entity is
 * only read, and the result is returned by value.
 */
#include "match/simulation/server/remote_state_util.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/retry_serve_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/game_state_entity.h"
#include "match/model/team.h"

namespace match::RemoteStateUtil {

// The entity must have a clock, a rally counter and a score, since these are read without a check.
GameStateRemoteStateComponent CreateGameStateRemoteState(const GameStateEntity& entity) {
  GameStateRemoteStateComponent state;
  state.SimulationTick = entity.clock().Tick;
  // Without a serve, the flag and its values keep the component's defaults. The point, the end of
  // the game and the timer work the same way.
  if (entity.hasServe()) {
    state.Serve = true;
    state.ServeServerId = entity.serve().ServerId;
    state.ServeDuration = entity.serve().TicksDuration;
  }
  if (entity.hasPoint()) {
    state.Point = true;
    state.ScoringTeam = entity.point().ScoringTeam;
    state.IsFootballGoal = entity.point().IsFootballGoal;
  }
  state.Fault = entity.isFault();
  // A let also shows while a serve is being retried because of one, even if the entity itself is
  // no longer marked as a let.
  state.Let = entity.isLet() || (entity.hasRetryServe() && entity.retryServe().IsLet);
  state.OfficialReview = entity.isOfficialReview();
  state.NoReview = entity.isNoReview();
  state.Intermission = entity.isIntermission();
  state.Cleared = entity.isCleared();
  if (entity.hasEndGame()) {
    state.GameEnded = true;
    state.WinnerTeam = entity.endGame().Winner;
    state.ForfeitIds = entity.endGame().Forfeiters;
  }
  state.Rally = entity.rallyCounter().Rally;
  state.OfficialRally = entity.rallyCounter().OfficialRally;
  state.RetryServe = entity.hasRetryServe();
  // Here -1 means that no serve is being retried, which keeps it apart from a retry with a count
  // of 0. ServerId uses -1 likewise when no rally is starting.
  state.ServingTimesTried = entity.hasRetryServe() ? entity.retryServe().TimesTried : -1;
  state.StartRally = entity.hasStartRally();
  state.ServerId = entity.hasStartRally() ? entity.startRally().ServerId : -1;
  state.ScoreTeamA = entity.score().ScoreTeamA;
  state.ScoreTeamB = entity.score().ScoreTeamB;
  if (entity.hasFixedTimer()) {
    state.FixedTimer = true;
    state.TimerTicks = entity.fixedTimer().Ticks;
  }
  return state;
}

}  // namespace match::RemoteStateUtil
