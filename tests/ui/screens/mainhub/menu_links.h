#pragma once

#include "metagame/requests/external_request_handler.h"
#include "ui/framework/client_services.h"

namespace ui {

// Opens a link into the menus, such as "store/gems".
inline void OpenLink(const Services& services, const std::string& link) {
  struct Handler final : metagame::IDeepLinkHandler {
    bool IsSupportedLink(const std::string& url) const override { return url.find('/') != url.npos; }
    metagame::NavigationData ConsumeLink(const std::string& url) override {
      const size_t slash = url.find('/');
      return {url.substr(0, slash), url.substr(slash + 1)};
    }
  };
  services->ExternalRequestHandler->AddDeepLinkHandler(std::make_shared<Handler>());
  services->ExternalRequestHandler->RequestDeepLink(link);
}

}  // namespace ui
