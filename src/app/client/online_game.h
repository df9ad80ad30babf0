#pragma once

#include "app/client/match_window.h"
#include "engine/core/file_lock.h"

namespace app {

// Runs the whole game until the window is closed: logs the player in and lets them play others. If no
// services are running, starts them on this machine, for all games that share the lock. Throws
// core::InvalidOperation if there is no display.
void PlayOnline(const MatchWindowOptions& options, core::FileLock games);

}  // namespace app
