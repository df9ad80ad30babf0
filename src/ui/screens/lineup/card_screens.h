#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace metagame {
class Deck;
}

namespace ui {

class IWalletViewController;

// Options for the screen that opens when a card of a deck is touched.
struct CardScreenOptions {
  std::shared_ptr<const metagame::Deck> Deck;
  metagame::ItemType Type{};             // of the card that was touched
  bool BoosterClicked = false;           // starts with the boosters instead of the strings
  bool IsForSlam = false;                // for the club slam: no wildcards, and no booster for slam points
  bool HasSlamPoints = true;             // offers the booster that doubles slam points
  std::optional<int32_t> LevelCap = {};  // the level cap chosen for the deck
  std::function<void(const std::string& itemId)> OnSelect = nullptr;  // equips a card; not used for champions
};

// Creates the screen with all cards of the type, the player's strings, or the champion's own page.
ViewController::Pointer CreateCardScreen(const Services& services,
                                         std::shared_ptr<IWalletViewController> wallet,
                                         CardScreenOptions options);

}  // namespace ui
