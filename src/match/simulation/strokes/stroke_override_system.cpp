/*
 * Writes the computed velocity, target and time to land over those in the player's stroke input,
 * so that later readers of the input get the computed stroke. It needs a finished StrokeInfo, and
 * must run before StrokeInfoCleanUpSystem removes it.
 */
#include "match/simulation/strokes/stroke_override_system.h"

#include "foundation/metrics/metrics_reporters.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/systems/add_system.h"

namespace match {

StrokeOverrideSystem::StrokeOverrideSystem(Contexts& contexts)
    : OccasionalSystem(contexts.game.GetGroup(GameMatcher::StrokeInfo)),
      _contexts(contexts),
      _strokers(contexts.game.GetGroup(GameMatcher::AllOf(
          GameMatcher::Player, GameMatcher::Clock, GameMatcher::Clockable, GameMatcher::StrokeInfo))) {}

void StrokeOverrideSystem::Execute() {
  for (const GameEntity& player : _strokers)
    for (const InputEntity& input : _contexts.input.GetEntitiesWithStrokeInput(player.player().Id)) {
      StrokeInputComponent& received = input.strokeInput();
      const StrokeInfoComponent& computed = player.strokeInfo();
      // The comparison has to come before the assignments below, which would make both velocities
      // equal. A mismatch is only counted; the values are replaced either way.
      if (PossibleHackDetected(received.InitialVelocity, computed.StrokeVelocity))
        foundation::MetricsReporters::ReportCount("stroke_override.increment", {}, 1);
      received.InitialVelocity = computed.StrokeVelocity;
      received.TargetPosition = computed.TargetPosition;
      received.TimeToLand = computed.TimeToLand;
    }
}

bool StrokeOverrideSystem::PossibleHackDetected(core::Vector3 received, core::Vector3 calculated) {
  const core::Vector3 difference = received - calculated;
  // The tolerance holds per axis, so differences of 0.09 on all three pass, while 0.2 on one
  // doesn't. Written as a negated "within limits", the test also reports NaN, for which every
  // comparison is false.
  return !(std::abs(difference.x) <= 0.1f && std::abs(difference.y) <= 0.1f &&
           std::abs(difference.z) <= 0.1f);
}

void RegisterStrokeOverrideSystem(SystemRegistry& registry) {
  AddSystem<StrokeOverrideSystem>(
      registry, [](MatchBuild& build) { return std::make_shared<StrokeOverrideSystem>(build.Contexts); });
}

}  // namespace match
