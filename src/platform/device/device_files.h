#pragma once

namespace platform {

// Returns the device's id: a random number, which is created at the first call and stored in the data folder.
std::string AndroidId();

// Returns those of `packageNames` that are installed. The file device-apps.json in the data folder lists the
// installed packages: ["com.example.app"].
std::vector<std::string> InstalledPackages(const std::vector<std::string>& packageNames);

}  // namespace platform
