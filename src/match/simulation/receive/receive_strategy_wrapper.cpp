/*
 * Builds the private world used for looking ahead, giving it contexts of its own but the match's
 * time, configuration and entity copier.
 */
#include "match/simulation/receive/receive_strategy_wrapper.h"

namespace match {

std::shared_ptr<ReceiveStrategyWrapper> ReceiveStrategyWrapper::Create(const SystemRegistry& registry,
                                                                       const MatchBuild& match,
                                                                       SystemId simulation) {
  auto wrapper = std::make_shared<ReceiveStrategyWrapper>();
  wrapper->Contexts = std::make_shared<RudaraContexts>(1.f);
  // Has to precede MakeFeature, because systems may read the time while they are constructed, as
  // ReceivePositionSystem does with the fixed step.
  wrapper->Contexts->time = match.Contexts.time;
  MatchBuild build{.Contexts = *wrapper->Contexts,
                   .Config = match.Config,
                   .RemoteConfig = match.RemoteConfig,
                   .ReceiveStrategy = match.ReceiveStrategy ? match.ReceiveStrategy : wrapper,
                   .EntityCopy = match.EntityCopy,
                   .ForfeitAllowed = match.ForfeitAllowed};
  // The build refers to the new contexts and not the match's, so these systems act on the private
  // world.
  wrapper->Systems = registry.MakeFeature(simulation, build);
  return wrapper;
}

}  // namespace match
