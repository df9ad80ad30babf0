#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
struct ClubSlamTopClub;
}

namespace ui {

class ClubCreateBanner;

struct ClubAnnouncement {
  std::string_view TitleKey, ContentKey, ButtonKey;
};

class ClubSlamAnnouncementPopupView : public PopupView {
 public:
  static ClubSlamAnnouncementPopupView& Create(const ClubAnnouncement& texts);

  core::Event<> ActionClicked;

  ClubCreateBanner& Banner() const { return *_banner; }

 private:
  core::Ref<ClubCreateBanner> _banner;
};

// Announces that a contest of the clubs has begun, or an event in it.
class ClubSlamAnnouncementPopupViewController final
    : public PopupViewController<ClubSlamAnnouncementPopupView> {
 public:
  ClubSlamAnnouncementPopupViewController(const Services& services, const ClubAnnouncement& texts);

  bool HasAccepted() const { return _hasAccepted; }  // true if the player wants to go to the contest

 private:
  void OnAction();

  bool _hasAccepted = false;
};

class ClubSlamTopClubPopupView : public PopupView {
 public:
  static ClubSlamTopClubPopupView& Create(const metagame::ClubSlamTopClub& club);
};

// Shows which club has won the last slam.
class ClubSlamTopClubPopupViewController final : public PopupViewController<ClubSlamTopClubPopupView> {
 public:
  explicit ClubSlamTopClubPopupViewController(const metagame::ClubSlamTopClub& club)
      : PopupViewController(ClubSlamTopClubPopupView::Create(club)) {}
};

}  // namespace ui
