#include "platform/telemetry/platform_telemetry.h"

#include "engine/core/delay.h"
#include "engine/core/guard.h"

namespace platform {

static Tags GlobalAttributes(const Identification& identification, PlatformType platformType,
                             const Tags& additional) {
  Tags tags{{"game_id", identification.ProjectId},
            {"sdk_environment", std::string(core::Name(identification.Environment))},
            {"platform", std::string(core::Name(platformType))},
            {"game_version", identification.GameVersion},
            {"sdk_version", identification.PlatformVersion}};
  for (const auto& [key, value] : additional)
    if (!tags.emplace(key, value).second)
      throw core::DuplicateKey("The telemetry has a global tag " + key + " of its own");
  return tags;
}

static std::shared_ptr<IPlatformLogger> Labelled(std::shared_ptr<IPlatformLogger> logger) {
  logger->WithPrefix("[Telemetry]");
  return logger;
}

PlatformTelemetry::PlatformTelemetry(TelemetryOptions options, const Identification& identification,
                                     ApplicationEvents& applicationEvents,
                                     std::shared_ptr<IPlatformNetworking> networking,
                                     PlatformThreading& threading, std::shared_ptr<IPlatformLogger> logger,
                                     PlatformType platformType, const foundation::IRandomGenerator& randomGen)
    : Options(std::move(options)),
      _logger(Labelled(std::move(logger))),
      _threading(threading),
      _sampleSubject(randomGen.GenerateRandom()),
      _metrics(std::make_shared<PlatformMetrics>(
          GlobalAttributes(identification, platformType, Options.AdditionalGlobalTags), _logger)),
      _client(std::make_shared<TelemetryServiceClient>(std::move(networking), _logger,
                                                       identification.TenantId())),
      _binding(std::make_shared<TelemetryBinding>(_metrics, _logger)),
      _gameMetrics(_metrics, _logger->Extend(), Options.GameMetrics) {
  UpdateSamplingRate(Options.SamplingRate);
  applicationEvents.ApplicationEnteredBackground.Add<&PlatformTelemetry::OnApplicationEnteredBackground>(
      this);
  applicationEvents.ApplicationEnteredForeground.Add<&PlatformTelemetry::Resume>(this);
  StartLoop();
}

bool PlatformTelemetry::IsEnabled() const {
  return Options.SamplingRate <= 1 && _sampleSubject < Options.SamplingRate;
}

void PlatformTelemetry::UpdateSamplingRate(double samplingRate) {
  Options.SamplingRate = samplingRate;
  if (IsEnabled()) _logger->LogInfo("User was sampled, Telemetry enabled.");
  OnUpdateSamplingRate(IsEnabled());
}

void PlatformTelemetry::StartLoop() {
  _loop = core::CancelSource();
  FlushPeriodically(_loop.Token()).Forget();
}

core::Task<> PlatformTelemetry::FlushPeriodically(core::CancelToken token) {
  const DispatchOptions onWorker{ThreadType::Background};
  while (true) {
    co_await core::RealDelay(std::max(Options.FlushInterval, 0) / 1000.0, token);
    if (IsEnabled()) Tell(co_await _threading.Dispatch(Flush(), onWorker));
  }
}

// What exports once, on any thread and also when the telemetry is gone by then. Never throws.
std::function<std::vector<wire::Metric>()> PlatformTelemetry::Flush() const {
  return [metrics = _metrics, client = _client, logger = _logger] {
    std::vector<Metric> changed;
    try {
      changed = metrics->GetDirtyMetrics();
      if (changed.empty()) return changed;
      logger->LogInfo("Flushing {0} metrics.", {changed.size()});
      client->SendFlush(changed);
    } catch (const std::exception& error) {
      logger->LogError(error, "Could not export metrics");
    }
    return changed;
  };
}

void PlatformTelemetry::Tell(const std::vector<Metric>& metrics) {
  if (!metrics.empty()) core::Guarded("Telemetry", [&] { OnFlush(metrics); });
}

void PlatformTelemetry::OnApplicationEnteredBackground() {
  _gameMetrics.EndTrackingSessionTime();
  _gameMetrics.UnregisterCallbacks();
  _loop.Cancel();
  if (IsEnabled()) Tell(Flush()());
}

void PlatformTelemetry::Resume() {
  if (_loop.IsCancelled()) StartLoop();
  _gameMetrics.UpdatePlatformManagedMetrics();
}

}  // namespace platform
