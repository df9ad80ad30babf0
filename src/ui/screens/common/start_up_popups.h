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

// What players are told before, or as soon as, they are in the game.
namespace ui {

// For buttons: opens a page of the game's web site.
std::function<void()> OpenPage(std::shared_ptr<device::IAddressOpener> opener, std::string_view path);

// A newer build exists. When the back end demands it, nothing but the update leads on.
class UpdateVersionPopupViewController : public GenericPopupViewController {
 public:
  struct Options {
    bool IsOptional = false;
    std::shared_ptr<analytics::RudaraAnalytics> Analytics;
    std::shared_ptr<device::IAddressOpener> AddressOpener;
    std::shared_ptr<net::IMetagameClient> MetagameClient;  // which the update disconnects; may be null
  };

  explicit UpdateVersionPopupViewController(const Options& options);

 protected:
  void Present() override;

 private:
  const bool _isOptional;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
};

// Asks players to agree to how their data is used. They can't do without.
std::shared_ptr<GenericPopupViewController> CreateGDPRPopupViewController(
    std::shared_ptr<device::IAddressOpener> addressOpener, std::function<void()> accepted);

}  // namespace ui
