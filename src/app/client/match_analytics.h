#pragma once

#include "foundation/client/performance_events.h"
#include "match/assembly/client/match_analytics.h"

namespace app {

// How smoothly a match ran, and how long the server took to answer strokes.
class MatchAnalytics final : public match::IMatchAnalytics {
 public:
  using Send = foundation::PerformanceEvents::Send;
  MatchAnalytics(std::string matchId, std::string region, int32_t tour, Send send);

  void StartFrameRate(const std::string& game) override;
  void CompleteFrameRate() override;
  void ReceivePositionWaitTime(const std::vector<int32_t>& milliseconds) override;

 private:
  const std::string _matchId, _region;
  const Send _send;
  const std::shared_ptr<foundation::IGameMonitor> _performance;
};

}  // namespace app
