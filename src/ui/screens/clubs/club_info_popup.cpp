/*
 * Shows a club in a popup and carries out what the player does there, from joining and leaving to
 * managing members. The controller keeps its own copy of the club's data in _info, and Show
 * combines it with the caches and rules into the content of the view. Changes in the club cache
 * arrive through Follow, while Reload fetches fresh data after a refused application or
 * invitation. Actions that need the back end are coroutines, started from click handlers that
 * don't wait for them. ClubInfoPopupBuilder loads a club and opens the popup over another screen,
 * one at a time.
 */
#include "ui/screens/clubs/club_info_popup.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/i_social_share.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_client.h"
#include "net/metagame/failure.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/popup/yes_no_popup.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubcontest/club_league_hub.h"
#include "ui/screens/clubs/applications_popup.h"
#include "ui/screens/clubs/club_edit_popup.h"
#include "ui/screens/clubs/request_join_popup.h"
#include "ui/screens/clubs/user_reports_popup.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/social_share.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/ranking/league_points.h"

namespace ui {

using metagame::ClubMemberRole;
using metagame::ClubsErrorCodeParser;
using metagame::ClubSlamStatus;

ClubInfoPopupViewController::ClubInfoPopupViewController(const Services& services, ClubInfo info)
    : PopupViewController(ClubInfoPopupView::Create()), _services(services), _info(std::move(info)) {
  using Self = ClubInfoPopupViewController;
  ClubInfoPopupView& view = TView();
  view.Updated.Add<&Self::UpdateClock>(this);
  view.JoinClicked.Add<&Self::OnJoin>(this);
  view.AcceptClicked.Add<&Self::OnAccept>(this);
  view.DeclineClicked.Add<&Self::OnDecline>(this);
  view.LeaveClicked.Add<&Self::OnLeave>(this);
  view.EditClicked.Add<&Self::OnEdit>(this);
  view.ApplicationsClicked.Add<&Self::OnApplications>(this);
  view.CopyCodeClicked.Add<&Self::OnCopyCode>(this);
  view.InviteClicked.Add<&Self::OnInvite>(this);
  view.ReportClicked.Add<&Self::OnReport>(this);
  view.LeagueClicked.Add<&Self::OnLeague>(this);
  view.LeaguePointsClicked.Add<&Self::OnLeaguePoints>(this);
  view.MemberClicked.Add<&Self::OnMember>(this);
  // The subscription lasts as long as _clubChanged holds it. Leave drops it early by assigning an
  // empty value.
  _clubChanged = services->Caches->ClubCache->AddCacheObserverCallback([this](const auto&) { Follow(); },
                                                                       /*addOnly=*/true);
  Show();
}

std::shared_ptr<ClubInfoPopupViewController> CreateClubInfoPopupViewController(
    const Services& services, metagame::MetagameClubClient::ClubInfo info) {
  return core::Make<ClubInfoPopupViewController>(services, std::move(info));
}

// Content

bool ClubInfoPopupViewController::IsOwnClub() const {
  return _services->Caches->ClubCache->ClubId() == _info.Club.Id;
}

// Rebuilds the whole content from _info and the caches, so any code that changes _info has to call
// this afterwards. Actions that called ShowLoading also return to the normal view this way.
void ClubInfoPopupViewController::Show() {
  const metagame::MetagameClubCache& clubs = *_services->Caches->ClubCache;
  const metagame::MetagameClubsConfig& rules = *_services->Configs->ClubsConfig;
  ClubInfoContent content{
      .Club = _info.Club,
      .Player = clubs.GetPlayerAsClubMember(clubs.GetPlayerRoleForClub(_info.Club)),
      .Capacity = rules.Capacity,
      .CanShareInvite = _services->Configuration->RemoteConfiguration().ClubInviteLinkConfiguration.Enabled,
      .Standing = clubs.IsClubSlamVisible() ? StandingInSlam() : StandingInLeague()};
  // Set after the initializer, because the permissions depend on the role that was just found for
  // the player.
  content.Permissions = rules.GetRolePermissions(content.Player.Role);
  const metagame::TourConfig* const tour = TourToUnlock(_services, rules.UnlocksOnTourId);
  // Only players without a club are told about the tour that unlocks clubs; a member is already
  // past that condition.
  if (tour && !clubs.IsInAClub()) content.OpensInTour = tour->TourNumber;
  // Mutes are marked only among the members of the player's own club, which is also the only place
  // where OnMember offers to change them.
  if (IsOwnClub())
    for (const Member& member : _info.Club.Members)
      if (clubs.IsPlayerMuted(member.Id)) content.MutedPlayers.insert(member.Id);
  TView().Setup(_services, std::move(content));
}

// Shows changes to the player's own club. If the player left the club shown, updates its members.
void ClubInfoPopupViewController::Follow() {
  // The cache can report a change when the view no longer exists.
  if (!View()) return;
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  // If another club is shown, RemoveMember tells whether the player was still listed in it. After
  // being kicked from the club shown, the player is taken off the list and the popup is redrawn; a
  // change in the player's club while a foreign club is open ends here.
  if (!IsOwnClub()) {
    if (!_info.Club.RemoveMember(caches.PlayerCache->PublicId())) return;
  } else if (const metagame::Club* const club = caches.ClubCache->Club()) {
    // Replaces the club alone; the league and slam data in _info stay as they were loaded.
    _info.Club = *club;
  }
  Show();
}

// Replaces all of _info, including the league and slam data that Follow leaves alone.
core::Task<> ClubInfoPopupViewController::Reload() {
  const auto loading = _services->Clients->Club->GetClub(_info.Club.Id);
  co_await loading.Ended();
  if (loading.HasSucceeded()) _info = loading.Get();
  Show();  // the previous data if loading failed
}

ClubStanding ClubInfoPopupViewController::StandingInLeague() const {
  const metagame::ClubLeague& league = _info.League;
  const auto& divisions = _services->Configs->ClubLeagueConfig->OrderedLeagues;
  // A division that the config doesn't list gets the name for having no league, instead of
  // failing.
  const auto division =
      std::ranges::find(divisions, league.Division, &metagame::ClubLeagueDivisionSpec::Division);
  ClubStanding standing{
      .Division = league.Division,
      .DivisionNameKey = division != divisions.end()
                             ? division->NameKey
                             : std::string(metagame::ClubLeagueDivisionSpec::NoLeagueNameKey),
      .Ranking = Localizer::Localize("club_league_ranking_not_available")};
  // Outside a league only the division and the text for a missing ranking are shown; earnings and
  // the buttons for more keep their defaults.
  if (!league.IsInLeague) return standing;
  standing.Ranking = Localizer::Localize("club_ranking", {league.Rank});
  standing.Earnings = MetagameUtil::FormatBigNumber(league.Earnings, 2);
  standing.EarningsAreLeaguePoints = standing.HasMore = standing.ShowsLeaguePointsButton = true;
  return standing;
}

ClubStanding ClubInfoPopupViewController::StandingInSlam() const {
  ClubStanding standing{
      .Division = _info.Club.Division,
      .DivisionNameKey =
          _services->Configs->ClubSlamConfig->GetDivisionInfo(_info.Club.Division).localizationKey,
      .ShowsLeaguePointsButton = _info.League.IsInLeague};
  // Only a club on the podium list has a rank and points. For others the standing ends with the
  // division, though the league points button can still appear, as it depends on the league and
  // not on the slam.
  const metagame::ClubSlamPodiumClub* const place = _info.Slam.GetPodiumClub(_info.Club.Id);
  if (!place) return standing;
  standing.Ranking = Localizer::Localize("club_ranking", {place->Rank});
  standing.Earnings =
      Localizer::Localize("club_slam_points_short", {MetagameUtil::FormatBigNumber(place->SlamPoints, 1)})
          .Text;
  standing.HasMore = true;
  return standing;
}

// Runs on the view's Updated event and works out the remaining time anew from the clock. For a
// league valid until 1000, a clock at 940 leaves 60 seconds. A visible slam replaces the league's
// time, and when nothing is left the text says that the cycle has finished.
void ClubInfoPopupViewController::UpdateClock() {
  const int64_t now = _services->Clock->Now();
  int64_t left = _info.League.IsInLeague ? _info.League.ValidUntilUnixTime - now : 0;
  bool hasIcon = true;
  if (_services->Caches->ClubCache->IsClubSlamVisible()) {
    const ClubSlamStatus status = _info.Slam.Status(now);
    // Returns early because this state has a text of its own, which the general choice at the end
    // would replace with the one for a finished cycle.
    if (status == ClubSlamStatus::CalculatingResults)
      return TView().SetClock(Localizer::Localize("club_slam_calculating_results"), /*hasIcon=*/false);
    hasIcon = status == ClubSlamStatus::Running;
    // A slam that isn't running counts as having no time left, so it shows the finished text
    // without the icon. A finished league cycle keeps the icon.
    left = hasIcon ? _info.Slam.RemainingTime(now) : 0;
  }
  TView().SetClock(left > 0 ? LocalizedString(MetagameUtil::PrettyStringFromSeconds(left))
                            : Localizer::Localize("clubs_club_league_cycle_finished"),
                   hasIcon);
}

// Joining and leaving. The social tab updates itself when the cache changes.

void ClubInfoPopupViewController::OnJoin() {
  const auto popup = CreateClubRequestJoinPopupViewController(_services, _info.Club);
  popup->Confirmed.Add<&ClubInfoPopupViewController::OnConfirmed>(this);
  PresentViewController(popup);
}

// Sends an application, with three outcomes: it is refused, it waits for approval, or the player
// is in the club at once. The message is taken by value because the coroutine goes on after the
// caller's argument may be gone.
core::Task<> ClubInfoPopupViewController::Apply(std::string message) {
  TView().ShowLoading();
  // Reported before the request, so refused applications are counted too.
  _services->Analytics->ClubApplicationSent(_info.Club.Id, !message.empty());
  const auto applying = _services->Clients->Club->ApplyForMembership(_info.Club, message);
  co_await applying.Ended();
  if (!applying.HasSucceeded()) {
    ShowToast(_services, ClubsErrorCodeParser::CodeToLocalizationKey(
                             net::CodeOf(applying), {.InvalidText = "club_application_invalid_text",
                                                     .NameTaken = "club_name_taken",
                                                     .ClubNotFound = "club_not_found",
                                                     .Conflict = "generic_request_error",
                                                     .Default = "club_application_error"}));
    // The club shown may be out of date after a refusal, so it is loaded again. Reload calls Show
    // even if that fails, which ends the loading state.
    Reload().Forget();
  } else if (const auto& application = applying.Get()) {
    // A result that holds an application means that the player isn't a member yet. Adding it to
    // _info lets Show reflect it without another request.
    _info.Club.AddApplication(*application);
    Show();
    PresentOnTop(
        PopupUtil::CreatePopupViewController({Localizer::Localize("club_application_sent"),
                                              Localizer::Localize("club_application_sent_description")},
                                             Localizer::Localize("button_ok_label")));
  } else {
    OnJoined();
  }
}

// Shared by Apply and Accept once the player is a member. Follow comes before the report so that
// the report can use the club as the cache has it now, for example with the new member count.
void ClubInfoPopupViewController::OnJoined() {
  _services->Caches->ClubLeagueCache->UpdateClubLeague(_info.League);
  Follow();
  ReportClubJoined(_services, _info.Club, &_info.League);
}

// Joins through an invitation. Success takes the same path as an application that was approved at
// once; a refusal is explained with the texts for invitations, and the club is loaded again.
core::Task<> ClubInfoPopupViewController::Accept() {
  TView().ShowLoading();
  const core::Task<> accepting = _services->Clients->Club->AcceptInvitation(_info.Club.Id, _info.Club);
  co_await accepting.Ended();
  if (accepting.HasSucceeded()) co_return OnJoined();
  ShowToast(_services, ClubsErrorCodeParser::InvitationCodeToLocalizationKey(net::CodeOf(accepting)));
  Reload().Forget();
}

core::Task<> ClubInfoPopupViewController::Decline() {
  TView().ShowLoading();
  const core::Task<> declining = _services->Clients->Club->DeclineInvitation(_info.Club.Id);
  co_await declining.Ended();
  // No reload is needed here, as Show asks the cache again for the player's role in this club.
  if (declining.HasSucceeded()) co_return Show();
  ShowToast(_services, ClubsErrorCodeParser::InvitationCodeToLocalizationKey(net::CodeOf(declining)));
  Reload().Forget();
}

// Asks first, with a text that fits the player's position, and then leaves without waiting for the
// back end. Ownership and the number of members are read before the question and used for both the
// text and the report.
core::Task<> ClubInfoPopupViewController::Leave() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const bool isOwner = caches.ClubCache->GetPlayerRoleForClub(_info.Club) == ClubMemberRole::Owner;
  const bool isLast = _info.Club.Members.size() < 2;
  // Only an owner sees a special text, one for the last member and one for a club that lives on.
  // Anyone else gets the plain text, whatever the number of members.
  LocalizedString outcome = Localizer::Localize(!isOwner ? "club_leave_description"
                                                : isLast ? "club_leave_description_last_member"
                                                         : "club_leave_description_owner");
  if (!caches.ClubCache->IsNowEligibleForReward())
    outcome.Text += " " + Localizer::Localize("club_leave_too_late_for_prize").Text;
  const core::Task<bool> answer = AskYesOrNo(*this, {Localizer::Localize("club_leave_title"), outcome});
  if (!co_await answer) co_return;
  // Stops following the cache before the player is removed. Otherwise that change could make
  // Follow redraw a popup that is about to close.
  _clubChanged = {};
  caches.ClubSlamCache->WriteDefaults();
  _services->Analytics->ClubMemberLeft(_info.Club.Id, isOwner, isLast);
  _services->Clients->Club->RemoveMember(caches.PlayerCache->PublicId()).Forget();
  Close();
}

