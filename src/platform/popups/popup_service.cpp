#include "platform/popups/popup_service.h"

#include "foundation/network/secure_networking.h"
#include "platform/popups/service_answer.h"

namespace platform {

// Of the address only the server counts: the path is the service's own.
ApiClient::ApiClient(std::string_view url, std::string playerId, int32_t gameId)
    : _url(url.substr(0, url.find('/', url.find("://") + 3))),
      _path("/api/v1/games/" + std::to_string(gameId) + "/popups"),
      _playerId(std::move(playerId)) {}

core::Task<PopupsData> ApiClient::GetPopupsById(std::vector<std::string> popupIds, std::string language) {
  http::Headers query;
  for (std::string& id : popupIds) query.emplace_back("ids", std::move(id));
  query.emplace_back("language", std::move(language));
  query.emplace_back("playerId", _playerId);
  const foundation::SecureNetworking::Request request{.url = _url,
                                                      .path = _path,
                                                      .queryParameters = std::move(query),
                                                      .headers = {{"Accept", "application/json"}}};
  const http::Response response = co_await foundation::SecureNetworking::Get(request);
  co_return ReadServiceAnswer<PopupsData>(response, "popups");
}

}  // namespace platform
