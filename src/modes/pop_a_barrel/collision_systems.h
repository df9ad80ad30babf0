#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameContext;
class GameEntity;
class GameStateEntity;
struct PopABarrelCollisionComponent;
}  // namespace match

namespace modes {

void ExplodeBomb(match::GameContext& game, const match::GameEntity& ball);  // shows the explosion at the ball
bool HasJustLanded(const match::GameEntity& ball);

// Finds out what becomes of a ball that the player has returned: it hits a barrel or a bomb box, or lands.
// The ball is then gone, and a PopABarrelCollision tells the other systems of this step about it. A bomb
// breaks the barrels around it, but brings nothing.
class PopABarrelCollisionDetectionSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelCollisionDetectionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool IsReturned(const match::GameEntity& ball) const;
  void ExplodeMissedBombs();
  void Collide(match::GameStateEntity& match, match::GameEntity& ball);
  match::GameEntity* FindBarrel(const match::GameStateEntity& match, const match::GameEntity& ball) const;
  match::GameEntity* FindBombBox(const match::GameStateEntity& match, const match::GameEntity& ball) const;
  match::PopABarrelCollisionComponent HitBarrel(const match::GameStateEntity& match,
                                                match::GameEntity& barrel) const;
  void BombExplodeBarrels(match::GameStateEntity& match, core::Vector3 place) const;
  void UnSpawnBarrel(const match::GameStateEntity& match, match::GameEntity& barrel, bool bombBreak) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _balls, _strokeFails, _barrels, _bombBoxes;
};

// Shows the player what a hit brings, and what a bomb on their side costs.
class PopABarrelBarrelRewardSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelBarrelRewardSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _collisions, _rewards;
  const ecs::Group<match::GameStateEntity> _matches;
  size_t _missedRewardsLength = 0;  // how many losses were already shown
};

}  // namespace modes
