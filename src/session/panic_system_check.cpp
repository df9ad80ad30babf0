#include "session/panic_system_check.h"

#include "engine/core/log.h"
#include "foundation/modules/panic_system.h"
#include "foundation/network/url_opener.h"
#include "platform/configuration/configuration_manager.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace session {

using foundation::PanicSystem;
using platform::ConfigSource;

// Never what this device remembers: an old notice would come back.
static core::Task<json::Value> Fetch(std::shared_ptr<platform::ConfigurationManager> configuration,
                                     std::string scope, core::CancelToken token,
                                     std::shared_ptr<bool> hasAnswer) {
  platform::ConfigurationManager::Names names{scope};
  platform::GetScopesArguments arguments;
  arguments.CancellationToken = std::move(token);
  const auto result =
      co_await configuration->FetchScopes(std::move(names), ConfigSource::Remote, std::move(arguments));
  *hasAnswer = result.IsSuccessful();
  const auto* found = *hasAnswer ? result.Value().GetConfigScope(scope) : nullptr;
  co_return found ? found->RawScope : json::Value();
}

void PanicSystemCheck::Run(std::shared_ptr<platform::ConfigurationManager> configuration) {
  if (!_isDone && configuration) Refresh(std::move(configuration)).Forget();
}

core::Task<> PanicSystemCheck::Refresh(std::shared_ptr<platform::ConfigurationManager> configuration) {
  const auto hasAnswer = std::make_shared<bool>(false);
  const auto system = core::Make<PanicSystem>(
      [configuration, hasAnswer](std::string_view scope, core::CancelToken token) {
        return Fetch(configuration, std::string(scope), std::move(token), hasAnswer);
      },
      foundation::NativePopups(_popups),
      std::make_shared<foundation::EngineUrlOpener>(device::MakeAddressOpener()));
  _panicSystem = system;
  try {
    co_await system->Refresh();
    if (_panicSystem == system) _isDone = *hasAnswer;
  } catch (const core::Cancelled&) {
  } catch (const core::Error& error) {
    logging::Error(error, "Panic system refresh failed");
    platform::ObservabilityToolsWrapper::RecordException(
        error, {{"message", "Panic system refresh failed"}, {"handled", "true"}});
  }
}

}  // namespace session
