#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;

// For the match's statistics: the rallies that each player won after a string skill had helped in them. The
// marks of the rally under way stand on the player's statistics entity.

// Marks the skills at work when a stroke is applied.
class StringSkillOccurrenceKeepSystem : public ecs::IExecuteSystem {
 public:
  explicit StringSkillOccurrenceKeepSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _strokes;
};

// Counts the winner's marks.
class StringSkillOccurenceSystem : public ecs::IExecuteSystem {
 public:
  explicit StringSkillOccurenceSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<TimeoutEntity> _wonFlights;
};

// Clears all marks once they are counted, and when a rally starts: the last one may have ended in an error.
class StringSkillOcurrenceResetSystem : public ecs::IExecuteSystem {
 public:
  explicit StringSkillOcurrenceResetSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameStateEntity> _marked;
  const ecs::Group<TimeoutEntity> _wonFlights;
};

// In each rally a string's catches start from their first value.
class StringsEffectResetSystem : public ecs::IExecuteSystem {
 public:
  explicit StringsEffectResetSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
