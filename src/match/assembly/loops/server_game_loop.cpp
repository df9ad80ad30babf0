#include "match/assembly/loops/server_game_loop.h"

#include "engine/core/log.h"

namespace match {

void ServerGameLoop::RunFixedPass() try {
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
  const auto tell = OnFailure;  // it may let go of this loop
  const auto enricher = _enricher;
  Stop();
  if (!tell) throw;
  std::optional<logging::Scope> scope;
  if (enricher) scope.emplace(*enricher);
  tell(exception);
}

}  // namespace match
