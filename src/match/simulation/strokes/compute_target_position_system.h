#pragma once

#include "engine/core/rect.h"
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/team.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;

// Turns a stroke's aim and the swipe's length into the point where the ball should land: the longer the
// swipe, the further behind the net. Strokes that would go out may be shortened a little.
class ComputeTargetPositionSystem : public ecs::OccasionalSystem {
 public:
  ComputeTargetPositionSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

  // Returns where a line from `origin` reaches the nearer of the two edges that it heads for. Edges count as
  // endless lines.
  static core::Vector3 GetClampedTargetOnRect(core::Vector3 origin, core::Vector3 direction,
                                              const core::Rect& rect);

 private:
  core::Vector3 GetTargetPosition(const GameEntity& player, core::Vector3 aim, float courtWidth) const;
  core::Vector3 TryAdjustTargetWithSwipeAssist(core::Vector3 target, core::Vector3 aim,
                                               const GameEntity& player,
                                               const GameStateEntity& gameState) const;
  core::Rect GetInboundsRect(const GameEntity& player, const GameStateEntity& gameState) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _balls, _strokers;
  const ecs::Group<GameStateEntity> _gameStates;
};

}  // namespace match
