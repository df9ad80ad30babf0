#include "platform/accounts/cloud_save_client.h"

#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

CloudSaveClient::CloudSaveClient(std::shared_ptr<IPlatformNetworking> networkClient,
                                 std::shared_ptr<const Identification> identification,
                                 std::shared_ptr<const PlatformAccountManager> accountManager,
                                 std::shared_ptr<IPlatformLogger> logger)
    : _networkClient(std::move(networkClient)),
      _identification(std::move(identification)),
      _accountManager(std::move(accountManager)),
      _logger(std::move(logger)) {
  _logger->WithPrefix("[CloudSave]");
}

void CloudSaveClient::Send(Call call, Read read, Failure error) {
  if (!IsReady()) {
    if (error)
      error({400, "Cloud Save didn't finish initialization because the player is not yet authenticated."});
    return;
  }
  const std::string tenant = _identification->TenantId(), account = _identification->Player.AccountId;
  NetworkRequest request{.Method = call.method,
                         .Url = ServiceUrl(PlatformServiceHosts().CloudSaveHost) + call.route};
  if (call.method == HTTPMethod::Get) {
    request.QueryParameters = {{"tenant_id", tenant}, {"account_id", account}};
  } else {
    json::Value body = json::Object({{"tenant_id", tenant}, {"account_id", account}});
    if (call.member == "document") body.Set("device_id", _identification->DeviceId());
    body.Set(call.member, std::move(call.value));
    request.Body = json::Write(body);
  }
  _networkClient->SendRequest<json::Value>(
      std::move(request), [logger = _logger, read = std::move(read),
                           error = std::move(error)](const PlatformNetworkResponse<json::Value>& response) {
        std::string reason;
        int32_t code = response.StatusCode;
        std::function<void()> succeed;
        try {
          if (response.Error)
            reason = response.Error->Message;
          else
            succeed = read(response.Data);
        } catch (const std::exception& unreadable) {
          reason = unreadable.what();
          code = 500;  // an unreadable answer is a failure, whatever its status
        }
        if (succeed) return succeed();
        reason += " (" + std::to_string(code) + ")";
        logger->LogError("Cloud Save request failed: {0}", {reason});
        if (error) error({code, reason});
      });
}

}  // namespace platform
