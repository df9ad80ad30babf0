#pragma once

#include "liveops/api/wheels.h"
#include "ui/framework/client_services.h"

namespace ui {

// Shows the court on which wheels stand, instead of the current arena.
void ShowWheelArena(const Services& services);

// Shows wheels to the player, and sends the back end what they do there. Each session has one controller,
// which liveops::WheelModule calls. The player's way through the screens:
//
//   popup over the hub → out of the hub → serve, win, collect → popup of the premium wheel → …  → home
class WheelController final : public core::Object, public liveops::ILiveopsWheelController {
 public:
  explicit WheelController(const Services& services) : _services(services) {}

  core::Task<bool> ShowWheel(std::shared_ptr<const liveops::WheelMetadata> wheel) override;
  core::Task<liveops::WheelSpinData> RequestMetagameToSpin(std::string groupedWheelId, std::string wheelId,
                                                           std::string wheelTicket,
                                                           std::string traceId) override;
  core::Task<> BuyPremiumTicket(std::string sku, std::string wheelId, std::string wheelTicket,
                                std::string traceId, core::CancelToken token) override;

 private:
  core::Task<bool> PlayWheel(std::shared_ptr<const liveops::WheelMetadata> wheel);
  core::Task<> LeaveHub();
  void GoToMainMenu();

  const Services _services;
  std::optional<core::CompletionSource<>> _wayHome;  // none: the player is at home
};

}  // namespace ui
