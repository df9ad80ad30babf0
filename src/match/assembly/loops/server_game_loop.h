#pragma once

#include "match/assembly/loops/abstract_game_loop.h"

namespace match {

// The server's loop: a failure stops its match, and only that one.
//
// In most steps, only clocks and timers advance. A step is quiet if the last full step changed nothing,
// nothing has been changed from outside since, and no system is due (see MatchTime::RequireStepIn). In quiet
// steps, only `quietSystems` run, because the others would change nothing. If `quietSystems` is null, every
// step is full.
class ServerGameLoop : public AbstractGameLoop {
 public:
  ServerGameLoop(std::shared_ptr<RudaraContexts> contexts, std::shared_ptr<ecs::Feature> fixedSystems,
                 std::shared_ptr<ecs::Feature> updateSystems,
                 std::shared_ptr<const logging::Enricher> enricher,
                 std::shared_ptr<ecs::Feature> quietSystems = nullptr);

  // Called after a failure, once the loop has stopped and while the match still holds everything. Without a
  // handler, the exception goes on to the engine, which logs it.
  std::function<void(const std::exception&)> OnFailure;

 protected:
  void RunFixedPass() override;
  void RunUpdatePass() override;

 private:
  bool IsQuiet();
  void StopAndReport(const std::exception& exception);

  const std::shared_ptr<ecs::Feature> _quietSystems;
  uint64_t _changes = 0;  // Contexts::Changes() when the last step began
};

}  // namespace match
