#include "app/client/local_bullseye.h"

#include "app/client/client_matches.h"
#include "match/assembly/data/minigame_create_match_arg.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/assembly/factory/bullseye_server_match.h"
#include "match/assembly/local/local_match.h"
#include "match/model/components/bullseye_state_counter.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/client/i_gameplay_client.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "modes/bullseye/bullseye_match.h"
#include "ui/screens/bullseye/bullseye_match.h"

namespace app {

// Nobody asks for a ticket: the first game begins once he has seen the target.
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
    if (_game) _game->_result = score;
  }

 private:
  const core::Ref<LocalBullseye> _game;
};

class LocalBullseye::Line final : public match::IGameplayClient {
 public:
  explicit Line(LocalBullseye* game) : _game(game) {}
  void SendReadyForMatch() override {
    if (_game) _game->OnReadyForMatch();
  }
  void SendInputs(const match::InputMessage& inputs) override {
    if (_game) _game->OnInput(inputs);
  }

 private:
  const core::Ref<LocalBullseye> _game;
};

LocalBullseye::LocalBullseye(const ui::Services& services, std::shared_ptr<ui::MatchFrame> frame,
                             match::PlayerGameplayProfile player) {
  const std::vector<modes::BullseyeHUDRewardInfo> prizes{
      {60, "bronze_bag"}, {180, "silver_bag"}, {300, "gold_bag"}};
  _match = core::Make<ui::BullseyeMatch>(
      services, std::move(frame), std::move(player), prizes,
      ui::BullseyeMatch::Views{std::make_shared<SetupView>(this), std::make_shared<ResultView>(this)},
      /*isRejoined=*/false);
  _server = CreateBullseyeServerMatch(MatchContent().Server, match::GameplayRemoteConfig::FromPreferences(),
                                      match::MinigameCreateMatchArg{}, *this);
  _server->Start();
}

LocalBullseye::~LocalBullseye() { _server->Stop(); }

match::Contexts& LocalBullseye::Contexts() const { return _match->Match()->Contexts(); }

void LocalBullseye::Join() {
  match::GameEntity& client = Contexts().game.CreateEntity();
  client.AddBullseyeClient(std::make_shared<Line>(this));
  client.isBullseyeClientAcceptingInput(true);
  modes::BullseyeHUDView& hud = _match->Hud();
  hud.SetScore(0);
  hud.ResetBallsLeft(false);
  hud.ResetTurnCounter(false, 0);
  match::GameStateEntity& state =
      Contexts().gameState.GetGroup(match::GameStateMatcher::BullseyeMatchSetup).Single();
  state.bullseyeStateCounter().Counter = 0;
  state.isBullseyeStateGameStarting(true);
}

void LocalBullseye::SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft) {
  match::GameContext& game = Contexts().game;
  for (match::GameEntity& earlier : game.GetGroup(match::GameMatcher::BullseyeStateSetupMessage))
    earlier.Destroy();
  game.CreateEntity().AddBullseyeStateSetupMessage(turn, score, ballsLeft);
}

void LocalBullseye::SendGameEnd(int32_t score, bool) {
  Contexts().game.CreateEntity().AddBullseyeEndMatchMessage(score, -1, "");
}

}  // namespace app
