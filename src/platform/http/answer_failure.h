#pragma once

#include "platform/api/account_errors.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// Why an answer of one of the platform's services is of no use, if it is: the request failed, the body can't be read, or
// it lacks what was asked for, which `missing` then says.
std::optional<PlatformAccountError> FailureOf(const NetworkResponse& response, std::string_view missing = {});

// What an answer lacks that names this account. Only UUIDs can open an account at the next start.
std::string_view MissingAccount(const std::string& accountId);  // empty: nothing

}  // namespace platform
