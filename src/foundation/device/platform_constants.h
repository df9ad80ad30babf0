#pragma once

#include "engine/core/folders.h"

namespace foundation {

struct PlatformConstants {
  static constexpr std::string_view ISODateFormat = "yyyy-MM-ddTHH:mm:ssZ";

  static std::string PlatformAssetsPath() {
    return (core::Folders::Content() / "OrvanePlatformSDK").string();
  }
  static std::string PlatformFilesPath() { return (core::Folders::Data() / "OrvanePlatformSDK").string(); }
};

}  // namespace foundation
