#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// Shown before a match that can't bring a bag, as all slots are taken. The player may play anyway.
class BagSlotsFullView : public PopupView {
 public:
  static BagSlotsFullView& Create();

  core::Event<> ConfirmClicked, ForceOpenClicked, ManageBagsClicked;

  void ShowPrice(std::optional<int32_t> gems);  // for the bag that is unlocking; none if there is no such bag

 private:
  core::Ref<AnimatedButton> _openNowButton, _manageBagsButton;
};

class BagSlotsFullViewController : public PopupViewController<BagSlotsFullView> {
 public:
  explicit BagSlotsFullViewController(const Services& services);

  // The player's choice. Raised once the popup has gone, after `Closed`.
  core::Event<> Confirmed, ForceOpen, ManageBags;

 protected:
  void Present() override;

 private:
  core::Routine FollowPrice();
  void ShowPrice();
  void Leave(core::Event<> BagSlotsFullViewController::*chosen);
  void OnConfirm() { Leave(&BagSlotsFullViewController::Confirmed); }
  void OnForceOpen() { Leave(&BagSlotsFullViewController::ForceOpen); }
  void OnManageBags() { Leave(&BagSlotsFullViewController::ManageBags); }

  const Services _services;
};

std::shared_ptr<BagSlotsFullViewController> CreateBagSlotsFullViewController(const Services& services);

}  // namespace ui
