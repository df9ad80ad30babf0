#include "app/client_start_up.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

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
  const auto module =
      platform ? std::dynamic_pointer_cast<platform::AnalyticsModule>(platform->Analytics) : nullptr;
  return module ? module->FirstInstallId() : "";
}

static bool Lock(int file, std::chrono::milliseconds patience) {
  const auto end = std::chrono::steady_clock::now() + patience;
  while (flock(file, LOCK_EX | LOCK_NB) != 0) {
    if (std::chrono::steady_clock::now() >= end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  return true;
}

void ClaimDataFolder(std::chrono::milliseconds patience) {
  constexpr const char* services = "environment.json";
  const std::filesystem::path shared = core::Folders::Data();
  std::filesystem::path own = shared;
  for (int number = 2;; ++number) {
    const int lock = open((own / "in_use").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (lock < 0) throw core::InvalidOperation("can't write to " + own.string());
    if (Lock(lock, std::exchange(patience, {}))) break;  // as long as this process lives
    close(lock);
    own = shared / ("client" + std::to_string(number));
    if (std::filesystem::create_directories(own))
      std::filesystem::permissions(own, std::filesystem::perms::owner_all);
  }
  if (own == shared) return;
  std::filesystem::remove(own / services);
  if (std::filesystem::exists(shared / services))
    std::filesystem::copy_file(shared / services, own / services);
  core::Folders::SetData(own);
}

void StartClientTools() {
  foundation::EngineMainThreadDispatcher::Initialize();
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
