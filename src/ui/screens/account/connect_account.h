#pragma once

#include "engine/core/task.h"
#include "metagame/player/metagame_sync_client.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// The outcome of a player's attempt to connect their account with a login provider.
enum class AccountOutcome : uint8_t {
  Kept,      // the provider already had the current account
  Linked,    // the current account is linked now; there may be bags as a reward
  Switched,  // to another account; the game restarts in a moment
  Declined,  // another account was found, but the player keeps the current one
  Refused,   // the player didn't want to log in
  Failed,    // the player was told why
};

struct ConnectOptions {
  bool LinksNew = true;  // links the current account if the provider has none
  // Asks before switching to another account. With several accounts to choose from, it always asks.
  bool AsksBeforeSwitching = true;
  bool WantsPrize = false;  // asks for the reward for linking an account for the first time
};

// Logs the player in, then links the current account to the provider or switches to the one linked there.
// Always ends with an outcome, even if `screen` closes. While one call runs, further calls return Refused.
core::Task<AccountOutcome> ConnectAccount(Services services, core::Ref<ViewController> screen,
                                          metagame::MetagameSyncProviderType type, ConnectOptions wishes);

// Asks about one account after the other whether to switch to it. If the player declines all, they are logged
// out of the provider.
core::Task<AccountOutcome> ChooseAccount(Services services, core::Ref<ViewController> screen,
                                         metagame::MetagameSyncProviderType type,
                                         std::vector<metagame::PlayerRecoveryInfo> accounts);

}  // namespace ui
