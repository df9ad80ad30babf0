#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// Tells players who see videos between matches that the shop can end this. Shown once to each player.
class RemoveAdsPopupView : public PopupView {
 public:
  static constexpr std::string_view kPopupName = "remove_ads_popup";
  static RemoveAdsPopupView& Create();

  core::Event<> OnPlayWithAds, OnGoToStore;
};

class RemoveAdsPopupViewController : public PopupViewController<RemoveAdsPopupView> {
 public:
  explicit RemoveAdsPopupViewController(const Services& services);

  core::Event<> PlaysWithAds, GoesToStore;  // raised once the popup has gone

 protected:
  void Present() override;
  void Back() override { PlayWithAds(); }

 private:
  void PlayWithAds() { Choose("PlayWithAds", &RemoveAdsPopupViewController::PlaysWithAds); }
  void GoToStore() { Choose("GoToStore", &RemoveAdsPopupViewController::GoesToStore); }
  void Choose(std::string_view action, core::Event<> RemoveAdsPopupViewController::*chosen);

  const Services _services;
};

std::shared_ptr<RemoveAdsPopupViewController> CreateRemoveAdsPopupViewController(const Services& services);

}  // namespace ui
