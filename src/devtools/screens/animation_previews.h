#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace devtools {

// Animations that otherwise cost something, as often as one likes.
ui::ViewController::Pointer CreateRouletteSpins(
    const ui::Services& services);  // the academy's rows, without a draw
// The tower's cards are dealt; the one that is touched is picked, opened and put away.
ui::ViewController::Pointer CreateTowerCards(const ui::Services& services);

}  // namespace devtools
