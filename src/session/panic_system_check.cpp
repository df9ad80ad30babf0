/*
 * Fetches a remote notice and hands it to a PanicSystem, which is given the popups to show it
 * with. `Run` starts `Refresh` unless an earlier check got its answer. `Refresh` passes
 * `FetchNotice` as the loader, and this holds an enabled notice back until a system dialog can
 * appear. The flag `hasAnswer` travels down to `Fetch` and back, so that `Refresh` can tell a
 * failed request from an answer without a notice.
 */
#include "session/panic_system_check.h"

#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "foundation/modules/panic_system.h"
#include "foundation/network/url_opener.h"
#include "platform/configuration/configuration_manager.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace session {

using foundation::PanicSystem;
using platform::ConfigSource;
using platform::ObservabilityToolsWrapper;

// Doesn't use the copy on this device, which might bring back an old notice.
static core::Task<json::Value> Fetch(std::shared_ptr<platform::ConfigurationManager> configuration,
                                     std::string scope, core::CancelToken token,
                                     std::shared_ptr<bool> hasAnswer) {
  platform::ConfigurationManager::Names names{scope};
  platform::GetScopesArguments arguments;
  arguments.CancellationToken = std::move(token);
  const auto result =
      co_await configuration->FetchScopes(std::move(names), ConfigSource::Remote, std::move(arguments));
  *hasAnswer = result.IsSuccessful();
  // A successful answer that lacks the scope gives null, but still counts as an answer, so later
  // calls of `Run` don't ask again.
  const auto* found = *hasAnswer ? result.Value().GetConfigScope(scope) : nullptr;
  co_return found ? found->RawScope : json::Value();
}

core::Task<json::Value> PanicSystemCheck::FetchNotice(
    std::shared_ptr<platform::ConfigurationManager> configuration, std::string scope, core::CancelToken token,
    std::shared_ptr<bool> hasAnswer) {
  json::Value notice =
      co_await Fetch(std::move(configuration), std::move(scope), token, std::move(hasAnswer));
  // The wait comes before the return, so the PanicSystem doesn't see the notice until there is
  // room for it. A disabled notice returns at once.
  if (notice["Enabled"] == json::Value(true)) co_await WaitForAnAlertSlot(token);
  co_return notice;
}

core::Task<> PanicSystemCheck::WaitForAnAlertSlot(core::CancelToken token) {
  constexpr double interval = 0.25, longest = 60;
  // The slot is checked before the time, so a free slot costs no delay. Otherwise it is checked
  // again about every quarter of a second.
  for (const double start = core::Time::Real(); !CanPresentAlert();) {
    if (core::Time::Real() - start >= longest) {
      ObservabilityToolsWrapper::RecordException(
          core::InvalidOperation("No native alert slot after 60s, showing the panic popup anyway"),
          {{"message", "Panic popup held back by another presented view controller"}, {"handled", "true"}});
      // Giving up is a normal return, not an error, so the notice is still delivered.
      co_return;
    }
    co_await core::RealDelay(interval, token);
  }
}

bool PanicSystemCheck::CanPresentAlert() try {
  return !_canPresentAlert || _canPresentAlert();
} catch (const std::exception& error) {
  ObservabilityToolsWrapper::RecordException(
      error, {{"message", "Native alert slot check failed"}, {"handled", "true"}});
  // Without the callback, later calls answer true. A failing check is therefore recorded once and
  // can't hold the notice back.
  _canPresentAlert = nullptr;
  return true;
}

void PanicSystemCheck::Run(std::shared_ptr<platform::ConfigurationManager> configuration) {
  if (!_isDone && configuration) Refresh(std::move(configuration)).Forget();
}

core::Task<> PanicSystemCheck::Refresh(std::shared_ptr<platform::ConfigurationManager> configuration) {
  // A new check replaces one that is still running. The source must be new as well, because the
  // old one stays cancelled.
  _run.Cancel();
  _run = core::CancelSource();
  const core::CancelToken run = _run.Token();
  const auto hasAnswer = std::make_shared<bool>(false);
  const auto system = core::Make<PanicSystem>(
      [this, configuration, hasAnswer](std::string_view scope, core::CancelToken token) {
        return FetchNotice(configuration, std::string(scope), std::move(token), hasAnswer);
      },
      foundation::NativePopups(_popups),
      std::make_shared<foundation::EngineUrlOpener>(device::MakeAddressOpener()));
  try {
    co_await system->Refresh(run);
    // A cancelled check leaves `_isDone` alone, as a newer one may have set it. A failed request
    // keeps it false, which lets the next `Run` try again.
    if (!run.IsCancelled()) _isDone = *hasAnswer;
  } catch (const core::Cancelled&) {
  } catch (const core::Error& error) {
    logging::Error(error, "Panic system refresh failed");
    ObservabilityToolsWrapper::RecordException(
        error, {{"message", "Panic system refresh failed"}, {"handled", "true"}});
  }
}

}  // namespace session
