#pragma once

#include "platform/popups/platform_requests.h"
#include "platform/popups/popup_service.h"

namespace platform {

// Which popups have a tag, by tag.
struct PopupTags {
  struct PopupList {
    std::vector<std::string> ids;
  };
  std::map<std::string, PopupList> tags;
};

// The platform's popups, for one player of one game.
class PopupAPI final : public PopupService {
 public:
  PopupAPI(std::string url, PlatformRequests requests)
      : _url(std::move(url)), _requests(std::move(requests)) {}

  core::Task<PopupsData> GetPopupsById(std::vector<std::string> popupIds, std::string language) override;
  core::Task<PopupTags> GetPopupIdsWithTags(std::string language) const;

 private:
  const std::string _url;
  const PlatformRequests _requests;
};

}  // namespace platform
