#pragma once

#include "engine/core/rect.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_lucky_component.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;

// A lucky character whose stroke misses the court, though aimed close to a line, may get another landing
// point around the same target.
class LuckySystem : public ecs::IExecuteSystem {
 public:
  LuckySystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  // Players may swipe again until the ball comes. The server only hears of the last swipe, so each starts from the
  // luck that the stroke's first one found.
  struct Aimed {
    int32_t StrokeSeed = 0;
    CharacterLuckyComponent Before;
  };

  void StartFromFirstSwipe(GameEntity& player);
  void EvaluateLucky(GameEntity& player) const;
  void ReapplyLucky(GameEntity& player) const;  // luck holds on with the same draws until it isn't needed

  core::Rect GetInboundsRect(const GameEntity& player) const;
  bool NeedsLuck(const GameEntity& player) const;
  float Draw(const GameEntity& player, int32_t count) const;
  bool MoveLanding(GameEntity& player, int32_t firstDraw) const;  // whether it lands in now

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _aiming, _lucky;
  const ecs::Group<GameStateEntity> _rallyStarts;
  std::map<int32_t, Aimed> _aimed;  // by player
};

}  // namespace match
