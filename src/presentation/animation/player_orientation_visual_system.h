#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayConfig;
}  // namespace match

namespace presentation {

// Turns characters to where they run, or to the net.
class PlayerOrientationVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerOrientationVisualSystem(match::Contexts& contexts,
                                         std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace presentation
