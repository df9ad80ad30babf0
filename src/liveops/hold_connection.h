#pragma once

#include "configuration/volatile_preferences.h"
#include "net/metagame/i_metagame_client.h"

namespace liveops {

// While the player looks at what another program shows over the game: he comes back to the same session.
inline void HoldConnection(net::IMetagameClientHandler& handler, bool holds) {
  configuration::VolatilePreferences::Current().WaitingForVideoResponse = holds;
  handler.SetSkipPauseDisconnect(holds);
}

}  // namespace liveops
