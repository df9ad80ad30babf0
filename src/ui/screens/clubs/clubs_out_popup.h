#pragma once

#include "ui/kit/popup/popup.h"
#include "ui/screens/clubs/club_banner.h"

namespace ui {

class ClubsOutPopupView : public PopupView {
 public:
  static ClubsOutPopupView& Create();

  core::Event<> GoToClubsClicked;

  ClubCreateBanner& Banner() const { return *_banner; }

 private:
  core::Ref<ClubCreateBanner> _banner;
};

// Tells the player that they can use clubs from now on.
class ClubsOutPopupViewController final : public PopupViewController<ClubsOutPopupView> {
 public:
  explicit ClubsOutPopupViewController(const Services& services);

  core::Event<> GoToClubs;  // raised once the popup is closed

 private:
  void OnGoToClubs();
};

std::shared_ptr<ClubsOutPopupViewController> CreateClubsOutPopupViewController(const Services& services);

}  // namespace ui
