#pragma once

#include "match/simulation/systems/match_build.h"

namespace match {

// How the server judges its players' inputs, and what it tells of the match when it warns about them.
struct ServerInputConfig {
  float FloatImprecisionThreshold = 0.001f;     // seconds off each step, so that rounding accuses nobody
  int32_t ExtraAllowedTicks = 10;               // a client may run ahead of the server's clock by these
  bool RejectInputOnTickHackDetection = false;  // else clients further ahead are only counted

  std::string MatchId, TourId, Region;

  static ServerInputConfig Of(const MatchBuild& build) {
    const auto config = build.Services.Find<ServerInputConfig>();
    return config ? *config : ServerInputConfig();
  }
};

}  // namespace match
