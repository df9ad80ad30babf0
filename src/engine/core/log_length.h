#pragma once

namespace logging {

// Limits the length in bytes of each text value and error message in the log, because strangers can make a
// server log what they send. By default, there is no limit.
void LimitTextLength(size_t longest);

}  // namespace logging
