/*
 * Answers health checks with an empty object, using neither request nor services.
 */
#include "backend/handlers/handlers.h"

namespace backend {

void AddConnectorHandler(Routes& routes, Services&) {
  routes.Add("connector.healthCheckHandler.healthCheck", [](const Request&) { return json::Object(); });
}

}  // namespace backend