// The club itself

void ClubInfoPopupViewController::OnEdit() {
  // The edit popup reads the club from the cache itself, so it isn't given _info. A saved change
  // comes back to this popup through Follow when the cache reports it.
  PresentViewController(CreateClubEditPopupViewController(_services));
}

void ClubInfoPopupViewController::OnApplications() {
  PresentViewController(CreateClubApplicationsPopupViewController(_services));
}

void ClubInfoPopupViewController::OnCopyCode() { CopyText(_services, _info.Club.Code(), "club_code_copied"); }

void ClubInfoPopupViewController::OnInvite() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  _services->Analytics->ClubShareClicked(_info.Club.Id, caches.PlayerCache->PublicId(),
                                         core::Name(caches.ClubCache->GetPlayerRoleForClub(_info.Club)));
  _services->SocialShare->ShareClubInvite(_info.Club.Id, _info.Club.Name);
}

void ClubInfoPopupViewController::OnReport() {
  PresentViewController(CreateUserReportsPopupViewController(_services, _info.Club));
}

void ClubInfoPopupViewController::OnLeague() {
  // The explanation that the league is unavailable appears only if neither a slam nor a league has
  // anything to show; either one is enough to open the hub.
  if (!_services->Caches->ClubCache->IsClubSlamVisible() && !_info.League.IsInLeague)
    PresentViewController(CreateBasicInfoPopupViewController("ClubLeagueUnavailablePopupView"));
  else
    _openingLeague.Start([this] { return ShowClubLeagueHub(this, _services, _info); });
}

