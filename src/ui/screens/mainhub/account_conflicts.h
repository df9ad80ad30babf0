#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace metagame {
class IMetagameSyncProvider;
struct PlayerRecoveryInfo;
}  // namespace metagame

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
  core::Task<> Link(metagame::IMetagameSyncProvider& provider);
  void CheckOverridePlayerName(const metagame::IMetagameSyncProvider& provider) const;
  void Offer(const metagame::IMetagameSyncProvider& provider, const metagame::PlayerRecoveryInfo& account);
  void OnTabChanged(MainHubTab tab);
  void PresentFound();

  const HubRef _hub;
  std::vector<std::function<void()>> _found;  // offers, until the player is at home
};

}  // namespace ui
