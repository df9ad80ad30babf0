#pragma once

#include "ui/screens/events/event_teaser.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

// Takes the place of the clubs' tabs until clubs are open, and says when that will be.
class ClubsTeaserViewController final : public SocialHubTab<EventTeaserView> {
 public:
  ClubsTeaserViewController(const HubRef& hub, bool isLocked);

  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  const HubRef _hub;
  const bool _isLocked;  // true until the player has come far enough; false: clubs are closed for everybody
};
std::shared_ptr<ClubsTeaserViewController> CreateClubsLockedTabViewController(const HubRef& hub);
std::shared_ptr<ClubsTeaserViewController> CreateClubsOfflineTabViewController(const HubRef& hub);

// A tab that can't be opened yet.
class SocialTabPlaceHolderContentViewController final : public SocialHubTab<RegularView> {
 public:
  explicit SocialTabPlaceHolderContentViewController(std::string_view nameKey);

  LocalizedString GetName() const override;
  void SetupTabItemView(TabBarItemView& item) override;

 private:
  const std::string_view _nameKey;
};

}  // namespace ui
