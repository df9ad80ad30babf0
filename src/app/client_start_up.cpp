#include "app/client_start_up.h"

#include "engine/core/application.h"
#include "engine/core/folders.h"
#include "foundation/device/build_info.h"
#include "foundation/device/region.h"
#include "foundation/modules/gdpr_helper.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "platform/api/identification.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"

namespace app {

static std::string FirstInstallId() {
  const auto platform = platform::OrvanePlatform::Registered();
  return platform ? platform->Identification->DeviceId() : "";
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
