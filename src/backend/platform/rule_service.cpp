#include "backend/platform/json_route.h"
#include "backend/platform/liveops_files.h"
#include "backend/platform/platform_services.h"

namespace backend {

// The rules by which games and the platform react to players: liveops/rules.json, as operators wrote it.
void AddRuleService(httplib::Server& server, const SharedPlatform& platform) {
  for (const char* asker : {"bundles", "tenants"})
    server.Get(std::string("/api/v1/") + asker + "/[^/]+/rules",
               JsonRoute([platform](const httplib::Request&) { return platform->liveops->Get()->rules; }));
}

}  // namespace backend
