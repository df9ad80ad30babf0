#pragma once

namespace match {

struct EndMatchPlayerResult;

// Reports the course of a client's match.
class IMatchAnalytics {
 public:
  virtual ~IMatchAnalytics() = default;

  // Between start and stop, events are held back. SendRecordedEvents sends them together.
  virtual void StartRecording() {}
  virtual void StopRecording() {}
  virtual void SendRecordedEvents() {}
  virtual void ResetMatchMemory() {}

  virtual void UserDisconnectedFromMatch() {}
  virtual void UserReconnectedToMatch() {}
  virtual void UserMinimizedMatch() {}
  virtual void MatchCancelled() {}
  virtual void TrainingCampInterruptedOnApplicationPause() {}
  virtual void ReceivePositionWaitTime(const std::vector<int32_t>& /*milliseconds*/) {}
  virtual void CurrencyReSyncEvent(const EndMatchPlayerResult&, bool /*wonMatch*/) {}

  // Measure the device's performance: between the start and stop of a marker, and during a whole match.
  virtual void StartMarker(const std::string& /*marker*/) {}
  virtual void StopMarker(const std::string& /*marker*/) {}
  virtual void StartFrameRate(const std::string& /*game*/) {}
  virtual void CompleteFrameRate() {}
  virtual void LogGameplayStartDeviceMemory() {}
  virtual void SendTechnicalPerformanceTrackingData() {}
};

class NullMatchAnalytics final : public IMatchAnalytics {};

}  // namespace match
