#include "match/simulation/config/swipe_assist.h"

#include "engine/core/fields.h"

FIELDS(match::SwipeAssist, {"maxIterations", &R::MaxIterations}, {"reduceMultiplier", &R::ReduceMultiplier})
FIELDS(match::SwipeAssistConfigurationSegment, {"MaxAccountTrophies", &R::MaxAccountTrophies},
       {"Enabled", &R::Enabled}, {"MaxIterations", &R::MaxIterations},
       {"ReduceMultiplier", &R::ReduceMultiplier})
FIELDS(match::SwipeAssistConfiguration, {"Segments", &R::Segments})

namespace match {

SwipeAssistConfiguration SwipeAssistConfiguration::Load(const std::filesystem::path& file) {
  return json::Read<SwipeAssistConfiguration>(json::ParseFile(file), json::Lenient, file.string());
}

SwipeAssist SwipeAssist::FromRemoteConfig(const SwipeAssistConfiguration& configuration,
                                          int32_t playerMaxTrophies) {
  const auto segment = std::ranges::find_if(configuration.Segments, [&](const auto& segment) {
    return segment.MaxAccountTrophies >= playerMaxTrophies;
  });
  if (segment == configuration.Segments.end() || !segment->Enabled) return {};
  return {segment->MaxIterations, segment->ReduceMultiplier};
}

SwipeAssist SwipeAssist::FromJson(const json::Value& swipeAssistConfig) {
  return json::Read<SwipeAssist>(swipeAssistConfig, json::Lenient, "swipeAssistConfig");
}

}  // namespace match
