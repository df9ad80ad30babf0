/*
 * Declares a popup view that joins a champion panel and a deck, and the controller that fills it
 * from the player's caches. The controller leads both kinds of clicks on the deck to
 * PresentCardInfo, and holds its cache observers from Present to Dismiss.
 */
#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
class Deck;
}

namespace ui {

class CharacterLineupDetailsView;
class IWalletViewController;
class ProfileDeckView;

class LineupPopupView : public PopupView {
 public:
  static LineupPopupView& Create();

  ProfileDeckView& Deck() const { return *_deckView; }
  void Setup(const Services& services, const metagame::Deck& deck);

 private:
  core::Ref<CharacterLineupDetailsView> _characterDetailsView;
  core::Ref<ProfileDeckView> _deckView;
};

// Shows the player's active deck, on top of a screen that leads to special matches.
class LineupPopupViewController : public PopupViewController<LineupPopupView> {
 public:
  LineupPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }

 private:
  void Refresh();
  void PresentCardInfo(metagame::ItemType type, bool boosterClicked);
  void OnItemClicked(metagame::ItemType type) { PresentCardInfo(type, false); }
  // The inventory tile has no item type of its own and goes through STRING, so the click does
  // nothing unless a string is equipped.
  void OnInventoryTileClicked() { PresentCardInfo(metagame::ItemType::STRING, true); }

  const Services _services;
  // Also handed to the card screens that open from here.
  const std::shared_ptr<IWalletViewController> _wallet;
  std::vector<core::Connection> _observing;
};

std::shared_ptr<LineupPopupViewController> CreateLineupPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
