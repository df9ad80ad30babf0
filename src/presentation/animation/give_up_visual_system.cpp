#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

// When a ball is out of reach, the character stops and watches it pass.
class GiveUpVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit GiveUpVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual, G::GameplayAttributes))),
        _ballMachines(contexts.game.GetGroup(G::BallMachine)) {}

  void Execute() override {
    constexpr float Lunge = 4.5f;  // metres until the ball is beside the player
    for (GameEntity& player : _players)
      for (GameEntity& ball : _contexts.game.GetEntitiesWithExpectedReceiver(player.player().Id)) {
        if (!ball.hasBallVisual()) continue;
        const core::Vector2 facing = player.characterVisual().Orientation;
        const Vector3 toBall = ball.ballVisual().Position() - player.position().Position;
        const bool isRight = facing.y * toBall.x - facing.x * toBall.z > 0;
        CharacterGameplayVisual& visual = *player.characterVisual().Visual;
        const float depth = player.position().Position.z, its = ball.ballVisual().Position().z;
        const bool isHere = std::abs(depth) - std::abs(its) <= Lunge && (depth < 0) == (its < 0);
        if (!isHere || !visual.GetGaveUp()) {  // or the arm would change sides while it reaches out
          visual.SetForehand(isRight);
          visual.SetBackhand(!isRight);
        }
        visual.SetReachesOut(isHere);
        visual.SetGaveUp(player.isGiveUp() && _ballMachines.IsEmpty() && (isHere || !player.hasMovement()));
        if (player.isGiveUp() || player.isFlyBy()) player.isLockedMovement(true);
      }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players, _ballMachines;
};

}  // namespace

void RegisterGiveUpVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<GiveUpVisualSystem>(registry);
}

}  // namespace presentation
