#pragma once

#include "app/client/match_window.h"
#include "engine/core/file_lock.h"

namespace app {

// The whole game: logs the player in and lets him play others, until he closes the window. Starts all services on
// this machine when nobody runs them, for all games that share the lock. Throws core::InvalidOperation when there is no
// display.
void PlayOnline(const MatchWindowOptions& options, core::FileLock games);

}  // namespace app
