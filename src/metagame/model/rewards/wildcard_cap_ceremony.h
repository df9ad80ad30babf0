#pragma once

#include "metagame/model/rewards/reward_base.h"

namespace metagame {

// What there is to celebrate where wildcards went over their cap.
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
