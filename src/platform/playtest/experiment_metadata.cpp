#include "platform/playtest/experiment_metadata.h"

#include "engine/core/date_time.h"
#include "engine/core/error.h"
#include "engine/core/fields.h"
#include "engine/core/utf8.h"
#include "engine/render/device.h"
#include "engine/render/screen.h"
#include "foundation/values/generators.h"
#include "platform/api/device_record.h"
#include "platform/api/identification.h"
#include "platform/api/tracking_transparency.h"

// The format of the state file in a recording's folder. The ids aren't in it, because they are the names of
// the folders.
FIELDS(platform::ExperimentMetadata, {"Finished", &R::Finished}, {"Rejected", &R::Rejected},
       {"Interrupted", &R::Interrupted}, {"StartTime", &R::StartTime}, {"FinishTime", &R::FinishTime},
       {"MinDuration", &R::MinDuration}, {"MaxDuration", &R::MaxDuration},
       {"DiscardOnMaxDuration", &R::DiscardOnMaxDuration}, {"UploadWithoutWiFi", &R::UploadWithoutWiFi},
       {"TargetResolution", &R::TargetResolution}, {"ChunkSize", &R::ChunkSize}, {"FrameRate", &R::FrameRate},
       {"FlushIntervalMs", &R::FlushIntervalMs}, {"OriginalWidth", &R::OriginalWidth},
       {"OriginalHeight", &R::OriginalHeight})

namespace platform {

// Ids from the service become folders, which are later deleted with all they hold.
static bool IsFolderName(const std::string& id) {
  return !id.empty() &&
         std::ranges::all_of(id, [](uint8_t c) { return std::isalnum(c) || c == '-' || c == '_'; });
}

static int64_t NowInMilliseconds() { return core::DateTime::Now().UnixMilliseconds(); }

DeviceInformation::DeviceInformation(const DeviceRecord& device, const Identification& identification,
                                     const ITrackingTransparency& tracking)
    : ActivationDate(identification.FirstInstall.GameInstallDate().Format("yyyy-MM-dd")),
      FirstInstallId(identification.DeviceId()),
      AdvertisingId(core::utf8::ToLower(tracking.AdvertisementId())),
      LanguageCode(device.Region.LanguageCode),
      DeviceModel(device.Model),
      RegionCode(device.Region.CountryCode),
      AppVersion(identification.GameVersion),
      TenantId(identification.TenantId()),
      OSVersion(device.System.Version),
      Platform(ToLowerString(device.System.Platform)),
      PlayerId(identification.Player.AccountId),
      SDKVersion(identification.PlatformVersion) {
  const render::Device* const graphics = render::Device::Current();
  if (!graphics) return;
  GraphicsApi = "OpenGLCore";
  GraphicsDeviceName = graphics->GetCard().name;
  GraphicsDeviceVersion = graphics->GetCard().version;
}

ExperimentMetadata::ExperimentMetadata(std::string experimentId, std::string recordingId)
    : ExperimentId(std::move(experimentId)), RecordingId(std::move(recordingId)) {
  if (!IsFolderName(ExperimentId))
    throw core::Argument("Cannot create an Experiment Metadata without a valid Experiment Id");
  if (!IsFolderName(RecordingId))
    throw core::Argument("Cannot create an Experiment Metadata without a valid Recording Id");
  SetStartTime();
}

ExperimentMetadata::ExperimentMetadata(const RawActiveExperiment& experiment)
    : ExperimentMetadata(experiment.Id, foundation::GuidGenerator().GenerateId()) {
  const RawExperimentAttributes& attributes = experiment.Attributes;
  const auto orUsual = [](int32_t value, int32_t usual) { return value < 1 ? usual : value; };
  MinDuration = float(attributes.MinDuration);
  MaxDuration = float(attributes.MaxDuration);
  TargetResolution = orUsual(attributes.TargetResolution, DefaultResolution);
  ChunkSize = orUsual(attributes.ChunkLength, DefaultChunkSize);
  FrameRate = orUsual(attributes.Fps, DefaultFrameRate);
  FlushIntervalMs = orUsual(attributes.FlushIntervalMs, DefaultFlushIntervalMs);
  DiscardOnMaxDuration = attributes.DiscardOnMaxDuration;
  DiscardOnBackground = attributes.DiscardOnBackground;
  UploadWithoutWiFi = attributes.UploadWithoutWiFi;
}

void ExperimentMetadata::SetStartTime() {
  StartTime = FinishTime = NowInMilliseconds();
  OriginalWidth = render::Screen::Width();
  OriginalHeight = render::Screen::Height();
}
void ExperimentMetadata::SetFinishTime() { FinishTime = NowInMilliseconds(); }

void ExperimentMetadata::SetInterruptedReason(const std::string& reason) {
  if (Interrupted.empty()) Interrupted = reason;
}

void ExperimentMetadata::UpdateFromRecording(const RawRecording& recording) {
  if (recording.Id.empty()) return;
  const auto take = [](auto& mine, auto theirs) {
    if (theirs > 0) mine = theirs;
  };
  if (const auto& metadata = recording.Metadata) {
    take(StartTime, metadata->StartTime);
    take(FinishTime, metadata->FinishTime);
    take(FrameRate, metadata->Fps);
    take(TargetResolution, metadata->TargetResolution);
  }
  Finished = recording.Finished;
  Rejected = recording.Rejected;
  Interrupted = recording.Interrupted.value_or("");
}

// Returns the pictures' size as a share of the screen's, rounded down to hundredths.
static float RescalingFactor(int32_t width, int32_t height, int32_t targetResolution) {
  const int32_t side = std::min(width, height);
  return std::floor(float(std::min(targetResolution, side)) / float(side) * 100) / 100;
}

RawRecording ExperimentMetadata::ToRawRecording() const {
  const bool isSizeKnown = OriginalWidth > 0 && OriginalHeight > 0;
  const int32_t width = isSizeKnown ? OriginalWidth : render::Screen::Width(),
                height = isSizeKnown ? OriginalHeight : render::Screen::Height();
  const DeviceInformation& device = DeviceInfo;
  RawRecording recording{.Id = RecordingId,
                         .AdId = device.AdvertisingId,
                         .TenantId = device.TenantId,
                         .Platform = device.Platform,
                         .PlayerId = device.PlayerId,
                         .FirstInstallId = device.FirstInstallId,
                         .PlaytestVersion = device.SDKVersion,
                         .TotalTime = int32_t(FinishTime - StartTime),
                         .Finished = Finished,
                         .Rejected = Rejected};
  recording.Metadata = {.StartTime = StartTime,
                        .FinishTime = FinishTime,
                        .OriginalWidth = width,
                        .OriginalHeight = height,
                        .Rescaling = RescalingFactor(width, height, TargetResolution),
                        .DeviceInfo = {.SystemVersion = device.OSVersion,
                                       .DeviceModel = device.DeviceModel,
                                       .AppVersion = device.AppVersion,
                                       .Language = device.LanguageCode,
                                       .Country = device.RegionCode,
                                       .GraphicsApi = device.GraphicsApi,
                                       .GraphicsDeviceName = device.GraphicsDeviceName,
                                       .GraphicsDeviceVersion = device.GraphicsDeviceVersion},
                        .Fps = FrameRate,
                        .TargetResolution = TargetResolution};
  if (!Interrupted.empty()) recording.Interrupted = Interrupted;
  return recording;
}

}  // namespace platform
