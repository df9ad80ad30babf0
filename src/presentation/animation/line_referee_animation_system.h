#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// The line referees sit while a serve is tossed, stand when a point is decided, and call balls that land out.
class LineRefereeAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit LineRefereeAnimationSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  int WhoCalls(const match::GameEntity& ball) const;  // a LineRefereeMask

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _lineReferees, _invalidBalls, _throws, _localPlayers;
  const ecs::Group<match::GameStateEntity> _decidedPoints;
};

}  // namespace presentation
