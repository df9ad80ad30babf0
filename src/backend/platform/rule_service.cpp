#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"

namespace backend {

// By what rules games answer what players do: liveops/rules.json, as operators wrote it.
void AddRuleService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/api/v1/bundles/[^/]+/rules",
             JsonRoute([file = platform->content / "liveops" / "rules.json"](const httplib::Request&) {
               return OperatorsFile(file);
             }));
}

}  // namespace backend
