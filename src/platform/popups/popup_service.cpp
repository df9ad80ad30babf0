#include "platform/popups/popup_service.h"

#include "foundation/network/secure_networking.h"
#include "platform/popups/service_answer.h"

FIELDS(platform::PopupTags::PopupList, {"ids", &R::ids})
FIELDS(platform::PopupTags, {"tags", &R::tags})

namespace platform {

void PopupService::CheckIsRunning() const {
  if (_isPaused) throw ApiError(403, "Popup API calls are paused");
}

// Only the server of `url` counts: the path is the service's own.
ApiClient::ApiClient(std::string_view url, std::string playerId, int32_t gameId)
    : _url(url.substr(0, url.find('/', url.find("://") + 3))),
      _path("/api/v1/games/" + std::to_string(gameId) + "/"),
      _playerId(std::move(playerId)) {}

core::Task<http::Response> ApiClient::Get(const char* what, std::string language, http::Headers query) const {
  CheckIsRunning();
  query.emplace_back("language", std::move(language));
  query.emplace_back("playerId", _playerId);
  return foundation::SecureNetworking::Get({.url = _url,
                                            .path = _path + what,
                                            .queryParameters = std::move(query),
                                            .headers = {{"Accept", "application/json"}}});
}

core::Task<PopupsData> ApiClient::GetPopupsById(std::vector<std::string> popupIds, std::string language) {
  http::Headers ids;
  for (std::string& id : popupIds) ids.emplace_back("ids", std::move(id));
  const auto asking = Get("popups", std::move(language), std::move(ids));
  const http::Response response = co_await asking;
  co_return ReadServiceAnswer<PopupsData>(response, "popups");
}

core::Task<PopupTags> ApiClient::GetPopupIdsWithTags(std::string language) {
  const auto asking = Get("popups_tags", std::move(language));
  const http::Response response = co_await asking;
  co_return ReadServiceAnswer<PopupTags>(response, "popups_tags");
}

}  // namespace platform
