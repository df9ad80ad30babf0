/*
 * Adds two passes to the base loop, one late in the frame and one after the camera. They are
 * connected and disconnected together with the base's passes, and both clean up before they
 * execute.
 */
#include "match/assembly/loops/game_loop.h"

#include "engine/core/frame.h"

namespace match {

GameLoop::GameLoop(std::shared_ptr<RudaraContexts> contexts, std::shared_ptr<ecs::Feature> fixedSystems,
                   std::shared_ptr<ecs::Feature> updateSystems,
                   std::shared_ptr<ecs::Feature> lateUpdateSystems,
                   std::shared_ptr<ecs::Feature> lateUpdatePostCameraSystems,
                   std::shared_ptr<const logging::Enricher> enricher)
    : AbstractGameLoop(std::move(contexts), std::move(fixedSystems), std::move(updateSystems),
                       std::move(enricher)),
      _lateUpdateSystems(std::move(lateUpdateSystems)),
      _lateUpdatePostCameraSystems(std::move(lateUpdatePostCameraSystems)) {}

// The base's Start must come last: it makes IsRunning true, and the test here would then skip both
// connections. It is called even when the loop runs already, because it still calls OnStart.
void GameLoop::Start() {
  if (!IsRunning()) {
    // First, because behaviours follow what the match places: shadows and trails follow the ball.
    _lateUpdate = core::Frame::Add(core::Phase::LateUpdate, "match",
                                   [this] { Run(*_lateUpdateSystems, Order::CleanupFirst); },
                                   {core::Frame::Place::First});
    _postCamera = core::Frame::Add(core::Phase::AfterCamera, "match",
                                   [this] { Run(*_lateUpdatePostCameraSystems, Order::CleanupFirst); });
  }
  AbstractGameLoop::Start();
}

// The base's Stop comes last because it calls OnStop; by then, none of the loop's passes is
// connected.
void GameLoop::Stop() {
  _lateUpdate.Disconnect();
  _postCamera.Disconnect();
  AbstractGameLoop::Stop();
}

}  // namespace match
