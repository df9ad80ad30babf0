/*
 * Drives a match's systems from the engine's phases. The fixed phase adds up time and spends it in
 * whole match steps, while the update phase runs one pass per frame. The connection to the fixed
 * phase doubles as the running state.
 */
#include "match/assembly/loops/abstract_game_loop.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "match/model/contexts.h"

namespace match {

AbstractGameLoop::AbstractGameLoop(std::shared_ptr<RudaraContexts> contexts,
                                   std::shared_ptr<ecs::Feature> fixedSystems,
                                   std::shared_ptr<ecs::Feature> updateSystems,
                                   std::shared_ptr<const logging::Enricher> enricher)
    : _enricher(std::move(enricher)),
      _contexts(std::move(contexts)),
      _fixedSystems(std::move(fixedSystems)),
      _updateSystems(std::move(updateSystems)) {}

// Starting a running loop connects nothing twice, but still calls OnStart.
void AbstractGameLoop::Start() {
  if (!IsRunning()) {
    _fixedStep = core::Frame::Add(core::Phase::FixedUpdate, "match", [this] { RunFixedSteps(); });
    if (_updateSystems) _frame = core::Frame::Add(core::Phase::Update, "match", [this] { RunFrame(); });
  }
  if (OnStart) OnStart();
}

void AbstractGameLoop::Stop() {
  _fixedStep.Disconnect();
  _frame.Disconnect();
  if (OnStop) OnStop();
}

// With an engine step of 0.02 s and a match step of 0.05 s, the debt grows to 0.02, 0.04 and 0.06;
// the third call runs one step and keeps 0.01. IsRunning is tested before each step because a step
// can stop the loop.
void AbstractGameLoop::RunFixedSteps() {
  const MatchTime& time = _contexts->time;
  _owed += core::Time::FixedDelta();
  // The factor absorbs rounding errors. Without it, a match whose step equals the engine's would skip steps.
  while (IsRunning() && _owed > time.FixedStep * 0.999) {
    _owed -= time.FixedStep;
    Step();
  }
}

void AbstractGameLoop::Step() {
  // Time advances first, so the systems see the time at the end of their step.
  _contexts->time.Now += _contexts->time.FixedStep;
  RunFixedPass();
}

void AbstractGameLoop::RunFrame() {
  _contexts->time.FrameStep = core::Time::Delta();
  RunUpdatePass();
}

// With CleanupFirst, what a pass leaves behind stays readable until the next pass of these
// systems; with ExecuteFirst it is gone when the pass ends. The logging scope also closes when a
// system throws.
void AbstractGameLoop::Run(ecs::Feature& systems, Order order) {
  std::optional<logging::Scope> scope;
  if (_enricher) scope.emplace(*_enricher);
  if (order == Order::CleanupFirst) systems.Cleanup();
  systems.Execute();
  if (order == Order::ExecuteFirst) systems.Cleanup();
}

}  // namespace match