void ClubInfoPopupViewController::OnLeaguePoints() {
  PresentViewController(CreateLeaguePointsInfoPopupViewController(_services, LeaguePointsType::ClubLeague));
}

// Members

void ClubInfoPopupViewController::OnMember(const Member& member, const core::Transform& place) {
  // Collects the choices for the tapped member by club, role and rules. The handlers copy the
  // member, because they run later, when Follow may already have replaced the list that the
  // reference points into.
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const metagame::MetagameClubsConfig& rules = *_services->Configs->ClubsConfig;
  const ClubMemberRole role = caches.ClubCache->GetPlayerRoleForClub(_info.Club);
  std::vector<TooltipView::Choice> choices{
      {"match_history_see_profile", [this, member] { SeeProfile(member); }}};
  // For their own entry, players get only the profile.
  if (member.Id != caches.PlayerCache->PublicId()) {
    if (IsOwnClub()) {
      if (!caches.FriendsCache->IsFriend(member.Id))
        choices.push_back({"match_history_add_friend", [this, member] { AddFriend(member).Forget(); }});
      const bool isMuted = caches.ClubCache->IsPlayerMuted(member.Id);
      // Captures the state that the label was chosen for, so the action does what the player read
      // even if the mute has changed since.
      choices.push_back({isMuted ? "club_unmute" : "club_mute", [this, member, isMuted] {
                           SetPlayerMuted(*this, _services, member.Id, member.Name, !isMuted).Forget();
                         }});
    }
    if (role == ClubMemberRole::Owner && rules.SubLeaderEnabled && member.Role == ClubMemberRole::Member)
      choices.push_back({"club_promote", [this, member] { Promote(member).Forget(); }});
    // Unlike promoting, this doesn't depend on SubLeaderEnabled, so existing sub-leaders can still
    // be demoted when the rule is off.
    if (role == ClubMemberRole::Owner && member.Role == ClubMemberRole::SubLeader)
      choices.push_back({"club_demote", [this, member] { Demote(member).Forget(); }});
    // Kicking follows the permissions of the role and isn't tied to owners: the rules decide which
    // roles may remove which.
    if (rules.GetRolePermissions(role).CanRemove(member.Role))
      choices.push_back({"club_kick", [this, member] { Kick(member).Forget(); }});
  }
  TView().Offer(place, member.Id, choices);
}

