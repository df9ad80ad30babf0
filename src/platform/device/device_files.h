#pragma once

namespace platform {

// What this device calls itself to all its apps: a random number, for as long as there is its data folder.
std::string AndroidId();

// Of these packages, those that device-apps.json in the data folder names as installed: ["com.example.app"].
std::vector<std::string> InstalledPackages(const std::vector<std::string>& packageNames);

}  // namespace platform
