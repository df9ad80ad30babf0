#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// Before a match that could bring no bag: all places are taken. The player may play all the same, or make room.
class BagSlotsFullView : public PopupView {
 public:
  static BagSlotsFullView& Create();

  core::Event<> ConfirmClicked, ForceOpenClicked, ManageBagsClicked;

  void ShowPrice(std::optional<int32_t> gems);  // of the bag that unlocks; none: no bag does

 private:
  core::Ref<AnimatedButton> _openNowButton, _manageBagsButton;
};

class BagSlotsFullViewController : public PopupViewController<BagSlotsFullView> {
 public:
  explicit BagSlotsFullViewController(const Services& services);

  // Once the popup has gone. `Closed` comes first, whatever the player has chosen.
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
