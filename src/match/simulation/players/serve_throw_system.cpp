#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/players/serve_contact.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// When a serve is tossed, fixes where racket and ball will meet, and keeps the serving player on the spot.
class ServeThrowSystem : public ecs::OccasionalSystem {
 public:
  explicit ServeThrowSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::ThrowInput)),
        _contexts(contexts),
        _throwInputs(contexts.input.GetGroup(InputMatcher::ThrowInput)) {}

  void Execute() override {
    for (InputEntity& input : _throwInputs) {
      GameEntity& player = _contexts.game.GetEntitiesWithPlayer(input.throwInput().OwnerId).Single();
      if (!player.hasServer() || player.hasServing()) continue;  // a client may send the throw twice
      player.AddServing(input.throwInput().SimulationTick);
      player.isLockedMovement(true);
      if (player.hasMovement()) player.RemoveMovement();
      const core::Vector3 towardsNet =
          player.position().Position.z >= 0 ? core::Vector3::Back : core::Vector3::Forward;
      player.AddRecoverMovement(towardsNet, player.speed().Value);
      const StrokeContactComponent contact =
          PlanServeContact(player, player.clock().Tick, _contexts.time.FixedStep);
      player.ReplaceStrokeContact(contact.TicksFromInitialPosition, contact.StrokeTick, contact.StrokePoint,
                                  contact.StrokeType, contact.ScoreVariables, contact.LongCatch);
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _throwInputs;
};

}  // namespace

void RegisterServeThrowSystem(SystemRegistry& registry) { AddSystem<ServeThrowSystem>(registry); }

}  // namespace match
