#pragma once

namespace device {

// Starts one of the system's programs, with its arguments behind it, and doesn't wait for it. Says what kept it from
// starting, or nothing.
std::string StartProgram(std::vector<std::string> command);

}  // namespace device
