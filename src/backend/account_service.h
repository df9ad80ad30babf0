#pragma once

#include "backend/http_service.h"

namespace backend {

class Controls;

// Creates and authenticates the platform's accounts, each under the id that the player's device chose. One
// JSON file an account. Answers the remote configuration, too.
std::unique_ptr<HttpService> MakeAccountService(const std::string& host, uint16_t port,
                                                std::filesystem::path folder, const Controls& controls);

}  // namespace backend
