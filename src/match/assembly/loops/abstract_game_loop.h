#pragma once

#include "engine/core/event.h"
#include "match/ecs/feature.h"

namespace logging {
class Enricher;
}

namespace match {

class RudaraContexts;

// Runs the systems of one match for as long as it is started: its fixed steps, and its frames where something
// is shown. Every match has a loop and a pace of its own, however many run in the process.
class AbstractGameLoop : public core::Object {
 public:
  // Everything that is logged during a pass, or about its failure, carries the enricher's properties. Without
  // `updateSystems` there are no frames.
  AbstractGameLoop(std::shared_ptr<RudaraContexts> contexts, std::shared_ptr<ecs::Feature> fixedSystems,
                   std::shared_ptr<ecs::Feature> updateSystems,
                   std::shared_ptr<const logging::Enricher> enricher);

  std::function<void()> OnStart, OnStop;

  virtual void Start();
  virtual void Stop();
  bool IsRunning() const { return static_cast<bool>(_fixedStep); }
  void Step();  // one fixed step now, also while stopped: for matches that nobody watches

  RudaraContexts& Contexts() const { return *_contexts; }
  ecs::Feature& FixedSystems() const { return *_fixedSystems; }

 protected:
  enum class Order : uint8_t { CleanupFirst, ExecuteFirst };
  void Run(ecs::Feature& systems, Order order);
  virtual void RunFixedPass() { Run(*_fixedSystems, Order::CleanupFirst); }
  virtual void RunUpdatePass() { Run(*_updateSystems, Order::ExecuteFirst); }

  const std::shared_ptr<const logging::Enricher> _enricher;

 private:
  void RunFixedSteps();
  void RunFrame();

  std::shared_ptr<RudaraContexts> _contexts;
  std::shared_ptr<ecs::Feature> _fixedSystems, _updateSystems;
  core::Connection _fixedStep, _frame;
  double _owed = 0;  // seconds of the engine's steps that the match hasn't simulated yet
};

}  // namespace match
