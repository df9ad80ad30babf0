#pragma once

#include "backend/routes.h"
#include "backend/services.h"

namespace backend {

// Each stands in a file of its own.
void AddConnectorHandler(Routes& routes, Services& services);
void AddMetagameHandler(Routes& routes, Services& services);
void AddPlayerHandler(Routes& routes, Services& services);

inline void AddHandlers(Routes& routes, Services& services) {
  AddConnectorHandler(routes, services);
  AddMetagameHandler(routes, services);
  AddPlayerHandler(routes, services);
}

}  // namespace backend
