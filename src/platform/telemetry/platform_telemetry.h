#pragma once

#include "platform/api/application_events.h"
#include "platform/api/device_record.h"
#include "platform/api/identification.h"
#include "platform/api/platform_threading.h"
#include "platform/telemetry/game_metrics.h"
#include "platform/telemetry/telemetry_binding.h"
#include "platform/telemetry/telemetry_service_client.h"

namespace platform {

// Exports what the instruments recorded: every few seconds while the program is in the foreground, and once
// when it leaves it. Chance decides at each start whether this installation exports at all; recording goes on
// either way. Main thread, but for the metrics.
class PlatformTelemetry final : public IPlatformTelemetry, public core::Object {
 public:
  PlatformTelemetry(TelemetryOptions options, const Identification& identification,
                    ApplicationEvents& applicationEvents, std::shared_ptr<IPlatformNetworking> networking,
                    std::shared_ptr<PlatformThreading> threading, std::shared_ptr<IPlatformLogger> logger,
                    PlatformType platformType, double sampleSubject = SampleSubject());
  ~PlatformTelemetry() override;

  // Returns a random number from 0 to 1 that stays the same until the program ends.
  static double SampleSubject();

  TelemetryOptions Options;  // interval and rate may change at any time

  PlatformMetrics* Metrics() override { return _metrics.get(); }
  void UpdateSamplingRate(double samplingRate) override;
  bool IsEnabled() const;  // true if this installation exports

  core::Event<const std::vector<wire::Metric>&> OnFlush;
  core::Event<bool> OnUpdateSamplingRate;  // whether this installation exports now

  platform::GameMetrics& GameMetrics() { return _gameMetrics; }
  const std::shared_ptr<TelemetryBinding>& Binding() const { return _binding; }  // for native libraries

 private:
  struct Export {
    std::vector<wire::Metric> metrics;
    std::string body;
  };

  void OnApplicationEnteredBackground();
  void Resume();
  void StartLoop();
  core::Task<> FlushPeriodically(core::CancelToken token);
  std::function<Export()> Collector() const;
  void Flush(const core::Task<Export>& collected);

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<PlatformThreading> _threading;
  const double _sampleSubject;
  const std::shared_ptr<PlatformMetrics> _metrics;
  const std::string _serviceName;
  TelemetryServiceClient _client;
  const std::shared_ptr<TelemetryBinding> _binding;
  platform::GameMetrics _gameMetrics;
  core::CancelSource _loop;
};

}  // namespace platform
