#pragma once

namespace platform {

// How a list counts its items: 4 is "iv" in "lower-roman", "δ" in "lower-greek". Nothing stands for 0.
std::string ConvertToAlphaNumber(int number, std::string_view style);

}  // namespace platform
