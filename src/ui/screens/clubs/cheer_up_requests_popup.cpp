/*
 * Shows the open requests for cheers in a popup, with a button for answering all at once. On
 * Present the controller copies the requests out of the cheer-up cache into the view, starts the
 * cells' entrance, and then observes the cache so that the copies and the shown cells follow it.
 * Clicks go the other way: from a cell or the bottom button to the view's events, and on to the
 * controller's events of the same names, whose listeners do the actual cheering. Cells are
 * recycled, so _requests holds the state of each row and a cell only displays it.
 */
#include "ui/screens/clubs/cheer_up_requests_popup.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/common/wallet.h"

namespace ui {

CheerUpRequestsPopupView& CheerUpRequestsPopupView::Create() {
  constexpr float foot = 210;
  auto& view = PopupView::Create<CheerUpRequestsPopupView>("CheerUpRequestsPopupView",
                                                           "cheer_up_requests_title", 1500);
  RectTransform& room = RectTransform::Create("Requests", &view.Panel());
  // The list stays clear of the lowest 210 units, where the button for all requests is pinned 110
  // above the edge.
  room.Fill(30, foot, 30, HeaderHeight + 30);
  view._list = &CreateList(room, 24);
  view._list->SetDelegate(&view);
  view._requestCell = &CreateListCell(*view._list, "Request");
  view._teaser = &ListTeaserView::Create(room);
  view._toAll =
      &CreateTextButton(view.Panel(), "CheerUpToAll", "cheer_up_to_all_button", theme::ButtonStyle::Green);
  theme::Pin(*view._toAll, {0.5f, 0}, {0, 110}, {640, theme::ButtonHeight});
  view._toAll->Clicked.Add<&CheerUpRequestsPopupView::OnToAll>(&view);
  view.CloseOnBackgroundTouch();
  return view;
}

void CheerUpRequestsPopupView::Setup(const Services& services,
                                     std::vector<metagame::CheerUpRequestFullInfo> requests) {
  _services = services;
  _requests = std::move(requests);
  // The argument has been moved from, so from here on only the member tells whether there are
  // requests.
  _teaser->Follow(services, *_list,
                  _requests.empty() ? "cheer_up_requests_none" : "cheer_up_requests_teaser");
  _toAll->SetInteractable(!_requests.empty());
  // Comes after _requests is filled, because the list asks this view for its row count and cells.
  _list->Reload();
}

// Updates the state of the listed requests. None is added or removed, but those that have ended can't be
// cheered up any more.
void CheerUpRequestsPopupView::UpdateRequests(const metagame::MetagameCheerUpBagCache& cheerUps) {
  // Copies are matched by id. One that the cache no longer holds stays in its row, marked as
  // cheered up, so that row numbers don't shift under the list.
  for (metagame::CheerUpRequestFullInfo& request : _requests)
    if (const auto now = cheerUps.CheerUpRequests().find(request.Id); now != cheerUps.CheerUpRequests().end())
      request = now->second;
    else
      request.CheeredUp = true;
  // Only cells on screen need a new Setup. Rows that scroll in later read the updated copy in
  // GetCellView.
  ForEachShown(
      [this](CheerUpRequestCellView& cell, int row) { cell.Setup(_services, _requests[size_t(row)]); });
  // Ended requests stay listed, so a list with rows in it no longer proves that there is something
  // to cheer; the cache is asked instead.
  _toAll->SetInteractable(cheerUps.AnyRequestToCheerUp());
}

void CheerUpRequestsPopupView::ForEachShown(
    const std::function<void(CheerUpRequestCellView&, int row)>& call) const {
  // A negative first index is raised to 0, which keeps the callers' casts to size_t valid. Rows
  // without a cell are skipped.
  for (int row = std::max(0, _list->FirstVisible()); row <= _list->LastVisible(); ++row)
    if (ListCell* cell = _list->CellAt(row)) call(WidgetOn<CheerUpRequestCellView>(*cell), row);
}

void CheerUpRequestsPopupView::DisableInteraction() {
  _toAll->SetInteractable(false);
  ForEachShown([](CheerUpRequestCellView& cell, int) { cell.DisableCheerUpButton(); });
}

void CheerUpRequestsPopupView::TransitionEnterCells() {
  // Delays count from the first visible row, so with row 4 on top, row 6 starts after 0.05
  // seconds.
  const int first = _list->FirstVisible();
  ForEachShown(
      [first](CheerUpRequestCellView& cell, int row) { cell.TransitionEnter(0.025f * float(row - first)); });
}

void CheerUpRequestsPopupView::OnToAll() {
  // Turned off before the event is raised, so a second tap can't raise it again, and whatever a
  // listener turns back on stays on.
  DisableInteraction();
  CheerUpToAllClicked(theme::RectOf(*_toAll).WorldRect().Center());
}

ListCell* CheerUpRequestsPopupView::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_requestCell);
  auto& request = WidgetOn<CheerUpRequestCellView>(cell);
  // A recycled cell still has its handler. Adding another would raise the view's event twice for
  // one tap.
  if (!request.CheerUpClicked.HasHandlers())
    request.CheerUpClicked.Add<&CheerUpRequestsPopupView::CheerUpClicked>(this);
  request.Setup(_services, _requests[size_t(index)]);
  return &cell;
}

CheerUpRequestsPopupViewController::CheerUpRequestsPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(CheerUpRequestsPopupView::Create()),
      _services(services),
      _wallet(std::move(wallet)) {
  TView().CheerUpClicked.Add<&CheerUpRequestsPopupViewController::CheerUpClicked>(this);
  TView().CheerUpToAllClicked.Add<&CheerUpRequestsPopupViewController::CheerUpToAllClicked>(this);
}

std::shared_ptr<CheerUpRequestsPopupViewController> CreateCheerUpRequestsPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<CheerUpRequestsPopupViewController>(services, std::move(wallet));
}

void CheerUpRequestsPopupViewController::Present() {
  metagame::MetagameCheerUpBagCache& cheerUps = *_services->Caches->CheerUpBagCache;
  _services->Analytics->CheerUpRequestsPopupOpened(_services->Caches->ClubCache->ClubId());
  PopupViewController::Present();
  _wallet->AddOnView(TView());
  std::vector<metagame::CheerUpRequestFullInfo> requests;
  // The cache gives out pointers. The popup keeps copies, since it goes on showing requests that
  // the cache has dropped.
  for (const metagame::CheerUpRequestFullInfo* request : cheerUps.RequestsToCheerUp())
    requests.push_back(*request);
  TView().Setup(_services, std::move(requests));
  // Needs the cells that Setup has just loaded, as only shown cells are animated.
  TView().TransitionEnterCells();
  // Observing starts last, because an update works on the requests that Setup has stored.
  _observing = cheerUps.AddCacheObserverCallback([this](const auto& now) { TView().UpdateRequests(now); },
                                                 /*addOnly=*/true);
}

}  // namespace ui
