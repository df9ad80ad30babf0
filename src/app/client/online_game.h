#pragma once

#include "app/client/match_window.h"

namespace app {

// The whole game: logs the player in and lets him play others, until he closes the window. Starts all services on
// this machine when nobody runs them. Throws core::InvalidOperation when there is no display.
void PlayOnline(const MatchWindowOptions& options);

}  // namespace app
