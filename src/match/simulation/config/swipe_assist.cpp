#include "match/simulation/config/swipe_assist.h"

#include "engine/core/fields.h"

FIELDS(match::SwipeAssist, {"maxIterations", &R::MaxIterations}, {"reduceMultiplier", &R::ReduceMultiplier})

namespace match {

SwipeAssist SwipeAssist::FromRemoteConfig(std::span<const SwipeAssistConfigurationSegment> segments,
                                          int32_t playerMaxTrophies) {
  const auto segment = std::ranges::find_if(
      segments, [&](const auto& segment) { return segment.MaxAccountTrophies >= playerMaxTrophies; });
  if (segment == segments.end() || !segment->Enabled) return {};
  return {segment->MaxIterations, segment->ReduceMultiplier};
}

SwipeAssist SwipeAssist::FromJson(const json::Value& player) {
  const json::Value* assist = player.Find("swipeAssistConfig");
  return assist ? json::Read<SwipeAssist>(*assist, json::Lenient, "swipeAssistConfig") : SwipeAssist();
}

}  // namespace match
