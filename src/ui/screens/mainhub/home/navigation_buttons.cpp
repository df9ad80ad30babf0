/*
 * Places the home screen's buttons for the inbox, a friend invitation, recent matches and another
 * game. The constructor builds all four once; Present then decides whether the first two are
 * visible and subscribes to player and mailbox changes, both of which lead to SetupInboxButton for
 * the unread count. Inbox requests from the button and from the public methods meet in
 * OpenInbox(InboxTab), which hands the work to the hub's popup sequence.
 */
#include "ui/screens/mainhub/home/navigation_buttons.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "liveops/api/i_mailbox.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/i_social_share.h"
#include "ui/kit/localization/localized_text.h"
#include "ui/screens/mainhub/home/home_tile.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/profile/profile_hub.h"

namespace ui {

static AnimatedButton& CreateNavigationButton(RectTransform& place, std::string_view icon, std::string name) {
  auto& button = theme::CreateIconButton<AnimatedButton>(place, icon);
  button.GetObject().name = std::move(name);
  theme::RectOf(button).Fill();
  return button;
}

// The badge is built on *_inbox, so _inbox has to be declared before _newsBadge in the class:
// members are initialised in that order, whatever this list says.
NavigationButtons::NavigationButtons(const HubRef& hub, MainMenuView& home)
    : HomePart(hub),
      _inbox(&CreateNavigationButton(home.Place(HomePlace::Inbox), "mail", "Inbox")),
      _inviteFriend(&CreateNavigationButton(home.Place(HomePlace::InviteFriend), "invite", "InviteFriend")),
      _crossPromo(&CreateNavigationButton(home.Place(HomePlace::CrossPromo), "gamepad", "CrossPromo")),
      _newsBadge(&theme::CreateBadge(*_inbox, "")) {
  HideCrossPromoButton();
  _inbox->Clicked.Add<&NavigationButtons::OpenInboxFromButton>(this);
  _inviteFriend->Clicked.Add<&NavigationButtons::OnInviteFriend>(this);
  HomeTile& history = HomeTile::Create(home.Place(HomePlace::History), "History");
  history.Picture().sprite = Sprites::Find("history");
  LocalizedText::Of(theme::CaptionOf(history)).Show("home_matches_label", TextProcessingMode::AllUpperCase);
  history.Clicked.Add<&NavigationButtons::OpenBattleLog>(this);
}

void NavigationButtons::Present() {
  const Services& services = _hub->Services;
  const bool isVisible = services->Configuration->FeatureToggle.IsNewsInviteButtonVisible;
  _inbox->GetObject().SetActive(isVisible);
  // The invite button needs both switches: with IsNewsInviteButtonVisible on and
  // EnableMainMenuInviteFriends off, the inbox button shows without it.
  _inviteFriend->GetObject().SetActive(
      isVisible && services->Configuration->RemoteConfiguration().EnableMainMenuInviteFriends);
  Observe(
      services->Caches->PlayerCache->AddCacheObserverCallback([this](const auto&) { SetupInboxButton(); }));
  Observe(services->Mailbox->UpdatedMetadata.Add([this] { SetupInboxButton(); }));
}

void NavigationButtons::SetupInboxButton() {
  const Services& services = _hub->Services;
  // Until the onboarding tutorial is finished the count is taken as 0, so the badge stays hidden
  // even with 3 unread messages; afterwards those 3 show as "3".
  const int32_t news =
      services->Caches->PlayerCache->OnboardingTutorialFinished() ? services->Mailbox->UnreadCount() : 0;
  _newsBadge->GetObject().SetActive(news > 0);
  theme::CaptionOf(*_newsBadge).SetText(std::to_string(news));
}

void NavigationButtons::OpenInboxFromButton() {
  OpenInbox(InboxTab::None);
  _hub->Services->Analytics->ClickedInbox("MainScreen");
}

void NavigationButtons::OpenInbox(InboxTab tab) {
  _hub->Home->Popups().ShowAfterRemoteCharacters(
      [hub = _hub, tab] { hub->Hub->PresentViewController(CreateInboxHubViewController(hub, tab)); });
}

void NavigationButtons::OnInviteFriend() { _hub->Services->SocialShare->ShareFriendBattleInvite(); }

void NavigationButtons::SetupCrossPromoButton(std::function<void()> crossPromoClick) {
  _crossPromo->GetObject().SetActive(bool(crossPromoClick));
  // The connection is kept because this handler, unlike the others here, can be replaced or taken
  // away: a null function stores an empty connection. The visibility is set before this line,
  // since the function is moved from here.
  _crossPromoClick =
      crossPromoClick ? _crossPromo->Clicked.Add(std::move(crossPromoClick)) : core::Connection();
}

void NavigationButtons::OpenBattleLog() {
  _hub->Hub->PresentViewController(CreateProfilePopupHubViewController(_hub->Services, ProfileTab::Matches));
}

}  // namespace ui
