#pragma once

namespace match {

struct EndMatchPlayerResult;

// What is reported of a client match's course.
class IMatchAnalytics {
 public:
  virtual ~IMatchAnalytics() = default;

  // In between, events are kept back and then sent together.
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

  // How well the device does: between start and stop of a marker, and of a whole match.
  virtual void StartMarker(const std::string& /*marker*/) {}
  virtual void StopMarker(const std::string& /*marker*/) {}
  virtual void StartFrameRate(const std::string& /*game*/) {}
  virtual void CompleteFrameRate() {}
  virtual void LogGameplayStartDeviceMemory() {}
  virtual void SendTechnicalPerformanceTrackingData() {}
};

class NullMatchAnalytics final : public IMatchAnalytics {};

}  // namespace match
