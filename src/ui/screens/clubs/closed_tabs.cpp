/*
 * Supplies tabs for social features that can't be used yet. One teaser controller serves both
 * reasons for closed clubs: its two factories differ only in the flag they pass, and Present picks
 * the texts by it. The placeholder controller has an empty page and instead changes its item in
 * the tab bar, which it dims and makes impossible to press.
 */
#include "ui/screens/clubs/closed_tabs.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player_tutorial_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

ClubsTeaserViewController::ClubsTeaserViewController(const HubRef& hub, bool isLocked)
    : SocialHubTab(EventTeaserView::CreatePage()), _hub(hub), _isLocked(isLocked) {}

std::shared_ptr<ClubsTeaserViewController> CreateClubsLockedTabViewController(const HubRef& hub) {
  return core::Make<ClubsTeaserViewController>(hub, true);
}
std::shared_ptr<ClubsTeaserViewController> CreateClubsOfflineTabViewController(const HubRef& hub) {
  return core::Make<ClubsTeaserViewController>(hub, false);
}

LocalizedString ClubsTeaserViewController::GetName() const { return Localizer::Localize("club_clubs"); }

void ClubsTeaserViewController::Present() {
  const Services& services = _hub->Services;
  const metagame::MetagameConfigCollection& configs = *services->Configs;
  // Clubs that are closed for everybody come first, so that no unlock condition is promised.
  // Otherwise a player past onboarding reads which tour opens clubs, with the configured tour id
  // turned into the number to show, and others are pointed to the tutorial.
  if (!_isLocked)
    TView().SetTexts("social_clubs", "events_coming_soon_title", {"social_clubs_coming_soon_message", {}});
  else if (services->Caches->TutorialCache->HasFinishedOnboarding())
    TView().SetTexts("social_clubs", "club_locked_title",
                     {"club_clubs_locked_tab_tour",
                      {configs.TourConfig->GetTourById(configs.ClubsConfig->UnlocksOnTourId).TourNumber}});
  else
    TView().SetTexts("social_clubs", "club_locked_title", {"club_clubs_locked_tab_tutorial", {}});
  TView().ShowAnyChampion(services);
  TView().TransitionEnter();
}

static RegularView& CreatePlaceHolderView() {
  // Has no parent yet, and only serves as the view that the base class requires.
  RectTransform& whole = RectTransform::Create("PlaceHolderView", nullptr);
  whole.Fill();
  return whole.GetObject().Add<RegularView>();
}

// The key is kept as a view and read again in GetName, so its characters must outlive the tab, as
// those of a literal do.
SocialTabPlaceHolderContentViewController::SocialTabPlaceHolderContentViewController(std::string_view nameKey)
    : SocialHubTab(CreatePlaceHolderView()), _nameKey(nameKey) {}

LocalizedString SocialTabPlaceHolderContentViewController::GetName() const {
  return Localizer::Localize(_nameKey);
}

void SocialTabPlaceHolderContentViewController::SetupTabItemView(TabBarItemView& item) {
  item.SetInteractable(false);
  item.GetObject().Get<Image>()->surface = Surface(theme::Night.WithAlpha(0.35f), 28);
  theme::CaptionOf(item).look.fill = theme::Pale.WithAlpha(0.4f);
}

}  // namespace ui
