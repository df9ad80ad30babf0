/*
 * Marks players as having missed their stroke, driven by NoStrokeInput entities in the input
 * context. Each input names its player by OwnerId, which is looked up in the game context.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// A player who let the ball pass has missed the stroke.
class PlayerStrokeFailSystem : public ecs::OccasionalSystem {
 public:
  explicit PlayerStrokeFailSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::NoStrokeInput)),
        _contexts(contexts),
        _noStrokeInputs(contexts.input.GetGroup(InputMatcher::NoStrokeInput)) {}

  void Execute() override {
    // An id that matches no player has no effect, and a second input for the same player just sets
    // the flag again. The flag is only ever set here, so clearing it is up to other code.
    for (const InputEntity& input : _noStrokeInputs)
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.noStrokeInput().OwnerId))
        player.isMissedStroke(true);
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _noStrokeInputs;
};

}  // namespace

void RegisterPlayerStrokeFailSystem(SystemRegistry& registry) {
  AddSystem<PlayerStrokeFailSystem>(
      registry, [](MatchBuild& build) { return std::make_shared<PlayerStrokeFailSystem>(build.Contexts); });
}

}  // namespace match
