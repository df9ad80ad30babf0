#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Shows what the players send each other.
class EmojiVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit EmojiVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _emojis, _screens, _homePlayers;
  const ecs::Group<match::GameStateEntity> _scores;
};

}  // namespace presentation
