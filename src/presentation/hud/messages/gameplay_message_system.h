#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

class IGameplayMessageInterface;

// Announces deuce, match point and second serves, and clears the screen for the serve.
class GameplayMessageSystem : public ecs::IExecuteSystem {
 public:
  explicit GameplayMessageSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void AnnounceRally(IGameplayMessageInterface& messages, const match::GameEntity& localPlayer) const;
  void AnnounceSecondServe(IGameplayMessageInterface& messages, const match::GameEntity& localPlayer) const;

  const ecs::Group<match::GameEntity> _views, _players, _localPlayers, _serving;
  const ecs::Group<match::GameStateEntity> _scores, _rallyStarts, _retries;
};

}  // namespace presentation
