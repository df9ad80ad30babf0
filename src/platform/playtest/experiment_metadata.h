#pragma once

#include "engine/core/enumeration.h"
#include "platform/playtest/playtest_records.h"

namespace platform {

class DeviceRecord;
class Identification;
class ITrackingTransparency;

ENUM(ExperimentResult, int32_t, Completed, Aborted)

// The device and its player, as recordings name them.
struct DeviceInformation {
  DeviceInformation() = default;
  DeviceInformation(const DeviceRecord& device, const Identification& identification,
                    const ITrackingTransparency& tracking);

  std::string ActivationDate, FirstInstallId, AdvertisingId, LanguageCode, DeviceModel, RegionCode,
      AppVersion, TenantId, OSVersion, Platform, PlayerId, SDKVersion;
  std::string GraphicsApi, GraphicsDeviceName, GraphicsDeviceVersion;  // empty: nothing is drawn
};

// One recording: what it is of, how it is made, and what became of it.
struct ExperimentMetadata {
  static constexpr int32_t DefaultChunkSize = 512'000, DefaultFrameRate = 5, DefaultResolution = 144,
                           DefaultFlushIntervalMs = 500;

  ExperimentMetadata() = default;
  // Throws core::Argument for ids that are no folders' names.
  ExperimentMetadata(std::string experimentId, std::string recordingId);
  explicit ExperimentMetadata(const RawActiveExperiment& experiment);  // a new recording

  std::string ExperimentId, RecordingId;
  float MinDuration = 0;                                  // seconds; a shorter recording is rejected
  float MaxDuration = std::numeric_limits<float>::max();  // 0: none
  int32_t TargetResolution = DefaultResolution;
  int32_t ChunkSize = DefaultChunkSize;
  int32_t OriginalWidth = 0, OriginalHeight = 0;  // of the screen when it began, in pixels; 0: not known
  int32_t FrameRate = DefaultFrameRate;
  int32_t FlushIntervalMs = DefaultFlushIntervalMs;
  bool DiscardOnMaxDuration = false, DiscardOnBackground = false, UploadWithoutWiFi = false;
  DeviceInformation DeviceInfo;

  std::string Interrupted;                // why it ended early
  int64_t StartTime = 0, FinishTime = 0;  // Unix milliseconds
  bool Finished = false, Rejected = false;

  void SetStartTime();  // it begins now, on the screen as it is
  void SetFinishTime();
  void SetInterruptedReason(const std::string& reason);  // the first one counts
  void UpdateFromRecording(const RawRecording& recording);
  RawRecording ToRawRecording() const;
};

}  // namespace platform
