#pragma once

#include "engine/core/numbers.h"
#include "match/model/target_position.h"

namespace match {

// A giant who shrinks each time a shot hits the active target. The targets become active one after the other.
struct BossModeGiantComponent {
  float InitialScale = 0;
  std::vector<TargetPosition> Targets;
  std::map<std::string, float> InitialStats,
      FinalStats;  // factors on stats: before the first hit, after the last
  float ServeHoldExtraSeconds = 0;
  float ShakeLevel = 0;         // how much the ground trembles under a giant of full size
  int32_t MaxRallyTargets = 0;  // 0 for no limit
  int32_t TargetsHit = 0;
  int32_t ActiveTargetIndex = 0;
  int32_t TargetsHitThisRally = 0;
  int32_t LastCheck = 0;

  float ShrinkProgress() const {
    return Targets.empty()
               ? 0
               : core::Clamp01(static_cast<float>(TargetsHit) / static_cast<float>(Targets.size()));
  }
  float CurrentScale() const { return InitialScale + (1 - InitialScale) * ShrinkProgress(); }
};

}  // namespace match
