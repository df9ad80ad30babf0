#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace devtools {

// These screens repeat, as often as needed, animations that players have to pay for.

// The academy's rows spin, without a draw.
ui::ViewController::Pointer CreateRouletteSpins(const ui::Services& services);
// The tower's cards are dealt; the one that is touched is picked, opened and put away.
ui::ViewController::Pointer CreateTowerCards(const ui::Services& services);

}  // namespace devtools
