#pragma once

#include "metagame/requests/external_request_handler.h"

namespace metagame {

// Links of game centres into the menus: courtfall://gamecenter/shop?id=gems, or the same on the game's web
// host, leads to the shop's gems.
class GameCenterActivities final : public IDeepLinkHandler {
 public:
  static inline bool Enabled = false;  // the online services may switch it on

  bool IsSupportedLink(const std::string& url) const override;
  NavigationData ConsumeLink(const std::string& url) override;
};

}  // namespace metagame
