#pragma once

#include "backend/http/http_service.h"

namespace backend {

inline constexpr const char* kCountry = "ES";  // where this back end stands

// Answers every GET with the country from which it came. On one machine that is always the same.
std::unique_ptr<HttpService> MakeCountryService(const std::string& host, uint16_t port);

}  // namespace backend
