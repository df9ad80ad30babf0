#pragma once

#include "engine/core/enumeration.h"

namespace platform {

ENUM(OrvaneAppPlatform, int32_t, iOS, Android)

// One of the maker's apps.
struct OrvaneApp {
  std::string BundleId, PackageName, ProjectId;
  std::vector<std::string> UrlSchemes;
  OrvaneAppPlatform Platform = OrvaneAppPlatform::iOS;

  std::string ToString() const;
  bool operator==(const OrvaneApp&) const = default;
};

// All of the maker's apps. Look-ups return the first match, or null.
struct MavAppsInfo {
  static const std::vector<OrvaneApp>& Apps();
  static const OrvaneApp* AppByProjectId(std::string_view id);
  static const OrvaneApp* AppByBundleId(std::string_view id);
  static const OrvaneApp* AppByPackageName(std::string_view name);
  static const OrvaneApp* AppByScheme(std::string_view scheme);
};

}  // namespace platform
