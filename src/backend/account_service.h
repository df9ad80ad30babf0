#pragma once

#include "backend/http_service.h"

namespace backend {

// Creates and authenticates the platform's accounts, each under the id that the player's device chose. One
// JSON file an account.
std::unique_ptr<HttpService> MakeAccountService(const std::string& host, uint16_t port,
                                                std::filesystem::path folder);

}  // namespace backend
