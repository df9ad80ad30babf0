#pragma once

namespace app {

// What the player's program needs before its first scene: from now on other threads reach the main thread,
// and what goes wrong is kept in the data folder.
void StartClientTools();

}  // namespace app
