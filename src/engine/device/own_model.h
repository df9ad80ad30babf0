#pragma once

namespace device {

// What the program passes for from the next Information::Read on, in place of the host's name.
void SetOwnModel(std::string model);

}  // namespace device
