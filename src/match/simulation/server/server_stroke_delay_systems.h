#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;

// A striker whose client falls silent still meets the ball: when the way to the contact has passed on the
// server's clock, he is simulated up to there.
class ServerPlayerStrokeDelayCreateSystem : public ecs::IExecuteSystem {
 public:
  explicit ServerPlayerStrokeDelayCreateSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _strokes;
};

// His client already knows when the opponent strikes, so there is nothing to wait for.
class ServerPlayerStrokeDelayCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit ServerPlayerStrokeDelayCancelSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _timesToOpponentStrike;
};

}  // namespace match
