#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// In a player's first match: says what was wrong with a swipe, while the ball is on its way out.
class GameplayShortLivedMessageRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit GameplayShortLivedMessageRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool IsOwnedByLocalPlayer(const match::GameEntity& ball) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _outBalls;
  const ecs::Group<match::GameStateEntity> _firstMatches;
};

// Shows the message requested in the last step. It replaces one that still shows.
class GameplayShortLivedMessageShowSystem : public ecs::IExecuteSystem {
 public:
  explicit GameplayShortLivedMessageShowSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void DeleteRunningMessages();
  void RequestNewMessage(const match::GameEntity& request, const match::GameEntity& factory);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _requests, _factories, _running;
  const ecs::Group<match::GameStateEntity> _reviews;
};

class GameplayShortLivedMessageRequestCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit GameplayShortLivedMessageRequestCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _requests;
};

}  // namespace presentation
