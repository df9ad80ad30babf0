#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

// What the social hub can offer the player now.
ENUM(SocialState, int32_t, Undefined, ClubsDisabled, ClubsLocked, NotInAClub, InAClub_NoClubSlam,
     InAClub_ClubSlam_NoBundle, InAClub_ClubSlam_BundleDownloaded, OnlyFriends)
ENUM(SocialTab, int32_t, Undefined, Chat, ClubsCreate, Friends, Clubs, ClubSlam)

// A page of the social hub. The functions that create pages are in social_tabs.cpp.
class ISocialHubTabBarItemViewController : public ITabBarItemViewController {
 public:
  virtual LocalizedString GetName() const = 0;
  virtual MusicState GetMusicForTab() const { return MusicState::News; }
  virtual void SetupTabItemView(TabBarItemView& /*item*/) {}  // for badges: theme::CreateBadge(item, "3")
};
template <class T>
class SocialHubTab : public ViewControllerImplementation<T>, public ISocialHubTabBarItemViewController {
 public:
  using ViewControllerImplementation<T>::ViewControllerImplementation;
  ViewController& Controller() override { return *this; }
};

struct SocialTabRow {
  SocialTab Tab = SocialTab::Undefined;
  std::string_view Event;  // the tab's name in statistics
  std::shared_ptr<ISocialHubTabBarItemViewController> (*Create)(const HubRef& hub) = nullptr;
};
// Returns the tabs for a state, in their order.
std::vector<SocialTabRow> TabsOf(SocialState state);
// Returns the tab that shows first.
SocialTab InitialTab(SocialState state, const HubContext& hub);

}  // namespace ui
