/*
 * Holds a fixed table of apps and searches it by project id, bundle id, package name or URL
 * scheme. The table is built from short names at the first use. Each look-up scans it from the
 * front with its own test and hands out a pointer into the table itself.
 */
#include "platform/device/orvane_app.h"

#include "engine/core/text.h"

namespace platform {

namespace {

OrvaneApp App(const std::string& name) {
  // "courtfall" becomes the bundle id and package name "com.orvaneworks.courtfall", the project id
  // "courtfall" and the single scheme "courtfall". Platform isn't given, so it keeps its default,
  // iOS.
  return {"com.orvaneworks." + name, "com.orvaneworks." + name, name, {name}};
}

template <class Fits>
const OrvaneApp* First(Fits fits) {
  // This must stay a reference: the returned pointer leads into the static table, whereas a local
  // copy would be gone on return.
  const auto& apps = MavAppsInfo::Apps();
  const auto found = std::ranges::find_if(apps, fits);
  return found == apps.end() ? nullptr : &*found;
}

}  // namespace

std::string OrvaneApp::ToString() const {
  return "BundleId=" + BundleId + ", PackageName=" + PackageName + ", ProjectId=" + ProjectId +
         ", Platform=" + std::string(core::Name(Platform)) + ", Url schemes=" + core::Join(UrlSchemes, ",");
}

const std::vector<OrvaneApp>& MavAppsInfo::Apps() {
  static const std::vector<OrvaneApp> apps = {
      App("courtfall"),  App("harborline"), App("tilewright"), App("emberfield"),  App("quizmarrow"),
      App("driftkart"),  App("hollowkeep"), App("beeyard"),    App("wordlantern"), App("skyferry"),
      App("pocketrink"), App("gardenloop"), App("dustrunner")};
  return apps;
}

const OrvaneApp* MavAppsInfo::AppByProjectId(std::string_view id) {
  return First([id](const OrvaneApp& app) { return app.ProjectId == id; });
}
const OrvaneApp* MavAppsInfo::AppByBundleId(std::string_view id) {
  return First([id](const OrvaneApp& app) { return app.BundleId == id; });
}
const OrvaneApp* MavAppsInfo::AppByPackageName(std::string_view name) {
  return First([name](const OrvaneApp& app) { return app.PackageName == name; });
}
const OrvaneApp* MavAppsInfo::AppByScheme(std::string_view scheme) {
  return First([scheme](const OrvaneApp& app) { return std::ranges::count(app.UrlSchemes, scheme) > 0; });
}

}  // namespace platform
