/*
 * Splits the popup for cheer requests into a view and a controller. The view owns copies of the
 * requests and is the delegate of its own list; the controller fills it from the cache when
 * presented and keeps it up to date. Both have the same two click events, the controller's being
 * raised by the view's, so that outside code can listen without touching the view.
 */
#pragma once

#include "engine/ui/recycling_list.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/clubs/cheer_ups.h"

namespace ui {

class IWalletViewController;
class ListTeaserView;

// Requests for cheers, which let the members' bags open sooner. The player can answer one, or all at once.
class CheerUpRequestsPopupView : public PopupView, public ListDelegate {
 public:
  static CheerUpRequestsPopupView& Create();

  core::Event<const std::string&, core::Vector2> CheerUpClicked;
  core::Event<core::Vector2> CheerUpToAllClicked;  // with the place from where coins will fly

  // Replaces the whole list. Call it before UpdateRequests, which only refreshes the rows already
  // held.
  void Setup(const Services& services, std::vector<metagame::CheerUpRequestFullInfo> requests);
  void UpdateRequests(const metagame::MetagameCheerUpBagCache& cheerUps);
  void DisableInteraction();
  void TransitionEnterCells();

  int GetNumberOfCells(RecyclingList&) override { return int(_requests.size()); }
  float GetCellViewSize(RecyclingList&, int) override { return CheerUpRequestCellView::Height; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  // Reaches only rows that have a cell at the moment, so it can't be used to change every request.
  void ForEachShown(const std::function<void(CheerUpRequestCellView&, int row)>& call) const;
  void OnToAll();

  // Not const, unlike the controller's, because the view is created first and gets its services in
  // Setup.
  Services _services;
  // Row n shows element n. Between calls of Setup the size and order don't change, so a row number
  // stays a valid index.
  std::vector<metagame::CheerUpRequestFullInfo> _requests;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _requestCell;  // copied for each row
  core::Ref<ListTeaserView> _teaser;
  core::Ref<AnimatedButton> _toAll;
};

class CheerUpRequestsPopupViewController final : public PopupViewController<CheerUpRequestsPopupView> {
 public:
  CheerUpRequestsPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  core::Event<const std::string&, core::Vector2> CheerUpClicked;
  core::Event<core::Vector2> CheerUpToAllClicked;

 protected:
  void Present() override;

 private:
  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  // The callback behind this connection uses the controller and its view.
  core::Connection _observing;
};

std::shared_ptr<CheerUpRequestsPopupViewController> CreateCheerUpRequestsPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
