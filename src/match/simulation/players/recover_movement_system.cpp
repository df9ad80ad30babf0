/*
 * Turns the recover movement prepared for a player into a real movement when his stroke input
 * arrives. The stroke type gives the distance, the prepared component gives direction and speed,
 * and the walk area limits the target. Afterwards the prepared component is removed, whether or
 * not he runs on.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/recover_movement_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/geometry_line_rect_clamp_util.h"

namespace match {

namespace {

// After a stroke, lets players run on as far as its animation carries them.
class RecoverMovementSystem : public ecs::OccasionalSystem {
 public:
  RecoverMovementSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::StrokeInput)),
        _contexts(contexts),
        _config(std::move(config)),
        _strokeInputs(contexts.input.GetGroup(InputMatcher::StrokeInput)) {}

  void Execute() override {
    for (InputEntity& input : _strokeInputs) {
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.strokeInput().OwnerId)) {
        // If a second stroke input comes during the swing, the player is already running on.
        if (!player.hasStroking() || !player.hasRecoverMovement()) continue;
        const float distance =
            _config->AnimationMetadata.GetStrokeRecoverDistance(player.stroking().StrokeType);
        if (distance > 0) {
          const RecoverMovementComponent& runOut = player.recoverMovement();
          const core::Vector3 start = player.position().Position;
          // The direction is normalized so that only the distance sets the length: from (1, 0, 2)
          // along (0, 0, 3) with a distance of 2, the target is (1, 0, 4).
          const core::Vector3 target = start + distance * runOut.Direction.Normalized();
          player.ReplaceMovement(start, 0, Sanitize(player, target), runOut.Speed);
          // The run-out is charged at a reduced or raised rate, depending on the factor: speed 5
          // with a factor of 0.6 counts as 3.
          player.staminaSpeed().Value = SimulationUtils::GetStaminaReceiveK(player, *_config) * runOut.Speed;
        } else if (player.hasMovement()) {
          // This stroke has no run-out, so the player stops where he is instead of finishing an
          // earlier run.
          player.RemoveMovement();
        }
        // Comes last because runOut refers to this component. Without the removal, a second stroke
        // input during the swing would start the run-out again from the new position.
        player.RemoveRecoverMovement();
      }
    }
  }

 private:
  // Keeps a target within the player's walk area.
  core::Vector3 Sanitize(const GameEntity& player, core::Vector3 target) const {
    const core::Vector3 start = player.position().Position;
    // Without a walk area the target stays as it is; with several, each one works on the result of
    // the one before.
    for (GameStateEntity& area : _contexts.gameState.GetEntitiesWithWalkArea(player.player().Id)) {
      const core::Rect& rect = area.rect().Value;
      // The area is a rectangle on the ground, so x and z are compared and the height is left out.
      // The clamp also gets the start, as it needs both ends of the run.
      if (!rect.Contains({target.x, target.z}))
        target = GeometryLineRectClampUtil::ClampPosition(rect, {start.x, start.z}, {target.x, target.z});
    }
    return target;
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
};

}  // namespace

void RegisterRecoverMovementSystem(SystemRegistry& registry) { AddSystem<RecoverMovementSystem>(registry); }

}  // namespace match
