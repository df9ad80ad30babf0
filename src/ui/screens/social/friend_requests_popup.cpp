/*
 * Fills a popup with friend requests and sends on the player's answers. The controller observes
 * the friends cache and passes the view its own copy of the requests, or has it show a loading
 * notice. The view reloads its list from that copy, with cells copied from one hidden template.
 * Answers travel the other way: a cell gives its index to the view, the view raises an event with
 * the request, and the controller calls the friends client and reports to analytics. The
 * controller doesn't remove rows itself, as the list only changes when the cache does.
 */
#include "ui/screens/social/friend_requests_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/format.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_client.h"
#include "ui/kit/list_area.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::FriendRequestInfo;
using theme::ButtonStyle;

// One request with its two buttons. A cell keeps no request of its own, only its index in the
// list, and leaves the answer to the view.
class FriendRequestCellView : public ListCell {
 public:
  CLONEABLE(FriendRequestCellView)

  core::Ref<FriendRequestsPopupView> View;

  static FriendRequestCellView& Create(FriendRequestsPopupView& view) {
    RectTransform& rect = RectTransform::Create("FriendRequestCell", &view.GetTransform());
    // The template stays inactive, so that it doesn't show up in the popup as a row of its own.
    rect.GetObject().SetActive(false);
    PlayerRowView& row = PlayerRowView::Create(rect);
    theme::RectOf(row).Fill();
    // Only the two icon buttons take taps here, not the row as a whole.
    row.GetObject().Get<AnimatedButton>()->SetInteractable(false);
    row.SetButtonsApart();
    const auto add = [&](const char* name, const char* icon, const ButtonStyle& style) {
      auto& button = theme::CreateIconButton<AnimatedButton>(row.Buttons(), icon, style);
      button.GetObject().name = name;
      theme::RectOf(button).SetSize({112, 80});
    };
    // Refuse must be added before Accept, because Awake finds the buttons by position: 0 refuses
    // and 1 accepts. In the opposite order the cross would accept.
    add("Refuse", "cross", ButtonStyle::Red);
    add("Accept", "check", ButtonStyle::Green);
    auto& cell = rect.GetObject().Add<FriendRequestCellView>();
    // Setup doesn't set View, so the copies depend on the value that the template gets here.
    cell.View = &view;
    return cell;
  }

  void Setup(const Services& services, const FriendRequestInfo& request) {
    Row().Setup(services, {.Name = request.Name,
                           .PictureUrl = request.ProfilePicture,
                           .Score = core::FormatNumber(request.Trophies, "N0"),
                           .Room = 278});
  }

 protected:
  void Awake() override {
    Button(0).Clicked.Add<&FriendRequestCellView::OnRefuse>(this);
    Button(1).Clicked.Add<&FriendRequestCellView::OnAccept>(this);
  }

 private:
  // Looks the row up in the cell's own children instead of keeping a reference from Create, so a
  // copy finds its own row. The PlayerRowView must remain the first child.
  PlayerRowView& Row() const { return *GetTransform().Children()[0].GetObject().Get<PlayerRowView>(); }
  AnimatedButton& Button(size_t index) const {
    return *Row().Buttons().Children()[index].GetObject().Get<AnimatedButton>();
  }
  // The index is read at the time of the tap, because a cell can stand for different requests over
  // time.
  void OnAccept() { View->Answer(DataIndex(), View->AcceptClicked); }
  void OnRefuse() { View->Answer(DataIndex(), View->RefuseClicked); }
};

FriendRequestsPopupView& FriendRequestsPopupView::Create() {
  constexpr float foot = 200, margin = 40;
  auto& view =
      PopupView::Create<FriendRequestsPopupView>("FriendRequestsPopupView", "social_friends_requests", 1500);
  RectTransform& room = RectTransform::Create("Requests", &view.Panel());
  // Keeps 200 free at the bottom for the two buttons that answer all requests, and the header plus
  // a margin of 40 at the top.
  room.Fill(margin, foot, margin, HeaderHeight + margin);
  view._list = &CreateList(room);
  view._list->SetDelegate(&view);
  view._teaser = &ListTeaserView::Create(room);
  view._notice = &LoadingNotice::Create(room, theme::SoftInk);
  view._requestCell = &FriendRequestCellView::Create(view);

  // Both buttons are 440 wide and sit 235 to either side of the centre, which leaves a gap of 2 *
  // 235 - 440 = 30 between them.
  const auto answerAll = [&](const char* name, const char* key, float x, core::Event<>& clicked,
                             const ButtonStyle& style) {
    AnimatedButton& button = CreateTextButton(view.Panel(), name, key, style);
    button.Own(button.Clicked.Add([&clicked] { clicked(); }));
    return &theme::Pin(button, {0.5f, 0}, {x, 110}, {440, theme::ButtonHeight});
  };
  view._refuse =
      answerAll("RefuseAll", "social_friend_requests_refuse", -235, view.RefuseAllClicked, ButtonStyle::Red);
  view._accept =
      answerAll("AcceptAll", "social_friend_requests_accept", 235, view.AcceptAllClicked, ButtonStyle::Green);
  view.CloseOnBackgroundTouch();
  return view;
}

