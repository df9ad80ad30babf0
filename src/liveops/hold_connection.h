#pragma once

#include "configuration/volatile_preferences.h"
#include "net/metagame/i_metagame_client.h"

namespace liveops {

// Call with true while another program covers the game, so that the player comes back to the same session.
inline void HoldConnection(net::IMetagameClientHandler& handler, bool holds) {
  configuration::VolatilePreferences::Current().WaitingForVideoResponse = holds;
  handler.SetSkipPauseDisconnect(holds);
}

}  // namespace liveops
