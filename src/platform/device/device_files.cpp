#include "platform/device/device_files.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "foundation/security/crypto.h"

namespace platform {

std::string AndroidId() {
  const std::filesystem::path folder = core::Folders::Data() / "device", file = folder / "android_id";
  std::string id;
  try {
    id = core::ReadFile(file).value_or("");
    if (!id.empty()) return id;
    id = foundation::RandomHex(8);
    std::filesystem::create_directories(folder);
    core::ReplaceFile(file, id);
  } catch (const std::exception& error) {
    logging::Warning("The device will have another id next time: {reason}", {error.what()});
  }
  return id;
}

std::vector<std::string> InstalledPackages(const std::vector<std::string>& packageNames) try {
  std::vector<std::string> installed;
  const auto text = core::ReadFile(core::Folders::Data() / "device-apps.json");
  if (!text) return installed;
  const json::Value names = json::Parse(*text, "device-apps.json");
  for (const json::Value& name : names.Items())
    if (std::ranges::find(packageNames, name.Text()) != packageNames.end()) installed.push_back(name.Text());
  return installed;
} catch (const core::Error& error) {
  logging::Error(error, "The device's apps can't be read");
  return {};
}

}  // namespace platform
