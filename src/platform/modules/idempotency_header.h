#pragma once

#include "platform/api/i_platform_networking.h"

namespace platform {

// Returns the header that makes a request count once, however often it is sent, and only for the current
// player. Use it if sending the request twice would do harm or be refused: the networking repeats requests
// whose answer was lost.
NameValues IdempotencyHeader(const std::string& accountId);

}  // namespace platform
