#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/api/result.h"
#include "platform/api/service_records.h"

namespace platform {

// Asks the live operations' back end which audiences the player belongs to.
class Audiences final : public core::Object {
 public:
  // `url` is the service's address.
  Audiences(std::shared_ptr<const Identification> identification, std::string url, std::string apiToken,
            std::shared_ptr<IPlatformNetworking> networking, std::shared_ptr<IPlatformLogger> logger);

  // `attributes` is an object that describes the player. Errors are AudienceExceptions.
  core::Task<Result<std::vector<Audience>>> Fetch(json::Value attributes);

 private:
  const std::string _tenantId, _playerId, _url, _apiToken;
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
