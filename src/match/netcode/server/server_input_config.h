#pragma once

#include "match/simulation/systems/match_build.h"

namespace match {

// How the server judges players' inputs. The ids and the region appear in its warnings about them.
struct ServerInputConfig {
  float FloatImprecisionThreshold = 0.001f;  // seconds taken off each step, as a margin for rounding errors
  int32_t ExtraAllowedTicks = 10;            // by which a client may be ahead of the server's clock
  bool RejectInputOnTickHackDetection = false;  // if false, inputs from further ahead are only counted

  std::string MatchId, TourId, Region;

  static ServerInputConfig Of(const MatchBuild& build) {
    const auto config = build.Services.Find<ServerInputConfig>();
    return config ? *config : ServerInputConfig();
  }
};

}  // namespace match
