/*
 * Builds the swipe assist either from the online configuration, by the player's trophies, or from
 * JSON with the keys listed below.
 */
#include "match/simulation/config/swipe_assist.h"

#include "configuration/progression_settings.h"
#include "engine/core/fields.h"

FIELDS(match::SwipeAssist, {"maxIterations", &R::MaxIterations}, {"reduceMultiplier", &R::ReduceMultiplier})

namespace match {

SwipeAssist SwipeAssist::FromRemoteConfig(const configuration::SwipeAssistConfiguration& configuration,
                                          int32_t playerMaxTrophies) {
  const auto* segment = configuration.GetSwipeAssistConfigurationSegment(playerMaxTrophies);
  // The defaults mean no assist: no iterations and a factor of 1 leave a stroke's length as it is.
  if (!segment || !segment->Enabled) return {};
  return {segment->MaxIterations, segment->ReduceMultiplier};
}

SwipeAssist SwipeAssist::FromJson(const json::Value& swipeAssistConfig) {
  return json::Read<SwipeAssist>(swipeAssistConfig, json::Lenient, "swipeAssistConfig");
}

}  // namespace match
