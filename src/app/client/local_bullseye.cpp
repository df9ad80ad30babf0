#include "app/client/local_bullseye.h"

#include "app/client/client_matches.h"
#include "app/client/local_server.h"
#include "app/server/server_delegate.h"
#include "backend/matches/found_match_message.h"
#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "foundation/security/unique_id.h"
#include "match/assembly/data/minigame_create_match_arg.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/assembly/local/local_match.h"
#include "match/model/contexts.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/events/bullseye_cache.h"
#include "modes/bullseye/bullseye_client_systems.h"
#include "modes/bullseye/bullseye_match.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"
#include "ui/screens/bullseye/bullseye_connection.h"
#include "ui/screens/bullseye/bullseye_match.h"

namespace app {

// Needs no ticket: the first game begins once the player has seen the target.
class LocalBullseye::SetupView final : public modes::BullseyeSetupViewController {
 public:
  explicit SetupView(LocalBullseye* game) : _game(game) {}
  void ShowView() override {
    if (_game) _game->Join();
  }

 private:
  const core::Ref<LocalBullseye> _game;
};

class LocalBullseye::ResultView final : public match::IBullseyeResult {
 public:
  explicit ResultView(LocalBullseye* game) : _game(game) {}
  bool Open() const override { return _game && _game->_result; }
  void ShowView(int32_t score, int32_t) override {
    if (!_game) return;
    _game->_result = score;
    constexpr double toRead = 3;  // seconds
    core::Delay(toRead).Then([game = _game](const core::Task<>&) {
      if (game) game->PlayAgain();
    });
  }

 private:
  const core::Ref<LocalBullseye> _game;
};

LocalBullseye::LocalBullseye(const ui::Services& services, std::shared_ptr<ui::MatchFrame> frame,
                             match::PlayerGameplayProfile player, core::Ref<LocalServer> server)
    : _server(std::move(server)) {
  const std::vector<modes::BullseyeHUDRewardInfo> prizes{
      {60, "bronze_bag"}, {180, "silver_bag"}, {300, "gold_bag"}};
  _match = core::Make<ui::BullseyeMatch>(
      services, frame, std::move(player), prizes,
      ui::BullseyeMatch::Views{std::make_shared<SetupView>(this), std::make_shared<ResultView>(this)},
      /*isRejoined=*/false);
  _connection = core::Make<ui::BullseyeConnection>(
      ui::BullseyeConnection::Settings{.Frame = std::move(frame),
                                       .Match = _match->Match(),
                                       .Timing = _match->Timing(),
                                       .Rules = MatchContent().Server.Gameplay->Bullseye});
  _connection->Cancelled.Add<&LocalBullseye::Join>(this);
  _connection->UnableToConnect.Add<&LocalBullseye::BeginAnew>(this);
}

LocalBullseye::~LocalBullseye() = default;

const match::ClientMatch& LocalBullseye::Match() const { return *_match->Match(); }

// Starts a new game if the last one ended while the player's connection was lost.
void LocalBullseye::BeginAnew() {
  _connection->Leave();
  modes::EndBullseyeRun(_match->Match()->Contexts());
  Join();
}

// Joins a new game as if the back end had found it.
void LocalBullseye::Join() {
  const auto newId = [] { return foundation::UniqueId::Generate().ToString(); };
  const match::MinigameCreateMatchArg match{.AccessToken = newId(),
                                            .MatchId = newId(),
                                            .RoomIndex = 1,
                                            .PlayerId = "local",
                                            .MinigameMatchType = "super_bullseye"};
  const ServerDelegate& server = _server->Server();
  protos::CreateMiniGameMatchArg found;
  found.set_matchid(match.MatchId);
  const json::Value message =
      backend::FoundMatchMessage(found, server.Router()->ReceivedCreateMinigameMatch(match),
                                 {"127.0.0.1", static_cast<uint16_t>(server.Port()), "default"});
  _connection->JoinType = ui::BullseyeJoinType::Normal;
  _connection->Join(json::Read<metagame::BullseyeMatchInfo>(message), match.AccessToken).Forget();
  _server->SetClient(_connection->Client());
}

}  // namespace app
