#pragma once

#include "platform/api/analytics.h"
#include "platform/api/service_options.h"
#include "platform/clans/clans_api.h"

namespace platform {

// The player's clans: founds, searches, joins, leads and leaves them, in the name of the player's account.
//
//   const auto founding = clans->CreateClan({.Name = "Aces", .PrivacySettings = PrivacySettings::Public});
//   const auto clan = co_await founding;
//   if (!clan.IsSuccessful()) Tell(*clan.Exception());   // a ClanError
//
// After each authentication, the center tells the service about the player and loads what the service knows
// of them. The first such answer initialises the center. Changes of clans are reported to analytics.
class ClansCenter final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<PlatformAccountManager> Accounts;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<IAnalytics> Analytics;  // may be null
    std::shared_ptr<IPlatformLogger> Logger;
  };
  ClansCenter(Services services, ClansOptions options);

  void Initialize();  // call it to try again after ClansOptions::Initialized got an error
  bool IsInitialized() const { return !_accountId.empty(); }
  // As of the last authentication; empty until initialised.
  const ClansPlayer& Player() const { return _player; }
  const GameClanConfig& Config() const { return _api->Config(); }

  core::Task<Result<Clan>> CreateClan(Clan clan);
  core::Task<Result<>> UpdateClan(Clan clan);  // changes all but the name
  core::Task<Result<Clan>> GetClanById(std::string clanId) { return _api->GetClan(std::move(clanId)); }
  core::Task<Result<std::vector<ClanSummary>>> SearchClans(std::string name) {
    return _api->SearchClans(std::move(name));
  }
  core::Task<Result<std::vector<ClanSummary>>> GetClanRecommendation(ClanRecommendationFilter filter) {
    return _api->GetRecommendation(std::move(filter));
  }

  core::Task<Result<JoinClanResult>> JoinClan(std::string clanId, std::string membershipLevel,
                                              std::string message);
  core::Task<Result<>> LeaveClan(std::string clanId);
  core::Task<Result<>> PromoteMember(std::string clanId, std::string userId);
  core::Task<Result<>> DemoteMember(std::string clanId, std::string userId);
  core::Task<Result<>> RemoveMember(std::string clanId, std::string userId);
  core::Task<Result<>> ApproveMembership(std::string clanId, std::string userId);
  core::Task<Result<>> DenyMembership(std::string clanId, std::string userId);
  core::Task<Result<>> TransferOwnership(std::string clanId, std::string userId);

  // `userId` may be any player.
  core::Task<Result<std::vector<ClanMembership>>> GetPlayerMemberships(std::string userId) {
    return _api->GetMemberships(std::move(userId));
  }
  core::Task<Result<std::vector<ClanMembershipRequest>>> GetPlayerMembershipRequests(std::string userId) {
    return _api->GetRequestsOf(std::move(userId));
  }
  core::Task<Result<std::vector<ClanMembershipRequest>>> GetClanMembershipRequests(std::string clanId) {
    return _api->GetRequestsTo(std::move(clanId));
  }

 private:
  void OnPlayerUpdated(const PlatformPlayer&) { Initialize(); }
  core::Task<> SyncPlayer();
  core::Task<Result<>> ChangeMembership(const char* event, std::string clanId, std::string what,
                                        std::string userId);
  // Sends an event. Its parameter "error" gets the text of `error`, or is left out if that is null.
  void Report(const std::string& event, const IAnalytics::Parameters& parameters,
              const ExceptionPtr& error) const;
  std::string Self() const { return _services.Identification->Player.AccountId; }

  const Services _services;
  const ClansOptions _options;
  const std::shared_ptr<ClansApi> _api;
  ClansPlayer _player;
  std::string _accountId;  // the player's; empty until initialised
  bool _isSyncing = false;
};

}  // namespace platform
