/*
 * Keeps a snapshot of the device and turns it into JSON for analytics. Refresh fills the snapshot
 * from the reader function, in the constructor and again on each return to the foreground, while
 * the graphics data stay as they were passed in. Settings reports the last snapshot, but reads the
 * processor's name and frequency from the system at each call. The search for installed apps
 * doesn't use the snapshot and runs on demand.
 */
#include "platform/device/platform_device_info.h"

#include "engine/core/log.h"

namespace platform {

static PlatformType TypeOf(device::Platform platform) {
  switch (platform) {
    case device::Platform::Android: return PlatformType::Android;
    case device::Platform::IPhone: return PlatformType::iOS;
    case device::Platform::LinuxServer: break;
  }
  // LinuxServer and values outside the enumeration end up here. As the switch has no default, a
  // compiler can warn when a new platform isn't handled.
  return PlatformType::Linux;
}

PlatformDeviceInfo::PlatformDeviceInfo(ApplicationEvents& applicationEvents, GraphicsInfo graphics, Read read,
                                       InstalledPackages installedPackages)
    : _graphics(std::move(graphics)),
      _read(std::move(read)),
      _installedPackages(std::move(installedPackages)) {
  // This must come before the log line, which reads System and Region. The Android id is already
  // there, since members are initialized before the constructor's body runs.
  Refresh();
  applicationEvents.ApplicationEnteredForeground.Add<&PlatformDeviceInfo::Refresh>(this);
  logging::Information("[DeviceInfo] Running on {platform} v{version} API level {api} ({language})",
                       {core::Name(System.Platform), System.Version,
                        System.Android ? System.Android->APILevel : 0, Region.LanguageCode});
}

// Replaces System and Region as a whole, so no value of an earlier reading is left among them.
void PlatformDeviceInfo::Refresh() {
  const device::Information device = _read();
  System = {TypeOf(device.platform), device.systemVersion, device.memoryMegabytes, _graphics.deviceName, {}};
  // System.Android is filled in for Android only, so its users test it first, as the constructor's
  // log line does when it falls back to API level 0. The id was read once at construction and
  // stays the same over all refreshes.
  if (System.Platform == PlatformType::Android)
    System.Android = {
        .APILevel = device.apiLevel, .Brand = "Desktop", .Device = device.model, .AndroidId = _androidId};
  Region = {device.region, device.language, device.timeZone};
  Model = device.model;
  _processors = device.processors;
}

std::vector<OrvaneApp> PlatformDeviceInfo::FetchInstalledOrvaneApps() const {
  std::vector<OrvaneApp> installed;
  std::vector<std::string> names;
  for (const OrvaneApp& app : MavAppsInfo::Apps()) names.push_back(app.PackageName);
  // The table's package names go out, the installed ones come back, and each is matched to its
  // table entry again. Names that aren't in the table are dropped. The result holds copies, in the
  // order in which the names came back.
  for (const std::string& name : _installedPackages(names))
    if (const OrvaneApp* const app = MavAppsInfo::AppByPackageName(name)) installed.push_back(*app);
  return installed;
}

// Returns the value of an entry such as "model name : x", for the first processor.
static std::string ProcessorEntry(std::string_view name) {
  // Stops at the first line that starts with `name` and contains ": ", and returns what follows:
  // "cpu MHz : 2400.125" gives "2400.125". If the file can't be opened or has no such line, the
  // result is empty.
  std::ifstream file("/proc/cpuinfo");
  for (std::string line; std::getline(file, line);)
    if (const size_t colon = line.find(": "); colon != line.npos && line.starts_with(name))
      return line.substr(colon + 2);
  return {};
}

// The constants describe the graphics interface that the renderer asks for.
json::Value PlatformDeviceInfo::Settings() const {
  // The frequency is cut to whole megahertz: atoi makes 2400 of "2400.125", and 0 of the empty
  // text that a missing entry gives.
  return json::Object({{"operatingSystem", std::string(core::Name(System.Platform)) + " " + System.Version},
                       {"systemMemorySize", System.TotalMemorySize},
                       {"processorCount", _processors},
                       {"processorFrequency", std::atoi(ProcessorEntry("cpu MHz").c_str())},
                       {"processorType", ProcessorEntry("model name")},
                       {"supportsInstancing", true},
                       {"supportsShadows", true},
                       {"graphicsDeviceName", _graphics.deviceName},
                       {"graphicsDeviceType", "OpenGLCore"},
                       {"graphicsDeviceVendor", _graphics.vendor},
                       {"graphicsDeviceVersion", _graphics.version},
                       {"graphicsMemorySize", _graphics.memorySize},
                       {"graphicsMultiThreaded", false},
                       {"graphicsShaderLevel", 40},
                       {"maxTextureSize", _graphics.maxTextureSize},
                       {"maxCubemapSize", _graphics.maxCubemapSize},
                       {"supports2DArrayTextures", true},
                       {"supports3DRenderTextures", true},
                       {"supports3DTextures", true},
                       {"supportedRenderTargetCount", 8},
                       {"supportsComputeShaders", false},
                       {"supportsCubemapArrayTextures", false},
                       {"supportsSeparatedRenderTargetsBlend", false},
                       {"supportsSetConstantBuffer", true},
                       {"supportedTextureFormat", "RGB24,RGBA32,R8"},
                       {"supportedRenderTextureFormat", "ARGB32,Depth"},
                       {"deviceModel", Model}});
}

void PlatformDeviceInfo::EnableAnalytics(IAnalytics& analytics) const {
  // Works on its own copy of the settings, so the screen's values and the device group appear in
  // this event but not in what Settings returns to others.
  json::Value parameters = Settings();
  parameters.Set("screenDPI", _graphics.screenDpi);
  parameters.Set("screenHeight", _graphics.screenHeight);
  parameters.Set("screenWidth", _graphics.screenWidth);
  // With the brand set by Refresh, a model "X1" gives "Desktop X1". On other platforms the value
  // is a single space.
  parameters.Set("androidDeviceGroupName",
                 System.Android ? System.Android->Brand + " " + System.Android->Device : " ");
  analytics.LogEvent("DeviceParameters", parameters);
}

}  // namespace platform
