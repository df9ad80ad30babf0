#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Adds to each picture of a recording what happened at that moment.
class IDataRecorder {
 public:
  virtual ~IDataRecorder() = default;
  virtual void StartRecording() {}
  virtual void StopRecording() {}
  virtual void RecordData(json::Value& frame) = 0;  // adds a member, if there is something to record
};

// Returns the recorders in the order of the members that they add: "timestamp", "metrics", "touches", and
// with analytics "ombrix_events".
std::vector<std::shared_ptr<IDataRecorder>> MakeDataRecorders(int32_t memoryMegabytes,
                                                              std::shared_ptr<IAnalytics> analytics);

}  // namespace platform
