/*
 * Declares two systems that run once per Execute: one turns the aim into a preview line, the other
 * colours that line after the swipe. Both keep only entity groups between runs, and the drawing
 * system also holds the contexts by reference, so these must outlive it.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
// Forward declarations are enough for the references in the signatures below.
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Draws the flight that the stroke being aimed would give the ball.
class TrajectoryDrawSystem : public ecs::IExecuteSystem {
 public:
  TrajectoryDrawSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  bool HasStrokeInput(const match::GameEntity& player) const;
  void SetupSwipe(match::GameEntity& visual, const match::GameStateEntity& rules);
  void Draw(match::GameEntity& visual, const match::GameStateEntity& rules, const match::GameEntity& player,
            const match::GameEntity& ball);

  match::Contexts& _contexts;
  // Shared ownership keeps the configuration alive as long as the system.
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _visuals, _held, _expired, _balls, _localPlayers;
  const ecs::Group<match::GameStateEntity> _rules;
};

class SwipeColorToTrajectorySystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeColorToTrajectorySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _swipes;
};

}  // namespace presentation
