/*
 * Creates a network client for each match, turns the server's messages into changes on the court's
 * entities, and clears up when the match is left. Join builds the client, subscribes to it and
 * connects; once the server has prepared the match, an entity carrying the client is added, and
 * its presence marks the match as joined. JoinType has to be set before Join, becomes Reconnect
 * when a joined match loses its connection, and decides what OnJoinedMatch resets. Leave removes
 * the client, its subscriptions and its entities, while the court's own state entity stays for the
 * next match.
 */
#include "ui/screens/bullseye/bullseye_connection.h"

#include "engine/core/delay.h"
#include "engine/core/scene_object.h"
#include "match/assembly/client/client_match.h"
#include "match/model/components/bullseye_balls_left_hud_component.h"
#include "match/model/components/bullseye_hud_view_component.h"
#include "match/model/components/bullseye_match_setup_component.h"
#include "match/model/components/bullseye_score_component.h"
#include "match/model/components/bullseye_state_counter.h"
#include "match/model/components/bullseye_turn_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/client/connection_monitor.h"
#include "match/netcode/client/i_gameplay_client.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/matchmaking/found_match.h"
#include "modes/bullseye/bullseye_client_systems.h"
#include "modes/bullseye/bullseye_hud.h"
#include "net/game_client_factory.h"
#include "presentation/hud/bad_connection_popup_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"

namespace ui {

using match::GameMatcher;
using match::GameStateMatcher;

namespace {

// The key under which the frame's loading sign is held: OnDisconnected puts the sign up, and
// OnReconnected, OnUnableToReconnect and Leave take it down with the same key.
constexpr std::string_view kRequester = "bullseye_match";

// Gives the court's entities the two sending calls of the network client and nothing else. It
// shares ownership, so the client exists for at least as long as an entity's component holds this
// adapter.
class Connected final : public match::IGameplayClient {
 public:
  explicit Connected(std::shared_ptr<match::GameplayClient> client) : _client(std::move(client)) {}
  void SendReadyForMatch() override { _client->SendReadyForMatch(); }
  void SendInputs(const match::InputMessage& inputs) override { _client->SendInputs(inputs); }

