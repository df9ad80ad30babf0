#pragma once

#include "backend/http/http_service.h"

namespace backend {

class CallPrinter;

// Takes what clients report of their connections: POST /client. Each is printed as a JSON line.
std::unique_ptr<HttpService> MakeMetricsService(const std::string& host, uint16_t port, CallPrinter& printer);

}  // namespace backend
