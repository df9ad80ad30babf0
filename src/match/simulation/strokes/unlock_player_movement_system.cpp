/*
 * Clears LockedMoveInput on local players while an expired UnlockedPlayerMovement timeout exists.
 * The timeout serves only as a signal: it is neither matched to a player nor removed here. In the
 * player feature this system is listed before MoveSystem.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Lets the practising player move again once the lock's time is up.
class UnlockPlayerMovementSystem : public ecs::IExecuteSystem {
 public:
  explicit UnlockPlayerMovementSystem(Contexts& contexts)
      : _locked(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Local, GameMatcher::Player, GameMatcher::LockedMoveInput))),
        _expired(contexts.timeout.GetGroup(
            TimeoutMatcher::AllOf(TimeoutMatcher::UnlockedPlayerMovement, TimeoutMatcher::Expired))) {}

  void Execute() override {
    // Without an expired timeout the locks stay as they are.
    if (_expired.IsEmpty()) return;
    // One expired timeout releases every player in the group, which requires Local, so locks on
    // other players are left alone.
    for (GameEntity& player : _locked) player.isLockedMoveInput(false);
  }

 private:
  const ecs::Group<GameEntity> _locked;
  const ecs::Group<TimeoutEntity> _expired;
};

}  // namespace

void RegisterUnlockPlayerMovementSystem(SystemRegistry& registry) {
  AddSystem<UnlockPlayerMovementSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<UnlockPlayerMovementSystem>(build.Contexts);
  });
}

}  // namespace match