 private:
  const std::shared_ptr<match::GameplayClient> _client;
};

// The protocol settings that came with the match override the default ones and also select the
// connection API, so the two can't disagree. The port is narrowed to 16 bits and has to lie within
// 0 to 65535.
std::shared_ptr<match::GameplayClient> CreateClient(
    const metagame::BullseyeMatchInfo& info,
    std::shared_ptr<const configuration::IClientConfigProvider> operators) {
  match::NetworkingConfig connection;
  connection.Override(info.ProtocolConfig);
  return core::Make<match::GameplayClient>(
      match::ConnectionInfo{info.Ip, static_cast<uint16_t>(info.Port), info.Region, info.MatchId},
      net::GameClientFactory(connection).CreateConnectionClient(match::GetConnectionAPI(info.ProtocolConfig)),
      metagame::LoggingOf(std::move(operators)));
}

}  // namespace

// This entity belongs to the court rather than to a match, so Leave doesn't destroy it. Callers
// count on there being exactly one.
match::GameStateEntity& BullseyeConnection::State() const {
  return _settings.Match->Contexts().gameState.GetGroup(GameStateMatcher::BullseyeMatchSetup).Single();
}
// The entity is added by a callback of Connect, not by Join itself. While the first connection is
// still being made, this is therefore null although Client() isn't.
match::GameEntity* BullseyeConnection::ClientEntity() const {
  return _settings.Match->Contexts().game.GetGroup(GameMatcher::BullseyeClient).GetSingleEntity();
}

// Joining and leaving a match

core::Task<> BullseyeConnection::Join(const metagame::BullseyeMatchInfo& match,
                                      const std::string& accessToken) {
  _client = CreateClient(match, _settings.Logging);
  // The object behind Timing is overwritten, not replaced, because the match holds the same
  // pointer. If the server sends no settings, the present values stay in force, even those of an
  // earlier server.
  if (match.GameplayConfig.IsObject()) {  // use the server's settings, to simulate in step with it
    const match::GameplayRemoteConfig server(match.GameplayConfig);
    server.Store();
    *_settings.Timing = server;
    _settings.Match->Contexts().time.FixedStep = server.FixedDeltaTime;
  }
  // Subscribe before connecting, so that no early message or error is missed.
  Listen();
  const core::CompletionSource<> joined;
  // The callbacks may run after this object is gone, so they hold a Ref, which they can test,
  // instead of `this`.
  const core::Ref<BullseyeConnection> self(this);
  _client->Connect(
      accessToken, nullptr,
      [self, joined](const match::PrepareMatchMessage&) {
        // Cancelling ends the task; a plain return would leave whoever awaits it waiting.
        if (!self) return void(joined.Cancel());
        self->_settings.Match->Contexts().game.CreateEntity().AddBullseyeClient(
            std::make_shared<Connected>(self->_client));
        self->Monitor();
        joined.Complete();
      },
      [joined](const match::GameplayErrorMessage& error) {
        joined.Fail(core::InvalidOperation(error.Message));
      },
      true);
  return joined.GetTask();
}

// Can be called at any time and more than once. Left is raised once for each client, while
// Client() still returns it. The entities are cleared even without a client, because OnEndMatch
// adds the end message of a run after that run's client has gone.
void BullseyeConnection::Leave() {
  if (_monitor) _monitor->Destroy();
  _monitor = nullptr;
  // Unsubscribe before Disconnect, or leaving on purpose could be taken for a lost connection,
  // which brings up the loading sign and changes JoinType.
  _events.clear();
  if (_client) {
    _settings.Frame->DismissLoading(kRequester);
    Left();
    _client->StopLatencyMonitor();
    _client->Disconnect();
    // Destroyed later, because one of the client's own callbacks may have called this.
    core::RealDelay(0).Then([client = std::exchange(_client, nullptr)] {});
  }
  match::GameContext& game = _settings.Match->Contexts().game;
  for (match::GameEntity& entity :
       game.GetGroup(GameMatcher::AnyOf(GameMatcher::BullseyeClient, GameMatcher::BullseyeStateSetupMessage,
                                        GameMatcher::BullseyeEndMatchMessage)))
    entity.Destroy();
}

// The first four callbacks aren't kept in _events, so Leave doesn't remove them and each has to
// test its Ref. The last four capture `this` and depend on Leave, which the destructor also calls,
// to drop their subscriptions.
void BullseyeConnection::Listen() {
  const core::Ref<BullseyeConnection> self(this);
  match::GameplayClient& client = *_client;
  client.OnJoinedMatch([self](const match::BullseyeJoinedMessage& message) {
    if (self) self->OnJoinedMatch(message);
  });
  client.OnGameStateChange([self](const match::BullseyeGameStateMessage& message) {
    if (self) self->OnStateChangeGameState(message);
  });
  client.OnEndMatch([self](const match::BullseyeEndMatchMessage& message) {
    if (self) self->OnEndMatch(message);
  });
  client.OnMatchCancelled([self] {
    if (self) self->OnMatchCancelled();
  });
  _events.push_back(client.OnDisconnectedHandler.Add([this] { OnDisconnected(); }));
  _events.push_back(client.OnReconnectedHandler.Add([this] { OnReconnected(); }));
  _events.push_back(client.OnConnectErrorHandler.Add([this] { OnConnectError(); }));
  _events.push_back(client.OnUnableToReconnectHandler.Add([this] { OnUnableToReconnect(); }));
}

// Called once the match is joined, and undone by Leave. The monitor gets mere Refs to the client
// and the frame, so it keeps neither alive, and no popup is created once the frame has gone.
void BullseyeConnection::Monitor() {
  const core::Ref<MatchFrame> frame(_settings.Frame.get());
  const auto showSign = [frame] {
    return frame ? core::Ref<core::SceneObject>(&presentation::BadConnectionPopupView::Create(
                                                     frame->Wireframe()->Window().GetTransform())
                                                     .GetObject())
                 : nullptr;
  };
  _monitor = &match::ConnectionMonitor::Create({.Client = core::Ref<match::IHealthcheckClient>(_client.get()),
                                                .ShowBadConnectionPopup = showSign,
                                                .MaxToleranceTime = 1,
                                                .Analytics = _settings.Analytics,
                                                .Location = match::ConnectionMonitorLocation::Bullseye})
                  .GetObject();
}

// The server's messages

void BullseyeConnection::OnJoinedMatch(const match::BullseyeJoinedMessage& message) {
  _isContinue = message.IsContinue;
  match::GameContext& game = _settings.Match->Contexts().game;
  modes::BullseyeHUDView& hud = *game.GetGroup(GameMatcher::BullseyeHUDView).Single().bullseyeHUDView().View;
  hud.SetScore(message.IsContinue ? message.Score : 0);
  hud.ResetBallsLeft(message.IsContinue);
  hud.ResetTurnCounter(message.IsContinue, message.RoundStart);

  match::GameStateEntity& state = State();
  // Built anew from the court's unchanged rules on each join, so the extra rounds of one
  // continuation don't add to those of the next. It has to be in place before the balls are
  // counted below.
  state.bullseyeMatchSetup().Setup = std::make_shared<match::BullseyeMatchSetup>(
      message.IsContinue ? _settings.Rules.ContinueRules(message.PremiumMultiplier, message.ExtraRounds)
                         : _settings.Rules);
  // Normal sets the counter to 0 and flags the game as starting. TryAgain flags the match as being
  // prepared and leaves the counter alone. Rejoin sets the counter to 0 and has the HUD start at
  // once, as TryAgain does. Reconnect sets the counter to 0 and nothing more here.
  if (JoinType == BullseyeJoinType::TryAgain)
    state.isBullseyeStateMatchPrepare(true);
  else
    state.bullseyeStateCounter().Counter = 0;
  if (JoinType == BullseyeJoinType::Normal) state.isBullseyeStateGameStarting(true);
  if (JoinType == BullseyeJoinType::TryAgain || JoinType == BullseyeJoinType::Rejoin) hud.GameplayStarted();
  if (JoinType != BullseyeJoinType::Reconnect) {  // otherwise the HUD would keep the last run's values
    state.bullseyeScore().Score = message.IsContinue ? message.Score : 0;
    state.bullseyeBallsLeftHud().BallsLeft = state.bullseyeMatchSetup().Setup->BallCountFrom(0);
  }
  // Ends the block on input that OnDisconnected sets, and allows input for the first time in a new
  // match.
  if (match::GameEntity* client = ClientEntity()) client->isBullseyeClientAcceptingInput(true);
}

void BullseyeConnection::OnStateChangeGameState(const match::BullseyeGameStateMessage& message) {
  match::GameContext& game = _settings.Match->Contexts().game;
  // Each message holds a complete turn, score and ball count, so an earlier one that is still
  // waiting is dropped and at most one remains.
  for (match::GameEntity& earlier : game.GetGroup(GameMatcher::BullseyeStateSetupMessage)) earlier.Destroy();
  game.CreateEntity().AddBullseyeStateSetupMessage(message.Turn, message.Score, message.BallsLeft);
}

void BullseyeConnection::OnEndMatch(const match::BullseyeEndMatchMessage& message) {
  // A handler of Ended may destroy this object, so nothing here may be touched afterwards without
  // testing the Ref.
  const core::Ref<BullseyeConnection> self(this);
  Ended(message);
  if (!self) return;
  Leave();
  match::GameContext& game = _settings.Match->Contexts().game;
  // Added after Leave, which destroys entities of this kind and would take the new one with it.
  game.CreateEntity().AddBullseyeEndMatchMessage(message.Score, message.Reward, message.MatchID);
  if (!message.ForceEndMatch) return;
  match::GameStateEntity& state = State();
  // Ends the run at once, whatever turn it had reached: with five turns in the setup, Turn becomes
  // 5. The round's ending flag is cleared so that it doesn't stand beside the game's.
  state.bullseyeTurn().Turn = static_cast<int32_t>(state.bullseyeMatchSetup().Setup->Turns().size());
  state.isBullseyeStateRoundEnding(false);
  state.isBullseyeStateGameEnding(true);
}

void BullseyeConnection::OnMatchCancelled() {
  // The result of a run that has ended still counts, as soon as the server can reach the back end.
  const bool isDecided = State().isBullseyeStateGameEnding();
  Leave();
  modes::EndBullseyeRun(_settings.Match->Contexts());
  _settings.Frame->ShowMessage(isDecided ? "match_result_delayed" : "bullseye_match_cancelled");
  // Raised last, when the client and the run are gone, so that a handler may start another match
  // or destroy this object.
  Cancelled();
}

// The connection

// If the client hadn't joined yet, `JoinType` stays: the next attempt is no reconnection.
void BullseyeConnection::OnDisconnected() {
  match::GameEntity* client = ClientEntity();
  if (!client) return;
  _settings.Frame->PresentLoading(kRequester);
  client->isBullseyeClientDisconnected(true);
  client->isBullseyeClientReconnected(false);  // an earlier reconnection may not have been handled yet
  client->isBullseyeClientAcceptingInput(false);
  // Stays in force until the owner sets another type before its next Join, so each later message
  // about joining this match counts as a reconnection.
  JoinType = BullseyeJoinType::Reconnect;
}

// Input stays blocked here: it is OnJoinedMatch that allows it again, once the server has
// confirmed the match.
void BullseyeConnection::OnReconnected() {
  _settings.Frame->DismissLoading(kRequester);
  if (match::GameEntity* client = ClientEntity()) client->isBullseyeClientReconnected(true);
}

void BullseyeConnection::OnConnectError() {
  constexpr int32_t retries = 3;
  constexpr float delay = 4;  // seconds
  // Counts up to 3 take the path below; a count of 4 brings up the final error, whose callback
  // gives up through OnUnableToReconnect.
  if (_client->JoinMatchConnectionRetries() > retries) {
    const core::Ref<BullseyeConnection> self(this);
    return _settings.Frame->PresentDisconnectedError(kRequester, [self] {
      if (self) self->OnUnableToReconnect();
    });
  }
  // Refers to this client, not to the connection. If the match is left during the pause, the
  // callback finds null and can't disturb the client of a later match.
  const core::Ref<match::GameplayClient> client(_client.get());
  _settings.Frame->PresentConnectionError(kRequester, [client] {
    core::RealDelay(delay).Then([client](const core::Task<>& pause) {
      if (!pause.IsCancelled() && client) client->ForceDisconnect();
    });
  });
}

// Doesn't leave the match itself: the client stays until someone calls Leave.
void BullseyeConnection::OnUnableToReconnect() {
  _settings.Frame->DismissLoading(kRequester);
  UnableToConnect();
}

}  // namespace ui
