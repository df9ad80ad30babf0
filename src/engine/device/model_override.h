#pragma once

namespace device {

// Sets the model that Information::Read reports from now on, instead of the host's name.
void OverrideModel(std::string model);

}  // namespace device
