#pragma once

namespace platform {

// Returns a list item's number in the list's style: 4 is "iv" in "lower-roman", "δ" in "lower-greek". Returns
// nothing for 0.
std::string ConvertToAlphaNumber(int number, std::string_view style);

}  // namespace platform
