#pragma once

#include "engine/core/environment.h"

namespace httplib {
class Server;
}

namespace backend {

class Accounts;
class Clock;
class Controls;
class MainThreadGate;
class LiveopsFiles;

// The object storage, to which devices send files by signed addresses.
struct UploadPlace {
  uint16_t port = 0;
  std::string accessKey, secretKey;
  core::Environment::Address forGames;  // where players' games reach it
};

// What the platform's web services work with, on the server's threads.
struct Platform {
  std::filesystem::path data;     // a service's own files
  std::filesystem::path content;  // what operators write, a folder for each service
  const Controls& controls;
  const Clock& clock;
  std::shared_ptr<Accounts> accounts;    // who players are, and whether a request is theirs
  std::shared_ptr<MainThreadGate> game;  // for PlayerRoute; null: the platform runs without the game
  UploadPlace uploads;
  std::shared_ptr<LiveopsFiles> liveops;
};
using SharedPlatform = std::shared_ptr<const Platform>;

// Each is defined in a file of its own, and adds its routes to the same port.
void AddAccountService(httplib::Server& server, const SharedPlatform& platform);
void AddChatService(httplib::Server& server, const SharedPlatform& platform);
void AddClanService(httplib::Server& server, const SharedPlatform& platform);
void AddCloudSaveService(httplib::Server& server, const SharedPlatform& platform);
void AddConfigurationService(httplib::Server& server, const SharedPlatform& platform);
void AddEventService(httplib::Server& server, const SharedPlatform& platform);
void AddFriendService(httplib::Server& server, const SharedPlatform& platform);
void AddJourneyService(httplib::Server& server, const SharedPlatform& platform);
void AddLeaderboardService(httplib::Server& server, const SharedPlatform& platform);
void AddLinkService(httplib::Server& server, const SharedPlatform& platform);
void AddMailboxService(httplib::Server& server, const SharedPlatform& platform);
void AddOfferService(httplib::Server& server, const SharedPlatform& platform);
void AddPlaytestService(httplib::Server& server, const SharedPlatform& platform);
void AddPopupService(httplib::Server& server, const SharedPlatform& platform);
void AddProviderService(httplib::Server& server, const SharedPlatform& platform);
void AddPushService(httplib::Server& server, const SharedPlatform& platform);
void AddReportService(httplib::Server& server, const SharedPlatform& platform);
void AddRuleService(httplib::Server& server, const SharedPlatform& platform);
void AddStoreService(httplib::Server& server, const SharedPlatform& platform);
void AddSupportService(httplib::Server& server, const SharedPlatform& platform);
void AddWalletService(httplib::Server& server, const SharedPlatform& platform);
void AddWheelService(httplib::Server& server, const SharedPlatform& platform);

// `data` and `content` are the folders of the whole back end.
void AddPlatformServices(httplib::Server& server, const std::filesystem::path& data,
                         const std::filesystem::path& content, const Controls& controls, const Clock& clock,
                         std::shared_ptr<MainThreadGate> game = nullptr, const UploadPlace& uploads = {});

}  // namespace backend
