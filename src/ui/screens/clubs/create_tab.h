#pragma once

#include "ui/screens/clubs/club_banner.h"
#include "ui/screens/clubs/club_form.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

class ClubCreateTabView : public RegularView {
 public:
  static ClubCreateTabView& Create();
  ClubFormView& Form() const { return *_clubFormView; }
  ClubCreateBanner& Banner() const { return *_clubCreateBanner; }

 private:
  core::Ref<ClubCreateBanner> _clubCreateBanner;
  core::Ref<ClubFormView> _clubFormView;
};

// Lets the player found a club, for gems.
class ClubCreateTabViewController final : public SocialHubTab<ClubCreateTabView> {
 public:
  explicit ClubCreateTabViewController(const HubRef& hub);

  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  void OnSend() { CreateClub().Forget(); }
  core::Task<> CreateClub();

  const HubRef _hub;
};

std::shared_ptr<ClubCreateTabViewController> CreateCreateClubTabViewController(const HubRef& hub);

}  // namespace ui
