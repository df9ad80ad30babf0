#include "backend/controls.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"

namespace backend {

void AddConfigurationService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/v1/configurations", JsonRoute([platform](const httplib::Request& request) {
               json::Value found = json::Object();
               const auto [first, last] = request.params.equal_range("configurationScopes");
               for (const auto& [key, scope] : std::ranges::subrange(first, last))
                 if (const json::Value content = platform->controls.Scope(scope); content.IsObject())
                   found.Set(scope, content);
               return json::Object({{"configurations", found}});
             }));
}

}  // namespace backend
