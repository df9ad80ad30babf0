#pragma once

namespace match {

// What a match on a client reports about itself.
class IGameplayAnalytics {
 public:
  virtual ~IGameplayAnalytics() = default;

  // The server's state replaced a predicted one; `message` says why.
  virtual void BallStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t ownerId,
                                      const std::string& message) = 0;
  virtual void PlayerStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t playerId,
                                        const std::string& message) = 0;

  virtual void ReportMoreThanTwoPlayersInMatch(int32_t playersCount) = 0;

  // Values for the event that reports the match's end.
  virtual void SetTimeScaleMonitoringResults(float expected, float min, float max) = 0;
  // An emoji was sent. The location is "gameplay", "victory" or "endScreen".
  virtual void SendEmoji(std::string_view /*location*/, const std::string& /*emojiId*/,
                         int32_t /*playerScore*/, int32_t /*opponentScore*/) {}
  virtual void OpponentStatsViewedEvent(float /*holdDurationSeconds*/) {}
  // The icon for a bad connection has appeared beside a player.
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
  // The device's performance is measured between StartMarker and StopMarker.
  virtual void StartMarker(const std::string& /*marker*/) {}
  virtual void StopMarker(const std::string& /*marker*/) {}
};

}  // namespace match
