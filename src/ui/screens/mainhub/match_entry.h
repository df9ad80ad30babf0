#pragma once

#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class ViewController;
class OutOfStringsPopupViewController;

// What keeps players from matches of all kinds. A popup over the screen says so, and what to do about it.
bool ShowNegativeGems(const HubContext& hub, ViewController& screen);  // false: he owes none
// Its `Bought` comes once he has strings again.
std::shared_ptr<OutOfStringsPopupViewController> OfferStrings(const HubContext& hub, ViewController& screen,
                                                              std::string location);

}  // namespace ui
