#pragma once

namespace device {

// Starts a program of the system, given with its arguments, and doesn't wait for it. Returns why it couldn't
// be started, or an empty text.
std::string StartProgram(std::vector<std::string> command);

}  // namespace device
