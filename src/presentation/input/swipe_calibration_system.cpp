#include "presentation/input/swipe_calibration_system.h"

#include "match/model/components/swipe_modifier_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/swipe_time_gameplay_parameters.h"

namespace presentation {

SwipeCalibrationSystem::SwipeCalibrationSystem(match::Contexts& contexts,
                                               std::shared_ptr<match::SwipeTimeGameplayParameters> parameters)
    : _parameters(std::move(parameters)),
      _modifiers(contexts.game.GetGroup(match::GameMatcher::SwipeModifier)) {}

void SwipeCalibrationSystem::Execute() {
  for (const match::GameEntity& modifier : _modifiers)
    _parameters->SensitivityMultiplier(modifier.swipeModifier().SensitivityMultiplier);
}

}  // namespace presentation
