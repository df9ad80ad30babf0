#pragma once

#include "engine/core/ref.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/rules/match_end.h"

namespace match {

class Contexts;
class GameStateEntity;
class IGameplayMatchServer;
struct ReplayDivergenceStats;

// The end of a recorded match that is run again. The record has the last word on the result.
class ReplayMatchEndServerSystem : public ecs::IExecuteSystem {
 public:
  // Without `stats` nobody counts the corrections.
  ReplayMatchEndServerSystem(Contexts& contexts, core::Ref<IGameplayMatchServer> server,
                             ReplayOutcome outcome, std::shared_ptr<ReplayDivergenceStats> stats);
  void Execute() override;

 private:
  void ForceRecordedOutcome(GameStateEntity& state) const;

  const core::Ref<IGameplayMatchServer> _server;
  const ReplayOutcome _outcome;
  const std::shared_ptr<ReplayDivergenceStats> _stats;
  const ecs::Group<GameStateEntity> _ended;
};

}  // namespace match
