#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "metagame/player/metagame_sync_provider.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

enum class MainHubTab : int32_t;

// Players may be signed in on their device as somebody whose game is another one than this. Then they are asked,
// on the home screen, which one they want to play. Where both agree, that service also says how they are called.
class AccountConflicts : public core::Object {
 public:
  explicit AccountConflicts(const HubRef& hub);

 private:
  core::Task<> Evaluate();
  core::Task<> EvaluateGooglePlay();
  core::Task<> EvaluateGameCenter();
  core::Task<bool> Compare(const metagame::IMetagameSyncProvider& provider);
  void Offer(metagame::MetagameSyncProviderType type, std::vector<metagame::PlayerRecoveryInfo> accounts);
  void OnTabChanged(MainHubTab tab);
  core::Task<> AskAll();

  const HubRef _hub;
  // Until the player is at home.
  std::vector<std::pair<metagame::MetagameSyncProviderType, std::vector<metagame::PlayerRecoveryInfo>>>
      _found;
};

}  // namespace ui
