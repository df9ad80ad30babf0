#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class IMetagameBoostersConfig;
struct BoosterConfig;
struct PlayerBooster;

// Players use a booster that they brought along. Energy drinks are the only ones that do something in a
// match.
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
