#include "ui/screens/mainhub/popups/club_popups.h"

#include "analytics/rudara_analytics.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "net/metagame/failure.h"
#include "net/metagame/metagame_client.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/clubs/clubs_out_popup.h"
#include "ui/screens/mainhub/hub_links.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

namespace {

using theme::ButtonStyle;

void ReportJoinedFromCache(const Services& services) {
  if (const metagame::ClubSummary* club = services->Caches->ClubCache->ClubSummary())
    ReportClubJoined(services, *club, services->Caches->ClubLeagueCache->CurrentLeague());
}

void ShowError(const Services& services, const core::Task<>& request) {
  const std::string_view key =
      metagame::ClubsErrorCodeParser::InvitationCodeToLocalizationKey(net::CodeOf(request));
  ShowToast(services, key);
}

core::Task<> Decline(const HubContext& hub, std::string clubId) {
  const core::Task<> declining = hub.Services->Clients->Club->DeclineInvitation(std::move(clubId));
  co_await declining.Ended();
  if (!declining.HasSucceeded()) ShowError(hub.Services, declining);
}

core::Task<> ReportJoinedByInvitation(const HubContext& hub, std::string clubId) {
  const auto request = hub.Services->Clients->Club->GetClub(std::move(clubId));
  co_await request.Ended();
  if (!request.HasSucceeded()) co_return ReportJoinedFromCache(hub.Services);
  ReportClubJoined(hub.Services, request.Get().Club, &request.Get().League);
}

core::Task<> Accept(const HubContext& hub, std::string clubId) {
  const core::Task<> accepting = hub.Services->Clients->Club->AcceptInvitation(clubId);
  co_await accepting.Ended();
  if (!accepting.HasSucceeded()) co_return ShowError(hub.Services, accepting);
  ReportJoinedByInvitation(hub, clubId).Forget();
  if (!hub.Hub->Presenting() && hub.Home->HasFocus && !hub.Services->Matches->IsAway())
    hub.Hub->Show(MainHubTab::Social);
}

enum class Answer : uint8_t { Closed, Accepted, Declined, WantsToSeeIt };
struct Choice {
  std::string_view TextKey;
  Answer Means;
  ButtonStyle Style;
};

core::Task<Answer> Ask(const HubContext& hub, const GenericPopupStyle& style,
                       std::initializer_list<Choice> choices) {
  using Make = GenericPopupFactory;
  const core::CompletionSource<Answer> answer;
  const auto say = [&](Answer what) { return [answer, what] { answer.Complete(what); }; };
  GenericPopupView::Buttons buttons;
  for (const Choice& choice : choices) {
    const LocalizedString text = Localizer::Localize(choice.TextKey);
    buttons.push_back(choice.Means == Answer::Declined
                          ? Make::CreateCancelButton(text, say(choice.Means), choice.Style)
                          : Make::CreateConfirmButton(text, say(choice.Means), choice.Style));
  }
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupMultipleButtons(style, Make::CreateCloseButton(say(Answer::Closed)), buttons);
  hub.Hub->PresentViewController(popup);
  return answer.GetTask();
}

}  // namespace

static bool AreClubsOpen(const HubContext& hub) {
  return hub.Hub->GetViewControllerByType<SocialHubViewController>()->AreClubsAvailable();
}

bool AreClubsNew(const HubContext& hub) {
  return !hub.Services->Caches->ClubCache->HasSeenClubOutPopup() && AreClubsOpen(hub);
}
void MarkClubsSeen(const HubContext& hub) { hub.Services->Caches->ClubCache->SetHasSeenClubOutPopup(true); }

core::Task<> ShowClubsUnlocked(const HubContext& hub) {
  MarkClubsSeen(hub);
  const auto popup = CreateClubsOutPopupViewController(hub.Services);
  popup->TView().Own(popup->GoToClubs.Add([hub = hub.Hub] {
    if (hub) hub->Show(MainHubTab::Social);
  }));
  return PresentUntilClosed(hub.Hub, popup);
}

bool IsClubApplicationApproved(const HubContext& hub) {
  const metagame::MetagameClubCache& clubs = *hub.Services->Caches->ClubCache;
  return clubs.ClubSummary() && !clubs.HasSeenApplicationApprovedPopup();
}

core::Task<> ShowClubApplicationApproved(const HubContext& hub) {
  metagame::MetagameClubCache& clubs = *hub.Services->Caches->ClubCache;
  clubs.SetHasSeenApplicationApprovedPopup(true);
  ReportJoinedFromCache(hub.Services);
  const core::Task<Answer> answer =
      Ask(hub,
          {Localizer::Localize("club_application_popup_title"),
           Localizer::Localize("club_application_popup_text", {NameInSentence(clubs.ClubSummary()->Name)})},
          {{"button_ok_label", Answer::Closed, ButtonStyle::Orange},
           {"club_application_popup_go_button", Answer::WantsToSeeIt, ButtonStyle::Blue}});
  if (co_await answer == Answer::WantsToSeeIt) hub.Hub->Show(MainHubTab::Social);
}

bool IsClubInvitationDue(const HubContext& hub) {
  const metagame::MetagameClubCache& clubs = *hub.Services->Caches->ClubCache;
  return !hub.Popups->Requested.ClubInvitationPresented && !clubs.ClubSummary() && clubs.LatestInvitation() &&
         AreClubsOpen(hub);  // or the player couldn't accept the invitation
}

core::Task<> ShowClubInvitation(const HubContext& hub) {
  hub.Popups->Requested.ClubInvitationPresented = true;
  const metagame::ClubInvitation invitation = *hub.Services->Caches->ClubCache->LatestInvitation();
  const std::string& clubId = invitation.Club.Id;
  hub.Services->Analytics->ClubInvitationPopupShown(hub.Services->Caches->PlayerCache->PublicId(), clubId);
  const core::Task<Answer> answer = Ask(
      hub,
      {Localizer::Localize("club_invitation_title"),
       Localizer::Localize("club_invitation_description",
                           {NameInSentence(invitation.InviterName), NameInSentence(invitation.Club.Name)})},
      {{"social_friend_match_accept", Answer::Accepted, ButtonStyle::Green},
       {"social_friend_match_refuse", Answer::Declined, ButtonStyle::Red},
       {"club_application_popup_go_button", Answer::WantsToSeeIt, ButtonStyle::Blue}});
  const Answer said = co_await answer;
  if (said == Answer::Accepted) co_await Accept(hub, clubId);
  if (said == Answer::Declined) Decline(hub, clubId).Forget();
  if (said == Answer::WantsToSeeIt) ShowClub(hub, clubId, "ClubInvitation").Forget();
}

}  // namespace ui
