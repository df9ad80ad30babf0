#pragma once

#include "match/assembly/loops/abstract_game_loop.h"

namespace match {

// The server's loop: a failure stops its match, and only that one.
//
// In most steps nothing happens but that clocks and timers count. A step is quiet if the last whole one changed
// nothing, nothing was changed from outside since, and nobody is due: it would change nothing either, and only
// `quietSystems` run. Without them, every step is whole.
class ServerGameLoop : public AbstractGameLoop {
 public:
  ServerGameLoop(std::shared_ptr<RudaraContexts> contexts, std::shared_ptr<ecs::Feature> fixedSystems,
                 std::shared_ptr<ecs::Feature> updateSystems,
                 std::shared_ptr<const logging::Enricher> enricher,
                 std::shared_ptr<ecs::Feature> quietSystems = nullptr);

  // Told of the failure once the loop has stopped; the match still holds everything. Without a handler the
  // failure goes on to the engine, which logs it.
  std::function<void(const std::exception&)> OnFailure;

 protected:
  void RunFixedPass() override;
  void RunUpdatePass() override;

 private:
  bool IsQuiet();
  void StopAndReport(const std::exception& exception);

  const std::shared_ptr<ecs::Feature> _quietSystems;
  uint64_t _changes = 0;  // before the last whole step
};

}  // namespace match
