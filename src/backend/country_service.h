#pragma once

#include "backend/http_service.h"

namespace backend {

// Answers every GET with the country from which it came. On one machine that is always the same.
std::unique_ptr<HttpService> MakeCountryService(const std::string& host, uint16_t port);

}  // namespace backend
