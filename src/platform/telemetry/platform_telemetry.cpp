/*
 * Exports the metrics in rounds. The loop waits out the interval, has a background thread collect
 * and serialize what changed, and passes the outcome to Flush, which sends it and raises OnFlush.
 * Going to the background ends the loop and exports once more; Resume starts a new one. What a
 * destroyed object could not send waits in a static list, which the next Flush of a later object
 * empties.
 */
#include "platform/telemetry/platform_telemetry.h"

#include "engine/core/delay.h"
#include "engine/core/guard.h"
#include "engine/core/ref.h"
#include "foundation/values/generators.h"

namespace platform {

static Tags GlobalAttributes(const Identification& identification, PlatformType platformType,
                             const Tags& additional) {
  Tags tags{{"game_id", identification.ProjectId},
            {"sdk_environment", std::string(core::Name(identification.Environment))},
            {"platform", std::string(core::Name(platformType))},
            {"game_version", identification.GameVersion},
            {"sdk_version", identification.PlatformVersion}};
  // emplace leaves an existing key alone and reports that, so an additional tag "platform" throws
  // out of the constructor instead of replacing the built-in value.
  for (const auto& [key, value] : additional)
    if (!tags.emplace(key, value).second)
      throw core::DuplicateKey("The telemetry has a global tag " + key + " of its own");
  return tags;
}

static std::shared_ptr<IPlatformLogger> Labelled(std::shared_ptr<IPlatformLogger> logger) {
  logger->WithPrefix("[Telemetry]");
  return logger;
}

double PlatformTelemetry::SampleSubject() {
  // Initialized on the first call and kept, so objects built with the default argument share one
  // decision and a restarted session doesn't draw again.
  static const double subject = foundation::RandomGenerator().GenerateRandom();
  return subject;
}

// Members are initialized in the order of the class: Options and _logger must stay ahead of the
// metrics, client, binding and game metrics, which use them.
PlatformTelemetry::PlatformTelemetry(TelemetryOptions options, const Identification& identification,
                                     ApplicationEvents& applicationEvents,
                                     std::shared_ptr<IPlatformNetworking> networking,
                                     std::shared_ptr<PlatformThreading> threading,
                                     std::shared_ptr<IPlatformLogger> logger, PlatformType platformType,
                                     double sampleSubject)
    : Options(std::move(options)),
      _logger(Labelled(std::move(logger))),
      _threading(std::move(threading)),
      _sampleSubject(sampleSubject),
      _metrics(std::make_shared<PlatformMetrics>(
          GlobalAttributes(identification, platformType, Options.AdditionalGlobalTags), _logger)),
      _serviceName(identification.TenantId()),
      _client(std::move(networking), _logger),
      _binding(std::make_shared<TelemetryBinding>(_metrics, _logger)),
      _gameMetrics(_metrics, _logger->Extend(), Options.GameMetrics) {
  UpdateSamplingRate(Options.SamplingRate);
  applicationEvents.ApplicationEnteredBackground.Add<&PlatformTelemetry::OnApplicationEnteredBackground>(
      this);
  applicationEvents.ApplicationEnteredForeground.Add<&PlatformTelemetry::Resume>(this);
  StartLoop();
}

// Metrics that earlier PlatformTelemetry objects hadn't exported when they were destroyed. The next one sends
// them, so that a restart of the session loses nothing.
static std::vector<std::string>& LeftBodies() {
  static std::vector<std::string> bodies;
  return bodies;
}

PlatformTelemetry::~PlatformTelemetry() {
  _loop.Cancel();
  if (!IsEnabled()) return;
  // Serializing can throw, and an exception that left the destructor would end the program.
  core::Guarded("Keeping metrics for the next platform", [this] {
    if (Export left = Collector()(); !left.metrics.empty()) LeftBodies().push_back(std::move(left.body));
  });
}

bool PlatformTelemetry::IsEnabled() const {
  // The comparison is strict, so a rate of 0 excludes even a subject of 0. With a rate of 0.25, a
  // subject of 0.2 exports and 0.25 doesn't.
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
    // The interval is read anew in each round, so a change counts after the current wait. 10,000
    // gives 10 seconds, and a negative interval counts as 0.
    co_await core::RealDelay(std::max(Options.FlushInterval, 0) / 1000.0, token);
    // The loop goes on while disabled, so that a higher rate starts the exports without a restart.
    if (!IsEnabled()) continue;
    const auto collected = _threading->Dispatch(Collector(), onWorker);
    // This object may be gone when the worker ends. The collected metrics won't be handed out a
    // second time, so their body then goes to LeftBodies.
    const core::Ref<PlatformTelemetry> self(this);
    collected.Then([self](const core::Task<Export>& ended) {
      if (self) return self->Flush(ended);
      if (ended.HasSucceeded() && !ended.Get().metrics.empty()) LeftBodies().push_back(ended.Get().body);
    });
    // Waiting here keeps two collections of the loop from overlapping.
    co_await collected.Ended();
  }
}

// The returned function may run on any thread, and after this object is gone.
std::function<PlatformTelemetry::Export()> PlatformTelemetry::Collector() const {
  // Captures shared ownership and a copy, not this, which may be destroyed before the function
  // runs.
  return [metrics = _metrics, serviceName = _serviceName] {
    Export changed{metrics->GetDirtyMetrics(), {}};
    if (!changed.metrics.empty()) changed.body = json::Write(wire::RequestBody(serviceName, changed.metrics));
    return changed;
  };
}

void PlatformTelemetry::Flush(const core::Task<Export>& collected) {
  try {
    // The list is emptied as it is read, so each body is handed over once. This comes before Get,
    // so a failed collection doesn't hold the older bodies back.
    for (std::string& body : std::exchange(LeftBodies(), {})) _client.SendFlush(std::move(body)).Forget();
    const auto& [metrics, body] = collected.Get();
    if (metrics.empty()) return;
    _logger->LogInfo("Flushing {0} metrics.", {metrics.size()});
    _client.SendFlush(body).Forget();
    OnFlush(metrics);
  } catch (const std::exception& error) {  // the next export may do better
    _logger->LogError(error, "Could not export metrics");
  }
}

void PlatformTelemetry::OnApplicationEnteredBackground() {
  _gameMetrics.EndTrackingSessionTime();
  _gameMetrics.UnregisterCallbacks();
  _loop.Cancel();
  // Flush reads the result within this call, so no background thread is asked for here, unlike in
  // the loop.
  if (IsEnabled()) Flush(_threading->Dispatch(Collector()));
}

void PlatformTelemetry::Resume() {
  // A loop that still runs is kept; a second one would double the exports.
  if (_loop.IsCancelled()) StartLoop();
  _gameMetrics.UpdatePlatformManagedMetrics();
}

}  // namespace platform
