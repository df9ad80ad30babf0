/*
 * Stores a direction and speed for recovery when a receive input arrives. The input names the
 * player, and the direction leads from where they stand to the reception point, or to the stroke
 * point if they are already there. Players without both a stroke contact and a ball reception are
 * passed over.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/ball_reception_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Remembers the direction in which players run to meet the ball, because they run on in it after the stroke.
class PlayerRecoverMovementCreateSystem : public ecs::OccasionalSystem {
 public:
  explicit PlayerRecoverMovementCreateSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)),
        _contexts(contexts),
        _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

  void Execute() override {
    for (InputEntity& input : _receiveInputs) {
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.receiveBallInput().OwnerId)) {
        if (!player.hasStrokeContact() || !player.hasBallReception()) continue;
        const core::Vector3 start = player.position().Position;
        core::Vector3 way = player.ballReception().Position - start;
        // A zero way has no direction, so a player already at the reception point needs another
        // target.
        if (way == core::Vector3::Zero) {
          const core::Vector3 contact = player.strokeContact().StrokePoint;
          // The height is dropped to keep the direction level. From the origin, a contact at (3,
          // 1, 4) gives (3, 0, 4), which normalizes to (0.6, 0, 0.8).
          way = {contact.x - start.x, 0, contact.z - start.z};
        }
        // Replace, not Add: the input may arrive twice.
        player.ReplaceRecoverMovement(way.Normalized(), player.speed().Value);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace

void RegisterPlayerRecoverMovementCreateSystem(SystemRegistry& registry) {
  AddSystem<PlayerRecoverMovementCreateSystem>(registry);
}

}  // namespace match
