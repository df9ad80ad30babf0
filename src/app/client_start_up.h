#pragma once

#include "engine/core/file_lock.h"

namespace app {

// Call this before anything is read from the data folder. Two running games can't share an account: if
// another game uses the folder, this game gets a subfolder as its data folder, but the same services. Waits
// up to `patience` for the other game to end first, so that a player who restarts the game keeps their
// account. All games share the returned lock while they run; their services end with the last one.
core::FileLock ClaimDataFolder(std::chrono::milliseconds patience = std::chrono::seconds(3));

// Prepares what the player's program needs before its first scene. From now on, other threads can reach the
// main thread, and errors are logged in the data folder.
void StartClientTools();

}  // namespace app
