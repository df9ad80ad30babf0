#pragma once

#include "ui/screens/inbox/inbox_hub.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class AnimatedButton;
class Image;

// The buttons for the player's mail, for an invitation to a friend, for recent matches, and for another game
// by the same maker.
class NavigationButtons final : public HomePart {
 public:
  NavigationButtons(const HubRef& hub, MainMenuView& home);
  void Present() override;

  void OpenInbox() { OpenInbox(InboxTab::Inbox); }
  void OpenInboxNews() { OpenInbox(InboxTab::News); }
  void OpenCommunityEvents() { OpenInbox(InboxTab::Events); }

  // The button for the other game is visible as long as it has a function to call.
  void SetupCrossPromoButton(std::function<void()> crossPromoClick);
  void HideCrossPromoButton() { SetupCrossPromoButton(nullptr); }

 private:
  void SetupInboxButton();
  void OpenInboxFromButton();
  void OpenInbox(InboxTab tab);
  void OnInviteFriend();
  void OpenBattleLog();

  core::Ref<AnimatedButton> _inbox, _inviteFriend, _crossPromo;
  core::Connection _crossPromoClick;
  core::Ref<Image> _newsBadge;
};

}  // namespace ui
