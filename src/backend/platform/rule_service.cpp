#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"

namespace backend {

// By what rules games answer what players do: liveops/rules.json, as operators wrote it.
void AddRuleService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/api/v1/bundles/[^/]+/rules",
             JsonRoute([file = platform->content / "liveops" / "rules.json"](const httplib::Request&) {
               try {
                 return json::ParseFile(file);
               } catch (const core::Error& error) {  // somebody is at it: clients ask again
                 throw core::InvalidOperation(error.what());
               }
             }));
}

}  // namespace backend
