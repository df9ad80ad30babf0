#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace metagame {
class Deck;
}

namespace ui {

class IWalletViewController;

// What the screen behind a deck's card is opened with.
struct CardScreenOptions {
  std::shared_ptr<const metagame::Deck> Deck;
  metagame::ItemType Type{};    // whose card was touched
  bool BoosterClicked = false;  // his wildcards lie beside his strings
  bool IsForSlam = false;       // whose points are doubled elsewhere, and whose cards aren't upgraded
  bool HasSlamPoints = true;    // among the boosters: what doubles them
  std::optional<int32_t> LevelCap = {};  // at which the player looks at the deck
  std::function<void(const std::string& itemId)> OnSelect =
      nullptr;  // it is to be equipped; champions see to that themselves
};

// All cards of that kind, the player's strings, or the champion's own page.
ViewController::Pointer CreateCardScreen(const Services& services,
                                         std::shared_ptr<IWalletViewController> wallet,
                                         CardScreenOptions options);

}  // namespace ui
