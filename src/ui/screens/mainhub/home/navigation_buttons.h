#pragma once

#include "ui/screens/inbox/inbox_hub.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class AnimatedButton;
class Image;

// The buttons that lead away from the player's own affairs: his mail, an invitation to a friend, his last matches,
// another of the maker's games.
class NavigationButtons final : public HomePart {
 public:
  NavigationButtons(const HubRef& hub, MainMenuView& home);
  void Present() override;

  void OpenInbox() { OpenInbox(InboxTab::Inbox); }
  void OpenInboxNews() { OpenInbox(InboxTab::News); }
  void OpenCommunityEvents() { OpenInbox(InboxTab::Events); }

  // It shows as long as somebody says where it leads.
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
