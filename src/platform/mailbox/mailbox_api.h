#pragma once

#include "platform/api/device_record.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/api/service_options.h"
#include "platform/mailbox/mailbox_records.h"

namespace platform {

// The mailbox's web service. Requests are made in the current player's name.
class MailboxApi final : public core::Object {
 public:
  MailboxApi(std::shared_ptr<IPlatformNetworking> networking,
             std::shared_ptr<const Identification> identification, std::shared_ptr<const DeviceRecord> device,
             const MailboxOptions& options);

  core::Task<Result<std::vector<Mail>>> GetMails() const;
  core::Task<Result<std::vector<Claim>>> GetClaims() const;
  core::Task<Result<>> MarkAsClaimed(std::string claimId) const { return PutClaim("", std::move(claimId)); }
  core::Task<Result<>> ProcessClaim(std::string claimId) const { return PutClaim("/v2", std::move(claimId)); }
  core::Task<Result<std::vector<Claim>>> AddClaim(std::string message, json::Value resources,
                                                  std::string sourceName, std::string sourceId) const;

 private:
  core::Task<Result<>> PutClaim(std::string version, std::string claimId) const;
  std::string Project() const;
  NetworkRequest PlayersRequest(HTTPMethod method, const std::string& version, const std::string& path) const;

  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<const DeviceRecord> _device;
  const std::string _project;  // empty: the game's own
};

}  // namespace platform
