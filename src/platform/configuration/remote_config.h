#pragma once

#include "foundation/time/clock.h"
#include "platform/api/application_events.h"
#include "platform/api/device_record.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/api/service_options.h"

namespace platform {

// The older remote configuration: one JSON document for everything, loaded at the start and after long
// pauses. The latest one is kept for the next start. Games with a ConfigurationManager don't need it.
class RemoteConfig final : public core::Object {
 public:
  RemoteConfig(RemoteConfigOptions options, std::shared_ptr<const Identification> identification,
               std::shared_ptr<const DeviceRecord> device, ApplicationEvents& application,
               std::shared_ptr<const foundation::IClock> clock = std::make_shared<foundation::SystemClock>());

  core::Event<> DownloadStarted, DownloadFinished, ConfigChanged, ConfigUnchanged;
  core::Event<const std::string&> DownloadFailed;  // the body of the service's answer, if any

  const std::string& Data() const { return _data; }
  json::Value Get(std::string_view section) const;  // null when there is none

  void Download();     // no-op during a download; call it once all listeners are added
  void ForceUpdate();  // also during a download, whose result is then ignored
  void UpdateLocalConfig(const std::string& newData);

  // Adds query parameters to all later downloads. They replace those that the same sender has set before.
  void SetCustomParameters(const std::string& sender, NameValues parameters);
  NameValues GetQueryParameters() const;

 private:
  void Resume();
  void Take(bool isSuccess, const std::string& text);

  const std::shared_ptr<const Identification> _identification;
  const RemoteConfigOptions _options;
  const std::shared_ptr<const DeviceRecord> _device;
  const std::shared_ptr<const foundation::IClock> _clock;
  const std::string _dataKey;
  std::string _data;
  json::Value _content;
  std::map<std::string, NameValues> _customParameters;
  int64_t _downloadTime = 0;
  bool _isDownloading = false, _shouldDownloadAgain = false;
};

}  // namespace platform
