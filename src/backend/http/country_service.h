#pragma once

#include "backend/http/http_service.h"

namespace backend {

inline constexpr const char* kCountry = "ES";  // the country of this back end

// Tells clients in which country they are: always kCountry, as the back end can't tell where they are.
std::unique_ptr<HttpService> MakeCountryService(const std::string& host, uint16_t port);

}  // namespace backend
