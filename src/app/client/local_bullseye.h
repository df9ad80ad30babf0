#pragma once

#include "engine/core/event.h"
#include "match/bullseye/minigame_server.h"
#include "ui/framework/client_services.h"

namespace match {
class Contexts;
class ServerGameLoop;
struct PlayerGameplayProfile;
}  // namespace match
namespace ui {
class BullseyeMatch;
class MatchFrame;
}  // namespace ui

namespace app {

// One game at the target, with its server in the same process.
class LocalBullseye final : public core::Object, private match::IMinigameServer {
 public:
  LocalBullseye(const ui::Services& services, std::shared_ptr<ui::MatchFrame> frame,
                match::PlayerGameplayProfile player);
  ~LocalBullseye() override;

  match::Contexts& Contexts() const;                                // the player's
  const std::optional<int32_t>& Result() const { return _result; }  // his points, once it is over

 private:
  class SetupView;
  class ResultView;
  class Line;

  void Join();
  void SendJoined() override {}
  void SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft) override;
  void SendGameEnd(int32_t score, bool forceEndMatch) override;

  std::optional<int32_t> _result;
  std::shared_ptr<ui::BullseyeMatch> _match;
  std::shared_ptr<match::ServerGameLoop> _server;
};

}  // namespace app
