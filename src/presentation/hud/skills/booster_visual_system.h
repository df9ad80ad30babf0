#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;
struct PlayerBooster;
}  // namespace match

namespace presentation {

// Shows the energy drinks: their button, how many are left, and how one works in a character.
class BoosterVisualSystem : public ecs::IExecuteSystem {
 public:
  BoosterVisualSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  bool IsEnergyDrink(const match::PlayerBooster& booster) const;
  void UpdateEnergyDrinkVisual(const match::GameEntity& boosters, const match::PlayerBooster& drink,
                               const match::GameEntity& player);

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _buttons, _screens, _players;
  const ecs::Group<match::GameStateEntity> _rallyStarts, _points, _endGames;
};

}  // namespace presentation
