/*
 * Answers the menu's pages on behalf of the session: the cheats here are only logged or left
 * waiting, while Hub and Restart go through the services, checking for null first.
 */
#include "devtools/pages/developer_session.h"

#include "engine/core/log.h"
#include "metagame/model/rewards/bag_prize.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/mainhub/main_hub.h"

namespace devtools {

void MetagameCheatsClient::Ask(std::string_view cheat) const {
  logging::Warning("No back end obeys {cheat}: nothing has changed", {cheat});
}

core::Task<metagame::MetagameBagPrize> MetagameCheatsClient::OpenImmediateChest(Bag,
                                                                                const std::string&) const {
  // Nothing completes this source, so an awaiting caller never resumes. Being static, it's shared
  // by all calls.
  static const core::CompletionSource<metagame::MetagameBagPrize> unanswered;
  return unanswered.GetTask();
}

core::Task<> MetagameCheatsClient::ChangeLeague(const std::string&) const {
  static const core::CompletionSource<> unanswered;
  return unanswered.GetTask();
}

ui::HubRef DeveloperSession::Hub() const {
  if (!Services || !Services->Wireframe) return nullptr;
  // The cast gives null when another screen is open.
  const auto* hub =
      dynamic_cast<ui::MainHubViewController*>(Services->Wireframe->CurrentNonLoadingViewController());
  return hub ? hub->Context() : nullptr;
}

void DeveloperSession::Restart() const {
  if (Services && Services->RestartGame) Services->RestartGame();
}

}  // namespace devtools
