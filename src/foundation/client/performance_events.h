#pragma once

#include "engine/core/json.h"
#include "foundation/client/monitor_factory.h"

namespace foundation {

// How smoothly the game runs, as analytics want to hear it.
class PerformanceEvents final : public IPerformanceAnalytics {
 public:
  using Send = std::function<void(std::string event, json::Value parameters)>;

  explicit PerformanceEvents(Send send) : _send(std::move(send)) {}

  // Of the match that is played.
  std::string MatchId;
  int32_t Tour = 0;

  void GameplayFramerate(const std::vector<float>& samples) override;
  void FramerateHistogram(const std::string& source, int32_t min, int32_t max, int32_t bucketSize,
                          const std::string& histogram) override;
  void OpenViewDuration(const std::string& source, float milliseconds) override;

 private:
  const Send _send;
};

}  // namespace foundation
