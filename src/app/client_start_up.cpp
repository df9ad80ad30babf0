/*
 * Gives each running client a data folder of its own and then starts the tools that write to it.
 * ClaimDataFolder has to run before StartClientTools, because the path of the crash reports is
 * taken from the data folder at that moment.
 */
#include "app/client_start_up.h"

#include "engine/core/application.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"
#include "foundation/device/build_info.h"
#include "foundation/device/region.h"
#include "foundation/modules/gdpr_helper.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "platform/analytics/analytics_module.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"

namespace app {

static std::string FirstInstallId() {
  const auto platform = platform::OrvanePlatform::Registered();
  // Without a registered platform, or with analytics of another type, the id is an empty string.
  const auto module =
      platform ? std::dynamic_pointer_cast<platform::AnalyticsModule>(platform->Analytics) : nullptr;
  return module ? module->FirstInstallId() : "";
}

core::FileLock ClaimDataFolder(std::chrono::milliseconds patience) {
  constexpr const char* services = "environment.json";
  // Allocated and never deleted, so that no destructor releases the locks while the process shuts
  // down.
  static auto& claimed = *new std::vector<core::FileLock>;  // held until this process ends
  const std::filesystem::path shared = core::Folders::Data();
  // Shared by the clients that run at once, and returned so that the caller decides how long to
  // hold it.
  core::FileLock games(shared / "games");
  if (!games.Share(std::chrono::minutes(1)))  // the last game's services are still ending
    throw core::InvalidOperation("the services of an earlier game don't end: " +
                                 (shared / "rudara-backend.log").string() + " may say why");
  std::filesystem::path own = shared;
  // Tries the shared folder first, then client2, client3 and so on, until one isn't in use.
  for (int number = 2;; ++number) {
    core::FileLock lock(own / "in_use");
    // Only the first try waits: exchange hands over the patience and leaves zero for the folders
    // after it.
    if (lock.Take(std::exchange(patience, {}))) {
      claimed.push_back(std::move(lock));
      break;
    }
    own = shared / ("client" + std::to_string(number));
    // True only if the folder is new, so the permissions of an existing one stay as they are.
    if (std::filesystem::create_directories(own))
      std::filesystem::permissions(own, std::filesystem::perms::owner_all);
  }
  if (own == shared) return games;
  // A link from an earlier run may still be here, and create_symlink fails if the name is taken.
  std::filesystem::remove(own / services);
  std::filesystem::create_symlink(shared / services, own / services);  // linked, as the ports may change
  core::Folders::SetData(own);
  return games;
}

void StartClientTools() {
  foundation::EngineMainThreadDispatcher::Initialize();
  // The hooks are set before Initialize is called. FirstInstallId is handed over as a function and
  // isn't called here.
  platform::FirebaseWrapper::Use(
      {.sdk = platform::MakeCrashReportFile(core::Folders::Data() / "crash_reports.jsonl"),
       .regionId = foundation::Region::Id,
       .firstInstallId = FirstInstallId,
       .quit = core::Application::Quit});
  platform::ObservabilityToolsWrapper::Initialize();
  platform::ObservabilityToolsWrapper::InitializeLibs().Forget();
  foundation::BuildInfo::Initialize();
  foundation::GDPRHelper::Initialize();
}

}  // namespace app