core::Task<> ClubInfoPopupViewController::Kick(Member member) {
  const core::Task<bool> answer =
      AskYesOrNo(*this, {Localizer::Localize("club_kick_title"),
                         Localizer::Localize("club_kick_description", {NameInSentence(member.Name)})});
  if (!co_await answer) co_return;
  // Not awaited, so the report below counts confirmed kicks, not those that the back end has
  // carried out.
  _services->Clients->Club->RemoveMember(member.Id).Forget();
  _services->Analytics->ClubMemberKicked(_info.Club.Id);
}

// PromoteMember changes the cached role at once, and reverts it if the back end refuses.
core::Task<> ClubInfoPopupViewController::Promote(Member member) {
  // Nothing is redrawn here; Follow does that when the cache reports a change. Only success is
  // reported to analytics, and a refusal gives a general message.
  const core::Task<> promoting = _services->Clients->Club->PromoteMember(member.Id);
  co_await promoting.Ended();
  if (promoting.HasSucceeded()) co_return _services->Analytics->ClubMemberPromoted(_info.Club.Id, member.Id);
  ShowToast(_services, "generic_request_error");
}

core::Task<> ClubInfoPopupViewController::Demote(Member member) {
  const core::Task<> demoting = _services->Clients->Club->DemoteMember(member.Id);
  co_await demoting.Ended();
  if (demoting.HasSucceeded()) co_return _services->Analytics->ClubMemberDemoted(_info.Club.Id, member.Id);
  ShowToast(_services, "generic_request_error");
}

