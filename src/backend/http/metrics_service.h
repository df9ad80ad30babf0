#pragma once

#include "backend/http/http_service.h"

namespace backend {

// Takes what clients report of their connections: POST /client. Each is printed as a JSON line.
std::unique_ptr<HttpService> MakeMetricsService(const std::string& host, uint16_t port,
                                                std::function<void(const std::string&)> print);

}  // namespace backend
