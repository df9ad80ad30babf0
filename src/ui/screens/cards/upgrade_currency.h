#pragma once

#include "ui/cards/wildcards.h"
#include "ui/framework/client_services.h"

namespace ui {

// What the player may spend on copies that a card lacks. They must own the card.
UpgradeCurrencyViewData CreateUpgradeCurrencyViewData(const Services& services, const std::string& itemId);
// What the player may spend on strings of any kind.
UpgradeCurrencyViewData CreateUpgradeCurrencyViewDataForStrings(const Services& services);

}  // namespace ui
