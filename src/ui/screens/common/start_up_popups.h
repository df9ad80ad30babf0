#pragma once

#include "ui/kit/popup/generic_popup.h"

namespace analytics {
class RudaraAnalytics;
}
namespace device {
class IAddressOpener;
}
namespace net {
class IMetagameClient;
}

// Popups that come before the game, or right at its start.
namespace ui {

// Returns an action for a button, which opens a page of the game's web site.
std::function<void()> OpenPage(std::shared_ptr<device::IAddressOpener> opener, std::string_view path);

// Announces a newer build. If the back end demands it, players can do nothing but update.
class UpdateVersionPopupViewController : public GenericPopupViewController {
 public:
  struct Options {
    bool IsOptional = false;
    std::shared_ptr<analytics::RudaraAnalytics> Analytics;
    std::shared_ptr<device::IAddressOpener> AddressOpener;
    // Disconnected when the player goes to the store to update. May be null.
    std::shared_ptr<net::IMetagameClient> MetagameClient;
  };

  explicit UpdateVersionPopupViewController(const Options& options);

 protected:
  void Present() override;

 private:
  const bool _isOptional;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
};

// Asks players to agree to how their data is used. They can't play without agreeing.
std::shared_ptr<GenericPopupViewController> CreateGDPRPopupViewController(
    std::shared_ptr<device::IAddressOpener> addressOpener, std::function<void()> accepted);

}  // namespace ui
