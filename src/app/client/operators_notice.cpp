/*
 * Gives the panic system three things to work with: a way to fetch a configuration scope by name
 * as raw JSON, the game's native popups and an opener for addresses.
 */
#include "app/client/operators_notice.h"

#include "foundation/network/url_opener.h"
#include "platform/configuration/configuration_manager.h"

namespace app {

using foundation::PanicSystem;
using platform::ConfigurationManager;

// The scope is a string of its own because a coroutine outlives the call that starts it, and a
// view could dangle by the time the fetch ends.
static core::Task<json::Value> Fetch(std::shared_ptr<ConfigurationManager> configuration, std::string scope,
                                     core::CancelToken token) {
  ConfigurationManager::Names names{scope};
  platform::GetScopesArguments arguments;
  arguments.CancellationToken = std::move(token);
  const auto result = co_await configuration->FetchScopes(std::move(names), std::move(arguments));
  const auto* found = result.IsSuccessful() ? result.Value().GetConfigScope(scope) : nullptr;
  // A failed fetch and a missing scope both give an empty JSON value, not an exception.
  co_return found ? found->RawScope : json::Value();
}

std::shared_ptr<PanicSystem> CreatePanicSystem(std::shared_ptr<ConfigurationManager> configuration,
                                               std::shared_ptr<foundation::INativePopupHandler> popups) {
  return core::Make<PanicSystem>(
      [configuration](std::string_view scope, core::CancelToken token) {
        return Fetch(configuration, std::string(scope), std::move(token));
      },
      foundation::NativePopups(std::move(popups)),
      std::make_shared<foundation::EngineUrlOpener>(device::MakeAddressOpener()));
}

}  // namespace app
