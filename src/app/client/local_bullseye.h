#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "ui/framework/client_services.h"

namespace match {
class ClientMatch;
struct PlayerGameplayProfile;
}  // namespace match
namespace ui {
class BullseyeConnection;
class BullseyeMatch;
class MatchFrame;
}  // namespace ui

namespace app {

class LocalServer;

// One game at the target, on a match server in the same process.
class LocalBullseye final : public core::Object {
 public:
  LocalBullseye(const ui::Services& services, std::shared_ptr<ui::MatchFrame> frame,
                match::PlayerGameplayProfile player, core::Ref<LocalServer> server);
  ~LocalBullseye() override;

  core::Event<> PlayAgain;  // raised some seconds after the result is shown

  const match::ClientMatch& Match() const;                          // the player's side
  const std::optional<int32_t>& Result() const { return _result; }  // the points, once the game is over

 private:
  class SetupView;
  class ResultView;

  void Join();
  void BeginAnew();

  const core::Ref<LocalServer> _server;
  std::optional<int32_t> _result;
  std::shared_ptr<ui::BullseyeMatch> _match;
  std::shared_ptr<ui::BullseyeConnection> _connection;
};

}  // namespace app