// Awaits the request itself rather than its end, because the text for a refusal is derived from
// the exception. The message starts as the one for success and is replaced only in the handler, so
// both cases share one toast. Exceptions of other types leave the coroutine before the toast.
core::Task<> ClubInfoPopupViewController::AddFriend(Member member) {
  const char* said = "social_friend_request_sent";
  _services->Analytics->ClubAddMemberAsFriend(_info.Club.Id);
  try {
    co_await _services->Clients->Friends->CreateFriendRequest(member.Id);
  } catch (const net::MetagameClientResponseException& error) {
    said = metagame::MetagameFriendsClient::ErrorTextKey(error);
  }
  ShowToast(_services, said);
}

void ClubInfoPopupViewController::SeeProfile(const Member& member) {
  PresentViewController(CreateProfilePopupHubViewController(
      _services, {.PlayerId = member.Id, .ClubInfoButtonEnabled = false}));
}

// Opening the popup from other screens

core::Task<std::string> ClubInfoPopupBuilder::OpenPopup(core::Ref<ViewController> over, Options wish) {
  // Marks the popup as open and learns in the same step whether it already was. A second call
  // during loading or while the popup is open thus ends at once. Each later exit without a popup
  // has to reset the flag, or no club could be opened again through this builder.
  if (std::exchange(_isOpen, true)) co_return "";
  const auto loading = _services->Clients->Club->GetClub(wish.ClubId);
  co_await loading.Ended();
  if (!loading.HasSucceeded()) {
    _isOpen = false;
    const std::string code = net::CodeOf(loading);
    const LocalizedString reason = Localizer::Localize(
        ClubsErrorCodeParser::CodeToLocalizationKey(code, {.InvalidText = "club_info_invalid_text",
                                                           .NameTaken = "club_name_taken",
                                                           .ClubNotFound = "club_not_found",
                                                           .Conflict = "generic_request_error",
                                                           .Default = "generic_request_error"}));
    ShowToast(_services, "club_get_club_error_message", {reason});
    // Only a failed load returns its code. The empty string stands for an opened popup, but also
    // for a call that was ignored or whose screen has gone.
    co_return code;
  }
  // The screen can disappear during loading, so the reference is checked after the wait and before
  // anything is presented over it.
  if (!over) {
    _isOpen = false;
    co_return "";
  }
  const auto popup = CreateClubInfoPopupViewController(_services, loading.Get());
  popup->Closed.Add<&ClubInfoPopupBuilder::OnClosed>(this);
  over->PresentOnTop(popup);
  _services->Analytics->ClubInfoOpened(wish.ClubId, wish.Location, wish.SharedBy);
  co_return "";
}

