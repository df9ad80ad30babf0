#pragma once

#include "platform/api/i_platform_networking.h"

namespace platform {

// The header with which a request counts once, however often it is sent, and only for who plays now. For what a second
// time would do more, or be refused: the networking repeats a request whose answer was lost.
NameValues OnlyOnce(const std::string& accountId);

}  // namespace platform
