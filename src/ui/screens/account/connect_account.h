#pragma once

#include "engine/core/task.h"
#include "metagame/player/metagame_sync_client.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// Where a player stands with a login provider once he has tried to log in.
enum class AccountOutcome : uint8_t {
  Kept,      // it knows him by this game
  Linked,    // since now: bags may wait for him
  Switched,  // he has another game from now on, which begins in a moment
  Declined,  // he has another game there, but goes on with this one
  Refused,   // he didn't want to log in
  Failed,    // he was told why
};

struct ConnectWishes {
  bool LinksNew = true;             // a game that nobody there has yet
  bool AsksBeforeSwitching = true;  // when somebody there has another one; between two he always chooses
  bool WantsPrize = false;          // for the first link
};

// Logs the player in and brings together the game that he has there and the one he has here. Always ends with an
// outcome, also when the screen goes. One at a time: a second one is refused.
core::Task<AccountOutcome> ConnectAccount(Services services, core::Ref<ViewController> screen,
                                          metagame::MetagameSyncProviderType type, ConnectWishes wishes);

// Asks for one game after the other whether he wants it here. Who wants none is logged out there.
core::Task<AccountOutcome> ChooseAccount(Services services, core::Ref<ViewController> screen,
                                         metagame::MetagameSyncProviderType type,
                                         std::vector<metagame::PlayerRecoveryInfo> accounts);

}  // namespace ui
