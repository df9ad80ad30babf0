#pragma once

#include "ui/cards/wildcards.h"
#include "ui/framework/client_services.h"

namespace ui {

// What the player may spend on copies that a card lacks. He must have the card.
UpgradeCurrencyViewData CreateUpgradeCurrencyViewData(const Services& services, const std::string& itemId);
// On any string.
UpgradeCurrencyViewData CreateUpgradeCurrencyViewDataForStrings(const Services& services);

}  // namespace ui
