#pragma once

#include "liveops/api/wheels.h"
#include "ui/framework/client_services.h"

namespace ui {

// The court on which wheels stand, in place of the arena that shows.
void ShowWheelArena(const Services& services);

// Shows wheels to the player and asks the back end for what he does there. Each session has one, which the wheels'
// module knows:
//
//   popup over the hub → he leaves the hub → serves, wins, collects → popup of the premium wheel → …  → home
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
  std::optional<core::CompletionSource<>> _wayHome;  // none: he is at home
};

}  // namespace ui
