#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameStateEntity;
class TimeoutEntity;

// Makes a let, a fault or a point of a flight that nobody returned.
class FlightOutcomeSystem : public ecs::IExecuteSystem {
 public:
  explicit FlightOutcomeSystem(Contexts& contexts);
  void Execute() override;

 private:
  void Decide(GameStateEntity& state, const TimeoutEntity& flight);

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _undecided;
  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameStateEntity> _serveTimers;
  const ecs::Group<TimeoutEntity> _flights;
};

}  // namespace match
