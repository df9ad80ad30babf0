/*
 * Lets a player challenge a friend or answer a friend's challenge, and enters matchmaking once
 * both have agreed. The view either creates or responds, and hides the choices while it waits. In
 * the controller, _matchId names the open challenge, _isWaiting says whether this popup owns the
 * wait in the shared client, and _isBusy blocks input while a step runs. Send and Accept both load
 * the art, start the wait and only then contact the friend; OnFound handles the end of the wait.
 * FriendChallenges shows incoming challenges in such popups, one at a time, when the hub is free.
 */
#include "ui/screens/social/friendly_match_popup.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/remote_character_loader.h"
#include "assets/factories/tour_label.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_cache.h"
#include "metagame/social/metagame_friends_client.h"
#include "metagame/social/metagame_white_label_client.h"
#include "net/metagame/metagame_async_client.h"
#include "presentation/assembly/match_art.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/loading_circle.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/character_loader.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/matchmaking/match_search.h"

namespace ui {

using metagame::BattleRequestInfo;

namespace {

// Leaves 64 free on either side of the popup.
constexpr float kPopupRoom = theme::PopupWidth - 2 * 64;
constexpr double kSecondsBetweenChallenges = 2;

RectTransform& CreatePopupRow(PopupView& view, const char* name, float height) {
  RectTransform& row = RectTransform::Create(name, &view.Panel());
  // The least size equals the preferred one, so that the layout doesn't squeeze the row.
  row.SetHints({.least = {kPopupRoom, height}, .preferred = {kPopupRoom, height}});
  row.GetObject().Add<Row>(StackStyle{.spacing = 32});
  return row;
}

// If several tours have the same name, only the first is offered.
std::vector<FriendlyMatchPopupView::Tour> ToursForFriends(const Services& services) {
  const configuration::FriendlyMatchConfiguration& config =
      services->Configuration->RemoteConfiguration().FriendlyMatchConfiguration;
  std::vector<FriendlyMatchPopupView::Tour> tours;
  const auto add = [&](const std::string& id, const LocalizedString& name) {
    // Compares the names, because the player chooses by name and couldn't tell two equal ones
    // apart. The extra tours are added first, so they win over regular tours of the same name.
    if (!std::ranges::count(tours, name, &FriendlyMatchPopupView::Tour::Name)) tours.push_back({id, name});
  };
  for (const configuration::FriendlyMatchTourConfig& tour : config.ExtraTours)
    add(tour.TourId, Localizer::Localize(tour.TourNameKey));
  if (config.RegularTours)
    for (const metagame::TourConfig& tour : services->Configs->TourConfig->GetTours(false))
      if (!tour.IsPractice) add(tour.TourId, assets::GetTourLabel(tour));
  return tours;
}

}  // namespace

// Builds the rows for creating, responding and waiting all at once. SetWaiting later shows those
// that fit.
FriendlyMatchPopupView& FriendlyMatchPopupView::Create() {
  auto& view = PopupView::Create<FriendlyMatchPopupView>("FriendlyMatchPopupView", "social_friendly_match");
  view._opponent = &PlayerRowView::Create(view.Panel());
  view._opponent->GetObject().Get<AnimatedButton>()->SetInteractable(false);
  theme::RectOf(*view._opponent).SetSize({kPopupRoom, PlayerRowView::Height});
  const auto setting = [&](const char* name, const char* key) {
    return &OptionRow::Create(view.Panel(), name, key);
  };
  view._maxCardLevel = setting("MaxCardLevel", "social_friendly_match_max_card_level");
  view._tour = setting("Tour", "social_friendly_match_tour");
  view._strings = setting("Strings", "social_friendly_match_strings");

  RectTransform& muting = CreatePopupRow(view, "Muting", 84);
  // The small preferred width of 10 and the flexible width let the text take whatever the switch
  // leaves.
  CreateLocalizedText(muting, "social_friendly_match_mute", theme::Plain(theme::SoftInk, 38).At(Align::Left))
      .GetRect()
      .SetHints({.preferred = {10, 84}, .flexible = {1, -1}});
  view._mute = &theme::CreateSwitch(muting);
  view._mute->SetOn(false);
  view._muting = &muting.GetObject();

  const auto button = [&](RectTransform& row, const char* name, const char* key, float width,
                          core::Event<>& clicked, const theme::ButtonStyle& style) {
    AnimatedButton& made = CreateTextButton(row, name, key, style);
    theme::RectOf(made).SetSize({width, theme::ButtonHeight});
    made.Own(made.Clicked.Add([&clicked] { clicked(); }));
  };
  RectTransform& request = CreatePopupRow(view, "Request", theme::ButtonHeight);
  button(request, "Send", "social_friendly_match_send", 640, view.SendClicked, theme::ButtonStyle::Green);
  view._request = &request.GetObject();
  RectTransform& response = CreatePopupRow(view, "Response", theme::ButtonHeight);
  button(response, "Refuse", "social_friend_match_refuse", 400, view.RefuseClicked, theme::ButtonStyle::Red);
  button(response, "Accept", "social_friend_match_accept", 400, view.AcceptClicked,
         theme::ButtonStyle::Green);
  view._response = &response.GetObject();

  view._waiting = &CreatePopupRow(view, "Waiting", theme::ButtonHeight);
  // The circle must come before the text, because Setup finds the text as the second child of this
  // row.
  LoadingCircle::Create(*view._waiting, 84).color = theme::Ink;
  theme::CreateText(*view._waiting, "", theme::Strong(theme::Ink, 42));
  return view;
}

// Must run before SetupCreating and SetupResponding, since both build their options from the tours
// and the highest level stored here.
void FriendlyMatchPopupView::Setup(const Services& services, const metagame::FriendInfo& opponent,
                                   std::vector<Tour> tours, int32_t highestLevel) {
  _tours = std::move(tours);
  _highestLevel = highestLevel;
  _opponent->Setup(services, {.Name = opponent.Name,
                              .PictureUrl = opponent.ProfilePicture,
                              .Score = core::FormatNumber(opponent.Trophies, "N0")});
  Localizer::ApplyLocalization(_waiting->Children()[1].GetObject().Get<Text>(),
                               "social_friendly_match_waiting", {NameInSentence(opponent.Name)});
}

// The row keeps its selection while hidden, and GetProposal still reads it. For a new challenge
// that is the first tour, as SetupCreating selects it.
void FriendlyMatchPopupView::HideTours() { _tour->GetObject().SetActive(false); }

void FriendlyMatchPopupView::SetupCreating(int32_t fixedLevel) {
  _isCreating = true;
  // SetupOptions takes a cap above the highest level for no cap, so a larger fixed one is lowered:
  // 15 becomes 12 if 12 is the highest level. With 0 the player may choose the cap.
  _fixedLevel = std::min(fixedLevel, _highestLevel);
  SetupOptions({_tours.empty() ? "" : _tours.front().Id, {.LevelCap = _fixedLevel}});
}

void FriendlyMatchPopupView::SetupResponding(const Proposal& proposal) {
  _isCreating = false;
  SetupOptions(proposal);
}

void FriendlyMatchPopupView::SetupOptions(const Proposal& proposal) {
  // Entry 0 means no cap and entry n means level n, so the index of the selected entry is the cap
  // itself and GetProposal can return it unchanged.
  std::vector<LocalizedString> levels{Localizer::Localize("social_friendly_match_no_cap")}, tours;
  for (int32_t level = 1; level <= _highestLevel; ++level)
    levels.push_back(Localizer::Localize("level_small_label", {level}));
  for (const Tour& tour : _tours) tours.push_back(tour.Name);
  // Friends' devices send one more than the highest level if there is no cap. With a highest level
  // of 12, a cap of 13 is thus out of range and selects entry 0, while 5 selects entry 5.
  const bool isCapped = proposal.Terms.LevelCap > 0 && proposal.Terms.LevelCap <= _highestLevel;
  const int32_t level = isCapped ? proposal.Terms.LevelCap : 0;
  const auto tour = std::ranges::find(_tours, proposal.TourId, &Tour::Id);
  _maxCardLevel->Setup(std::move(levels), level, false);
  _tour->Setup(std::move(tours), tour == _tours.end() ? 0 : int32_t(tour - _tours.begin()), false);
  // Entry 0 must stay the one for all strings, because GetProposal compares the selection with 0.
  _strings->Setup({Localizer::Localize("social_friendly_match_all_strings"),
                   Localizer::Localize("social_friendly_match_only_nylon")},
                  proposal.Terms.AllowsStrings ? 0 : 1, false);
  // Also applies _isCreating, which the callers set before.
  SetWaiting(false);
}

// Derives the whole state of the popup from _isCreating and isWaiting. For example, a player who
// responds and isn't waiting gets the mute switch with Refuse and Accept, but can't change the
// options. While waiting, all of these give way to the waiting row.
void FriendlyMatchPopupView::SetWaiting(bool isWaiting) {
  _request->SetActive(_isCreating && !isWaiting);
  _response->SetActive(!_isCreating && !isWaiting);
  _muting->SetActive(!_isCreating && !isWaiting);
  _waiting->GetObject().SetActive(isWaiting);
  const bool canChoose = _isCreating && !isWaiting;
  // A fixed cap leaves nothing to choose, and neither does a single tour in the next line.
  _maxCardLevel->SetActive(canChoose && _fixedLevel <= 0);
  _tour->SetActive(canChoose && _tours.size() > 1);
  _strings->SetActive(canChoose);
}

// A cap of 0 means no cap here. Use the controller's LevelCap() for the value that goes to the
// friend.
FriendlyMatchPopupView::Proposal FriendlyMatchPopupView::GetProposal() const {
  return {_tours.empty() ? "" : _tours[size_t(_tour->CurSel())].Id,
          {.LevelCap = _maxCardLevel->CurSel(), .AllowsStrings = _strings->CurSel() == 0}};
}

bool FriendlyMatchPopupView::IsMuted() const { return _mute->IsOn(); }

// The controller

static metagame::MetagameBattleRequestsClient& ChallengesOf(const HubRef& hub) {
  return *hub->Services->Clients->BattleRequests;
}

// Returns the first challenge by this friend that the player hasn't answered. Without an id, by anybody.
static std::optional<BattleRequestInfo> FindChallenge(const HubRef& hub, std::string_view friendId = "") {
  const std::string& player = hub->Services->Caches->PlayerCache->PublicId();
  // The result is a copy, so callers can keep it across a co_await even if the cache changes.
  for (const BattleRequestInfo& challenge : hub->Services->Caches->BattleRequestsCache->GetRequests())
    if (!std::ranges::count(challenge.Joined, player) &&
        (friendId.empty() || challenge.OpponentTeam().PublicId == friendId))
      return challenge;
  return std::nullopt;
}

FriendlyMatchPopupViewController::FriendlyMatchPopupViewController(const HubRef& hub,
                                                                   metagame::FriendInfo opponent,
                                                                   std::optional<BattleRequestInfo> challenge)
    : PopupViewController(FriendlyMatchPopupView::Create()), _hub(hub), _opponent(std::move(opponent)) {
  const Services& services = hub->Services;
  FriendlyMatchPopupView& view = TView();
  view.SendClicked.Add<&FriendlyMatchPopupViewController::OnSend>(this);
  view.AcceptClicked.Add<&FriendlyMatchPopupViewController::OnAccept>(this);
  view.RefuseClicked.Add<&FriendlyMatchPopupViewController::OnRefuse>(this);
  ChallengesOf(hub).ReceivedRequest.Add<&FriendlyMatchPopupViewController::OnReceived>(this);
  ChallengesOf(hub).ReceivedCancel.Add<&FriendlyMatchPopupViewController::OnCancelled>(this);
  // Uses _opponent, because the parameter has been moved from.
  view.Setup(services, _opponent, ToursForFriends(services),
             services->Configs->ItemsConfig->GetMaximumLevelAnItemMayHave());
  if (!services->Configuration->RemoteConfiguration().EnableFriendlyMatchTourSelection) view.HideTours();
  // The challenge decides the mode: with one the popup responds to it, without one it offers to
  // create a new one.
  if (challenge)
    Answer(*std::move(challenge));
  else
    view.SetupCreating(
        services->Configuration->RemoteConfiguration().FriendlyMatchConfiguration.FixedLevelCap);
}

std::shared_ptr<FriendlyMatchPopupViewController> CreateFriendlyMatchPopupViewController(
    const HubRef& hub, metagame::FriendInfo opponent, std::optional<BattleRequestInfo> challenge) {
  // The friend may have challenged the player already. The popup then answers that challenge
  // instead of making a second one. This must happen before `opponent` is moved below.
  if (!challenge) challenge = FindChallenge(hub, opponent.PublicID);
  if (hub->Services->Configuration->FeatureToggle.IsSocialOnlyFriends)
    return core::Make<WhiteLabelFriendlyMatchPopupViewController>(hub, std::move(opponent),
                                                                  std::move(challenge));
  return core::Make<FriendlyMatchPopupViewController>(hub, std::move(opponent), std::move(challenge));
}

void FriendlyMatchPopupViewController::Present() {
  PopupViewController::Present();
  // For a new challenge the music only starts in Send.
  if (_challenge) PlayMusic();
}

// However the popup closes, it stops waiting for the match, which nobody would play.
void FriendlyMatchPopupViewController::Destroy() {
  // Cleared before the wait stops, because OnFound would otherwise take the end of the wait for a
  // lost connection and close the popup again.
  _matchId.clear();
  // The hub or its services may be gone by now, and then there is no wait or music left to reset.
  if (_hub && _hub->Services) {
    StopWaiting();
    ResetMusic();
  }
  PopupViewController::Destroy();
}

core::Task<metagame::FoundMatch> FriendlyMatchPopupViewController::WaitForMatch() {
  // Marks the wait in the shared client as this popup's own, which StopWaiting checks.
  _isWaiting = true;
  return ChallengesOf(_hub).WaitForMatch();
}

// No-op if this popup isn't waiting, because others may be waiting for matches of their own.
void FriendlyMatchPopupViewController::StopWaiting() {
  if (std::exchange(_isWaiting, false)) ChallengesOf(_hub).CancelWaitForMatch();
}

void FriendlyMatchPopupViewController::PlayMusic() {
  const Services& services = _hub->Services;
  // Only the first call remembers the music. A second one would otherwise store the match music as
  // the former one, and ResetMusic would never get back to the hub's.
  if (!_formerMusic) _formerMusic = services->MetagameAudio->GetMusicState();
  PlayConfiguredMusic(services, &configuration::SoundConfiguration::FriendlyMatchmakingMusic);
}

void FriendlyMatchPopupViewController::ResetMusic() {
  // Emptying _formerMusic makes a second call do nothing, so Destroy may call this after Send has
  // already reset the music.
  if (const auto former = std::exchange(_formerMusic, std::nullopt))
    _hub->Services->MetagameAudio->SetMusicStateIfNeeded(*former);
}

// Returns the cap in the form that friends' devices exchange: without a cap, one more than any card's level.
int32_t FriendlyMatchPopupViewController::LevelCap() const {
  // The cap of an incoming challenge already has the exchanged form. For the player's own, with a
  // highest level of 12, a choice of 5 stays 5 and no cap becomes 13.
  if (_challenge) return _challenge->LevelCap;
  const int32_t chosen = TView().GetProposal().Terms.LevelCap;
  return chosen > 0 ? chosen : _hub->Services->Configs->ItemsConfig->GetMaximumLevelAnItemMayHave() + 1;
}

// Takes the analytics method as a pointer, since the reports on accepting, refusing, cancelling
// and muting carry the same data. Call it before _matchId is cleared, because the report includes
// it.
void FriendlyMatchPopupViewController::Report(
    void (analytics::RudaraAnalytics::*report)(const analytics::FriendMatchInvitation&)) const {
  const Services& services = _hub->Services;
  const FriendlyMatchPopupView::Proposal proposal = TView().GetProposal();
  (*services->Analytics.*
   report)({.SenderId = _opponent.PublicID,
            .IsFacebookFriend = services->Caches->FriendsCache->IsFacebookFriend(_opponent.ProviderUserId),
            .MatchId = _matchId,
            .TourId = proposal.TourId,
            .LevelCap = LevelCap(),
            .AllowAllStrings = proposal.Terms.AllowsStrings});
}

// While busy, OnAccept, OnRefuse, Back and OnReceived do nothing. Each step that sets this must
// therefore reset it or close the popup, or the player would be stuck in it.
void FriendlyMatchPopupViewController::SetBusy(bool isBusy) {
  _isBusy = isBusy;
  TView().SetupCloseButton(!isBusy);
}

// The match begins as soon as both players have agreed, so each loads the champions and the court before.
core::Task<bool> FriendlyMatchPopupViewController::LoadChampions() {
  return LoadCharacterBundles(this, _hub->Services, _hub->Characters->MissingBundles(),
                              WhileDownloading::Hide);
}

core::Task<bool> FriendlyMatchPopupViewController::LoadCourt() {
  return LoadTour(this, _hub->Services, *_hub->Art->Tours, TView().GetProposal().TourId,
                  TourDownloadReason::Match);
}

// After success the popup stays open in its waiting state until OnFound, OnCancelled or the player
// ends it. After a failure the choices return, so the player can send again.
core::Task<> FriendlyMatchPopupViewController::Send() {
  const Services services = _hub->Services;
  SetBusy(true);
  TView().SetWaiting(true);
  PlayMusic();
  const core::Task<bool> champions = LoadChampions();
  bool isReady = co_await champions;
  if (isReady) {
    const core::Task<bool> court = LoadCourt();
    isReady = co_await court;
  }
  if (isReady) {
    const auto [tourId, terms] = TView().GetProposal();
    const int32_t levelCap = LevelCap();
    // The wait starts before the request goes out, because the friend may accept at once and the
    // match would otherwise arrive with nobody waiting.
    const core::Task<metagame::FoundMatch> waiting = WaitForMatch();
    waiting.Then(this, [this](const auto& match) { OnFound(match); });
    services->Analytics->FriendMatchInvitationSent(
        levelCap, terms.AllowsStrings, tourId,
        services->Caches->FriendsCache->IsFacebookFriend(_opponent.ProviderUserId));
    const core::Task<BattleRequestInfo> sending =
        ChallengesOf(_hub).SendRequestMatch(_opponent.PublicID, levelCap, tourId, terms.AllowsStrings);
    // Waits for the end whatever the outcome, so that the lines below can deal with a failure,
    // too.
    co_await sending.Ended();
    // Not busy any more although the wait goes on, so that the player can withdraw the challenge
    // with Back.
    SetBusy(false);
    if (sending.HasSucceeded()) {
      // The id is only known now. If the wait was cancelled before this, OnFound saw an empty id
      // and left the popup open, so the check below has to make up for it.
      _matchId = sending.Get().MatchId;
      if (waiting.IsCancelled()) {  // the connection was lost meanwhile: nobody waits for the match
        ChallengesOf(_hub).SendCancelRequest(_matchId).Forget();
        ShowToast(services, "friend_invite_canceled");
        co_return Close();
      }
      ShowToast(services, "social_friend_match_request_sent");
      co_return;
    }
    // Sending failed and _matchId is still empty, so OnFound ignores the end of this wait and the
    // popup stays open.
    StopWaiting();
  }
  // Reached if a download or the sending failed.
  ResetMusic();
  SetBusy(false);
  TView().SetWaiting(false);
}

core::Task<> FriendlyMatchPopupViewController::Accept() {
  const Services services = _hub->Services;
  SetBusy(true);
  TView().SetWaiting(true);
  const core::Task<bool> champions = LoadChampions();
  const bool areThere = co_await champions;
  if (!areThere) {  // the player may accept again
    SetBusy(false);
    co_return TView().SetWaiting(false);
  }
  // Reported only when the champions are there. Before that the player can accept again, and each
  // attempt would count.
  Report(&analytics::RudaraAnalytics::FriendMatchInvitationAccepted);
  if (TView().IsMuted()) Mute().Forget();
  const core::Task<bool> court = LoadCourt();
  const bool isReady = co_await court;
  if (isReady) {
    // As in Send, the wait must be running before the friend's side learns of the answer.
    WaitForMatch().Then(this, [this](const auto& match) { OnFound(match); });
    const core::Task<> accepting = ChallengesOf(_hub).SendAcceptRequest(_matchId);
    co_await accepting.Ended();
    SetBusy(false);
    // The popup keeps waiting for OnFound. Meanwhile the player learns if the friend has gone
    // offline.
    if (accepting.HasSucceeded()) co_return TellIfOffline().Forget();
  }
  // Must come before OnRefuse, which does nothing while the popup is busy.
  SetBusy(false);
  ShowToast(services, "friend_invite_canceled");
  // Without the court the challenge hasn't been answered yet, so it is refused for the friend's
  // sake. If accepting failed, the popup only closes, and Destroy stops the wait.
  if (isReady)
    Close();
  else
    OnRefuse();
}

// The popup stays open, because the friend may only be looking at another app.
core::Task<> FriendlyMatchPopupViewController::TellIfOffline() {
  const Services services = _hub->Services;
  // Loads the list anew, because the status in the cache may be out of date.
  const core::Task<> loading = services->Clients->Friends->FriendListLoad();
  co_await loading.Ended();
  const metagame::FriendInfo* friendNow = services->Caches->FriendsCache->FriendGet(_opponent.PublicID);
  // Checked after the await, since the match may have begun or the wait ended in the meantime. The
  // friend may also be missing from the new list.
  if (_isWaiting && friendNow && friendNow->Status == metagame::PlayerOnlineStatus::Offline)
    ShowToast(services, "social_friends_play_offline", {NameInSentence(friendNow->Name)});
}

void FriendlyMatchPopupViewController::OnAccept() {
  if (!_isBusy) Accept().Forget();
}

void FriendlyMatchPopupViewController::OnRefuse() {
  if (!_isBusy) Refuse().Forget();
}

// Cancels the challenge before the popup closes, because the next challenge shows as soon as it has closed.
core::Task<> FriendlyMatchPopupViewController::Refuse() {
  SetBusy(true);
  Report(&analytics::RudaraAnalytics::FriendMatchInvitationRejected);
  if (TView().IsMuted()) Mute().Forget();
  const core::Task<> cancelling = ChallengesOf(_hub).SendCancelRequest(_matchId);
  co_await cancelling.Ended();
  // Closes even if cancelling failed, unlike Withdraw, which then stays open for another try.
  Close();
}

void FriendlyMatchPopupViewController::Back() {
  if (!_isBusy) Withdraw().Forget();
}

core::Task<> FriendlyMatchPopupViewController::Withdraw() {
  Report(&analytics::RudaraAnalytics::FriendMatchInvitationCancelled);
  // Without an id no challenge is open, so there is nothing to cancel and the popup just closes.
  if (!_matchId.empty()) {
    SetBusy(true);
    const core::Task<> cancelling = ChallengesOf(_hub).SendCancelRequest(_matchId);
    co_await cancelling.Ended();
    // Reset before the check for failure, because Back would otherwise ignore the next try.
    SetBusy(false);
    if (cancelling.HasFailed()) co_return;  // the player may try again
  }
  Close();
}

// Mutes challenges for today, and refuses the others that have arrived.
core::Task<> FriendlyMatchPopupViewController::Mute() {
  // The client and the id are kept in local variables, because the callers don't wait for this
  // task and the popup may close or clear _matchId before the muting ends.
  const auto client = _hub->Services->Clients->BattleRequests;
  const std::string answered = _matchId;
  Report(&analytics::RudaraAnalytics::FriendMatchInvitationMute);
  const core::Task<> muting = client->MuteFriendlyMatches();
  co_await muting.Ended();
  if (!muting.HasSucceeded()) co_return;
  // Goes through a copy, because cancelling may change the client's list. The answered challenge
  // is left out, as Accept or Refuse deals with it.
  for (const BattleRequestInfo& other : std::vector(client->GetRequests()))
    if (other.MatchId != answered) client->SendCancelRequest(other.MatchId).Forget();
}

void FriendlyMatchPopupViewController::Answer(BattleRequestInfo challenge) {
  _matchId = challenge.MatchId;
  TView().SetupResponding(
      {challenge.TourId, {.LevelCap = challenge.LevelCap, .AllowsStrings = challenge.AllowAllStrings}});
  // Moved last, because the lines above still read the challenge. From here on, _challenge tells
  // the controller that the player is responding: LevelCap and OnNotFound depend on it.
  _challenge = std::move(challenge);
}

// If two friends challenge each other, the later challenge replaces the earlier one. Otherwise both would
// wait and neither could accept.
void FriendlyMatchPopupViewController::OnReceived(const BattleRequestInfo& challenge) {
  // A popup with an empty id has no challenge to replace. FriendChallenges gets the same event and
  // shows the new challenge once the hub is free.
  if (_isBusy || _matchId.empty() || challenge.OpponentTeam().PublicId != _opponent.PublicID) return;
  _matchId.clear();  // so that OnFound ignores the end of the wait
  StopWaiting();
  Answer(challenge);
}

void FriendlyMatchPopupViewController::OnCancelled(const std::optional<BattleRequestInfo>& challenge) {
  // Notices about other challenges must not close this popup, nor must any that arrive while it
  // has no open challenge.
  if (_matchId.empty() || !challenge || challenge->MatchId != _matchId) return;
  ShowToast(_hub->Services, "friend_invite_canceled");
  Close();
}

void FriendlyMatchPopupViewController::OnFound(const core::Task<metagame::FoundMatch>& match) {
  if (match.HasFailed()) return OnNotFound();
  // The connection was lost, as whenever the player looks at another app. The friend can accept meanwhile.
  // Once the player is back, FriendChallenges offers the match, or withdraws the challenge.
  if (match.IsCancelled()) {
    // An empty id means that the popup ended the wait itself, as in Destroy or OnReceived, or that
    // Send is still running and checks for the cancelled wait itself.
    if (!std::exchange(_matchId, "").empty()) Close();
    return;
  }
  const auto [tourId, terms] = TView().GetProposal();
  _matchId.clear();
  // Without this, Destroy would cancel the wait for the very match that was just found.
  _isWaiting = false;
  // The search is built now, while the match and the terms are at hand, and captured by value
  // along with the hub, so the callback doesn't need the popup. The hub is checked again because
  // it may be gone by then.
  Close([hub = _hub, search = MatchSearch::OfFriend(_hub->Services, tourId, match.Get(), terms)] {
    if (hub) EnterMatchmaking(*hub, search).Forget();
  });
}

// Called if there was no room for the match. The challenge is used up, but whoever made it can make another
// one at once.
void FriendlyMatchPopupViewController::OnNotFound() {
  ShowToast(_hub->Services, "overlay_find_match");
  _isWaiting = false;
  // The id is emptied in the same step, so that OnCancelled ignores a notice about this challenge
  // and no second message appears.
  ChallengesOf(_hub).SendCancelRequest(std::exchange(_matchId, "")).Forget();
  // The music isn't reset here, because Destroy does that when the popup closes.
  if (_challenge) return Close();
  ResetMusic();
  TView().SetWaiting(false);
}

// Closes the popup and withdraws the challenge when the player returns to the app. Usually the connection was
// lost meanwhile: then OnFound closes the popup, and the challenge stays open.
void FriendlyMatchPopupViewController::OnApplicationPause(bool pause) {
  PopupViewController::OnApplicationPause(pause);
  // With an open challenge and no connection, Back must not run, because it would withdraw a
  // challenge that the friend can still accept. With an empty id there is nothing to lose, so the
  // popup closes either way.
  if (!pause && (_matchId.empty() || _hub->Services->MetagameClient->IsConnected())) Back();
}

void WhiteLabelFriendlyMatchPopupViewController::Present() {
  FriendlyMatchPopupViewController::Present();
  Prepare().Forget();
}

core::Task<> WhiteLabelFriendlyMatchPopupViewController::Prepare() {
  const Services& services = _hub->Services;
  // Keeps the player from sending or answering until the earlier friend matches are cleared.
  SetBusy(true);
  TView().SetWaiting(true);
  // Lives in the coroutine itself, so it outlasts the await below that needs it.
  metagame::MetagameWhiteLabelClient client(services->ClientQueue, services->Caches->PlayerCache);
  const core::Task<> clearing = client.ClearFriendMatches();
  co_await clearing.Ended();
  // Happens even if the clearing failed, and brings back the rows of the mode chosen in the
  // constructor.
  TView().SetWaiting(false);
  SetBusy(false);
}

// Incoming challenges

FriendChallenges::FriendChallenges(const HubRef& hub) : _hub(hub) {
  // Without these clients nothing is observed, so the other methods, which rely on them, don't get
  // called from here.
  if (!hub->Services->Clients || !hub->Services->Clients->BattleRequests) return;
  metagame::MetagameBattleRequestsClient& client = ChallengesOf(hub);
  client.ReceivedRequest.Add<&FriendChallenges::OnReceived>(this);
  // For challenges that were made while the connection was lost.
  hub->Services->Caches->BattleRequestsCache->AddCacheObserverCallback<&FriendChallenges::OnLoaded>(
      this, /*addOnly=*/true);
  // Some challenges may have been waiting since before this object existed.
  ShowAll().Forget();
}

void FriendChallenges::OnReceived(const BattleRequestInfo& challenge) {
  const Services& services = _hub->Services;
  const metagame::BattleTeamMemberInfo& sender = challenge.OpponentTeam();
  services->Analytics->FriendMatchInvitationReceived(
      {.SenderId = sender.PublicId,
       .IsFacebookFriend = services->Caches->FriendsCache->IsFacebookFriend(sender.ProviderUserId),
       .MatchId = challenge.MatchId,
       .TourId = challenge.TourId,
       .LevelCap = challenge.LevelCap,
       .AllowAllStrings = challenge.AllowAllStrings});
  // Does nothing if the loop is already running, which finds the new challenge on its next round.
  ShowAll().Forget();
}

bool FriendChallenges::IsHubBusy() const { return _hub->Home->IsBusyPresenting() || _hub->Hub->Presenting(); }

// Withdraws the player's own challenges. Call this only while no popup waits for their matches.
void FriendChallenges::WithdrawOwn() const {
  metagame::MetagameBattlesRequestCache& challenges = *_hub->Services->Caches->BattleRequestsCache;
  // A copy, because RemoveRequest changes the list in the cache during the loop.
  const std::vector<BattleRequestInfo> own = challenges.GetWaitingBattles();
  for (const BattleRequestInfo& one : own) {
    challenges.RemoveRequest(one.MatchId);
    ChallengesOf(_hub).SendCancelRequest(one.MatchId, /*unlessAwaited=*/true).Forget();
  }
  // One message is enough, however many challenges were withdrawn.
  if (!own.empty()) ShowToast(_hub->Services, "friend_invite_canceled");
}

core::Task<> FriendChallenges::ShowAll() {
  // Only one loop may run at a time, or two popups could compete for the hub.
  if (std::exchange(_isShowing, true)) co_return;
  const Services services = _hub->Services;
  // The services and the token are copied, because the hub may go away during one of the awaits.
  // The token then tells, without touching the hub.
  const core::CancelToken token = _hub->Token;
  while (services->Caches->BattleRequestsCache->HasRequestsWaiting()) {
    // Refreshes the friends first, so that the lookup below finds a new friend. A failure doesn't
    // matter, as the challenge itself has enough data about the sender.
    const core::Task<> updating = services->Clients->Friends->UpdateFriendListIfNecessary();
    co_await updating.Ended();
    while (!token.IsCancelled() && IsHubBusy()) co_await core::Delay(0, token);
    // Nothing below may run once the token is cancelled, since it all needs the hub.
    if (token.IsCancelled()) break;
    // No popup is open at this point, as the hub isn't busy, so none can be waiting for these
    // matches.
    WithdrawOwn();
    const std::optional<BattleRequestInfo> challenge = FindChallenge(_hub);
    if (!challenge) break;  // the friend has withdrawn it
    const metagame::BattleTeamMemberInfo& sender = challenge->OpponentTeam();
    const metagame::FriendInfo* known = services->Caches->FriendsCache->FriendGet(sender.PublicId);
    const auto popup = CreateFriendlyMatchPopupViewController(
        _hub,
        known ? *known
              : metagame::FriendInfo{.PublicID = sender.PublicId,
                                     .ProviderUserId = sender.ProviderUserId,
                                     .ProfilePicture = sender.ImageUrl,
                                     .Name = sender.Name},
        challenge);
    const core::Task<> closed = PresentUntilClosed(core::Ref<ViewController>(_hub->Hub), popup);
    co_await closed;
    // Gives the player a moment in the hub before the next popup. If the token is cancelled
    // meanwhile, the check above ends the loop.
    co_await core::Delay(kSecondsBetweenChallenges, token);
  }
  _isShowing = false;
}

}  // namespace ui
