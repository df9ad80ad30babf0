#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class IMetagameBoostersConfig;
struct BoosterConfig;
struct PlayerBooster;

// Applies the boosters that players use during a match. Only energy drinks have an effect there.
class BoosterSystem : public ecs::IExecuteSystem {
 public:
  BoosterSystem(Contexts& contexts, std::shared_ptr<const IMetagameBoostersConfig> boosters);
  void Execute() override;

 private:
  void ConsumeBooster(GameEntity& player, const std::string& boosterId) const;
  void ConsumeEnergyDrink(GameEntity& player, PlayerBooster& drink, const BoosterConfig& config) const;

  Contexts& _contexts;
  const std::shared_ptr<const IMetagameBoostersConfig> _boosters;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
