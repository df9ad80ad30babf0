#pragma once

#include "engine/core/file_lock.h"

namespace app {

// Two programs can't share an account: who finds the data folder in use takes one of its own inside it, with the same
// services. Before anything is read from it. A game that was closed just now may take a moment to end: whoever starts it
// again is the same player. All games share the returned lock while they run: their services end with the last one.
core::FileLock ClaimDataFolder(std::chrono::milliseconds patience = std::chrono::seconds(3));

// What the player's program needs before its first scene: from now on other threads reach the main thread,
// and what goes wrong is kept in the data folder.
void StartClientTools();

}  // namespace app
