#pragma once

#include "engine/core/ref.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/team.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class IGameplayMatchServer;
class TimeoutEntity;
struct IndividualMatchStats;
struct MatchEnd;

// A match that exceeds both limits is given up without a result. The server's settings provide the limits.
struct StuckMatchLimits {
  float StuckTimeThreshold = 15;       // seconds from the last action to a forfeit
  int32_t TimeoutHealthThreshold = 5;  // consecutive steps without a running timer
};

// Returns a team's points in the result of a match that has ended. Nobody has more than the points to win,
// although a match goes on after a deuce. A forfeit gives the other team the match, whatever the score.
int32_t FinalScore(const GameStateEntity& state, Team team);

// Reports a match to its server when it has ended, or cancels it when it got stuck.
class MatchEndServerSystem : public ecs::IExecuteSystem {
 public:
  // Two players who don't return a single ball would play on for ever: the serve alternates, and whoever
  // receives wins. After so many points the match is given up.
  static constexpr size_t kMaxPointsWithoutReturn = 30;

  MatchEndServerSystem(Contexts& contexts, core::Ref<IGameplayMatchServer> server,
                       StuckMatchLimits limits = {});
  void Execute() override;

 private:
  void Report(GameStateEntity& state);
  void Cancel(GameStateEntity& state);
  bool IsStuck() const;
  MatchEnd Summarise(const GameStateEntity& state) const;
  IndividualMatchStats GetMatchStats(const GameEntity& player) const;

  Contexts& _contexts;
  const core::Ref<IGameplayMatchServer> _server;
  const StuckMatchLimits _limits;
  const ecs::Group<GameStateEntity> _running;
  const ecs::Group<GameStateEntity> _ended;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _startTimes;
  const ecs::Group<TimeoutEntity> _health;
};

}  // namespace match
