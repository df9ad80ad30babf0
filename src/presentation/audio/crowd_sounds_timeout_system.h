#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class TimeoutEntity;
}  // namespace match

namespace presentation {

struct GameplayAudioObjects;

// Calms the crowd down some time after something excited it.
class CrowdSoundsTimeoutSystem : public ecs::IExecuteSystem {
 public:
  CrowdSoundsTimeoutSystem(match::Contexts& contexts, std::shared_ptr<const GameplayAudioObjects> sounds);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayAudioObjects> _sounds;
  const ecs::Group<match::TimeoutEntity> _expired;
};

}  // namespace presentation
