#pragma once

namespace logging {

// The longest text among a line's values, and of an error's words; what is longer is cut. Strangers can make a server
// log what they send. Until then all stays whole.
void CutTexts(size_t longest);

}  // namespace logging
