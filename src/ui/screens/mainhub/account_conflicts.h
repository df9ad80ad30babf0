#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "metagame/player/metagame_sync_provider.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// Compares the current game with the one saved for the device's Google Play or Game Center account. If they
// differ, the player is asked on the home screen which one to play. Otherwise the player gets the account's
// user name.
class AccountConflicts : public core::Object {
 public:
  explicit AccountConflicts(const HubRef& hub);

 private:
  core::Task<> Evaluate();
  core::Task<> EvaluateGooglePlay();
  core::Task<> EvaluateGameCenter();
  core::Task<bool> Compare(const metagame::IMetagameSyncProvider& provider);
  void Offer(metagame::MetagameSyncProviderType type, std::vector<metagame::PlayerRecoveryInfo> accounts);
  core::Task<> AskAll();

  const HubRef _hub;
};

}  // namespace ui
