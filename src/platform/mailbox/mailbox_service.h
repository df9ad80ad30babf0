#pragma once

#include "platform/api/application_events.h"
#include "platform/mailbox/mailbox_api.h"
#include "platform/mailbox/pending_claims_store.h"

namespace platform {

// The player's news, and goods that they can claim:
//
//   const auto claims = co_await mailbox->GetUnclaimedClaims();
//   if (claims.IsSuccessful())
//     for (const Claim& claim : claims.Value()) Show(claim);
//   const auto claimed = co_await mailbox->ProcessClaim(claimId);
//
// A claim is stored on the disk before it is sent. It is sent again, also by later runs, until the service
// has answered. So players who claim without a network get their goods later.
class MailboxService final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<const DeviceRecord> DeviceInfo;
    std::shared_ptr<platform::ApplicationEvents> ApplicationEvents;
    std::shared_ptr<IPlatformLogger> Logger;
  };
  MailboxService(Services services, const MailboxOptions& options, std::filesystem::path storage);

  core::Task<Result<std::vector<Mail>>> GetMails();
  core::Task<Result<std::vector<Claim>>> GetClaims();
  core::Task<Result<std::vector<Claim>>> GetUnclaimedClaims();  // without those that are being claimed
  core::Task<Result<>> MarkAsClaimed(std::string claimId) {     // the game has given the goods itself
    return SendClaim(std::move(claimId), ClaimMethod::MarkAsClaimed);
  }
  core::Task<Result<>> ProcessClaim(std::string claimId) {  // the service gives the goods
    return SendClaim(std::move(claimId), ClaimMethod::ProcessClaim);
  }
  core::Task<Result<std::vector<Claim>>> AddClaim(std::string message, json::Value resources,
                                                  std::string sourceName, std::string sourceId);

  void Dispose();  // stops sending claims again

 private:
  template <class T>
  core::Task<Result<T>> Reporting(core::Task<Result<T>> request);
  void Report(const ExceptionPtr& error) const;
  core::Task<Result<>> SendClaim(std::string claimId, ClaimMethod method);
  core::Task<Result<>> Put(const std::string& claimId, ClaimMethod method) const;

  void FollowPlayer(const PlatformPlayer& player);
  void FlushNow();
  core::Task<> FlushPendingClaims();
  core::Task<> FlushPeriodically();

  const Services _services;
  const std::shared_ptr<const MailboxApi> _api;
  const std::filesystem::path _storage;
  const double _secondsBetweenFlushes;
  std::string _accountId;
  std::shared_ptr<PendingClaimsStore> _pendingClaims;  // of the player with the id `_accountId`
  core::CancelSource _end;
  bool _isFlushing = false;
};

}  // namespace platform
