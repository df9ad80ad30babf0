#pragma once

#include "configuration/client_config.h"
#include "metagame/requests/external_request_handler.h"

namespace metagame {

// Links from a platform's game centre to a place in the menus. For example,
// courtfall://gamecenter/store?id=gems, or the same on the game's web host, leads to the shop's gems.
class GameCenterActivities final : public IDeepLinkHandler {
 public:
  explicit GameCenterActivities(std::shared_ptr<const configuration::IClientConfigProvider> configuration)
      : _configuration(std::move(configuration)) {}

  bool IsSupportedLink(const std::string& url) const override;
  NavigationData ConsumeLink(const std::string& url) override;

 private:
  // Operators can switch these links off.
  const std::shared_ptr<const configuration::IClientConfigProvider> _configuration;
};

}  // namespace metagame