// Without a league the report carries an empty division and rank 0.
void ReportClubJoined(const Services& services, const metagame::ClubSummary& club,
                      const metagame::ClubLeague* league) {
  services->Analytics->ClubJoined(club.Id, club.Code(), club.Name, club.MemberCount,
                                  league ? league->Division : "", league ? league->Rank : 0);
}

// Here isMuted is the state wanted, not the present one. Everything needed after the question is
// taken by value, as the coroutine may outlive the caller's arguments; the screen is a reference
// and is used only before the first wait. Returns false if the player declines, with nothing
// changed, and true once the mute has been set or lifted.
core::Task<bool> SetPlayerMuted(ViewController& over, Services services, std::string playerId,
                                std::string name, bool isMuted) {
  name = NameInSentence(std::move(name));
  const core::Task<bool> answer = AskYesOrNo(
      over, {Localizer::Localize(isMuted ? "mute_player" : "unmute_player", {name}),
             Localizer::Localize(isMuted ? "block_communication" : "restore_communication", {name})});
  if (!co_await answer) co_return false;
  metagame::MetagameClubCache& clubs = *services->Caches->ClubCache;
  if (isMuted) {
    clubs.MutePlayer(playerId);
    services->Analytics->ClubMemberMuted(clubs.ClubId(), playerId);
  } else {
    clubs.UnmutePlayer(playerId);
    services->Analytics->ClubMemberUnmuted(clubs.ClubId(), playerId);
  }
  ShowToast(services, isMuted ? "player_muted" : "player_unmuted");
  co_return true;
}

}  // namespace ui
