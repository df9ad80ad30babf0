#pragma once

#include "metagame/model/rewards/reward_base.h"

namespace metagame {

// Finds wildcards that were converted because of their cap, for screens to show.
struct WildcardCapCeremony {
  static std::vector<WildcardCapResult> BuildPlan(const RewardList& rewards) {
    std::vector<WildcardCapResult> converted;
    for (const auto& reward : rewards)
      if (const WildcardCapResult* report = reward->WildcardCap(); report && report->HasConversion())
        converted.push_back(*report);
    return converted;
  }
};

}  // namespace metagame
