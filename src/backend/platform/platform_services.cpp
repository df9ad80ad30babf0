#include "backend/platform/platform_services.h"

#include "backend/platform/accounts.h"

namespace backend {

void AddPlatformServices(httplib::Server& server, const std::filesystem::path& data,
                         const std::filesystem::path& content, const Controls& controls, const Clock& clock) {
  const auto platform = std::make_shared<const Platform>(Platform{
      data, content / "platform", controls, clock, std::make_shared<Accounts>(data / "accounts", clock)});
  for (const auto add : {AddAccountService, AddCloudSaveService, AddConfigurationService, AddEventService,
                         AddProviderService, AddSupportService})
    add(server, platform);
}

}  // namespace backend
