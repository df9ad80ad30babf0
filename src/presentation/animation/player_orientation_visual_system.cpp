#include "engine/core/approach.h"
#include "engine/core/quaternion.h"
#include "engine/core/time.h"
#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/animation/stepping.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

// Turns characters to where they run, or to the net.
class PlayerOrientationVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerOrientationVisualSystem(match::Contexts& contexts,
                                         std::shared_ptr<const match::GameplayConfig> config)
      : _config(std::move(config)),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::CharacterVisual, G::GameplayAttributes, G::Position, G::Team))) {}

  void Execute() override {
    const float share = core::ShareOfWay(0.1f, core::Time::Delta());
    for (GameEntity& player : _players) {
      const Stepping step = SteppingOf(player, _config->PlayerMovementVisualParameters);
      auto& character = player.characterVisual();
      const bool turns = !character.Visual->GetGaveUp() &&  // characters who gave up reach for the ball
                         (!step.isShort || step.direction == StepDirection::Forward);
      const Vector3 target = turns ? step.way : step.toNet;
      core::Vector2& facing = character.Orientation;
      facing += (core::Vector2{target.x, target.z} - facing) * share;
      if (facing.SqrMagnitude() > core::kShortestDirection)
        character.Visual->GetTransform().SetRotation(core::Quaternion::LookRotation({facing.x, 0, facing.y}));

      float look = 0;  // how far the head turns to the net, where the ball is
      if (turns) {
        look = step.toNet.z * step.way.x - step.toNet.x * step.way.z;
        if (Dot(step.toNet, step.way) <= 0) look = 1.6f * core::Sign(look);  // over the shoulder
      }
      character.Visual->SetLookDirection(look);
    }
  }

 private:
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace

void RegisterPlayerOrientationVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<PlayerOrientationVisualSystem>(registry);
}

}  // namespace presentation
