/*
 * Connects the club chat's view with the chat client, the metagame caches and the popups. What the
 * player does in the view reaches handlers bound in the constructor, which pass it to a client or
 * open a popup; news from the chat client comes back through observer callbacks that refresh the
 * view. The chat client is observed for the controller's whole life, so the unread badge stays
 * right while another tab shows, but the caches are watched only between Present and Dismiss.
 * Cheers run as coroutines that wait for their client's answer before they touch analytics or the
 * wallet.
 */
#include "ui/screens/clubs/chat_tab.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/device/address_opener.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/clubs/metagame_cheer_up_bag_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/model/clubs/metagame_chat_config.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/metagame_player_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_clients.h"
#include "metagame/social/battle_log.h"
#include "net/metagame/failure.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubs/cheer_up_requests_popup.h"
#include "ui/screens/clubs/club_bar.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/clubs/share_replay_popup.h"
#include "ui/screens/clubs/user_reports_popup.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/profile/profile_hub.h"

namespace ui {

using metagame::ChatMessageType;

namespace {

// Lets the back key close the emoticons, which are only a tooltip of the chat.
class ClubChatEmoticonsViewController final : public ViewController {
 public:
  // The picker is made and shown by ClubChatTabView::ShowEmoticons; this controller only refers to
  // it, so there is no view to return and nothing to release in Destroy.
  explicit ClubChatEmoticonsViewController(TooltipView& picker) : _picker(&picker) {
    picker.Hidden.Add<&ClubChatEmoticonsViewController::OnHidden>(this);
  }

  ui::View* View() const override { return nullptr; }
  // The tooltip is already on screen by now, so presenting has nothing to bring up.
  void PresentImplementation() override { Open(); }
  // Reached by the back key with the picker still open, or from OnHidden, which has already
  // cleared _picker.
  void DismissImplementation(bool) override {
    if (_picker) _picker->Hide();
  }
  void Destroy() override {}

 protected:
  void Back() override { SelfDismiss(); }

 private:
  // The picker also hides without the back key, for instance when an emoticon is chosen. The
  // controller has to follow then, or it would stay presented for a tooltip that is gone.
  void OnHidden() {
    // Cleared before SelfDismiss, so that DismissImplementation does not hide the picker a second
    // time.
    _picker = nullptr;
    if (Presented()) SelfDismiss();
  }

