#include "backend/platform/platform_services.h"

#include "backend/platform/accounts.h"
#include "backend/platform/liveops_files.h"

namespace backend {

void AddPlatformServices(httplib::Server& server, const std::filesystem::path& data,
                         const std::filesystem::path& content, const Controls& controls, const Clock& clock,
                         std::shared_ptr<MainThreadGate> game, const UploadPlace& uploads) {
  const auto accounts = std::make_shared<Accounts>(data / "accounts", controls, clock, game);
  const auto platform = std::make_shared<const Platform>(
      Platform{data, content, controls, clock, accounts, std::move(game), uploads,
               std::make_shared<LiveopsFiles>(content, clock, controls.Pause())});
  for (const auto add : {AddAccountService,       AddChatService,  AddClanService,     AddCloudSaveService,
                         AddConfigurationService, AddEventService, AddFriendService,   AddJourneyService,
                         AddLeaderboardService,   AddLinkService,  AddMailboxService,  AddOfferService,
                         AddPlaytestService,      AddPopupService, AddProviderService, AddPushService,
                         AddReportService,        AddRuleService,  AddStoreService,    AddSupportService,
                         AddWalletService,        AddWheelService})
    add(server, platform);
}

}  // namespace backend
