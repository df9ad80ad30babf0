/*
 * Times the named steps of a start and sends them to analytics, using a stopwatch that can be
 * paused. SetupMode opens a recording if the configuration allows it, and without one no step is
 * registered. Steps seen before InjectAnalytics wait in NotSent. Later ones are sent at once, and
 * those still open are kept in PartiallySent. After RegisterLoadingEnded the recording stays until
 * the last open step has ended.
 */
#include "session/startup_loading_time.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "foundation/security/unique_id.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace session {

static std::string GetKey(const std::string& className, const std::string& methodName) {
  return className + "_" + methodName;
}

int64_t StartupLoadingTime::Now() {
  using namespace std::chrono;
  // A steady clock doesn't jump when the device's time is changed. Only differences between its
  // values mean anything.
  return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

StartupLoadingTime::StartupLoadingTime(
    std::shared_ptr<const configuration::IClientConfigProvider> configuration, Milliseconds now)
    : _configuration(std::move(configuration)), _now(std::move(now)) {}

void StartupLoadingTime::SetupMode(bool isRestarting, int64_t elapsed) {
  // The old recording and analytics go even if measuring is off, so InjectAnalytics has to be
  // called again after each SetupMode.
  _recording.reset();
  _analytics = nullptr;
  if (!IsEnabled()) return;
  _recording = Recording{.SessionId = foundation::UniqueId::Generate().ToString(),
                         .IsRestarting = isRestarting,
                         .Elapsed = elapsed,
                         .RunningSince = _now()};
  // With 1,200 ms already elapsed, this step runs from 0 to 1,200 and the next one starts at 1,200
  // or later.
  if (elapsed > 0) {
    const TimeDetails before{"AppDelegate", "InitializeCoreDependencies", 0, elapsed};
    _recording->NotSent[GetKey(before.ClassName, before.MethodName)] = before;
  }
  platform::ObservabilityToolsWrapper::AddSessionProperty("LastStartupAnalyticsSessionId",
                                                          _recording->SessionId);
}

void StartupLoadingTime::ReEvaluateAfterConfigLoaded() {
  // This can only stop a recording. If the loaded configuration switches measuring on, it takes
  // effect at the next SetupMode.
  if (!IsEnabled()) _recording.reset();
}

void StartupLoadingTime::InjectAnalytics(std::shared_ptr<analytics::RudaraAnalytics> analytics) {
  _analytics = std::move(analytics);
  if (!_recording) return;
  for (auto& [key, details] : std::exchange(_recording->NotSent, {})) {
    SendStart(details);
    // An open step moves on to PartiallySent, where its end will find the start time.
    if (details.EndingAtMilliseconds)
      SendEnd(details);
    else
      _recording->PartiallySent[key] = details;
  }
}

void StartupLoadingTime::RegisterMethodStart(const std::string& className, const std::string& memberName) {
  if (!_recording) return;
  if (_recording->HasEnded) {
    logging::Error(
        "Receiving method start analytics after Loading ended. Class: {className}. Method:{memberName}",
        {className, memberName});
    return;
  }
  const TimeDetails details{className, memberName, Elapsed(), std::nullopt};
  if (_analytics) SendStart(details);
  auto& steps = _analytics ? _recording->PartiallySent : _recording->NotSent;
  // If a step starts again while it is open, the first start time is kept.
  steps.try_emplace(GetKey(className, memberName), details);
}

void StartupLoadingTime::RegisterMethodEnd(const std::string& className, const std::string& memberName) {
  if (!_recording) return;
  const std::string key = GetKey(className, memberName);
  if (!_analytics) {
    // An end without a known start still gets an entry, with its start left empty.
    auto& details =
        _recording->NotSent.try_emplace(key, TimeDetails{className, memberName, {}, {}}).first->second;
    details.EndingAtMilliseconds = Elapsed();
    return;
  }
  TimeDetails details{className, memberName, {}, {}};
  const auto open = _recording->PartiallySent.find(key);
  if (open != _recording->PartiallySent.end()) {
    details = open->second;
    _recording->PartiallySent.erase(key);
  } else if (_recording->HasEnded) {
    logging::Error(
        "Receiving method end analytics after Loading ended. Class: {className}. Method:{memberName}",
        {className, memberName});
    return;
  }
  details.EndingAtMilliseconds = Elapsed();
  SendEnd(details);
  EndIfFinished();
}

void StartupLoadingTime::RegisterLoadingEnded() {
  if (!_recording) return;
  if (_recording->HasEnded) logging::Error("Triggered multiple LoadingEnded");
  _recording->HasEnded = true;
  if (_analytics)
    _analytics->LogStartupLoadingEnded(_recording->SessionId, _recording->IsRestarting, Elapsed());
  EndIfFinished();
}

void StartupLoadingTime::EndIfFinished() {
  // Callers must not touch _recording after this, as it may be gone.
  if (_recording->HasEnded && _recording->PartiallySent.empty()) _recording.reset();
}

int64_t StartupLoadingTime::Elapsed() const {
  // Needs a recording. With 500 saved, running since 2,000 and now at 2,300, the result is 800.
  // While paused it stays at 500.
  return _recording->Elapsed + (_recording->RunningSince ? _now() - *_recording->RunningSince : 0);
}

void StartupLoadingTime::ResumeMeasureTime() {
  // Ignored while already running, or the time since the last resume would be lost.
  if (_recording && !_recording->RunningSince) _recording->RunningSince = _now();
}

void StartupLoadingTime::StopMeasureTime() {
  if (!_recording) return;
  // The running stretch is added before RunningSince is cleared. Stopping twice adds nothing.
  _recording->Elapsed = Elapsed();
  _recording->RunningSince.reset();
}

void StartupLoadingTime::SendStart(const TimeDetails& details) const {
  _analytics->LogStartupMethodStart({_recording->SessionId, details.ClassName, details.MethodName,
                                     _recording->IsRestarting, details.StartingAtMilliseconds});
}

void StartupLoadingTime::SendEnd(const TimeDetails& details) const {
  const auto& [className, methodName, start, end] = details;
  // The duration is -1 if either time is unknown. A start of 0 counts as known, as the test is for
  // presence.
  _analytics->LogStartupMethodEnd(
      {_recording->SessionId, className, methodName, _recording->IsRestarting, start}, end,
      start && end ? *end - *start : -1);
}

}  // namespace session
