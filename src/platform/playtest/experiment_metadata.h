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
  std::string GraphicsApi, GraphicsDeviceName, GraphicsDeviceVersion;  // empty without graphics
};

// One recording: what it is of, how it is made, and what became of it.
struct ExperimentMetadata {
  static constexpr int32_t DefaultChunkSize = 512'000, DefaultFrameRate = 5, DefaultResolution = 144,
                           DefaultFlushIntervalMs = 500;

  ExperimentMetadata() = default;
  // Throws core::Argument for ids that can't be folder names.
  ExperimentMetadata(std::string experimentId, std::string recordingId);
  explicit ExperimentMetadata(const RawActiveExperiment& experiment);  // a new recording

  std::string ExperimentId, RecordingId;
  float MinDuration = 0;                                  // seconds; a shorter recording is rejected
  float MaxDuration = std::numeric_limits<float>::max();  // seconds; 0: no limit
  int32_t TargetResolution = DefaultResolution;
  int32_t ChunkSize = DefaultChunkSize;
  int32_t OriginalWidth = 0, OriginalHeight = 0;  // the screen's at the start, in pixels; 0: not known
  int32_t FrameRate = DefaultFrameRate;
  int32_t FlushIntervalMs = DefaultFlushIntervalMs;
  bool DiscardOnMaxDuration = false, DiscardOnBackground = false, UploadWithoutWiFi = false;
  DeviceInformation DeviceInfo;

  std::string Interrupted;                // why the recording ended early; empty: it didn't
  int64_t StartTime = 0, FinishTime = 0;  // Unix milliseconds
  bool Finished = false, Rejected = false;

  void SetStartTime();  // sets StartTime to now, and notes the screen's size
  void SetFinishTime();
  void SetInterruptedReason(const std::string& reason);  // only the first reason counts
  void UpdateFromRecording(const RawRecording& recording);
  RawRecording ToRawRecording() const;
};

}  // namespace platform
