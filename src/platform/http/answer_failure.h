#pragma once

#include "platform/api/account_errors.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// Returns why the answer of one of the platform's services is of no use, or nullopt if it is fine. `missing`
// names what the answer lacks, if it lacks anything.
std::optional<PlatformAccountError> FailureOf(const NetworkResponse& response, std::string_view missing = {});

// Returns the `missing` argument for an answer that must contain an account: empty if `accountId` is a UUID.
// Any other id is as good as none, because it couldn't open the account at the next start.
std::string_view AccountIdFault(const std::string& accountId);

}  // namespace platform
