#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"

namespace match {

class Contexts;
class GameEntity;

// Replaces the stroke that a client reports with the one that the server has computed.
class StrokeOverrideSystem : public ecs::OccasionalSystem {
 public:
  explicit StrokeOverrideSystem(Contexts& contexts);
  void Execute() override;

  static bool PossibleHackDetected(core::Vector3 receivedFromClient, core::Vector3 calculatedOnServer);

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _strokers;
};

}  // namespace match
