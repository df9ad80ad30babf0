#pragma once

#include "match/assembly/loops/abstract_game_loop.h"

namespace match {

// The client's loop: it also runs systems late in the frame, and after the camera was placed. A failure ends
// only the current pass, and is logged.
class GameLoop : public AbstractGameLoop {
 public:
  GameLoop(std::shared_ptr<RudaraContexts> contexts, std::shared_ptr<ecs::Feature> fixedSystems,
           std::shared_ptr<ecs::Feature> updateSystems, std::shared_ptr<ecs::Feature> lateUpdateSystems,
           std::shared_ptr<ecs::Feature> lateUpdatePostCameraSystems,
           std::shared_ptr<const logging::Enricher> enricher);

  void Start() override;
  void Stop() override;

 private:
  std::shared_ptr<ecs::Feature> _lateUpdateSystems, _lateUpdatePostCameraSystems;
  core::Connection _lateUpdate, _postCamera;
};

}  // namespace match
