#include "app/client/match_analytics.h"

#include "foundation/device/region.h"

namespace app {

static std::shared_ptr<foundation::IGameMonitor> CreateMonitor(const std::string& matchId, int32_t tour,
                                                               MatchAnalytics::Send send) {
  const auto events = std::make_shared<foundation::PerformanceEvents>(std::move(send));
  events->MatchId = matchId;
  events->Tour = tour;
  return foundation::MonitorFactory::CreatePerformanceMonitor(events);
}

MatchAnalytics::MatchAnalytics(std::string matchId, std::string region, int32_t tour, Send send)
    : _matchId(std::move(matchId)),
      _region(std::move(region)),
      _send(std::move(send)),
      _performance(CreateMonitor(_matchId, tour, _send)) {}

void MatchAnalytics::StartFrameRate(const std::string& game) { _performance->Start(game); }
void MatchAnalytics::CompleteFrameRate() { _performance->Complete(); }

void MatchAnalytics::ReceivePositionWaitTime(const std::vector<int32_t>& milliseconds) {
  std::string samples;
  int64_t total = 0;
  for (const int32_t sample : milliseconds) {
    samples += (samples.empty() ? "" : ";") + std::to_string(sample);
    total += sample;
  }
  const auto count = static_cast<int64_t>(milliseconds.size());
  _send("ReceivePositionWaitTime", json::Object({{"MatchId", _matchId},
                                                 {"WaitSamples", count ? samples : "empty_data_set"},
                                                 {"WaitTimeAvg", count ? total / count : 0},
                                                 {"TotalWaitTime", total},
                                                 {"Locale", foundation::Region::Id()},
                                                 {"Region", _region}}));
}

}  // namespace app
