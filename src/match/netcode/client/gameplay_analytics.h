#pragma once

namespace match {

// What a match on a client reports about itself.
class IGameplayAnalytics {
 public:
  virtual ~IGameplayAnalytics() = default;

  // The server's state replaced a predicted one, and why.
  virtual void BallStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t ownerId,
                                      const std::string& message) = 0;
  virtual void PlayerStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t playerId,
                                        const std::string& message) = 0;

  virtual void ReportMoreThanTwoPlayersInMatch(int32_t playersCount) = 0;

  // For the event that ends the match.
  virtual void SetTimeScaleMonitoringResults(float expected, float min, float max) = 0;
  // Somebody said something: in the "gameplay", the "victory" or the "endScreen".
  virtual void SendEmoji(std::string_view /*location*/, const std::string& /*emojiId*/,
                         int32_t /*playerScore*/, int32_t /*opponentScore*/) {}
  virtual void OpponentStatsViewedEvent(float /*holdDurationSeconds*/) {}
  // A player is shown to have a bad connection.
  virtual void HighLatencyIndicator(int16_t /*latency*/, int32_t /*playerId*/) {}
};

class IConnectionAnalytics {
 public:
  virtual ~IConnectionAnalytics() = default;
  virtual void ConnectionDropped(std::string_view location) = 0;
  virtual void ConnectionStabilized(std::string_view location, float dropDurationSeconds) = 0;
};

class IReplayAnalytics {
 public:
  virtual ~IReplayAnalytics() = default;
  virtual void ReplaySaw(const std::string& /*url*/) {}
  virtual void ReplayEnded(int32_t /*wrongRallies*/, bool /*hasFinished*/, const std::string& /*matchId*/,
                           const std::string& /*matchType*/) {}
  // In between, how well the device does is measured.
  virtual void StartMarker(const std::string& /*marker*/) {}
  virtual void StopMarker(const std::string& /*marker*/) {}
};

}  // namespace match
