#pragma once

#include "platform/popups/platform_requests.h"
#include "platform/popups/popup_service.h"

namespace platform {

// The platform's popups, for one player of one game.
class PopupAPI final : public PopupService {
 public:
  PopupAPI(std::string url, PlatformRequests requests)
      : _url(std::move(url)), _requests(std::move(requests)) {}

  core::Task<PopupsData> GetPopupsById(std::vector<std::string> popupIds, std::string language) override;
  core::Task<PopupTags> GetPopupIdsWithTags(std::string language) override;

 private:
  const std::string _url;
  const PlatformRequests _requests;
};

}  // namespace platform