  core::Ref<TooltipView> _picker;
};

}  // namespace

ClubChatTabViewController::ClubChatTabViewController(const HubRef& hub)
    : SocialHubTab(ClubChatTabView::Create()),
      _hub(hub),
      _chat(hub->Services->Clients->Chat),
      _clubInfo(core::Make<ClubInfoPopupBuilder>(hub->Services)) {
  using Self = ClubChatTabViewController;
  ClubChatTabView& view = TView();
  view.ClubInfoClicked.Add<&Self::OnClubInfo>(this);
  view.MessageSent.Add<&Self::SendChatMessage>(this);
  view.EmoticonSent.Add<&Self::SendChatEmoticon>(this);
  view.EmoticonsOpened.Add<&Self::OnEmoticons>(this);
  view.ShareReplayClicked.Add<&Self::OnShareReplay>(this);
  view.CheerUpRequestsClicked.Add<&Self::OnCheerUpRequests>(this);
  view.AskCheerUpClicked.Add<&Self::OnAskCheerUp>(this);
  view.OfflineClicked.Add<&Self::OnOffline>(this);
  view.Messages().WatchClicked.Add<&Self::WatchReplay>(this);
  view.Messages().CheerUpClicked.Add<&Self::OnCheerUp>(this);
  view.Messages().MessageClicked.Add<&Self::OnMessage>(this);
  view.Messages().AppealClicked.Add<&Self::OnAppeal>(this);
  view.BannedView().AppealClicked.Add<&Self::OnBanAppeal>(this);
  view.BannedView().CodeOfConductClicked.Add<&Self::OnCodeOfConduct>(this);
  // Registered here and not in Present, because the badge has to count messages while another tab
  // shows. Callbacks can therefore come before the tab was ever presented, which is why they test
  // IsShown or _unread first.
  _chat->AddObserver(this);
}

// Pairs with AddObserver in the constructor. The client is shared and may outlive this controller,
// and would otherwise call a destroyed observer.
ClubChatTabViewController::~ClubChatTabViewController() { _chat->RemoveObserver(this); }

std::shared_ptr<ClubChatTabViewController> CreateClubChatTabViewController(const HubRef& hub) {
  return core::Make<ClubChatTabViewController>(hub);
}

LocalizedString ClubChatTabViewController::GetName() const { return Localizer::Localize("chat_label"); }

void ClubChatTabViewController::SetupTabItemView(TabBarItemView& item) {
  _unread = &theme::CreateBadge(item, "");
  _unread->surface.fill = theme::Tone::Green.Fill();
  // Counts that came in before the badge existed were dropped, so the current one is fetched now.
  OnUnreadMessagesUpdate(_chat->GetUnreadMessagesCount());
}

void ClubChatTabViewController::OnUnreadMessagesUpdate(int32_t count) {
  if (!_unread) return;
  // The badge hides at 0, so the caption "0" written below is not seen; at 3 it shows "3".
  _unread->GetObject().SetActive(count > 0);
  theme::CaptionOf(*_unread).SetText(std::to_string(count));
}

// False while another tab shows. Messages arrive here even then.
bool ClubChatTabViewController::IsShown() const { return View() && TView().GetObject().IsActive(); }

void ClubChatTabViewController::Present() {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // Null when the player is in no club; IsNewClub is then false and ShowClub leaves the bar as it
  // is.
  const metagame::ClubSummary* const club = caches.ClubCache->ClubSummary();
  TView().Setup({.MessageMaxLength = services->Configs->ChatConfig->MessageMaxLength,
                 .SharesReplays = services->Configuration->RemoteConfiguration().EnableClubShareReplay,
                 .IsNewClub = club && club->IsNew});
  ShowClub();
  TView().Messages().Setup(services, _chat);
  TView().Messages().SetScrollToLastMessage();
  // Comes after the message list's own Setup, since it updates that list.
  SetupChat();
  MarkAsRead();
  // The callbacks capture this, so their connections are kept in _observing and dropped by
  // Dismiss. Without that, presenting again would add a second set and each change would refresh
  // the view twice.
  _observing.push_back(caches.ClubCache->AddCacheObserverCallback(
      [this](const auto&) {
        ShowClub();
        TView().Messages().UpdateList();  // the leader or the muted players may have changed
      },
      /*addOnly=*/true));
  _observing.push_back(caches.CheerUpBagCache->AddCacheObserverCallback(
      [this](const auto&) {
        SetupCheerUps();
        TView().Messages().UpdateRequests();
      },
      /*addOnly=*/true));
  _observing.push_back(
      caches.CheerUpBagCache->RequestCountChanged.Add([this] { TView().Messages().UpdateList(); }));
  // Sent after the observers are connected, so that a cache change it brings about is not missed.
  // Nothing here waits for the result.
  services->Clients->CheerUps->GetCheerUpRequests().Forget();
}

void ClubChatTabViewController::ShowClub() {
  const metagame::MetagameClubCache& clubs = *_hub->Services->Caches->ClubCache;
  if (!clubs.ClubSummary()) return;  // the player has left the club, and this tab will be removed
  TView().InfoBar().Setup(*clubs.ClubSummary(), _hub->Services->Configs->ClubsConfig->Capacity);
  // The summary can be there while the full club is not; the bar then counts 0 applications.
  TView().InfoBar().UpdateCount(clubs.Club() ? int32_t(clubs.Club()->Applications.size()) : 0);
}

// Brings the whole tab in line with the chat client. It runs when the tab is presented and on
// connecting, disconnecting and being banned, so it has to work from any earlier state.
void ClubChatTabViewController::SetupChat() {
  using enum ClubChatTabView::State;
  // Changes that come while the tab is hidden are not stored: Present calls this again and reads
  // the client's state afresh.
  if (!IsShown()) return;
  // The order sets the priority: a blocked child who is also banned sees the child notice, and a
  // banned player sees the ban whether connected or not.
  if (_chat->IsChildBlocked())
    TView().SetState(ChildBlocked);
  else if (_chat->IsBanned())
    TView().SetState(Banned);
  else
    TView().SetState(_chat->IsConnected() ? Connected : Offline);
  // Relies on BanInfo being there whenever IsBanned is true.
  if (_chat->IsBanned()) TView().BannedView().Setup(*_chat->BanInfo());
  TView().Messages().UpdateList();
  // Has to follow SetState, because SetCheerUps reads the view's state to decide which cheer
  // buttons are shut.
  SetupCheerUps();
}

// Also runs straight from the cheer-up cache's callback, so each value is read again here and none
// is kept between calls.
void ClubChatTabViewController::SetupCheerUps() {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // Own is a pointer that is null without a request of the player's own; the view then offers the
  // ask button, if CanAsk allows it.
  TView().SetCheerUps(services,
                      {.Own = caches.CheerUpBagCache->OwnCheerUpRequest(),
                       .CanAsk = services->Configuration->RemoteConfiguration().EnableClubCheerUpBag,
                       .IsBagOpening = caches.BagCache->HasAnyBagOpening(),
                       .Requests = int32_t(caches.CheerUpBagCache->RequestsToCheerUp().size())});
}

void ClubChatTabViewController::OnAddMessage(const Message&) {
  // A message that arrives while the tab is hidden must not be marked as read, or it would never
  // show up in the badge.
  if (!IsShown()) return;
  TView().Messages().UpdateList();
  MarkAsRead();
}

void ClubChatTabViewController::OnGetHistoryEnd() {
  if (IsShown()) TView().Messages().SetScrollToLastMessage();
}

// Messages have the back end's time, and this game's clock may be some seconds behind it. Games of the first
// release send their own time: a message from far in the future would make all others look read until then.
void ClubChatTabViewController::MarkAsRead() {
  // In seconds, like the timestamps and the clock's time it is added to.
  constexpr int64_t minute = 60;
  const auto& messages = _chat->GetChatMessages();
  // max_element would return the end iterator for an empty list, which must not be dereferenced.
  if (messages.empty()) return;
  // The latest time is searched for, so the result does not depend on the order in which the
  // client keeps its messages.
  const int64_t latest = std::ranges::max_element(messages, {}, &Message::timestamp)->timestamp;
  // Limits the time to between 0 and a minute from now. With the clock at 1000, a message from
  // 1030 is stored as 1030, while one from 5000 is stored as 1060. The clamp is done in 64 bits,
  // before the value is narrowed to 32.
  metagame::ChatUtils::SetLastSeenChatMessageTimestamp(
      int32_t(std::clamp<int64_t>(latest, 0, _hub->Services->Clock->Now() + minute)));
  _chat->ClearUnreadMessagesCount();
}

// Sending

void ClubChatTabViewController::ReportSent(std::string_view messageType) {
  // The player may have scrolled up to older messages and would not see their own new one.
  TView().Messages().SetScrollToLastMessage();
  _hub->Services->Analytics->ClubChatMessageSent(_hub->Services->Caches->ClubCache->ClubId(), messageType);
}

void ClubChatTabViewController::SendChatMessage(const std::string& text) {
  _chat->SendMessage(text);
  ReportSent("Text");
}

void ClubChatTabViewController::OnOffline() { ShowToast(_hub->Services, "chat_offline_message"); }

void ClubChatTabViewController::SendChatEmoticon(const std::string& emoticonId) {
  _chat->SendEmoticon(emoticonId);
  ReportSent("Emoticon");
}

// Not presented on the whole hub, where popups would have to wait until the emoticons have closed.
void ClubChatTabViewController::OnEmoticons(TooltipView& picker) {
  // The controller is presented on the tab bar's own controller, one level below the hub.
  ViewController& tabs = TabBarViewController->Controller();
  tabs.DismissPresentedViewController(/*forceDestroy=*/true);  // earlier emoticons may still be closing
  tabs.PresentViewController(core::Make<ClubChatEmoticonsViewController>(picker));
}

void ClubChatTabViewController::SendShareReplayMessage(const metagame::BattleLogEntry& match) {
  // The message carries its own copy of the names, scores and tour, so a club mate's chat can show
  // the result without this player's battle log. The scores are those of the teams.
  _chat->SendReplay({.matchReplayUrl = match.MatchReplayUrl,
                     .playerName = match.Player.Name,
                     .opponentName = match.Opponent.Name,
                     .tourId = match.Player.TourId,
                     .playerScore = match.PlayerTeamScore,
                     .opponentScore = match.OpponentTeamScore,
                     .tourNumber = match.TourNumber,
                     .victory = match.Victory});
  ReportSent("Replay");
}

void ClubChatTabViewController::OnClubInfo() {
  _clubInfo->OpenPopup(RootViewController, {_hub->Services->Caches->ClubCache->ClubId(), "Chat"}).Forget();
}

void ClubChatTabViewController::OnShareReplay() {
  const auto popup = CreateShareReplayPopupViewController(_hub->Services);
  // The popup only reports which match was picked; sending it stays here, with the other messages.
  popup->ReplaySelected.Add<&ClubChatTabViewController::SendShareReplayMessage>(this);
  RootViewController->PresentViewController(popup);
}

void ClubChatTabViewController::OnAppeal() {
  const Services& services = _hub->Services;
  device::MakeAddressOpener()->Open(services->Configs->PlayerConfig->AppealsConfiguration.GetPlayerAppealURL(
      services->Caches->PlayerCache->PublicId()));
}

void ClubChatTabViewController::OnBanAppeal() {
  // The ban may have ended between showing the button and the touch; nothing is opened then.
  if (const auto ban = _chat->BanInfo()) device::MakeAddressOpener()->Open(ban->AppealURL());
}

void ClubChatTabViewController::OnCodeOfConduct() { OpenPage(device::MakeAddressOpener(), "fair-play")(); }

void ClubChatTabViewController::WatchReplay(const Message& message, AnimatedButton& button) {
  // Blocks further presses until the request handler calls back, so that one replay is not
  // requested twice.
  button.SetInteractable(false);
  _hub->Services->ExternalRequestHandler->ReplayRequestHandler->RequestReplay(
      message.messageContent->matchReplayUrl, message.requestor.publicId,
      [button = core::Ref<AnimatedButton>(&button)] {
        // The list may have dropped the button by the time the handler calls back, hence a Ref
        // that is tested and not a plain reference.
        if (button) button->SetInteractable(true);
      },
      metagame::PostReplayScreen::Social);
}

// Cheers

static std::string CheerErrorOf(std::string_view code) {
  // Maps a failure's code to the localization key that ShowToast expects, not to a text for the
  // player.
  return std::string(metagame::CheerUpErrorCodeParser::CodeToLocalizationKey(code));
}

// Asks the club for cheers in three steps: find the bag being opened, register the request with
// the cheer-up client, then post it to the chat. The post needs the id that the second step
// returns, so a failure there leaves no message behind.
core::Task<> ClubChatTabViewController::CreateCheerUpRequest() {
  const Services services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const int32_t slot =
      caches.BagCache->GetCurrentMatchBagIndexByState(metagame::MetagameBagState::BAG_OPENING);
  // A negative slot means that no bag is being opened. The ask button stays on screen in that
  // case, only grey, so this is a normal answer to a touch and not an error.
  if (slot < 0) co_return ShowToast(_hub->Services, "no_opening_bag_message");
  // Copied before the wait, since the slot may hold another bag, or none, once the answer is here.
  // Analytics should name the bag that was asked for.
  const metagame::MetagameMatchBag bag = caches.BagCache->MatchBags()[size_t(slot)];
  const core::Task<std::string> asking = services->Clients->CheerUps->CreateCheerUpRequest(slot);
  co_await asking.Ended();
  if (!asking.HasSucceeded()) co_return ShowToast(_hub->Services, CheerErrorOf(net::CodeOf(asking)));
  // The task's result is the new request's id, by which club mates cheer.
  _chat->SendCheerUpRequest(asking.Get());
  TView().Messages().SetScrollToLastMessage();
  services->Analytics->CheerUpRequestSent(caches.ClubCache->ClubId(), bag.TourId, bag.Type);
}

void ClubChatTabViewController::OnCheerUpRequests() {
  // Cheers from the popup end in the same handlers as cheers from the chat, so the guard in
  // OnCheerUp covers a request that is shown in both places.
  const auto popup = CreateCheerUpRequestsPopupViewController(_hub->Services, _hub->Wallet);
  popup->CheerUpClicked.Add<&ClubChatTabViewController::OnCheerUp>(this);
  popup->CheerUpToAllClicked.Add<&ClubChatTabViewController::OnCheerUpToAll>(this);
  RootViewController->PresentViewController(popup);
}

// Cheers for one request and shows what the player gained, starting at origin.
core::Task<> ClubChatTabViewController::SendCheerUp(std::string requestId, core::Vector2 origin) {
  const HubRef hub = _hub;
  const Services services = hub->Services;
  const auto& requests = services->Caches->CheerUpBagCache->CheerUpRequests();
  const auto known = requests.find(requestId);
  // Copied before the wait, as the cache may drop the request once it has been cheered. A request
  // the cache does not know is still cheered; analytics then get the default tour and type.
  const metagame::CheerUpRequestFullInfo request =
      known == requests.end() ? metagame::CheerUpRequestFullInfo() : known->second;
  const core::Task<int32_t> cheering = services->Clients->CheerUps->SendCheerUp(requestId);
  co_await cheering.Ended();
  if (!cheering.HasSucceeded()) co_return ShowToast(_hub->Services, CheerErrorOf(net::CodeOf(cheering)));
  services->Analytics->CheerUpSent(services->Caches->ClubCache->ClubId(), request.Tour, request.Type);
  // The number the client returns is the gain to show.
  hub->Wallet->ShowGains(cheering.Get(), 0, origin);
}

// Here the returned gain covers all the requests together, and goes to analytics as well as to the
// wallet.
core::Task<> ClubChatTabViewController::SendCheerUpToAll(core::Vector2 origin) {
  const HubRef hub = _hub;
  const Services services = hub->Services;
  const core::Task<int32_t> cheering = services->Clients->CheerUps->SendCheerUpToAll();
  co_await cheering.Ended();
  if (!cheering.HasSucceeded()) co_return;
  services->Analytics->CheerUpSentToAll(services->Caches->ClubCache->ClubId(), cheering.Get());
  hub->Wallet->ShowGains(cheering.Get(), 0, origin);
}

// Touches on others' messages

void ClubChatTabViewController::OnMessage(const Message& message, const core::Transform& place) {
  const Services& services = _hub->Services;
  // Copied, because the choices run later, when the message this reference points to may have been
  // replaced in the list.
  const metagame::ChatUser author = message.requestor;
  // Read once when the menu opens. The label and the action both use this value, so a choice
  // labelled "club_mute" can only mute, even if the cache changes meanwhile.
  const bool isMuted = services->Caches->ClubCache->IsPlayerMuted(author.publicId);
  std::vector<TooltipView::Choice> choices{
      {"match_history_see_profile",
       [this, author] {
         RootViewController->PresentViewController(
             CreateProfilePopupHubViewController(_hub->Services, {.PlayerId = author.publicId}));
       }},
      {isMuted ? "club_unmute" : "club_mute", [this, author, isMuted] {
         SetPlayerMuted(*RootViewController, _hub->Services, author.publicId, author.name, !isMuted).Forget();
       }}};
  // Added last, so the other two choices keep their places whether or not reporting is enabled.
  // The whole message is copied, since the report needs more than its author.
  if (services->Configs->ClubsConfig->ChatReportEnabled)
    choices.push_back({"chat_report_message", [this, message] {
                         RootViewController->PresentViewController(
                             CreateUserReportsPopupViewController(_hub->Services, message));
                       }});
  TView().Offer(place, message.id, choices);
}

}  // namespace ui
