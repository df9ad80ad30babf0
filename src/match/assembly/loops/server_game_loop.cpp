/*
 * Decides for each fixed step whether the full systems or the quiet ones run, and catches what
 * either kind of pass throws. A failure in a fixed or update pass stops the loop first and is
 * reported afterwards.
 */
#include "match/assembly/loops/server_game_loop.h"

#include "engine/core/log.h"
#include "match/model/contexts.h"

namespace match {

ServerGameLoop::ServerGameLoop(std::shared_ptr<RudaraContexts> contexts,
                               std::shared_ptr<ecs::Feature> fixedSystems,
                               std::shared_ptr<ecs::Feature> updateSystems,
                               std::shared_ptr<const logging::Enricher> enricher,
                               std::shared_ptr<ecs::Feature> quietSystems)
    : AbstractGameLoop(std::move(contexts), std::move(fixedSystems), std::move(updateSystems),
                       std::move(enricher)),
      _quietSystems(std::move(quietSystems)) {}

// If a full step leaves StepsLeft at 3 and nothing changes, the next two steps count down to 2 and
// 1 and are quiet; the third reaches 0 and is full.
bool ServerGameLoop::IsQuiet() {
  if (!_quietSystems) return false;
  int32_t& stepsLeft = Contexts().time.StepsLeft;
  // Stored in quiet and full steps alike. Changes made by a full step therefore show up in the
  // next comparison and make that step full too.
  const uint64_t before = std::exchange(_changes, Contexts().Changes());
  if (--stepsLeft > 0 && _changes == before) return true;
  // Reset before the full pass, so that its systems can ask anew for an earlier step.
  stepsLeft = std::numeric_limits<int32_t>::max();
  return false;
}

void ServerGameLoop::RunFixedPass() try {
  if (IsQuiet())
    _quietSystems->Execute();
  else
    AbstractGameLoop::RunFixedPass();
} catch (const std::exception& exception) {
  StopAndReport(exception);
}

void ServerGameLoop::RunUpdatePass() try {
  AbstractGameLoop::RunUpdatePass();
} catch (const std::exception& exception) {
  StopAndReport(exception);
}

void ServerGameLoop::StopAndReport(const std::exception& exception) {
  const auto tell = OnFailure;  // a copy, because the callback may destroy this loop
  const auto enricher = _enricher;
  Stop();
  // Rethrows the exception in flight, so this method may only be called from a catch block.
  if (!tell) throw;
  std::optional<logging::Scope> scope;
  if (enricher) scope.emplace(*enricher);
  tell(exception);
}

}  // namespace match
