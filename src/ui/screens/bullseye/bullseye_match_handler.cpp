#include "ui/screens/bullseye/bullseye_match_handler.h"

#include "analytics/analytics_adapters.h"
#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "foundation/client/game_monitor.h"
#include "match/assembly/client/client_match.h"
#include "match/assembly/client/match_handler.h"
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
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/i_gameplay_client.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/matchmaking/found_match.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "modes/bullseye/bullseye_client_systems.h"
#include "modes/bullseye/bullseye_hud.h"
#include "net/game_client_factory.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "presentation/hud/bad_connection_popup_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/online_match.h"

namespace ui {

using match::GameMatcher;
using match::GameStateMatcher;

namespace {

constexpr std::string_view kRequester = "bullseye_match";

class Connected final : public match::IGameplayClient {
 public:
  explicit Connected(std::shared_ptr<match::GameplayClient> client) : _client(std::move(client)) {}
  void SendReadyForMatch() override { _client->SendReadyForMatch(); }
  void SendInputs(const match::InputMessage& inputs) override { _client->SendInputs(inputs); }

 private:
  const std::shared_ptr<match::GameplayClient> _client;
};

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

BullseyeMatchHandler::BullseyeMatchHandler(const Services& services, std::shared_ptr<MatchFrame> frame,
                                           std::shared_ptr<match::ClientMatch> match,
                                           std::shared_ptr<match::GameplayRemoteConfig> timing,
                                           match::BullseyeMatchSetup rules)
    : _services(services),
      _frame(std::move(frame)),
      _match(std::move(match)),
      _timing(std::move(timing)),
      _rules(std::move(rules)) {}

match::GameStateEntity& BullseyeMatchHandler::State() const {
  return _match->Contexts().gameState.GetGroup(GameStateMatcher::BullseyeMatchSetup).Single();
}
match::GameEntity* BullseyeMatchHandler::ClientEntity() const {
  return _match->Contexts().game.GetGroup(GameMatcher::BullseyeClient).GetSingleEntity();
}

// Into a match

core::Task<> BullseyeMatchHandler::StartNewMatch() {
  const metagame::Bullseye& bullseye = *_services->Caches->EventsCache->BullseyeCache()->CurrentBullseye();
  _services->Analytics->ClickedBullseyeButtonEvent(bullseye.Id, bullseye.MatchCount);
  return Enter("StartNewMatch", [services = _services] {
    const metagame::MetagameEventsClient client(services->ClientQueue, services->MetagameClient,
                                                services->Caches->RegionCache);
    return client.MiniGamePlay("super_bullseye");
  });
}
core::Task<> BullseyeMatchHandler::ContinueMatch(int32_t extraRounds) {
  return Enter("ContinueMatch", [events = _services->Caches->EventsCache, extraRounds] {
    return events->MiniGameContinue(extraRounds);
  });
}
core::Task<> BullseyeMatchHandler::RejoinMatch(metagame::BullseyeMatchInfo info) {
  return Enter("RejoinMatch", [info = std::move(info)] { return Found::Completed(info); });
}

core::Task<> BullseyeMatchHandler::Enter(const char* flow, std::function<Found()> find) {
  constexpr const char* refusal = "Already finding/starting/rejoing match";
  if (_isStartingOrContinuingMatch) {
    _services->Analytics->BullseyeFindMatchBeingCalledMoreThanOnce(flow);
    platform::ObservabilityToolsWrapper::LogError(refusal, {{"Flow", flow}});
    throw core::InvalidOperation(refusal);
  }
  _isStartingOrContinuingMatch = true;
  const core::Ref<BullseyeMatchHandler> self(this);
  const auto fail = [self](const std::string& reason, bool isTold = true) {
    if (self) {
      self->_isStartingOrContinuingMatch = false;
      self->DisconnectAndCleanup();
      if (isTold) self->_frame->ShowMessage("bullseye_match_unavailable");
    }
    throw core::InvalidOperation(reason);
  };
  const Found finding = find();
  co_await finding.Ended();
  if (finding.IsCancelled()) fail("the connection was lost", /*isTold=*/false);  // he may just have been away
  if (finding.HasFailed()) fail("no match was found");
  if (!self) fail("he has left");
  const core::Task<> joining = ConnectToMatch(finding.Get());
  co_await joining.Ended();
  if (joining.HasFailed() || joining.IsCancelled() || !self) fail("the match can't be joined");
  _isStartingOrContinuingMatch = false;
}

core::Task<> BullseyeMatchHandler::ConnectToMatch(const metagame::BullseyeMatchInfo& info) {
  _gameplayClient = CreateClient(info, _services->ClientConfig);
  if (info.GameplayConfig.IsObject()) {  // both sides must take the same steps
    const match::GameplayRemoteConfig server(info.GameplayConfig);
    server.Store();
    *_timing = server;
    _match->Contexts().time.FixedStep = server.FixedDeltaTime;
  }
  Listen();
  const core::CompletionSource<> joined;
  const core::Ref<BullseyeMatchHandler> self(this);
  _gameplayClient->Connect(
      _services->Caches->PlayerCache->GetPlayer().AccessToken(), nullptr,
      [self, joined, info](const match::PrepareMatchMessage&) {
        if (!self) return void(joined.Cancel());
        self->_match->Contexts().game.CreateEntity().AddBullseyeClient(
            std::make_shared<Connected>(self->_gameplayClient));
        self->Monitor();
        self->Report(info);
        joined.Complete();
      },
      [joined](const match::GameplayErrorMessage& error) {
        joined.Fail(core::InvalidOperation(error.Message));
      },
      true);
  return joined.GetTask();
}

void BullseyeMatchHandler::Listen() {
  const core::Ref<BullseyeMatchHandler> self(this);
  match::GameplayClient& client = *_gameplayClient;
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
  _connectionEvents.push_back(client.OnDisconnectedHandler.Add([this] { OnDisconnected(); }));
  _connectionEvents.push_back(client.OnReconnectedHandler.Add([this] { OnReconnected(); }));
  _connectionEvents.push_back(client.OnConnectErrorHandler.Add([this] { OnConnectError(); }));
  _connectionEvents.push_back(client.OnUnableToReconnectHandler.Add([this] { OnUnableToReconnect(); }));
}

void BullseyeMatchHandler::Monitor() {
  const core::Ref<MatchFrame> frame(_frame.get());
  const auto showSign = [frame] {
    return frame ? core::Ref<core::SceneObject>(&presentation::BadConnectionPopupView::Create(
                                                     frame->Wireframe()->Window().GetTransform())
                                                     .GetObject())
                 : nullptr;
  };
  _connectionMonitor = &match::ConnectionMonitor::Create(
                            {.Client = core::Ref<match::IHealthcheckClient>(_gameplayClient.get()),
                             .ShowBadConnectionPopup = showSign,
                             .MaxToleranceTime = 1,
                             .Analytics = std::make_shared<analytics::MatchReports>(_services->Analytics),
                             .Location = match::ConnectionMonitorLocation::Bullseye})
                            .GetObject();
}

void BullseyeMatchHandler::Report(const metagame::BullseyeMatchInfo& info) {
  metagame::MetagameBullseyeCache& cache = *_services->Caches->EventsCache->BullseyeCache();
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  cache.CurrentMatchId = info.MatchId;
  analytics::RudaraAnalytics& analytics = *_services->Analytics;
  analytics.StartRecording();
  analytics.SetBullseyeMatchMemory(info.MatchId, info.Region, player.GetPlayer().PublicId());
  if (const auto& bullseye = cache.CurrentBullseye())
    analytics.StartBullseyeMatchEvent(bullseye->Id, info.MatchId, bullseye->MatchCount, player.Trophies());
  ReportLatency(_services, *_gameplayClient, info.MatchId, info.Region);
  _services->FpsMonitor->Start("gamePlay");
}

void BullseyeMatchHandler::StopReports() {
  if (!_services) return;  // his session has ended
  _services->FpsMonitor->Complete();
  _services->Analytics->StopRecording();
  _services->Analytics->SendRecordedEvents();
}

// What the server says

void BullseyeMatchHandler::OnJoinedMatch(const match::BullseyeJoinedMessage& message) {
  _isContinue = message.IsContinue;
  modes::BullseyeHUDView& hud =
      *_match->Contexts().game.GetGroup(GameMatcher::BullseyeHUDView).Single().bullseyeHUDView().View;
  hud.SetScore(message.IsContinue ? message.Score : 0);
  hud.ResetBallsLeft(message.IsContinue);
  hud.ResetTurnCounter(message.IsContinue, message.RoundStart);

  match::GameStateEntity& state = State();
  state.bullseyeMatchSetup().Setup = std::make_shared<match::BullseyeMatchSetup>(
      message.IsContinue ? _rules.ContinueRules(message.PremiumMultiplier, message.ExtraRounds) : _rules);
  if (JoinType == BullseyeJoinType::TryAgain)
    state.isBullseyeStateMatchPrepare(true);
  else
    state.bullseyeStateCounter().Counter = 0;
  if (JoinType == BullseyeJoinType::Normal) state.isBullseyeStateGameStarting(true);
  if (JoinType == BullseyeJoinType::TryAgain || JoinType == BullseyeJoinType::Rejoin) hud.GameplayStarted();
  if (JoinType != BullseyeJoinType::Reconnect) {  // the HUD would go on with the last run's
    state.bullseyeScore().Score = message.IsContinue ? message.Score : 0;
    state.bullseyeBallsLeftHud().BallsLeft = state.bullseyeMatchSetup().Setup->BallsFrom(0);
  }
  if (match::GameEntity* client = ClientEntity()) client->isBullseyeClientAcceptingInput(true);
}

void BullseyeMatchHandler::OnStateChangeGameState(const match::BullseyeGameStateMessage& message) {
  match::GameContext& game = _match->Contexts().game;
  for (match::GameEntity& earlier : game.GetGroup(GameMatcher::BullseyeStateSetupMessage)) earlier.Destroy();
  game.CreateEntity().AddBullseyeStateSetupMessage(message.Turn, message.Score, message.BallsLeft);
}

void BullseyeMatchHandler::OnEndMatch(const match::BullseyeEndMatchMessage& message) {
  metagame::MetagameBullseyeCache& cache = *_services->Caches->EventsCache->BullseyeCache();
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  if (!_isContinue) cache.SpendTicket();
  cache.RewardIndex = message.Reward;
  if (const auto& bullseye = cache.CurrentBullseye())
    _services->Analytics->FinishBullseyeMatchEvent(bullseye->Id, message.MatchID, bullseye->MatchCount,
                                                   message.Score, message.Reward, player.Trophies());
  Ended(message);
  DisconnectAndCleanup();
  _match->Contexts().game.CreateEntity().AddBullseyeEndMatchMessage(message.Score, message.Reward,
                                                                    message.MatchID);
  if (message.ForceEndMatch) {
    match::GameStateEntity& state = State();
    state.bullseyeTurn().Turn = static_cast<int32_t>(state.bullseyeMatchSetup().Setup->Turns().size());
    state.isBullseyeStateRoundEnding(false);
    state.isBullseyeStateGameEnding(true);
  }
  _services->Caches->PlayerCache->ChargeReservedHardCurrency();
}

void BullseyeMatchHandler::OnMatchCancelled() {
  const metagame::MetagameBullseyeCache& cache = *_services->Caches->EventsCache->BullseyeCache();
  analytics::BullseyeChallenge challenge{.MatchId = cache.CurrentMatchId};
  if (const auto& bullseye = cache.CurrentBullseye()) {
    challenge.EventId = bullseye->Id;
    challenge.MatchCount = bullseye->MatchCount;
  }
  _services->Analytics->BullseyeChallengeCancelled(challenge);
  DisconnectAndCleanup();
  modes::EndBullseyeRun(_match->Contexts());
  _services->Caches->PlayerCache->ClearReservedHardCurrency();
  _frame->ShowMessage("bullseye_match_cancelled");
  Cancelled();
}

// The connection

// Who hasn't joined yet does so anew, as if for the first time.
void BullseyeMatchHandler::OnDisconnected() {
  match::GameEntity* client = ClientEntity();
  if (!client) return;
  _frame->PresentLoading(kRequester);
  client->isBullseyeClientDisconnected(true);
  client->isBullseyeClientReconnected(false);  // nobody has acted on the last time yet
  client->isBullseyeClientAcceptingInput(false);
  JoinType = BullseyeJoinType::Reconnect;
}

void BullseyeMatchHandler::OnReconnected() {
  _frame->DismissLoading(kRequester);
  if (match::GameEntity* client = ClientEntity()) client->isBullseyeClientReconnected(true);
}

void BullseyeMatchHandler::OnConnectError() {
  constexpr int32_t retries = 3;
  constexpr float delay = 4;  // seconds
  if (_gameplayClient->JoinMatchConnectionRetries() > retries)
    return _frame->PresentDisconnectedError(kRequester, [self = core::Ref<BullseyeMatchHandler>(this)] {
      if (self) self->OnUnableToReconnect();
    });
  _frame->PresentConnectionError(kRequester,
                                 [client = core::Ref<match::GameplayClient>(_gameplayClient.get())] {
                                   core::RealDelay(delay).Then([client](const core::Task<>&) {
                                     if (client) client->ForceDisconnect();
                                   });
                                 });
}

void BullseyeMatchHandler::OnUnableToReconnect() {
  _frame->DismissLoading(kRequester);
  UnableToConnect();
}

void BullseyeMatchHandler::OnApplicationPause(bool pause) {
  if (_gameplayClient) pause ? _gameplayClient->Disconnect() : _gameplayClient->ForceDisconnect();
}

// Leaves the match on the server.
void BullseyeMatchHandler::DisconnectAndCleanup() {
  if (_connectionMonitor) _connectionMonitor->Destroy();
  _connectionMonitor = nullptr;
  _connectionEvents.clear();
  if (_gameplayClient) {
    _frame->DismissLoading(kRequester);
    StopReports();
    _gameplayClient->StopLatencyMonitor();
    _gameplayClient->Disconnect();
    // One of its messages may have led here.
    core::RealDelay(0).Then([client = std::exchange(_gameplayClient, nullptr)] {});
  }
  match::GameContext& game = _match->Contexts().game;
  for (match::GameEntity& entity :
       game.GetGroup(GameMatcher::AnyOf(GameMatcher::BullseyeClient, GameMatcher::BullseyeStateSetupMessage,
                                        GameMatcher::BullseyeEndMatchMessage)))
    entity.Destroy();
}

void BullseyeMatchHandler::Destroy() {
  _isStartingOrContinuingMatch = false;
  DisconnectAndCleanup();
}

}  // namespace ui