// The buttons for all requests stay off until Setup runs with at least one request.
void FriendRequestsPopupView::ShowLoading() {
  _notice->ShowLoading();
  for (const core::Ref<AnimatedButton>& button : {_accept, _refuse}) button->SetInteractable(false);
}

void FriendRequestsPopupView::Setup(const Services& services, std::vector<FriendRequestInfo> requests) {
  _notice->Hide();
  // Services and requests must be in place before the list reloads below, because its callbacks
  // read both.
  _services = services;
  _requests = std::move(requests);
  _teaser->Follow(services, *_list,
                  _requests.empty() ? "social_friend_requests_none" : "social_friend_requests_teaser");
  SetTitle(Localizer::Localize("social_friend_requests", {_requests.size()}));
  _list->ReloadInPlace();
  for (const core::Ref<AnimatedButton>& button : {_accept, _refuse})
    button->SetInteractable(!_requests.empty());
}

float FriendRequestsPopupView::GetCellViewSize(RecyclingList&, int) { return PlayerRowView::Height; }

ListCell* FriendRequestsPopupView::GetCellView(RecyclingList& list, int index, int) {
  FriendRequestCellView& cell = list.Take(*_requestCell);
  // The index is within range as long as the list was reloaded after the last change of _requests,
  // since GetNumberOfCells returns their number.
  cell.Setup(_services, _requests[size_t(index)]);
  return &cell;
}

// The next request moves up at once, so a double tap must not answer it, too.
void FriendRequestsPopupView::Answer(int index, const core::Event<const FriendRequestInfo&>& answer) {
  // This is a copy, because the handler can change the cache, which leads to Setup and replaces
  // _requests while the event is still running. An index outside the list, such as -1, makes at()
  // throw.
  const FriendRequestInfo request = _requests.at(size_t(index));
  if (_taps.Count()) answer(request);
}

FriendRequestsPopupViewController::FriendRequestsPopupViewController(const Services& services)
    : PopupViewController(FriendRequestsPopupView::Create()), _services(services) {
  FriendRequestsPopupView& view = TView();
  view.AcceptClicked.Add<&FriendRequestsPopupViewController::AcceptRequest>(this);
  view.RefuseClicked.Add<&FriendRequestsPopupViewController::RefuseRequest>(this);
  view.AcceptAllClicked.Add<&FriendRequestsPopupViewController::AcceptAllRequests>(this);
  view.RefuseAllClicked.Add<&FriendRequestsPopupViewController::RefuseAllRequests>(this);
  // All content of the view comes through this callback: nothing else in the class calls Setup or
  // ShowLoading.
  services->Caches->FriendsCache
      ->AddCacheObserverCallback<&FriendRequestsPopupViewController::OnFriendsCacheChanged>(this);
}

std::shared_ptr<FriendRequestsPopupViewController> CreateFriendRequestsPopupViewController(
    const Services& services) {
  return core::Make<FriendRequestsPopupViewController>(services);
}

void FriendRequestsPopupViewController::Present() {
  PopupViewController::Present();
  // The number is what the cache holds on opening, which can be 0 because the requests aren't
  // known yet.
  _services->Analytics->EnteredFriendRequestsPopup(
      int32_t(_services->Caches->FriendsCache->FriendRequests().size()));
}

void FriendRequestsPopupViewController::OnFriendsCacheChanged(
    const metagame::IMetagameFriendsCacheReadonly&) {
  const metagame::MetagameFriendsCache& friends = *_services->Caches->FriendsCache;
  // Requests that are already there show even before the cache calls them known. The loading
  // notice is only for an empty, unknown list, while a known empty list gets the text for no
  // requests.
  if (friends.AreRequestsKnown() || !friends.FriendRequests().empty())
    TView().Setup(_services, friends.FriendRequests());
  else
    TView().ShowLoading();
}

// An answered request leaves the cache at once.
void FriendRequestsPopupViewController::AcceptRequest(const Request& request) {
  // Read before the request is accepted, because accepting changes the cache and analytics should
  // get the state from before. The request itself stays valid throughout, as it refers to the copy
  // in Answer.
  const bool isFacebookFriend = _services->Caches->FriendsCache->IsFacebookFriend(request.ProviderUserID);
  _services->Clients->Friends->AcceptFriendRequest(request.PublicID).Forget();
  _services->Analytics->AcceptFriendRequest(request.PublicID, isFacebookFriend);
}
void FriendRequestsPopupViewController::RefuseRequest(const Request& request) {
  // Read first for the same reason as in AcceptRequest.
  const bool isFacebookFriend = _services->Caches->FriendsCache->IsFacebookFriend(request.ProviderUserID);
  _services->Clients->Friends->RefuseFriendRequest(request.PublicID).Forget();
  _services->Analytics->RejectFriendRequest(request.PublicID, isFacebookFriend);
}

void FriendRequestsPopupViewController::AcceptAllRequests() {
  // Nobody waits for this task, so the popup closes at once, whatever the server answers.
  _services->Clients->Friends->AcceptAllFriendRequests().Forget();
  _services->Analytics->AcceptAllFriendRequests();
  Close();
}
void FriendRequestsPopupViewController::RefuseAllRequests() {
  _services->Clients->Friends->RefuseAllFriendRequests().Forget();
  _services->Analytics->RejectAllFriendRequests();
  Close();
}

}  // namespace ui
