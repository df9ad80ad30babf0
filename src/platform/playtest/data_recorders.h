#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Adds to each picture of a recording what happened at that moment.
class IDataRecorder {
 public:
  virtual ~IDataRecorder() = default;
  virtual void StartRecording() {}
  virtual void StopRecording() {}
  virtual void RecordData(json::Value& frame) = 0;  // sets its member, or none when there is nothing
};

// In the order in which their members stand: "timestamp", "metrics", "touches", and with analytics "ombrix_events".
std::vector<std::shared_ptr<IDataRecorder>> MakeDataRecorders(int32_t memoryMegabytes,
                                                              std::shared_ptr<IAnalytics> analytics);

}  // namespace platform
