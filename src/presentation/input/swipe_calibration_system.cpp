/*
 * Copies the sensitivity multiplier of swipe modifier entities into the shared swipe parameters on
 * each run. The parameters come from the match's services, so other holders of the same object see
 * the new value.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/swipe_modifier_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/swipe_time_gameplay_parameters.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

// Applies a sensitivity that the player tries out to their next swipe.
class SwipeCalibrationSystem : public ecs::IExecuteSystem {
 public:
  SwipeCalibrationSystem(match::Contexts& contexts,
                         std::shared_ptr<match::SwipeTimeGameplayParameters> parameters)
      : _parameters(std::move(parameters)),
        _modifiers(contexts.game.GetGroup(match::GameMatcher::SwipeModifier)) {}

  void Execute() override {
    // If there are several modifiers, the last one visited wins. If there are none, the parameters
    // keep the value they had, as nothing here resets it.
    for (const match::GameEntity& modifier : _modifiers)
      _parameters->SensitivityMultiplier(modifier.swipeModifier().SensitivityMultiplier);
  }

 private:
  const std::shared_ptr<match::SwipeTimeGameplayParameters> _parameters;
  const ecs::Group<match::GameEntity> _modifiers;
};

}  // namespace

void RegisterSwipeCalibrationSystem(match::SystemRegistry& registry) {
  // A factory is needed because the constructor takes a service besides the contexts.
  match::AddSystem<SwipeCalibrationSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<SwipeCalibrationSystem>(build.Contexts,
                                                    build.Services.Get<match::SwipeTimeGameplayParameters>());
  });
}

}  // namespace presentation
